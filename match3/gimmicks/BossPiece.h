#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// A creature above everything else on its tiles, which it hides while it stands there. The boss step moves it.
class BossPiece : public RectBlocker<BossParameter, HitRules{.whileBusy = HitResult::NONE}>, public IColor
{
    ENTITY(BossPiece)

public:
    explicit BossPiece(ColorIndex color = ColorIndex::NO_COLOR, int width = 1, int height = 1)
        : RectBlocker(EntityIndex::BOSS_PIECE, 0, width, height)
    {
        SetLayer(Layer::BOSS);
        parameter.color = color;
    }

    // What the boss step notes.
    int lastAttackTurn = 0, lastMoveTurn = 0;
    int rank = 0; // bosses act in the order in which the step met them, from 1
    bool justCreated = false;

    ColorIndex Color() const override { return parameter.color; }
    void SetColor(ColorIndex color) override { parameter.color = color; }
    Gildrake::Direction Direction() const { return parameter.direction; } // in which it walks
    void SetDirection(Gildrake::Direction direction) { parameter.direction = direction; }

    bool PreventMoveOnConveyor() const override { return true; }
    bool PreventGrow() const override { return true; }
    int CompareTo(const Entity* other) const override; // after kind and display type by colour
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return CompareTo(&missionEntity) == 0; }

    /// Whatever its record says, it begins with the health of the level's boss setting.
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void OnCreateInGame(IPlayGameController& controller) override;
    void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) override;

    std::string GetTooltipComment() const override { return "- B + Wheel : Edit Direction"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

    /// Throws for a level without one.
    static const class BossGlobalSetting& SettingOf(const IGameController& controller);

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return false; }
    Ref<Ability> CreateAbility(IPlayGameController& controller) override; // what it hid comes back, however it goes
};

}
