#include "game/play/CustomPlayGameController.h"

#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "foundation/utility/GaussianRandom.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/BoosterPurchasePopup.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/Define.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/flow/tutorial/EntityGuide.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/play/CustomBonusTimeGameState.h"
#include "game/play/CustomPlayGameState.h"
#include "game/play/CustomReadyGameState.h"
#include "game/play/PlayPage.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rewards/RewardManager.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/tactics/CustomFlyawayStrategy.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/PopupUtility.h"
#include "game/views/play/ICustomPlayGameView.h"
#include "match3/model/RectExtension.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

static const AtStart install(StartStage::Earliest, []
{
    CustomGameInitializer::OwnStates = []
    { return std::vector<Ref<GameState>>{New<CustomReadyGameState>(), New<CustomPlayGameState>(), New<CustomBonusTimeGameState>()}; };
});

CustomPlayGameController::CustomPlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed)
    : PlayGameController(initializer, view, seed), shuffleCounter(New<ShuffleCounter>())
{}

CustomPlayGameController::CustomPlayGameController(const CustomPlayGameController& other)
    : IGameController(other), PlayGameController(other), param(other.param), shuffleCounter(New<ShuffleCounter>()),
      bonusCoin(other.bonusCoin), isStarted(other.isStarted), usedHammer(other.usedHammer)
{}

CustomPlayGameController::~CustomPlayGameController() = default;

Ptr<ICustomPlayGameView> CustomPlayGameController::CustomView() const { return View().As<ICustomPlayGameView>(); }
int CustomPlayGameController::ShuffleCount() const { return shuffleCounter->ShuffleCount(); }

std::string CustomPlayGameController::GetCurrentInfoString() const
{
    return fmt::format("Lv.{0}({1}) | Move:{2}/{3}", CurrentGameData::LevelIndex(), NameOf(CurrentGameData::Kind().mode), AllowedMove(),
                       InitialAllowedMove());
}

void CustomPlayGameController::OnUseBooster(BoosterType type)
{
    usedHammer |= type == BoosterType::HAMMER && CanShowHammerHint();
    usedBoosters.push_back(type);
}

int CustomPlayGameController::TimesUsed(BoosterType type) const { return int(std::ranges::count(usedBoosters, type)); }

// ---- the start

void CustomPlayGameController::StartGame()
{
    param = CurrentGameData::Level().param;
    if (View()) CheckInGameEvent(); // a board that nobody sees earns nothing
    GetSubjectManager().SubscribeSubjects(*shuffleCounter);
    StartGameAsync().Start();
}

void CustomPlayGameController::CheckInGameEvent()
{
    inGameEventController = New<InGameEventController>(*this);
    if (param.Get() && CurrentGameData::Kind().isOfTheMap) inGameEventController->AddRunningEvents();
}

Task<> CustomPlayGameController::StartGameAsync()
{
    Q7NLogger::Log("Called CustomPlayGameController.StartGameAsync");
    if (View() && !Define::IsTeqSolver() && CurrentGameData::CanShowStartAnim()) // nor does it open anything
    {
        if (const auto view = CustomView()) co_await view->ShowBeforeStart();
        if (CurrentGameData::Kind().isOfTheMap)
        {
            co_await EntityGuideController::ShowTutorialIfCan(*this);
            CheckAndShowFreeUnlockBooster();
            if (!CancellationToken().IsCancelled() && TutorialManager::CanShowTutorial(param->oneBasedLevelIndex, Tutorial::Type::PLAY))
                QueueLesson();
        }
        if (CancellationToken().IsCancelled()) co_return; // the player has left meanwhile
        PlayGameController::StartGame();
        if (const auto view = CustomView()) view->OnInitialPushedState(*this, *param);
        TryShowBoosterTutorial().Start();
    }
    else PlayGameController::StartGame();
    isStarted = true;
}

