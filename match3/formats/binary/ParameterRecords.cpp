/*
 * Turns game parameters into length-prefixed binary records and back. Serialize and Deserialize go
 * through the table in Form, whose Write and Read start a FieldWriter or a FieldReader on one
 * record. Both follow the same Layout<T>::Visit, so a single list of fields fixes the order of the
 * bytes in both directions. Nested records, entities and missions pass through the same two
 * classes, which carry the serializer along for the converters. A std::exception on the way ends
 * as a warning and an empty result.
 */
#include "foundation/logging/Debugger.h"
#include "match3/formats/base/ParameterTable.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/model/BoosterGlobalSetting.h"
#include "match3/model/CameraParameter.h"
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

namespace Gildrake::FixedRecordSerializer
{

namespace
{

using namespace Q7NModule::FixedRecords;

/// What the record of a class consists of: RECORD, below.
template <class T> struct Layout;
// sizeof needs a complete type, so this holds just for a class whose Layout has been defined. A
// type without one, and without an overload of its own below, is handed to SerializePrimitive or
// DeserializePrimitive as a plain value.
template <class T> concept HasLayout = requires { sizeof(Layout<T>); };

/// A field that files have and the game has no use for.
template <class T> struct Unused
{};

/// A field that is still read from old files, but always written as absent.
template <class T> struct Former
{
    // Refers to the record's own member, so the wrapper can be a temporary and what is read still
    // lands in the record.
    T& value;
};

/// A list that files hold as an array of numbers, which unlike a list can be absent.
template <class T> struct Numbers
{
    std::vector<T>& list;
};

/// What a record is written with, field by field.
class FieldWriter
{
public:
    // Lets a layout decide at compile time what happens on reading only, as ReadColors does.
    static constexpr bool IsReading = false;

    FieldWriter(RecordWriter& to, ISerializer& serializer) : to(to), serializer(serializer) {}

    template <class T> void WriteRecord(const T& record)
    {
        // The length is known only once the fields are written, so the start is kept for End. A
        // nested record gets a start of its own.
        const size_t start = to.Begin();
        // The cast removes const, so a layout may change the record only under IsReading.
        // Otherwise saving would alter the caller's parameter.
        Layout<T>::Visit(*this, const_cast<T&>(record)); // one list of fields serves writing and reading
        to.End(start);
    }
    // The name is dropped: a field is known by its place alone, so swapping two lines of a layout
    // changes what existing bytes mean.
    template <class T> void operator()(const char*, const T& field) { Write(field); }

private:
    template <class T> void Write(const T& value)
    {
        if constexpr (HasLayout<T>) WriteRecord(value);
        else SerializePrimitive(to, value);
    }
    // A default value holds the place, so that later fields stay where the reader expects them.
    // Unused<int> writes 0, and Unused<Array<int>> an absent array.
    template <class T> void Write(const Unused<T>&) { SerializePrimitive(to, T()); }
    template <class T> void Write(const Former<T>&) { SerializePrimitive(to, Array<bool>()); }
    template <class T> void Write(const std::vector<T>& list)
    {
        to.WriteCount(list.size());
        for (const T& item : list) Write(item);
    }
    void Write(const std::optional<std::vector<int>>& list)
    {
        // Fails rather than write an absent array, which ReadColors would later take for the mark
        // of an old level.
        if (!list) throw NullReference("a list that has to be there");
        to.Write(list);
    }
    template <class T> void Write(const Numbers<T>& numbers) { Write(numbers.list); }
    void Write(ColorIndex color) { to.Write(color.Value()); }
    void Write(BoosterGlobalSettingIndex booster) { to.Write(booster.Value); }
    void Write(const Ref<Entity>& entity) { SerializePrimitive(to, EntityConverter(serializer).Serialize(entity.Get())); }
    void Write(const Ref<Mission>& mission)
    {
        MissionData data;
        // There is no mark for null in the bytes: a null mission is written as default data, and
        // the reader passes whatever it finds to CreateMission.
        if (mission.Get()) data = MissionConverter(serializer).Serialize(*mission);
        if (!data.entityData) data.entityData.emplace(); // a record cannot be absent
        SerializePrimitive(to, data);
    }
    void Write(const std::vector<Ref<Mission>>& missions)
    {
        std::vector<MissionData> list;
        // Null entries are dropped and the rest move up, so positions are not kept. {A, null, B}
        // is written as two missions, and with a MissionCount of 4 it comes back as A, B and two
        // default entries.
        for (const Ref<Mission>& mission : missions)
            if (mission.Get()) list.push_back(MissionConverter(serializer).Serialize(*mission));
        SerializePrimitive(to, list);
    }

