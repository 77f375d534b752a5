/*
 * Keeps the stack of entities on one board cell, its counted locks and the flags that bear on
 * falling. Once the tile is built, changes to the stack go through Put and Take, which let the
 * board update its sets; OnEntityChanged then drops the shuffle cache and raises the board's
 * change count. Creation and destruction are announced through the controller after the stack has
 * changed, so handlers see the new state and may change it again. A lock needs its matching
 * unlock, which the Hold methods hand out with it.
 */
#include "match3/model/Tile.h"

#include "foundation/logging/Debugger.h"
#include "match3/abilities/Ability.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Tile::Tile(IGameController& controller, int x, int y) : controller(controller), x(x), y(y) {}

// Entities are cloned, hidden ones too, so the two tiles share none. Locks, resistances and the
// drop count are not taken over.
Tile::Tile(IGameController& controller, const Tile& source)
    : controller(controller), x(source.x), y(source.y), visible(source.visible), canPassThroughPiece(source.canPassThroughPiece),
      dropDirections(source.dropDirections)
{
    for (const Entity* entity : source.entities) entities.Add(entity->Clone());
    for (const Ref<Entity>& entity : source.hideEntities) hideEntities.push_back(entity->Clone());
}

Tile::~Tile() = default;

void Tile::Place(const BoardShape::Cell& newCell, Tile* const* newTiles)
{
    cell = &newCell;
    tiles = newTiles;
    gravity.count = gravityRise.count = -1;
}

// Clears the links to the board and to other tiles, as the tile may outlive them. Methods that
// test board or controller for null then do only their own part.
void Tile::LeaveBoard()
{
    controller = nullptr;
    board = nullptr;
    cell = nullptr;
    tiles = nullptr;
    gravity.count = gravityRise.count = -1;
    lastDropFromTile = nullptr;
    dropFromTiles.clear();
    cachedColorConnectedTiles.reset();
}

// Row by row: on a board 9 wide, the tile at column 2 of row 3 has index 2 + 9 * 3 = 29.
int Tile::FindIndex() const { return x + Controller().Width() * y; }

void Tile::SetChecked(bool value)
{
    if (checked == value) return;
    checked = value;
    // The board's set mirrors the flag, which is why both change together and an unchanged value
    // can return early.
    if (board) board->checked.Set(index, value);
}

void Tile::SetVisible(bool value)
{
    visible = value;
    OnRestChanged();
}

void Tile::SetCanPassThroughPiece(bool value)
{
    canPassThroughPiece = value;
    OnRestChanged();
}

void Tile::SetDropCount(int count)
{
    if (count == dropCount) return;
    dropCount = count;
    // A tile with a drop count is marked restless at once, and at zero the board has to judge it
    // anew. This set goes by fallPlace, whereas the checked set goes by index.
    if (board && count) board->restless.Set(fallPlace, true);
    else OnRestChanged();
}

std::string Tile::ToString() const
{
    auto word = [](bool value) { return value ? "True" : "False"; };
    // A tile that has left the board has no controller and is shown with index -1.
    return fmt::format("[TILE({},{}), {}, V:{}, CanPassPiece:{}, Locked: {}, Locked Drop: {}, Entities: {}, Checked: {}]", x, y,
                       controller ? Index() : -1, word(visible), word(canPassThroughPiece), locked, lockedDrop, entities.size(),
                       word(checked));
}

// ---- what stands here

Entity* Tile::GetEntity(EntityIndex index) const
{
    for (Entity* entity : entities)
        if (entity->Index() == index) return entity;
    return nullptr;
}

Entity* Tile::GetEntity(EntityIndex index, int displayType) const
{
    for (Entity* entity : entities)
        if (entity->Index() == index && entity->DisplayType() == displayType) return entity;
    return nullptr;
}

bool Tile::HasEntityByCompareTo(const Entity& entity) const
{
    return Any([&](const Entity* e) { return e->CompareTo(&entity) == 0; });
}
bool Tile::HasEntityByMission(const Entity& missionEntity) const
{
    return Any([&](const Entity* e) { return e->IsValidMission(this, missionEntity); });
}

// Both kinds of portal share one layer, so the index tells them apart.
static Entity* OfKind(Entity* entity, EntityIndex index) { return entity && entity->Index() == index ? entity : nullptr; }
Entity* Tile::EntrancePortal() const { return OfKind(GetEntity(Layer::PORTAL), EntityIndex::ENTRANCE_PORTAL); }
Entity* Tile::ExitPortal() const { return OfKind(GetEntity(Layer::PORTAL), EntityIndex::EXIT_PORTAL); }

