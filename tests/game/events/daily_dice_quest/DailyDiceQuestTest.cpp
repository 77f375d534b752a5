/*
 * Checks the dice quest event in two parts. The first tests throws, quests, seasons and the board
 * directly on their objects, with a clock that starts at a fixed time. The second plays the event
 * in the game, where a quest is filled, claimed for dice, the dice are thrown, the token moves and
 * its gifts are booked. There the state is often set by hand in one run and compared after a kill
 * or a change of day. Much of it rests on one split: the result is decided and stored first, and
 * shown later.
 */
#include "game/events/daily_dice_quest/DailyDiceQuest.h"

#include "engine/scene/Template.h"
#include "game/boosters/BoosterHelper.h"
#include "game/events/daily_dice_quest/DiceStage.h"
#include "game/events/daily_dice_quest/DiceZoom.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/CustomHeartController.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"
#include "tests/sandbox/SandboxTest.h"

#include <fmt/ranges.h>

namespace
{

using namespace Engine;
using namespace Custom::DailyDiceQuest;
using Custom::Difficulty, Custom::PlayerInfo, Q7NPlatform::Store::Wallet;
using testing::ElementsAre, testing::IsSubsetOf;

// ---- the rules, without the game

struct DiceRules : SandboxTest
{
    DiceRules()
    {
        // A fixed start makes whatever depends on the date, such as the order of the booster
        // quests below, the same on each run.
        Calendar::FollowFrames(DateTime(2026, 3, 4, 12, 0, 0, DateTime::Kind::Utc));
        Play(0.1);
        PlayerInfo::SetHighestClear(40, true);
    }
    // Finds a quest by a part of its key; the first match wins, and an unknown name throws. The
    // catalogue is built once and shared by later calls, so a quest keeps its progress until it is
    // reset.
    static DailyDiceQuestQuest& Quest(std::string_view name)
    {
        static const std::vector<Ref<::Quest>> all = MakeQuestCatalogue();
        for (const Ref<::Quest>& one : all)
            if (auto& quest = dynamic_cast<DailyDiceQuestQuest&>(*one);
                quest.QuestDescriptionLocalizationKey().find(name) != std::string::npos)
                return quest;
        throw std::invalid_argument(std::string(name));
    }
};

TEST_F(DiceRules, WhoThrowsAllDiceReachesTheChestEachDay)
{
    Dice& dice = TheEvent().Dices;
    // Counts the days by the number of the throw that reached the chest. The extra place is for
    // the last possible throw, as index 0 stands for none.
    std::array<int, Dice::TotalObtainableCount + 1> reached{};
    for (int day = 0; day < 1000; ++day)
    {
        dice.Reset();
        dice.OnGetDice(Dice::TotalObtainableCount);
        int distance = DiceBoard::ChestTile;
        while (distance != 0 && dice.MyDiceCount() > 0)
        {
            const Dice::Faces faces = dice.Throw(distance, 5);
            // Whoever passes the chest has to go round again. On the ring of 28 tiles, a throw of
            // 3 with 1 to go gives -2, and so 26 more.
            distance -= faces[0] + faces[1];
            if (distance < 0) distance += DiceBoard::TileCount;
        }
        ASSERT_EQ(distance, 0) << "on day " << day;
        ++reached[size_t(dice.ThrownDiceCountInThisSeason())];
    }
    // The sum covers the places 0 to 14. The next check makes sure that 15 is really reached, so
    // the limit is exact.
    EXPECT_EQ(std::accumulate(reached.begin(), reached.begin() + 15, 0), 0) << "never before throw 15";
    EXPECT_GT(reached[15], 0);
    dice.Reset();
}

TEST_F(DiceRules, TheLastThrowsAddUpToTheWayToTheChest)
{
    // The arguments are the number of parts, the least and the greatest part, and the sum. Each
    // set comes once, with the larger part first, so 1 and 6 is not listed beside 6 and 1.
    EXPECT_THAT(Combinations(2, 1, 6, 7), ElementsAre(ElementsAre(6, 1), ElementsAre(5, 2), ElementsAre(4, 3)));
    // Here a part is a whole throw of two dice, from 2 to 12.
    EXPECT_THAT(Combinations(2, 2, 12, 20), ElementsAre(ElementsAre(12, 8), ElementsAre(11, 9), ElementsAre(10, 10)));
    // A throw moves 2 to 12 tiles. One tile cannot be thrown, so it takes a whole round more: 29
    // tiles, or 12 + 12 + 5, in three throws. 28 needs three as well, since two reach 24 at most.
    const std::pair<int, int> throwsByDistance[]{{1, 3}, {2, 1}, {12, 1}, {13, 2}, {24, 2}, {28, 3}};
    for (const auto& [distance, throws] : throwsByDistance)
        EXPECT_EQ(Dice::GetMinDiceCountToGetToChestReward(distance), throws) << distance;

    Dice& dice = TheEvent().Dices;
    for (int i = 0; i < 50; ++i) // one tile ahead of it: the way leads round
    {
        dice.Reset();
        dice.OnGetDice(3);
        // With 22 throws made and three dice in hand, the throws are no longer left to chance:
        // together they must give 29.
        dice.ThrownDiceCountInThisSeason = 22;
        int sum = 0;
        // The first distance is 1, though the way is 29 long. After a first throw of 10 the next
        // distance is 29 - 10 = 19.
        for (int distance = 1; dice.MyDiceCount() > 0; distance = 29 - sum)
        {
            const Dice::Faces faces = dice.Throw(distance, 3);
            sum += faces[0] + faces[1];
        }
        ASSERT_EQ(sum, 29);
    }
    dice.Reset();
}

TEST_F(DiceRules, QuestsCountWhatTheyAskFor)
{
    GameSave::DailyDiceQuestGameSaveData board;
    // The key 2 stands for the line piece in this test and 3 for the bomb, as the rows for
    // MakeLine and MakeBomb show.
    board.makeBoosterQuestParameterData.createdBoosterPiecesDict[2] = 7;
    GameSave::MergeConditionIndexesData lineAndBomb;
    lineAndBomb.entityIndex1 = 2;
    lineAndBomb.entityIndex2 = 3;
    board.mergeBoostersQuestParameterData.questMergeCounts[lineAndBomb] = 4;
    const InGameQuestParameter level(board);
    // The first win has 12 moves left over, the hard one has none.
    const LevelClearQuestParameter win(12, CharacterIndex(0), Difficulty::NORMAL), hardWin(0, CharacterIndex(0), Difficulty::SUPER_HARD);
    const RewardQuestParameter coins("coin", 150), lives("heart_infinity", 30);
    const LevelFailQuestParameter loss;

    // Each row sends its events to one quest in order. Progress adds up, 7 + 7 = 14 lines, but
    // stops at the goal: four merges of line and bomb count as 3. A loss sets a streak back to 0
    // unless the goal was reached before it.
    const struct
    {
        std::string_view quest;
        std::vector<const QuestParameter*> happened;
        int progress;
    } cases[]{{"RemainedMove", {&win, &win, &win, &coins}, 30}, // its goal, not 36
              {"CollectCoin", {&coins, &lives}, 150},
              {"WinStreak", {&win, &win, &loss, &win}, 1},
              {"WinStreak", {&win, &hardWin, &win, &loss}, 3}, // done is done
              {"HardLevel", {&win, &hardWin}, 1},
              {"MakeLine", {&level, &level}, 14},
              {"MakeBomb", {&level}, 0},
              {"MergeLineBomb", {&level}, 3},
              {"MergeLineLine", {&level}, 0}};
    for (const auto& one : cases)
    {
        DailyDiceQuestQuest& quest = Quest(one.quest);
        // WinStreak is used by two rows and the quest object is the same, so the progress of the
        // first would spoil the second.
        quest.Reset();
        quest.OnStart(0);
        for (const QuestParameter* const happened : one.happened) quest.OnUpdateProgress(*happened);
        EXPECT_EQ(quest.Progress(), one.progress) << one.quest;
    }
}

TEST_F(DiceRules, EachDayHasAnotherBoosterQuestAndNothingImpossible)
{
    DailyDiceQuestController& event = TheEvent();
    // Joins the names of the day's booster quests without the first 15 characters of their keys. A
    // day with none or with two would give a different text and fail the comparison.
    const auto booster = [&]
    {
        std::vector<std::string> found;
        for (int i = 0; i < 5; ++i)
            if (QuestOfToday(i).IsOfABooster()) found.push_back(QuestOfToday(i).QuestDescriptionLocalizationKey().substr(15));
        return fmt::format("{}", fmt::join(found, " "));
    };
    std::vector<std::string> boosters;
    for (int day = 0; day < 60; ++day)
    {
        event.TryResetAndLoadNewSeason();
        ASSERT_EQ(event.Assigned().size(), 5u);
        // The set holds addresses, so a quest that was drawn twice would leave it with fewer than
        // five.
        std::set<const ::Quest*> different;
        for (int i = 0; i < 5; ++i)
        {
            different.insert(&QuestOfToday(i));
            EXPECT_TRUE(QuestOfToday(i).CanBeDone(QuestOfToday(i).TodayDifficultyIndex()));
        }
        EXPECT_EQ(different.size(), 5u);
        boosters.push_back(booster());
        Calendar::Pass(TimeSpan::FromDays(1));
    }
    // Six kinds take turns, and the seventh day begins again with the first.
    boosters.resize(7);
    EXPECT_THAT(boosters, ElementsAre("MakeLinePieceQuest", "MakeBombPieceQuest", "MakeRainbowPieceQuest", "MergeLineLineQuest",
                                      "MergeBombBombQuest", "MergeLineBombQuest", "MakeLinePieceQuest"));
}

TEST_F(DiceRules, AFlightAcrossMidnightChangesNothing)
{
    Calendar::SetZone(TimeSpan::FromHours(9)); // nine in the evening
    DailyDiceQuestController& event = TheEvent();
    // It is now one in the morning of 5 March in the zone set above, so the season that loads is
    // that of the 5th.
    Calendar::Pass(TimeSpan::FromHours(4));
    event.TryResetAndLoadNewSeason();
    const int today = event.Season.LastBegun();
    // The same moment is eleven in the morning of 4 March here. The date has gone back, and a new
    // season must not begin for that.
    Calendar::SetZone(TimeSpan::FromHours(-5)); // where it is still yesterday
    event.TryResetAndLoadNewSeason();
    EXPECT_EQ(event.Season.LastBegun(), today);
    EXPECT_FALSE(event.IsSeasonEnd());
    // What remains is the rest of the 4th and the whole of the 5th, 13 + 24 hours.
    EXPECT_GT(event.RemainTime().TotalHours(), 24);
}

TEST_F(DiceRules, ATileGivesItsGiftToWhoComesToRestThere)
{
    using namespace Custom::BoardGame;
    // Counts arrivals, to tell a tile that was passed from one where the token stopped.
    struct Counting : BoardGameTile
    {
        void OnArrive() override { ++arrivals; }
        int arrivals = 0;
    };
    std::vector<Ref<BoardGameTile>> tiles;
    for (int i = 0; i < 28; ++i) tiles.push_back(New<Counting>());
    BoardGameController board({New<BoardGameToken>("Test")}, tiles);
    board.Move(26);
    // 26 + 6 = 32, which is tile 4 on a ring of 28. The token's place changes at once, while the
    // shown place waits at the start of this move.
    board.Move(6);
    EXPECT_EQ(board.GetCurrentTileIndex(), 4);
    EXPECT_EQ(board.GetShownTileIndex(0), 26) << "until the way has been shown";
    // However large the stored number is, one round is the most that is shown.
    board.Token(0).TileCountToGo = 100000; // the cloud's
    EXPECT_EQ(board.GetTileCountToShow(0), 28);
    // The comparison gives 1 for the two tiles where a move ended and 0 for the rest, so passing
    // over a tile must not count.
    for (size_t i = 0; i < tiles.size(); ++i) EXPECT_EQ(dynamic_cast<Counting&>(*tiles[i]).arrivals, i == 26 || i == 4) << i;

    // No way at all counts as East. The last way is about 11 degrees off East, less than half the
    // 45 degrees between two directions, so it is still East.
    const std::pair<Vector2, BoardGameDirectionType> ways[]{{{}, BoardGameDirectionType::East},
                                                            {{5, 0}, BoardGameDirectionType::East},
                                                            {{0, 3}, BoardGameDirectionType::North},
                                                            {{-2, 2}, BoardGameDirectionType::NorthWest},
                                                            {{-1, -1}, BoardGameDirectionType::SouthWest},
                                                            {{1, -0.2f}, BoardGameDirectionType::East}};
    for (const auto& [way, direction] : ways) EXPECT_EQ(DirectionOf(way), direction) << way.x << " " << way.y;
}

// ---- the event in the game

struct DailyDiceQuestTest : GameTest
{
    DailyDiceQuestTest() { AllowEvents({"DailyDiceQuest"}); }

