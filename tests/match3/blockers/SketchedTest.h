/*
 * Lets a test write a small level as text, play it frame by frame and read the board back as text.
 * FrameworkGame fills the tables of entities, missions, settings and after-play steps in its
 * constructor, and SketchedTest::Draw builds a level on that game. The fixture's other helpers
 * work on that level, so Draw has to come first. Frames pass when Frames or Run calls Update; a
 * LingeringView handed to Draw stretches animations over several of them.
 */
#pragma once

#include "match3/blockers/ColorBlockers.h"
#include "match3/blockers/FixedRectTurnChangeHitAvailableTypePiece.h"
#include "match3/blockers/GroupBlockers.h"
#include "match3/blockers/PieceSpreaders.h"
#include "match3/blockers/PlainBlockers.h"
#include "match3/blockers/Puzzle.h"
#include "match3/blockers/RectBlockers.h"
#include "match3/blockers/RemovalBlockers.h"
#include "match3/gimmicks/Climbers.h"
#include "match3/gimmicks/ClimbingTreasurePiece.h"
#include "match3/gimmicks/Conveyors.h"
#include "match3/gimmicks/Covers.h"
#include "match3/gimmicks/CreateSpecialPiecePanel.h"
#include "match3/gimmicks/RectLocks.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/spare/CheckBossStep.h"
#include "match3/spare/CheckClimberStep.h"
#include "match3/spare/CheckFollowerStep.h"
#include "match3/spare/CheckMovingMoleStep.h"
#include "match3/spare/CheckPathfinderStep.h"
#include "match3/spare/ColorEaters.h"
#include "match3/spare/ConveyorStep.h"
#include "match3/spare/Gauges.h"
#include "match3/spare/HeadConnectedBlockerPiece.h"
#include "match3/spare/MovingMolePiece.h"
#include "match3/spare/MysteryPiece.h"
#include "match3/spare/PanelSteps.h"
#include "tests/match3/blockers/BlockerGame.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

namespace Gildrake
{

/// A game that has the framework's blockers and gimmicks as they are, and all their steps.
class FrameworkGame : public BlockerGame
{
public:
    FrameworkGame()
    {
        // Both tables are assigned before Kinds() runs, because one entity there is constructed
        // with this game and so finds them filled.
        creatorEntities = {{"blocker", New<FixedBlockerPiece>(), 1}, {"line", New<LinePiece>(), 1}};
        mysteryEntities = {{"bomb", New<BombPiece>()}};
        for (const Ref<Entity>& kind : Kinds()) Add(kind);
        // Each template is stored under the index it reports itself, so key and prototype cannot
        // disagree.
        for (const Ref<Mission>& kind : std::vector<Ref<Mission>>{New<DestroyEntityMission>(), New<HitEntityMission>()})
            missionTemplates[kind->Index()] = kind;
        // Appended rather than assigned, so that settings already in the list stay.
        // SpawnPieceGlobalSetting goes in twice, told apart by the piece it is made with.
        globalSettings.insert(globalSettings.end(),
                              {New<BossGlobalSetting>(*this), New<SpreaderGlobalSetting>(*this), New<MysteryGlobalSetting>(*this),
                               New<SpawnPieceGlobalSetting>(*this, New<BossPiece>()),
                               New<SpawnPieceGlobalSetting>(*this, New<ClimberPiece>())});
        // Takes the place of any state already stored under this key, so a step that sketches rely
        // on has to be in this list.
        states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{
            New<CheckTurnChangeStep>(), New<CheckEveryAfterPlayStateStep>(), New<CheckPermanentGaugeStep>(), BossStep(),
            New<CheckSwitchStep>(), New<CheckChangeColorStep>(), New<CheckPathfinderStep>(New<OnlyPiecePathfinderStrategy>()),
            New<CheckFollowerStep>(), New<CheckMovingMoleStep>(), New<ConveyorStep>(),
            New<CheckClimberStep>(New<ClimberTopRandomNormalStrategy>()), New<CheckCoverPanelStep>(), New<CheckSpecialPieceCreatorStep>(),
            New<CheckShuffleStep>()});
    }

