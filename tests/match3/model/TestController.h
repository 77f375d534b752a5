/*
 * Stands in for a running game so that board code can be tested without a view, states or a game
 * loop. Reports from the board, such as creations, hits and destructions, go as lines into one
 * log, in the order they arrive, for a test to compare; most queries get fixed answers, and many
 * other calls do nothing. The small entities at the end give the board something to hit, to cover
 * a tile with, to create pieces, to span several tiles and to act as a portal.
 */
#pragma once

#include "foundation/utility/SubjectManager.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/play/ChangeReasons.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/GameController.h"
#include "match3/play/GildrakeRandom.h"
#include "tests/match3/TestInitializer.h"

namespace Gildrake
{

/// Takes the reports of a board in play and notes them, in order. Hits are shown for as many frames as a test wants.
class TestController : public GameController, public IPlayGameController
{
public:
    std::vector<std::string> log;
    int framesOfHit = 0;
    Engine::Clock clock;
    GildrakeRandom random{1, false, false};
    SubjectManager subjectManager;
    Engine::Cancellation cancellation;
    // While this is empty, every tile counts as inside the camera.
    std::optional<BoardArea> camera;

    // Tiles are added row by row, so index i lies at (i % width, i / width): on a board 5 wide, 7
    // is at (2,1). With the default size of 0 the loop does not run, which also keeps it from
    // dividing by a width of 0.
    explicit TestController(IGameInitializer& initializer, int width = 0, int height = 0) : GameController(initializer)
    {
        SetWidth(width);
        SetHeight(height);
        for (int i = 0; i < width * height; ++i) GetBoard().Add(CreateTile(i % width, i / width));
    }

    // The line is made as text at once, so it still holds after the entity has changed or gone. An
    // entity hit at (2,1) gives "hit", its class name and "(2,1)".
    void Note(const char* what, const Tile& tile, const Entity& entity)
    {
        log.push_back(fmt::format("{} {} ({},{})", what, entity.ClassName(), tile.X(), tile.Y()));
    }

    // A loaded entity is noted like a new one, but only one made in play gets its OnCreateInGame.
    void SendCreateEntity(Tile& tile, Entity& entity, bool isLoading, bool ignoreMission) override
    {
        Note("create", tile, entity);
        if (!isLoading) entity.OnCreateInGame(*this, tile);
    }
    Task<> SendDestroyEntity(Tile& tile, Entity& entity, bool ignoreMission, bool ignoreEffect, HitType hitType) override
    {
        Note(ignoreMission ? "destroy silently" : "destroy", tile, entity);
        // The note is written before the tiles hear of it, so whatever they report in answer comes
        // later in the log. Every tile is told, the one that held the entity included.
        for (Tile* other : Tiles()) other->OnDestroyEntities(*this, tile, entity);
        co_return;
    }
    void SendHitEntity(Tile& tile, Entity& entity, HitType hitType) override { Note("hit", tile, entity); }
    Task<> OnHitEntity(Tile& tile, Entity& entity, HitType hitType) override
    {
        // The token goes along with each wait, so that DestroySelf, which cancels its source, can
        // reach a hit still being shown. "shown" is noted only after the last frame, so the log
        // tells what happened during the wait.
        for (int i = 0; i < framesOfHit; ++i) co_await clock.Next(cancellation.GetToken());
        Note("shown", tile, entity);
    }
    // "changed" sets this report apart from the "hit" of SendHitEntity and the "shown" of
    // OnHitEntity, so a log shows the order of the three.
    void OnHit(Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) override { Note("changed", tile, entity); }
    void OnSplashHit(Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity, Ability* hitAbility) override
    {
        Note("splashed", tile, entity);
    }
    Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) override
    {
        Note("convert", tile, entity);
        co_return;
    }
    void OnAddEntity(Tile& root, Tile& tile, Entity& entity) override { Note("cover", tile, entity); }
    void OnCreateEntityAtCreator(Tile& tile, const std::vector<Ref<Entity>>& created) override
    {
        log.push_back(fmt::format("created {}", created.size()));
    }
    // Only the end tile is noted; the overload with a single tile, further down, notes nothing.
    void OnChangeEntity(Tile& start, Tile& end, Entity& entity) override { Note("moved", end, entity); }

