/*
 * As a drag begins, decides whether the ScrollView hands it on: with 0.1, (0.8, 0.6) does, since
 * 0.7 exceeds 0.6.
 */
#include "ui_framework/widgets/SwipeConflictHandler.h"

#include "engine/interface/ScrollView.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(SwipeConflictHandler)

void SwipeConflictHandler::OnBeginDrag(PointerEvent& event)
{
    const Vector2 way = (event.position - event.start).Normalized();
    GetNode().Get<ScrollView>()->SetHandsOnDrags(std::abs(way.x) - dragSensitivity > std::abs(way.y));
}

}
