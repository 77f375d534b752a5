/*
 * Runs the chosen character through one level, with his state kept in the current game data.
 * Setting up the level's boosters calls SetBoosterSetting, and Initialize then builds the
 * controller that counts pieces. Destroyed pieces go to OnDestroyEntity; AddBooster hands a full
 * gauge's boosters to the after-move step, and OnUseBooster throws them and starts the gauge
 * again. OnLevelClear drops the controller, after which the calls that need one do nothing. Code
 * that waits compares the controller before and after, since a new level may have replaced it.
 */
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/characters/CharacterBooster.h"
#include "game/boosters/characters/CharacterBoosterController.h"
#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/LevelRecords.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "platform/ads/ContinueVideoGuide.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using AnimationType = CharacterAnimationHandler::AnimationType;

namespace
{

// One set for each game. The view and the step are held weakly, so both can vanish while this
// state lives on, and each use tests them first.
struct CompanionInLevel
{
    int createdBoosterCount = 0, collectedMissionBlockCount = 0, maxMissionGoal = 0;
    // True from AddBooster until the boosters are thrown or the step is over.
    bool waitingBoosterStep = false;
    // Filled by OnRecoverController and used up by the next Initialize.
    std::optional<CharacterBoosterGameSaveData> recovered;
    Ref<BoosterGlobalSetting> setting;
    Ref<CharacterBoosterController> controller;
    Weak<CustomCheckCharacterBoosterStep> step;
    Weak<CharacterBoosterHandler> view;
};
// Ask again after each co_await instead of keeping the reference, because the current game may
// have changed by then.
CompanionInLevel& CompanionNow() { return CurrentGameData::Part<CompanionInLevel>(); }

}

static const ListEntry learnsWhoIsThere(CustomBoosterGlobalSetting::Initialized, 10, CharacterBoosterHelper::SetBoosterSetting);

static const ListEntry countsMasterClears(LevelRecords::Ended, LevelRecords::Phase::Reports,
                                          [](const GameEndResult& result, auto) { CharacterBoosterHelper::OnEndGame(result); });

// ---- the start

void CharacterBoosterHelper::SetBoosterSetting(BoosterGlobalSetting& setting)
{
    // Called once for each setting, and it keeps the one that matches the selection. SelectBooster
    // must therefore come before the settings are initialised; a later choice does not change this
    // level's character.
    if (setting.parameter.index == selectedBoosterIndex) CompanionNow().setting = Ref<BoosterGlobalSetting>(&setting);
}

void CharacterBoosterHelper::Initialize(IPlayGameController& playController)
{
    CompanionInLevel& now = CompanionNow();
    // Copied out before the assignment below, which clears everything but the view. A second
    // Initialize thus cannot reuse an old setting or an old save.
    const Ref<BoosterGlobalSetting> setting = now.setting;
    const std::optional<CharacterBoosterGameSaveData> saved = now.recovered;
    now = {.view = now.view};
    if (saved)
    {
        now.createdBoosterCount = saved->createdBoosterCount;
        now.collectedMissionBlockCount = saved->collectedMissionBlockCount;
    }

    // Leaving here, or at a return before the controller is made, gives a level without a
    // companion: IsActivated is false and SetView loads the default figure.
    if (!Assertion::Check(bool(setting), "(CharacterBoosterHelper.Initialize) controller is null or CurrentBoosterSetting is null")) return;
    // The lock counts on the map alone; in other modes a character may help before he is unlocked.
    if (CurrentGameData::Kind().isOfTheMap && !IsUnlock(setting->parameter.index, CurrentGameData::LevelIndex())) return;
    now.step = FindAfterMoveStep<CustomCheckCharacterBoosterStep>(playController);
    if (!now.step) return;
    {
        // The inner block ends the measured time right after the controller is built.
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CharacterBoosterController.Initialize");
        now.controller = New<CharacterBoosterController>(playController, *setting);
    }
    // Read before Restore, while the whole mission still remains. With a goal of 20 and 5 pieces
    // left in the save, the gauge can then show 15 of 20; read afterwards, the goal itself would
    // be 5.
    now.maxMissionGoal = now.controller->RemainCount();
    if (!saved || saved->maxMissionGoal < 1) return; // without a mission nothing was left of it, and that earns no booster
    now.controller->Restore(saved->currentRemainedMissionCount);
    // The save does not record that boosters were waiting, so a gauge saved as full hands them
    // over again here. Otherwise the earned throw would be lost.
    if (now.controller->CanUseCharacterBooster()) AddBooster();
}

