#pragma once

#include "game/data/DataSyncTarget.h"

/// A list of numbers of the player's that follows him to his other phones. Each lies by itself in the store: how many there are under
/// "APPLES_Count", and they under "APPLES_0", "APPLES_1" and so on. Those that are no longer in it become 0.
class SavedNumbers
{
public:
    explicit SavedNumbers(std::string key, int least = INT_MIN, int most = INT_MAX) : key(std::move(key)), least(least), most(most) {}

    std::vector<int> operator()() const
    {
        std::vector<int> numbers;
        for (int place = 0; place < count(); ++place) numbers.push_back(std::clamp(PlayerPrefsHelper::GetInt(KeyOf(place)), least, most));
        return numbers;
    }
    SavedNumbers& operator=(const std::vector<int>& numbers)
    {
        const size_t places = std::max(numbers.size(), size_t(count()));
        for (size_t place = 0; place < places; ++place)
            PlayerPrefsHelper::SetInt(KeyOf(int(place)), place < numbers.size() ? numbers[place] : 0);
        count = int(numbers.size());
        return *this;
    }

private:
    std::string KeyOf(int place) const { return fmt::format("{}_{}", key, place); }

    const std::string key;
    const int least, most; // of each, as they may come from the cloud
    SavedValue<int> count{key + "_Count", InCloud, 0, Within<0, 100>};
    const DataSyncTarget syncsThem{[this](SyncDataContainer& container)
    {
        for (int place = 0; place < count(); ++place) container.AddSyncData(KeyOf(place), DataType::Int);
    }};
};
