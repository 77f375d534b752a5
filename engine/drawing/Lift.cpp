#include "engine/drawing/Lift.h"

#include "engine/drawing/DrawList.h"

namespace Engine
{

/// It describes no fields, so that a copy of a lifted node is not lifted.
class Lifter final : public Component
{
    DESCRIBE(Lifter, Component)

public:
    std::optional<SortingLayer> layer;
    int order = 0;
    bool isTouchable = true;

private:
    void OnDraw(DrawList& list) override
    {
        if (layer) list.Lift(*layer, order, isTouchable);
    }
};
REGISTER(Lifter)

Lift::Lift(Node& node, SortingLayer layer, int order, bool isTouchable)
{
    Lifter& made = node.Add<Lifter>();
    made.layer = layer;
    made.order = order;
    made.isTouchable = isTouchable;
    lifter = &made;
}

Lift::~Lift()
{
    if (!lifter || !lifter->HasNode()) return;
    lifter->SetEnabled(false);
    lifter->Destroy();
}

}
