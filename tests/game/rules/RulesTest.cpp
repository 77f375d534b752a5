/*
 * Checks the rules of the Custom game on small boards held in memory: the kinds it knows, the
 * defaults of a new level, the global settings, resistance to blasts, cascading and missions.
 * AnyLevel() makes a fresh board at each call, so a test may change tiles and missions at will.
 * The initializer behind those boards is shared between tests, though, so its templates must stay
 * as they are: a test that has to change one clones it, and the test that adds a kind builds a
 * game of its own.
 */
#include "game/rules/blockers/CustomFixedBlockerPiece.h"
#include "game/rules/blockers/CustomResistanceBlocker.h"
#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/board/TileFlyawayCalculator.h"
#include "game/rules/cascading/CascadingData.h"
#include "game/rules/cascading/NarrownessCalculator.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomGlobalSettings.h"
#include "game/rules/definition/CustomLevelInitializer.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/spare/EntityIdentifier.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/model/Configuration.h"
#include "match3/play/EditGameController.h"
#include "tests/game/rules/DrawnLevel.h"
#include "tests/Ground.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Custom
{

/// A level whose goal is 99 red pieces.
static Ref<DrawnLevel> AnyLevel()
{
    // The board is six wide and five high, 30 tiles, and no row or column has three equal letters
    // in a run, so it holds no ready match. Tests count on this: the pictures of the resistance
    // test must have the same size, and the narrowness test divides by the goal of 99.
    auto level = New<DrawnLevel>(CustomGameInitializer::Initializer());
    level->Draw({"acbcab", "cbcbcb", "bcbcbc", "cbcbcb", "bcbcbc"}, New<CustomNormalPiece>(CustomColorIndex::RED));
    return level;
}

// The list is compared by address with itself, so it has to be one stored list and not a copy made
// at each call. The places are pinned at chosen spots only. A kind that is put in or taken out
// moves the later ones, so the first place that fails tells roughly where the list has changed.
TEST(Definition, ThePaletteShowsKindsTogether)
{
    CustomGameInitializer& game = CustomGameInitializer::Initializer();
    EXPECT_EQ(&game.ForPlacementEntities(), &game.ForPlacementEntities());
    const auto at = [&](size_t index) -> const Entity& { return *game.ForPlacementEntities()[index]; };
    const std::pair<size_t, EntityIndex> places[] = {{7, EntityIndex::NORMAL_PIECE},
                                                     {16, EntityIndex::FLY_AWAY_PIECE},
                                                     {26, EntityIndex::DEFAULT_CREATOR},
                                                     {45, EntityIndex::FIXED_SPECIAL_BLOCKER_PIECE},
                                                     {77, EntityIndex::SPIN_HIT_PIECE},
                                                     {100, EntityIndex::CAPTURE_PIECE},
                                                     {123, EntityIndex::FIXED_SPECIAL_RECT_BLOCKER_PIECE},
                                                     {149, EntityIndex::HIT_ALL_PIECE},
                                                     {180, EntityIndex::ROLL_UP},
                                                     {192, EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE},
                                                     {193, EntityIndex::BLANK_MODIFIER}};
    for (const auto& [place, kind] : places) EXPECT_EQ(at(place).Index(), kind) << place;

    // A template must carry the index it is filed under. The one exception is a template whose
    // display type is the smallest int, which may stand under a foreign index.
    for (const auto& [kind, entity] : game.EntityTemplates())
        EXPECT_TRUE(entity->Index() == kind || entity->DisplayType() == std::numeric_limits<int>::min()) << NameOf(kind);
}

/// A rolled wafer that falls, which this game does not have.
class Cannoli final : public Blocker<DurabilityParameter, Mobility::Swaps>
{
    ENTITY(Cannoli)

public:
    // The list entry and the constructor both use this constant, so the kind that is registered
    // and the kind that a piece reports cannot drift apart.
    static constexpr EntityIndex Number{9000};
    explicit Cannoli(int durability) : Blocker(Number, durability) {}
};

// One list entry has to be enough for the whole game to know a new kind. The test follows it
// through the sketch reader, the writer, the goals, the palette, the rain of the creators and the
// rating for rockets, each of which takes its part from the same BlockerKind.
TEST(Definition, AKindIsDescribedInOnePlace)
{
    // The entry has to exist before the game below is built, and the game is a new one rather than
    // the shared Initializer(), which an earlier test may have built without this kind.
    const ListEntry cannoli(BlockerKind::All, Cannoli::Number, []
    {
        return BlockerKind{.words = {{"cannoli"}},
                           .worthToRockets = FlyawayPriorityGroup::SpecialBlocker,
                           .palette = {New<Cannoli>(1), New<Cannoli>(2)},
                           .goal = "Eat the cannoli",
                           .rains = "cannoli_1"};
    });
    const auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    // The sketch is three rows high with its top row first, so the C in the middle lands on tile
    // (1, 1) and the first + on tile (0, 2).
    LevelSketch::Load(*level, "goal cannoli\nrain cannoli 4 1\nC = cannoli durability=3\n+++\n.C.\n...\n");
    Tile& tile = *Ptr(level->GetTile(1, 1));
    ASSERT_TRUE(tile.GetEntity<Cannoli>());
    EXPECT_EQ(tile.GetEntity<Cannoli>()->Durability(), 3);
    // Writing gives back the very words that were read, so a sketch survives a round trip.
    EXPECT_EQ(SketchWords(*game).Write(*tile.GetEntity<Cannoli>()), "cannoli durability=3");
    EXPECT_EQ(level->Missions().at(0)->MissionEntity()->Index(), Cannoli::Number);
    // Two, because the entry's palette holds a cannoli of durability 1 and another of durability
    // 2.
    EXPECT_EQ(std::ranges::count(game->ForPlacementEntities(), Cannoli::Number, &Entity::Index), 2);
    // The entry's rains names cannoli_1, so the creator must have chosen the piece of durability
    // 1, whatever durability the one on the board has.
    EXPECT_TRUE(level->GetTile(0, 2)->GetEntity<Creator>()->IsSelected(*New<Cannoli>(1)));

    const auto rating = TileFlyawayCalculator::RateEntity(*level, tile, *tile.GetEntity<Cannoli>());
    ASSERT_TRUE(rating);
    EXPECT_EQ(rating->priority.group, FlyawayPriorityGroup::SpecialBlocker);
}

/// Else they fly past it, and a level with such a goal is hard for no reason that anybody sees.
TEST(Definition, RocketsKnowEveryKindThatCanBeWornDown)
{
    // The pieces are rated as if they lay on tile (1, 1) but are never put there, so one board
    // serves for the whole palette. Kinds without IDurability are passed over. A new kind with
    // durability fails here until it has a rating.
    auto level = AnyLevel();
    for (const Ref<Entity>& entity : CustomGameInitializer::Initializer().ForPlacementEntities())
        if (entity->As<IDurability>())
            EXPECT_TRUE(TileFlyawayCalculator::RateEntity(*level, *level->GetTile(1, 1), *entity)) << entity->ClassName();
}

TEST(Definition, ANewLevelHasFourColoursOneOfThemFrequent)
{
    auto level = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    // Five wide and four high makes 20 tiles: one creator for each of the 5 columns, and 15 normal
    // pieces on the rest.
    CustomLevelInitializer().LoadDefaultLevel(*level, 5, 4);
    EXPECT_EQ(level->GetAllowedMove(), 30);
    EXPECT_EQ(level->GetEntityCount(EntityIndex::DEFAULT_CREATOR), 5);
    EXPECT_EQ(level->GetEntityCount(EntityIndex::NORMAL_PIECE), 15);
    auto priorities = level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE)->parameter.ColorPriorities;
    using enum NormalPieceColorPriority;
    // Sorted, so that it does not matter which colour got which priority. Of the six entries two
    // are NONE, which leaves four colours in play: three LOW and one HIGH.
    std::ranges::sort(priorities);
    EXPECT_EQ(priorities, (std::vector{NONE, NONE, LOW, LOW, LOW, HIGH}));
}

