#pragma once

#include "engine/core/Cancellation.h"
#include "engine/core/Task.h"

#include <functional>
#include <string_view>
#include <tuple>

namespace Engine
{

template <class Signature, class Place = int> class OrderedList;

/// Where many features take part in one thing. Its owner keeps the list and runs it:
///
///     static inline OrderedList<void(const GameEndResult&), Phase> Cleared;
///     Cleared.Run(result);
///
/// and each feature enters itself in its own .cpp, with its fixed place:
///
///     static const ListEntry countsStars(LevelRecords::Cleared, LevelRecords::Phase::Counts, [](const GameEndResult& result) { … });
///
/// A place is a number, which belongs to one entry: a second one there ends the program at its start. Only 0 is for all who do not mind who
/// comes first. Or it is a phase, a value of an enumeration, whose entries do not mind either: what has to come before something else says
/// so by its phase. An entry that fails is logged under its own file and line, gives no answer, and costs the others nothing.
template <class Result, class... Arguments, class Place> class OrderedList<Result(Arguments...), Place>
{
protected:
    struct Step
    {
        Place place;
        std::function<Result(Arguments...)> call;
        std::source_location where;
    };

public:
    /// Is in the list while it lives.
    class Entry
    {
    public:
        Entry(OrderedList& list, Place place, std::function<Result(Arguments...)> call,
              std::source_location where = std::source_location::current())
            : list(list), step{std::move(place), std::move(call), where}
        {
            if constexpr (std::same_as<Place, int>)
                if (const Step* other = step.place != 0 ? list.Find(step.place) : nullptr; other && NameOf(other->where) != NameOf(where))
                    Refuse(*other, where); // those from one line are of one class, and do not mind
            Entry** link = &list.first;
            while (*link && (*link)->Rank() <= Rank()) link = &(*link)->next;
            next = std::exchange(*link, this);
        }
        Entry(const Entry&) = delete;
        Entry& operator=(const Entry&) = delete;
        ~Entry()
        {
            Entry** link = &list.first;
            while (*link != this) link = &(*link)->next;
            *link = next;
        }

    private:
        friend OrderedList;
        /// By file and line, so that those who do not mind come in the same order each time.
        std::tuple<const Place&, std::string_view, unsigned> Rank() const
        {
            return {step.place, step.where.file_name(), step.where.line()};
        }

        OrderedList& list;
        Step step;
        mutable Entry* next = nullptr;
    };

    constexpr OrderedList() = default; // it is there before any entry is made, in whatever file
    OrderedList(const OrderedList&) = delete;
    OrderedList& operator=(const OrderedList&) = delete;

    /// Steps and listeners: calls them all.
    void Run(Arguments... arguments) const
    {
        for (const Entry* entry = first; entry; entry = entry->next) Guard([&] { entry->step.call(arguments...); }, entry->step.where);
    }

    /// Asks one after the other until an answer is true, or not empty.
    Result FirstAnswer(Arguments... arguments) const
    {
        for (const Entry* entry = first; entry; entry = entry->next)
            if (auto answer = Ask(entry->step, arguments...); answer && *answer) return std::move(*answer);
        return Result();
    }

    /// Asks them all, and leaves out pointers and optionals that are empty.
    std::vector<Result> Answers(Arguments... arguments) const
    {
        std::vector<Result> answers;
        for (const Entry* entry = first; entry; entry = entry->next)
            if (auto answer = Ask(entry->step, arguments...); answer && !IsNothing(*answer)) answers.push_back(std::move(*answer));
        return answers;
    }

    /// Steps that take time: each begins when the one before has ended. A Task<bool> that answers true is the last, and makes this
    /// answer true. None begins once the token is cancelled.
    Task<bool> RunAsync(Cancellation::Token token, Arguments... arguments) const
    {
        std::vector<Step> steps;
        for (const Entry* entry = first; entry; entry = entry->next) steps.push_back(entry->step);
        return Await(std::move(steps), std::move(token), arguments...);
    }

    std::vector<Place> Places() const
    {
        std::vector<Place> places;
        for (const Entry* entry = first; entry; entry = entry->next) places.push_back(entry->step.place);
        return places;
    }

protected:
    static std::string NameOf(const std::source_location& where)
    {
        return std::string(where.file_name()) + ":" + std::to_string(where.line());
    }
    [[noreturn]] static void Refuse(const Step& first, const std::source_location& second)
    {
        throw std::logic_error("two entries for one place: " + NameOf(first.where) + " and " + NameOf(second));
    }

    const Step* Find(const Place& place) const
    {
        for (const Entry* entry = first; entry; entry = entry->next)
            if (entry->step.place == place) return &entry->step;
        return nullptr;
    }

    static auto Ask(const Step& step, Arguments&... arguments)
    {
        return Guard([&] { return std::optional<Result>(std::in_place, step.call(arguments...)); }, step.where);
    }

private:
    template <class Answer> static bool IsNothing(const Answer& answer)
    {
        if constexpr (requires { *answer; }) return !answer;
        else return false;
    }

    static Task<bool> Await(std::vector<Step> steps, Cancellation::Token token, Arguments... arguments)
    {
        for (const Step& step : steps)
        {
            token.ThrowIfCancelled();
            const std::optional<Result> running = Ask(step, arguments...);
            if (!running) continue;
            if constexpr (!std::same_as<Result, Task<bool>>) co_await *running;
            else if (co_await *running) co_return true;
        }
        co_return false;
    }

    Entry* first = nullptr;
};

template <class Signature, class Id> class Handlers;

/// A list with one entry for each id, which is called by it:
///
///     static inline Handlers<void(int count), std::string_view> Givers;
///     Givers.Call("hammer", 3);
///
/// A second entry for an id ends the program at its start.
template <class Result, class... Arguments, class Id>
class Handlers<Result(Arguments...), Id> : public OrderedList<Result(Arguments...), Id>
{
    using List = OrderedList<Result(Arguments...), Id>;

public:
    class Entry : public List::Entry
    {
    public:
        Entry(Handlers& handlers, Id id, std::function<Result(Arguments...)> call,
              std::source_location where = std::source_location::current())
            : List::Entry(handlers.WithoutOneFor(id, where), id, std::move(call), where)
        {}
    };

    /// Nothing, or false for a handler without a result, when there is none or it fails.
    auto Call(const Id& id, Arguments... arguments) const
    {
        const auto* step = List::Find(id);
        if constexpr (std::is_void_v<Result>) return step && Guard([&] { return step->call(arguments...), true; }, step->where);
        else return step ? List::Ask(*step, arguments...) : std::nullopt;
    }
    bool Has(const Id& id) const { return List::Find(id); }

private:
    Handlers& WithoutOneFor(const Id& id, const std::source_location& where)
    {
        if (const auto* other = List::Find(id)) List::Refuse(*other, where);
        return *this;
    }
};

/// An entry of whichever list it is given.
template <class List> struct ListEntry : List::Entry
{
    using List::Entry::Entry;
};
template <class List, class Place, class Call> ListEntry(List&, Place, Call) -> ListEntry<List>;

}
