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

/// The hits that splash most kinds.
constexpr bool IsMatchOrRainbow(HitType hitType) { return hitType == HitType::MATCH || hitType == HitType::RAINBOW; }

/// The hit types whose splash wears an entity down. One that takes anything names none of them beforehand.
enum class SplashedBy { Nothing, Match, MatchAndRainbow, Anything };

/// How a kind answers to hits.
struct HitRules
{
    SplashedBy splashedBy = SplashedBy::MatchAndRainbow;
    HitResult whileBusy = HitResult::PREVENT; // as long as the last hit is still shown
    bool shields = true; // a hit that it takes goes no deeper
    HitResult otherSplashes = HitResult::NONE; // to those that don't count
};

/// Leads every direct hit, and the splashes that the rules allow, to CheckHit. A kind with a rule of its own overrides that or
/// AcceptsSplash. What it does when it goes, broken or not, is its CreateAbility; what only the hit that breaks it sets off,
/// CheckHit gives it as its ability.
template <std::derived_from<Entity> Base, HitRules Rules = HitRules{}> class Hittable : public Base
{
public:
    bool CanSplashHitByHitType(HitType hitType) const override
    {
        if (Rules.splashedBy == SplashedBy::Match) return hitType == HitType::MATCH;
        return Rules.splashedBy == SplashedBy::MatchAndRainbow && IsMatchOrRainbow(hitType);
    }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return CheckHit({controller, parentTile, hitType, hitAbility});
    }

    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        const IncomingHit splash{controller, parentTile, hitType, hitAbility, &caller, hitEntity};
        const bool counts = Rules.splashedBy == SplashedBy::Anything || this->CanSplashHitByHitType(hitType);
        return counts && AcceptsSplash(splash) ? CheckHit(splash) : Rules.otherSplashes;
    }

    void OnBeforeDestroy(IPlayGameController& controller) override
    {
        if (Ref<Ability> ability = CreateAbility(controller)) this->SetAbility(std::move(ability));
    }

protected:
    using Base::Base;

    /// Its last hit is still shown, or it is going.
    bool IsBusy() const { return this->GetMatchState() != MatchState::READY; }

    /// Whether a splash of an allowed type really counts.
    virtual bool AcceptsSplash(const IncomingHit& splash) const { return true; }

    /// By default it takes the hit, and is none the worse for it.
    virtual HitResult CheckHit(const IncomingHit& hit) { return IsBusy() ? Rules.whileBusy : HitResult{true, false, Rules.shields}; }

    /// What the entity does when it goes, made for it alone. Nothing by default.
    virtual Ref<Ability> CreateAbility(IPlayGameController& controller) { return nullptr; }
};

/// Adds a durability, of which each hit takes one, to any base whose level record holds it.
template <std::derived_from<Entity> Base, HitRules Rules = HitRules{}> class Durable : public Hittable<Base, Rules>, public IDurability
{
public:
    int Durability() const override { return const_cast<Durable*>(this)->Stored(); }
    virtual void SetDurability(int value) { Stored() = value; }

protected:
    using Hittable<Base, Rules>::Hittable;

    HitResult CheckHit(const IncomingHit& hit) override { return this->IsBusy() ? Rules.whileBusy : WearDown(); }

    /// Takes one point, busy or not. One that a level gives less than none goes at once: else hits until it breaks would never end.
    HitResult WearDown()
    {
        if (Durability() == 0) return HitResult::NONE;
        SetDurability(std::max(Durability(), -std::numeric_limits<int>::max()) - 1);
        return {true, Durability() < 1, Rules.shields};
    }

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

/// Stands in place of a piece. It takes part in no match and keeps spreads away.
template <std::derived_from<Entity> Base, Mobility Moves = Mobility::Fixed> class Obstacle : public Base
{
public:
    bool CanMove() const override { return Moves == Mobility::Falls || Moves == Mobility::Swaps; }
    bool PreventSwap() const override { return Moves == Mobility::Fixed || Moves == Mobility::Falls; }
    bool PreventMatch() const override { return true; }
    bool CanMatch() const override { return false; }
    bool PreventSpread() const override { return true; }
    bool CanPlacePiece() const override { return false; }

protected:
    using Base::Base;
};

/// An obstacle on one tile that hits wear down.
template <std::derived_from<Parameter> T, Mobility Moves = Mobility::Fixed, HitRules Rules = HitRules{}>
class Blocker : public Obstacle<Durable<Piece<T>, Rules>, Moves>
{
protected:
    explicit Blocker(EntityIndex index, int durability = 0) : Blocker::Obstacle(index) { this->parameter.Durability = durability; }
};

/// The same over a rectangle. However many of its cells an ability reaches, it wears the blocker down by one.
template <std::derived_from<AbstractRectParameter> T, HitRules Rules = HitRules{}>
class RectBlocker : public Obstacle<Durable<EntityWithRect<T>, Rules>>
{
protected:
    RectBlocker(EntityIndex index, int durability, int width, int height) : RectBlocker::Obstacle(index, Layer::PIECE)
    {
        this->parameter.durability = durability;
        this->parameter.width = width;
        this->parameter.height = height;
    }

    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return true; }

    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = RectBlocker::Obstacle::CheckHit(hit);
        if (result.Changed) this->CheckMultiHitByAbility(hit.controller, hit.ability);
        return result;
    }
};

/// One whose durability has a maximum.
template <std::derived_from<AbstractRectParameter> T, SplashedBy Splashes = SplashedBy::MatchAndRainbow>
class EntityWithRectBlockerPiece : public RectBlocker<T, HitRules{Splashes, HitResult::NONE}>
{
    using Base = RectBlocker<T, HitRules{Splashes, HitResult::NONE}>;

public:
    int DurabilityMax() const { return durabilityMax; }
    void SetDurability(int value) override { Base::SetDurability(std::clamp(value, 0, durabilityMax)); }

protected:
    EntityWithRectBlockerPiece(EntityIndex index, int durability, int durabilityMax, int width, int height)
        : Base(index, durability, width, height), durabilityMax(durabilityMax)
    {}

    void SetDurabilityMax(int value) { durabilityMax = value; }

private:
    int durabilityMax;
};

/// Gives a blocker the colour of its record. Neighbouring matches count only in that colour, and so do missions.
template <std::derived_from<Entity> Base> class OfOneColor : public Base, public IColor
{
public:
    ColorIndex Color() const override { return this->parameter.Color; }
    void SetColor(ColorIndex color) override { this->parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return missionEntity.Index() == this->Index() && IsMissionOfColor(missionEntity, Color());
    }

protected:
    using Base::Base;

    bool AcceptsSplash(const IncomingHit& splash) const override
    {
        const Entity* piece = splash.caller->Piece();
        const IColor* colored = piece ? piece->As<IColor>() : nullptr;
        return colored && colored->Color() == Color();
    }
};

}
