/*
 * Plays through the popups around a level: the start window, the offer to continue, the warnings
 * before giving up, the windows after a win or loss, and the question on leaving. Tests set lives,
 * coins or earlier failures directly and then act as a player would, by taps, touches and the back
 * key. Many of them act at awkward moments, while a popup moves or the page changes, or kill the
 * game and start it again. They then check that a life, a price, a reward or a win has been booked
 * exactly once.
 */
#include "engine/core/Clock.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"
#include "game/data/UserLevelData.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rewards/GainAnimateHelper.h"
#include "sandbox/Command.h"
#include "tests/game/analytics/Reported.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/economy/shop/Buying.h"
#include "tests/GameTest.h"

namespace Custom
{

struct LevelPopups : GameTest
{
    static int Count(std::string_view itemId) { return Wallet::GetItemCount(itemId); }
    // Reads the controller of the level in progress, so there has to be one; after entering a
    // level, WaitForTurn comes first.
    static int Moves() { return CurrentGameData::PlayController()->AllowedMove(); }
    static int Pieces(EntityIndex kind) { return CurrentGameData::PlayController()->GetEntityCount(kind); }
};

TEST_F(LevelPopups, TheFirstLevelsFollowEachOtherAndTheFifthIsOfferedInTheLobby)
{
    AskForConsent();
    Play([]
    {
        Tap("SheetPositive");
        for (int level = 1; level <= 4; ++level)
        {
            // No EnterLevel is needed: the first start and the Next button lead straight to a
            // board. LevelPage::Instance therefore stays empty until the fourth level is won.
            WaitForTurn();
            EXPECT_EQ(CurrentGameData::LevelIndex(), level);
            EXPECT_FALSE(LevelPage::Instance);
            EXPECT_FALSE(GainAnimateHelper::NeedAnimate(GainWhere::BonusCoin));
            WinLevel();
            WaitUntil([] { return CurrentGameData::PlayController()->GetCurrentStateIndex() == GameStateIndex::BONUS; });
            // Start and end are the same point, so this is a bare touch. It cuts the bonus time
            // short.
            Drag({20, 640}, {20, 640}, 1);
            Tap("ClearPopup/Next");
        }
        WaitUntil([] { return CanTap("LuckyStarPopup/Play"); }); // the first sight of the lobby
        TapAt({30, 700}); // it fills the screen, so that no touch lies outside
        EXPECT_TRUE(CanTap("LuckyStarPopup/Play"));
        PressBack(); // the next level is offered unasked
        EXPECT_EQ(TextOf("ReadyPopup/Title"), "Level 5");
        EXPECT_TRUE(LevelPage::Instance);
        EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 4);
    });
}

TEST_F(LevelPopups, AWinShowsItsStarBeforeItsButtonsAndCountsTheCoinsOfASkippedBonusTime)
{
    PrepareCleared(4);
    Play([]
    {
        // Three earlier failures are put on record so that their reset by the win can be seen.
        FailCount::Set(5, 3);
        EnterLevel(5);
        const int before = Count(ItemId::Coin);
        WinLevel();
        WaitUntil([] { return CurrentGameData::PlayController()->GetCurrentStateIndex() == GameStateIndex::BONUS; });
        Drag({20, 640}, {20, 640}, 1);
        WaitFor("ClearPopup");
        Wait(0.35);
        // Too early: the star is still coming in. The press must neither close the popup nor bring
        // its buttons forward. The same key works at the end of the test, once everything is
        // shown.
        PressBack();
        EXPECT_FALSE(IsShown("ClearPopup/Next"));
        Wait(0.55);
        Shoot("level_popups/feast");
        Wait(2);
        EXPECT_GT(Count(ItemId::Coin), before);
        // The count before the win is the base, so the difference holds the coins of the whole
        // bonus time although it was skipped. The popup has to name the same sum that the wallet
        // has gained.
        EXPECT_EQ(TextOf("ClearPopup/Coins"), std::to_string(Count(ItemId::Coin) - before));
        EXPECT_EQ(FailCount::Get(5), 0);
        PressBack();
        WaitForLobby();
    });
}

