/*
 * Covers what a rainbow does when it is merged or goes off alone: which colour it takes, which
 * tiles are converted and hit, and when its locks are released. Most merge tests load the same
 * five by five board and go through MergeWithRainbow, which places the two pieces and makes the
 * ability under test the game's one merge rule. Small views defined inside the tests delay, repeat
 * or withhold their reports, and the clock is stepped by hand where a view waits for frames.
 * Results are read as pictures of hits and of the board.
 */
#include "match3/abilities/RainbowHitAbilities.h"
#include "tests/match3/abilities/SpecialLevel.h"
#include "tests/match3/InstantView.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

// The top row is y = 4. Colour 0 is the letter a, found at (0, 4) and (2, 0), and a merged piece
// of that colour at (2, 2) makes three.
const std::vector<std::string> Rows{"abcbd", "bcdcb", "cbdbc", "bdcbd", "dbabc"};

/// Merges a piece with the rainbow to its right, in the middle of the board.
void MergeWithRainbow(SpecialGame& game, SpecialLevel& level, char piece, ColorIndex color, const Ref<Ability>& ability)
{
    Tile &special = level.Put(2, 2, piece, color), &rainbow = level.Put(3, 2, 'R');
    // Replaces the whole list, so a rule from an earlier case on the same game cannot be picked.
    // The pieces must be placed first, as the rule takes its index from the special one.
    game.merges = {New<MergeCondition>(special.Piece()->Index(), EntityIndex::RAINBOW_PIECE, ability, piece == 'R', false, 0)};
    const Ref<MergeCondition> merge = MergeCondition::Generate(level, &special, &rainbow);
    // A failed ASSERT leaves just this helper, and the calling test goes on with its own checks.
    ASSERT_TRUE(merge);
    ASSERT_TRUE(merge->mergeAbility->CanUseAbility(level, merge->mergeParameter));
    merge->Execute(level, 0);
}

}

TEST(Rainbow, MergesWithEveryKindOfPiece)
{
    struct Case
    {
        const char* name;
        char piece;
        Ref<Ability> ability;
        std::string hits, after;
        std::string simulatedHits = {}; // where a board without a view differs: it leaves the new pieces standing
    };
    // Three lines clear the rows of the three pieces, y = 4, 2 and 0. The middle one starts at (3,
    // 2), where the rainbow stood.
    const std::string threeLines = ".....\nbcdcb\n.....\nbdcbd\n.....\n", threeBombs = "....d\n.....\n.....\nb....\n.....\n";
    // The hits run from the bottom up: (2, 0), (2, 2), (0, 4). The fourth gap, at (3, 2), is the
    // rainbow, which goes without a hit.
    const std::string colorHits = "3....\n.....\n..2..\n.....\n..1..\n", colorGone = ".bcbd\nbcdcb\ncb..c\nbdcbd\ndb.bc\n";
    // The dynamic abilities and those that act at once can clear the same tiles in a different
    // order. The dynamic line begins with the row of (2, 0) and reaches (3, 2) with hit 6, while
    // the other one begins at (3, 2) and comes to (2, 0) with hit 5. Both end with the top row.
    const Case cases[] = {
        {"piece", 'a', New<DynamicRainbowByMergeAbility>(true), colorHits, colorGone},
        {"piece, at once", 'a', New<RainbowByMergeAbility>(), colorHits, colorGone},
        {"line", 'H', New<DynamicRainbowLineAbility>(), "abcde\n.....\n87.69\n.....\n32145\n", threeLines},
        {"line, at once", 'H', New<RainbowLineAbility>(), "abcde\n.....\n32.14\n.....\n76589\n", threeLines,
         ".....\n.....\n32.14\n.....\n.....\n"},
        {"bomb", 'B', New<DynamicRainbowBombAbility>(), "hlmg.\njkdef\nib.9c\n.678a\n23145\n", threeBombs},
        {"bomb, at once", 'B', New<RainbowBombAbility>(), "hlmb.\njk89a\ni6.17\n.g345\ndec2f\n", threeBombs,
         "...b.\n..89a\n.6.17\n..345\n...2.\n"},
        {"cross, at once", 'X', New<RainbowCrossAbility>(), "d7...\n.e6.4\nc..1a\n.b295\n.38.f\n", "..cbd\nb..c.\n.b...\nb....\nd..b.\n",
         ".7...\n..6.4\n...1.\n..2.5\n.3...\n"},
        {"rainbow", 'R', New<HitAllAbility>(), "jklmn\nefghi\nbc..d\n6789a\n12345\n", ".....\n.....\n.....\n.....\n.....\n"},
    };
    auto game = New<SpecialGame>();
    for (const Case& test : cases)
        for (bool hasView : {true, false})
        {
            SCOPED_TRACE(fmt::format("{}, {}", test.name, hasView ? "shown" : "simulated"));
            auto view = New<InstantView>();
            auto level = New<SpecialLevel>(*game, hasView ? Ptr<IPlayGameView>(*view) : nullptr, 1);
            level->Load(Rows);
            MergeWithRainbow(*game, *level, test.piece, ColorIndex(0), test.ability);
            // An empty simulatedHits means that a board without a view gives the same hits. Where
            // they differ, the board is not compared, because the pieces left standing would not
            // match the after picture.
            const bool differs = !hasView && !test.simulatedHits.empty();
            EXPECT_EQ(level->HitPicture(), differs ? test.simulatedHits : test.hits);
            if (!differs) EXPECT_EQ(level->Picture(), test.after);
        }
}

