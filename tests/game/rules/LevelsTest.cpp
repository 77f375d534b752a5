/*
 * Plays and reads back the levels of the game, to find out whether they can be won, whether
 * lessons point at the right tiles and whether sketches lose nothing. LevelPlayer works on the
 * JSON text of a level, from assets or from a sketch turned into JSON. Other tests load the same
 * kind of text into an EditGameController and inspect its tiles. The paths are relative, so the
 * tests need the folder that holds assets as their working directory.
 */
#include "engine/store/Folders.h"
#include "game/flow/tutorial/TutorialData.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

#include <gtest/gtest.h>

namespace Custom
{

using Care = LevelPlayer::Care;

static std::string Level(int number) { return ReadFile(fmt::format("assets/levels/MASTER/000_NORMAL/000_NORMAL/{}.json", number)); }
static constexpr int LevelCount = 40;

class Levels : public testing::Test
{
protected:
    // Has to stand before player, which is built from it: members are initialised in the order in
    // which they are declared.
    CustomGameInitializer& game = CustomGameInitializer::Initializer();
    const LevelPlayer player{game};
};

/// One play of each level by each player: that all come to an end, and that care pays.
TEST_F(Levels, AllArePlayedAndCarePays)
{
    int careful = 0, careless = 0;
    for (int number = 1; number <= LevelCount; ++number)
    {
        SCOPED_TRACE(number);
        const std::string level = Level(number);
        careful += player.Play(level, Care::Careful, number).isWon;
        // Both players get the same level and the same number, so care is what differs between the
        // two.
        careless += player.Play(level, Care::Careless, number).isWon;
    }
    // More than 24 of the 40 levels must be won with care. The next limit moves with that result:
    // at 30 careful wins, the careless player may have 19 at most.
    EXPECT_GT(careful, LevelCount * 3 / 5);
    EXPECT_LT(careless, careful * 2 / 3);
}

/// Where a lesson is about the goal, it lights all that no earlier level had.
TEST_F(Levels, LessonsLightWhatIsNew)
{
    TutorialDataStorage lessons;
    FromJson(lessons, ParseJson(ReadFile("assets/levels/Tutorial/TutorialDataMaster.json")));
    std::map<int, std::vector<TutorialCell>> lit;
    // Each lesson from level 16 on needs at least one entry in infoList, as the first is read
    // unasked. If a level has several such lessons, the last one counts.
    for (const TutorialData& lesson : lessons.tutorialDataList)
        if (lesson.levelIndex >= 16 && lesson.infoList[0].isOnMissionMask) lit[lesson.levelIndex] = lesson.infoList[0].boardMaskCoordinates;
    std::set<std::pair<EntityIndex, int>> known;
    // Starts at level 1, not at the first lesson, since what counts as new depends on every level
    // before. At least one lesson must have been found, or there is no last entry to read.
    for (int number = 1; number <= lit.rbegin()->first; ++number)
    {
        auto level = New<EditGameController>(game, nullptr);
        JsonSerializer::JsonSerializationManager::Load(*level, Level(number));
        std::vector<TutorialCell> fresh;
        std::set<std::pair<EntityIndex, int>> kinds;
        for (const Tile* tile : level->Tiles())
            for (const Entity* entity : tile->Entities())
            {
                // The same entity with another display type counts as a kind of its own.
                const std::pair kind(entity->Index(), entity->DisplayType());
                kinds.insert(kind);
                const TutorialCell cell{tile->X(), tile->Y()};
                // Compared with earlier levels only, so all tiles with a new kind are taken and
                // not just the first. A tile with two new kinds is taken once.
                if (!known.contains(kind) && std::ranges::count(fresh, cell) == 0) fresh.push_back(cell);
            }
        // Only after the whole level has been read. Done inside the loop, a kind would be known
        // from its second tile on.
        known.merge(kinds);
        // Compared as text, so the cells of a lesson must also be in the order in which the level
        // lists its tiles.
        if (lit.contains(number)) EXPECT_EQ(WriteJson(ToJson(lit[number])), WriteJson(ToJson(fresh))) << number;
    }
}

TEST_F(Levels, PiecesThatMatchMoreOftenMakeALevelEasier)
{
    const std::string level = Level(20);
    const auto share = [&](int rate) { return LevelPlayer(game, rate).WinShare(level, Care::Careful, 15); };
    // If the low rate gives 30, the high one must give more than 50.
    EXPECT_GT(share(70), share(10) + 20);
}

TEST_F(Levels, HoneySpreadsWhereNobodyWatches)
{
    const std::string level = LevelSketch::ToJson("moves 80\ncolors red yellow green blue\ngoal honey\nh = piece, honey\n"
                                                  "+++++\n?????\n?????\n?????\nhhhhh\nhhhhh\n");
    const auto result = player.Play(level, Care::Careful, 1);
    EXPECT_TRUE(result.isWon);
    // Winning with the first move would leave 79 of the 80 moves, so at least two are needed here.
    EXPECT_LT(result.movesLeft, 79);
}

TEST_F(Levels, ASketchIsWhatItsLevelLooksLike)
{
    const std::string sketch = "moves 9\ncolors red yellow* blue\ngoal red 5\ngoal merge line bomb 2\ngoal cake 1\nrain rocket 2 3\n"
                               "+++++\n~\"\"#r\n|C\"-?\n.@?\"\"\n*^AS\"\nygbpo\n";
    auto level = New<EditGameController>(game, nullptr);
    JsonSerializer::JsonSerializationManager::Load(*level, LevelSketch::ToJson(sketch));
    // The text must come back sign for sign, so the sketch above has to keep the spacing and the
    // order of lines that Of writes.
    EXPECT_EQ(LevelSketch::Of(*level), sketch);

    // In turn: a missing number, an unknown colour, rows of unequal length, no board, no goal, and
    // a sign without a meaning.
    for (const char* wrong : {"moves\n", "colors pink\n", "goal red 5\n??\n???\n", "goal red 5\n", "moves 9\n???\n", "goal red 5\n?%?\n"})
        EXPECT_THROW(LevelSketch::ToJson(wrong), std::exception) << wrong;
}

TEST_F(Levels, ASketchHasWordsForAllThatTheEditorOffers)
{
    const SketchWords words(game);
    for (const Ref<Entity>& offered : game.ForPlacementEntities())
    {
        if (offered->Index() >= EntityIndex::TILE_MODIFIER) continue;
        const std::string word = words.WriteWord(*offered);
        const Ref<Entity> read = words.ReadWord(word);
        // Equality by CompareTo is not taken as enough: the next check wants no parameter field to
        // differ either.
        EXPECT_EQ(read->CompareTo(offered.Get()), 0) << word;
        EXPECT_EQ(words.WriteFields(*read->GetParameter(), *offered->GetParameter()), "") << word;
    }
}

TEST_F(Levels, ADamagedLevelAsksForNoMoreThanTheHighestScore)
{
    EntityScoreManager::Load();
    ScoreVariableManager::Load();
    auto level = New<EditGameController>(game, nullptr);
    // Moves and goal are both the largest int. A score worked out from them would not fit, so each
    // of the three stars must stop at that limit.
    JsonSerializer::JsonSerializationManager::Load(*level,
                                                   LevelSketch::ToJson("moves 2147483647\ncolors red blue\ngoal red 2147483647\n??\n??\n"));
    const Ptr scores = level->GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    scores->CalculateScore(*level);
    for (const int star : {1, 2, 3}) EXPECT_EQ(scores->GetScore(star), std::numeric_limits<int>::max());
}

}
