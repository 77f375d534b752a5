/*
 * Fills in a level that has no file yet by the folder and number at hand; both checks leave a
 * level alone once its file exists.
 */
#include "tools/editor/EditLevelSelector.h"

#include "engine/resources/Resources.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/GlobalSettings.h"
#include "tools/editor/LevelFile.h"

namespace Custom
{

static bool IsNewIn(std::string_view folder)
{
    return EditInspector::SavePath().find(folder) != std::string::npos &&
           LevelFile::Find(EditInspector::SavePath(), EditInspector::LevelIndex()).empty();
}

void EditLevelSelector::CheckMiniGameLevel(EditInspector& inspector)
{
    for (const auto& [folder, level] :
         {std::pair("003_MINIGAME", "MiniGameDefaultLevelData"), {"004_MINIGAME2", "MiniGame2DefaultLevelData"}})
        if (IsNewIn(folder)) JsonSerializer::JsonSerializationManager::Load(inspector.Controller(), Resources::ReadText(level), level);
}

void EditLevelSelector::CheckHardLevel(EditInspector& inspector)
{
    constexpr int first = 21, cycle = 20;
    // Level 25 has place 5 and becomes hard, 39 has place 19 and becomes very hard, and 40 has
    // place 0 and gets neither. Level 5 has place 5 too, but lies below first and is not touched.
    const int number = EditInspector::LevelIndex(), place = number % cycle;
    if (number < first || !IsNewIn("000_NORMAL/000_NORMAL")) return;
    DifficultyParameter& difficulty =
        Ptr(inspector.Controller().GetGlobalSetting<DifficultyGlobalSetting>(GlobalSettingIndex::DIFFICULTY))->parameter;
    difficulty.Hard = place == 5 || place == 9 || place == 12 || place == 15;
    difficulty.VeryHard = place == 19;
}

}
