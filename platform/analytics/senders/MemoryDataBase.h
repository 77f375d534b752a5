#pragma once

#include "platform/analytics/senders/SkiverlogDataBuilder.h"

#include <deque>

namespace Q7NPlatform::AnalyticsStrannic
{

/// The records that wait for the log server, oldest first. They end with the program.
class MemoryDataBase final : public Engine::Object
{
public:
    static constexpr size_t MaxLogCount = 100; // more than these are sent faster
    static constexpr size_t Capacity = 5000; // then the oldest give way, or days without a network would fill the memory

    void Insert(LogSchema item)
    {
        if (list.size() >= Capacity) list.pop_front();
        list.push_back(std::move(item));
    }
    int DeleteMany(const std::function<bool(const LogSchema&)>& func) { return int(std::erase_if(list, func)); }
    LogSchema TakeOldest()
    {
        LogSchema oldest = std::move(list.front());
        list.pop_front();
        return oldest;
    }

    size_t Count() const { return list.size(); }
    bool IsExceedMaxCount() const { return list.size() > MaxLogCount; }

private:
    std::deque<LogSchema> list;
};

}
