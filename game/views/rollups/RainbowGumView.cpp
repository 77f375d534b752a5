/*
 * Draws and animates one tile of a straight jelly strip. A hit travels from tile to tile against
 * the strip's direction: each tile starts its own slide, hits its neighbour on the input side, and
 * waits for both. The BEGIN tile ends the chain by shrinking its middle part. Redraw then puts the
 * parts back in place and shows those that fit the entity's new type, so it must not run while a
 * slide is still going.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/views/pieces/CustomEntitySubView.h"
#include "match3/model/EditorLogger.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A straight strip of jelly. With each hit its roll pulls it in by a tile.
class RainbowGumView : public CustomEntitySubView<CustomRollUp>
{
    DESCRIBE(RainbowGumView, CustomEntitySubViewBase, middle, end, begin, single, controller, center, initialDrawInfos)

public:
    struct InitialDrawInfo
    {
        DESCRIBE_RECORD(InitialDrawInfo, renderer, spriteOnNormal, spriteOnHard)
        Weak<Image> renderer;
        Ref<Sprite> spriteOnNormal, spriteOnHard;
    };

    void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ptr<IEntityMoveStrategy> moveStrategy) override
    {
        CustomEntitySubView::OnCreate(tile, entity, mode, visibleMaxLayer, moveStrategy);
        // The sprites are chosen once, at creation. A later change of the entity's kind would not
        // swap them.
        for (const InitialDrawInfo& info : initialDrawInfos) info.renderer->SetSprite(IsHard() ? info.spriteOnHard : info.spriteOnNormal);
        // Sets a known direction first, since Redraw can return early or meet a pair of directions
        // that leaves the turn as it was.
        Turn(0, 1);
        Redraw();
    }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        CustomEntitySubView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // In a game the new state waits for the 0.2 seconds of rolling, or the parts would jump
        // before the hit has been seen. Elsewhere it is drawn at once.
        if (DrawMode() == Gildrake::DrawMode::GAME) RedrawAfterRolling().Start();
        else Redraw();
    }

    /// The hit goes from the end to the roll, and each tile on the way slides onto the one before it.
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override
    {
        if (isPassingOn) co_return; // a strip that runs in a ring
        // Taken before the first wait, so that the end of this method can tell whether the view
        // was given up in the meantime.
        const Cancellation::Token inUse = WhileInUse();
        const CustomRollUp& strip = *TypedEntity();
        SimpleSound::Play("piano_crash", false, 0.3f, 0.5f);
        if (strip.Type() == PathType::SINGLE)
        {
            if (!strip.isChange && IsHard()) ShowEffect("CrashRollUpHard");
            else if (!strip.isChange && strip.Is(CustomRollUp::EntityType::Normal)) ShowEffect("CrashRollUp");
        }
        else if (strip.Type() == PathType::BEGIN) co_await ScaleTo(*middle, {0, 1, 1}, RollSeconds).Ended();
        else
        {
            // The slide starts before the hit is passed on, so the tiles of the strip move
            // together rather than one after the other.
            Tween& slide = MoveLocalTo(*center, GetLocalPositionByDirection(strip.Input()), RollSeconds);
            sliding = slide;
            // Asked for now, because the slide may be over by the time the neighbours have
            // finished.
            const Task<> slid = slide.Ended();
            co_await PassOn(view, tile.Neighbour(strip.Input()), entity.GetLayer(), hitType);
            co_await slid;
        }
        if (!inUse.IsCancelled()) Redraw();
    }

private:
    static constexpr float RollSeconds = 0.2f;

    bool IsHard() const { return TypedEntity()->Is(CustomRollUp::EntityType::Regenerate); }

    Task<> PassOn(PlayGameView& view, Tile* before, Layer layer, HitType hitType)
    {
        // At the board's edge, or where the neighbour has nothing on this layer, the chain ends
        // here.
        Entity* next = before ? before->GetEntity(layer) : nullptr;
        if (!next) return Task<>::Done();
        isPassingOn = true;
        Task<> rolled = view.OnHitEntity(*before, *next, hitType);
        // The flag is up only during the call itself. A hit that comes back round within it is
        // stopped in OnHit, while later hits are let through.
        isPassingOn = false;
        return rolled;
    }

    Task<> RedrawAfterRolling()
    {
        co_await Frame.Delay(RollSeconds, WhileInUse());
        Redraw();
    }

    void Redraw()
    {
        const Ptr<CustomRollUp> strip = TypedEntity();
        if (!strip || !GetNode().IsActiveSelf() || sliding.IsRunning()) return; // its hit draws it when it has slid
        // Undoes what a hit has moved: the strip returns to its tile and the middle to its full
        // width.
        center->SetLocalPosition({});
        middle->SetScale(1);

        const PathType type = strip->Type();
        begin->SetActive(type == PathType::BEGIN);
        single->SetActive(type == PathType::SINGLE);
        end->SetActive(type == PathType::END);
        middle->SetActive(type == PathType::MIDDLE);
        // The roll is seen on BEGIN and SINGLE, and also when the type is NONE.
        controller->SetActive(type != PathType::END && type != PathType::MIDDLE);
        if (strip->Input() == Direction::NONE || strip->Output() == Direction::NONE) Turn(0, 1);
        else SetMirror(strip->Input(), strip->Output());
    }

    /// It is drawn from left to right.
    void SetMirror(Direction input, Direction output)
    {
        // Turning by 180 degrees also puts the top below, so the scale of -1 flips it back up.
        // Pairs that form a corner match nothing and keep the turn they had.
        if (input == Direction::LEFT && output == Direction::RIGHT) Turn(0, 1);
        else if (input == Direction::RIGHT && output == Direction::LEFT) Turn(180, -1);
        else if (input == Direction::UP && output == Direction::DOWN) Turn(-90, 1);
        else if (input == Direction::DOWN && output == Direction::UP) Turn(90, 1);
        else if (EditorLogger::EnableLogWarning()) Q7NLogger::LogWarning("Direction Not Found: {0}, {1}", NameOf(input), NameOf(output));
    }

    void Turn(float angle, float scaleY)
    {
        center->SetScale({1, scaleY, 1});
        center->SetAngle(angle);
    }

    static Vector3 GetLocalPositionByDirection(Direction direction)
    {
        // Half a tile doubled is one whole step, so an input of LEFT moves the strip by -tile.x,
        // onto its neighbour.
        const Vector2 tile = CustomEntityView::GetHalfTileSize() * 2;
        if (direction == Direction::DOWN || direction == Direction::UP) return {0, direction == Direction::UP ? tile.y : -tile.y, 0};
        return {direction == Direction::LEFT ? -tile.x : tile.x, 0, 0};
    }

    Weak<Node> middle, end, begin, single;
    Weak<Node> controller; // the roll
    Weak<Node> center; // the strip, which is turned and moved
    std::vector<InitialDrawInfo> initialDrawInfos;
    AnimationSlot sliding;
    bool isPassingOn = false;
};

REGISTER(RainbowGumView)

}
