/*
 * Declares the data that levels keep for entities, settings and missions, as value records derived
 * from Parameter. The fields in a record's PARAMETER list are those that level files hold, so a
 * new field must be added there as well as declared. An owner built on WithParameter keeps one
 * record by value and accepts another through a dynamic_cast, which makes the inheritance between
 * records part of their behaviour. Code that needs just a goal or a comparable durability goes
 * through IGoal or AbstractDurabilityParameter instead of the concrete class.
 */
#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

/// The records of entities, settings and missions. Entities in them are prototypes: they are copied before they are used.

// ---- colours, directions, paths

struct ColorParameter : Parameter
{
    PARAMETER(ColorParameter, Parameter, Color)
    ColorIndex Color;
};

// An owner of a ColorParameter also accepts this record and keeps its Color alone. The other way
// round the cast in WithParameter::SetParameter fails, and both fields go back to their first
// values.
struct TimeBombParameter : ColorParameter
{
    PARAMETER(TimeBombParameter, ColorParameter, timeCount)
    int timeCount = 0;                                   // moves until it explodes
};

struct DirectionParameter : Parameter
{
    PARAMETER(DirectionParameter, Parameter, direction)
    Direction direction = Direction::DOWN;
};

struct PortalParameter : DirectionParameter
{
    PARAMETER(PortalParameter, DirectionParameter, targetIndex)
    int targetIndex = 0;
};

struct MultiDirectionParameter : Parameter
{
    PARAMETER(MultiDirectionParameter, Parameter, Directions)
    std::vector<Direction> Directions;
};

// The field bears the name of its type and hides it inside the record. Its first value is 0, which
// is HORIZONTAL, not RANDOM or ALL.
struct LineDirectionParameter : Parameter
{
    PARAMETER(LineDirectionParameter, Parameter, LineDirection)
    LineDirection LineDirection{};
};

struct ColorAndLineDirectionParameter : Parameter
{
    PARAMETER(ColorAndLineDirectionParameter, Parameter, Color, LineDirection)
    ColorIndex Color;
    LineDirection LineDirection{};
};

// Input is the side towards the tile before, output the side towards the next one. Two neighbours
// join when the output of one is opposite to the input of the other, so a piece that runs straight
// down has its input UP and its output DOWN.
struct AbstractPathParameter : Parameter
{
    // The first values make a BEGIN, not NONE, which is -1: a record that nobody filled in already
    // counts as the start of a path.
    PARAMETER(AbstractPathParameter, Parameter, type, input, output)
    PathType type = PathType::BEGIN;
    Direction input = Direction::DOWN, output = Direction::DOWN;
};

// Adds no field, but is a class of its own, so that a cast tells it from the records of conveyors
// and other paths.
struct PathParameter : AbstractPathParameter
{
    PARAMETER(PathParameter, AbstractPathParameter)
};

struct ConveyorParameter : AbstractPathParameter
{
    PARAMETER(ConveyorParameter, AbstractPathParameter, targetIndex)
    int targetIndex = 0;
};

struct DurabilityPathParameter : AbstractPathParameter
{
    PARAMETER(DurabilityPathParameter, AbstractPathParameter, durability)
    int durability = 0;
};

// The flag is stored beside the type, and nothing in the record ties the two together: code that
// changes one has to think of the other.
struct RollUpParameter : AbstractPathParameter
{
    PARAMETER(RollUpParameter, AbstractPathParameter, isBegin)
    bool isBegin = false;
};

// ---- entities that stand for others

struct EntityParameter : Parameter
{
    PARAMETER(EntityParameter, Parameter, entity)
    Ref<Entity> entity;
};

struct EntityListParameter : Parameter
{
    PARAMETER(EntityListParameter, Parameter, Entities)
    std::vector<Ref<Entity>> Entities;
};

/// One kind that a creator can make, and whether it does.
struct CreatorSelectionParameter : Parameter
{
    PARAMETER(CreatorSelectionParameter, Parameter, selected, createdEntity)
    bool selected = false;
    Ref<Entity> createdEntity;

    // Written out because the constructor below suppresses the implicit one, and without it a
    // selection could not be made first and filled in afterwards.
    CreatorSelectionParameter() = default;
    // In the initializers the name in brackets means the argument, not the field. The fields are
    // set in the order of their declaration, so selected comes first although it is the second
    // argument.
    CreatorSelectionParameter(Ref<Entity> createdEntity, bool selected) : selected(selected), createdEntity(std::move(createdEntity)) {}
};