IConveyor* Tile::Conveyor() const
{
    Entity* entity = GetEntity(Layer::CONVEYOR);
    return entity ? entity->As<IConveyor>() : nullptr;
}
Tile* Tile::PrevConveyorTile() const { return controller ? controller->GetConveyorTile(*this, true) : nullptr; }
Tile* Tile::NextConveyorTile() const { return controller ? controller->GetConveyorTile(*this, false) : nullptr; }

IRect* Tile::GetMovableRect() const
{
    // Spares most tiles the walk with its casts.
    if (!HasRect()) return nullptr;
    for (Entity* entity : entities)
        if (IRect* rect = entity->As<IRect>(); rect && entity->CanMove()) return rect;
    return nullptr;
}

std::vector<Tile*> Tile::GetTilesInRect(int width, int height) const
{
    std::vector<Tile*> found;
    for (Tile* tile : Controller().GetRectAreaTiles(x, y, width, height))
        if (tile) found.push_back(tile);
    return found;
}

bool Tile::HasLock() const
{
    // This asks for lock entities in the stack. The counts raised by Lock are kept apart from
    // them.
    return Any([](const Entity* entity)
    {
        using enum EntityIndex;
        const EntityIndex index = entity->Index();
        return index == FIXED_CHANGEABLE_LOCK || index == CAPTURE_LOCK || index == BLOCKER_LOCK || index == FIXED_MATCH_LOCK ||
               index == MOVABLE_MATCH_LOCK;
    });
}

// NONE stands both for a tile without a piece and for a piece that has no colour.
ColorIndex Tile::GetColor() const
{
    const IColor* colored = Piece() ? Piece()->As<IColor>() : nullptr;
    return colored ? colored->Color() : ColorIndex::NONE;
}

// ---- changing the stack

void Tile::OnRestChanged()
{
    if (board) board->OnRestChanged(*this);
}

// All that comes or goes passes these two, and the board's sets follow.

void Tile::Put(Ref<Entity> entity)
{
    // The roles are read before the change, since the board compares them with the new ones.
    // Neither Put nor Take calls OnEntityChanged, so that a caller such as Detach can do it once
    // for a whole batch.
    const uint32_t before = entities.Roles();
    entities.Add(std::move(entity));
    if (board) board->OnStackChanged(*this, before);
}

Ref<Entity> Tile::Take(Layer layer)
{
    const uint32_t before = entities.Roles();
    Ref<Entity> taken = entities.Remove(layer);
    if (board) board->OnStackChanged(*this, before);
    return taken;
}

// Replaces what stands in the entity's layer, destroying it even if it would refuse, then
// announces and initialises the new one.
void Tile::SetEntity(Ref<Entity> entity, bool ignoreDestroyMission, bool ignoreEffect)
{
    Entity& placed = *entity;
    DestroyEntityForce(placed.GetLayer(), ignoreDestroyMission, ignoreEffect);
    // Passed as a copy of the reference: the parameter still holds the entity, so placed stays
    // valid even if a handler takes it off the tile again.
    Put(entity);
    Guard([&] { Controller().SendCreateEntity(*this, placed, false, false); });
    // Guarded apart from the announcement, so that a fault there does not leave the entity
    // uninitialised.
    Guard([&] { placed.InitializeAfterCreateEntity(Controller(), *this); });
    SetChecked(true);
    if (placed.Index() == EntityIndex::REVERSE_GRAVITY_PANEL) gravity.count = gravityRise.count = -1;
    OnEntityChanged();
}

// Unlike SetEntity, this neither announces the new entity nor initialises it. The destruction of
// the old one is still announced unless ignoreControllerEvent is set.
void Tile::SetEntitySilently(Ref<Entity> entity, bool ignoreDestroyMission, bool ignoreEffect, bool ignoreControllerEvent)
{
    DestroyEntityForce(entity->GetLayer(), ignoreDestroyMission, ignoreEffect, ignoreControllerEvent);
    Put(std::move(entity));
    SetChecked(true);
    OnEntityChanged();
}