TEST(Rainbow, MergedWithAFlyAwayPieceEachPieceOfTheColorFliesSomewhere)
{
    auto game = New<SpecialGame>();
    for (const Ref<Ability>& ability : {Ref<Ability>(New<DynamicRainbowFlyAwayAbility>()), Ref<Ability>(New<RainbowFlyAwayAbility>())})
    {
        auto view = New<InstantView>();
        auto level = New<SpecialLevel>(*game, *view, 1);
        level->Load(Rows);
        MergeWithRainbow(*game, *level, 'F', ColorIndex(0), ability);
        for (Tile* departure : {level->GetTile(3, 2), level->GetTile(2, 0), level->GetTile(0, 4)}) EXPECT_FALSE(departure->Piece());
        // Seven gaps are three departures, the tile of the merged piece at (2, 2) and three
        // separate landings. Two flyers on one target would leave fewer.
        EXPECT_EQ(std::ranges::count(level->Picture(), '.'), 7) << level->Picture();
    }
}

TEST(Rainbow, BeamsAlsoReachThePiecesThatFallInMeanwhile)
{
    class BeamView : public InstantView, public IDynamicRainbowAbilityHandler
    {
    public:
        Ptr<SpecialLevel> level;
        std::string log;

        Task<> OnAppearDynamicRainbow(DynamicRainbowAbility&) override { return Note("appear "); }
        Task<> OnRainbowBeam(RainbowBeamData beam) override
        {
            // Adds a fourth piece of the colour when the second beam goes out, after the first
            // targets were found. It must get a beam of its own, with order 3.
            if (beam.Order == 1) level->Put(0, 0, 'a');
            return Note(fmt::format("{}:{},{} ", beam.Order, beam.TargetTile->X(), beam.TargetTile->Y()));
        }
        Task<> OnDisappearDynamicRainbow(DynamicRainbowAbility&) override { return Note("disappear"); }

    private:
        // Takes the text by value, so that it lives in the coroutine's frame and not in a
        // temporary of the caller.
        Task<> Note(std::string what)
        {
            log += what;
            co_await level->GetClock().Frames(2);
        }
    };
    auto game = New<SpecialGame>();
    // The first entry spells out the pair type, and the braces of the second one are converted to
    // it.
    for (auto [piece, ability] :
         {std::pair('a', Ref<Ability>(New<DynamicRainbowByMergeAbility>(false))), {'H', New<DynamicRainbowLineAbility>()}})
    {
        auto view = New<BeamView>();
        auto level = New<SpecialLevel>(*game, *view, 1);
        view->level = *level;
        level->Load(Rows);
        level->GetTile(0, 4)->Lock(LockType::Move); // other work does not keep a beam away
        MergeWithRainbow(*game, *level, piece, ColorIndex(0), ability);
        // Appearing, four beams and disappearing take two frames each, twelve in all, so thirty
        // frames leave room to spare.
        for (int frame = 0; frame < 30; ++frame) level->GetClock().Step(1 / 60.f);
        // A normal piece is hit where it stands, at (2, 2), but a line puts its new piece on the
        // rainbow's tile, so its second beam goes to (3, 2).
        EXPECT_EQ(view->log, piece == 'a' ? "appear 0:2,0 1:2,2 2:0,4 3:0,0 disappear" : "appear 0:2,0 1:3,2 2:0,4 3:0,0 disappear");
        EXPECT_FALSE(level->GetTile(0, 0)->Piece());
        // Asks only for the locks of the rainbow and of dropping, since the test never takes its
        // own Move lock off (0, 4).
        for (Tile* tile : level->Tiles()) EXPECT_FALSE(tile->IsLockedRainbow() || tile->IsLockedDrop()) << tile->ToString();
    }
}

