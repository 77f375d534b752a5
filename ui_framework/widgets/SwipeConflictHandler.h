#pragma once

#include "engine/core/Describe.h"
#include "engine/input/Pointers.h"

namespace Q7NModule
{

/// Stands before a list that lies in a tab. A drag has to go clearly sideways to swipe the tabs; any other scrolls the list:
///     <SwipeConflictHandler/><TableView content="Content"/>
class SwipeConflictHandler : public Engine::Component, public Engine::IDrag
{
    DESCRIBE(SwipeConflictHandler, Component, dragSensitivity)

public:
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent&) override {} // the list's, or the tabs'

private:
    float dragSensitivity = 0.1f; // by how much more sideways than up or down, in shares of the way
};

}
