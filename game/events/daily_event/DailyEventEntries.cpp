// Where the magic show takes part: the lobby, the levels' popups and reminders.

#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/Define.h"
#include "game/data/TimeHelper.h"
#include "game/events/common/EventViews.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/daily_event/DailyEventPopups.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/CurrentGameData.h"
#include "game/lobby/community/CommunityHelper.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/ui/time/TextTimer.h"
#include "game/ui/tutorial/UITutorialPopup.h"

namespace
{

DailyEvent& MagicShow() { return DailyEvent::Instance(); }

// ---- the lobby

class DailyEventIcon final : public EventIcon
{
    DESCRIBE(DailyEventIcon, EventIcon, OnClick)

public:
    TimeSpan RemainTimeUntilEnd() const override { return MagicShow().RemainTime(); }
    void OnClick()
    {
        // A locked player gets the explanation instead of the stage, and the badge stays as it is.
        if (CanShowLockIcon()) return MagicShow().OpenStartPopup();
        BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::DailyEvent);
        // While a tutorial popup is on top, the tap is passed on as its trigger and the stage is
        // not opened from here.
        if (PopupUtility::CurrentPopup().As<UITutorial::UITutorialPopup>()) UITutorial::SetTrigger("DailyEventIcon");
        else OpenShow().Start();
    }

private:
    /// A day can end meanwhile, and with it the show.
    Task<> OpenShow()
    {
        co_await PopupUtility::ShowAsync<DailyEventMainPopup>();
        if (!CanShow()) SideBarController::RedrawAll();
    }
};

class DailyEventWidget final : public DailyRewardableEventWidget
{
    DESCRIBE(DailyEventWidget, DailyRewardableEventWidget)

public:
    std::string EventName() const override { return "CUSTOM_DailyEvent_Title"; }
    // Does not ask for the weekday, unlike Phase(), so the tile can also be there on a weekend.
    bool CanShow() const override { return SeasonRecord::MayRun(MagicShow().Name); }
    int UnlockLevel() const override { return MagicShow().UnlockLevel; }
    TimeSpan RemainTime() const override { return MagicShow().RemainTime(); }
    bool DidFinishToday() const override { return !MagicShow().IsShown(); }
    void OpenWhenLock() override { MagicShow().OpenStartPopup(); }
    Task<> ShowUnlockPopupAsync() override
    {
        // Ends quietly on a weekend or for a locked player, before the badge is touched.
        if (!MagicShow().CanOpen()) co_return;
        BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::DailyEvent);
        co_await PopupUtility::ShowAsync<DailyEventMainPopup>();
    }
};

REGISTER(DailyEventIcon)
REGISTER(DailyEventWidget)

const ListEntry hasIcon(SideBarController::Icons, 35, [] { return "DailyEventIcon"; });
const ListEntry hasTile(TabEvent::Widgets, 25, [] { return "DailyEventWidget"; });
const ListEntry countsToTheNextShow(CountdownText::Ends, "NextShow", [](const std::string&) { return MagicShow().RemainTime(); });
/// To the weekday that the template's `of` names. While it lasts, the countdown is over.
const ListEntry countsToAWeekday(CountdownText::Ends, "Weekday", [](const std::string& name)
{
    // On a Friday (5), Monday (1) gives -4, and (-4 + 7) % 7 = 3 days. For today's own weekday it
    // gives 0, so the target is the midnight that has passed and the result is not positive.
    const DateTime today = PlayerPrefsHelper::Today();
    const int days = int(ValueOf<DayOfWeek>(name).value()) - today.DayOfWeek();
    return today.AddDays((days + 7) % 7) - PlayerPrefsHelper::Now();
});

/// Until he has been there once, it is always news. So it is for those who knew it before it changed.
bool IsNew() { return MagicShow().CanOpen() && !BasePopupHandler::HaveEverSeen(DailyEventMainPopup::DescribedName); }

const ListEntry isNewsFromTheStart(Director::WithPlatform, Director::Late::DailyEvent, []
{
    // Raised anew at each start of the game until the main popup has been seen.
    if (IsNew()) BadgeMediator::UpdateBadge(true, BadgeMediator::BadgeType::DailyEvent);
});

const ListEntry beginsTheDay(Lobby::BeforeSetup, 0, []
{
    // The order matters: with a level's day still held, BeginDay would take it for today and would
    // not begin the real one.
    MagicShow().LetTodayGo();
    MagicShow().BeginDay();
});

