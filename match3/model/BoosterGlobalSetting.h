#pragma once

#include "match3/model/GlobalSetting.h"

namespace Gildrake
{

/// Tells boosters apart. The game names its own.
struct BoosterGlobalSettingIndex
{
    DESCRIBE_RECORD(BoosterGlobalSettingIndex, Value)
    int Value = 0;

    BoosterGlobalSettingIndex() = default;
    explicit BoosterGlobalSettingIndex(int value) : Value(value) {}
    bool operator==(const BoosterGlobalSettingIndex&) const = default;
};

struct BoosterGlobalSettingParameter : Parameter
{
    PARAMETER(BoosterGlobalSettingParameter, Parameter, index, useCustomSetting, boosterMission, createBoosters)
    BoosterGlobalSettingIndex index;
    bool useCustomSetting = false;
    Ref<Mission> boosterMission; // a prototype
    std::vector<Ref<Entity>> createBoosters;

    BoosterGlobalSettingParameter();
    BoosterGlobalSettingParameter(const BoosterGlobalSettingParameter& other);
    BoosterGlobalSettingParameter& operator=(const BoosterGlobalSettingParameter& other);
    ~BoosterGlobalSettingParameter() override;
};

/// A character's booster: what charges it, and what it then leaves on the board.
class BoosterGlobalSetting : public GlobalSettingWithParameter<BoosterGlobalSettingParameter>
{
public:
    bool Exclusive() const override { return false; }
    bool IsEqual(const GlobalSetting* other) const override;

    /// A fresh charging mission, or null.
    virtual Ref<Mission> GetClonedMission() const;

    /// Spreads one of each of its entities; null when it has none.
    virtual Ref<Ability> GetBoosterAbility() const;

    /// Whether a collected entity charges it.
    virtual bool IsValidTarget(const Entity& collectedEntity) const;

protected:
    BoosterGlobalSetting(IGameInitializer& initializer, BoosterGlobalSettingIndex index);
};

}
