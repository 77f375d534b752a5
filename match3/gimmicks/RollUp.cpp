/*
 * Takes a strip apart from its end, one tile a hit, and lays or removes strips in the editor. A
 * hit on an inner tile is sent on to the end tile, whose piece hands its role to the one before it
 * and is then taken. The new end resists until the old one is reported destroyed or its own match
 * state is set to READY. In the editor a strip is removed as a whole, by following the directions
 * stored in each piece.
 */
#include "match3/gimmicks/RollUp.h"

#include "foundation/logging/Debugger.h"
#include "match3/abilities/HitAbility.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/PathExtension.h"

using namespace Engine;

namespace Gildrake
{

// ---- in play

bool RollUp::HasResistance(HitType hitType, Ability* hitAbility) const
{
    // What counts is the ability that took the tile beyond, not the one that hits now. After a
    // match there is none, the cast gives null, and the new end resists.
    return isChange && !dynamic_cast<const HitOneTileAbility*>(prevHitAbility.Get());
}

HitResult RollUp::CheckHit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (HasResistance(hitType, hitAbility) || GetMatchState() != MatchState::READY) return HitResult::NONE;
    if (Type() == PathType::SINGLE) return {true, true, true};

    // With tiles A, B and C, where C is the end, a hit on A goes to C and A answers PREVENT. C
    // finds itself to be the end, turns B into END and is taken, which leaves A and B.
    Tile* end = PathExtension::GetEndTileOf(this, &parentTile);
    if (end != &parentTile)
    {
        if (end) end->Hit(controller, hitType, hitAbility).Start();
        return HitResult::PREVENT;
    }
    if (Type() != PathType::END)
    {
        Q7NPlatform::Diagnostics::Debugger::Assert(
            false, fmt::format("RollUp.CheckHit :: EndTile's Type is not PathType.END : {}", NameOf(Type())));
        return {true, true, true};
    }
    // The connected tiles are marked before the next line changes the type of one of them. A
    // HitRandomAbility leaves no mark.
    if (!dynamic_cast<HitRandomAbility*>(hitAbility)) AddResistanceFromAbility(controller, hitAbility);
    ChangeEndRollUpTile(controller, parentTile, *this, hitAbility);
    return {true, true, true};
}

void RollUp::AddResistanceFromAbility(IPlayGameController& controller, Ability* hitAbility)
{
    // A match brings no ability to mark the tiles with; there the isChange flag of the new end
    // does the holding back.
    if (!hitAbility) return;
    for (Tile* tile : PathExtension::GetSortedConnectedTiles(*this, controller)) tile->AddResistanceFromAbility(hitAbility);
}

void RollUp::ChangeEndRollUpTile(IPlayGameController& controller, Tile& tile, RollUp& piece, Ability* hitAbility)
{
    Tile* before = PathExtension::PrevTileOrDefault(*this, tile);
    RollUp* end = before ? dynamic_cast<RollUp*>(before->GetEntity(Layer::PASS_THROUGH)) : nullptr;
    if (!end) return;
    end->ChangeType(*this, hitAbility);
    controller.OnChangeEntity(*before, *end);
}

void RollUp::ChangeType(RollUp& rollUp, Ability* hitAbility)
{
    // A BEGIN has nothing before it, so it is now the whole strip, and CheckHit takes a SINGLE
    // without looking for another end.
    SetType(Type() == PathType::BEGIN ? PathType::SINGLE : PathType::END);
    prevHitAbility = Ref<Ability>(hitAbility);
    isChange = true;
    destroyed = &rollUp;
}

bool RollUp::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity)
{
    // A piece that was never made the end remembers nothing, so the comparison fails and it
    // ignores the event. prevHitAbility may stay, since it is read only while isChange is set.
    if (destroyed.IfAlive() != &destroyedEntity) return false;
    isChange = false;
    destroyed = nullptr;
    return false;
}

void RollUp::SetMatchState(MatchState state)
{
    PathEntity::SetMatchState(state);
    if (state != MatchState::READY) return;
    prevHitAbility = nullptr;
    isChange = false;
}

int RollUp::DistanceFromEnd(IPlayGameController& controller, Tile& tile) { return PathExtension::GetDistanceFromEnd<RollUp>(&tile); }

// ---- in the editor

void RollUp::Apply(IEditGameController& controller, Tile* tile)
{
    Ptr<Tile>(tile)->SetEntity(Clone());
    tile->ValidatePiece(Layer::PASS_THROUGH);
}

void RollUp::UndoApply(IEditGameController& controller, Tile& tile)
{
    if (!tile.HasLayer(Layer::PASS_THROUGH)) return;
    // Passing the tile as its own predecessor lets the removal run both ways from it.
    if (tile.HasEntity(EntityIndex::ROLL_UP)) return RemoveConnectedRollUps(controller, &tile, &tile);
    tile.DestroyEntity(Layer::PASS_THROUGH);
    tile.ValidatePiece(Layer::PIECE);
}

void RollUp::RemoveConnectedRollUps(IEditGameController& controller, Tile* current, const Tile* before)
{
    // The reference keeps the piece alive past DestroyEntity, because its two directions are read
    // afterwards.
    const Ref<RollUp> removed(current ? current->GetEntity<RollUp>() : nullptr);
    if (!removed) return;
    current->DestroyEntity(Layer::PASS_THROUGH);
    current->ValidatePiece(Layer::PIECE);
    // Skipping the tile it came from keeps the walk going outwards. Each piece is gone before its
    // neighbours are visited, so a closed ring ends too.
    for (Direction direction : {removed->parameter.input, removed->parameter.output})
        if (Tile* next = current->Neighbour(direction); next != before) RemoveConnectedRollUps(controller, next, current);
}

void RollUp::DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) { SetRollUpDirection(controller, tiles); }

void RollUp::SetRollUpDirection(IGameController& controller, const std::vector<Tile*>& tiles)
{
    auto rollUpOn = [](const Tile* tile) { return tile ? tile->GetEntity<RollUp>() : nullptr; };
    // Places are set on the whole strip before the first change is reported, so a listener never
    // meets a half-directed strip.
    for (size_t i = 0; i < tiles.size(); ++i)
        if (RollUp* rollUp = rollUpOn(tiles[i])) rollUp->SetPlace(PathPlaceAlong(tiles, i));
    for (Tile* tile : tiles)
        if (RollUp* rollUp = rollUpOn(tile)) controller.OnChangeEntity(*tile, *rollUp);
}

}
