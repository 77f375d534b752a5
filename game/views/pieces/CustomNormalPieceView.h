/*
 * Declares a plain piece that a finger can touch. Pointer events drive the shine, while the game
 * drives creation, moves, matches and the end of the view. The match state links these steps: set
 * through OnMatch, it later decides whether OnDestroyEntity shows a crash, and OnCreate resets it
 * for the next use.
 */
#pragma once

#include "engine/input/Pointers.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/MatchableView.h"

namespace Custom
{

/// A plain piece in its colour. It shines while a finger is on it.
class CustomNormalPieceView : public CustomEntityView, public IPointerDown, public IPointerUp, public IPointerHover
{
    DESCRIBE(CustomNormalPieceView, CustomEntityView, touchArea, spriteRenderer, shineRenderer, animator)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnCreateByThrow(ICustomThrowTarget& throwTarget) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason) override;
    void OnMatch(PlayGameView& playGameView, Tile& start, Tile& end) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;
    void DestroySelf() override;

    void OnPointerDown(PointerEvent&) override { OnSelected(); }
    void OnPointerUp(PointerEvent&) override { OnDeselected(); }
    void OnPointerEnter() override {}
    // Sliding off ends the shine as letting go does; sliding on, without a press, does not start
    // it.
    void OnPointerExit() override { OnDeselected(); }

protected:
    void OnDisabled() override;

private:
    void Redraw(const Entity& entity);
    void SetTouchArea(Ptr<Tile> parentTile);
    void SetEffectSprite();
    void ClearMatchEffect();
    void CreateDestroyEffect(bool showCrashPieceEffect);
    bool IsTrophy(const Entity& entity) const;
    bool IsUnachievedMission(Ptr<PlayGameView> view) const;
    void OnSelected();
    void OnDeselected();
    static Task<> UpdateCharacterBoosterAsync();

    MatchableView matchableView;
    Weak<Image> touchArea, spriteRenderer, shineRenderer;
    Animator animator{"bounce"};
    // Null while no merge glow is held; ClearMatchEffect empties it, so a second clearing does
    // nothing.
    Weak<EffectHandler> matchEffect;
    // One slot for fading in and out, so the two do not run against each other.
    AnimationSlot selection;
};

}
