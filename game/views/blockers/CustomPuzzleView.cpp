/*
 * Draws a puzzle piece by looking up its size in a small table of pictures, and flies it to its
 * goal when it is achieved. Drawing moves the picture from the origin tile to the middle of the
 * area it covers, and the flight takes that offset back. Drawing also sets the animator to "off",
 * which undoes the "on" of a flight.
 */
#include "engine/text/Text.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/blockers/Puzzle.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A rainbow marshmallow: one picture for each size. It flies to its goal as it lay on the board, and shrinks to one tile on the way.
class CustomPuzzleView : public BlockerView
{
    DESCRIBE(CustomPuzzleView, BlockerView, spriteRenderer, debugSize, animator)

public:
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override
    {
        const auto* puzzle = removedEntity->As<Puzzle>();
        if (!puzzle || !Assertion::Check(tile && view.GetTileView(*tile), "(CustomPuzzleView.OnAchieveMission) tileView is null"))
            return Task<>::Done();

        Node& node = GetNode();
        // The piece's own tile, which may differ from the one passed in. Draw's offset is measured
        // from it, so starting elsewhere would make the picture jump.
        const Tile& origin = *Ptr(view.Controller()->GetTile(puzzle->X(), puzzle->Y()));
        // The small random depth keeps pieces that fly together from lying in the same plane.
        node.SetPosition(view.GetTileView(origin)->GetNode().Position() + Vector3(0, 0, Random::Range(-1.f, 1.f)));
        animator->SetTrigger("on");
        const GameParametersManager& times = GameParameters();
        const float seconds = times.puzzleMoveSecond;
        // It first grows in place, then moves, shrinks and centres together, so the whole takes
        // twice the given seconds. The last scale is one over the longer side: a 4 by 2 piece ends
        // at 0.25.
        return Sequence::Make()
            .Append(ScaleTo(node, 1.3f, seconds).SetEase(EaseKind::OutBack))
            .Append(MoveTo(node, goalPosition, seconds).SetEase(times.puzzleMoveEasing))
            .Join(ScaleTo(node, 1 / float(std::max(puzzle->Width(), puzzle->Height())), seconds).SetEase(times.puzzleScaleEasing))
            .Join(MoveLocalTo(*entityRoot, {}, seconds))
            .SetTarget(node)
            .Ended();
    }

private:
    struct DrawInfo
    {
        int width, height;
        std::string_view spriteName;
        float rotation;
    };
    // The picture names give the height first. A lying piece uses the standing picture turned by
    // -90 degrees, so 2 wide by 1 high takes "puzzle_2x1".
    static constexpr DrawInfo DrawInfos[] = {{1, 1, "puzzle_1x1", 0}, {1, 2, "puzzle_2x1", 0},   {2, 1, "puzzle_2x1", -90},
                                             {2, 4, "puzzle_4x2", 0}, {4, 2, "puzzle_4x2", -90}, {2, 2, "puzzle_2x2", 0},
                                             {3, 3, "puzzle_3x3", 0}};

    bool ShowsIcon() const override { return IsPlacement(); }

    // May return null after the check has reported it, so both callers test the result.
    const IRect* Rect() const
    {
        const IRect* rect = GetEntity()->As<IRect>();
        Assertion::Check(rect, "(CustomPuzzleView.Initialize) Entity is not IRect");
        return rect;
    }

    void DrawIcon() override
    {
        debugSize->GetNode().SetActive(DrawMode() == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT);
        if (const IRect* rect = Rect()) debugSize->SetText(fmt::format("{0}{1}", rect->Width(), rect->Height()));
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        animator->SetTrigger("off");
        const IRect* rect = Rect();
        // A size that is not in the table leaves the picture, angle and offset as they were.
        for (const DrawInfo& info : DrawInfos)
            if (rect && info.width == rect->Width() && info.height == rect->Height())
            {
                spriteRenderer->SetSprite(info.spriteName);
                spriteRenderer->GetNode().SetAngle(info.rotation);
                entityRoot->SetLocalPosition(GetHalfTileSize() * Vector2(float(info.width - 1), float(info.height - 1)));
            }
    }

    Weak<Image> spriteRenderer;
    Weak<Text> debugSize;
    Animator animator{"on", "off"};
};

REGISTER(CustomPuzzleView)

}
