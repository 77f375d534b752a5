#include "game/views/pieces/MatchableView.h"

#include "game/views/pieces/GameParametersManager.h"
#include "match3/model/Tile.h"

namespace Custom
{

void MatchableView::OnMatch(CustomEntityView& view, PlayGameView& playGameView, Tile& start, Tile& end)
{
    if (matched || !start.CanMove() || start.GetSwapState() != Tile::SwapState::Possible || !start.CanMerge()) return;
    matched = true;
    view.OnMatch(playGameView, start, end, GetDelaySecond());
}

Task<> MatchableView::OnHit(CustomEntityView& view)
{
    return ScaleTo(view.GetNode(), 0, GetDelaySecond()).SetEase(EaseKind::InCirc).Ended();
}

float MatchableView::GetDelaySecond() { return GameParameters().AfterMatchSeconds(); }

float EntityViewMoveAnimator::GetTweenDuration() { return GameParameters().missionMoveRandomDuration.Draw(); }

Sequence& EntityViewMoveAnimator::GetMoveSequence(Vector3 goalPosition, Node& node, float duration, Ease ease)
{
    Sequence& sequence = Sequence::Make();
    sequence.Append(MoveTo(node, goalPosition, duration).SetEase(std::move(ease))).SetTarget(node);
    return sequence;
}

Task<> EntityViewMoveAnimator::MoveOnly(Vector3 goalPosition, Node& node, Ease ease, Cancellation::Token cancellationToken)
{
    return GetMoveSequence(goalPosition, node, GetTweenDuration(), std::move(ease))
        .Ended(std::move(cancellationToken), WhenCancelled::Stop);
}

Task<> EntityViewMoveAnimator::MoveWithScaleDown(Vector3 goalPosition, Node& node, float goalScale, Ease ease)
{
    const float duration = GetTweenDuration();
    return GetMoveSequence(goalPosition, node, duration, std::move(ease)).Join(ScaleTo(node, goalScale, duration)).Ended();
}

Task<> EntityViewMoveAnimator::SwellShakeAndFly(Vector3 goalPosition, Node& node)
{
    constexpr float swell = 0.35f;
    const float flight = GetTweenDuration();
    return Sequence::Make()
        .Append(ScaleTo(node, 1.5f, swell).SetEase(EaseKind::OutBack))
        .Join(ShakeRotation(node, {0, 0, 25}, swell, 25))
        .Append(MoveTo(node, goalPosition, flight).SetEase(EaseKind::InBack))
        .Join(ScaleTo(node, 1, flight))
        .SetTarget(node)
        .Ended();
}

}