    // Static, so a test can make the same step with a view of its own and hand it straight to
    // SketchedTest::Run.
    static Ref<AfterMatchStep> BossStep(Ref<IAbilityView> view = {})
    {
        return New<CheckBossStep>(New<BossMoveStrategy>(), New<BossAttackStrategy>(), view);
    }

    // Makes new prototypes at each call, so games built one after the other do not share them.
    std::vector<Ref<Entity>> Kinds() const
    {
        const std::vector<std::string> colors{"a", "b"};
        return {New<FixedBlockerPiece>(),
                New<FixedSpecialBlockerPiece>(),
                New<MovableBlockerPiece>(),
                New<MovableSpecialBlockerPiece>(),
                New<MixedBlockerPiece>(),
                New<FixedColorBlockerPiece>(ColorIndex(0)),
                New<MovableColorBlockerPiece>(ColorIndex(0)),
                New<FixedDurableColorBlockerPiece>(ColorIndex(0), 2),
                New<HitReactionMobilityChangeableBlockerPiece>(false, 3),
                New<MovableDestroyWithShadeBlockerPiece>(),
                New<SquareExplosionPiece>(),
                New<LineResistancePiece>(),
                New<HitMissionBlockerPiece>(),
                New<FlyAwayBlockerPiece>(1, 3),
                New<FixedRectBlockerPiece>(2, 2, 2, 2),
                New<FixedSpecialRectBlockerPiece>(2, 2, 2, 2),
                New<MovableSpecialRectBlockerPiece>(2, 2, 2),
                New<FixedResistancePiece>(2, 2, 2),
                New<HitAllPiece>(2, 2, 2, 2),
                New<SpinHitPiece>(1, 1, 2, 2),
                New<FixedRectTurnChangeHitAvailableTypePiece>(),
                New<Puzzle>(2, 2),
                New<MultiColorBlockerPiece>(colors),
                New<TurnOnPiece>(),
                New<GroupBlockerPiece>(),
                New<MysteryPiece>(),
                New<PermanentBlockerPiece>(),
                New<PermanentRechargeableBlockerPiece>(1, 1, 3, 1),
                New<MissionEntitySpreader>(New<MovableBlockerPiece>()),
                New<SpecialHitAdjacentPieceSpreader>(ColorIndex(0)),
                New<PermanentNormalPieceSpreader>(ColorIndex(0)),
                New<PermanentPieceSpreader>(),
                New<HeadConnectedBlockerPiece>(),
                New<PermanentConnectedGaugePiece>(),
                New<GaugeAddonLineAttackPanel>(),
                New<CollectColorLock>(3, ColorIndex(0)),
                New<CollectEntityLock>(3, New<FixedBlockerPiece>()),
                New<DirectionClearBlockerPiece>(6, ColorIndex(0)),
                New<FixedRectBlockerLock>(2, 2, 2),
                New<DurableCover>(),
                New<MakeDurableCoverPanel>(),
                New<Attachment>(),
                New<EatColorPanel>(ColorIndex(0)),
                New<FillColorPiece>(ColorIndex(0)),
                New<BossPiece>(),
                New<SwitchPanel>(),
                New<ChangeColorPanel>(),
                New<RectPathfinder>(),
                New<PathfinderGoal>(),
                New<PathfinderGuide>(),
                New<PathfinderBlocker>(),
                New<FollowerBlockerPiece>(),
                New<FollowerGoal>(),
                New<RemovableRoad>(),
                New<MovingMolePiece>(),
                New<NormalConveyor>(),
                New<ClimberPiece>(),
                New<ClimberChanger>(),
                New<ClimbingTreasurePiece>(),
                New<TreasureGoal>(),
                New<BlockerLock>(),
                New<CreateSpecialPiecePanel>(*this)};
    }
};

/// Every animation takes a few of the level's frames.
class LingeringView : public InstantView
{
public:
    // Weak, so the view does not keep a level alive that Draw has replaced. It is empty until Draw
    // sets it, and Shown() then ends without waiting.
    Weak<IPlayGameController> level;
    // Grows over the whole life of the view, also across several levels: a flight with display 2
    // and number 0 adds "2/0 ".
    std::string collected; // for each flight what the collector shows, and its number in the frame

