/*
 * Draws creators with icons for what they are set to create. CreatorView matches the selections
 * with the creator's details and fills its images; the board's view then centres the icons and
 * turns itself to the drop direction. The editor's view shows the same icons on a background and
 * hides both during play. Both redraw when their entity is updated.
 */
#include "game/views/pieces/CreatorViews.h"

#include "game/data/SimpleSound.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/Tile.h"

namespace Custom
{

REGISTER(CreatorView)
REGISTER(CustomCreatorPieceView)
REGISTER(CustomDefaultCreatorView)

// ---- icons

void CreatorView::HideAllSelections()
{
    for (const Weak<Image>& renderer : selectionSprites)
        if (renderer) renderer->GetNode().SetActive(false);
}

int CreatorView::DrawSelections(const Creator& creator)
{
    // All images are hidden first, or icons of an earlier, longer selection would stay visible.
    HideAllSelections();
    size_t drawn = 0;
    for (const CreatorSelectionParameter& selection : creator.parameter.creatorSelections)
    {
        if (!selection.selected) continue;
        // A detail fits if its entity accepts the selected one as its creation; the first that
        // fits supplies the sprite.
        const auto accepts = [&](const CreatorDetail& detail) { return detail.entity->IsValidCreation(*selection.createdEntity); };
        const auto detail = std::ranges::find_if(creator.CreatorDetails(), accepts);
        if (detail == creator.CreatorDetails().end())
        {
            Q7NLogger::LogWarning("creatorDetail not found: {0}", selection.createdEntity->ToString());
            return 0;
        }
        // Selections beyond the number of images are not drawn. The size is checked before the
        // index is used.
        if (drawn == selectionSprites.size()) break;
        SetSprite(selectionSprites[drawn++], *detail);
    }
    // The icons fill the images from the front without gaps, so the caller can place the first
    // ones by this count.
    return int(drawn);
}

void CreatorView::SetSprite(Ptr<Image> spriteRenderer, const CreatorDetail& creatorDetail)
{
    if (!spriteRenderer)
    {
        Q7NLogger::LogError("({}) spriteRenderer is null", ShortName(typeid(*this)));
        return;
    }
    spriteRenderer->GetNode().SetActive(true);
    spriteRenderer->SetSprite(creatorDetail.spriteName);
}

// ---- on the board

void CustomCreatorPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                      Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CreatorView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    if (mode == Gildrake::DrawMode::GAME) ResetRenderers(SortingLayer::Game, "MaskSprite1");
    Guard([&] { Redraw(entity, tile); }); // a wrong setting does not cost the whole view
}

void CustomCreatorPieceView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CreatorView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    // No tile is passed, so an update redraws the icons but keeps the rotation from OnCreate.
    Redraw(entity, nullptr);
}

void CustomCreatorPieceView::Redraw(const Entity& entity, Ptr<Tile> tile)
{
    constexpr float SELECTION_OFFSET_X = 0.15f * View::PointsPerUnit;
    const int count = DrawSelections(dynamic_cast<const Creator&>(entity));
    for (int i = 0; i < count; ++i)
    {
        Node& icon = SelectionSprites()[size_t(i)]->GetNode();
        const Vector3 place = icon.LocalPosition();
        // The row is centred on x = 0, and the height and depth stay. Three icons stand at -0.15,
        // 0 and 0.15 units, two at -0.075 and 0.075.
        icon.SetLocalPosition({(float(i) - float(count - 1) / 2) * SELECTION_OFFSET_X, place.y, place.z});
    }
    if (!tile) return;
    // One picture can only point one way, so none or several directions are an error. The icons
    // are in place by then and stay when OnCreate catches it.
    if (tile->DropDirections().size() != 1) throw std::logic_error(fmt::format("{} does not drop in one direction", *tile));
    SetRotation(GetNode(), Direction(int(tile->DropDirections()[0]) - 2)); // the picture drops down
}

void CustomCreatorPieceView::OnCreateEntityInCreator()
{
    SimpleSound::Play("generator_lever");
    animator->SetTrigger("create");
}

void CustomCreatorPieceView::SetAciveChildren(bool active)
{
    for (const Ref<Node>& child : GetNode().Children()) child->SetActive(active);
}

// ---- in the editor

void CustomDefaultCreatorView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                        Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CreatorView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    Guard([&] { Redraw(entity); });
}

void CustomDefaultCreatorView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CreatorView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(entity);
}

void CustomDefaultCreatorView::Redraw(const Entity& entity)
{
    const auto* creator = dynamic_cast<const DefaultCreator*>(&entity);
    // An entity of another kind leaves the view as it is.
    if (!creator) return;
    const bool isPlayed = DrawMode() == Gildrake::DrawMode::GAME;
    background->SetActive(!isPlayed);
    // The images have to be hidden as well, since switching off the background does not touch them
    // here.
    if (isPlayed) HideAllSelections();
    else DrawSelections(*creator);
}

}
