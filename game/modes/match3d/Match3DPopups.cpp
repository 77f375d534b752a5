#include "game/modes/match3d/Match3DPopups.h"

#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/modes/match3d/SweetWeekend.h"
#include "game/rewards/Stake.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"

namespace Custom
{

using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::Wallet;

REGISTER(Match3DClearPopup)
REGISTER(Match3DContinuePopup)
REGISTER(Match3DFailPopup)
REGISTER(Match3DQuitPopup)
REGISTER(Match3DInfoPopup)
REGISTER(Match3DEventTutorialPopup)

// ---- a win

void Match3DClearPopup::OnWillEnter()
{
    SimpleSound::Play("sfx_clearpopup");
    title->SetText(Localized("LEVEL_NUMBER", Param() + 1));
    next->SetText(Localized(Param() + 1 == SweetWeekend::LevelCount ? "Close" : "Next"));
}

void Match3DClearPopup::OnClickNext() { Close(); }

// ---- a defeat that can be mended

auto Match3DContinuePopup::Samples() const -> std::vector<Sample>
{
    return {Match3DContinueOffer{{.isTrayFull = true}, 300, 1}, Match3DContinueOffer{{.isTimeOver = true}, 500, 2},
            Match3DContinueOffer{{true, true}, 700, 3}};
}

void Match3DContinuePopup::OnWillEnter()
{
    SimpleSound::Play("sfx_outofmovepopup");
    isPaid = false;
    title->SetText(Localized(Param().reason.isTrayFull ? "Out of Space!" : "Out of Time!"));
    price->SetText(fmt::format("{}", Param().price));
    outOfSpaceRoot->SetActive(Param().reason.isTrayFull);
    outOfTimesRoot->SetActive(Param().reason.isTimeOver);
}

void Match3DContinuePopup::OnClickPlayOn()
{
    const int cost = Param().price;
    if (isPaid) return;
    if (Wallet::GetItemCount(ItemId::Coin) < cost) return PopupUtility::Show<StorePopup>();
    if (!Wallet::Use(ItemId::Coin, cost, "")) return;
    isPaid = true;
    GameSave::Stake::Add(RewardInfo::Coin(cost)); // until he plays on
    const std::string place = fmt::format("continue_zoziririd_{}", Param().number);
    LogHelper::SendGainLog(RewardInfo::Coin(cost), Q7NModule::CommonLog::MarrowbyStatus::USE, place);
    LogHelper::AddUsedItemOnClearInfoLogger(place + "_coin");
    Close(true);
}

void Match3DContinuePopup::OnClickQuit() { Close(false); }

// ---- one that cannot

void Match3DFailPopup::OnWillEnter()
{
    SimpleSound::Play("fail");
    title->SetText(Localized("LEVEL_NUMBER", Param() + 1));
}

void Match3DFailPopup::OnClickRetry()
{
    if (HeartSystemHelper::IsAnyHeart()) Close(true);
    else PopupUtility::Show<HeartPurchasePopup>();
}

void Match3DFailPopup::OnClickQuit() { Close(false); }

// ---- leaving

auto Match3DQuitPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { HeartSystemHelper::AddInfinityTime(600, GainFrom::Unknown); })};
}

void Match3DQuitPopup::OnWillEnter()
{
    goHeart->SetActive(!HeartSystemHelper::IsInfinityTime());
    keepsHeart->SetActive(HeartSystemHelper::IsInfinityTime());
}

void Match3DQuitPopup::OnClickPlayOn() { Close(false); }

void Match3DQuitPopup::OnClickQuit() { Close(true); }

// ---- the weekend

auto Match3DInfoPopup::Samples() const -> std::vector<Sample>
{
    const auto unlock = [] { PlayerInfo::SetHighestClear(SweetWeekend::Instance().UnlockLevel); };
    return {Sample(Match3DNews::Open, unlock), Sample(Match3DNews::Complete), Sample(Match3DNews::Over),
            Sample(Match3DNews::Open, [] { PlayerInfo::SetHighestClear(1); })};
}

void Match3DInfoPopup::OnWillEnter()
{
    static constexpr const char* words[] = {"MATCH3D_EVENT_OPEN", "MATCH3D_EVENT_COMPLETE", "MATCH3D_EVENT_OVER"};
    const SweetWeekend& event = SweetWeekend::Instance();
    const bool isInvitation = Param() == Match3DNews::Open, isLocked = isInvitation && !event.IsUnlocked();
    description->SetText(Localized(words[int(Param())]));
    lockButton->SetActive(isLocked, event.UnlockLevel);
    startButton->GetNode().SetActive(isInvitation && !isLocked);
    startButton->SetText(Localized("Play"), SweetWeekend::MinutesOfLives);
    playButton->SetActive(!isInvitation);
}

}
