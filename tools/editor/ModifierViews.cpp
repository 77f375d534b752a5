// How the palette shows what changes a tile instead of standing on it.
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "match3/model/TileModifiers.h"
#include "match3/view/EntityView.h"

namespace Custom
{

namespace
{

// Draws tile modifiers as coloured backgrounds or labels and describes them in words. Each
// OnCreate first lets EntityView set itself up, then paints from what the entity holds at that
// moment. The views for tiles and drop directions show their background only in the placement mode
// and stop early otherwise. GetDisplayText is separate from the drawing and reads the entity again
// when it is asked.
class TileModifierView final : public View::EntityView
{
    DESCRIBE(TileModifierView, View::EntityView, background, nameLabel)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> strategy) override
    {
        // Must come before the painting. It also takes the strategy by move, so nothing below may
        // use that argument.
        EntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(strategy));
        const auto* modifier = entity.As<TileModifier>();
        // Visible but closed to pieces is the one combination without a colour or label below, so
        // its background stays off even in the placement mode.
        const bool isWall = modifier->Visible() && !modifier->CanPassPiece(); // which no palette has
        background->GetNode().SetActive(mode == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT && !isWall);
        if (!background->GetNode().IsActiveSelf()) return;
        // With walls already gone, visible alone means the basic tile, in black. Of the invisible
        // ones, green lets pieces pass and red stops them; the label makes the same choice.
        background->SetColor(modifier->Visible() ? Color(0, 0, 0) : modifier->CanPassPiece() ? Color(0, 1, 0) : Color(1, 0, 0));
        nameLabel->SetText(modifier->Visible() ? "Basic Tile" : modifier->CanPassPiece() ? "Invisible Tile" : "Invisible\nObstacle Tile");
    }
    std::string GetDisplayText() const override
    {
        const auto* modifier = GetEntity()->As<TileModifier>();
        const auto word = [](bool value) { return value ? "True" : "False"; };
        return fmt::format("TileModifier\n - Visible : {}\n - CanPass : {}\n", word(modifier->Visible()), word(modifier->CanPassPiece()));
    }

private:
    Weak<Image> background;
    Weak<Text> nameLabel;
};

class DropDirectionModifierView final : public View::EntityView
{
    DESCRIBE(DropDirectionModifierView, View::EntityView, background)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> strategy) override
    {
        // Built on the first call and shared by all views of this class.
        static const std::map<Direction, Color> directionColors{{Direction::DOWN, {1, 0, 0}},
                                                                {Direction::LEFT, {1, 0.92156863f, 0.015686275f}},
                                                                {Direction::UP, {0, 1, 0}},
                                                                {Direction::RIGHT, {0, 0, 1}}};
        EntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(strategy));
        background->GetNode().SetActive(mode == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT);
        if (!background->GetNode().IsActiveSelf()) return;
        const Direction direction = entity.As<DropDirectionModifier>()->DropDirection();
        // Turns by 45 degrees for each step of the enum's number, so number 2 gives -90.
        // Renumbering Direction would turn the pictures.
        background->GetNode().SetAngle(-45.f * float(direction));
        // A direction outside the map is still turned, but keeps the colour the image had and
        // leaves a warning in the log.
        if (const auto color = directionColors.find(direction); color != directionColors.end()) background->SetColor(color->second);
        else Q7NLogger::LogWarning("{} has no colour", NameOf(direction));
    }
    std::string GetDisplayText() const override
    {
        // A view without an entity, or with one of another type, gives an empty text.
        const auto* modifier = GetEntity() ? GetEntity()->As<DropDirectionModifier>() : nullptr;
        if (!modifier) return "";
        return fmt::format("{0}\n피스가 떨어지는 방향을 설정합니다 \nDirection: {1}\nPieces fall this way.", NameOf(modifier->Index()),
                           NameOf(modifier->DropDirection()));
    }

private:
    Weak<Image> background;
};

class ErasePieceModifierView final : public View::EntityView
{
    DESCRIBE(ErasePieceModifierView, View::EntityView)

public:
    std::string GetDisplayText() const override { return "Erase Pieces"; }
};

class CommentModifierView final : public View::EntityView
{
    DESCRIBE(CommentModifierView, View::EntityView, commentText)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> strategy) override
    {
        EntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(strategy));
        // Copied once, at creation, so a comment edited later shows only after OnCreate runs
        // again. There is no test of the mode, unlike in the two views with a background.
        commentText->SetText(entity.As<CommentModifier>()->Comment());
    }

private:
    Weak<Text> commentText;
};

}

// The classes sit in an unnamed namespace and cannot be named from other files, so they have to be
// registered in this one.
REGISTER(TileModifierView)
REGISTER(DropDirectionModifierView)
REGISTER(ErasePieceModifierView)
REGISTER(CommentModifierView)

}
