/*
 * Runs level verifiers on sketched boards and compares what they report. Findings loads a sketch
 * into a new level and packs the verifier's result into a short text, and Expect does so for a
 * list of sketches, setting each text against an expected beginning. Sketches often come in pairs
 * that differ in one detail, one reported and one accepted, which pins down the rule. The game
 * behind the levels is shared within a test, so replacing its global settings changes what the
 * later checks see.
 */
#include "match3/gimmicks/Portals.h"
#include "match3/verification/BoardVerifiers.h"
#include "match3/verification/MissionVerifiers.h"
#include "match3/verification/PathVerifiers.h"
#include "tests/Ground.h"
#include "tests/match3/blockers/SketchedTest.h"

using namespace Engine;

namespace Gildrake
{

class Verifiers : public testing::Test
{
protected:
    // The order counts: the time bomb joins the creator entities before the loop and so gets a
    // spawn setting, while the boss joins after it and gets none.
    Verifiers()
    {
        for (const Ref<Entity>& kind : std::vector<Ref<Entity>>{New<EntrancePortal>(), New<ExitPortal>(), New<TimeBombPiece>(),
                                                                New<TopWall>(), New<DestroyWithSpreadTreasurePiece>()})
            game->Add(kind);
        game->missionTemplates[MissionIndex::FILL_ENTITY] = New<FillEntityMission>();
        game->creatorEntities.push_back({"time bomb", New<TimeBombPiece>(), 1});
        for (const CreatorDetail& detail : game->creatorEntities)
            game->globalSettings.push_back(New<SpawnPieceGlobalSetting>(*game, detail.entity));
        game->globalSettings.push_back(New<TimeBombGlobalSetting>(*game));
        game->creatorEntities.push_back({"boss", New<BossPiece>(), 1});
    }

    /// "E" for each error and "W" for each warning, then the first message; "failed" without a result.
    std::string Findings(ILevelVerify& verifier, const std::string& sketch)
    {
        const auto level = New<EditGameController>(*game, nullptr);
        // The 20 in the expected time bomb messages comes from this line, as does the letter W
        // that many sketches use without defining it.
        LevelSketch::Load(*level, "moves 20\nW = fixed_blocker_piece\n" + sketch, {});
        const std::optional<LevelVerifyResult> result = verifier.CheckLevel(*level);
        if (!result) return "failed";
        // The binding follows the order of the result's members, warnings first; swapping the
        // names would swap the letters E and W.
        const auto& [warnings, errors] = *result;
        if (errors.empty() && warnings.empty()) return "";
        // Two errors and a warning give "EEW " and the first error; a warning's text is shown when
        // there are no errors.
        return std::string(errors.size(), 'E') + std::string(warnings.size(), 'W') + " " + (errors.empty() ? warnings : errors).front();
    }

    /// What is found in each sketch begins like this.
    template <class Verifier> void Expect(std::initializer_list<std::pair<std::string, std::string>> cases)
    {
        for (const auto& [sketch, expected] : cases)
        {
            // A new verifier for each sketch, so nothing it may keep can reach the next case.
            const std::string found = Findings(*New<Verifier>(), sketch);
            // An empty expectation needs its own test, because every string starts with an empty
            // one. The space after the letters fixes their number: "E " does not accept "EE ",
            // while a bare "E" does.
            EXPECT_TRUE(expected.empty() ? found.empty() : found.starts_with(expected))
                << sketch << "\nfound: " << found << "\nnot: " << expected;
        }
    }

