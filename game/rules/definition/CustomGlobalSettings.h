#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "match3/model/BoosterGlobalSetting.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/SpawnPieceGlobalSetting.h"

namespace Custom
{

struct CustomCharacterBoosterIndex
{
    static inline const BoosterGlobalSettingIndex Red{0}, Yellow{1}, Blue{2}, Green{3}, Rainbow{4};

    static constexpr int MaxIndex = 2; // of those that chance may pick
    static BoosterGlobalSettingIndex GetRandomIndex();
};

/// What charges the booster of a character, and the pieces that he then throws on the board.
class CustomBoosterGlobalSetting : public BoosterGlobalSetting
{
public:
    static inline OrderedList<void(BoosterGlobalSetting&)> Initialized; // of a level's characters

    /// Fresh settings of all characters, which each level begins with.
    static std::vector<Ref<CustomBoosterGlobalSetting>> OfAll(IGameInitializer& game);

    /// That of this character; null when there is no such character.
    static Ref<CustomBoosterGlobalSetting> GetDefault(BoosterGlobalSettingIndex index);

    void AfterInitialize(IGameController& gameController) override;

protected:
    CustomBoosterGlobalSetting(IGameInitializer& initializer, BoosterGlobalSettingIndex index, Ref<Entity> missionEntity,
                               int basicGoalCount, std::vector<Ref<Entity>> createBoosters);
};

class CustomRedBoosterGlobalSetting : public CustomBoosterGlobalSetting
{
    GLOBAL_SETTING(CustomRedBoosterGlobalSetting)

public:
    static constexpr int BasicGoalCount = 25;
    explicit CustomRedBoosterGlobalSetting(IGameInitializer& initializer);
};

class CustomYellowBoosterGlobalSetting : public CustomBoosterGlobalSetting
{
    GLOBAL_SETTING(CustomYellowBoosterGlobalSetting)

public:
    static constexpr int BasicGoalCount = 50;
    explicit CustomYellowBoosterGlobalSetting(IGameInitializer& initializer);
};

class CustomBlueBoosterGlobalSetting : public CustomBoosterGlobalSetting
{
    GLOBAL_SETTING(CustomBlueBoosterGlobalSetting)

public:
    static constexpr int BasicGoalCount = 30;
    explicit CustomBlueBoosterGlobalSetting(IGameInitializer& initializer);
};

class CustomGreenBoosterGlobalSetting : public CustomBoosterGlobalSetting
{
    GLOBAL_SETTING(CustomGreenBoosterGlobalSetting)

public:
    static constexpr int BasicGoalCount = 25;
    explicit CustomGreenBoosterGlobalSetting(IGameInitializer& initializer);
};

/// Is charged by every special piece. The game's templates must be there when it is made.
class CustomRainbowBoosterGlobalSetting : public CustomBoosterGlobalSetting
{
    GLOBAL_SETTING(CustomRainbowBoosterGlobalSetting)

public:
    static constexpr int BasicGoalCount = 10;
    explicit CustomRainbowBoosterGlobalSetting(IGameInitializer& initializer);
    bool IsValidTarget(const Entity& collectedEntity) const override;

private:
    std::vector<Ref<Entity>> missionEntities;
};

class CustomNormalPieceGlobalSetting : public NormalPieceGlobalSetting
{
    GLOBAL_SETTING(CustomNormalPieceGlobalSetting)

public:
    using NormalPieceGlobalSetting::NormalPieceGlobalSetting;
};

/// Makes no more than the missions need, but for locks that collect the pieces.
class CustomSpawnPieceGlobalSetting : public SpawnPieceGlobalSetting
{
    GLOBAL_SETTING(CustomSpawnPieceGlobalSetting)

public:
    using SpawnPieceGlobalSetting::SpawnPieceGlobalSetting;
    bool CanSpawn(IPlayGameController& controller) override;

    /// What the locks for such an entity still have to collect, and how many of it stand in them already.
    int GetRemainCountOfEntityCollector(const IPlayGameController& controller, const Entity& createEntity) const;
    int GetEntityCountInCollector(const IPlayGameController& controller, const Entity& createEntity) const;
};

/// Treasures come one by one as long as a mission lacks some on the board, each of the kind that is lacking most.
class CustomTreasureSpawnGlobalSetting : public SpawnPieceGlobalSetting
{
    GLOBAL_SETTING(CustomTreasureSpawnGlobalSetting)

public:
    explicit CustomTreasureSpawnGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return false; }
    bool CanSpawn(IPlayGameController& controller) override;
    Ref<Entity> Spawn(IPlayGameController& controller) override;

protected:
    /// The tiles that hold one.
    int GetEntityCount(IPlayGameController& controller, const Entity& entity) const override;

private:
    /// The mission for treasures that lacks most on the board, the first of several; null without one.
    const Mission* FindMostLacking(IPlayGameController& controller, int& lacking) const;
};

}
