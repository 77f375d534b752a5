/*
 * Holds what lies over a piece and answers for its hits: a cover that wears down, and an
 * attachment that goes with the first hit. A step after the match makes new covers on panels, and
 * a cover that finds itself on an unsuitable tile removes itself.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Takes the direct hits that are meant for the normal piece below, even while the last one is still shown.
class DurableCover : public Durable<EntityWithParameter<DurabilityParameter>, HitRules{.splashedBy = SplashedBy::Nothing}>
{
    ENTITY(DurableCover)

public:
    explicit DurableCover(int durability = 1) : Durable(EntityIndex::DURABLE_COVER, Layer::COVER) { parameter.Durability = durability; }

    virtual int DURABILITY_MAX() const { return 1; }
    virtual bool CanCreateOn(const Tile& tile) const { return tile.HasEntity(EntityIndex::NORMAL_PIECE); }

    bool PreventSplashHit() const override { return true; }
    bool CanShuffle() const override { return true; }
    bool PreventGrow() const override { return true; }
    bool PreventPropagate() const override { return true; }
    bool PreventMerge() const override { return true; }
    bool PreventClimberChange() const override { return true; }

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override
    {
        // The piece has to be on the tile before its cover, or the cover is destroyed at once. A
        // derived cover can accept other pieces through CanCreateOn.
        if (!CanCreateOn(tile)) tile.DestroyEntity(*this, HitType::NONE, true, true);
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override { return WearDown(); }
};

/// Covers the normal pieces that stand on cover panels.
class CheckCoverPanelStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    // Wider than the test in Activate: a tile that already has a cover counts here, but gets no
    // second one there.
    bool IsValidForStep(Tile& tile) const override
    {
        return tile.HasEntity(EntityIndex::DURABLE_COVER) || tile.HasEntity(EntityIndex::MAKE_DURABLE_COVER_PANEL);
    }

protected:
    // An override can admit other kinds of pieces, but Activate still asks for a colour and for a
    // tile without a cover. The new cover then applies its own CanCreateOn, so the two should
    // agree.
    virtual bool CanMakeCover(const Tile& tile) const { return tile.HasEntity(EntityIndex::NORMAL_PIECE); }
};

/// Sticks to a piece and goes with its first hit, which it lets through.
class Attachment : public EntityWithParameter<ZeroParameter>
{
    ENTITY(Attachment)

public:
    Attachment() : EntityWithParameter(EntityIndex::ATTACHMENT, Layer::ATTACHMENT) {}

    bool PreventSendSplashHit() const override { return false; }
    bool CanShuffle() const override { return true; }
    // Unlike a cover, which prevents growing and propagating, an attachment leaves the piece free
    // to do both.
    bool CanGrow() const override { return true; }
    bool CanPropagate() const override { return true; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        // The same answer for any hit type or ability; no durability is counted.
        return {true, true, false};
    }
};

}
