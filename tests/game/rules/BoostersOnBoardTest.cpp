/*
 * Checks where boosters land on small boards drawn as rows of letters, and which way a line piece
 * turns. Boosters are handed to a step or an ability, its task is started, and then the tiles, a
 * picture of the board or the boosters still waiting are read. The first string is the top row,
 * while tile coordinates count y from the bottom. The chosen character, his settings and gauge and
 * the level index are reached through static calls, so they outlast the level of a test.
 */
#include "game/boosters/characters/CharacterBooster.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/use/CustomCheckBoosterStep.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "game/rules/tactics/BoosterUtility.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

/// Goals are blockers. The line piece stands where the star is.
TEST(BoostersOnBoard, LinesTurnToWhatIsNeeded)
{
    // The star is at column 2 of the second row. In the first case its row holds two O and its
    // column one, so the row wins; in the second the row holds none and the column two. The third
    // has four O in the row above, around an a that can be swapped down, against one in the
    // column. In the fourth that row is all blockers, so it does not count, and the two O of the
    // column decide. One against one changes nothing.
    const struct
    {
        const char* name;
        std::vector<std::string> rows;
        LineDirection direction;
    } table[] = {
        {"its row", {"abOab", "OO*ab", "abcab"}, LineDirection::HORIZONTAL},
        {"its column", {"abOab", "ab*ab", "abOab"}, LineDirection::VERTICAL},
        {"the row above, one move away", {"OOaOO", "ab*ab", "abOab"}, LineDirection::HORIZONTAL},
        {"not the row above when nothing moves there", {"OOOOO", "ab*ab", "abcab", "abOab"}, LineDirection::VERTICAL},
        {"as it is between equals", {"abOab", "Ob*ab", "abcab"}, LineDirection::HORIZONTAL},
    };
    auto game = New<CustomGameInitializer>();
    for (const auto& [name, rows, direction] : table)
    {
        SCOPED_TRACE(name);
        std::vector<std::string> plain = rows;
        // The star only marks the place. An ordinary a is drawn there, and the line piece is
        // handed over by itself without standing on the board.
        plain[1][2] = 'a';
        auto level = New<DrawnLevel>(*game);
        level->Draw(plain, DrawnLevel::PieceOf('O'));
        // Starts horizontal in every case, so the vertical results prove a turn and the last case
        // proves that a tie leaves the direction alone.
        CustomLinePiece line(LineDirection::HORIZONTAL);
        // The second row from the top has y = Height() - 2, since y counts from the bottom: 1 on
        // three rows, 2 on four.
        BoosterUtility::SetSmartLineDirection(line, *level->GetTile(2, level->Height() - 2), *level);
        EXPECT_EQ(line.LineDirection(), direction);
    }
}

TEST(BoostersOnBoard, ComeTogetherAndLeaveAMove)
{
    auto game = New<CustomGameInitializer>();
    // Runs the step with count bombs and returns how many still wait in it, together with the
    // board as it looks then.
    const auto place = [&](const std::vector<std::string>& rows, int count)
    {
        auto level = New<DrawnLevel>(*game);
        level->Draw(rows);
        auto step = New<CustomCheckBoosterStep>();
        for (int i = 0; i < count; ++i) step->AddBooster(New<CustomBombPiece>());
        step->Activate(*level, true).Start();
        std::string left = level->Picture();
        return std::pair(step->BoosterCount(), left);
    };
    // The only move uses four tiles of the top row and the one below it; one tile is free.
    const std::vector<std::string> rows{"aaba", "OOOO"};
    // Four columns leave no tile free, so the bomb keeps waiting. On five columns c is free, which
    // is too little for two bombs, and both wait rather than one going alone.
    EXPECT_EQ(place(rows, 1).first, 1u);
    EXPECT_EQ(place({"aabac", "OOOOO"}, 2).first, 2u);
    const auto [waiting, picture] = place({"aabac", "OOOOO"}, 1);
    EXPECT_EQ(waiting, 0u);
    EXPECT_EQ(picture.substr(0, 4), "aaba");
}

