/*
 * Puts the levels of two sets through the verifier and plays each with its stored seed, which has
 * to win. Findings gather over a whole set and are judged after its loop, so one bad level does
 * not hide the next.
 */
#include "engine/store/Folders.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/EditGameController.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/WinningSeeds.h"

#include <gtest/gtest.h>

/// Each takes every sixth level, so that they can run side by side.
class ShippedLevels : public testing::TestWithParam<int>
{
public:
    // Serves as both the step and the number of parameters, so the shares cover each level once:
    // parameter 0 takes 1, 7, 13 and parameter 5 takes 6, 12, 18.
    static constexpr int Shares = 6;
};

TEST_P(ShippedLevels, PassTheVerifiersAndAreWonWithTheirSeeds)
{
    const LevelPlayer player(Custom::CustomGameInitializer::Initializer());
    for (const std::string set : {"", "001_DAILY/001_SEASON"})
    {
        SCOPED_TRACE(set);
        const std::map<int, int> seeds = WinningSeeds::Read("assets", set);
        const int last = LevelBook::Read("assets", set).MaxLevel();
        // A missing or short book would otherwise let the loop pass with little or nothing played.
        ASSERT_GE(last, 300);

        Gildrake::AllLevelVerifyResult findings;
        for (int number = GetParam() + 1; number <= last; number += Shares)
        {
            SCOPED_TRACE(number);
            const std::string level =
                Engine::ReadFile(fmt::format("assets/levels/MASTER/{}/{}.json", set.empty() ? "000_NORMAL/000_NORMAL" : set, number));
            player.Verify(level, number, findings);
            const auto board = Engine::New<Gildrake::EditGameController>(Custom::CustomGameInitializer::Initializer(), nullptr);
            LevelPlayer::Load(*board, level);
            for (const Engine::Ref<Gildrake::Mission>& goal : board->Missions())
                if (goal.Get()) EXPECT_GT(goal->GetRemainCount(*board), 0) << "a goal that is met before the first move";
            // The check for a seed comes first because at() would throw without one and end the
            // whole share.
            EXPECT_TRUE(seeds.contains(number) && player.Play(level, LevelPlayer::Care::Careful, seeds.at(number)).isWon)
                << "if the level or a rule was meant to change, run `levels seeds`";
        }
        EXPECT_EQ(findings.errorCount, 0) << testing::PrintToString(findings.outputData);
    }
}

INSTANTIATE_TEST_SUITE_P(, ShippedLevels, testing::Range(0, ShippedLevels::Shares));