// Covers the edges as well as the plain case: the rainbow, which gives digits instead of a name,
// and NONE, which has no letter and so returns the character that the caller handed in.
TEST(Definition, ColoursHaveNamesLettersAndScores)
{
    EXPECT_EQ(CustomColorIndex::ColorIndexToString(CustomColorIndex::PURPLE), "Purple");
    EXPECT_EQ(CustomColorIndex::ColorIndexToString(CustomColorIndex::RAINBOW), "999");
    EXPECT_EQ(CustomColorIndex::ColorIndexToChar(ColorIndex(3), '?'), 'b');
    EXPECT_EQ(CustomColorIndex::ColorIndexToChar(ColorIndex::NONE, '?'), '?');
    // This is the second of four parts, each from 0 to 1: 56 / 255 = 0.21960784.
    EXPECT_FLOAT_EQ(ScoreColorMatcher::GetScoreColorByColorIndex(ColorIndex(0))[1], 0.21960784f);
    EXPECT_EQ(ScoreColorMatcher::GetScoreColorByColorIndex(CustomColorIndex::RAINBOW), (std::array<float, 4>{1, 1, 1, 1}));
}

// IsEqual is not symmetrical: the identifier it is called on is the pattern, and the argument is
// what gets tested. Swapping the two sides in a caller therefore changes the answer.
TEST(Definition, AnIdentifierIsAPattern)
{
    const auto all = EntityIdentifier::CreateIsolation(EntityIndex::LINE_PIECE, "");
    const auto some = EntityIdentifier::CreateVariation(EntityIndex::LINE_PIECE, 1, {3, 4});
    const auto three = EntityIdentifier::CreateVariation(EntityIndex::LINE_PIECE, 3, {});
    EXPECT_EQ(all.EntityName, "LINE_PIECE");
    EXPECT_EQ(some.EntityName, "LINE_PIECE_1");
    // The first pattern names no variation and so takes each one of its kind. The second takes 1,
    // 3 and 4, and so accepts variation 3.
    EXPECT_TRUE(all.IsEqual(three) && some.IsEqual(three));
    // The same pairs the other way round fail: variation 3 alone does not cover 1, 3 and 4, and a
    // list of variations does not cover the whole kind. A different kind never fits, even for the
    // widest pattern.
    EXPECT_FALSE(three.IsEqual(some) || some.IsEqual(all) || all.IsEqual(EntityIdentifier(EntityIndex::BOMB_PIECE)));
}

