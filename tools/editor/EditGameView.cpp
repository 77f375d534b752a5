/*
 * Keeps the view of the edited level in step with its controller and turns keys and pointer places
 * into changes of the board. The controller's reports about loads, tiles and entities arrive in
 * the On... handlers, which maintain tileViewList, layers and visibleMaxLayer for the rest to
 * read. Board edits travel the other way: Do and DoTo wrap them in a BoardStep and hand it to
 * KestruneHelper, while popups and added missions mark the inspector directly. Initialize has to
 * run before whatever reads Controller(), since that goes through editInspector, and OnDisabled
 * lets go of it last.
 */
#include "tools/editor/EditGameView.h"

#include "engine/core/Random.h"
#include "match3/blockers/CollectColorPiece.h"
#include "match3/matching/Creator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/Mission.h"
#include "match3/view/TileDebugView.h"
#include "match3/view/ViewFactory.h"
#include "tools/editor/BoardStep.h"
#include "tools/editor/CopyAndPasteHandler.h"
#include "tools/editor/EditorPopups.h"
#include "ui_framework/makers/HotKeys.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::HotKeyView::HotKeyHelper;
using Q7NModule::Kestrune::KestruneHelper;
using Q7NModule::VQPool::Pool;

REGISTER(EditGameView, {"HotKey", "LayerUp", "Up: 레이어 한 칸 올리기 / hide the topmost layer"},
         {"HotKey", "LayerDown", "Down: 레이어 한 칸 내리기 / show it again"},
         {"HotKey", "ShowCoordinate", "Comma: 인덱스, 좌표 보이기 / cells' places"},
         {"HotKey", "ShowPiecePopup", "C: Creator, ColorCollect피스 설정 팝업 열기 / what a creator makes, the colours of a macaron box"},
         {"HotKey", "SetActiveOrDeActiveIndexText", "Period: 타일 번호 보이기/숨기기 / cells' numbers"},
         {"HotKey", "ClearThisTile", "Z+LeftShift: ㅎㅎㅎ / clear the cell"})

void EditGameView::Initialize(EditInspector& inspector, EditTool& tool)
{
    editInspector = &inspector;
    editTool = &tool;
    // Taken off before it is added, so that a second Initialize leaves one listener and not two.
    tool.OnSelectEntity.Remove(*this);
    tool.OnSelectEntity.Add(*this, [this](Ptr<Entity> entity)
    {
        // A new mark in the palette ends the selection of tiles. A null entity, when the palette
        // is emptied, leaves the selection alone.
        if (entity) GetNode().Get<EditGameViewCopyAndPasteHandler>()->UnSelectAll();
    });
    // Stands above the layers in use until CalculateLayers finds the real top, so the first views
    // are not taken for hidden ones.
    visibleMaxLayer = Layer::END;
    InitializeWheelKeyCodeCombinations();
    miniMapCanvas->SetBoard(Controller());
    // Belongs to no place on the board, hence -1, -1. The wheel code passes it where an entry of
    // the palette needs a tile.
    loose = Controller().Initializer().CreateTile(Controller(), -1, -1);
}

void EditGameView::OnEnabled()
{
    HotKeyHelper::AddKeyBindings(*this);
    KestruneHelper::Reset();
}

void EditGameView::OnDisabled()
{
    HotKeyHelper::RemoveKeyBindings(*this);
    KestruneHelper::Reset();
    // These two clear the tiles, the stroke and the cameras by the same path as a change of level.
    // editInspector goes after them, because Controller() reads it and HasController() is false
    // from then on.
    OnLoadStarted();
    OnUpdateCamera(nullptr);
    editInspector = nullptr;
}

// Returns the step so that the caller can go on with it: Paint sets its Undone, and FinishStroke
// may extend it.
Ref<BoardStep> EditGameView::Do(std::function<void()> change)
{
    // The inspector is captured by itself, not through this view, whose own member is emptied in
    // OnDisabled.
    const auto step = New<BoardStep>(Controller(), std::move(change), [inspector = editInspector] { inspector->SetModified(true); });
    KestruneHelper::Do(step);
    return step;
}