    /// Who knows the event.
    static void PreparePlayer()
    {
        PrepareCleared(40);
        // Without this the lesson would open and take the taps of the test.
        Prepare([] { TheEvent().HasShownTutorial = true; });
    }

    // What the event can change for a player, taken in one run and compared with the state after a
    // restart.
    struct Standing
    {
        DESCRIBE_RECORD(Standing, dice, coins, otherGifts, quests)
        int dice = 0, coins = 0;
        std::vector<int> otherGifts; // of the chest: five boosters, and the minutes of three unlimited things
        std::string quests;
    };
    static Standing Now()
    {
        std::vector<std::string> quests;
        for (const Ref<Quest>& quest : TheEvent().Assigned())
            quests.push_back(dynamic_cast<DailyDiceQuestQuest&>(*quest).QuestDescriptionLocalizationKey());
        std::vector<int> gifts;
        for (const char* item : {"hammer", "honey_brush", "honey_stick", "minibomb", "magic_glove"})
            gifts.push_back(Wallet::GetItemCount(item));
        // The order must match the list of expected gifts in the test of the chest. Rounding to
        // five minutes hides the time that the test takes: 28.4 minutes left become 5 * 6 = 30.
        for (const TimeSpan left :
             {HeartSystemHelper::GetInfinityTimeSpan(), BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::LINE),
              BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::BOMB)})
            gifts.push_back(5 * int(std::lround(left.TotalMinutes() / 5))); // some of it has passed
        return {TheEvent().Dices.MyDiceCount(), Wallet::GetItemCount("coin"), gifts, fmt::format("{}", fmt::join(quests, " "))};
    }
    // Brings a quest to its goal without claiming it, so the player has no dice from it yet.
    static void FillQuest(int order) { QuestOfToday(order).ForceChangeProgress(QuestOfToday(order).Goal()); }

    /// The face that a player sees of each die.
    static std::vector<int> SeenFaces(const DiceStage& stage)
    {
        // The directions stand in the order of the faces 1 to 6. Opposite ones add up to 7, as on
        // a real die.
        const Vector3 faces[]{{0, 0, -1}, {0, 1, 0}, {-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 0, 1}}; // of the mesh
        std::vector<int> seen;
        for (const char* const die : {"First/Cube", "Second/Cube"})
        {
            // Each direction is turned with its cube, and the one that then points along -z is the
            // face seen. The limit of -0.99 allows about 8 degrees, so a cube that has stopped on
            // its edge adds no face and the list comes out too short.
            const Quaternion turned = stage.GetNode().Find(die)->Rotation();
            for (int face = 0; face < 6; ++face)
                if ((turned * faces[face]).z < -0.99f) seen.push_back(face + 1);
        }
        return seen;
    }
};

