/*
 * Holds the binary and JSON serializers of parameter records to fixed texts and to each other. A
 * table takes records from JSON to an object, on to bytes, and back through a second object to
 * JSON, so a field that moves, changes width or gets lost shows as a difference. The expected
 * bytes come from the BytesOf notation, not from the serializer under test. The other tests feed
 * shortened, outdated or broken input and check which defaults, repairs, refusals and messages
 * follow. Each Said stands after the call whose message it looks for.
 */
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/GoalParameters.h"
#include "match3/model/parameters/GroupParameters.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/parameters/SettingParameters.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/match3/formats/AllKinds.h"
#include "tests/match3/formats/RecordBytesText.h"

using namespace Engine;

namespace Gildrake
{

namespace
{

using BaseSerializer::Payload;
using FixedRecordSerializer::FixedRecordsSerializer;
using JsonSerializer::JsonSerializer;

class ParameterFormatsTest : public FoundationTest
{
protected:
    // Has to stay above the two serializers: members are initialised in the order they are
    // declared, and both initialisers below dereference game.
    Ref<AllKinds> game = New<AllKinds>();
    FixedRecordsSerializer bytes{*game};
    JsonSerializer json{*game};

    // The payload made here is present even when the text is empty. Tests that need an absent
    // payload pass {} instead.
    static Payload Given(std::string text) { return Payload(Q7NModule::FixedRecords::Bytes(std::move(text))); }
    // An absent payload becomes the word "absent", so a comparison can tell it from one that holds
    // an empty text.
    static std::string Text(const Payload& payload) { return payload ? *payload : "absent"; }
    static std::string Hex(const Payload& payload) { return payload ? HexText(*payload) : "absent"; }