Ref<BoardStep> EditGameView::DoTo(const Tile& tile, std::function<void(Tile&)> change)
{
    // Only the coordinates are kept, since a step done again may meet tiles that were made anew. A
    // place that no longer exists, as after the board shrank, is passed over.
    return Do([this, x = tile.X(), y = tile.Y(), change = std::move(change)]
    {
        if (Tile* there = Controller().GetTile(x, y)) change(*there);
    });
}

// ---- a board comes, and the former one goes

void EditGameView::OnLoadStarted()
{
    if (auto* handler = GetNode().Get<EditGameViewCopyAndPasteHandler>()) handler->ForgetTiles();
    // The last edit and the stroke point at tiles of the board that goes. Left as they were, they
    // could suppress the first edit on the new one or join tiles across two boards.
    cachedInputData.reset();
    strokeButton = 0;
    strokeStep = nullptr;
    draggedTileList.clear();
    layers.clear();
    // The list is emptied before the first view is destroyed, so code that runs during the
    // destruction finds no half-cleared list. Each view has its own Guard and is looked at again,
    // as an earlier one may have taken it along.
    for (const Weak<View::TileView>& view : std::exchange(tileViewList, {}))
        if (view) Guard([&] { view->DestroySelf(); });
}

/// A board that is smaller than the view stands in its middle; a larger one begins at the lower left.
void EditGameView::OnLoadCompleted()
{
    // The position one past the last column and row equals the size of the whole board: 9 columns
    // of width 100 give 900.
    const Vector2 view = board->GetNode().Size(),
                  size = Vector2(GetTilePosition(float(Controller().Width()), float(Controller().Height())));
    const Vector2 content(std::max(size.x, view.x), std::max(size.y, view.y)), cell = Vector2(GetTilePosition(1, 1));
    board->Content().SetSize(content);
    // Tiles are placed by their centres, so half a cell is added to the margin. With a view of
    // 1200, a board of 900 and cells of 100, the parent stands at 200: the first tile begins at
    // 150 and the last ends at 1050, which leaves 150 on both sides. When the board fills the
    // content, only the half cell remains.
    tileParent->SetLocalPosition((content - size + cell) * 0.5f);
    board->SetShare({0, 1});
    CalculateLayers();
    OnUpdateCamera(Controller().GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA));
}

// ---- tiles

Vector3 EditGameView::GetTilePosition(float x, float y) const
{
    const IGameInitializer& game = Controller().Initializer();
    return {x * game.TileWidth(), y * game.TileHeight(), 0};
}

// Looks the view up by the tile's index, then makes sure that it shows this very tile. A tile
// outside the board, such as one with a negative index, or one of a former board gives null.
Ptr<View::TileView> EditGameView::GetTileView(const Tile& tile) const
{
    const int index = tile.Index();
    const Ptr<View::TileView> view = index >= 0 && index < int(tileViewList.size()) ? tileViewList[size_t(index)] : nullptr;
    return view && view->GetTile().Get() == &tile ? view : nullptr;
}

Ptr<Tile> EditGameView::TileAt(Vector2 screen) const
{
    const Collider* hit = RaycastUtility::GetRaycastHit(RaycastUtility::Tiles, screen, board->GetNode());
    const auto* view = hit ? hit->GetNode().Get<View::TileView>() : nullptr;
    return view ? view->GetTile() : nullptr;
}

// Gives a tile only in the frame in which the touch begins, and only if nothing lies over the
// board there. A stroke that goes on uses TileAt instead, which does not ask what is on top.
Ptr<Tile> EditGameView::PressedTile(const Touch& touch) const
{
    const Ptr<Tile> tile = touch.phase == Touch::Phase::Began ? TileAt(touch.position) : nullptr;
    return tile && RaycastUtility::IsOnTop(touch.position, board->GetNode()) ? tile : nullptr;
}

void EditGameView::OnCreateTile(Tile& tile)
{
    const Ptr<View::TileView> view = Pool::GetItem<View::TileView>("Tile");
    view->GetNode().SetParent(tileParent.IfAlive(), false);
    view->OnCreate(Controller(), tile, GetTilePosition(float(tile.X()), float(tile.Y())), DrawMode::EDITOR);
    if (auto* marks = dynamic_cast<View::TileDebugView*>(view->DebugView().Get())) marks->SetCanvasLayer(SortingLayer::GameEffect, 0);
    // Appended without regard to the index, so tiles must be reported in the order of their
    // indices from 0. In another order GetTileView would find the wrong view and return null.
    tileViewList.emplace_back(view);
    ShowIndex(*view);
}