    // Not a coroutine itself: the text is added at the call, and only the returned task waits. The
    // entries therefore stand in the order in which the flights began.
    Task<> OnCollectEntity(Tile&, Entity&, Tile&, Entity&, int displayDurability, int order) override
    {
        collected += fmt::format("{}/{} ", displayDurability, order);
        return Shown();
    }

protected:
    Task<> Shown() override
    {
        // The level is looked at again before each wait, so the task ends early once it is gone.
        // Waiting on the level's own clock means that the animation moves on only while the test
        // updates the level.
        for (int frame = 0; frame < 3 && level; ++frame) co_await level->GetClock().Next(level->CancellationToken());
    }
};

/// Plays sketches under that game.
class SketchedTest : public testing::Test
{
protected:
    ~SketchedTest() override
    {
        // Runs before the members are released, so the level is taken down while its game and view
        // still exist.
        if (level) level->DestroySelf();
    }

    /// Without a goal of its own nobody can win it.
    void Draw(const std::string& sketch, Ptr<LingeringView> view = {}, int seed = 1)
    {
        // A test may draw several times; the level before is taken down first.
        if (level) level->DestroySelf();
        // The parameter hides the member of the same name. Without an argument the level gets no
        // view at all; a test that wants slow animations passes the member.
        level = New<BlockerLevel>(*game, view, seed);
        // Set before the sketch is loaded, so an animation that starts during loading already has
        // a clock to wait on.
        if (view) view->level = level;
        // The sketch "ab" is loaded as "moves 20\nab\ngoal any 9999". The search looks for "goal "
        // anywhere in the text, and finding it leaves out the added goal.
        LevelSketch::Load(*level, "moves 20\n" + sketch + (sketch.find("goal ") == sketch.npos ? "\ngoal any 9999" : ""));
    }

    // Row 0 is the bottom row, the last that Pieces() prints. The tile has to exist, as the
    // pointer is followed unchecked.
    Tile& At(int x, int y = 0) const { return *level->GetTile(x, y); }
    template <class T> T* On(int x, int y = 0) const { return At(x, y).GetEntity<T>(); }
    // Counts the first mission only, which is the added goal if the sketch has none.
    int Remaining() const { return level->Missions()[0]->GetRemainCount(*level); }

    void Frames(int count)
    {
        while (count-- > 0) level->Update();
    }

    // Drives one step directly, without the game state around it, and finishes each turn before it
    // starts the next.
    void Run(AfterMatchStep& step, int turns = 1, bool timePaused = false)
    {
        while (turns-- > 0)
        {
            // The task is held for the whole turn, since the step goes on inside the updates
            // below.
            const Task<StepResult> turn = step.Activate(*level, timePaused);
            // The limit makes a step that never ends fail the test instead of hanging it. A step
            // that is done at once gets no update.
            for (int frame = 0; frame < 500 && !turn.IsDone(); ++frame) level->Update();
            ASSERT_TRUE(turn.IsDone());
        }
    }

    /// The pieces, rows from the top with blanks between: a colour's letter for a normal one, else the first of its kind.
    std::string Pieces() const
    {
        std::string text;
        // The blank is added after y has gone down and only if a row is left, so there is none at
        // the end: two rows of two give "rg yb".
        for (int y = level->Height() - 1; y >= 0; --y, text += y < 0 ? "" : " ")
            for (int x = 0; x < level->Width(); ++x)
            {
                const Entity* piece = At(x, y).Piece();
                // The colour's value picks the letter, so it has to be 0 to 4: colour 2 prints g.
                // Other kinds whose names begin alike print the same letter.
                if (!piece) text += '.';
                else text += piece->As<NormalPiece>() ? "rygbp"[piece->GetColor().Value()] : Engine::NameOf(piece->Index())[0];
            }
        return text;
    }

    bool IsAnyTileHeld() const
    {
        // Either lock on a single tile is enough, so a test can check that a finished step has let
        // go of the whole board.
        return std::ranges::any_of(level->Tiles(), [](const Tile* tile) { return tile->IsLocked() || tile->IsLockedDrop(); });
    }

    // Declared before the level, which is made with a reference to it: members are released in
    // reverse order, so the level goes first.
    Ref<FrameworkGame> game = New<FrameworkGame>();
    Ref<LingeringView> view = New<LingeringView>();
    // Empty until Draw has run.
    Ref<BlockerLevel> level;
};

}
