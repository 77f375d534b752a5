/*
 * Builds the common part of the testers' panel and three hot keys. The helpers above the panel
 * reset stored data, switch language or level data, and redraw what is on the screen.
 * LevelPage::Instance tells them where they are: while it is null, they redraw nothing, replay the
 * level or refuse. Language and level data are chosen by index, so the list of names and the
 * functions that read and write the index must keep the same order.
 */
#include "engine/core/Json.h"
#include "game/app/Director.h"
#include "game/app/LocalizationMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Items.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/QualitySettingHandler.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/flow/tutorial/EntityGuide.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/notices/WhatsNew.h"
#include "game/lobby/TabTypes.h"
#include "game/notifications/GetNotifiedHelper.h"
#include "game/play/CustomPlayGameController.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PageSpeedHandler.h"
#include "platform/datasets/DataSetManager.h"
#include "platform/notifications/PushHelper.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"
#include "tools/makers/FrameMonitor.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/pools/PoolRecorder.h"

using namespace Custom;
using Optimization::QualitySettingHandler;
using Q7NModule::Fennix::FennixManager;
using Q7NModule::VQPool::Pool, Q7NModule::VQPool::PoolRecordManager;
using Q7NPlatform::Store::Wallet;

static void RedrawLobby()
{
    if (LevelPage::Instance) LevelPage::Instance->Redraw();
}

static void ReloadScene()
{
    // Closed first, in lobby and level alike. After that the lobby goes before a level, and with
    // neither of them nothing more happens.
    FennixManager::CloseFennix();
    if (LevelPage::Instance) LevelPage::Instance->Redraw();
    else if (CurrentGameData::PlaySceneHandler) CurrentGameData::PlaySceneHandler->ReplayGame();
}

/// What features hold in memory is read anew in the same frame, or they would write it back.
static void ClearAllData()
{
    // Preferences and wallet are emptied before the targets read again; the other way round they
    // would take up the old values.
    PlayerPrefsHelper::DeleteAll();
    // A flat list of id and count in turn: 1000 for coins, 5 for hearts and 0 for everything else,
    // so that each item of the inventory gets a new count.
    JsonArray counts;
    for (const auto& item : *Wallet::inventory())
    {
        counts.emplace_back(item.id);
        counts.emplace_back(item.id == ItemId::Coin ? 1000 : item.id == ItemId::Heart ? 5 : 0);
    }
    Wallet::LoadFromJson(WriteJson(counts), false);
    for (const DataSyncTarget* target : DataSyncTarget::GetDataSyncTargets())
        if (target->ReadAgain) Guard(target->ReadAgain, target->Where);
}

static void ResetAll()
{
    // Checked before anything is deleted, so that a refusal leaves all data as it was.
    if (!LevelPage::Instance)
    {
        MessageBoxAnim::ShowText("Level Scene Only...", 2000, 1);
        return;
    }
    ClearAllData();
    ReloadScene();
}

namespace
{

// Gathers static functions for hot keys. REGISTER below ties each of them to its keys by the name
// given in DESCRIBE, so a function that is renamed must be changed in both places.
struct StoreKeys
{
    DESCRIBE(StoreKeys, void, ClearAllPlayerPrefs, RemoveAllItems, GetCoin1000)

public:
    static void ClearAllPlayerPrefs()
    {
        ClearAllData();
        RedrawLobby();
    }
    static void RemoveAllItems()
    {
        for (const auto& item : Q7NPlatform::Store::MarrowbyInstance::Instance()->inventoryItems())
            Wallet::Use(item.id, Wallet::GetItemCount(item.id), "");
    }
    static void GetCoin1000() { Wallet::Gain(ItemId::Coin, 1000, ""); }
};

}
// In each text the keys stand before the colon and the description after it.
REGISTER(StoreKeys, {"HotKey", "ClearAllPlayerPrefs", "Delete+LeftAlt: 모든 데이터 초기화 / forget all data"},
         {"HotKey", "RemoveAllItems", "Digit0+LeftAlt: 모든 아이템을 소모합니다. / use up all items"},
         {"HotKey", "GetCoin1000", "Digit1+LeftAlt: 코인을 1000 얻습니다. / 1000 coins"})

static void LogPlayController()
{
    const Ptr<CustomPlayGameController> controller = CurrentGameData::Controller<CustomPlayGameController>();
    // The controller is null when no CustomPlayGameController is running, and the message says
    // which case it was.
    if (controller) controller->LogDebugInfo();
    MessageBoxAnim::ShowText(controller ? "Log Added!" : "Play Scene Only...", 1000, 1);
}

static void ResetWhatsNew()
{
    WhatsNew::WhatsNewHelper::OnResetCheat();
    // The page is drawn anew before the tabs go back to Home; where there are no tabs, the last
    // step falls away.
    RedrawLobby();
    if (const auto tabs = Q7NModule::TabSwiper::GetTabSwiper(CustomTabSwiperType::MainScene)) tabs->Initialize(CustomTabType::Home);
}

static std::vector<Q7NModule::Fennix::PanelButton> Resets()
{
    const auto resetStory = []
    {
        BasePopupHandler::SetHaveEverSeen("ShowStoryPopup", false);
        MessageBoxAnim::ShowText("Story Shown Record Reset Complete!", 1000, 1);
    };
    return {
        {"Reset bundles", BundleHelper::ResetAllOnDebug},
        {"Reset story", resetStory},
        {"Reset guides", EntityGuideController::ResetAllRecords},
        {"Reset \"notify me\"", GetNotifiedHelper::ResetAll},
        {"Reset what's new", ResetWhatsNew},
        {"Reset everything", ResetAll},
    };
}

