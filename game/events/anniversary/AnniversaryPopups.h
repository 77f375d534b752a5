#pragma once

#include "engine/animation/Animation.h"
#include "game/events/anniversary/AnniversaryEvent.h"
#include "game/events/common/ChestPopup.h"
#include "game/ui/gauges/ProgressView.h"

class ChristmasSnowEffectHandler;
class EventLockButton;

/// One present in the row above the scene. Those ahead are locked, and rattle.
class AnniversaryEventTabButton final : public Engine::Component
{
    DESCRIBE(AnniversaryEventTabButton, Component, background, icon, separator, box, OnClick)

public:
    enum class BoxState { Locked, Next, Received };
    static constexpr float SelectedWidth = 138, Width = 105.5f;

    void Draw(BoxState state);
    void Place(float x, bool isSelected, bool hasSeparator, float duration);
    void ShakeLock();
    Engine::Task<> Change(BoxState state);
    void OnClick() { WhenTapped(); }

    std::function<void()> WhenTapped;

private:
    Engine::Weak<Engine::Node> background, icon, separator;
    Engine::Animator box{"00idle", "01idle", "02idle", "00", "01", "02"}; // locked, next, received, and how it gets there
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

    Engine::Task<> ShowNews();
    Engine::Task<> GiveLesson();
    Engine::Task<> ShowTicketProgress();
    Engine::Task<> PlayMainObjectAnim();
    Engine::Task<> UnlockNextTier();
    Engine::Task<> PlayCompleteEventAnim();

    std::string event, reachedKey = "POPUP_ANNIVERSARY_EVENT_MAIN_PROGRESS"; // of what is said of each present
    Engine::Animator scene{"00idle", Engine::Stages("{:02}idle", 1, 5), Engine::Stages("{:02}", 1, 5)}, figure{"idle", "move"};
    std::vector<Engine::Weak<Tab>> tabsButtons;
    Engine::Weak<ProgressView> gauge;
    Engine::Weak<ChestMark> box;
    Engine::Weak<Engine::Text> words;
    Engine::Weak<Engine::Node> over, playButton, continueButton, infoButton, feast, tabToContinueText;
    Engine::Weak<EventLockButton> lockButton;
    Engine::Weak<ChristmasSnowEffectHandler> snow; // only in winter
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
    Engine::Weak<RewardDrawerHolder> rewards;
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