/// However the view goes about it, every piece is converted, then set off.
TEST(Rainbow, AConversionIsFinishedWhateverTheViewReports)
{
    enum Habit { Nothing, Once, Twice, Late, Gone };
    class MoodyView : public InstantView
    {
    public:
        Habit habit{};
        Ptr<SpecialLevel> level;
        Completion<>* never = nullptr;

        Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                                TileCallback onTileComplete) override
        {
            if (habit == Late) co_await level->GetClock().Frames(20);
            if (habit == Gone)
            {
                Retire();
                // The completion belongs to an object outside the view and is never set, so this
                // wait does not end by itself and nothing is reported.
                co_await never->Wait();
                co_return;
            }
            // Nothing makes no round, Once makes one, Twice and Late make two. Late therefore
            // tests a delay and repeated reports together.
            for (int round = 0; round < (habit == Once ? 1 : habit == Nothing ? 0 : 2); ++round)
                for (Tile* tile : affected) onTileComplete(*tile);
        }
    };
    auto game = New<SpecialGame>();
    // Declared before the loop, so that the completion outlives every view and level that may
    // still wait for it.
    Object world;
    Completion<> never(world);
    for (Habit habit : {Nothing, Once, Twice, Late, Gone})
    {
        SCOPED_TRACE(int(habit));
        auto view = New<MoodyView>();
        auto level = New<SpecialLevel>(*game, *view, 1);
        view->habit = habit;
        view->never = &never;
        view->level = *level;
        level->Load(Rows);
        MergeWithRainbow(*game, *level, 'H', ColorIndex(0), New<RainbowLineAbility>());
        // One second of frames, well beyond the twenty that Late waits.
        for (int frame = 0; frame < 60; ++frame) level->GetClock().Step(1 / 60.f);
        EXPECT_EQ(level->Picture(), ".....\nbcdcb\n.....\nbdcbd\n.....\n");
        for (Tile* tile : level->Tiles()) EXPECT_FALSE(tile->IsLocked() || tile->IsLockedDrop()) << tile->ToString();
    }
}

TEST(Rainbow, GoesOffAloneInAColorThatIsGivenDrawnOrItsOwn)
{
    auto game = New<SpecialGame>();
    // Each run gets a new view and level, so the picture depends on the ability and the seed
    // alone. The ability goes off at (2, 0), which holds one of the two pieces of colour 0.
    auto run = [&](const Ref<Ability>& ability, int seed)
    {
        auto view = New<InstantView>();
        auto level = New<SpecialLevel>(*game, *view, seed);
        level->Load(Rows);
        Tile& tile = *level->GetTile(2, 0);
        if (!ability->CanUseAbility(*level, {&tile})) return std::string("unusable");
        ability->Run(*level, {&tile}).Start();
        return level->Picture();
    };
    const std::string noA = ".bcbd\nbcdcb\ncbdbc\nbdcbd\ndb.bc\n";
    EXPECT_EQ(run(New<RainbowHitAbility>(), 1), ".bcbd\nbcdcb\ncbdbc\nbdcbd\ndbabc\n") << "its own tile is locked, and takes no hit";
    EXPECT_EQ(run(New<RainbowTargetColorAbility>(ColorIndex(0), false), 1), noA);
    // The board has only the letters a to d, so colour 4 finds no target, yet the tile it was set
    // off on is still cleared.
    EXPECT_EQ(run(New<RainbowTargetColorAbility>(ColorIndex(4), true), 1), "abcbd\nbcdcb\ncbdbc\nbdcbd\ndb.bc\n")
        << "nothing has this colour";

    std::set<std::string> outcomes;
    for (int seed = 1; seed < 40; ++seed)
    {
        outcomes.insert(run(New<RainbowRandomAbility>(false), seed));
        // The same seed must draw the same colour again, or a run could not be repeated.
        EXPECT_EQ(run(New<RainbowRandomAbility>(false), seed), run(New<RainbowRandomAbility>(false), seed));
    }
    // One picture for each of the four colours on the board. The 39 seeds have to draw every one
    // of them at least once.
    EXPECT_EQ(outcomes.size(), 4u);
}

