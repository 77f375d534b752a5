/*
 * Plays out a match on the board: the matched tiles are hit without waiting for them, the selected
 * tile is hit and awaited, and then the new piece is put there. Locks on the tiles mark each
 * stage, so the order in which they are taken and released matters.
 */
#include "match3/matching/MatchAbility.h"

#include "match3/matching/InteractionHelper.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<> MatchAbility::Run(IPlayGameController& controller, std::vector<Tile*>)
{
    // The spread is merged before the first hit because HitAsync asks HasSpread for each tile.
    MergeSpread(matchInteraction->CanInfectSpread());
    for (Tile* tile : matchInteraction->MatchedTiles()) HitAsync(*tile, controller).Start();
    co_await HitAsync(*matchInteraction->SelectedTile(), controller);
    co_await CheckMakeEntity(controller);
}

// This is no coroutine: validating and sending the hits happen during the call itself, and only
// the reports are left in the returned task.
Task<> MatchAbility::HitAsync(Tile& tile, IPlayGameController& controller)
{
    const HitType hitType = tile.CanSingleTouchActivation() ? HitType::SINGLE_ACTIVATION : HitType::MATCH;
    DefaultHitValidator validator;
    {
        // The lock by which the match holds the tile would keep out its own hits.
        struct Unlocked
        {
            Tile& tile;
            explicit Unlocked(Tile& tile) : tile(tile) { tile.Unlock(LockType::Match); }
            ~Unlocked() { tile.Lock(LockType::Match); }
        } unlocked(tile);

        // Both are read before Validate, so they describe the tile as it was before the hit.
        const bool canSplash = tile.CanSendSplashHit(), preventSpread = tile.PreventSpread();
        validator.Validate(tile, controller, hitType, this);
        if (tile.CanCreateSpread(HasSpread(), validator.traverseAllEntities, preventSpread))
            InteractionHelper::MakeSpread(controller, tile);
        if (canSplash) tile.SendSplashHit(controller, hitType, tile.Piece(), this);
    }

    // The hold is moved into Keep together with the reports, so it does not end when this function
    // returns.
    TileHold hold = tile.Hold(LockType::Hit);
    std::vector<Task<>> reports = tile.SendHits(controller, validator, hitType);
    return Tile::Keep(std::move(hold), std::move(reports));
}

Task<> MatchAbility::CheckMakeEntity(IPlayGameController& controller)
{
    Tile& selected = *matchInteraction->SelectedTile();
    if (!selected.CanMakeEntity() || !matchInteraction->matchCondition) co_return;
    const Ref<Entity> entity = matchInteraction->matchCondition->MakeEntity(controller, *matchInteraction);
    if (!entity) co_return;

    // The piece is on the board before the view hears of it, so a game without a view ends up with
    // the same board.
    selected.SetEntity(entity);
    if (!controller.View()) co_return;
    const TileHold hold = selected.Hold(LockType::SetEntity);
    co_await controller.View()->OnMakeEntity(selected, *entity, MakeEntityReason::MATCH);
}

}
