/*
 * Shows a toaster whose bread is up or down according to the durability: below 2 it is up. A flag
 * remembers what is shown, so that a rise in durability can be told from an ordinary update and
 * played as the toast sinking back. Drawing and recovery skip these transitions and set pose,
 * position and flag directly.
 */
#include "engine/drawing/SortingGroup.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/MatchableView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A toaster. The first hit pops its toast up, which sinks again unless the second comes in time.
class CustomRegenerateBlockerPieceView : public BlockerViewOf<RegenerateBlockerPiece>, public IRecover
{
    DESCRIBE(CustomRegenerateBlockerPieceView, BlockerView, bread, sortingGroup, animator, ShowDestroyEffect)

public:
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        if (isShowBread && Durability() >= 2)
        {
            Animate("01back", "toast_again");
            // Redraw is passed over here, as it would put the bread down at once, so the flag is
            // cleared by hand. Otherwise the next update would play the sinking again.
            isShowBread = false;
        }
        else Redraw();
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // With a highest durability of 2, the first hit leaves 1 and pops the toast up. The second
        // finds it up and plays the breaking hit.
        const bool popsUp = !isShowBread && Durability() < TypedEntity()->MaxDurability();
        if (popsUp) Animate("00hit", "toaster_1match");
        else Animate("01hit", "toaster_2match");
        isShowBread = isShowBread || popsUp;
        co_await Frame.Delay(popsUp ? 0.2 : 0.3, WhileInUse());
    }

    Task<> OnAchieveMission(PlayGameView&, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>) override
    {
        GetNode().SetScale(0.8f);
        return EntityViewMoveAnimator::MoveWithScaleDown(goalPosition, GetNode(), 1, EaseKind::InBack);
    }

private:
    static constexpr float BreadShowY = 25, BreadHideY = 7;

    void Draw(Ptr<Tile> tile, Layer) override
    {
        // The toast stands in front of the toaster above it.
        const bool isInGame = tile && DrawMode() == Gildrake::DrawMode::GAME;
        sortingGroup->SetEnabled(isInGame);
        // A higher row gets a lower order: row 3 gives -83 and row 4 gives -84, so row 3 is drawn
        // in front.
        if (isInGame) sortingGroup->SetSortingOrder(-80 - tile->Y());
        ShowStage();
    }
    void ShowStage()
    {
        animator->SetTrigger(Durability() >= 2 ? "00idle" : "01idle");
        Redraw();
    }
    void Redraw()
    {
        isShowBread = Durability() < 2;
        bread->SetLocalPosition({0, isShowBread ? BreadShowY : BreadHideY, 0});
    }
    void Animate(std::string_view trigger, const std::string& sound)
    {
        animator->SetTrigger(trigger);
        SimpleSound::Play(sound);
    }
    void ShowDestroyEffect() { ShowEffect("CrashRegenerateBlocker"); } // by its animation

    Weak<Node> bread;
    Weak<SortingGroup> sortingGroup;
    Animator animator{"00idle", "01idle", "00hit", "01back", "01hit"};
    bool isShowBread = false;
};

REGISTER(CustomRegenerateBlockerPieceView)

}
