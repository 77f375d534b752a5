#pragma once

#include "game/ui/spare/ScrollPage.h"

/// Beside a scroll view that lies in another one: drags across its own direction go to that one, and to its pages.
class SecondScrollRect : public Component, public IDrag
{
    DESCRIBE(SecondScrollRect, Component, otherScrollRect, orderScrollDragThreshold)

public:
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

protected:
    void OnCreated() override;

private:
    void BeginOther(PointerEvent& event);

    Weak<ScrollView> otherScrollRect;
    int orderScrollDragThreshold = 5; // pixels sideways before the other one moves

    Weak<ScrollPage> otherScrollPage;
    Weak<ScrollView> myScrollRect;
    bool myScrollVertical = false, scrollOther = false, isOnBegin = false;
    Vector2 beginPos;
};