    // Reads a record given in the BytesOf notation and hands it to the caller, who owns it. The
    // result is null when the serializer returns nothing and also when the object is not a T, so
    // EXPECT_FALSE does not tell these two apart.
    template <class T> std::unique_ptr<T> FromBytes(const char* text)
    {
        // The bytes do not name their type, so it has to be passed beside them: [2 3] is a valid
        // DurabilityAndColorParameter and just as well a GroupAndOrderParameter.
        std::unique_ptr<Parameter> read = bytes.Deserialize(Given(BytesOf(text)), typeid(T));
        return std::unique_ptr<T>(dynamic_cast<T*>(read.release()));
    }
    // Takes JSON as it stands, not the notation for bytes. Null means the same as in FromBytes.
    template <class T> std::unique_ptr<T> FromJson(const char* text)
    {
        return std::unique_ptr<T>(dynamic_cast<T*>(json.Deserialize(Given(text), typeid(T)).release()));
    }
};

// A normal piece of colour 3, and the mission to destroy 20 of them.
#define PIECE R"({"index":1,"displayType":0,"extraParameter":"{\"Color\":3}"})"
// Spelled out, this is the length 24, the numbers 1 and 0, a byte count of 8, and then a nested
// record of its own length 8 and the colour 3. JSON keeps the same nested parameter as a string
// with JSON inside, hence the escaped quotes.
#define PIECE_BYTES "[1 0 <[3]>]"
#define MISSION R"({"missionIndex":1,"entityData":)" PIECE R"(,"extraParameter":"{\"AutoCalculated\":false,\"Goal\":20}"})"
// The nested record [f 20] takes 4 + 1 + 4 = 9 bytes, so the whole mission takes 4 + 4 + 24 + 4 +
// 9 = 45.
#define MISSION_BYTES "[1 " PIECE_BYTES " <[f 20]>]"
// JSON has null for both the entity and the parameter, but the bytes that belong to it, [0 [0 0 -]
// -], still hold a piece record of index 0. Reading them has to give null again, or the round trip
// would not match.
#define NO_MISSION R"({"missionIndex":0,"entityData":null,"extraParameter":null})"

TEST_F(ParameterFormatsTest, EveryRecordHasItsBytesAndItsJson)
{
    struct Case
    {
        // A reference is enough, since type_info objects live until the program ends.
        const std::type_info& type;
        const char *json, *bytes;
        // Null means that json itself is expected again. Two rows set it: the flags of
        // ColorListAndRectParameter are written as absent and come back as an empty array, and
        // IsTutorial is written as f even when it was true.
        const char* jsonAfterBytes = nullptr; // where the bytes do not have everything
    };
    // The two formats order their fields independently: CountAndDurabilityParameter has its count
    // of 2 first in JSON and last in [3 2]. Different values within a row make swapped fields
    // visible. Some records also start with a number that JSON does not show, such as the 0 of
    // CreatorSelectionParameter. A new row should keep to the field order and spelling of each
    // format, because the texts are compared character by character.
    const Case cases[] = {
        {typeid(BossParameter), R"({"x":1,"y":2,"width":3,"height":4,"color":5,"durability":6,"direction":7})", "[1 2 3 4 5 6 7]"},
        {typeid(CollectColorLockParameter), R"({"X":1,"Y":2,"Width":3,"Height":4,"Color":5,"Durability":6,"Order":7})", "[1 2 3 4 5 6 7]"},
        {typeid(CollectEntityParameter), R"({"X":1,"Y":2,"Width":3,"Height":4,"Entity":)" PIECE R"(,"Durability":6,"Order":7})",
         "[1 2 3 4 " PIECE_BYTES " 6 7]"},
        {typeid(ColorAndGoalParameter), R"({"Color":3,"AutoCalculated":true,"Goal":9})", "[3 t 9]"},
        {typeid(ColorAndLineDirectionParameter), R"({"Color":3,"LineDirection":-2})", "[3 -2]"},
        {typeid(ColorAndRectAndDurabilityParameter), R"({"x":1,"y":2,"width":3,"height":4,"color":5,"durability":6})", "[1 2 3 4 5 6]"},
        {typeid(ColorAndRectParameter), R"({"color":{"Value":5},"x":1,"y":2,"width":3,"height":4})", "[1 2 3 4 5]"},
        {typeid(ColorListAndRectAndDurabilityParameter),
         R"({"durability":6,"colors":[true,true],"colorIndices":[0,4],"x":1,"y":2,"width":3,"height":4})", "[1 2 3 4 - 2 0 4 6]"},
        {typeid(ColorListAndRectParameter), R"({"colors":[false,true],"colorIndices":[1],"x":1,"y":2,"width":3,"height":4})",
         "[1 2 3 4 - 1 1]", R"({"colors":[],"colorIndices":[1],"x":1,"y":2,"width":3,"height":4})"},
        {typeid(ColorParameter), R"({"Color":3})", "[3]"},
        {typeid(ConveyorParameter), R"({"targetIndex":9,"type":-1,"input":2,"output":6})", "[-1 2 6 9]"},
        {typeid(CountAndDurabilityParameter), R"({"count":2,"Durability":3})", "[3 2]"},
        {typeid(CreatorParameter), R"({"creatorSelections":[{"selected":true,"createdEntity":)" PIECE "}]}", "[1 [0 t " PIECE_BYTES "]]"},
        {typeid(CreatorSelectionParameter), R"({"selected":true,"createdEntity":)" PIECE "}", "[0 t " PIECE_BYTES "]"},
        {typeid(DirectionClearParameter), R"({"X":1,"Y":2,"Width":3,"Height":4,"Durability":5,"Color":6,"Direction":7,"Order":8})",
         "[1 2 3 4 5 6 7 8]"},
        {typeid(DirectionParameter), R"({"direction":4})", "[4]"},
        {typeid(DurabilityAndActiveParameter), R"({"Durability":2,"IsActive":true})", "[2 t]"},
        {typeid(DurabilityAndColorParameter), R"({"Durability":2,"Color":3})", "[2 3]"},
        {typeid(DurabilityAndGroupParameter), R"({"Durability":2,"Group":3})", "[2 3]"},
        {typeid(DurabilityAndMoveParameter), R"({"Durability":2,"Move":3})", "[2 3]"},
        {typeid(DurabilityAndRectParameter), R"({"durability":5,"x":1,"y":2,"width":3,"height":4})", "[1 2 3 4 5]"},
        {typeid(DurabilityOverCountParameter), R"({"DurabilityOverCount":2})", "[2]"},
        {typeid(DurabilityParameter), R"({"Durability":2})", "[2]"},
        {typeid(DurabilityPathParameter), R"({"durability":9,"type":2,"input":4,"output":6})", "[2 4 6 9]"},
        {typeid(EntityAndGoalParameter), R"({"Entity":)" PIECE R"(,"Goal":9})", "[" PIECE_BYTES " 9]"},
        {typeid(EntityParameter), R"({"entity":)" PIECE "}", "[" PIECE_BYTES "]"},
        {typeid(GoalParameter), R"({"AutoCalculated":true,"Goal":9})", "[t 9]"},
        {typeid(GroupAndOrderParameter), R"({"Group":2,"Order":3})", "[2 3]"},
        {typeid(GroupParameter), R"({"Group":2})", "[2]"},
        {typeid(LastYParameter), R"({"LastY":2})", "[2]"},
        {typeid(LineDirectionParameter), R"({"LineDirection":1})", "[1]"},
        {typeid(MultiDirectionParameter), R"({"directions":[4,0]})", "[2 4 0]"},
        {typeid(OrderParameter), R"({"Order":2})", "[2]"},
        {typeid(PathParameter), R"({"type":3,"input":4,"output":6})", "[3 4 6]"},
        {typeid(PhaseAndHpAndAttackParameter), R"({"phase":1,"hp":"12","attack":"é"})", "[1 '12' 'é']"},
        {typeid(PhaseAndHpAndAttackParameter), R"({"phase":1,"hp":null,"attack":""})", "[1 - '']"},
        {typeid(PortalParameter), R"({"targetIndex":9,"direction":4})", "[4 9]"},
        {typeid(RechargeableDurabilityAndRectParameter), R"({"durability":5,"rechargeCount":6,"x":1,"y":2,"width":3,"height":4})",
         "[1 2 3 4 5 6]"},
        {typeid(RectAndActiveParameter), R"({"x":1,"y":2,"width":3,"height":4,"IsActive":true})", "[1 2 3 4 t]"},
        {typeid(RectParameter), R"({"x":1,"y":2,"width":3,"height":4})", "[1 2 3 4]"},
        {typeid(RollUpParameter), R"({"isBegin":true,"type":0,"input":4,"output":6})", "[0 4 6 t]"},
        {typeid(TimeBombParameter), R"({"timeCount":9,"Color":3})", "[3 9]"},
        {typeid(TurnChangeHitAvailableTypeRectParameter),
         R"({"X":1,"Y":2,"Width":3,"Height":4,"HitAvailableType":2,"DurabilityWithHitAvailableTypes":[{"HitAvailableType":1,"Durability":5}]})",
         "[1 2 3 4 2 1 [1 5]]"},
        {typeid(ZeroParameter), "{}", "[0]"},

        {typeid(BoosterGlobalSettingParameter),
         R"({"boosterIndex":2,"useCustomSetting":true,"missionData":)" MISSION R"(,"createEntities":[)" PIECE "]}",
         "[2 t " MISSION_BYTES " 1 " PIECE_BYTES "]"},
        {typeid(BoosterGlobalSettingParameter),
         R"({"boosterIndex":2,"useCustomSetting":false,"missionData":)" NO_MISSION R"(,"createEntities":[]})", "[2 f [0 [0 0 -] -] 0]"},
        {typeid(BossGlobalSettingParameter),
         R"({"health":1,"spawnEvenIfNotInMission":true,"spawnDirection":2,"abilityInterval":3,"abilityTargetTileCount":4,"attackEntityIndex":5,"maxAttackEntityOnScreen":6,"moveTiles":7,"moveInterval":8,"directionChangeProbability":9})",
         "[1 t 2 3 4 5 6 7 8 9]"},
        {typeid(CameraParameter),
         R"({"cameraDetailDatas":[{"x":{"min":0,"max":8},"y":{"min":1,"max":9},"cameraType":1,"searchDirection":2,"offset":3,"missionDatas":[)" MISSION
         "]}]}",
         "[1 [[0 8] [1 9] 1 2 3 1 " MISSION_BYTES "]]"},
        {typeid(CascadingOptionParameter), R"({"options":[{"startMove":1,"endMove":2,"rate":3},{"startMove":4,"endMove":5,"rate":6}]})",
         "[2 [1 2 3] [4 5 6]]"},
        {typeid(DifficultyParameter), R"({"Hard":true,"VeryHard":false,"ExpectedFailCount":2.5,"IsTutorial":true})", "[t f 2.5f f]",
         R"({"Hard":true,"VeryHard":false,"ExpectedFailCount":2.5,"IsTutorial":false})"},
        {typeid(MysteryParameter), R"({"generatableEntities":[{"probability":5},{"probability":6}]})", "[2 [5] [6]]"},
        {typeid(NormalPieceGlobalSettingParameter), R"({"ColorPriorities":[0,1,2]})", "[0 - f 3 0 1 2]"},
        {typeid(ReverseGravityGlobalSettingParameter), R"({"fillLength":2})", "[2]"},
        {typeid(ScoreParameter), R"({"scores":[100,200],"isAuto":true})", "[2 100 200 t]"},
        {typeid(SpawnConditionParameter),
         R"({"minCount":1,"maxCount":2,"generateInterval":3,"spawnCountPerTurn":4,"creatorEntity":)" PIECE
         R"(,"maxRate":0.5,"spawnProbability":1.0})",
         "[0 1 2 3 4 " PIECE_BYTES " 0.5f 1.0f]"},
        {typeid(TimeBombGlobalSettingParameter), R"({"creationTimeCount":9})", "[9]"},
    };
    for (const Case& test : cases)
    {
        // All rows share the checks below, so the JSON text is what tells which row failed.
        SCOPED_TRACE(test.json);
        const auto fromJson = json.Deserialize(Given(test.json), test.type);
        // Ends the whole test, so rows after an unreadable one are not tried.
        ASSERT_TRUE(fromJson);
        EXPECT_EQ(Text(json.Serialize(fromJson.get())), test.json);
        const Payload written = bytes.Serialize(fromJson.get());
        // Compared as hex, because the records are full of zero bytes that would not show in a
        // failure message.
        EXPECT_EQ(Hex(written), HexText(BytesOf(test.bytes)));
        // Reads what the serializer has just written, not the notation, so a wrong writer can make
        // this part fail too.
        const auto fromBytes = bytes.Deserialize(written, test.type);
        ASSERT_TRUE(fromBytes);
        EXPECT_EQ(Text(json.Serialize(fromBytes.get())), test.jsonAfterBytes ? test.jsonAfterBytes : test.json);
    }
}

TEST_F(ParameterFormatsTest, WhatOldLevelsLackIsZeroButForTheRatesOfASpawn)
{
    // The first number has no counterpart in the JSON form; minCount and maxCount are the second
    // and third. The record ends there, and yet both rates come out as 1, not 0.
    const auto spawn = FromBytes<SpawnConditionParameter>("[7 1 2]");
    ASSERT_TRUE(spawn);
    EXPECT_TRUE(spawn->minCount == 1 && spawn->maxCount == 2 && spawn->maxRate == 1 && spawn->spawnProbability == 1);
    // An empty record is nothing but its own length, 4, and still gives an object.
    EXPECT_EQ(FromBytes<ReverseGravityGlobalSettingParameter>("[]")->fillLength, 0);
    EXPECT_EQ(FromBytes<DurabilityAndColorParameter>("[2]")->Color, ColorIndex(0));
    EXPECT_EQ(FromJson<DurabilityAndColorParameter>(R"({"Durability":2})")->Color, ColorIndex(0));
    EXPECT_EQ(FromJson<ReverseGravityGlobalSettingParameter>("{}")->fillLength, 1); // a text fills the parameter itself

    // Keys match without regard to case, so "mincount" fills minCount. The unknown key "new" is
    // passed over, and a null creatorEntity does not spoil the record.
    const auto fromJson = json.Deserialize(Given(R"({"mincount":5,"new":[1],"creatorEntity":null})"), typeid(SpawnConditionParameter));
    ASSERT_TRUE(fromJson);
    // The 27 characters end with the comma after maxCount, so the fields behind it are not
    // compared here.
    EXPECT_EQ(Text(json.Serialize(fromJson.get())).substr(0, 27), R"({"minCount":5,"maxCount":0,)");
    EXPECT_EQ(dynamic_cast<SpawnConditionParameter&>(*fromJson).maxRate, 1);
}

TEST_F(ParameterFormatsTest, ARecordWithoutItsListIsRefused)
{
    // The record ends before the number of list elements. That is refused, unlike a missing plain
    // number, which reads as zero.
    EXPECT_FALSE(FromBytes<CreatorParameter>("[]"));
    EXPECT_FALSE(FromBytes<CameraParameter>("[]"));
    EXPECT_FALSE(FromBytes<TurnChangeHitAvailableTypeRectParameter>("[1 2 3 4 2]"));
    // Here the number of elements is there but is -1, the mark for an absent list.
    EXPECT_FALSE(FromBytes<ScoreParameter>("[- t]"));
    EXPECT_FALSE(FromBytes<NormalPieceGlobalSettingParameter>("[0 - f]"));
    // JSON refuses a list that is missing just as it refuses one that is null.
    EXPECT_FALSE(FromJson<CreatorParameter>("{}"));
    EXPECT_FALSE(FromJson<MultiDirectionParameter>(R"({"directions":null})"));

    // These do without.
    EXPECT_TRUE(FromBytes<BoosterGlobalSettingParameter>("[2 t]"));
    // One camera detail that stops after its two ranges. The missing mission list becomes an empty
    // one and does not cost the detail.
    EXPECT_TRUE(FromBytes<CameraParameter>("[1 [[0 8] [1 9]]]")->cameraDetails.at(0).missions.empty());
    // JSON without cameraDetailDatas is accepted, although the empty binary record above is not.
    EXPECT_TRUE(FromJson<CameraParameter>("{}"));
}

TEST_F(ParameterFormatsTest, ColoursThatAreOnlyFlagsBecomeAList)
{
    // a bool array of six, and no list
    const auto rect = FromBytes<ColorListAndRectParameter>("[1 2 3 4 6 t f t f f t -]");
    EXPECT_TRUE(Said("CollectColorPiece의 colorIndices가 null입니다."));
    ASSERT_TRUE(rect);
    // The indices are the positions of the true flags: t f t f f t has them at 0, 2 and 5.
    EXPECT_EQ(rect->colorIndices, (std::vector{0, 2, 5}));
    EXPECT_EQ(rect->colors, (std::vector{true, false, true, false, false, true}));

    const auto durable = FromBytes<ColorListAndRectAndDurabilityParameter>("[1 2 3 4 6 t f t f f t - 9]");
    ASSERT_TRUE(durable);
    EXPECT_EQ(durable->colorIndices, (std::vector{0, 2, 5}));
    // Unlike the record above, this one does not keep the six flags: colors holds one true for
    // each index found.
    EXPECT_EQ(durable->colors, (std::vector{true, true, true}));
    EXPECT_EQ(durable->durability, 9);

    // Two flags without a list are refused in bytes, while JSON with four flags, further down,
    // still gives an object.
    EXPECT_FALSE(FromBytes<ColorListAndRectParameter>("[1 2 3 4 2 t f -]"));
    EXPECT_EQ(FromJson<ColorListAndRectParameter>(R"({"colors":[false,true,false,false,true,false]})")->colorIndices, (std::vector{1, 4}));

    // Too few flags leave the colours open, and the piece in its place.
    const ExpectedFailure expected("out_of_range");
    const auto open = FromJson<ColorListAndRectParameter>(R"({"colors":[true,true,true,true],"x":1,"y":2,"width":3,"height":4})");
    ASSERT_TRUE(open);
    // Checks that the list is absent, which is not the same as a list without elements.
    EXPECT_FALSE(open->colorIndices);
    EXPECT_TRUE(open->x == 1 && open->y == 2 && open->width == 3 && open->height == 4);
}

TEST_F(ParameterFormatsTest, ACreatorForgetsKindsThatAreGone)
{
    // Both inputs hold two selections, and index 5000 gives no entity. That selection is dropped,
    // so one remains and its createdEntity can be dereferenced below.
    const auto fromBytes = FromBytes<CreatorParameter>("[2 [0 t [5000 0 -]] [0 t " PIECE_BYTES "]]");
    const auto fromJson = FromJson<CreatorParameter>(R"({"creatorSelections":[{"selected":true,"createdEntity":{"index":5000}},)"
                                                     R"({"selected":true,"createdEntity":)" PIECE "}]}");
    EXPECT_TRUE(Said("CreatorParameter.OnDeserialize: Remove null entity: 1"));
    for (const CreatorParameter* read : {fromBytes.get(), fromJson.get()})
    {
        ASSERT_TRUE(read);
        ASSERT_EQ(read->creatorSelections.size(), 1u);
        EXPECT_EQ(read->creatorSelections[0].createdEntity->Index(), EntityIndex::NORMAL_PIECE);
    }
}

TEST_F(ParameterFormatsTest, ALevelHasRoomForAllMissionsOfACamera)
{
    const auto camera = FromBytes<CameraParameter>("[1 [[0 8] [1 9] 1 2 3 2 " MISSION_BYTES " " MISSION_BYTES "]]");
    ASSERT_TRUE(camera);
    const auto& missions = camera->cameraDetails.at(0).missions;
    // The bytes hold two missions, but the list has four places; the last two exist and hold
    // nothing. Code that walks the list has to check Get() and not rely on the size.
    ASSERT_EQ(missions.size(), 4u);
    EXPECT_TRUE(missions[0].Get() && missions[1].Get() && !missions[2].Get() && !missions[3].Get());
}

TEST_F(ParameterFormatsTest, WhatCannotBeWrittenOrReadIsSaid)
{
    const CoverParameter cover;
    // The binary serializer has no form for this type and returns an absent payload with a
    // message, while JSON writes the same object.
    EXPECT_FALSE(bytes.Serialize(&cover));
    EXPECT_TRUE(Said("FixedRecordsSerializer.Serialize Exception Catched: Gildrake::CoverParameter"));
    EXPECT_EQ(Text(json.Serialize(&cover)), R"({"isFixed":false,"Durability":0})");
    const EntityListParameter list;
    // This payload is present and holds the word null. A null pointer, tried next, gives an absent
    // payload instead.
    EXPECT_EQ(Text(json.Serialize(&list)), "null");
    EXPECT_FALSE(json.Serialize(nullptr));
    EXPECT_TRUE(Said("JsonSerializer: Value Must Exist!!!"));

    // In turn: no text, a null, an object left open, an array in place of an object, a string for
    // a number, a fraction for an integer, and a number beyond 32 bits.
    for (const char* text : {"", "null", "{", "[]", R"({"Color":"red"})", R"({"Color":1.5})", R"({"Color":99999999999})"})
        EXPECT_FALSE(json.Deserialize(Given(text), typeid(ColorParameter))) << text;
    // In this record the colour is an object with a Value, so a bare number does not fit.
    EXPECT_FALSE(FromJson<ColorAndRectParameter>(R"({"color":3})"));
    EXPECT_FALSE(json.Deserialize({}, typeid(ColorParameter)));
    EXPECT_FALSE(bytes.Deserialize({}, typeid(ColorParameter)));
    // The record claims a length of 8 and only 5 bytes follow. The explicit size of 5 is needed,
    // since a plain C string would end at the first zero byte.
    EXPECT_FALSE(bytes.Deserialize(Given(std::string("\x08\0\0\0\x01", 5)), typeid(ColorParameter)));
    EXPECT_FALSE(bytes.Deserialize(Given(""), typeid(ColorParameter)));
}

}

}
