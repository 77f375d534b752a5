// Renders the recipes of assets/sounds into Opus files:
//     render_sounds FROM TO CACHE SYNTH...
// Only what the cache lacks is rendered. SYNTH are the synthesiser's sources: with another one, every recipe sounds anew. What has no
// recipe any more is removed.
#include "tools/assets/AssetCache.h"
#include "tools/assets/Synth.h"

#include <cmath>
#include <memory>
#include <set>

#include <opusenc.h>

namespace
{

/// An Ogg Opus file. Its comment LENGTH says how many frames are heard. In music the beginning follows once more after them, for a short
/// while in which the end can be faded into it: what is compressed is never exactly the same on both sides of a seam.
std::string ToOpus(const Sound& sound)
{
    constexpr int bitsPerSecond = 80000, effort = 5; // of 10
    constexpr size_t seam = Sound::Rate / 50;
    const size_t length = sound.left.size(), whole = length + (sound.goesRound ? seam : 0);
    const bool isStereo = sound.left != sound.right;
    std::vector<float> samples;
    for (size_t i = 0; i < whole; ++i)
        for (const std::vector<float>* side : {&sound.left, &sound.right})
            if (isStereo || side == &sound.left) samples.push_back(std::tanh((*side)[i % length]) * 0.9155f);

    std::string file;
    const OpusEncCallbacks calls{[](void* to, const unsigned char* bytes, opus_int32 count)
    {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), size_t(count));
        return 0;
    }, [](void*) { return 0; }};
    const std::unique_ptr<OggOpusComments, void (*)(OggOpusComments*)> comments(ope_comments_create(), ope_comments_destroy);
    ope_comments_add(comments.get(), "LENGTH", std::to_string(length).c_str());
    int error = 0;
    const std::unique_ptr<OggOpusEnc, void (*)(OggOpusEnc*)> encoder(
        ope_encoder_create_callbacks(&calls, &file, comments.get(), Sound::Rate, isStereo ? 2 : 1, 0, &error), ope_encoder_destroy);
    const auto check = [](int result)
    {
        if (result != OPE_OK) throw std::runtime_error(ope_strerror(result));
    };
    check(error);
    check(ope_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(isStereo ? bitsPerSecond : bitsPerSecond * 2 / 3)));
    check(ope_encoder_ctl(encoder.get(), OPUS_SET_COMPLEXITY(effort)));
    check(ope_encoder_ctl(encoder.get(), OPE_SET_SERIALNO(1))); // the same recipe, the same file
    check(ope_encoder_ctl(encoder.get(), OPE_SET_COMMENT_PADDING(0)));
    check(ope_encoder_write_float(encoder.get(), samples.data(), int(whole)));
    check(ope_encoder_drain(encoder.get()));
    return file;
}

}

int main(int argc, char** argv)
{
    if (argc < 5)
    {
        fmt::print(stderr, "usage: render_sounds FROM TO CACHE SYNTH...\n");
        return 2;
    }
    constexpr const char* ending = ".opus";
    const std::filesystem::path from = argv[1], to = argv[2];
    const AssetCache cache(argv[3]);
    std::string synth;
    for (int i = 4; i < argc; ++i) synth += AssetCache::Key(AssetCache::Read(argv[i]));
    std::filesystem::create_directories(to);

    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(from))
        if (entry.path().extension() == ".sound") files.push_back(entry.path());
    const auto soundOf = [&](const std::filesystem::path& recipe) { return to / recipe.filename().replace_extension(ending); };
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
        cache.Provide(AssetCache::Key(synth + recipe), soundOf(files[i]), [&] { return ToOpus(Render(recipe)); });
    });
    for (const auto& entry : std::filesystem::directory_iterator(to))
        if (entry.path().filename() != "rendered" && !sounds.contains(entry.path())) std::filesystem::remove(entry.path());
    cache.Tidy();
    return isFine ? 0 : 1;
}
