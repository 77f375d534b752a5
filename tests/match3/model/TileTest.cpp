/*
 * Tries out one Tile, the middle of a 3 by 3 board, with small entities made for the purpose. The
 * fixture diverts log lines and reported failures into a list of warnings, the test controller
 * keeps its own log of events, and the tests compare both with what they expect. Hits are tasks:
 * unless a test sets framesOfHit they are over when the call returns, otherwise the controller's
 * clock has to be stepped.
 */
#include "match3/abilities/Ability.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/WallsAndDummies.h"
#include "tests/match3/model/TestController.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace
{

class TestAbility : public Ability
{
    ABILITY(TestAbility)

public:
    // Static because the bombs own their abilities and a test has no handle on the one that ran.
    // It outlives a test, so the fixture's constructor empties it.
    static inline std::vector<std::string> ran;

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override
    {
        ran.push_back(fmt::format("{},{}", targets[0]->X(), targets[0]->Y()));
        co_return;
    }
};

/// A piece that goes off, and takes part in nothing else.
class TestBomb : public TestPiece
{
    ENTITY(TestBomb)

public:
    TestBomb() : TestPiece(0, EntityIndex::BOMB_PIECE) { SetAbility(New<TestAbility>()); }
};

/// A piece whose every reaction fails but, on demand, its answer to a hit.
class FaultyPiece : public TestPiece
{
    ENTITY(FaultyPiece)

public:
    explicit FaultyPiece(bool answers = false) : answers(answers) {}

    // With answers set the hit succeeds, which lets the piece get as far as OnWillDestroy and
    // OnBeforeDestroy; otherwise it already fails here.
    HitResult Hit(IPlayGameController&, Tile&, HitType, Ability*) override { return answers ? HitResult{true, true} : Fail(); }
    void OnWillDestroy(IPlayGameController&) override { Fail(); }
    void OnBeforeDestroy(IPlayGameController&) override { Fail(); }
    void OnRestore(IPlayGameController&, Tile&) override { Fail(); }
    void InitializeAfterCreateEntity(IGameController&, Tile&) override { Fail(); }

private:
    static HitResult Fail() { throw std::runtime_error("faulty piece"); }
    bool answers;
};

/// Goes with the first hit, and lets it through.
class TestVeil : public TestBlocker
{
    ENTITY(TestVeil)

public:
    TestVeil() : TestBlocker(1) {}
    // The durability is left alone. The last value, false, sends the hit on to the layer below, so
    // a test can cover a piece and still reach it.
    HitResult Hit(IPlayGameController&, Tile&, HitType, Ability*) override { return {true, true, false}; }
};

// The order of the members matters, since they are initialised from top to bottom: the controller
// needs the game, log and tile refer into the controller, and warnings must exist before the sink
// that fills it.
class TileTest : public testing::Test
{
protected:
    Ref<TestInitializer> game = New<TestInitializer>();
    Ref<TestController> controller = New<TestController>(*game, 3, 3);
    std::vector<std::string>& log = controller->log;
    std::vector<std::string> warnings;
    // Installs the new sink and keeps the old one in a single step. The lambda holds this, so it
    // must not stay installed longer than the fixture lives.
    decltype(Log::Sink) former = std::exchange(Log::Sink, [this](LogLevel, std::string_view text) { warnings.emplace_back(text); });
    decltype(Reports::Failed) formerFailed = Reports::Failed;
    Tile& tile = *controller->GetTile(1, 1);

    TileTest()
    {
        Reports::Failed = [](const std::exception_ptr& failure, const std::source_location&) { Log::Warning(Engine::Describe(failure)); };
        controller->GetBoard().CalculateShape();
        TestAbility::ran.clear();
    }
    ~TileTest() override
    {
        if (controller)
        {
            controller->DestroySelf(); // with what a test left running
            controller->clock.Step(0.1f);
        }
        // Put back after the clock step above, so that whatever the dying level still logs goes to
        // the warnings and not to the former sink.
        Log::Sink = former;
        Reports::Failed = formerFailed;
    }

    // Places an entity without a create event, unlike SetEntity, so the controller's log stays
    // empty until the test does something itself.
    void Put(Ref<Entity> entity) { tile.AddOrUpdateEntity(entity); }
};

TEST_F(TileTest, HoldsOneEntityALayerInTwoOrders)
{
    const Ref<Entity> piece = New<TestPiece>(), panel = New<TestPanel>(),
                      lock = New<TestBlocker>(1, Layer::LOCK, EntityIndex::CAPTURE_LOCK);
    for (const Ref<Entity>& entity : {piece, panel, lock}) Put(entity);
    EXPECT_THAT(std::vector(tile.Entities().begin(), tile.Entities().end()), ElementsAre(piece.Get(), panel.Get(), lock.Get()));
    EXPECT_THAT(tile.Entities().Sorted(), ElementsAre(lock, piece, panel));
    EXPECT_EQ(tile.Piece(), piece.Get());
    EXPECT_TRUE(tile.HasLock());

    const Ref<Entity> other = New<TestPiece>();
    EXPECT_FALSE(tile.RemoveEntity(*other)); // same layer, but not this one
    EntityListWithCache list;
    list.Add(piece);
    // A null entity is passed over, and a second one for a taken layer throws and changes nothing,
    // so the size stays 1.
    list.Add(nullptr);
    EXPECT_THROW(list.Add(other), std::logic_error);
    EXPECT_EQ(list.size(), 1u);

    // Where the list refuses a taken layer, the tile replaces what is there. The piece that gives
    // way stays READY, so this does not count as a destruction.
    Put(other); // takes the place without a word
    EXPECT_EQ(tile.Piece(), other.Get());
    EXPECT_EQ(piece->GetMatchState(), MatchState::READY);
    EXPECT_THAT(log, IsEmpty());
    EXPECT_EQ(fmt::format("{}", tile), "[TILE(1,1), 4, V:True, CanPassPiece:True, Locked: 0, Locked Drop: 0, Entities: 3, Checked: False]");
}

TEST_F(TileTest, ReportsWhatComesAndGoes)
{
    const Ref<TestPiece> first = New<TestPiece>(), second = New<TestPiece>();
    tile.SetEntity(first);
    tile.SetEntity(second, true);
    EXPECT_THAT(log, ElementsAre("create TestPiece (1,1)", "destroy silently TestPiece (1,1)", "create TestPiece (1,1)"));
    EXPECT_EQ(first->GetMatchState(), MatchState::DESTROYED);
    EXPECT_TRUE(tile.Checked());

    log.clear();
    tile.SetEntitySilently(first, false, false, true);
    EXPECT_THAT(log, IsEmpty());
    EXPECT_FALSE(tile.DestroyEntity(*first)); // it was destroyed before: it leaves, and nobody is told again
    EXPECT_THAT(log, IsEmpty());
    EXPECT_THAT(tile.Entities(), IsEmpty());

    // A group takes its contents' place.
    tile.SetEntity(
        New<MultiEntity>(std::vector<Ref<Entity>>{New<TestBlocker>(1), New<TestPiece>(ColorIndex::RANDOM.Value()), New<TestPanel>()}));
    // The group itself is created and destroyed first. Its contents follow in the reverse of the
    // order given: panel, piece, blocker.
    EXPECT_THAT(log, ElementsAre("create MultiEntity (1,1)", "destroy MultiEntity (1,1)", "create TestPanel (1,1)",
                                 "create TestPiece (1,1)", "create TestBlocker (1,1)"));
    EXPECT_EQ(tile.GetColor(), ColorIndex(2));
    tile.SetEntity(New<MultiEntity>());
    EXPECT_EQ(tile.Entities().size(), 3u) << "an empty one leaves nothing";

    tile.DestroyAllEntitiesForce();
    EXPECT_THAT(tile.Entities(), IsEmpty());
}

TEST_F(TileTest, DetachesWhatIsReadyToGo)
{
    Put(New<TestPanel>());
    Put(New<TestPiece>());
    // The panel takes no part in a shuffle and is what remains on the tile after both calls, while
    // the second list still names the detached piece instead of coming back empty.
    EXPECT_EQ(tile.DetachShuffleEntities().size(), 1u);
    EXPECT_EQ(tile.DetachShuffleEntities().size(), 1u); // the same again
    EXPECT_EQ(tile.Entities().size(), 1u);
    Put(New<TestPiece>());
    tile.Piece()->SetMatchState(MatchState::HIT);
    EXPECT_THAT(tile.DetachCanMoveEntities(), IsEmpty());
    tile.ResetMatchStates();
    EXPECT_EQ(tile.DetachCanSwapEntities().size(), 1u);
}

TEST_F(TileTest, HidesAndRestoresWhatStandsInFront)
{
    for (const Ref<Entity>& entity : std::vector<Ref<Entity>>{New<TestPanel>(), New<TestPiece>(), New<TestBlocker>(1)}) Put(entity);
    tile.HideEntities(*controller);
    EXPECT_EQ(tile.Entities().size(), 1u);
    // Were this true, another piece could drop in and claim the layer that the hidden one needs on
    // its return.
    EXPECT_FALSE(tile.CanPlacePiece()); // the hidden piece keeps its place
    EXPECT_NE(tile.GetEntityIncludeHide<TestPiece>(), nullptr);
    tile.RestoreEntities(*controller);
    EXPECT_EQ(tile.Entities().size(), 3u);
    EXPECT_THAT(tile.HiddenEntities(), IsEmpty());
}

TEST_F(TileTest, CountsItsLocks)
{
    {
        // A hold gives its lock back at the end of its scope or on Release(). Locks are counted by
        // type: two holds less one still leave the tile locked, while the list names the type
        // once.
        const TileHold hold = tile.Hold(LockType::Match);
        TileHold other = tile.Hold(LockType::Match);
        other.Release();
        EXPECT_TRUE(tile.IsLocked(LockType::Match));
        EXPECT_THAT(tile.GetLockList(), ElementsAre(LockType::Match));
        EXPECT_FALSE(tile.IsLocked(LockType::Move));
    }
    EXPECT_FALSE(tile.IsLocked());
    EXPECT_TRUE(tile.Checked());

    // Cleared to tell a real unlock from one without a lock: the three calls below warn and leave
    // the tile unchecked.
    tile.SetChecked(false);
    tile.Unlock(LockType::Move);
    tile.UnlockDrop();
    tile.UnlockFlyAway();
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("Locked must bigger than zero. [TILE(1,1)"),
                                      HasSubstr("LockedDrop must bigger than zero. "), HasSubstr("lockedFlyAway must bigger than zero. ")));
    EXPECT_FALSE(tile.Checked());

    warnings.clear();
    tile.Lock(LockType::Ability);
    // The warning names the missing type, yet the count still goes from 1 to 0, so a wrong type
    // does not leave the tile locked for good.
    tile.Unlock(LockType::Rainbow); // taken from the lock that there is
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("LockType_Rainbow_not_contain_now!")));
    EXPECT_FALSE(tile.IsLocked(LockType::Ability));
    EXPECT_EQ(tile.GetLockCount(), 0);
}

