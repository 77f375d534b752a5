/*
 * Tests what blockers answer when struck and what they do when they break, mostly by hitting a
 * small board laid out as text and comparing its picture. A table asks durable kinds directly
 * about splashes and hits; the tests after it cover remains, colours, rectangles, locks and
 * missions. The last group follows blockers that collect pieces of a colour in a queue and then
 * clear a line, and turns them in the editor. Rows are written from the top, while y counts from
 * the bottom.
 */
#include "match3/abilities/HitAbility.h"
#include "match3/blockers/RectBlockers.h"
#include "match3/blockers/RemovalBlockers.h"
#include "match3/gimmicks/Pathfinder.h"
#include "tests/match3/blockers/BlockerGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

enum Splashes { No = 0, Match = 1, Rainbow = 2, Line = 4, All = 7 };

// The expected answers of one kind: which splashes change it, and whether its result sets
// PreventHit while it is in the HIT state and when it loses a point.
struct DurableCase
{
    Ref<Entity> entity; // with a durability of 2
    int splashes;
    bool shieldsWhileBusy, shields;
};

}

TEST(Durable, EachKindTakesTheHitsThatItShould)
{
    const DurableCase cases[] = {
        {New<AddMovePiece>(2), Match | Rainbow, false, true},
        {New<ChainObstaclePiece>(2), Match | Rainbow, true, true},
        {New<CrossExplosionPiece>(2), Match, true, true},
        {New<ColorBlockerPiece>(2, ColorIndex(0)), Match | Rainbow, false, false},
        {New<AbsorbPiece>(2), Match | Rainbow, true, true},
        {New<GrowPiece>(2, 2), All, false, false},
        {New<MakeGrowPiece>(2), All, true, true},
        {New<RegenerateBlockerPiece>(RegenerateType::RegenerateByOne, 2), Match, false, false},
        {New<MovableTurnInvincibleBlockerPiece>(false, 2), Match | Rainbow, true, true},
        {New<DestroyWithShadeBlockerPiece>(2, 2), Match | Rainbow, false, true},
        {New<ChangeColorBlockerPiece>(ColorIndex(0), 2), Match | Rainbow, false, true},
        {New<PathfinderBlocker>(2), Match | Rainbow, true, true},
        {New<FixedMatchLock>(2), No, true, true},
        {New<MovableMatchLock>(2), No, true, true},
        {New<UnmovableMatchLock>(2), Match | Rainbow, true, true},
        {New<MovableCaptureLock>(2), All, true, true},
        {New<BlockerLock>(2), Match | Rainbow, true, true},
        {New<PassThroughBlocker>(2), Match | Rainbow, true, true},
    };
    auto game = New<BlockerGame>();
    for (const DurableCase& test : cases)
    {
        SCOPED_TRACE(test.entity->ClassName());
        auto level = New<BlockerLevel>(*game, nullptr, 1);
        level->Load({"aba", "bab", "aba"});
        auto entity = level->Put(1, 1, test.entity);
        Tile &tile = *level->GetTile(1, 1), &neighbour = *level->GetTile(1, 0);
        // The board has a b here. The coloured kinds in the table have colour 0, so the splash
        // must come from a piece of that colour.
        neighbour.AddOrUpdateEntity(New<NormalPiece>(ColorIndex(0)));
        auto hit = [&] { return entity->Hit(*level, tile, HitType::ABILITY, nullptr); };

        for (const auto& [flag, type] : {std::pair(Match, HitType::MATCH), {Rainbow, HitType::RAINBOW}, {Line, HitType::LINE}})
        {
            // Each splash meets a clone of its own, or it would use up the durability on which the
            // direct hits below rely.
            Ref<Entity> copy = entity->Clone();
            EXPECT_EQ(copy->SplashHit(*level, neighbour, type, neighbour.Piece(), tile, nullptr).Changed, (test.splashes & flag) != 0)
                << int(type);
        }
        // A busy entity loses no point. The kinds differ just in whether they still set
        // PreventHit.
        entity->SetMatchState(MatchState::HIT);
        EXPECT_EQ(hit(), test.shieldsWhileBusy ? HitResult::PREVENT : HitResult::NONE);
        entity->SetMatchState(MatchState::READY);
        // The durability of 2 goes to 1, then to 0 with Destroyed set, and the third hit finds
        // nothing left to change.
        EXPECT_EQ(hit(), (HitResult{true, false, test.shields}));
        EXPECT_EQ(hit(), (HitResult{true, true, test.shields}));
        EXPECT_EQ(hit(), HitResult::NONE);
    }
}

