/*
 * Carries a level from its opening to the end of its bonus time, adding this game's own rules to
 * the general controller. Most overrides call the base method and then tell two audiences: the
 * effects, through Tell, and the view, if there is one. Either may be absent, as in a copy that
 * plays without being seen, and the rules must work the same without them. Bonus coins gather in
 * one running sum: a start amount, then a share for each special piece destroyed, then the rest
 * when the bonus state is left. That state calls back into OnEndBonusTime, so it has to be left
 * before the board is destroyed.
 */
#include "game/play/CustomPlayGameController.h"

#include "foundation/utility/TimeTracker.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/BoosterPurchasePopup.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/Define.h"
#include "game/flow/tutorial/EntityGuide.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/InterruptedLevel.h"
#include "game/play/InGameEvents.h"
#include "game/play/LevelEffects.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/ui/PopupUtility.h"
#include "game/views/play/ICustomPlayGameView.h"
#include "match3/model/RectExtension.h"

namespace Custom
{

// The argument types are deduced from the event alone, and the values are converted to them.
// Without type_identity_t, an argument of a slightly different type would make the deduction fail.
template <class... Args> void CustomPlayGameController::Tell(void (LevelEffects::*event)(Args...), std::type_identity_t<Args>... args)
{
    if (effects) (*effects.*event)(args...);
}

CustomPlayGameController::CustomPlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed)
    : PlayGameController(initializer, view, seed), effects(New<LevelEffects>(*this)), shuffleCounter(New<ShuffleCounter>())
{}

// A copy gets no effects, so Tell does nothing in it, and its own shuffle counter, so its shuffles
// don't count for the original. The list of used boosters is not taken over either.
CustomPlayGameController::CustomPlayGameController(const CustomPlayGameController& other)
    : IGameController(other), PlayGameController(other), param(other.param), shuffleCounter(New<ShuffleCounter>()),
      bonusCoin(other.bonusCoin), isStarted(other.isStarted), usedHammer(other.usedHammer)
{}

CustomPlayGameController::~CustomPlayGameController() = default;

Ptr<ICustomPlayGameView> CustomPlayGameController::CustomView() const { return View().As<ICustomPlayGameView>(); }
int CustomPlayGameController::ShuffleCount() const { return shuffleCounter->ShuffleCount(); }

void CustomPlayGameController::OnUseBooster(BoosterType type)
{
    // A hammer counts here only if it is used while the hint could be shown. Once set, the flag
    // stays set, although CanShowHammerHint answers false from then on.
    usedHammer |= type == BoosterType::HAMMER && CanShowHammerHint();
    usedBoosters.push_back(type);
}

int CustomPlayGameController::TimesUsed(BoosterType type) const { return int(std::ranges::count(usedBoosters, type)); }

// ---- the start

void CustomPlayGameController::StartGame()
{
    // Taken first, because the opening below reads the level from here.
    param = CurrentGameData::Level().param;
    // A board that nobody sees earns nothing.
    if (View()) InGameEventController::Begin(*this, param.Get() && CurrentGameData::Kind().isOfTheMap);
    // Subscribed before the game starts, so that the counter is there for whatever the start
    // itself sends.
    GetSubjectManager().SubscribeSubjects(*shuffleCounter);
    StartGameAsync().Start();
}

