/*
 * Places, turns and fades a marker according to the direction and type of its goal entity. This is
 * done in OnCreate, after the base class has been set up, and for each draw mode a little
 * differently. The "play" animation waits until OnInitialPushedState triggers it.
 */
#include "game/rules/treasures/CustomTreasureGoal.h"
#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// An arrow beside the tile, on the side where treasures leave.
class CustomTreasureGoalView : public TypedEntityView<CustomTreasureGoal>
{
    DESCRIBE(CustomTreasureGoalView, CustomEntityView, center, animator)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override
    {
        CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
        if (mode == Gildrake::DrawMode::GAME) ResetRenderers(SortingLayer::Game, "MaskSprite1");
        animator->Restart();

        const DrawInfo marker = DrawInfoOf(TypedEntity()->Direction());
        const bool isInPalette = mode == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT;
        // In the palette the marker is centred, since there is no tile there for it to stand
        // beside. Its angle still shows the direction.
        center->SetLocalPosition(isInPalette ? Vector3() : marker.localPosition);
        center->SetAngle(marker.angle);

        // An invisible goal is half transparent in the editor and its palette, so that it can be
        // seen and edited, and has alpha 0 in other modes. Goals of other types are opaque
        // everywhere.
        const float faint = isInPalette || mode == Gildrake::DrawMode::EDITOR ? 0.5f : 0;
        const float alpha = TypedEntity()->Type() == CustomTreasureGoal::TYPE::Invisible ? faint : 1;
        for (const Weak<Image>& image : SpriteRenderers()) image->SetColor({1, 1, 1, alpha});
    }

    void OnInitialPushedState(IPlayGameController&, const PlayPageParam&) override { animator->SetTrigger("play"); }

private:
    static constexpr float CENTER_OFFSET = 60;

    struct DrawInfo
    {
        Vector3 localPosition;
        float angle;
    };
    // The angle turns the template, which needs no turn for the default case. For RIGHT the marker
    // moves to x = 60 and turns by 90; a direction not listed goes to y = -60 unturned.
    static DrawInfo DrawInfoOf(Direction direction)
    {
        switch (direction)
        {
        case Direction::UP: return {{0, CENTER_OFFSET, 0}, -180};
        case Direction::LEFT: return {{-CENTER_OFFSET, 0, 0}, -90};
        case Direction::RIGHT: return {{CENTER_OFFSET, 0, 0}, 90};
        default: return {{0, -CENTER_OFFSET, 0}, 0}; // as its template has it
        }
    }

    Weak<Node> center;
    Animator animator{"play"};
};

REGISTER(CustomTreasureGoalView)

}
