/*
 * Finds drawn levels as loose files or inside one pack, and reads both alike.
 */
#include "game/levels/DrawnLevels.h"

#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/Prelude.h"

static std::filesystem::path Pack() { return Folders::BuiltAssets() / DrawnLevels::PackName; }

std::filesystem::path DrawnLevels::FileOf(const std::string& path)
{
    // A loose file wins over the packed one of the same path.
    if (const std::filesystem::path drawn = Folders::Assets() / "levels" / path; std::filesystem::exists(drawn)) return drawn;
    const std::filesystem::path pack = Pack();
    return std::filesystem::exists(pack) && New<PackSource>(pack)->Has(path) ? pack / path : std::filesystem::path();
}

std::string DrawnLevels::Read(const std::filesystem::path& file)
{
    const std::filesystem::path pack = Pack(), path = file.lexically_relative(pack);
    // A path inside the pack stays relative, as "a/b"; one beside it starts with "..", and is read
    // as an ordinary file.
    if (path.empty() || *path.begin() == "..") return ReadFile(file);
    const std::optional<std::string> level = New<PackSource>(pack)->Read(path.string());
    if (!level) throw std::runtime_error(fmt::format("{} is missing", file.string()));
    return *level;
}
