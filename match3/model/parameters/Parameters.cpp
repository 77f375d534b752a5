/*
 * Holds the code behind the parameter records: their descriptions, comparisons, serialization
 * hooks, lookups and copying. Most records need only the GetDescription that the RECORDS list
 * makes for them. The hooks bring loaded data into the form that the rest works with, such as
 * colour flags turned into indices. The camera records need more care, because they own missions:
 * copying one clones its missions, while moving one hands them over.
 */
#include "match3/model/BoosterGlobalSetting.h"
#include "match3/model/CameraParameter.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/GoalParameters.h"
#include "match3/model/parameters/GroupParameters.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

// The descriptions are made here, once, and not in every file that uses a record.
#define TABLE_OF(unused, Record) \
    const Description& Record::GetDescription() const { return DescriptionOf<Record>(); }
#define RECORDS(...) ENGINE_EACH(TABLE_OF, , __VA_ARGS__)
// A new record with a GetDescription needs its name here, or the method stays without a
// definition. Abstract bases are listed as well.
RECORDS(Parameter, ZeroParameter, AbstractRectParameter, ColorParameter, TimeBombParameter, DirectionParameter, PortalParameter,
        MultiDirectionParameter, LineDirectionParameter, ColorAndLineDirectionParameter, AbstractPathParameter, PathParameter,
        ConveyorParameter, DurabilityPathParameter, RollUpParameter, EntityParameter, EntityListParameter, CreatorSelectionParameter,
        CreatorParameter, MysteryParameter, GoalParameter, EntityAndGoalParameter, ColorAndGoalParameter, GroupParameter, OrderParameter,
        GroupAndOrderParameter, LastYParameter, AbstractDurabilityParameter, DurabilityParameter, CountAndDurabilityParameter,
        CoverParameter, DurabilityOverCountParameter, DurabilityAndActiveParameter, DurabilityAndColorParameter,
        DurabilityAndGroupParameter, DurabilityAndMoveParameter, PhaseAndHpAndAttackParameter, RectParameter, RectAndActiveParameter,
        ColorAndRectParameter, DurabilityAndRectParameter, ColorAndRectAndDurabilityParameter, RechargeableDurabilityAndRectParameter,
        BossParameter, CollectColorLockParameter, CollectEntityParameter, DirectionClearParameter, ColorListAndRectParameter,
        ColorListAndRectAndDurabilityParameter, TurnChangeHitAvailableTypeRectParameter, CascadingOptionParameter, DifficultyParameter,
        NormalPieceGlobalSettingParameter, ReverseGravityGlobalSettingParameter, ScoreParameter, SpawnConditionParameter,
        TimeBombGlobalSettingParameter, BossGlobalSettingParameter, CameraDetailParameter, CameraParameter, BoosterGlobalSettingParameter)

int Parameter::CompareTo(const Parameter& other) const { return typeid(*this) == typeid(other) ? 0 : -1; }

int AbstractDurabilityParameter::CompareTo(const Parameter& other) const
{
    const auto* durable = dynamic_cast<const AbstractDurabilityParameter*>(&other);
    // The -1 for a record without this base only says that the two differ. Asked the other way
    // round the answer is -1 too, so unlike records have no order between them.
    return durable ? Durability - durable->Durability : -1;
}

void CreatorParameter::OnSerialize()
{
    // The selections are records with hooks of their own, so the call is passed on to each.
    for (CreatorSelectionParameter& selection : creatorSelections) selection.OnSerialize();
}

void CreatorParameter::OnDeserialize()
{
    // The removal comes first, so that the loop below meets only selections that have an entity.
    // Of five selections with two null entities, three stay in their old order and removed is 2.
    const size_t removed =
        std::erase_if(creatorSelections, [](const CreatorSelectionParameter& selection) { return !selection.createdEntity.Get(); });
    Log::Say(LogLevel::Verbose, fmt::format("CreatorParameter.OnDeserialize: Remove null entity: {}", removed));
    for (CreatorSelectionParameter& selection : creatorSelections) selection.OnDeserialize();
}

std::string ColorAndGoalParameter::ToString() const
{
    return fmt::format("(ColorAndGoalParameter: {}, {}, {})", Color.ToString(), AutoCalculated ? "True" : "False", Goal);
}

std::string DurabilityAndRectParameter::ToString() const
{
    return fmt::format("(DurabilityAndRectParameter, {}, {}, {}, {}, {})", x, y, width, height, durability);
}

void ColorListAndRectParameter::OnSerialize()
{
    // Indices that are present win over the flags, even when the list is empty. This also makes a
    // second call harmless, which matters because both hooks come here.
    if (colorIndices) return;
    std::vector<int> chosen;
    // Flags 1, 0, 1, 0, 0, 1 give the indices 0, 2, 5. There must be at least six flags, since
    // at() throws on a shorter list; colorIndices is set only after the loop, so it then stays
    // absent.
    for (size_t color = 0; color < 6; ++color)
        if (colors.at(color)) chosen.push_back(int(color));
    colorIndices = std::move(chosen);
}

const DurabilityWithHitAvailableType* TurnChangeHitAvailableTypeRectParameter::Find(HitAvailableType type) const
{
    // With two entries of the same type the first one counts. The pointer goes into the vector and
    // is good only until the vector changes.
    const auto found = std::ranges::find(durabilityWithType, type, &DurabilityWithHitAvailableType::HitAvailableType);
    return found == durabilityWithType.end() ? nullptr : &*found;
}

int TurnChangeHitAvailableTypeRectParameter::GetDurability(HitAvailableType inType) const
{
    const DurabilityWithHitAvailableType* found = Find(inType);
    // A type without an entry and an entry with Durability 0 both give 0.
    return found ? found->Durability : 0;
}

// ---- the records that hold missions

CameraDetailParameter::CameraDetailParameter() = default;
// Hands the missions over without cloning them. Being noexcept, it is also what a growing
// std::vector of stages uses in place of the copy.
CameraDetailParameter::CameraDetailParameter(CameraDetailParameter&&) noexcept = default;
CameraDetailParameter::~CameraDetailParameter() = default;

// Lists its fields by hand, as the assignment below does, so a new field has to be added in both
// places or copies lose it.
CameraDetailParameter::CameraDetailParameter(const CameraDetailParameter& other)
    : Parameter(other), initialX(other.initialX), initialY(other.initialY), x(other.x), y(other.y), cameraType(other.cameraType),
      searchDirection(other.searchDirection), offset(other.offset)
{
    // Each copy gets missions of its own, so progress in one level doesn't show in another. A null
    // mission stays null and keeps its place in the list.
    for (const Ref<Mission>& mission : other.missions) missions.push_back(mission.Get() ? mission->Clone() : nullptr);
}

// Takes its argument by value: the cloning, which may fail, is over before the first field
// changes, and assigning a record to itself works too.
CameraDetailParameter& CameraDetailParameter::operator=(CameraDetailParameter other) noexcept
{
    initialX = other.initialX;
    initialY = other.initialY;
    x = other.x;
    y = other.y;
    cameraType = other.cameraType;
    searchDirection = other.searchDirection;
    offset = other.offset;
    missions = std::move(other.missions);
    return *this;
}

BoosterGlobalSettingParameter::BoosterGlobalSettingParameter() = default;
BoosterGlobalSettingParameter::BoosterGlobalSettingParameter(const BoosterGlobalSettingParameter& other) = default;
BoosterGlobalSettingParameter& BoosterGlobalSettingParameter::operator=(const BoosterGlobalSettingParameter& other) = default;
BoosterGlobalSettingParameter::~BoosterGlobalSettingParameter() = default;

}
