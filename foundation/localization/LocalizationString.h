#pragma once

#include "engine/device/DeviceLanguage.h"

#include <unordered_map>

namespace Q7NModule::Localization
{

using Engine::DeviceLanguage;

struct LocalizationStringKey
{
    DeviceLanguage language;
    std::string key;

    bool operator==(const LocalizationStringKey&) const = default;
    std::string ToString() const { return fmt::format("[{0}, {1}]", Engine::NameOf(language), key); }
    struct Hash
    {
        size_t operator()(const LocalizationStringKey& one) const { return size_t(one.language) * 397 ^ std::hash<std::string>()(one.key); }
    };
};

/// A row of a table. The row "Language" names the columns of those that follow it.
struct LocalizationStringInfo
{
    DESCRIBE_RECORD(LocalizationStringInfo, key, values)
    std::string key;
    std::vector<std::string> values;
};

/// All texts in all languages, as they are stored.
class LocalizationString
{
public:
    /// English where the language has none or an empty one. A key that English lacks too is logged.
    std::string GetString(DeviceLanguage language, std::string_view key, std::string_view defaultValue) const;
    std::optional<std::string> TryGetString(DeviceLanguage language, std::string_view key) const;

    /// The first text of a key stays. A table that is no list of rows, or a row with more values than there are columns, ends the
    /// loading with a warning and false.
    bool LoadStringInfosFromJson(std::string_view jsonText);
    bool LoadStringInfos(std::span<const LocalizationStringInfo> stringInfos);
    void ClearStringInfos() { strings.clear(); }

private:
    std::unordered_map<LocalizationStringKey, std::string, LocalizationStringKey::Hash> strings;
};

}