Task<> CustomPlayGameController::StartGameAsync()
{
    Q7NLogger::Log("Called CustomPlayGameController.StartGameAsync");
    // Only a level that is watched gets the opening, with its waits and popups. The others go
    // straight to the base start, and with nothing to wait for, they have started when StartGame
    // returns.
    if (View() && !Define::IsTeqSolver() && CurrentGameData::CanShowStartAnim()) // nor does it open anything
    {
        if (const auto view = CustomView()) co_await view->ShowBeforeStart();
        if (CurrentGameData::Kind().isOfTheMap)
        {
            co_await EntityGuideController::ShowTutorialIfCan(*this);
            // Queued before the lesson, so the free booster is offered ahead of it.
            CheckAndShowFreeUnlockBooster();
            if (!CancellationToken().IsCancelled() && TutorialManager::CanShowTutorial(param->oneBasedLevelIndex, Tutorial::Type::PLAY))
                QueueLesson();
        }
        if (CancellationToken().IsCancelled()) co_return; // the player has left meanwhile
        PlayGameController::StartGame();
        if (const auto view = CustomView()) view->OnInitialPushedState(*this, *param);
    }
    else PlayGameController::StartGame();
    // Set only after the base start, and until then CanShowHammerHint answers false. A player who
    // leaves during the opening never gets here.
    isStarted = true;
    OnStarted();
}

/// A level that is restored gives no lesson. So nothing is saved before the lesson is over, and who leaves during it begins anew.
void CustomPlayGameController::QueueLesson()
{
    // The callback does nothing when the popup closes; it is there to own the Delay, which lasts
    // as long as the callback is kept.
    PopupUtility::Queue<TutorialPopup>({param->oneBasedLevelIndex, Tutorial::Type::PLAY, Weak<IPlayGameController>(this)},
                                       [unsaved = std::make_shared<GameSave::GameSaveManager::Delay>()](const Nothing&) {});
}

void CustomPlayGameController::CheckAndShowFreeUnlockBooster()
{
    // The opening has waited for the guide before this call, so the player may have left, and then
    // no popup should be queued.
    if (param->isSolver || CancellationToken().IsCancelled()) return;
    const BoosterType unlocked = BoosterHelper::GetUnlockedPlayBoosterOn(param->oneBasedLevelIndex);
    if (unlocked != BoosterType::NONE) PopupUtility::Queue<BoosterPurchasePopup>({unlocked, true});
}

void CustomPlayGameController::OnLoadCompleted()
{
    PlayGameController::OnLoadCompleted();
    // Runs after the base has finished loading, when the tiles have their entities, so each can
    // bring itself up to date with them.
    for (Tile* tile : PlayingTiles()) tile->OnEntityChanged();
}

void CustomPlayGameController::InitializeAfterLoadGlobalSettings()
{
    // What was saved for the character has to be handed over before
    // CharacterBoosterHelper::Initialize runs below.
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
    // Solver and screenshot levels are never restored: they begin from the level as it is defined,
    // whatever save may exist.
    if (Define::IsTeqSolver() || (level && (level->isSolver || level->isScreenShot))) return;
    PlayGameController::RecoverPlay();
    // The count goes on from the saved one, so shuffles made before the interruption are still
    // included in ShuffleCount.
    if (const GameSave::GameSaveData* saved = GameSave::InterruptedLevel::Saved())
        shuffleCounter->OnRecoverPlay(saved->clearInfoData.shuffleCount);
}

// ---- the stack of states

void CustomPlayGameController::PushState(StateEntry next)
{
    // A state this controller does not have is passed over without a word, so callers may ask for
    // one without checking first.
    if (!States().contains(next.State())) return;
    // A box asks for it when its donuts have landed. The bonus time drops and matches by itself; covered, it would seem to be over, and the
    // player would leave without its coins.
    if (next.State() == GameStateIndex::PLAY && GetCurrentStateIndex() == GameStateIndex::BONUS) return;
    // The effects hear of a change before it happens, here and in PopState, so they still find the
    // old state on top.
    Tell(&LevelEffects::OnPushState, next.State());
    PlayGameController::PushState(std::move(next));
}

void CustomPlayGameController::PopState(StateResult result)
{
    // Nothing is left to pop once the stack is empty; the effects must not be told of a change
    // that doesn't come.
    if (CurrentStates().empty()) return;
    Tell(&LevelEffects::OnPopState, result);
    PlayGameController::PopState(result);
}

void CustomPlayGameController::OnTurn() { Tell(&LevelEffects::OnTurn); }