    // The framework builds a new fixture for each test, so settings replaced in one test do not
    // reach another.
    Ref<FrameworkGame> game = New<FrameworkGame>();
};

TEST_F(Verifiers, FindWhatMayNotShareATile)
{
    Expect<ShadePlacementVerify>({{"X = permanent_blocker_piece, sugar\n?X\n", "E Tile(1,0)가 shade가"}, {"X = piece, sugar\n?X\n", ""}});
    // Boss and creator clash on the same tile; a creator on the next tile is accepted.
    Expect<BossPieceOverlapVerify>({{"X = boss_piece size=1x1, creator\nX\n", "E [Tile(0,0)] 보스장치와 DEFAULT_CREATOR 장치는"},
                                    {"X = boss_piece size=1x1\nX+\n", ""}});
    Expect<CreatorVerify>({{"X = creator, sugar\n+X\n", "E Creator가 있는 타일에 다른 장치가 있습니다.([TILE(1,0)"}});
    Expect<DurableCoverVerify>({{"X = bomb, gum\nY = piece, gum\nXY\n", "E DURABLE_COVER가"}});
    Expect<InvisibleTileVerify>({{"X = hole, red, sugar\nY = hole, creator, top_wall\nXY\n", "EE Insivible 타일에"}});
}

TEST_F(Verifiers, FindSettingsThatDoNotFitTheBoard)
{
    // Three locks have order 1. The first, on tile 0, is accepted and the other two are reported,
    // beginning with the one at (2,0); the lock with order 2 stands alone.
    Expect<CollectColorLockVerify>({{"L = color-lock order=1 size=2x1\nM = color-lock order=2\nL.L.L.M\n",
                                     "EE CollectColorLock: 중복되는 Order가 있습니다. ([TILE(2,0)"}});
    Expect<PuzzleVerify>({{"goal puzzle 1\n??\n", "E 미션에 퍼즐이"},
                          {"P = puzzle size=1x1\nP\n", "W 보드에 퍼즐이"},
                          {"goal puzzle 1\nP = puzzle size=1x1\nP\n", ""}});
    // A bomb count equal to the 20 moves is already reported, once for all three bombs, while 19
    // passes. The last two sketches differ in T against ?: the creation count of 21 is reported
    // when a bomb is on the board and not otherwise.
    Expect<TimeBombCountVerify>(
        {{"T = time_bomb_piece timeCount=20\nTTT\n", "W 무브수(20)보다 높은 카운트(20)를"},
         {"set time_bomb creationTimeCount=21\nrain time_bomb_piece 0 0 minCount=1\nT = time_bomb_piece timeCount=19\n+T\n",
          "W 타임밤 생성장치가 있으며, 생성되는 타임밤의 세팅값(21)이 무브수(20)"},
         {"set time_bomb creationTimeCount=21\nrain time_bomb_piece 0 0 minCount=1\n+?\n", ""}});
    // A zero creation count matters once time bombs rain; the last sketch leaves it unset as well
    // and passes, because none do.
    Expect<TimeBombPieceCreationVerify>(
        {{"rain time_bomb_piece 1 1\n+?\n", "E timeBombGlobalSetting.Parameter.creationTimeCount IS ZERO!!!"},
         {"set time_bomb creationTimeCount=1\nrain time_bomb_piece 1 1\n+?\n", ""},
         {"+?\n", ""}});
    Expect<MysteryPieceVerify>({{"M = mystery_piece\nM\n", ""}});
    {
        // The score check gives no result with the fixture's settings. The block ends the expected
        // failure's lifetime right after this one check.
        const ExpectedFailure expected("absent");
        Expect<ScoreVerify>({{"?\n", "failed"}});
    }

    // Replaces the whole list, so the time bomb checks have to stand above this line. The mystery
    // piece accepted before is now an error, and the score check has the setting it reads.
    game->globalSettings = {New<NormalPieceGlobalSetting>(*game), New<ScoreGlobalSetting>(*game)};
    Expect<MysteryPieceVerify>({{"M = mystery_piece\nM\n", "E MysteryPiece는 있으나"}});
    Expect<PermanentPieceSpreaderVerify>({{"S = permanent_piece_spreader size=1x1\nS\n", "W 캔디트리 장치가"}, {"?\n", ""}});
    // Equal neighbours such as 100, 100 do not count as increasing. Three zeros get a message of
    // their own, and that alone.
    Expect<ScoreVerify>({{"set score isAuto=false scores=[100,100,300]\n?\n", "E 스코어세팅이 증가하지 않음"},
                         {"set score isAuto=false scores=[0,0,0]\ngoal red 1\n?\n", "E 스코어가 모두 0임 (미션: NORMAL_PIECE)"},
                         {"set score isAuto=false scores=[1,2,3]\n?\n", ""}});
}

TEST_F(Verifiers, FindMissionsThatCannotBeFulfilled)
{
    const std::string tooFew = "E 초기 보드에 존재하는 장치 수보다 미션 목표가 더 많은데, 생성장치에서 생성되지 않음: ",
                      three = "goal fixed_blocker_piece 3\n";
    const std::string chest = "T = treasure_piece\nC = destroy_with_spread_treasure_piece\nTTC\n";
    // Two blockers for a goal of 3 fall short even beside a creator, unless rain with minCount=1
    // supplies more; spawnCountPerTurn=2 with both rates at 0 does not. The chest counts as 3
    // treasures, so TTC is worth 2 + 3 = 5 and a goal of 6 fails. Panels that make the wanted
    // piece lift the limit, as the gum and climber goals of 9 show.
    Expect<DestroyEntityMissionVerify>({{"goal red 10\n.\n", ""},
                                        {three + "WWW\n", ""},
                                        {three + "WW+\n", tooFew + "FIXED_BLOCKER_PIECE"},
                                        {three + "rain fixed_blocker_piece 0 0 minCount=1\nWW+\n", ""},
                                        {three + "rain fixed_blocker_piece 0 0 spawnCountPerTurn=2\nWW+\n", tooFew},
                                        {"goal treasure_piece 5\n" + chest, ""},
                                        {"goal treasure_piece 6\n" + chest, tooFew + "TREASURE_PIECE"},
                                        {"goal gum 9\nP = make_durable_cover_panel\nP\n", ""},
                                        {"goal climber_piece 9\nP = climber_changer\nP\n", ""},
                                        {"goal climber_piece 9\n?\n", tooFew}});

    const std::string inDoubt = "E 미션 클리어 가능 여부 확인 필요: ",
                      six = "goal hit fixed_blocker_piece 6\nV = fixed_blocker_piece durability=2\n";
    // Hits are summed over durability: VVW gives 2 + 2 + 1 = 5 for a goal of 6, and one more W
    // makes it 6. A permanent blocker meets any of these counts, here 99, and one rect blocker is
    // good for 2 hits.
    Expect<HitEntityMissionVerify>({{six + "VVW\n", inDoubt + "FIXED_BLOCKER_PIECE"},
                                    {six + "VVWW\n", ""},
                                    {"goal hit permanent_blocker_piece 99\nP = permanent_blocker_piece\nP\n", ""},
                                    {"goal hit fixed_rect_blocker_piece 2\nR = fixed_rect_blocker_piece\n..\nR.\n", ""},
                                    {"goal hit fixed_rect_blocker_piece 3\nR = fixed_rect_blocker_piece\n..\nR.\n", inDoubt}});
    // The goal is held against the number of tiles: two can take 2 honey but not 3.
    Expect<FillEntityMissionVerify>({{"goal fill honey 3\n??\n", "E FillEntityMission error: SPREAD"}, {"goal fill honey 2\n??\n", ""}});

    // With the spawn settings gone, a board holding just a mystery piece still passes a goal of 3
    // blockers. The expected failure lives to the end of the test and covers this last check.
    game->globalSettings = {New<NormalPieceGlobalSetting>(*game)};
    const ExpectedFailure expected("absent");
    Expect<DestroyEntityMissionVerify>({{three + "M = mystery_piece\nM\n", ""}});
}

TEST_F(Verifiers, KnowWhatABossThrowsAndAPanelMakes)
{
    const std::string goal = "goal fixed_blocker_piece 3\n", boss = "X = boss_piece size=1x1\nX\n",
                      throws = "set boss abilityTargetTileCount=1 ",
                      comes = "set boss abilityTargetTileCount=1 attackEntityIndex=0 spawnEvenIfNotInMission=",
                      rains = "\nrain boss_piece 0 0 minCount=1\n?\n";
    // A boss on the board makes up for the blockers if it targets at least one tile and its attack
    // index names the blocker; index 1 or a target count of 0 does not. A boss that merely rains
    // in helps when spawnEvenIfNotInMission is true.
    Expect<DestroyEntityMissionVerify>({{goal + throws + "attackEntityIndex=0\n" + boss, ""},
                                        {goal + throws + "attackEntityIndex=1\n" + boss, "E"},
                                        {goal + "set boss abilityTargetTileCount=0 attackEntityIndex=0\n" + boss, "E"},
                                        {goal + comes + "true" + rains, ""},
                                        {goal + comes + "false" + rains, "E"}});

    const auto level = New<EditGameController>(*game, nullptr);
    LevelSketch::Load(*level, "P = create_special_piece_panel\nP\n", {});
    // A reference into the level's own panel, so that the probability set below is seen by the
    // second IsSpawnable call; a copy would leave the level unchanged.
    MysteryProbability& choice = level->GetTile(0)->GetEntity<CreateSpecialPiecePanel>()->parameter.generatableEntities.at(1);
    EXPECT_FALSE(LevelVerifyUtility::IsSpawnable(*level, *choice.entity));
    choice.probability = 1;
    EXPECT_TRUE(LevelVerifyUtility::IsSpawnable(*level, *choice.entity));
}

TEST_F(Verifiers, FindBrokenPathsAndPortals)
{
    const auto link = [](char letter, const char* type, const char* input, const char* output)
    { return fmt::format("{} = removable_road type={} input={} output={}\n", letter, type, input, output); };
    const std::string links = link('B', "begin", "left", "right") + link('M', "middle", "left", "right") +
                              link('E', "end", "left", "right") + link('O', "single", "left", "left") +
                              link('N', "middle", "right", "right") + link('K', "middle", "left", "left");
    // B, M and E join left to right and O stands alone, so the first row is whole. Without B both
    // M and E are reported; without E a single error names the start of the path.
    Expect<PathEntityVerify>({{links + "BMEO\n", ""},
                              {links + ".ME\n", "EE [Tile(1,0)] 연결이 끊어진 장치가 있습니다."},
                              {links + "BM\n", "E [Tile(0,0)]"},
                              {links + "NK\n", "E [Tile(0,0)]"}}); // a ring

    const std::string portals = "I = entrance_portal targetIndex=3\nO = exit_portal targetIndex=3\nF = falls down left\n";
    // One entrance for an exit is right; with three, the two extra ones are warned about. An exit
    // above its entrance in one column would drop pieces back in without end. In the last sketch
    // the second layer puts F on tile 0, which already holds the entrance.
    Expect<PortalVerify>({{portals + "IO\n", ""},
                          {portals + "IIIO\n", "WW 같은 인덱스인 EntrancePortal이"},
                          {portals + "O\nI\n", "E Portal infinite loop!!"},
                          {portals + "IO\nlayer\nF.\n", "E 인덱스 0 타일이 포탈인데"}});
}

}