void EditGameView::OnUpdateTile(Tile& tile)
{
    if (const Ptr<View::TileView> view = GetTileView(tile)) view->OnUpdateTile(tile, DrawMode::EDITOR);
}

// ---- what stands on them

void EditGameView::OnCreateEntity(Tile& tile, Entity& entity)
{
    // Comes first because a new entity may raise the top layer, and the view below is made with
    // visibleMaxLayer. It also brings back layers that were hidden, even if no view is made in the
    // end.
    CalculateLayers();
    const Ptr<View::TileView> tileView = GetTileView(tile);
    const Ptr<View::EntityView> view = View::ViewFactory::CreateEntityView(Controller(), tile, entity, DrawMode::EDITOR, visibleMaxLayer);
    if (!tileView || !view) return;
    tileView->AddEntityView(*view, false);
    OnUpdateTile(tile);
    // Some views depend on what stands next to them, so the neighbours on the same layer are told
    // once this one is in its tile.
    if (view->IsRequireAdjacentUpdateOnCreate()) SendUpdateToAdjacentEntityView(tile, entity.GetLayer());
}

// An entity that covers several tiles has one view. It stays a child of the origin's view and is
// merely listed in the others; the last check keeps a repeated report from listing it twice.
void EditGameView::OnAddEntity(Tile& origin, Tile& extra, Entity& entity)
{
    const Ptr<View::TileView> root = GetTileView(origin), other = GetTileView(extra);
    const Ptr<View::EntityView> view = root ? root->GetEntityView(entity) : nullptr;
    if (view && other && !other->GetEntityView(entity)) other->AddEntityViewWithoutChangeParent(*view);
}

void EditGameView::OnUpdateEntity(Tile& tile, Entity& entity)
{
    const Ptr<View::TileView> view = GetTileView(tile);
    if (!view) return;
    view->OnUpdateEntity(entity, DrawMode::EDITOR, visibleMaxLayer);
}

Task<> EditGameView::OnDestroyEntity(Tile& tile, Entity& entity, bool)
{
    const Ptr<View::TileView> tileView = GetTileView(tile);
    const Ptr<View::EntityView> view = tileView ? tileView->GetEntityView(entity) : nullptr;
    if (!view) return Task<>::Done();
    if (view->IsRequireAdjacentUpdateOnDestroy()) SendUpdateToAdjacentEntityView(tile, entity.GetLayer());
    for (const Weak<View::TileView>& other : tileViewList) // what covers several tiles leaves them all
        if (other.IfAlive() != tileView.Get()) other->RemoveFromList(*view);
    // Comes after the other tiles have dropped the view from their lists, or those would go on
    // holding one that is destroyed.
    tileView->DestroyEntityView(*view);
    OnUpdateTile(tile);
    CalculateLayers();
    return Task<>::Done();
}

// ---- layers

/// Whatever comes or goes, nothing stays hidden.
void EditGameView::CalculateLayers()
{
    // Must be read while the set still holds the former layers. With 2, 4 and 7 in use and 4 as
    // the limit, 7 was hidden; the limit then jumps to the new top and the existing views have to
    // be refreshed. If nothing was hidden, they are right already.
    const bool hidSome = !layers.empty() && visibleMaxLayer < *layers.rbegin();
    layers.clear();
    for (const Tile* tile : Controller().Tiles())
        for (const Entity* entity : tile->Entities()) layers.insert(entity->GetLayer());
    // The set is sorted, so its last element is the topmost layer.
    visibleMaxLayer = layers.empty() ? Layer::NONE : *layers.rbegin();
    if (hidSome) UpdateAllEntities();
}

void EditGameView::ShowUpTo(Layer layer)
{
    visibleMaxLayer = layer;
    Q7NLogger::Log("<color=lime>visibleMaxLayer Changed: {0}</color>", NameOf(visibleMaxLayer));
    UpdateAllEntities();
}

void EditGameView::UpdateAllEntities()
{
    for (const Weak<View::TileView>& view : tileViewList) view->UpdateAllEntities(DrawMode::EDITOR, visibleMaxLayer);
}