// ---- in play

void CustomPlayGameController::OnChangeAllowedMove(int newAllowedMove)
{
    PlayGameController::OnChangeAllowedMove(newAllowedMove);
    // The resistance holds for one move only: each change of the count clears it on all tiles,
    // also when moves are added.
    for (Tile* tile : PlayingTiles()) tile->ClearAbilityResistance();
    Tell(&LevelEffects::OnChangeAllowedMove, newAllowedMove);
}

Task<> CustomPlayGameController::SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect,
                                                   HitType hitType)
{
    const Ref<Entity> kept(&destroyedEntity);
    // Counted before the base handles the destruction, while the piece can still be asked whether
    // it is special.
    if (GetCurrentStateIndex() == GameStateIndex::BONUS) OnDestroyBonusPiece(tile, destroyedEntity);
    GetSubjectManager().Send(&IPlayGameDestroyEntity::SendDestroyEntity, *this, tile, destroyedEntity, hitType);
    const Task<> shown = PlayGameController::SendDestroyEntity(tile, destroyedEntity, ignoreMission, ignoreEffect, hitType);
    // If the base is still showing the destruction, OnDestroyed has to wait for it. If not, it is
    // called at once, without the cost of another task.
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
    Tell(&LevelEffects::OnDestroyEntity, tile, destroyedEntity);
    const IRect* cover = destroyedEntity.GetLayer() == Layer::PASS_THROUGH_FRONT ? destroyedEntity.As<IRect>() : nullptr;
    // When a cover that prevented matches is gone, the pieces beneath it may already form one. No
    // move would trigger the check, so it is asked for here, for the covered tiles alone.
    if (cover && destroyedEntity.PreventMatch()) CheckDropAndMatchForceByTiles(RectExtension::GetTiles(*cover, *this));
}

void CustomPlayGameController::CheckDropAndMatchForce() { CheckDropAndMatchForceByTiles(PlayingTiles()); }

// Marks the tiles that hold a coloured piece and asks for the play state to look at them. During
// bonus time PushState refuses that request, but the marks are set all the same.
void CustomPlayGameController::CheckDropAndMatchForceByTiles(const std::vector<Tile*>& tiles)
{
    for (Tile* tile : tiles)
        if (tile->Piece() && tile->Piece()->As<IColor>()) tile->SetChecked(true);
    PushState(GameStateIndex::PLAY);
}

int CustomPlayGameController::GetCascadingRate() { return IsLockCascade() ? 0 : DynamicCascadingHelper::GetCascadingRate(*this); }

bool CustomPlayGameController::CanShowHammerHint()
{
    // Before the start there may be no states to ask about, and without a view nobody would see
    // the hint.
    if (!isStarted || !View() || !BoosterHelper::IsBoosterUnlocked(BoosterType::HAMMER, CurrentGameData::LevelIndex())) return false;
    // The stack is tested for being empty before its current state is asked for, so this order has
    // to stay.
    if (AllowedMove() < 1 || AllowedMove() > 2 || CurrentStates().empty() || GetCurrentStateIndex() == GameStateIndex::BONUS || usedHammer)
        return false;
    const auto isTreasure = [](const Ref<Mission>& mission)
    { return mission.Get() && mission->MissionEntity() && mission->MissionEntity()->Index() == EntityIndex::TREASURE_PIECE; };
    // The hint is for a level that is nearly won: with 2 moves and 2 targets left it shows, with 3
    // moves or 3 targets it does not. A treasure among the missions rules it out.
    return std::ranges::none_of(Missions(), isTreasure) && GetTotalRemainMissionCount() < 3;
}

void CustomPlayGameController::UpdateBoosterHint() { Tell(&LevelEffects::UpdateBoosterHint); }

// ---- the end

