#include "engine/core/Patience.h"
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A balloon, whose ropes tear when it has arrived.
class CustomClimbingTreasurePieceView : public BlockerView
{
    DESCRIBE(CustomClimbingTreasurePieceView, BlockerView, animator, SetCollectFlagOff)

public:
    bool IsMission() const override { return BlockerView::IsMission() || IsPlacement(); }
    Task<> DoShockWaveMove(Vector3, float) override { return Task<>::Done(); }

    /// Ends at the clip's event, and without it when the clip would be over.
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        animator->SetTrigger("play");
        SimpleSound::Play("airballoon_rope_tear");
        IsCollectingNow = true;
        co_await AtMost(double(animator->StateLength()), [this] { return !IsCollectingNow; }, WhileInUse());
    }

private:
    void OnCreateInGame() override
    {
        ResetEntityView();
        ResetRenderers(SortingLayer::Game, "MaskSprite0");
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        animator->SetTrigger("idle");
        IsCollectingNow = false;
    }

    void SetCollectFlagOff() { IsCollectingNow = false; } // by its animation

    Animator animator{"idle", "play"};
    bool IsCollectingNow = false;
};

REGISTER(CustomClimbingTreasurePieceView)

}
