/*
 * Checks that levels come through the binary and the JSON form unchanged, that damaged or unknown
 * content is reported and left out, and that snapshots of a running game carry the records of an
 * added class. The fixture loads bytes or text into a fresh controller, and most tests compare
 * what is saved again with what went in. LevelOf turns a short notation into level bytes; the
 * first test ties that notation to bytes spelled out by hand, and later tests build on it.
 * Messages of the loaders are checked through said and Said().
 */
#include "match3/formats/base/ParameterTable.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/GoalParameters.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/match3/formats/AllKinds.h"
#include "tests/match3/formats/RecordBytesText.h"
#include "tests/match3/SampleGame.h"

#include <regex>

using namespace Engine;

// Declared by hand with C linkage, where the linker matches only the name: a change of parameters
// in the definition has to be repeated here.
extern "C" int FuzzLevels(const uint8_t* data, size_t size);

namespace Gildrake
{

namespace
{

using BinaryLevels = FixedRecordSerializer::FixedRecordsSerializationManager;
using JsonLevels = JsonSerializer::JsonSerializationManager;

class LevelFormatsTest : public FoundationTest
{
protected:
    // Made anew for each test, so a test may change the game, as the first one does with its
    // settings.
    Ref<AllKinds> game = New<AllKinds>();

    Ref<EditGameController> Empty() const
    {
        auto controller = New<EditGameController>(*game, nullptr);
        // LoadWithoutInitialize leaves this to the caller. Tests that use Load instead start from
        // a bare controller.
        controller->InitializeBeforeLoad();
        return controller;
    }
    Ref<EditGameController> FromBytes(std::string_view bytes) const
    {
        auto controller = Empty();
        // The name is no file that is opened; it comes back in the loader's messages, where the
        // tests look for it.
        BinaryLevels::LoadWithoutInitialize(*controller, bytes, "12.bytes");
        return controller;
    }
    Ref<EditGameController> FromJson(std::string_view text) const
    {
        auto controller = Empty();
        JsonLevels::LoadWithoutInitialize(*controller, text, "12.json");
        return controller;
    }
    // Gives name and look of each entity in the tile's order, such as "NORMAL_PIECE/7
    // NORMAL_SHADE/5 ", with a blank after the last one too.
    static std::string Kinds(const Tile& tile)
    {
        std::string kinds;
        for (const Entity* entity : tile.Entities()) kinds += fmt::format("{}/{} ", NameOf(entity->Index()), entity->DisplayType());
        return kinds;
    }
};

/// A level without missions and settings, and with these tiles.
std::string LevelOf(int width, int height, std::string_view tiles, std::string_view missions = "0", std::string_view settings = "0")
{
    // The counts in front of lists are written by hand, while brackets get their sizes from
    // BytesOf; t and f are switches, and a minus is a list or record that is not there. With "1 [t
    // t - 0]" on one cell the text is "[1 1 1 [t t - 0] 20 0 0 'Jo']".
    return BytesOf(fmt::format("[{} {} {} 20 {} {} 'Jo']", width, height, tiles, missions, settings).c_str());
}

TEST_F(LevelFormatsTest, ALevelFileIsTheseBytes)
{
    // Numbers take four bytes, lowest first. The size of a level, tile, entity or record counts
    // its own four bytes: the tile has 4 + 2 + 8 + 4 + 24 = 42, and the level 4 + 8 + 4 + 42 + 4 +
    // 8 + 6 = 76. The first 08 before the colour and the 02 before the name count only what
    // follows them.
    const std::string_view hex = "4C 00 00 00 " // the level: 76 bytes
                                 "01 00 00 00 01 00 00 00 " // one cell wide and high
                                 "01 00 00 00 " // one tile
                                 "2A 00 00 00 01 01 " // of 42 bytes, visible, and pieces pass through
                                 "01 00 00 00 00 00 00 00 " // one drop direction: down
                                 "01 00 00 00 " // one entity
                                 "18 00 00 00 01 00 00 00 00 00 00 00 " // of 24 bytes, kind 1, look 0
                                 "08 00 00 00 08 00 00 00 03 00 00 00 " // its record has 8 bytes: colour 3
                                 "14 00 00 00 " // 20 moves
                                 "00 00 00 00 00 00 00 00 " // no missions, no settings
                                 "02 00 00 00 4A 6F "; // Jo
    std::string bytes;
    // Each byte takes three characters, two digits and a blank. The blank after the last byte is
    // needed as well, because the text is compared with HexText below.
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    // Has to happen before loading: a level takes on the game's settings and would write them, but
    // the bytes above have none.
    game->globalSettings.clear();

    const auto level = FromBytes(bytes);
    ASSERT_EQ(level->Tiles().size(), 1u);
    EXPECT_EQ(level->GetTile(0, 0)->GetColor().Value(), 3);
    EXPECT_EQ(level->GetAllowedMove(), 20);
    EXPECT_EQ(level->InitialAllowedMove(), 20);
    EXPECT_EQ(level->Author(), "Jo");
    EXPECT_EQ(HexText(BinaryLevels::Save(*level)), hex);
    // Shows that the notation gives the very bytes above, which the other tests take for granted.
    EXPECT_EQ(HexText(LevelOf(1, 1, "1 [t t 1 0 1 [1 0 <[3]>]]")), hex);

    // Set only after the bytes are compared, since their layout ends with the author and has no
    // place for a description.
    level->SetDescription("one cell");
    // The JSON form writes the drop directions twice, as a list and as a single number, and the
    // entity's record as JSON text inside a string, hence the escaped quotes.
    EXPECT_EQ(JsonLevels::Save(*level),
              R"({"width":1,"height":1,"tiles":[{"visible":true,"canPassThroughPiece":true,"dropDirections":[0],"dropDirection":0,)"
              R"("entities":[{"index":1,"displayType":0,"extraParameter":"{\"Color\":3}"}]}],"allowedMove":20,"missions":[],)"
              R"("globalSettings":[],"author":"Jo","description":"one cell"})");
}

