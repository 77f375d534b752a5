#include "platform/core/StoreType.h"

#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Core
{

static std::string TextOfStore(const StoreTypeExtensions::Texts& texts, StoreType key)
{
    return size_t(key) < texts.size() ? std::string(texts[size_t(key)]) : "";
}

static StoreType StoreOfText(const StoreTypeExtensions::Texts& texts, std::string_view text, std::string_view complaint)
{
    for (size_t i = 0; i < texts.size(); ++i)
        if (Engine::IsSameWord(texts[i], text)) return StoreType(i);
    Diagnostics::Assertion::Check(
        false, fmt::format("{}{}. It may perform actions that are not appropriate for the current store", complaint, text));
    return StoreType::None;
}

std::string StoreTypeExtensions::ToLabel(StoreType key) { return TextOfStore(storeLabels, key); }
std::string StoreTypeExtensions::ToAbbr(StoreType key) { return TextOfStore(storeAbbr, key); }
StoreType StoreTypeExtensions::FromLabel(std::string_view argLabel) { return StoreOfText(storeLabels, argLabel, "Unknown StoreLabel: "); }
StoreType StoreTypeExtensions::FromAbbr(std::string_view argAbbr) { return StoreOfText(storeAbbr, argAbbr, "Unknown StoreAbbr: "); }

}
