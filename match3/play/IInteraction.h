#pragma once

#include "match3/model/Pool.h"

namespace Gildrake
{

/// One executable unit of play: a match, a merge, a tap, a booster. The play state calls the three steps in this order;
/// what they start may run on.
class IInteraction : public Poolable
{
public:
    /// Of several moves, the hint shows the one with the highest.
    virtual int Priority() const = 0;

    /// What the player touched; for a swap the interaction's own tile first, then its partner.
    virtual const std::vector<Tile*>& InputTiles() const = 0;
    virtual void SetInputTiles(std::vector<Tile*> tiles) = 0;
    virtual const std::vector<Tile*>& TargetTiles() = 0;

    virtual void PreExecute(IPlayGameController& controller) {}
    virtual void Execute(IPlayGameController& controller, int combo) = 0;
    virtual void PostExecute(IPlayGameController& controller) {}
    virtual std::string ToString() const { return "(Interaction)"; }
};

using Interactions = std::vector<Ref<IInteraction>>;

}
