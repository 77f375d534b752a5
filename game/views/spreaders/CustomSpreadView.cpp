/*
 * Draws one tile of spread whose corners, edges and centre follow the neighbours that also have
 * spread. Draw looks at the neighbours, picks a bubble and paints, while OnUpdateEntity looks
 * again and repaints only the three drawers. The bubble is chosen in Draw alone, so the repainting
 * here does not make it jump about.
 */
#include "engine/core/Random.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/EdgeDrawers.h"

namespace Custom
{

/// One tile of a puddle of honey, with a bubble here and there.
class CustomSpreadView : public BlockerView
{
    DESCRIBE(CustomSpreadView, BlockerView, cornerDrawer, edgeDrawer, centerDrawer, leftTopBubble, rightDownBubble, centerBubble)

public:
    bool HasAchieveAnimation() const override { return false; }
    std::string GetDisplayText() const override { return "This is Spread!! (Not Sparta)"; }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // The neighbours are read afresh, because spread beside this tile may have come or gone
        // since the last drawing.
        Redraw(HoneyAround(&tile));
    }

    Task<> OnMakeEntity(Tile&, Entity&, MakeEntityReason, Cancellation::Token) override
    {
        SimpleSound::Play("spread_match");
        return AnimateMakeEntity();
    }

private:
    static AdjacentEntityInfo HoneyAround(const Tile* tile)
    {
        return GildrakeCustomExtension::GetAdjacentEntityInfo(tile, [](const Tile& neighbour) { return neighbour.HasSpread(); });
    }

    void Draw(Ptr<Tile> tile, Layer) override
    {
        const bool isInGame = DrawMode() == Gildrake::DrawMode::GAME;
        // Only in the game is a missing tile an error. Other draw modes go on with a null one.
        if (isInGame && !tile) return Q7NLogger::LogError("(CustomSpreadView.OnCreate) tile is null");
        const AdjacentEntityInfo around = HoneyAround(tile.Get());
        ChooseBubble(around);
        if (isInGame && Define::IsEditor()) EffectHandler::CreateEffect("CrashSpread", GetNode());
        Redraw(around);
    }

    // Switches all three bubbles off first, so that at most one shows, then leaves the tile
    // without any unless the draw is 0. An outer bubble is a candidate only if spread lies on one
    // of its two sides: with spread just above, the choice is between leftTopBubble and
    // centerBubble. The centre is a candidate in every case, so PickRandom does not get an empty
    // list.
    void ChooseBubble(const AdjacentEntityInfo& around)
    {
        for (const Weak<Node>* bubble : {&leftTopBubble, &rightDownBubble, &centerBubble}) (*bubble)->SetActive(false);
        if (Random::Range(0, 2) != 0) return;
        std::vector<Node*> places;
        if (around.left || around.up) places.push_back(leftTopBubble.IfAlive());
        if (around.right || around.down) places.push_back(rightDownBubble.IfAlive());
        places.push_back(centerBubble.IfAlive());
        Q7NModule::Utility::PickRandom(places)->SetActive(true);
    }

    void Redraw(const AdjacentEntityInfo& around)
    {
        cornerDrawer->Redraw(around);
        edgeDrawer->Redraw(around);
        centerDrawer->Redraw(around);
    }

    Weak<CornerDrawer> cornerDrawer;
    Weak<EdgeDrawer> edgeDrawer;
    Weak<CenterDrawer> centerDrawer;
    Weak<Node> leftTopBubble, rightDownBubble, centerBubble;
};

REGISTER(CustomSpreadView)

}
