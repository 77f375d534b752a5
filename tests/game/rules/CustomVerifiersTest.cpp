/*
 * Checks that the level verifiers report what is wrong with a level and keep silent where nothing
 * is. Levels are written as short sketches, with letters for tiles and lines for goals and parts.
 * LevelSketch turns them into JSON for LevelPlayer, which gathers the findings by verifier and
 * level number, or loads them into an EditGameController for a single verifier. CheckLevel can
 * also change the level it is given, so the order of checks matters.
 */
#include "game/rules/verification/CustomVerifiers.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "match3/play/EditGameController.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

namespace Custom
{

TEST(GameVerifiers, EachCatchesItsFaultAndNoOtherDoes)
{
    // letters goes before every sketch, so moves and common kinds are there; plain adds a goal
    // where the sketch is about something else.
    const std::string plain = "goal red 5\n", letters = "moves 9\nD = donut\nB = donut-box\nK = cookie\nW = waffle durability=2\n";
    // The second string is the finding expected, empty where the level must pass. Two donuts
    // cannot meet a goal of 3, while a donut box or donut rain will do for 30. Two waffles of
    // durability 2 take 4 hits, one short of 5. The waffle on tile 0 has to be the goal of part 0
    // to 1, not of 2 to 3, and on four tiles a part 4 to 5 lies outside. Ten open tiles in a row
    // are too wide, nine between two # are not.
    const std::pair<std::string, std::string> cases[] = {
        {plain + "+\n~\n?\n", "CheckEmptyUnderCreatorVerify warning"},
        {plain + "X = creator, sugar\nX\n?\n", "CustomCreatorVerify warning"},
        {plain + "X = hole, waffle\nX?\n", "CustomInvisibleTileVerify warning"},
        {"goal donut 3\nDD?\n", "CustomDestroyEntityMissionVerify error"},
        {"goal donut 30\nDB?\n", ""},
        {"goal donut 30\nrain donut 4 1\n+\n?\n", ""},
        {"goal cookie 8\nKKKB\n", "CustomDestroyEntityMissionVerify error"},
        {"goal candy 99\nM = candy-machine\n.\nM\n", ""},
        {"goal hit waffle 5\nWW\n", "HitEntityMissionVerify error"},
        {"goal puzzle\n??\n", "PuzzleVerify error"},
        {"part 0 1 waffle 1\npart 2 3 red 9\nW???\n", ""},
        {"part 0 1 red 9\npart 2 3 waffle 1\nW???\n", "CameraMissionVerify error"},
        {"part 0 1 red 9\npart 4 5 red 9\nW???\n", "CameraMissionVerify error"},
        {plain + "J = jelly type=middle input=left output=right\n?J?\n", "PathEntityVerify error"},
        {plain + "J = jelly path=rr\nJ..\n", ""},
        {plain + "L = piece, color-lock color=red order=1 size=1x1\nLL\n", "CustomColorCollectLockVerify warning"},
        {plain + "??????????\n", "ShownBoardVerify error"},
        {plain + "#?????????#\n", ""},
        {plain + "colors\n??\n", "ColorVerify error"},
        {plain + "V = waffle durability=6\nVV\n", "DurabilityVerify error"},
        {plain + "V = ice-pop color=red durability=1\nL = piece, color-lock color=red durability=70 size=1x1\nVL\n", ""},
        {plain + "J = jam color=red size=3x3 durability=9\nR = rocket-switch durability=0\n...R\n...?\nJ..?\n", ""},
    };
    const LevelPlayer player(CustomGameInitializer::Initializer());
    for (const auto& [sketch, expected] : cases)
    {
        AllLevelVerifyResult findings;
        // A level in parts is verified as MiniGame, the kind that goes from part to part.
        const bool hasParts = sketch.starts_with("part");
        player.Verify(LevelSketch::ToJson(letters + sketch), 1, findings, hasParts ? LevelPlayMode::MiniGame : LevelPlayMode::Normal);
        // Findings are joined as the verifier's name and the word before the colon, with nothing
        // between them. One too many, even from the same verifier, therefore makes the text differ
        // from what is expected.
        std::string found;
        for (const auto& [verifier, byLevel] : findings.outputData)
            for (const std::string& message : byLevel.at(1)) found += verifier + " " + message.substr(0, message.find(':'));
        EXPECT_EQ(found, expected) << sketch;
    }
}

TEST(GameVerifiers, AFileThatIsNoLevelNeitherPassesNorIsWon)
{
    const LevelPlayer player(CustomGameInitializer::Initializer());
    AllLevelVerifyResult findings;
    // Text that breaks off must throw, since an empty list of findings would look like a level
    // that passed.
    EXPECT_THROW(player.Verify(R"({"width)", 1, findings), std::invalid_argument);
    EXPECT_THROW(player.Play(std::string(R"({"width)"), LevelPlayer::Care::Careful, 1), std::invalid_argument);
}

TEST(GameVerifiers, OnlyTheFirstMiniGameGoesFromPartToPart)
{
    const LevelPlayer player(CustomGameInitializer::Initializer());
    // Eighteen tiles in a single row, nine to each part.
    const std::string level = LevelSketch::ToJson("moves 9\npart 0 8 red 9\npart 9 17 red 9\n??????????????????\n");
    for (const LevelPlayMode kind : {LevelPlayMode::Normal, LevelPlayMode::MiniGame, LevelPlayMode::MiniGame2})
    {
        AllLevelVerifyResult findings;
        player.Verify(level, 1, findings, kind);
        // The comparison counts as 1 or 0: exactly one error for the two other kinds, none for
        // MiniGame.
        EXPECT_EQ(findings.errorCount, kind != LevelPlayMode::MiniGame) << NameOf(kind);
    }
}

TEST(GameVerifiers, AGoalWithoutAKindIsFoundInItsFile)
{
    std::string level = LevelSketch::ToJson("goal red 5\ngoal blue 5\n??\n");
    const std::string kind = "\"missionIndex\":1";
    // rfind takes the last goal, so the first keeps its kind. The message counts goals from 1 and
    // names Goal 2.
    level.replace(level.rfind(kind), kind.size(), "\"missionIndex\":0");
    AllLevelVerifyResult findings;
    LevelPlayer(CustomGameInitializer::Initializer()).Verify(level, 1, findings);
    EXPECT_EQ(findings.outputData["GoalCountVerify"][1], std::vector<std::string>{"error: Goal 2 has no kind. What is to be done?"});
}

TEST(GameVerifiers, EachGoalWantsSomething)
{
    const auto level = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    LevelSketch::Load(*level, "goal donut 1\nD = donut\nD?\n");
    const auto verifier = New<GoalCountVerify>();
    EXPECT_TRUE(verifier->CheckLevel(*level)->errorMessages.empty());
    // GoalCount() gives a reference, so this writes into the mission itself. The cast throws if
    // the parameter is no IGoal.
    dynamic_cast<IGoal&>(level->Missions().at(0)->GetParameter()).GoalCount() = 0;
    EXPECT_EQ(verifier->CheckLevel(*level)->errorMessages.size(), 1);
}

TEST(GameVerifiers, AParcelThatAsksForTooMuchIsSetRight)
{
    const auto level = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    LevelSketch::Load(*level, "goal red 5\nD = donut\nL = piece, entity-lock entity=donut durability=7 size=1x1\nLDDDDD\n");
    const auto verifier = New<CustomEntityCollectorVerify>();
    // The check itself lowers the 7 to the five donuts on the board. That is why the second check
    // finds no error.
    EXPECT_EQ(verifier->CheckLevel(*level)->errorMessages,
              std::vector<std::string>{"투명케이스 목표 개수(7)가 수집 대상 장치 수(5)보다 많습니다. 5개로 조정됩니다. (0,0)\n"
                                       "A parcel asked for 7, and 5 are there: now it asks for these."});
    EXPECT_TRUE(verifier->CheckLevel(*level)->errorMessages.empty());
    // Asking for 4 where 5 are there is reported too, but as a warning.
    level->GetTile(0)->GetEntity<CustomCollectEntityLock>()->SetDurability(4);
    EXPECT_EQ(verifier->CheckLevel(*level)->warningMessages.size(), 1);
}

}
