/*
 * Gives the game one place to look up texts, fonts, materials and sprites, and fills values into
 * translated texts. Lookups go to one shared manager, which is made on first use unless SetManager
 * has put another there; the global setting falls back to a default in the same way. At the
 * earliest start stage the lookup is also installed in Text::Localize, so both ways lead to the
 * same tables.
 */
#include "foundation/localization/LocalizationHelper.h"

#include "engine/core/Guard.h"
#include "engine/core/Program.h"
#include "engine/text/Text.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::Localization
{

using namespace Engine;

static Ref<ILocalizationManager> manager;
static Ref<IGlobalSetting> globalSetting;

static const AtStart lookKeysUp(StartStage::Earliest,
                                [] { Text::Localize = [](const std::string& key) { return LocalizationHelper::GetString(key); }; });

ILocalizationManager& LocalizationHelper::Manager()
{
    if (!manager) manager = New<LoadAllLocalizationManager>();
    return *manager;
}

void LocalizationHelper::SetManager(Ref<ILocalizationManager> localizationManager) { manager = std::move(localizationManager); }

void LocalizationHelper::Initialize(Ref<IGlobalSetting> setting)
{
    Guard([] { Manager().Initialize(); });
    // A null setting drops the former one, and the next call of GlobalSetting() makes the default.
    globalSetting = std::move(setting);
}

const IGlobalSetting& LocalizationHelper::GlobalSetting()
{
    if (!globalSetting) globalSetting = LocalizationGlobalSetting::CreateDefault();
    return *globalSetting;
}

Ref<Font> LocalizationHelper::GetFont(std::string_view key) { return Manager().GetFont(key); }
Ref<Material> LocalizationHelper::GetMaterial(std::string_view key) { return Manager().GetMaterial(key); }
Ref<Sprite> LocalizationHelper::GetSprite(std::string_view key) { return Manager().GetSprite(key); }

static std::optional<std::string> TryFormat(std::string_view text, std::initializer_list<FormatValue> values)
{
    try
    {
        return Format(text, values);
    }
    catch (const std::exception&)
    {
        return std::nullopt;
    }
}

// Formats the text as a whole first, and goes place by place only if that fails. "Level {0} of
// {1}" with the single value 12 becomes "Level 12 of {1}".
std::string LocalizationHelper::Fill(std::string_view text, std::initializer_list<FormatValue> values)
{
    if (auto whole = TryFormat(text, values)) return std::move(*whole);
    static std::set<std::string, std::less<>> said;
    if (said.emplace(text).second)
        Q7NPlatform::Diagnostics::Debugger::Warning(fmt::format("the text \"{}\" does not fit its {} values", text, values.size()));

    std::string filled;
    for (size_t close = text.find('}'); close != text.npos; close = text.find('}'))
    {
        // Without an opening brace rfind gives npos, the largest size_t, so min picks close and
        // the place is the lone "}".
        const size_t open = std::min(text.rfind('{', close), close);
        const std::string_view place = text.substr(open, close + 1 - open);
        filled += text.substr(0, open);
        filled += TryFormat(place, values).value_or(std::string(place));
        text.remove_prefix(close + 1);
    }
    return filled += text;
}

}
