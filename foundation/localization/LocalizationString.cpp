/*
 * Holds each text under its pair of language and key, and fills itself from tables. Rows are read
 * in order: the "Language" row sets which language each column has, and the rows after it store
 * their values by that position. Lookups go from the wanted language to English and then to the
 * default.
 */
#include "foundation/localization/LocalizationString.h"

#include "foundation/caches/NameCache.h"

namespace Q7NModule::Localization
{

using Q7NPlatform::Diagnostics::Debugger;

std::optional<std::string> LocalizationString::TryGetString(DeviceLanguage language, std::string_view key) const
{
    const auto found = strings.find({language, std::string(key)});
    return found == strings.end() ? std::nullopt : std::optional(found->second);
}

std::string LocalizationString::GetString(DeviceLanguage language, std::string_view key, std::string_view defaultValue) const
{
    // An empty text counts as missing here, but not in English: an empty English text is returned
    // as it is, without an error in the log.
    if (auto text = TryGetString(language, key); text && !text->empty()) return std::move(*text);
    if (auto english = TryGetString(DeviceLanguage::English, key)) return std::move(*english);
    Debugger::Error(fmt::format("LocalizationString Not Found: {}", key));
    return std::string(defaultValue);
}

bool LocalizationString::LoadStringInfosFromJson(std::string_view jsonText)
{
    std::vector<LocalizationStringInfo> rows;
    // The rows are parsed completely before any is stored, so damaged JSON adds nothing to the
    // map.
    return ResourceCacheSystem::Attempt([&] { Engine::FromJson(rows, Engine::ParseJson(jsonText)); }) && LoadStringInfos(rows);
}

bool LocalizationString::LoadStringInfos(std::span<const LocalizationStringInfo> stringInfos)
{
    std::vector<DeviceLanguage> columns;
    for (const auto& [key, values] : stringInfos)
        for (size_t i = 0; i < values.size(); ++i)
        {
            if (key == "Language")
            {
                // An unknown name still takes up its column; otherwise the texts to its right
                // would land under the wrong language.
                if (!Engine::FromText(columns.emplace_back(), values[i])) columns.back() = DeviceLanguage::Unknown;
                continue;
            }
            // With two languages and three values, the first two are stored before the third ends
            // the loading; earlier rows stay as well. A row with fewer values is accepted.
            if (i >= columns.size())
            {
                Debugger::Warning(fmt::format("the row \"{}\" has more texts than its table has languages", key));
                return false;
            }
            const LocalizationStringKey stringKey{columns[i], key};
            if (!strings.emplace(stringKey, values[i]).second)
                Debugger::Error(fmt::format("exception: stringKey: '{0}', {1}, ", stringKey.ToString(), "it has a text already"));
        }
    return true;
}

}
