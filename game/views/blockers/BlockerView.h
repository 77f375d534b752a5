#pragma once

#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// Has two drawings, of which one is seen: entityRoot on the board, and missionRoot, an icon of one tile. A kind fills in the one that
/// is asked for, and shows its hits. Its template builds on "Blocker"; docs/add-a-kind.md tells the rest.
class BlockerView : public CustomEntityView
{
    DESCRIBE(BlockerView, CustomEntityView, entityRoot, missionRoot, missionRenderer)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;

protected:
    virtual bool ShowsIcon() const { return IsMission(); }
    bool IsPlacement() const; // in the editor's palette, or as a goal

    /// One of the two is called for each entity that the view serves, when its drawing is the one that is seen. A level may begin with
    /// one that lacks hits already; it is drawn at that stage, since the player counts his moves by it.
    virtual void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) {}
    virtual void DrawIcon() {}

    int Durability() const { return Ptr(GetEntity()->As<IDurability>())->Durability(); }
    std::string_view IndexName() const { return NamesOf(GetEntity()->Index()).Find((long long)GetEntity()->Index()); }
    void ShowEffect(std::string_view name) const; // where the view stands, which for a rectangle is its lower left tile

    Weak<Node> entityRoot, missionRoot;
    Weak<Image> missionRenderer;
};

template <std::derived_from<Entity> T> using BlockerViewOf = TypedEntityView<T, BlockerView>;

/// One that needs no class of its own, since it only looks different after each hit, with one sound and one effect for all of them. Its
/// template builds on "StagedBlocker".
class StagedBlockerView : public BlockerView
{
    DESCRIBE(StagedBlockerView, BlockerView, stages, picture, animator, sound, effect)

public:
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;

private:
    void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) override;
    void ShowStage();

    std::vector<Ref<Sprite>> stages; // by the hits that it still takes
    Weak<Image> picture;
    Animator animator{"rest", "hit"};
    std::string sound, effect;
};

/// One whose variants are drawn by a sub-view each, to which it hands on all that happens.
class ThemedBlockerView : public BlockerView, public IRecover
{
    DESCRIBE(ThemedBlockerView, BlockerView)

public:
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    void OnRecoverPlay(IPlayGameController& controller) override;

    using BlockerView::ResetRenderers;
    void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName) override;

protected:
    struct Theme
    {
        std::string_view subView, icon; // a template and a sprite
    };
    virtual Theme GetTheme() const = 0;

    /// The row of the entity's display type; an empty one when there is none.
    Theme ByDisplayType(std::initializer_list<Theme> themes) const;

    void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) override;
    void DrawIcon() override;
};

}
