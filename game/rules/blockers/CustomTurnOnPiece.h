#pragma once

#include "game/Prelude.h"
#include "match3/blockers/GroupBlockers.h"

namespace Custom
{

/// A bar of white chocolate, a soda rocket or a rubber duck. Its group goes when all of it is on, and then each rocket flies.
class CustomTurnOnPiece : public TurnOnPiece
{
    ENTITY(CustomTurnOnPiece)

public:
    enum class Type { Normal, Rocket, Special };

    /// The next one that is placed in the editor gets it.
    static inline int SelectedGroupOnEditor = 0;

    CustomTurnOnPiece(Type type, int durability) : TurnOnPiece(durability) { SetDisplayType(int(type)); }
    Type EntityType() const { return Type(DisplayType()); }
    bool IsDestroyTriggered() const { return isDestroyTriggered; }

    bool CanSplashHitByHitType(HitType hitType) const override;
    HitResult HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;

    void Apply(IEditGameController& controller, Tile* tile) override;
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    std::vector<Tile*> GetSameGroups(const IPlayGameController& controller, bool exceptMyself) const;
    void AimRockets(IPlayGameController& controller, Tile& parentTile, const std::vector<Tile*>& group);

    bool isDestroyTriggered = false;
};

}
