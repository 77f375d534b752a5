#pragma once

#include "match3/model/BoardShape.h"
#include "match3/model/EntityListWithCache.h"
#include "match3/model/IHitValidator.h"
#include "match3/model/LockType.h"

namespace Gildrake
{

class TileHold;

/// A cell of the board: a stack of entities, and the answers that they give together. The game's own class of tiles overrides
/// the virtual ones. Whatever takes the stack apart or puts it together goes through the operations below, which report it.
class Tile : public Object
{
public:
    enum class SwapState { Possible, Empty, Impossible };
    enum class HitState { CanHit, Lock, HasCreator, HasResist };

    Tile(IGameController& controller, int x, int y);

    /// A copy for another board: with copies of the entities, but without locks and without a mark to check. The hidden ones come too, or
    /// nothing would be left there where a boss moves off, and missions would miss them.
    Tile(IGameController& controller, const Tile& source);
    ~Tile() override;

    int X() const { return x; }
    int Y() const { return y; }
    int Index() const { return board ? index : FindIndex(); } // its number on the board
    std::string ToString() const;

    /// A playing cell. A hole is none, but pieces may pass through it.
    bool Visible() const { return visible; }
    void SetVisible(bool value);
    bool CanPassThroughPiece() const { return canPassThroughPiece; }
    void SetCanPassThroughPiece(bool value);

    /// Something changed here: the next match search looks at the tile and clears the mark.
    bool Checked() const { return checked; }
    void SetChecked(bool value);

    // ---- what stands here

    const EntityListWithCache& Entities() const { return entities; }
    const std::vector<Ref<Entity>>& HiddenEntities() const { return hideEntities; }

    /// The entity on the layer PIECE, or null; and so for the rest.
    Entity* Piece() const { return entities.Piece(); }
    Entity* GetEntity(Layer layer) const { return entities.Find(layer); }
    Entity* GetEntity(EntityIndex index) const;
    Entity* GetEntity(EntityIndex index, int displayType) const;
    template <class T> T* GetEntity() const; // the first that is a T
    template <class T> T* GetEntityIncludeHide() const;

    /// Whether another entity of this class here belongs to the caller's group.
    template <class T> bool IsSameGroup(const T& caller, bool includeHide) const;

    /// Whether an entity with this role stands here.
    template <class Role> bool Has() const { return entities.Roles() & EntityRoles::Bit<Role>; }
    bool HasEntity(EntityIndex index) const { return GetEntity(index) != nullptr; }
    bool HasEntity(const Entity& entity) const { return entities.Find(entity.GetLayer()) == &entity; }
    bool HasEntityByCompareTo(const Entity& entity) const;
    bool HasEntityByMission(const Entity& missionEntity) const;
    bool HasLayer(Layer layer) const { return entities.ContainsKey(layer); }
    bool HasSpecialPiece() const { return Piece() && Piece()->Index() != EntityIndex::NORMAL_PIECE; }

    /// Nothing but a normal piece, as on most tiles. It lets happen whatever happens to pieces, so nobody needs to ask it.
    bool IsPlain() const { return entities.IsPlain(); }

    Entity* EntrancePortal() const;
    Entity* ExitPortal() const;
    Entity* ReverseGravityEntrancePortal() const { return GetEntity(EntityIndex::REVERSE_GRAVITY_ENTRANCE_PORTAL); }
    Entity* ReverseGravityExitPortal() const { return GetEntity(EntityIndex::REVERSE_GRAVITY_EXIT_PORTAL); }
    IConveyor* Conveyor() const;
    Tile* PrevConveyorTile() const; // where the conveyor takes from, and where it hands on
    Tile* NextConveyorTile() const;

    bool HasRect() const { return Has<IRect>(); }
    IRect* GetMovableRect() const;
    /// The tiles of a rectangle that begins here, as far as they are on the board; column by column.
    std::vector<Tile*> GetTilesInRect(int width, int height) const;
    bool HasLock() const; // an entity that locks the piece
    bool HasObstacle() const { return HasLock() || !CanMatch(); }

    /// The colour of the piece, NONE without one.
    ColorIndex GetColor() const;

    // ---- changing the stack

    /// Puts an entity on its layer in play: what stood there is destroyed, and both are reported.
    void SetEntity(Ref<Entity> entity, bool ignoreDestroyMission = false, bool ignoreEffect = false);

    /// The same without reporting the new entity, and on demand nothing at all.
    void SetEntitySilently(Ref<Entity> entity, bool ignoreDestroyMission, bool ignoreEffect, bool ignoreControllerEvent);