struct CreatorParameter : Parameter
{
    PARAMETER(CreatorParameter, Parameter, creatorSelections)
    std::vector<CreatorSelectionParameter> creatorSelections;

    // Runs before the record is written, so it can still change what reaches the level file.
    void OnSerialize() override;
    void OnDeserialize() override;                       // drops selections of kinds that are gone
};

/// A kind that may come out, and its weight.
struct MysteryProbability
{
    DESCRIBE_RECORD(MysteryProbability, entity, probability)
    Ref<Entity> entity;
    // A weight counts in relation to the others in the list: of 1 and 3, the second stands for
    // three quarters. The first value 0 gives a kind no share.
    int probability = 0;

    MysteryProbability() = default;
    MysteryProbability(Ref<Entity> entity, int probability) : entity(std::move(entity)), probability(probability) {}
};

struct MysteryParameter : Parameter
{
    PARAMETER(MysteryParameter, Parameter, generatableEntities)
    std::vector<MysteryProbability> generatableEntities;
};

// ---- goals of missions

/// Where missions find their goal, whatever else their record holds.
class IGoal
{
public:
    // Both methods return references into the record, so a caller can write the flag or a counted
    // goal back. The references are valid no longer than the record itself.
    virtual bool& AutoCalculatedGoal() = 0;              // the goal is counted on the board at load
    virtual int& GoalCount() = 0;

protected:
    // Protected and not virtual: a record cannot be deleted through an IGoal pointer, only through
    // its own class or through Parameter, whose destructor is virtual.
    ~IGoal() = default;
};

struct GoalParameter : Parameter, IGoal
{
    PARAMETER(GoalParameter, Parameter, AutoCalculated, Goal)
    bool AutoCalculated = false;
    int Goal = 0;

    bool& AutoCalculatedGoal() override { return AutoCalculated; }
    int& GoalCount() override { return Goal; }
};

struct EntityAndGoalParameter : GoalParameter
{
    // Inside this record Entity means the field, so the type is written with its namespace.
    PARAMETER(EntityAndGoalParameter, GoalParameter, Entity)
    Ref<Gildrake::Entity> Entity;
};

// Not derived from GoalParameter, though it has the same two fields. A cast to GoalParameter
// misses it; IGoal finds both.
struct ColorAndGoalParameter : Parameter, IGoal
{
    PARAMETER(ColorAndGoalParameter, Parameter, Color, AutoCalculated, Goal)
    ColorIndex Color;
    bool AutoCalculated = false;
    int Goal = 0;

    bool& AutoCalculatedGoal() override { return AutoCalculated; }
    int& GoalCount() override { return Goal; }
    std::string ToString() const;
};

// ---- groups and orders

struct GroupParameter : Parameter
{
    PARAMETER(GroupParameter, Parameter, Group)
    int Group = 0;
};

struct OrderParameter : Parameter
{
    PARAMETER(OrderParameter, Parameter, Order)
    int Order = 0;
};

struct GroupAndOrderParameter : Parameter
{
    PARAMETER(GroupAndOrderParameter, Parameter, Group, Order)
    int Group = 0, Order = 0;
};

struct LastYParameter : Parameter
{
    PARAMETER(LastYParameter, Parameter, LastY)
    int LastY = 0;
};

// ---- durability

/// Records with a durability compare by it, whatever their class.
struct AbstractDurabilityParameter : Parameter
{
    PARAMETER(AbstractDurabilityParameter, Parameter, Durability)
    int Durability = 0;

    // Replaces the comparison by class that Parameter offers. Records derived from this one
    // inherit it; a record that merely has a field named Durability does not.
    int CompareTo(const Parameter& other) const override;
};

struct DurabilityParameter : AbstractDurabilityParameter
{
    PARAMETER(DurabilityParameter, AbstractDurabilityParameter)
};

// The comparison is inherited and goes by Durability, so count has no say in it.
struct CountAndDurabilityParameter : AbstractDurabilityParameter
{
    PARAMETER(CountAndDurabilityParameter, AbstractDurabilityParameter, count)
    int count = 0;
};

struct CoverParameter : AbstractDurabilityParameter
{
    PARAMETER(CoverParameter, AbstractDurabilityParameter, isFixed)
    bool isFixed = false;
};

struct DurabilityOverCountParameter : Parameter
{
    PARAMETER(DurabilityOverCountParameter, Parameter, DurabilityOverCount)
    int DurabilityOverCount = 0;
};

