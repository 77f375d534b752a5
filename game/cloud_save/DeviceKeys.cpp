#include "game/cloud_save/DeviceKeys.h"

namespace DataSync
{

bool IsDeviceKey(std::string_view key)
{
    // clang-format off
    static constexpr std::string_view beginnings[] = {
        // who the player and the device are, and what they may do
        "TALVOR_", "talvor_", "LH_", "FB_LB_", "GO_LB_", "ACCOUNT_DELETED", "Profile.", "UUID", "DeviceUniqueId", "ZIV_", "LUSTRANE_",
        "CommonDBPrefs_", "VUDAZADAZ_", "MerrikMyDataStorage_", "MerrikRaceHelper_", "LeaderboardDataStorage_", "Q7NBand_TakenHearts",
        "ClientTime_", "ColoredDebug_", "AlwaysDisableTutorial",
        // what he has agreed to and switched on
        "TOS_Agreed", "Targeting_Ads_", "targeting_ads_", "GDPR_", "VQ_", "VQCONSENT_", "publishertransfer_", "Sound.", "Q7NMODULE_",
        "PushCenter", "Alarm", "ShuffledPushInfo_", "badgeSavedKeys", "badgePath_", "checked_noti_",
        "SYSTEM_LOCALIZATION_LANGUAGE", "DID_SEND_TOS_AGREE", "GetNotifiedHelper_", "DID_RATED", "DAILY_RATE_",
        // purchases and gifts, and the wallet past its own check
        "wallet_", "com.", "Q7N_", "total_purchase_", "KasbrinGiftInbox", "ControlCenter_",
        // what is installed
        "Install", "installed", "lastPlayed", "CurrentVersion", "PC_", "user_asset_bundle_", "DataSet_", "LastDataSet", "GameSave",
        "LAST_APP_UPDATED", "LEVEL_EPISODE_MAX_LEVEL", "TEMP_IS_FIRST_LOADING", "ForceHdByTest", "ForceSdByTest",
        "UpdateUserDailyEventExecuted", "MarshmallowCupManager_UpdateChecked",
        // ads and analytics
        "Q7NPlatform_", "admanager_", "AdLimitManager_", "PromotionGuidelines_", "Interstitial", "SHOWN_INTERSTITIAL_", "ltv", "iaa_", "AEO_",
        "ActionEvent", "ConversionValue", "ClearInfo", "MARROWBY", "LOADING_TIME_", "boottime", "AccumSession", "DailySession", "AFKeywords",
        "AFSiteID", "Campaign", "MediaSource", "KMATT.", "firebase_", "registered_fbm_"};
    // clang-format on
    const bool isPlain = !key.empty() && key.find('\0') == key.npos; // else it might be cut short to another
    return !isPlain || key.ends_with(".isRich") ||
           std::ranges::any_of(beginnings, [key](std::string_view beginning) { return key.starts_with(beginning); });
}

}
