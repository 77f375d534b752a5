#pragma once

#include "game/levels/PlayPageParam.h"
#include "match3/play/PlayGameState.h"

namespace Custom
{

/// The board view of a mini game, whose board can be over before the level is.
class IMiniGamePlayView
{
public:
    virtual bool IsMissionComplete() const = 0;
    virtual float RemainTime() const = 0; // seconds

protected:
    ~IMiniGamePlayView() = default;
};

/// Lets the player go on with those parts of the board that have settled while others still cascade.
class CustomPlayGameState : public Match3PlayGameState
{
public:
    CustomPlayGameState() : Match3PlayGameState(true) {}

    Ref<GameState> Clone() const override { return New<CustomPlayGameState>(*this); }

    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override;
    void UseAbility(IPlayGameController& controller, Ability& ability, const std::vector<Tile*>& tiles) override;

protected:
    bool CanCascadeNow(IPlayGameController& controller, MatchInteraction& matchInteraction) override;
    bool IsChecked(IPlayGameController& controller, Tile& tile) override;

    /// A tile takes nothing else while a piece moves into it; a rectangle keeps the whole way below it free.
    Task<> OnMoveAsync(Tile& tile, IPlayGameController& controller, Tile& dropFromTile) override;
    Task<> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) override;
    void FindDroppableTileFromSide(IPlayGameController& controller, Tile& dropToTile) override;

private:
    static std::vector<Tile*> GetDropCandidateTiles(IPlayGameController& controller, const IRect& rectEntity);
};

}