/// A level that is restored gives no lesson. So nothing is saved before the lesson is over, and who leaves during it begins anew.
void CustomPlayGameController::QueueLesson()
{
    PopupUtility::Queue<TutorialPopup>({param->oneBasedLevelIndex, Tutorial::Type::PLAY, Weak<IPlayGameController>(this)},
                                       [unsaved = std::make_shared<GameSave::GameSaveManager::Delay>()](const Nothing&) {});
}

void CustomPlayGameController::CheckAndShowFreeUnlockBooster()
{
    if (param->isSolver || CancellationToken().IsCancelled()) return;
    const BoosterType unlocked = BoosterHelper::GetUnlockedPlayBoosterOn(param->oneBasedLevelIndex);
    if (unlocked != BoosterType::NONE) PopupUtility::Queue<BoosterPurchasePopup>({unlocked, true});
}

/// Shows beginners a move.
Task<> CustomPlayGameController::TryShowBoosterTutorial()
{
    if (!CurrentGameData::Kind().isOfTheMap || param->oneBasedLevelIndex < 2 || param->oneBasedLevelIndex > 5) co_return;
    {
        const Q7NModule::Core::ScreenLock lock;
        co_await Frame.Delay(0.2);
    }
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    const auto page = Ptr<IPlaySceneHandler>(CurrentGameData::PlaySceneHandler).As<PlayPage>();
    if (!page || page->Controller().Get() != this || CancellationToken().IsCancelled() || !page->TouchHandler()) co_return;
    page->TouchHandler()->ShowHintImmediate(*this, page->GameView());
}

void CustomPlayGameController::OnLoadCompleted()
{
    PlayGameController::OnLoadCompleted();
    for (Tile* tile : PlayingTiles()) tile->OnEntityChanged();
}

void CustomPlayGameController::InitializeAfterLoadGlobalSettings()
{
    if (const GameSave::GameSaveData* saved = GameSave::InterruptedLevel::Saved())
        CharacterBoosterHelper::OnRecoverController(saved->characterBoosterData);
    PlayGameController::InitializeAfterLoadGlobalSettings();
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CharacterBoosterHelper.Initialize");
    Guard([&]
    {
        NameFailure("CharacterBoosterHelper.Initialize : ", [&] { CharacterBoosterHelper::Initialize(*this); });
    }); // the level goes on without him
}

void CustomPlayGameController::RecoverPlay()
{
    const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
    if (Define::IsTeqSolver() || (level && (level->isSolver || level->isScreenShot))) return;
    PlayGameController::RecoverPlay();
    if (const GameSave::GameSaveData* saved = GameSave::InterruptedLevel::Saved())
        shuffleCounter->OnRecoverPlay(saved->clearInfoData.shuffleCount);
}

// ---- the stack of states

void CustomPlayGameController::PushState(GameStateIndex nextStateIndex, std::any stateParam)
{
    if (!States().contains(nextStateIndex)) return;
    // A box asks for it when its donuts have landed. The bonus time drops and matches by itself; covered, it would seem to be over, and the
    // player would leave without its coins.
    if (nextStateIndex == GameStateIndex::PLAY && GetCurrentStateIndex() == GameStateIndex::BONUS) return;
    if (!IsCloned())
        Q7NLogger::Log("Called CustomPlayGameController.PushState {0}: {1} | {2}", ++customLogCallCount, NameOf(nextStateIndex),
                       GetCurrentInfoString());
    PlayGameController::PushState(nextStateIndex, std::move(stateParam));
}

void CustomPlayGameController::PopState(std::any result)
{
    if (CurrentStates().empty()) return;
    if (IsCloned()) return PlayGameController::PopState(std::move(result));

    const size_t count = CurrentStates().size();
    Q7NLogger::Log("Called CustomPlayGameController.PopState {0}: {1} ({2}) | {3}", ++customLogCallCount, NameOf(GetCurrentStateIndex()),
                   count, GetCurrentInfoString());
    if (count > 1)
        Q7NLogger::Log("Called CustomPlayGameController.RestoreState {0}: {1} >> {2} ({3}) | {4}", customLogCallCount,
                       NameOf(GetCurrentStateIndex()), NameOf(CurrentStates()[count - 2]->Index()), count - 1, GetCurrentInfoString());
    if (auto* played = std::any_cast<PlayGameStateResult>(&result); played && CharacterBoosterHelper::NeedCheck())
        played->stateChanged = true;
    PlayGameController::PopState(std::move(result));
}