TEST_F(DailyDiceQuestTest, TheDiceShowWhatWasDecided)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        const Ref<Node> node = Template::Named("DiceStage")->Make();
        DiceStage& stage = *node->Get<DiceStage>();
        for (int i = 0; i < 24; ++i)
        {
            // Whole-number division makes the second die lag behind the first, so the pairs vary
            // and both dice get each face. For i = 8 that is 1 + 2 = 3 and 1 + 40 / 6 % 6 = 1.
            const std::vector<int> wanted{1 + i % 6, 1 + i * 5 / 6 % 6};
            const Task<> thrown = stage.Throw({wanted[0], wanted[1]});
            const double start = Frame.Time;
            WaitUntil([&] { return thrown.IsDone(); });
            ASSERT_EQ(SeenFaces(stage), wanted);
            EXPECT_LT(Frame.Time - start, 4);
        }
        // Neither 0 nor 7 is a face, so the throw is refused. The sum is still that of i = 23,
        // which threw 6 and 2.
        stage.Throw({0, 7}).Start();
        EXPECT_EQ(SeenFaces(stage).size(), 2u) << "no die has moved";
        EXPECT_EQ(node->Find("Sum")->Get<Text>()->GetText(), "8") << "of the last throw";
        node->Destroy();
    });
}

