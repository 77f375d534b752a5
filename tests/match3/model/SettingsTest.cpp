/*
 * Checks with GoogleTest how level settings and the game configuration are read, filled in, copied
 * and put to use. The SettingsTest cases get a fresh game and a board of 5 by 4 tiles; they fill a
 * parameter record, make the start-up calls and compare the outcome with worked numbers. The
 * ConfigurationTest cases need no board, but some change state shared by the whole process, such
 * as the log sink and the current configuration name, and put it back before they end.
 */
#include "engine/resources/Resources.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/Configuration.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/model/SerializeHelper.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/MissionKinds.h"
#include "tests/Ground.h"
#include "tests/match3/model/TestController.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

class SettingsTest : public testing::Test
{
protected:
    Ref<TestInitializer> game = New<TestInitializer>();
    Ref<TestController> controller = New<TestController>(*game, 5, 4);

    // Fills tiles from the start, row by row: 7 covers row 0 and two tiles of row 1. The count
    // must not exceed the 20 tiles, as the index is not checked here.
    void PutPieces(int count)
    {
        for (size_t i = 0; i < size_t(count); ++i) controller->Tiles()[i]->AddOrUpdateEntity(New<TestPiece>());
    }
};

TEST_F(SettingsTest, RecordsCompareAndAreReadByTheirDescription)
{
    CoverParameter cover;
    cover.Durability = 3;
    DurabilityParameter durable;
    durable.Durability = 5;
    EXPECT_EQ(cover.CompareTo(durable), -2);
    EXPECT_EQ(ColorParameter().CompareTo(TimeBombParameter()), -1);
    EXPECT_EQ(RectParameter().CompareTo(RectParameter()), 0);

    // Readers fill the record of an entity whose class they do not know.
    const Ref<Entity> rect = New<TestRect>(1, 1);
    Parameter& parameter = *Ptr<Parameter>(rect->GetParameter());
    // The description writes through a bare address, so it gets that of the whole object, which
    // dynamic_cast to void* yields whatever base the reference has. y and height are not in the
    // text and keep the 0 and 1 they had.
    Detail::RecordFromJson(parameter.GetDescription(), dynamic_cast<void*>(&parameter),
                           ParseJson(R"({"x": 4, "width": 2, "durability": 7})"));
    EXPECT_EQ(fmt::format("{}", static_cast<const TestRect&>(*rect).parameter.ToString()), "(DurabilityAndRectParameter, 4, 0, 2, 1, 7)");
    EXPECT_EQ(SerializeHelper::Serialize(static_cast<TestRect&>(*rect).parameter),
              "{\n  \"x\": 4,\n  \"y\": 0,\n  \"width\": 2,\n  \"height\": 1,\n  \"durability\": 7\n}");
    rect->SetParameter(durable); // of another class
    EXPECT_EQ(static_cast<TestRect&>(*rect).parameter.durability, 0);

    ColorListAndRectParameter colors;
    colors.colors = {false, true, false, false, true, false};
    colors.OnSerialize();
    EXPECT_THAT(*colors.colorIndices, ElementsAre(1, 4));
    colors.colors[0] = true;
    // The list of indices exists by now, and a second OnSerialize leaves it as it is, so colour 0
    // does not join 1 and 4.
    colors.OnSerialize();
    EXPECT_THAT(*colors.colorIndices, ElementsAre(1, 4));

    CreatorParameter creator;
    creator.creatorSelections = {{New<TestPiece>(), true}, {}, {New<TestPanel>(), false}};
    creator.OnDeserialize();
    EXPECT_EQ(creator.creatorSelections.size(), 2u);
}

TEST_F(SettingsTest, ColoursFallAsOftenAsTheLevelSays)
{
    using enum NormalPieceColorPriority;
    NormalPieceGlobalSetting setting(*game);
    NormalPieceGlobalSettingParameter level;
    level.ColorPriorities = {LOW, HIGH, NONE, LOW, HIGH, HIGH}; // two colours more than the game has
    setting.SetParameter(level);
    setting.ResetProbabilities(DynamicDifficulty::EASY);
    // On EASY a LOW colour weighs 100, a HIGH one 284 and NONE 0; the two surplus entries are
    // ignored. The ratio below is one HIGH weight over the sum, 100 + 284 + 0 + 100 = 484.
    EXPECT_THAT(setting.Probabilities(), ElementsAre(100, 284, 0, 100));
    EXPECT_FLOAT_EQ(setting.GetRatio(DynamicDifficulty::EASY, HIGH), 284.0f / 484);

    level.ColorPriorities = {HIGH};
    setting.SetParameter(level);
    setting.ResetProbabilities(DynamicDifficulty::HARD);
    // On HARD a HIGH colour weighs only 100. Colours past the end of a short list get 0, not the
    // weight of LOW.
    EXPECT_THAT(setting.Probabilities(), ElementsAre(100, 0, 0, 0));
    setting.SetParameter(NormalPieceGlobalSettingParameter());
    setting.AfterInitialize(*controller);
    EXPECT_THAT(setting.Probabilities(), ElementsAre(100, 100, 100, 100));
}