void EditGameView::LayerUp()
{
    // Moves among layers in use, not by one number: with 2, 4 and 7 the limit goes from 7 to 4 and
    // then to 2, where it stops, so the lowest stays visible. An empty board has the limit NONE,
    // which is not found in the empty set.
    const auto shown = layers.find(visibleMaxLayer);
    if (GetNode().Get<EditGameViewCopyAndPasteHandler>()->AnySelected() || shown == layers.end() || shown == layers.begin()) return;
    ShowUpTo(*std::prev(shown));
}

void EditGameView::LayerDown()
{
    // The next layer in use above the limit. There is none when everything is shown, and then the
    // key does nothing.
    const auto next = layers.upper_bound(visibleMaxLayer);
    if (GetNode().Get<EditGameViewCopyAndPasteHandler>()->AnySelected() || next == layers.end()) return;
    ShowUpTo(*next);
}

// ---- what is written on tiles

void EditGameView::ShowCoordinate()
{
    for (const Weak<View::TileView>& view : tileViewList)
        if (const Ptr<View::ITileDebugView> marks = view->DebugView()) marks->ActivateCoordinateText(!marks->IsActiveCoordinateText());
}

// Writes the number and sets its visibility together, so new tiles follow the current setting as
// well. A view without marks, or without that label, is left alone.
void EditGameView::ShowIndex(const View::TileView& view) const
{
    const Ptr<View::ITileDebugView> marks = view.DebugView();
    Node* label = marks ? marks->GetSceneObject().Find("DebugText") : nullptr;
    if (!label) return;
    label->Get<Text>()->SetText(std::to_string(view.GetTile()->Index()));
    label->SetActive(indexTextIsOn);
}

void EditGameView::SetActiveOrDeActiveIndexText()
{
    indexTextIsOn = !indexTextIsOn;
    for (const Weak<View::TileView>& view : tileViewList) ShowIndex(*view);
}

// ---- a tile under the pointer

Task<> EditGameView::ShowPiecePopup()
{
    const Ptr<Tile> tile = TileAt(Input::Pointer());
    if (!tile || PopupUtility::CurrentPopupCount() > 0 || GetNode().Get<EditGameViewCopyAndPasteHandler>()->AnySelected()) co_return;
    // Held strongly across the waits below, for another level may be loaded while a popup is open.
    const Ref<Tile> edited = tile;
    // Runs after each popup, however it was closed, so the level counts as changed even if nothing
    // was altered in it. Its captures live in this coroutine, which outlasts both calls.
    const auto tell = [&](Entity& entity)
    {
        if (!HasController()) return; // the editor was left meanwhile
        Controller().OnChangeEntity(*edited, entity);
        editInspector->SetModified(true); // or it would be lost with the next level
    };
    if (const Ref<Creator> creator = Ref(edited->GetEntity<Creator>()))
    {
        co_await PopupUtility::ShowAsync<CreatorSelectionPopup>(creator);
        tell(*creator);
    }
    // A tile that has both kinds shows the two popups one after the other.
    if (const Ref<CollectColorPiece> piece = Ref(edited->GetEntity<CollectColorPiece>()))
    {
        co_await PopupUtility::ShowAsync<CollectColorPopup>(piece);
        tell(*piece);
    }
}

void EditGameView::ClearThisTile()
{
    const Ptr<Tile> tile = TileAt(Input::Pointer());
    // An empty cell makes no step, so there is nothing idle to take back.
    if (!tile || tile->Entities().empty()) return;
    DoTo(*tile, [this](Tile& cleared)
    {
        // Walks a copy, since UndoApply may change the list of the tile under the loop. The
        // references keep the entities alive until their turn.
        for (const Ref<Entity>& entity : cleared.Entities().Snapshot()) entity->UndoApply(Controller(), cleared);
    });
}

