/*
 * Runs the inside of the rush's popups: the standings, joining, and the prize. Each core passes
 * clicks to HeroRush and reports the outcome through callbacks, which may be unset. A claimed
 * prize is confirmed in one of two places, depending on whether there is anything in it.
 */
#include "game/events/hero_rush/RushPopupCores.h"

#include "game/Prelude.h"

namespace Custom
{

REGISTER(RushPopupCore)
REGISTER(RushJoinPopupCore)
REGISTER(RushGainRewardPopupCore)

static int OwnRank()
{
    const auto mine = HeroRush::Instance()->Mine();
    return mine ? mine->rank : 0;
}

// ---- the standings

/// The buttons depend on the prizes, so it waits for them.
Task<> RushPopupCore::Init()
{
    const HeroRush& rush = *HeroRush::Instance();
    root->Show(rush.CurrentGroup());
    const int rank = OwnRank();
    for (const auto& holder : {soloTrophyHolder, trophyHolder}) holder->Setup(rank);
    if (rush.Mine()) timerHolder->SetTimer(rush.Mine()->localEndTime.ToLocalTime(), [this] { SetMainButtons(); });
    else timerHolder->TimerOff();
    co_await rewardHolder->Setup(rank);
    if (!IsAlive()) co_return;
    hasRewardRoot->SetActive(rank > 0 && rewardHolder->HasReward());
    noRewardRoot->SetActive(rank > 0 && !rewardHolder->HasReward());
    // The timer may have called this before the prizes came, when HasReward still told of the old
    // chest, so the buttons are set again.
    SetMainButtons();
}

void RushPopupCore::SetMainButtons()
{
    // While the rush runs, the small close button and the continue button show. After the end a
    // prize leaves only the claim button; without one, both close buttons show.
    claimButton->SetActive(IsNeedClaim());
    smallCloseButton->SetActive(!IsNeedClaim());
    closeButton->SetActive(timerHolder->IsEnd() && !IsNeedClaim());
    continueButton->SetActive(!timerHolder->IsEnd());
}

Task<> RushPopupCore::OnClickClaim()
{
    const std::optional<RewardInfos> prize = co_await HeroRush::Instance()->Claim();
    if (!prize && HeroRush::Instance()->Refusal().empty()) co_return; // without an answer he may try again
    // An empty prize is confirmed here. One with content waits for the tap in
    // RushGainRewardPopupCore. A refusal reaches the callback as nullopt.
    if (prize && prize->empty()) co_await HeroRush::Instance()->Confirm();
    if (OnClickClaimButton) OnClickClaimButton(prize);
}

void RushPopupCore::OnClickClose()
{
    if (OnClickCloseButton) OnClickCloseButton();
}

// ---- joining

Task<> RushJoinPopupCore::OnClickContinue()
{
    if (OnClickContinueButton) OnClickContinueButton();
    const bool hasJoined = co_await HeroRush::Instance()->Join();
    if (OnReceiveJoinResult) OnReceiveJoinResult(hasJoined);
}

void RushJoinPopupCore::OnClickClose()
{
    if (OnClickCloseButton) OnClickCloseButton();
}

// ---- the prize

void RushGainRewardPopupCore::Setup(RewardInfos claimed)
{
    prize = std::move(claimed);
    trophyHolder->Setup(OwnRank());
    rewardHolder->Setup(OwnRank()).Start();
}

Task<> RushGainRewardPopupCore::OnClick()
{
    const bool isConfirmed = prize.empty() || co_await HeroRush::Instance()->Confirm(); // without a prize the claim has done it
    if (OnClickTap) OnClickTap(isConfirmed ? std::optional(prize) : std::nullopt);
}

}
