#pragma once

#include "match3/model/CreatorDetail.h"
#include "match3/model/GlobalSetting.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/SettingParameters.h"

namespace Gildrake
{

// The settings that hold data and little more.

class CascadingGlobalSetting : public GlobalSettingWithParameter<CascadingOptionParameter>
{
    GLOBAL_SETTING(CascadingGlobalSetting)

public:
    explicit CascadingGlobalSetting(IGameInitializer& initializer) : GlobalSettingWithParameter(GlobalSettingIndex::CASCADING, initializer)
    {}
    bool Exclusive() const override { return true; }
};

class TimeBombGlobalSetting : public GlobalSettingWithParameter<TimeBombGlobalSettingParameter>
{
    GLOBAL_SETTING(TimeBombGlobalSetting)

public:
    explicit TimeBombGlobalSetting(IGameInitializer& initializer) : GlobalSettingWithParameter(GlobalSettingIndex::TIME_BOMB, initializer)
    {}
    bool Exclusive() const override { return true; }
};

class ReverseGravityGlobalSetting : public GlobalSettingWithParameter<ReverseGravityGlobalSettingParameter>
{
    GLOBAL_SETTING(ReverseGravityGlobalSetting)

public:
    explicit ReverseGravityGlobalSetting(IGameInitializer& initializer)
        : GlobalSettingWithParameter(GlobalSettingIndex::REVERSE_GRAVITY, initializer)
    {}
    bool Exclusive() const override { return true; }
};

class DifficultyGlobalSetting : public GlobalSettingWithParameter<DifficultyParameter>
{
    GLOBAL_SETTING(DifficultyGlobalSetting)

public:
    explicit DifficultyGlobalSetting(IGameInitializer& initializer)
        : GlobalSettingWithParameter(GlobalSettingIndex::DIFFICULTY, initializer)
    {}
    bool Exclusive() const override { return true; }

    float ExpectedFailCount() const { return parameter.ExpectedFailCount; }
    void SetExpectedFailCount(float count) { parameter.ExpectedFailCount = count; }
};

/// What piece spreaders spread: the first of the game's choices unless the level says otherwise.
class SpreaderGlobalSetting : public GlobalSettingWithParameter<EntityParameter>
{
    GLOBAL_SETTING(SpreaderGlobalSetting)

public:
    explicit SpreaderGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return true; }
    const std::vector<CreatorDetail>& SpreaderEntities() const;
};

/// The contents of mystery pieces, one entry for each kind that the game has.
class MysteryGlobalSetting : public GlobalSettingWithParameter<MysteryParameter>
{
    GLOBAL_SETTING(MysteryGlobalSetting)

public:
    explicit MysteryGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return true; }
    void InitializeAfterLoad(IGameController& controller) override;
};

/// The points for each star, from the level or calculated from its missions and moves.
class ScoreGlobalSetting : public GlobalSettingWithParameter<ScoreParameter>
{
    GLOBAL_SETTING(ScoreGlobalSetting)

public:
    explicit ScoreGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return true; }
    void AfterInitialize(IGameController& controller) override
    {
        if (parameter.isAuto) CalculateScore(controller);
    }

    /// The points for star 1, 2, …; 0 for a star that the level does not have.
    int GetScore(int star) const;
    virtual void CalculateScore(IGameController& controller);
    static int GetMissionScore(IGameController& controller);
};

/// The boss of the level, and the colour of the one that stands on its board.
class BossGlobalSetting : public GlobalSettingWithParameter<BossGlobalSettingParameter>
{
    GLOBAL_SETTING(BossGlobalSetting)

public:
    explicit BossGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return false; }
    void AfterInitialize(IGameController& controller) override;

    ColorIndex SpawnColor() const { return spawnColor; }

protected:
    ColorIndex spawnColor = ColorIndex::NO_COLOR;
};

}
