#pragma once

#include "engine/resources/Resources.h"

namespace Engine
{

/// A sound in memory: stereo, 44,100 frames a second. The build renders it from its recipe in assets/sounds.
class AudioClip final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".wav"};
    static constexpr int Rate = 44100;

    static Ref<AudioClip> Read(std::string wav, const std::string& path);
    static Ref<AudioClip> Named(std::string_view name); // below sounds/; empty when there is none
    static std::vector<std::string> Names();

    std::string Name() const { return std::filesystem::path(Path()).filename().string(); }
    float Length() const { return float(frames->size()) / Rate; }

    struct Frame
    {
        int16_t left, right;
    };
    std::shared_ptr<const std::span<const Frame>> frames; // shared with the thread that mixes
};

}
