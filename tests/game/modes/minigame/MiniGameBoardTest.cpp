/*
 * Checks the parts of the mini game below its page: match shapes, path finder, touch handler, the
 * goals of each part and the clock. Small boards are written as rows of letters and driven
 * directly, without any screen. Where the order of events matters, the listeners append characters
 * to one string, so that a single comparison covers what was told, how often and in which order.
 */
#include "engine/core/Calendar.h"
#include "engine/scene/Layers.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameMatching.h"
#include "game/modes/minigame/spare/MiniGamePathFinder.h"
#include "game/modes/minigame/spare/MiniGameTouchHandler.h"
#include "match3/model/CameraGlobalSetting.h"
#include "tests/Ground.h"
#include "tests/match3/SampleGame.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Gildrake;

TEST(MiniGameBoard, ItsShapesLeaveNoSpecialPiece)
{
    // One swap on a small board: from and to are the swapped tiles, left is the number of pieces
    // that remain after the match.
    struct Case
    {
        Ref<MatchCondition> shape;
        std::vector<std::string> rows;
        int from, to, left;
    };
    // Tiles are numbered from the left in the bottom row, which is the last string, and then
    // upwards. In the third case 1 and 2 are the b and the a of "aba"; swapped they give "aab"
    // under "aac", a square of four, and 2 of the 6 pieces are left. A special piece made by the
    // match would raise that count.
    const Case cases[] = {
        {New<NonSpecialFiveStraightMatchCondition>(), {"bcacb", "aabaa"}, 2, 7, 5},
        {New<NonSpecialFourStraightMatchCondition>(), {"bcac", "aaba"}, 2, 6, 4},
        {New<NonSpecialSquareMatchCondition>(), {"aac", "aba"}, 1, 2, 2},
        {New<NonSpecialThreeDoubleMatchCondition>(), {"cadc", "dacd", "abaa"}, 0, 1, 7},
    };
    for (const Case& each : cases)
    {
        const auto game = New<SampleGame>(4);
        game->conditions = {each.shape};
        const auto level = New<SampleLevel>(*game, nullptr, 1);
        level->Load(each.rows, 20, {New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL))});
        const std::optional<Interactions> moves = level->InteractNow({level->GetTile(each.from), level->GetTile(each.to)});
        ASSERT_TRUE(moves) << each.rows.back();
        level->StartGame();
        level->PushState(PlayParam{*moves});
        level->Settle();
        EXPECT_EQ(std::ranges::count_if(level->Tiles(), [](const Tile* tile) { return tile->Piece() != nullptr; }), each.left)
            << each.rows.back();
    }
}

TEST(MiniGameBoard, ThePathFinderGoesAlongEmptyCells)
{
    const auto game = New<SampleGame>(4);
    const auto level = New<SampleLevel>(*game, nullptr, 1);
    level->Load({"abc.", //
                 "cab.", //
                 "...."});
    const Ref<Node> node = Node::Create("Finder");
    auto& finder = node->Add<MiniGamePathFinder>();
    // Each call moves the finder on, so the order of the expectations below matters.
    const auto walk = [&]
    {
        std::vector<int> stops;
        for (const Tile* tile : finder.NextWalk(*level)) stops.push_back(tile->Index());
        return stops;
    };
    EXPECT_EQ(walk(), std::vector{0}) << "in at the left edge";
    EXPECT_EQ(walk(), (std::vector{0, 3})) << "straight on";
    EXPECT_EQ(walk(), std::vector<int>{}) << "nothing lies farther to the right";

    // The bottom row is closed after tile 0, so the way leads up to 4 and along the middle row to
    // its end at 7.
    level->Load({".abc", //
                 "....", //
                 ".cab"});
    // A finder of its own, as the first one has already come to its end.
    auto& other = Node::Create("Other", node)->Add<MiniGamePathFinder>();
    other.NextWalk(*level);
    std::vector<int> stops;
    for (const Tile* tile : other.NextWalk(*level)) stops.push_back(tile->Index());
    EXPECT_EQ(stops, (std::vector{0, 4, 7})) << "round the corner";
}

