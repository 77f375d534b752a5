/*
 * Two idle hints for the player: one animates the best move, the other marks the last shaded tiles
 * of a mission. Both add up frame time while the board rests, show their hint once the level's
 * delay has passed, and then hold still until Reset. Reset is the one way back: it removes what
 * was drawn, restores the pieces and starts the count again, and both hints call it themselves
 * when they end.
 */
#include "game/play/HintTimers.h"

#include "engine/drawing/Fades.h"
#include "foundation/utility/TimeTracker.h"
#include "game/ui/tutorial/ILesson.h"
#include "game/views/pieces/CustomEntityView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/play/Mission.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

bool IdleTimer::IsIdle(IPlayGameController& controller)
{
    // A controller that is not a PlayGameController has no swap to ask about, so the ready state
    // alone makes it idle.
    if (controller.GetCurrentStateIndex() != GameStateIndex::READY) return false;
    const auto* level = dynamic_cast<PlayGameController*>(&controller);
    return !level || !level->IsBoardStateSwap();
}

// ---- a move

/// Not during a lesson, which would refuse the move that is shown: it takes only its own.
void SwapHintTimer::UpdateTimer(IPlayGameController& controller, PlayGameView& view, int currentLevel)
{
    // Time stands still rather than starting over while one of these holds; only Reset sets it to
    // zero.
    if (showHint || !IsIdle(controller) || CurrentGameData::IsProcessingSolver || ILesson::IsShowing()) return;
    elapsedTime += Frame.Delta;
    if (elapsedTime <= Delay(currentLevel)) return;
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("SwapHintTimer.ShowHint");
    ShowHint(controller, view);
}

void SwapHintTimer::ShowHint(IPlayGameController& controller, PlayGameView& view)
{
    // Comes first, so that a search without result also waits the full delay before the next try.
    Reset();
    if (const Ref<IInteraction> hintInfo = controller.GetBestInteraction())
    {
        CreateTweens(view, *hintInfo);
        if (dynamic_cast<const MergeCondition*>(hintInfo.Get())) CreateMergeEffect(view, *hintInfo);
        showHint = true;
        return;
    }
    const int level = CurrentGameData::LevelIndex();
    // No best move was found, yet the visible area still has one to play: this is only logged.
    // Without any such move the board is shuffled.
    if (InteractionHelper::IsInteractable(controller, controller.CreateCurrentCameraBoardArea()))
    {
        Q7NLogger::LogError("(SwapHintTimer:hint-null) Null, Finding Failed! Check HintInfo | Level: {0})", level);
        return;
    }
    Q7NLogger::LogError("(SwapHintTimer:hint-null) Need Shuffle! Check ShuffleStep | Level: {0})", level);
    controller.OnShuffle();
    ShuffleImplementation::Shuffle(controller, ShuffleReason::NO_MATCH, false).Start();
}

void SwapHintTimer::ShowHintImmediate(IPlayGameController& controller, PlayGameView& view)
{
    Reset();
    const Ref<IInteraction> hintInfo = controller.GetBestInteraction();
    // Merges get no immediate hint. What was showing before has been removed all the same.
    if (!hintInfo || dynamic_cast<const MergeCondition*>(hintInfo.Get())) return;
    std::vector<Tile*> tiles = hintInfo->TargetTiles();
    // A tile can be both input and target; it is added once, so that it gets a single highlight.
    for (Tile* tile : hintInfo->InputTiles())
        if (std::ranges::find(tiles, tile) == tiles.end()) tiles.push_back(tile);
    for (const Tile* tile : tiles)
        if (const auto tileView = view.GetTileView(*tile)) EffectHandler::CreateEffect("HighlightTile", tileView->GetNode());
    CreateTweens(view, *hintInfo);
    showHint = true;
}

/// The same way as the input: from the moving piece to its partner.
static Vector3 GetReverseDirection(Direction direction)
{
    // Turns the direction around: UP yields -1 in y, LEFT yields +1 in x. An unknown direction
    // gives no offset, and the piece then only scales and glows.
    switch (direction)
    {
    case Direction::UP: return {0, -1, 0};
    case Direction::DOWN: return {0, 1, 0};
    case Direction::LEFT: return {1, 0, 0};
    case Direction::RIGHT: return {-1, 0, 0};
    default: return {};
    }
}

