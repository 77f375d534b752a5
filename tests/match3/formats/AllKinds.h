/*
 * Builds a game whose tables hold a prototype of many entities, missions and settings, so that
 * tests of the level formats can walk the tables instead of naming kinds. The constructor fills
 * them in order: entities first, then missions, and last the settings, which are constructed with
 * the game itself. AddKinds registers what can be made without arguments, and the creators, which
 * need the list of creatorEntities, are added by hand.
 */
#pragma once

#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/blockers/CapturePiece.h"
#include "match3/blockers/ChangeColorBlockerPiece.h"
#include "match3/blockers/CollectColorPiece.h"
#include "match3/blockers/DestroyWithBlockers.h"
#include "match3/blockers/DirectionClearBlockerPiece.h"
#include "match3/blockers/DurableBlockers.h"
#include "match3/blockers/GrowPieces.h"
#include "match3/blockers/TimeBombPiece.h"
#include "match3/blockers/TurnChangeBlockers.h"
#include "match3/gimmicks/Conveyors.h"
#include "match3/gimmicks/Followers.h"
#include "match3/gimmicks/Locks.h"
#include "match3/gimmicks/Pathfinder.h"
#include "match3/gimmicks/Portals.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/matching/Creator.h"
#include "match3/model/BoosterGlobalSetting.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/EditGameController.h"
#include "match3/play/MissionKinds.h"
#include "match3/play/ScoreTables.h"
#include "match3/spare/AbsorbPiece.h"
#include "match3/spare/ChameleonPiece.h"
#include "match3/spare/CollectMissionPiece.h"
#include "match3/spare/MovingMolePiece.h"
#include "match3/spare/ReverseGravity.h"
#include "match3/spare/Roads.h"
#include "tests/match3/TestInitializer.h"

namespace Gildrake
{

// Gives the booster setting a fixed index of 2, so it can be made from the game alone like most of
// the other settings in AllKinds.
class TestBoosterSetting : public BoosterGlobalSetting
{
    GLOBAL_SETTING(TestBoosterSetting)

public:
    explicit TestBoosterSetting(IGameInitializer& initializer) : BoosterGlobalSetting(initializer, BoosterGlobalSettingIndex(2))
    {
        // A mission with an entity inside makes the parameter nested, so writing and reading it
        // has to go through both.
        parameter.boosterMission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex(1)));
    }
};

/// A game that has every kind of entity, mission and setting that the framework offers.
class AllKinds : public TestInitializer
{
public:
    // A kind added here also joins the tests that loop over entityTemplates. The round trip in
    // LevelFormatsTest.cpp gives each one a tile on a board of 10 by 20, which leaves room for
    // 200.
    AllKinds()
    {
        EntityScoreManager::Load();
        AddKinds<NormalPiece, LinePiece, BombPiece, RainbowPiece, CrossPiece, ShortCrossPiece, FlyAwayPiece>();
        // Has to be filled before the next two lines, which pass the list to the creators'
        // constructors; an empty list would give creators with nothing to create.
        creatorEntities = {{"piece", New<NormalPiece>(ColorIndex(1)), 1, ""}, {"line", New<LinePiece>(), 0, ""}};
        Add(New<DefaultCreator>(creatorEntities));
        Add(New<CreatorPiece>(creatorEntities));
        // A class whose constructor needs arguments cannot go in these lists; it needs an Add of
        // its own, as the creators have.
        AddKinds<AbsorbPiece, AbsorbedColorPiece, AddMovePiece, CapturePiece, ChainObstaclePiece, ChameleonPiece, ChangeColorBlockerPiece,
                 CollectColorPiece, CollectMissionPiece, ColorBlockerPiece, CrossExplosionPiece, DestroyWithShadeBlockerPiece,
                 DestroyWithSpreadTreasurePiece, DirectionClearBlockerPiece, GenerateGrowPiece, GrowPiece, MakeGrowPiece,
                 MovableTurnInvincibleBlockerPiece, PropagatePiece, RegenerateBlockerPiece, TimeBombPiece>();
        AddKinds<BlockerLock, CaptureLock, ClockwiseConveyor, CounterClockwiseConveyor, EntrancePortal, ExitPortal, FixedChangeableLock,
                 FixedMatchLock, FollowerBlockerPiece, FollowerGoal, FollowerReceiverPiece, FollowerSenderPiece, MakeDurableCoverPanel,
                 MovableCaptureLock, MovableMatchLock, MovingMolePiece, NormalConveyor, NormalShade, PassThroughBlocker,
                 PassThroughMatchLock, PassableBlockerLock, PathfinderBlocker, PathfinderGoal, PathfinderGuide, PermanentRoad,
                 RectPathfinder, RemovableRoad, ReverseGravityEntrancePortal, ReverseGravityExitPortal, ReverseGravityFillPiece,
                 ReverseGravityPanel, RollUp, Spread, SwitchPanel, TreasureGoal, TreasurePiece, UnmovableMatchLock, TopWall, RightWall,
                 DummyPiece, ScoreDisplayerEntity>();

        // One entity shared by the missions below that name one; the merge mission gets it twice.
        // Tests that change a mission work on clones.
        const Ref<Entity> piece = New<NormalPiece>(ColorIndex(1));
        // The key comes from the mission itself. Two missions with the same index would leave only
        // the later one.
        for (const Ref<Mission>& mission :
             std::vector<Ref<Mission>>{New<DestroyEntityMission>(piece), New<HitEntityMission>(piece), New<FillEntityMission>(piece),
                                       New<MergeSpecialPieceMission>(piece, piece), New<ReachScoreMission>(),
                                       New<EliminateEntityMission>(piece), New<EliminateDurabilityEntityMission>(piece)})
            missionTemplates[mission->Index()] = mission;

        // Assigned, not appended, so the game has exactly these settings and nothing from the base
        // class. They come last because their constructors get this game, with its entities and
        // missions already registered.
        globalSettings = {New<NormalPieceGlobalSetting>(*this),    New<SpawnPieceGlobalSetting>(*this, New<LinePiece>()),
                          New<ScoreGlobalSetting>(*this),          New<CameraGlobalSetting>(*this),
                          New<CascadingGlobalSetting>(*this),      New<MysteryGlobalSetting>(*this),
                          New<TimeBombGlobalSetting>(*this),       New<DifficultyGlobalSetting>(*this),
                          New<SpreaderGlobalSetting>(*this),       New<BossGlobalSetting>(*this),
                          New<ReverseGravityGlobalSetting>(*this), New<TestBoosterSetting>(*this)};
    }

private:
    // Makes one prototype of each class without arguments and adds them from left to right.
    template <class... Kinds> void AddKinds() { (Add(New<Kinds>()), ...); }
};

}
