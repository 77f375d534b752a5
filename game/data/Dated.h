#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedList.h"
#include "game/Prelude.h"

/// One time that something with fixed dates takes place, in local time; both ends belong to it.
struct DatedRound
{
    std::string what, look; // the look is for things that are dressed differently each time
    DateTime from, until;
    std::vector<DateTime> reminders;
    int number = 1; // 1 is the first of its kind that ever was

    bool IsOn(DateTime moment) const { return from <= moment && moment <= until; }
};

/// Something that takes place on fixed dates. They are rows of assets/Calendar.json under its name, and a new row is a new round of it.
///
///     static const Dated halloween("Halloween");
///     if (const DatedRound* round = halloween.On(PlayerPrefsHelper::Now())) …
class Dated
{
public:
    explicit Dated(std::string name, std::source_location where = std::source_location::current())
        : Name(std::move(name)), entry(list, 0, [this] { return this; }, where)
    {}

    const std::string Name;

    const std::vector<DatedRound>& Rounds() const; // by date
    const DatedRound* On(DateTime moment) const;
    const DatedRound* Next(DateTime moment) const; // the first that begins later
    /// The last that has begun, or the first of all. Null only without any.
    const DatedRound* Latest(DateTime moment) const;

    /// For pictures of the screens: one more round, which is on and has so much time left.
    void Pretend() const;
    static constexpr TimeSpan SampleTimeLeft{2, 5, 30, 0};

    static std::vector<const Dated*> All() { return list.Answers(); }
    /// Of what computes its dates: the round that is on, or the next. Only for lists.
    static inline OrderedList<std::optional<DatedRound>(DateTime moment)> Computed;

    /// Throws JsonError, naming the row, when one is malformed, overlaps another of its name, or reminds of it at another time.
    using Rows = std::map<std::string, std::vector<DatedRound>, std::less<>>;
    static Rows Read(std::string_view json);

private:
    using List = OrderedList<const Dated*()>;
    static inline List list;
    List::Entry entry;
};
