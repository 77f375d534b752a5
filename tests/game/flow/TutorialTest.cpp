/*
 * Plays the lessons of the levels by tapping and dragging as a player would, and checks what they
 * allow, save and leave behind. The usual path is to begin a level, wait for a step, do what its
 * hand shows, go on to the next step and finally prove that the board is free again. Steps are
 * recognised by their address in the list held by TutorialManager, so tests pass references into
 * that list and not copies. Further tests cover lessons left halfway, boosters, steps that cannot
 * be done and guides for blockers; the last two check the conversion of lesson data without
 * playing.
 */
#include "game/app/AppUpdateAssistant.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHandler.h"
#include "game/flow/tutorial/EntityGuide.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "game/rules/blockers/CustomFillColorPiece.h"
#include "match3/view/TileView.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

namespace
{

using Trigger = TutorialInfo::TutorialTrigger;

class Lessons : public GameTest
{
protected:
    // This setting is static and outlives a test. The fixture is built anew for each test, which
    // also undoes the change to Always made further down.
    Lessons() { TutorialManager::showing = TutorialManager::Showing::Once; }

    // Needs the play page to be the current one, since the cast result is dereferenced unchecked;
    // in the lobby it must not be called.
    static PlayPage& Page() { return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>(); }
    static Tile& At(TutorialCell cell) { return *Page().Controller()->GetTile(cell.x, cell.y); }
    static void Slide(TutorialCell from, TutorialCell to)
    {
        // Takes the position from the tile's view at the moment of the drag, so cells can be given
        // as board coordinates.
        const auto placeOf = [](TutorialCell cell) { return OnScreen(Page().GameView().GetTileView(At(cell))->GetNode()); };
        Drag(placeOf(from), placeOf(to), 1);
        Step(2);
    }
    static bool IsCleared(int level) { return PlayerPrefsHelper::GetInt(fmt::format("LAST_CLEARED_TUTORIAL_INDEX@PLAY@{}", level)) == 1; }

