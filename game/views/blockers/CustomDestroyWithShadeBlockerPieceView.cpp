/*
 * Shows how much a blocker still withstands by switching child nodes on and off. Creation and each
 * hit both end in Redraw, which reads the durability from the entity afresh, so no count is kept
 * here that could drift from it.
 */
#include "game/views/pieces/CustomEntitySubView.h"
#include "match3/blockers/DestroyWithBlockers.h"

namespace Custom
{

/// The framework's plain spreader of shade: a pie, with a berry for each hit that it takes before its last.
class CustomDestroyWithShadeBlockerPieceView : public TypedEntityView<DestroyWithShadeBlockerPiece>
{
    DESCRIBE(CustomDestroyWithShadeBlockerPieceView, CustomEntityView, childs, center)

public:
    std::string GetDisplayText() const override { return "파괴 시 레이어 생성\nWhen it goes, it leaves sugar."; }

    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override
    {
        CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
        SetRectSize(center, 1);
        Redraw();
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        Redraw();
        return Task<>::Done();
    }

private:
    void Redraw()
    {
        const Ptr<DestroyWithShadeBlockerPiece> piece = TypedEntity();
        if (!piece) return Q7NLogger::LogError("(CustomDestroyWithShadeBlockerPieceView.Redraw) piece is null");
        // The last hit has no berry of its own: durability 3 lights childs 0 and 1, durability 1
        // lights none. Durability beyond childs.size() + 1 looks no different.
        for (size_t i = 0; i < childs.size(); ++i) childs[i]->SetActive(piece->Durability() > int(i) + 1);
    }

    std::vector<Weak<Node>> childs;
    Weak<Node> center;
};

REGISTER(CustomDestroyWithShadeBlockerPieceView)

}
