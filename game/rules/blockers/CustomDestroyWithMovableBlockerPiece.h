/*
 * Declares a piece whose display type holds its SpreadType, so that Type, the names, the
 * prototypes and the counts all hang on one stored number. Its size decides whether it moves, and
 * its maximum durability goes through the recovery parameter when play is saved and resumed.
 */
#pragma once

#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "match3/blockers/DestroyWithBlockers.h"

namespace Custom
{

/// Leaves something behind when it breaks: it throws other blockers over the board, or lays shade around itself.
class CustomDestroyWithMovableBlockerPiece : public WithRecovery<DurabilityParameter, DestroyWithShadeBlockerPiece>,
                                             public ICustomThrowTarget,
                                             public ISave,
                                             public IRecover
{
    ENTITY(CustomDestroyWithMovableBlockerPiece)

public:
    // The order is fixed by the arrays in TypeName and WillCreateEntity and by the numbers in the
    // word list. A new value needs an entry in each.
    enum class SpreadType { None, Donut, SpecialShade, Chocolate, NormalShade, NormalShadeSpreader };
    static constexpr int SpreadCountDonut = 3, SpreadCountChoco = 7, SpreadCountNormalShadeSpreader = 4;

    CustomDestroyWithMovableBlockerPiece(int durability, int size, SpreadType type);

    SpreadType Type() const { return SpreadType(DisplayType()); }
    std::string TypeName() const;
    bool IsRectPiece() const { return !IsOneCell(); }

    const Entity* WillCreateEntity() const; // a prototype of what it leaves, or null
    int GetSpreadCount() const; // how many it throws
    CustomMovableBlockerPiece::TYPE GetBlockerType() const;

    bool SeparateSpawnSettingByDisplayType() const override { return true; }
    // Only a one-cell piece moves or is swapped; a larger one stays where it is.
    bool CanMove() const override { return !IsRectPiece(); }
    bool PreventSwap() const override { return IsRectPiece(); }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override;

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    // The recovery field named Durability carries the maximum, not what is left. A piece worn from
    // 4 to 1 stores 4 here, and OnRecoverPlay puts that 4 back as the maximum.
    void OnSavePlay(IPlayGameController& controller) override { recoveryParameter.Durability = DurabilityMax(); }
    void OnRecoverPlay(IPlayGameController& controller) override { SetDurabilityMax(recoveryParameter.Durability); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;

private:
    Ref<Ability> CreateAddShadeAbility(IPlayGameController& controller) const;
};

}
