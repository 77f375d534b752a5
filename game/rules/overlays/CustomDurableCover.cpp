/*
 * Settles where a cover may lie and what a hit does to it, for two kinds told apart by the display
 * type. The fixed kind goes at its first direct hit or accepted splash; the movable one loses
 * durability through WearDown, and tap activations leave it as it is. The list entry ties the
 * words gum and ice to display types 0 and 1, the values of Type.
 */
#include "game/rules/overlays/CustomDurableCover.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/NormalPiece.h"

namespace Custom
{

static bool IsTapOrSwapOfSpecial(HitType hitType)
{
    return hitType == HitType::SINGLE_ACTIVATION || hitType == HitType::SINGLE_TOUCH_ACTIVATION;
}

CustomDurableCover::CustomDurableCover(Type type, int durability) : DurableCover(durability)
{
    SetDisplayType(int(type));
    SetLayer(Layer::LOCK_FRONT);
}

bool CustomDurableCover::CanCreateOn(const Tile& tile) const
{
    // Ice needs a piece that can move, while gum also takes an empty tile but no piece larger than
    // one cell.
    const Entity* piece = tile.Piece();
    if (IsMovable()) return piece && piece->CanMove();
    if (!IsFixed()) return DurableCover::CanCreateOn(tile);
    const IRect* rect = piece ? piece->As<IRect>() : nullptr;
    return !rect || rect->IsOneCell();
}

HitResult CustomDurableCover::HitOnFixed(HitType hitType)
{
    return {true, true, hitType != HitType::MATCH && !IsTapOrSwapOfSpecial(hitType)};
}

HitResult CustomDurableCover::HitOnMovable(const Tile& parentTile, HitType hitType)
{
    // A spent cover must not wear down again, so this test comes first.
    if (Durability() < 1) return HitResult::NONE;
    if (IsTapOrSwapOfSpecial(hitType)) return HitResult::PREVENT;

    HitResult result = WearDown();
    result.PreventHit = parentTile.Piece();
    if (!result.PreventHit) Q7NLogger::LogError("(CustomMovableDurableCover.Hit) Cannot has Piece : {}", parentTile);
    return result;
}

HitResult CustomDurableCover::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                                        Ability* hitAbility)
{
    if (!IsFixed()) return HitResult::PREVENT;
    // A plain piece keeps a splash off the gum on its tile; without one, a match or rainbow beside
    // it bursts the gum.
    const bool isOnPlainPiece = parentTile.Piece() && parentTile.Piece()->As<NormalPiece>();
    return CanSplashHitByHitType(hitType) && !isOnPlainPiece ? HitResult{true, true, true} : HitResult::NONE;
}

static const ListEntry covers(BlockerKind::All, EntityIndex::DURABLE_COVER, []
{
    return BlockerKind{.words = {{"gum", 0}, {"ice", 1}},
                       .prototype = New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1),
                       .worthToRockets = FlyawayPriorityGroup::NormalPiece};
});

}
