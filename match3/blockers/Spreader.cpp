/*
 * Holds the parts of throwing that are the same for different spreaders: how many pieces a mission
 * lacks, which tiles a match rules out, and how a thrown normal piece is made. The functions keep
 * no state and read their counts anew from the controller.
 */
#include "match3/blockers/Spreader.h"

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/MatchAbility.h"
#include "match3/play/FindMission.h"

using namespace Engine;

namespace Gildrake
{

int Spreading::Lacking(const IGameController& controller, const Mission* mission)
{
    // With 5 still to collect and 3 on the board it gives 2; with 7 on the board it gives -2.
    return mission ? mission->GetRemainCount(controller) - controller.GetEntityCountOfMission(*mission->MissionEntity()) : 0;
}

std::vector<Tile*> Spreading::TilesOfMatch(const Ability* hitAbility)
{
    const auto* match = dynamic_cast<const MatchAbility*>(hitAbility);
    // A null ability ends here as well.
    if (!match) return {};
    std::vector<Tile*> tiles{match->matchInteraction->SelectedTile()};
    std::ranges::copy(match->matchInteraction->MatchedTiles(), std::back_inserter(tiles));
    return tiles;
}

bool Spreading::IsNormalPieceOf(const Entity& entity, ColorIndex color) { return entity.As<NormalPiece>() && entity.GetColor() == color; }

int Spreading::LackingOfColor(const IGameController& controller, ColorIndex color)
{
    return Lacking(controller, FindMission(controller, [color](const Entity& wanted) { return IsNormalPieceOf(wanted, color); }));
}

Ref<Entity> Spreading::CreateNormalPiece(IPlayGameController& controller, ColorIndex color)
{
    // The colour is set before OnCreateInGame, so that call already finds it.
    const Ref<NormalPiece> piece = controller.CreateEntity<NormalPiece>(EntityIndex::NORMAL_PIECE);
    piece->SetColor(color);
    piece->OnCreateInGame(controller);
    return piece;
}

}
