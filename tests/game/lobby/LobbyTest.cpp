/*
 * Plays the lobby page as a player would and checks what it shows, pays and remembers. A test
 * prepares saved progress, then hands Play a body that taps, waits and checks within one run of
 * the game; a further Play in the same test starts the game again on what was saved before. The
 * earlier tests go through buttons, chests, places and popups. The later ones register steps of
 * their own for the queue that runs when the page is entered, and read the order back from
 * stepsSeen or invitations, so a step has to be registered before the entry that should run it.
 */
#include "game/lobby/Lobby.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Window.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Items.h"
#include "game/events/challenge/ChallengeLevelHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/RateHandler.h"
#include "game/levels/SeasonThemeHelper.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/ui/ComingSoonPopup.h"
#include "platform/store/Wallet.h"
#include "tests/game/economy/shop/Buying.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace
{

using namespace Custom;
using Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;

// Shares its name with the namespace Lobby, so a test that means the namespace has to write
// ::Lobby.
class Lobby : public GameTest
{
protected:
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    static std::string Place() { return WaitFor("Place/Picture").Get<Image>()->GetSprite()->Name(); }

    /// As the clear popup sends the player back.
    static void ComeBackFrom(int level)
    {
        // An entry still under way has to finish first, or the wait at the end could be met by it
        // instead of by the new one.
        WaitForLobby();
        PlayerInfo::UpdateFirstTryObject(level, true);
        SwitchSceneManager::SwitchPage<LevelPage>(LevelPageParameters{.previousLevelIndex = level, .goToNextLevel = true});
        // Returns once the new entry is running, not when it has ended. A caller can therefore tap
        // the popups that this entry opens and call WaitForLobby afterwards.
        WaitUntil([] { return !LevelPage::Instance->IsEnterProcessEnd(); });
    }
};

TEST_F(Lobby, ItsButtonLeadsToTheNextLevelAndItsTabsCanBeReached)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        // Five levels are cleared, so the button offers 5 + 1 and the gauge stands at five of its
        // ten.
        EXPECT_EQ(TextOf("Start/Play"), "Level 6");
        EXPECT_EQ(TextOf("LuckyStarIcon/Gauge"), "5/10");
        Wait(1);
        Shoot("lobby/home");

        Tap("CoinBar");
        Wait(0.5);
        EXPECT_EQ(LevelPage::Instance->CurrentTabType(), CustomTabType::Shop);
        Drag({620, 1120}, {120, 1120}, 20);
        Wait(0.5);
        EXPECT_EQ(LevelPage::Instance->CurrentTabType(), CustomTabType::LeaderBoard);
        Shoot("lobby/leaderboard");
        Tap("HomeTab");
        Tap("Start/Play");
        Tap("ReadyPopup/Play");
        WaitForTurn();
        EXPECT_EQ(CurrentGameData::LevelIndex(), 6);
    });
}

TEST_F(Lobby, TheQuestionBeforeALevelComesOnceWhoeverWantsIt)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        // With another popup in front, two calls of Open have to end in a single ReadyPopup once
        // that one is closed.
        PopupUtility::Show<ComingSoonPopup>();
        for (int times = 0; times < 2; ++times) NextToPlay::Open();
        Tap("ComingSoonPopup/Close");
        Tap("ReadyPopup/Close");
        WaitForLobby();
        // Gives a second ReadyPopup time to appear; without the pause the check could pass too
        // early.
        Wait(1);
        EXPECT_FALSE(IsShown("ReadyPopup"));
        // What held back the repeated call must not outlast the popup: a fresh call opens it
        // again.
        EXPECT_TRUE(NextToPlay::Open());
        WaitFor("ReadyPopup");
    });
}

