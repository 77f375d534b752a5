/*
 * Shows the event's screen: a row of presents, a scene that changes with each one opened, and a
 * gauge of tickets for the selected one. OnWillEnter draws the stored state at rest. ShowNews then
 * plays what is new: the lesson for a first visit, the counting of tickets and opening of
 * presents, and the feast when all are there. While tickets are counted, isBusy keeps the player's
 * taps from moving the row.
 */
#include "game/events/anniversary/AnniversaryPopups.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/events/common/RulesLesson.h"
#include "game/Prelude.h"
#include "game/ui/effects/BackgroundEffects.h"
#include "game/ui/EventLocks.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

/// How badges become presents, on one page.
class AnniversaryEventTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(AnniversaryEventTutorialPopup, SequentialTutorialPopup, event)

public:
    // Built from the edition's name, so one class serves them all. It has to match the name that
    // OnClickTutorial opens.
    std::string GetName() const override { return event + "TutorialPopup"; }

private:
    std::string event;
};

REGISTER(AnniversaryEventTabButton)
REGISTER(AnniversaryEventMainPopup)
REGISTER(AnniversaryEventStartPopup)
REGISTER(AnniversaryEventCompletePopup)
REGISTER(AnniversaryEventTutorialPopup)

// ---- a present in the row

void AnniversaryEventTabButton::Draw(BoxState state)
{
    // Names with idle are the states at rest. The same numbers without it are movements: 00 shakes
    // the lock, 01 leads to the next present, 02 to a received one.
    box->Play(state == BoxState::Locked ? "00idle" : state == BoxState::Next ? "01idle" : "02idle");
}

void AnniversaryEventTabButton::Place(float x, bool isSelected, bool hasSeparator, float duration)
{
    // The x given is the left edge, while the node is placed by its middle, so half the width is
    // added.
    const float width = isSelected ? SelectedWidth : Width, scale = isSelected ? 1 : 0.75f;
    background->SetActive(isSelected);
    GetNode().Get<Button>()->SetInteractable(!isSelected);
    separator->SetActive(hasSeparator);
    MoveAnchoredTo(GetNode(), {x + width / 2, 0, 0}, duration);
    SizeTo(GetNode(), {width, GetNode().Size().y}, duration);
    ScaleTo(*icon, scale, duration);
}

void AnniversaryEventTabButton::ShakeLock()
{
    SimpleSound::Play("locked");
    box->Play("00");
}

// Meant for Next and Received only, as everything but Next plays the opening. The task ends with
// the animation, so a caller can line up what follows.
Task<> AnniversaryEventTabButton::Change(BoxState state)
{
    if (state == BoxState::Next) SimpleSound::Play("unlock");
    box->Play(state == BoxState::Next ? "01" : "02");
    return box->StateEnded();
}

// ---- the screen

auto AnniversaryEventMainPopup::Samples() const -> std::vector<Sample>
{
    const auto of = [this](int opened, int tickets)
    {
        return Sample({}, [name = event, opened, tickets]
        {
            auto& shown = SeasonEvent::Of<AnniversaryEvent>(name);
            // Tickets come on top of the price of the opened presents: with a first goal of 10,
            // one opened and 5 tickets pretend 15 earned.
            const int earned = shown.LadderOf(1).GoalBefore(opened) + tickets;
            shown.Pretend(earned, opened, earned, opened == 2);
            // Otherwise the lesson would start over the sample.
            AnniversaryEventRecorder::IsTutorialPlayed = true;
        });
    };
    return {of(0, 9), of(1, 5), of(2, 100), of(3, 0), of(4, 50)};
}

void AnniversaryEventMainPopup::OnWillEnter()
{
    const SeasonPhase phase = Event().Phase();
    const bool isLocked = phase == SeasonPhase::Locked, isOver = phase == SeasonPhase::Owing;
    Event().HasNewChest = false;
    for (int step = 0; step < int(tabsButtons.size()); ++step)
    {
        tabsButtons[size_t(step)]->Draw(StateOf(step));
        tabsButtons[size_t(step)]->WhenTapped = [this, step] { OnClickTab(step); };
    }
    // With five tabs and all five received there is no sixth to select, so the last one stays
    // selected. The scene has one state more than there are tabs, and shows 05idle then.
    ChangeTab(std::min(Event().RewardReceivedCount(), int(tabsButtons.size()) - 1), 0);
    scene->Play(fmt::format("{:02}idle", std::min(Event().RewardReceivedCount(), int(tabsButtons.size()))));
    figure->Play("idle");
    // Play and continue exclude each other, and a locked event shows neither, only the lock with
    // its level.
    playButton->SetActive(!isLocked && !isOver);
    continueButton->SetActive(isOver);
    lockButton->SetActive(isLocked, Event().UnlockLevel);
    over->SetActive(isOver);
    words->GetNode().SetActive(!isOver);
    feast->SetActive(false);
    tabToContinueText->SetActive(false);
    if (snow) snow->SetSnowEffect(SortingLayer::Default, 0); // where it stands in the template: behind the presents and the words
}

