/*
 * Keeps the gauge of a level's character and asks CharacterBoosterHelper for boosters once nothing
 * remains to collect. The constructor tunes the goal in the setting and then clones its mission;
 * destroyed entities count down the clone, so a reset can start again from the setting.
 */
#include "game/boosters/characters/CharacterBoosterController.h"

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/Define.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"

using namespace Custom;

CharacterBoosterController::CharacterBoosterController(IPlayGameController& playController, BoosterGlobalSetting& setting)
    : playController(&playController), boosterGlobalSetting(&setting)
{
    // Has to come before the reset below, which clones the mission with the goal it has by then.
    if (!setting.parameter.useCustomSetting) TuneGoal();
    std::erase(setting.parameter.createBoosters, nullptr); // of kinds that this version does not know: he throws the others
    ResetBoosterMission();
}

void CharacterBoosterController::TuneGoal()
{
    BoosterGlobalSettingParameter& parameter = boosterGlobalSetting->parameter;
    if (const Ref<CustomBoosterGlobalSetting> usual = CustomBoosterGlobalSetting::GetDefault(parameter.index))
    {
        parameter.boosterMission = usual->parameter.boosterMission;
        parameter.createBoosters = usual->parameter.createBoosters;
    }
    const int baseCount = CharacterBoosterData::DefaultSetting().BaseCount(playController->InitialAllowedMove());
    // The cast cuts off the fraction: a base of 19 times 1.5 is 28.5 and gives 28.
    const int goal = int(float(baseCount) * CharacterBoosterData::GetMultiplier(parameter.index));
    if (Define::IsEditor())
        Q7NLogger::Log("{0} 부스터의 목표가 {1}로 자동 설정됩니다.", CharacterBoosterTypeConvertExtension::ToColorString(parameter.index),
                       goal);
    if (auto* mission = dynamic_cast<DestroyEntityMission*>(parameter.boosterMission.Get())) mission->SetGoal(goal);
}

void CharacterBoosterController::ResetBoosterMission()
{
    const Ref<Gildrake::Mission> fresh = boosterGlobalSetting->GetClonedMission();
    // A mission of another type leaves this null, and the character then has no gauge.
    currentBoosterMission = Ref<DestroyEntityMission>(dynamic_cast<DestroyEntityMission*>(fresh.Get()));
}

void CharacterBoosterController::Restore(int remainCount)
{
    // Can lower the remainder but never raise it: with 18 left, 25 stays 18, 7 becomes 7 and -2
    // becomes 0.
    if (currentBoosterMission) currentBoosterMission->SetGoal(std::clamp(remainCount, 0, RemainCount()));
}

// Zero means full or no mission at all; CanUseCharacterBooster tells the two apart.
int CharacterBoosterController::RemainCount() const { return currentBoosterMission ? currentBoosterMission->parameter.GoalCount() : 0; }

bool CharacterBoosterController::OnDestroyEntity(const Entity& entity)
{
    if (!boosterGlobalSetting->IsValidTarget(entity)) return false;
    // The first test also protects the second from a null mission.
    if (RemainCount() >= 1 && currentBoosterMission->IsValid(nullptr, entity)) currentBoosterMission->SetGoal(RemainCount() - 1);
    // Asked even when nothing was counted, so a gauge that filled up in an unsuitable state gets
    // another chance with the next valid target.
    TryAddBooster();
    return true;
}

void CharacterBoosterController::TryAddBooster()
{
    if (!CanUseCharacterBooster() || !playController) return;
    switch (playController->GetCurrentStateIndex())
    {
    case GameStateIndex::SUCCESS:
    case GameStateIndex::BONUS:
    case GameStateIndex::NONE: return;
    case GameStateIndex::FAIL:
        return Q7NLogger::LogError("(CharacterBoosterController.TryAddBooster) Fail state {0}",
                                   CharacterBoosterHelper::SelectedBoosterIndex().Value);
    default: CharacterBoosterHelper::AddBooster();
    }
}