// Despite its Durability this record derives straight from Parameter and compares by class: one
// with 1 and one with 5 give 0. The same holds for the records with colour, group and move below.
struct DurabilityAndActiveParameter : Parameter
{
    PARAMETER(DurabilityAndActiveParameter, Parameter, Durability, IsActive)
    int Durability = 0;
    bool IsActive = false;
};

struct DurabilityAndColorParameter : Parameter
{
    PARAMETER(DurabilityAndColorParameter, Parameter, Durability, Color)
    int Durability = 0;
    ColorIndex Color;
};

struct DurabilityAndGroupParameter : Parameter
{
    PARAMETER(DurabilityAndGroupParameter, Parameter, Durability, Group)
    int Durability = 0, Group = 0;
};

struct DurabilityAndMoveParameter : Parameter
{
    PARAMETER(DurabilityAndMoveParameter, Parameter, Durability, Move)
    int Durability = 0, Move = 0;
};

struct PhaseAndHpAndAttackParameter : Parameter
{
    PARAMETER(PhaseAndHpAndAttackParameter, Parameter, phase, hp, attack)
    int phase = 0;
    // Kept as text and empty at first, so code that calculates with them must convert them and
    // allow for an empty string.
    std::string hp, attack;
};

// ---- entities that cover a rectangle

struct RectParameter : AbstractRectParameter
{
    PARAMETER(RectParameter, AbstractRectParameter)
};

struct RectAndActiveParameter : AbstractRectParameter
{
    PARAMETER(RectAndActiveParameter, AbstractRectParameter, IsActive)
    bool IsActive = false;
};

struct ColorAndRectParameter : AbstractRectParameter
{
    PARAMETER(ColorAndRectParameter, AbstractRectParameter, color)
    ColorIndex color;
};

struct DurabilityAndRectParameter : AbstractRectParameter
{
    PARAMETER(DurabilityAndRectParameter, AbstractRectParameter, durability)
    int durability = 0;

    std::string ToString() const;
};

// Extends DurabilityAndRectParameter, so code that asks for that record finds this one too, and an
// owner of the smaller record takes all but the colour.
struct ColorAndRectAndDurabilityParameter : DurabilityAndRectParameter
{
    PARAMETER(ColorAndRectAndDurabilityParameter, DurabilityAndRectParameter, color)
    ColorIndex color;
};

struct RechargeableDurabilityAndRectParameter : AbstractRectParameter
{
    PARAMETER(RechargeableDurabilityAndRectParameter, AbstractRectParameter, durability, rechargeCount)
    int durability = 0, rechargeCount = 0;
};

struct BossParameter : AbstractRectParameter
{
    PARAMETER(BossParameter, AbstractRectParameter, color, durability, direction)
    ColorIndex color;
    int durability = 0;
    Direction direction = Direction::DOWN;
};

struct CollectColorLockParameter : AbstractRectParameter
{
    PARAMETER(CollectColorLockParameter, AbstractRectParameter, Color, Durability, Order)
    ColorIndex Color;
    int Durability = 0, Order = 0;
};

struct CollectEntityParameter : AbstractRectParameter
{
    PARAMETER(CollectEntityParameter, AbstractRectParameter, Entity, Durability, Order)
    Ref<Gildrake::Entity> Entity;
    int Durability = 0, Order = 0;
};

struct DirectionClearParameter : AbstractRectParameter
{
    PARAMETER(DirectionClearParameter, AbstractRectParameter, Durability, Color, Direction, Order)
    int Durability = 0;
    ColorIndex Color;
    // Starts at the enumerator with value 0, not at an explicit DOWN as in BossParameter.
    Direction Direction{};
    int Order = 0;
};

struct ColorListAndRectParameter : AbstractRectParameter
{
    PARAMETER(ColorListAndRectParameter, AbstractRectParameter, colors, colorIndices)
    std::vector<bool> colors;                            // a flag for each of six colours, as old levels have them
    // Optional, so that a level without this field can be told from one whose list is there but
    // empty.
    std::optional<std::vector<int>> colorIndices;        // the chosen colours

    void OnSerialize() override;
    // The same step runs after reading and before writing, so OnSerialize has to cope both with a
    // record just read, where colorIndices may be absent, and with one it has already treated. The
    // call is virtual: an override in a derived record would run here as well.
    void OnDeserialize() override { OnSerialize(); }
};

struct ColorListAndRectAndDurabilityParameter : ColorListAndRectParameter
{
    PARAMETER(ColorListAndRectAndDurabilityParameter, ColorListAndRectParameter, durability)
    int durability = 0;
};

