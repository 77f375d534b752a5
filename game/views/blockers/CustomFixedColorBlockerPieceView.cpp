/*
 * Draws a blocker as one sprite chosen by its entity's colour, and breaks it with an effect chosen
 * by the same colour. The colour is read from the entity each time and not stored, so a redraw is
 * enough to follow a change.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/CrashEffectHandler.h"

namespace Custom
{

/// A biscuit, iced in its colour.
class CustomFixedColorBlockerPieceView : public BlockerView
{
    DESCRIBE(CustomFixedColorBlockerPieceView, BlockerView, sprite)

public:
    bool HasAchieveAnimation() const override { return false; }

    /// A random one gets its colour after it was drawn first.
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // Draw uses neither argument; it is called again only to pick the sprite for the present
        // colour.
        Draw(tile, visibleMaxLayer);
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // A hit never touches the sprite, as there are no stages in between.
        CrashEffectHandler::Create("CrashFixedColorBlocker", GetEntity()->GetColor().Value(), GetNode().Position());
        SimpleSound::Play("destroy_biscuit");
        return Task<>::Done();
    }

private:
    bool ShowsIcon() const override { return DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT; }
    void Draw(Ptr<Tile>, Layer) override
    {
        sprite->SetSprite(fmt::format("Biscuit_{}", CustomColorIndex::ColorIndexToChar(GetEntity()->GetColor(), 'm')));
    }

    Weak<Image> sprite;
};

REGISTER(CustomFixedColorBlockerPieceView)

}
