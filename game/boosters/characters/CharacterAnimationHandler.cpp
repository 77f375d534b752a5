/*
 * Drives a character's animator by triggers and decides which requests to refuse. SetAnimation is
 * the usual way in: it checks Refuses, fires the trigger and starts a cooldown. Repeat calls it in
 * a loop until its token is cancelled, and AnimateThrowBooster goes past these checks. Disabling
 * the component resets the shared flags and stops the loop.
 */
#include "game/boosters/characters/CharacterAnimationHandler.h"

#include "engine/core/Patience.h"
#include "game/Prelude.h"
#include "game/ui/animations/AnimatorExtension.h"

using AnimationType = CharacterAnimationHandler::AnimationType;

REGISTER(CharacterAnimationHandler)

static std::string_view GetTrigger(AnimationType type)
{
    static constexpr std::string_view triggers[] = {"idle", "idle",  "ready",   "booster", "5move",    "count",
                                                    "fail", "clear", "special", "appear",  "clearHelp"};
    // The table is indexed by the enum's value, so its order must follow the enum; a value outside
    // it, negative ones included, falls back to idle.
    return size_t(type) < std::size(triggers) ? triggers[size_t(type)] : "idle";
}

static float AnimationCooldown(AnimationType type)
{
    switch (type)
    {
    case AnimationType::Count:
    case AnimationType::Last5Move:
    case AnimationType::Fail: return 2;
    case AnimationType::Ready: return 3;
    case AnimationType::Special: return 0.66f;
    default: return 0;
    }
}

void CharacterAnimationHandler::OnDisabled()
{
    lastShownAnimation = AnimationType::Idle;
    isCharacterAnimating = isBoosterAnimating = false;
    StopRepeat();
}

bool CharacterAnimationHandler::Refuses(AnimationType type) const
{
    // After Clear only Appear gets through, until OnDisabled resets the last animation.
    if (lastShownAnimation == AnimationType::Clear) return type != AnimationType::Appear;
    if (type != lastShownAnimation) return false;
    // A cooldown blocks only an immediate repeat. Count at 0, Fail at 1 and Count at 1.5 all play,
    // and coolingDown then holds Count twice; each timer removes one entry, so a further Count is
    // refused until 3.5.
    return std::ranges::count(coolingDown, type) > 0 || (type == AnimationType::Ready && animator->State() == "readyIdle");
}

void CharacterAnimationHandler::SetAnimation(AnimationType type)
{
    if (Refuses(type)) return;
    if (IsActive()) TriggerAnimator(type).Start();
    lastShownAnimation = type;
    if (const float coolTime = AnimationCooldown(type); coolTime > 0) SetCooldown(type, coolTime).Start();
}

Task<> CharacterAnimationHandler::TriggerAnimator(AnimationType type)
{
    animator->SetTrigger(GetTrigger(type));
    if (type != AnimationType::Idle) co_return;
    const Cancellation::Token shown = WhileEnabled();
    isCharacterAnimating = true;
    co_await OrCancelled(::Utility::AnimatorExtension::WaitForCurrentClip(*animator), shown);
    // A cancelled wait leaves the flag alone: OnDisabled has cleared it, and a newer idle may have
    // set it again.
    if (!shown.IsCancelled()) isCharacterAnimating = false;
}

Task<> CharacterAnimationHandler::SetCooldown(AnimationType type, float coolTime)
{
    coolingDown.push_back(type);
    co_await Frame.Delay(coolTime);
    if (const auto found = std::ranges::find(coolingDown, type); found != coolingDown.end()) coolingDown.erase(found);
}

Task<> CharacterAnimationHandler::AnimateThrowBooster()
{
    if (!IsActive())
    {
        Q7NLogger::Log("CharacterAnimationHandler.AnimateThrowBooster: gameObject is not active");
        co_return;
    }
    animator->SetTrigger("booster");
    isBoosterAnimating = true;
    // Another clip may cut the throw short, and its event never comes.
    co_await AtMost(5, [this] { return !isBoosterAnimating || animator->State() != "booster"; }, WhileEnabled());
}

void CharacterAnimationHandler::SetAnimationRepeatedly(AnimationType type, bool repeatSound)
{
    // Renewed before the token is taken, so that the new loop watches the one that StopRepeat will
    // cancel.
    repeat.Renew();
    Repeat(type, repeatSound, repeat.GetToken()).Start();
}

Task<> CharacterAnimationHandler::Repeat(AnimationType type, bool repeatSound, Cancellation::Token token)
{
    while (true)
    {
        SetAnimation(type);
        if (!repeatSound) EnableSound(false);
        // Only Idle raises this flag; a type such as Count is paced by its cooldown in Refuses
        // instead.
        co_await Frame.Until([this] { return !isCharacterAnimating; }, token);
    }
}

void CharacterAnimationHandler::StopRepeat()
{
    repeat.Cancel();
    if (soundPlayer) EnableSound(true);
}