    /// Puts an entity down that comes from elsewhere on the board, in place of what stood on its layer. Nothing is reported.
    void AddOrUpdateEntity(Ref<Entity> entity);
    void AddOrUpdateEntities(const std::vector<Ref<Entity>>& newEntities);

    /// Takes off without a report. False when this very entity is not here.
    bool RemoveEntity(const Entity& entity);
    void RemoveEntity(Layer layer);
    void RemoveEntities(const std::vector<Ref<Entity>>& removeEntities);

    /// Destroys and reports, if the entity lets it happen.
    bool DestroyEntity(Entity& entity, HitType hitType = HitType::NONE, bool ignoreDestroyMission = false, bool ignoreEffect = false);
    bool DestroyEntity(Layer layer, bool ignoreDestroyMission = false, bool ignoreEffect = false);
    bool DestroyEntityForce(Layer layer, bool ignoreDestroyMission = false, bool ignoreEffect = false, bool ignoreControllerEvent = false);
    void DestroyAllEntitiesForce();

    /// Takes off what may go elsewhere, in the order of the stack.
    std::vector<Ref<Entity>> DetachCanSwapEntities();
    std::vector<Ref<Entity>> DetachCanMoveEntities();
    std::vector<Ref<Entity>> DetachCanMoveOnConveyorEntities();

    /// While this creator spawns a piece (IPlayGameCreateEntityAtCreator): falls in together with it.
    void AddToSpawned(Ref<Entity> entity) { movables.push_back(std::move(entity)); }

    /// What the shuffle may move. Asked again before the stack has changed, it gives the same.
    std::vector<Ref<Entity>> DetachShuffleEntities();

    /// Gives an edited tile the piece that it should have.
    void ValidatePiece(Layer removedLayer);
    void SetRandomPiece(); // a new normal piece of a random colour
    void ResetMatchStates();

    virtual void HideEntities(IPlayGameController& controller);
    virtual void RestoreEntities(IPlayGameController& controller);

    /// After the stack changed, or an entity on it in a way that its tile's answers depend on.
    virtual void OnEntityChanged();

    /// An entity was destroyed somewhere on the board: it leaves this tile too, with whatever here goes with it.
    void OnDestroyEntities(IPlayGameController& controller, Tile& tile, Entity& destroyedEntity);
    void OnDestroyEntities(Entity& destroyedEntity) { DestroyEntity(destroyedEntity); }
    virtual void OnLoadComplete(IPlayGameController& controller);

    /// Takes over what stands on a tile of an editor's former board: the same entities, unless asked for copies.
    void CopyFrom(const Tile& previousTile, bool asCopies = false);

    // ---- locks: others leave the tile alone while work on it goes on

    /// Locks for as long as the hold lives. Prefer these: none is left behind, whatever happens to the work.
    [[nodiscard]] TileHold Hold(LockType lockType = LockType::Common);
    [[nodiscard]] TileHold HoldDrop();
    [[nodiscard]] TileHold HoldFlyAway();

    void Lock(LockType lockType = LockType::Common);
    void Unlock(LockType lockType = LockType::Common);
    void LockRainbow() { Lock(LockType::Rainbow); }
    void UnlockRainbow() { Unlock(LockType::Rainbow); }
    void LockDrop(); // an animation runs here: nothing falls in or out
    void UnlockDrop();
    void LockFlyAway() { ++lockedFlyAway; } // something flies here
    void UnlockFlyAway();

    bool IsLocked() const { return locked > 0; }
    bool IsLocked(LockType lockType) const;
    bool IsLockedRainbow() const { return IsLocked(LockType::Rainbow); }
    bool IsLockedDrop() const { return lockedDrop > 0; }
    bool IsLockedFlyAway() const { return lockedFlyAway > 0; }
    int GetLockCount() const { return locked; }
    std::vector<LockType> GetLockList() const;
    int FlyAwayCount() const // the flights heading for the entities here
    {
        int count = 0;
        for (const Entity* entity : entities) count += int(entity->ComingFlyAways().size());
        return count;
    }

    /// Abilities that have hit this tile and whose further hits it resists, until the next move.
    void AddResistanceFromAbility(Ability* hitAbility);
    void RemoveResistanceFromAbility(Ability* hitAbility);
    void ClearAbilityResistance() { resistanceFromAbility.clear(); }

    // ---- neighbours and gravity; known once the board has its shape

