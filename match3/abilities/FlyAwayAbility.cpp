/*
 * Launches flyers from a tile and lets each bring an ability to the tile where it lands. A run
 * records where it fires, picks receivers through the game's attack strategy, starts the departure
 * ability if there is one, and starts one FlyAwayAsync per receiver without waiting for it. That
 * flight waits for the view, if there is one, and then runs the ability it carries on the
 * receiver. The merge kinds must read what they need from the two pieces before they destroy them,
 * so the order of their steps matters.
 */
#include "match3/abilities/FlyAwayAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

void FlyAwayDeparture::Depart(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // Copies of this ability share it, and a run leaves its traces.
    if (departureAbility) departureAbility->Clone()->Run(controller, std::move(targets)).Start();
}

void FlyAwayDeparture::FireOnMerge(const std::vector<Tile*>& targets)
{
    // The checked at() calls here throw when a merge comes with fewer than three targets, before
    // anything on the board has changed.
    SetTileOnActivated(targets.at(0));
    MergeSpread(targets.at(1)->CanInfectSpread() || targets.at(2)->CanInfectSpread());
}

void FlyAwayDeparture::DestroyMergedPieces(const std::vector<Tile*>& targets)
{
    // A tile whose piece is already gone is passed over.
    for (int i : {1, 2})
        if (Entity* piece = targets.at(size_t(i))->Piece()) targets[size_t(i)]->DestroyEntity(*piece);
}

void FlyAwayDeparture::HitMergedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    for (int i : {1, 2}) targets.at(size_t(i))->Hit(controller, HitType::ABILITY, nullptr, HasSpread()).Start();
}

// Needs both pieces still in place, so it must run before DestroyMergedPieces, and after
// FireOnMerge, which brings in the spread that is handed on here.
Ref<Ability> FlyAwayDeparture::TakeCarriedAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    const Ptr<Entity> carried = targets.at(1)->Piece(), flyer = targets.at(2)->Piece();
    // A piece may set its ability only in this call, as FlyAwayPiece does, so the ability is
    // fetched afterwards.
    carried->OnBeforeDestroy(controller);
    const Ref<Ability> ability(carried->GetAbility());
    const ColorIndex color = Ptr<IColor>(flyer->As<IColor>())->Color();
    ability->MergeSpread(HasSpread());
    // Only abilities that have a colour take it; the others are carried as they are.
    if (IColor* colored = dynamic_cast<IColor*>(ability.Get())) colored->SetColor(color);
    return ability;
}

std::vector<Tile*> AbstractFlyAwayAbility::SearchFlyReceiver(IPlayGameController& controller, int searchCount,
                                                             const std::vector<Tile*>& ignoreTiles)
{
    IFlyAwayPieceAttackStrategy& strategy = controller.Initializer().FlyAwayPieceAttackStrategy();
    return Guard([&] { return strategy.GetTargetTilesOrderByPriority(controller, searchCount, ignoreTiles, this); });
}

Task<> AbstractFlyAwayAbility::FlyAwayAsync(IPlayGameController& controller, std::vector<Tile*> targets, Tile& tile, ColorIndex color,
                                            Ref<Ability> entityAbility, int order)
{
    if (controller.View())
    {
        // Both holds end with this block, so the receiver is free again before the carried ability
        // runs on it. Without a view there is no flight to wait for, and the ability runs at once.
        const TileHold drop = tile.HoldDrop(), mark = tile.HoldFlyAway();
        co_await Show(controller, [=, &tile](IPlayGameView& view)
        {
            return view.OnFlyAway(*targets[0], tile, color, entityAbility, order);
        }).OrThrow();
    }
    co_await entityAbility->Run(controller, {&tile});
}

ColorIndex AbstractFlyAwayAbility::DrawColor(IPlayGameController& controller, const Tile& tile)
{
    // Drawn even when the piece's own colour wins, so the number of draws does not depend on what
    // stands on the tile.
    const ColorIndex drawn = controller.CalculateRandomColor();
    const IColor* colored = tile.Piece() ? tile.Piece()->As<IColor>() : nullptr;
    return colored ? colored->Color() : drawn;
}

