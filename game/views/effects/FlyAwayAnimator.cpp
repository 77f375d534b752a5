/*
 * Flies one piece from its tile to a goal that may move or change on the way. Animate creates the
 * flyer, launches it and then calls Step once for each tick of the level's clock, until the dive
 * arrives. Step leads from the swing to homing and on to the dive, and a new goal sends it back to
 * homing from any stage. Angle, speed and the last known place of the goal are shared by all
 * stages. Crash only reports the arrival; the flyer itself is released by FadeTrail once the trail
 * has had its time.
 */
#include "game/views/effects/FlyAwayAnimator.h"

#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/abilities/FlyAwayAttackData.h"
#include "match3/model/IGameInitializer.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

// In degrees. HomingLimit serves twice: as the turn at which homing gives up, and as a first least
// difference that no real one can exceed, since two angles between -180 and 180 differ by 360 at
// most.
static constexpr float SwingAngle = 135, HomingLimit = 540, OnCourse = 20;

// Brings an angle into -180 to 180: 270 becomes -90, and 405 becomes 45.
static float Normalized(float degrees) { return std::remainder(degrees, 360.f); }
static Vector2 Heading(float degrees) { return {std::cos(degrees * Pi / 180), std::sin(degrees * Pi / 180)}; }
static float AngleOf(Vector2 direction) { return std::atan2(direction.y, direction.x) * 180 / Pi; }

Task<> FlyAwayAnimator::Animate(PlayGameView& view, FlyAwayAttackData& attackData)
{
    const Ref<IPlayGameController> controller(view.Controller());
    const Cancellation::Token levelToken = controller->CancellationToken();
    if (const auto* ability = dynamic_cast<CustomDynamicFlyAwayAbility*>(attackData.GetAbility())) flyMode = ability->FlyAwayMode();
    speed = GameParameters().flyAwaySpeed;
    angleSpeed = GameParameters().flyAwayAngleSpeed;
    Guard([&] { CreateFlyer(view, attackData); });
    if (!flying)
    {
        Q7NLogger::LogError("(Animate) flyingEntityView is null!");
        co_return;
    }
    const Ref<Tile> start(attackData.StartTile());
    {
        // The hold ends with this block, so it covers both the preparation and the launch, and
        // also the early return between them.
        const TileHold hold = start->HoldDrop();
        co_await Flyer().InitializeAbilityView(levelToken);
        if (!IsFlying()) co_return;
        SetTarget(view, attackData);
        // SetTarget has just raised this flag. Left up, it would make the first Step go straight
        // to homing and skip the swing.
        hasNewTarget = false;
        angle = flyMode == FlyMode::TurnOnRocket ? 90 : 45;
        FlyerNode().SetAngle(angle);
        ChooseSwing(*start);
        co_await Flyer().AnimateOnLaunching(levelToken);
    }
    if (levelToken.IsCancelled()) Crash();
    // A cancelled level has already had its crash above, so only the view is left to release; no
    // trail is shown or faded.
    if (!IsFlying() || levelToken.IsCancelled()) co_return DestroySelf();

    SimpleSound::Play("rocket_fire");
    Flyer().ShowTrail();
    BeginSwing();
    Clock& clock = controller->GetClock();
    while (Step(clock.Delta))
    {
        co_await clock.Next(levelToken);
        if (!IsFlying()) co_return;
    }
    Crash();
    FadeTrail(levelToken).Start();
}

void FlyAwayAnimator::Crash()
{
    if (!IsFlying()) return;
    SimpleSound::Play("rocket_crash", false, 0.1f);
    Flyer().OnArriveTarget(FlyerNode());
}

