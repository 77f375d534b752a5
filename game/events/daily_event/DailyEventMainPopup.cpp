/*
 * Runs the magician's stage from its opening to the start of a level. Draw first sets the whole
 * scene without motion, one step behind if a win is to be shown; OnEnterAsync then plays the
 * missing step, pays what is due through DailyEventGainItemPopup and ends with OfferNext, which
 * gives the play button back. Draw has to run first, because hasWon and shownWands tell the
 * animations where to start. The popup can close during a wait, so the longer steps check a token
 * before they touch its parts again. Play checks the event's phase and the player's cards once
 * more before a level starts.
 */
#include "game/events/daily_event/DailyEventMainPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Fades.h"
#include "game/app/CurtainHelper.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/daily_event/DailyEventPopups.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/time/TextTimer.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(LevelOfDay)
REGISTER(DailyEventHatChanger)
REGISTER(DailyEventMissionView)
REGISTER(DailyEventMainPopup)

// ---- its parts

void LevelOfDay::SetImmediately(bool completed)
{
    // The flare and the size of the mark are reset too, since SetCompletedAsync changes both. A
    // card drawn anew thus keeps nothing of an earlier animation.
    unclearGroup->SetAlpha(completed ? 0 : 1);
    clearGroup->SetAlpha(completed ? 1 : 0);
    flareEffect->SetActive(false);
    checkTfm->SetScale(1);
}

// Begins from the unwon look, so it can also be replayed on a card that is already marked. The
// fades take 0.3 s and the mark 0.5 s, so waiting for the mark covers both.
Task<> LevelOfDay::SetCompletedAsync()
{
    SetImmediately(false);
    flareEffect->SetActive(true);
    FadeTo(*unclearGroup, 0, 0.3f);
    FadeTo(*clearGroup, 1, 0.3f);
    checkTfm->SetScale(0);
    SimpleSound::Play("event_levelup");
    co_await ScaleTo(*checkTfm, 1, 0.5f).SetEase(EaseKind::OutBack).Ended();
}

void DailyEventHatChanger::Refresh()
{
    // Indexed by the day's number: 0, 5 and 6 give Friday, 1 to 4 give Monday to Thursday. Outside
    // 0 to 6, at() throws. The children must bear exactly these names, or none of them counts as
    // today's.
    constexpr std::array<std::string_view, 7> names{"Friday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Friday"};
    const std::string_view today = names.at(size_t(DailyEvent::Instance().DayOfWeek()));
    for (const Ref<Node>& child : GetNode().Children())
    {
        const bool isIt = child->Name() == today;
        // Without dims, today's child alone stays active and sizes are left as they are. With dims
        // the others stay visible, paler and smaller; a child that has no Opacity still changes
        // its size.
        if (!dims) child->SetActive(isIt);
        else if (auto* const opacity = child->Get<Opacity>()) opacity->SetAlpha(isIt ? 1 : 0.45f);
        if (dims) child->SetScale(isIt ? 1.25f : 0.85f);
    }
}

// Turning it off shrinks shineTfm alone; flare stays active.
void DailyEventMissionView::Shine(bool isOn)
{
    if (isOn) flare->SetActive(true);
    ScaleTo(*shineTfm, isOn ? 1 : 0, 0.15f).SetEase(isOn ? EaseKind::OutBack : EaseKind::OutSine);
}

// ---- as it opens

auto DailyEventMainPopup::Samples() const -> std::vector<Sample>
{
    // Both samples open without a win: one level won and 4 wands, then three levels won and 7
    // wands, which shows the text for a finished day instead of the cards.
    const auto with = [](int clears, int wands) { return [=] { DailyEvent::Instance().Pretend(clears, wands); }; };
    return {Sample(std::nullopt, with(1, 4)), Sample(std::nullopt, with(3, 7))};
}

