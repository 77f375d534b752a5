/*
 * Builds a badge's flight, 0.6 seconds on both axes at once.
 */
#include "game/ui/animations/TweenPreset.h"

Sequence& TweenPreset::MoveBadge(Node& badgeTr, Vector3 goalPosition)
{
    // At half time OutQuart has covered about 94% of X, Linear 50% of Y.
    return Sequence::Make()
        .Append(MoveTo(badgeTr, Axis::X, goalPosition.x, 0.6f).SetEase(EaseKind::OutQuart))
        .Join(MoveTo(badgeTr, Axis::Y, goalPosition.y, 0.6f).SetEase(EaseKind::Linear));
}