TEST_F(LevelPopups, ContinuesCost900AndThen1900WithALinePiece)
{
    PrepareCleared(4);
    Play([]
    {
        EnterLevel(5);
        // One coin short of the price, so the button leads to the store and nothing is taken.
        Own(ItemId::Coin, 899);
        LoseLevel();
        WaitFor("OutOfMoveRibbonPopup");
        Wait(0.7);
        Shoot("level_popups/out_of_moves");
        Tap("ContinuePopup/Coins");
        WaitFor("StorePopup");
        Wait(1);
        PressBack();
        WaitUntilGone("StorePopup");
        EXPECT_EQ(Count(ItemId::Coin), 899);

        // Exactly enough for both continues: 2800 less 900 leaves 1900, and the second one takes
        // all of that.
        Own(ItemId::Coin, 2800);
        Tap("ContinuePopup/Coins");
        WaitForTurn();
        EXPECT_EQ(std::pair(Count(ItemId::Coin), Moves()), std::pair(1900, 5));

        // The board may already hold line pieces, so they are counted before the second continue
        // adds one.
        const int lines = Pieces(EntityIndex::LINE_PIECE);
        LoseLevel();
        Tap("ContinuePopup/Coins");
        WaitForTurn();
        EXPECT_EQ(std::tuple(Count(ItemId::Coin), Moves(), Pieces(EntityIndex::LINE_PIECE)), std::tuple(0, 5, lines + 1));
        EXPECT_EQ(FailCount::Get(5), 0);
    });
}

TEST_F(LevelPopups, AMastersContinuesAreReportedAndHisLossWithTheStreakThatItEnds)
{
    PrepareCleared(11);
    PlayAndKill([]
    {
        using Rows = std::vector<Reported::Texts>;
        EnterLevel(12);
        EventStanding::IsMaster = true;
        EventStanding::WinStreakCountAfterActivated = 7;
        CharacterBoosterData::SetMasterClearCount(3);
        // Enough for one continue at 900. The second loss finds an empty purse and is given up.
        Own(ItemId::Coin, 900);
        LoseLevel();
        Tap("ContinuePopup/Coins");
        LoseLevel();
        // The comma operator runs the press and the 10 frames first; the last part alone decides
        // whether to go on. This gets past however many warnings there are.
        WaitUntil([] { return PressBack(), Step(10), IsShown("FailPopup"); });
        Reported::WaitForAll();
        // One row for each of the two losses: the first was bought off, the second was not.
        EXPECT_EQ(Reported::Rows("master_continue"), (Rows{{"12", "1", "C", "1", "1"}, {"12", "0", "", "2", "1"}}));
        // The 3 and the 7 are the values set at the start. The report has to take them before the
        // loss resets the clear count to 0.
        EXPECT_EQ(Reported::Rows("master_fail"), (Rows{{"12", "3", "7", "1"}}));
        EXPECT_EQ(CharacterBoosterData::MasterClearCount(), 0);
    });
}

TEST_F(LevelPopups, ARaisedOfferFliesInAndATicketPaysForItOnceConfirmed)
{
    PrepareCleared(4);
    Play([]
    {
        FailCount::Set(5, 3);
        EnterLevel(5);
        Own(ItemId::ContinueTicket, 2);
        LoseLevel();
        // Has to be read at once: the popup opens with the plain 5 moves and turns to the raised
        // 35 afterwards.
        EXPECT_EQ(TextOf("ContinuePopup/Moves"), "+5");
        Wait(0.75);
        Shoot("level_popups/raised_offer");
        Tap("ContinuePopup/Ticket");
        EXPECT_EQ(TextOf("ContinuePopup/Moves"), "+35");
        Tap("ContinueTicketConfirmPopup/Close");
        Tap("ContinuePopup/Ticket");
        // Asked while the confirmation is open for the second time. Neither opening nor closing it
        // may cost a ticket; Use alone takes one.
        EXPECT_EQ(Count(ItemId::ContinueTicket), 2);
        Tap("ContinueTicketConfirmPopup/Use");
        WaitForTurn();
        EXPECT_EQ(std::pair(Count(ItemId::ContinueTicket), Moves()), std::pair(1, 35));
    });
}

