/*
 * Takes a hit on a tile from the first test to the removal of what it destroys. HitWithValidator
 * lets a validator work out the results, spreads and splashes, and then SendHits makes one task
 * for each changed entity. Such a task waits for the controller and either makes the entity ready
 * again or passes it to DestroyEntityWithAbility. The entity's match state records how far it has
 * come, and Keep holds the tile until the tasks are over. A splash from a neighbour joins the same
 * path at SendHitEntity.
 */
#include "engine/core/GuardEach.h"
#include "match3/abilities/Ability.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Task<> Tile::Hit(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread)
{
    // The validator may live on this stack: it is used up before HitWithValidator returns, and the
    // tasks that go on get their own copies of the results.
    DefaultHitValidator validator;
    return HitWithValidator(controller, hitType, hitAbility, hasSpread, validator);
}

Task<> Tile::HitInfinite(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread)
{
    InfiniteHitValidator validator;
    return HitWithValidator(controller, hitType, hitAbility, hasSpread, validator);
}

Task<> Tile::HitWithValidator(IPlayGameController& controller, HitType hitType, Ptr<Ability> hitAbility, bool hasSpread,
                              IHitValidator& given)
{
    const HitState state = GetHitState(hitAbility.Get(), hitType);
    // A creator or a resistance ends the hit here, with no spread and no splash. A lock does not:
    // it goes on with another validator.
    if (state == HitState::HasCreator || state == HitState::HasResist) return Task<>::Done();

    // What the tile was like before the hit decides.
    const bool sendsSplash = CanSendSplashHit(), preventsSpread = PreventSpread();
    HitOnLockValidator onLock;
    // On a locked tile the caller's validator is not used. HitType::INFINITE never comes here as
    // Lock, since GetHitState skips the lock test for it.
    IHitValidator& validator = state == HitState::Lock ? onLock : given;
    validator.Validate(*this, controller, hitType, hitAbility.Get());

    if (CanCreateSpread(hasSpread, validator.traverseAllEntities, preventsSpread))
        Guard([&] { InteractionHelper::MakeSpread(controller, *this); });
    // Goes out before SendHits, whose tasks can remove the piece that the neighbours are told
    // about here.
    if (sendsSplash && hitType != HitType::NONE) SendSplashHit(controller, hitType, Piece(), hitAbility);

    std::vector<Task<>> reports = SendHits(controller, validator, hitType);
    return Keep(HoldDrop(), std::move(reports));
}

std::vector<Task<>> Tile::SendHits(IPlayGameController& controller, const IHitValidator& validator, HitType hitType)
{
    std::vector<Task<>> reports;
    // An entity whose result is not Changed gets no task, just as Answered left its match state
    // alone.
    for (const auto& [result, entity] : validator.hitResults)
        if (result.Changed) reports.push_back(SendHitEntity(controller, result, *entity, hitType));
    return reports;
}

static Task<> WaitFor(TileHold taken, std::vector<Task<>> reports)
{
    const TileHold hold = std::move(taken); // which ends with the wait, as a parameter does not
    // The tile stays held until the last report is in, in whatever order they finish.
    for (const Task<>& report : reports) co_await report;
}

Task<> Tile::Keep(TileHold hold, std::vector<Task<>> reports)
{
    // This is also true of an empty list, so a hit that changed nothing gives a finished task, and
    // the hold ends with this call.
    if (std::ranges::all_of(reports, &Task<>::IsDone)) return Task<>::Done(); // as in a copy, which waits for nothing
    return WaitFor(std::move(hold), std::move(reports));
}

// Runs for each changed entity, from a direct hit or a splash. Under SuppressMultiHit the tile
// notes the ability, and GetHitState then answers HasResist when the same one comes again.
void Tile::OnHitChanged(IPlayGameController& controller, Ability* hitAbility)
{
    if (controller.Initializer().SuppressMultiHit()) AddResistanceFromAbility(hitAbility);
}