auto AnniversaryEventMainPopup::StateOf(int step) const -> Tab::BoxState
{
    // Steps count from 0, so the number received is also the index of the next one: with 2
    // received, steps 0 and 1 are received, 2 is next, and the others are locked.
    const int opened = Event().RewardReceivedCount();
    return step < opened ? Tab::BoxState::Received : step == opened ? Tab::BoxState::Next : Tab::BoxState::Locked;
}

/// Clicks also when the next present comes forward by itself.
void AnniversaryEventMainPopup::ChangeTab(int step, float duration)
{
    if (duration > 0) SimpleSound::Play("button_click");
    // Centres a row of one wide tab and otherwise narrow ones. Were they 200 and 100 wide, five
    // tabs would take 600 and begin at -300.
    float x = -(Tab::SelectedWidth + Tab::Width * float(tabsButtons.size() - 1)) / 2;
    for (int i = 0; i < int(tabsButtons.size()); ++i)
    {
        const bool isLast = i + 1 == int(tabsButtons.size());
        // No separator touches the selected tab, and none follows the last. With tab 2 of five
        // selected, counted from 0, only tabs 0 and 3 have one.
        tabsButtons[size_t(i)]->Place(x, i == step, i != step && i != step - 1 && !isLast, duration);
        x += i == step ? Tab::SelectedWidth : Tab::Width;
    }
    SetProgressView(step);
}

void AnniversaryEventMainPopup::OnClickTab(int step)
{
    if (isBusy) return;
    // A locked present only shakes, and the selection stays. Received ones can be looked at again.
    if (StateOf(step) == Tab::BoxState::Locked) return tabsButtons.at(size_t(step))->ShakeLock();
    ChangeTab(step, 0.3f);
}

/// One that was received shows all its tickets.
void AnniversaryEventMainPopup::SetProgressView(int step)
{
    NameFailure("AnniversaryEventProgressView.SetInfo : ", [&]
    {
        const int goal = Event().Ladder().GetTier(step).goal;
        // Uses the count the player has seen, not what he has earned, so the gauge stands where he
        // left it and ShowTicketProgress can fill it from there.
        const int tickets = StateOf(step) == Tab::BoxState::Received ? goal : std::min(Event().LastConfirmedTicketCount(), goal);
        gauge->UpdateBarAsync(tickets, goal, 0).Start();
        // ShowTicketProgress hides the box before a present is opened, so it is switched on again
        // here.
        box->GetNode().SetActive(true);
        box->Draw(Event(), step);
        SetWords(step, tickets == goal);
    });
}

void AnniversaryEventMainPopup::SetWords(int step, bool isReached)
{
    // The keys count from 1: step 0 reads the one that ends in _1.
    words->SetText(Localized(isReached ? fmt::format("{}_{}", reachedKey, step + 1) : "POPUP_CHRISTMAS_EVENT_MAIN_PROGRESS"));
}

void AnniversaryEventMainPopup::OnClickTutorial()
{
    UITutorial::SetTrigger(GetName());
    PopupUtility::ShowByNameAsync(event + "TutorialPopup").Start();
}

// ---- what happens by itself

Task<> AnniversaryEventMainPopup::ShowNews()
{
    if (!AnniversaryEventRecorder::IsTutorialPlayed() && Event().Phase() == SeasonPhase::Running)
        co_await NameFailure("AnniversaryEventMainPopup.CheckTutorialPlayed : ", GiveLesson());
    isBusy = true;
    co_await ShowTicketProgress();
    isBusy = false;
    // The popup may have closed during the counting, and the feast must not start then.
    WhileInUse().ThrowIfCancelled();
    if (Event().IsComplete()) co_await PlayCompleteEventAnim();
}