void DailyEventMainPopup::OnWillEnter()
{
    DailyEvent::Instance().IsUpdateUser();
    // The handler compares with shownDay, which Draw sets, so a change of date closes the popup
    // only if the event itself has moved to another day. Otherwise just the clocks are drawn
    // again.
    RegularEventInvoker::Worker::OnDayChanged.Add(*this, [this]
    {
        if (DailyEvent::Instance().Today() != shownDay) Close(); // the levels that it offers are gone
        else DrawClocks();
    });
    Draw(Param().has_value());
}

/// As it was before the win that is shown now.
void DailyEventMainPopup::Draw(bool afterWin)
{
    DailyEvent& event = DailyEvent::Instance();
    event.BeginDay();
    hasWon = afterWin;
    isAtRest = false;
    shownDay = event.Today();
    // Today's wand is held back only when the win being shown is the one that finished the day. An
    // earlier finished day is drawn as it stands.
    const bool hasWand = hasWon && event.IsClearToday(), hasTreasure = event.OwesTreasure();
    const int clears = event.TodayClearCount();
    fullScreenLightEffect->SetActive(false);
    missionFlareEffect->SetActive(false);
    todayReward->SetActive(false);
    effectTitle->SetAlpha(0);
    DrawClocks();

    // With 4 wands, the last just won, 3 are drawn and ShowWonDay adds the fourth. If the treasure
    // is owed, the stored count is not used: the bar stands one short of WeekCount when today's
    // wand is still to fly, or at 0 when OnEnterAsync is to fill it in one go.
    shownWands = hasTreasure ? (hasWand ? DailyEvent::WeekCount - 1 : 0) : event.MagicWandCount() - (hasWand ? 1 : 0);
    ChangeWands(shownWands, 0).Start();
    todayBar->ChangeImmediately(GetProgressValue(hasWon ? clears - 1 : clears));
    // After the third win the cards are still shown, two of them marked, because ShowWonDay marks
    // the last one and fades over to the finished text itself.
    ShowLevels(hasWon ? clears - 1 : clears, clears == DailyEvent::LevelCountPerWeek && !hasWon);
    // Off while something is still to be shown; OfferNext decides again at the end.
    okButton->SetEnabled(!hasWon && !hasTreasure && !event.IsClearToday());
    characterAnimator->Play(hasWon || hasTreasure ? "03Idle" : event.IsClearToday() ? "completeIdle" : "00Idle");
}

/// A show that has begun goes on past midnight. Then there is nothing left to count down to: the next one is open.
void DailyEventMainPopup::DrawClocks()
{
    const DailyEvent& event = DailyEvent::Instance();
    const bool isNextOpen = event.RemainTime() <= TimeSpan();
    clearAllText->SetText(
        Localized(isNextOpen ? "DailyEventNextIsOpen" : "DailyEventAchieveDayOfWeek", Localized(event.Today().ToString("dddd"))));
    // Both parts are set, whichever is visible, since ShowWonDay can fade from one to the other
    // without drawing the clocks again.
    for (const Weak<Opacity>& part : {onGoing, clearToday}) part->GetNode().GetBelow<CountdownText>(true)->GetNode().SetActive(!isNextOpen);
}

/// The cards, or what is said when all are won.
void DailyEventMainPopup::ShowLevels(int clearCount, bool isOver)
{
    // Alpha and active state are set together: an inactive part would stay hidden at full alpha,
    // and ShowWonDay counts on clearToday starting from 0.
    onGoing->SetAlpha(isOver ? 0 : 1);
    onGoing->GetNode().SetActive(!isOver);
    clearToday->SetAlpha(isOver ? 1 : 0);
    clearToday->GetNode().SetActive(isOver);
    for (size_t i = 0; i < levelsOfDay.size(); ++i)
    {
        levelsOfDay[i]->SetImmediately(int(i) < clearCount);
        levelsOfDay[i]->ShowRotate(false);
    }
}

void DailyEventMainPopup::OfferNext()
{
    const int clears = DailyEvent::Instance().TodayClearCount();
    // Cards count from 0, so after one win the second card turns. After three wins no index
    // matches and the button stays off.
    for (size_t i = 0; i < levelsOfDay.size(); ++i) levelsOfDay[i]->ShowRotate(int(i) == clears);
    okButton->SetEnabled(clears < DailyEvent::LevelCountPerWeek);
}

