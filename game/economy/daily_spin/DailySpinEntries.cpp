/*
 * Puts two ways to the wheel into the lobby: an icon in the side bar and a tile in the event tab.
 * Both open DailySpinPopup and ask DailySpinHelper for their state, keeping no rules of their own.
 * The icon also listens to OnSpinAfter while it is enabled, so that its picture follows the spins.
 */
#include "foundation/caches/CacheHelpers.h"
#include "game/app/ConstantText.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/economy/daily_spin/DailySpinPopup.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/Prelude.h"

using Q7NModule::ResourceCacheSystem::SpriteCacheHelper;

static const ListEntry hasIcon(SideBarController::Icons, 20, [] { return "DailySpinIcon"; });
static const ListEntry hasWheelTile(TabEvent::Widgets, 20, [] { return "DailySpinEventWidget"; });

/// At the edge of the lobby, until the day's spins are used up.
class DailySpinIcon final : public AlwaysOpenedSideBarIcon
{
    DESCRIBE(DailySpinIcon, AlwaysOpenedSideBarIcon, spinBgImage, OnClick)

public:
    // This needs the level as well, so below it only CanShowLockIcon holds, and after the last
    // bonus spin neither does.
    bool CanShow() const override { return DailySpinHelper::CanShowUI(); }
    bool CanShowLockIcon() const override { return !DailySpinHelper::IsAvailableLevel(); }
    int UnlockLevel() const override { return DailySpinHelper::UnlockLevel(); }
    int FixedOrder() const override { return 1; }
    void Initialize() override { Refresh(); }
    void Refresh() { RedrawAsync().Start(); }
    void OnClick() { PopupUtility::Show<DailySpinPopup>(); }

    Task<> RedrawAsync() override
    {
        co_await SideBarIcon::RedrawAsync();
        const bool isBonus = DailySpinHelper::GetCurrentData().usedFreeSpin;
        // The image is held weakly and may have gone during the wait above.
        if (spinBgImage) spinBgImage->SetSprite(SpriteCacheHelper::Get(isBonus ? "icon_spin_bonus" : "icon_spin"));
    }

protected:
    void OnEnabled() override { DailySpinHelper::OnSpinAfter.Add(*this, &DailySpinIcon::Refresh); }
    void OnDisabled() override { DailySpinHelper::OnSpinAfter.Remove(*this); }

private:
    Weak<Image> spinBgImage;
};
REGISTER(DailySpinIcon)

/// The tile in the event tab.
class DailySpinEventWidget final : public DailyRewardableEventWidget
{
    DESCRIBE(DailySpinEventWidget, DailyRewardableEventWidget)

public:
    std::string EventName() const override { return "Daily Spin"; }
    int UnlockLevel() const override { return DailySpinHelper::UnlockLevel(); }
    // The counts start again with the calendar day, not some hours after a spin.
    TimeSpan RemainTime() const override { return PlayerPrefsHelper::UntilMidnight(); }
    // Only bonus spins count here, so the free one alone does not finish the day.
    bool DidFinishToday() const override { return DailySpinHelper::HasSpinedAllToday(); }
    // The popup opens while locked too, and shows its lock button then.
    void OpenWhenLock() override { PopupUtility::Show<DailySpinPopup>(); }
    Task<> ShowUnlockPopupAsync() override { co_await PopupUtility::ShowAsync<DailySpinPopup>(); }
};
REGISTER(DailySpinEventWidget)