/// Makes every number and switch of a record another one. Entities in it stay as they are.
void Vary(Json& json)
{
    // With changed values, a reader that loses a field and leaves its default is noticed. 3
    // becomes 4, 0.5 becomes 0.75 and true becomes false; the lowest int jumps to 4 instead of its
    // neighbour. Text stays as it is, and an object with extraParameter is an entity and is
    // skipped whole.
    if (json.is_int64()) json = json.get_int64() == std::numeric_limits<int>::min() ? 4 : json.get_int64() + 1;
    else if (json.is_double()) json = json.get_double() + 0.25;
    else if (json.is_bool()) json = !json.get_bool();
    else if (json.is_array())
        for (Json& item : json.get_array()) Vary(item);
    else if (json.is_object() && !json.get_object().contains("extraParameter"))
        for (auto& member : json.get_object()) Vary(member.value());
}

TEST_F(LevelFormatsTest, EveryKindComesBackFromBothForms)
{
    auto level = Empty();
    level->SetWidth(10);
    level->SetHeight(20);
    level->SetAuthor("Jo");
    level->SetAllowedMove(31);
    JsonSerializer::JsonSerializer json(*game);
    // Works for entities, missions and settings alike, as each has SetParameter. The parameter
    // goes out as JSON, is changed there and comes back as a new object, so no kind needs code of
    // its own here.
    const auto vary = [&](auto& owner, Parameter& parameter)
    {
        Json record = ParseJson(*json.Serialize(&parameter));
        Vary(record);
        // typeid on the reference gives the class the object really has, not Parameter, and so
        // tells the serializer what to make.
        const auto varied = json.Deserialize(BaseSerializer::Payload(WriteJson(record)), typeid(parameter));
        // Leaves only the lambda; the test goes on with the next kind.
        ASSERT_TRUE(varied);
        owner.SetParameter(*varied);
    };

    for (const auto& [kind, prototype] : game->entityTemplates)
    {
        // The number of tiles so far serves as the counter, so it is read before the new tile is
        // added. Tile 23 goes to column 3, row 2.
        const int i = int(level->Tiles().size());
        const Ref<Tile> tile = level->CreateTile(i % 10, i / 10);
        level->GetBoard().Add(tile);
        // The different steps of 7 and 3 give every mix of the two switches: tile 0 has neither,
        // tile 1 both, tile 3 only the first and tile 7 only the second. A reader that swaps them
        // is found.
        tile->SetVisible(i % 7 != 0);
        tile->SetCanPassThroughPiece(i % 3 != 0);
        tile->SetDropDirections({Direction(i % 8), Direction::LEFT});
        // A clone, so that the changes below do not reach the game's prototype, from which the
        // loaded levels are made.
        const Ref<Entity> entity = prototype->Clone();
        entity->SetDisplayType(i);
        vary(*entity, *entity->GetParameter());
        if (IRect* rect = entity->As<IRect>()) rect->SetPivot(*tile);
        tile->AddOrUpdateEntity(entity);
    }
    std::vector<Ref<Mission>> missions;
    for (const auto& [kind, prototype] : game->missionTemplates)
    {
        missions.push_back(prototype->Clone());
        vary(*missions.back(), missions.back()->GetParameter());
    }
    for (const Ref<GlobalSetting>& setting : level->GlobalSettings())
        if (setting->Index() != GlobalSettingIndex::BOOSTER) vary(*setting, setting->GetParameter()); // its number says which it is

    // With seven kinds of mission the rounds take 0 to 3 and 4 to 6; min keeps the last round
    // inside the list. Tiles and settings are the same in each round.
    for (size_t first = 0; first < missions.size(); first += 4) // a level has four
    {
        level->SetMissions({missions.begin() + long(first), missions.begin() + long(std::min(first + 4, missions.size()))});
        const std::string text = JsonLevels::Save(*level);
        const auto again = FromJson(text);
        EXPECT_EQ(Difference(JsonLevels::Save(*again), text), "");

        const std::string bytes = BinaryLevels::Save(*level);
        const auto fromBytes = FromBytes(bytes);
        EXPECT_EQ(Difference(HexText(BinaryLevels::Save(*fromBytes)), HexText(bytes)), "");
        // Goes from bytes to JSON and back to bytes, so neither form may drop what the other one
        // holds.
        EXPECT_EQ(Difference(HexText(BinaryLevels::Save(*FromJson(JsonLevels::Save(*fromBytes)))), HexText(bytes)), "");
        // Has to hold before the loop, which follows the pointer from GetTile unchecked.
        ASSERT_EQ(fromBytes->Tiles().size(), game->entityTemplates.size());
        for (const Tile* tile : level->Tiles())
        {
            // Two saves can agree although both lost the same field, so the loaded tile is also
            // compared with the one that was built.
            const Tile& other = *fromBytes->GetTile(tile->Index());
            EXPECT_EQ(Kinds(other), Kinds(*tile));
            EXPECT_EQ(other.DropDirections(), tile->DropDirections());
            // the list of colours says it all, and the flags beside it are not written
            if (tile->HasEntity(EntityIndex::COLLECT_COLOR_PIECE)) continue;
            EXPECT_EQ(*json.Serialize(other.Entities()[0]->GetParameter()), *json.Serialize(tile->Entities()[0]->GetParameter()));
        }
    }
    // This one message is expected and cut out; anything else the loaders said makes the test
    // fail.
    const std::regex counted("CreatorParameter.OnDeserialize: Remove null entity: 0\n"); // there were none to remove
    EXPECT_EQ(std::regex_replace(said, counted, ""), "");
}

