#pragma once

#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Keeps a special piece standing on its tile, drawn by the level's weights from the game's list.
class CreateSpecialPiecePanel : public EntityWithParameter<MysteryParameter>
{
    ENTITY(CreateSpecialPiecePanel)

public:
    explicit CreateSpecialPiecePanel(const IGameInitializer& initializer);

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventGrow() const override { return true; }
    bool PreventSpread() const override { return true; }

    /// The weights are the level's, the pieces always the game's.
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;

    void CreatePiece(IPlayGameController& controller, Tile& tile) const;

    /// Without any weights all are equally likely. Throws for an empty list.
    static const Entity* Pick(IPlayGameController& controller, const MysteryParameter& choices);
};

/// Fills the panels whose piece was used up.
class CheckSpecialPieceCreatorStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.HasEntity(EntityIndex::CREATE_SPECIAL_PIECE_PANEL); }
};

}