Task<> DailyEventMainPopup::OnEnterAsync()
{
    const Cancellation::Token token = WhileInUse();
    DailyEvent& event = DailyEvent::Instance();
    {
        // The lock lasts for this block only. Held any longer, it would still be there when the
        // tutorial opens and waits for the player.
        const ScreenMultiLock lock;
        co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    }
    token.ThrowIfCancelled();
    // Either sign is enough to skip the tutorial: the event's own flag or the record that the
    // popup was once seen.
    if (!event.HasShownTutorial() && !HaveEverSeen(DailyEventTutorialPopup::DescribedName))
    {
        {
            const ScreenMultiLock lock;
            co_await Frame.Delay(0.5, token);
        }
        co_await PopupUtility::ShowAsync<DailyEventTutorialPopup>();
        token.ThrowIfCancelled();
    }
    event.HasShownTutorial = true;
    // Coins still waiting to be shown come before the event's own show, so that the two do not
    // overlap.
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::BonusCoin);
    token.ThrowIfCancelled();
    if (hasWon) co_await ShowWin();
    else if (event.OwesTreasure()) // for wands that came all at once
    {
        {
            const ScreenMultiLock lock;
            characterAnimator->SetTrigger("04");
            co_await ChangeWands(DailyEvent::WeekCount, 1);
        }
        token.ThrowIfCancelled();
        co_await ClearAllProcess();
    }
    else if (const int clears = event.TodayClearCount(); clears > 0 && !event.IsClearToday())
        co_await levelsOfDay.at(size_t(clears) - 1)->SetCompletedAsync(); // where he left off
    token.ThrowIfCancelled();
    // Asked of the calendar and not of the event, and only after the show, so a win from Friday
    // night is still seen in full. OfferNext is skipped, and isAtRest stays false.
    if (PlayerPrefsHelper::Today().DayOfWeek() == DailyEvent::Saturday) co_return Close(); // Friday's show was the week's last
    OfferNext();
    isAtRest = true;
}

// Takes the same two steps as a real opening. The hats are refreshed by hand because OnEnabled
// does not come again while the popup stays open.
void DailyEventMainPopup::ShowAgain(bool afterWin)
{
    for (DailyEventHatChanger* const hats : GetNode().GetAllBelow<DailyEventHatChanger>()) hats->Refresh();
    Draw(afterWin);
    OnEnterAsync().Start();
}

// ---- what a won level has brought

Task<> DailyEventMainPopup::ChangeTodayBar(float value) { return todayBar->ChangeAsync(value, 0.5f); }

/// When the bar has grown, they are counted anew and the box shakes.
Task<> DailyEventMainPopup::ChangeWands(int count, float duration)
{
    const float ratio = float(count) / DailyEvent::WeekCount;
    // Set before the bar moves, so it holds the target while the animation runs. With a duration
    // of 0 no wait is reached, and callers can start this without awaiting it.
    shownWands = count;
    if (duration > 0)
    {
        const Cancellation::Token token = WhileInUse();
        co_await wandBar->ChangeAsync(ratio, duration);
        token.ThrowIfCancelled();
        ShakeRotation(*rewardChest, {0, 0, 15}, 1);
    }
    else wandBar->ChangeImmediately(ratio);
    wandCount->SetText(fmt::format("{}/{}", count, DailyEvent::WeekCount));
}

Task<> DailyEventMainPopup::ShowWin()
{
    const Cancellation::Token token = WhileInUse();
    const int clears = DailyEvent::Instance().TodayClearCount();
    // The day's last win has a longer show of its own, with the gift and the wand. It takes its
    // own locks, so this one must not be held around it.
    if (clears == DailyEvent::LevelCountPerWeek) co_return co_await ShowWonDay();
    const ScreenMultiLock lock;
    co_await ChangeTodayBar(GetProgressValue(clears));
    token.ThrowIfCancelled();
    characterAnimator->SetTrigger("04");
    // The check keeps an index of -1 from at(), should the count be 0.
    if (clears > 0) co_await levelsOfDay.at(size_t(clears) - 1)->SetCompletedAsync();
}

