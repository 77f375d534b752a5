#pragma once

#include "game/rules/definition/CustomColorIndex.h"
#include "match3/blockers/PieceSpreaders.h"

namespace Custom
{

/// The candy machine, a hat that throws pieces of its colour. When one has thrown what the goal still lacked, all are off.
class CustomPermanentNormalPieceSpreader : public PermanentNormalPieceSpreader
{
    ENTITY(CustomPermanentNormalPieceSpreader)

public:
    CustomPermanentNormalPieceSpreader() : PermanentNormalPieceSpreader(CustomColorIndex::ORANGE) {}

    /// The same for all machines of a board.
    bool IsActiveSpreader() const { return isActiveSpreader; }

    ColorIndex GetColor() const override { return Color(); }
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return isActiveSpreader && PermanentNormalPieceSpreader::IsAchievableMission(tile, missionEntity);
    }
    void OnRecoverPlay(IPlayGameController& controller) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    void Spread(IPlayGameController& controller, Ability* hitAbility) override;
    Ref<AbstractSpreadPieceAbility> GetSpreadAbility(IPlayGameController& controller, int throwCount, Ref<Entity> createEntity,
                                                     std::vector<Tile*> ignoreTiles) override;

private:
    static constexpr float TimeOut = 30;

    void SpreadAnyway(IPlayGameController& controller, Ability* hitAbility); // whatever the goals are
    static void SetAllActive(const IGameController& controller, bool value);

    bool isActiveSpreader = true;
};

}
