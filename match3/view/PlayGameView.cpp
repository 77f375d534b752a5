/*
 * Keeps one tile view for each tile of the played level and passes what the controller reports
 * about an entity to the view of its tile. Initialize comes first: it sets the controller and
 * finds the nodes on which the rest depends. Then OnCreateTile fills tileViewList, OnCreateEntity
 * puts entity views on those tiles, and OnLoadCompleted brings them up to date and places the
 * camera. The list is filled in order of creation but read by Tile::Index(), so tiles have to be
 * reported in the order of their index.
 */
#include "match3/view/PlayGameView.h"

#include "engine/drawing/Masks.h"
#include "engine/scene/Layers.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectExtension.h"
#include "match3/view/MissionView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NModule::VQPool::Pool;

REGISTER(PlayGameView)

PlayGameView::PlayGameView() = default;
PlayGameView::~PlayGameView() = default;

// ---- a level comes and goes

void PlayGameView::Initialize(IPlayGameController& played)
{
    controller = &played;
    cameraOffset = Ptr<Node>(GetNode().Find("CameraOffset"));
    tileParent = Ptr<Node>(cameraOffset->Find("Tiles"));
    mask = Ptr<Node>(cameraOffset->Find("GameSpriteMask"))->Get<SpriteMask>();
    // A parent that is already set stays; only an empty one is looked up by name.
    if (!missionParent) missionParent = GetNode().Find("Missions");
    // Comes after the nodes are found, because it also removes the entity views below cameraOffset
    // and tileParent.
    ClearAll();
}

void PlayGameView::ClearAll()
{
    // The exchange empties the member before the first view goes, so code that is called back from
    // DestroySelf finds a board without tiles instead of one that is half destroyed.
    for (const Weak<TileView>& view : std::exchange(tileViewList, {}))
        if (view) Guard([&] { view->DestroySelf(); });
    for (const auto& [mission, view] : std::exchange(missionViews, {}))
        if (view) Guard([&] { view->DestroySelf(); });
    for (const Weak<Node>& parent : {cameraOffset, tileParent}) // what still flies or jumps
        if (parent) EntityView::DestroyAllBelow(*parent);
}

/// When its screen is destroyed, the controller has no view any more before the first tile goes.
void PlayGameView::OnDisabled()
{
    // Being disabled does not by itself end the level. Only when this node or one above it is
    // being destroyed are the views given up; otherwise the board stays as it is.
    for (const Node* at = &GetNode(); at; at = at->Parent())
        if (at->IsBeingDestroyed())
        {
            Retire();
            ClearAll();
            return;
        }
}

void PlayGameView::OnLoadCompleted()
{
    for (Tile* tile : controller->Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) OnUpdateEntity(*tile, *entity);
    // The setting may be null; OnUpdateCamera then centres the board on the tiles that can be
    // shown.
    OnUpdateCamera(controller->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA));
}

void PlayGameView::OnRecoverPlay(IPlayGameController& recovered)
{
    for (Tile* tile : controller->Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) GetTileView(*tile)->OnRecoverEntity(recovered, *entity);
}

Clock& PlayGameView::LevelClock() const { return controller->GetClock(); }
Cancellation::Token PlayGameView::LevelToken() const { return controller->CancellationToken(); }

// ---- tiles

Ptr<TileView> PlayGameView::GetTileView(int index) const
{
    // The cast turns a negative index into a huge one, so a single comparison covers both ends:
    // with 81 views, index 80 is the last, while 81 and -1 give null. A view that no longer lives
    // gives null too.
    return size_t(index) < tileViewList.size() ? tileViewList[size_t(index)].IfAlive() : nullptr;
}

void PlayGameView::OnCreateTile(Tile& tile)
{
    const Ptr<TileView> tileView = Pool::GetItem<TileView>("Tile");
    tileView->GetNode().SetParent(tileParent, false);
    // A view from the pool may have been used before, so its scale is set anew under the new
    // parent.
    tileView->GetNode().SetScale(1);
    tileView->OnCreate(*controller, tile, GetTilePosition(tile), DrawMode::GAME);
    SetTileView(*tileView);
}

void PlayGameView::SetTileView(TileView& tileView)
{
    // The name is the size before the view is added, hence its index in the list: the first one is
    // "0".
    tileView.GetNode().SetName(std::to_string(tileViewList.size()));
    tileView.GetNode().SetLayer(Layers::Number("TileView"));
    tileView.AddColliderIfNull(TileSize());
    tileViewList.emplace_back(&tileView);
}

