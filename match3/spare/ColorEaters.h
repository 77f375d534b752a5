#pragma once

#include "match3/blockers/Blocker.h"

namespace Gildrake
{

/// Swallows pieces of its colour that come to lie above it. No hit harms it.
class BaseEatColorEntity : public EntityWithParameter<ColorParameter>, public IColor, public IValidateEntity
{
public:
    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }

    bool CanMove() const override { return false; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventSpread() const override { return true; }

    /// The kinds that it eats; none stands for all.
    const std::vector<EntityIndex>& CanEatTypes() const { return canEatTypes; }
    void SetCanEatTypes(std::vector<EntityIndex> types) { canEatTypes = std::move(types); }

    virtual bool CanEatEntity(const Entity& entity) const;
    virtual bool CanEat(const Tile& dropFromTile) const;

protected:
    BaseEatColorEntity(ColorIndex color, EntityIndex index, Layer layer) : EntityWithParameter(index, layer) { parameter.Color = color; }

    /// What can move on the one tile slides into the other and is gone, without counting for anything.
    Task<> Swallow(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile);

private:
    std::vector<EntityIndex> canEatTypes;
};

/// Eats one piece, and becomes a line piece.
class EatColorPanel : public BaseEatColorEntity
{
    ENTITY(EatColorPanel)

public:
    explicit EatColorPanel(ColorIndex color = ColorIndex::RANDOM);

    bool PreventSplashHit() const override { return true; }
    bool IsExcludePiece() const override { return true; }

    bool CanEat(const Tile& dropFromTile) const override { return !didEat && BaseEatColorEntity::CanEat(dropFromTile); }
    void Validate(Tile& tile, IPlayGameController& controller) override;

private:
    Task<> Eat(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile);

    bool didEat = false;
};

/// Eats three pieces from the tile right above it, and then hits all of its colour.
class FillColorPiece : public BaseEatColorEntity, public IDurability
{
    ENTITY(FillColorPiece)

public:
    explicit FillColorPiece(ColorIndex color = ColorIndex::RANDOM);

    virtual int DURABILITY_MAX() const { return 3; }
    int Durability() const override { return DURABILITY_MAX() - eaten; }

    bool PreventSwap() const override { return true; }

    void Validate(Tile& tile, IPlayGameController& controller) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;

private:
    Task<> Eat(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile, bool destroyed);

    int eaten = 0;
};

}