HitResult Tile::HitEntity(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility)
{
    return Answered(controller, entity, hitType, hitAbility, entity.Hit(controller, *this, hitType, hitAbility));
}

HitResult Tile::HitEntityOnLock(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility)
{
    return Answered(controller, entity, hitType, hitAbility, entity.HitOnLock(controller, *this, hitType, hitAbility));
}

// The common end of HitEntity and HitEntityOnLock. The HIT state set here lasts until
// SendHitEntity is through; meanwhile an entity that asks for READY, as DummyPiece does, takes no
// second hit.
HitResult Tile::Answered(IPlayGameController& controller, Entity& entity, HitType hitType, Ability* hitAbility, HitResult result)
{
    if (!result.Changed) return result;
    OnHitChanged(controller, hitAbility);
    controller.OnHit(*this, entity, hitType, hitAbility);
    entity.SetMatchState(MatchState::HIT);
    return result;
}

Task<> Tile::SendHitEntity(IPlayGameController& controller, HitResult result, Entity& entity, HitType hitType)
{
    // Whatever fails, the entity goes or gets ready again: one that stays busy would never move or match.
    Guard([&] { controller.SendHitEntity(*this, entity, hitType); });
    // Comes before the wait for OnHitEntity, while OnBeforeDestroy follows after it.
    if (result.Destroyed) Guard([&] { entity.OnWillDestroy(controller); });
    co_await controller.OnHitEntity(*this, entity, hitType);
    if (result.Destroyed) co_await DestroyEntityWithAbility(controller, entity, hitType);
    else entity.SetMatchState(MatchState::READY);
}

// Gives true only when this call took the entity off the tile and marked it DESTROYED. The ability
// runs first, while the entity is still in its place, and the removal waits for it.
Task<bool> Tile::DestroyEntityWithAbility(IPlayGameController& controller, Ptr<Entity> entity, HitType hitType, bool ignoreEffect)
{
    if (!entity || !entity->CanDestroy()) co_return false;
    Guard([&] { entity->OnBeforeDestroy(controller); });

    const Ref<Ability> ability(entity->GetAbility());
    if (ability && Guard([&] { return ability->CanUseAbility(controller, {this}); }))
    {
        entity->SetMatchState(MatchState::USE_ABILITY);
        // An entity with a rectangle uses its ability from the cell that its X and Y name, not
        // from the one that was hit: at (2, 3) and hit on (3, 4), it runs from (2, 3).
        // CanUseAbility was still asked for the tile that was hit.
        const IRect* rect = entity->As<IRect>();
        Tile* root = rect ? controller.GetTile(rect->X(), rect->Y()) : nullptr; // a damaged level may name a cell off the board
        co_await ability->Run(controller, {root ? root : this});
    }

    if (!RemoveEntity(*entity))
    {
        if (entity->Index() != EntityIndex::MYSTERY_PIECE && EditorLogger::EnableLogWarning())
            EditorLogger::LogWarning(fmt::format("Cannot Remove Entity: {}, {}", *this, *entity));
        co_return false;
    }
    // Another call may have marked the entity already. Then it is gone from this tile too, but its
    // destruction is not sent a second time.
    if (entity->GetMatchState() == MatchState::DESTROYED) co_return false;
    entity->SetMatchState(MatchState::DESTROYED);
    co_await controller.SendDestroyEntity(*this, *entity, false, ignoreEffect, hitType);
    co_return true;
}

void Tile::SendSplashHit(IPlayGameController& controller, HitType hitType, Ptr<Entity> hitEntity, Ptr<Ability> hitAbility)
{
    // The neighbours' tasks are started and not awaited, so the task of the hit itself does not
    // cover them.
    GuardEach(AdjacentTiles(), [&](Tile* next) { next->SplashHit(controller, *this, hitType, hitEntity, hitAbility).Start(); });
}

bool Tile::CanSplashHit(IPlayGameController& controller) const
{
    return !IsLocked() && visible && (IsPlain() || !Any([](const Entity* entity) { return entity->PreventSplashHit(); })) &&
           controller.IsInsideCurrentCamera(*this);
}