/// What stands on the board after one hit in its middle.
TEST(Blockers, DoWhatTheyShouldWhenTheyBreak)
{
    struct Case
    {
        Ref<Entity> blocker;
        std::string after;
    };
    auto game = New<BlockerGame>();
    const std::vector<std::string> before{"ababa", "bcbcb", "abaca", "bcbcb", "ababa"};
    // The blocker replaces the a in the middle. The chain takes its four straight neighbours
    // along, the cross explosion both diagonals and the colour changer each c on the board. The
    // "?" is what the grow maker leaves. An absorb piece broken by an ability leaves nothing,
    // unlike one broken by a match.
    const Case cases[] = {
        {New<ChainObstaclePiece>(1), "ababa\nbc.cb\na...a\nbc.cb\nababa\n"},
        {New<CrossExplosionPiece>(1), ".bab.\nb.b.b\nab.ca\nb.b.b\n.bab.\n"},
        {New<ChangeColorBlockerPiece>(ColorIndex(2), 1), "ababa\nb.b.b\nab..a\nb.b.b\nababa\n"},
        {New<MakeGrowPiece>(1), "ababa\nbcbcb\nab?ca\nbcbcb\nababa\n"},
        {New<ColorBlockerPiece>(1, ColorIndex(0)), "ababa\nbcbcb\nab.ca\nbcbcb\nababa\n"},
        {New<AbsorbPiece>(1), "ababa\nbcbcb\nab.ca\nbcbcb\nababa\n"},
    };
    for (const Case& test : cases)
        for (bool hasView : {false, true})
        {
            SCOPED_TRACE(fmt::format("{} {}", test.blocker->ClassName(), hasView ? "shown" : "simulated"));
            auto view = New<InstantView>();
            auto level = New<BlockerLevel>(*game, hasView ? Ptr<IPlayGameView>(*view) : nullptr, 1);
            level->Load(before);
            // Cloned because each case runs twice, and a broken blocker would be of no use in the
            // round with a view.
            level->Put(2, 2, test.blocker->Clone());
            level->Hit(2, 2);
            EXPECT_EQ(level->Picture(), test.after);
        }
}

TEST(Blockers, AnAbsorbPieceLeavesAPieceInTheColorThatBrokeIt)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"abc", "bab", "acb"});
    level->Put(1, 1, New<AbsorbPiece>(2));
    // It takes two splashes to break the piece, and what it leaves has the colour of the second,
    // not of the c that came first.
    level->Hit(1, 0, HitType::MATCH); // c, then b
    EXPECT_TRUE(level->GetTile(1, 1)->HasEntity(EntityIndex::ABSORB_PIECE));
    level->Hit(0, 1, HitType::MATCH);
    EXPECT_TRUE(level->GetTile(1, 1)->HasEntity(EntityIndex::ABSORBED_COLOR_PIECE));
    EXPECT_EQ(level->GetTile(1, 1)->GetColor(), ColorIndex(1));
}