struct DurabilityWithHitAvailableType
{
    // The field takes the name of its type; its first value 0 is neither Normal nor Splash, so an
    // entry means something only once its type is set.
    DESCRIBE_RECORD(DurabilityWithHitAvailableType, HitAvailableType, Durability)
    HitAvailableType HitAvailableType{};
    int Durability = 0;
};

struct TurnChangeHitAvailableTypeRectParameter : AbstractRectParameter
{
    PARAMETER(TurnChangeHitAvailableTypeRectParameter, AbstractRectParameter, currentHitAvailableType, durabilityWithType)
    HitAvailableType currentHitAvailableType{};
    std::vector<DurabilityWithHitAvailableType> durabilityWithType;

    /// The entry of the type in force, or null.
    DurabilityWithHitAvailableType* CurrentDurability()
    {
        // The cast is allowed because this method is not const, so the entries may be changed. The
        // pointer leads into durabilityWithType and is lost when entries are added or removed.
        return const_cast<DurabilityWithHitAvailableType*>(Find(currentHitAvailableType));
    }
    int GetDurability(HitAvailableType inType) const;

private:
    const DurabilityWithHitAvailableType* Find(HitAvailableType type) const;
};

// ---- settings of the level

struct CascadingOption
{
    DESCRIBE_RECORD(CascadingOption, startMove, endMove, rate)
    int startMove = 0, endMove = 0, rate = 0;
};

struct CascadingOptionParameter : Parameter
{
    PARAMETER(CascadingOptionParameter, Parameter, options)
    std::vector<CascadingOption> options;
};

struct DifficultyParameter : Parameter
{
    // Hard and VeryHard are separate flags, not steps of one scale, so a reader must decide which
    // to ask first.
    PARAMETER(DifficultyParameter, Parameter, Hard, VeryHard, ExpectedFailCount, IsTutorial)
    bool Hard = false, VeryHard = false;
    float ExpectedFailCount = 0;
    bool IsTutorial = false;
};

struct NormalPieceGlobalSettingParameter : Parameter
{
    // The order is that of the game's colour names. NormalPieceGlobalSetting reads an empty list
    // as LOW for all and fills up a short one with NONE.
    PARAMETER(NormalPieceGlobalSettingParameter, Parameter, ColorPriorities)
    std::vector<NormalPieceColorPriority> ColorPriorities;                                   // one for each colour
};

struct ReverseGravityGlobalSettingParameter : Parameter
{
    PARAMETER(ReverseGravityGlobalSettingParameter, Parameter, fillLength)
    int fillLength = 1;
};

struct ScoreParameter : Parameter
{
    PARAMETER(ScoreParameter, Parameter, scores, isAuto)
    std::vector<int> scores;                             // of the first star, the second, …
    bool isAuto = false;                                 // they are calculated at load
};

struct SpawnConditionParameter : Parameter
{
    PARAMETER(SpawnConditionParameter, Parameter, minCount, maxCount, generateInterval, spawnCountPerTurn, creatorEntity, maxRate,
              spawnProbability)
    int minCount = 0, maxCount = 0, generateInterval = 0, spawnCountPerTurn = 0;
    Ref<Entity> creatorEntity;
    // Both start at 1 and not at 0, unlike the counts above, so a level that leaves them out gets
    // the full value.
    float maxRate = 1, spawnProbability = 1;
};

struct TimeBombGlobalSettingParameter : Parameter
{
    PARAMETER(TimeBombGlobalSettingParameter, Parameter, creationTimeCount)
    int creationTimeCount = 0;
};

struct BossGlobalSettingParameter : Parameter
{
    PARAMETER(BossGlobalSettingParameter, Parameter, health, spawnEvenIfNotInMission, spawnDirection, abilityInterval,
              abilityTargetTileCount, attackEntityIndex, maxAttackEntityOnScreen, moveTiles, moveInterval, directionChangeProbability)
    int health = 0;
    bool spawnEvenIfNotInMission = false;
    Direction spawnDirection = Direction::DOWN;
    // directionChangeProbability is an int, while spawnProbability above is a float: a fraction
    // such as 0.5 would be cut to 0 here.
    int abilityInterval = 0, abilityTargetTileCount = 0, attackEntityIndex = 0, maxAttackEntityOnScreen = 0, moveTiles = 0,
        moveInterval = 0, directionChangeProbability = 0;
};

}
