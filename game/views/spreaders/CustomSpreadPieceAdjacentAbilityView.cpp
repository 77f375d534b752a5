/*
 * Plays the spread of pieces from one tile to others around it. OnRun raises the view on the start
 * tile, lets the shared handler move the new pieces with SlideOut, and lowers the view again.
 * OnAfterRun then has each spreader of this kind on the board check whether to close.
 */
#include "game/views/spreaders/CustomSpreadPieceAdjacentAbilityView.h"

#include "game/views/spreaders/SpecialHitAdjacentPieceSpreaderView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

// Expects the node to be off its place already, as it moves to local zero. It grows from 90% to
// the scale it came with, over the same 0.6 seconds.
static Tween& SlideOut(Node& node)
{
    constexpr float seconds = 0.6f;
    const Vector3 scale = node.Scale();
    node.SetScale(scale * 0.9f);
    return Sequence::Make()
        .Append(MoveLocalTo(node, {}, seconds).SetEase(EaseKind::Linear))
        .Join(ScaleTo(node, scale, seconds).SetEase(EaseKind::InQuad))
        .SetTarget(node);
}

Task<> CustomSpreadPieceAdjacentAbilityView::OnRun(IPlayGameView& boardView, Ability&, std::vector<Tile*> targets,
                                                   std::vector<Tile*> affected)
{
    auto* view = dynamic_cast<PlayGameView*>(&boardView);
    if (!view || !Assertion::Check(bool(createdEntity), "createdEntity != null")) co_return;
    // The first target is where the pieces start. An empty list throws here.
    Tile& start = *targets.at(0);
    const Ptr<View::TileView> tileView = view->GetTileView(start);
    const Ref<View::EntityView> puff = tileView ? tileView->GetEntityView(Layer::PIECE) : nullptr;
    if (!puff) Q7NLogger::LogError("startTileView != null ({0}) && startEntityView != null ({1})", tileView ? "True" : "False", "False");

    // Without a view on the start tile the spread still runs, just with nothing to raise or lower.
    const Cancellation::Token inUse = puff ? puff->WhileInUse() : Cancellation::Token();
    if (puff) puff->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
    co_await GlobalSpreadAbilityHandler::HandleSpreadPiece(*view, start, std::move(affected), *createdEntity, nullptr, SlideOut);
    // The view may have been given up during the wait, and its layer is then no longer ours to
    // set.
    if (puff && !inUse.IsCancelled()) puff->ResetRenderers(SortingLayer::Game, "MaskSprite3");
}

Task<> CustomSpreadPieceAdjacentAbilityView::OnAfterRun(IPlayGameView& boardView, Ability&, std::vector<Tile*>, std::vector<Tile*>)
{
    if (auto* view = dynamic_cast<PlayGameView*>(&boardView)) CheckClose(*view);
    return Task<>::Done();
}

void CustomSpreadPieceAdjacentAbilityView::CheckClose(PlayGameView& view)
{
    for (View::EntityView* shown : view.GetEntityViews(EntityIndex::SPECIAL_HIT_ADJACENT_PIECE_SPREADER))
        if (auto* puff = dynamic_cast<SpecialHitAdjacentPieceSpreaderView*>(shown)) puff->SetClose();
}

}
