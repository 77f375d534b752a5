/*
 * Plays the shared feedback for a reward that lands on a target.
 */
#include "game/rewards/GainTargets.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"

REGISTER(ItemDestination)

void PlayLanding(Node& target, std::string_view effect, Vector3 position, bool needsEffect)
{
    SimpleSound::Play("sfx_reward_chest_get_item");
    const bool hasEffect = bool(EffectHandler::CreateEffect(effect, position));
    if (needsEffect && !Assertion::Check(hasEffect, "(OnArrived) eff is null!")) return;
    VibrationHelper::VibrateLevel2();
    // A landing during the last bounce ends it first, so two tweens do not fight over the scale
    // and each bounce starts from 0.95.
    Tweens::KillTarget(target);
    target.SetScale(0.95f);
    ScaleTo(target, 1, 0.3f).SetEase(EaseKind::OutBack);
}
