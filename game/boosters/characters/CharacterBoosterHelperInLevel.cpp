#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/boosters/characters/CharacterBooster.h"
#include "game/boosters/characters/CharacterBoosterController.h"
#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "platform/ads/ContinueVideoGuide.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using AnimationType = CharacterAnimationHandler::AnimationType;

[[clang::no_destroy]] Ref<BoosterGlobalSetting> CharacterBoosterHelper::currentBoosterSetting;
[[clang::no_destroy]] Ref<CharacterBoosterController> CharacterBoosterHelper::controller;
[[clang::no_destroy]] Weak<CustomCheckCharacterBoosterStep> CharacterBoosterHelper::step;
[[clang::no_destroy]] Weak<CharacterBoosterHandler> CharacterBoosterHelper::view;

static const ListEntry learnsWhoIsThere(CustomBoosterGlobalSetting::Initialized, 10, CharacterBoosterHelper::SetBoosterSetting);

static const ListEntry countsMasterClears(LevelRecords::Ended, 10,
                                          [](const GameEndResult& result, auto) { CharacterBoosterHelper::OnEndGame(result); });

// ---- the start

void CharacterBoosterHelper::SetBoosterSetting(BoosterGlobalSetting& setting)
{
    if (setting.parameter.index == selectedBoosterIndex) currentBoosterSetting = Ref<BoosterGlobalSetting>(&setting);
}

void CharacterBoosterHelper::Initialize(IPlayGameController& playController)
{
    const Ref<BoosterGlobalSetting> setting = std::exchange(currentBoosterSetting, nullptr);
    const std::optional<CharacterBoosterGameSaveData> saved = std::exchange(recovered, std::nullopt);
    controller = nullptr;
    waitingBoosterStep = false;
    createdBoosterCount = saved ? saved->createdBoosterCount : 0;
    collectedMissionBlockCount = saved ? saved->collectedMissionBlockCount : 0;
    maxMissionGoal = 0;

    if (!Assertion::Check(bool(setting), "CharacterBoosterHelper.Initialize: controller is null or CurrentBoosterSetting is null")) return;
    if (CurrentGameData::PlayMode == LevelPlayMode::Normal && !IsUnlock(setting->parameter.index, CurrentGameData::LevelIndex())) return;
    step = FindAfterMoveStep<CustomCheckCharacterBoosterStep>(playController);
    if (!step) return;
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CharacterBoosterController.Initialize");
        controller = New<CharacterBoosterController>(playController, *setting);
    }
    maxMissionGoal = controller->RemainCount();
    if (!saved || saved->maxMissionGoal < 1) return;
    maxMissionGoal = saved->maxMissionGoal;
    controller->Restore(saved->currentRemainedMissionCount, maxMissionGoal);
    if (controller->CanUseCharacterBooster()) AddBooster();
}

void CharacterBoosterHelper::Reset()
{
    controller = nullptr;
    view = nullptr;
    step = nullptr;
    currentBoosterSetting = nullptr;
}

CharacterBoosterGameSaveData CharacterBoosterHelper::SaveData()
{
    return {createdBoosterCount, collectedMissionBlockCount, selectedBoosterIndex.Value, CurrentRemainedMissionCount(), maxMissionGoal};
}

void CharacterBoosterHelper::OnRecoverController(const CharacterBoosterGameSaveData& saved)
{
    const CharacterIndex character(saved.selectedBoosterIndex);
    if (GetUnlockLevel(character) < 0) return;
    SelectBooster(character);
    recovered = saved;
    for (int* count : {&recovered->createdBoosterCount, &recovered->collectedMissionBlockCount}) *count = std::clamp(*count, 0, 1'000'000);
}

// ---- the gauge

bool CharacterBoosterHelper::IsActivated() { return bool(controller); }
int CharacterBoosterHelper::CurrentRemainedMissionCount() { return controller ? controller->RemainCount() : 0; }

bool CharacterBoosterHelper::IsBoosterMission(const Entity& entity)
{
    const Entity* const wanted = controller && controller->Mission() ? controller->Mission()->MissionEntity() : nullptr;
    return wanted && entity.IsValidMission(nullptr, *wanted);
}

void CharacterBoosterHelper::OnDestroyEntity(const Entity& entity)
{
    if (controller && controller->OnDestroyEntity(entity)) ++collectedMissionBlockCount;
}

void CharacterBoosterHelper::AddBooster()
{
    if (waitingBoosterStep || !controller) return;
    Q7NLogger::Log("CharacterBoosterHelper.AddBooster {0}", selectedBoosterIndex.Value);
    if (step) step->AddBooster(controller->Setting().parameter.createBoosters);
    waitingBoosterStep = true;
}

Task<> CharacterBoosterHelper::OnUseBooster()
{
    Q7NLogger::Log("CharacterBoosterHelper.OnUseBooster");
    const Ref<CharacterBoosterController> thrower = controller;
    if (view)
    {
        const Q7NModule::Core::ScreenLock lock;
        co_await view->AnimateUseBooster();
    }
    if (controller != thrower) co_return; // another level has begun meanwhile
    ++createdBoosterCount;
    if (controller) controller->ResetBoosterMission();
    waitingBoosterStep = false;
}

