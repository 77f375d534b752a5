/*
 * Lays out the pieces that can be placed as a palette and lets a press pick one of them.
 * Initialize clears the former palette, builds the views and starts with none chosen; OnUpdate
 * turns new touches into a choice, which ToggleEntity reports through OnSelectEntity. The chosen
 * view and the marker on it, selectObj, change together in SelectEntity and UnSelectEntity.
 */
#include "tools/editor/EditTool.h"

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Template.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(EditTool)

Collider* RaycastUtility::GetRaycastHit(std::string_view layer, Vector2 screen, const Node& within)
{
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const Vector3 place = camera->ScreenToPlane(screen);
    // Without the bounds check, a collider of the same layer outside the node could answer.
    return within.ContainsWorld(place) ? Physics2D::At(place, Layers::Mask({layer})) : nullptr;
}

bool RaycastUtility::IsOnTop(Vector2 screen, const Node& node)
{
    const Node* top = Pointers::Top(screen);
    return top && top->IsBelow(node);
}

void EditTool::Initialize(IGameController& controller)
{
    // Clears what an earlier call has built, so that initializing again does not double the
    // palette.
    OnDisabled();
    CreateForPlacementEntities(controller);
    UnSelectEntity();
}

/// In the order of the game's list, as large as the palette has room for all. Blanks are left out: they suit another width.
void EditTool::CreateForPlacementEntities(IGameController& controller)
{
    std::vector<Ref<Entity>> entities = controller.Initializer().ForPlacementEntities();
    std::erase_if(entities, [](const Ref<Entity>& entity) { return entity->Index() == EntityIndex::BLANK_MODIFIER; });
    const Vector2 area = content->Size();
    // Columns are added until the rows fit. With 30 entities in 300 by 400, 4 columns need 8 rows
    // of 75, which is 600; 5 need 6 rows of 60, which is 360, and that fits. The content must have
    // a positive height by now, or the loop finds no end.
    int columns = 1;
    const auto cell = [&] { return area.x / float(columns); };
    while (std::ceil(float(entities.size()) / float(columns)) * cell() > area.y) ++columns;

    const float scale = cell() / (controller.Initializer().TileWidth() + 8);
    entries->SetScale(scale);
    for (int i = 0; i < int(entities.size()); ++i)
    {
        Entity& entity = *entities[size_t(i)];
        const Ptr<View::EntityView> view =
            Template::Exists(entity.PrefabName()) ? Pool::GetItem<View::EntityView>(entity.PrefabName()) : nullptr;
        if (!view)
        {
            if (EditorLogger::EnableLogError()) EditorLogger::LogError("PREFAB NOT FOUND: " + entity.PrefabName());
            // The cell stays empty, as places follow from i and not from the number of tools made.
            continue;
        }
        view->GetNode().SetParent(entries.IfAlive(), false);
        view->OnCreate(nullptr, entity, DrawMode::EDITOR_FOR_PLACEMENT, Layer::END, nullptr);
        const Vector2 place((float(i % columns) + 0.5f) * cell(), (float(i / columns) + 0.5f) * cell());
        // Measured from the centre with y upwards, and divided by the scale that entries applies
        // again. In that example i = 6 is column 1, row 1: place (90, 90) becomes (-60, 110)
        // before the division.
        view->GetNode().SetLocalPosition(Vector3(place.x - area.x / 2, area.y / 2 - place.y) / scale);
        view->GetNode().SetScale(1);
        tools.emplace_back(view);
    }
}

void EditTool::OnDisabled()
{
    UnSelectEntity();
    // The marker may hang below a chosen view and would be destroyed with it, so it is taken back
    // first.
    if (selectObj) selectObj->SetParent(GetNode(), false);
    for (const Weak<View::EntityView>& view : std::exchange(tools, {}))
        if (view) view->DestroySelf();
}

Ptr<View::EntityView> EditTool::At(Vector2 screen) const
{
    const Collider* hit = RaycastUtility::GetRaycastHit(RaycastUtility::Tools, screen, GetNode());
    return hit ? hit->GetNode().Get<View::EntityView>() : nullptr;
}

void EditTool::OnUpdate()
{
    // A copy, so listeners called from the loop cannot disturb it.
    for (const Touch& touch : std::vector(Input::Touches()))
    {
        const Ptr<View::EntityView> tool = touch.phase == Touch::Phase::Began ? At(touch.position) : nullptr;
        if (!tool || !RaycastUtility::IsOnTop(touch.position, GetNode())) continue;
        // Ids below -1 do not pick a tool but drop the current choice.
        if (touch.id >= -1) ToggleEntity(*tool);
        else UnSelectEntity();
    }
}

void EditTool::ToggleEntity(View::EntityView& selected)
{
    if (currentEntityView.IfAlive() == &selected)
    {
        UnSelectEntity();
        OnSelectEntity(nullptr);
        return;
    }
    SelectEntity(selected);
    OnSelectEntity(selected.GetEntity());
}

void EditTool::SelectEntity(View::EntityView& selected)
{
    currentEntityView = &selected;
    selectObj->SetParent(selected.GetNode(), false);
    selectObj->SetLocalPosition({});
    selectObj->SetActive(true);
}

void EditTool::UnSelectEntity()
{
    currentEntityView = nullptr;
    if (selectObj) selectObj->SetActive(false);
}

}
