// The cannon and its ball.

#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/levels/Trophies.h"
#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/StackedView.h"
#include "game/views/effects/LineHandlers.h"

namespace Custom
{

// Used twice: the ball stays hidden for this long, and FireAnimDelay reports the same time to
// whoever asks the view.
static constexpr float CannonWindUp = 0.33f; // from the trigger until the ball leaves

class CannonBallEffectHandler : public Component
{
    DESCRIBE(CannonBallEffectHandler, Component, ball)

public:
    Task<> SetCannonballEffect(float angle, Vector3 dest, float duration)
    {
        ball->SetActive(false); // not the effect itself, which would go back to its pool
        GetNode().SetAngle(angle);
        co_await Frame.Delay(CannonWindUp, WhileEnabled());
        ball->SetActive(true);
        // The flight's duration starts only after the wind-up, so a flight of 2.1 seconds ends
        // about 2.43 seconds after the call.
        flight = MoveTo(GetNode(), dest, duration);
    }

private:
    // Stops the movement with the effect, or a pooled node could still be pulled along when it is
    // used again.
    void OnDisabled() override { flight.Stop(); }

    Weak<Node> ball;
    AnimationSlot flight;
};

/// Counts the pieces as they arrive, which is later than its entity does, and fires with the last.
class CustomDirectionClearBlockerPieceView : public StackedViewOf<CustomDirectionClearBlockerPiece>, public IFiringView
{
    DESCRIBE(CustomDirectionClearBlockerPieceView, StackedView, durabilityText, orderText, rotateRoot, missionTargetUI, entityRenderer,
             missionTargetIconRenderer, bulletStartTransform, canonAnimator, missionUIAnimator, missionUIParents)

public:
    struct MissionUIParent
    {
        DESCRIBE_RECORD(MissionUIParent, direction, parent)
        Direction direction = Direction::UP;
        Weak<Node> parent;
    };

    float FireAnimDelay() const override { return CannonWindUp; }

    // On the board only the texts are refreshed. displayCount is left alone, because the entity
    // may already have counted pieces that are still on their way.
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        StackedView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        if (IsPlacement()) Draw(&tile, visibleMaxLayer); // the wheel turns it in the palette too
        else Redraw();
    }

    // Say three pieces are collected at once and the entity is already at 0. The arrivals bring
    // displayCount to 2, 1 and 0; the first two only change the number, and the third fires. While
    // the entity still needs more, each arrival plays the small move instead.
    Task<> OnCollectEntity(Tile&, Entity&, Tile&, int) override
    {
        --displayCount;
        Redraw();
        SimpleSound::Play("cannon_fire");
        EffectHandler::CreateEffect("CustomDirectionClearBlockerPieceMoveEff", durabilityText->GetNode());
        if (TypedEntity()->Durability() >= 1) Play("move", "UIMove");
        else if (displayCount <= 0)
        {
            FireBullet();
            Play("play", "UIPlay");
        }
        return Task<>::Done();
    }

    // Keeps the removal's task open for one second and plays nothing itself, since the shot is
    // started by OnCollectEntity.
    Task<> OnDestroyEntity(IGameView&, bool) override { co_await Frame.Delay(1, WhileInUse()); }

private:
    // The ball flies 30 tiles of 80 units, which is 2400 units, in 30 * 0.07 = 2.1 seconds.
    static constexpr float BulletDistance = 30, DurationPerTile = 0.07f, OffsetPerTile = 80;

