#pragma once

#include "engine/animation/Tween.h"
#include "game/ui/Popup.h"

/// The base of the features' one-page tutorials: its parts pop in one after another, and the screen is locked until all are there.
///     <animateTargetInfos target="First"/> <animateTargetInfos target="Arrow" interval="0.5" ease="OutQuad"/>
class SequentialTutorialPopup : public Popup<>
{
    DESCRIBE(SequentialTutorialPopup, BasePopupHandler, animateTargetInfos, defaultInterval, defaultDuration, defaultEase)

public:
    struct AnimateTargetInfo
    {
        DESCRIBE_RECORD(AnimateTargetInfo, target, interval, duration, ease)
        Weak<Node> target;
        float interval = 0, duration = 0; // until the next one starts, and of its own growing; the defaults unless above 0
        std::optional<EaseKind> ease;
    };

    void OnWillEnter() override; // one that overrides either calls this class's
    void OnDidLeave() override { tutorialSequence.Stop(); }
    bool UseBlocker() const override { return false; }

private:
    Task<> ShowTutorial();

    std::vector<AnimateTargetInfo> animateTargetInfos;
    float defaultInterval = 0.1f, defaultDuration = 0.3f;
    EaseKind defaultEase = EaseKind::OutBack;
    AnimationSlot tutorialSequence;
};