/// In a game whose configuration has the pools counted: how many copies to make ahead of use.
static PanelRow PoolProfiles()
{
    const auto warmUp = []
    {
        // The latest profile has to be applied first, since the copies are then made by what the
        // settings say.
        PoolRecordManager::ApplyLatestWarmUpInfo();
        Pool::WarmUpByRecordAsync(Pool::GetWarmUpInfosFromSetting()).Start();
    };
    // The first button calls the recorder without a check of its own. It can do so because the row
    // is shown only while there is a recorder.
    return PanelRow::Buttons({{"Write pool profile", [] { Pool::GetRecorder()->WriteProfile(); }},
                              {"Warm up by it", warmUp},
                              {"Show profiles", PoolRecordManager::OpenRecordSavedFolder}})
        .ShownWhile([] { return bool(Pool::GetRecorder()); });
}

static PanelValue<int> ChosenLanguage()
{
    return {[]
    {
        const auto& languages = LocalizationMediator::SupportedLanguages();
        // The place in the list of supported languages, so the third gives 2. A language that is
        // not in the list gives the list's size, one past the last index.
        return int(std::ranges::find(languages, LocalizationMediator::Language()) - languages.begin());
    }, [](int index)
    {
        LocalizationMediator::ChangeLanguage(LocalizationMediator::SupportedLanguages().at(size_t(index)));
        RedrawLobby();
    }};
}

static PanelValue<int> LevelData()
{
    return {[]
    {
        // Kept in one local, since both iterators must belong to the same vector.
        const std::vector<std::string> sets = DataSetManager::Postfixes();
        return int(std::ranges::find(sets, DataSetManager::GetPostfix()) - sets.begin());
    }, [](int index)
    {
        // The tutorial's cache is emptied before the set changes, so that nothing kept for the old
        // set is used with the new one.
        TutorialManager::ClearCache();
        DataSetManager::SetManualPostfix(DataSetManager::Postfixes().at(size_t(index)));
        RedrawLobby();
    }};
}

static PanelValue<bool> PiggyBankFromTheStart()
{
    // Has functions of its own instead of CheatElements::Of, because the lobby has to be redrawn
    // after each change.
    return {[] { return bool(CheatData::AlwaysShowPiggyBank); }, [](bool isOn)
    {
        CheatData::AlwaysShowPiggyBank.Set(isOn);
        RedrawLobby();
    }};
}

static const ListEntry common(CheatElements::All, CheatGroup::Common, []
{
    // Static, since the switch and the condition of the reset buttons still read it after this
    // function has returned.
    static bool areResetsShown;
    areResetsShown = false; // each time anew, since nobody can take a reset back
    std::vector<std::string> languages;
    for (const DeviceLanguage language : LocalizationMediator::SupportedLanguages()) languages.push_back(NameOf(language));
    // For the row about ads, an unset IsCrashDeviceModel shows as off; moving the switch settles
    // it as true or false. The reset buttons come last and stay hidden until the switch before
    // them is on.
    return std::vector{
        PanelRow::Choice("Language", std::move(languages), ChosenLanguage()),
        PanelRow::Choice("Level data", DataSetManager::Postfixes(), LevelData()),
        PanelRow::Switch("Pay in the store", CheatElements::Of(CheatData::EnableBuyTest)),
        PanelRow::Switch("Rich player", {StoreData::IsRich, StoreData::SetIsRich}),
        PanelRow::Switch("Shop in reverse order", CheatElements::Of(CheatData::AlwaysReverseStoreList)),
        PanelRow::Switch("Piggy bank from the start", PiggyBankFromTheStart()),
        PanelRow::Switch("Piggy bank sold with a coin", CheatElements::Of(CheatData::AlwaysBuyPiggyBank)),
        PanelRow::Switch("Tabs follow every drag", CheatElements::Of(CheatData::TabSwiperTest)),
        PanelRow::Switch("Rewarded videos fail", CheatElements::Of(CheatData::RewardAdFailTest)),
        PanelRow::Switch("Weak device", {QualitySettingHandler::IsLowSpecAndroidDevice, QualitySettingHandler::SetLowMemoryTestNow}),
        PanelRow::Switch("Device that ads crash", {[] { return Director::IsCrashDeviceModel.value_or(false); },
                                                   [](bool isOn) { Director::IsCrashDeviceModel = isOn; }}),
        PanelRow::Switch("Frame monitor", {CustomFrameMonitorController::IsActive, CustomFrameMonitorController::SetActivation}),
        PanelRow::Switch("Frame monitor at each start", CustomFrameMonitorController::IsAlwaysActivate()),
        PanelRow::Buttons({
            {"Reload scene", ReloadScene},
            {"Hurry at a touch", [] { PageSpeedHandler::Instance().SpeedUpIfUserTouch(); }},
            {"Lucky bundle", [] { BundleHelper::GetController<LuckyBundleController>()->ForcedActivate(); }},
            {"Log the board", LogPlayController},
            {"Send all alarms", Q7NModule::PushCenter::PushHelper::RegisterPushesForCheat},
        }),
        PoolProfiles(),
        PanelRow::Switch("Show the resets", PanelValue<bool>::Of(areResetsShown)),
        PanelRow::Buttons(Resets()).ShownWhile([] { return areResetsShown; }),
    };
});
