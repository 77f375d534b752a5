#pragma once

#include "game/views/pieces/CustomEntityView.h"
#include "match3/matching/Creator.h"

namespace Custom
{

/// Icons of what a creator is set to make.
class CreatorView : public CustomEntityView
{
    DESCRIBE(CreatorView, CustomEntityView, selectionSprites)

public:
    void HideAllSelections();

protected:
    /// In the order of the selections, as far as there are places. Answers how many it drew; 0 when it did not know one.
    int DrawSelections(const Creator& creator);
    const std::vector<Weak<Image>>& SelectionSprites() const { return selectionSprites; }

private:
    void SetSprite(Ptr<Image> spriteRenderer, const CreatorDetail& creatorDetail);
    std::vector<Weak<Image>> selectionSprites;
};

/// Stands on the board, turned the way in which its pieces fall.
class CustomCreatorPieceView : public CreatorView
{
    DESCRIBE(CustomCreatorPieceView, CreatorView, animator, SetAciveChildren)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;
    void OnStartMoveCamera() override { animator->SetTrigger("disappear"); }
    void OnEndMoveCamera() override { animator->SetTrigger("appear"); }
    void OnCreateEntityInCreator() override;
    void SetAciveChildren(bool active); // all that it is drawn of; its animations may call it

private:
    void Redraw(const Entity& entity, Ptr<Tile> tile);
    Animator animator{"create", "disappear", "appear"};
};

/// Is seen in the editor only.
class CustomDefaultCreatorView : public CreatorView
{
    DESCRIBE(CustomDefaultCreatorView, CreatorView, background)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override;

private:
    void Redraw(const Entity& entity);
    Weak<Node> background;
};

}
