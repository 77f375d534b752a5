#pragma once

#include "engine/animation/Tween.h"
#include "engine/core/Event.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/Collider.h"

namespace Toolkit
{

/// A strip of pages, wherever they lie, of which one is shown. A drag on its collider pulls the neighbour in. Lists and long texts are
/// an Engine::ScrollView.
class PageScrollView final : public Engine::Component
{
    DESCRIBE(PageScrollView, Engine::Component, viewCamera, haveExpendSlot, itemRoot, items, margin, scrollSensitivity, bounceBackSpeed,
             bounceBackRate, defaultDirection, targetObject, messageScrollBegin, messageScroll, messageScrollEnd)

public:
    /// A press on it; another page or the beginning of a drag; it has come to rest. The operations that templates name in their messages
    /// are called on the target first, with the page's number if they take one.
    Engine::Event<PageScrollView&> onScrollBegin, onScroll, onScrollEnd;

    int GetScrollIndex() const { return currentIndex; }
    /// Beyond the last page it is the last; in no time it is there at once. Throws below 0.
    void SetScrollIndex(int index, float time);
    void ScrollEnd() { Tell(messageScrollEnd, onScrollEnd); }

protected:
    void OnCreated() override;
    void OnStarted() override { SetScrollIndex(currentIndex, 0); }
    void OnUpdate() override;

private:
    void OnMouseButtonDown();
    void OnMouseButtonPress();
    void OnMouseButtonUp();
    bool IsHit() const;
    Engine::Vector3 PointerPlace() const; // in its own units
    Engine::Vector3 PlaceOf(int page) const { return items.at(size_t(page))->LocalPosition(); }
    int Neighbour(Engine::Vector3 drag) const; // the page that such a drag brings in
    void Tell(const std::string& message, Engine::Event<PageScrollView&>& event);

    Engine::Weak<Engine::Camera> viewCamera;
    bool haveExpendSlot = false; // 2 units lower
    Engine::Weak<Engine::Node> itemRoot; // moves; a child of this node, and the pages are its children
    std::vector<Engine::Weak<Engine::Node>> items;
    float margin = 0; // a drag begins beyond this length
    float scrollSensitivity = 1, bounceBackSpeed = 1;
    float bounceBackRate = 0.25f; // of the way to the next page: who drags farther gets there
    Engine::Vector2 defaultDirection{1, 0}; // along which a single page can be pulled
    Engine::Weak<Engine::Node> targetObject;
    std::string messageScrollBegin, messageScroll, messageScrollEnd;

    int currentIndex = 0, targetIndex = 0;
    Engine::Vector3 initPosition, rootPosition, downPosition, currentPosition;
    bool buttonDown = false, marginLock = true;
    Engine::AnimationSlot snap;
};

}