Task<> Tile::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Ptr<Entity> hitEntity, Ptr<Ability> hitAbility)
{
    // CanSplashHit has ruled out a lock, so the second test turns away tiles with a creator or
    // with a resistance to this ability.
    if (!CanSplashHit(controller) || GetHitState(hitAbility.Get(), hitType) != HitState::CanHit) return Task<>::Done();

    if (IsPlain())
    {
        SetChecked(true);
        return Task<>::Done();
    }
    std::vector<Task<>> reports;
    // The order matters, because an entity can shield those after it. If the second of three
    // answers PreventHit, its own change still counts, but the third is not asked.
    for (const Ref<Entity>& entity : entities.Sorted())
    {
        const auto splash = [&] { return entity->SplashHit(controller, caller, hitType, hitEntity.Get(), *this, hitAbility.Get()); };
        const HitResult result = GuardOr(HitResult::PREVENT, splash);
        if (result.Changed)
        {
            entity->SetMatchState(MatchState::HIT);
            OnHitChanged(controller, hitAbility.Get());
            controller.OnSplashHit(*this, caller, hitType, hitEntity.Get(), *entity, hitAbility.Get());
            reports.push_back(SendHitEntity(controller, result, *entity, hitType));
        }
        if (result.PreventHit) break;
    }

    if (!reports.empty()) return Keep(Hold(LockType::Hit), std::move(reports));
    SetChecked(true);
    return Task<>::Done();
}

Task<> Tile::Convert(IPlayGameController& controller, Ref<Entity> entity, bool ignoreMission)
{
    // Has to be read before SetEntity puts the new entity into the same layer.
    const Ref<Entity> previous(GetEntity(entity->GetLayer()));
    SetEntity(entity, ignoreMission);
    co_await controller.OnConvert(*this, *entity, previous);
}

void Tile::ChangeEntity(IPlayGameController& controller, Tile& from, Layer layer)
{
    // There must be an entity in that layer. The reference is taken first, so that the entity is
    // still at hand between leaving one tile and entering the other.
    const Ref<Entity> entity(&*Ptr<Entity>(from.GetEntity(layer)));
    from.RemoveEntity(layer);
    AddOrUpdateEntity(entity);
    controller.OnChangeEntity(from, *this, *entity);
}

void Tile::ValidateEntities(IPlayGameController& controller)
{
    if (!Has<IValidateEntity>()) return;
    // Goes over a snapshot, since Validate is given the tile itself and may change its stack.
    for (const Ref<Entity>& entity : entities.Snapshot())
        if (IValidateEntity* validator = entity->As<IValidateEntity>()) Guard([&] { validator->Validate(*this, controller); });
}

void Tile::OnBeforeDestroy(IPlayGameController& controller)
{
    for (const Ref<Entity>& entity : entities.Snapshot()) Guard([&] { entity->OnBeforeDestroy(controller); });
}

// The list belongs to the tile and is filled anew by each call, so a caller must be done with it,
// or copy it, before asking this tile again.
const std::vector<Ref<Entity>>& Tile::GetOrCreateCanMoveEntities(IPlayGameController& controller, Tile& dropToTile,
                                                                 bool canSpawnByGlobalSetting)
{
    movables.clear();
    if (IsPlain())
    {
        movables.emplace_back(Piece());
        return movables;
    }
    std::vector<Ref<Entity>> created;
    for (const Ref<Entity>& entity : entities.Snapshot())
    {
        Ref<Entity> mover = Guard([&] { return entity->GetOrCreateCanMoveEntity(controller, *this, dropToTile, canSpawnByGlobalSetting); });
        if (!mover.Get()) continue;
        // A mover that is not the entity itself was made by it. These are reported together after
        // the loop, and not at all if there are none.
        if (mover != entity) created.push_back(mover);
        movables.push_back(std::move(mover));
    }
    if (!created.empty()) controller.OnCreateEntityAtCreator(*this, created);
    return movables;
}

}
