#pragma once

#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "game/Prelude.h"

/// Beside a horizontal scroll view: the children of its content are pages. A drag ends on the nearest one, a flick turns one.
class ScrollPage : public Component, public IDrag
{
    DESCRIBE(ScrollPage, Component, transferSpeed, swipeMoveThreshold, swipeTimeThreshold, indicators, MoveTo)

public:
    float transferSpeed = 10, swipeMoveThreshold = 5, swipeTimeThreshold = 0.3f;
    Event<int, Node&> onAppearPage, onDisappearPage;
    Event<int> onMoveTo;

    int CurrentIndex() const; // the nearest page; -1 when there is none
    void SetCurrentIndex(int value); // jumps there
    void MoveTo(int index); // glides there

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent& event) override;

protected:
    void OnCreated() override { Initialize(); }
    void OnEnabled() override { InvalidatePages(); }
    void OnStarted() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void Initialize();
    void ArrangePages();
    void InvalidateContentSize();
    void InvalidatePages();
    void UpdateIndicator() const;
    void FastSwipe(float movementSec);
    int GetClosestIndex() const;
    Vector3 PlaceFor(const Node& page) const; // of the content, when it shows this page
    std::vector<int> GetVisiblePageIndices() const;

    std::vector<Weak<Toggle>> indicators; // one for each page

    Weak<ScrollView> scrollRect;
    Weak<Node> content;
    std::vector<Weak<Node>> pages;
    std::vector<int> visiblePages;
    Vector3 destination, checkedAt; // of the content
    bool dragging = false;
    float downValue = 0;
    double pressTime = 0;
    int beginDragIndex = 0;
};