TEST_F(LevelPopups, AWinIsAsGreatAsItsOwnLevelWasHard)
{
    PrepareCleared(4);
    Play([]
    {
        WaitForLobby();
        // Says how hard these levels are on the map. Other modes have levels of their own under
        // the same numbers: 30 is no hard level in DailyEvent, while 12 is one in Challenge. The
        // moves left are the same in all three calls, so they do not make the difference.
        constexpr int hardOnTheMap = 30, easyOnTheMap = 12;
        const auto cheerFor = [](LevelPlayMode mode, int level)
        {
            const auto param = New<PlayPageParam>();
            param->LevelPlayMode = mode;
            param->oneBasedLevelIndex = level;
            return CheerFor({.playPageParam = param, .remainMove = 9});
        };
        EXPECT_EQ(cheerFor(LevelPlayMode::Normal, hardOnTheMap), WinCheer::HardLevel);
        EXPECT_EQ(cheerFor(LevelPlayMode::DailyEvent, hardOnTheMap), WinCheer::Short);
        EXPECT_EQ(cheerFor(LevelPlayMode::Challenge, easyOnTheMap), WinCheer::HardLevel);
    });
}

TEST_F(LevelPopups, NoCoinsAreTakenWithoutALevelToGoOnWith)
{
    PrepareCleared(4);
    Play([]
    {
        WaitForLobby();
        Own(ItemId::Coin, 900);
        // The parameter is empty, so there is no level to continue. The purse holds the full
        // price, which leaves the missing level as the reason why nothing is taken.
        PopupUtility::Show<ContinuePopup>({});
        Tap("ContinuePopup/Coins");
        WaitUntilGone("ContinuePopup");
        EXPECT_EQ(Count(ItemId::Coin), 900);
    });
}

TEST_F(LevelPopups, GivingUpLeadsThroughTheWarningsToAnotherTry)
{
    PrepareCleared(9);
    Play([]
    {
        EnterLevel(10);
        // Waits for the turn before the moves are read. The number is compared after the retry,
        // which must begin with a full set again.
        const int moves = (WaitForTurn(), Moves());
        LoseLevel();
        WaitUntil([] { return CanTap("ContinuePopup/Close"); });
        // A touch above the popup moves it out of the way to show the board; the touch in the
        // middle brings it back.
        Drag({360, 10}, {360, 10}, 1);
        Wait(0.7);
        Shoot("level_popups/minimized");
        EXPECT_FALSE(CanTap("ContinuePopup/Close") || IsShown("ContinuePopup/CoinBar"));
        Drag({360, 640}, {360, 640}, 1);
        Wait(0.7);

        PressBack();
        // This press falls into the entry of the first warning and must not count as an answer to
        // it. Otherwise the second warning would already be up after the wait.
        PressBack(); // while the warning comes in
        Wait(1);
        EXPECT_TRUE(IsShown("HeartFailInfo") && !IsShown("StarFailInfo") && !IsShown("HeartFailInfo/Last"));
        EXPECT_EQ(TextOf("ContinuePopup/Warning/Desc"), "Really give up? 5 more moves take you closer!"); // nothing is done yet
        Shoot("level_popups/first_warning");
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("StarFailInfoAdditional/Gauge"), "10/10");
        Wait(0.3);
        Shoot("level_popups/second_warning");
        Tap("ContinuePopup/Close");

        WaitFor("FailPopup");
        Wait(1);
        PressBack();
        EXPECT_EQ(FailCount::Get(10), 1);
        EXPECT_EQ(PlayerInfo::HighestAttemptedLevelIndex(), 10);
        Tap("FailPopup/Retry");
        // A new friend may be introduced before the start window, so either of the two is accepted
        // here.
        WaitUntil([] { return CanTap("ReadyPopup/Play") || CanTap("NewFriend"); });
        if (IsShown("NewFriend")) Tap("NewFriend");
        Tap("ReadyPopup/Play");
        WaitForTurn();
        // Of 5 lives one went with the lost level and one with the retry, which leaves 3.
        EXPECT_EQ(std::pair(Moves(), HeartSystemHelper::GetCurrentHeartCount()), std::pair(moves, 3));
    });
}