const EntryStep introducesIt("DailyEventStart", {.FromLevel = EntryPhase::Invitations + 90}, []() -> Task<>
{
    // IsUpdateUser says true just once, so it is called only when the stage can open; otherwise
    // the answer would be used up on a weekend or by a locked player. Forgetting that the main
    // popup was seen makes IsNew true below.
    if (MagicShow().CanOpen() && MagicShow().IsUpdateUser()) BasePopupHandler::SetHaveEverSeen(DailyEventMainPopup::DescribedName, false);
    const Ptr<DailyEventIcon> icon = SideBarController::GetIcon<DailyEventIcon>();
    // The stage is introduced only when its icon is in the side bar and active.
    if (!IsNew() || !icon || !icon->GetNode().IsActive()) co_return;
    BadgeMediator::UpdateBadge(true, BadgeMediator::BadgeType::DailyEvent);
    // Asked last, so that no turn is taken when there is nothing to introduce.
    if (!Invitations::TakeTurn()) co_return;
    // The info popup has its own step below, with a higher order number; it is told to skip today
    // before the stage opens.
    DailyEventInfoPopup::SkipToday();
    co_await PopupUtility::ShowAsync<DailyEventMainPopup>();
    // Runs after the stage is closed, when the day may have been won or may have ended.
    SideBarController::RedrawAll();
});

const EntryStep invitesWithoutLives("DailyEventInvitation", {.FromLevel = EntryPhase::Invitations + 100},
                                    DailyEventInfoPopup::ShowEventStartPopupIfCan);

const ListEntry isDoneForToday(Community::CommunityHelper::NothingLeftToday, 10,
                               [] { return MagicShow().CanOpen() && MagicShow().IsClearToday(); });

// ---- what a lost level costs

bool IsOfTheShow() { return Custom::CurrentGameData::Kind().mode == Custom::LevelPlayMode::DailyEvent; }

class DailyEventLifeFailInfo final : public FailInfo
{
    DESCRIBE(DailyEventLifeFailInfo, FailInfo, warningBubble)

public:
    bool CanShow() const override { return IsOfTheShow() && Custom::LevelLife::IsAtStake(); }
    void Redraw() override
    {
        // The card was paid when the level began, so a count of 0 means that none is left for
        // another try. The bubble is optional in the template.
        if (warningBubble) warningBubble->SetActive(DailyEventLifeController::Instance().GetCurrentHeartCount() < 1);
    }

private:
    Weak<Node> warningBubble; // that it was the last magic card
};

/// With this very level the day would have been won.
class DailyEventWandFailInfo final : public FailInfo
{
    DESCRIBE(DailyEventWandFailInfo, FailInfo)

public:
    // True at two wins, when a third would have completed the day and brought the wand.
    bool CanShow() const override { return IsOfTheShow() && MagicShow().TodayClearCount() == DailyEvent::LevelCountPerWeek - 1; }
};

REGISTER(DailyEventLifeFailInfo)
REGISTER(DailyEventWandFailInfo)

const ListEntry showsCards(ContinuePopup::LifeBars, 10, []() -> std::optional<std::string>
{
    // For levels of other kinds the empty answer leaves the choice of bar to others.
    if (IsOfTheShow()) return "DailyEventLifeStatusBar";
    return std::nullopt;
});
const ListEntry warnsOfCard(FailInfo::Lines, FailInfoOrder::DailyEvent, [] { return "DailyEventLifeFailInfo"; });
const ListEntry warnsOfWand(FailInfo::Lines, FailInfoOrder::DailyEventLast, [] { return "DailyEventWandFailInfo"; });

// ---- reminders

/// While there are levels left today: that both magic cards are back.
class DailyEventPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        DailyEventLifeController& lives = DailyEventLifeController::Instance();
        // Nothing is planned on a weekend, for a locked player, once the day is won, or while no
        // card is missing.
        if (MagicShow().Phase() != SeasonPhase::Running || lives.IsFullHeart()) co_return;
        const DateTime full = lives.GetGainFullHeartTime();
        // A reminder past midnight would speak of a day that is over. With no card at 23:30, the
        // second is more than an hour away, so none is sent.
        if (full.Date() == PlayerPrefsHelper::Today()) co_yield PushInfoFactory::Create(PushMessageKey::DailyTrick2, full);
    }
};
const GamePushes::Entry<DailyEventPush> remindsOfTheShow(GamePushes::Resting);

}