Vector2 PlayGameView::TileSize() const { return {controller->Initializer().TileWidth(), controller->Initializer().TileHeight()}; }
Vector3 PlayGameView::GetTilePosition(const Tile& tile) const
{
    // The half leads from a tile's corner to its centre. With tiles of 80 by 90, the tile at (2,
    // 0) lies at (200, 45).
    return Vector2(float(tile.X()) + 0.5f, float(tile.Y()) + 0.5f) * TileSize();
}

// Searches the lists of all tiles. An entity that OnAddEntity put on further tiles can be found
// once for each of them, so a caller that counts has to allow for duplicates.
std::vector<EntityView*> PlayGameView::GetEntityViews(EntityIndex index) const
{
    std::vector<EntityView*> found;
    for (const Weak<TileView>& tileView : tileViewList)
        for (const Weak<EntityView>& view : tileView->EntityViews())
        {
            const Ptr<Entity> entity = view ? view->GetEntity() : nullptr;
            if (entity && entity->Index() == index) found.push_back(view.IfAlive());
        }
    return found;
}

// ---- entities come, change and go

void PlayGameView::OnCreateEntity(Tile& tile, Entity& entity)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    const Ptr<EntityView> view = tileView ? ViewFactory::CreateEntityView(Controller(), tile, entity) : nullptr;
    if (!view) return;
    tileView->AddEntityView(*view, false);
    // The neighbours are told only once the view is on its tile's list, so that one that looks for
    // it can find it.
    if (view->IsRequireAdjacentUpdateOnCreate()) SendUpdateToAdjacentEntityView(tile, entity.GetLayer());
}

void PlayGameView::OnUpdateEntity(Tile& tile, Entity& entity)
{
    if (const Ptr<TileView> tileView = GetTileView(tile)) tileView->UpdateEntityView(entity, Layer::END);
}

void PlayGameView::OnAddEntity(Tile& origin, Tile& extra, Entity& entity)
{
    // The entity keeps its one view; the extra tile merely lists it as well. The view has to be on
    // the origin's list by now, since it is dereferenced. OnDestroyEntity takes it off the extra
    // lists again.
    const Ptr<TileView> originView = GetTileView(origin);
    if (originView) GetTileView(extra)->AddEntityViewWithoutChangeParent(*originView->GetEntityView(entity));
}

Task<> PlayGameView::OnDestroyEntity(Tile& tile, Entity& entity, bool ignoreEffect)
{
    if (!controller->IsInsideCurrentCamera(tile)) ignoreEffect = true;
    // The other covered tiles drop the entity before its view is destroyed, or their lists would
    // still name it. For an entity of 2 by 2 that is three tiles; the fourth is the reported one,
    // whose view does the destroying below.
    if (const IRect* rect = entity.As<IRect>())
        for (Tile* covered : RectExtension::GetTiles(*rect, *controller))
            if (const Ptr<TileView> other = GetTileView(*covered); other && covered != &tile) other->RemoveFromList(entity);

    const Ptr<TileView> tileView = GetTileView(tile);
    Q7NPlatform::Diagnostics::Debugger::Assert(bool(tileView), fmt::format("Cannot find tile view: ({0}, {1})", tile.X(), tile.Y()));
    const Ptr<EntityView> entityView = tileView->GetEntityView(entity);
    // Asked before the wait below, which ends the view that gives the answer.
    if (entityView && entityView->IsRequireAdjacentUpdateOnDestroy()) SendUpdateToAdjacentEntityView(tile, entity.GetLayer());
    co_await tileView->DestroyEntityViewAsync(entity, *this, ignoreEffect);
}

// ---- each frame of the level

// A tile that fails does not hold up the others: their moves would never end, nor would the turn.

void PlayGameView::BeforeGameUpdate()
{
    // Counts by index and reads the size anew each time: if ClearAll runs inside a call, the list
    // is empty and the loop ends, where an iterator would be left dangling. The Ref keeps the
    // current view alive until its own call returns.
    for (size_t i = 0; i < tileViewList.size(); ++i) // a view may clear the board from here
        if (const Ref<TileView> view(tileViewList[i].IfAlive()); view) Guard([&] { view->BeforeGameUpdate(*controller, *this); });
}

void PlayGameView::AfterGameUpdate()
{
    for (size_t i = 0; i < tileViewList.size(); ++i)
        if (const Ref<TileView> view(tileViewList[i].IfAlive()); view) Guard([&] { view->AfterGameUpdate(*controller, *this); });
}

}