void FlyAwayAnimator::CreateFlyer(PlayGameView& view, const FlyAwayAttackData& attackData)
{
    Ref<Entity> piece;
    if (flyMode == FlyMode::TurnOnRocket) piece = New<CustomTurnOnPiece>(CustomTurnOnPiece::Type::Rocket, 0);
    else
    {
        const auto& templates = view.Controller()->Initializer().EntityTemplates();
        const auto found = templates.find(EntityIndex::FLY_AWAY_PIECE);
        if (found != templates.end()) piece = found->second->Clone();
        auto* const flyAway = dynamic_cast<CustomFlyAwayPiece*>(piece.Get());
        if (!flyAway) throw std::invalid_argument("Cannot Find CustomFlyAwayPiece");
        // The clone carries the ability of this attack, not whatever its template had.
        flyAway->SetOnReceiveAbility(Ref<Ability>(attackData.GetAbility()));
    }
    const Ptr<View::EntityView> made = View::ViewFactory::CreateEntityView(view.Controller(), nullptr, *piece);
    if (!made) return;
    // Stored before its type is checked, so that DestroySelf has something to release when the
    // view turns out not to be a flyer.
    flying.emplace(made, piece);
    if (!dynamic_cast<IFlyAwayAnimatorView*>(made.Get())) return DestroySelf();
    made->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
    made->Transform().SetParent(view.GetCameraOffset(), false);
    made->Transform().SetLocalPosition(view.GetTilePosition(*Ptr<Tile>(attackData.StartTile())));
}

// ---- the goal

void FlyAwayAnimator::OnChangeTarget(PlayGameView& view, FlyAwayAttackData& attackData) { SetTarget(view, attackData); }

/// An entity is followed wherever it goes. Of one that covers several tiles, the flight goes to the tile.
void FlyAwayAnimator::SetTarget(PlayGameView& view, const FlyAwayAttackData& attackData)
{
    const Ptr<View::TileView> tileView = attackData.TargetTile() ? view.GetTileView(*attackData.TargetTile()) : nullptr;
    const Entity* const entity = attackData.TargetEntity();
    const bool isFollowed = entity && !entity->As<IRect>();
    const Ptr<View::EntityView> entityView = tileView && isFollowed ? tileView->GetEntityView(*entity) : nullptr;
    if (isFollowed && !entityView && ::Define::IsTesting())
        Q7NLogger::Log("Fail to Find TargetEntity : ({0},{1})", attackData.StartTile()->X(), attackData.StartTile()->Y());
    // The view of the entity comes first, then the tile, then nothing. With nothing, ToTarget
    // keeps to the last place it knew.
    target = entityView ? &entityView->Transform() : tileView ? &tileView->GetNode() : nullptr;
    hasNewTarget = true;
}

Vector2 FlyAwayAnimator::ToTarget()
{
    // The place is refreshed as long as the node lives. If the goal vanishes in flight, the piece
    // still flies to where it was last seen.
    if (target) targetPlace = target->Position();
    return targetPlace - Vector2(FlyerNode().Position());
}

// ---- the flight

/// Away from the nearer edge of the board, or from the goal.
void FlyAwayAnimator::ChooseSwing(const Tile& start)
{
    const Vector2 way = ToTarget();
    // Columns 0 and 1 turn clockwise, columns from 7 on the other way, and those between go by the
    // goal. From column 4 at 45 degrees, a way of (3, -2) turns clockwise and ends at -90; a way
    // of (-2, 3) ends at 180.
    isClockwise = start.X() <= 1 || (start.X() < 7 && way.y < way.x);
    swingEnd = angle + (isClockwise ? -SwingAngle : SwingAngle);
}

void FlyAwayAnimator::BeginSwing()
{
    if (flyMode == FlyMode::TurnOnRocket) speed *= 0.8f;
    if (flyMode != FlyMode::ByMerge) return;

    // The counter is shared by all flights. Starting from 45 degrees, three in a row leave at 45,
    // 165 and 285, and each then turns half a circle counterclockwise, which replaces what
    // ChooseSwing decided. Only the first of the three draws the merge effect.
    const int direction = mergedFlights++ % 3;
    if (direction == 0) EffectHandler::CreateEffect("FlyAwayMerge", FlyerNode().Position());
    angle += 120 * float(direction);
    swingEnd = angle + 180;
    isClockwise = false;
    speed *= 0.7f;
}

