/*
 * Makes a tile the source of new pieces and decides what each one is. After a level is loaded,
 * OnCreateAfterLoad reconciles the stored selections with the game's list and derives the sorted
 * list of what the level wants spawned. CreateEntity reads that derived list, so the load step has
 * to come first. It takes the first entry whose global setting allows a spawn, and otherwise makes
 * a piece whose colour a strategy draws. Apply is how the editor puts a creator on a tile.
 */
#include "match3/matching/Creator.h"

#include "match3/matching/CreatorColorStrategy.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Creator::Creator(EntityIndex index, Layer layer, const std::vector<CreatorDetail>& creatorDetails)
    : EntityWithParameter(index, layer), creatorDetails(&creatorDetails)
{
    for (const CreatorDetail& detail : creatorDetails)
        if (detail.priority > 0) parameter.creatorSelections.emplace_back(detail.entity, false);
}

const CreatorSelectionParameter* Creator::FindSelection(const Entity& entity) const
{
    // An entry may lack an entity, hence the test before the call. The first entry that accepts
    // the entity wins. The pointer leads into parameter.creatorSelections and is void once that
    // list is replaced.
    for (const CreatorSelectionParameter& selection : parameter.creatorSelections)
        if (selection.createdEntity && selection.createdEntity->IsValidCreation(entity)) return &selection;
    return nullptr;
}

void Creator::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    // The level may know other kinds than the game does by now.
    std::vector<CreatorSelectionParameter> selections;
    selections.reserve(creatorDetails->size());
    for (const CreatorDetail& detail : *creatorDetails)
    {
        if (detail.priority < 0) continue;
        // The new list grows beside the old one because FindSelection still reads the old one
        // here; a kind without a stored entry starts unselected.
        const CreatorSelectionParameter* stored = FindSelection(*detail.entity);
        selections.push_back(stored ? *stored : CreatorSelectionParameter(detail.entity, false));
    }
    parameter.creatorSelections = std::move(selections);

    // Cleared ahead of the early return, or a second load that selects nothing would keep the
    // entries of the first.
    availableCreatorDetails.clear();
    if (std::ranges::none_of(parameter.creatorSelections, &CreatorSelectionParameter::selected)) return; // as with most
    for (const CreatorDetail& detail : *creatorDetails)
        if (IsSelected(*detail.entity)) availableCreatorDetails.push_back(&detail);
    // Ascending, so priority 1 is asked before priority 5, and equal priorities keep the order of
    // the game's list.
    std::ranges::stable_sort(availableCreatorDetails, {}, &CreatorDetail::priority);
}

bool Creator::IsSelected(const Entity& entity) const
{
    const CreatorSelectionParameter* selection = FindSelection(entity);
    return selection && selection->selected;
}

bool Creator::CanCreateEntity(const Entity& missionEntity) const
{
    // The first detail that accepts the entity decides alone; later ones are not asked, even if
    // they are selected.
    for (const CreatorDetail& detail : *creatorDetails)
        if (detail.entity->IsValidCreation(missionEntity)) return IsSelected(*detail.entity);
    return false;
}

Ref<Entity> Creator::GetOrCreateCanMoveEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile,
                                              bool canSpawnByGlobalSetting)
{
    return CreateEntity(controller, parentTile, dropToTile, canSpawnByGlobalSetting);
}

/// By the game's strategy, or by one that all creators share.
static ColorIndex ColorFor(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile)
{
    [[clang::no_destroy]] static const Ref<ICreatorColorStrategy> defaultCreatorColorStrategy = New<CascadingCreatorColorStrategy>();
    ICreatorColorStrategy* own = controller.Initializer().CreatorColorStrategy();
    return (own ? *own : *defaultCreatorColorStrategy).CalculateRandomColor(controller, &parentTile, dropToTile);
}

Ref<Entity> Creator::CreateEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile, bool canSpawnByGlobalSetting)
{
    if (const Ptr<IPlayGameView> view = controller.View()) Guard([&] { view->OnCreateEntityInCreator(parentTile, *this); });

    if (canSpawnByGlobalSetting)
        for (const CreatorDetail* detail : availableCreatorDetails)
        {
            // A detail without a setting, or whose setting declines for now, passes the turn to
            // the next. The first that agrees ends the search.
            SpawnPieceGlobalSetting* setting = controller.GetSpawnPieceGlobalSetting(*detail->entity);
            if (!setting || !setting->CanSpawn(controller)) continue;
            Ref<Entity> spawned = setting->Spawn(controller);
            if (IRect* rect = spawned ? spawned->As<IRect>() : nullptr) rect->SetPivot(parentTile);
            return spawned;
        }

    Ref<Entity> piece = controller.CreateEntity(forceSpawnDummyPiece ? EntityIndex::DUMMY : EntityIndex::NORMAL_PIECE);
    Ptr<IColor>(piece->As<IColor>())->SetColor(ColorFor(controller, parentTile, dropToTile));
    return piece;
}

void Creator::Apply(IEditGameController& controller, Tile* tile)
{
    Tile& source = *Ptr<Tile>(tile);
    // The tile is emptied first, since the creator set next would otherwise be destroyed too. The
    // tile gets a clone, so this object can be applied to further tiles.
    source.DestroyAllEntitiesForce();
    source.SetEntity(Clone());
    source.SetVisible(false);
    source.SetCanPassThroughPiece(false);
}

}
