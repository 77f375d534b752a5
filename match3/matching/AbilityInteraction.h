/*
 * Carries an ability together with the tiles it is to run on, in the form of an interaction.
 */
#pragma once

#include "match3/play/IInteraction.h"

namespace Gildrake
{

/// An ability, of a booster for one, on tiles that were chosen for it.
class AbilityInteraction : public IInteraction
{
public:
    static Ref<AbilityInteraction> Get(Ref<Ability> ability, std::vector<Tile*> tiles);

    Ability* SelectedAbility() const { return selectedAbility.Get(); }
    const std::vector<Tile*>& Tiles() const { return tiles; }
    int Priority() const override { return 0; }
    const std::vector<Tile*>& InputTiles() const override { return inputTiles; }
    void SetInputTiles(std::vector<Tile*> value) override { inputTiles = std::move(value); }
    const std::vector<Tile*>& TargetTiles() override { return targetTiles; }
    void SetTargetTiles(std::vector<Tile*> value) { targetTiles = std::move(value); }
    void Execute(IPlayGameController& controller, int combo) override;
    std::string ToString() const override;
    void OnAbandoned() override;

protected:
    // Objects come from a pool and may have been used before, so an override has to set the
    // ability and the three lists anew.
    virtual void Initialize(Ref<Ability> ability, std::vector<Tile*> tiles);

private:
    Ref<Ability> selectedAbility;
    // The setters replace inputTiles and targetTiles only. Execute and ToString go by tiles, which
    // keeps what Initialize was given.
    std::vector<Tile*> tiles, inputTiles, targetTiles;
};

}
