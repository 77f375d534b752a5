#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/ColoredPiece.h"
#include "match3/model/IPlayGameController.h"

namespace Gildrake
{

/// What comes at an entity: a direct hit on its tile, or the splash of one on a neighbour.
struct IncomingHit
{
    IPlayGameController& controller;
    Tile& parentTile;
    HitType type;
    Ability* ability;
    Tile* caller = nullptr; // of a splash: the neighbour,
    Entity* hitEntity = nullptr; // and what was hit there, if anything is left of it
};

/// The hit types whose splash wears an entity down.
enum class SplashedBy { Nothing, Match, MatchAndRainbow, Anything };

/// How a durable kind answers to hits.
struct HitRules
{
    SplashedBy splashedBy = SplashedBy::MatchAndRainbow;
    HitResult whileBusy = HitResult::PREVENT; // as long as the last hit is still shown
    bool shields = true; // a hit that it takes goes no deeper
};

/// Adds a durability, of which each hit takes one, to any base whose level record holds it. The rules say what the kinds differ
/// in; a kind with a rule of its own overrides AcceptsSplash or CheckHit, and what happens when it breaks is its CreateAbility.
template <std::derived_from<Entity> Base, HitRules Rules = HitRules{}> class Durable : public Base, public IDurability
{
public:
    int Durability() const override { return const_cast<Durable*>(this)->Stored(); }
    virtual void SetDurability(int value) { Stored() = value; }

    bool CanSplashHitByHitType(HitType hitType) const override
    {
        if (hitType == HitType::MATCH) return Rules.splashedBy != SplashedBy::Nothing;
        if (hitType == HitType::RAINBOW) return Rules.splashedBy >= SplashedBy::MatchAndRainbow;
        return Rules.splashedBy == SplashedBy::Anything;
    }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return CheckHit({controller, parentTile, hitType, hitAbility});
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        const IncomingHit splash{controller, parentTile, hitType, hitAbility, &caller, hitEntity};
        return this->CanSplashHitByHitType(hitType) && AcceptsSplash(splash) ? CheckHit(splash) : HitResult::NONE;
    }
    void OnBeforeDestroy(IPlayGameController& controller) override
    {
        if (Ref<Ability> ability = CreateAbility(controller)) this->SetAbility(std::move(ability));
    }

protected:
    using Base::Base;

    /// Whether a splash of an allowed type really counts.
    virtual bool AcceptsSplash(const IncomingHit& splash) const { return true; }

    virtual HitResult CheckHit(const IncomingHit& hit) { return this->GetMatchState() == MatchState::READY ? WearDown() : Rules.whileBusy; }
    HitResult WearDown()
    {
        if (Durability() == 0) return HitResult::NONE;
        SetDurability(Durability() - 1);
        return {true, Durability() < 1, Rules.shields};
    }

    /// What the entity does when it breaks, made for it alone. Nothing by default.
    virtual Ref<Ability> CreateAbility(IPlayGameController& controller) { return nullptr; }

private:
    int& Stored()
    {
        if constexpr (requires { this->parameter.Durability; }) return this->parameter.Durability;
        else return this->parameter.durability;
    }
};

/// Whether a blocker stays where it is, falls with the pieces, or can be swapped like them. A rooted one does not move, but lets
/// its tile count as empty for a swap.
enum class Mobility { Fixed, Rooted, Falls, Swaps };

/// An obstacle in place of a piece. It takes part in no match and keeps spreads away.
template <std::derived_from<Parameter> T, Mobility Moves = Mobility::Fixed, HitRules Rules = HitRules{}>
class Blocker : public Durable<Piece<T>, Rules>
{
public:
    bool CanMove() const override { return Moves == Mobility::Falls || Moves == Mobility::Swaps; }
    bool PreventSwap() const override { return Moves == Mobility::Fixed || Moves == Mobility::Falls; }
    bool PreventMatch() const override { return true; }
    bool CanMatch() const override { return false; }
    bool PreventSpread() const override { return true; }

protected:
    using Durable<Piece<T>, Rules>::Durable;
};

/// An obstacle that covers a rectangle. However many of its cells an ability reaches, it wears the blocker down by one.
template <std::derived_from<AbstractRectParameter> T, SplashedBy Splashes = SplashedBy::MatchAndRainbow>
class EntityWithRectBlockerPiece : public Durable<EntityWithRect<T>, HitRules{Splashes, HitResult::NONE}>
{
    using Base = Durable<EntityWithRect<T>, HitRules{Splashes, HitResult::NONE}>;

public:
    int DurabilityMax() const { return durabilityMax; }
    void SetDurability(int value) override { Base::SetDurability(std::clamp(value, 0, durabilityMax)); }

    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanPlacePiece() const override { return false; }

protected:
    EntityWithRectBlockerPiece(EntityIndex index, int durability, int durabilityMax, int width, int height)
        : Base(index, Layer::PIECE), durabilityMax(durabilityMax)
    {
        this->parameter.durability = durability;
        this->parameter.width = width;
        this->parameter.height = height;
    }

    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return true; }
    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = Base::CheckHit(hit);
        if (result.Changed && hit.ability && PreventMultiHitByAbility(hit.ability))
            this->AddResistanceFromAbility(hit.controller, hit.ability);
        return result;
    }

private:
    int durabilityMax;
};

}