void Tile::AddOrUpdateEntity(Ref<Entity> entity)
{
    // The old entity is only taken off, not destroyed: its match state stays and nothing is
    // announced. Moves such as Relocate rely on this.
    if (HasLayer(entity->GetLayer())) Take(entity->GetLayer());
    Put(std::move(entity));
    OnEntityChanged();
}

void Tile::AddOrUpdateEntities(const std::vector<Ref<Entity>>& newEntities)
{
    for (const Ref<Entity>& entity : newEntities) AddOrUpdateEntity(entity);
}

bool Tile::RemoveEntity(const Entity& entity)
{
    // Take goes by layer, so without this test another entity in the same layer would be removed
    // instead.
    if (!HasEntity(entity)) return false;
    Take(entity.GetLayer());
    OnEntityChanged();
    return true;
}

void Tile::RemoveEntity(Layer layer)
{
    if (Take(layer).Get()) OnEntityChanged();
}

void Tile::RemoveEntities(const std::vector<Ref<Entity>>& removeEntities)
{
    for (const Ref<Entity>& entity : removeEntities)
        if (entity.Get()) RemoveEntity(*entity);
}

// True only for the call that really destroys the entity. One that covers four tiles is removed
// from each of them, but the first call marks it DESTROYED and announces it, and the other three
// return false.
bool Tile::DestroyEntity(Entity& entity, HitType hitType, bool ignoreDestroyMission, bool ignoreEffect)
{
    // The tile may hold the last reference, and the entity is still needed after its removal.
    const Ref<Entity> destroyed(&entity);
    if (!HasEntity(entity) || !entity.CanDestroy()) return false;
    RemoveEntity(entity);
    if (entity.GetMatchState() == MatchState::DESTROYED) return false;
    // Marked before the announcement, so a handler that comes back to this entity does not
    // announce it twice.
    entity.SetMatchState(MatchState::DESTROYED);
    Controller().SendDestroyEntity(*this, entity, ignoreDestroyMission, ignoreEffect, hitType).Start();
    SetChecked(true);
    return true;
}

bool Tile::DestroyEntity(Layer layer, bool ignoreDestroyMission, bool ignoreEffect)
{
    Entity* entity = GetEntity(layer);
    return entity && DestroyEntity(*entity, HitType::NONE, ignoreDestroyMission, ignoreEffect);
}

// Does not ask CanDestroy. As in DestroyEntity, an entity that was destroyed before is still
// removed but not announced again.
bool Tile::DestroyEntityForce(Layer layer, bool ignoreDestroyMission, bool ignoreEffect, bool ignoreControllerEvent)
{
    if (!HasLayer(layer)) return false;
    const Ref<Entity> destroyed = Take(layer);
    OnEntityChanged();
    if (destroyed->GetMatchState() == MatchState::DESTROYED) return false;
    destroyed->SetMatchState(MatchState::DESTROYED);
    if (!ignoreControllerEvent)
        Controller().SendDestroyEntity(*this, *destroyed, ignoreDestroyMission, ignoreEffect, HitType::NONE).Start();
    return true;
}

void Tile::DestroyAllEntitiesForce()
{
    for (size_t position = 0; position < entities.size();)
    {
        const Entity* entity = entities[position];
        DestroyEntityForce(entity->GetLayer());
        // After a removal the next entity slides into this position, so the position moves on only
        // if the same entity still stands there. Handlers may change the stack meanwhile, hence
        // the new look at its size.
        if (position < entities.size() && entities[position] == entity) ++position;
    }
}

// Takes off the entities that pass the test, from the first position up, and hands over their
// references. Nothing is destroyed or announced, and the change is noted once, if there was one.
template <class Test> std::vector<Ref<Entity>> Tile::Detach(Test&& test)
{
    std::vector<Ref<Entity>> detached;
    for (size_t position = 0; position < entities.size();)
    {
        const Entity& entity = *entities[position];
        if (test(entity)) detached.push_back(Take(entity.GetLayer()));
        else ++position;
    }
    if (!detached.empty()) OnEntityChanged();
    return detached;
}

static bool IsReady(const Entity& entity) { return entity.GetMatchState() == MatchState::READY; }
std::vector<Ref<Entity>> Tile::DetachCanSwapEntities()
{
    return Detach([](const Entity& e) { return IsReady(e) && e.CanMove() && !e.PreventSwap(); });
}
std::vector<Ref<Entity>> Tile::DetachCanMoveEntities()
{
    return Detach([](const Entity& e) { return IsReady(e) && e.CanMove(); });
}
std::vector<Ref<Entity>> Tile::DetachCanMoveOnConveyorEntities()
{
    return Detach([](const Entity& e) { return IsReady(e) && e.CanMoveOnConveyor(); });
}