TEST_F(DailyDiceQuestTest, TheFirstDieIsAGift)
{
    PrepareCleared(25);
    Play([]
    {
        WaitFor("DailyDiceQuestTutorialPopup");
        Wait(2);
        Shoot("events/dice_lesson");
        TapAt(Screen::Size() / 2);
        WaitFor("UITutorialPopup");
        Wait(0.6);
        Shoot("events/dice_first");
        EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 1);
        Tap("Throw");
        std::string sum;
        // The sum is on the screen for a part of the throw. Looking every 0.2 seconds and keeping
        // the last text saves it for the check below.
        for (int i = 0; i < 16; ++i)
        {
            Wait(0.2);
            Shoot(fmt::format("events/dice_throw_{:02}", i));
            if (IsShown("Sum")) sum = TextOf("Sum");
        }
        const int tile = TheEvent().Board.GetCurrentTileIndex();
        EXPECT_GE(tile, 2);
        // The token started on tile 0, so the number of its tile is the sum thrown.
        EXPECT_EQ(sum, std::to_string(tile));
        WaitFor("UITutorialPopup");
        EXPECT_EQ(TheEvent().Board.GetShownTileIndex(0), tile);
        // The one die is gone, so this tap leads to the quests, where more can be earned.
        Tap("Throw");
        WaitFor("Finger");
        Wait(0.5);
        Shoot("events/dice_quests");
        TapAt(Screen::Size() / 2);
        Wait(1);
        Shoot("events/dice_quests_told");
        TapAt(Screen::Size() / 2);
        WaitUntilGone("UITutorialPopup");
        Tap("DailyDiceQuestMainPopup/Close");
        WaitForLobby();
        Shoot("events/dice_icon");
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/dice_tile");
    });
}