    Tile* Neighbour(Direction direction) const
    {
        if (!cell || !IsReal(direction)) return nullptr;
        const int index = cell->neighbours[size_t(direction)];
        return index < 0 ? nullptr : tiles[index];
    }
    Tile* Down() const { return Neighbour(Direction::DOWN); }
    Tile* Left() const { return Neighbour(Direction::LEFT); }
    Tile* Up() const { return Neighbour(Direction::UP); }
    Tile* Right() const { return Neighbour(Direction::RIGHT); }
    Tile* DownLeft() const { return Neighbour(Direction::DOWN_LEFT); }
    Tile* DownRight() const { return Neighbour(Direction::DOWN_RIGHT); }
    Tile* UpLeft() const { return Neighbour(Direction::UP_LEFT); }
    Tile* UpRight() const { return Neighbour(Direction::UP_RIGHT); }

    TileRange AdjacentTiles() const; // up, down, left, right
    NeighbourTiles DiagonalAdjacentTiles() const;

    /// Towards a tile of the same row or column, however far; NONE for others.
    Direction GetDirection(const Tile& other) const;
    static bool IsAdjacent(const Tile& a, const Tile& b);

    using Directions = boost::container::static_vector<Direction, 8>;

    /// Where a piece leaves the tile under ordinary gravity, in order of preference. A change shows once the board's shape is
    /// calculated again.
    const Directions& DropDirections() const { return dropDirections; }
    void SetDropDirections(const Directions& directions) { dropDirections = directions; }
    void AddDropDirection(Direction direction);
    void RemoveDropDirection(Direction direction);
    std::span<const Direction> RiseDirections() const;

    /// A panel turns gravity round on this tile.
    bool IsReverseGravity() const;
    bool IsRightBeforeReverseGravity() const;
    std::span<const Direction> GravityDirections() const;
    std::span<const Direction> GravityRiseDirections() const;

    TileRange DropDirectionTiles() const; // where pieces fall and whence they come by the level's directions,
    TileRange RiseDirectionTiles() const; // portals included
    TileRange GravityDirectionTiles() const // and where they really go
    {
        return gravity.count < 0 || HasLayer(Layer::PORTAL) ? FindGravityTiles() : Cells(gravity);
    }
    TileRange GravityRiseDirectionTiles() const
    {
        return gravityRise.count < 0 || HasLayer(Layer::PORTAL) ? FindGravityRiseTiles() : Cells(gravityRise);
    }
    NeighbourTiles GravityRiseDirectionTilesExceptPortal() const;

    /// For each gravity direction the neighbours clockwise and counterclockwise of it; null where there is none.
    NeighbourTiles DropFromSideDirectionTiles() const;

    /// The chain of first tiles below, until it ends or comes back on itself.
    std::vector<Tile*> DropDirectionTilesInARow() const;

    bool CanDrop() const { return visible || canPassThroughPiece || HasCreator(); } // a piece can leave
    bool CanDropped() const { return (visible || canPassThroughPiece) && !HasCreator(); } // a piece can arrive
    bool CanDroppedFromOther(const Tile& fromTile) const;
    bool CanRiseToOther(const Tile& toTile) const { return toTile.CanDroppedFromOther(*this); }
    bool CanRiseToOtherWithoutCheckCanDrop(const Tile& toTile) const;

    /// Whether a piece can still come here from above.
    bool CanDropFromGravityRiseDirection(IPlayGameController& controller) const;

    // The drop step collects who may feed this tile and takes turns between them.
    void ClearDropFromTiles() { dropFromTiles.clear(); }
    void AddDropFromTile(Tile& tile) { dropFromTiles.push_back(&tile); }
    Tile* SelectDropFromTile() const;
    Tile* LastDropFromTile() const { return lastDropFromTile; }
    void SetLastDropFromTile(Tile* tile) { lastDropFromTile = tile; }
    int SideDropFrame() const { return sideDropFrame; } // when a side drop into this tile was last planned
    void SetSideDropFrame(int frame) { sideDropFrame = frame; }
    int FallPlace() const { return fallPlace; } // in the board's order of falling
    int DropCount() const { return dropCount; } // pieces that are falling here or through
    void SetDropCount(int count);

    // ---- what can be done here, from the answers of all entities

