#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Object.h"

namespace Q7NModule::DailyRewardSystem
{

/// What one day of the calendar pays.
struct DailyReward
{
    DESCRIBE_RECORD(DailyReward, day, itemIds, itemCounts, isSpecial, extraParam)

    int day = 0; // from 1
    std::vector<std::string> itemIds;
    std::vector<int> itemCounts;
    bool isSpecial = false;
    std::string extraParam;

    std::vector<std::pair<std::string, int>> GetRewards() const;
};

/// What assets/DailyRewardDataCenter.json holds.
struct DailyRewardDataCenter
{
    DESCRIBE_RECORD(DailyRewardDataCenter, data)

    std::vector<DailyReward> data;
};

class IDailyRewardInitializer
{
public:
    virtual ~IDailyRewardInitializer() = default;
    virtual int MaxDay() const = 0;
    virtual bool IsLooping() const = 0;
    virtual bool NotResetIfMissed() const = 0;
    virtual bool IsOpen() const = 0;
};

class IDailyRewardListener
{
public:
    virtual ~IDailyRewardListener() = default;
    /// With the day that comes next, and its row.
    virtual void OnReceiveReward(int rewardDay, const DailyReward* reward) = 0;
    virtual void OnReset() = 0;
};

/// Counts the days of a calendar of login rewards. It moves on with each receipt, never with time alone, and gives nothing itself.
class DailyRewardSystem : public Engine::Object
{
public:
    static constexpr std::string_view DateKey = "DailyRewardSystemLastReceivedDate", DayKey = "DailyRewardSystemLastReceivedRewardDay";
    using ListenerList = std::vector<Engine::Weak<IDailyRewardListener>>;

    /// Throws when the table cannot be read.
    explicit DailyRewardSystem(std::unique_ptr<IDailyRewardInitializer> initializer, ListenerList listeners = {});

    const IDailyRewardInitializer& Initializer() const { return *initializer; }
    const std::vector<DailyReward>& DailyRewards() const { return dailyRewards; }
    const DailyReward* RewardOf(int day) const; // null when the table has no row for it
    virtual Engine::DateTime Today() const;

    bool GetReceivedToday() const { return LastReceivedDate() == Today(); }
    bool HasMissedLastDay() const { return LastReceivedDate() != Today().AddDays(-1); }
    bool HasReceiveAllRewards() const;
    /// The day after the last that was received, so it may lie beyond the calendar. Starts the calendar over when that is due.
    int GetRewardDayOfToday();
    const DailyReward* GetTodayReward() { return RewardOf(GetRewardDayOfToday()); }
    void SetReceivedToday();
    void ResetRewardDay(); // today stays received

private:
    static Engine::DateTime LastReceivedDate();
    static int LastReceivedRewardDay();

    std::unique_ptr<IDailyRewardInitializer> initializer;
    ListenerList listeners;
    std::vector<DailyReward> dailyRewards;
};

/// The game's one calendar.
struct DailyRewardHelper
{
    [[clang::no_destroy]] static inline Engine::Ref<DailyRewardSystem> Instance;

    static void Initialize(Engine::Ref<DailyRewardSystem> instance) { Instance = std::move(instance); }
    static bool IsOpen() { return Instance->Initializer().IsOpen(); }
    static bool GetReceivedToday() { return Instance->GetReceivedToday(); }
    static void SetReceivedToday() { Instance->SetReceivedToday(); }
    static const DailyReward* GetTodayReward() { return Instance->GetTodayReward(); }
    static void ResetRewardDay() { Instance->ResetRewardDay(); }
    static int GetRewardDayOfToday() { return Instance->GetRewardDayOfToday(); }
    static bool HasMissedLastDay() { return Instance->HasMissedLastDay(); }
    static bool HasReceiveAllReward() { return Instance->HasReceiveAllRewards(); }
};

}