TEST_F(DailyDiceQuestTest, TheLessonEndsWithItsScreen)
{
    PrepareCleared(25);
    Play([]
    {
        WaitFor("DailyDiceQuestTutorialPopup");
        Wait(2);
        TapAt(Screen::Size() / 2);
        WaitFor("UITutorialPopup");
        Wait(0.5);
        // Closes the screen through its handler and not by a tap, as the lesson is still open at
        // this point.
        WaitFor("DailyDiceQuestMainPopup").Get<BasePopupHandler>()->OnClickClose();
        WaitForLobby();
        Wait(0.5);
        EXPECT_FALSE(IsShown("UITutorialPopup"));
    });
}

TEST_F(DailyDiceQuestTest, TheScreenMayCloseWhileAGiftFlies)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        // The board moves at once, without a throw, so the screen opens with four tiles still to
        // show and a gift at the end of them.
        TheEvent().Board.Move(4); // and nobody has seen it
        Tap("DailyDiceQuestIcon");
        WaitFor("DiceFlyingReward");
        Tap("DailyDiceQuestMainPopup/Close");
        WaitForLobby();
        Tap("DailyDiceQuestIcon");
        Tap("CheckBoard");
        Wait(0.2);
        PressBack(); // in the middle of the way to the quests
        WaitForLobby();
    });
}

