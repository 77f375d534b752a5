#pragma once

#include "engine/animation/Animation.h"
#include "game/boosters/characters/CharacterBoosterSoundPlayer.h"

/// On a character's figure: turns what the game asks of him into triggers. He does not repeat himself too soon, and only Appear ends
/// his dance.
class CharacterAnimationHandler : public Engine::Component
{
    DESCRIBE(CharacterAnimationHandler, Engine::Component, throwStartTransform, animator, soundPlayer, ThrowBooster)

public:
    enum class AnimationType { None, Idle, Ready, Booster, Last5Move, Count, Fail, Clear, Special, Appear, ClearSub };

    void SetAnimation(AnimationType type);
    void SetAnimationRepeatedly(AnimationType type, bool repeatSound); // until StopRepeat
    void StopRepeat();
    bool IsCharacterAnimating() const { return isCharacterAnimating; } // with his idle clip

    Engine::Task<> AnimateThrowBooster(); // ends when the booster leaves his hand
    void ThrowBooster() { isBoosterAnimating = false; } // the clip says when that is
    Engine::Ptr<Engine::Node> GetThrowStartTransform() const { return throwStartTransform; }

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
    Engine::Task<> TriggerAnimator(AnimationType type);
    Engine::Task<> Repeat(AnimationType type, bool repeatSound, Engine::Cancellation::Token token);
    static Engine::Task<> SetCooldown(AnimationType type, float coolTime);

    Engine::Weak<Engine::Node> throwStartTransform;
    Engine::Animator animator{"idle", "ready", "readyIdle", "booster", "5move", "count", "fail", "clear", "special", "appear", "clearHelp"};
    Engine::Weak<CharacterBoosterSoundPlayer> soundPlayer;

    AnimationType lastShownAnimation = AnimationType::Idle;
    bool isBoosterAnimating = false, isCharacterAnimating = false;
    Engine::Cancellation repeat;
    [[clang::no_destroy]] static inline std::vector<AnimationType> coolingDown;
};