Task<> FlyAwayAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const Tile& start = FireOnFirst(targets);
    const ColorIndex color = DrawColor(controller, start);
    Depart(controller, targets);

    // One landing ability serves all flyers of this run, since they bring the same hit and the
    // same spread.
    const Ref<Ability> landing = New<HitOneTileAbility>(HasSpread(), HitType::FLY_AWAY);
    int order = 0;
    // The receivers are chosen after Depart has started the departure ability, whereas the merge
    // kinds choose theirs first. The order runs from 0, so three receivers get 0, 1 and 2.
    for (Tile* receiver : SearchFlyReceiver(controller, flyCount, targets))
        FlyAwayAsync(controller, targets, *receiver, color, landing, order++).Start();
    co_return;
}

Task<> FlyAwayByMergeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnMerge(targets);
    const std::vector<Tile*> receivers = SearchFlyReceiver(controller, flyCount, targets);
    // Read before the pieces go: if the merge happens on the tile of one of them, its colour would
    // be lost afterwards.
    const ColorIndex color = DrawColor(controller, *targets[0]);
    DestroyMergedPieces(targets);
    Depart(controller, {targets[0]});

    int order = 0;
    for (Tile* receiver : receivers)
        FlyAwayAsync(controller, targets, *receiver, color, New<HitOneTileAbility>(HasSpread(), HitType::FLY_AWAY), order++).Start();
    HitMergedTiles(controller, targets);
    co_return;
}

Task<> FlyAwayWithEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnMerge(targets);
    const std::vector<Tile*> receivers = SearchFlyReceiver(controller, 1, targets);
    // The ability and the colour both come from pieces that the next steps remove, so neither line
    // can move below DestroyMergedPieces.
    const Ref<Ability> carried = TakeCarriedAbility(controller, targets);
    const ColorIndex color = targets[2]->GetColor();
    DestroyMergedPieces(targets);
    HitMergedTiles(controller, targets);
    Depart(controller, {targets[0]});

    int order = 0;
    // The search asked for one receiver at most, so the carried ability goes to a single tile.
    // With no receiver the loop does nothing, though the pieces are gone and their tiles hit.
    for (Tile* receiver : receivers) FlyAwayAsync(controller, targets, *receiver, color, carried, order++).Start();
    co_return;
}

Task<> FlyAwayWithEntityAbility::FlyAwayAsync(IPlayGameController& controller, std::vector<Tile*> targets, Tile& tile, ColorIndex color,
                                              Ref<Ability> entityAbility, int order)
{
    if (controller.View())
    {
        const TileHold hold = tile.Hold(LockType::Ability);
        co_await Show(controller, [=, &tile](IPlayGameView& view)
        {
            return view.OnFlyAway(*targets[0], tile, color, entityAbility, order);
        }).OrThrow();
    }
    // The carried ability replaces the plain landing hit of the other kinds, so the flyer's own
    // hit is made here, ahead of it. It is started and not awaited.
    tile.Hit(controller, HitType::FLY_AWAY, *this, HasSpread()).Start();
    co_await entityAbility->Run(controller, {&tile});
}

FlyAwayPiece::FlyAwayPiece(ColorIndex color, Ref<Ability> departureAbility)
    : ColoredSpecialPiece(EntityIndex::FLY_AWAY_PIECE, color), departureAbility(std::move(departureAbility))
{}

// A departure ability is cloned and a null one stays null, so the copy and the original do not
// change each other's.
FlyAwayPiece::FlyAwayPiece(const FlyAwayPiece& other)
    : ColoredSpecialPiece(other), departureAbility(other.departureAbility ? other.departureAbility->Clone() : nullptr)
{}

void FlyAwayPiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // Made only now, so the fly count is the one the game gives at this moment. The new ability
    // shares the departure ability with the piece, and Depart runs a clone of it.
    SetAbility(New<FlyAwayAbility>(controller.Initializer().FlyCount(), departureAbility));
}

}
