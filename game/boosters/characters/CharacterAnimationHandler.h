#pragma once

#include "engine/animation/Animation.h"
#include "game/boosters/characters/CharacterBoosterSoundPlayer.h"

/// On a character's figure: turns what the game asks of him into triggers. He does not repeat himself too soon, and only Appear ends
/// his dance.
class CharacterAnimationHandler : public Component
{
    DESCRIBE(CharacterAnimationHandler, Component, throwStartTransform, animator, soundPlayer, ThrowBooster)

public:
    enum class AnimationType { None, Idle, Ready, Booster, Last5Move, Count, Fail, Clear, Special, Appear, ClearSub };

    void SetAnimation(AnimationType type);
    void SetAnimationRepeatedly(AnimationType type, bool repeatSound); // until StopRepeat
    void StopRepeat();
    bool IsCharacterAnimating() const { return isCharacterAnimating; } // with his idle clip

    Task<> AnimateThrowBooster(); // ends when the booster leaves his hand
    void ThrowBooster() { isBoosterAnimating = false; } // the clip says when that is
    Ptr<Node> GetThrowStartTransform() const { return throwStartTransform; }

    void EnableSound(bool enable) { soundPlayer->EnableSound = enable; }
    bool IsSoundEnabled() const { return soundPlayer->EnableSound; }

    /// Those that cool down, of all characters together.
    static const std::vector<AnimationType>& CurrentCoolTimeAnimations() { return coolingDown; }

protected:
    void OnCreated() override { coolingDown.clear(); }
    void OnEnabled() override { animator->Restart(); }
    void OnDisabled() override;

private:
    bool Refuses(AnimationType type) const;
    Task<> TriggerAnimator(AnimationType type);
    Task<> Repeat(AnimationType type, bool repeatSound, Cancellation::Token token);
    static Task<> SetCooldown(AnimationType type, float coolTime);

    Weak<Node> throwStartTransform;
    Animator animator{"idle", "ready", "readyIdle", "booster", "5move", "count", "fail", "clear", "special", "appear", "clearHelp"};
    Weak<CharacterBoosterSoundPlayer> soundPlayer;

    AnimationType lastShownAnimation = AnimationType::Idle;
    bool isBoosterAnimating = false, isCharacterAnimating = false;
    Cancellation repeat;
    [[clang::no_destroy]] static inline std::vector<AnimationType> coolingDown;
};