TEST_F(LevelPopups, AFailedReportDoesNotCostTheFailPopupAndNoRetryIsHadWithoutALife)
{
    Play([]
    {
        const ExpectedFailure expected("an event is broken");
        // The handler stays registered until the end of the block. Its lambda is no coroutine, so
        // the exception is thrown by the call itself and not by a task that is awaited later.
        const ListEntry broken(LevelRecords::Failed, LevelRecords::Phase::Counts,
                               [](GameEndResult) -> Task<> { throw std::runtime_error("an event is broken"); });
        WaitForTurn();
        // Uses up the lives while the level is already running. The loss can still be played to
        // its end, but the next start leads to the purchase of lives.
        HeartSystemHelper::UseHeart(HeartSystemHelper::GetCurrentHeartCount());
        LoseLevel();
        Tap("ContinuePopup/Close");
        WaitFor("HeartFailInfo/Last");
        Tap("ContinuePopup/Close");
        Tap("FailPopup/Retry");
        Tap("ReadyPopup/Play");
        Tap("HeartPurchasePopup/Close");
        Tap("ReadyPopup/Close");
        WaitForLobby();
    });
}

TEST_F(LevelPopups, LeavingALevelIsConfirmedFirst)
{
    Play([]
    {
        WaitForTurn();
        // PlayOn comes first because it keeps the level going. The check at the top of the second
        // round shows that he is still in it, and Leave then ends it.
        for (const char* answer : {"PlayExitPopup/PlayOn", "PlayExitPopup/Leave"})
        {
            EXPECT_FALSE(LevelPage::Instance);
            Tap("Gear");
            Wait(0.3);
            Tap("Settings/Quit");
            EXPECT_EQ(TextOf("PlayExitPopup/Loss"), "You will lose a life.");
            Tap(answer);
        }
        WaitForLobby();
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 4);
    });
}

TEST_F(LevelPopups, LeavingLosesALifeExactlyWhenTheLevelHasCostOne)
{
    PrepareCleared(11);
    for (const bool isFree : {true, false})
    {
        SCOPED_TRACE(isFree ? "begun while lives were unlimited, left after that" : "begun with a life, left while they are unlimited");
        // The lives are read anew in each round, so the second does not depend on what the first
        // has cost.
        const int before = PlayAndKill([isFree]
        {
            WaitForPage();
            const int lives = HeartSystemHelper::GetCurrentHeartCount();
            if (isFree) HeartSystemHelper::AddInfinityTime(600, GainFrom::Unknown);
            EnterLevel(12);
            WaitForTurn();
            MakeMove();
            WaitForTurn();
            // Turns the state round after the level has begun: the 600 from before are taken away
            // again, or 600 are added.
            HeartSystemHelper::AddInfinityTime(isFree ? -600 : 600, GainFrom::Unknown);
            Step();
            return lives;
        });
        Play([=]
        {
            // The level goes on after the kill. What it has cost must have been saved with it,
            // because whether lives are unlimited now says the opposite of what held at its start.
            WaitForTurn();
            EXPECT_EQ(HeartSystemHelper::IsInfinityTime(), !isFree);
            Tap("Gear");
            Wait(0.3);
            Tap("Settings/Quit");
            EXPECT_EQ(TextOf("PlayExitPopup/Loss"), isFree ? "You won't lose a life." : "You will lose a life.");
            Tap("PlayExitPopup/Leave");
            WaitForLobby();
            EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), isFree ? before : before - 1);
        });
    }
}

