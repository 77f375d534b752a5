/*
 * Draws the themed part of a piece on a pooled node. The images below the node are gathered once
 * into a list, and OnCreate then readies the node for one entity: it resets the transform, styles
 * the images for the draw mode, calls Draw and, for a thrown entity, the throw hook. DestroySelf
 * lets go of the entity, stops the tweens and gives the node back to the pool.
 */
#include "game/views/pieces/CustomEntitySubView.h"

#include "game/ui/EffectHandler.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

REGISTER(CustomEntitySubViewBase)

using Q7NModule::VQPool::Pool;

static void CollectImages(const Node& node, std::vector<Weak<Image>>& found)
{
    // The whole branch is left out, not just the node that bears the mark, so effects keep their
    // own layer and material.
    if (node.Name().find("[Effect]") != std::string::npos) return;
    if (Image* image = node.Get<Image>()) found.emplace_back(image);
    for (const Ref<Node>& child : node.Children()) CollectImages(*child, found);
}

void CustomEntitySubViewBase::OnCreated() { CollectImages(GetNode(), renderers); }

void CustomEntitySubViewBase::OnCreate(Ptr<Tile>, Ptr<Gildrake::Entity> shown, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                       Ptr<IEntityMoveStrategy>)
{
    // Set before the hooks, as OnCreateInEditor reads it. For an entity of another kind it is
    // null: the node is still styled, but neither drawn nor treated as thrown.
    entity = Accepted(shown);
    drawMode = mode;
    GetNode().SetScale(1);
    GetNode().SetLocalRotation({});
    GetNode().SetLocalPosition({});
    switch (mode)
    {
    case Gildrake::DrawMode::GAME: OnCreateInGame(); break;
    case Gildrake::DrawMode::EDITOR: OnCreateInEditor(visibleMaxLayer); break;
    case Gildrake::DrawMode::EDITOR_FOR_PLACEMENT: OnCreateInEditorForPlacement(); break;
    case Gildrake::DrawMode::MISSION:
    case Gildrake::DrawMode::MISSION_FOR_PLACEMENT: OnCreateInMission(); break;
    }
    if (entity) Draw();
    if (auto* thrown = dynamic_cast<ICustomThrowTarget*>(entity.IfAlive()); thrown && thrown->IsThrowing()) OnCreateByThrow(*thrown);
}

void CustomEntitySubViewBase::OnCreateInEditor(Layer visibleMaxLayer)
{
    if (entity) GetNode().SetActive(entity->GetLayer() <= visibleMaxLayer);
    ResetRenderers(SortingLayer::Game, "MaskSprite1");
}

void CustomEntitySubViewBase::OnUpdateEntity(Tile&, Gildrake::Entity& updated, Layer visibleMaxLayer)
{
    GetNode().SetActive(updated.GetLayer() <= visibleMaxLayer);
}

void CustomEntitySubViewBase::DestroySelf()
{
    entity = nullptr;
    GetNode().EndUse();
    Tweens::KillBelow(GetNode());
    Pool::AbandonImmediate(GetNode());
}

void CustomEntitySubViewBase::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName)
{
    const Ref<Material> material = Material::Named(materialName);
    for (const Weak<Image>& renderer : renderers)
        if (renderer)
        {
            renderer->SetSortingLayer(sortingLayer);
            renderer->SetMaterial(material);
        }
}

void CustomEntitySubViewBase::SetRectSize(Ptr<Node> rectOffset, float scaleOnOneTile)
{
    // Leaves the picture as it is when there is no entity or it is no IRect.
    if (const IRect* rect = entity ? entity->As<IRect>() : nullptr)
        CustomEntityView::StretchOver(*rect, drawMode, rectOffset ? *rectOffset : GetNode(), {scaleOnOneTile, scaleOnOneTile});
}

void CustomEntitySubViewBase::ShowEffect(std::string_view name) const { EffectHandler::CreateEffect(name, GetNode().Position()); }

}