TEST(Blockers, ThoseThatGoWithoutBeingBrokenLeaveAndClearNothing)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"aaa", "aaa"});
    auto absorber = level->Put(0, 0, New<AbsorbPiece>(2));
    auto changer = level->Put(2, 0, New<ChangeColorBlockerPiece>(ColorIndex(0)));
    changer->parameter.durability = 4; // as a level has it, more than the prototype
    // The splash reaches both neighbours. The absorber has now met an a and the changer has colour
    // 0, so each would have something to leave or clear if it were broken.
    level->Hit(1, 0, HitType::MATCH);
    EXPECT_EQ(changer->Durability(), 3);
    // With HitType::NONE both go without their effects: no coloured piece stays behind and the row
    // of a above is untouched. The changer goes although it has 3 points left.
    level->GetTile(0, 0)->DestroyEntityWithAbility(*level, absorber, HitType::NONE).Start();
    level->GetTile(2, 0)->DestroyEntityWithAbility(*level, changer, HitType::NONE).Start();
    EXPECT_EQ(level->Picture(), "aaa\n...\n");

    for (const Ref<Entity>& blocker :
         std::vector<Ref<Entity>>{New<MakeGrowPiece>(2), New<FlyAwayBlockerPiece>(2, 1), New<SpinHitPiece>(2, 2, 1, 1)})
    {
        level = New<BlockerLevel>(*game, nullptr, 1);
        level->Load({"aaa", "aaa"});
        level->GetTile(1, 0)->DestroyEntityWithAbility(*level, level->Put(1, 0, blocker), HitType::NONE).Start();
        EXPECT_EQ(level->Picture(), "aaa\na.a\n") << blocker->ClassName();
    }
}

TEST(Blockers, ColoredOnesHeedOnlyMatchesOfTheirColor)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"abcd", "abcd", "abcd"});
    auto blocker = level->Put(1, 1, New<ColorBlockerPiece>(2, ColorIndex(2)));
    auto collector = level->Put(3, 1, New<CollectColorPiece>(std::vector<std::string>{"a", "b", "c", "d"}));
    level->Hit(0, 1, HitType::MATCH);
    EXPECT_EQ(blocker->Durability(), 2);
    EXPECT_EQ(collector->Durability(), 4);
    level->Hit(2, 1, HitType::MATCH); // a c between the two
    EXPECT_EQ(blocker->Durability(), 1);
    EXPECT_EQ(collector->Durability(), 3);
    // The same colour again: the blocker counts it a second time, while the collector has c
    // already.
    level->Put(2, 1, New<NormalPiece>(ColorIndex(2)));
    level->Hit(2, 1, HitType::MATCH);
    EXPECT_EQ(blocker->Durability(), 0);
    EXPECT_EQ(collector->Durability(), 3) << "each colour counts once";
}

TEST(Blockers, OneAbilityWearsARectangleDownByOneAndAllItsCellsGoTogether)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"abcabc", "bcabca", "abcabc", "bcabca", "abcabc", "bcabca"});
    auto blocker = level->Put(3, 3, New<DestroyWithShadeBlockerPiece>(2, 2, 2, 2));
    EXPECT_EQ(level->GetTile(4, 4)->Piece(), blocker.Get());

    // Two ability objects are needed. Each strikes all four cells of the rectangle but takes one
    // point, so running from 2 to 0 needs a second one.
    auto first = New<HitAllAbility>(), second = New<HitAllAbility>();
    first->Run(*level, {level->GetTile(0, 0)}).Start();
    EXPECT_EQ(blocker->Durability(), 1);
    second->Run(*level, {level->GetTile(0, 0)}).Start();
    for (Tile* tile : level->Tiles())
    {
        EXPECT_EQ(tile->Piece(), nullptr) << tile->ToString();
        // The shade covers the blocker's four cells and a border of one tile around them, sixteen
        // tiles in all.
        const bool isShaded = tile->X() >= 2 && tile->X() <= 5 && tile->Y() >= 2 && tile->Y() <= 5;
        EXPECT_EQ(tile->HasEntity(EntityIndex::NORMAL_SHADE), isShaded) << tile->ToString();
    }
}

