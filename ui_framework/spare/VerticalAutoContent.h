#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"

#include <deque>

namespace Q7NModule::Utility
{

/// Knows the items of a long list and makes those that are asked for. Sizes are positive and stay as they are while the list is shown.
class IAutoContentGenerator
{
public:
    virtual ~IAutoContentGenerator() = default;
    virtual void OnRelease(Engine::Node& createdObject) = 0;
    virtual Engine::Ptr<Engine::Node> OnInstantiate() = 0;
    virtual void OnUpdateItemInfo(int index, Engine::Node& createdObject) = 0;
    virtual float GetTotalSize() const = 0;
    virtual float GetSize(int index) const = 0;
};

/// The content of a scroll view: a list from top to bottom whose items exist only where they are seen.
class VerticalAutoContent : public Engine::Component
{
    DESCRIBE(VerticalAutoContent, Component, viewRectTransform)

public:
    void SetGenerator(Engine::Ptr<IAutoContentGenerator> generator); // which also takes back the items of the one before
    void ClearCells(); // they are built again in the next frame

    /// The items that exist, from the first one's index on.
    int FirstIndex() const { return firstIndex; }
    const std::deque<Engine::Weak<Engine::Node>>& CreatedObjects() const { return createdObjects; }

protected:
    void OnLateUpdate() override { UpdateItems(); }
    virtual void UpdateItems();
    void NewItemAtEnd();
    void DeleteItemAtEnd();
    void NewItemAtStart();
    void DeleteItemAtStart();

private:
    float GetFirstSize() const { return generator->GetSize(firstIndex); }
    float GetLastSize() const { return generator->GetSize(firstIndex + int(createdObjects.size()) - 1); }
    void GoTo(float viewMin);
    Engine::Weak<Engine::Node> CreateItem(int itemIndex, float top);
    void Release(const Engine::Weak<Engine::Node>& item);

    Engine::Weak<Engine::Node> viewRectTransform;
    Engine::Weak<IAutoContentGenerator> generator;
    std::deque<Engine::Weak<Engine::Node>> createdObjects;
    int firstIndex = 0;
    float displayedMin = 0, displayedMax = 0; // from the top of the list to the first item's top and the last one's bottom
};

}
