// Renders the recipes of assets/sounds into WAV files:
//     render_sounds FROM TO CACHE SYNTH...
// Only what the cache lacks is rendered. SYNTH are the synthesiser's sources: with another one, every recipe sounds anew.
#include "tools/assets/AssetCache.h"
#include "tools/assets/Synth.h"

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
    const bool isFine = ForEachFile(files, [&](size_t i)
    {
        const std::string recipe = AssetCache::Read(files[i]);
        cache.Provide(AssetCache::Key(synth + recipe), to / files[i].filename().replace_extension(".wav"),
                      [&] { return ToWav(Render(recipe)); });
    });
    cache.Tidy();
    return isFine ? 0 : 1;
}