TEST_F(DailyDiceQuestTest, AQuestThatIsDoneWhenTheScreenClosesIsCelebratedTheNextTime)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        // Once the bar still has to fill, and once it has been seen full, so the screen is closed
        // at two different stages before the celebration.
        for (const bool isBarSeen : {false, true})
        {
            SCOPED_TRACE(isBarSeen);
            // Clears what the first round has won, or the count of 0 below would fail in the
            // second.
            TheEvent().ForceReset();
            FillQuest(0);
            if (isBarSeen) QuestOfToday(0).ShownProgress = QuestOfToday(0).Progress();
            Tap("DailyDiceQuestIcon");
            WaitUntil([] { return CanTap("DailyDiceQuestMainPopup/Close"); });
            Wait(0.3); // most of the way to the quests
            PressBack();
            WaitForLobby();
            // Closing early has not claimed the quest. Its three dice come with the popup at the
            // next opening.
            EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 0);
            Tap("DailyDiceQuestIcon");
            WaitFor("DailyDiceQuestGainDicePopup");
            EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 3);
            WaitUntilGone("DailyDiceQuestGainDicePopup");
            Tap("DailyDiceQuestMainPopup/Close");
            WaitForLobby();
        }
    });
}

TEST_F(DailyDiceQuestTest, EachGiftIsSeenToFly)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        // These are distances, not tiles: the token stops on 2 and then on 2 + 5 = 7.
        for (const int way : {2, 5}) // coins lie on both
        {
            TheEvent().Board.Move(way);
            Tap("DailyDiceQuestIcon");
            WaitFor("DiceFlyingReward");
            Wait(0.4);
            EXPECT_GT(WaitFor("DiceFlyingReward").Find("Normal")->Scale().x, 0.9f);
            WaitUntilGone("DiceFlyingReward");
            Tap("DailyDiceQuestMainPopup/Close");
            WaitForLobby();
        }
    });
}

/// One die is left, 12 tiles before the chest, and it is the 24th throw: it must be the one that gets there.
TEST_F(DailyDiceQuestTest, AKillOnTheWayToTheChestCostsNothing)
{
    PreparePlayer();
    const Standing before = Play([]
    {
        WaitForLobby();
        TheEvent().ForceReset();
        for (int i = 0; i < 3; ++i)
        {
            FillQuest(i);
            TheEvent().OnClaimQuest(i);
        }
        // Claiming the three quests has given dice, so the count has to be set after the loop.
        TheEvent().Dices.MyDiceCount = 1;
        TheEvent().Dices.ThrownDiceCountInThisSeason = 23;
        // The chest is on tile 14. Twelve tiles are the most that one throw can go, so a double
        // six is the one result that fits.
        TheEvent().Board.Token(0).CurrentTileIndex = 2;
        return Now();
    });
    // The first function is cut off by kills at different moments, and the second checks what the
    // next start finds.
    const int states = KillAtAnyFrame(
        []
    {
        Tap("DailyDiceQuestIcon");
        Tap("Throw");
        WaitFor("DailyDiceQuestChestRewardPopup");
    }, [before]
    {
        WaitForPage();
        const Standing now = Now();
        // The die that is gone is the measure for the rest: without it there must be no gift, with
        // it the whole chest. A mixture means that a kill fell between two savings.
        const int thrown = before.dice - now.dice;
        EXPECT_TRUE(thrown == 0 || thrown == 1);
        EXPECT_EQ(now.coins, before.coins + 900 * thrown);
        std::vector<int> expected = before.otherGifts;
        // The numbers follow the order of otherGifts: one of each of the five boosters, then 30,
        // 15 and 15 minutes.
        for (size_t i = 0; i < expected.size(); ++i) expected[i] += thrown * std::array{1, 1, 1, 1, 1, 30, 15, 15}[i];
        EXPECT_EQ(now.otherGifts, expected);
        EXPECT_EQ(TheEvent().Board.Chest().IsClaimed(), thrown == 1);
    });
    // A single state would mean that the kills had not caught both sides of the throw.
    EXPECT_GT(states, 1);
    Play([before]
    {
        WaitForLobby();
        Tap("DailyDiceQuestIcon");
        WaitFor("DailyDiceQuestChestRewardPopup"); // he sees what he has won, though it has been his for long
        Wait(1);
        Shoot("events/dice_chest");
        Tap("DailyDiceQuestChestRewardPopup/Claim");
        Wait(1);
        Shoot("events/dice_chest_gifts");
        WaitForLobby();
        EXPECT_EQ(Now().coins, before.coins + 900);
        WaitUntilGone("DailyDiceQuestIcon");
        Tap("EventTab");
        Tap("DailyDiceQuestEventWidget/Timer");
        Wait(1.2);
        Shoot("events/dice_done");
        EXPECT_FALSE(IsShown("CheckBoard"));
    });
}