    Engine::Clock& GetClock() override { return clock; }
    GildrakeRandom& Random() override { return random; }
    SubjectManager& GetSubjectManager() override { return subjectManager; }
    Engine::Cancellation::Token CancellationToken() const override { return cancellation.GetToken(); }
    bool IsInsideCurrentCamera(const Tile& tile) const override { return !camera || camera->IsInside(tile); }
    DynamicDifficulty CurrentDynamicDifficulty() const override { return DynamicDifficulty::EASY; }
    // Excluded colours are ignored. SettingsTest counts on the 2 for pieces made with the RANDOM
    // colour.
    ColorIndex CalculateRandomColor(const std::vector<ColorIndex>& excludeColors = {}) override { return ColorIndex(2); }

    // What the board never asks.
    Ptr<IPlayGameView> View() const override { return nullptr; }
    int Seed() const override { return 1; }
    bool IsCloned() const override { return false; }
    bool IsLoadCompleted() const override { return true; }
    int AllowedMove() const override { return allowedMove; }
    int Score() const override { return 0; }
    int64_t FrameCount() const override { return 1; }
    void StartGame() override {}
    void ContinueGame(int) override {}
    void Update() override {}
    bool CanPlay() const override { return true; }
    void OnGameEnd(bool, bool) override {}
    void DestroySelf() override { cancellation.Cancel(); }
    const GameStates& States() const override { return Initializer().States(); }
    // The result is a reference and there is no list to refer to, so asking throws instead.
    // DropEndTiles does the same.
    const std::vector<Ref<GameState>>& CurrentStates() const override { throw std::logic_error("no states"); }
    GameStateIndex GetCurrentStateIndex() const override { return {}; }
    void PushState(StateEntry) override {}
    void PopState(StateResult) override {}
    void ClearAllState() override {}
    bool HandleUserInput(const std::vector<Tile*>&) override { return false; }
    Task<std::optional<Interactions>> Interact(std::vector<Tile*>) override { co_return std::nullopt; }
    Ref<IInteraction> GetBestInteraction() override { return nullptr; }
    const std::vector<Ref<MatchCondition>>& MatchConditions() const override { return Initializer().MatchConditions(); }
    bool CanUseAbility(Ability&, const std::vector<Tile*>&) override { return true; }
    void UseAbility(Ability&, const std::vector<Tile*>&) override {}
    void DecreaseAllowedMove(bool) override {}
    bool IsMissionCompleted() override { return false; }
    const std::vector<Tile*>& PlayingTiles() const override { return Tiles(); }
    struct CameraDetailParameter* CurrentCameraDetailParameter() const override { return nullptr; }
    std::optional<BoardArea> CreateCurrentCameraBoardArea() const override { return camera; }
    void ChangeCamera(struct CameraDetailParameter&) override {}
    Task<> OnChangeCamera(BoardArea, bool) override { co_return; }
    const std::vector<int>& DropEndTiles() const override { throw std::logic_error("no drop ends"); }
    void UpdateDropEndTiles() override {}
    void LockCascade() override {}
    void UnlockCascade() override {}
    bool IsLockCascade() const override { return false; }
    int GetCascadingRate() override { return 0; }
    void SetCurrentDynamicDifficulty(DynamicDifficulty) override {}
    bool DidTimeBombExploded() const override { return false; }
    std::vector<Ref<Entity>> MoveEntities(Tile&, const std::vector<Ref<Entity>>&) override { return {}; }
    Task<> OnMoveEntitiesAsync(Tile&, Tile&, std::vector<Ref<Entity>>) override { co_return; }
    Task<> OnMove(Tile&, Tile&) override { co_return; }
    Task<> OnMoveOnly(Entity&, Tile&, Tile&) override { co_return; }
    Task<> OnCreateBooster(Tile&, Entity&, Ptr<Entity>, CreateBoosterReason) override { co_return; }
    void OnChangeEntity(Tile&, Entity&) override {}
    void OnShuffle() override {}
    void OnCascade(int) override {}
    void HandleMissionResult(Ptr<Tile>, Ptr<Entity>, MissionResult, Mission&) override {}
    void AddScore(int) override {}
    void AddMatchScore(int, int, int, const std::vector<Tile*>&, Ptr<Entity>) override {}
    void AddScoreOnSimulation(int, const std::string&) override {}
    Ref<IPlayGameController> Clone() const override { return nullptr; }
    void CopyColorFrom(const IPlayGameController&) override {}
    void CloneTilesFrom(const IPlayGameController&) override {}
    void SavePlay() override {}
    void RecoverPlay() override {}
    void OnUpdateTile(Tile&) override {}

protected:
    void OnLoadStarted() override {}
    void OnLoadCompleted() override {}
    void OnCreateTile(Tile&) override {}
    void OnCreateMission(Mission&) override {}
};

