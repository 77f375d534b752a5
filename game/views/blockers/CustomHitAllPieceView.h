#pragma once

#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// A cake whose candles go out hit by hit. The special one stands in a case at first.
class CustomHitAllPieceView : public BlockerView
{
    DESCRIBE(CustomHitAllPieceView, BlockerView, animator, OnRibbonCrash, OnCoverCrash)

public:
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override;
    bool HasAchieveAnimation() const override { return false; }

private:
    static constexpr int MaxDurability = 10; // with its case
    static constexpr int CoverCrashDurability = 8;

    bool ShowsIcon() const override { return IsPlacement(); }
    void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) override;
    int LostDurability() const { return MaxDurability - Durability(); }

    // By its animation.
    void OnRibbonCrash();
    void OnCoverCrash();

    Animator animator{"01", Stages("{:02}", 2, MaxDurability), Stages("{:02}_crash", 1, MaxDurability)};
};

}