// ---- his figure

void CharacterBoosterHelper::SetView(CharacterBoosterHandler& handler)
{
    view = &handler;
    companion = controller ? controller->Setting().parameter.index : CharacterIndex(0);
    if (controller) handler.LoadBySetting(controller->Setting(), CurrentRemainedMissionCount(), maxMissionGoal);
    else handler.LoadDefault();
}

void CharacterBoosterHelper::UpdateView()
{
    if (!view || !controller) return;
    const int remainCount = CurrentRemainedMissionCount();
    view->UpdateGauge(remainCount, true);
    if (remainCount >= 1 && remainCount <= 3) view->SetAnimation(AnimationType::Ready);
}

void CharacterBoosterHelper::OnChangeAllowedMove(int remainMove, const IPlayGameController& playController)
{
    if (!view) return;
    if (controller && controller->Mission() && CurrentRemainedMissionCount() < 4) view->SetAnimation(AnimationType::Ready);
    else if (playController.GetCurrentStateIndex() == GameStateIndex::FAIL && remainMove >= 1)
        view->SetAnimation(remainMove >= 5 ? AnimationType::Last5Move : AnimationType::Count);
}

void CharacterBoosterHelper::OnMergeSpecial()
{
    if (view) view->SetAnimation(AnimationType::Special);
}

void CharacterBoosterHelper::OnGameFail()
{
    if (view) view->SetAnimation(AnimationType::Fail);
}

void CharacterBoosterHelper::OnStartTutorial()
{
    if (view) view->OnStartTutorial();
}

void CharacterBoosterHelper::OnEndTutorial()
{
    if (view) view->OnEndTutorial();
}

Ptr<Node> CharacterBoosterHelper::GetMissionGoalTransform() { return view ? view->GetMissionGoalTransform() : nullptr; }
Ptr<Node> CharacterBoosterHelper::GetThrowStartTransform() { return view ? view->GetThrowStartTransform() : nullptr; }

// ---- the end

Task<> CharacterBoosterHelper::OnLevelClear()
{
    Q7NLogger::Log("CharacterBoosterHelper.OnLevelClear");
    const Ref<CharacterBoosterController> winner = controller;
    if (const Ref<CharacterBoosterHandler> dancer(view.Get()); dancer)
    {
        dancer->SetCharacterFront();
        {
            const Q7NModule::Core::ScreenMultiLock lock;
            co_await dancer->AnimateClear();
        }
        if (dancer)
        {
            dancer->SetCharacterOrigin();
            dancer->SetAnimation(AnimationType::Appear);
        }
    }
    if (controller == winner) Reset();
}

void CharacterBoosterHelper::SendClearLog(const GameEndResult& result, const IPlayGameController& playController)
{
    const GameEndReason reason = result.endReason;
    const bool isLost = reason == GameEndReason::MOVE || reason == GameEndReason::TIME_BOMB;
    const int code = reason == GameEndReason::WIN ? 1 : isLost ? 0 : reason == GameEndReason::CANCEL ? -1 : -2;
    LogHelper::SendCustomLog("Character_Booster", {code, LogHelper::GetStageName(*result.playPageParam, playController), result.remainMove,
                                                   selectedBoosterIndex.Value + 1, createdBoosterCount, collectedMissionBlockCount});
}

static bool IsLevelOfAMaster(const GameEndResult& result)
{
    return EventStanding::IsMaster && result.playPageParam->LevelPlayMode == LevelPlayMode::Normal;
}

void CharacterBoosterHelper::SendContinueLog(const GameEndResult& result, bool successContinue, std::string_view postfix)
{
    Guard([&]
    {
        if (!IsLevelOfAMaster(result)) return;
        LogHelper::SendCustomLog("master_continue",
                                 {result.playPageParam->oneBasedLevelIndex, successContinue ? "1" : "0", postfix,
                                  Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide::ContinuePopupEnterCountOnThisPlay(),
                                  selectedBoosterIndex.Value + 1});
    });
}

void CharacterBoosterHelper::OnEndGame(const GameEndResult& result)
{
    Q7NLogger::Log("CharacterBoosterHelper.OnEndGame");
    if (result.endReason == GameEndReason::WIN && selectedBoosterIndex == CustomCharacterBoosterIndex::Rainbow)
        CharacterBoosterData::SetMasterClearCount(CharacterBoosterData::MasterClearCount() + 1);
    if (result.endReason != GameEndReason::WIN && IsLevelOfAMaster(result))
        LogHelper::SendCustomLog("master_fail", {result.playPageParam->oneBasedLevelIndex, CharacterBoosterData::MasterClearCount(),
                                                 EventStanding::WinStreakCountAfterActivated, selectedBoosterIndex.Value + 1});
}