    bool HasCreator() const { return entities.GetTraits().isCreator; }
    bool CanPassThrough() const { return entities.GetTraits().canPassThrough || (!visible && canPassThroughPiece); }
    bool CanPlacePiece() const
    {
        return visible && !entities.GetTraits().leavesNoRoom &&
               (hideEntities.empty() || std::ranges::all_of(hideEntities, &Entity::CanPlacePiece, &Ref<Entity>::Get));
    }
    SwapState GetSwapState() const;
    virtual bool CanMakeEntity() const; // a match may leave a special piece here
    bool CanMove() const { return IsPlain() || StackCanMove(); }
    virtual bool CanMoveOnConveyor() const;
    bool CanSingleTouchActivation() const { return visible && !IsPlain() && StackHasSingleTouch(); }
    virtual bool CanMatch() const { return visible && !IsLocked() && (IsPlain() || StackCanMatch()); }
    virtual bool CanShow(DrawMode mode) const;
    virtual int GetTotalScore() const;
    virtual bool HasPreventMatchOrMoveEntity() const;
    virtual bool CanShuffle() const;
    virtual bool CanGrow() const;
    virtual bool CanPropagate() const;
    virtual bool CanInfectSpread() const { return HasSpread(); }
    virtual bool CanMerge() const { return !PreventMerge(); }
    virtual bool CanSendSplashHit() const;

    /// What stands here has come to rest.
    virtual bool IsStable(IPlayGameController& controller) const;

    /// No piece that could join a match here is still on its way, as far as one looks up maxCheckCount tiles.
    virtual bool CanCascadeNow(IPlayGameController& controller, int maxCheckCount) const;

    bool PreventMove() const;
    bool PreventMatch() const;
    bool PreventMerge() const;
    bool PreventSpread() const;
    bool PreventBossMove() const;
    bool PreventClimberChange() const;
    bool HasSpread() const { return HasEntity(EntityIndex::SPREAD); }
    HitState GetHitState(Ability* hitAbility, HitType hitType) const;
    bool CanCreateSpread(bool hasSpread, bool traverseAllEntities, bool preventSpread) const
    {
        return hasSpread && traverseAllEntities && !preventSpread && !HasSpread();
    }

    /// The region of equally coloured tiles around this one; null until it was looked for. All its tiles share the list.
    using Region = std::shared_ptr<const std::vector<Tile*>>;
    const Region& CachedColorConnectedTiles() const { return cachedColorConnectedTiles; }
    void FindColorConnectedTiles(bool isForceToUpdate);
    void ClearCachedColorConnectedTiles() { cachedColorConnectedTiles.reset(); }

    // ---- hits in play. A hit ends when its reports and their animations have; splashes on neighbours run on

    /// Lets the hit go down the stack, leaves a spread when it may and reached the bottom, passes it on to the neighbours, and
    /// reports and destroys what it changed.
    Task<> Hit(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread = false);

    /// Destroys whatever can be destroyed, locks or not when the type is INFINITE too.
    Task<> HitInfinite(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread = false);

    /// The validator is used before the first wait only.
    Task<> HitWithValidator(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread,
                            IHitValidator& validator);

    HitResult HitEntity(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility);
    HitResult HitEntityOnLock(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility);

    /// Reports all that a hit has changed.
    std::vector<Task<>> SendHits(IPlayGameController& controller, const IHitValidator& validator, HitType hitType);

    /// Ends with the reports, and lets go of the hold then.
    static Task<> Keep(TileHold hold, std::vector<Task<>> reports);

    /// Reports one answer to a hit, shows it, and destroys the entity when that was its last.
    Task<> SendHitEntity(IPlayGameController& controller, HitResult result, Entity& entity, HitType hitType);

    /// Runs the entity's ability before it goes. False when it stayed, or was not here.
    Task<bool> DestroyEntityWithAbility(IPlayGameController& controller, Ptr<Entity> entity, HitType hitType, bool ignoreEffect = false);

    void SendSplashHit(IPlayGameController& controller, HitType hitType, Ptr<Entity> hitEntity, Ptr<Ability> hitAbility);
    Task<> SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Ptr<Entity> hitEntity, Ptr<Ability> hitAbility);

    /// Puts an entity in the place of what stood on its layer, and shows how one became the other.
    Task<> Convert(IPlayGameController& controller, Ref<Entity> entity, bool ignoreMission = false);

    /// Brings the entity of this layer here from another tile.
    void ChangeEntity(IPlayGameController& controller, Tile& from, Layer layer);

    void ValidateEntities(IPlayGameController& controller);
    void OnBeforeDestroy(IPlayGameController& controller);

    /// What can fall out of this tile now, new pieces of its creators included. The list is the tile's and good until the next call.
    const std::vector<Ref<Entity>>& GetOrCreateCanMoveEntities(IPlayGameController& controller, Tile& dropToTile,
                                                               bool canSpawnByGlobalSetting);

protected:
    IGameController& Controller() const { return *controller; }
    virtual bool IsExcludePiece() const;
    virtual bool HasResistanceFrom(Ability* ability) const;

private:
    friend class Board;