std::vector<Ref<Entity>> Tile::DetachShuffleEntities()
{
    // A second call gives the same list although the entities are already off the tile, until
    // OnEntityChanged clears it.
    if (!shuffleEntities)
    {
        std::vector<Ref<Entity>> detached = Detach([](const Entity& e) { return e.CanShuffle(); });
        shuffleEntities = std::move(detached); // after the change has cleared it
    }
    return *shuffleEntities;
}

void Tile::ValidatePiece(Layer removedLayer)
{
    if (IsExcludePiece()) DestroyEntity(Layer::PIECE);
    if (removedLayer == Layer::PIECE && !HasEntity(EntityIndex::MOVABLE_CAPTURE_LOCK)) SetRandomPiece();
}

void Tile::SetRandomPiece()
{
    const Ref<Entity> piece = Controller().CreateEntity(EntityIndex::NORMAL_PIECE);
    Ptr<IColor>(piece->As<IColor>())->SetColor(ColorIndex::RANDOM);
    SetEntity(piece);
}

void Tile::ResetMatchStates()
{
    for (Entity* entity : entities) entity->SetMatchState(MatchState::READY);
}

void Tile::HideEntities(IPlayGameController& controller)
{
    for (size_t position = 0; position < entities.size();)
    {
        const Entity& entity = *entities[position];
        if (entity.CanBeHidden()) hideEntities.push_back(Take(entity.GetLayer()));
        else ++position;
    }
    OnEntityChanged();
}

void Tile::RestoreEntities(IPlayGameController& controller)
{
    // Walks a copy, because OnRestore gets this tile and may change the hidden list.
    for (const Ref<Entity>& entity : std::vector(hideEntities))
    {
        Guard([&] { Put(entity); }); // its layer may have been taken meanwhile
        Guard([&] { entity->OnRestore(controller, *this); });
    }
    hideEntities.clear();
    OnEntityChanged();
}

void Tile::OnEntityChanged()
{
    // The list was gathered from the former stack and no longer fits it.
    shuffleEntities.reset();
    if (board) ++board->changes;
}

// Reacts to a destruction on the given tile, which may be another one. If the destroyed entity
// covers this tile too, it is taken off here first; then each entity that listens is asked, and
// one that answers true is destroyed itself.
void Tile::OnDestroyEntities(IPlayGameController& controller, Tile& tile, Entity& destroyedEntity)
{
    DestroyEntity(destroyedEntity);
    // Leaves early when nothing on the tile listens, before the walk and its casts.
    if (!Has<IHearsDestruction>()) return;
    for (size_t position = 0; position < entities.size();)
    {
        // Holds the entity through its own destruction, as it is still needed for the log and for
        // the comparison below.
        const Ref<Entity> entity(entities[position]);
        IHearsDestruction* hears = entity->As<IHearsDestruction>();
        if (hears && hears->OnDestroyEntity(controller, *this, tile, destroyedEntity) && !DestroyEntity(*entity) &&
            EditorLogger::EnableLog())
            EditorLogger::Log(fmt::format("Cannot Destroy Entity: {} in {}", *entity, *this));
        if (position < entities.size() && entities[position] == entity.Get()) ++position;
    }
}

void Tile::OnLoadComplete(IPlayGameController& controller)
{
    // Handlers may change the stack, so a snapshot is walked.
    for (const Ref<Entity>& entity : entities.Snapshot()) Guard([&] { entity->OnLoadComplete(controller, *this); });
}

void Tile::CopyFrom(const Tile& previousTile, bool asCopies)
{
    SetVisible(previousTile.visible);
    SetCanPassThroughPiece(previousTile.canPassThroughPiece);
    dropDirections = previousTile.dropDirections;
    while (!entities.empty()) Take(entities[0]->GetLayer());
    // Without asCopies both tiles refer to the same entities, and a change to one of them shows on
    // both.
    for (Entity* entity : previousTile.entities)
        if (entity->CanSerialize(previousTile)) Put(asCopies ? entity->Clone() : Ref<Entity>(entity));
}

// ---- locks

