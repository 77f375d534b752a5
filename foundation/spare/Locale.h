#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::Core
{

NAMED_ENUM(LocaleType, EN, SE, DK, NO, DE, MAX_LOCALE)

/// The older table of five locales, read at its first use from two CSV files: the keys in the first line, then a line for each locale.
/// The game's own texts come from LocalizationHelper.
class Locale
{
public:
    static LocaleType current(); // of the device, as it was at the first question
    static std::string name() { return Engine::NameOf(current()); }
    static std::string GetString(std::string_view key); // the key itself when it has no text
    static void ReloadLocale() {}

private:
    using Table = std::map<std::string, std::string, std::less<>>;
    static bool LoadStringTable(std::string_view resName, Table& stringTable);
};

/// One text in each of the five.
struct LocaleString
{
    DESCRIBE_RECORD(LocaleString, EN, SE, DK, NO, DE)
    std::string EN, SE, DK, NO, DE;

    const std::string& ToString() const;
    operator const std::string&() const { return ToString(); }
    void Set(std::string_view locale, std::string value); // throws std::invalid_argument for another name than the five
    void SetAll(const std::string& value) { EN = SE = DK = NO = DE = value; }
};

}
