#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"

namespace Custom::DailyDiceQuest
{

/// The main popup's two layouts: the board as large as there is room between the bars, or the whole meadow with the quests below it.
class DiceZoom : public Component
{
    DESCRIBE(DiceZoom, Component, world, top, bottom, worldSize, boardSize, boardCenter, boardTop, animDuration)

public:
    enum class ZoomType { In, Out };

    void Initialize(); // to the board, at once
    /// False when it is so already, or when another one has come in between.
    Task<bool> TryZoomIn() { return TryZoom(ZoomType::In, true); }
    Task<bool> TryZoomOut() { return TryZoom(ZoomType::Out, true); }

    ZoomType CurrentZoomType() const { return current; }
    bool IsAnim() const { return zooming.IsRunning(); }

protected:
    void OnDisabled() override { zooming.Stop(); }

private:
    struct Layout
    {
        float scale = 1, y = 0, bottomY = 0;
    };
    Task<bool> TryZoom(ZoomType type, bool isAnim);
    void Measure();

    Weak<Node> world, top, bottom;
    Vector2 worldSize{1, 1}, boardSize{1, 1};
    float boardCenter = 0, boardTop = 0; // above the middle of the world
    float animDuration = 0.4f;
    Layout in, out;
    ZoomType current = ZoomType::In;
    int zoomCount = 0;
    AnimationSlot zooming;
};

}
