#pragma once

#include "engine/input/Pointers.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"

/// Turns the carousel by swipes, and by taps on its sides.
class CharacterBoosterSelectorInputHandler : public Component, public IDrag, public IPointerClick
{
    DESCRIBE(CharacterBoosterSelectorInputHandler, Component, selectorHolder, moveOnDrag)

public:
    static constexpr float ReferenceScreenWidth = 720;
    static constexpr float ForceDragTime = 0.15f; // a flick that is over sooner turns it however short it is

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    float ConvertToReferenceSize(Vector2 screen) const; // its x on an upright screen that has the carousel in its middle
    void Turn(bool isBack, bool isOn);

    Weak<CharacterBoosterSelector> selectorHolder;
    bool moveOnDrag = false;

    float prevDragPos = 0, dragDist = 0;
    double dragStartTime = 0;
};