TEST_F(LevelFormatsTest, TilesLieRowByRowAndKnowWherePiecesFall)
{
    // Seven tiles on a board of 3 by 9: the list may stop early. The index is x + 3 * y, so tile 6
    // lies at (0, 2).
    const auto level = FromBytes(LevelOf(3, 9, "7 [t t - 0] [t t 0 0] [t t 2 2 0 0] [f t 1 6 0] [t f - 0] [t t - 0] [t t - 0]"));
    ASSERT_EQ(level->Tiles().size(), 7u);
    EXPECT_EQ(level->Tiles()[6]->ToString(), level->GetTile(0, 2)->ToString());
    // An empty list of directions falls back to down.
    EXPECT_EQ(level->GetTile(1, 0)->DropDirections(), Tile::Directions{Direction::DOWN});
    // The order in the file, 2 before 0, is kept.
    EXPECT_EQ(level->GetTile(2, 0)->DropDirections(), (Tile::Directions{Direction::LEFT, Direction::DOWN}));
    EXPECT_FALSE(level->GetTile(0, 1)->Visible());
    EXPECT_FALSE(level->GetTile(1, 1)->CanPassThroughPiece());

    // Keys match whatever their case, comments and unknown members are passed over, and the single
    // dropDirection counts when there is no list. A missing list of missions is reported, but the
    // level still loads.
    const auto text =
        FromJson(R"({"Height":1, /* in any order */ "tiles":[{"entities":[],"dropDirection":6,"visible":true}],"width":1,"more":1})");
    ASSERT_EQ(text->Tiles().size(), 1u);
    EXPECT_EQ(text->GetTile(0, 0)->DropDirections(), Tile::Directions{Direction::RIGHT});
    EXPECT_TRUE(text->GetTile(0, 0)->Visible());
    EXPECT_TRUE(text->Missions().empty());
    EXPECT_TRUE(Said("A list of missions is missing (12.json)"));

    const auto bare = FromJson(R"({"width":2,"height":1,"tiles":[null,{}]})");
    EXPECT_TRUE(bare->GetTile(0, 0)->Visible()); // a tile as it is made
    // An empty object is a tile whose missing switch reads as false, unlike null, which leaves the
    // tile untouched.
    EXPECT_FALSE(bare->GetTile(1, 0)->Visible());
}

