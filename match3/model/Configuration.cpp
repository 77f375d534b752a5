/*
 * Loads tuning values by configuration name and keeps them for the rest of the run.
 * GetCurrentConfiguration looks in its table first, Load reads the text on a miss, and
 * CreateDefault steps in when the text cannot be deserialized.
 */
#include "match3/model/Configuration.h"

#include "engine/resources/Resources.h"
#include "match3/model/SerializeHelper.h"

using namespace Engine;

namespace Gildrake
{

Ref<Configuration> Configuration::CreateDefault()
{
    Ref<Configuration> made = New<Configuration>();
    made->maximumFailCount = 8;
    // Each difficulty gets an entry without options, so GetCascadingConfig finds an empty table
    // here instead of warning and giving null.
    for (DynamicDifficulty difficulty : {DynamicDifficulty::EASY, DynamicDifficulty::NORMAL, DynamicDifficulty::HARD})
        made->cascadingConfigurations.emplace(difficulty, CascadingConfiguration());
    made->textAssetDirectories = {"Assets/data/text/MASTER/000_NORMAL/000_NORMAL"};
    return made;
}

const CascadingConfiguration* Configuration::GetCascadingConfig(DynamicDifficulty difficulty) const
{
    const auto found = cascadingConfigurations.find(difficulty);
    if (found != cascadingConfigurations.end()) return &found->second;
    Log::Warning(fmt::format("No cascading configuration for difficulty {}", difficulty.Value()));
    return nullptr;
}

static Ref<const Configuration> Load(const std::string& name)
{
    const std::string text = Resources::ReadText(fmt::format("{}/{}", ConfigurationUtility::configDirectory, name));
    const Ref<Configuration> read = New<Configuration>();
    // The text is read into a plain Configuration, whose maximumFailCount begins at 0, not into
    // the default with its 8. A failed read drops that object whole.
    return SerializeHelper::Deserialize(*read, text) ? read : Configuration::CreateDefault();
}

Ref<const Configuration> ConfigurationUtility::GetCurrentConfiguration()
{
    static std::map<std::string, Ref<const Configuration>> loaded;
    // The entry belongs to the name, so changing currentConfigName picks another one. A default
    // that replaced a failed read is kept too, and the read is not tried again.
    Ref<const Configuration>& current = loaded[currentConfigName];
    if (!current.Get()) current = Load(currentConfigName);
    return current;
}

}