void Tile::Lock(LockType lockType)
{
    auto info = std::ranges::find(lockInfos, lockType, &LockCount::type);
    // An entry stays at 0 after its last unlock and is used again, so a type has one entry at
    // most. Those who read the list have to skip such zeros.
    if (info == lockInfos.end()) info = lockInfos.insert(lockInfos.end(), {lockType, 0});
    ++info->count;
    ++locked;
    if (board)
    {
        ++board->changes;
        // The sum over the tiles of the board, which Unlock lowers again. Drop locks do not go
        // into it.
        ++board->locks;
    }
    if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("Lock: {}", *this));
}

void Tile::Unlock(LockType lockType)
{
    Guard([&]
    {
        // Thrown inside the Guard and before any count changes, so an unlock too many leaves the
        // tile as it was.
        if (locked == 0) throw std::logic_error(fmt::format("Locked must bigger than zero. {}", *this));
        --locked;
        if (board) --board->locks;
        auto info = std::ranges::find(lockInfos, lockType, &LockCount::type);
        if (info == lockInfos.end())
        {
            Q7NPlatform::Diagnostics::Debugger::Assert(false, fmt::format("LockType {} not contain now!", NameOf(lockType)));
            // For a type that was never locked here, another type that still has locks gives one
            // up, so that the counts by type still add up to locked.
            info = std::ranges::find_if(lockInfos, [](const LockCount& other) { return other.count > 0; });
        }
        if (info != lockInfos.end()) --info->count;
        if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("Unlock: {}", *this));
        SetChecked(true);
    });
}

void Tile::LockDrop()
{
    ++lockedDrop;
    // A drop lock counts as a change of the board, though it is no entry in lockInfos and IsLocked
    // by type does not see it.
    if (board) ++board->changes;
    if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("LockDrop: {}", *this));
}

void Tile::UnlockDrop()
{
    Guard([&]
    {
        if (lockedDrop == 0) throw std::logic_error(fmt::format("LockedDrop must bigger than zero. {}", *this));
        --lockedDrop;
        if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("UnlockDrop: {}", *this));
        SetChecked(true);
    });
}

void Tile::UnlockFlyAway()
{
    Guard([&]
    {
        if (lockedFlyAway == 0) throw std::logic_error(fmt::format("lockedFlyAway must bigger than zero. {}", *this));
        --lockedFlyAway;
    });
}

// The lock is taken at once, and the hold carries the unlock for the same type, so the total and
// the count by type go down together.
TileHold Tile::Hold(LockType lockType)
{
    Lock(lockType);
    return {*this, [](Tile& tile, LockType type) { tile.Unlock(type); }, lockType};
}

TileHold Tile::HoldDrop()
{
    LockDrop();
    return {*this, [](Tile& tile, LockType) { tile.UnlockDrop(); }};
}

TileHold Tile::HoldFlyAway()
{
    LockFlyAway();
    return {*this, [](Tile& tile, LockType) { tile.UnlockFlyAway(); }};
}

bool Tile::IsLocked(LockType lockType) const
{
    return std::ranges::any_of(lockInfos, [&](const LockCount& info) { return info.type == lockType && info.count > 0; });
}

std::vector<LockType> Tile::GetLockList() const
{
    std::vector<LockType> list;
    // One item for each lock: counts of 2 and 1 give three items. A count can fall below zero when
    // a type is unlocked more often than locked, and as a size_t that would be a huge number.
    for (const LockCount& info : lockInfos) list.insert(list.end(), size_t(std::max(0, info.count)), info.type);
    return list;
}

void Tile::AddResistanceFromAbility(Ability* hitAbility)
{
    if (!hitAbility) return;
    // Drops dead entries and an earlier one for the same ability, so the list holds each ability
    // once and does not grow with those that are gone.
    std::erase_if(resistanceFromAbility, [&](const Weak<Ability>& other) { return !other || other.IfAlive() == hitAbility; });
    resistanceFromAbility.emplace_back(hitAbility);
}

void Tile::RemoveResistanceFromAbility(Ability* hitAbility)
{
    std::erase_if(resistanceFromAbility, [&](const Weak<Ability>& ability) { return ability.IfAlive() == hitAbility; });
}

bool Tile::HasResistanceFrom(Ability* ability) const
{
    return ability && std::ranges::any_of(resistanceFromAbility, [&](const Weak<Ability>& other) { return other.IfAlive() == ability; });
}

}
