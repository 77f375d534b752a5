/*
 * Supplies a tile with a piece drawn by weight from the game's list of special pieces. The
 * constructor makes one entry per listed piece with weight 0, and OnCreateAfterLoad binds the
 * entries to that list again by position. CreatePiece draws through Pick and places a clone. It
 * runs when a panel is created on a tile without a piece, and again from the step for panels that
 * have been left empty.
 */
#include "match3/gimmicks/CreateSpecialPiecePanel.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/matching/ProbabilityCounter.h"
#include "match3/matching/RandomColorCalculator.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

CreateSpecialPiecePanel::CreateSpecialPiecePanel(const IGameInitializer& initializer)
    : EntityWithParameter(EntityIndex::CREATE_SPECIAL_PIECE_PANEL, Layer::PANEL)
{
    for (const CreatorDetail& detail : initializer.SpecialPieceEntities()) parameter.generatableEntities.emplace_back(detail.entity, 0);
}

void CreateSpecialPiecePanel::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    // at() throws if there are more entries than the game lists; those before that index are bound
    // by then.
    Guard([&]
    {
        for (size_t i = 0; i < parameter.generatableEntities.size(); ++i)
            parameter.generatableEntities[i].entity = controller.Initializer().SpecialPieceEntities().at(i).entity;
    });
}

void CreateSpecialPiecePanel::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    if (!tile.HasLayer(Layer::PIECE)) CreatePiece(controller, tile);
}

void CreateSpecialPiecePanel::CreatePiece(IPlayGameController& controller, Tile& tile) const
{
    const Entity* prototype = Guard([&] { return Pick(controller, parameter); });
    if (!prototype) return;
    // The tile gets a clone because later draws use the same prototype again.
    const Ref<Entity> piece = prototype->Clone();
    piece->OnCreateInGame(controller, tile);
    New<CreateEntityAbility>(piece)->Run(controller, {&tile}).Start();
}

const Entity* CreateSpecialPiecePanel::Pick(IPlayGameController& controller, const MysteryParameter& choices)
{
    const std::vector<MysteryProbability>& entries = choices.generatableEntities;
    ProbabilityCounter<const Entity*> weighted(controller.Random());
    for (const MysteryProbability& entry : entries) weighted.Add(entry.probability, entry.entity.Get());
    if (weighted.IsValid()) return weighted.Get();

    controller.Random().Next(0, 0); // the draw among the weights is spent all the same
    // An empty list has no valid index, so at() throws; CreatePiece therefore calls this inside
    // Guard.
    return entries.at(size_t(controller.Random().Next(0, int(entries.size())))).entity.Get();
}

Task<StepResult> CheckSpecialPieceCreatorStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;
    const std::vector<Tile*> tiles = ValidTiles(controller.PlayingTiles());
    if (tiles.empty()) co_return StepResult::FINISHED;

    for (Tile* tile : tiles)
    {
        const auto* panel = tile->GetEntity<CreateSpecialPiecePanel>();
        // A hidden piece still belongs to the tile, so its panel must not make a second one.
        const bool hidesPiece =
            std::ranges::any_of(tile->HiddenEntities(), [](const Ref<Entity>& hidden) { return hidden->GetLayer() == Layer::PIECE; });
        if (panel && !tile->Piece() && !hidesPiece) panel->CreatePiece(controller, *tile);
    }
    // Runs once after all panels are filled and before the view is told about any piece.
    controller.Initializer().RandomColorCalculator().Calculate(controller);

    std::vector<Task<>> shown;
    for (Tile* tile : tiles)
    {
        const Ptr<IPlayGameView> view = controller.View();
        if (!view || !tile->Piece()) continue;
        view->OnUpdateEntity(*tile, *tile->Piece());
        shown.push_back(view->OnMakeEntity(*tile, *tile->Piece(), MakeEntityReason::SPECIAL_PIECE_CREATOR_PANEL));
    }
    // The tasks are gathered first and awaited together, so the step finishes only after the last
    // one.
    co_await All(std::move(shown));
    co_return StepResult::FINISHED;
}

}