TEST(MiniGameBoard, ItsTouchHandlerSelectsAndSwapsWhatCanBeSwapped)
{
    const auto game = New<SampleGame>(4);
    const auto level = New<SampleLevel>(*game, nullptr, 1);
    level->Load({"bcac", "aab#"});
    const auto handler = New<MiniGameTouchHandler>();
    std::string heard;
    handler->OnPlayerInput.Add(*handler, [&] { heard += '!'; });
    handler->OnOneTileInput.Add(*handler, [&](Tile& tile) { heard += std::to_string(tile.Index()); });
    handler->OnTwoTileInput.Add(*handler, [&](Tile& from, Tile& to) { heard += fmt::format("{}>{}", from.Index(), to.Index()); });

    const auto nodeOf = [](const char* name)
    {
        Ref<Node> node = Node::Create(name);
        node->SetLayer(Layers::Number("TileView"));
        return node;
    };
    // The names are tile indices. The last node is also called "2" but lacks the TileView layer,
    // so it must not count as a tile; 3 is the hole in the lower row.
    const Ref<Node> two = nodeOf("2"), six = nodeOf("6"), hole = nodeOf("3"), other = Node::Create("2");
    handler->HandleTouchData({two.Get()}, *level);
    handler->HandleTouchData({hole.Get()}, *level);
    handler->HandleTouchData({other.Get()}, *level);
    handler->HandleTouchData({two.Get(), six.Get()}, *level);
    // The four touches give "!2", "!", "!" and "!2>6": each is told as input, even where no tile
    // is selected.
    EXPECT_EQ(heard, "!2!!!2>6");
}

TEST(MiniGameBoard, EachPartHasItsOwnGoalsAndOneWithoutIsPassedOver)
{
    const auto rules = New<MiniGameRules>();
    const auto game = New<MiniGameController>(*rules, nullptr, 30);
    LevelSketch::Load(*game, "moves 99\npart 0 2 red 3\npart 4 6 blue 4\npart 8 10 green 5\npart 12 14 red 6\n"
                             "rgb#rgb#rgb#rgb\ngbr#gbr#gbr#gbr\nrgb#rgb#rgb#rgb");
    // Must be a reference: the changes have to reach the game, and the addresses of its elements
    // are compared below.
    auto& parts = game->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails;
    // Part 1 has a null goal and part 3 has none. Both count as nothing to do, so the way goes
    // from part 0 straight to part 2 and ends there.
    parts[1].missions = {nullptr};
    parts[3].missions.clear();
    const auto second = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
    second->SetGoal(1);
    parts[0].missions.push_back(second);
    // Its goal must not show up: the 3 expected after the start is that of part 0.
    game->SetMissions({New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL))}); // the level's own
    const auto goal = [&] { return game->Missions().at(0)->GetRemainCount(*game); };

    game->StartGame();
    EXPECT_EQ(goal(), 3);
    dynamic_cast<DestroyEntityMission&>(*game->Missions().at(0)).SetGoal(0);
    EXPECT_FALSE(game->IsMissionCompleted()) << "it has a second one";
    dynamic_cast<DestroyEntityMission&>(*game->Missions().at(1)).SetGoal(0);
    EXPECT_TRUE(game->IsMissionCompleted());
    EXPECT_TRUE(game->GoToNextPart());
    EXPECT_EQ(goal(), 5);
    EXPECT_EQ(game->CurrentCameraDetailParameter(), &parts[2]);
    EXPECT_FALSE(game->GoToNextPart()) << "the last one has nothing to do";
    EXPECT_EQ(game->CurrentCameraDetailParameter(), &parts[2]);
}

TEST(MiniGameBoard, ItsClockTellsEachSecondWhenItStandsAndItsEnd)
{
    const auto rules = New<MiniGameRules>();
    const auto game = New<MiniGameController>(*rules, nullptr, 2.5);
    std::string heard;
    game->OnElapseSecond.Add(*game, [&](int left) { heard += std::to_string(left); });
    game->OnPause.Add(*game, [&](double, bool isPaused) { heard += isPaused ? 'p' : 'r'; });
    game->OnEndTimer.Add(*game, [&] { heard += '!'; });
    // 2.5 seconds fall to 2.1 and then 1.7, so only the second step reaches a new whole second and
    // tells 1.
    for (const double seconds : {0.4, 0.4}) game->PassTime(seconds);
    // The repeated pause is not told again, hence a single p.
    for (const bool isPaused : {true, true, false}) game->SetPaused(isPaused);
    // The first step leaves 0.7 and tells 0, the second ends the time, and the third must stay
    // silent.
    for (const double seconds : {1., 1., 1.}) game->PassTime(seconds);
    EXPECT_EQ(heard, "1pr0!");
}

TEST(MiniGameBoard, ARealMinuteRunsOnInTheBackgroundButNotInAPause)
{
    const auto rules = New<MiniGameRules>();
    const auto game = New<MiniGameController>(*rules, nullptr, 60.5);
    const auto wait = [&]
    {
        Calendar::Pass(TimeSpan::FromSeconds(20));
        game->PassRealTime();
        return game->SecondsLeft();
    };
    EXPECT_EQ(wait(), 60.5) << "it begins with the first call";
    EXPECT_NEAR(wait(), 40.5, 0.1);
    game->SetPaused(true);
    game->SetPaused(false);
    // The 20 seconds passed after the pause was over, yet they are not taken off: the first call
    // after it only begins the measuring again, like the very first one.
    EXPECT_NEAR(wait(), 40.5, 0.1);
}
