/*
 * Draws one tile of a churros strip by switching on the parts that fit its place in the strip.
 * Creation, updates and hits all end in Redraw, which reads the type and directions from the
 * entity and keeps no state of its own. Middle tiles pick one of six straight or curved parts,
 * while the other types turn a single pivot to point the right way. Destruction adds an effect and
 * a sound.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// Churros wind out of a paper cone, and break off at their end.
class ChurrosView : public CustomEntitySubView<CustomRollUp>
{
    DESCRIBE(ChurrosView, CustomEntitySubViewBase, root, horizontal, vertical, downRight, downLeft, leftUp, rightUp, centerFill,
             centerEmpty, centerPivot, endPivot)

public:
    void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ptr<IEntityMoveStrategy> moveStrategy) override
    {
        CustomEntitySubView::OnCreate(tile, entity, mode, visibleMaxLayer, moveStrategy);
        Redraw();
    }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        CustomEntitySubView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        Redraw();
    }

    // The entity is read again, as a hit may have changed its type. Nothing is waited for.
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        Redraw();
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        // BEGIN and SINGLE take the paper effect and sound, every other type those of the broken
        // end.
        const bool isPaper = TypedEntity()->Type() == PathType::BEGIN || TypedEntity()->Type() == PathType::SINGLE;
        ShowEffect(isPaper ? "centerPivotOut" : "endPivotOutPart");
        SimpleSound::Play(isPaper ? "churros_paper" : "churros_hit");
        return Task<>::Done();
    }

private:
    void Redraw()
    {
        // All parts go dark first, so each branch below only has to switch on its own.
        for (const Ref<Node>& part : root->Children()) part->SetActive(false);
        const CustomRollUp& strip = *TypedEntity();
        if (strip.Type() == PathType::MIDDLE) return DrawMiddle(strip.Input(), strip.Output());
        // Input is the side the strip comes from, so the end points away from it: an input of LEFT
        // gives RIGHT, an angle of -90. Without a real input it points up.
        if (strip.Type() == PathType::END) return ShowPointing(*endPivot, IsReal(strip.Input()) ? Opposite(strip.Input()) : Direction::UP);
        // MIDDLE and END have returned by now. Of the types that remain, only BEGIN gets the
        // filled centre.
        centerFill->SetActive(strip.Type() == PathType::BEGIN);
        centerEmpty->SetActive(strip.Type() != PathType::BEGIN);
        ShowPointing(*centerPivot, strip.Type() == PathType::NONE ? Direction::UP : strip.Output());
    }

    void DrawMiddle(Direction input, Direction output)
    {
        // The order of the two sides does not matter: LEFT to DOWN and DOWN to LEFT both show
        // downLeft. A pair that matches none of the six leaves the tile without a part.
        const auto joins = [&](Direction a, Direction b) { return (input == a && output == b) || (input == b && output == a); };
        horizontal->SetActive(joins(Direction::LEFT, Direction::RIGHT));
        vertical->SetActive(joins(Direction::DOWN, Direction::UP));
        downLeft->SetActive(joins(Direction::DOWN, Direction::LEFT));
        downRight->SetActive(joins(Direction::DOWN, Direction::RIGHT));
        leftUp->SetActive(joins(Direction::LEFT, Direction::UP));
        rightUp->SetActive(joins(Direction::RIGHT, Direction::UP));
    }

    /// The part is drawn pointing up. It is mirrored where its lit side would be the lower or the right one.
    static void ShowPointing(Node& part, Direction direction)
    {
        part.SetActive(true);
        // Positive angles turn to the left, so LEFT is 90 and RIGHT is -90. Whatever is not named
        // here stays at 0, as UP does.
        part.SetAngle(direction == Direction::DOWN ? 180 : direction == Direction::LEFT ? 90 : direction == Direction::RIGHT ? -90 : 0);
        part.SetScale({direction == Direction::DOWN || direction == Direction::LEFT ? -1.f : 1.f, 1, 1});
    }

    Weak<Node> root; // of all parts
    Weak<Node> horizontal, vertical, downRight, downLeft, leftUp, rightUp;
    Weak<Node> centerFill, centerEmpty, centerPivot, endPivot;
};

REGISTER(ChurrosView)

}
