#pragma once

#include "game/play/TouchHandler.h"

/// Plain taps and swaps, without boosters and hints, for a board that is played part by part. It tells of each.
class MiniGameTouchHandler : public Custom::TouchHandler
{
public:
    MiniGameTouchHandler() : TouchHandler(nullptr, 0) {}

    Event<> OnPlayerInput;
    Event<Gildrake::Tile&> OnOneTileInput;
    Event<Gildrake::Tile&, Gildrake::Tile&> OnTwoTileInput;

    void Update(Gildrake::IPlayGameController& controller, Custom::PlayGameView& view, Ptr<Gildrake::Ability> selectedAbility) override;
    void HandleTouchData(const std::vector<const Node*>& objects, Gildrake::IPlayGameController& controller);

private:
    void SelectTile(Gildrake::Tile& tile);
    bool HandleTwoTilesInput(Gildrake::IPlayGameController& controller, Gildrake::Tile& from, Gildrake::Tile& to);
};
