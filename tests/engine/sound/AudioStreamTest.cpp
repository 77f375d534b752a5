/*
 * Checks that sound loops without a seam, that the audio device gets it unchanged, and that
 * damaged files are still heard as far as they go. The sound itself is rendered once from a recipe
 * by the build's own program, run in a child process, and shared by the tests through Hum().
 * Streams are read by frame position, which may run on past the clip's end and then goes round.
 */
#include "engine/sound/AudioStream.h"

#include "engine/core/Threads.h"
#include "engine/scene/Node.h"
#include "engine/sound/AudioSource.h"
#include "engine/store/Folders.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{

/// What the build's program makes of a recipe.
std::string Render(std::string_view recipe)
{
    const std::filesystem::path folder = Folders::Data() / "sounds", program = Folders::BuiltAssets().parent_path() / "render_sounds";
    WriteFile(folder / "from/hum.sound", recipe);
    EXPECT_EQ(
        std::system(fmt::format("'{0}' '{1}/from' '{1}/to' '{1}/cache' '{1}/from/hum.sound'", program.string(), folder.string()).c_str()),
        0);
    return ReadFile(folder / "to/hum.opus");
}

/// Two seconds in which a tone rings from the middle over the end into the beginning.
const std::string& Hum()
{
    static const std::string opus = Render("tempo 60\nvoice hum sine volume 0.3 decay 0.8\npart A 2\nhum 1 A4 1\nsong A\n");
    return opus;
}

/// The furthest that a frame lies off the straight line between its neighbours.
int Roughness(std::span<const AudioClip::Frame> frames)
{
    // Adds both neighbours and takes off the middle twice, so the result is double the distance:
    // 0, 10, 0 gives 20, and 0, 5, 10 gives 0. Fewer than three frames give 0.
    int most = 0;
    for (size_t i = 1; i + 1 < frames.size(); ++i)
        most = std::max(most, std::abs(frames[i - 1].left + frames[i + 1].left - 2 * frames[i].left));
    return most;
}

TEST(AudioStream, ALoopGoesRoundWithoutAClick)
{
    const Ref<AudioClip> clip = AudioClip::Read(Hum(), "hum");
    EXPECT_EQ(clip->Length(), 2);
    constexpr size_t length = 2 * AudioClip::Rate, around = 2000;
    AudioStream stream(clip->recording);
    for (size_t round = 1; round <= 3; ++round)
        EXPECT_LT(Roughness(stream.Frames(round * length - around, 2 * around)), 60) << "in round " << round;
    AudioStream piecewise(clip->recording);
    std::vector<AudioClip::Frame> pieces;
    // A stream read in steps of 441 frames must give the same as one read at once, also across the
    // seam, beyond which it goes on for at least 2000 frames.
    for (size_t at = 0; at < length + around; at += 441)
        for (const AudioClip::Frame& frame : piecewise.Frames(at, 441)) pieces.push_back(frame);
    AudioStream atOnce(clip->recording);
    const auto whole = atOnce.Frames(0, pieces.size());
    EXPECT_TRUE(std::ranges::equal(pieces, whole, {}, &AudioClip::Frame::left, &AudioClip::Frame::left));
}

/// Into a device that writes down what it is given.
TEST(AudioSource, TheDeviceGetsALoopAsItIs)
{
    const std::filesystem::path heard = Folders::Data() / "heard";
    // SDL reads these when its audio is opened, so they must be set before. The disk driver writes
    // raw samples to the file, and a delay of 0 lets it run faster than they would be heard.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "0", 1);
    const Ref<AudioClip> clip = AudioClip::Read(Hum(), "hum");
    const Ref<Node> node = Node::Create("Source");
    AudioSource& source = node->Add<AudioSource>();
    source.SetClip(clip);
    source.SetLoops(true);
    source.Play();
    ASSERT_TRUE(AudioSource::OpenDevice());
    // The loop below waits for one second's worth of frames more than are compared, which leaves
    // room for frames ahead of the clip's beginning; the search at the end allows for these.
    constexpr size_t count = 5 * AudioClip::Rate; // two and a half rounds
    while (std::filesystem::file_size(heard) < (count + AudioClip::Rate) * sizeof(AudioClip::Frame)) std::this_thread::yield();
    EXPECT_TRUE(source.IsPlaying());
    AudioSource::CloseDevice();

    const std::string bytes = ReadFile(heard);
    std::vector<AudioClip::Frame> frames(bytes.size() / sizeof(AudioClip::Frame));
    std::memcpy(frames.data(), bytes.data(), frames.size() * sizeof(AudioClip::Frame));
    AudioStream stream(clip->recording);
    const auto expected = stream.Frames(0, count);
    const auto isSame = [](AudioClip::Frame a, AudioClip::Frame b) { return a.left == b.left && a.right == b.right; };
    EXPECT_NE(std::ranges::search(frames, expected, isSame).begin(), frames.end());
}

TEST(AudioStream, OfADamagedFileTheRestIsHeard)
{
    std::string said;
    Log::Sink = [&](LogLevel, std::string_view text) { said += std::string(text) + "\n"; };
    const size_t size = Hum().size();

    std::string holed = Hum();
    // The bytes are overwritten, not removed, so the clip keeps its two seconds.
    holed.replace(size / 2, 100, std::string(100, 'x'));
    const std::vector<AudioClip::Frame> heard = AudioClip::Read(holed, "holed")->Frames();
    EXPECT_EQ(heard.size(), 2 * AudioClip::Rate);
    // The message about the hole is posted and told only here, while the one about the missing end
    // is there as soon as Read returns.
    Threads::RunPosted();
    EXPECT_EQ(said, "holed is damaged: a part of it is not heard\n");

    said.clear();
    EXPECT_LT(AudioClip::Read(Hum().substr(0, size / 2), "cut")->Length(), 2);
    EXPECT_EQ(said, "cut is damaged: its end is missing\n");
    Log::Sink = Log::ToStandardError;
    EXPECT_THROW(AudioClip::Read("no sound", ""), std::runtime_error);
}

}