// Nothing has been collected on a fresh level, so the remaining count of each booster's mission is
// its full goal.
TEST(GameSettings, BoostersAreChargedByTheirPieces)
{
    const std::pair<BoosterGlobalSettingIndex, int> goals[] = {{CustomCharacterBoosterIndex::Red, 25},
                                                               {CustomCharacterBoosterIndex::Yellow, 50},
                                                               {CustomCharacterBoosterIndex::Blue, 30},
                                                               {CustomCharacterBoosterIndex::Green, 25},
                                                               {CustomCharacterBoosterIndex::Rainbow, 10}};
    auto level = AnyLevel();
    for (const auto& [character, goal] : goals)
        EXPECT_EQ(CustomBoosterGlobalSetting::GetDefault(character)->parameter.boosterMission->GetRemainCount(*level), goal);
    // An index without a booster gives an empty result, so a caller has to test it before using
    // the parameter.
    EXPECT_FALSE(CustomBoosterGlobalSetting::GetDefault(BoosterGlobalSettingIndex(5)));

    const Entity& bomb = *CustomGameInitializer::Initializer().EntityTemplates().at(EntityIndex::BOMB_PIECE);
    // A bomb charges the rainbow booster but not the red one, so the target depends on the sort of
    // piece and not on the mere fact that something was cleared.
    EXPECT_TRUE(CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Rainbow)->IsValidTarget(bomb));
    EXPECT_FALSE(CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Red)->IsValidTarget(bomb));
}

