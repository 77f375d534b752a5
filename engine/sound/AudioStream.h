#pragma once

#include "engine/sound/AudioClip.h"

struct OggOpusFile;

namespace Engine
{

/// What one listener hears of a recording, decoded as he comes to it. It never ends: the recording begins again, without a seam if it was
/// made for that.
class AudioStream
{
public:
    explicit AudioStream(std::shared_ptr<const AudioClip::Recording> recording);

    /// So many frames from this one on, counted from the first beginning. Those before them are forgotten.
    std::span<const AudioClip::Frame> Frames(size_t from, size_t count);

private:
    void GoTo(size_t frame);
    void Decode();
    void Read(std::span<AudioClip::Frame> into); // silence where the file is damaged

    struct Closed
    {
        void operator()(OggOpusFile* file) const;
    };
    std::shared_ptr<const AudioClip::Recording> recording;
    std::unique_ptr<OggOpusFile, Closed> file;
    std::vector<AudioClip::Frame> decoded, ending; // ending: what would come after the last frame, to be faded out over the first ones
    size_t first = 0; // of what is decoded
    size_t place = 0; // in the recording, of the next to be decoded
    bool isDamaged = false;
};

}
