/*
 * Fills the popups around the event's stage: the news that it starts or ends, the result after a
 * level, and the prizes. A prize is paid by DailyEvent before its popup opens, so the popup has
 * only to show it and let it fly. It opens with its parts hidden, reveals them in ShowEffectAsync,
 * and clears what is left of the animation when it closes.
 */
#include "game/events/daily_event/DailyEventPopups.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/app/ConstantText.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/EventLocks.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

using enum Const::ConstantTextKey;

REGISTER(DailyEventInfoPopup)
REGISTER(DailyEventReadyPopup)
REGISTER(DailyEventClearPopup)
REGISTER(DailyEventTutorialPopup)
REGISTER(DailyEventGainItemPopup)

// ---- news

static SavedValue<DateTime> shownDate{"ShownDailyEventStartPopupDate", OnPhone};

// Counts today as shown without opening anything, so ShowEventStartPopupIfCan stays silent until
// the date changes.
void DailyEventInfoPopup::SkipToday() { shownDate.SetToday(); }

Task<> DailyEventInfoPopup::ShowEventStartPopupIfCan()
{
    const DailyEvent& event = DailyEvent::Instance();
    // Whoever has won a level today knows of the event already.
    if (shownDate.IsToday() || !event.CanOpen() || event.TodayClearCount() > 0) co_return;
    // The news waits until the ordinary hearts are used up; the event's levels cost magic cards
    // instead.
    if (Q7NModule::HeartSystem::HeartSystemHelper::IsAnyHeart()) co_return;
    // Marked before the wait, so a second call meanwhile does nothing, and a refusal counts for
    // the day too.
    SkipToday();
    if (co_await PopupUtility::ShowAsync<DailyEventInfoPopup>(Start)) co_await PopupUtility::ShowAsync<DailyEventMainPopup>();
}

void DailyEventInfoPopup::OnWillEnter()
{
    const DailyEvent& event = DailyEvent::Instance();
    // Opened without a parameter, it tells of the end.
    const bool isStart = Param().value_or(End) == Start, isLocked = !event.IsAvailableLevel();
    descriptionText->SetText(Const::Text::GetLocalizedString(isStart ? DailyEventStart : DailyEventEnd));
    okButtonText->SetText(Localized(isStart ? "Play" : "Close"));
    // Exactly one of the two buttons is active, depending on the player's level and not on the
    // kind of news.
    lockButton->SetActive(isLocked, event.UnlockLevel);
    okButton->SetActive(!isLocked);
}

auto DailyEventReadyPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(2, [] { DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent); })};
}

bool DailyEventReadyPopup::DrawsEyeToBoosters() const { return !SwitchSceneManager::IsInLobby(); }

// ---- after a level

auto DailyEventClearPopup::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { DailyEvent::Instance().Pretend(2, 4); })};
}

void DailyEventClearPopup::OnWillEnter()
{
    // Drawn as it stands, not one step behind as on the stage: a count of 2 marks the first two
    // cards at once.
    const int count = DailyEvent::Instance().TodayClearCount();
    titleText->SetText(TitleHolder::TitleOf(count));
    for (size_t i = 0; i < levelsOfDay.size(); ++i)
    {
        levelsOfDay[i]->SetImmediately(int(i) < count);
        levelsOfDay[i]->ShowRotate(false);
    }
    // Hidden until OnDidEnter lets it grow, once the popup has arrived.
    nextButtonTfm->SetScale(0);
}

void DailyEventClearPopup::OnDidEnter()
{
    SimpleSound::Play("vavoz_clear");
    ScaleTo(*nextButtonTfm, 1, 0.3f).SetEase(EaseKind::OutBack);
}

// ---- rewards

Task<> DailyEventGainItemPopup::ShowDayReward()
{
    // Opens only if the payment went through, so a gift that is not due shows nothing and the
    // caller simply goes on.
    if (DailyEvent::Instance().PayDayReward()) co_await PopupUtility::ShowAsync<DailyEventGainItemPopup>({false, DailyEvent::DayReward()});
}

Task<> DailyEventGainItemPopup::ShowTreasure()
{
    if (DailyEvent::Instance().PayTreasure()) co_await PopupUtility::ShowAsync<DailyEventGainItemPopup>({true, DailyEvent::Treasure()});
}

auto DailyEventGainItemPopup::Samples() const -> std::vector<Sample>
{
    return {DailyEventPrize{false, DailyEvent::DayReward()}, DailyEventPrize{true, DailyEvent::Treasure()}};
}

void DailyEventGainItemPopup::OnWillEnter()
{
    Prepare({Param().rewards, {}, GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::None, DailyEvent::Instance().Origin});
    // A fade of the bars from an earlier claim could still be running and would overwrite the 0
    // set next.
    Tweens::KillTarget(*itemDestRoot);
    itemDestRoot->SetAlpha(0); // his bars come with the claim
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    for (const Weak<Node>& part : ofDay) part->SetActive(!Param().isTreasure);
    for (const Weak<Node>& part : ofTreasure) part->SetActive(Param().isTreasure);
    rewardRoot->SetScale(0);
    claimButtonTfm->SetScale(0);
    SimpleSound::Play("daily_event_end");
}

// The prize appears after 1.1 s and the claim button 0.9 s later, at 2 s. The lock holds until
// then. A day's gift keeps the same timing, though no box opens.
Task<> DailyEventGainItemPopup::ShowEffectAsync()
{
    const Cancellation::Token token = WhileInUse();
    const Q7NModule::Core::ScreenMultiLock lock;
    if (Param().isTreasure)
    {
        treasureBoxAnimator->SetTrigger("open");
        SimpleSound::Play("open_chest");
    }
    co_await Frame.Delay(1.1, token);
    ScaleTo(*rewardRoot, 1, 0.4f).SetEase(EaseKind::OutBack);
    co_await Frame.Delay(0.9, token);
    ScaleTo(*claimButtonTfm, 1, 0.3f).SetEase(EaseKind::OutBack);
}

void DailyEventGainItemPopup::OnClickClaim()
{
    // Not awaited: the bars appear while the rewards are already setting off.
    FadeTo(*itemDestRoot, 1, 0.3f);
    ShowAnimateGainAndClose().Start();
}

Task<> DailyEventGainItemPopup::GainRewardsWithAnimation()
{
    const Cancellation::Token token = WhileInUse();
    co_await FlyTogether();
    // Coins get 0.3 s more before the bars fade.
    if (coinRewardInfo) co_await Frame.Delay(0.3, token);
    token.ThrowIfCancelled();
    co_await FadeTo(*itemDestRoot, 0, 0.3f).Ended();
}

void DailyEventGainItemPopup::OnWillLeave()
{
    GainItemPopupBase::OnWillLeave();
    // Uses the same origin that was given to Prepare, so rewards cached under other origins stay.
    GainAnimateHelper::ClearCachedRewardInfos(DailyEvent::Instance().Origin); // whatever did not fly
}
