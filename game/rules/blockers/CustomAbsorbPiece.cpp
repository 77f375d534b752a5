/*
 * Handles the two hits that this blocker takes: the first gives it a colour, the second destroys
 * it. The colour is its whole state, with NO_COLOR for empty. A direct hit always works, while a
 * splash needs a coloured cause, and once filled, one of the same colour.
 */
#include "game/rules/blockers/CustomAbsorbPiece.h"

#include "foundation/utility/EnumerableExtension.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

HitResult CustomAbsorbPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (IsAbsorbedColor()) return {true, true, true};

    // Each colour is listed once, so three red neighbours and a blue one give just red and blue.
    std::vector<ColorIndex> around;
    for (const Tile* tile : parentTile.AdjacentTiles())
    {
        const auto* piece = tile->Piece() ? tile->Piece()->As<NormalPiece>() : nullptr;
        if (piece && CustomColorIndex::IsRealColor(piece->Color()) && std::ranges::find(around, piece->Color()) == around.end())
            around.push_back(piece->Color());
    }
    // Without a coloured neighbour the controller chooses, so PickRandom never gets an empty list.
    color = around.empty() ? controller.CalculateRandomColor() : Q7NModule::Utility::PickRandom(around);
    return {true, false, true};
}

HitResult CustomAbsorbPiece::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                                       Ability* hitAbility)
{
    const IColor* cause = hitEntity ? hitEntity->As<IColor>() : nullptr;
    if (!CanSplashHitByHitType(hitType) || !cause) return HitResult::PREVENT;
    if (IsAbsorbedColor()) return cause->Color() == color ? HitResult{true, true, true} : HitResult::PREVENT;
    // Soaking up NO_COLOR would report a change and yet leave the piece empty.
    if (cause->Color() == ColorIndex::NO_COLOR) return HitResult::PREVENT;

    color = cause->Color();
    parentTile.AddResistanceFromAbility(hitAbility); // the match that fills it must not break it too
    controller.AddScore(10000);
    return {true, false, true};
}

static const ListEntry slush(BlockerKind::All, EntityIndex::ABSORB_PIECE, []
{ return BlockerKind{.words = {{"slush"}}, .prototype = New<CustomAbsorbPiece>(), .worthToRockets = FlyawayPriorityGroup::ColorBlocker}; });

}
