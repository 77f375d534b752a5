#include "game/app/ConstantText.h"

#include "engine/resources/Resources.h"
#include "game/Prelude.h"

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
    const auto translate = [](const std::string& text) { return LocalizationHelper::TryGetString(text) ? Localized(text) : text; };
    if (std::string translated = translate(name); translated != name) return translated;

    std::string text = found->second;
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return translate(text);
}