void FlyAwayAnimator::BeginHoming()
{
    stage = Stage::Home;
    // The limit in IsHeadingForTarget looks at the absolute angle, so the turns of the swing must
    // not count. From within -180 to 180, it takes at least one full circle to pass 540.
    angle = Normalized(angle);
    leastDifference = HomingLimit;
}

bool FlyAwayAnimator::Step(float seconds)
{
    if (std::exchange(hasNewTarget, false)) BeginHoming();
    if (stage == Stage::Swing)
    {
        if (isClockwise ? angle > swingEnd : angle < swingEnd) return Turn(seconds), true;
        BeginHoming();
    }
    if (stage == Stage::Home && IsHeadingForTarget(seconds))
    {
        stage = Stage::Dive;
        diveSpeed = speed;
    }
    // Homing never ends the flight; only Dive can return false.
    return stage == Stage::Home || Dive(seconds);
}

void FlyAwayAnimator::Turn(float seconds)
{
    angle += seconds * (isClockwise ? -angleSpeed : angleSpeed);
    FlyerNode().SetAngle(angle);
    FlyerNode().SetPosition(FlyerNode().Position() + Heading(angle) * (speed * seconds));
}

/// While it turns away from its goal it turns faster and faster, so that it never circles for long.
bool FlyAwayAnimator::IsHeadingForTarget(float seconds)
{
    const GameParametersManager& settings = GameParameters();
    Turn(seconds);
    const float difference = std::abs(Normalized(angle) - AngleOf(ToTarget()));
    // The turning rate gains its own basic value for each second spent further off course than the
    // best so far. It is not reset afterwards, so later homing keeps the gain.
    if (difference > leastDifference) angleSpeed += settings.flyAwayAngleSpeed * seconds;
    leastDifference = std::min(leastDifference, difference);
    // Merged flights begin at 0.7 of the normal speed and win it back here, never going above it.
    if (flyMode == FlyMode::ByMerge && speed < settings.flyAwaySpeed)
        speed = std::min(speed + seconds * settings.flyAwayLastAcceleration, settings.flyAwaySpeed);
    // Past the limit it dives although it is off course. That still works, because Dive points the
    // flyer straight at the goal in each frame.
    return difference < OnCourse || std::abs(angle) > HomingLimit;
}

/// False once it has reached its goal, on which it is then put exactly. The length of the way tells: on a straight one, rounding would
/// let a coordinate say so too early.
bool FlyAwayAnimator::Dive(float seconds)
{
    diveSpeed = std::min(diveSpeed + seconds * GameParameters().flyAwayLastAcceleration, GameParameters().flyAwayLastMaxSpeed);
    const Vector2 way = ToTarget();
    angle = AngleOf(way);
    FlyerNode().SetAngle(angle);
    // A step that would reach or pass the goal ends the flight. At speed 10 and 0.1 seconds the
    // step is 1, so a remaining way of 0.8 arrives, where a full step would overshoot.
    const bool arrives = way.Length() <= diveSpeed * seconds;
    FlyerNode().SetPosition(arrives ? Vector3(targetPlace) : FlyerNode().Position() + Heading(angle) * (diveSpeed * seconds));
    return !arrives;
}

Task<> FlyAwayAnimator::FadeTrail(Cancellation::Token levelToken)
{
    struct End
    {
        FlyAwayAnimator& animator;
        ~End() { animator.DestroySelf(); }
    };
    // Releases the view however this task ends, also when the level is cancelled during the wait.
    const End end{*this};
    Flyer().HideSprite();
    co_await Frame.Delay(GameParameters().waitTrailSecond, levelToken);
    if (IsFlying()) Flyer().HideTrail();
}

}
