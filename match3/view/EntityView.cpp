/*
 * Shows one entity in the level, in the editor or among the missions, and goes back to a pool when
 * it is done. OnCreate takes the entity, the draw mode and the move strategy and sets up the node
 * for that mode; DestroySelf ends this use, after which the same object may serve another entity.
 * Moves and the updates of the level go on to the strategy, while appearing, vanishing and flying
 * to a goal are tweens on the node. The cached renderers outlast a use; position, scale and layer
 * are set anew in OnCreate.
 */
#include "match3/view/EntityView.h"

#include "engine/animation/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NModule::VQPool::Pool;

REGISTER(EntityView)

namespace
{

constexpr float ShortMove = 0.3f;
constexpr std::string_view EffectName = "[Effect]";

template <class T> void Collect(const Node& node, bool exceptEffect, std::vector<Weak<T>>& found)
{
    // Leaves out the whole branch, not just this node, since its children are not visited either.
    if (exceptEffect && node.Name().find(EffectName) != std::string::npos) return;
    for (const Ref<Component>& component : node.Components())
        if (T* wanted = dynamic_cast<T*>(component.Get())) found.emplace_back(wanted);
    for (const Ref<Node>& child : node.Children()) Collect(*child, exceptEffect, found);
}

}

// ---- its life

void EntityView::OnCreate(Ptr<Tile> tile, Entity& shown, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                          Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    // Done once per object, since Collect appends and a second walk would list the renderers
    // twice. Nodes added later are not in the lists.
    if (!isCached) CacheRenderers();
    entity = &shown;
    drawMode = mode;
    moveStrategy = std::move(entityMoveStrategy);
    // Comes before the set-up for the mode, where ResetTransform runs, so a place that a strategy
    // gives the node here does not last.
    if (moveStrategy) moveStrategy->OnCreate(*this, tile);

    switch (mode)
    {
    case Gildrake::DrawMode::GAME: OnCreateInGame(); break;
    case Gildrake::DrawMode::EDITOR: OnCreateInEditor(shown, visibleMaxLayer); break;
    case Gildrake::DrawMode::EDITOR_FOR_PLACEMENT: OnCreateInEditorForPlacement(); break;
    case Gildrake::DrawMode::MISSION:
    case Gildrake::DrawMode::MISSION_FOR_PLACEMENT: OnCreateInMission(); break;
    }
}

void EntityView::CacheRenderers()
{
    isCached = true;
    Collect(GetNode(), CacheSpriteRenderersExceptEffect(), spriteRenderers);
    Collect(GetNode(), CacheRenderersExceptEffect(), renderers);
}

void EntityView::DestroySelf()
{
    // First, while node and entity still belong together: InstantEntityMoveStrategy, for one,
    // takes back the entity's moving flag here.
    if (moveStrategy) moveStrategy->OnDestroy();
    GetNode().EndUse(); // before its tweens: who waits for one sees that the view has gone
    Tweens::KillBelow(GetNode());
    Pool::AbandonImmediate(GetNode());
}

void EntityView::DestroyAllBelow(const Node& parent)
{
    // The list is copied because DestroySelf may take nodes out of it while the loop runs.
    // Children without an EntityView stay.
    for (const Ref<Node>& child : std::vector(parent.Children()))
        if (EntityView* view = child->Get<EntityView>()) Guard([&] { view->DestroySelf(); });
}

void EntityView::OnCreateInGame()
{
    ResetEntityView();
    ResetRenderers(SortingLayer::Game, "MaskSprite3");
}

void EntityView::OnCreateInEditor(Entity& entity, Layer visibleMaxLayer)
{
    ResetEntityView();
    RedrawEditorMode(entity, visibleMaxLayer);
    ResetRenderers(SortingLayer::Game, "MaskSprite1");
}

void EntityView::OnCreateInEditorForPlacement()
{
    // ResetEntityView would not do here, as it turns the collider off and sets another layer.
    ResetTransform();
    Collider& collider = GetNode().GetOrAdd<Collider>();
    collider.SetBox({}, {60, 60});
    collider.SetEnabled(true);
    ResetRenderers(SortingLayer::Tool, "MaskSprite0");
    SetLayer("ToolView");
}

void EntityView::OnCreateInMission() { ResetEntityView(); }

