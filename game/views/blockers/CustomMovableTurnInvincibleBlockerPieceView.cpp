/*
 * Mirrors the entity's invincibility as a dome that is closed or open. Draw sets the still pose,
 * OnUpdateEntity plays the movement to the present state, and OnHit opens a closed dome. The state
 * is asked from the entity each time through IsClosed, so nothing here has to be kept in step with
 * the turns.
 */
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/blockers/CustomMovableTurnInvincibleBlockerPiece.h"
#include "game/views/blockers/BlockerView.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A cake on a stand, whose dome comes down and goes up with the turns.
class CustomMovableTurnInvincibleBlockerPieceView : public BlockerViewOf<CustomMovableTurnInvincibleBlockerPiece>
{
    DESCRIBE(CustomMovableTurnInvincibleBlockerPieceView, BlockerView, animator)

public:
    std::string GetDisplayText() const override
    {
        return fmt::format("{}\n턴마다 On/Off 되는 장치\n게임 시작 시 {}\nIt opens and closes with each move. At first it is {}.",
                           IndexName(), IsClosed() ? "무적" : "히트 가능", IsClosed() ? "closed" : "open");
    }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        animator->SetTrigger(IsClosed() ? "close" : "open");

        // The dome rises over the board's edge.
        const auto controller = CurrentGameData::PlayController();
        // Outside the running game there may be no controller, so it is checked before it is asked
        // about the tile.
        if (DrawMode() == Gildrake::DrawMode::GAME && controller && controller->IsInsideCurrentCamera(tile))
            ResetRenderers(SortingLayer::Game, "MaskSprite0");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // With the dome open a hit has nothing of its own to show; the crash belongs to
        // OnDestroyEntity.
        if (!IsClosed()) co_return;
        animator->SetTrigger("open");
        // Holds the hit open while the dome rises.
        co_await Frame.Delay(0.4, WhileInUse());
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        ShowEffect("CrashMovableTurnInvincible");
        SimpleSound::Play("stand_cake_get");
        return Task<>::Done();
    }

private:
    bool IsClosed() const { return TypedEntity()->IsInvincible(); }
    // The "_idle" triggers belong to drawing; "open" and "close" are for changes in play.
    void Draw(Ptr<Tile>, Layer) override { animator->SetTrigger(IsClosed() ? "close_idle" : "open_idle"); }

    Animator animator{"close_idle", "open_idle", "close", "open"};
};

REGISTER(CustomMovableTurnInvincibleBlockerPieceView)

}
