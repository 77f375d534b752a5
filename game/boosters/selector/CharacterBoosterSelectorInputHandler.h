#pragma once

#include "engine/input/Pointers.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"

/// Turns the carousel by swipes, and by taps on its sides.
class CharacterBoosterSelectorInputHandler : public Engine::Component, public Engine::IDrag, public Engine::IPointerClick
{
    DESCRIBE(CharacterBoosterSelectorInputHandler, Engine::Component, selectorHolder, moveOnDrag)

public:
    static constexpr float ReferenceScreenWidth = 720;
    static constexpr float ForceDragTime = 0.15f; // a flick that is over sooner turns it however short it is

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;

private:
    float ConvertToReferenceSize(Engine::Vector2 screen) const; // its x on an upright screen that has the carousel in its middle
    void Turn(bool isBack, bool isOn);

    Engine::Weak<CharacterBoosterSelector> selectorHolder;
    bool moveOnDrag = false;

    float prevDragPos = 0, dragDist = 0;
    double dragStartTime = 0;
};
