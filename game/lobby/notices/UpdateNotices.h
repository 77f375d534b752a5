#pragma once

#include "foundation/utility/Version.h"
#include "game/ui/Popup.h"

/// After an update that brought levels: tells how many.
class StageUpdatePopup : public Popup<>
{
    DESCRIBE(StageUpdatePopup, BasePopupHandler, stageCountText)

public:
    using Version = Q7NModule::Utility::Version;
    static constexpr std::string_view StageCountTextKey = "POPUP_NEW_STAGE_LEVEL_TEXT", LastMaxLevelCountKey = "LastMaxLevelCount";
    static inline bool TriggeredToShow = false;

    static void OnAppUpdated(const Version& prevVersion, const Version& currentVersion);
    static Task<bool> ShowUpdatePopupIfCan();

    /// How many levels the player knows of; -1 before his first visit to the lobby.
    static int LastMaxLevel();
    static void SetLastMaxLevel(int value);
    static bool IsLastLevelExist() { return LastMaxLevel() != -1; }

    void OnWillEnter() override;

private:
    static int NewLevelCount(); // 0 when it is not known

    Weak<Text> stageCountText;
};

/// Tells those who played long before there were episodes of them, once. True when it was confirmed.
class EpisodeUpdatePopup : public Popup<Nothing, bool>
{
    DESCRIBE(EpisodeUpdatePopup, BasePopupHandler, OnClickOk)

public:
    using Version = Q7NModule::Utility::Version;
    static constexpr int MinStage = 140;
    static inline bool TriggeredToShow = false;

    static void OnAppUpdated(const Version& prevVersion, const Version& currentVersion);
    static Task<bool> ShowUpdatePopupIfCan();

    bool CanEscape() const override { return false; }
    void OnClickOk() { Close(true); }
};