TEST_F(TileTest, AnswersForAllThatStandsOnIt)
{
    using enum Tile::SwapState;
    EXPECT_EQ(tile.GetSwapState(), Empty);
    EXPECT_TRUE(tile.CanMakeEntity() && tile.CanPlacePiece() && tile.CanShow(DrawMode::GAME) && tile.PreventMove() && tile.PreventMatch());
    EXPECT_FALSE(tile.CanMove() || tile.CanMatch() || tile.CanPassThrough() || tile.IsStable(*controller));

    Put(New<TestPiece>());
    EXPECT_EQ(tile.GetSwapState(), Possible);
    EXPECT_TRUE(tile.CanMatch() && tile.CanShuffle() && tile.CanMakeEntity());
    EXPECT_EQ(tile.GetTotalScore(), 10);
    tile.Lock();
    EXPECT_FALSE(tile.CanMatch() || tile.CanShuffle());
    tile.Unlock();
    // Something flying towards the piece rules out a swap. It is cleared again so that the next
    // Impossible can come from the blocker alone.
    tile.Piece()->ComingFlyAways().emplace_back();
    EXPECT_EQ(tile.GetSwapState(), Impossible);
    tile.Piece()->ComingFlyAways().clear();
    Put(New<TestBlocker>(1));
    EXPECT_EQ(tile.GetSwapState(), Impossible); // the cover speaks for the whole tile
    EXPECT_FALSE(tile.CanMove());

    tile.RemoveEntity(Layer::COVER);
    Put(New<TestBomb>());
    EXPECT_FALSE(tile.CanMakeEntity());

    tile.RemoveEntity(Layer::PIECE);
    // With the piece gone a visible tile would answer Empty, as at the start of the test; an
    // invisible one answers Impossible, lets pieces through and takes none.
    tile.SetVisible(false);
    EXPECT_EQ(tile.GetSwapState(), Impossible);
    EXPECT_TRUE(tile.CanPassThrough() && tile.PreventSpread());
    EXPECT_FALSE(tile.CanPlacePiece() || tile.CanShow(DrawMode::GAME));
}

