#pragma once

#include "game/levels/PlayPageParam.h"
#include "match3/abilities/BoosterCreator.h"
#include "match3/play/PlayGameState.h"

namespace Custom
{

class CustomPlayGameController;

/// After a clear: the moves that are left become special pieces, and then everything special on the board goes off, one by one.
class CustomBonusTimeGameState : public Match3PlayGameState, public IBoosterCreatorListener
{
public:
    static constexpr float PER_HIT_BOOSTER_SECONDS = 0.5f;

    CustomBonusTimeGameState() : Match3PlayGameState(GameStateIndex::BONUS, false) {}
    Ref<GameState> Clone() const override { return New<CustomBonusTimeGameState>(*this); }

    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void OnLeaveState(IPlayGameController& controller) override;
    void Update(IPlayGameController& controller) override;

    bool CanCreate(IPlayGameController& controller) override;
    Ref<Entity> GetCreateEntity(IPlayGameController& controller, Tile& tile) override;
    Task<> AfterCreateBooster(Cancellation::Token cancellationToken) override;
    int GetBonusScore() override;

protected:
    using Match3PlayGameState::DropFrom;
    Tile* DropFrom(Tile& dropToTile, IPlayGameController& controller) override { return DropFrom(dropToTile, controller, false); }

private:
    Task<> StartBonusTime(IPlayGameController& controller);
    bool HitBooster(IPlayGameController& controller); // false when it was time for one, and there is none

    Weak<IPlayGameController> controller;
    bool started = false; // all are placed
    int boosterCreationCount = 0; // still to be placed
    float hitBoosterDelay = 0;
    std::vector<int> cachedColorProbability;
};

}
