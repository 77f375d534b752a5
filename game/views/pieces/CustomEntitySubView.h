#pragma once

#include "game/views/pieces/CustomEntityView.h"

namespace Custom
{

/// What all themes share, whatever their entity.
class CustomEntitySubViewBase : public Component, public IEntitySubView
{
    DESCRIBE(CustomEntitySubViewBase, Component)

public:
    Gildrake::DrawMode DrawMode() const { return drawMode; }

    void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ptr<IEntityMoveStrategy> moveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override { return Task<>::Done(); }
    Task<> OnDestroyEntity(IGameView&, bool) override { return Task<>::Done(); }
    void DestroySelf() override;
    virtual void OnCreateByThrow(ICustomThrowTarget& throwTarget) { throwTarget.SetIsThrowing(false); }

    virtual void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName);
    void SetRectSize(Ptr<Node> rectOffset, float scaleOnOneTile);

protected:
    virtual void Draw() {} // for each entity of its kind that it serves
    virtual void OnCreateInGame() { ResetRenderers(SortingLayer::Game, "MaskSprite3"); }
    virtual void OnCreateInEditor(Layer visibleMaxLayer);
    virtual void OnCreateInEditorForPlacement() { ResetRenderers(SortingLayer::Tool, "MaskSprite0"); }
    virtual void OnCreateInMission() { ResetRenderers(SortingLayer::GameEffect, "MaskSprite0"); }
    virtual Ptr<Gildrake::Entity> Accepted(Ptr<Gildrake::Entity> entity) const = 0; // null for another kind than the theme's

    Ptr<Gildrake::Entity> GetEntity() const { return entity; }
    int Durability() const { return Ptr(GetEntity()->As<IDurability>())->Durability(); }
    void ShowEffect(std::string_view name) const; // where it stands

private:
    void OnCreated() override;

    Weak<Gildrake::Entity> entity;
    Gildrake::DrawMode drawMode = Gildrake::DrawMode::GAME;
    std::vector<Weak<Image>> renderers; // without those below "[Effect]"
};

template <std::derived_from<Entity> T> class CustomEntitySubView : public CustomEntitySubViewBase
{
    DESCRIBE(CustomEntitySubView, CustomEntitySubViewBase)

public:
    /// Null when it was made for another kind.
    Ptr<T> TypedEntity() const { return dynamic_cast<T*>(GetEntity().Get()); }

protected:
    Ptr<Gildrake::Entity> Accepted(Ptr<Gildrake::Entity> entity) const override { return dynamic_cast<T*>(entity.Get()); }
};

/// A view whose entity is always of one class.
template <std::derived_from<Entity> T, std::derived_from<CustomEntityView> Base = CustomEntityView> class TypedEntityView : public Base
{
    DESCRIBE(TypedEntityView, Base)

public:
    /// Null when the view was made for another kind.
    Ptr<T> TypedEntity() const { return dynamic_cast<T*>(this->GetEntity().Get()); }
};

}