// ---- in play

void CustomPlayGameController::OnChangeAllowedMove(int newAllowedMove)
{
    PlayGameController::OnChangeAllowedMove(newAllowedMove);
    for (Tile* tile : PlayingTiles()) tile->ClearAbilityResistance();
    if (!IsCloned())
    {
        TutorialPopup::EndInputWaitForce();
        if (const auto view = CustomView(); view && view->IsLoadCompleted())
            CharacterBoosterHelper::OnChangeAllowedMove(newAllowedMove, *this);
        UpdateBoosterHint();
    }
    CustomFlyawayStrategy::ResetCachedData();
}

Task<> CustomPlayGameController::SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect,
                                                   HitType hitType)
{
    const Ref<Entity> kept(&destroyedEntity);
    if (GetCurrentStateIndex() == GameStateIndex::BONUS) OnDestroyBonusPiece(tile, destroyedEntity);
    GetSubjectManager().Send(&IPlayGameDestroyEntity::SendDestroyEntity, *this, tile, destroyedEntity, hitType);
    const Task<> shown = PlayGameController::SendDestroyEntity(tile, destroyedEntity, ignoreMission, ignoreEffect, hitType);
    if (!shown.IsDone()) return WaitForDestroyed(tile, destroyedEntity, shown);
    OnDestroyed(tile, destroyedEntity); // a copy plays thousands of moves, and waits for nothing
    return shown;
}

Task<> CustomPlayGameController::WaitForDestroyed(Tile& tile, Entity& destroyedEntity, Task<> shown)
{
    co_await shown;
    OnDestroyed(tile, destroyedEntity);
}

void CustomPlayGameController::OnDestroyed(Tile& tile, Entity& destroyedEntity)
{
    if (!IsCloned())
    {
        if (GetCurrentStateIndex() != GameStateIndex::BONUS) CharacterBoosterHelper::OnDestroyEntity(destroyedEntity);
        DynamicCascadingHelper::OnDestroyEntity(*this, tile, destroyedEntity);
    }
    const IRect* cover = destroyedEntity.GetLayer() == Layer::PASS_THROUGH_FRONT ? destroyedEntity.As<IRect>() : nullptr;
    if (cover && destroyedEntity.PreventMatch()) CheckDropAndMatchForceByTiles(RectExtension::GetTiles(*cover, *this));
}

void CustomPlayGameController::CheckDropAndMatchForce() { CheckDropAndMatchForceByTiles(PlayingTiles()); }

void CustomPlayGameController::CheckDropAndMatchForceByTiles(const std::vector<Tile*>& tiles)
{
    for (Tile* tile : tiles)
        if (tile->Piece() && tile->Piece()->As<IColor>()) tile->SetChecked(true);
    PushState(GameStateIndex::PLAY);
}

int CustomPlayGameController::GetCascadingRate() { return IsLockCascade() ? 0 : DynamicCascadingHelper::GetCascadingRate(*this); }

bool CustomPlayGameController::CanShowHammerHint()
{
    if (!View() || !BoosterHelper::IsBoosterUnlocked(BoosterType::HAMMER, CurrentGameData::LevelIndex())) return false;
    if (AllowedMove() < 1 || AllowedMove() > 2 || CurrentStates().empty() || GetCurrentStateIndex() == GameStateIndex::BONUS || usedHammer)
        return false;
    const auto isTreasure = [](const Ref<Mission>& mission)
    { return mission.Get() && mission->MissionEntity() && mission->MissionEntity()->Index() == EntityIndex::TREASURE_PIECE; };
    return std::ranges::none_of(Missions(), isTreasure) && GetTotalRemainMissionCount() < 3;
}