/// All popups around a level ask here.
TEST_F(LevelPopups, WhatIsShownAsLostIsWhatTheLevelHasCost)
{
    using enum LevelPlayMode;
    struct Case
    {
        bool isUnlimitedAtFirst, isUnlimitedNow;
        std::string_view ofLives, ofCards, ofNothing; // by what the kind of level costs
    };
    // What was paid at the start decides: a life stays broken even if lives are unlimited by now,
    // and one that was never taken is not shown as lost. Cards do not depend on lives at all. A
    // level that costs nothing follows the present state alone.
    constexpr Case cases[] = {{false, false, "heart_broken", "MagicCard", "BigHeart"},
                              {false, true, "heart_broken", "MagicCard", "heart_infinity"},
                              {true, true, "heart_infinity", "MagicCard", "heart_infinity"},
                              {true, false, "BigHeart", "MagicCard", "BigHeart"}};
    PrepareCleared(30);
    Play([&]
    {
        GoToLobby();
        const auto setUnlimited = [](bool isOn)
        {
            // Changes the time when the state differs and not otherwise, so the 600 never add up
            // over the cases.
            if (isOn != HeartSystemHelper::IsInfinityTime()) HeartSystemHelper::AddInfinityTime(isOn ? 600 : -600, GainFrom::Unknown);
        };
        for (const LevelPlayMode mode : {Normal, MarshmallowCup, Challenge, Match3D, DailyEvent, MiniGame, MiniGame2})
            for (const Case& one : cases)
            {
                SCOPED_TRACE(
                    fmt::format("{}, lives unlimited: {} at first, {} now", NameOf(mode), one.isUnlimitedAtFirst, one.isUnlimitedNow));
                const Ref<PlayPageParam> level = New<PlayPageParam>();
                level->LevelPlayMode = mode;
                CurrentGameData::Begin(level);
                const LevelKind& kind = CurrentGameData::Kind();
                // The order matters: the first state must hold when LevelLife::Begin and Pay run,
                // and the second when the picture is asked for.
                setUnlimited(one.isUnlimitedAtFirst);
                LevelLife::Begin();
                if (kind.Pay) kind.Pay();
                setUnlimited(one.isUnlimitedNow);
                // A kind without Pay costs nothing, DailyEvent costs cards, and the other kinds
                // with a Pay cost lives.
                EXPECT_EQ(LevelLife::Shown().picture, !kind.Pay ? one.ofNothing : mode == DailyEvent ? one.ofCards : one.ofLives);
                EXPECT_EQ(LevelLife::IsAtStake(), LevelLife::Shown().words != "EXIT_LOSES_NOTHING");
                // Returns the price, so that all 28 cases, 7 modes by 4 rows, start from the same
                // stock.
                if (kind.GiveBack) kind.GiveBack();

                // Begun with true, the level is announced as a trial, whatever its mode and
                // whether or not lives are unlimited.
                LevelLife::Begin(true);
                EXPECT_EQ(LevelLife::Shown().words, "EXIT_TRIAL");
            }
    });
}

TEST_F(LevelPopups, AMakersTrialSaysThatItCostsNothing)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        const Ref<PlayPageParam> level = PlayPageParam::OfLevel(31);
        level->fromEdit = level->fromLobby = true;
        // Starts through LevelRoad with a parameter made by hand, because the level has to carry
        // the two flags set above.
        LevelRoad::Start(level);
        WaitForTurn();
        Tap("Gear");
        Wait(0.3);
        Tap("Settings/Quit");
        EXPECT_EQ(TextOf("PlayExitPopup/Loss"), "Only a trial: you lose nothing.");
        Tap("PlayExitPopup/PlayOn");
        LoseLevel();
        Tap("ContinuePopup/Close");
        WaitFor("TrialFailInfo");
        Wait(1.2);
        Shoot("level_popups/trial");
        Tap("ContinuePopup/Close");
        // Takes all lives away. The retry must start nevertheless, without the purchase popup that
        // an ordinary level would bring.
        HeartSystemHelper::UseHeart(5);
        Tap("FailPopup/Retry");
        Tap("ReadyPopup/Play");
        WaitForTurn();

        CurrentGameData::PlaySceneHandler->GoToLevelPageForce();
        WaitForLobby();
        Tap("Start/Play");
        WaitFor("ReadyPopup/Goals");
    });
}

