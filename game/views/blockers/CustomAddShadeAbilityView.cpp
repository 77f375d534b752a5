/*
 * Moves shades that an ability has just laid or thickened from one origin tile to their own
 * places. The constructor has to run before the ability, since it notes how thick each shade was.
 * OnAfterRun() compares with that to choose the node that moves for each tile, hands the nodes to
 * FlowShades() and redraws when they have arrived.
 */
#include "game/views/blockers/CustomAddShadeAbilityView.h"

#include "game/analytics/NamedFailure.h"
#include "game/views/blockers/ShadeViews.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

CustomAddShadeAbilityView::CustomAddShadeAbilityView(const std::vector<Tile*>& affectedTiles)
{
    for (const Tile* tile : affectedTiles)
    {
        const auto* shade = tile->GetEntity<CustomNormalShade>();
        shadeDurabilityBeforeCreate[tile->Index()] = shade ? shade->Durability() : 0;
    }
}

static void RedrawAllShades(PlayGameView& view)
{
    for (Tile* tile : view.Controller()->PlayingTiles())
        if (auto* shade = tile->GetEntity<CustomNormalShade>()) view.OnUpdateEntity(*tile, *shade);
}

/// Each shade moves by itself and stays with its tile, so that one which is hit meanwhile simply goes.
static Task<> FlowShades(PlayGameView& view, Tile& origin, std::vector<std::pair<Tile*, Ref<Node>>> layers)
{
    constexpr float seconds = 0.25f;
    RedrawAllShades(view);
    for (const auto& [tile, layer] : layers)
    {
        // Each layer starts over the origin and ends at its own zero. With the origin at (3, 0)
        // and the tile at (1, 0), it starts at (2, 0).
        layer->SetLocalPosition(view.GetTilePosition(origin) - view.GetTilePosition(*tile));
        layer->SetScale(0);
        MoveLocalTo(*layer, {}, seconds);
        ScaleTo(*layer, 1, seconds);
    }
    co_await Frame.Delay(seconds, view.Controller()->CancellationToken());
}

Task<> CustomAddShadeAbilityView::OnAfterRun(IPlayGameView& boardView, Ability&, std::vector<Tile*> targets, std::vector<Tile*> affected)
{
    const Ref<PlayGameView> view(dynamic_cast<PlayGameView*>(&boardView));
    if (!view || targets.empty() || !targets[0]) co_return;
    // Taken before the wait, so that the check at the end asks about the level in which the flow
    // began.
    const Cancellation::Token level = view->Controller()->CancellationToken();

    std::vector<Ref<CustomNormalShade>> shades;
    std::vector<std::pair<Tile*, Ref<Node>>> layers;
    for (Tile* tile : affected)
    {
        const Ptr<View::TileView> tileView = view->GetTileView(*tile);
        auto* shown = tileView ? dynamic_cast<CustomNormalShadeView*>(tileView->GetEntityView(Layer::SHADE).Get()) : nullptr;
        auto* shade = shown ? shown->GetEntity()->As<CustomNormalShade>() : nullptr;
        const auto before = shadeDurabilityBeforeCreate.find(tile->Index());
        // Left out are tiles that show no such shade, shades that another run is still moving, and
        // tiles that the constructor did not see.
        if (!shade || shade->IsAnimating || before == shadeDurabilityBeforeCreate.end()) continue;

        // Where jam lay before, its second layer moves and the first stays in place; on a bare
        // tile the whole view moves.
        const auto* jam = before->second >= 1 ? dynamic_cast<BlueBerryShadeView*>(shown->SubView().Get()) : nullptr;
        layers.emplace_back(tile, jam ? &jam->SecondLayer() : &shown->GetNode());
        shade->IsAnimating = true;
        shades.emplace_back(shade);
    }
    co_await ReportFailure("CustomAddShadeAbilityView.OnAfterRun", FlowShades(*view, *targets[0], std::move(layers)),
                           [](const std::exception& failure)
    { return fmt::format("{} : {}", ShortName(typeid(failure)), failure.what()); });
    // The flags go down even when the level is cancelled, and before the redraw, which then finds
    // the shades at rest. A flag left up would make later runs skip its shade.
    for (const Ref<CustomNormalShade>& shade : shades) shade->IsAnimating = false;
    if (!level.IsCancelled()) RedrawAllShades(*view);
}

}