TEST(CharacterBooster, ThrowsWhatHasRoom)
{
    auto game = New<CustomGameInitializer>();
    auto step = New<CustomCheckCharacterBoosterStep>();
    step->AddBooster({DrawnLevel::PieceOf('H'), DrawnLevel::PieceOf('V')});

    auto full = New<DrawnLevel>(*game);
    // The a is the only ordinary piece, so two boosters find no room. Both stay in the step, which
    // is used again for the larger level below.
    full->Draw({"OaO"});
    CurrentGameData::LevelIndex() = 60;
    CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Green);
    CharacterBoosterHelper::SetBoosterSetting(*CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Green));
    CharacterBoosterHelper::Initialize(*full);
    step->Activate(*full, false).Start();
    EXPECT_EQ(step->Boosters().size(), 2u);

    auto level = New<DrawnLevel>(*game);
    level->Draw({"abcab", "cdacd", "abcab"});
    std::vector<EntityIndex> told; // quests count them
    // Writes into told by reference and is declared after it, so it is destroyed before the
    // vector.
    const ListEntry hears(CustomBoosterCreator::OnCreateBooster, 0, [&](Entity& booster) { told.push_back(booster.Index()); });
    CustomBoosterCreator::Tell(*level->Clone(), *DrawnLevel::PieceOf('H'));
    EXPECT_TRUE(told.empty()) << "a solver places some on its copies";
    step->Activate(*level, false).Start();
    EXPECT_TRUE(step->Boosters().empty());
    EXPECT_EQ(told, std::vector(2, EntityIndex::LINE_PIECE));
    EXPECT_EQ(CharacterBoosterHelper::CreatedBoosterCount(), 1) << "his gauge begins anew, though nobody sees him";
    std::string lines;
    for (Tile* tile : level->Tiles())
        if (auto* line = tile->GetEntity<CustomLinePiece>()) lines += line->LineDirection() == LineDirection::VERTICAL ? 'V' : 'H';
    std::ranges::sort(lines);
    EXPECT_EQ(lines, "HV");
}

/// Where the bomb of the blue character is worth most: beside a goal, but not in the player's own plans.
TEST(CharacterBooster, BombsGoBesideGoals)
{
    CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Blue);
    auto game = New<CustomGameInitializer>();
    for (int seed = 0; seed < 10; ++seed)
    {
        auto level = New<DrawnLevel>(*game, nullptr, seed);
        level->Draw({"abcabcab", "cdacdacd", "abcabcab", "cdacdacO"}, DrawnLevel::PieceOf('O'));
        New<CustomCharacterBoosterAbility>(std::vector<Ref<Entity>>{New<CustomBombPiece>()})->Run(*level, {}).Start();
        const auto bomb = std::ranges::find_if(level->Tiles(), [](const Tile* tile) { return tile->HasEntity(EntityIndex::BOMB_PIECE); });
        ASSERT_NE(bomb, level->Tiles().end());
        // The goal is at x 7, y 0. The tiles allowed are the corner of four that holds it and its
        // three neighbours.
        EXPECT_TRUE((*bomb)->X() >= 6 && (*bomb)->Y() <= 1) << (*bomb)->ToString();
    }
}

TEST(TileExtension, WavesReachFartherTilesLater)
{
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    level->Draw({"abc", "cOa", "abc"});
    const Tile &corner = *level->GetTile(0, 0), &opposite = *level->GetTile(2, 2);
    EXPECT_EQ(CustomTileExtension::GetDistance(corner, corner), 0);
    // Steps are counted along rows and columns: two across and two up make 4.
    EXPECT_EQ(CustomTileExtension::GetDistance(corner, opposite), 4);
    const auto framesOf = [&](float delayPerDistance, float maxDelay)
    {
        const Task<> delay = CustomTileExtension::DelayFromDistance(*level, corner, opposite, delayPerDistance, maxDelay);
        int frames = 0;
        // The limit of 1000 frames ends the loop should the delay not finish.
        for (; !delay.IsDone() && frames < 1000; ++frames) level->GetClock().Step(1 / 60.0);
        return frames;
    };
    // Distance 4 times 0.05 is 0.2 seconds, or 12 frames of a sixtieth. The second call caps this
    // at 0.1 seconds, or 6 frames.
    EXPECT_NEAR(framesOf(0.05f, 0.9f), 12, 1);
    EXPECT_NEAR(framesOf(0.05f, 0.1f), 6, 1);

    EXPECT_TRUE(CustomTileExtension::CanUseBooster(&corner));
    EXPECT_FALSE(CustomTileExtension::CanUseBooster(nullptr));
}

}
