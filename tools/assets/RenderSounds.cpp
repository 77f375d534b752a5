// Renders the recipes of assets/sounds into WAV files:
//     render_sounds FROM TO CACHE SYNTH...
// Only what the cache lacks is rendered. SYNTH are the synthesiser's sources: with another one, every recipe sounds anew. What has no
// recipe any more is removed.
#include "tools/assets/AssetCache.h"
#include "tools/assets/Synth.h"

#include <set>

int main(int argc, char** argv)
{
    if (argc < 5)
    {
        fmt::print(stderr, "usage: render_sounds FROM TO CACHE SYNTH...\n");
        return 2;
    }
    const std::filesystem::path from = argv[1], to = argv[2];
    const AssetCache cache(argv[3]);
    std::string synth;
    for (int i = 4; i < argc; ++i) synth += AssetCache::Key(AssetCache::Read(argv[i]));
    std::filesystem::create_directories(to);

    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(from))
        if (entry.path().extension() == ".sound") files.push_back(entry.path());
    const auto soundOf = [&](const std::filesystem::path& recipe) { return to / recipe.filename().replace_extension(".wav"); };
    std::set<std::filesystem::path> sounds;
    for (const std::filesystem::path& file : files)
        if (!sounds.insert(soundOf(file)).second)
        {
            fmt::print(stderr, "{}: error: another sound has this name\n", file.string());
            return 1;
        }
    const bool isFine = ForEachFile(files, [&](size_t i)
    {
        const std::string recipe = AssetCache::Read(files[i]);
        cache.Provide(AssetCache::Key(synth + recipe), soundOf(files[i]), [&] { return ToWav(Render(recipe)); });
    });
    for (const auto& entry : std::filesystem::directory_iterator(to))
        if (entry.path().extension() == ".wav" && !sounds.contains(entry.path())) std::filesystem::remove(entry.path());
    cache.Tidy();
    return isFine ? 0 : 1;
}
