/*
 * Runs a gauge that fills tile by tile, and the panel that shoots when it goes off. The pieces of
 * a gauge share one list of tile numbers, made when the first of them is initialized, while each
 * keeps its own lit state. CheckHit lights the first dark piece or passes the hit on to it; once
 * none is dark, CanActivateGauge agrees and ActivateGauge runs the add-ons on a tile.
 * OnAfterActivated then darkens the piece for the next round.
 */
#include "match3/spare/Gauges.h"

#include "match3/abilities/SpreadingClears.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/model/PathExtension.h"

using namespace Engine;

namespace Gildrake
{

// ---- the gauge

void PermanentConnectedGaugePiece::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    // Comes before the return, because a piece whose chain was already set by another one must
    // start dark as well.
    isActive = false;
    if (chain) return;
    const std::vector<Tile*> tiles = PathExtension::GetSortedConnectedTiles(*this, controller);
    // One list for all members: those that get it early in the loop still see the numbers added
    // later.
    const auto numbers = std::make_shared<std::vector<int>>();
    for (Tile* member : tiles)
    {
        numbers->push_back(member->Index());
        member->GetEntity<PermanentConnectedGaugePiece>()->chain = numbers;
    }
}

std::vector<Tile*> PermanentConnectedGaugePiece::SortedConnectedTiles(const IGameController& controller) const
{
    std::vector<Tile*> tiles;
    if (chain)
        for (const int index : *chain) tiles.push_back(controller.GetTile(index));
    return tiles;
}

std::vector<PermanentConnectedGaugePiece*> PermanentConnectedGaugePiece::SortedConnectedEntities(const IGameController& controller) const
{
    std::vector<PermanentConnectedGaugePiece*> pieces;
    for (const Tile* tile : SortedConnectedTiles(controller))
        if (auto* piece = tile->GetEntity<PermanentConnectedGaugePiece>()) pieces.push_back(piece);
    return pieces;
}

// With tiles 4, 5, 6 and only 4 lit, this gives 5. Tiles that have lost their piece are passed
// over, so they do not keep the gauge from filling.
Tile* PermanentConnectedGaugePiece::GetCurrentHitPoint(const IGameController& controller) const
{
    if (!chain) return nullptr;
    for (const int index : *chain)
    {
        Tile* tile = controller.GetTile(index);
        if (const auto* piece = tile->GetEntity<PermanentConnectedGaugePiece>(); piece && !piece->isActive) return tile;
    }
    return nullptr;
}

HitResult PermanentConnectedGaugePiece::CheckHit(const IncomingHit& hit)
{
    Tile* hitPoint = GetCurrentHitPoint(hit.controller);
    if (hitPoint == &hit.parentTile)
    {
        isActive = true;
        return {true, false, true};
    }
    // A hit on 6 while 5 is the first dark tile goes on to 5 and leaves this piece as it is. A
    // full gauge has no hit point and ignores hits until it is dark again.
    if (hitPoint) hitPoint->Hit(hit.controller, hit.type, hit.ability, hit.ability && hit.ability->HasSpread()).Start();
    return HitResult::NONE;
}

Task<> PermanentConnectedGaugePiece::ActivateGauge(IPlayGameController& controller, Tile& parentTile)
{
    std::vector<Task<>> attacks;
    // Goes through a snapshot, since an attack may change the entities of this very tile.
    for (const Ref<Entity>& entity : parentTile.Entities().Snapshot())
        if (auto* addon = entity->As<IPermanentGaugeAddon>()) attacks.push_back(addon->OnGaugeActivated(controller, parentTile));
    co_await All(std::move(attacks));
}

Task<> PermanentConnectedGaugePiece::OnAfterActivated(IPlayGameController& controller, Tile& parentTile)
{
    isActive = false;
    controller.OnChangeEntity(parentTile, *this);
    return Task<>::Done();
}

// Add-ons that can't lie here without the piece go with it. One that still finds a gauge on the
// tile stays.
void PermanentConnectedGaugePiece::OnErased(IEditGameController& controller, Tile& tile)
{
    for (const Ref<Entity>& entity : tile.Entities().Snapshot())
        if (const auto* addon = entity->As<IPermanentGaugeAddon>(); addon && !addon->CanPlaceOn(&tile)) entity->UndoApply(controller, tile);
}

// ---- its line attack

void GaugeAddonLineAttackPanel::SetAbility(IPlayGameController& controller)
{
    // Without directions no ability is set, and OnGaugeActivated has nothing to run.
    if (Directions().empty()) return;
    std::vector<Ref<Ability>> lines;
    for (const Direction direction : Directions()) lines.push_back(New<HitDirectionalAbility>(direction, false));
    Entity::SetAbility(New<MultiAbility>(std::move(lines)));
}

Task<> GaugeAddonLineAttackPanel::OnGaugeActivated(IPlayGameController& controller, Tile& tile)
{
    const Ref<Ability> attack(GetAbility());
    if (!attack) co_return;
    co_await attack->Run(controller, {&tile});
    // Renewed only after the run, so that the next firing can hit the same tiles again.
    SetAbility(controller);
}

bool GaugeAddonLineAttackPanel::AddDirection(Direction direction)
{
    if (std::ranges::count(Directions(), direction)) return false;
    parameter.Directions.push_back(direction);
    return true;
}

// A panel with UP and LEFT put on one with UP leaves that one with UP and LEFT; this panel itself
// is not placed then.
void GaugeAddonLineAttackPanel::Apply(IEditGameController& controller, Tile* tile)
{
    if (!CanPlaceOn(tile)) return;
    auto* existing = tile->GetEntity<GaugeAddonLineAttackPanel>();
    if (!existing) return Entity::Apply(controller, tile);
    for (const Direction direction : Directions()) existing->AddDirection(direction);
    controller.OnChangeEntity(*tile, *existing); // else they would not be seen
}

bool GaugeAddonLineAttackPanel::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    Direction direction;
    switch (keyCode)
    {
    case 'q': direction = Direction::UP; break;
    case 'w': direction = Direction::DOWN; break;
    case 'e': direction = Direction::LEFT; break;
    case 'r': direction = Direction::RIGHT; break;
    default: return false;
    }
    // False when nothing changed, as for a direction that is already there or one to remove that
    // is not.
    const bool changed = scrollAmount >= 1 ? AddDirection(direction) : std::erase(parameter.Directions, direction) > 0;
    if (changed) controller.OnChangeEntity(tile, *this);
    return changed;
}

}
