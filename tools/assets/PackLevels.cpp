// Turns the levels of assets/levels into the asset bundles that the game loads: pack_levels ASSETS WORK BUILT_ASSETS. Only the levels that
// have changed are packed again; WORK keeps them. What has been drawn from them for the cup is checked.
#include "engine/core/Program.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/levels/DrawnLevels.h"
#include "platform/asset_bundles/AssetBundleVersion.h"
#include "tools/assets/CheckCup.h"
#include "tools/levels/LevelPacker.h"

/// For an installed game, whose makers open them too.
static void PackAsDrawn(const std::filesystem::path& levels, const std::filesystem::path& file)
{
    std::map<std::string, std::string> drawn;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(levels / "MASTER"))
        if (entry.path().extension() == ".json") drawn[entry.path().lexically_relative(levels)] = Engine::ReadFile(entry.path());
    Engine::PackSource::Write(file, drawn);
}

int main(int argc, char** argv)
{
    if (argc != 4)
    {
        fmt::print(stderr, "pack_levels ASSETS WORK BUILT_ASSETS\n");
        return 2;
    }
    const bool isFine = Engine::Guard([&]
    {
        using Versions = Q7NModule::AssetBundleManager::AssetBundleVersionHelper;
        const std::filesystem::path assets = argv[1], work = argv[2], built = argv[3];
        const auto packer = std::filesystem::last_write_time(std::filesystem::canonical("/proc/self/exe"));
        if (!LevelPacker::Pack(*LevelPacker::Game(), assets / "levels", work, packer)) return false;
        const std::filesystem::path catalog = built / (Versions::GetResourcePath(Versions::GetCurrentRuntimePlatformString()) + ".json");
        CheckCup(assets);
        LevelPacker::Bundle(assets / "levels", work, catalog.parent_path());
        PackAsDrawn(assets / "levels", built / DrawnLevels::PackName);
        Engine::WriteFile(catalog, Engine::ReadFile(assets / "AssetBundles.json"));
        return true;
    });
    Engine::Program::Finish();
    return isFine ? 0 : 1;
}
