/*
 * Decodes Opus recordings, piece by piece for a playing voice or in one go for who measures a
 * clip. Frames drives the stream: it opens the file at the first call, seeks or decodes up to what
 * is asked, and drops what lies before. Decode runs past the end into the next round, blending the
 * recording's spare tail over its beginning. AudioClip::Read sets the length that all this counts
 * by, and refuses 0.
 */
#include "engine/sound/AudioStream.h"

#include "engine/core/Log.h"
#include "engine/core/Threads.h"

#include <opusfile.h>

namespace Engine
{

void AudioStream::Closed::operator()(OggOpusFile* file) const { op_free(file); }

/// Reads no more than its first and last pages.
static OggOpusFile* Open(std::string_view opus)
{
    int error = 0;
    // opusfile does not copy the bytes, so they must outlive the file.
    OggOpusFile* const file = op_open_memory(reinterpret_cast<const unsigned char*>(opus.data()), opus.size(), &error);
    if (!file) throw std::runtime_error(fmt::format("it is no Opus file, or damaged ({})", error));
    return file;
}

AudioStream::AudioStream(std::shared_ptr<const AudioClip::Recording> recording) : recording(std::move(recording)) {}

std::span<const AudioClip::Frame> AudioStream::Frames(size_t from, size_t count)
{
    constexpr size_t worthASeek = AudioClip::Rate;
    if (!file) file.reset(Open(recording->opus));
    // Going back needs a seek; up to a second ahead is decoded and thrown away instead. With 1,000
    // frames decoded from 0, 49,000 is still reached by decoding.
    if (from < first || from > first + decoded.size() + worthASeek) GoTo(from);
    while (first + decoded.size() < from + count) Decode();
    decoded.erase(decoded.begin(), decoded.begin() + ptrdiff_t(from - first));
    first = from;
    return std::span(decoded).first(count);
}

void AudioStream::GoTo(size_t frame)
{
    decoded.clear();
    // A beginning that is jumped to is heard as recorded, with no tail blended in.
    ending.clear();
    first = frame;
    place = frame % recording->frames;
    op_pcm_seek(file.get(), ogg_int64_t(place));
}

void AudioStream::Decode()
{
    if (place == recording->frames)
    {
        const size_t whole = size_t(std::max<ogg_int64_t>(op_pcm_total(file.get(), -1), 0));
        // What lies behind the last frame: 960 for a recording of 96,000 in a file of 96,960. It
        // must be read before the seek, while the file stands right behind that frame.
        ending.resize(std::max(whole, recording->frames) - recording->frames);
        Read(ending);
        op_pcm_seek(file.get(), 0);
        place = 0;
    }
    constexpr size_t packet = AudioClip::Rate / 50;
    const size_t before = decoded.size();
    // Stops at the end of the round, so that place meets the recording's length exactly and the
    // check above catches it.
    decoded.resize(before + std::min(packet, recording->frames - place));
    Read(std::span(decoded).subspan(before));
    for (size_t i = before; i < decoded.size(); ++i, ++place)
    {
        if (place >= ending.size()) continue;
        // At place 240 of 960 the share is 0.25: three quarters tail, one quarter beginning.
        const float share = float(place) / float(ending.size());
        const auto fade = [&](int16_t& now, int16_t end) { now = int16_t(std::lerp(float(end), float(now), share)); };
        fade(decoded[i].left, ending[place].left);
        fade(decoded[i].right, ending[place].right);
    }
}

void AudioStream::Read(std::span<AudioClip::Frame> into)
{
    while (!into.empty())
    {
        // The size counts single samples, two a frame; the answer counts frames, and may be fewer
        // than asked for.
        const int count = op_read_stereo(file.get(), &into[0].left, int(into.size() * 2));
        if (count > 0)
        {
            into = into.subspan(size_t(count));
            continue;
        }
        if (!std::exchange(isDamaged, true))
            Threads::Post([name = recording->name] { Log::Warning(fmt::format("{} is damaged: a part of it is not heard", name)); });
        if (count == OP_HOLE) continue; // it goes on behind what is missing
        std::ranges::fill(into, AudioClip::Frame{});
        return;
    }
}

// ---- clips

Ref<AudioClip> AudioClip::Read(std::string opus, const std::string& path)
{
    const std::unique_ptr<OggOpusFile, void (*)(OggOpusFile*)> file(Open(opus), op_free);
    const size_t whole = size_t(std::max<ogg_int64_t>(op_pcm_total(file.get(), -1), 0));
    const char* const length = opus_tags_query(op_tags(file.get(), 0), "LENGTH", 0);
    // Without the tag nothing is spare for a loop. Text that is no number gives 0, and is refused
    // below.
    const size_t frames = length ? std::strtoull(length, nullptr, 10) : whole;
    if (frames > whole) Log::Warning(fmt::format("{} is damaged: its end is missing", path));
    if (whole == 0 || frames == 0) throw std::runtime_error("it holds no sound");
    Ref<AudioClip> clip = New<AudioClip>();
    clip->recording = std::make_shared<const Recording>(path, std::move(opus), std::min(frames, whole));
    return clip;
}

std::vector<AudioClip::Frame> AudioClip::Frames(size_t from, size_t count) const
{
    AudioStream stream(recording);
    // Clamped, or the stream would go on into the next round; a from beyond the end gives nothing.
    const auto frames = stream.Frames(from, std::min(count, recording->frames - std::min(from, recording->frames)));
    return {frames.begin(), frames.end()};
}

Ref<AudioClip> AudioClip::Named(std::string_view name) { return Resources::Load<AudioClip>(fmt::format("sounds/{}", name)); }

std::vector<std::string> AudioClip::Names()
{
    std::vector<std::string> names;
    for (const std::string& path : Resources::List("sounds"))
        if (path.ends_with(Endings[0])) names.push_back(std::filesystem::path(path).stem().string());
    return names;
}

}