TEST_F(SettingsTest, CreatorsSpawnWithinTheirLimits)
{
    struct Case
    {
        const char* what;
        int onBoard, goal; // a goal of -1 is no mission
        std::function<void(SpawnConditionParameter&)> change;
        bool can;
    };
    const Case cases[] = {
        {"by default", 0, -1, [](auto&) {}, true},
        {"the mission needs no more", 4, 4, [](auto&) {}, false},
        {"the mission needs one more", 3, 4, [](auto&) {}, true},
        {"as many as the board may hold", 4, -1, [](auto& p) { p.maxCount = 4; }, false},
        {"too large a share of the board", 5, -1, [](auto& p) { p.maxRate = 0.19f; }, false},
        {"just the share that it may have", 5, -1, [](auto& p) { p.maxRate = 0.2f; }, true},
        {"waiting", 0, -1, [](auto& p) { p.generateInterval = 2; }, false},
        {"waiting, but too few", 0, -1,
         [](auto& p)
    {
        // minCount overrides the interval: with no piece on the board and at least one wanted,
        // spawning need not wait for the turns to pass.
        p.generateInterval = 2;
        p.minCount = 1;
    }, true},
        {"never by chance", 0, -1, [](auto& p) { p.spawnProbability = 0; }, false},
    };
    for (const Case& test : cases)
    {
        // A new controller for each case keeps the pieces and missions of the case before from
        // being counted.
        controller = New<TestController>(*game, 5, 4);
        PutPieces(test.onBoard);
        SpawnPieceGlobalSetting setting(*game, New<TestPiece>());
        test.change(setting.parameter);
        if (test.goal >= 0)
        {
            const Ref<DestroyEntityMission> mission = New<DestroyEntityMission>(New<TestPiece>());
            mission->SetGoal(test.goal);
            controller->SetMissions({mission});
        }
        setting.OnStartGame(*controller);
        EXPECT_EQ(setting.CanSpawn(*controller), test.can) << test.what;
    }
}

TEST_F(SettingsTest, SpawnsAreCountedByTurns)
{
    const Ref<SpawnPieceGlobalSetting> setting = New<SpawnPieceGlobalSetting>(*game, New<TestPiece>(ColorIndex::RANDOM.Value()));
    setting->parameter.generateInterval = 2;
    setting->OnStartGame(*controller);
    std::string turns;
    for (int turn = 0; turn < 7; ++turn)
    {
        // The turn goes out through the controller's subject manager rather than straight to the
        // setting, so it only counts if the setting is registered there by now.
        controller->subjectManager.Send(&IPlayGameStartNewTurnEvent::OnStartNewTurn, *controller);
        const bool can = setting->CanSpawn(*controller);
        turns += can ? 'x' : '-';
        if (!can) continue;
        // The setting was made with the RANDOM colour, so the colour comes from the controller,
        // whose CalculateRandomColor answers 2.
        EXPECT_EQ(setting->Spawn(*controller)->GetColor(), ColorIndex(2));
        EXPECT_FALSE(setting->CanSpawn(*controller)); // one a turn
    }
    // With an interval of 2 the first turn waits and the second spawns, which starts the count
    // afresh. The seventh turn is the first of a new wait, so the single turn given below allows a
    // spawn again.
    EXPECT_EQ(turns, "-x-x-x-");

    // A copy goes on from here by itself.
    const Ref<GlobalSetting> copy = setting->Clone();
    static_cast<SpawnPieceGlobalSetting&>(*copy).AddSpawnCount();
    setting->OnStartNewTurn(*controller);
    EXPECT_TRUE(setting->CanSpawn(*controller));
    EXPECT_TRUE(setting->IsEqual(copy.Get()));
    EXPECT_FALSE(setting->IsEqual(New<SpawnPieceGlobalSetting>(*game, New<TestPanel>()).Get()));
}

