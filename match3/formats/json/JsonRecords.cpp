/*
 * Turns parameters, whole levels and play snapshots into JSON and back. KeyWriter builds an object
 * and KeyReader walks a parsed one, both led by the same Layout<T>::Visit. Parameters go through
 * the table in Form and become texts of their own, while LevelData and PlayRecoveryLevelData are
 * given to the writer and reader directly. Values are found by key, so the order of a layout shows
 * only in the output. Loading parses a complete level before LevelConverter gets it together with
 * the controller.
 */
#include "match3/formats/base/ParameterTable.h"
#include "match3/formats/json/JsonSerializer.h"

#include "engine/core/Words.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/BoosterGlobalSetting.h"
#include "match3/model/CameraParameter.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/GoalParameters.h"
#include "match3/model/parameters/GroupParameters.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/play/Mission.h"

using namespace Engine;
using namespace Gildrake::BaseSerializer;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake::JsonSerializer
{

namespace
{

/// Which keys the object of a class has: RECORD, below.
template <class T> struct Layout;
// Chooses between a nested object and a plain value: with a layout a value goes to WriteRecord or
// ReadRecord, without one to ToJson or FromJson, unless an overload takes it first.
template <class T> concept HasLayout = requires { sizeof(Layout<T>); };

/// A colour that is written as {"Value":3} and not as its number.
struct ColorObject
{
    // If the key is missing or null, the colour stays as constructed. An object without Value sets
    // it to 0, through Lack.
    ColorIndex& color;
};

/// An entity that its object may leave out. The lack of any other is told.
struct IfAny
{
    // Only reading differs. Null or a missing key leaves the entity untouched, where a plain
    // Ref<Entity> would be replaced by what CreateEntity makes of nullopt.
    Ref<Entity>& entity;
};

/// A list without which its record is of no use.
template <class T> struct Required
{
    // A missing key and a null both throw, but an empty list is accepted.
    std::vector<T>& list;
};

/// Makes the object of a record, key by key.
class KeyWriter
{
public:
    explicit KeyWriter(ISerializer& serializer) : serializer(serializer) {}

    template <class T> Json WriteRecord(const T& record)
    {
        // Nested records share the one member. The half-built outer object is set aside here, and
        // the exchange at the end puts it back while handing out the finished inner one.
        JsonObject outer = std::exchange(object, {});
        Layout<T>::Visit(*this, const_cast<T&>(record)); // one list of keys serves writing and reading
        return std::exchange(object, std::move(outer));
    }
    template <class T> void operator()(std::string_view key, const T& value)
    {
        // The value is complete before the key is looked up, because a nested WriteRecord swaps
        // object in the meantime. A slot taken earlier would belong to an object that has been
        // moved away.
        Json json = Write(value);
        object[key] = std::move(json);
    }

private:
    template <class T> Json Write(const T& value)
    {
        if constexpr (HasLayout<T>) return WriteRecord(value);
        else return ToJson(value);
    }
    // An empty optional is written as null and not left out, so its key still appears.
    template <class T> Json Write(const std::optional<T>& value) { return value ? Write(*value) : Json(); }
    template <class T> Json Write(const std::vector<T>& list)
    {
        JsonArray array;
        // Building a T gives Write a real bool for std::vector<bool>, whose elements may be handed
        // out as proxies of another type.
        for (const auto& item : list) array.push_back(Write(T(item)));
        return array;
    }
    // The text is stored as one JSON string and not parsed, so a document inside another is
    // escaped: {"Goal":5} becomes "{\"Goal\":5}".
    Json Write(const Q7NModule::FixedRecords::Bytes& text) { return boost::json::string(text); }
    template <class T> Json Write(const Required<T>& value) { return Write(value.list); }
    Json Write(const ColorObject& value) { return {{"Value", value.color.Value()}}; }
    Json Write(BoosterGlobalSettingIndex booster) { return booster.Value; }
    Json Write(const IfAny& value) { return Write(value.entity); }
    Json Write(const Ref<Entity>& entity) { return Write(EntityConverter(serializer).Serialize(entity.Get())); }
    Json Write(const Ref<Mission>& mission)
    {
        // A single null mission is written as default data, unlike one in a list, which is
        // dropped.
        return Write(mission.Get() ? MissionConverter(serializer).Serialize(*mission) : MissionData());
    }
    Json Write(const std::vector<Ref<Mission>>& missions)
    {
        JsonArray array;
        // Entries after a null move up: {A, null, B} becomes an array of two, and B is read back
        // as the second entry.
        for (const Ref<Mission>& mission : missions)
            if (mission.Get()) array.push_back(Write(mission));
        return array;
    }

    ISerializer& serializer;
    JsonObject object;
};

/// Reads a record from an object. For what the object leaves out, see Lack.
class KeyReader
{
public:
    // Keeps only a pointer, so the document has to outlive the reader.
    KeyReader(const Json& json, ISerializer& serializer) : json(&json), serializer(serializer) {}

    template <class T> void ReadRecord(T& record)
    {
        // This turns away null as well. Whoever allows null in place of a record has to test for
        // it before coming here, as the optional and list overloads do.
        if (!json->is_object()) throw JsonError("an object was expected");
        Layout<T>::Visit(*this, record);
    }
    template <class T> void operator()(std::string_view key, T&& value)
    {
        const Json* member = Find(key);
        if (!member) return Lack(key, value);
        // From here on json is the member, and Read and all it calls look only at that. It is put
        // back after success. After an error it is not, since the exception ends the whole read.
        const Json* outer = std::exchange(json, member);
        try
        {
            Read(value);
        }
        catch (const JsonError& error)
        {
            // Each nesting adds its key in front, so the message grows into a path, such as
            // "missions: entityData: index: " and then the reason. List items add no number.
            throw JsonError(fmt::format("{}: {}", key, error.what()));
        }
        json = outer;
    }

private:
    /// By its exact name, or else in any case.
    const Json* Find(std::string_view key) const
    {
        const JsonObject& object = json->get_object();
        // The exact spelling wins: in {"X":1,"x":2} a search for x finds 2. Only without it are
        // the members tried in order, and the first that matches in any case is taken.
        if (const Json* exact = object.if_contains(key)) return exact;
        for (const auto& member : object)
            if (IsSameWord(member.key(), key)) return &member.value();
        return nullptr;
    }

    // What is left out stays as it was constructed, but for these.
    void Lack(std::string_view, auto&) {}
    // Other numbers keep their constructed value here, whereas a binary record that lacks an int
    // sets it to 0.
    void Lack(std::string_view, ColorIndex& color) { color = ColorIndex(0); }
    template <class T> void Lack(std::string_view key, Required<T>&) { throw JsonError(fmt::format("{} is missing", key)); }
    // A missing entity is treated like a null one, as Read also ends in CreateEntity with nullopt.
    void Lack(std::string_view, Ref<Entity>& entity) { entity = EntityConverter(serializer).CreateEntity(std::nullopt); }

    template <class T> void Read(T& value)
    {
        if constexpr (HasLayout<T>) ReadRecord(value);
        else FromJson(value, *json);
    }
    template <class T> void Read(std::optional<T>& value)
    {
        // Null clears the value, while a missing key leaves it alone. emplace starts from a new T,
        // so nothing of an earlier value is mixed in.
        if (json->is_null()) value.reset();
        else Read(value.emplace());
    }
    template <class T> void Read(std::vector<T>& list)
    {
        // Cleared before the items are visited, so null gives an empty list. A missing key keeps
        // the constructed one.
        list.clear();
        ForEachItem([&]
        {
            // Read into a local and then moved in, because an element of std::vector<bool> cannot
            // be bound to a bool&.
            T item{};
            // A null item still takes a place, so later items keep their index. It stays a default
            // T, except that a null entity is passed on to CreateEntity.
            if (!json->is_null() || std::same_as<T, Ref<Entity>>) Read(item);
            else if constexpr (requires { item.canPassThroughPiece; }) // a plain tile
            {
                // In a list of tiles, null is short for a visible tile that pieces pass through
                // and whose entities are present but empty: [null, null] gives two of them.
                item.visible = item.canPassThroughPiece = true;
                item.entities.emplace();
            }
            list.push_back(std::move(item));
        });
    }
    void Read(std::vector<CameraDetailParameter>& details) // without those that are null
    {
        details.clear();
        ForEachItem([&]
        {
            // Here a null takes no place, so the list can be shorter than the array: three items
            // of which one is null give two details.
            if (!json->is_null()) Read(details.emplace_back());
        });
    }
    void Read(std::vector<Ref<Mission>>& missions) // with an entry for each mission that a level can have
    {
        // Null leaves the list as it is, neither cleared nor padded.
        if (json->is_null()) return;
        // Names the list template, since a plain call would come back to this overload. A null
        // item becomes a default entry and keeps its place.
        Read<Ref<Mission>>(missions);
        // Two missions with a MissionCount of 4 give four entries. A longer list is not cut.
        missions.resize(std::max(missions.size(), size_t(serializer.Initializer().MissionCount())));
    }
    void Read(Q7NModule::FixedRecords::Bytes& text) { FromJson<std::string>(text, *json); }
    template <class T> void Read(Required<T>& value)
    {
        // Tested here because the list overload takes null for an empty list.
        if (json->is_null()) throw JsonError("a list was expected");
        Read(value.list);
    }
    void Read(ColorObject& value)
    {
        if (json->is_null()) return;
        // Find calls get_object, which requires an object, so the kind is checked before the
        // lookup of Value.
        if (!json->is_object()) throw JsonError("an object was expected");
        (*this)("Value", value.color);
    }
    void Read(BoosterGlobalSettingIndex& booster) { FromJson(booster.Value, *json); }
    void Read(Ref<Entity>& entity)
    {
        std::optional<EntityData> data;
        // Uses the optional overload, so a null reaches the converter as nullopt instead of
        // failing in ReadRecord.
        Read(data);
        entity = EntityConverter(serializer).CreateEntity(data);
    }
    void Read(IfAny& value)
    {
        if (!json->is_null()) Read(value.entity);
    }
    void Read(Ref<Mission>& mission)
    {
        MissionData data;
        // Null keeps the mission as constructed. Without this test ReadRecord would throw.
        if (json->is_null()) return;
        Read(data);
        mission = MissionConverter(serializer).CreateMission(data);
    }

    // Points json at each item in turn, so visit takes no argument and can call Read straight
    // away. Null counts as a list without items, and any other value that is no array throws.
    template <class Visit> void ForEachItem(Visit&& visit)
    {
        if (json->is_null()) return;
        if (!json->is_array()) throw JsonError("a list was expected");
        const Json* list = json;
        for (const Json& item : list->get_array())
        {
            json = &item;
            visit();
        }
        // Otherwise the last item would stay current after the loop.
        json = list;
    }

    // The value being read now: first the document, then a member or an item while that is
    // visited. It is not owned.
    const Json* json;
    ISerializer& serializer;
};

// Gives the table its way into KeyWriter and KeyReader, whose templates need the class at compile
// time.
struct Form
{
    static ParameterTable& Table()
    {
        static ParameterTable table;
        return table;
    }
    template <class T> static Payload Write(const T& record, ISerializer& serializer)
    {
        return Payload(WriteJson(KeyWriter(serializer).WriteRecord(record)));
    }
    template <class T> static void Read(T& record, const Payload& payload, ISerializer& serializer)
    {
        // Kept in a local, because the reader points into it until the record is complete.
        const Json json = ParseJson(*payload);
        KeyReader(json, serializer).ReadRecord(record);
    }
};

}

// ---- the level

RECORD(EntityData, index, displayType, extraParameter)
RECORD(MissionData, missionIndex, entityData, extraParameter)
RECORD(GlobalSettingData, index, extraParameter)
RECORD(TileData, visible, canPassThroughPiece, dropDirections, dropDirection, entities)
RECORD(LevelData, width, height, tiles, allowedMove, missions, globalSettings, author, description)

RECORD(PlayRecoveryEntityData, index, displayType, extraParameter, recoveryParameter)
RECORD(PlayRecoveryMissionData, missionIndex, entityData, extraParameter, initialGoalCount)
RECORD(PlayRecoveryTileData, visible, canPassThroughPiece, dropDirections, dropDirection, entities)
RECORD(PlayRecoveryLevelData, width, height, tiles, allowedMove, missions, globalSettings, author, initialAllowedMove)

// ---- entities and missions

RECORD(BossParameter, x, y, width, height, color, durability, direction)
/// In some records these have capital letters.
static void Area(auto& field, AbstractRectParameter& record)
{
    // The capitals decide only what is written. On reading, Find falls back to any case, so
    // {"x":2} fills record.x too.
    field("X", record.x);
    field("Y", record.y);
    field("Width", record.width);
    field("Height", record.height);
}

RECORD_OF(CollectColorLockParameter)
{
    Area(field, record);
    field("Color", record.Color);
    field("Durability", record.Durability);
    field("Order", record.Order);
}
RECORD_OF(CollectEntityParameter)
{
    Area(field, record);
    field("Entity", record.Entity);
    field("Durability", record.Durability);
    field("Order", record.Order);
}
RECORD(ColorAndGoalParameter, Color, AutoCalculated, Goal)
RECORD(ColorAndLineDirectionParameter, Color, LineDirection)
RECORD(ColorAndRectAndDurabilityParameter, x, y, width, height, color, durability)
RECORD_OF(ColorAndRectParameter)
{
    // Has to be an object or null: a bare number throws.
    field("color", ColorObject{record.color});
    field("x", record.x);
    field("y", record.y);
    field("width", record.width);
    field("height", record.height);
}
RECORD(ColorListAndRectAndDurabilityParameter, durability, colors, colorIndices, x, y, width, height)
RECORD(ColorListAndRectParameter, colors, colorIndices, x, y, width, height)
RECORD(ColorParameter, Color)
RECORD(ConveyorParameter, targetIndex, type, input, output)
RECORD(CountAndDurabilityParameter, count, Durability)
RECORD(CoverParameter, isFixed, Durability)
RECORD_OF(DirectionClearParameter)
{
    Area(field, record);
    field("Durability", record.Durability);
    field("Color", record.Color);
    field("Direction", record.Direction);
    field("Order", record.Order);
}
RECORD(DirectionParameter, direction)
RECORD(DurabilityAndActiveParameter, Durability, IsActive)
RECORD(DurabilityAndColorParameter, Durability, Color)
RECORD(DurabilityAndGroupParameter, Durability, Group)
RECORD(DurabilityAndMoveParameter, Durability, Move)
RECORD(DurabilityAndRectParameter, durability, x, y, width, height)
RECORD(DurabilityOverCountParameter, DurabilityOverCount)
RECORD(DurabilityParameter, Durability)
RECORD(DurabilityPathParameter, durability, type, input, output)
RECORD(EntityAndGoalParameter, Entity, Goal)
RECORD(EntityParameter, entity)
RECORD(GoalParameter, AutoCalculated, Goal)
RECORD(GroupAndOrderParameter, Group, Order)
RECORD(GroupParameter, Group)
RECORD(LastYParameter, LastY)
RECORD(LineDirectionParameter, LineDirection)
RECORD_OF(MultiDirectionParameter) { field("directions", Required<Direction>{record.Directions}); }
RECORD(OrderParameter, Order)
RECORD(PathParameter, type, input, output)
RECORD(PhaseAndHpAndAttackParameter, phase, hp, attack)
RECORD(PortalParameter, targetIndex, direction)
RECORD(RechargeableDurabilityAndRectParameter, durability, rechargeCount, x, y, width, height)
RECORD(RectAndActiveParameter, x, y, width, height, IsActive)
RECORD(RectParameter, x, y, width, height)
RECORD(RollUpParameter, isBegin, type, input, output)
RECORD(TimeBombParameter, timeCount, Color)
RECORD(ZeroParameter)

RECORD(DurabilityWithHitAvailableType, HitAvailableType, Durability)
RECORD_OF(TurnChangeHitAvailableTypeRectParameter)
{
    Area(field, record);
    // The key differs from the member's name, and files know only the key. The member can be
    // renamed freely, but with another key existing values would no longer be found.
    field("HitAvailableType", record.currentHitAvailableType);
    field("DurabilityWithHitAvailableTypes", record.durabilityWithType);
}

RECORD_OF(CreatorSelectionParameter)
{
    field("selected", record.selected);
    // Wrapped, so that a selection without an entity is left as it is and the converter is not
    // asked for one.
    field("createdEntity", IfAny{record.createdEntity});
}
RECORD_OF(CreatorParameter) { field("creatorSelections", Required<CreatorSelectionParameter>{record.creatorSelections}); }

// ---- settings

RECORD_OF(BoosterGlobalSettingParameter)
{
    // Three of the four keys differ from the members that they fill, so the layout is spelled out.
    field("boosterIndex", record.index);
    field("useCustomSetting", record.useCustomSetting);
    field("missionData", record.boosterMission);
    field("createEntities", record.createBoosters);
}
RECORD(BossGlobalSettingParameter, health, spawnEvenIfNotInMission, spawnDirection, abilityInterval, abilityTargetTileCount,
       attackEntityIndex, maxAttackEntityOnScreen, moveTiles, moveInterval, directionChangeProbability)
RECORD(CascadingOption, startMove, endMove, rate)
RECORD(CascadingOptionParameter, options)
RECORD(DifficultyParameter, Hard, VeryHard, ExpectedFailCount, IsTutorial)
RECORD(MysteryProbability, probability)
RECORD(MysteryParameter, generatableEntities)
RECORD(NormalPieceGlobalSettingParameter, ColorPriorities)
RECORD(ReverseGravityGlobalSettingParameter, fillLength)
RECORD(ScoreParameter, scores, isAuto)
RECORD_OF(SpawnConditionParameter)
{
    // Each of these keys may be left out by itself, and its member then keeps the constructed
    // value.
    field("minCount", record.minCount);
    field("maxCount", record.maxCount);
    field("generateInterval", record.generateInterval);
    field("spawnCountPerTurn", record.spawnCountPerTurn);
    field("creatorEntity", IfAny{record.creatorEntity});
    field("maxRate", record.maxRate);
    field("spawnProbability", record.spawnProbability);
}
RECORD(TimeBombGlobalSettingParameter, creationTimeCount)

RECORD(MinMax, min, max)
RECORD_OF(CameraDetailParameter)
{
    field("x", record.x);
    field("y", record.y);
    field("cameraType", record.cameraType);
    field("searchDirection", record.searchDirection);
    field("offset", record.offset);
    field("missionDatas", record.missions);
}
// Not Required: without the key the list stays as constructed, and null empties it.
RECORD_OF(CameraParameter) { field("cameraDetailDatas", record.cameraDetails); }

// ---- the serializer

Payload JsonSerializer::Serialize(const Parameter* value)
{
    if (!value)
    {
        Debugger::Warning("JsonSerializer: Value Must Exist!!!");
        // Empty, unlike the text null that a failure below returns, so the two cases can be told
        // apart.
        return {};
    }
    try
    {
        return Form::Table().Write(*value, *this);
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("{}: {}", FullName(typeid(*value)), error.what()));
        // Valid JSON but no parameter: ReadRecord refuses it, since null is not an object.
        return Payload("null");
    }
}

