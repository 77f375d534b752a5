/*
 * Describes a tap by its tile and a priority, and reports one list as both input and target tiles.
 */
#pragma once

#include "match3/play/IInteraction.h"

namespace Gildrake
{

/// A tap that sets a special piece off.
class SingleTouchInteraction final : public IInteraction
{
public:
    static Ref<SingleTouchInteraction> Get(IPlayGameController& controller, Tile& tile);

    Gildrake::Tile& Tile() const { return *tile; }
    int Priority() const override { return priority; }
    void SetPriority(int value) { priority = value; }
    const std::vector<Gildrake::Tile*>& InputTiles() const override { return inputTiles; }
    // Changes the reported list, not the tile: Execute still hits the one given to Get.
    void SetInputTiles(std::vector<Gildrake::Tile*> tiles) override { inputTiles = std::move(tiles); }
    const std::vector<Gildrake::Tile*>& TargetTiles() override { return inputTiles; }
    void Execute(IPlayGameController& controller, int combo) override;

private:
    // Not owned, and null until Get has set it, so Tile() and Execute need an object that came
    // from there.
    Gildrake::Tile* tile = nullptr;
    int priority = 0;
    std::vector<Gildrake::Tile*> inputTiles;
};

}
