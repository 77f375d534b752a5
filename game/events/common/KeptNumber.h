#pragma once

#include "game/data/SavedValue.h"

/// A number that tells how far the player is in an event. Most have a key of their own; an event whose numbers lie together in one record
/// says how each is read and written there.
class KeptNumber
{
public:
    KeptNumber(std::function<int()> read, std::function<void(int)> write) : read(std::move(read)), write(std::move(write)) {}
    KeptNumber(const KeptNumber&) = default;
    KeptNumber& operator=(const KeptNumber&) = delete;

    static KeptNumber Under(std::string key, int defaultValue = 0, int least = 0)
    {
        const auto value = std::make_shared<SavedValue<int>>(std::move(key), InCloud, defaultValue);
        return {[value, least] { return std::max((*value)(), least); }, [value](int number) { *value = number; }};
    }
    /// For pictures.
    static KeptNumber InMemory(int number)
    {
        const auto value = std::make_shared<int>(number);
        return {[value] { return *value; }, [value](int changed) { *value = changed; }};
    }

    int operator()() const { return read(); }
    KeptNumber& operator=(int number)
    {
        write(number);
        return *this;
    }

private:
    std::function<int()> read;
    std::function<void(int)> write;
};
