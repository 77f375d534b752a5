#pragma once

#include "engine/resources/Resources.h"

namespace Engine
{

/// A sound: stereo, 48,000 frames a second. The build renders it from its recipe in assets/sounds. It stays compressed: who plays it
/// decodes it on the way (AudioStream).
class AudioClip final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".opus"};
    static constexpr int Rate = 48000;

    struct Frame
    {
        int16_t left, right;
    };

    static Ref<AudioClip> Read(std::string opus, const std::string& path);
    static Ref<AudioClip> Named(std::string_view name); // below sounds/; empty when there is none
    static std::vector<std::string> Names();

    std::string Name() const { return std::filesystem::path(Path()).filename().string(); }
    float Length() const { return float(recording->frames) / Rate; }
    size_t Bytes() const { return recording->opus.size(); }
    std::vector<Frame> Frames(size_t from = 0, size_t count = size_t(-1)) const; // decoded, for who measures it

    struct Recording
    {
        std::string name, opus;
        size_t frames; // without what follows them for the sake of a loop
    };
    std::shared_ptr<const Recording> recording; // shared with the thread that mixes
};

}