/// One of those that the board holds, if there are any: nothing else could be saved as it stands.
void EditGameView::AddMissions()
{
    std::vector<Ref<Mission>> missions = Controller().Missions();
    // Pads the list with empty slots or leaves it as it is, but does not shorten it: one mission
    // and a count of four give three free slots. It precedes the search, because resizing would
    // invalidate the iterator found there.
    missions.resize(std::max(missions.size(), size_t(Controller().Initializer().MissionCount()))); // a new level has no more than one
    const auto free = std::ranges::find_if(missions, [](const Ref<Mission>& mission) { return !mission; });
    std::vector<Ref<Mission>> choices, onBoard;
    for (const auto& [name, offered] : Controller().Initializer().Missions())
    {
        const auto isWanted = [&](const Ref<Mission>& mission) { return mission && mission->CompareTo(offered.Get()) == 0; };
        // The null check stands first, as isWanted reads the offered mission. Kinds that the board
        // already asks for are skipped, so no mission appears twice.
        if (!offered || offered->Index() == MissionIndex::NONE || std::ranges::any_of(missions, isWanted)) continue;
        // A clone, because the steps below write into its goal and the offered one is shared by
        // later calls.
        const Ref<Mission> mission = choices.emplace_back(offered->Clone());
        auto* const goal = dynamic_cast<IGoal*>(&mission->GetParameter());
        if (!goal) continue;
        goal->AutoCalculatedGoal() = true;
        // With the goal set to be counted automatically, this fills it from the tiles. GoalCount
        // below depends on it.
        mission->AfterInitialize(Controller(), Controller().Tiles());
        const auto wanted = mission->MissionEntity();
        const bool isThere = wanted && Controller().GetEntityCount(wanted->Index()) > 0; // honey counts the cells that have none
        if (isThere && goal->GoalCount() > 0) onBoard.push_back(mission);
    }
    // If nothing fits the board, one of all remaining kinds is taken, including those without a
    // goal.
    if (!onBoard.empty()) choices = onBoard;
    if (free == missions.end() || choices.empty()) return;
    *free = choices[size_t(Random::Range(0, int(choices.size())))];
    Controller().SetMissions(std::move(missions));
    editInspector->SetModified(true);
}

// ---- the cameras, and the part of the board that is seen

void EditGameView::OnUpdateCamera(Ptr<CameraGlobalSetting> setting)
{
    // The former cameras go back to the pool before the setting is looked at, so a null setting
    // simply clears them, as OnDisabled needs.
    for (const Weak<CameraView>& view : std::exchange(cameraList, {})) Pool::AbandonImmediate(view->GetNode());
    if (!setting) return;
    for (const CameraDetailParameter& camera : setting->parameter.cameraDetails)
    {
        const Ptr<CameraView> view = Pool::GetItem<CameraView>("EditorCamera", cameraParent.IfAlive());
        view->GetNode().SetScale(1);
        view->Initialize(int(cameraList.size()));
        // Both ends of the range are included, and positions are centres, so half a cell is added
        // on each side. Columns 0 to 8 at a width of 100 reach from -50 to 850, which makes 900.
        const Vector3 low = GetTilePosition(float(camera.x.min) - 0.5f, float(camera.y.min) - 0.5f),
                      high = GetTilePosition(float(camera.x.max) + 0.5f, float(camera.y.max) + 0.5f);
        view->SetRect({low.x, low.y, high.x - low.x, high.y - low.y});
        cameraList.emplace_back(view);
    }
}

void EditGameView::UpdateMiniMapArea()
{
    // While the board takes the keys for scrolling, the map replaces the palette; OnUpdate does
    // not paint then either.
    miniMapCanvas->GetNode().SetActive(board->IsActive());
    editTool->SetShown(!board->IsActive());
    const Vector2 content = board->Content().Size(), view = board->GetNode().Size(), share = board->Share();
    const Vector2 map = Vector2(float(Controller().Width()), float(Controller().Height())) * miniMapCanvas->CellSize();
    // The frame is to the map as the view is to the content, at most the whole map. A view of 1000
    // on a content of 2000 and a map of 200 give a frame of 100.
    const Vector2 frame(std::min(view.x / content.x, 1.f) * map.x, std::min(view.y / content.y, 1.f) * map.y);
    // A share from 0 to 1 becomes an offset from the middle of the map. With that frame of 100 on
    // 200, shares of 0, 0.5 and 1 give -50, 0 and 50, so the frame does not leave the map.
    miniMapCanvas->SetMiniMapArea(frame, {(share.x - 0.5f) * (map.x - frame.x), (share.y - 0.5f) * (map.y - frame.y)});
}

}
