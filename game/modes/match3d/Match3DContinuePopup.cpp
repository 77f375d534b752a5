/*
 * Asks coins for going on with a lost level: 300 the first time, then 500, then 700. Entering
 * fills in the reason, the price and the clock from the offer, and paying closes the popup with
 * true.
 */
#include "game/modes/match3d/Match3DContinuePopup.h"

#include "game/analytics/LogHelper.h"
#include "game/levels/LevelLife.h"
#include "game/rewards/Stake.h"

namespace Custom
{

REGISTER(Match3DContinuePopup)

int Match3DContinueOffer::Cost() const { return number == 1 ? 300 : number == 2 ? 500 : 700; }

auto Match3DContinuePopup::Samples() const -> std::vector<Sample>
{
    return {Match3DContinueOffer{{.isTrayFull = true}, 1, 47}, Match3DContinueOffer{{.isTimeOver = true}, 2},
            Match3DContinueOffer{{true, true}, 3}};
}

void Match3DContinuePopup::OnWillEnter()
{
    // With both reasons at once the title speaks of the tray only, while both pictures below are
    // shown.
    BeginOffer(Localized(Param().reason.isTrayFull ? "Out of Space!" : "Out of Time!"));
    price->SetText(std::to_string(Price()));
    outOfSpaceRoot->SetActive(Param().reason.isTrayFull);
    outOfTimesRoot->SetActive(Param().reason.isTimeOver);
    timeLeft->GetNode().Parent()->SetActive(!Param().reason.isTimeOver);
    timeLeft->SetText(Localized("MATCH3D_TIME_LEFT", fmt::format("{}:{:02}", Param().secondsLeft / 60, Param().secondsLeft % 60)));
}

void Match3DContinuePopup::PlayOnForCoins(int cost)
{
    GameSave::Stake::Add(RewardInfo::Coin(cost)); // until he plays on
    const std::string place = fmt::format("continue_zoziririd_{}", Param().number);
    // A log that fails must not keep him from what he has paid for, so Close stands outside.
    Guard([&]
    {
        LogHelper::SendGainLog(RewardInfo::Coin(cost), Q7NModule::CommonLog::MarrowbyStatus::USE, place);
        LogHelper::AddUsedItemOnClearInfoLogger(place + "_coin");
    });
    Close(true);
}

void Match3DContinuePopup::PrepareWarning(Sequence&) { goHeart->SetActive(LevelLife::IsAtStake()); }

}
