#pragma once

#include "game/rules/definition/CustomMissions.h"
#include "match3/model/BoosterGlobalSetting.h"

/// The gauge of a level's character: a mission that counts down, and begins anew after each throw.
class CharacterBoosterController : public Object
{
public:
    /// Tunes the setting to the level's moves, unless the level has one of its own.
    CharacterBoosterController(Gildrake::IPlayGameController& playController, Gildrake::BoosterGlobalSetting& setting);

    const Gildrake::BoosterGlobalSetting& Setting() const { return *boosterGlobalSetting; }
    Ptr<Gildrake::DestroyEntityMission> Mission() const { return currentBoosterMission; } // a level's own may have none
    int RemainCount() const;

    void ResetBoosterMission();
    void Restore(int remainCount); // of a gauge that is still full
    bool CanUseCharacterBooster() const { return currentBoosterMission && RemainCount() < 1; }

    bool OnDestroyEntity(const Gildrake::Entity& entity); // whether he collects it

private:
    void TuneGoal();
    void TryAddBooster();

    Weak<Gildrake::IPlayGameController> playController;
    Ref<Gildrake::BoosterGlobalSetting> boosterGlobalSetting;
    Ref<Gildrake::DestroyEntityMission> currentBoosterMission;
};