// What matters is the number still lacking for each size: the mission's goal less the treasures of
// that size on the board. The size that lacks more comes first, and once no size lacks any,
// spawning stops.
TEST(GameSettings, TreasuresComeWhileMissionsLackThem)
{
    using Pudding = CustomTreasurePiece::TYPE;
    auto level = AnyLevel();
    CustomTreasureSpawnGlobalSetting setting(level->Initializer());
    // Even a minimum of 9 brings no treasure while no mission asks for one, so the missions
    // outrank the minimum.
    setting.parameter.minCount = 9;
    EXPECT_FALSE(setting.CanSpawn(*level)); // no mission wants any

    std::vector<Ref<Mission>> missions;
    // The first pair spells out its type, from which that of the whole list is deduced; the second
    // can then be written in bare braces.
    for (const auto& [size, goal] : {std::pair(Pudding::R1X1, 1), {Pudding::R2X2, 2}})
    {
        auto mission = New<DestroyEntityMission>(New<CustomTreasurePiece>(size));
        mission->SetGoal(goal);
        missions.push_back(mission);
    }
    level->SetMissions(missions);
    EXPECT_TRUE(setting.CanSpawn(*level));
    // Two large ones are lacking against one small one, so the large size wins.
    EXPECT_EQ(setting.Spawn(*level)->DisplayType(), int(Pudding::R2X2));
    // The test lays the treasures on the board itself. With two large ones there, 2 - 2 = 0 large
    // and 1 - 0 = 1 small are lacking, so the small one is next; after that one nothing is
    // lacking.
    level->GetTile(0, 0)->AddOrUpdateEntity(New<CustomTreasurePiece>(Pudding::R2X2));
    level->GetTile(1, 0)->AddOrUpdateEntity(New<CustomTreasurePiece>(Pudding::R2X2));
    EXPECT_EQ(setting.Spawn(*level)->DisplayType(), int(Pudding::R1X1));
    level->GetTile(2, 0)->AddOrUpdateEntity(New<CustomTreasurePiece>(Pudding::R1X1));
    EXPECT_FALSE(setting.CanSpawn(*level));

    // The creators make pieces all the same.
    struct Uncountable final : DestroyEntityMission
    {
        using DestroyEntityMission::DestroyEntityMission;
        // Stands for any mission whose count fails. The exception must not get out of CanSpawn or
        // Spawn: the answers are then no and nothing, and the level can go on.
        int GetRemainCount(const IGameController&) const override { throw std::runtime_error("nobody can count it"); }
    };
    level->SetMissions({New<Uncountable>(New<CustomTreasurePiece>(Pudding::R1X1))});
    // Declared before the two calls and alive until the end of the test, so that it covers the
    // failure in both of them.
    const ExpectedFailure expected("nobody can count it");
    EXPECT_FALSE(setting.CanSpawn(*level));
    EXPECT_FALSE(setting.Spawn(*level));
}

