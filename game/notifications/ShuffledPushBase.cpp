/*
 * Plans reminders for the coming days and changes their wording from one to the next. For each
 * message GetPushInfos works out the time, lets NextVariant choose the wording and stores the
 * time. The next run compares that time with now to see whether the reminder has come due.
 */
#include "game/notifications/ShuffledPushBase.h"

#include "foundation/utility/CollectionExtension.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"

#include <fmt/ranges.h>

std::string ShuffledPushInfo::KeyOf(std::string_view member) const
{
    // For example "ShuffledPushInfo_Comeback3_LastPushAlarmDate". Messages with the same PushKey
    // would share their stored state.
    return fmt::format("ShuffledPushInfo_{}_{}", Engine::NameOf(PushKey), member);
}

std::vector<int> ShuffledPushInfo::ShuffledIndexList() const
{
    const ValueAt<std::string> kept(KeyOf("ShuffledIndexList"));
    const std::string stored = kept();
    std::vector<int> order, all(size_t(std::max(CandidateCount, 0)));
    std::iota(all.begin(), all.end(), 0);
    // A part that is no number becomes -1, which fails the check below. So does a stored "2,0,1"
    // once there are four wordings, and a new order is drawn.
    for (const auto number : std::views::split(stored, ','))
        if (!FromText(order.emplace_back(), std::string_view(number.begin(), number.end()))) order.back() = -1;
    if (std::ranges::is_permutation(order, all)) return order;

    order = Q7NModule::Utility::Shuffle(all);
    kept = fmt::to_string(fmt::join(order, ","));
    return order;
}

int ShuffledPushInfo::IndexOfShuffledIndexes() const
{
    const int index = ValueAt<int>(KeyOf("IndexOfShuffledIndexes"))();
    // A stored index may be too high after the number of wordings has shrunk; it then starts at 0.
    return index >= 0 && index < CandidateCount ? index : 0;
}

void ShuffledPushInfo::SetIndexOfShuffledIndexes(int value) const { ValueAt<int>(KeyOf("IndexOfShuffledIndexes")) = value; }

// The default lies in the future, so the first wording is not passed over before it was ever
// planned.
DateTime ShuffledPushInfo::LastPushAlarmDate() const { return ValueAt<DateTime>(KeyOf("LastPushAlarmDate"), DateTime::MaxValue())(); }

void ShuffledPushInfo::SetLastPushAlarmDate(DateTime value) const { ValueAt<DateTime>(KeyOf("LastPushAlarmDate")) = value; }

DateTime ShuffledPushBase::GetPushTime(int pushDay) const
{
    return PlayerPrefsHelper::Today() + TimeSpan(pushDay, PushReceiveHour(), PushReceiveMinute(), 0);
}

std::string ShuffledPushBase::NameOf(const ShuffledPushInfo& message) const
{
    return fmt::format("{}_{}", ShortName(typeid(*this)), Engine::NameOf(message.PushKey));
}

std::optional<int> ShuffledPushBase::NextVariant(const ShuffledPushInfo& message) const
{
    const std::vector<int> order = message.ShuffledIndexList();
    if (!Assertion::Check(!order.empty(), Engine::NameOf(message.PushKey) + " Shuffle Fail!!")) return std::nullopt;

    // A player who returns before the time keeps the same wording. With the order 2,0,1 and index
    // 0 that is variant 3; once the time has passed, index 1 gives variant 1.
    if (message.LastPushAlarmDate() < PlayerPrefsHelper::Now())
    {
        message.SetIndexOfShuffledIndexes((message.IndexOfShuffledIndexes() + 1) % message.CandidateCount);
        Q7NLogger::Log("{} IndexOfShuffledIndexes {} is changed", NameOf(message), message.IndexOfShuffledIndexes());
    }
    return order[size_t(message.IndexOfShuffledIndexes())] + 1;
}

auto ShuffledPushBase::GetPushInfos() -> Generator<PushInfo>
{
    if (!CanPush()) co_return;
    for (const ShuffledPushInfo& message : Messages())
    {
        const DateTime time = GetPushTime(message.PushDay);
        // A single wording uses the plain key, without a number, and stores nothing.
        if (message.HasSingleCandidate()) co_yield PushInfoFactory::Create(message.PushKey, time);
        else if (const std::optional<int> variant = NextVariant(message))
        {
            const std::string key = fmt::format("{0}_{1}", Engine::NameOf(message.PushKey), *variant);
            co_yield PushInfoFactory::Create(key, time);
            // Runs when the caller asks for the next item. It must come after NextVariant, which
            // still needs the former date.
            message.SetLastPushAlarmDate(time);
            Q7NLogger::Log("{} -> key : {} day : {} date : {}", NameOf(message), key, message.PushDay, time.ToString());
        }
    }
}