Task<> DailyEventMainPopup::ShowWonDay()
{
    const Cancellation::Token token = WhileInUse();
    {
        const ScreenMultiLock lock;
        // Stops at 0.6, between the 0.3 of two wins and the full bar, so the last card gets its
        // mark before the end is reached.
        co_await ChangeTodayBar(0.6f);
        token.ThrowIfCancelled();
        todayReward->SetActive(true);
        co_await levelsOfDay.back()->SetCompletedAsync();
        co_await Frame.Delay(0.5, token);
        co_await ChangeTodayBar(1);
        token.ThrowIfCancelled();
        characterAnimator->SetTrigger("04");
    }
    // Outside the locks, since the player has to tap to claim the gift.
    co_await DailyEventGainItemPopup::ShowDayReward();
    token.ThrowIfCancelled();
    // Kept for the rest of the method, because the treasure is paid before the later checks ask
    // about it.
    const bool hasTreasure = DailyEvent::Instance().OwesTreasure();
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.3, token);
        co_await ShowEarnMissionAsync();
        token.ThrowIfCancelled();
        if (!hasTreasure) DelayedCall(0.3f, [] { SimpleSound::Play("magichat_knock"); }).SetTarget(*this);
        // Makes up for the wand that Draw held back: 3 becomes 4, or WeekCount - 1 becomes a full
        // bar.
        co_await ChangeWands(shownWands + 1, 0.5f);
        token.ThrowIfCancelled();
    }
    if (hasTreasure) co_await ClearAllProcess();
    token.ThrowIfCancelled();

    const ScreenMultiLock lock;
    if (!hasTreasure) // the magician has tipped his hat long ago: there is no pose to wait for
    {
        DelayedCall(0.4f, [] { SimpleSound::Play("shine_hat"); }).SetTarget(*this);
        SimpleSound::Play("Dailyevent_switch");
    }
    // Made active while its alpha is still 0, so it fades in without a jump; onGoing is switched
    // off only when its fade has ended.
    clearToday->GetNode().SetActive(true);
    FadeTo(*onGoing, 0, 0.5f);
    co_await FadeTo(*clearToday, 1, 0.5f).Ended();
    token.ThrowIfCancelled();
    onGoing->GetNode().SetActive(false);
    if (!hasTreasure) characterAnimator->SetTrigger("complete");
}

/// The wand appears, is admired and flies to the others. All else grows dark meanwhile.
Task<> DailyEventMainPopup::ShowEarnMissionAsync()
{
    const Ref<Node> wand(rewardTargetTfm.IfAlive()), title(&effectTitle->GetNode());
    const Weak<DailyEventMissionView> view = wand->Get<DailyEventMissionView>();
    // Remembered because the flight moves the node itself. It is put back at the end, so a
    // repeated show starts from the same place.
    const Vector3 start = wand->LocalPosition();
    wand->SetScale(0);
    wand->SetActive(true);
    SimpleSound::Play("zurivore_block");
    CurtainHelper::ShowAsync(Camera::Main(), 10000, 0.3f, {wand, title}).Start();
    FadeTo(*effectTitle, 1, 0.15f).SetEase(EaseKind::OutSine);
    const auto arrive = [this]
    {
        SimpleSound::Play("sfx_reward_chest_get_item");
        missionFlareEffect->SetActive(true);
        VibrationHelper::VibrateLevel2();
        DelayedCall(1, [light = missionFlareEffect] { light->SetActive(false); }).SetTarget(*missionFlareEffect);
    };
    // The wand has grown at 0.3 s and rests until 1.3 s, when the light and the curtain go. The
    // flight lasts from 1.3 to 2.1 s; the shrinking put in at 1.5 s takes 0.6 s and so ends just
    // as it arrives. The last 0.4 s leave time for the flare.
    co_await Sequence::Make()
        .Append(ScaleTo(*wand, 1, 0.3f).SetEase(EaseKind::OutBack))
        .CallAt(0.15f, [view] { view->Shine(true); })
        .Wait(1)
        .Call(
            [this, view]
    {
        view->Shine(false);
        FadeTo(*effectTitle, 0, 0.15f);
        CurtainHelper::HideAsync(1).Start();
    })
        .Append(MoveTo(*wand, missionTarget->Position(), 0.8f).SetEase(EaseKind::InBack))
        .Insert(1.5f, ScaleTo(*wand, 0, 0.6f).SetEase(EaseKind::InQuad))
        .Call(arrive)
        .Wait(0.4f)
        .SetTarget(*this)
        .Ended();
    wand->SetActive(false);
    wand->SetLocalPosition(start);
}