CharacterBoosterGameSaveData CharacterBoosterHelper::SaveData()
{
    // Without a controller both the remaining count and the goal can be 0, and a goal below 1 is
    // what makes Initialize skip the restoring.
    return {CompanionNow().createdBoosterCount, CompanionNow().collectedMissionBlockCount, selectedBoosterIndex.Value,
            CurrentRemainedMissionCount(), CompanionNow().maxMissionGoal};
}

void CharacterBoosterHelper::OnRecoverController(const CharacterBoosterGameSaveData& saved)
{
    const CharacterIndex character(saved.selectedBoosterIndex);
    // An index that is no character drops the whole save and keeps the present selection. IsUnlock
    // would not stop it, since -1 lies below every level.
    if (GetUnlockLevel(character) < 0) return;
    SelectBooster(character);
    CharacterBoosterGameSaveData& recovered = CompanionNow().recovered.emplace(saved);
    // Keeps a damaged save from bringing negative counts, or counts so large that the later
    // increments overflow.
    for (int* count : {&recovered.createdBoosterCount, &recovered.collectedMissionBlockCount}) *count = std::clamp(*count, 0, 1'000'000);
}

// ---- the gauge

int CharacterBoosterHelper::CreatedBoosterCount() { return CompanionNow().createdBoosterCount; }
int CharacterBoosterHelper::CollectedMissionBlockCount() { return CompanionNow().collectedMissionBlockCount; }
int CharacterBoosterHelper::MaxMissionGoal() { return CompanionNow().maxMissionGoal; }
bool CharacterBoosterHelper::NeedCheck() { return CompanionNow().waitingBoosterStep; }
void CharacterBoosterHelper::OnAfterBoosterStep() { CompanionNow().waitingBoosterStep = false; }
bool CharacterBoosterHelper::IsActivated() { return bool(CompanionNow().controller); }
int CharacterBoosterHelper::CurrentRemainedMissionCount()
{
    // The 0 stands both for a full gauge and for no companion, so a caller who cares must look at
    // the controller as well.
    return CompanionNow().controller ? CompanionNow().controller->RemainCount() : 0;
}

bool CharacterBoosterHelper::IsBoosterMission(const Entity& entity)
{
    const Entity* const wanted =
        CompanionNow().controller && CompanionNow().controller->Mission() ? CompanionNow().controller->Mission()->MissionEntity() : nullptr;
    // With no mission to compare, no piece counts as his.
    return wanted && entity.IsValidMission(nullptr, *wanted);
}

void CharacterBoosterHelper::OnDestroyEntity(const Entity& entity)
{
    // The controller decides whether the piece counts, and the total grows only when it says yes.
    // Unlike the gauge, this total is not reset by a throw.
    if (CompanionNow().controller && CompanionNow().controller->OnDestroyEntity(entity)) ++CompanionNow().collectedMissionBlockCount;
}

/// Where somebody sees him, he throws one set before he gets the next.
void CharacterBoosterHelper::AddBooster()
{
    // Without a view the waiting flag does not hold anything back, so several full gauges in one
    // move can each hand over a set.
    if (!CompanionNow().controller || (CompanionNow().view && CompanionNow().waitingBoosterStep)) return;
    Q7NLogger::Log("CharacterBoosterHelper.AddBooster {0}", selectedBoosterIndex.Value);
    if (CompanionNow().step) CompanionNow().step->AddBooster(CompanionNow().controller->Setting().parameter.createBoosters);
    CompanionNow().waitingBoosterStep = true;
}

