#pragma once

#include "engine/drawing/Image.h"
#include "engine/interface/ScrollView.h"

namespace Q7NModule
{

NAMED_ENUM(ITEM_INDICATOR_ALIGN, DISABLE, TOP, BOTTOM)

/// On the event listener of a snapping scroll.
class IScrollRectSnap
{
public:
    virtual ~IScrollRectSnap() = default;
    virtual void OnChangeItem(int itemIndex, Engine::Node& item) = 0; // it goes there
    virtual void OnUpdateItem(int itemIndex, Engine::Node& item) = 0; // it was found by a refresh
};

/// Pages or cards in a row, one of them in the middle. Let go, it glides to the nearest one, or to the next after a quick swipe.
class HorizontalScrollRectSnap : public Engine::ScrollView
{
    DESCRIBE(HorizontalScrollRectSnap, ScrollView, eventListener, itemIndicatorAlign, activeIcon, deactiveIcon, indicatorInterval,
             indicatorOffset, useScreenSpacing, snapSpeed, useSwipeBySpeed, swipeThresholdTime, swipeSensitivity, changeItem)

public:
    HorizontalScrollRectSnap()
    {
        SetDirections(true, false);
        SetUnbounded(true);
    }

    /// After items have come or gone. The first one is in the middle then.
    void Refresh();
    void Prev(bool immediately = false) { Step(-1, immediately); }
    void Next(bool immediately = false) { Step(1, immediately); }
    void Move(int index, bool immediately = false);
    int ItemCount() const { return int(items.size()); }
    int CurrentIndex() const { return lastIndex; } // of the item that it went to last
    Engine::Event<int, Engine::Node&> OnChangeItem;

    void SetItemIndicatorAlign(ITEM_INDICATOR_ALIGN value)
    {
        if (std::exchange(itemIndicatorAlign, value) != value) RefreshIndicator();
    }
    void SetIndicatorInterval(float value)
    {
        if (std::exchange(indicatorInterval, value) != value) RefreshIndicator();
    }
    void SetIndicatorOffset(float value)
    {
        if (std::exchange(indicatorOffset, value) != value) RefreshIndicator();
    }
    void SetActiveIcon(Engine::Ref<Engine::Sprite> value) { activeIcon = std::move(value); }
    void SetDeactiveIcon(Engine::Ref<Engine::Sprite> value) { deactiveIcon = std::move(value); }
    void SetEventListener(Engine::Ptr<Engine::Node> value) { eventListener = value; }
    void SetUseScreenSpacing(bool value) { useScreenSpacing = value; }
    void SetSnapSpeed(float value) { snapSpeed = value; }
    void SetUseSwipeBySpeed(bool value) { useSwipeBySpeed = value; }
    void SetSwipeThresholdTime(float value) { swipeThresholdTime = value; }
    void SetSwipeSensitivity(float value) { swipeSensitivity = value; }

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    void OnStarted() override;
    void OnLateUpdate() override;

private:
    Engine::Task<> RefreshAfterFirstFrame();
    IScrollRectSnap* Listener() const;
    void PutAt(float place) { Content().SetAnchoredPosition({place, 0}); }
    void Step(int by, bool immediately);
    void SetTarget(Engine::Ptr<Engine::Node> item);
    int IndexOf(Engine::Ptr<Engine::Node> item) const;
    float PlaceFor(const Engine::Node& item) const; // of the content, with this item in the middle
    Engine::Ptr<Engine::Node> GetClosestItem() const;
    void RefreshIndicator();
    void UpdateIndicator();
    Engine::Image& GetIcon();

    Engine::Weak<Engine::Node> eventListener; // carries an IScrollRectSnap
    ITEM_INDICATOR_ALIGN itemIndicatorAlign = ITEM_INDICATOR_ALIGN::DISABLE;
    Engine::Ref<Engine::Sprite> activeIcon, deactiveIcon;
    float indicatorInterval = 0, indicatorOffset = 0; // between the icons; outwards from the edge
    bool useScreenSpacing = false; // the neighbours begin just out of sight
    float snapSpeed = 0.5f; // share of the way that is left, each frame
    bool useSwipeBySpeed = true;
    float swipeThresholdTime = 0.2f, swipeSensitivity = 0.3f; // seconds; widths a second
    Engine::Binding changeItem; // called with the index

    std::vector<Engine::Weak<Engine::Node>> items;
    std::vector<Engine::Weak<Engine::Image>> icons;
    Engine::Weak<Engine::Node> indicatorParent, targetItem;
    int lastIndex = 0;
    double beginTime = 0; // of the drag
    float beginPosX = 0;
};

}