TEST(Blockers, ACapturePieceGoesWithItsLock)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"ab", "ba"});
    level->Put(0, 0, New<CapturePiece>());
    level->Put(0, 0, New<CaptureLock>(1));
    // A hit elsewhere leaves the capture piece in place. The hit on its own tile breaks the lock,
    // and the piece goes with it.
    level->Hit(1, 1);
    EXPECT_TRUE(level->GetTile(0, 0)->Piece());
    level->Hit(0, 0);
    EXPECT_EQ(level->Picture(), "a.\n.a\n");
}

TEST(Blockers, ACollectMissionPieceReportsItsHitsToTheMission)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    auto mission = New<HitEntityMission>(New<AddMovePiece>());
    mission->parameter.Goal = 5;
    level->Load({"abab", "baba", "abab"}, 20, {nullptr, mission}); // levels have empty places among their missions
    // The mission inside the piece is an object of its own, yet the goal of the level's mission of
    // the same kind is what goes down.
    level->Put(1, 0, New<CollectMissionPiece>(New<HitEntityMission>(New<AddMovePiece>()), 2, 2));
    auto ability = New<HitAllAbility>();
    ability->Run(*level, {level->GetTile(0, 0)}).Start();
    // The ability strikes four tiles of the piece but counts once, from 5 to 4. The piece isn't
    // used up by such hits.
    EXPECT_EQ(mission->parameter.Goal, 4);
    level->Hit(1, 1);
    EXPECT_EQ(mission->parameter.Goal, 3);
    EXPECT_TRUE(level->GetTile(2, 1)->HasEntity(EntityIndex::COLLECT_MISSION_PIECE));
}

// ---- direction-clear blockers

TEST(DirectionClear, BlockersOfAColorCollectOneAfterTheOtherAndShoot)
{
    auto game = New<BlockerGame>();
    auto level = New<BlockerLevel>(*game, nullptr, 1);
    level->Load({"bbbbb", "aaaac", "bbbbb"});
    auto later = New<DirectionClearBlockerPiece>(2, ColorIndex(0), Direction::LEFT),
         first = New<DirectionClearBlockerPiece>(2, ColorIndex(0), Direction::RIGHT);
    later->parameter.Order = 5;
    first->parameter.Order = 2;
    // Put down before the blocker of order 2, so the queue must go by Order and not by who came
    // first.
    level->Put(4, 2, later);
    level->Put(0, 0, first);

    Ref<IPlayGameController> copy = level->Clone();
    auto& copied = *copy->GetTile(0, 0)->GetEntity<DirectionClearBlockerPiece>();
    copy->GetTile(0, 1)->Hit(*copy, HitType::ABILITY, nullptr).Start();
    EXPECT_EQ(copied.Durability(), 1) << "a copied level has a queue of its own";
    EXPECT_EQ(first->Durability(), 2);

    // The first two a fill the blocker of order 2, which clears row 0 and goes. The third counts
    // for the other one, which the picture shows as the a at the upper right.
    for (int x : {0, 1, 2}) level->Hit(x, 1);
    EXPECT_EQ(level->Picture(), "bbbba\n...ac\n.....\n");
    EXPECT_EQ(later->Durability(), 1);
    level->Hit(3, 1);
    EXPECT_EQ(level->Picture(), ".....\n....c\n.....\n");
}

