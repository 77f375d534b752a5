#include "game/levels/DrawnLevels.h"

#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/Prelude.h"

std::filesystem::path DrawnLevels::FileOf(const std::string& path)
{
    if (const std::filesystem::path drawn = Folders::Assets() / "levels" / path; std::filesystem::exists(drawn)) return drawn;
    const std::filesystem::path pack = Folders::BuiltAssets() / PackName, file = Folders::Data() / "drawn levels" / path;
    if (!std::filesystem::exists(pack)) return {};
    return Guard([&]() -> std::filesystem::path
    {
        const std::optional<std::string> level = New<PackSource>(pack)->Read(path);
        if (!level) return {};
        if (!std::filesystem::exists(file) || ReadFile(file) != *level) WriteFile(file, *level);
        return file;
    });
}