void CustomPlayGameController::UpdateBoosterHint()
{
    if (!isStarted || IsCloned()) return;
    if (const auto hammer = BoosterHelper::GetBoosterButton(BoosterType::HAMMER).As<PlayBoosterHandler>())
        hammer->SetActiveSelectRoot(CanShowHammerHint());
}

// ---- the end

void CustomPlayGameController::ContinueGame(int moveToAddCount)
{
    Q7NLogger::Log("Called CustomPlayGameController:ContinueGame({})", moveToAddCount);
    PlayGameController::ContinueGame(moveToAddCount);
    if (const auto view = CustomView()) view->OnContinueGame(moveToAddCount).Start();
    if (const auto saver = GameSave::GameSaveManager::Current()) saver->Serialize(*this);
}

void CustomPlayGameController::OnGameEnd(bool isWin, bool isForced)
{
    if (IsCloned()) return PlayGameController::OnGameEnd(isWin, isForced);
    Q7NLogger::Log("Called CustomPlayGameController:OnGameEnd({},{})", isWin, isForced);
    if (!isWin && CharacterBoosterHelper::NeedCheck())
        Q7NLogger::LogError("(CustomPlayGameController.OnGameEnd) fail but need to activate character booster({0})",
                            CharacterBoosterHelper::SelectedBoosterIndex().Value);
    PlayGameController::OnGameEnd(isWin, isForced);
    DynamicCascadingHelper::OnGameEnd(isWin);
    if (!isWin) CharacterBoosterHelper::OnGameFail();
}

void CustomPlayGameController::DestroySelf()
{
    if (CancellationToken().IsCancelled()) return Q7NLogger::Log("DestroySelf called again (after skip bonus time)");
    PlayGameController::DestroySelf();
}

void CustomPlayGameController::Dispose()
{
    if (const auto hooks = std::exchange(inGameEventController, nullptr); hooks.Get()) hooks->Dispose();
}

void CustomPlayGameController::LogDebugInfo()
{
    if (!Define::IsTesting()) return;
    std::string text = fmt::format("Debug Controller States\n[State] Count: {}\n", CurrentStates().size());
    for (const Ref<GameState>& ref : CurrentStates() | std::views::reverse)
    {
        const GameState& state = *ref;
        text += fmt::format("\t{} | {}\n", ShortName(typeid(state)), NameOf(state.Index()));
    }
    text += '\n';
    for (const Tile* tile : PlayingTiles())
        text += fmt::format("Tile {} ({},{}) | [{}] {}\n", tile->Index(), tile->X(), tile->Y(), tile->Entities().size(), *tile);
    Q7NLogger::Log(text);
    if (const auto view = CustomView()) view->DebugLog();
}

// ---- bonus time

static int StartCoins()
{
    if (!CurrentGameData::Kind().isOfTheMap) return CustomPlayGameController::StartBonusCoin;
    switch (const Difficulty difficulty = LevelDifficultyHelper::Instance().GetLevelDifficulty(CurrentGameData::LevelIndex()))
    {
    case Difficulty::NORMAL: return CustomPlayGameController::StartBonusCoin;
    case Difficulty::HARD: return CustomPlayGameController::HardStartBonusCoin;
    case Difficulty::SUPER_HARD: return CustomPlayGameController::SuperHardStartBonusCoin;
    default: throw std::out_of_range(fmt::format("no bonus for difficulty {}", int(difficulty)));
    }
}

/// The coins of a win are given when its bonus time ends. Until then it is noted here what a tap to skip would pay, for a game that does
/// not live so long.
static constexpr std::string_view unpaidCoinsKey = "GameSave_UnpaidBonusCoin", unpaidModeKey = "GameSave_UnpaidBonusMode";

