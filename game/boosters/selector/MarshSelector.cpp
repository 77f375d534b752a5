/*
 * Carries a character between the carousel's anchors and switches his look as he is chosen, left
 * or tapped while locked. Initialize has to come first, because the index and lock it stores
 * decide what the later calls do. Moves and the bounce of a locked character share one animation
 * slot, while the front picture fades in another; disabling stops both and gives back the
 * tutorial's lift.
 */
#include "game/boosters/selector/MarshSelector.h"

#include "engine/drawing/Fades.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/VibrationHelper.h"

using namespace Custom;
using AnimationType = CharacterAnimationHandler::AnimationType;

REGISTER(MarshSelector)

static void SetAllActive(const std::vector<Weak<Node>>& nodes, bool isActive)
{
    for (const Weak<Node>& node : nodes) node->SetActive(isActive);
}

void MarshSelector::Initialize(CharacterIndex character, int levelIndex)
{
    index = character;
    isSelected = false;
    isLocked = !CharacterBoosterHelper::IsUnlock(index, levelIndex);
    frontCharCanvasGroup->SetAlpha(0);
    selectRoot->SetActive(false);
    SetAllActive(lockImages, isLocked);
    SetAllActive(unselectImages, !isLocked);
    animationHandler->GetNode().SetActive(false);
}

void MarshSelector::OnDisabled()
{
    motion.Stop();
    fade.Stop();
    OnEndTutorial();
}

void MarshSelector::Rest()
{
    GetNode().SetLocalPosition({});
    GetNode().SetScale(1);
}

void MarshSelector::MoveTo(Node& parent, bool instant, bool isTarget)
{
    // An earlier move must not go on pulling at the node once it hangs under another anchor.
    motion.Stop();
    GetNode().SetParent(parent);
    if (instant)
    {
        Rest();
        if (isTarget) animationHandler->SetAnimation(AnimationType::Special);
        return;
    }
    // The character may be gone or disabled by the time he arrives, hence the weak reference. The
    // selection is read on arrival, so a change made during the move decides the animation.
    const auto arrive = [marsh = Weak<MarshSelector>(this)]
    {
        if (!marsh || !marsh->IsActive()) return;
        marsh->Rest();
        marsh->animationHandler->SetAnimation(marsh->isSelected ? AnimationType::Special : AnimationType::Idle);
    };
    motion = Sequence::Make()
                 .Append(MoveLocalTo(GetNode(), {}, 0.3f))
                 .Join(ScaleTo(GetNode(), 1, 0.3f))
                 .SetTarget(*this)
                 .OnComplete(VibrationHelper::VibrateLevel2)
                 .OnEnd(arrive);
}

void MarshSelector::OnScroll(Node& target, float dist)
{
    GetNode().SetParent(target);
    // At 0.25 three quarters of the offset remain, and from 1 on he stands on the target. The
    // share is taken of the present offset, so two calls with 0.5 leave a quarter.
    GetNode().SetLocalPosition(GetNode().LocalPosition() * (1 - std::clamp(dist, 0.f, 1.f)));
}

void MarshSelector::OnSelectChanged(CharacterIndex selectedIndex, bool instant)
{
    // A locked character still notes that he is chosen, which OnClickLock relies on, but he keeps
    // his locked look.
    if (std::exchange(isSelected, index == selectedIndex) != isSelected && !isLocked) OnSelected(instant);
}

void MarshSelector::OnSelected(bool instant)
{
    fade.Stop();
    // Delay and fade take 0.3 seconds together, as long as the move in MoveTo. Losing the choice
    // clears the picture at once.
    if (isSelected && !instant) fade = FadeTo(*frontCharCanvasGroup, 1, 0.15f).SetDelay(0.15f);
    else frontCharCanvasGroup->SetAlpha(isSelected ? 1 : 0);
    selectRoot->SetActive(true);
    SetAllActive(unselectImages, false);
    animationHandler->GetNode().SetActive(true);
}

void MarshSelector::OnDragStart()
{
    if (isLocked) return;
    selectRoot->SetActive(false);
    SetAllActive(unselectImages, false);
}

void MarshSelector::OnClickLock()
{
    if (!isSelected) return;
    const auto settle = [marsh = Weak<MarshSelector>(this)]
    {
        if (marsh && marsh->HasNode()) marsh->GetNode().SetScale(1);
    };
    motion = Sequence::Make().Append(ScaleTo(GetNode(), 1.05f, 0.1f)).Append(ScaleTo(GetNode(), 1, 0.1f)).SetTarget(*this).OnEnd(settle);
    // The toast is shared by all characters, so tapping another locked one while it is up adds no
    // second.
    if (toastMessage && toastMessage->IsActive()) return;
    // The unlock level counts from zero: 9 is shown to the player as level 10.
    toastMessage =
        ToastMessageAnim::ShowOnPopup(Localized("Your friend waits on level {0}", CharacterBoosterHelper::GetUnlockLevel(index) + 1),
                                      toastMessageRoot, ToastMessageAnim::TextColor::Purple, 1);
}

void MarshSelector::OnStartTutorial(int order)
{
    if (isSelected) lift = Lift(*mainRoot, SortingLayer::Front, order, false);
}
