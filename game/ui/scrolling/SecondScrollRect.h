#pragma once

#include "game/ui/scrolling/ScrollPage.h"

/// Beside a scroll view that lies in another one: drags across its own direction go to that one, and to its pages.
class SecondScrollRect : public Engine::Component, public Engine::IDrag
{
    DESCRIBE(SecondScrollRect, Component, otherScrollRect, orderScrollDragThreshold)

public:
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    void OnCreated() override;

private:
    void BeginOther(Engine::PointerEvent& event);

    Engine::Weak<Engine::ScrollView> otherScrollRect;
    int orderScrollDragThreshold = 5; // pixels sideways before the other one moves

    Engine::Weak<ScrollPage> otherScrollPage;
    Engine::Weak<Engine::ScrollView> myScrollRect;
    bool myScrollVertical = false, scrollOther = false, isOnBegin = false;
    Engine::Vector2 beginPos;
};
