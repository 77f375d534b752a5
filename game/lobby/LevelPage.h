#pragma once

#include "game/app/Page.h"
#include "game/levels/LevelPageParameters.h"
#include "game/lobby/LobbyParts.h"
#include "game/lobby/tabs/TabTypes.h"

class LevelEpisodeView;
class TabHome;

/// The lobby, from which every level starts and to which it returns. It knows none of the features that live in it: see docs/lobby.md.
class LevelPage : public Page<std::optional<LevelPageParameters>>, public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(LevelPage, CustomPageHandler, sceneCurtain, levelEpisodeView, tabSwiper, tabHome, topBar, GoToHome, GoToStore, GoToTeamTab,
             OnClickCoinStatusBar, OnClickSetting, GoToEventPage, GoToLevelEditor, Redraw, TestFunc, TestFunc2, TestFunc3, Add10000Coins,
             ReduceInfinityHeart1Hour, UseHeart, ShowSentLog, ResetDailyEvent, ShowTimeTrackLog, ResetPopupOpenRecords,
             TestGetRuntimeMemory, PrintAvailableRam)

public:
    [[clang::no_destroy]] static inline Engine::Weak<LevelPage> Instance;
    static inline int EnterCount = 0; // since the program started, with those in place

    /// Is cancelled when the present entry ends: the lobby is left or drawn anew.
    static Engine::Cancellation::Token WhileEntered() { return CancellationTokenSource.GetToken(); }

    // ---- what features hear of each entry, in this order
    static inline Engine::OrderedList<void()> BeforeSetup;
    enum class Setup { Profile, UltimateSundae, VizudAzere, Match3DEvent, HeroRush, TeamCandyJar, DailyDiceQuest, Others };
    static inline Engine::OrderedList<void(LevelPage&), Setup> AfterSetup;
    static inline Engine::OrderedList<void()> BeforeSideBar;
    static inline Engine::OrderedList<void()> AfterEntrySteps; // unless the entry was cut short
    static inline Engine::OrderedList<void()> Leaving; // also when it is drawn anew

    static inline Engine::OrderedList<void(LevelPage&)> DayChanged; // while it is drawn anew for that day
    /// Once the entry steps are over. After an answer of true this lobby asks no more.
    static inline Engine::OrderedList<bool()> NewHour;
    static inline Engine::OrderedList<void()> GainedFocus;

    static inline LobbyParts TopBarParts; // each has its own anchor and place

    // ---- the page
    void OnWillEnter() override;
    Engine::Task<> OnWillEnterAsync() override;
    void OnWillLeave() override;
    void OnEscape() override;

    using TypedScreen::Param; // empty at the first entry and at one in place
    bool IsEnterProcessEnd() const { return isEnterProcessEnd; }
    void SetEnableTouch(bool value) { sceneCurtain->SetActive(!value); }
    LevelEpisodeView& EpisodeView() const;
    TabHome& Home() const;

    // ---- leaving and entering in place
    void Redraw() { RedrawScene().Start(); }
    Engine::Task<> RedrawScene();
    void OnDataSyncSuccess() { OnAfterDataSyncInternal().Start(); }
    void OnGainKasbrinMsg() { RedrawAfterProcessing().Start(); }
    static Engine::Task<> CloseAllPopup();
    static void RedrawPlayButton(); // nothing without a lobby

    // ---- the tabs
    Q7NModule::TabType CurrentTabType() const;
    void GoToHome() { GoToTab(CustomTabType::Home); }
    void GoToStore() { GoToTab(CustomTabType::Shop); }
    void GoToTeamTab() { GoToTab(CustomTabType::Team); }
    void OnClickCoinStatusBar() { GoToStore(); }
    void OnClickSetting();
    Engine::Task<> RequestHeart();
    void GoToEventPage();

    // ---- starting a level
    static void ShowReadyPopupAtIcon(); // of whatever is next to play
    static void GoToLevel(int index, bool solver = false);
    Engine::Task<> ShowMarshCupStartAnim();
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
    void OnDestroyed() override;
    void OnFocus(bool hasFocus) override;

private:
    Engine::Task<> SetupUIAsync(Engine::Cancellation::Token token);
    Engine::Task<> TaskQueueOnDidEnterPage(Engine::Cancellation::Token token);
    Engine::Task<> OnAfterDataSyncInternal();
    Engine::Task<> RedrawAfterProcessing();
    Engine::Task<> RedrawWhenFree();
    void OnDayChanged() { DayChanged.Run(*this); }
    void DoEveryHour();
    void GoToTab(Q7NModule::TabType type);

    Engine::Weak<Engine::Node> sceneCurtain, topBar;
    Engine::Weak<LevelEpisodeView> levelEpisodeView;
    Engine::Weak<Q7NModule::TabSwiper> tabSwiper;
    Engine::Weak<TabHome> tabHome;
    bool isEnterProcessEnd = false, shownSeasonPassEndPopup = false;
    size_t queueIdx = 0;

    [[clang::no_destroy]] static inline Engine::Cancellation CancellationTokenSource;
};
