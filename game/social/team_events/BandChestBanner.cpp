#include "game/social/team_events/BandChestBanner.h"

#include "game/lobby/LevelPage.h"
#include "game/Prelude.h"
#include "game/social/team_events/BandChestPopups.h"
#include "game/ui/time/TextTimer.h"
#include "platform/band/TeamDBController.h"
#include "platform/sound/VQSoundHelper.h"

namespace Custom
{

REGISTER(BandChestBanner)

Task<> BandChestBanner::Open()
{
    if (Q7NPlatform::Band::TeamDBController::Instance().HasTeam()) co_await PopupUtility::ShowAsync<BandChestPopup>();
    else if (co_await PopupUtility::ShowAsync<BandChestTutorialPopup>() && LevelPage::Instance) LevelPage::Instance->GoToTeamTab();
}

void BandChestBanner::Redraw(const BandChestManager::BandChestState& state)
{
    Assertion::Check(state.HasData(), "BandChestBanner :: Redraw :: state is null.");
    GetNode().SetActive(state.HasData() || state.HasNotTakenReward());
    CountDownToChest(*timer);
    UpdateLabel();
}

void BandChestBanner::UpdateLabel()
{
    const BandChestManager::BandChestState& state = BandChestManager::State();
    timerLabelRoot->SetActive(state.HasData() && !state.HasNotTakenReward());
    stateLabelRoot->SetActive(!timerLabelRoot->IsActiveSelf());
    clearLabelText->SetText(Localized(state.HasNotTakenReward() ? "OPEN" : "Finished"));
}

Task<> BandChestBanner::GainWithAnimation(int howMany)
{
    constexpr float pace = 1.5f;
    const Cancellation::Token token = WhileInUse();
    gainCountText->SetText(fmt::format("+{}", howMany));
    gain->SetScale(0);
    gain->SetAnchoredPosition({120, 0, 0});
    gain->SetActive(true);
    co_await Sequence::Make()
        .Append(ScaleTo(*gain, 1.1f, 0.2f / pace).SetEase(EaseKind::OutQuad))
        .Append(ScaleTo(*gain, 0.9f, 0.1f / pace))
        .Append(ScaleTo(*gain, 1.05f, 0.1f / pace))
        .Append(ScaleTo(*gain, 1, 0.1f / pace))
        .Insert(0.7f / pace, ScaleTo(*gain, {1.2f, 0.8f, 1}, 0.1f / pace))
        .Insert(0.7f / pace, MoveLocalTo(*gain, Axis::Y, -0.3f, 0.1f / pace))
        .Insert(0.8f / pace, ScaleTo(*gain, {0.8f, 1.2f, 1}, 0.1f / pace))
        .Insert(0.8f / pace, JumpLocalTo(*gain, {}, 100, 1, 0.5f / pace).SetEase(EaseKind::Linear))
        .Insert(0.9f / pace, ScaleTo(*gain, 1, 0.2f / pace))
        .SetTarget(*gain)
        .Ended();
    token.ThrowIfCancelled();
    VQSoundHelper::Play("bandChest_sfx_reward_chest_get_item");
    gain->SetActive(false);
    const Vector3 size = icon->Scale();
    Sequence::Make()
        .Append(ScaleTo(*icon, size * 1.2f, 0.15f))
        .Append(ScaleTo(*icon, size * 0.9f, 0.1f))
        .Append(ScaleTo(*icon, size * 1.05f, 0.08f))
        .Append(ScaleTo(*icon, size, 0.08f))
        .SetTarget(*icon);
    UpdateLabel();
    if (!stateLabelRoot->IsActiveSelf()) co_return;
    stateLabelRoot->SetScale(0);
    co_await Sequence::Make()
        .Append(ScaleTo(*stateLabelRoot, 1.2f, 0.2f).SetEase(EaseKind::OutQuad))
        .Append(ScaleTo(*stateLabelRoot, 1, 0.1f))
        .Append(ScaleTo(*stateLabelRoot, 1.05f, 0.1f))
        .Append(ScaleTo(*stateLabelRoot, 1, 0.1f))
        .SetTarget(*stateLabelRoot)
        .Ended();
}

}