// The text names no class, so originType has to be the one that wrote it. Keys that its layout
// does not list are ignored, and those that the text lacks go to Lack.
std::unique_ptr<Parameter> JsonSerializer::Deserialize(const Payload& payload, const std::type_info& originType)
{
    try
    {
        return Form::Table().Read(payload, originType, *this);
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("{}: {}{}", FullName(originType), error.what(), Where()));
        return nullptr;
    }
}

// Needs no table, as the class is known at compile time. Nothing is caught, so an error reaches
// the caller.
std::string JsonSerializer::WriteSnapshot(const PlayRecoveryLevelData& snapshot)
{
    return WriteJson(KeyWriter(*this).WriteRecord(snapshot));
}

PlayRecoveryLevelData JsonSerializer::ReadSnapshot(std::string_view jsonString)
{
    PlayRecoveryLevelData snapshot;
    // The parsed document is a temporary that lives until the end of this statement. If the line
    // were split, the reader would point at a destroyed document.
    KeyReader(ParseJson(jsonString), *this).ReadRecord(snapshot);
    return snapshot;
}

// ---- whole levels

void JsonSerializationManager::Load(IGameController& controller, std::string_view jsonString, const std::string& name)
{
    Guard([&] { controller.InitializeBeforeLoad(); });
    LoadWithoutInitialize(controller, jsonString, name);
    // Also runs when the text was no level, since LoadWithoutInitialize then warns and returns
    // normally.
    controller.InitializeAfterLoad();
}

void JsonSerializationManager::LoadWithoutInitialize(IGameController& controller, std::string_view jsonString, const std::string& name)
{
    JsonSerializer serializer(controller.Initializer(), name);
    // Filled completely before LoadLevel sees it, so a text that fails halfway puts nothing on the
    // board.
    LevelData level;
    try
    {
        KeyReader(ParseJson(jsonString), serializer).ReadRecord(level);
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("{} is no level: {}", name.empty() ? "This" : name, error.what()));
        return;
    }
    LevelConverter(serializer).LoadLevel(level, controller);
    // The cast gives null for a controller that is no editor, and the description is then dropped.
    if (auto* edited = dynamic_cast<IEditGameController*>(&controller)) edited->SetDescription(level.description);
}

std::string JsonSerializationManager::Save(const IGameController& controller)
{
    JsonSerializer serializer(controller.Initializer());
    LevelData level = LevelConverter(serializer).Save(controller);
    // Added between conversion and writing, because LevelConverter gets the controller as a plain
    // IGameController. After the next line it would be too late for the text.
    if (const auto* edited = dynamic_cast<const IEditGameController*>(&controller)) level.description = edited->Description();
    return WriteJson(KeyWriter(serializer).WriteRecord(level));
}

}
