/*
 * Holds the rules for gaining, spending and unlimited windows, on top of the storage and clock
 * that a subclass supplies. Changes are written first and announced afterwards, so a listener that
 * reads the controller sees the new state.
 */
#include "platform/lives/IHeartController.h"

#include "engine/core/Clock.h"

namespace Q7NModule::HeartSystem
{

using namespace Engine;

void IHeartController::AddListener(Object& owner, const std::function<void()>& listener)
{
    OnGainHeart.Add(owner, [listener](int, GainFrom) { listener(); });
    OnGainInfinityHeart.Add(owner, [listener](int, GainFrom) { listener(); });
    OnEndInfinityHeart.Add(owner, listener);
}

void IHeartController::RemoveListener(const Object& owner)
{
    OnGainHeart.Remove(owner);
    OnGainInfinityHeart.Remove(owner);
    OnEndInfinityHeart.Remove(owner);
}

// The sum is made in 64 bits, so that neither a huge gain nor a negated count overflows before it
// is clamped. With 4 of 5 lives, a gain of 3 gives 5.
void IHeartController::AddToHeartCount(int64_t count)
{
    SetHeartCount(int(std::clamp<int64_t>(GetCurrentHeartCount() + count, 0, GetMaxHeartCount())));
}

void IHeartController::GainHeart(int count, GainFrom gainFrom)
{
    AddToHeartCount(count);
    // The earliest date stands for no life on its way, and it lets the next UseHeart start a fresh
    // interval.
    if (IsFullHeart()) SetShortestGainDate(DateTime::MinValue());
    OnGainHeart(count, gainFrom);
}

void IHeartController::UseHeart(int count)
{
    if (IsInfinityTime()) return;
    AddToHeartCount(-int64_t(count));
    // A running interval is kept. With 1800 seconds, a life spent at 10:00 sets 10:30, and another
    // spent at 10:10 leaves it there.
    if (GetNextGainHeartTime() < Now()) SetShortestGainDate(Now().AddSeconds(GetGainHeartSeconds()));
    OnGainHeart(-count, GainFrom::Use);
}

DateTime IHeartController::GetGainFullHeartTime()
{
    // Full lives have no next one, and nothing lies before the first date.
    const int afterTheNext = std::max(GetMaxHeartCount() - GetCurrentHeartCount() - 1, 0);
    // With 2 of 5 lives, the next at 10:30 and 1800 seconds each, two more follow it, which gives
    // 11:30.
    return GetNextGainHeartTime().AddSeconds(double(GetGainHeartSeconds()) * afterTheNext);
}

TimeSpan IHeartController::GetInfinityTimeSpan() { return std::max(InfinityEndDateTime() - Now(), TimeSpan()); }

void IHeartController::AddInfinityTime(int seconds, GainFrom gainFrom)
{
    // A window that has already ended counts from now, not from its old end.
    SetInfinityEndDateTime(std::max(InfinityEndDateTime(), Now()).AddSeconds(seconds));
    OnGainInfinityHeart(seconds, gainFrom);
}

Task<> IHeartController::StartHeartTimerAsync(Cancellation::Token token)
{
    while (true)
    {
        // Read before the wait and compared after it, so the end of a window is reported by the
        // one tick that sees it change.
        const bool isInfinity = Guard([&] { return IsInfinityTime(); });
        co_await Frame.Delay(1, token);
        Guard([&] { Tick(isInfinity && !IsInfinityTime()); });
    }
}

}
