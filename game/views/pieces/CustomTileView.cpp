#include "game/views/pieces/CustomTileView.h"

#include "game/data/CheatData.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/board/CustomTile.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/views/pieces/CustomEntityView.h"
#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(CustomTileView)

void CustomTileView::OnCreate(IGameController& controller, Tile& tile, Vector3 position, DrawMode mode)
{
    TileView::OnCreate(controller, tile, position, mode);
    if (mode == DrawMode::GAME) Background().SetMaterial("MaskSprite2");
    GetNode().SetScale(controller.Initializer().TileHeight() / CustomGameInitializer::Initializer().TileHeight());
}

void CustomTileView::OnUpdateTile(Tile& tile, DrawMode mode)
{
    TileView::OnUpdateTile(tile, mode);
    Node& ground = Background().GetNode();

    if (ground.IsActiveSelf())
    {
        Background().SetSprite((tile.X() + tile.Y()) % 2 == 0 ? "board_sell_1" : "board_sell_2");
        Background().SetColor(mode == DrawMode::GAME && !tile.CanShow(mode) ? Color(0, 0, 0, 0) : Color());
    }
    if (mode != DrawMode::EDITOR) return;
    if (!tile.Visible()) Background().SetSprite("editor_empty");
    if (!tile.CanPassThroughPiece()) Background().SetSprite("editor_immovable");
}

void CustomTileView::DestroySelf()
{
    if (const Ptr<Text> label = std::exchange(debugText, nullptr)) Pool::AbandonImmediate(label->GetNode());
    const size_t entityCount = EntityViews().size();
    try
    {
        TileView::DestroySelf();
    }
    catch (const NullReference& failure)
    {
        Q7NLogger::LogError("(CustomTileView.DestroySelf) Null Ref On TileView Destroy! / NullReference: {} (Entity Count: {})",
                            failure.what(), entityCount);
    }
}

void CustomTileView::CreateEntityViewsForNotExisting(DrawMode mode, View::TileView& startView, View::PlayGameView& view)
{
    for (const Ref<Entity>& entity : GetTile()->Entities().Snapshot())
    {
        const auto shows = [&](const Weak<View::EntityView>& shown) { return shown && shown->Shows(*entity); };
        if (std::ranges::any_of(EntityViews(), shows)) continue;
        const Ptr<View::EntityView> created = View::ViewFactory::CreateEntityView(view.Controller(), GetTile(), *entity, mode);
        AddEntityView(*created, false);
        created->GetNode().SetLocalPosition(GetLocalPosition(view, *startView.GetTile(), *GetTile(), 0));
    }
}

void CustomTileView::UpdateSpeed() { CustomSameSpeedEntityMoveComponent::UpdateSpeedAll(*GetTile()); }

Task<> CustomTileView::AnimateShockWave(float strengthMultiplier, Vector3 originPosition)
{
    std::vector<Task<>> pushes;
    const EntitySnapshot entities = GetTile()->Entities().Sorted();
    for (const Ref<Entity>& entity : entities | std::views::reverse)
    {
        auto* view = dynamic_cast<CustomEntityView*>(GetEntityView(*entity).Get());
        if (!view) continue;
        if (view->CanShockWaveMove()) pushes.push_back(view->DoShockWaveMove(originPosition, strengthMultiplier));
        if (view->BlockOtherShockWaveMove()) break;
    }
    return All(std::move(pushes));
}

void CustomTileView::UpdateDebugText()
{
    const bool isShown(CheatData::ShowFlyawayPriority);
    if (!debugText && !isShown) return;
    if (!debugText)
    {
        const Ptr<Node> label = Pool::GetItem("TileFlyawayText", GetNode());
        label->SetLocalPosition({});
        label->SetScale(1);
        debugText = label->GetBelow<Text>(true);
    }
    debugText->GetNode().SetActive(isShown && GetTile()->Visible());
    if (!isShown) return;

    static constexpr Color Colors[] = {{0.5f, 0.5f, 0.5f}, {0, 0, 0, 0}, {1, 1, 1}, {0, 1, 0}, {0, 1, 1}, {1, 0.92156863f, 0.015686275f},
                                       {1, 0, 0}};
    const CustomTile& tile = dynamic_cast<const CustomTile&>(*GetTile());
    const int group = int(tile.GetFlyawayGroup());
    debugText->SetText(fmt::format("{0}\n(G: {1})", tile.CurrentFlyawayPriorityValue(), group));
    debugText->SetColor(group >= -1 && group <= 5 ? Colors[group + 1] : Color());
}

}
