/*
 * Runs a spreader that throws normal pieces of its colour until the goal is covered, and is then
 * switched off together with the others of its class on the board. The flag sits in each object,
 * but SetAllActive writes the same value to them together, so one machine can answer for the
 * board. Spread switches them off, CheckHit deals with hits on a machine that is off, and
 * OnRecoverPlay sets the flag afresh.
 */
#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"

#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

HitResult CustomPermanentNormalPieceSpreader::CheckHit(const IncomingHit& hit)
{
    const HitResult result = PermanentNormalPieceSpreader::CheckHit(hit);
    // The flag is read after the base call, so a machine that was switched off during that call is
    // caught too. Fly-aways still aiming at it are then told to look elsewhere.
    if (!result.Changed || isActiveSpreader) return result;
    hit.parentTile.OnEntityChanged();
    SendDestroyToComingFlyaway(hit.controller);
    return result;
}

void CustomPermanentNormalPieceSpreader::Spread(IPlayGameController& controller, Ability* hitAbility)
{
    if (controller.Initializer().PlaysPartByPart()) return SpreadAnyway(controller, hitAbility);
    // Taken before the throw, which may itself change what is lacking. If ThrowCount() were 3, the
    // machines would stay on with 5 lacking, but go off with 3 or fewer, since this throw covers
    // the rest.
    const int lacking = GetTotalRemainThrowCount(controller);
    PermanentNormalPieceSpreader::Spread(controller, hitAbility);
    if (lacking <= ThrowCount()) SetAllActive(controller, false);
}

void CustomPermanentNormalPieceSpreader::SpreadAnyway(IPlayGameController& controller, Ability* hitAbility)
{
    // The ability is started and not awaited, so it has to own what it needs. It gets no test for
    // a covered goal, unlike the one from GetSpreadAbility.
    const auto ability = New<CustomSpreadPieceAnywayAbility>(ThrowCount(), Spreading::CreateNormalPiece(controller, Color()),
                                                             Spreading::TilesOfMatch(hitAbility), TimeOut);
    ability->Run(controller, {GetTile(controller)}).Start();
}

Ref<AbstractSpreadPieceAbility> CustomPermanentNormalPieceSpreader::GetSpreadAbility(IPlayGameController& controller, int throwCount,
                                                                                     Ref<Entity> createEntity,
                                                                                     std::vector<Tile*> ignoreTiles)
{
    // The colour is copied, so the test does not depend on the machine still being there. The
    // controller is held by reference and must outlive the ability.
    const auto isCovered = [&controller, color = Color()] { return Spreading::LackingOfColor(controller, color) < 1; };
    return New<CustomSpreadPieceAnywayAbility>(throwCount, std::move(createEntity), std::move(ignoreTiles), TimeOut, isCovered);
}

void CustomPermanentNormalPieceSpreader::OnRecoverPlay(IPlayGameController& controller)
{
    PermanentNormalPieceSpreader::OnRecoverPlay(controller);
    SetAllActive(controller, IsActive(controller));
}

void CustomPermanentNormalPieceSpreader::SetAllActive(const IGameController& controller, bool value)
{
    // Goes over the whole board and hidden entities as well, so that a machine out of sight when
    // the goal is covered does not turn up later still switched on.
    for (const Tile* tile : controller.Tiles())
        if (auto* machine = tile->GetEntityIncludeHide<CustomPermanentNormalPieceSpreader>()) machine->isActiveSpreader = value;
}

static FlyawayRating WorthOfMachine(const FlyawayCandidate& machine)
{
    if (!machine.As<CustomPermanentNormalPieceSpreader>().IsActiveSpreader()) return {};
    return machine.Durability() == 1 ? FlyawayPriorityGroup::SpecialBlocker : FlyawayPriorityGroup::MovableBlocker;
}

static const ListEntry machine(BlockerKind::All, EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER, []
{ return BlockerKind{.words = {{"machine"}}, .prototype = New<CustomPermanentNormalPieceSpreader>(), .worthToRockets = WorthOfMachine}; });

}