    RecordWriter& to;
    ISerializer& serializer;
};

/// What it is read with. An older record ends before its newer fields: see Lack.
class FieldReader
{
public:
    static constexpr bool IsReading = true;

    FieldReader(RecordReader& from, ISerializer& serializer) : from(from), serializer(serializer) {}

    template <class T> void ReadRecord(T& record)
    {
        // The length counts from its own first byte, so start is taken before it is read: a record
        // at 100 with a length of 24 ends at 124. The enclosing record's end is set aside, because
        // nested records share the one member.
        const int64_t start = from.Position(), outerEnd = end;
        int32_t length = 0;
        from.Read(length);
        end = start + length;
        Layout<T>::Visit(*this, record);
        // Skips whatever a newer record holds beyond the fields known here. Without this the next
        // field of the enclosing record would begin in the middle of the leftover bytes.
        from.GoTo(end);
        end = outerEnd;
    }
    template <class T> void operator()(const char*, T&& field)
    {
        // Fields join only at the end, so once one is missing, those after it are missing too. If
        // a RectAndActiveParameter ends after height, IsActive goes to Lack instead of taking the
        // first byte of whatever follows the record.
        if (from.Position() < end) Read(field);
        else Lack(field);
    }

private:
    // A number that the record lacks is 0, whatever a new parameter begins with, and without its list a record is of no use.
    // Everything else stays as it was constructed: empty, or 1 for the rates of a spawn.
    static void Lack(auto&) {}
    // Passes nullopt on, so that the converter decides what stands for an entity that is not
    // there.
    void Lack(Ref<Entity>& entity) { entity = EntityConverter(serializer).CreateEntity(std::nullopt); }
    // Binds to int alone. A bool, an enum or a floating-point number takes the general overload
    // above and keeps its constructed value.
    static void Lack(int& number) { number = 0; }
    static void Lack(ColorIndex& color) { color = ColorIndex(0); }
    template <class T> static void Lack(std::vector<T>&) { throw NullReference("a list that has to be there"); }
    template <class T> static void Lack(Numbers<T>& numbers) { Lack(numbers.list); }
    // More specialised than the throwing overload, so it wins for lists of Ref<T>. A mission list
    // missing from the record is not padded either, as that happens only in Read.
    template <class T> static void Lack(std::vector<Ref<T>>&) {} // missions and entities may be left out

    template <class T> void Read(T& value)
    {
        if constexpr (HasLayout<T>) ReadRecord(value);
        else DeserializePrimitive(from, value);
    }
    template <class T> void Read(Unused<T>&)
    {
        T value;
        // The value is thrown away, but reading it moves the position on. Otherwise the next field
        // would be filled from these bytes.
        DeserializePrimitive(from, value);
    }
    void Read(Former<std::vector<bool>>& former)
    {
        Array<bool> list;
        from.Read(list);
        // FieldWriter leaves this array absent, which gives an empty list here. Only records that
        // still hold the flags fill it.
        former.value = std::move(list).value_or(std::vector<bool>());
    }
    template <class T> void Read(std::vector<T>& list)
    {
        int32_t count = 0;
        from.Read(count);
        list.clear();
        // Each item is filled in place, and one with a layout brings its own length. A count of 0
        // or less gives an empty list.
        for (int32_t i = 0; i < count; ++i) Read(list.emplace_back());
    }
    void Read(std::optional<std::vector<int>>& list) { from.Read(list); }
    template <class T> void Read(Numbers<T>& numbers)
    {
        Array<int> read;
        from.Read(read);
        // Absent and empty are different: an absent array throws through Lack, while one with no
        // numbers gives an empty list.
        if (!read) return Lack(numbers);
        numbers.list.clear();
        for (int number : *read) numbers.list.push_back(T(number));
    }
    void Read(ColorIndex& color)
    {
        int32_t value = 0;
        from.Read(value);
        color = ColorIndex(value);
    }
    void Read(BoosterGlobalSettingIndex& booster) { from.Read(booster.Value); }
    void Read(Ref<Entity>& entity)
    {
        EntityData data;
        DeserializePrimitive(from, data);
        entity = EntityConverter(serializer).CreateEntity(data);
    }
    void Read(Ref<Mission>& mission)
    {
        MissionData data;
        DeserializePrimitive(from, data);
        mission = MissionConverter(serializer).CreateMission(data);
    }
    void Read(std::vector<Ref<Mission>>& missions) // with an entry for each mission that a level can have
    {
        // The explicit argument selects the list template above. A plain Read(missions) would call
        // this same overload without end.
        Read<Ref<Mission>>(missions);
        // The list grows but is never cut: with a MissionCount of 5, three missions become five
        // entries, while six stay six.
        missions.resize(std::max(missions.size(), size_t(serializer.Initializer().MissionCount())));
    }

