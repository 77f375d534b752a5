#pragma once

#include "match3/abilities/Ability.h"
#include "match3/play/ChangeReasons.h"

namespace Gildrake
{

/// Takes what stands on some tiles off the board for a while, or brings it back. The board changes at once; the tiles are locked
/// as long as the view shows it.
class HideOrRestoreAbility : public Ability
{
    ABILITY(HideOrRestoreAbility)

public:
    HideOrRestoreAbility(std::vector<Tile*> targetTiles, bool isHide, HideReason reason)
        : targetTiles(std::move(targetTiles)), isHide(isHide), reason(reason)
    {}

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !targetTiles.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual Task<> RunHide(IPlayGameController& controller);
    virtual Task<> RunRestore(IPlayGameController& controller);

private:
    Task<> ShowOnTiles(IPlayGameController& controller, Task<> (IPlayGameView::*show)(Tile&, HideReason));

    std::vector<Tile*> targetTiles;
    bool isHide;
    HideReason reason;
};

}