TEST_F(LevelFormatsTest, WhatTheGameDoesNotHaveIsLeftOut)
{
    // The tile has an unknown entity, a piece without a record, a second piece for the same layer
    // and a good shade. The missions have an unknown kind, a good one, an unknown entity and two
    // without records. The settings have an unknown number, one given twice and one whose list is
    // missing.
    const auto level = FromBytes(LevelOf(1, 1, "1 [t t - 4 [5000 0 -] [1 7 -] [1 0 <[3]>] [102 5 <[2]>]]",
                                         "5 [77 [1 0 -] -] [1 [1 0 <[3]>] <[f 20]>] [1 [5000 0 -] <[f 5]>] [1 [1 0 -] -] [1 [1 0 -] -]",
                                         "4 [99 -] [7 <[4]>] [7 <[6]>] [1 <[]>]"));
    // The pattern also cuts an M or T that stands right before a digit or a bar inside a message,
    // so expected texts must not contain one.
    const std::string lines = std::regex_replace(said, std::regex("(M|T)[0-9|]+"), ""); // the logger marks most with thread and frame
    // Messages come in the order of the file: tiles, missions, settings. Missions and settings are
    // counted from 1, so mission 2, the good one, is Missions()[1] below.
    EXPECT_EQ(lines, "Initializer.EntityTemplates Not Contain 5000 (12.bytes, tile 0, 0)\n"
                     "Gildrake::ColorParameter: there is no record (12.bytes, tile 0, 0)\n"
                     "Layer entity already have: (Entity: NORMAL_PIECE, READY, 3) (12.bytes, tile 0, 0)\n"
                     "<color=red>CreateMission Failed: 77</color> (12.bytes, mission 1)\n"
                     "Initializer.EntityTemplates Not Contain 5000 (12.bytes, mission 3)\n"
                     "Gildrake::ColorParameter: there is no record (12.bytes, mission 4)\n"
                     "Gildrake::GoalParameter: there is no record (12.bytes, mission 4)\n"
                     "Gildrake::ColorParameter: there is no record (12.bytes, mission 5)\n"
                     "Gildrake::GoalParameter: there is no record (12.bytes, mission 5)\n"
                     "<color=red>Initializer.CreateGlobalSetting Not Contain 99</color> (12.bytes, setting 1)\n"
                     "Gildrake::NormalPieceGlobalSettingParameter: a list that has to be there (12.bytes, setting 4)\n");

    EXPECT_EQ(Kinds(*level->GetTile(0, 0)), "NORMAL_PIECE/7 NORMAL_SHADE/5 ");
    EXPECT_EQ(level->GetTile(0, 0)->GetColor(), ColorIndex::RANDOM); // without a record, the prototype's
    // Five were read and reported on, but a level keeps four.
    ASSERT_EQ(level->Missions().size(), 4u);
    // An unknown kind leaves its place empty instead of moving the others up.
    EXPECT_FALSE(level->Missions()[0].Get());
    EXPECT_EQ(dynamic_cast<GoalParameter&>(level->Missions()[1]->GetParameter()).Goal, 20);
    // A mission whose entity is unknown stays, only without the entity.
    EXPECT_FALSE(level->Missions()[2]->MissionEntity());
    EXPECT_EQ(level->GetGlobalSetting<TimeBombGlobalSetting>(GlobalSettingIndex::TIME_BOMB)->parameter.creationTimeCount,
              6); // the last one
    // The unknown setting is not added and the repeated one replaces the first, so the number
    // stays that of the game.
    EXPECT_EQ(level->GlobalSettings().size(), game->globalSettings.size());

    // empty places among the missions are not written
    EXPECT_EQ(FromBytes(BinaryLevels::Save(*level))->Missions()[3].Get(), nullptr);
}

