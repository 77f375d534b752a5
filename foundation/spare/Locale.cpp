/*
 * Chooses one of five locales from the device language and looks up texts for it. The first
 * GetString merges two CSV tables into one map that stays for the rest of the run; LocaleString
 * instead finds its text through the field that bears the locale's name.
 */
#include "foundation/spare/Locale.h"

#include "engine/core/Log.h"
#include "engine/device/DeviceLanguage.h"
#include "engine/resources/Resources.h"
#include "foundation/utility/CsvFile.h"

#include <sstream>

namespace Q7NModule::Core
{

using namespace Engine;

LocaleType Locale::current()
{
    static const LocaleType determined = []
    {
        switch (SystemLanguage())
        {
        case DeviceLanguage::Danish: return LocaleType::DK;
        case DeviceLanguage::German: return LocaleType::DE;
        case DeviceLanguage::Norwegian: return LocaleType::NO;
        case DeviceLanguage::Swedish: return LocaleType::SE;
        default: return LocaleType::EN;
        }
    }();
    return determined;
}

bool Locale::LoadStringTable(std::string_view resName, Table& stringTable)
{
    const Ref<TextAsset> asset = Resources::Load<TextAsset>(resName);
    if (!asset)
    {
        Log::Warning(fmt::format("stringTable [{}] not found", resName));
        return false;
    }
    std::istringstream stream(asset->text);
    CsvFileReader reader(stream);
    CsvRow header;
    reader.ReadRow(header);
    // With no line after the header, the header itself is the row, so each key becomes its own
    // text.
    CsvRow row = header;
    for (CsvRow next; reader.ReadRow(next);) // a locale without a line takes the last one
    {
        row = next;
        if (!row.empty() && row[0] == name()) break;
    }
    // Cell 0 holds the locale's name, so the texts begin at 1. With four header cells and three in
    // the row, keys 1 and 2 are loaded and header[3] is reported below.
    for (size_t i = 1; i < std::min(row.size(), header.size()); ++i) stringTable.emplace(header[i], row[i]);
    if (row.size() != header.size())
        Log::Error(fmt::format("Miss match Locale String Table : {}", row.size() < header.size() ? header[row.size()] : resName));
    return true;
}

std::string Locale::GetString(std::string_view key)
{
    static const Table stringTable = []
    {
        Table table;
        // The order matters: emplace keeps what is there, so a key in both tables has the text of
        // the one loaded first.
        LoadStringTable("platformCommonText", table);
        LoadStringTable("StringTable", table);
        return table;
    }();
    const auto found = stringTable.find(key);
    return found == stringTable.end() ? std::string(key) : found->second;
}

static const Field& FieldOfLocale(std::string_view locale)
{
    const Field* const field = DescriptionOf<LocaleString>().FindField(locale);
    if (!field) throw std::invalid_argument(fmt::format("{} is no locale", locale));
    return *field;
}

// The cast holds because all five described fields are std::string; a field of another type must
// not join them.
const std::string& LocaleString::ToString() const { return *static_cast<const std::string*>(FieldOfLocale(Locale::name()).In(this)); }
void LocaleString::Set(std::string_view locale, std::string value)
{
    *static_cast<std::string*>(FieldOfLocale(locale).In(this)) = std::move(value);
}

}
