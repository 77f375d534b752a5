#pragma once

#include "match3/model/Tile.h"

namespace Gildrake
{

template <std::derived_from<Parameter> T> class EntityWithParameter : public WithParameter<T, Entity>
{
public:
    T* GetParameter() override { return &this->parameter; }
    const T* GetParameter() const { return &this->parameter; }

protected:
    using WithParameter<T, Entity>::WithParameter;
};

/// Adds the record in which an interrupted level keeps what the entity did: WithRecovery<DurabilityParameter, Piece<ZeroParameter>>.
template <std::derived_from<Parameter> Recovery, std::derived_from<Entity> Base> class WithRecovery : public Base
{
public:
    Recovery recoveryParameter;

    Recovery* GetRecoveryParameter() override { return &recoveryParameter; }

protected:
    using Base::Base;
};

/// What stands on the layer PIECE. No piece can be placed on it.
template <std::derived_from<Parameter> T> class Piece : public EntityWithParameter<T>
{
public:
    bool CanPlacePiece() const override { return false; }

protected:
    explicit Piece(EntityIndex index) : EntityWithParameter<T>(index, Layer::PIECE) {}
};

/// What all entities that cover a rectangle have in common, whatever their record. `rect` is the entity itself.
struct RectPlacement
{
    static void Spread(Entity& entity, IRect& rect, IGameController& controller, Tile& tile);
    static void Apply(Entity& entity, IRect& rect, IEditGameController& controller, Tile& tile);
    static void UndoApply(Entity& found, IRect& rect, IEditGameController& controller);
    static void AddResistance(const IRect& rect, IGameController& controller, Ability* hitAbility);
    static std::string ToString(const Entity& entity, const IRect& rect);
};

/// An entity that covers a rectangle of cells. It is set on its root, the lowest and leftmost cell, spreads from there over the
/// others, and counts for missions on its root only.
template <std::derived_from<AbstractRectParameter> T> class EntityWithRect : public EntityWithParameter<T>, public IRect
{
public:
    using Entity::OnCreateInGame;
    using IRect::Area;

    AbstractRectParameter& Area() override { return this->parameter; }

    std::string ToString() const override { return RectPlacement::ToString(*this, *this); }
    bool CanSerialize(const Tile& tile) const override { return IsRootTile(tile); }
    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return !IsOneCell(); }
    bool CanMoveOnConveyor() const override { return false; }
    bool CanMatch() const override { return false; }
    bool PreventGrow() const override { return !IsOneCell(); }
    bool PreventBossMove() const override { return !IsOneCell(); }
    bool CanBeHidden() const override { return false; }
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return tile && IsRootTile(*tile) && Entity::IsAchievableMission(tile, missionEntity);
    }

    void OnCreateInGame(IPlayGameController& controller, Tile& tile) override { UpdateRectParameter(tile); }
    void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) override
    {
        if (IsParameterInvalid()) UpdateRectParameter(tile);
        if (IsRootTile(tile)) RectPlacement::Spread(*this, *this, controller, tile);
    }
    void OnSwapped(Tile& current) override
    {
        if (IsOneCell()) UpdateRectParameter(current);
    }
    void OnMoved(IPlayGameController& controller, Tile& fromTile, Tile& toTile) override { UpdateRectParameter(toTile); }
    void OnResize(const Tile& previousTile, const Tile& tile) override
    {
        if (IsRootTile(previousTile)) SetPivot(tile);
    }

    void Apply(IEditGameController& controller, Tile* tile) override { RectPlacement::Apply(*this, *this, controller, *Ptr<Tile>(tile)); }
    void UndoApply(IEditGameController& controller, Tile& tile) override
    {
        Entity* found = tile.GetEntity(this->Index());
        if (!found) Entity::UndoApply(controller, tile);
        else RectPlacement::UndoApply(*found, *Ptr<IRect>(found->As<IRect>()), controller);
    }

protected:
    using EntityWithParameter<T>::EntityWithParameter;

    /// The level says nothing of its size.
    bool IsParameterInvalid() const { return this->parameter.width == 0 || this->parameter.height == 0; }

    void UpdateRectParameter(const Tile& tile)
    {
        if (IsParameterInvalid()) this->parameter.width = this->parameter.height = 1;
        SetPivot(tile);
    }

    /// True when one ability must hit the whole rectangle only once: then the hit records it with AddResistanceFromAbility.
    virtual bool PreventMultiHitByAbility(Ability* hitAbility) const { return false; }
    void AddResistanceFromAbility(IPlayGameController& controller, Ability* hitAbility)
    {
        RectPlacement::AddResistance(*this, controller, hitAbility);
    }
    void CheckMultiHitByAbility(IPlayGameController& controller, Ability* hitAbility)
    {
        if (hitAbility && PreventMultiHitByAbility(hitAbility)) AddResistanceFromAbility(controller, hitAbility);
    }
};

}
