/*
 * Holds the behaviour entities have unless a subclass overrides it: copying, scores, comparison,
 * mission matching, and what happens on creation, destruction and editing. An entity knows its
 * layer but not its tile, so tiles are passed in or searched for.
 */
#include "match3/abilities/Ability.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/ScoreTables.h"

using namespace Engine;

namespace Gildrake
{

Entity::Entity(EntityIndex index, Layer layer) : index(index), layer(layer) {}

// The ability is cloned so that copies never share one. The list comingFlyAways is not carried
// over: flights on their way to the original do not concern the copy.
Entity::Entity(const Entity& other)
    : Object(other), index(other.index), layer(other.layer), displayType(other.displayType), matchState(other.matchState),
      didCalculatedScore(other.didCalculatedScore), isMoving(other.isMoving),
      ability(other.ability.Get() ? other.ability->Clone() : nullptr)
{}

Entity::~Entity() = default;

void Entity::SetAbility(Ref<Ability> value) { ability = std::move(value); }

int Entity::DestroyScore() const { return EntityScoreManager::GetDestroyScore(index); }
int Entity::HitScore() const { return EntityScoreManager::GetHitScore(index); }
int Entity::CreateScore() const { return EntityScoreManager::GetCreateScore(index); }

Tile* Entity::GetTile(IGameController& controller) const
{
    // Walks the board until a tile has this entity, so a caller that already knows the tile should
    // use that.
    for (Tile* tile : controller.Tiles())
        if (tile->HasEntity(*this)) return tile;
    return nullptr;
}

std::string Entity::ToString() const { return fmt::format("(Entity: {}, {})", NameOf(index), NameOf(matchState)); }

int Entity::CompareTo(const Entity* other) const
{
    if (!other) return -1;
    // The index decides first, and displayType only between equal indexes. Unsigned subtraction
    // wraps where a signed one could overflow: 3 against 5 gives -2.
    if (index != other->index) return int(unsigned(index) - unsigned(other->index));
    return int(unsigned(displayType) - unsigned(other->displayType));
}

bool Entity::CanCreateOnTile(const Tile& tile) const { return !tile.HasLayer(layer); }

bool Entity::IsValidMission(const Tile* tile, const Entity& missionEntity) const
{
    return index == missionEntity.index && displayType == missionEntity.displayType;
}

void Entity::OnWillDestroy(IPlayGameController& controller)
{
    // Set before the flights are told, so they already find the entity in this state.
    SetMatchState(MatchState::WILL_DESTROY);
    SendDestroyToComingFlyaway(controller);
}

void Entity::SendDestroyToComingFlyaway(IPlayGameController& controller)
{
    // Loops over a copy, so a flight that changes the list cannot invalidate the loop, and the
    // copied references keep each flight alive. Each call has its own Guard, to keep one failure
    // from stopping the rest.
    for (const Ref<IComingFlyAway>& flight : std::vector(comingFlyAways)) Guard([&] { flight->OnDestroyEntity(controller); });
}

void Entity::OnCreateInGame(IPlayGameController& controller)
{
    IColor* colored = As<IColor>();
    if (!colored) return;
    const ColorIndex color = colored->Color();
    // Only these two placeholders are replaced by a real colour; NONE and NO_COLOR stay as they
    // are.
    if (color == ColorIndex::RANDOM || color == ColorIndex::ALL) colored->SetColor(controller.CalculateRandomColor());
}

Ref<Entity> Entity::GetOrCreateCanMoveEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile,
                                             bool canSpawnByGlobalSetting)
{
    // Here the entity offers itself or nothing, and the other arguments go unused.
    return CanMove() ? Ref<Entity>(this) : nullptr;
}

void Entity::Apply(IEditGameController& controller, Tile* tile)
{
    if (!tile || !tile->Visible()) return;
    // The layer is emptied before the new entity goes in. The tile gets a clone, so this entity
    // can be applied to many tiles.
    tile->DestroyEntityForce(layer);
    tile->SetEntity(Clone());
    tile->ValidatePiece(Layer::NONE);
}

void Entity::UndoApply(IEditGameController& controller, Tile& tile)
{
    // Clears whatever the layer holds, without bringing back what Apply displaced. The tile is
    // validated only if something was removed.
    if (tile.DestroyEntityForce(layer)) tile.ValidatePiece(layer);
}

}
