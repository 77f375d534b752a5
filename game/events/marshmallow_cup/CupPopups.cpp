/*
 * Fills the cup's popups from the state of the cup and of the player. Most only choose what to
 * show as they open. The clear popup runs a sequence instead: it hides its buttons, plays the
 * trophy and the badge, lets the celebrations run, and only then gives the buttons back.
 */
#include "game/events/marshmallow_cup/CupPopups.h"

#include "game/data/SimpleSound.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/flow/level_popups/ClearPopup.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/EventLocks.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(MarshmallowCupStartPopup)
REGISTER(MarshmallowCupFinishPopup)
REGISTER(MarshmallowCupTutorialPopup)
REGISTER(MarshmallowCupReadyPopup)
REGISTER(MarshmallowCupClearPopup)

// ---- its beginning and its end

void MarshmallowCupStartPopup::OnWillEnter()
{
    goJoinButton->SetActive(MarshmallowCup::IsUnlock());
    // Button and lock exclude each other, and the lock is given the level that opens the cup.
    lockButton->SetActive(!MarshmallowCup::IsUnlock(), LevelEpisodeData::MaxLevel());
    if (!MarshmallowCup::IsUnlock()) description->SetText(Localized("CUP_LOCKED", LevelEpisodeData::MaxLevel()));
}

/// As the button does.
void MarshmallowCupStartPopup::HandleEscapeKey()
{
    if (!CanEscape()) return;
    SimpleSound::Play("button_click");
    OnClickClose();
}

void MarshmallowCupFinishPopup::OnWillEnter()
{
    ClearedObject->SetActive(Cup().IsReceivedAllRewards());
    TimeoverObject->SetActive(!Cup().IsReceivedAllRewards());
}

auto MarshmallowCupFinishPopup::Samples() const -> std::vector<Sample>
{
    // One sample for either end: no step reached shows the timeout, all steps reached shows the
    // cleared cup.
    return {Sample({}, [] { Cup().PretendSteps(0); }), Sample({}, [] { Cup().PretendSteps(int(Cup().Ladder().steps.size())); })};
}

// ---- around its levels

auto MarshmallowCupReadyPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(150, [] { Cup().PretendSteps(0); })};
}

/// What is offered for a hard level looks here for it.
void MarshmallowCupReadyPopup::OnWillEnter() { Custom::PlayerInfo::LastOpenedLevelIndexOnReadyPopup = LevelIndex(); }

void MarshmallowCupClearPopup::OnWillEnter()
{
    SimpleSound::Play("sfx_clearpopup");
    UpdateButtonVisibility(false);
    shineObject->SetActive(false);
    UpdatePopupInfoAfterEnterAnimation().Start(); // first, for it brings the buttons
    titleHolder->UpdateLevelTitle(Cup().WonNumber());
}

Task<> MarshmallowCupClearPopup::UpdatePopupInfoAfterEnterAnimation()
{
    const Cancellation::Token inUse = WhileInUse();
    {
        // Optional, because input is blocked only if a celebration will follow. The lock ends with
        // this block, before the celebrations run, so that they can be touched.
        std::optional<Q7NModule::Core::ScreenMultiLock> lock;
        if (ClearPopup::HasCelebration.FirstAnswer()) lock.emplace(); // nothing opens before it
        co_await PlayTrophyAnim();
        inUse.ThrowIfCancelled();
        Guard([&] { badge.HangIn(GetNode()); });
        co_await badge.Appear();
    }
    co_await ClearPopup::Celebrations.RunAsync(inUse);
    inUse.ThrowIfCancelled();
    // Reached only while the popup is still in use; until then there is no button to leave by.
    UpdateButtonVisibility(true);
}

Task<> MarshmallowCupClearPopup::PlayTrophyAnim()
{
    // Nothing waits for this sequence. Its sounds at 0.25 and 0.35 seconds fall within the 0.7
    // seconds awaited below.
    Sequence::Make()
        .CallAt(0.25f, [] { SimpleSound::Play("baby_yeah"); })
        .CallAt(0.35f, []
    {
        SimpleSound::Play("baby_yeah", false, 0.05f, 1, 1.2f);
    }).SetTarget(*this);
    trophyAnimator->SetTrigger("on");
    co_await Frame.Delay(0.7, WhileInUse());
    shineObject->SetActive(true);
}

void MarshmallowCupClearPopup::UpdateButtonVisibility(bool visible)
{
    quitButton->SetActive(visible);
    nextButton->SetActive(visible);
}

void MarshmallowCupClearPopup::HandleEscapeKey()
{
    // The hidden quit button also bars the escape key, so the celebrations can't be skipped that
    // way.
    if (!quitButton->IsActiveSelf() || !CanEscape()) return;
    SimpleSound::Play("button_click");
    OnClickQuit();
}

auto MarshmallowCupClearPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(Custom::GameEndResult{.playPageParam = Custom::PlayPageParam::Of(Custom::LevelPlayMode::MarshmallowCup, 150)}, []
    {
        // The steps are reset first, so that the 37 trophies are counted from a known start.
        Cup().PretendSteps(0);
        Cup().ClearStage(37);
    })};
}