/// Whatever leads the player away, from the frame of the win to the last popup: he has won, once, and is paid.
TEST_F(LevelPopups, AWinCountsWheneverHeLeaves)
{
    PrepareCleared(24);
    Play([]
    {
        WaitForLobby();
        int level = 24;
        // The moments reach from the very frame of the win to well after it, so the page changes
        // under different stages of the ending.
        for (const int frames : {0, 1, 40, 90, 150, 240, 400})
        {
            SCOPED_TRACE(fmt::format("{} frames after the win", frames));
            const int coins = Count("coin");
            EnterLevel(++level);
            WinLevel();
            Step(frames);
            SwitchSceneManager::SwitchPage(PageType::Level);
            WaitForLobby();
            EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), level);
            EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5);
            // A lower bound, because the moves that were left can bring more than the 20 coins.
            EXPECT_GE(Count("coin"), coins + 20);
        }

        // He was about to give up.
        EnterLevel(++level);
        WaitForTurn();
        const int coins = Count("coin");
        Tap("Gear");
        Wait(0.3);
        Tap("Settings/Quit");
        WaitFor("PlayExitPopup/Leave");
        // The level is won while the question is still open. Leave must then keep the win and must
        // not take a life.
        CurrentGameData::PlayController()->PushState(Gildrake::GameStateIndex::SUCCESS);
        Tap("PlayExitPopup/Leave");
        WaitForLobby();
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), level);
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5);
        EXPECT_GE(Count("coin"), coins + 20);
    });
}

TEST_F(LevelPopups, WhoeverChangesThePageWhileALastPopupClosesHasHisWay)
{
    PrepareCleared(1);
    Play([]
    {
        WaitForPage();
        const std::pair<const char*, int> ends[] = {{"ClearPopup/Next", 2}, {"FailPopup/Retry", 13}, {"FailPopup/Close", 13}};
        for (const auto& [button, level] : ends)
            for (const int frames : {0, 1, 2})
            {
                SCOPED_TRACE(fmt::format("{} frames after {}", frames, button));
                // Refilled in each round, because a lost level costs a life. From 5, a win must
                // end at 5 and a loss at 4; one life less would mean that the closing popup had
                // still begun a level.
                HeartSystemHelper::GainHeart(5, GainFrom::Unknown);
                EnterLevel(level);
                WaitForTurn();
                // A loss is ended directly through the controller, so that FailPopup comes without
                // the offer to continue.
                if (level == 2) WinLevel();
                else CurrentGameData::PlayController()->OnGameEnd(false, true);
                Tap(button);
                Step(frames);
                SwitchSceneManager::SwitchPage(PageType::Level);
                WaitUntil([] { return LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd(); });
                EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), level == 2 ? 5 : 4) << "another level was begun";
            }
    });
}

TEST_F(LevelPopups, NothingOfALossFollowsHimWhoLeavesMeanwhile)
{
    PrepareCleared(24);
    Play([]
    {
        WaitForPage();
        // Three stages of a loss: the bare board, the ribbon and the offer. Leaving at any of them
        // must keep the later popups from opening over the lobby.
        for (const char* shown : {"Board", "OutOfMoveRibbonPopup", "ContinuePopup"})
        {
            SCOPED_TRACE(shown);
            EnterLevel(20);
            LoseLevel();
            WaitFor(shown);
            SwitchSceneManager::SwitchPage(PageType::Level);
            WaitUntil([] { return LevelPage::Instance && !SwitchSceneManager::OnLoading; });
            for (const char* popup : {"ContinuePopup", "FailPopup"}) EXPECT_FALSE(IsShown(popup)) << popup;
            // Closes what the lobby may have opened by itself, so that it is not in the way of the
            // next round.
            PopupUtility::CloseAll();
        }
    });
}