void EntityView::OnUpdateEntity(Tile&, Entity&, Layer visibleMaxLayer)
{
    if (drawMode == Gildrake::DrawMode::EDITOR) RedrawEditorMode(*GetEntity(), visibleMaxLayer);
}

void EntityView::ResetEntityView()
{
    ResetTransform();
    // A node that is used again may still carry the box of OnCreateInEditorForPlacement.
    if (Collider* collider = GetNode().Get<Collider>()) collider->SetEnabled(false);
    SetLayer("EntityView");
}

void EntityView::ResetTransform()
{
    GetNode().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    GetNode().SetLocalPosition({});
    GetNode().SetLocalRotation({});
    GetNode().SetScale(1);
}

void EntityView::RedrawEditorMode(const Entity& entity, Layer visibleMaxLayer)
{
    // An entity on the highest visible layer itself is still shown.
    GetNode().SetActive(entity.GetLayer() <= visibleMaxLayer);
}

void EntityView::SetLayer(std::string_view layerName) { GetNode().SetLayerBelow(Layers::Number(layerName)); }

void EntityView::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName)
{
    for (const Weak<Sorted>& renderer : renderers)
        if (renderer) renderer->SetSortingLayer(sortingLayer);
    const Ref<Material> material = Material::Named(materialName);
    for (const Weak<Image>& renderer : spriteRenderers)
        if (renderer) renderer->SetMaterial(material);
}

// ---- each frame of the level. When a move ends in it, the view may go, and serve another entity, before the call is over

void EntityView::BeforeGameUpdate(IGameController& controller, PlayGameView& playGameView, TileView& tileView)
{
    // The local Ref keeps the strategy alive to the end of its call, even if a new OnCreate
    // replaces moveStrategy meanwhile.
    if (const Ref<IEntityMoveStrategy> strategy = moveStrategy) strategy->BeforeGameUpdate(controller, playGameView, tileView);
}

void EntityView::AfterGameUpdate(IGameController& controller, PlayGameView& playGameView, TileView& tileView)
{
    if (const Ref<IEntityMoveStrategy> strategy = moveStrategy) strategy->AfterGameUpdate(controller, playGameView, tileView);
}

// ---- what happens to the entity

Task<> EntityView::OnHit(PlayGameView&, Tile&, Entity&, HitType) { return Task<>::Done(); }
Task<> EntityView::OnDestroyEntity(IGameView&, bool) { return Task<>::Done(); }
Task<> EntityView::OnMakeEntity(Tile&, Entity&, MakeEntityReason, Cancellation::Token cancellationToken)
{
    return Enlarge(std::move(cancellationToken));
}

Task<> EntityView::OnMissionCompleted() { return Task<>::Done(); }
Task<> EntityView::OnCollectEntity(Tile&, Entity&, Tile&, int) { return Task<>::Done(); }

Task<> EntityView::OnHide(TileView&, HideReason)
{
    // Taken before the wait. By the end of Shrink the view may have been given back and show
    // another entity, which must not be hidden.
    const Cancellation::Token inUse = WhileInUse();
    co_await Shrink();
    if (!inUse.IsCancelled()) GetNode().SetActive(false);
}

Task<> EntityView::OnRestore(TileView&, HideReason)
{
    GetNode().SetActive(true);
    return Enlarge();
}

Task<> EntityView::OnAchieveMission(PlayGameView&, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>)
{
    return MoveTo(GetNode(), goalPosition, 1).Ended();
}

// ---- moves

Task<> EntityView::Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason)
{
    return moveStrategy ? moveStrategy->Move(view, start, end, reason, drawMode) : Task<>::Done();
}

Task<> EntityView::MoveWithDirection(IPlayGameView&, Vector2 direction, MovingReason reason)
{
    return moveStrategy ? moveStrategy->MoveWithDirection(direction, reason) : Task<>::Done();
}

Task<> EntityView::Conveyor(IPlayGameView& view, Tile& start, Tile& end)
{
    return moveStrategy ? moveStrategy->Conveyor(view, start, end) : Task<>::Done();
}

void EntityView::StopMove()
{
    // The view stays in use. Ending its strategy also releases those who wait for a move of a
    // WaitEntityMoveStrategy.
    if (moveStrategy) moveStrategy->OnDestroy();
}