TEST_F(SettingsTest, TheCameraKnowsItsStages)
{
    CameraGlobalSetting setting(*game);
    CameraDetailParameter& stage = setting.parameter.cameraDetails.emplace_back();
    stage.x = {1, 2};
    // Both ends of a range belong to the window: x 1 to 2 and y 0 to 1 make 2 * 2 = 4 tiles, which
    // is the count the mission works out from a board full of pieces.
    stage.y = {0, 1};
    const Ref<DestroyEntityMission> mission = New<DestroyEntityMission>(New<TestPiece>());
    mission->parameter.AutoCalculated = true;
    stage.missions = {mission, nullptr};
    PutPieces(20);
    setting.InitializeAfterLoad(*controller);
    EXPECT_EQ(mission->GetRemainCount(*controller), 4); // those inside the window
    EXPECT_EQ(stage.initialX, stage.x);
    EXPECT_TRUE(stage.IsInsideCamera(*controller->GetTile(2, 1)));
    EXPECT_FALSE(stage.IsInsideCamera(*controller->GetTile(3, 1)));

    const Ref<GlobalSetting> copy = setting.Clone();
    // Cloning copies the missions too, with the 4 already worked out. A piece counted on the copy
    // takes it to 3, and the original stays at 4.
    Mission& counted = *static_cast<CameraGlobalSetting&>(*copy).parameter.cameraDetails[0].missions[0];
    counted.OnDestroyEntity(*controller->GetTile(1, 1), *controller->GetTile(1, 1)->Piece());
    EXPECT_EQ(counted.GetRemainCount(*controller), 3);
    EXPECT_EQ(mission->GetRemainCount(*controller), 4);
}

TEST_F(SettingsTest, MysteryPiecesHoldWhatTheGameHas)
{
    const Ref<Entity> a = New<TestPiece>(), b = New<TestPanel>(), c = New<TestBlocker>(1);
    game->mysteryEntities = {{"a", a}, {"b", b}, {"c", c}};
    MysteryGlobalSetting setting(*game);
    // The record holds clones, so entries have to be matched with the game's entities by what they
    // are, not by address. Loading inserts the missing b in second place, where c's 70 stood, and
    // c keeps its own 70.
    setting.parameter.generatableEntities = {{a->Clone(), 30}, {c->Clone(), 70}};
    setting.InitializeAfterLoad(*controller);
    std::vector<int> weights;
    for (const MysteryProbability& entry : setting.parameter.generatableEntities) weights.push_back(entry.probability);
    EXPECT_THAT(weights, ElementsAre(30, 70, 70)); // b takes what stood at its place
}

TEST_F(SettingsTest, TheBossTellsItsColour)
{
    BossGlobalSetting setting(*game);
    setting.parameter.spawnDirection = Direction::UP_LEFT;
    controller->GetTile(1, 1)->AddOrUpdateEntity(New<TestPiece>(1, EntityIndex::BOSS_PIECE));
    controller->GetTile(2, 2)->AddOrUpdateEntity(New<TestPiece>(3, EntityIndex::BOSS_PIECE));
    // Two boss pieces lie on the board, and the one on the later tile, (2,2), settles the colour.
    // The upward part of the direction is dropped, so UP_LEFT becomes LEFT.
    setting.AfterInitialize(*controller);
    EXPECT_EQ(setting.SpawnColor(), ColorIndex(3));
    EXPECT_EQ(setting.parameter.spawnDirection, Direction::LEFT);
}

// ---- the configuration

