/*
 * Keeps the lives in the player's store and hands out those that time has earned. The count and
 * both dates are read from the store at each call and written back at once, so no copy in memory
 * can fall behind. The timer loop of the base calls Tick about once a second, and Tick catches up
 * on all intervals that have passed, also those from before the start.
 */
#include "platform/lives/HeartController.h"

#include "engine/store/Store.h"
#include "foundation/utility/DateTimeExtension.h"
#include "platform/time/ServerTime.h"

namespace Q7NModule::HeartSystem
{

using namespace Engine;
using Utility::ToExactDateTimeOrDefault, Utility::ToExactString;

Ref<HeartController> HeartController::Create(HeartInitializer initializer)
{
    const auto controller = New<HeartController>(initializer);
    controller->StartHeartTimer();
    return controller;
}

DateTime HeartController::Now()
{
    // Server time is preferred and turned into local time, as all stored dates are local. Without
    // it the device's clock decides.
    DateTime trusted;
    return TimeUtility::ServerTime::Instance().TryGetServerTime(trusted) ? trusted.ToLocalTime() : DateTime::Now();
}

// With nothing stored yet, the player starts with full lives.
int HeartController::GetCurrentHeartCount() { return Store::Main().GetInt(keys.Count, GetMaxHeartCount()); }
void HeartController::SetHeartCount(int count) { Store::Main().SetInt(keys.Count, count); }

DateTime HeartController::GetNextGainHeartTime() { return ToExactDateTimeOrDefault(Store::Main().GetString(keys.NextGainDate)); }
void HeartController::SetShortestGainDate(DateTime date) { Store::Main().SetString(keys.NextGainDate, ToExactString(date)); }

DateTime HeartController::InfinityEndDateTime() { return ToExactDateTimeOrDefault(Store::Main().GetString(keys.InfinityEndDate)); }
void HeartController::SetInfinityEndDateTime(DateTime date) { Store::Main().SetString(keys.InfinityEndDate, ToExactString(date)); }

void HeartController::AddInfinityTime(int seconds, GainFrom gainFrom)
{
    // Filled before the base raises OnGainInfinityHeart, so listeners already read the full count.
    // OnGainHeart is not raised for this.
    SetHeartCount(GetMaxHeartCount());
    IHeartController::AddInfinityTime(seconds, gainFrom);
}

void HeartController::StartHeartTimer()
{
    // A second start while the timer is going does nothing, or two loops would tick side by side.
    if (!IsTimerGoing()) StartHeartTimerAsync(tokenSource.emplace().GetToken()).Start();
}

void HeartController::StopHeartTimer()
{
    if (tokenSource) tokenSource->Cancel();
    tokenSource.reset();
}

void HeartController::Tick(bool hasWindowEnded)
{
    if (const int interval = GetGainHeartSeconds(); interval > 0 && IsHeartDue())
    {
        const DateTime due = GetNextGainHeartTime();
        // With 1800 seconds, a life due at 10:00 and the time now 11:10, 4200 / 1800 + 1 gives 3
        // lives, and the next is due at 11:30.
        const int64_t count = int64_t((Now() - due).TotalSeconds()) / interval + 1;
        // The date must be moved before GainHeart, which resets it when the lives become full.
        SetShortestGainDate(due + TimeSpan(count * interval * TimeSpan::TicksPerSecond));
        GainHeart(int(std::min<int64_t>(count, std::numeric_limits<int>::max())), GainFrom::Earn_Time);
    }
    if (hasWindowEnded) OnEndInfinityHeart();
}

}