TEST_F(LevelPopups, LevelSevenTeachesItsBoostersOnce)
{
    PrepareCleared(6);
    Play([]
    {
        WaitForLobby();
        Own(ItemId::Bomb, 4);
        Tap("Start/Play");
        WaitFor("ReadyPopup/Lesson");
        // The lesson gives one of each kind that is missing and leaves the 4 bombs alone, hence 1,
        // 4 and 1.
        EXPECT_EQ(std::tuple(Count(ItemId::Line), Count(ItemId::Bomb), Count(ItemId::Rainbow)), std::tuple(1, 4, 1));
        PressBack();
        Wait(0.5);
        EXPECT_FALSE(CanTap("ReadyPopup/Play"));
        // The position is taken once, before the lesson goes away. Both taps then hit the same
        // place 0.15 seconds apart, and the second must not undo the choice of the first.
        const Vector2 rainbow = OnScreen(*Find("ReadyPopup/Boosters/Rainbow"));
        for (int tap = 0; tap < 2; ++tap) TapAt(rainbow), Wait(0.15);
        WaitUntilGone("ReadyPopup/Lesson");
        EXPECT_TRUE(BoosterHelper::IsAnyReadyBoosterSelected()) << "a double tap takes the booster";
        Tap("ReadyPopup/Close");

        Tap("Start/Play");
        WaitUntil([] { return CanTap("ReadyPopup/Play"); });
        // The second opening has no lesson, and the booster chosen before is not carried over.
        EXPECT_FALSE(IsShown("ReadyPopup/Lesson") || BoosterHelper::IsAnyReadyBoosterSelected());
        Drag({10, 640}, {10, 640}, 1);
        WaitUntilGone("ReadyPopup");
    });
}

TEST_F(LevelPopups, BoostersBoughtForATimeAboveTheStartWindowAreChosenThere)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        WaitForTheStore();
        // The window is open before the purchase, so it has to notice the new boosters by itself
        // and select the bomb without being reopened.
        PopupUtility::Show<ReadyPopup>(31);
        WaitFor("ReadyPopup/Play");
        EXPECT_FALSE(IsShown("ReadyPopup/Unlimited"));
        StoreSystem::BuyItem("bombbundle", {.where = "test"}).Start();
        Tap(PaySheet::Buy);
        WaitFor("ReadyPopup/Unlimited/Time");
        EXPECT_TRUE(BoosterHelper::IsReadyBoosterSelected(BoosterExtension::ToBoosterIndex(BoosterType::BOMB)));
    });
}

TEST_F(LevelPopups, NoLevelStartsWithAFriendWhoCannotCome)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        PopupUtility::Show<ReadyPopup>(102);
        Tap("ReadyPopup/Windows/Rainbow");
        WaitFor("ToastMessageAnim");
        // The first message has to be gone before Play is tapped, or its text could be read in
        // place of the second.
        WaitUntilGone("ToastMessageAnim");
        Tap("ReadyPopup/Play");
        EXPECT_EQ(TextOf("ToastMessageAnim"), "The Master will be back soon!");
        Wait(0.5);
        Shoot("level_popups/friend_unavailable");
        Tap("ReadyPopup/Close");
        WaitUntilGone("ReadyPopup");
        EXPECT_TRUE(LevelPage::Instance);
    });
}

TEST_F(LevelPopups, TheMissionRibbonLeavesByItselfOrAtATap)
{
    Play([]
    {
        WaitForTurn();
        const auto level = CurrentGameData::Controller<CustomPlayGameController>();
        PopupUtility::Show<ReadyRibbonPopup>(level);
        Wait(0.6);
        Shoot("level_popups/missions");
        // The back key does not close the ribbon; it goes when its own time is up.
        PressBack();
        Wait(0.2);
        EXPECT_TRUE(PopupUtility::IsOpening<ReadyRibbonPopup>());
        WaitUntilGone("ReadyRibbonPopup");

        PopupUtility::Show<ReadyRibbonPopup>(level);
        Wait(0.6);
        Drag({360, 640}, {360, 640}, 1);
        EXPECT_FALSE(PopupUtility::IsOpening<ReadyRibbonPopup>());
        // The touch has closed the ribbon before its time was up. Another popup now stands in its
        // place and must outlast that time.
        PopupUtility::Show<ReadyPopup>(1);
        Wait(2);
        EXPECT_TRUE(IsShown("ReadyPopup")) << "the ribbon's timer closes nothing else";
    });
}

