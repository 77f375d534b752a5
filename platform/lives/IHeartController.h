#pragma once

#include "engine/core/Cancellation.h"
#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Event.h"

namespace Q7NModule::HeartSystem
{

NAMED_ENUM(GainFrom, Unknown, Use, Buy, Earn, Earn_Time, Earn_AD, Earn_Post)

struct HeartInitializer
{
    int MaxHeartCount = 5;
    int GainHeartSeconds = 1800; // positive
};

/// The player's lives, called hearts: a count up to a maximum, one more after each interval, and windows of time in which spending
/// one costs nothing. These are the rules; a controller says where the count and the two dates are kept. All dates are local.
class IHeartController : public Engine::Object
{
public:
    using DateTime = Engine::DateTime;
    using TimeSpan = Engine::TimeSpan;
    static constexpr std::string_view ShortestGainDateKey = "HEART_SYSTEM_SHORTEST_GAIN_DATE",
                                      InfinityTimeKey = "HEART_SYSTEM_INFINITY_TIME";

    Engine::Event<int, GainFrom> OnGainHeart; // the count that was asked for; negative when spent
    Engine::Event<int, GainFrom> OnGainInfinityHeart; // seconds
    Engine::Event<> OnEndInfinityHeart;
    /// For a view that redraws after any of the three.
    void AddListener(Engine::Object& owner, const std::function<void()>& listener);
    void RemoveListener(const Engine::Object& owner);

    const HeartInitializer Initializer;
    int GetMaxHeartCount() const { return Initializer.MaxHeartCount; }
    int GetGainHeartSeconds() const { return Initializer.GainHeartSeconds; }

    virtual int GetCurrentHeartCount() = 0;
    virtual void GainHeart(int count, GainFrom gainFrom);
    virtual void UseHeart(int count);
    virtual bool IsAnyHeart() { return GetCurrentHeartCount() > 0; }
    bool IsFullHeart() { return GetCurrentHeartCount() >= GetMaxHeartCount(); }

    /// Negative once the life is due, and while the lives are full.
    virtual TimeSpan GetRemainGainHeartTimeSpan() { return GetNextGainHeartTime() - Now(); }
    virtual DateTime GetNextGainHeartTime() = 0;
    virtual DateTime GetGainFullHeartTime();

    bool IsInfinityTime() { return GetInfinityTimeSpan() > TimeSpan(); }
    TimeSpan GetInfinityTimeSpan();
    /// Added to what is left of a window; a negative time shortens it.
    virtual void AddInfinityTime(int seconds, GainFrom gainFrom);

protected:
    explicit IHeartController(HeartInitializer initializer) : Initializer(initializer) {}

    virtual DateTime Now() = 0;
    virtual void SetHeartCount(int count) = 0; // from zero to the maximum
    virtual void SetShortestGainDate(DateTime date) = 0;
    virtual DateTime InfinityEndDateTime() = 0;
    virtual void SetInfinityEndDateTime(DateTime date) = 0;

    /// Once a second. A tick that fails does not end the loop, or no more lives would come until the next start.
    Engine::Task<> StartHeartTimerAsync(Engine::Cancellation::Token token);
    virtual void Tick(bool hasWindowEnded) = 0;
    bool IsHeartDue() { return !IsFullHeart() && !IsInfinityTime() && GetNextGainHeartTime() < Now(); }

private:
    void AddToHeartCount(int64_t count);
};

}
