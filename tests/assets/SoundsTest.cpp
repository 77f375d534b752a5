/*
 * Measures the game's recordings and searches its sources for the sounds that they play. Loudness
 * and seams are judged by the left side alone. The search sees only names written out as the first
 * argument of a call, so a name that is put together or comes from a variable escapes it.
 */
#include <gtest/gtest.h>

#include "engine/sound/AudioStream.h"
#include "engine/store/Folders.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/LevelKind.h"

#include <fstream>

using namespace Engine;

namespace
{

/// The loudest of a clip's left side, as a share of the most that a sample holds.
float PeakOf(std::span<const AudioClip::Frame> frames)
{
    int peak = 0;
    // Widened to int first, as -32768 has no positive counterpart in 16 bits. A peak of 16384
    // gives 0.5, and a clip without frames gives 0, which fails as too quiet.
    for (const AudioClip::Frame& frame : frames) peak = std::max(peak, std::abs(int(frame.left)));
    return float(peak) / 32768;
}

TEST(Sounds, EachIsHeardAndNoneIsOverdriven)
{
    for (const std::string& name : AudioClip::Names())
    {
        const float peak = PeakOf(AudioClip::Named(name)->Frames());
        EXPECT_GT(peak, 0.03f) << name;
        EXPECT_LT(peak, 0.9f) << name;
    }
}

TEST(Sounds, MusicIsLongAndGoesRoundWithoutASeam)
{
    std::set<std::string_view> names{BgmNameHelper::MainBgmName, BgmNameHelper::CarolBgmName};
    for (const Custom::LevelKind& kind : Custom::LevelKind::All.Answers()) names.insert(kind.music);
    for (const std::string_view name : names)
    {
        const Ref<AudioClip> clip = AudioClip::Named(name);
        ASSERT_TRUE(clip) << name;
        EXPECT_GT(clip->Length(), name.starts_with("mini") ? 50 : 150) << name;
        const size_t length = clip->recording->frames;
        AudioStream stream(clip->recording);
        // The stream goes round, so these are the last frame and the first. A jump of 300 is about
        // 0.9 percent of full scale; a large one would be heard as a click.
        const auto seam = stream.Frames(length - 1, 2);
        EXPECT_LT(std::abs(seam[0].left - seam[1].left), 300) << name;
        const std::vector<AudioClip::Frame> end = clip->Frames(length - AudioClip::Rate / 4);
        EXPECT_GT(PeakOf(end), 0.003f) << name << " falls silent before it begins again";
    }
}

TEST(Sounds, TheCodePlaysNoneThatIsMissing)
{
    const std::vector<std::string> names = AudioClip::Names();
    int played = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Folders::Assets() / ".." / "game"))
    {
        std::ifstream source(file.path());
        for (std::string line; file.is_regular_file() && std::getline(source, line);)
            for (const std::string_view call : {"SimpleSound::Play(\"", "SimpleSound::PlayBGM(\"", "VQSoundHelper::Play(\""})
            {
                const size_t at = line.find(call);
                if (at == line.npos) continue;
                // In SimpleSound::Play("pop") the call takes 19 characters, so the name begins at
                // 19, the closing quote is at 22, and 3 characters are cut out.
                const size_t first = at + call.size();
                const std::string name = line.substr(first, line.find('"', first) - first);
                EXPECT_EQ(std::ranges::count(names, name), 1) << file.path() << " plays " << name;
                ++played;
            }
    }
    // If the folder moved or the calls were renamed, the loop would check nothing and pass, but
    // for this.
    EXPECT_GT(played, 100);
}

}
