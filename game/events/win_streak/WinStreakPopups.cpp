/*
 * Shows the win streak in three popups and in one tile of the event tab. The streak itself stays
 * in WinStreakHelper: the popups read it when they are about to appear and keep no copy. The tile
 * opens the explaining popup and turns a yes into the ready popup. The shield offer learns of its
 * purchase from the store's status signal, not from the click, so its handler is in place before
 * anything can be bought.
 */
#include "game/events/win_streak/WinStreakPopups.h"

#include "game/data/RegularEventInvoker.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/SeasonRecord.h"
#include "game/events/win_streak/WinStreakBadges.h"
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/Prelude.h"
#include "platform/store/MarrowbyInstance.h"

REGISTER(WinStreakPopup)
REGISTER(BuyWinStreakProtectPopup)
REGISTER(CongratWinStreakPopup)

/// For pictures.
static std::function<void()> AfterWins(int streak)
{
    // The streak is captured by value, since the sample runs this only after AfterWins has
    // returned.
    return [streak]
    {
        if (SeasonRecord::OnlyEvents) SeasonRecord::OnlyEvents->insert("WinStreak");
        Custom::PlayerInfo::SetHighestClear(WinStreakHelper::UnlockLevel + streak);
        WinStreakHelper::SetCurrentWinStreakForce(streak);
    };
}

// ---- what it is about

auto WinStreakPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, AfterWins(0)), Sample({}, AfterWins(2)), Sample({}, AfterWins(12))};
}

void WinStreakPopup::OnWillEnter()
{
    const bool isOpen = WinStreakHelper::IsAvailableLevel();
    const auto tier = size_t(WinStreakHelper::CurrentRewardTier());
    // Tier 0 has no shine, so shine i belongs to tier i + 1: at tier 2 only shines[1] is lit,
    // while the flag goes to flagRoots[2].
    for (size_t i = 0; i < shines.size(); ++i) shines[i]->SetActive(i + 1 == tier);
    flag->SetActive(isOpen);
    // Tier 0 needs a root too, so there must be one more root than shines; at() throws when the
    // tier has none.
    flag->SetParent(*flagRoots.at(tier), false);
    // Puts the flag exactly on its new root, whatever offset it had before.
    flag->SetLocalPosition({});
    goPlayButton->SetActive(isOpen);
    lockButton->SetActive(!isOpen, WinStreakHelper::UnlockLevel - 1); // the win of that level is the first to count
}

/// What it shows is of the day on which it was opened; who is about to play is not disturbed.
void WinStreakPopup::OnEnabled()
{
    // The popup itself is the key of the handler; OnDisabled removes it by the same key.
    RegularEventInvoker::Worker::OnDayChanged.Add(*this, [this]
    {
        if (!PopupUtility::IsOpening<ReadyPopup>()) Close();
    });
}

void WinStreakPopup::OnDisabled() { RegularEventInvoker::Worker::OnDayChanged.Remove(*this); }

/// In the event tab.
class WinStreakEventWidget final : public EventWidget
{
    DESCRIBE(WinStreakEventWidget, EventWidget)

public:
    bool CanShow() const override { return true; }
    int UnlockLevel() const override { return WinStreakHelper::UnlockLevel - 1; } // the popup's lock says the same
    bool IsAvailableLevel() const override { return WinStreakHelper::IsAvailableLevel(); }
    std::string EventName() const override { return "Duvav's Cheer Gift"; }
    int OrderWhenAvailable() const override { return std::numeric_limits<int>::max(); } // it does not end
    void OpenWhenUnlock() override
    {
        PopupUtility::Show<WinStreakPopup>({}, [](bool wantsToPlay)
        {
            if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
        });
    }
    // A locked tile opens the same popup, which then shows its lock button and hides the flag and
    // the play button.
    void OpenWhenLock() override { OpenWhenUnlock(); }
};
REGISTER(WinStreakEventWidget)
static const ListEntry hasTile(TabEvent::Widgets, 60, [] { return "WinStreakEventWidget"; });

// ---- the shield

auto BuyWinStreakProtectPopup::Samples() const -> std::vector<Sample> { return {Sample({}, AfterWins(7)), Sample({}, AfterWins(23))}; }

void BuyWinStreakProtectPopup::OnWillEnter()
{
    badge->ShowCurrent();
    const auto* shield = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(std::string(WinStreakHelper::ShieldShopId));
    // Leaves before shield is dereferenced, and before a handler is added for an offer that cannot
    // be shown.
    if (!Assertion::Check(shield != nullptr, "(BuyWinStreakProtectPopup.OnWillEnter) WinStreak Protect ShopItem is null!!")) return Close();
    contents->SetDrawers(RewardInfo::FromPackages(shield->rewards));
    StoreSystem::ShowPrice(*priceText, *shield);
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string& id)
    {
        if (id == WinStreakHelper::ShieldShopId) OnBuyAfter().Start(); // also when it was approved only now: it must not be sold twice
    });
}

// The handler captures this popup, so it has to be out of the signal once the popup leaves.
void BuyWinStreakProtectPopup::OnWillLeave() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void BuyWinStreakProtectPopup::OnClickBuy()
{
    // Built before the flag is set below, because the capture takes the value of this moment. If
    // an earlier order is still open, earlier is true and a failed second try leaves the flag
    // true; without one it goes back to false.
    const auto failed = [earlier = WinStreakHelper::IsShieldOrdered()]
    {
        WinStreakHelper::IsShieldOrdered = earlier; // that one may still wait for approval
        StoreSystem::ShowFailPopup();
    };
    WinStreakHelper::IsShieldOrdered = true;
    // The store's own success popup is turned off because OnBuyAfter shows one; otherwise the
    // player would see two.
    StoreSystem::BuyItem(
        std::string(WinStreakHelper::ShieldShopId),
        {.where = "BuyWinStreakProtectPopup", .showGainAnimation = false, .showSuccessPopup = false, .callbackFail = failed})
        .Start();
}

Task<> BuyWinStreakProtectPopup::OnBuyAfter()
{
    // The offer stays open until the success popup has closed, and only then does its caller get
    // the answer true.
    co_await PopupUtility::ShowAsync<BuySuccessPopup>();
    Close(true);
}

// ---- a round number

auto CongratWinStreakPopup::Samples() const -> std::vector<Sample>
{
    // Rewards and streak are set to the same number, since the popup takes them from two different
    // places.
    return {Sample(WinStreakHelper::BonusRewardOf(10), AfterWins(10)), Sample(WinStreakHelper::BonusRewardOf(100), AfterWins(100))};
}

void CongratWinStreakPopup::OnWillEnter()
{
    badge->ShowCurrent();
    // The number comes from the helper but the rewards from the parameter, so the popup must open
    // while the streak still stands at the number they were given for.
    desc->SetText(Localized("WIN_STREAK_CONGRATS", WinStreakHelper::CurrentWinStreak()));
    SetRewards(Param(), WinStreakHelper::Origin);
}