// ---- hits

TEST_F(TileTest, AHitGoesDownToWhatShieldsTheRest)
{
    Put(New<TestPiece>());
    // Two hits are needed: the first takes the durability from 2 to 1 and the blocker goes back to
    // READY, the second brings it to 0 and destroys it. Both stop at the blocker, so the piece
    // below survives.
    Put(New<TestBlocker>(2));
    tile.Hit(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_THAT(log, ElementsAre("changed TestBlocker (1,1)", "hit TestBlocker (1,1)", "shown TestBlocker (1,1)"));
    EXPECT_EQ(tile.GetEntity<TestBlocker>()->GetMatchState(), MatchState::READY);
    log.clear();

    tile.Hit(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_THAT(log,
                ElementsAre("changed TestBlocker (1,1)", "hit TestBlocker (1,1)", "shown TestBlocker (1,1)", "destroy TestBlocker (1,1)"));
    EXPECT_NE(tile.Piece(), nullptr);
    EXPECT_FALSE(tile.IsLockedDrop());
}

TEST_F(TileTest, AHitWaitsForItsAnimationsAndSplashesItsNeighbours)
{
    controller->framesOfHit = 2;
    Put(New<TestPiece>());
    Tile& neighbour = *tile.Up();
    neighbour.AddOrUpdateEntity(New<TestBlocker>(3));
    // This blocker gets no splash, because a locked neighbour is left out; the log below names the
    // upper one alone.
    tile.Left()->AddOrUpdateEntity(New<TestBlocker>(3));
    tile.Left()->Lock(); // work is going on there

    // The task is kept to ask IsDone() later. What comes before the first wait has run when the
    // call returns, so the splash and the hit are logged without a clock step.
    const Task<> hit = tile.Hit(*controller, HitType::MATCH, nullptr);
    EXPECT_THAT(log, ElementsAre("changed TestPiece (1,1)", "splashed TestBlocker (1,2)", "hit TestBlocker (1,2)", "hit TestPiece (1,1)"));
    EXPECT_TRUE(tile.IsLockedDrop());
    EXPECT_TRUE(neighbour.IsLocked(LockType::Hit));
    EXPECT_EQ(tile.Piece()->GetMatchState(), MatchState::WILL_DESTROY);

    for (int i = 0; i < 3; ++i) controller->clock.Step(0.1f);
    EXPECT_TRUE(hit.IsDone());
    EXPECT_EQ(tile.Piece(), nullptr);
    EXPECT_FALSE(tile.IsLockedDrop() || neighbour.IsLocked());

    log.clear();
    tile.AddOrUpdateEntity(New<TestPiece>());
    // framesOfHit is still 2, so no destroy is logged yet; the fixture's destructor ends this
    // unfinished hit.
    tile.Hit(*controller, HitType::NONE, nullptr).Start();
    EXPECT_THAT(log, ElementsAre("changed TestPiece (1,1)", "hit TestPiece (1,1)")); // such a hit stays on its tile
}

TEST_F(TileTest, AnEntityThatFailsTakesNothingElseWithIt)
{
    tile.SetEntity(New<FaultyPiece>());
    EXPECT_TRUE(tile.Checked());
    Put(New<TestVeil>());
    tile.HideEntities(*controller);
    tile.RestoreEntities(*controller);
    EXPECT_EQ(tile.Entities().size(), 2u);

    // What lay above it is reported and goes, and the neighbours are splashed.
    const Ref<TestBlocker> neighbour = New<TestBlocker>(5);
    tile.Up()->AddOrUpdateEntity(neighbour);
    tile.Hit(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_FALSE(tile.HasLayer(Layer::COVER));
    Put(New<TestVeil>());
    tile.HitInfinite(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_FALSE(tile.HasLayer(Layer::COVER));
    // Splashed once by the plain hit and once by HitInfinite, although the piece threw both times:
    // 5 - 2 = 3.
    EXPECT_EQ(neighbour->Durability(), 3);

    // One that fails on its way out goes all the same.
    Put(New<FaultyPiece>(true));
    tile.Hit(*controller, HitType::NONE, nullptr).Start();
    EXPECT_EQ(tile.Piece(), nullptr);
    // One failure from creation, one from the restore, one from each of the two hits above, and
    // two from the last piece, in OnWillDestroy and OnBeforeDestroy: 1 + 1 + 2 + 2 = 6.
    EXPECT_EQ(std::ranges::count_if(warnings, [](const std::string& text) { return text.find("faulty piece") != text.npos; }), 6);
}

TEST_F(TileTest, ValidatorsHitUntilNothingIsLeft)
{
    struct Case
    {
        bool infinite;
        std::vector<std::string> left;
    };
    Put(New<TestPanel>());
    Put(New<TestPiece>());
    Put(New<TestBlocker>(3));
    DestroyPieceHitValidator toThePiece;
    // Goes on until the piece is destroyed: three hits for the blocker and one for the piece make
    // the four results. The panel underneath is spared.
    tile.HitWithValidator(*controller, HitType::RAINBOW_CONVERT, nullptr, false, toThePiece).Start();
    EXPECT_EQ(toThePiece.hitResults.size(), 4u);
    EXPECT_TRUE(toThePiece.traverseAllEntities);
    EXPECT_EQ(tile.Entities().size(), 1u);

    Put(New<TestBlocker>(2, Layer::LOCK));
    // This lock stays on for the rest of the test. INFINITE pays no heed to it and uses up both
    // points of durability, while ABILITY further down gets one hit in, from 2 to 1.
    tile.Lock();
    tile.HitInfinite(*controller, HitType::INFINITE, nullptr).Start(); // locks or not
    EXPECT_FALSE(tile.HasLayer(Layer::LOCK));

    Put(New<TestBlocker>(2, Layer::LOCK));
    tile.HitInfinite(*controller, HitType::ABILITY, nullptr).Start(); // a locked tile takes one hit at a time
    EXPECT_EQ(tile.GetEntity<TestBlocker>()->Durability(), 1);
}

TEST_F(TileTest, SpreadGrowsWhereAHitReachesTheBottom)
{
    game->Add(New<TestPanel>(Layer::SPREAD, EntityIndex::SPREAD));
    Put(New<TestPiece>());
    Put(New<TestBlocker>(2));
    // The last argument asks for spread. The blocker with durability 2 stops this hit, so nothing
    // grows; with the cover off, the next hit passes the piece and reaches the bottom.
    tile.Hit(*controller, HitType::ABILITY, nullptr, true).Start();
    EXPECT_FALSE(tile.HasSpread());
    tile.RemoveEntity(Layer::COVER);
    tile.Hit(*controller, HitType::ABILITY, nullptr, true).Start();
    EXPECT_TRUE(tile.HasSpread());
}

TEST_F(TileTest, AnAbilityHitsATileOnceWhenTheGameSaysSo)
{
    game->suppressMultiHit = true;
    const Ref<TestAbility> ability = New<TestAbility>();
    Put(New<TestBlocker>(3));
    // The same ability object strikes twice but counts once, so 3 becomes 2 and not 1.
    for (int i = 0; i < 2; ++i) tile.Hit(*controller, HitType::ABILITY, ability).Start();
    EXPECT_EQ(tile.GetEntity<TestBlocker>()->Durability(), 2);
    tile.ClearAbilityResistance();
    tile.Hit(*controller, HitType::ABILITY, ability).Start();
    for (int i = 0; i < 2; ++i) tile.Hit(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_FALSE(tile.HasLayer(Layer::COVER));

    Put(New<TestPanel>(Layer::CREATOR, EntityIndex::DEFAULT_CREATOR));
    Put(New<TestPiece>());
    tile.Hit(*controller, HitType::INFINITE, nullptr).Start();
    EXPECT_NE(tile.Piece(), nullptr); // nothing hits a creator's tile
}

TEST_F(TileTest, AnEntityGoesOffBeforeItGoes)
{
    Put(New<TestBomb>());
    tile.Hit(*controller, HitType::MATCH, nullptr).Start();
    EXPECT_THAT(TestAbility::ran, ElementsAre("1,1"));
    EXPECT_EQ(tile.Piece(), nullptr);

    const Ref<Entity> bomb = New<TestBomb>();
    EXPECT_NE(bomb->Clone()->GetAbility(), bomb->GetAbility());

    const Ref<TestPiece> elsewhere = New<TestPiece>();
    EditorLogger::Sink = [&](EditorLogger::Level, std::string_view text) { warnings.emplace_back(text); };
    tile.DestroyEntityWithAbility(*controller, elsewhere, HitType::MATCH).Start();
    EditorLogger::Sink = nullptr;
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("Cannot Remove Entity: [TILE(1,1)")));
}

TEST_F(TileTest, ConvertsMovesAndCreates)
{
    Put(New<TestPiece>(1));
    tile.Convert(*controller, New<TestBomb>()).Start();
    EXPECT_THAT(log, ElementsAre("destroy TestPiece (1,1)", "create TestBomb (1,1)", "convert TestBomb (1,1)"));
    Tile& other = *tile.Right();
    other.ChangeEntity(*controller, tile, Layer::PIECE);
    EXPECT_EQ(tile.Piece(), nullptr);
    EXPECT_NE(other.Piece(), nullptr);
    EXPECT_EQ(log.back(), "moved TestBomb (2,1)");

    Put(New<TestPanel>(Layer::CREATOR, EntityIndex::DEFAULT_CREATOR));
    // The tile has a creator but no piece, so one is made on demand. The result is a reference,
    // and a second call returns that same list without making another piece.
    const auto& movers = tile.GetOrCreateCanMoveEntities(*controller, other, true);
    EXPECT_EQ(movers.size(), 1u);
    EXPECT_EQ(log.back(), "created 1");
    EXPECT_EQ(&tile.GetOrCreateCanMoveEntities(*controller, other, true), &movers);
    EXPECT_EQ(movers.size(), 1u);
}

TEST_F(TileTest, NothingLivesOnAfterALevelThatEndsInTheMiddle)
{
    controller->framesOfHit = 1000;
    Put(New<TestBomb>());
    tile.Up()->AddOrUpdateEntity(New<TestBlocker>(3));
    tile.Hit(*controller, HitType::MATCH, New<TestAbility>()).Start();
    controller->clock.Step(0.1f);

    // Weak handles keep nothing alive. If the suspended hit, or a cycle between level and tiles,
    // held on to one of these objects, its handle would still be set at the end.
    const Weak<TestController> level = controller;
    const Weak<Tile> cell = &tile;
    const Weak<Entity> piece = tile.Piece(), blocker = tile.Up()->GetEntity(Layer::COVER);
    controller->DestroySelf();
    controller->clock.Step(0.1f);
    // Gives up the test's own reference; after this neither log nor tile may be used, as both
    // refer into the controller.
    controller = nullptr;
    EXPECT_FALSE(level || cell || piece || blocker);
}

}