TEST_F(DailyDiceQuestTest, WhatIsLeftOfADayBecomesCoins)
{
    PreparePlayer();
    const Standing before = Play([]
    {
        WaitForLobby();
        TheEvent().ForceReset();
        // With the chest already won, the dice of the fifth quest have no more use than their
        // coins.
        TheEvent().Board.Chest().IsClaimed = true;
        FillQuest(4);
        return Now();
    });
    PassDays(1);
    Play([&]
    {
        Tap("DailyDiceQuestMainPopup/Close");
        Tap("DailyDiceQuestQuitPopup/Quit");
        WaitFor("DailyDiceQuestRemainingDicePopup");
        Wait(0.6);
        Shoot("events/dice_left");
        // The day had no dice of its own, so all seven come from the fifth quest, claimed without
        // a tap. At 50 coins each they make the 350 below.
        EXPECT_EQ(TextOf("DailyDiceQuestRemainingDicePopup/Dice/Count"), "7");
        TapAt(Screen::Size() / 2);
        WaitForLobby();
        const Standing now = Now();
        EXPECT_EQ(now.coins, before.coins + 350);
        EXPECT_NE(now.quests, before.quests);
        EXPECT_EQ(TheEvent().Assigned().size(), 5u);
        EXPECT_FALSE(TheEvent().IsSeasonEnd());
        EXPECT_EQ(TheEvent().ClaimableQuestCount(), 0);
    });
}

/// The day is over with two dice and a finished quest: he may still throw them, or leave them for coins.
TEST_F(DailyDiceQuestTest, AnOldDayMayBePlayedToItsEnd)
{
    PreparePlayer();
    // Taken with two dice in hand and the finished quest unclaimed, so the coins of both are still
    // to come.
    const Standing before = Play([]
    {
        WaitForLobby();
        TheEvent().ForceReset();
        TheEvent().Dices.MyDiceCount = 2;
        FillQuest(0);
        return Now();
    });
    PassDays(1);
    Play([&]
    {
        WaitFor("DailyDiceQuestGainDicePopup"); // the quest is claimed by itself
        Wait(1);
        Shoot("events/dice_gained_badge");
        Wait(1.6);
        Shoot("events/dice_gained");
        WaitUntilGone("DailyDiceQuestGainDicePopup");
        // Two were left and the quest brings three. Nobody throws them, so they become 5 * 50 =
        // 250 coins at the end.
        EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 5);
        Wait(0.5);
        const DiceZoom& zoom = *WaitFor("DailyDiceQuestMainPopup").GetBelow<DiceZoom>(true);
        EXPECT_EQ(zoom.CurrentZoomType(), DiceZoom::ZoomType::Out);
        TapAt(Screen::Size() / 2); // the meadow comes nearer
        WaitUntil([&] { return zoom.CurrentZoomType() == DiceZoom::ZoomType::In; });
        Tap("DailyDiceQuestMainPopup/Close");
        Wait(0.6);
        Shoot("events/dice_quit");
        Tap("DailyDiceQuestQuitPopup/Quit");
        WaitFor("DailyDiceQuestRemainingDicePopup");
        Wait(0.5);
        TapAt(Screen::Size() / 2);
        WaitForLobby();
        EXPECT_EQ(Now().coins, before.coins + 250);
        EXPECT_FALSE(TheEvent().IsSeasonEnd());
    });
}