TEST(Rainbow, KeepsItsOwnTileUntilAllIsShownAndSparesWhatNamesNoColor)
{
    struct LingeringView : InstantView
    {
        Engine::Completion<> shown{*this};
        Task<> OnPrepareAbility(Ability&, std::vector<Tile*>, std::vector<Tile*> affected, std::function<void(Tile&)> report) override
        {
            // All tiles are reported at once, but the task stays open until the test sets shown.
            // This separates the last report from the end of the showing.
            for (Tile* tile : affected) report(*tile);
            co_await shown.Wait();
        }
    };
    auto game = New<SpecialGame>();
    auto view = New<LingeringView>();
    auto level = New<SpecialLevel>(*game, *view, 1);
    level->Load({"abc", "bca", "cab"});
    Tile& tile = *level->GetTile(0, 2);
    New<RainbowHitAbility>()->Run(*level, {&tile}).Start();
    // The lock outlasts the reports and falls only when the view's task is done.
    EXPECT_TRUE(tile.IsLockedRainbow());
    view->shown.Set();
    EXPECT_FALSE(tile.IsLockedRainbow());

    Tile& other = *level->GetTile(0, 1);
    // The new piece has colour 1 like the targets, but the ability must pass it over. That leaves
    // (1, 2) and (2, 0), the other two of the colour.
    other.SetEntity(New<ColoredRainbowPiece>(ColorIndex(1)));
    EXPECT_THAT(*New<RainbowTargetColorAbility>(ColorIndex(1), false)->GetAffectedTiles(*level, {}),
                testing::UnorderedElementsAre(level->GetTile(1, 2), level->GetTile(2, 0)));
    level->DestroySelf();
}

TEST(Rainbow, TakesTheColorThatMostPiecesHaveWhenItsPartnerHasNone)
{
    auto game = New<SpecialGame>();
    const auto strategy = New<PickMostColorRainbowConvertStrategy>();
    game->rainbowConvertStrategy = strategy.Get();
    auto level = New<SpecialLevel>(*game, nullptr, 1);
    level->Load({"dcd", "bab", "aba"}); // three a and three b, the first a comes first
    EXPECT_EQ(strategy->PickColor(*level, {}), ColorIndex(0));
    EXPECT_EQ(strategy->PickColor(*level, {ColorIndex(0)}), ColorIndex(1));
    // Leaves two free pieces of colour 0 against three of colour 1, so the tie is broken the other
    // way.
    level->GetTile(0, 0)->Lock();
    EXPECT_EQ(strategy->PickColor(*level, {}), ColorIndex(1)) << "a locked piece does not count";

    level->Load({"###", "...", "..."});
    // The bomb has no colour to offer and the board has no normal piece to take one from, so both
    // abilities must refuse.
    Tile &bomb = level->Put(0, 0, 'B', ColorIndex::NO_COLOR), &rainbow = level->Put(1, 0, 'R');
    for (const Ref<Ability>& ability : {Ref<Ability>(New<RainbowBombAbility>()), Ref<Ability>(New<DynamicRainbowBombAbility>())})
        EXPECT_FALSE(ability->CanUseAbility(*level, {&rainbow, &bomb, &rainbow})) << "nothing is left to convert";
}

}
