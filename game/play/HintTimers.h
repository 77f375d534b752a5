#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"
#include "match3/view/PlayGameView.h"

namespace Gildrake
{
class IInteraction;
}

namespace Custom
{

using View::PlayGameView;

/// Shows the player something when he has been idle for a while.
class IHintTimer : public Object
{
public:
    virtual void Initialize() { Reset(); }
    virtual void Reset() = 0;
    virtual void UpdateTimer(IPlayGameController& controller, PlayGameView& view, int currentLevel) = 0;
};

/// What both hints share: they count how long the player has been idle on a resting board.
class IdleTimer : public IHintTimer
{
public:
    static constexpr float HINT_DELAY_SECOND = 5, HINT_DELAY_SECOND_LEVEL1 = 0.5f;

protected:
    static float Delay(int currentLevel) { return currentLevel == 1 ? HINT_DELAY_SECOND_LEVEL1 : HINT_DELAY_SECOND; }
    static bool IsIdle(IPlayGameController& controller); // it is his turn, and no swap is on its way

    bool showHint = false;
    float elapsedTime = 0;
};

/// Shows the best move: its piece nudges towards its partner, and all pieces of the move glow.
class SwapHintTimer : public IdleTimer
{
public:
    void Reset() override;
    void UpdateTimer(IPlayGameController& controller, PlayGameView& view, int currentLevel) override;
    void ShowHintImmediate(IPlayGameController& controller, PlayGameView& view);

private:
    struct TweenInfo // with what to put back
    {
        Weak<Tween> sequence;
        Weak<Node> transform;
        Vector3 originScale, originLocalPos;
        Quaternion originRotation;
        Weak<Image> glowEffect;
    };

    void ShowHint(IPlayGameController& controller, PlayGameView& view);
    void CreateTweens(PlayGameView& view, IInteraction& hintInfo);
    Sequence& CreateGlowTween(View::EntityView& entityView);
    void CreateMergeEffect(PlayGameView& view, const IInteraction& hintInfo);
    const Curve& GetAnimationCurve();

    std::vector<TweenInfo> tweens;
    Weak<EffectHandler> specialHintEffect;
    Curve cachedAnimationCurve;
};

/// Marks the last shaded tiles of a mission.
class LayerHintTimer : public IdleTimer
{
public:
    void Reset() override;
    void UpdateTimer(IPlayGameController& controller, PlayGameView& view, int currentLevel) override;

private:
    static constexpr size_t MaximumMarks = 5;
    static constexpr double MarkSeconds = 3.5;

    Task<> ShowHint(IPlayGameController& controller, PlayGameView& view);
    static bool HasShadeMission(const IPlayGameController& controller);
    void ClearEffects();

    std::vector<Weak<EffectHandler>> effects;
    bool disabled = false; // there is nothing to mark in this level
};

}
