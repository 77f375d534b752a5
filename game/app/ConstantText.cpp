#include "game/app/ConstantText.h"

#include "engine/resources/Resources.h"
#include "game/Prelude.h"

using namespace Engine;

std::string Const::Text::GetLocalizedString(ConstantTextKey key)
{
    static const auto data = Guard([]
    {
        std::map<std::string, std::string> table;
        FromJson(table, ParseJson(Resources::ReadText("ConstantTextData")));
        return table;
    });
    const std::string name(NameOf(key));
    const auto found = data.find(name);
    if (!Assertion::Check(found != data.end(), fmt::format("(Const.Text.Get) {} Key is not here!", name))) return "";
    if (const auto translated = LocalizationHelper::TryGetString(name); translated && *translated != name) return *translated;

    std::string text = found->second;
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return LocalizationHelper::TryGetString(text).value_or(text);
}
