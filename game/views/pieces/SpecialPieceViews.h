/*
 * Declares the board views of the special pieces, from line and bomb to rainbow and cookie tin.
 * The board drives them through the hooks they override: creation first, then updates, moves, hits
 * and destruction, several of which return a task that can be awaited. Bomb and fly-away piece
 * share one rule, CanShowIdleEffect, for when their idle effect is switched on. The fly-away piece
 * also implements IFlyAwayAnimatorView, through which a flight steers it without knowing its
 * class.
 */
#pragma once

#include "game/rules/pieces/HitCountPieces.h"
#include "game/views/pieces/CustomEntitySubView.h"
#include "match3/model/EntityRoles.h"

namespace Custom
{

/// Shows which way the piece clears.
class CustomLinePieceView : public CustomEntityView
{
    DESCRIBE(CustomLinePieceView, CustomEntityView, spriteRenderer)

public:
    // The tile is a pointer and the entity a reference: a view may be made without a tile, but not
    // without an entity.
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;

private:
    // Takes the entity as const: drawing reads the model and must not change it, so it can be
    // repeated whenever the entity changes.
    void Redraw(const Entity& entity);
    Weak<Image> spriteRenderer;
};

/// Whether something that burns or glows may be seen on a tile: not under a lock, nor off the board that is shown.
bool CanShowIdleEffect(const CustomEntityView& view, Ptr<Tile> tile);

/// Its fuse burns while it can be seen.
class CustomBombPieceView : public CustomEntityView
{
    DESCRIBE(CustomBombPieceView, CustomEntityView, fuseEffect)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    // What CanShowIdleEffect answers depends on the tile, so the answer for the fuse can change
    // between start and end.
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    // Another entity leaving the tile, such as a lock, can uncover the bomb. The rule is asked
    // again instead of just lighting the fuse, since the tile may still be covered by something
    // else or lie off the shown board.
    void OnDestroyOtherEntity(Tile& tile, Entity& entity) override { RedrawFuseEffect(tile); }

private:
    // Switches the node on or off to match the rule, so it can be called at any time and
    // repeatedly. It uses fuseEffect without a test, so that node has to be set first.
    void RedrawFuseEffect(Ptr<Tile> tile) { fuseEffect->SetActive(CanShowIdleEffect(*this, tile)); }
    Weak<Node> fuseEffect;
    bool hitted = false;
};

/// Cracks with each hit, and blows up with the last one.
class CustomSquareExplosionPieceView : public TypedEntityView<CustomSquareExplosionPiece>, public IRecover
{
    // The base given here is CustomEntityView, not the TypedEntityView template that the class
    // names as its parent.
    DESCRIBE(CustomSquareExplosionPieceView, CustomEntityView, normalRoot, missionRoot, animator)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    bool HasAchieveAnimation() const override { return false; }
    void OnRecoverPlay(IPlayGameController& controller) override;
    std::string GetDisplayText() const override;

private:
    Weak<Node> normalRoot, missionRoot;
    // The pattern pads the number to two digits, so stage 1 gives "01" and "01_crash". "04" is
    // listed by itself, with no crash partner.
    Animator animator{"04", Stages("{:02}", 1, 3), Stages("{:02}_crash", 1, 3)};
};

/// The piece that a flight shows, as its animator sees it.
class IFlyAwayAnimatorView
{
public:
    virtual Node& FlyerNode() const = 0;
    virtual void ShowTrail() = 0;
    virtual void HideTrail() = 0;
    virtual void DestroySelf() = 0;
    virtual void HideSprite() = 0;
    // A task, so that a piece with something to prepare can make the flight wait.
    // CustomFlyAwayPieceView has nothing to prepare and returns a finished one.
    virtual Task<> InitializeAbilityView(Cancellation::Token cancellationToken) = 0;
    virtual Task<> AnimateOnLaunching(Cancellation::Token cancellationToken) = 0;
    virtual void OnArriveTarget(Node& viewTransform) = 0;

protected:
    // Protected and not virtual, so nobody can delete a piece through this interface. Whoever
    // steers the flight ends the piece with DestroySelf.
    ~IFlyAwayAnimatorView() = default;
};

/// On the board, and in flight: then it stands on no tile. Its picture says what it carries.
class CustomFlyAwayPieceView : public CustomEntityView, public IFlyAwayAnimatorView
{
    DESCRIBE(CustomFlyAwayPieceView, CustomEntityView, spriteRenderer, idleEffect, trailEffect, animator)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    void OnDestroyOtherEntity(Tile& tile, Entity& entity) override { RedrawIdleEffect(tile); }

