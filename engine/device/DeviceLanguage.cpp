#include "engine/device/DeviceLanguage.h"

namespace Engine
{

static std::optional<DeviceLanguage> phoneLanguage;

DeviceLanguage LanguageOfTag(std::string_view tag)
{
    // in the order of the enumeration
    static constexpr std::string_view codes[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi",
                                                 "fr", "de", "el", "he", "hu", "is", "id", "it", "ja", "ko", "lv", "lt", "no", "pl",
                                                 "pt", "ro", "ru", "sr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi"};
    if (const auto named = ValueOf<DeviceLanguage>(tag)) return *named;
    const std::string_view code = tag.substr(0, tag.find_first_of("-_.@"));
    const auto has = [&](std::string_view part) { return tag.find(part) != tag.npos; };
    if (code == "zh" && (has("Hans") || has("CN") || has("SG"))) return DeviceLanguage::ChineseSimplified;
    if (code == "zh" && (has("Hant") || has("TW") || has("HK"))) return DeviceLanguage::ChineseTraditional;
    if (code == "hi") return DeviceLanguage::Hindi;
    if (code == "nb" || code == "nn") return DeviceLanguage::Norwegian;
    if (code == "hr") return DeviceLanguage::SerboCroatian;
    const auto found = std::ranges::find(codes, code);
    return found == std::end(codes) ? DeviceLanguage::Unknown : DeviceLanguage(found - std::begin(codes));
}

DeviceLanguage SystemLanguage()
{
    if (phoneLanguage) return *phoneLanguage;
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* tag = std::getenv(variable); tag && *tag) return LanguageOfTag(tag);
    return DeviceLanguage::Unknown;
}

void SetSystemLanguage(DeviceLanguage language) { phoneLanguage = language; }

}
