/*
 * Puts the daily reward into the event tab, with its picture and name following the reward
 * version. The tile stores nothing about the reward and asks DailyRewardMediator at each call, so
 * a claim or a change of version shows at the next query. Both ways of opening it end in
 * DailyRewardMediator::ShowPopup.
 */
#include "engine/drawing/Image.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/event_tab/TabEvent.h"

static const ListEntry hasRewardTile(TabEvent::Widgets, 30, [] { return "DailyRewardEventWidget"; });

/// Shows the calendar's picture or the eggs', whichever the player has.
class DailyRewardSpriteChanger final : public Component
{
    DESCRIBE(DailyRewardSpriteChanger, Component, targetImage, setNativeSize, dailyReward1, dailyReward2)

public:
    void Refresh()
    {
        targetImage->SetSprite(DailyRewardMediator::IsShowReward2Version() ? dailyReward2 : dailyReward1);
        // Comes after SetSprite, since the size has to fit the picture just chosen.
        if (setNativeSize) targetImage->SetNativeSize();
    }

protected:
    void OnEnabled() override { Refresh(); }

private:
    Weak<Image> targetImage;
    bool setNativeSize = false;
    Ref<Sprite> dailyReward1, dailyReward2;
};
REGISTER(DailyRewardSpriteChanger)

/// The tile in the event tab.
class DailyRewardEventWidget final : public DailyRewardableEventWidget
{
    DESCRIBE(DailyRewardEventWidget, DailyRewardableEventWidget, dailyRewardSpriteChanger)

public:
    std::string EventName() const override { return DailyRewardMediator::IsShowReward2Version() ? "Daily Chocolate Egg" : "Daily Reward"; }
    bool CanShow() const override { return !DailyRewardMediator::IsExpired(); }
    int UnlockLevel() const override { return DailyRewardMediator::UnlockLevel; }
    TimeSpan RemainTime() const override { return PlayerPrefsHelper::UntilMidnight(); }
    bool DidFinishToday() const override { return DailyRewardMediator::IsTodayReceived(); }
    // Started and not waited for, whereas ShowUnlockPopupAsync hands the same task to its caller
    // to await.
    void OpenWhenLock() override { DailyRewardMediator::ShowPopup().Start(); }
    Task<> ShowUnlockPopupAsync() override { return DailyRewardMediator::ShowPopup(); }

    void SetView() override
    {
        DailyRewardableEventWidget::SetView();
        // OnEnabled alone would miss a version that changes while the tile stays on.
        if (dailyRewardSpriteChanger) dailyRewardSpriteChanger->Refresh();
    }

private:
    Weak<DailyRewardSpriteChanger> dailyRewardSpriteChanger;
};
REGISTER(DailyRewardEventWidget)
