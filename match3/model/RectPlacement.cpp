/*
 * Puts entities that cover a rectangle on the board and takes them off again. Spread shares one
 * entity among the tiles it covers, while Apply and UndoApply serve the editor, the first clearing
 * the layer under the rectangle before it sets a copy on the root tile. The pivot in the rectangle
 * decides which tiles are meant, so it has to be right before they are fetched.
 */
#include "engine/core/Calls.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/RectExtension.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

void RectPlacement::Spread(Entity& entity, IRect& rect, IGameController& controller, Tile& tile)
{
    for (Tile* covered : controller.GetRectAreaTiles(rect))
    {
        if (!covered)
        {
            Log::Error(fmt::format("{} leaves the board", entity));
            tile.DestroyEntity(entity);
            return;
        }
        if (covered == &tile) continue;
        // Each covered tile refers to the same entity, not to a copy.
        covered->AddOrUpdateEntity(Ref<Entity>(&entity));
        controller.OnAddEntity(tile, *covered, entity);
    }
}

void RectPlacement::Apply(Entity& entity, IRect& rect, IEditGameController& controller, Tile& tile)
{
    // On a board 8 wide, a rectangle 2 wide at column 7 would reach 9 and is refused.
    if (tile.X() + rect.Width() > controller.Width() || tile.Y() + rect.Height() > controller.Height()) return;
    // GetTiles starts from the pivot, so this comes first.
    rect.SetPivot(tile);
    const std::vector<Tile*> covered = RectExtension::GetTiles(rect, controller);
    const auto isOccupied = [&](const Tile* other) { return other != &tile && (other->HasCreator() || other->HasEntity(entity.Index())); };
    if (std::ranges::any_of(covered, isOccupied)) return;
    for (Tile* other : covered) other->DestroyEntityForce(entity.GetLayer());
    tile.SetEntity(entity.Clone());
}

void RectPlacement::UndoApply(Entity& found, IRect& rect, IEditGameController& controller)
{
    // Keeps the entity alive after the last tile has dropped it, as the view is still told about
    // it.
    const Ref<Entity> removed(&found);
    for (Tile* tile : RectExtension::GetTiles(rect, controller))
    {
        if (!tile->HasLayer(found.GetLayer()))
            throw std::out_of_range(fmt::format("Tile NOT have entity :: tile: {}, entity: {}", *tile, found));
        tile->RemoveEntity(found.GetLayer());
        if (const Ptr<IEditGameView> view = controller.View()) view->OnDestroyEntity(*tile, found, true).Start();
    }
}

void RectPlacement::AddResistance(const IRect& rect, IGameController& controller, Ability* hitAbility)
{
    for (Tile* tile : controller.GetRectAreaTiles(rect))
        if (tile) tile->AddResistanceFromAbility(hitAbility);
}

std::string RectPlacement::ToString(const Entity& entity, const IRect& rect)
{
    return fmt::format("({}: [{},{}],[{},{}])", FullName(typeid(entity)), rect.X(), rect.Y(), rect.Width(), rect.Height());
}

}
