#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Engine
{

/// Something that any thread may raise and listen to. Listeners are called on the thread that raises it,
/// those that were there when it began.
template <class... Arguments> class AnyThreadEvent
{
public:
    using Listener = std::function<void(Arguments...)>;

    /// The number by which the listener is taken away again.
    int Add(Listener listener)
    {
        const int number = ++lastNumber;
        Change([&](List& list) { list.emplace_back(number, listener); });
        return number;
    }
    void Remove(int number)
    {
        Change([&](List& list) { std::erase_if(list, [&](const auto& item) { return item.first == number; }); });
    }
    bool HasListeners() const
    {
        const auto now = listeners.load();
        return now && !now->empty();
    }

    void operator()(Arguments... arguments) const
    {
        const auto now = listeners.load();
        if (!now) return;
        for (const auto& [number, listener] : *now) listener(arguments...);
    }

private:
    using List = std::vector<std::pair<int, Listener>>;

    template <class Edit> void Change(Edit edit)
    {
        std::shared_ptr<const List> before = listeners.load(), after;
        do {
            auto list = before ? std::make_shared<List>(*before) : std::make_shared<List>();
            edit(*list);
            after = std::move(list);
        } while (!listeners.compare_exchange_weak(before, after));
    }

    std::atomic<std::shared_ptr<const List>> listeners;
    std::atomic<int> lastNumber = 0;
};

}