/// For the moves and the special pieces that bonus time has not used up.
static int CoinsForTheRest(const PlayGameController& level)
{
    int coins = int(Q7NModule::Utility::GaussianRandom::NextClamped(1.5, 0.5, 1, 2) * level.AllowedMove());
    for (const Tile* tile : level.PlayingTiles()) coins += CustomPlayGameController::GetBonusCoinCount(tile->Piece());
    return coins;
}

static bool PayBonusCoins(int coins, LevelPlayMode mode)
{
    PlayerPrefsHelper::DeleteKey(unpaidCoinsKey);
    if (LevelKind::Of(mode).isOfTheMap) PiggyBankHelper::CacheCoin(8 * coins);
    return RewardManager::GiveReward(RewardInfo::Coin(coins), false, "playscene_levelclear");
}

static const ListEntry notesTheCoinsOfAWin(LevelRecords::Ended, LevelRecords::Phase::Counts,
                                           [](const GameEndResult& result, Ptr<PlayGameController> level)
{
    if (!result.IsCleared() || !CurrentGameData::Kind().hasBonusTime) return;
    PlayerPrefsHelper::SetInt(unpaidCoinsKey, StartCoins() + (level ? CoinsForTheRest(*level) : 0));
    PlayerPrefsHelper::SetInt(unpaidModeKey, int(CurrentGameData::Kind().mode));
});

static const ListEntry paysForAnInterruptedWin(Director::WithPlatform, Director::Late::RewardAnimations, []
{
    const int coins = std::min(PlayerPrefsHelper::GetInt(unpaidCoinsKey), CustomPlayGameController::MaxBonusCoin);
    if (coins > 0 && RewardManager::CanGive(RewardInfo::Coin(coins)))
        PayBonusCoins(coins, LevelPlayMode(PlayerPrefsHelper::GetInt(unpaidModeKey)));
});

void CustomPlayGameController::StartBonusTime()
{
    Q7NLogger::Log("Called CustomPlayGameController:StartBonusTime");
    SetBonusCoin(StartCoins());
    PushState(GameStateIndex::BONUS);
    if (const auto view = CustomView()) view->OnStartBonusTime(bonusCoin);
}

void CustomPlayGameController::StopBonusTime()
{
    if (GetCurrentStateIndex() != GameStateIndex::BONUS) return;
    PopState();
    DestroySelf();
}

void CustomPlayGameController::SkipBonusTime()
{
    if (bonusCoin == 0) StartBonusTime();
    StopBonusTime();
}

Task<> CustomPlayGameController::WaitBonusTimeView()
{
    co_await Frame.Until([level = Weak<CustomPlayGameController>(this)]
    {
        const auto view = level ? level->CustomView() : nullptr;
        return !view || view->BonusTimeAnimateCount() < 1;
    });
}

int CustomPlayGameController::GetBonusCoinCount(const Entity* entity)
{
    return entity && CustomTileExtension::IsSpecialPiece(*entity) ? Random::Range(1, 3) : 0;
}

void CustomPlayGameController::OnDestroyBonusPiece(Tile& tile, Entity& entity)
{
    const int count = GetBonusCoinCount(&entity);
    if (count < 1) return;
    SetBonusCoin(bonusCoin + count);
    if (!IsCloned()) PlayerPrefsHelper::SetInt(unpaidCoinsKey, bonusCoin + CoinsForTheRest(*this));
    if (const auto view = CustomView()) view->OnDestroyBonusPiece(tile, count).Start();
}

void CustomPlayGameController::OnEndBonusTime()
{
    Q7NLogger::Log("Called CustomPlayGameController:OnEndBonusTime()");
    SetBonusCoin(bonusCoin + CoinsForTheRest(*this));
    if (!IsCloned() && PayBonusCoins(bonusCoin, CurrentGameData::Kind().mode))
        GainAnimateHelper::CacheNeedAnimateReward(RewardInfo::Coin(bonusCoin), GainWhere::BonusCoin);
    if (const auto view = CustomView()) view->OnEndBonusTime(bonusCoin);
}

}