/// What a blast spares behind a resistance piece: H is where it hits, R the piece, and the tiles marked with . are spared.
TEST(Resistance, ABlastSparesWhatLiesBehind)
{
    // One ability for each shape of blast, made once and used by several pictures, since the shape
    // decides which tiles count as lying behind the piece.
    const auto line = New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex::NONE, true);
    const auto column = New<RemoveLineWithSpreadAbility>(LineDirection::VERTICAL, ColorIndex::NONE, true);
    const auto bomb = New<RemoveRhombusBombWithSpreadAbility>(ColorIndex::NONE, 2, false, true);
    const auto cross = New<RemoveCrossWithSpreadAbility>(true, 0);
    // In the first picture the line starts at x = 1 and meets the piece at x = 3, so x = 4 and x =
    // 5 are spared. The second is its mirror. The cross spares nothing, though the piece stands
    // right in its way.
    const std::pair<Ref<Ability>, std::vector<std::string>> cases[] = {
        {line, {"oooooo", "oHoR..", "oooooo", "oooooo", "oooooo"}},   {line, {"oooooo", "..RoHo", "oooooo", "oooooo", "oooooo"}},
        {column, {"oo.ooo", "ooRooo", "oooooo", "ooHooo", "oooooo"}}, {bomb, {"oooo..", "HooR..", "oooo..", "ooooo.", "oooooo"}},
        {bomb, {"o.....", "oo...o", "oooRoo", "oooHoo", "oooooo"}},   {bomb, {"oooo..", "oo...o", "ooR.oo", "oHoooo", "oooooo"}},
        {cross, {"oooooo", "oHoRoo", "oooooo", "oooooo", "oooooo"}},  {bomb, {"oooooo", "oooooo", "ooRooo", "oooooo", "oooooo"}},
    };
    auto level = AnyLevel();
    for (const auto& [ability, picture] : cases)
    {
        const Tile *hit = nullptr, *resistance = nullptr;
        // Pictures have their top row first, while Y grows upwards from 0. On five rows Y = 4
        // reads string 0 and Y = 0 reads string 4.
        const auto letterAt = [&](const Tile& tile) { return picture[size_t(level->Height() - 1 - tile.Y())][size_t(tile.X())]; };
        for (const Tile* tile : level->Tiles())
        {
            if (letterAt(*tile) == 'H') hit = tile;
            if (letterAt(*tile) == 'R') resistance = tile;
        }
        // A copy, because the call below takes tiles out of the list it is given, and the level's
        // own list is needed whole for the sums and the next picture.
        std::vector<Tile*> left = level->Tiles();
        const int removed =
            ResistanceUtility::RemoveResistTilesFromList(left, *level, ability.Get(), hit ? *hit : *resistance, *resistance);
        // The returned count must agree with what has gone from the list: in the first picture 2
        // removed and 28 left make 30.
        EXPECT_EQ(removed + int(left.size()), int(level->Tiles().size()));
        // The picture is drawn again from the tiles that are left. Tiles taken out stay as a
        // point, and a tile that should have been spared but is still there becomes an exclamation
        // mark, so both sorts of mistake show up in the comparison.
        std::vector<std::string> found(size_t(level->Height()), std::string(size_t(level->Width()), '.'));
        for (const Tile* tile : left)
            found[size_t(level->Height() - 1 - tile->Y())][size_t(tile->X())] = letterAt(*tile) == '.' ? '!' : letterAt(*tile);
        EXPECT_EQ(found, picture);
    }
}

// Resistance needs both a tile that can resist and an ability that can be resisted, so the two
// questions are asked apart.
TEST(Resistance, ACoveredPieceAndASingleHitKnowNone)
{
    auto level = AnyLevel();
    // The reference stays on the same tile, so each check sees what has just been laid on it:
    // first a normal piece, then a resistance blocker, and last a cover that switches the
    // blocker's resistance off.
    const Tile& tile = *level->GetTile(2, 2);
    EXPECT_FALSE(ResistanceUtility::CanResistOn(tile));
    level->GetTile(2, 2)->AddOrUpdateEntity(New<CustomResistanceBlocker>(2));
    EXPECT_TRUE(ResistanceUtility::CanResistOn(tile));
    level->GetTile(2, 2)->AddOrUpdateEntity(New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1));
    EXPECT_FALSE(ResistanceUtility::CanResistOn(tile));
    EXPECT_FALSE(ResistanceUtility::CanResist(&*New<HitOneTileAbility>(false, HitType::FLY_AWAY)));
    // Without an ability the answer is yes, so a caller that has none to name still gets
    // resistance.
    EXPECT_TRUE(ResistanceUtility::CanResist(nullptr));
}