    // Hands out the node of the whole view, not that of the picture, so a flight moves the entire
    // piece.
    Node& FlyerNode() const override { return GetNode(); }
    void ShowTrail() override { trailEffect->SetActive(true); }
    void HideTrail() override { trailEffect->SetActive(false); }
    // The qualified name picks the implementation of the base view. Without it the method would
    // call itself without end.
    void DestroySelf() override { CustomEntityView::DestroySelf(); }
    void ShowSprite() { spriteRenderer->GetNode().SetActive(true); }
    // Switches off the node of the picture, not of the piece. The trail has its own switch, so the
    // two can be shown and hidden separately.
    void HideSprite() override { spriteRenderer->GetNode().SetActive(false); }
    Task<> InitializeAbilityView(Cancellation::Token) override { return Task<>::Done(); }
    Task<> AnimateOnLaunching(Cancellation::Token cancellationToken) override;
    void OnArriveTarget(Node& viewTransform) override;

private:
    void Redraw(const Entity& entity);
    // Takes a pointer, unlike the hooks that pass a tile by reference, because a piece in flight
    // has no tile to give.
    void RedrawIdleEffect(Ptr<Tile> tile) { idleEffect->SetActive(CanShowIdleEffect(*this, tile)); }

    Weak<Image> spriteRenderer;
    Weak<Node> idleEffect, trailEffect;
    Animator animator{"idle", "departure"};
    bool hitted = false;
};

// Others stage how this piece fires: they work its animator through the public methods below,
// while the board's hooks cover creation, hits and the making of the piece.
class CustomRainbowPieceView : public CustomEntityView
{
    // PlayDisappearSound is a method among the fields. Its animation calls it, so the entry has to
    // stay even where no code here calls it.
    DESCRIBE(CustomRainbowPieceView, CustomEntityView, shine, root, needToDisableWhenReset, needToAbleWhenReset, sprite, animator,
             PlayDisappearSound)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnMakeEntity(Tile& tile, Entity& entity, MakeEntityReason reason, Cancellation::Token cancellationToken) override;
    std::string GetDisplayText() const override;

    // For those who show how it fires.
    void ResetTrigger() { animator->ResetTrigger("idle"); }
    void AnimateOn() { animator->SetTrigger("on"); }
    void AnimateDisappear(Ptr<IGameView> view);

private:
    void PlayDisappearSound(); // by its animation

    Weak<Node> shine, root;
    std::vector<Weak<Node>> needToDisableWhenReset, needToAbleWhenReset;
    Weak<Image> sprite;
    // ResetTrigger and AnimateOn use "idle" and "on" as literals, so a name changed here has to be
    // changed there too.
    Animator animator{"idle", "on", "disappear"};
    AnimationSlot shake;
};

/// A tin with a cookie for each hit that it still takes.
class CustomSpinHitPieceView : public CustomEntityView, public IRecover
{
    DESCRIBE(CustomSpinHitPieceView, CustomEntityView, normalRoot, missionRoot, cookies, animator)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    // The tile and the removed entity are pointers and may be missing; the goal is a plain
    // position and is there in each call.
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;
    void OnRecoverPlay(IPlayGameController& controller) override;
    std::string GetDisplayText() const override;

private:
    // Takes a pointer where the line piece takes a reference, so a caller may have no entity left
    // to draw.
    void Redraw(Ptr<Entity> entity);
    // Since it waits before it draws, it takes the token of the level, by which a redraw still
    // pending can be called off when the level ends.
    Task<> RedrawWithDelay(Cancellation::Token levelToken);

    Weak<Node> normalRoot, missionRoot;
    std::vector<Weak<Node>> cookies;
    Animator animator{"hitLast", "hit", "open", "idleClose", "idleOpen"};
    bool isHitAnimating = false; // further hits are not heard and shown for a moment
};

}
