/*
 * Shows the lives and the countdown to the next one. RemainTimeText runs a loop that rewrites its
 * text, and HeartTimer supplies the time for it. HeartStatusBar waits for the controller, listens
 * to its events and at each one redraws everything and restarts the timer, whose loop may have run
 * out by then.
 */
#include "platform/lives/HeartViews.h"

#include "engine/core/Clock.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Q7NModule::HeartSystem
{

using namespace Engine;

REGISTER(RemainTimeText)
REGISTER(HeartTimer)
REGISTER(HeartStatusBar)

void RemainTimeText::OnEnabled()
{
    if (autoStartOnEnable) Start();
}

void RemainTimeText::Start()
{
    // The old loop is ended first, so that two never write into the same text. While inactive no
    // new one is made, and IsGoing() stays false.
    Stop();
    if (IsActive()) CoTimer(coTimer.emplace().GetToken()).Start();
}

void RemainTimeText::Stop()
{
    if (coTimer) coTimer->Cancel();
    coTimer.reset();
}

Task<> RemainTimeText::CoTimer(Cancellation::Token token)
{
    if (!IsInitialized()) co_await Frame.Until([this] { return IsInitialized(); }, token);
    const Weak<Text> timerText = GetNode().Get<Text>();
    // The text is written once even when the time is already negative.
    do {
        timerText->SetText(GetTimerText(GetRemainTime()));
        co_await Frame.Delay(0.5, token);
    } while (GetRemainTime() >= TimeSpan());
}

std::string RemainTimeText::GetTimerText(TimeSpan remainTime)
{
    const int days = remainTime.Days(), hours = remainTime.Hours(), minutes = remainTime.Minutes(), seconds = remainTime.Seconds();
    // Exactly a day and exactly an hour belong to the longer forms, or they would read 00:00:00 and 00:00.
    if (remainTime.TotalDays() > 2) return fmt::format("{} Days", days);
    // Exactly 48 hours still come here and read "2D 00:00:00", while 50 hours read "2 Days".
    if (remainTime.TotalDays() >= 1) return fmt::format("{}D {:02}:{:02}:{:02}", days, hours, minutes, seconds);
    if (remainTime.TotalHours() >= 1) return fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
    return fmt::format("{:02}:{:02}", minutes, seconds);
}

TimeSpan HeartTimer::GetRemainTime()
{
    return HeartSystemHelper::IsInfinityTime() ? HeartSystemHelper::GetInfinityTimeSpan() : HeartSystemHelper::GetRemainGainHeartTimeSpan();
}

bool HeartTimer::IsInitialized() { return HeartSystemHelper::IsInitialized(); }

Task<> HeartStatusBar::Join()
{
    if (!HeartSystemHelper::IsInitialized()) co_await Frame.Until(HeartSystemHelper::IsInitialized, WhileEnabled());
    // The bar is the owner of all three subscriptions, which lets OnDisabled remove them together.
    // The Refresh after it shows what happened before the bar was listening.
    HeartSystemHelper::Controller->AddListener(*this, [this] { Refresh(); });
    Refresh();
}

void HeartStatusBar::OnDisabled()
{
    // A bar disabled before there was a controller has nothing to remove.
    if (HeartSystemHelper::IsInitialized()) HeartSystemHelper::Controller->RemoveListener(*this);
}

void HeartStatusBar::Refresh()
{
    const bool isInfinite = HeartSystemHelper::IsInfinityTime(), showsMax = !isInfinite && HeartSystemHelper::IsFullHeart();
    heartCountText->SetText(std::to_string(HeartSystemHelper::GetCurrentHeartCount()));
    infinityHeart->SetActive(isInfinite);
    maxText->SetActive(showsMax);
    // The node is switched before Start(), which begins no loop while the timer is inactive. With
    // full lives, Start() thus only stops the old loop.
    timer->GetNode().SetActive(!showsMax);
    timer->Start();
}

}