    // What a direction means for the drawing: the angle turns counterclockwise from up, the name
    // completes the badge's triggers, and the step is one tile's direction of flight.
    struct Aim
    {
        float angle = 0;
        std::string_view name; // none for a slanting cannon
        Vector2 step;
    };
    Aim GetAim() const
    {
        switch (TypedEntity()->Direction())
        {
        case Direction::DOWN: return {180, "Down", {0, -1}};
        case Direction::LEFT: return {90, "Left", {-1, 0}};
        case Direction::UP: return {0, "Up", {0, 1}};
        case Direction::RIGHT: return {-90, "Right", {1, 0}};
        default: return {};
        }
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        const CustomDirectionClearBlockerPiece& cannon = *TypedEntity();
        entityRoot->SetLocalPosition(Middle());
        entityRoot->SetScale(IsPlacement() ? 0.5f : 1);
        const char letter = CustomColorIndex::ColorIndexToChar(cannon.Color(), 'm');
        entityRenderer->SetSprite(fmt::format("direction_clear_blocker_piece_{0}", letter));
        missionTargetIconRenderer->SetSprite(letter == 'y' && YellowIsTrophies()
                                                 ? "direction_clear_blocker_piece_icon_y_marsh"
                                                 : fmt::format("direction_clear_blocker_piece_icon_{0}", letter));
        // The count is taken from the entity here, and on the board only arrivals lower it
        // afterwards. It has to be set before Redraw, which prints it.
        displayCount = cannon.Durability();
        RotateCanon();
        canonAnimator->SetTrigger("idle");
        missionUIAnimator->SetTrigger("UIIdle");
        Redraw();
    }

    void RotateCanon()
    {
        rotateRoot->SetAngle(GetAim().angle);
        // The badge moves to the anchor listed for the cannon's direction, or to the origin when
        // the template lists none.
        const auto anchor = std::ranges::find(missionUIParents, TypedEntity()->Direction(), &MissionUIParent::direction);
        missionTargetUI->SetLocalPosition(anchor != missionUIParents.end() ? anchor->parent->LocalPosition() : Vector3());
    }

    void Redraw()
    {
        if (IsMission()) return;
        const bool isEdited = DrawMode() == Gildrake::DrawMode::EDITOR;
        // In the editor the durability changes without any piece arriving, so the entity's own
        // number is shown there; elsewhere it is the count of arrivals.
        durabilityText->SetText(std::to_string(isEdited ? TypedEntity()->Durability() : displayCount));
        orderText->GetNode().SetActive(isEdited);
        orderText->SetText(fmt::format("P:{0}", TypedEntity()->Order()));
    }

    void Play(std::string_view cannonTrigger, std::string_view badgeTrigger)
    {
        canonAnimator->SetTrigger(cannonTrigger);
        // The two parts are joined into one trigger: "UIMove" and "Left" give "UIMoveLeft".
        // Without a name only the cannon is animated.
        if (const Aim aim = GetAim(); !aim.name.empty()) missionUIAnimator->SetTrigger(fmt::format("{}{}", badgeTrigger, aim.name));
    }

    void FireBullet()
    {
        SimpleSound::Play("cannon_hit");
        const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("cannonBallEff", bulletStartTransform->Position());
        const Aim aim = GetAim();
        // The effect may be missing or lack the handler, and then only the sound is left. A cannon
        // that faces left sends the ball to 2400 units left of the view's own position. The flight
        // is started without being awaited, so collecting does not wait for it.
        if (auto* ball = effect ? effect->GetNode().Get<CannonBallEffectHandler>() : nullptr)
            ball->SetCannonballEffect(aim.angle, GetNode().Position() + Vector3(aim.step * (BulletDistance * OffsetPerTile)),
                                      BulletDistance * DurationPerTile)
                .Start();
    }

    Weak<Text> durabilityText, orderText;
    Weak<Node> rotateRoot, missionTargetUI, bulletStartTransform;
    Weak<Image> entityRenderer, missionTargetIconRenderer;
    Animator canonAnimator{"idle", "move", "play"};
    // Each name that GetAim gives needs both its UIMove and its UIPlay trigger in this list, as
    // Play builds them from text.
    Animator missionUIAnimator{"UIIdle",     "UIMoveDown", "UIMoveLeft", "UIMoveUp",   "UIMoveRight",
                               "UIPlayDown", "UIPlayLeft", "UIPlayUp",   "UIPlayRight"};
    std::vector<MissionUIParent> missionUIParents; // where the badge sits, for each direction
    int displayCount = 0;
};

REGISTER(CannonBallEffectHandler)
REGISTER(CustomDirectionClearBlockerPieceView)

}
