#pragma once

#include "game/rules/overlays/CustomNormalShade.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/EdgeDrawers.h"

namespace Custom
{

/// Shades join their neighbours, which are therefore drawn again whatever happens to one.
class CustomNormalShadeView : public ThemedBlockerView
{
    DESCRIBE(CustomNormalShadeView, ThemedBlockerView, rim)

public:
    bool HasAchieveAnimation() const override { return false; }
    bool IsRequireAdjacentUpdateOnCreate() const override { return true; }
    bool IsRequireAdjacentUpdateOnDestroy() const override { return true; }
    bool IsRequireAdjacentUpdateOnHit() const override { return true; }
    std::string GetDisplayText() const override;

private:
    Theme GetTheme() const override;
    void DrawIcon() override;

    Weak<Node> rim; // of the icon of sugar, which is as pale as glass
};

/// Is drawn anew when it is made, told of a change, or hit and still there.
class ShadeSubView : public CustomEntitySubView<CustomNormalShade>
{
    DESCRIBE(ShadeSubView, CustomEntitySubViewBase)

public:
    void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ptr<IEntityMoveStrategy> moveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;

protected:
    virtual void Prepare(Ptr<Tile> tile) {}
    virtual void Redraw(Ptr<Tile> tile) = 0;
    virtual void ShowCrash() = 0;
};

/// Jam in one layer or two, with berries strewn on it.
class BlueBerryShadeView : public ShadeSubView
{
    DESCRIBE(BlueBerryShadeView, ShadeSubView, blueBerryShade1, blueBerryShade2, blueBerryDeco1, blueBerryDeco2)

public:
    Node& SecondLayer() const { return blueBerryShade2->GetNode(); }

private:
    void Prepare(Ptr<Tile> tile) override;
    void Redraw(Ptr<Tile> tile) override;
    void ShowCrash() override;
    static void SetRandomTransform(Ptr<Node> target);

    Weak<EntityViewCornerDrawerHolder> blueBerryShade1, blueBerryShade2;
    Weak<Node> blueBerryDeco1, blueBerryDeco2;
};

}
