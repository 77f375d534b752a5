/*
 * Works out where level files lie and moves levels between them and a controller. Find prefers the
 * maker's own file and falls back to a shipped one, while saving goes just where the caller says.
 * A text counts as a level when loading it leaves the controller with tiles.
 */
#include "tools/editor/LevelFile.h"

#include "engine/store/Folders.h"
#include "game/levels/DrawnLevels.h"
#include "match3/formats/json/JsonSerializer.h"

namespace Custom
{

namespace fs = std::filesystem;
using JsonSerializer::JsonSerializationManager;

fs::path LevelFile::Of(const std::string& folder, int number) { return Folders::Works() / folder / fmt::format("{}.txt", number); }

fs::path LevelFile::Find(const std::string& folder, int number)
{
    if (const fs::path own = Of(folder, number); fs::exists(own)) return own;
    const size_t marker = folder.find(SetsFolder);
    if (marker == folder.npos) return {};
    // Level 12 of "Assets/data/text/MASTER/000_NORMAL" is looked up as
    // "MASTER/000_NORMAL/12.json".
    return DrawnLevels::FileOf(fmt::format("{}/{}.json", folder.substr(marker + SetsFolder.size()), number));
}

std::string LevelFile::FolderOf(std::string_view dataSet, std::string_view event)
{
    return fmt::format("{}{}/{}/000_NORMAL", SetsFolder, dataSet, event);
}

std::string LevelFile::DataSetOf(std::string_view folder)
{
    const size_t marker = folder.find(SetsFolder);
    if (marker == folder.npos) return {};
    const std::string_view rest = folder.substr(marker + SetsFolder.size());
    const size_t end = rest.find('/');
    // "MASTER/000_NORMAL" gives "MASTER"; with no slash after the name the result is empty.
    return std::string(rest.substr(0, end == rest.npos ? 0 : end));
}

LevelPlayMode LevelFile::KindOf(std::string_view path)
{
    if (path.find("003_MINIGAME") != path.npos) return LevelPlayMode::MiniGame;
    return path.find("004_MINIGAME2") != path.npos ? LevelPlayMode::MiniGame2 : LevelPlayMode::Normal;
}

bool LevelFile::IsLevel(IGameInitializer& game, std::string_view text)
{
    // Loaded into a controller of its own, so the level being edited is not touched.
    const auto aside = New<EditGameController>(game, nullptr);
    JsonSerializationManager::Load(*aside, text);
    return !aside->Tiles().empty();
}

bool LevelFile::LoadLevelFromJsonFile(EditGameController& controller, const fs::path& file)
{
    return Guard([&]
    {
        JsonSerializationManager::Load(controller, DrawnLevels::Read(file), file);
        return !controller.Tiles().empty();
    });
}

bool LevelFile::SaveLevelToJsonFile(const EditGameController& controller, const fs::path& file)
{
    return Guard([&]
    {
        const std::string text = JsonSerializationManager::Save(controller);
        // Leaves before writing, so a file that is already there keeps its content.
        if (text.empty()) return false;
        WriteFile(file, text);
        return true;
    });
}

}
