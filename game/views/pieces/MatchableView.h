#pragma once

#include "game/views/pieces/CustomEntityView.h"

namespace Custom
{

/// How a piece goes in a match of four or more: it slides to where the match gathers, and shrinks away there. Those of three burst.
class MatchableView
{
public:
    bool Matched() const { return matched; }
    void Reset() { matched = false; }

    void OnMatch(CustomEntityView& view, PlayGameView& playGameView, Tile& start, Tile& end);
    static Task<> OnHit(CustomEntityView& view);
    static float GetDelaySecond();

private:
    bool matched = false;
};

/// A picture of a piece.
struct DrawInfo
{
    std::string_view spriteName;
    Color spriteColor;
};

/// Flights from the board to the counters at its side. Each takes a time of its own, so that many do not arrive as one.
struct EntityViewMoveAnimator
{
    static float GetTweenDuration();
    static Sequence& GetMoveSequence(Vector3 goalPosition, Node& node, float duration, Ease ease);
    static Task<> MoveOnly(Vector3 goalPosition, Node& node, Ease ease, Cancellation::Token cancellationToken = {});
    static Task<> MoveWithScaleDown(Vector3 goalPosition, Node& node, float goalScale, Ease ease);
    static Task<> SwellShakeAndFly(Vector3 goalPosition, Node& node);
};

}
