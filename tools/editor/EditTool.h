#pragma once

#include "engine/physics/Collider.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "match3/view/EntityView.h"

namespace Custom
{

/// What lies under the pointer on the board or in the palette.
struct RaycastUtility
{
    static constexpr std::string_view Tiles = "TileView", Tools = "ToolView";

    /// Null also when the place is outside of this node.
    static Collider* GetRaycastHit(std::string_view layer, Vector2 screen, const Node& within);
    /// For a press: no menu or popup lies over the place.
    static bool IsOnTop(Vector2 screen, const Node& node);
};

/// The palette: everything that can be put on a board, at one sight. Pieces are painted with the one that is marked.
class EditTool final : public Component
{
    DESCRIBE(EditTool, Component, content, entries, selectObj)

public:
    void Initialize(IGameController& controller);

    /// Null when the mark was taken off by a click on it. The right button and the back key take it off too, and tell nobody.
    Event<Ptr<Entity>> OnSelectEntity;

    Ptr<View::EntityView> GetCurrentEntityView() const { return currentEntityView; }
    Ptr<Entity> Selected() const { return currentEntityView ? currentEntityView->GetEntity() : nullptr; }
    const std::vector<Weak<View::EntityView>>& Tools() const { return tools; }
    Ptr<View::EntityView> At(Vector2 screen) const;

    void SetShown(bool value) { content->SetActive(value); } // the small map needs its place

    void SelectEntity(View::EntityView& selected);
    void UnSelectEntity();

protected:
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void CreateForPlacementEntities(IGameController& controller);
    void ToggleEntity(View::EntityView& selected);

    Weak<Node> content, entries, selectObj; // the entries as large as on the board, and their node made small
    Weak<View::EntityView> currentEntityView;
    std::vector<Weak<View::EntityView>> tools;
};

}