TEST_F(LevelPopups, BannersSwipeByThemselvesAndBoughtTicketsTakeThePlaceOfThePrice)
{
    Play([]
    {
        // Makes a banner that offers itself to the continue popup and gives nullopt to other
        // hosts.
        const auto banner = [](const char* name)
        {
            return [name](BannerStrip::Host host)
            { return host == BannerStrip::Host::ContinuePopup ? std::optional<std::string>(name) : std::nullopt; };
        };
        // Registered against their order on purpose: -2 comes before -1, so ListRow is first
        // although it is added second.
        const ListEntry second(BannerStrip::Banners, -1, banner("Well")), first(BannerStrip::Banners, -2, banner("ListRow"));
        WaitForTheStore();
        LoseLevel();
        BannerStrip& strip = *WaitFor("ContinuePopup/Strip").Get<BannerStrip>();
        EXPECT_TRUE(strip.CurrentTab()->GetNode().Find("ListRow"));
        EXPECT_FALSE(IsShown("ContinuePopup/Peek"));
        WaitUntil([&] { return strip.CurrentTab()->GetNode().Find("Well"); });
        Wait(0.5);
        Shoot("level_popups/banners");

        StoreSystem::BuyItem("continueticketbundle1", {.where = "test"}).Start();
        Tap(PaySheet::Buy);
        WaitUntil([] { return CanTap("BuySuccessPopup/Ok"); });
        // The price stays as it is behind the success popup; the ticket takes its place after Ok.
        EXPECT_TRUE(IsShown("ContinuePopup/Coins"));
        Tap("BuySuccessPopup/Ok");
        WaitUntil([] { return CanTap("ContinuePopup/Ticket"); });
        EXPECT_FALSE(IsShown("ContinuePopup/Coins"));
    });
}

TEST_F(LevelPopups, TheMovesOfThePassComeOnceThoughTheGameIsKilled)
{
    for (const bool isDelivered : {true, false})
    {
        // Each round has a phone of its own, so the pass bought in the first does not count in the
        // second.
        UsePhone(isDelivered ? "first" : "second");
        PrepareCleared(19);
        PlayAndKill([isDelivered]
        {
            WaitForTheStore();
            EnterLevel(20);
            WaitForTurn();
            // Leaves one move, so that the level is lost by really playing it out.
            CurrentGameData::PlayController()->SetAllowedMove(1);
            MakeMove();
            WaitUntil([] { return CanTap("ContinuePopup/Coins"); });
            StoreSystem::BuyItem("newgoldenpass2", {.where = "test"}).Start();
            Tap(PaySheet::Buy);
            // The two moments of the kill: after the goods have arrived, or while the order is
            // paid but not yet delivered.
            if (isDelivered) WaitFor("BuySuccessPopup");
            else WaitUntil([] { return Sandbox::Command::Run({"orders"}).ends_with("paid"); });
        });
        Play([]
        {
            WaitForPage();
            // The level ended with 0 moves and the pass adds 5. Giving them twice would make 10.
            WaitUntil([] { return CurrentGameData::PlayController() && Moves() == 5; });
            // The pass must not save him a second time: this loss leads to the ordinary offer.
            LoseLevel();
            WaitFor("ContinuePopup");
        });
    }
}

TEST_F(LevelPopups, APassThatWasOrderedBeforeTheLevelWasLostBringsNoMoves)
{
    PrepareCleared(19);
    PlayAndKill([]
    {
        WaitForTheStore();
        StoreSystem::BuyItem("newgoldenpass2", {.where = "test"}).Start();
        // The order stays open from before the level until it is approved between the two
        // sessions.
        Tap(PaySheet::Defer);
        EnterLevel(20);
        WaitForTurn();
        MakeMove();
        WaitForTurn();
    });
    Sandbox::Command::Run({"approve"});
    Play([]
    {
        WaitForTurn();
        // The purchase has to be known before the level is lost, or the test would not show that
        // an earlier order brings no moves.
        WaitUntil([] { return StoreSystem::DidBuyToday("newgoldenpass2"); });
        LoseLevel();
        WaitFor("ContinuePopup");
    });
}

}
