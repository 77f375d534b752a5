#pragma once

#include "engine/animation/Animation.h"
#include "game/events/anniversary/AnniversaryEvent.h"
#include "game/events/common/ChestPopup.h"
#include "game/ui/gauges/ProgressView.h"

class ChristmasSnowEffectHandler;
class EventLockButton;

/// One present in the row above the scene. Those ahead are locked, and rattle.
class AnniversaryEventTabButton final : public Component
{
    DESCRIBE(AnniversaryEventTabButton, Component, background, icon, separator, box, OnClick)

public:
    enum class BoxState { Locked, Next, Received };
    static constexpr float SelectedWidth = 138, Width = 105.5f;

    void Draw(BoxState state);
    void Place(float x, bool isSelected, bool hasSeparator, float duration);
    void ShakeLock();
    Task<> Change(BoxState state);
    void OnClick() { WhenTapped(); }

    std::function<void()> WhenTapped;

private:
    Weak<Node> background, icon, separator;
    Animator box{"00idle", "01idle", "02idle", "00", "01", "02"}; // locked, next, received, and how it gets there
};

/// The event's scene, to which each present adds something. Above it are the presents, below it the tickets for the next one. What the
/// player has won since his last visit is counted up, and each present that it pays for is opened. True when he wants to play.
class AnniversaryEventMainPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(AnniversaryEventMainPopup, BasePopupHandler, event, scene, figure, tabsButtons, gauge, box, words, reachedKey, over,
             playButton, continueButton, lockButton, infoButton, feast, tabToContinueText, snow, OnClickPlay, OnClickTutorial)

public:
    std::string GetName() const override { return event + "MainPopup"; }
    void OnWillEnter() override;
    void OnDidEnter() override { ShowNews().Start(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickPlay() { Close(true); }
    void OnClickTutorial();

private:
    using Tab = AnniversaryEventTabButton;

    AnniversaryEvent& Event() const { return SeasonEvent::Of<AnniversaryEvent>(event); }
    Tab::BoxState StateOf(int step) const;
    void ChangeTab(int step, float duration);
    void OnClickTab(int step);
    void SetProgressView(int step);
    void SetWords(int step, bool isReached);

    Task<> ShowNews();
    Task<> GiveLesson();
    Task<> ShowTicketProgress();
    Task<> PlayMainObjectAnim();
    Task<> UnlockNextTier();
    Task<> PlayCompleteEventAnim();

    std::string event, reachedKey = "POPUP_ANNIVERSARY_EVENT_MAIN_PROGRESS"; // of what is said of each present
    Animator scene{"00idle", Stages("{:02}idle", 1, 5), Stages("{:02}", 1, 5)}, figure{"idle", "move"};
    std::vector<Weak<Tab>> tabsButtons;
    Weak<ProgressView> gauge;
    Weak<ChestMark> box;
    Weak<Text> words;
    Weak<Node> over, playButton, continueButton, infoButton, feast, tabToContinueText;
    Weak<EventLockButton> lockButton;
    Weak<ChristmasSnowEffectHandler> snow; // only in winter
    bool isBusy = false;
};

/// Announces the event with what joining it has brought.
class AnniversaryEventStartPopup final : public Popup<>
{
    DESCRIBE(AnniversaryEventStartPopup, BasePopupHandler, event, rewards)

public:
    std::string GetName() const override { return event + "StartPopup"; }
    void OnWillEnter() override
    {
        rewards->SetDrawers(SeasonEvent::Of<AnniversaryEvent>(event).StartRewards(), 1, RewardDrawer::DrawFlag::WithGlow);
    }
    bool HandleClickOutside() const override { return true; }

private:
    std::string event;
    Weak<RewardDrawerHolder> rewards;
};

/// Says goodbye.
class AnniversaryEventCompletePopup final : public Popup<>
{
    DESCRIBE(AnniversaryEventCompletePopup, BasePopupHandler, event)

public:
    std::string GetName() const override { return event + "CompletePopup"; }
    bool HandleClickOutside() const override { return true; }

private:
    std::string event;
};
