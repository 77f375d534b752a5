/*
 * Counts the lives in the wallet and gives back those that time has earned, on top of the rules in
 * IHeartController. One stored date, the moment when the next life is due, drives it: Regenerate
 * turns the time since then into lives and moves the date on. That runs at creation, on each Tick,
 * when the app comes back from a pause and before a life is spent. The count is cached between
 * wallet events, and a second stored date marks the end of unlimited lives.
 */
#include "game/rewards/CustomHeartController.h"

#include "engine/scene/Scene.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::InventoryItem, Q7NPlatform::Store::Wallet;

static const ValueAt<DateTime> shortestGainDate{std::string(CustomHeartController::ShortestGainDateKey)},
    infinityEnd{std::string(CustomHeartController::InfinityTimeKey)};

// The count travels with the wallet, whose events empty its cache.
static const DataSyncTarget syncsTheHearts([](SyncDataContainer& container)
{ container.AddSyncData(CustomHeartController::ShortestGainDateKey, DataType::DateTime); });
static const DataSync::LaterDate endOfUnlimitedLives{std::string(CustomHeartController::InfinityTimeKey)};

static const ListEntry startsTheHearts(Director::WithPlatform, Director::Late::Hearts,
                                       [] { HeartSystemHelper::Initialize(CustomHeartController::Create()); });

Ref<CustomHeartController> CustomHeartController::Create()
{
    const auto made = New<CustomHeartController>();
    Wallet::loadingDoneCallback.Add(*made, [lives = made.Get()] { lives->cachedHeartCount.reset(); });
    Wallet::itemChangedCallback.Add(*made, [lives = made.Get()](const InventoryItem& item, int)
    {
        if (item.id == ItemId::Heart) lives->cachedHeartCount.reset();
    });
    Scenes::Paused.Add(*made, [lives = made.Get()](bool isPaused)
    {
        if (!isPaused) lives->Regenerate(); // a quick tap on the refill would pay for those that are due
    });
    made->Regenerate();
    made->StartHeartTimerAsync(made->tokenSource.GetToken()).Start();
    return made;
}

// ---- where things are kept

DateTime CustomHeartController::Now() { return PlayerPrefsHelper::Now(); }

int CustomHeartController::GetCurrentHeartCount()
{
    // Read from the wallet again only after an event has emptied the cache. A wallet that holds
    // more than five reads as five, and one below zero as none.
    if (!cachedHeartCount) cachedHeartCount = std::clamp(Wallet::GetItemCount(ItemId::Heart), 0, GetMaxHeartCount());
    return *cachedHeartCount;
}

void CustomHeartController::SetHeartCount(int count)
{
    const int delta = count - GetCurrentHeartCount();
    if (delta > 0) Wallet::Gain(ItemId::Heart, delta, "CustomHeartController");
    if (delta < 0) Wallet::Use(ItemId::Heart, -delta, "CustomHeartController");
    // Set after the wallet calls, since the wallet's change event empties the cache.
    cachedHeartCount = count;
}

DateTime CustomHeartController::GetNextGainHeartTime()
{
    const DateTime now = Now();
    // Without a stored date the next life counts as due a day ago, which Regenerate turns into a
    // full bar: 86400 seconds are capped at 9000, and 9000 / 1800 + 1 = 6 is capped at 5.
    const DateTime stored = shortestGainDate.IsStored() ? shortestGainDate() : now.AddDays(-1);
    const TimeSpan interval = TimeSpan::FromSeconds(GetGainHeartSeconds());
    if (stored - now <= interval) return stored;

    const std::string message = fmt::format("Heart Time Forced Change to {0}!! (Now: {1})", stored.ToString(), now.ToString());
    if (Define::IsTesting()) Q7NLogger::LogWarning(message);
    else LogHelper::SendAssertLog("CustomHeartController.ShortestGainDate.Get", message, false);

    // A date up to one minute beyond the interval is logged but kept. Past that, whole intervals
    // are taken off, rounded up: for a date 100 minutes ahead the excess is 100 - 30 - 1 = 69
    // minutes, which takes three intervals, and the date ends 10 minutes ahead. The result lies
    // more than one and at most 31 minutes ahead.
    const TimeSpan excess = stored - now - interval - TimeSpan::FromMinutes(1);
    if (excess <= TimeSpan()) return stored;
    const int64_t intervals = (excess.Ticks() + interval.Ticks() - 1) / interval.Ticks();
    const DateTime corrected = stored - TimeSpan(intervals * interval.Ticks());
    SetShortestGainDate(corrected);
    return corrected;
}

void CustomHeartController::SetShortestGainDate(DateTime date) { shortestGainDate = date; }

DateTime CustomHeartController::InfinityEndDateTime() { return infinityEnd(); }
void CustomHeartController::SetInfinityEndDateTime(DateTime date) { infinityEnd = date; }

// ---- changes

void CustomHeartController::GainHeart(int count, GainFrom gainFrom)
{
    Q7NLogger::Log("Called CustomHeartController:GainHeart({},{})", count, NameOf(gainFrom));
    IHeartController::GainHeart(count, gainFrom);
}

void CustomHeartController::UseHeart(int count)
{
    Q7NLogger::Log("Called CustomHeartController:UseHeart({})", count);
    Regenerate(); // spending starts a lapsed countdown anew, which would forfeit the lives that the next tick is to bring
    IHeartController::UseHeart(count);
}

void CustomHeartController::AddInfinityTime(int seconds, GainFrom gainFrom)
{
    Q7NLogger::Log("Called CustomHeartController:AddInfinityTime({},{})", seconds, NameOf(gainFrom));
    IHeartController::AddInfinityTime(seconds, gainFrom);
}

TimeSpan CustomHeartController::GetRemainGainHeartTimeSpan()
{
    // The wallet counts lives as soon as they are booked, so a full count with some still pending
    // means that the bar does not look full yet. It goes on showing the last span above zero.
    if (IsFullHeart() && GainAnimateHelper::GetTotalCachedItemCount(ItemId::Heart) >= 1) return cachedSpan;
    const TimeSpan span = IHeartController::GetRemainGainHeartTimeSpan();
    if (span > TimeSpan()) cachedSpan = span;
    return span;
}

void CustomHeartController::Tick(bool hasWindowEnded)
{
    if (hasWindowEnded)
    {
        infinityEnd.Forget();
        OnEndInfinityHeart();
    }
    Regenerate();
}

void CustomHeartController::Regenerate()
{
    if (!Wallet::IsValid() || !IsHeartDue()) return;
    const int interval = GetGainHeartSeconds(), most = GetMaxHeartCount();
    const DateTime due = GetNextGainHeartTime(), now = Now();
    // One life is due at the date itself and one more for each whole interval since. Due 70
    // minutes ago, that is 4200 / 1800 + 1 = 3 lives, and the date moves on by 90 minutes to 20
    // minutes from now. The cap also keeps the cast to int in range after a long absence.
    const int elapsed = int(std::clamp((now - due).TotalSeconds(), 0.0, double(most * interval)));
    const int count = std::min(elapsed / interval + 1, most);
    // When the count was capped, the date can still lie in the past after the step; the clamp puts
    // it between now and one interval ahead.
    SetShortestGainDate(std::clamp(due.AddSeconds(count * interval), now, now.AddSeconds(interval)));
    GainHeart(count, GainFrom::Earn_Time);
}