Task<> AnniversaryEventMainPopup::GiveLesson()
{
    const std::string words = Localized("Tap the <color=#ff0000>info button</color> to[newline]see how does it work");
    co_await PointAtRules(*this, *infoButton, words, {50, 500}, [] { AnniversaryEventRecorder::IsTutorialPlayed = true; }, false);
    // Waits until this popup is on top again, or the tickets would be counted beneath the rules.
    co_await Frame.Until([this] { return PopupUtility::CurrentPopup().Get() == this; }, WhileInUse()); // he has read the rules
}

/// Ends with the popup, and when a present cannot be opened.
Task<> AnniversaryEventMainPopup::ShowTicketProgress()
{
    // Each turn deals with one present, and tickets beyond its goal carry over. With goals of 10,
    // 20 and 30 and 35 earned, the first turn counts 10 and opens, the second counts 20 and opens,
    // and the third shows 5 and stops.
    const Cancellation::Token token = WhileInUse();
    const RewardLadder& ladder = Event().Ladder();
    while (!token.IsCancelled() && !Event().IsComplete())
    {
        const int step = Event().RewardReceivedCount(), goal = ladder.GetTier(step).goal;
        const int tickets = std::min(Event().TicketCount(), goal);
        std::optional<PageSpeedHandler::Hurry> hurry(std::in_place);
        if (tickets > Event().LastConfirmedTicketCount())
        {
            const ScreenMultiLock lock;
            co_await gauge->UpdateBarAsync(tickets, goal, 0.7f);
            token.ThrowIfCancelled();
        }
        // Written before the present is opened, so a popup that closes there does not count the
        // same tickets again next time.
        Event().Progress().Counted = ladder.GoalBefore(step) + tickets;
        if (tickets < goal) break;

        // Given up while the chest popup is open, and taken again for the animations after it.
        hurry.reset();
        box->GetNode().SetActive(false);
        co_await ChestPopup::ShowOf(Event());
        token.ThrowIfCancelled();
        // The number received has not risen, so the present was not opened. Going on would offer
        // the same one without end. The view is set again to bring back the hidden box.
        if (Event().RewardReceivedCount() == step) co_return SetProgressView(step);
        SetWords(step, true);
        hurry.emplace();
        co_await PlayMainObjectAnim();
        co_await UnlockNextTier();
    }
}

Task<> AnniversaryEventMainPopup::PlayMainObjectAnim()
{
    const ScreenMultiLock lock;
    // Runs after the present is booked, so the count names the movement into the new state: 02
    // after the second, which then rests as the 02idle of OnWillEnter.
    scene->Play(fmt::format("{:02}", Event().RewardReceivedCount()));
    figure->Play("move");
    SimpleSound::Play("event_appear");
    SimpleSound::Play("event_gingerbread");
    co_await scene->StateEnded();
    figure->Play("idle");
}

Task<> AnniversaryEventMainPopup::UnlockNextTier()
{
    // The present just opened is next - 1, so at least one must have been received. After the last
    // there is no tab to unlock, and the view stays on that one.
    const int next = Event().RewardReceivedCount();
    const ScreenMultiLock lock;
    co_await tabsButtons.at(size_t(next) - 1)->Change(Tab::BoxState::Received);
    if (next == int(tabsButtons.size())) co_return SetProgressView(next - 1);
    co_await tabsButtons[size_t(next)]->Change(Tab::BoxState::Next);
    ChangeTab(next, 0.3f);
}

/// Everything is there: the scene has its feast, until the player taps.
Task<> AnniversaryEventMainPopup::PlayCompleteEventAnim()
{
    constexpr double dancing = 2;
    {
        // Covers the dancing and the wait for the tap, and ends with this block, before the popup
        // closes. Taps during the first two seconds do not end the feast, since the input is asked
        // only after the delay.
        const ScreenMultiLock lock;
        playButton->SetActive(false);
        continueButton->SetActive(false);
        feast->SetActive(true);
        figure->Play("move");
        SimpleSound::Play("event_finish");
        co_await Frame.Delay(dancing, WhileInUse());
        tabToContinueText->SetActive(true);
        co_await Frame.Until([] { return Input::IsAnyDown(); }, WhileInUse());
    }
    SimpleSound::Stop("event_finish");
    Close();
}