void CustomPlayGameController::ContinueGame(int moveToAddCount)
{
    Q7NLogger::Log("Called CustomPlayGameController:ContinueGame({})", moveToAddCount);
    PlayGameController::ContinueGame(moveToAddCount);
    // Started and not waited for: the moves have been added already, and play does not depend on
    // the view's animation.
    if (const auto view = CustomView()) view->OnContinueGame(moveToAddCount).Start();
    Tell(&LevelEffects::OnContinue);
}

void CustomPlayGameController::OnGameEnd(bool isWin, bool isForced)
{
    PlayGameController::OnGameEnd(isWin, isForced);
    Tell(&LevelEffects::OnGameEnd, isWin, isForced);
}

void CustomPlayGameController::DestroySelf()
{
    // A cancelled token means that the board has been given up before. Skipping can lead here a
    // second time, and the base must not run twice.
    if (CancellationToken().IsCancelled()) return Q7NLogger::Log("DestroySelf called again (after skip bonus time)");
    PlayGameController::DestroySelf();
}

void CustomPlayGameController::LogDebugInfo()
{
    if (!Define::IsTesting()) return;
    std::string text = fmt::format("Debug Controller States\n[State] Count: {}\n", CurrentStates().size());
    // Goes through the stack from its last entry to its first, so the state pushed most recently
    // heads the list.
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

void CustomPlayGameController::StartBonusTime()
{
    Q7NLogger::Log("Called CustomPlayGameController:StartBonusTime");
    // The start amount must stand before the state is pushed, since everything destroyed in it
    // adds to this sum.
    SetBonusCoin(BonusCoins::ForWin());
    PushState(GameStateIndex::BONUS);
    if (const auto view = CustomView()) view->OnStartBonusTime(bonusCoin);
}

void CustomPlayGameController::StopBonusTime()
{
    // If the bonus time has already ended by itself, there is nothing to stop, and the coins are
    // not added again.
    if (GetCurrentStateIndex() != GameStateIndex::BONUS) return;
    // Leaving the state adds the coins for the moves and pieces that are left. That needs the
    // board, so it comes before DestroySelf.
    PopState();
    DestroySelf();
}

void CustomPlayGameController::SkipBonusTime()
{
    // A sum of 0 means that the bonus time has not begun, as ForWin gives at least 20. It is then
    // started just to be stopped, so that an early skip earns the start amount and the rest too.
    if (bonusCoin == 0) StartBonusTime();
    StopBonusTime();
}

Task<> CustomPlayGameController::WaitBonusTimeView()
{
    // The level is held weakly, so waiting does not keep it alive. The wait ends when the last
    // animation is over, and also when the level or its view is gone.
    co_await Frame.Until([level = Weak<CustomPlayGameController>(this)]
    {
        const auto view = level ? level->CustomView() : nullptr;
        return !view || view->BonusTimeAnimateCount() < 1;
    });
}

void CustomPlayGameController::OnDestroyBonusPiece(Tile& tile, Entity& entity)
{
    const int count = BonusCoins::ForPiece(&entity);
    if (count < 1) return;
    // The effects get the new total, while the view gets only what this piece brought: with 23 so
    // far and a piece worth 2, they are told 25 and 2.
    SetBonusCoin(bonusCoin + count);
    Tell(&LevelEffects::OnBonusCoin, bonusCoin);
    if (const auto view = CustomView()) view->OnDestroyBonusPiece(tile, count).Start();
}

void CustomPlayGameController::OnEndBonusTime()
{
    Q7NLogger::Log("Called CustomPlayGameController:OnEndBonusTime()");
    // After a full run few moves or pieces remain to be paid; after a skip this makes up for them.
    // With 20 at the start, 3 from pieces, and 4 moves at a factor of 1.5, the sum is 29.
    SetBonusCoin(bonusCoin + BonusCoins::ForTheRest(*this));
    Tell(&LevelEffects::OnEndBonusTime, bonusCoin);
    if (const auto view = CustomView()) view->OnEndBonusTime(bonusCoin);
}

}
