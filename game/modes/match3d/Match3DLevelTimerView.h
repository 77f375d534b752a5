#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// The countdown: red in the last half minute, and beating in the last ten seconds.
class Match3DLevelTimerView final : public Component
{
    DESCRIBE(Match3DLevelTimerView, Component, timerText, glowBg, ice)

public:
    void Init(PlayController& level);
    void OnElapseSecond(int left);
    void SetFrozen(bool isFrozen);

protected:
    void OnUpdate() override; // it stands still with the countdown

private:
    void AnimWarning();
    void StopWarning();

    Weak<Text> timerText;
    Weak<Image> glowBg;
    Weak<Node> ice;
    Weak<PlayController> level;
    Weak<Tween> warningTween;
};

}