TEST_F(Lobby, AMissingLevelLeavesItAsItWas)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        // The failed load must cost nothing: the highest entered level stays 5 and the button can
        // still be tapped.
        LevelPage::GoToLevel(9999);
        EXPECT_TRUE(WasLogged("textAsset is null!"));
        EXPECT_EQ(TextOf("MessageBoxAnim"), "This level won't open.\nThe next update brings it back!");
        Wait(0.3);
        Shoot("lobby/level-missing");
        EXPECT_EQ(PlayerInfo::HighestEnteredLevelIndex(), 5);
        EXPECT_TRUE(CanTap("Start/Play"));
        // The call below must leave the balance alone in this run, whatever its name promises.
        const int coins = Coins();
        LevelPage::Instance->Add10000Coins();
        EXPECT_EQ(Coins(), coins);
    });
}

TEST_F(Lobby, TheFirstChestIsGivenOnceAtWhicheverFrameTheGameIsKilled)
{
    PrepareCleared(9);
    // The comma makes the lambda wait for the lobby before it reads the coins.
    const int before = PlayAndKill([] { return WaitForLobby(), Coins(); });
    const auto claim = []
    {
        ComeBackFrom(10);
        Tap("EpisodeClearPopup/Claim");
        WaitForLobby();
        // The tenth cleared level fills the gauge, which then starts over at 0/10 instead of
        // showing 10/10.
        EXPECT_EQ(TextOf("LuckyStarIcon/Gauge"), "0/10");
    };
    // This has to hold for whichever moment the kill hit. If level 10 was saved as cleared, its
    // 300 coins must be there after this start, whether claimed now or before; if not, the balance
    // is the old one. It waits for the page rather than the lobby, since the chest's popup may
    // still be open and would hold up the entry.
    const int states = KillAtAnyFrame(claim, [before]
    {
        WaitForPage();
        if (IsShown("EpisodeClearPopup")) Tap("EpisodeClearPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + (PlayerInfo::HighestClearedLevelIndex() == 10 ? 300 : 0));
    });
    // With fewer states the kills would hardly have touched the claim, and the check above would
    // prove little.
    EXPECT_GE(states, 3);
}

TEST_F(Lobby, ProgressOutsideTheLevelsCountsAsNoneOrAsAll)
{
    PrepareAllCleared(); // the road then ends with a chest
    PrepareCleared(5);
    // Written straight to the preferences, past PlayerInfo, so the next start has to cope with it.
    // A count of -5 is taken as nothing cleared, which makes the next level 1.
    Prepare([] { PlayerPrefsHelper::SetInt("HIGHEST_CLEARED_LEVEL", -5); });
    Play([] { EXPECT_EQ((WaitForLobby(), TextOf("Start/Play")), "Level 1"); });

    // A count beyond the last level is taken as all cleared. The first start with it still owes
    // the last chest, the second owes nothing.
    Prepare([] { PlayerPrefsHelper::SetInt("HIGHEST_CLEARED_LEVEL", 999); });
    const int paid = Play([]
    {
        WaitForPage();
        Tap("EpisodeClearPopup/Claim");
        WaitForLobby();
        return Coins();
    });
    Play([paid]
    {
        WaitForLobby();
        EXPECT_EQ(Coins(), paid) << "the last chest is given once";
        Tap("Start/Play");
        WaitFor("ComingSoonPopup");
    });
}

TEST_F(Lobby, AnUnpaidMilestoneIsPaidAtTheNextStartButAnEarlierChestIsNot)
{
    PrepareCleared(999);
    // Setting the number by hand skips what clearing level 1000 would have paid, so the next start
    // has to make up for the chest and the milestone.
    Prepare([] { PlayerPrefsHelper::SetInt("HIGHEST_CLEARED_LEVEL", 1000); });
    const int paid = Play([]
    {
        WaitForPage();
        Tap("EpisodeClearPopup/Claim");
        WaitFor("MilestoneRewardPopup");
        // Read while the milestone's popup is still open: the coins have to be paid by then, as
        // the next start finds the same balance.
        return Coins();
    });
    Play([paid] { EXPECT_EQ((WaitForLobby(), Coins()), paid); });

    UsePhone("another");
    PrepareCleared(9);
    Prepare([] { PlayerInfo::SetHighestClear(11); });
    // Level 10 ended an episode, but 11 already lies past it, so that chest is not made up. What
    // remains is the balance without the first phone's two payments, 300 for the chest and 1000
    // for the milestone.
    Play([paid] { EXPECT_EQ((WaitForLobby(), Coins()), paid - 1300); });
}

TEST_F(Lobby, TheSecondEpisodesEndLeadsToAnotherPlace)
{
    PrepareCleared(19);
    Play([]
    {
        ComeBackFrom(20);
        WaitFor("StarIcon");
        Wait(0.5);
        // The old place has to stay behind the chest, although level 20 has ended the second
        // episode. The new one is looked for after Go.
        EXPECT_EQ(Place(), "bg_001");
        WaitUntil([] { return CanTap("EpisodeClearPopup/Claim"); });
        Shoot("lobby/chest");
        Tap("EpisodeClearPopup/Claim");
        EXPECT_EQ(TextOf("NewEpisodePopup/Card"), "Wafer Windmill|3");
        Tap("NewEpisodePopup/Go");
        WaitForLobby();
        EXPECT_EQ(Place(), "bg_002");
        Wait(1);
        Shoot("lobby/next_place");
    });
}

TEST_F(Lobby, AtMidnightItIsDrawnAnewInItsSeason)
{
    // Passing the difference to the present moment sets the clock to twenty seconds before
    // midnight, so the lobby is still entered on the old day.
    Pass(DateTime(2026, 9, 25, 23, 59, 40) - DateTime::Now());
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Place(), "bg_001");
        int daysTold = 0;
        const ListEntry hears(::Lobby::DayChanged, ::Lobby::Setup::Views, [&] { ++daysTold; });
        // Left open on purpose: the redraw at midnight has to close this popup.
        Tap("LuckyStarIcon");
        WaitUntil([] { return LevelPage::EnterCount == 2; });
        // A repeated notice would arrive in this pause, so the count below means exactly once.
        Wait(2);
        EXPECT_EQ(daysTold, 1);
        EXPECT_EQ(Place(), "bg_halloween");
        EXPECT_FALSE(IsShown("LuckyStarPopup"));
        Shoot("lobby/season");
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

TEST_F(Lobby, APaymentThatRunsAtMidnightAndItsThanksEndBeforeThePopupsClose)
{
    Pass(DateTime(2026, 9, 25, 23, 59, 20) - DateTime::Now());
    PrepareCleared(5);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("LuckyStarIcon");
        Wait(1);
        const int coins = Coins();
        // Started but not awaited, because the test has to tap the payment sheet itself while the
        // task runs.
        const Task<bool> sale = StoreSystem::BuyItem("coin1000", {.where = "test"});
        WaitFor(PaySheet::Buy);
        WaitUntil([] { return DateTime::Now().Day() == 26; });
        // Three seconds into the new day the running sale still holds the redraw back: the popup
        // is open, the screen locked and the page entered once.
        Wait(3);
        EXPECT_TRUE(IsShown("LuckyStarPopup") && ScreenLock::IsLock());
        EXPECT_EQ(LevelPage::EnterCount, 1);
        Tap(PaySheet::Buy);
        WaitUntil([&] { return sale.IsDone(); });
        EXPECT_EQ(Coins(), coins + 1000);
        WaitFor("BuySuccessPopup");
        Wait(1);
        Tap("BuySuccessPopup/Ok");
        WaitUntil([] { return LevelPage::EnterCount == 2; });
        WaitForLobby();
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

TEST_F(Lobby, ItsPlaceFillsAWindowOfAnyShape)
{
    PrepareCleared(25);
    Play([]
    {
        WaitForLobby();
        // The shapes run from about 1 to 5 (270 by 1400) to about 5 to 1 (1920 by 360), so a
        // picture fitted to one side alone would leave a gap in one of them.
        for (const Vector2 size : {Vector2(360, 1200), Vector2(270, 1400), Vector2(1280, 720), Vector2(1920, 360)})
        {
            SCOPED_TRACE(fmt::format("{} x {}", size.x, size.y));
            Screen::SetSize(size);
            Step(30);
            const Node& picture = WaitFor("Place/Picture");
            // Two opposite corners are enough: an upright rectangle that holds both holds the
            // whole window.
            for (const Vector2 corner : {Vector2(1, 1), size - Vector2(1, 1)})
                EXPECT_TRUE(picture.LocalRect().Contains(ScreenToLocal(picture, corner, Camera::Main())));
            for (const char* name : {"Start/Play", "Settings", "LuckyStarIcon", "ShopTab"}) EXPECT_TRUE(CanTap(name)) << name;
        }
    });
}

TEST_F(Lobby, AfterTheLastLevelMoreAreComingSoon)
{
    PrepareAllCleared();
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(TextOf("Start/Play"), "Continue");
        Tap("Start/Play");
        WaitFor("ComingSoonPopup");
    });
}