    static void Begin(int level)
    {
        // Level 1 is not entered, as a session with nothing cleared is expected to start in it.
        if (level > 1) EnterLevel(level);
        // A booster purchase may come up before the lesson. Waiting for the lesson alone would
        // then never end, so the purchase is accepted first.
        WaitUntil([] { return IsShown("BoosterPurchasePopup") || TutorialManager::IsShowing(); });
        if (!TutorialManager::IsShowing()) Tap("BoosterPurchasePopup/Buy");
    }
    static void WaitForStep(const TutorialInfo& step)
    {
        // Compares addresses, not contents: a copy of a step would never match and the wait would
        // not finish.
        WaitUntil([&] { return TutorialPopup::GetCurrentTutorialInfo() == &step; });
        Wait(1.1);
    }
    /// What the hand shows.
    static void Do(const TutorialInfo& step)
    {
        // Has to come first: such a step may have no hand, and the next line dereferences it.
        if (step.continueTrigger == Trigger::CLICK_CONTINUE) return Tap("TutorialPopup/Anywhere");
        const TutorialAnimInfo& pointer = *step.tutorialAnimInfo;
        // A hand without a cell points at a booster, whose button is found by its type and tapped
        // by its node name.
        if (!pointer.cell) return Tap("Boosters/" + BoosterHelper::GetBoosterButton(pointer.boosterType)->GetNode().Name());
        ASSERT_TRUE(DoAsTheHandShows());
    }
    // Looks for what a lesson could leave behind: a locked cascade or a booster button still
    // lifted. The real move at the end proves that the board takes input and that a move costs
    // exactly one.
    static void ExpectTheBoardToBeFree(int level)
    {
        WaitForTurn();
        EXPECT_TRUE(IsCleared(level));
        EXPECT_FALSE(Page().Controller()->IsLockCascade());
        for (const BoosterType type : BoosterData::PlayBoosterTypes) EXPECT_FALSE(BoosterHelper::GetBoosterButton(type)->IsLifted());
        const int moves = Page().Controller()->AllowedMove();
        MakeMove();
        WaitUntil([moves] { return Page().Controller()->AllowedMove() == moves - 1; });
    }
};

class EachLesson : public Lessons, public testing::WithParamInterface<int>
{};

/// With FILMS=1 it leaves a picture of each step.
TEST_P(EachLesson, IsPlayedThroughByTapsAndSkippedWhereItOffersThat)
{
    // Plays the lesson once, under a phone name of its own for either way, and returns whether one
    // of its steps could be skipped.
    const auto play = [level = GetParam()](bool skips)
    {
        UsePhone(skips ? "skipping" : "playing");
        if (level > 1) PrepareCleared(level - 1);
        return PlayAndKill([&]
        {
            Begin(level);
            bool offersSkip = false;
            int number = 0;
            // By reference, because WaitForStep needs the steps of the list itself.
            for (const TutorialInfo& step : TutorialManager::GetTutorial(level, Tutorial::Type::PLAY)->tutorialInfos)
            {
                SCOPED_TRACE(step.description);
                WaitForStep(step);
                if (std::getenv("FILMS")) Shoot(fmt::format("lesson_{:02}_{}", level, number));
                // The texts are numbered from 0 within a level, so the first step of level 3 uses
                // TutorialMASTER_PLAY_3_0. The number goes up here, after the picture has used it.
                EXPECT_EQ(TextOf("TutorialPopup/Words/Text"), Localized(fmt::format("TutorialMASTER_PLAY_{}_{}", level, number++)));
                if (IsShown("TutorialPopup/Spotlight"))
                    EXPECT_LT(WaitFor("TutorialPopup/Words").LocalPosition().y, 0) << "who speaks stands below the board";
                const bool isTouch = step.continueTrigger == Trigger::TOUCH_BOARD;
                EXPECT_EQ(CanTap("TutorialPopup/Skip"), isTouch);
                // The piece to be touched has to be one that goes off by a single touch; it shows
                // that the steps before really made it.
                if (isTouch) EXPECT_TRUE(At(*step.tutorialAnimInfo->cell).CanSingleTouchActivation()) << "what was made is not there";
                offersSkip |= isTouch;
                // The loop goes on after a skip, so steps listed behind the skipped one would
                // still have to appear.
                if (isTouch && skips) Tap("TutorialPopup/Skip");
                else Do(step);
            }
            ExpectTheBoardToBeFree(level);
            EXPECT_EQ(WasLogged(fmt::format("Tutorial_{}_skip", level)), skips);
            return offersSkip;
        });
    };
    // The second run makes sense only where the first met a step with a skip button; elsewhere
    // nothing would be skipped and the log check would fail.
    if (play(false)) play(true);
}

// A level listed here needs a lesson of type PLAY, as its pointer is dereferenced unchecked. The
// name generator puts the level into the test's name.
INSTANTIATE_TEST_SUITE_P(Lessons, EachLesson, testing::Values(1, 2, 3, 4, 5, 6, 7, 8, 11, 16, 17, 19, 23),
                         testing::PrintToStringParamName());

TEST_F(Lessons, OnlyTheShownSwapGetsThroughNothingIsSavedAndItComesOnce)
{
    Play([]
    {
        Begin(1);
        const auto& steps = TutorialManager::GetTutorial(1, Tutorial::Type::PLAY)->tutorialInfos;
        WaitForStep(steps[0]);
        EXPECT_TRUE(Q7NModule::VQPool::Pool::GetUsingItems("GlowEffect").empty()) << "a hint shows another move";
        // Taken before the first swap, to be compared after the lesson's move has been made.
        const std::string saved = PlayerPrefsHelper::GetString("GameSave");
        // Two wrong swaps: one shares the cell 3,3 with the right swap, the other lies far from
        // it. Neither may start a swap on the board.
        for (const auto& [from, to] : {std::pair<TutorialCell, TutorialCell>{{2, 3}, {3, 3}}, {{0, 0}, {1, 0}}})
        {
            Slide(from, to);
            EXPECT_FALSE(Page().Controller()->IsBoardStateSwap());
        }
        Slide({3, 3}, {3, 4});
        WaitForStep(steps[1]);
        EXPECT_EQ(Page().Controller()->AllowedMove(), Page().Controller()->InitialAllowedMove() - 1);
        // The move is already counted on the board, yet the stored game is unchanged while the
        // lesson runs.
        EXPECT_EQ(PlayerPrefsHelper::GetString("GameSave"), saved);
        Do(steps[1]);
        WaitForTurn();
        Page().ReplayGame();
        WaitForTurn();
        // Gives the lesson time to show up again after the replay, so that its absence means
        // something.
        Wait(1);
        EXPECT_FALSE(TutorialManager::IsShowing());
    });
}

TEST_F(Lessons, WhoLeavesDuringOneBeginsItAnewAndTheLevelIsSavedOnceItIsOver)
{
    // The return type is spelled out because a lambda would otherwise return a copy, whose address
    // WaitForStep could never meet.
    const auto step = [](size_t index) -> const TutorialInfo&
    { return TutorialManager::GetTutorial(1, Tutorial::Type::PLAY)->tutorialInfos.at(index); };
    Play([&]
    {
        Begin(1);
        WaitForStep(step(0));
    });
    Play([&]
    {
        EnterLevel(1);
        // The first session ended in this step without doing it, and the lesson starts here again.
        WaitForStep(step(0));
        Do(step(0));
        WaitForStep(step(1));
        Tap("TutorialPopup/Anywhere");
        MakeMove();
        WaitForTurn();
    });
    Play([]
    {
        WaitForTurn();
        // Two moves are gone: the swap of the lesson and the free one after it. So the save made
        // after the lesson also holds what happened during it.
        EXPECT_EQ(Page().Controller()->AllowedMove(), Page().Controller()->InitialAllowedMove() - 2);
    });
}

TEST_F(Lessons, StartBoostersComeAfterTheLesson)
{
    PrepareCleared(6);
    PlayAndKill([]
    {
        const auto rainbows = [] { return Page().Controller()->GetEntityCount(EntityIndex::RAINBOW_PIECE); };
        // The start booster is chosen in the lobby, before Begin enters the level.
        GoToLobby();
        BoosterHelper::SelectReadyBooster(BoosterIndex::START_WITH_RAINBOW_PIECE);
        Begin(7);
        for (const TutorialInfo& step : TutorialManager::GetTutorial(7, Tutorial::Type::PLAY)->tutorialInfos)
        {
            WaitForStep(step);
            // Still selected in each step means that it has not been used yet; it may only be
            // spent when the lesson is over.
            EXPECT_TRUE(BoosterHelper::IsAnyReadyBoosterSelected());
            Do(step);
        }
        // Both conditions belong together: the lesson has ended and exactly one rainbow piece is
        // on the board.
        WaitUntil([&] { return !TutorialManager::IsShowing() && rainbows() == 1; });
    });
}

TEST_F(Lessons, AStepThatCannotBeFinishedCanBeSkippedAndLeavesNoButtonAbove)
{
    PrepareCleared(7);
    Play([]
    {
        WaitForPage();
        // Masks for two steps that cannot be done: one about a booster, without any hand, and one
        // whose hand moves left from cell 0,0 and so off the board.
        const MaskInfo hammer{MaskInfo::Kind::BoosterNotActive, {}, BoosterType::HAMMER},
            cells{MaskInfo::Kind::TileInteractable, {{0, 0}, {1, 0}}};
        const TutorialAnimInfo offTheBoard{TutorialInfoData::TutoAnimType::HandMoveLeft, TutorialCell{0, 0}};
        // The lesson of level 8 is begun twice in this session, and with Once it would not come
        // the second time.
        TutorialManager::showing = TutorialManager::Showing::Always;
        for (const TutorialInfo& stuck : {TutorialInfo("Look", {}, {}, {hammer}), TutorialInfo("Swap", {}, offTheBoard, {cells})})
        {
            // Replaces the lesson's steps before the level is entered, so that the stuck step is
            // the whole lesson.
            TutorialManager::GetTutorial(8, Tutorial::Type::PLAY)->tutorialInfos = {stuck};
            Begin(8);
            Tap("TutorialPopup/Skip");
            ExpectTheBoardToBeFree(8);
            GoToLobby();
        }
    });
}

TEST_F(Lessons, AGuideIsArmedByAnUpdateFromAnOldVersionAndWaitsForItsBlocker)
{
    PrepareCleared(11);
    Play([]
    {
        using Type = EntityGuideType;
        WaitForPage();
        // Previous version, highest level entered and the guide expected. The rows sit at the
        // limits: 23.0724.00 still arms a guide and 23.0725.00 does not; level 260 gets none, 261
        // and 1100 get the jar, 1101 gets the basket. The last row has to arm the jar, as the rest
        // of the test relies on it.
        const std::tuple<const char*, int, Type> updates[] = {{"23.0725.00", 300, Type::None},
                                                              {"23.0724.00", 260, Type::None},
                                                              {"23.0724.00", 1101, Type::ChocolateBasket},
                                                              {"23.0724.00", 1100, Type::JamJar},
                                                              {"22.1.0", 261, Type::JamJar}};
        for (const auto& [previous, level, armed] : updates)
        {
            // Without this, a guide armed by one row would still be armed in the next.
            EntityGuideController::ResetAllRecords();
            PlayerInfo::HighestEnteredLevelIndex = level;
            AppUpdateAssistant::TestOnAppUpdated(previous, "26.1226.00");
            // Checks both guides in each row, so None means neither and an armed one excludes the
            // other.
            for (const Type type : {Type::ChocolateBasket, Type::JamJar})
                EXPECT_EQ(EntityGuideController::NeedShowGuide(type), type == armed) << level;
        }
        PlayerInfo::HighestEnteredLevelIndex = 12;
        EnterLevel(12);
        WaitForTurn();
        // Despite the key's wording, 1 goes with a guide that is still due: its popup comes only
        // further down, once a jar is on the board.
        EXPECT_EQ(PlayerPrefsHelper::GetInt("HAS_SHOWN_ENTITY_GUIDE_OF_JamJar"), 1);

        using Jar = CustomFillColorPiece;
        // Holds on to the piece while the jar takes its tile, so that it can be put back.
        const Ref<Entity> piece(At({1, 1}).Piece());
        At({1, 1}).AddOrUpdateEntity(New<Jar>(ColorIndex(0), Jar::RectType::R2X2, Jar::ColorFindType::LeastColor));
        EntityGuideController::ShowTutorialIfCan(*Page().Controller()).Start();
        // The jar is needed only while the guide is being started; with the old piece back, the
        // level can go on to its next turn.
        At({1, 1}).AddOrUpdateEntity(piece);
        Tap("JamJarGuidePopup/Ok");
        WaitForTurn();
        EXPECT_FALSE(EntityGuideController::NeedShowGuide(Type::JamJar));
    });
}

TEST(LessonFile, TheFirstMaskOfAStepDecidesWhatEndsIt)
{
    // A trigger of 1 is refined by the masks: a board mask makes it TOUCH_BOARD, a booster mask of
    // type 2 CLICK_BOOSTER, and with no mask or a booster mask of type 0 it stays CLICK_CONTINUE.
    // The rows with 2 and 9 keep their own trigger in spite of their masks, even though 9 is no
    // named value here.
    const std::pair<const char*, Trigger> steps[] = {
        {R"({"continueTrigger":1,"new":true})", Trigger::CLICK_CONTINUE},
        {R"({"continueTrigger":1,"boardMaskType":1,"boardMaskCoordinates":[{"x":1}]})", Trigger::TOUCH_BOARD},
        {R"({"continueTrigger":2,"boardMaskType":1,"boardMaskCoordinates":[{"x":1}]})", Trigger::USE_BOOSTER},
        {R"({"continueTrigger":9,"boardMaskType":2,"boardMaskCoordinates":[{},{}],"boosterMasks":[{"maskType":1}]})", Trigger(9)},
        {R"({"continueTrigger":1,"boosterMasks":[{"maskType":2,"boosterType":3}],"isOnMissionMask":true})", Trigger::CLICK_BOOSTER},
        {R"({"continueTrigger":1,"boosterMasks":[{"maskType":0}],"isOnMissionMask":true})", Trigger::CLICK_CONTINUE}};
    for (const auto& [json, trigger] : steps)
    {
        TutorialInfoData data;
        FromJson(data, ParseJson(json));
        EXPECT_EQ(TutorialConverter::ConvertData2Info(data).continueTrigger, trigger) << json;
    }
}

// Sends each step from its data form to the form used in play and back. Both sides are compared as
// freshly written JSON, so spacing in the asset does not matter, while a field lost in the
// conversion does.
TEST(LessonFile, ItsStepsAreWrittenBackAsTheyWereRead)
{
    TutorialDataStorage file;
    FromJson(file, ParseJson(TutorialManager::LoadTutorialAsset("TutorialDataMaster", true)->text));
    // Stops the test if few or no lessons were read, as the loops below would pass on an empty
    // list.
    ASSERT_GE(file.tutorialDataList.size(), 12u);
    for (const TutorialData& lesson : file.tutorialDataList)
        for (const TutorialInfoData& step : lesson.infoList)
            EXPECT_EQ(WriteJson(ToJson(TutorialConverter::ConvertInfo2Data(TutorialConverter::ConvertData2Info(step)))),
                      WriteJson(ToJson(step)));
}

}

}
