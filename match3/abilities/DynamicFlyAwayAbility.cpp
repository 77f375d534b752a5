/*
 * Launches flyers at planned goals and runs a landing ability where each arrives. Run takes fixed
 * flights or asks the game's strategy for them, then starts one FlyAwayAsync per flight without
 * waiting for it. Each flight is announced to its goal while in the air, and its landing tile is
 * worked out only on arrival. The two merge abilities deal with the merged pieces and the
 * departure themselves, then leave the flying to a new DynamicFlyAwayAbility.
 */
#include "match3/abilities/DynamicFlyAwayAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

static Ref<Ability> CopyOf(const Ref<Ability>& ability) { return ability ? ability->Clone() : nullptr; }

DynamicFlyAwayAbility::DynamicFlyAwayAbility(int flyCount, Ref<Ability> departureAbility, Ref<Ability> landAbility)
    : FlyAwayDeparture(std::move(departureAbility)), flyCount(flyCount), landAbility(std::move(landAbility))
{}

// The size is read before the list is moved, which happens only in the body. It fixes the number
// of flyers: setting other flights later does not change it.
DynamicFlyAwayAbility::DynamicFlyAwayAbility(Flights targets, Ref<Ability> departureAbility, Ref<Ability> landAbility)
    : DynamicFlyAwayAbility(int(targets.size()), std::move(departureAbility), std::move(landAbility))
{
    preTargets = std::move(targets);
}

DynamicFlyAwayAbility::DynamicFlyAwayAbility(const DynamicFlyAwayAbility& other)
    : FlyAwayDeparture(other), flyCount(other.flyCount), landAbility(CopyOf(other.landAbility))
{}

Task<> DynamicFlyAwayAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& start = FireOnFirst(targets);
    Depart(controller, targets);
    // Made once and kept, so later runs of this ability use the same one.
    if (!landAbility) landAbility = New<HitOneTileAbility>(HasSpread(), HitType::FLY_AWAY);

    const Flights flights = preTargets ? *preTargets : SearchFlyReceiver(controller, flyCount, targets, &start);
    int order = 0;
    for (const Ref<FlyAwayAttackData>& flight : flights)
    {
        FlyAwayAsync(controller, *flight, order).Start();
        // Flights beyond the count are dropped: with a count of 3 and five flights, orders 0, 1
        // and 2 start.
        if (++order >= flyCount) break;
    }
    co_return;
}

DynamicFlyAwayAbility::Flights DynamicFlyAwayAbility::SearchFlyReceiver(IPlayGameController& controller, int searchCount,
                                                                        const std::vector<Tile*>& ignoreTiles, Tile* startTile)
{
    // The cast gives null for a strategy that does not implement the dynamic interface.
    auto* strategy = dynamic_cast<IDynamicFlyawayAttackStrategy*>(&controller.Initializer().FlyAwayPieceAttackStrategy());
    if (!strategy)
        throw std::invalid_argument("DynamicFlyAwayAbility를 사용하려면 Initializer.FlyAwayPieceAttackStrategy가 "
                                    "IDynamicFlyAwayAttackStrategy이여야 합니다.");
    return strategy->GetDynamicFlyAwayData(controller, searchCount, ignoreTiles, this, startTile);
}

Task<> DynamicFlyAwayAbility::FlyAwayAsync(IPlayGameController& controller, FlyAwayAttackData& attackData, int order)
{
    // Whatever becomes of the flight, its goal does not wait for it for ever.
    struct Announcement
    {
        FlyAwayAttackData& flight;
        explicit Announcement(FlyAwayAttackData& flight) : flight(flight) { flight.Announce(); }
        ~Announcement() { flight.Withdraw(); }
    };
    {
        // This block ends before the landing, so the flight is withdrawn from its goal before the
        // landing ability runs. The destructor withdraws it as well when the show throws.
        const Announcement announcement(attackData);
        co_await Show(controller, [&attackData, order](IPlayGameView& view)
        {
            auto* handler = dynamic_cast<IDynamicFlyAwayAbilityHandler*>(&view);
            // A view that cannot steer flyers counts as finished, and the flight lands at once, as
            // it does without a view.
            return handler ? handler->OnDynamicFlyAway(attackData, order) : Task<>::Done();
        }).OrThrow();
    }
    co_await OnLandTarget(controller, attackData);
}

Task<> DynamicFlyAwayAbility::OnLandTarget(IPlayGameController& controller, FlyAwayAttackData& attackData)
{
    co_await landAbility->Run(controller, {GetCurrentTargetTile(controller, attackData)});
}

// Searches the board for the entity, since it may have moved since the launch. If no playing tile
// has it, or the flight has no entity, the stored tile is the goal.
Tile* DynamicFlyAwayAbility::GetCurrentTargetTile(IPlayGameController& controller, const FlyAwayAttackData& attackData)
{
    if (const Entity* entity = attackData.TargetEntity())
        for (Tile* tile : controller.PlayingTiles())
            if (tile->HasEntity(*entity)) return tile;
    return attackData.TargetTile();
}

// Gives the flight a new goal in mid-air. It is withdrawn first, while it still refers to the old
// goal, and announced again only once the new one is set.
void DynamicFlyAwayAbility::OnDestroyEntity(IPlayGameController& controller, FlyAwayAttackData& attackData)
{
    attackData.Withdraw();
    const Flights found = Guard([&] { return SearchFlyReceiver(controller, 1, {}, nullptr); });
    // With no other goal found, the flyer goes on to its stored tile and no longer follows an
    // entity.
    if (found.empty()) attackData.SetTarget(attackData.TargetTile(), nullptr);
    else attackData.SetTarget(found[0]->TargetTile(), found[0]->TargetEntity());
    attackData.Announce();

    if (const Ptr<IPlayGameView> view = controller.View())
        if (auto* handler = dynamic_cast<IDynamicFlyAwayAbilityHandler*>(view.Get()))
            Guard([&] { handler->OnDynamicFlyAwayChangeTarget(attackData); });
}

Task<> DynamicFlyAwayByMergeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnMerge(targets);
    DestroyMergedPieces(targets);
    Depart(controller, {targets[0]});
    CreateAbility()->Run(controller, {targets[0]}).Start();
    HitMergedTiles(controller, targets);
    co_return;
}

Ref<DynamicFlyAwayAbility> DynamicFlyAwayByMergeAbility::CreateAbility()
{
    // The departure ability is null because Run has already called Depart. The landing ability is
    // copied, so this one stays unchanged; if it is null, the new ability makes a single hit of
    // its own.
    return New<DynamicFlyAwayAbility>(flyCount, nullptr, CopyOf(landAbility));
}

bool DynamicFlyAwayWithEntityAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return targets.size() >= 3 && FlyAwayDeparture::CanUseAbility(controller, targets);
}

Task<> DynamicFlyAwayWithEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnMerge(targets);
    // Taken before the merged pieces are destroyed, as the carried ability comes from one of them.
    const Ref<Ability> carried = TakeCarriedAbility(controller, targets);
    DestroyMergedPieces(targets);
    HitMergedTiles(controller, targets);
    Depart(controller, {targets[0]});
    CreateAbility(carried)->Run(controller, {targets[0]}).Start();
    co_return;
}

Ref<DynamicFlyAwayAbility> DynamicFlyAwayWithEntityAbility::CreateAbility(Ref<Ability> landAbility)
{
    // Always a single flyer. Should nothing be carried, its landing becomes a single hit.
    return New<DynamicFlyAwayAbility>(1, nullptr, std::move(landAbility));
}

}
