/*
 * Carries what happens on the board over to the player's side: the log, the saved game, the
 * hammer's hint, the character booster, cascading and the bonus coins. The level calls in at each
 * change of state, turn, change of moves, destroyed entity and end. The board is saved when the
 * turn comes back to the player and when he continues. The view is asked for its custom interface
 * each time, and its part is skipped if it has none.
 */
#include "game/play/LevelEffects.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/play/BonusCoins.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/views/play/ICustomPlayGameView.h"

namespace Custom
{

// ---- the states, for the log

std::string LevelEffects::Info() const
{
    return fmt::format("Lv.{0}({1}) | Move:{2}/{3}", CurrentGameData::LevelIndex(), NameOf(CurrentGameData::Kind().mode),
                       level.AllowedMove(), level.InitialAllowedMove());
}

void LevelEffects::OnPushState(GameStateIndex next)
{
    Q7NLogger::Log("Called CustomPlayGameController.PushState {0}: {1} | {2}", ++stateChanges, NameOf(next), Info());
}

void LevelEffects::OnPopState(StateResult& result)
{
    const auto& states = level.CurrentStates();
    // The state that leaves is still on the stack here. With three states, index 1 (count - 2) is
    // the one restored, and two remain.
    const size_t count = states.size();
    const std::string left = NameOf(level.GetCurrentStateIndex());
    Q7NLogger::Log("Called CustomPlayGameController.PopState {0}: {1} ({2}) | {3}", ++stateChanges, left, count, Info());
    if (count > 1)
        Q7NLogger::Log("Called CustomPlayGameController.RestoreState {0}: {1} >> {2} ({3}) | {4}", stateChanges, left,
                       NameOf(states[count - 2]->Index()), count - 1, Info());
    if (result && CharacterBoosterHelper::NeedCheck()) result->stateChanged = true; // the steps after a move let him throw
}

// ---- in play

void LevelEffects::OnTurn()
{
    UpdateBoosterHint();
    if (const auto view = level.View().As<ICustomPlayGameView>())
    {
        Guard([&] { view->ShowCharacterSpecialAnimationIfCan(); });
        Guard([&] { view->DrawGoals(); });
    }
    Save();
}

void LevelEffects::Save()
{
    if (const auto saver = GameSave::GameSaveManager::Current()) saver->Serialize(level);
}

void LevelEffects::OnChangeAllowedMove(int newAllowedMove)
{
    TutorialPopup::EndInputWaitForce();
    const auto view = level.View().As<ICustomPlayGameView>();
    // Changes made while the board is still loading are kept from the character booster.
    if (view && view->IsLoadCompleted()) CharacterBoosterHelper::OnChangeAllowedMove(newAllowedMove, level);
    UpdateBoosterHint();
}

void LevelEffects::UpdateBoosterHint()
{
    // The level is asked whether it offers hints. Without that interface, or without a hammer
    // button, nothing is changed.
    auto* const hints = dynamic_cast<IHintsAtHammer*>(&level);
    if (const auto hammer = BoosterHelper::GetBoosterButton(BoosterType::HAMMER).As<PlayBoosterHandler>(); hammer && hints)
        hammer->SetActiveSelectRoot(hints->CanShowHammerHint());
}

void LevelEffects::OnDestroyEntity(Tile& tile, Entity& destroyedEntity)
{
    // What goes during bonus time does not count for the character booster, but cascading hears of
    // it all the same.
    if (level.GetCurrentStateIndex() != GameStateIndex::BONUS) CharacterBoosterHelper::OnDestroyEntity(destroyedEntity);
    DynamicCascadingHelper::OnDestroyEntity(level, tile, destroyedEntity);
}

// ---- the end

void LevelEffects::OnGameEnd(bool isWin, bool isForced)
{
    Q7NLogger::Log("Called CustomPlayGameController:OnGameEnd({},{})", isWin, isForced);
    DynamicCascadingHelper::OnGameEnd(isWin);
    if (isWin) return;
    if (CharacterBoosterHelper::NeedCheck())
        Q7NLogger::LogError("(CustomPlayGameController.OnGameEnd) fail but need to activate character booster({0})",
                            CharacterBoosterHelper::SelectedBoosterIndex().Value);
    CharacterBoosterHelper::OnGameFail();
}

// Notes the coins earned so far plus those for the rest; they are paid only by OnEndBonusTime.
void LevelEffects::OnBonusCoin(int earned) { BonusCoins::Note(earned + BonusCoins::ForTheRest(level)); }
void LevelEffects::OnEndBonusTime(int earned) { BonusCoins::Pay(earned); }

}