TEST(ConfigurationTest, FillsInWhatATextLeavesOut)
{
    const ExpectedFailure expected("JsonError"), expectedToo("is no difficulty");
    Configuration read;
    ASSERT_TRUE(SerializeHelper::Deserialize(
        read, R"({"maximumFailCount": 5, "unknown": 1, "initializerName": null, "normalPieceHighRatio": {"2": 150},
        "cascadingConfigurations": {"9": {"options": [{"remainMove": 5, "rate": 10}, {"remainMove": 99, "rate": 30}]}}})"));
    EXPECT_EQ(read.maximumFailCount, 5);
    EXPECT_EQ(read.initializerName, Configuration::CreateDefault()->initializerName);
    // Unknown keys are passed over and null counts as left out. The ratios in the text are laid
    // over the default ones: NORMAL becomes 150 while EASY keeps 284.
    EXPECT_EQ(read.normalPieceHighRatio.at(DynamicDifficulty::NORMAL), 150);
    EXPECT_EQ(read.normalPieceHighRatio.at(DynamicDifficulty::EASY), 284);
    EXPECT_EQ(read.GetCascadingConfig(DynamicDifficulty::HARD)->options[1].rate, 30);
    EXPECT_EQ(read.GetCascadingConfig(DynamicDifficulty::EASY), nullptr);

    Configuration again;
    EXPECT_TRUE(SerializeHelper::Deserialize(again, SerializeHelper::Serialize(read)));
    EXPECT_EQ(again.GetCascadingConfig(DynamicDifficulty::HARD)->options.size(), 2u);
    EXPECT_TRUE(SerializeHelper::Deserialize(again, R"({"cascadingConfigurations": {"7": {}}})"));
    EXPECT_TRUE(again.GetCascadingConfig(DynamicDifficulty::HARD)->options.empty()) << "the later table replaces the earlier one";

    int notes = 0;
    EditorLogger::Sink = [&](EditorLogger::Level, std::string_view) { ++notes; };
    for (const char* text : {"", "null", "x", R"({"maximumFailCount": "x"})"})
        EXPECT_FALSE(SerializeHelper::Deserialize(read, text)) << text;
    // The four texts above fail without a word to the sink and bring the expected failures to 2.
    // The next three, the last of which lacks its closing brace, add three notes and no further
    // failure.
    EXPECT_EQ(std::pair(notes, expected.Count()), std::pair(0, 2));
    for (const char* text : {"[1]", R"({"normalPieceHighRatio": {"easy": 1}})", R"({"maximumFailCount": 1)"})
        EXPECT_FALSE(SerializeHelper::Deserialize(read, text)) << text;
    EXPECT_EQ(std::pair(notes, expected.Count()), std::pair(3, 2)) << "of another shape";
    // The sink holds a reference to the local notes, so it has to go before the test returns, or
    // the next message would write to a variable that is gone.
    EditorLogger::Sink = nullptr;
}

// The friends are found by argument-dependent lookup, so the type needs no registration. Writing
// throws, which drives Serialize into its error path.
struct Unwritable
{
    friend Json WriteOwnJson(const Unwritable&) { throw JsonError("a secret"); }
    [[maybe_unused]] friend void ReadOwnJson(Unwritable&, const Json&) {}
};

TEST(ConfigurationTest, WhatCannotBeWrittenIsNotedAndLeavesNoText)
{
    std::string note;
    EditorLogger::Sink = [&](EditorLogger::Level, std::string_view text) { note = text; };
    EXPECT_EQ(SerializeHelper::Serialize(Unwritable()), "");
    EditorLogger::Sink = nullptr;
    EXPECT_EQ(note, "Json Serialize Error!!: a secret, Unwritable");
}

TEST(ConfigurationTest, IsReadOnceByItsName)
{
    const std::filesystem::path folder = Ground::Folder() / "configuration";
    std::filesystem::create_directories(folder / "Gildrake/Configuration");
    // The stream is a temporary and closes at the end of this statement, so the text is written
    // out before it is read.
    std::ofstream(folder / "Gildrake/Configuration/short.txt") << R"({"maximumFailCount": 2})";
    const Ref<FolderSource> source = New<FolderSource>(folder);
    Resources::Add(source, Resources::Priority::Loose);
    ConfigurationUtility::currentConfigName = "short";
    const Ref<const Configuration> read = ConfigurationUtility::GetCurrentConfiguration();
    // With the folder gone, the second call can only give back the object kept from the first.
    std::filesystem::remove_all(folder);
    EXPECT_EQ(read->maximumFailCount, 2);
    EXPECT_EQ(ConfigurationUtility::GetCurrentConfiguration(), read);
    ConfigurationUtility::currentConfigName = "missing";
    EXPECT_EQ(ConfigurationUtility::GetCurrentConfiguration()->maximumFailCount, 8);
    // The name and the list of sources outlive the test, so both are put back for whatever runs
    // after it.
    ConfigurationUtility::currentConfigName = ConfigurationUtility::defaultConfigName;
    Resources::Remove(*source);
}

}