TEST(DirectionClear, TheLastPieceIsCollectedWhenAllAreShown)
{
    /// Shows each collected piece for as many frames as are left to it.
    class SlowView : public InstantView
    {
    public:
        Ptr<PlayGameController> level;
        std::vector<std::pair<int, int>> collects; // durability and order

        Task<> OnCollectEntity(Tile&, Entity&, Tile&, Entity&, int displayDurability, int order) override
        {
            collects.emplace_back(displayDurability, order);
            // Durabilities 2, 1 and 0 take 21, 11 and 1 frames, so the piece collected last
            // arrives first and its arrival must not set the blocker off.
            co_await level->GetClock().Frames(1 + 10 * displayDurability);
        }
    };
    auto game = New<BlockerGame>();
    auto view = New<SlowView>();
    auto level = New<BlockerLevel>(*game, *view, 1);
    view->level = *level;
    level->Load({"bbbb", "aaac", "bbbb"});
    level->Put(0, 0, New<DirectionClearBlockerPiece>(3, ColorIndex(0), Direction::RIGHT));
    for (int x : {0, 1, 2}) level->Hit(x, 1);
    EXPECT_EQ(view->collects, (std::vector<std::pair<int, int>>{{2, 0}, {1, 1}, {0, 2}}));
    EXPECT_TRUE(level->GetTile(0, 0)->IsLocked(LockType::Collect));
    // After 15 frames the first piece, which needs 21, is still out, so the blocker holds although
    // nothing is left to collect. After 25 it has cleared its row and the tile is unlocked.
    for (int frame = 0; frame < 15; ++frame) level->GetClock().Step(1 / 60.f);
    EXPECT_EQ(level->Picture(), "bbbb\n...c\nabbb\n");
    for (int frame = 0; frame < 10; ++frame) level->GetClock().Step(1 / 60.f);
    EXPECT_EQ(level->Picture(), "bbbb\n...c\n....\n");
    EXPECT_FALSE(level->GetTile(0, 0)->IsLocked());
}

TEST(DirectionClear, TheEditorTurnsABlockerWhereThereIsRoom)
{
    auto game = New<BlockerGame>();
    auto level = New<EditedLevel>(*game, 4, 4);
    auto blocker = New<DirectionClearBlockerPiece>(3, ColorIndex(0), Direction::UP, 1, 2);
    blocker->SetPivot(*level->GetTile(1, 1));
    level->GetTile(1, 1)->SetEntity(blocker);
    auto turn = [&](int key, int scroll) { return blocker->OnWheelScrollCombination(*level, *level->GetTile(1, 1), scroll, key); };

    // Turning keeps the pivot at (1, 1) and swaps width and height, so the blocker gives up (1, 2)
    // and takes (2, 1).
    EXPECT_TRUE(turn('r', 1));
    EXPECT_EQ(blocker->Direction(), Direction::RIGHT);
    EXPECT_EQ(std::tuple(blocker->X(), blocker->Y(), blocker->Width(), blocker->Height()), std::tuple(1, 1, 2, 1));
    EXPECT_EQ(level->GetTile(2, 1)->Piece(), blocker.Get());
    EXPECT_EQ(level->GetTile(1, 2)->Piece(), nullptr);
    // Scrolling below the range stops at the limits: 3 - 5 gives a durability of 1, and the order
    // doesn't fall under 0.
    EXPECT_TRUE(turn('d', -5) && turn('o', -1));
    EXPECT_EQ(blocker->Durability(), 1);
    EXPECT_EQ(blocker->Order(), 0);
    EXPECT_FALSE(turn('x', 1));
}

TEST(DirectionClear, ABlockerInThePaletteTurnsWithoutTheBoard)
{
    auto game = New<BlockerGame>();
    auto level = New<EditedLevel>(*game, 4, 4);
    const auto piece = New<NormalPiece>(ColorIndex(0));
    level->GetTile(0, 0)->SetEntity(piece);
    auto blocker = New<DirectionClearBlockerPiece>(3, ColorIndex(0), Direction::UP, 1, 2);
    // The tile at (-1, -1) isn't on the board. The blocker turns all the same, but it must neither
    // be put down at (0, 0) nor clear what stands there.
    EXPECT_TRUE(blocker->OnWheelScrollCombination(*level, *level->CreateTile(-1, -1), -1, 'r'));
    EXPECT_EQ(blocker->Direction(), Direction::LEFT);
    EXPECT_EQ(std::pair(blocker->Width(), blocker->Height()), std::pair(2, 1));
    EXPECT_EQ(level->GetTile(0, 0)->Piece(), piece.Get());
    EXPECT_FALSE(level->GetTile(0, 1)->Piece());
}

}