TEST_F(Lobby, WhatStandsBetweenLevelsHasTheButtonAndTheTheme)
{
    PrepareCleared(5);
    Play([]
    {
        ChallengeLevelHelper::EnabledByCheat = true;
        WaitForLobby();
        EXPECT_EQ(TextOf("Start/Play"), "Challenge\nLevel");
        EXPECT_EQ(DynamicThemeHelper::CurrentTheme(), DynamicThemeHelper::Theme::ChallengeLevel);
        Tap("Start/Play");
        // Taps once in any case, then for as long as the tutorial is shown, so the number of its
        // pages does not matter.
        for (int taps = 0; taps == 0 || IsShown("UITutorialPopup"); ++taps) TapAt({360, 1200}), Wait(0.5);
        Tap("ChallengeLevelReadyPopup/Skip");
        WaitUntilGone("ChallengeLevelReadyPopup");
        // Skip gives up the challenge and no more: the button moves on to level 6, but that
        // level's own popup stays closed.
        EXPECT_EQ(TextOf("Start/Play"), "Level 6");
        EXPECT_FALSE(IsShown("ReadyPopup"));
    });
}

TEST_F(Lobby, ADoubleTapOnItsButtonSkipsNothing)
{
    AllowEvents({"ChallengeLevel"});
    MiniGame::areOffered = true;
    for (const int cleared : {7, 116})
    {
        PrepareCleared(cleared);
        Prepare([] { ChallengeLevelHelper::HasShownTutorial = true; });
        Play([]
        {
            WaitForLobby();
            const std::string offer = TextOf("Start/Play");
            // Worked out before the first tap, so all fifteen land on the same spot, whatever has
            // come to lie there by then.
            const Vector2 leftOnIt = OnScreen(WaitFor("Start/Play")) - Vector2(150, 0);
            for (int tap = 0; tap < 15; ++tap) TapAt(leftOnIt);
            Wait(1);
            // Either the button is gone or it still makes the same offer. Another text would mean
            // that a later tap had passed the offer by.
            EXPECT_TRUE(!IsShown("Start/Play") || TextOf("Start/Play") == offer) << offer;
        });
    }
}

