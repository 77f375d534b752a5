#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "game/Prelude.h"
#include "game/rules/pieces/ICustomThrowTarget.h"
#include "match3/model/Entity.h"
#include "match3/model/EntityRoles.h"
#include "match3/view/EntityView.h"

namespace Custom
{

class PlayPageParam;
using Gildrake::View::PlayGameView;

/// The part of a view that looks different in each theme: a template of its own, which the view hangs below one of its nodes.
class IEntitySubView
{
public:
    virtual void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, DrawMode mode, Layer visibleMaxLayer,
                          Ptr<IEntityMoveStrategy> moveStrategy) = 0;
    virtual void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) = 0;
    virtual Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) = 0;
    virtual Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) = 0;
    virtual void DestroySelf() = 0;

protected:
    ~IEntitySubView() = default;
};

/// A view that shows another child for each variant of its entity.
class IDisplayTypeRootView
{
public:
    virtual const std::vector<Weak<Node>>& DisplayTypeRoots() const = 0;

protected:
    ~IDisplayTypeRootView() = default;
};

/// Base of all that draws an entity of this game. Those who override OnCreate or DestroySelf call this one's too.
class CustomEntityView : public View::EntityView
{
    DESCRIBE(CustomEntityView, View::EntityView, representativeSpriteRenderer)

public:
    using EntityView::OnMatch;

    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void DestroySelf() override;
    void DestroyWithoutPooling(); // of a view that comes from no pool

    /// Off the board: an icon, or what flies to one.
    virtual bool IsMission() const;
    /// Whether what is destroyed for a mission is seen flying there.
    virtual bool HasAchieveAnimation() const { return true; }

    /// It was thrown onto its tile. Overrides show that, and call this.
    virtual void OnCreateByThrow(ICustomThrowTarget& throwTarget) { throwTarget.SetIsThrowing(false); }
    virtual void OnInitialPushedState(IPlayGameController& controller, const PlayPageParam& param) {}
    virtual void OnChangeColor(Tile& tile, Entity& changedEntity) {}
    virtual void OnAfterCompleteMission(Mission& mission) {}

    /// Slides to the place where its match gathers, and moves no more by itself.
    void OnMatch(PlayGameView& playView, Tile& start, Tile& end, float delaySecond);

    Task<> OnMakeEntity(Tile& tile, Entity& entity, MakeEntityReason reason, Cancellation::Token cancellationToken) override;
    virtual Vector3 DestScaleWhenMakeEntity() const { return {1, 1, 1}; }
    virtual Task<> AnimateMakeEntity(); // goes on when the piece has almost grown
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;

    /// Trembles around its place until the tween is killed, or the time is over.
    Tween& AnimateShake(float maxDuration);

    // ---- the pieces around an explosion give way for a moment
    virtual Task<> DoShockWaveMove(Vector3 originPosition, float strengthMultiplier);
    virtual bool CanShockWaveMove() const { return GetEntity()->CanMove(); }
    bool BlockOtherShockWaveMove() const { return false; }
    void StopShockWave() { shockWaveTween.Stop(); }

    void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName) override;
    virtual void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName, int sortingOrder);

    /// Stretches a picture over all tiles of its entity. Without an offset, the view itself.
    void SetRectSize(Ptr<Node> offset, Vector2 sizeOnOneTile);
    void SetRectSize(Ptr<Node> offset, float scaleOnOneTile) { SetRectSize(offset, Vector2(scaleOnOneTile, scaleOnOneTile)); }
    static void StretchOver(const IRect& rect, Gildrake::DrawMode mode, Node& picture, Vector2 sizeOnOneTile);
    static Vector2 GetHalfTileSize();

    /// The picture by which the piece is known elsewhere. Asked anew each time: the next piece to use the view has another.
    Ref<Sprite> RepresentativeSprite() const;

    /// Hangs the theme of this name below a node of the view, in place of the one before. Without a name there is none, which is reported.
    void SetSubViewAfterCreate(std::string_view templateName, Node& parent, Ptr<Tile> tile, Layer visibleMaxLayer);
    Ptr<IEntitySubView> SubView() const { return subView; }

protected:
    void OnCreateInMission() override;
    bool CacheRenderersExceptEffect() const override { return true; }

private:
    void DestroySubView();
    void ShowDisplayTypeRoot();

    Weak<Image> representativeSpriteRenderer;
    AnimationSlot shockWaveTween;
    Weak<IEntitySubView> subView;
};

}