static Ptr<View::EntityView> PieceView(const PlayGameView& view, const Tile& tile)
{
    const auto tileView = view.GetTileView(tile);
    return tileView ? tileView->GetEntityView(Layer::PIECE) : nullptr;
}

void SwapHintTimer::CreateTweens(PlayGameView& view, IInteraction& hintInfo)
{
    const GameParametersManager& look = GameParameters();
    const auto& input = hintInfo.InputTiles();
    // The last input tile holds the piece that moves. Without input or without a view for it, only
    // the targets glow.
    if (const auto moving = input.empty() ? nullptr : PieceView(view, *input.back()))
    {
        Node& piece = moving->Transform();
        const Vector3 offset =
            GetReverseDirection(InteractionHelper::GetInputDirection(hintInfo)) * (look.hintMoveDistance * View::PointsPerUnit);
        // All three run together and end together: the scale takes half the duration up and half
        // back, so 0.8 seconds of movement go with two loops of 0.4.
        CreateGlowTween(*moving)
            .Join(MoveLocalTo(piece, piece.LocalPosition() + offset, look.hintAnimDuration).SetEase(GetAnimationCurve()))
            .Join(ScaleTo(piece, look.hintScaleMax, look.hintAnimDuration * 0.5f).SetLoops(2, LoopKind::Yoyo));
    }
    for (const Tile* tile : hintInfo.TargetTiles())
        if (const auto target = PieceView(view, *tile)) CreateGlowTween(*target);
}

Sequence& SwapHintTimer::CreateGlowTween(View::EntityView& entityView)
{
    const GameParametersManager& look = GameParameters();
    Node& piece = entityView.Transform();
    // The glow comes from a pool and may carry its last use with it, so scale, rotation, position
    // and alpha are set anew.
    const auto glow = Pool::GetItem<Image>("GlowEffect", piece);
    glow->GetNode().SetScale(1);
    glow->GetNode().SetLocalRotation({});
    glow->GetNode().SetLocalPosition({0, 0, -1});
    glow->SetAlpha(0);

    Sequence& sequence = Sequence::Make();
    // The state to put back is recorded before anything moves. For a piece still growing, its
    // current scale would leave it too small for good, so its final scale is taken.
    const auto* own = dynamic_cast<const CustomEntityView*>(&entityView); // it may still be growing
    tweens.push_back(
        {&sequence, &piece, own ? own->DestScaleWhenMakeEntity() : piece.Scale(), piece.LocalPosition(), piece.LocalRotation(), glow});
    // The first sequence to finish resets the whole hint, the others included. The weak reference
    // covers a timer that is gone by then.
    sequence.Append(FadeTo(*glow, look.hintShineMax, look.hintAnimDuration).SetEase(GetAnimationCurve()))
        .OnComplete([timer = Weak<SwapHintTimer>(this)]
    {
        if (timer) timer->Reset();
    });
    return sequence;
}

/// Up, two bounces around the middle, and down again.
const Curve& SwapHintTimer::GetAnimationCurve()
{
    // Built once and kept, so later changes to the parameters do not reach it.
    if (!cachedAnimationCurve.IsEmpty()) return cachedAnimationCurve;
    const GameParametersManager& look = GameParameters();
    // Times are shares of the whole. With a duration of 2, a bounce duration of 0.4 and a bounce
    // distance of 0.1, bounce is 0.2 and low 0.9: the keys lie at 0, 0.3, 0.4, 0.5, 0.6, 0.7 and
    // 1, swinging between 0.9 and 1 in the middle. The last key is 0, which brings the piece home.
    const float length = look.hintAnimDuration, bounce = look.hintMoveBounceDuration / length, low = 1 - look.hintMoveBounceDistance;
    const float slope = 0.5f * length; // the curve goes over the animation's share of time
    return cachedAnimationCurve = Curve({{0, 0},
                                         {0.5f - bounce, low, slope, slope},
                                         {0.5f - bounce / 2, 1},
                                         {0.5f, low},
                                         {0.5f + bounce / 2, 1},
                                         {0.5f + bounce, low, -slope, -slope},
                                         {1, 0}});
}