/// The box opens, and the bar begins anew. The magician takes his bow only when today's levels are won, too.
Task<> DailyEventMainPopup::ClearAllProcess()
{
    const Cancellation::Token token = WhileInUse();
    co_await DailyEventGainItemPopup::ShowTreasure();
    token.ThrowIfCancelled();
    // Read after the payment, so the bar shows what is left, without motion.
    ChangeWands(DailyEvent::Instance().MagicWandCount(), 0).Start();
    if (!DailyEvent::Instance().IsClearToday()) co_return;
    fullScreenLightEffect->SetActive(true);
    characterAnimator->SetTrigger("complete");
    SimpleSound::Play("daily_event_end");
    DelayedCall(0.3f, [] { SimpleSound::Play("yellow_voice"); }).SetTarget(*this);
    DelayedCall(0.8f, [] { SimpleSound::Play("baby_yeah"); }).SetTarget(*this);
    const ScreenMultiLock lock;
    co_await ::Utility::AnimatorExtension::WaitForCurrentClip(*characterAnimator);
}

// ---- what can be touched

void DailyEventMainPopup::OnClickInfo() { PopupUtility::Show<DailyEventTutorialPopup>(); }

void DailyEventMainPopup::Say(std::string_view key, MessageBubble::Location location, float tailX)
{
    using namespace MessageBubble;
    // The location and the tail's offset go together: right with 105, middle with 0, left with
    // -115.
    MessageBubbleHelper::ShowAsync(Localized(key), location, tailX, TailLocation::Above, BubbleLength::Short, *toastBubbleRoot, {}).Start();
}

// The box is what ten wands open; the hats are the days, which bring the smaller gift.
void DailyEventMainPopup::OnClickTreasureBox() { Say("Custom_DailyEvent_OnClickHat", MessageBubble::Location::Right, 105); }
void DailyEventMainPopup::OnClickProgressHat() { Say("Clear 3 daily levels[newline]to win rewards!", MessageBubble::Location::Middle, 0); }
void DailyEventMainPopup::OnClickProgressMagicWand() { Say("Custom_DailyEvent_OnClickWand", MessageBubble::Location::Left, -115); }

/// A day can end while this is open.
Task<> DailyEventMainPopup::Play()
{
    DailyEvent& event = DailyEvent::Instance();
    // Brings the event up to the present day before its phase and next level are read.
    event.BeginDay();
    if (event.Phase() != SeasonPhase::Running)
    {
        Close();
        co_return PopupUtility::Show<DailyEventInfoPopup>(DailyEventInfoPopup::Type::End);
    }
    if (!DailyEventLifeController::Instance().HasAnyOrOffers()) co_return;
    constexpr auto kind = Custom::LevelPlayMode::DailyEvent;
    // Read once, so the level that the player is asked about is the one that starts.
    const int level = event.NextLevelIndex();
    if (co_await Custom::LevelKind::Of(kind).AskToPlay(level)) LevelRoad::Start(Custom::PlayPageParam::Of(kind, level));
}