Task<> CharacterBoosterHelper::OnUseBooster(IPlayGameController& playController)
{
    Q7NLogger::Log("CharacterBoosterHelper.OnUseBooster");
    // Kept to recognise the level after the wait, and to keep reading the same setting.
    const Ref<CharacterBoosterController> thrower = CompanionNow().controller;
    if (thrower)
        for (const Ref<Entity>& booster : thrower->Setting().parameter.createBoosters) CustomBoosterCreator::Tell(playController, *booster);
    if (CompanionNow().view)
    {
        // Input stays locked until this block ends, so the player cannot act during the throw.
        const Q7NModule::Core::ScreenLock lock;
        // Without his movement the boosters come all the same.
        co_await NameFailure("CharacterBoosterHelper.OnUseBooster : ", CompanionNow().view->AnimateUseBooster());
    }
    // Everything below changes the current level's state, so a throw from an earlier level must
    // not reach it.
    if (CompanionNow().controller != thrower) co_return; // another level has begun meanwhile
    ++CompanionNow().createdBoosterCount;
    // Starts the next gauge. Clearing the flag afterwards lets AddBooster accept another set.
    if (CompanionNow().controller) CompanionNow().controller->ResetBoosterMission();
    CompanionNow().waitingBoosterStep = false;
}

// ---- his figure

void CharacterBoosterHelper::SetView(CharacterBoosterHandler& handler)
{
    // Initialize must have run before, as the controller decides between gauge and default figure.
    // The view survives a later Initialize, but it is not loaded again by it.
    CompanionNow().view = &handler;
    companion = CompanionNow().controller ? CompanionNow().controller->Setting().parameter.index : CharacterIndex(0);
    if (CompanionNow().controller)
        handler.LoadBySetting(CompanionNow().controller->Setting(), CurrentRemainedMissionCount(), CompanionNow().maxMissionGoal);
    else handler.LoadDefault();
}

void CharacterBoosterHelper::UpdateView()
{
    if (!CompanionNow().view || !CompanionNow().controller) return;
    const int remainCount = CurrentRemainedMissionCount();
    CompanionNow().view->UpdateGauge(remainCount, true);
    // Nearly full means 1 to 3 pieces left. At 0 the gauge is full and the throw is due, so he
    // does not get ready again.
    if (remainCount >= 1 && remainCount <= 3) CompanionNow().view->SetAnimation(AnimationType::Ready);
}

void CharacterBoosterHelper::OnChangeAllowedMove(int remainMove, const IPlayGameController& playController)
{
    if (!CompanionNow().view) return;
    // A nearly full gauge goes before the count of moves: with 3 pieces and 2 moves left he gets
    // ready. Here 0 is included, unlike in UpdateView, and the mission is tested because a count
    // of 0 could also mean that there is none.
    if (CompanionNow().controller && CompanionNow().controller->Mission() && CurrentRemainedMissionCount() < 4)
        CompanionNow().view->SetAnimation(AnimationType::Ready);
    else if (playController.GetCurrentStateIndex() == GameStateIndex::FAIL && remainMove >= 1)
        CompanionNow().view->SetAnimation(remainMove >= 5 ? AnimationType::Last5Move : AnimationType::Count);
}

void CharacterBoosterHelper::OnMergeSpecial()
{
    if (CompanionNow().view) CompanionNow().view->SetAnimation(AnimationType::Special);
}

void CharacterBoosterHelper::OnGameFail()
{
    if (CompanionNow().view) CompanionNow().view->SetAnimation(AnimationType::Fail);
}

void CharacterBoosterHelper::OnStartTutorial()
{
    if (CompanionNow().view) CompanionNow().view->OnStartTutorial();
}

void CharacterBoosterHelper::OnEndTutorial()
{
    if (CompanionNow().view) CompanionNow().view->OnEndTutorial();
}