// Tables are filled in by hand or read from text, so bad input has to end in usable values: bounds
// in the wrong order, a negative streak, a table that does not exist and a kind that is listed
// twice.
TEST(Cascading, TablesAreSortedAndWithinBounds)
{
    CascadingRateByWinStreak streak(-3, 0);
    streak.minRate = 30;
    streak.maxRate = 10;
    // The bounds stand the wrong way round, 30 to 10, and must still give values from 10 to 30.
    // The value is random, hence the 50 draws. The streak of -3 is raised to 0.
    for (int i = 0; i < 50; ++i) EXPECT_THAT(streak.GetRandomValue(), testing::AllOf(testing::Ge(10), testing::Le(30)));
    EXPECT_EQ(streak.minWinStreak, 0);

    // An unknown name gives an empty table with a default rate of 40 and does not throw. An empty
    // table is therefore no error by itself, which is why the real tables are checked below to
    // have rows.
    const auto missing = CascadingByNarrownessData::LoadText("NoSuchTable");
    EXPECT_EQ(missing.defaultCascadingRate, 40);
    EXPECT_TRUE(missing.data.empty());
    EXPECT_FALSE(CascadingByNarrownessData::LoadText("CascadingByNarrownessData").data.empty());
    EXPECT_FALSE(CascadingByWinStreakData::LoadFromText().data.empty());
    for (const DynamicDifficulty difficulty : {DynamicDifficulty::EASY, DynamicDifficulty::NORMAL, DynamicDifficulty::HARD})
        EXPECT_FALSE(ConfigurationUtility::GetCurrentConfiguration()->GetCascadingConfig(difficulty)->options.empty());

    NarrownessCalculateSetting twice;
    // The double entry is split by another kind, so comparing neighbours finds it only once the
    // list is sorted. The call returns false and hands back the kind that is there twice.
    twice.entityScoreSettings = {EntityScoreSetting(EntityIndex::PUZZLE), EntityScoreSetting(EntityIndex::SPREAD),
                                 EntityScoreSetting(EntityIndex::PUZZLE)};
    EntityIndex invalid{};
    EXPECT_FALSE(twice.SortAndValidate(invalid));
    EXPECT_EQ(invalid, EntityIndex::PUZZLE);

    twice.entityScoreSettings[0].alwaysCalculate = true; // it is sorted behind the others
    EXPECT_FALSE(twice.SortAndValidate(invalid));
    EXPECT_EQ(invalid, EntityIndex::PUZZLE);
}

// The rate is a percentage of the goals at the time the calculator was made. It reads the missions
// anew at each call, so one calculator can follow a level from start to end.
TEST(Cascading, NarrownessIsTheShareOfTheMissionsThatIsLeft)
{
    auto level = AnyLevel();
    const NarrownessCalculator calculator(*level);
    EXPECT_FLOAT_EQ(calculator.CalculateRemainMissionRate(), 100);
    // The cast is to a reference, so a mission of another type throws here and ends the test
    // instead of giving a null pointer.
    auto& mission = dynamic_cast<DestroyEntityMission&>(*level->Missions()[0]);
    mission.SetGoal(33);
    // 33 of the 99 at the beginning are left: 33 / 99 = 33.3 percent.
    EXPECT_NEAR(calculator.CalculateRemainMissionRate(), 33.3f, 0.1f);
    mission.SetGoal(0);
    EXPECT_FLOAT_EQ(calculator.CalculateRemainMissionRate(), 0);
    // Here the total at the beginning is 0 as well, so dividing would give no number; the answer
    // has to be 0.
    EXPECT_FLOAT_EQ(NarrownessCalculator(*level).CalculateRemainMissionRate(), 0); // it began with nothing to do
}

TEST(Missions, ACookieCaseCountsTheHitsThatOpenIt)
{
    // The template belongs to the shared initializer, so the mission is a clone and can be given a
    // target without changing other levels.
    auto mission = CustomGameInitializer::Initializer().MissionTemplates().at(MissionIndex::HIT_ENTITY)->Clone();
    mission->SetMissionEntity(New<CustomSpinHitPiece>());
    auto level = AnyLevel();
    // The four tiles from (1, 1) to (2, 2) are cleared of their pieces before the case is set on
    // (1, 1).
    for (const Coordinate at : {Coordinate{1, 1}, {2, 1}, {1, 2}, {2, 2}}) level->GetTile(at.Column, at.Row)->RemoveEntity(Layer::PIECE);
    const auto cookieCase = New<CustomSpinHitPiece>();
    level->GetTile(1, 1)->SetEntity(cookieCase);
    auto& hits = dynamic_cast<HitEntityMission&>(*mission);
    // This must be set before AfterInitialize, which then works out the goal from the tiles it is
    // given. One case on the board makes 10.
    hits.parameter.AutoCalculated = true;
    hits.AfterInitialize(*level, level->Tiles());
    EXPECT_EQ(hits.GetRemainCount(*level), 10);
}

}