TEST_F(Lobby, ItAsksForARatingAfterALevelAtMostEveryThreeDaysUntilItHasOne)
{
    PrepareCleared(21);
    Play([]
    {
        ComeBackFrom(21);
        Tap("HavingFunPopup/No");
        Tap("SendUsFeedbackPopup/No");
        // The same day again. Nothing here closes a HavingFunPopup, so a second question would
        // keep the lobby from being reached.
        ComeBackFrom(21);
        WaitForLobby();
    });
    PassDays(3);
    Play([]
    {
        ComeBackFrom(21);
        Tap("HavingFunPopup/Yes");
        Tap("RateUsPopup/Yes");
        EXPECT_TRUE(RateHandler::DidRate());
    });
}

// ---- entry steps

std::vector<std::string> stepsSeen;
// Makes a step that writes its name to stepsSeen and is finished at once. The lambda keeps just
// the pointer, so the name has to outlive the step, as a literal does.
auto Noting(const char* name)
{
    return [name] { return stepsSeen.emplace_back(name), Task<>::Done(); };
}

TEST_F(Lobby, EachKindOfEntryRunsItsOwnStepsInItsOwnOrder)
{
    PrepareCleared(5);
    Play([]
    {
        // A step runs in the kinds of entry for which it names a phase, and the phase decides its
        // place, not the order of registration. First start: end at 21, dice at 91. Back from a
        // level: dice at 51, begin at 91. The redraw further down is neither, so it runs none of
        // them.
        const EntryStep dice("DailyDiceQuestEnd", {.First = EntryPhase::Events + 91, .FromLevel = EntryPhase::Events + 51}, Noting("dice")),
            begins("UltimateSundaeStart", {.FromLevel = EntryPhase::Events + 91}, Noting("begin")),
            ends("UltimateSundaeEnd", {.First = EntryPhase::Events + 21}, Noting("end"));
        WaitForLobby();
        EXPECT_EQ(std::exchange(stepsSeen, {}), (std::vector<std::string>{"end", "dice"}));
        ComeBackFrom(6);
        WaitForLobby();
        EXPECT_EQ(std::exchange(stepsSeen, {}), (std::vector<std::string>{"dice", "begin"}));
        LevelPage::Instance->Redraw();
        Wait(1);
        EXPECT_TRUE(stepsSeen.empty());
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

TEST_F(Lobby, AStepThatFailsOrKeepsTheLockCostsTheOthersNothing)
{
    PrepareCleared(5);
    Play([]
    {
        // Takes the lock, never gives it back and fails a frame later, when the task has already
        // been suspended once. The queue has to report the failure, lift the lock and still go on
        // to the dice.
        const EntryStep fails("UltimateSundaeEnd", {.First = EntryPhase::Events + 21}, []() -> Task<>
        {
            ScreenMultiLock::Lock();
            co_await Frame.Next();
            throw std::runtime_error("no luck");
        });
        const EntryStep dice("DailyDiceQuestEnd", {.First = EntryPhase::Events + 91, .FromLevel = EntryPhase::Events + 51}, Noting("dice"));
        WaitForLobby();
        EXPECT_TRUE(WasLogged("Error on UltimateSundaeEnd | "));
        EXPECT_TRUE(WasLogged(" | runtime_error | no luck"));
        EXPECT_FALSE(WasLogged("UltimateSundaeEnd |  | ")) << "the calls that led to it are missing";
        EXPECT_TRUE(WasLogged("Activated ScreenMultiLock at UltimateSundaeEnd"));
        EXPECT_EQ(stepsSeen.size(), 1u);
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

TEST_F(Lobby, NoStepRunsOnceThePlayerIsOnHisWayToALevel)
{
    PrepareCleared(5);
    Play([]
    {
        // Leaves for level 6 at phase 21 and reports itself done. The queue could now go on to the
        // dice at 91, but must not.
        const EntryStep leaves("UltimateSundaeEnd", {.First = EntryPhase::Events + 21},
                               [] { return LevelPage::GoToLevel(6), Task<>::Done(); });
        const EntryStep dice("DailyDiceQuestEnd", {.First = EntryPhase::Events + 91, .FromLevel = EntryPhase::Events + 51}, Noting("dice"));
        WaitUntil([] { return SwitchSceneManager::CurrentPage == PageType::Play; });
        EXPECT_TRUE(stepsSeen.empty());
    });
}

TEST_F(Lobby, AnEntryThatIsCutShortDoesNotLiftTheCurtainOfTheNext)
{
    PrepareCleared(5);
    Play([]
    {
        const EntryStep asks("DailyDiceQuestEnd", {.First = EntryPhase::Events + 91, .FromLevel = EntryPhase::Events + 51},
                             [] { return PopupUtility::ShowAsync<ComingSoonPopup>(); });
        WaitFor("ComingSoonPopup");
        // The open popup keeps the first entry from ending. No frame passes between the two
        // redraws, so an entry is cut short while another is already asked for.
        LevelPage::Instance->Redraw();
        LevelPage::Instance->Redraw();
        // The button must stay out of reach until the last entry has ended, even if one that was
        // cut short finishes late. The loop gives up after 120 frames, and the check for a
        // tappable button then tells whether the end was reached.
        for (int frame = 0; frame < 120 && !LevelPage::Instance->IsEnterProcessEnd(); ++frame, Step()) EXPECT_FALSE(CanTap("Start/Play"));
        EXPECT_FALSE(IsShown("ComingSoonPopup"));
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

TEST_F(Lobby, ANewDaysBackgroundWaitsForWhatTheEntryHasStillToShow)
{
    PrepareCleared(5);
    Play([]
    {
        const EntryStep asks("UltimateSundaeEnd", {.First = EntryPhase::Events + 21},
                             [] { return PopupUtility::ShowAsync<ComingSoonPopup>(); });
        const EntryStep dice("DailyDiceQuestEnd", {.First = EntryPhase::Events + 91, .FromLevel = EntryPhase::Events + 51}, Noting("dice"));
        WaitUntil([] { return CanTap("ComingSoonPopup/Close"); });
        SeasonThemeHelper::CalculateTheme();
        Wait(0.5);
        EXPECT_EQ(LevelPage::EnterCount, 1);
        Tap("ComingSoonPopup/Close");
        WaitUntil([] { return LevelPage::EnterCount == 2; });
        WaitForLobby();
        // A redraw runs no dice step, so this one note shows that the first entry went through its
        // queue before the page was drawn anew.
        EXPECT_EQ(stepsSeen, std::vector<std::string>{"dice"});
    });
}

TEST_F(Lobby, ARedrawWaitsUntilThePageHasBeenEntered)
{
    PrepareCleared(5);
    Play([]
    {
        WaitUntil([] { return LevelPage::EnterCount == 1; });
        // The count rises when an entry begins, not when it ends, so this call comes while the
        // first entry may still be running.
        LevelPage::Instance->Redraw();
        WaitUntil([] { return LevelPage::EnterCount == 2; });
        WaitForLobby();
        EXPECT_FALSE(WasLogged("cannot be entered"));
        EXPECT_TRUE(CanTap("Start/Play"));
    });
}

// As a step it queues one more under the other of two names, so the queue never runs dry by
// itself. The blank note in stepsSeen serves to count the runs.
Task<> QueueAnother()
{
    const char* other = LevelPageEnterTask::CurrentRunningTask->Name == "PiggyBank" ? "Community" : "PiggyBank";
    stepsSeen.emplace_back();
    LevelPageEnterTask::AddTaskAfter("None", New<LevelPageEnterTask>(other, QueueAnother), true);
    co_return;
}

TEST_F(Lobby, StepsChangeTheQueueButNotForEver)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        const auto task = [](const char* name) { return New<LevelPageEnterTask>(name, Noting("")); };
        // Adding after "None" puts a task at the front, which gives DailyReward, DailySpin.
        // HeroRush then goes behind DailyReward and SeasonPass before DailySpin. The second
        // HeroRush is dropped, as that name is already queued, and taking out DailyReward leaves
        // the three expected below.
        LevelPageEnterTask::AddTaskAfter("None", task("DailySpin"), false);
        LevelPageEnterTask::AddTaskAfter("None", task("DailyReward"), false);
        LevelPageEnterTask::AddTaskAfter("DailyReward", task("HeroRush"), true);
        LevelPageEnterTask::AddTaskBefore("DailySpin", task("SeasonPass"), true);
        LevelPageEnterTask::AddTaskAfter("DailySpin", task("HeroRush"), true);
        EXPECT_TRUE(LevelPageEnterTask::RemoveTask("DailyReward"));
        EXPECT_FALSE(LevelPageEnterTask::RemoveTask("DailyReward"));
        std::vector<std::string> queued;
        for (const auto& one : *LevelPageEnterTask::CurrentTasks) queued.push_back(one->Name);
        EXPECT_EQ(queued, (std::vector<std::string>{"HeroRush", "SeasonPass", "DailySpin"}));

        // Replaces the queue with one step that keeps refilling it. Odd runs are PiggyBank and
        // even ones Community, so after the 51st run a Community is waiting, and that is the name
        // in the log when the pass is stopped.
        LevelPageEnterTask::CurrentTasks->assign(1, New<LevelPageEnterTask>("PiggyBank", QueueAnother));
        const Task<> pass = LevelPageEnterTask::ProcessAllTasks({});
        WaitUntil([&] { return pass.IsDone(); });
        EXPECT_EQ(stepsSeen.size(), 51u);
        EXPECT_TRUE(WasLogged("Infinite Loop on Community!"));
    });
}

std::string invitations;

// Without a turn the step ends silently. With one it notes its name and holds the queue until its
// popup is closed.
Task<> Invite(const char* name)
{
    if (!Invitations::TakeTurn()) co_return;
    invitations += name;
    co_await PopupUtility::ShowAsync<ComingSoonPopup>();
}

TEST_F(Lobby, OneInvitationOpensInEachEntryAndWhoWaitedComesFirst)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        const EntryStep race("Race", {.FromLevel = EntryPhase::Events + 41}, [] { return Invite("race "); });
        const EntryStep rush("Rush", {.FromLevel = EntryPhase::Events + 71}, [] { return Invite("rush "); });
        const EntryStep trail("Trail", {.FromLevel = EntryPhase::Offers + 11}, [] { return Invite("trail "); });
        for (int entry = 0; entry < 4; ++entry)
        {
            // Builds the queue of a return from a level and runs it by hand, without leaving the
            // page. The test closes one popup per pass, so a second invitation in the same pass
            // would keep it from finishing.
            LevelPageEnterTask::SetEnterTasksFromPlayScene({}, LevelPage::Instance->EpisodeView(), LevelPage::Instance->Home());
            const Task<> pass = LevelPageEnterTask::ProcessAllTasks({});
            WaitUntil([] { return CanTap("ComingSoonPopup/Close"); });
            Tap("ComingSoonPopup/Close");
            WaitUntil([&] { return pass.IsDone(); });
        }
        // The race has the earliest phase and opens first. Then those who waited go ahead, rush
        // before trail, and the fourth pass comes round to the race again.
        EXPECT_EQ(invitations, "race rush trail race ");
        LevelPageEnterTask::SetJustRedrawTasks(LevelPage::Instance->EpisodeView(), LevelPage::Instance->Home());
        EXPECT_FALSE(Invitations::TakeTurn()) << "the lobby was only drawn anew";
    });
}

TEST_F(Lobby, IconAnimationsOverlapAndEndWithAPause)
{
    PrepareCleared(5);
    Play([]
    {
        const auto secondsOfARun = []
        {
            const double start = Frame.Time;
            const Task<bool> run = IconGainAnimations::Run();
            WaitUntil([&] { return run.IsDone(); });
            return Frame.Time - start;
        };
        WaitForLobby();
        // With no icon to show there must be no closing pause either.
        EXPECT_LT(secondsOfARun(), 0.05);
        const auto gain = [](Ref<IconGainAnimations> run) -> Task<bool>
        {
            co_await run->Overlap(Task<>::Done());
            co_return false;
        };
        const ListEntry rush(IconGainAnimations::Icons, 61, gain);
        const ListEntry jar(IconGainAnimations::Icons, 71, gain);
        // Two icons at 0.33 seconds and a single pause of 0.7 make 1.36 seconds, although the
        // tasks they overlap are already done.
        EXPECT_NEAR(secondsOfARun(), 2 * 0.33 + 0.7, 0.06);
    });
}

}