    RecordReader& from;
    ISerializer& serializer;
    // Where the innermost open record ends. The outermost ReadRecord merely saves this first value
    // and puts it back, since no field is visited outside a record.
    int64_t end = std::numeric_limits<int64_t>::max();
};

// The templates here need the class at compile time, while Serialize and Deserialize have just a
// Parameter or a type_info. That is why they ask the table first.
struct Form
{
    static ParameterTable& Table()
    {
        // A static local is constructed at the first call, so the table is ready even if that call
        // comes during the static initialization of another object.
        static ParameterTable table;
        return table;
    }
    template <class T> static Payload Write(const T& record, ISerializer& serializer)
    {
        RecordWriter to;
        FieldWriter(to, serializer).WriteRecord(record);
        return to.TakeBytes();
    }
    template <class T> static void Read(T& record, const Payload& payload, ISerializer& serializer)
    {
        RecordReader from(*payload);
        FieldReader(from, serializer).ReadRecord(record);
    }
};

}

// What files have. They exist, and hold these bytes: new fields go to the end, and none ever leaves or changes its type.

// ---- entities and missions

RECORD(BossParameter, x, y, width, height, color, durability, direction)
RECORD(CollectColorLockParameter, x, y, width, height, Color, Durability, Order)
RECORD(CollectEntityParameter, x, y, width, height, Entity, Durability, Order)
RECORD(ColorAndGoalParameter, Color, AutoCalculated, Goal)
RECORD(ColorAndLineDirectionParameter, Color, LineDirection)
RECORD(ColorAndRectAndDurabilityParameter, x, y, width, height, color, durability)
RECORD(ColorAndRectParameter, x, y, width, height, color)
RECORD(ColorParameter, Color)
RECORD(ConveyorParameter, type, input, output, targetIndex)
RECORD(CountAndDurabilityParameter, Durability, count)
RECORD(DirectionClearParameter, x, y, width, height, Durability, Color, Direction, Order)
RECORD(DirectionParameter, direction)
RECORD(DurabilityAndActiveParameter, Durability, IsActive)
RECORD(DurabilityAndColorParameter, Durability, Color)
RECORD(DurabilityAndGroupParameter, Durability, Group)
RECORD(DurabilityAndMoveParameter, Durability, Move)
RECORD(DurabilityAndRectParameter, x, y, width, height, durability)
RECORD(DurabilityOverCountParameter, DurabilityOverCount)
RECORD(DurabilityParameter, Durability)
RECORD(DurabilityPathParameter, type, input, output, durability)
RECORD(EntityAndGoalParameter, Entity, Goal)
RECORD(EntityParameter, entity)
RECORD(GoalParameter, AutoCalculated, Goal)
RECORD(GroupAndOrderParameter, Group, Order)
RECORD(GroupParameter, Group)
RECORD(LastYParameter, LastY)
RECORD(LineDirectionParameter, LineDirection)
RECORD(MultiDirectionParameter, Directions)
RECORD(OrderParameter, Order)
RECORD(PathParameter, type, input, output)
RECORD(PhaseAndHpAndAttackParameter, phase, hp, attack)
RECORD(PortalParameter, direction, targetIndex)
RECORD(RechargeableDurabilityAndRectParameter, x, y, width, height, durability, rechargeCount)
RECORD(RectAndActiveParameter, x, y, width, height, IsActive)
RECORD(RectParameter, x, y, width, height)
RECORD(RollUpParameter, type, input, output, isBegin)
RECORD(TimeBombParameter, Color, timeCount)
RECORD_OF(ZeroParameter) { field("", Unused<int>()); }

// Having a layout, it carries its own length wherever it is nested, and can gain fields without
// shifting the record around it.
RECORD(DurabilityWithHitAvailableType, HitAvailableType, Durability)
RECORD(TurnChangeHitAvailableTypeRectParameter, x, y, width, height, currentHitAvailableType, durabilityWithType)

RECORD_OF(CreatorSelectionParameter)
{
    // Written as 0 and skipped on reading. Without this line, selected would be read from the
    // bytes of the index.
    field("index", Unused<int>());
    field("selected", record.selected);
    field("createdEntity", record.createdEntity);
}
RECORD(CreatorParameter, creatorSelections)

/// Old levels have a flag for each of six colours in place of the list.
static void ReadColors(auto& field, ColorListAndRectParameter& record)
{
    field("x", record.x);
    field("y", record.y);
    field("width", record.width);
    field("height", record.height);
    // The flags come before the indices in the bytes, so both are visited even though a record
    // needs just one of them.
    field("colors", Former<std::vector<bool>>{record.colors});
    field("colorIndices", record.colorIndices);
    if constexpr (std::remove_reference_t<decltype(field)>::IsReading)
    {
        if (record.colorIndices) return;
        // The message asks for the level to be opened in the editor, saved once and put through
        // PrepareBuild. A record saved again has its indices, as the writer refuses one without
        // them.
        Log::Error("CollectColorPiece의 colorIndices가 null입니다. 레벨을 에디터로 열어서 저장을 한 번 하고 PrepareBuild를 돌려주세요!");
        // Has to come after the fields are read. The layout with durability below counts on
        // colorIndices being set once this returns.
        record.OnDeserialize();
    }
}
RECORD_OF(ColorListAndRectParameter) { ReadColors(field, record); }
RECORD_OF(ColorListAndRectAndDurabilityParameter)
{
    ReadColors(field, record);
    // Follows everything that ReadColors visits. A field added to ReadColors would land ahead of
    // durability and shift it in existing files.
    field("durability", record.durability);
    // One true for each index, whatever the flags were: colorIndices of {1, 4} leave colors as
    // {true, true}.
    if constexpr (std::remove_reference_t<decltype(field)>::IsReading) record.colors.assign(record.colorIndices->size(), true);
}

// ---- settings

RECORD(BoosterGlobalSettingParameter, index, useCustomSetting, boosterMission, createBoosters)
RECORD(BossGlobalSettingParameter, health, spawnEvenIfNotInMission, spawnDirection, abilityInterval, abilityTargetTileCount,
       attackEntityIndex, maxAttackEntityOnScreen, moveTiles, moveInterval, directionChangeProbability)
RECORD(CascadingOption, startMove, endMove, rate)
RECORD(CascadingOptionParameter, options)
RECORD(MysteryProbability, probability)
RECORD(MysteryParameter, generatableEntities)
RECORD(ReverseGravityGlobalSettingParameter, fillLength)
RECORD_OF(ScoreParameter)
{
    // Read as an array that can be absent. If it is, the record is refused, while an empty array
    // is accepted.
    field("scores", Numbers<int>{record.scores});
    field("isAuto", record.isAuto);
}
RECORD(TimeBombGlobalSettingParameter, creationTimeCount)

RECORD(MinMax, min, max)
RECORD(CameraDetailParameter, x, y, cameraType, searchDirection, offset, missions)
RECORD(CameraParameter, cameraDetails)

RECORD_OF(DifficultyParameter)
{
    field("Hard", record.Hard);
    field("VeryHard", record.VeryHard);
    field("ExpectedFailCount", record.ExpectedFailCount);
    // Written as false and ignored on reading, so a loaded record keeps the IsTutorial it was
    // constructed with. The JSON form does carry it.
    field("IsTutorial", Unused<bool>());
}
RECORD_OF(NormalPieceGlobalSettingParameter)
{
    field("Type", Unused<int>());
    field("Probabilities", Unused<Array<int>>());
    field("IsAuto", Unused<bool>());
    // Fourth in the bytes, behind a 0, an absent array and a false that are written to hold their
    // places.
    field("ColorPriorities", Numbers<NormalPieceColorPriority>{record.ColorPriorities});
}
RECORD_OF(SpawnConditionParameter)
{
    field("creatorIndex", Unused<int>());
    field("minCount", record.minCount);
    field("maxCount", record.maxCount);
    field("generateInterval", record.generateInterval);
    field("spawnCountPerTurn", record.spawnCountPerTurn);
    field("creatorEntity", record.creatorEntity);
    field("maxRate", record.maxRate);
    field("spawnProbability", record.spawnProbability);
}

// ---- the serializer

Payload FixedRecordsSerializer::Serialize(const Parameter* value)
{
    if (!value)
    {
        Debugger::Warning("FixedRecordsSerializer: there is no record to write");
        return {};
    }
    try
    {
        return Form::Table().Write(*value, *this);
    }
    catch (const std::exception& error)
    {
        Log::Error(fmt::format("FixedRecordsSerializer.Serialize Exception Catched: {}", FullName(typeid(*value))));
        Debugger::Warning(error.what());
        // The half-written bytes are gone with the RecordWriter in Form::Write. The caller gets
        // the same empty payload as for null.
        return {};
    }
}

// The bytes of a record name no class, so originType has to be the class that wrote them. Another
// one would read the same bytes as its own fields.
std::unique_ptr<Parameter> FixedRecordsSerializer::Deserialize(const Payload& payload, const std::type_info& originType)
{
    try
    {
        return Form::Table().Read(payload, originType, *this);
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("{}: {}{}", FullName(originType), error.what(), Where()));
        // A parameter that was read halfway is not handed out, so callers have to expect nullptr.
        return nullptr;
    }
}

}
