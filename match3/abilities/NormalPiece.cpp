/*
 * Compares, prints and hits the plain coloured piece; Hit itself removes nothing and only reports
 * the outcome to its caller.
 */
#include "match3/abilities/NormalPiece.h"

using namespace Engine;

namespace Gildrake
{

std::string NormalPiece::ToString() const
{
    return fmt::format("(Entity: {}, {}, {})", NameOf(Index()), NameOf(GetMatchState()), Color().ToString());
}

int NormalPiece::CompareTo(const Entity* other) const
{
    const auto* piece = CachedCast<const NormalPiece>(other);
    if (!piece) return -1;
    // Colour only breaks ties: colours 1 and 3 give -2, so the sign counts, not the size.
    if (const int difference = Entity::CompareTo(other)) return difference;
    return Color().Value() - piece->Color().Value();
}

bool NormalPiece::IsValidMission(const Tile*, const Entity& missionEntity) const
{
    const auto* mission = missionEntity.Index() == EntityIndex::NORMAL_PIECE ? missionEntity.As<NormalPiece>() : nullptr;
    // mission is null for another entity kind, which makes the answer false.
    return mission && (mission->Color() == ColorIndex::ALL || mission->Color() == Color());
}

HitResult NormalPiece::Hit(IPlayGameController&, Tile&, HitType, Ability*)
{
    if (GetMatchState() != MatchState::READY) return HitResult::NONE;
    return {.Changed = true, .Destroyed = true};
}

}