// ---- some entities to play with

class TestPiece : public Piece<ColorParameter>, public IColor
{
    ENTITY(TestPiece)

public:
    explicit TestPiece(int color = 0, EntityIndex index = EntityIndex::NORMAL_PIECE) : Piece(index) { parameter.Color = ColorIndex(color); }
    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return parameter.Color; }
    bool CanMatch() const override { return true; }
    bool CanShuffle() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    // The second value is true at once, so a single hit is enough; in TestBlocker it turns true
    // only when the durability is used up.
    HitResult Hit(IPlayGameController&, Tile&, HitType, Ability*) override { return {true, true, false}; }
};

/// Withstands so many hits, and shields what lies below it.
class TestBlocker : public EntityWithParameter<DurabilityParameter>, public IDurability
{
    ENTITY(TestBlocker)

public:
    explicit TestBlocker(int durability, Layer layer = Layer::COVER, EntityIndex index = EntityIndex::DURABLE_COVER)
        : EntityWithParameter(index, layer)
    {
        parameter.Durability = durability;
    }
    int Durability() const override { return parameter.Durability; }
    bool CanMove() const override { return false; }
    bool PreventMove() const override { return true; }
    // As a cover it leaves room for a piece; put on the PIECE layer, it takes that place itself.
    bool CanPlacePiece() const override { return GetLayer() != Layer::PIECE; }
    bool PreventSendSplashHit() const override { return false; }
    // The count drops before it is compared: with durability 2 the first hit gives 1 and false,
    // the second 0 and true. Starting from 0 or less, the first hit already gives true.
    HitResult Hit(IPlayGameController&, Tile&, HitType, Ability*) override { return {true, --parameter.Durability <= 0, true}; }
    HitResult HitOnLock(IPlayGameController& controller, Tile& tile, HitType type, Ability* ability) override
    {
        return Hit(controller, tile, type, ability);
    }
    // Splashes take from the same count as direct hits. Two tiles come in and the second is passed
    // on, but Hit reads no tile, so the choice does not affect the result.
    HitResult SplashHit(IPlayGameController& controller, Tile&, HitType type, Entity*, Tile& tile, Ability* ability) override
    {
        return Hit(controller, tile, type, ability);
    }
};

// Plays two parts according to its layer: a panel by default, and on the CREATOR layer a source of
// pieces.
class TestPanel : public EntityWithParameter<ZeroParameter>
{
    ENTITY(TestPanel)

public:
    explicit TestPanel(Layer layer = Layer::PANEL, EntityIndex index = EntityIndex::CHANGE_COLOR_PANEL) : EntityWithParameter(index, layer)
    {}
    bool CanMove() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }
    bool IsCreator() const override { return GetLayer() == Layer::CREATOR; }
    Ref<Entity> GetOrCreateCanMoveEntity(IPlayGameController&, Tile&, Tile&, bool) override
    {
        // Each call on a creator makes a new piece of colour 0, without asking the controller for
        // a colour; on another layer the answer is null. The cast gives both branches of the
        // condition one type.
        return IsCreator() ? Ref<Entity>(New<TestPiece>()) : nullptr;
    }
};

class TestRect : public EntityWithRect<DurabilityAndRectParameter>
{
    ENTITY(TestRect)

public:
    // Sets only the size here; position and durability stay as the record has them by default.
    // moves does not change afterwards, so one class serves for blocks that can move and blocks
    // that cannot.
    TestRect(int width, int height, bool moves = false) : EntityWithRect(EntityIndex::FIXED_RECT_BLOCKER_PIECE, Layer::PIECE), moves(moves)
    {
        parameter.width = width;
        parameter.height = height;
    }
    bool CanMove() const override { return moves; }
    bool CanPlacePiece() const override { return false; }

private:
    bool moves;
};

class TestPortal : public EntityWithParameter<PortalParameter>, public IPortal
{
    ENTITY(TestPortal)

public:
    // The caller's index decides which kind of portal this is, while the layer is the same for all
    // of them. The target is kept in the parameter record, from which TargetIndex reads it.
    TestPortal(EntityIndex index, int target) : EntityWithParameter(index, Layer::PORTAL) { parameter.targetIndex = target; }
    int TargetIndex() const override { return parameter.targetIndex; }
    bool CanMove() const override { return false; }
};

}
