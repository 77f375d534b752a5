/*
 * Handles the time between moves: each return to this state settles the combo and tile ratings and
 * tells the level that it is the player's turn. While it waits, Update collects time and runs
 * CheckStatus about every three seconds. That check logs what is still unsettled, has the board
 * drop and match again, and moves on to the state after play when no moves are left.
 */
#include "game/play/CustomReadyGameState.h"

#include "game/levels/CurrentGameData.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/board/TileFlyawayCalculator.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

void CustomReadyGameState::OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result)
{
    // The base call can lead to another restore inside this one. If this one is number 1 and the
    // inner one number 2, the outer finds 2 afterwards and leaves the rating to the inner.
    const int thisRestore = ++restores;
    Guard([&] { ReadyGameState::OnRestoreState(controller, previousStateIndex, result); });
    elapsedTime = 0;
    // A result only stores its combo; a later return without a result shows it, if it reaches the
    // threshold.
    if (result) comboCount = result->combo;
    else if (comboCount >= controller.Initializer().ShowComboCount()) ShowCombo(controller, comboCount);
    // Without a view the steps after the move have ended in there, and the tiles are rated as they are now.
    if (restores == thisRestore && !controller.IsCloned()) TileFlyawayCalculator::RateAll(controller);
    if (auto* level = CachedCast<CustomPlayGameController>(&controller)) level->OnTurn();
}

void CustomReadyGameState::ShowCombo(IPlayGameController& controller, int combo)
{
    ReadyGameState::ShowCombo(controller, combo);
    // Set back so that the same combo is not shown again at the next return.
    comboCount = 0;
}

void CustomReadyGameState::Update(IPlayGameController& controller)
{
    // Time does not count while the solver works, so no check interferes with it.
    if (CurrentGameData::IsProcessingSolver) return;
    elapsedTime += controller.GetClock().Delta;
    if (elapsedTime <= CheckSeconds) return;
    CheckStatus(controller);
    elapsedTime = 0;
}

/// A mission that cannot tell is named in the log, and counts as open.
bool CustomReadyGameState::IsMissionCompleted(IPlayGameController& controller)
{
    try
    {
        return controller.IsMissionCompleted();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("CheckStatus : IsMissionCompleted -> controller {0}, exception {1}", ShortName(typeid(controller)), failure.what());
        for (const Ref<Mission>& mission : controller.Missions())
            if (const Mission* open = mission.Get())
                Q7NLogger::Log("CheckStatus : IsMissionCompleted -> mission {}", ShortName(typeid(*open)));
        return false;
    }
}

void CustomReadyGameState::CheckStatus(IPlayGameController& controller)
{
    // A completed mission needs no rescue, so neither the board nor the move count is looked at.
    if (IsMissionCompleted(controller)) return;
    if (!OnSwapOfMerge())
    {
        AssertBoardStable(controller);
        if (auto* level = dynamic_cast<CustomPlayGameController*>(&controller)) level->CheckDropAndMatchForce();
    }
    // The state is asked again because the forced drop and match above may have put another one on
    // top. With 0 moves left and this state still current, play ends here.
    if (controller.AllowedMove() >= 1 || controller.GetCurrentStateIndex() != GameStateIndex::READY) return;
    controller.PushState(GameStateIndex::AFTER_PLAY);
    Q7NLogger::Log("CheckStatus : It's ready state");
}

// ---- stability

namespace
{

struct Unrest
{
    const char* name;
    bool (*holds)(const Tile& tile);
};

// The names serve only the log. The lambdas capture nothing, which lets them be stored as plain
// function pointers in a constant table.
constexpr Unrest Unrests[] = {{"isLocked", [](const Tile& tile) { return tile.IsLocked(); }},
                              {"isLockedDrop", [](const Tile& tile) { return tile.IsLockedDrop(); }},
                              {"isLockedFlyAway", [](const Tile& tile) { return tile.IsLockedFlyAway(); }},
                              {"any flyAwayCount > 0", [](const Tile& tile) { return tile.FlyAwayCount() > 0; }}};

bool IsAnywhere(IPlayGameController& controller, const Unrest& unrest)
{
    return std::ranges::any_of(controller.Tiles(), [&](const Tile* tile) { return unrest.holds(*tile); });
}

}

bool CustomReadyGameState::IsBoardStable(IPlayGameController& controller)
{
    // Locks and fly-away counts are looked for on all tiles, the checked mark only on the playing
    // ones.
    return std::ranges::none_of(Unrests, [&](const Unrest& unrest) { return IsAnywhere(controller, unrest); }) &&
           std::ranges::none_of(controller.PlayingTiles(), &Tile::Checked);
}

void CustomReadyGameState::AssertBoardStable(IPlayGameController& controller)
{
    // Only logs: an unstable board does not stop the caller. Each kind of unrest is named once,
    // checked tiles one by one.
    if (IsBoardStable(controller)) return;
    for (const Unrest& unrest : Unrests)
        if (IsAnywhere(controller, unrest)) Q7NLogger::Log("CustomReadyGameState :: CheckStatus :: {}", unrest.name);
    if (std::ranges::none_of(controller.PlayingTiles(), &Tile::Checked)) return;
    Q7NLogger::Log("CustomReadyGameState :: CheckStatus :: tile.Checked");
    for (const Tile* tile : controller.PlayingTiles())
        if (tile->Checked()) Q7NLogger::Log("CustomReadyGameState :: CheckStatus :: tile.Checked : {}", *tile);
}

}