TEST_F(LevelFormatsTest, ALevelStartsWithTheMovesThatWereLeftWhenItWasSaved)
{
    const auto level = FromBytes(LevelOf(1, 1, "1 [t t - 0]"));
    // The file holds a single count of moves, so the 7 left at saving becomes the count to start
    // with, not the 20 from before.
    level->SetAllowedMove(7);
    EXPECT_EQ(FromBytes(BinaryLevels::Save(*level))->InitialAllowedMove(), 7);
}

TEST_F(LevelFormatsTest, DamagedLevelsLeaveAnEmptyBoardAndAMessage)
{
    // One tile, one mission and one setting, so that the cuts below fall into each part of the
    // format.
    const std::string whole = LevelOf(1, 1, "1 [t t 1 0 1 [1 0 <[3]>]]", "1 [1 [1 0 <[3]>] <[f 20]>]", "1 [7 <[4]>]");
    // Tries each shorter beginning, from no bytes at all up to all but the last one.
    for (size_t length = 0; length < whole.size(); ++length)
    {
        auto controller = New<EditGameController>(*game, nullptr);
        // Load, not LoadWithoutInitialize: the controller comes bare, and it has to end up with an
        // empty board when reading fails halfway.
        BinaryLevels::Load(*controller, std::string_view(whole).substr(0, length), "12.bytes");
        EXPECT_TRUE(controller->Tiles().empty());
        EXPECT_TRUE(Said("12.bytes is no level")) << length;
    }
    // Nothing, null, no JSON, a list instead of an object, a text that breaks off, and two members
    // of the wrong type.
    for (const char* text : {"", "null", "no", "[]", R"({"width":)", R"({"width":"x"})", R"({"tiles":{}})"})
    {
        auto controller = New<EditGameController>(*game, nullptr);
        JsonLevels::Load(*controller, text, "12.json");
        EXPECT_TRUE(controller->Tiles().empty());
        EXPECT_TRUE(Said("12.json is no level")) << text;
    }
    // These bytes can be read, but a width of 0 leaves no room for the tile, so the message is a
    // different one.
    EXPECT_TRUE(FromBytes(LevelOf(0, 1, "1 [t t - 0]"))->Tiles().empty());
    EXPECT_TRUE(Said("A level without tiles: (LevelData: 0, 1, moves: 20) (12.bytes)"));
}

// A parameter the snapshot formats have no record for until the test below registers a converter.
struct TicksParameter : Parameter
{
    PARAMETER(TicksParameter, Parameter, ticks)
    int ticks = 0;
};
const Description& TicksParameter::GetDescription() const { return DescriptionOf<TicksParameter>(); }

// A normal piece that also carries a TicksParameter as its recoveryParameter, the part a snapshot
// has to bring back.
class TickingPiece : public WithRecovery<TicksParameter, NormalPiece>
{
    ENTITY(TickingPiece)
};