void SwapHintTimer::CreateMergeEffect(PlayGameView& view, const IInteraction& hintInfo)
{
    const std::vector<Tile*>& input = hintInfo.InputTiles();
    // The angle below compares two tiles, so fewer give no effect.
    if (input.size() < 2) return;
    const auto effect = EffectHandler::CreateEffect("SpecialHint", view.GetCameraOffset());
    if (!effect) return;
    Vector3 sum;
    for (const Tile* tile : input) sum = sum + view.GetTileView(*tile)->GetNode().Position();
    // The effect sits at the average position of the input tiles. Tiles with the same X keep angle
    // 0, others turn it by 90 degrees.
    effect->GetNode().SetPosition(sum * (1.f / float(input.size())));
    effect->GetNode().SetAngle(input[0]->X() == input[1]->X() ? 0 : 90);
    specialHintEffect = effect;
}

void SwapHintTimer::Reset()
{
    // The list is emptied before the loop, so a Reset called from within finds nothing to undo
    // twice. Sequences are killed before their pieces are put back, or they could move them again.
    // The references are weak, as a piece may have been destroyed during the hint.
    for (const TweenInfo& info : std::exchange(tweens, {}))
    {
        if (info.sequence) info.sequence->Kill();
        if (info.transform)
        {
            info.transform->SetScale(info.originScale);
            info.transform->SetLocalPosition(info.originLocalPos);
            info.transform->SetLocalRotation(info.originRotation);
        }
        if (info.glowEffect) Pool::Abandon(info.glowEffect->GetNode());
    }
    showHint = false;
    elapsedTime = 0;
    if (const auto effect = std::exchange(specialHintEffect, {})) effect->DestroyEffect();
}

// ---- shades

void LayerHintTimer::Reset()
{
    ClearEffects();
    // Also lifts disabled, so the missions are looked at again after each reset.
    showHint = disabled = false;
    elapsedTime = 0;
}

void LayerHintTimer::ClearEffects()
{
    for (const Weak<EffectHandler>& effect : std::exchange(effects, {}))
        if (effect) effect->DestroyEffect();
}

void LayerHintTimer::UpdateTimer(IPlayGameController& controller, PlayGameView& view, int currentLevel)
{
    if (disabled || showHint || !IsIdle(controller)) return;
    elapsedTime += Frame.Delta;
    if (elapsedTime <= Delay(currentLevel)) return;
    // Keeps the rest: 5.02 seconds leave 0.02. If nothing gets marked, the next try follows one
    // delay later; after a shown hint Reset clears the time anyway.
    elapsedTime -= Delay(currentLevel);
    ShowHint(controller, view).Start();
}

bool LayerHintTimer::HasShadeMission(const IPlayGameController& controller)
{
    // A mission may be empty or have no entity, so both are tested before the index.
    return std::ranges::any_of(controller.Missions(), [](const Ref<Mission>& mission)
    { return mission.Get() && mission->MissionEntity() && mission->MissionEntity()->Index() == EntityIndex::NORMAL_SHADE; });
}

Task<> LayerHintTimer::ShowHint(IPlayGameController& controller, PlayGameView& view)
{
    if (!HasShadeMission(controller))
    {
        // Without a shade mission the timer stops counting until the next Reset, instead of
        // searching after every delay.
        disabled = true;
        co_return;
    }
    std::vector<const Tile*> shaded;
    for (const Tile* tile : controller.PlayingTiles())
        if (tile->HasEntity(EntityIndex::NORMAL_SHADE)) shaded.push_back(tile);
    // Five shaded tiles are marked, six are not. The timer stays enabled, as more of them may be
    // cleared later.
    if (shaded.empty() || shaded.size() > MaximumMarks) co_return;

    ClearEffects();
    // Set before the wait, so that UpdateTimer starts no second hint while the marks are up.
    showHint = true;
    for (const Tile* tile : shaded)
        if (const auto effect = EffectHandler::CreateEffect("LayerAlarm", view.GetTileView(*tile)->GetNode().Position()))
            effects.emplace_back(effect);
    co_await Frame.Delay(MarkSeconds, controller.CancellationToken());
    Reset();
}

}