Ptr<Node> CharacterBoosterHelper::GetMissionGoalTransform()
{
    // Null without a view, so a caller needs another target for the flying pieces.
    return CompanionNow().view ? CompanionNow().view->GetMissionGoalTransform() : nullptr;
}
Ptr<Node> CharacterBoosterHelper::GetThrowStartTransform()
{
    return CompanionNow().view ? CompanionNow().view->GetThrowStartTransform() : nullptr;
}

// ---- the end

Task<> CharacterBoosterHelper::OnLevelClear(bool isGreat)
{
    Q7NLogger::Log("CharacterBoosterHelper.OnLevelClear");
    // Remembered so that the clean-up at the end touches this level and not one that began during
    // the animation.
    const Ref<CharacterBoosterController> winner = CompanionNow().controller;
    if (const Ref<CharacterBoosterHandler> dancer(CompanionNow().view.IfAlive()); dancer && !isGreat) co_await dancer->AnimateCheer();
    else if (dancer)
    {
        dancer->SetCharacterFront();
        {
            // Covers the dance alone. The short cheer above leaves the input free.
            const Q7NModule::Core::ScreenMultiLock lock;
            co_await dancer->AnimateClear();
        }
        // Asked again, because the figure may have gone during the wait.
        if (dancer)
        {
            dancer->SetCharacterOrigin();
            dancer->SetAnimation(AnimationType::Appear);
        }
    }
    if (CompanionNow().controller != winner) co_return; // another level has begun meanwhile
    // The counts stay as they are, so SendClearLog can still report the throws and collected
    // pieces after this. CurrentRemainedMissionCount gives 0 from here on.
    CompanionNow().controller = nullptr;
    CompanionNow().view = nullptr;
}

void CharacterBoosterHelper::SendClearLog(const GameEndResult& result, const IPlayGameController& playController)
{
    const GameEndReason reason = result.endReason;
    const bool isLost = reason == GameEndReason::MOVE || reason == GameEndReason::TIME_BOMB;
    // A win is 1, running out of moves or a time bomb is 0, a cancel is -1, and any other reason
    // is -2.
    const int code = reason == GameEndReason::WIN ? 1 : isLost ? 0 : reason == GameEndReason::CANCEL ? -1 : -2;
    LogHelper::SendCustomLog("Character_Booster", {code, LogHelper::GetStageName(*result.playPageParam, playController), result.remainMove,
                                                   selectedBoosterIndex.Value + 1, CompanionNow().createdBoosterCount,
                                                   CompanionNow().collectedMissionBlockCount});
}

static bool IsLevelOfAMaster(const GameEndResult& result)
{
    // The failure and continue logs share this test, so both cover the same levels.
    return EventStanding::IsMaster && LevelKind::Of(result.playPageParam->LevelPlayMode).isOfTheMap;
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
    // Counts wins in any mode, but only with Rainbow; a win with somebody else adds nothing.
    if (result.endReason == GameEndReason::WIN && selectedBoosterIndex == CustomCharacterBoosterIndex::Rainbow)
        CharacterBoosterData::SetMasterClearCount(CharacterBoosterData::MasterClearCount() + 1);
    // Must stay ahead of the reset below, so the log carries the row that has just ended. After
    // four wins and a loss on the map it sends 4, and then the count becomes 0.
    if (result.endReason != GameEndReason::WIN && IsLevelOfAMaster(result))
        LogHelper::SendCustomLog("master_fail", {result.playPageParam->oneBasedLevelIndex, CharacterBoosterData::MasterClearCount(),
                                                 EventStanding::WinStreakCountAfterActivated, selectedBoosterIndex.Value + 1});
    // A loss outside the map does not break the row.
    if (!result.IsCleared() && LevelKind::Of(result.playPageParam->LevelPlayMode).isOfTheMap) CharacterBoosterData::SetMasterClearCount(0);
}
