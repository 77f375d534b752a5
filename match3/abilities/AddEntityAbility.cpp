/*
 * Runs three abilities that put a shade, a cover or a movable lock on tiles, or add durability to
 * the one that is there. Each Run goes through its tiles in order, skips those that do not
 * qualify, and changes the board directly through Lay or through the durability itself. Only when
 * all tiles are done does ShowAfterRun bring in the ability's view.
 */
#include "match3/abilities/AddEntityAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/DurabilityParameters.h"

using namespace Engine;

namespace Gildrake
{

// Gives a reference, so that callers change the entity's durability in place. The entity's
// parameter has to be an AbstractDurabilityParameter.
static int& DurabilityOf(Entity& entity)
{
    return Ptr<AbstractDurabilityParameter>(dynamic_cast<AbstractDurabilityParameter*>(entity.GetParameter()))->Durability;
}

/// Lays a new entity on a tile.
static void Lay(Tile& tile, const Ref<Entity>& entity, int durability)
{
    // The durability is set before the entity goes onto the tile, so that SetEntity already finds
    // the final value.
    DurabilityOf(*entity) = durability;
    tile.SetEntity(entity);
}

/// Makes an entity last longer by one, up to the maximum.
static void Thicken(IPlayGameController& controller, Tile& tile, Entity& entity, int maxDurability)
{
    // With a maximum of 3, a durability of 2 becomes 3 and one of 3 stays. The controller is told
    // in both cases, and after the change, so it sees the new value.
    DurabilityOf(entity) = std::min(DurabilityOf(entity) + 1, maxDurability);
    controller.OnChangeEntity(tile, entity);
}

// Does nothing for an ability without a view. The same tiles are passed as targets and as affected
// ones, and the task is started without waiting for its end.
static void ShowAfterRun(IPlayGameController& controller, Ability& ability, std::vector<Tile*> targets)
{
    if (!ability.View()) return;
    Show(controller, [&](IPlayGameView& view) { return ability.View()->OnAfterRun(view, ability, targets, targets); }).Start();
}

// ---- shades

bool AddShadeAbilityStrategy::CanAffectTile(const IPlayGameController& controller, const Tile& tile) const
{
    if (!tile.Visible() || !controller.IsInsideCurrentCamera(tile)) return false;
    return std::ranges::none_of(tile.Entities(), [](const Entity* entity)
    {
        const Layer layer = entity->GetLayer();
        // What lies on a layer up to PANEL blocks the tile, except on PUZZLE. A shade is exempt
        // too, for otherwise one that lies there could keep itself from being thickened. Higher
        // up, only a piece that cannot be destroyed blocks.
        const bool isInTheWay = layer <= Layer::PANEL && layer != Layer::PUZZLE && entity->Index() != EntityIndex::NORMAL_SHADE;
        return isInTheWay || (layer == Layer::PIECE && !entity->CanDestroy());
    });
}

AddShadeAbility::AddShadeAbility(int maxDurability, int addDurability, int displayType, std::vector<Tile*> affectedTiles)
    : maxDurability(maxDurability), addDurability(addDurability), displayType(displayType), affectedTiles(std::move(affectedTiles))
{
    if (maxDurability < 1) throw std::invalid_argument(fmt::format("maxDurability={}", maxDurability));
    if (addDurability < 1) throw std::invalid_argument(fmt::format("addDurability={}", addDurability));
}

// Looks among the hidden entities as well, since a shade missed there would get a second one laid
// over it. One that is not hidden takes precedence.
static Entity* FindShade(const Tile& tile)
{
    if (Entity* shade = tile.GetEntity(EntityIndex::NORMAL_SHADE)) return shade;
    for (const Ref<Entity>& hidden : tile.HiddenEntities())
        if (hidden->Index() == EntityIndex::NORMAL_SHADE) return hidden.Get();
    return nullptr;
}

Task<> AddShadeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // The targets are kept in the member, so a further run of this object would work on them again
    // and not on its new targets.
    if (affectedTiles.empty()) affectedTiles = std::move(targets);
    for (Tile* tile : affectedTiles)
    {
        if (!strategy->CanAffectTile(controller, *tile)) continue;
        Entity* shade = FindShade(*tile);
        // A shade of another display type counts as none: a new one is laid, which starts at
        // addDurability.
        if (!shade || shade->DisplayType() != displayType)
        {
            const Ref<Entity> laid = controller.CreateEntity(EntityIndex::NORMAL_SHADE);
            laid->SetDisplayType(displayType);
            Lay(*tile, laid, addDurability);
            continue;
        }
        // With a maximum of 3 and 2 to add, a durability of 2 ends at 3 and not 4.
        DurabilityOf(*shade) = std::clamp(DurabilityOf(*shade) + addDurability, 1, maxDurability);
        controller.OnChangeEntity(*tile, *shade);
    }
    ShowAfterRun(controller, *this, affectedTiles);
    co_return;
}

// ---- covers and locks

bool AddCoverAbility::CanCover(const Tile* tile) const { return tile && tile->HasEntity(EntityIndex::NORMAL_PIECE); }

Task<> AddCoverAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    for (Tile* tile : targets)
    {
        // A cover that is there is thickened without asking CanCover, which decides only about new
        // ones. Null tiles fall through both branches.
        if (Entity* cover = tile ? tile->GetEntity(EntityIndex::DURABLE_COVER) : nullptr) Thicken(controller, *tile, *cover, maxDurability);
        else if (CanCover(tile)) Lay(*tile, controller.CreateEntity(EntityIndex::DURABLE_COVER), 1);
    }
    ShowAfterRun(controller, *this, targets);
    co_return;
}

bool AddMovableLockAbility::CanTarget(const Tile* tile) const { return tile && tile->Piece() && tile->Piece()->As<NormalPiece>(); }

Task<> AddMovableLockAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    for (Tile* tile : targets)
    {
        // Unlike with covers, this test comes first, so even a lock that is there is thickened
        // only if the piece under it qualifies.
        if (!CanTarget(tile)) continue;
        if (Entity* lock = tile->GetEntity(EntityIndex::MOVABLE_MATCH_LOCK)) Thicken(controller, *tile, *lock, maxDurability);
        else Lay(*tile, controller.CreateEntity(EntityIndex::MOVABLE_MATCH_LOCK), 1);
    }
    ShowAfterRun(controller, *this, targets);
    co_return;
}

}
