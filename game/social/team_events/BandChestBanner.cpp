/*
 * Draws the banner that leads to the team's chest, and animates what flies into it. Redraw takes a
 * state for visibility and countdown, while UpdateLabel reads the one kept in BandChestManager, so
 * that one has to be set before either runs. GainWithAnimation updates the label again once the
 * gain has landed.
 */
#include "game/social/team_events/BandChestBanner.h"

#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/social/team_events/BandChestPopups.h"
#include "game/ui/time/TextTimer.h"
#include "platform/band/TeamDBController.h"
#include "platform/sound/VQSoundHelper.h"

namespace Custom
{

REGISTER(BandChestBanner)

/// Who wants to join a team is led to them, or that button would do nothing.
Task<> BandChestBanner::Open()
{
    // The tutorial answers true for who wants to join. The lobby is looked up after that wait,
    // because it may be gone by then.
    if (Q7NPlatform::Band::TeamDBController::Instance().HasTeam()) co_await PopupUtility::ShowAsync<BandChestPopup>();
    else if (co_await PopupUtility::ShowAsync<BandChestTutorialPopup>() && Lobby::Instance) Lobby::Instance->GoToTeamTab();
}

static bool HasAnything(const BandChestManager::BandChestState& state) { return state.HasData() || state.HasNotTakenReward(); }

void BandChestBanner::Redraw(const BandChestManager::BandChestState& state)
{
    Assertion::Check(state.HasData(), "BandChestBanner :: Redraw :: state is null.");
    // Both states must have an event or an unclaimed reward, since the label below is drawn from
    // the manager's state and not from the one passed in.
    GetNode().SetActive(HasAnything(state) && HasAnything(BandChestManager::State()));
    CountDownToChest(*timer, state.ChestEndTime);
    UpdateLabel();
}

/// Without an event there is nothing to count down to; but something may still wait in the chest.
void BandChestBanner::UpdateLabel()
{
    const BandChestManager::BandChestState& state = BandChestManager::State();
    timerLabelRoot->SetActive(state.HasData());
    stateLabelRoot->SetActive(!state.HasData());
    clearLabelText->SetText(Localized(state.HasNotTakenReward() ? "OPEN" : "Finished"));
}

static Tween& ScaleEvenly(Node& node, auto to, float seconds) { return ScaleTo(node, to, seconds).SetEase(EaseKind::Linear); }

Task<> BandChestBanner::GainWithAnimation(int howMany)
{
    // Taken before the first wait, so that a banner no longer in use stops after the animation and
    // does not touch its nodes.
    const Cancellation::Token token = WhileInUse();
    gainCountText->SetText(fmt::format("+{}", howMany));
    gain->SetScale(0);
    gain->SetAnchoredPosition({120, 0, 0});
    gain->SetActive(true);
    // The appended steps end at 0.5 and the inserted ones start at 0.7, which leaves a short rest
    // before the leap. The jump ends last, at 0.8 + 0.5 = 1.3, and at speed 1.5 the whole takes
    // about 0.87 seconds.
    co_await Sequence::Make()
        .Append(ScaleTo(*gain, 1.1f, 0.2f).SetEase(EaseKind::OutQuad))
        .Append(ScaleEvenly(*gain, 0.9f, 0.1f))
        .Append(ScaleEvenly(*gain, 1.05f, 0.1f))
        .Append(ScaleEvenly(*gain, 1, 0.1f))
        .Insert(0.7f, ScaleEvenly(*gain, Vector3(1.2f, 0.8f, 1), 0.1f))
        .Insert(0.7f, MoveLocalTo(*gain, Axis::Y, -0.3f, 0.1f).SetEase(EaseKind::Linear))
        .Insert(0.8f, ScaleEvenly(*gain, Vector3(0.8f, 1.2f, 1), 0.1f))
        .Insert(0.8f, JumpLocalTo(*gain, {}, 100, 0.5f))
        .Insert(0.9f, ScaleEvenly(*gain, 1, 0.2f))
        .SetSpeed(1.5f)
        .SetTarget(*gain)
        .Ended();
    token.ThrowIfCancelled();
    VQSoundHelper::Play("bandChest_sfx_reward_chest_get_item");
    gain->SetActive(false);
    // The icon's own scale is the base of the bounce, so it ends at the size it had. Nobody waits
    // for this sequence; the label changes while it runs.
    const Vector3 size = icon->Scale();
    Sequence::Make()
        .Append(ScaleEvenly(*icon, size * 1.2f, 0.15f))
        .Append(ScaleEvenly(*icon, size * 0.9f, 0.1f))
        .Append(ScaleEvenly(*icon, size * 1.05f, 0.08f))
        .Append(ScaleEvenly(*icon, size, 0.08f))
        .SetTarget(*icon);
    UpdateLabel();
    // While the event runs the countdown is shown instead, and there is no state label to pop in.
    if (!stateLabelRoot->IsActiveSelf()) co_return;
    stateLabelRoot->SetScale(0);
    co_await Sequence::Make()
        .Append(ScaleTo(*stateLabelRoot, 1.2f, 0.2f).SetEase(EaseKind::OutQuad))
        .Append(ScaleEvenly(*stateLabelRoot, 1, 0.1f))
        .Append(ScaleEvenly(*stateLabelRoot, 1.05f, 0.1f))
        .Append(ScaleEvenly(*stateLabelRoot, 1, 0.1f))
        .SetTarget(*stateLabelRoot)
        .Ended();
}

}
