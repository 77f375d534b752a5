#pragma once

#include "engine/resources/Resources.h"
#include "engine/store/MappedFile.h"

namespace Engine
{

/// A sound: stereo, 44,100 frames a second. The build renders it from its recipe in assets/sounds. Music stays in its file while it plays.
class AudioClip final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".wav"};
    static constexpr int Rate = 44100;

    static Ref<AudioClip> Read(std::string wav, const std::string& path);
    static Ref<AudioClip> Open(const std::filesystem::path& file);
    static Ref<AudioClip> Named(std::string_view name); // below sounds/; empty when there is none
    static std::vector<std::string> Names();

    std::string Name() const { return std::filesystem::path(Path()).filename().string(); }
    float Length() const { return float(frames->size()) / Rate; }

    struct Frame
    {
        int16_t left, right;
    };
    // shared with the thread that mixes
    std::shared_ptr<const std::span<const Frame>> frames;
    std::shared_ptr<const MappedFile> file; // where the frames are, unless they are in memory
};

}