/// Behind the chest the ring goes on for the dice of a late quest; then the day is done again.
TEST_F(DailyDiceQuestTest, WhoHasTheChestMayThrowOn)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        TheEvent().ForceReset();
        TheEvent().Board.Chest().IsClaimed = true;
        TheEvent().Board.Token(0).CurrentTileIndex = DiceBoard::ChestTile;
        FillQuest(0);
        EXPECT_FALSE(TheEvent().CanExposeRemainingDicePopup()) << "a quest that waits is no die";
        Tap("EventTab");
        Tap("DailyDiceQuestEventWidget/Timer");
        Tap("DailyDiceQuestMainPopup/Throw"); // without dice: the quest is claimed
        WaitFor("DailyDiceQuestGainDicePopup");
        WaitUntilGone("DailyDiceQuestGainDicePopup");
        // One of the three dice is thrown. As the chest is won already, the other two are offered
        // for coins right after it.
        Tap("DailyDiceQuestMainPopup/Throw");
        WaitFor("DailyDiceQuestRemainingDicePopup");
        EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 2);
        // From tile 14 a throw leads to 16 at least and 26 at most, so the token cannot have come
        // round to a smaller number.
        EXPECT_GT(TheEvent().Board.GetCurrentTileIndex(), int(DiceBoard::ChestTile));
        Wait(0.5);
        TapAt(Screen::Size() / 2);
        WaitUntilGone("DailyDiceQuestMainPopup");
        EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 0);
    });
}

TEST_F(DailyDiceQuestTest, AtMidnightTheOpenLobbyTurnsToTheNewDay)
{
    // The clock is set before the player is prepared, so the old day's season is the one that the
    // lobby opens with.
    Calendar::FollowFrames(DateTime(2026, 3, 4, 23, 50));
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        TheEvent().Dices.MyDiceCount = 2;
        // 23:50 and 15 minutes make 00:05, with the lobby still open. The two unused dice keep the
        // old day going until the player quits it.
        Pass(TimeSpan::FromMinutes(15));
        Tap("DailyDiceQuestMainPopup/Close");
        Tap("DailyDiceQuestQuitPopup/Quit");
        WaitFor("DailyDiceQuestRemainingDicePopup");
        Wait(0.5);
        TapAt(Screen::Size() / 2);
        WaitForLobby();
        EXPECT_TRUE(TheEvent().CanProceedAnyQuest()) << "the next level counts";
    });
}

TEST_F(DailyDiceQuestTest, TestersThrowForNothing)
{
    PreparePlayer();
    Prepare(BecomeTester);
    Play([]
    {
        WaitForLobby();
        Tap("DailyDiceQuestIcon");
        WaitFor("Testers");
        TheEvent().Dices.OnGetDice(2);
        DiceStage& stage = *WaitFor("DailyDiceQuestMainPopup").GetBelow<DiceStage>(true);
        // Throwing on the stage is a show: it takes no die and moves no token, as the checks below
        // confirm.
        const Task<> thrown = stage.Throw({6, 6});
        Wait(0.4);
        Shoot("events/dice_testers");
        WaitUntil([&] { return thrown.IsDone(); });
        EXPECT_THAT(SeenFaces(stage), ElementsAre(6, 6));
        EXPECT_EQ(TheEvent().Dices.MyDiceCount(), 2);
        EXPECT_EQ(TheEvent().Board.GetCurrentTileIndex(), 0);
        TheEvent().Dices.ForceSetDiceThrownCount(9, DiceBoard::ChestTile);
        EXPECT_EQ(TheEvent().Dices.ThrownDiceCountInThisSeason(), 2) << "no more than he has";
    });
}

TEST_F(DailyDiceQuestTest, LevelsBringTheQuestsOn)
{
    PreparePlayer();
    Play([]
    {
        WaitForLobby();
        TheEvent().ForceReset();
        EnterLevel(41);
        WaitForTurn();
        MakeMove();
        WaitForTurn();
        WinLevel();
        WaitFor("ClearPopup");
        int moved = 0;
        // The quests drawn depend on the day, so it is not known which of them a win and a move
        // bring on. One is enough.
        for (const Ref<Quest>& quest : TheEvent().Assigned()) moved += quest->Progress() > 0;
        EXPECT_GT(moved, 0);
    });
}

}