    struct GravityTiles
    {
        std::array<int, 8> cells;
        int8_t count = -1; // not known yet
    };
    struct LockCount
    {
        LockType type;
        int count;
    };

    template <class Answer> bool Any(Answer&& answer) const { return std::any_of(entities.begin(), entities.end(), answer); }
    bool StackCanMove() const;
    bool StackCanMatch() const;
    bool StackHasSingleTouch() const;
    template <class Test> std::vector<Ref<Entity>> Detach(Test&& test);
    Ref<Entity> Take(Layer layer);
    void Put(Ref<Entity> entity);
    void OnRestChanged();
    bool IsRestless() const
    {
        if (dropCount != 0 || HasRect()) return true;
        const EntityListWithCache::Traits traits = entities.GetTraits();
        return traits.canPassThrough || (visible ? !traits.leavesNoRoom : canPassThroughPiece && !entities.empty());
    }
    int FindIndex() const;
    void Place(const BoardShape::Cell& cell, Tile* const* tiles);
    void LeaveBoard();
    void TraverseColorConnectedTiles(std::vector<Tile*>& connected);
    TileRange FallList() const;
    TileRange Range(const std::vector<int>& cells) const { return {cells, tiles}; }
    TileRange Cells(const GravityTiles& found) const { return {std::span(found.cells.data(), size_t(found.count)), tiles}; }
    TileRange FindGravityTiles() const;
    TileRange FindGravityRiseTiles() const;
    template <class Accept> TileRange Find(GravityTiles& found, std::span<const Direction> directions, Accept&& accept) const;
    bool CanSplashHit(IPlayGameController& controller) const;
    void OnHitChanged(IPlayGameController& controller, Ability* hitAbility);
    HitResult Answered(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility, HitResult result);

    Ptr<IGameController> controller; // the board's owner, empty once the board is gone
    Board* board = nullptr; // while the tile is on it
    const BoardShape::Cell* cell = nullptr;
    Tile* const* tiles = nullptr; // of the board
    int x, y, index = 0, fallPlace = 0;
    bool visible = true, canPassThroughPiece = true, checked = false;
    int locked = 0, lockedDrop = 0, lockedFlyAway = 0, sideDropFrame = 0, dropCount = 0;
    EntityListWithCache entities;
    Directions dropDirections{Direction::DOWN};
    mutable GravityTiles gravity, gravityRise;
    boost::container::static_vector<LockCount, 14> lockInfos; // in the order in which the types came
    std::vector<Ref<Entity>> hideEntities, movables;
    std::optional<std::vector<Ref<Entity>>> shuffleEntities;
    std::vector<Tile*> dropFromTiles;
    Tile* lastDropFromTile = nullptr;
    std::vector<Weak<Ability>> resistanceFromAbility;
    Region cachedColorConnectedTiles;
    mutable bool isAsked = false; // a question that goes from tile to tile has come by here
};

/// A lock on a tile that ends with its scope.
class TileHold
{
public:
    TileHold() = default;
    TileHold(TileHold&& other) noexcept : tile(std::move(other.tile)), unlock(other.unlock), lockType(other.lockType) {}
    TileHold& operator=(TileHold&& other) noexcept
    {
        std::swap(tile, other.tile);
        std::swap(unlock, other.unlock);
        std::swap(lockType, other.lockType);
        return *this;
    }
    ~TileHold() { Release(); }

    void Release()
    {
        if (const Ref<Tile> held = std::exchange(tile, nullptr); held.Get()) unlock(*held.Get(), lockType);
    }

private:
    friend class Tile;
    using Unlock = void (*)(Tile&, LockType);
    TileHold(Tile& tile, Unlock unlock, LockType lockType = LockType::Common) : tile(&tile), unlock(unlock), lockType(lockType) {}

    Ref<Tile> tile;
    Unlock unlock = nullptr;
    LockType lockType = LockType::Common;
};

template <class T> T* Tile::GetEntity() const
{
    if constexpr (EntityRoles::Contains<T>)
        if (!Has<T>()) return nullptr;
    for (Entity* entity : entities)
        if (T* found = entity->As<T>()) return found;
    return nullptr;
}

template <class T> T* Tile::GetEntityIncludeHide() const
{
    for (const Ref<Entity>& entity : hideEntities)
        if (T* found = entity->As<T>()) return found;
    return GetEntity<T>();
}

template <class T> bool Tile::IsSameGroup(const T& caller, bool includeHide) const
{
    const T* other = includeHide ? GetEntityIncludeHide<T>() : GetEntity<T>();
    return other && other != &caller && other->Group() == caller.Group();
}

}
