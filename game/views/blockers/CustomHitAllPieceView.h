#pragma once

#include "game/rules/pieces/HitCountPieces.h"
#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// A cake whose candles go out hit by hit. The special one stands in a case at first.
class CustomHitAllPieceView : public TypedEntityView<CustomHitAllPiece>
{
    DESCRIBE(CustomHitAllPieceView, CustomEntityView, missionRoot, entityRoot, animator, OnRibbonCrash, OnCoverCrash)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    bool HasAchieveAnimation() const override { return false; }

private:
    static constexpr int MaxDurability = 10; // with its case
    static constexpr int CoverCrashDurability = 8;

    int LostDurability() const { return MaxDurability - TypedEntity()->Durability(); }

    // By its animation.
    void OnRibbonCrash();
    void OnCoverCrash();

    Weak<Node> missionRoot, entityRoot;
    Animator animator{"01", Stages("{:02}", 2, MaxDurability), Stages("{:02}_crash", 1, MaxDurability)};
};

}