TEST_F(LevelFormatsTest, ASnapshotHoldsRecordsOfAnAddedClass)
{
    using Snapshots = PlayRecoverySerializer::PlayRecoverySerializationManager;
    const auto rules = New<SampleGame>();
    rules->Add(New<TickingPiece>());
    rules->missionTemplates[MissionIndex::DESTROY_ENTITY] = New<DestroyEntityMission>();
    const auto level = New<SampleLevel>(*rules, nullptr, 1), restored = New<SampleLevel>(*rules, nullptr, 1);
    // The cast throws if the piece at (1, 0) is of another class, so it also shows that the level
    // was made or restored with TickingPiece.
    const auto ticks = [](SampleLevel& of) -> int&
    { return dynamic_cast<TickingPiece&>(*of.GetTile(1, 0)->Piece()).recoveryParameter.ticks; };
    // Only this level is loaded; the other gets its board from the snapshot alone.
    level->Load({"ab"}, 20, {New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL))});
    ticks(*level) = 7;

    // Has to run before a converter is registered. A class without one does not make the snapshot
    // fail: its ticks come back as the default 0, with a message.
    ASSERT_TRUE(Snapshots::LoadWithFixedRecords(*restored, *Snapshots::SaveWithFixedRecords(*level)));
    EXPECT_EQ(ticks(*restored), 0);
    EXPECT_TRUE(Said("levels have no record for this class"));

    // Writes the number as plain text, 7 as "7", and reads it back with stoi. The same pair serves
    // both forms.
    const BaseSerializer::Converter converter{
        .write = [](const Parameter& parameter, BaseSerializer::ISerializer&)
    { return BaseSerializer::Payload(std::to_string(dynamic_cast<const TicksParameter&>(parameter).ticks)); },
        .read = [](const BaseSerializer::Payload& payload, BaseSerializer::ISerializer&) -> std::unique_ptr<Parameter>
    {
        auto read = std::make_unique<TicksParameter>();
        read->ticks = std::stoi(*payload);
        return read;
    }};
    Snapshots::AddFixedRecordsSerializableTypes(typeid(TicksParameter), converter);
    Snapshots::AddFixedRecordsSerializableTypes(typeid(TicksParameter), {}); // comes too late
    // Would fail if the empty converter had replaced the first one.
    ASSERT_TRUE(Snapshots::LoadWithFixedRecords(*restored, *Snapshots::SaveWithFixedRecords(*level)));
    EXPECT_EQ(ticks(*restored), 7);

    // The JSON form keeps its own list of converters, so the class has to be registered again.
    Snapshots::AddJsonSerializableTypes(typeid(TicksParameter), converter);
    // A new number, since the other level still holds 7 and an unchanged value would look like
    // success.
    ticks(*level) = 8;
    ASSERT_TRUE(Snapshots::LoadWithJson(*restored, *Snapshots::SaveWithJson(*level)));
    EXPECT_EQ(ticks(*restored), 8);
}

TEST_F(LevelFormatsTest, ASnapshotsRecordIsWholeAlsoForWhoKnowsItOnlyAtRunTime)
{
    BaseSerializer::PlayRecoveryMissionData goal;
    goal.entityData.emplace();
    goal.initialGoalCount = 30;
    // Seen only as the abstract base: the record itself has to supply a formatter that knows its
    // real class.
    const Q7NModule::FixedRecords::AbstractFixedRecordBase& unknown = goal;
    const auto read = unknown.Formatter().Deserialize(unknown.Formatter().Serialize(unknown));
    // The cast throws if the formatter made another class, and the 30 shows that the fields came
    // along.
    EXPECT_EQ(dynamic_cast<const BaseSerializer::PlayRecoveryMissionData&>(*read).initialGoalCount, 30);
}

TEST_F(LevelFormatsTest, EntitiesInEntitiesComeToAnEnd)
{
    std::string entity = "[1 0 -]";
    // Each round wraps the text in one more creator with a single entry; the first gives "[201 0
    // <[1 [0 t [1 0 -]]]>]".
    for (int depth = 0; depth < 500; ++depth) entity = "[201 0 <[1 [0 t " + entity + "]]>]"; // a creator that creates a creator
    const auto level = FromBytes(LevelOf(1, 1, "1 [t t - 1 " + entity + "]"));
    EXPECT_TRUE(Said("entities in entities in entities"));
    // Reading stops somewhere inside with a message, but the outermost creator is kept.
    EXPECT_TRUE(level->GetTile(0, 0)->HasCreator());
}

TEST_F(LevelFormatsTest, WhatTheFuzzerFoundIsReadOrRefused)
{
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(Folders::Assets().parent_path() / "tests/fuzz/levels"))
    {
        const std::string bytes = ReadFile(entry.path());
        // The result is not looked at: a file passes if the call returns without a crash or an
        // exception.
        FuzzLevels(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        ++count;
    }
    // Keeps the test from passing on an empty folder, where the loop would check nothing.
    EXPECT_GT(count, 20);
}

}

}
