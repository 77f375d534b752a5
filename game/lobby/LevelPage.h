#pragma once

#include "game/app/Page.h"
#include "game/levels/LevelPageParameters.h"
#include "game/lobby/Lobby.h"

class LevelEpisodeView;
class TabHome;

/// The page of the lobby, from which every level starts and to which it returns. It knows none of the features that live in it: they see
/// it as Lobby.
class LevelPage : public Page<std::optional<LevelPageParameters>>, public Q7NModule::Thimbrel::IAsyncInitializeOnEnter, public Lobby
{
    DESCRIBE(LevelPage, CustomPageHandler, sceneCurtain, levelEpisodeView, tabSwiper, tabHome, topBar, OnClickSetting, GoToEventPage,
             GoToLevelEditor, Redraw, TestFunc, TestFunc2, TestFunc3, Add10000Coins, ReduceInfinityHeart1Hour, UseHeart, ShowSentLog,
             ResetDailyEvent, ShowTimeTrackLog, ResetPopupOpenRecords, TestGetRuntimeMemory, PrintAvailableRam)

public:
    [[clang::no_destroy]] static inline Weak<LevelPage> Instance;

    // ---- the page
    void OnWillEnter() override;
    Task<> OnWillEnterAsync() override;
    void OnWillLeave() override;
    void OnEscape() override;

    using TypedScreen::Param; // empty at the first entry and at one in place
    bool IsEnterProcessEnd() const override { return isEnterProcessEnd; }
    void SetEnableTouch(bool value) { sceneCurtain->SetActive(!value); }
    LevelEpisodeView& EpisodeView() const;
    TabHome& Home() const;

    // ---- leaving and entering in place
    void Redraw() override { RedrawScene().Start(); }
    Task<> RedrawScene();
    void OnDataSyncSuccess() { OnAfterDataSyncInternal().Start(); }
    Task<> RedrawAfterProcessing() override;
    static Task<> CloseAllPopup();

    // ---- the tabs
    Q7NModule::TabType CurrentTabType() const override;
    void GoToTab(Q7NModule::TabType type) override;
    void OnClickSetting();
    Task<> RequestHeart() override;
    void GoToEventPage();

    // ---- starting a level
    static void GoToLevel(int index, bool solver = false); // what LevelRoad::Start does, for makers' tests
    void GoToLevelEditor();

    // ---- for testers; they do nothing for others
    void TestFunc();
    void TestFunc2();
    void TestFunc3();
    void Add10000Coins();
    void ReduceInfinityHeart1Hour();
    void UseHeart();
    void ShowSentLog();
    void ResetDailyEvent();
    void ShowTimeTrackLog(); // in the panel's Log tab
    void ResetPopupOpenRecords();
    void TestGetRuntimeMemory();
    void PrintAvailableRam();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFocus(bool hasFocus) override;

private:
    Task<> SetupUIAsync(Cancellation::Token token);
    Task<> TaskQueueOnDidEnterPage(Cancellation::Token token);
    Task<> OnAfterDataSyncInternal();
    Task<> RedrawWhenFree();
    void OnDayChanged() { DayChanged.Run(); }
    void DoEveryHour();

    Weak<Node> sceneCurtain, topBar;
    Weak<LevelEpisodeView> levelEpisodeView;
    Weak<Q7NModule::TabSwiper> tabSwiper;
    Weak<TabHome> tabHome;
    bool isEnterProcessEnd = false, isDoneWithHours = false;
    size_t queueIdx = 0;
};
