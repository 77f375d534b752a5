#pragma once

#include "match3/gimmicks/BossPiece.h"
#include "match3/spare/JumpMoveData.h"

namespace Gildrake
{

/// What bosses throw, and how much in one turn. A game derives from it for attacks of its own. Each ability may be none.
class BossAttackStrategy : public Object
{
public:
    /// Once a turn, before any boss attacks.
    virtual void CalculateTotalThrowCount(IPlayGameController& controller, const std::vector<Ref<BossPiece>>& bosses);

    virtual Ref<Ability> CreateAbilityOnBeforeJump(IPlayGameController& controller, BossPiece& bossPiece)
    {
        return CreateThrowAbility(controller, bossPiece);
    }
    virtual Ref<Ability> CreateAbilityOnJumpTiles(IPlayGameController& controller, const JumpMoveData& data) { return nullptr; }
    virtual Ref<Ability> CreateAbilityOnLandTiles(IPlayGameController& controller, const JumpMoveData& data) { return nullptr; }

    /// Throws when the level's bosses have nothing to throw.
    static void ValidateData(const IGameController& controller);

protected:
    virtual Ref<Ability> CreateThrowAbility(IPlayGameController& controller, BossPiece& bossPiece);

private:
    static const Entity& Obstacle(const IGameController& controller);

    int remainThrowCountInThisTurn = 0;
};

}