Task<> EntityView::OnMoveEntity(Tile& fromTile, Tile& toTile)
{
    // The goal is the local origin, so the node must be placed relative to toTile by now. A
    // neighbour is reached by sliding; from further away the view grows at its new place.
    if (Tile::IsAdjacent(fromTile, toTile)) return MoveLocalTo(GetNode(), {}, ShortMove).Ended();
    GetNode().SetLocalPosition({});
    GetNode().SetScale(0);
    return ScaleTo(GetNode(), 1, ShortMove).Ended();
}

Task<> EntityView::OnMovePathfinder(IPlayGameController& controller, Tile&, Tile&)
{
    // Linear, so that a path of several steps runs at an even pace. Cancelling stops it on the
    // way, whereas Enlarge and Shrink ask for completion.
    return MoveLocalTo(GetNode(), {}, ShortMove).SetEase(EaseKind::Linear).Ended(controller.CancellationToken(), WhenCancelled::Stop);
}

Task<> EntityView::OnBeforeMoveClimber(IPlayGameController&, Tile&, Tile&) { return Task<>::Done(); }

// ---- looks

Task<> EntityView::Enlarge(Cancellation::Token cancellationToken)
{
    GetNode().SetLocalPosition({0, 0, GetNode().LocalPosition().z});
    GetNode().SetScale(0);
    return ScaleTo(GetNode(), 1, ShortMove).Ended(std::move(cancellationToken), WhenCancelled::Complete);
}

Task<> EntityView::Shrink(Cancellation::Token cancellationToken)
{
    return ScaleTo(GetNode(), 0, ShortMove).Ended(std::move(cancellationToken), WhenCancelled::Complete);
}

std::string EntityView::GetDisplayText() const
{
    const Ptr<Entity> shown = GetEntity();
    std::string text(NamesOf(shown->Index()).Find((long long)shown->Index()));
    text += '\n';
    const auto add = [&](std::string_view name, int value) { text += fmt::format(" - {} : {}\n", name, value); };
    if (const IColor* colored = shown->As<IColor>()) add("color", colored->Color().Value());
    if (const IDurability* durable = shown->As<IDurability>()) add("durability", durable->Durability());
    if (shown->DisplayType() != 0) add("DisplayType", shown->DisplayType());
    if (const std::string comment = shown->GetTooltipComment(); !comment.empty()) text += comment + '\n';
    return text;
}

const EntityView::MirrorDirections& EntityView::GetMirrorDirections() const
{
    using enum Direction;
    // Input and output side give the signs for x and y and the angle. LEFT to DOWN is the shape as
    // it stands. Turned by 90, LEFT becomes DOWN and DOWN becomes RIGHT, hence {1, 1, 90} for DOWN
    // to RIGHT. Straight ways are not listed.
    static const MirrorDirections directions{{{LEFT, DOWN}, {1, 1, 0}},   {{LEFT, UP}, {1, -1, 0}},    {{DOWN, LEFT}, {-1, 1, -90}},
                                             {{DOWN, RIGHT}, {1, 1, 90}}, {{RIGHT, DOWN}, {-1, 1, 0}}, {{RIGHT, UP}, {-1, -1, 0}},
                                             {{UP, LEFT}, {-1, -1, 90}},  {{UP, RIGHT}, {1, -1, -90}}};
    return directions;
}

void EntityView::SetMirror(Node& curve, Direction input, Direction output, float scaleX, float scaleY) const
{
    const MirrorDirections& directions = GetMirrorDirections();
    const auto found = directions.find({input, output});
    if (found == directions.end())
    {
        if (EditorLogger::EnableLogWarning())
            EditorLogger::LogWarning(fmt::format("Direction Not Found: {}, {}", NameOf(input), NameOf(output)));
        // The curve keeps the scale and angle it had.
        return;
    }
    const Mirror& mirror = found->second;
    // RIGHT to DOWN with scales of 2 gives (-2, 2, 1): mirrored left to right, not turned.
    curve.SetScale({float(mirror.x) * scaleX, float(mirror.y) * scaleY, 1});
    curve.SetAngle(mirror.angle);
}

void EntityView::SetRotation(Node& node, Direction direction)
{
    // Two steps of the enum make a quarter turn, with RIGHT at 0. The division drops remainders,
    // so a difference of 3 turns by 90 like one of 2.
    node.SetAngle(float((int(Direction::RIGHT) - int(direction)) / 2 * 90));
    const Vector3 scale = node.Scale();
    // A mirrored node has negative factors; without their signs, -2 becomes 2 and the angle alone
    // decides.
    node.SetScale({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

}
