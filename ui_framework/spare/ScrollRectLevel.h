#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Template.h"

namespace Q7NModule
{

/// Fills the pages and buttons of a level scroll, also those that a smaller build has hidden. A level's index counts from the upper left
/// on its page.
class IScrollRectLevel
{
public:
    virtual ~IScrollRectLevel() = default;
    virtual void OnUpdatePage(int pageIndex, Engine::Node& target) = 0;
    virtual void OnUpdateLevel(int pageIndex, int levelIndex, Engine::Node& target) = 0;
};

/// Pages of level buttons in rows, beside a HorizontalScrollRectSnap that goes from page to page. What was made once is used again.
class ScrollRectLevel : public Engine::Component
{
    DESCRIBE(ScrollRectLevel, Component, eventListener, pagePrefab, levelPrefab, pageCount, width, height)

public:
    void Rebuild(int pages, int colCount, int rowCount);
    void Rebuild();
    void UpdateLevels();
    Engine::Vector2 PageSize() const;

    // What is set shows with the next Rebuild.
    int PageCount() const { return pageCount; }
    void SetPageCount(int value) { pageCount = std::max(value, 0); }
    int Width() const { return width; }
    void SetWidth(int value) { width = std::max(value, 0); }
    int Height() const { return height; }
    void SetHeight(int value) { height = std::max(value, 0); }
    void SetPagePrefab(std::string value) { pagePrefab = std::move(value); }
    void SetLevelPrefab(std::string value) { levelPrefab = std::move(value); } // for cells that are made from now on
    Engine::Ptr<Engine::Node> EventListener() const { return eventListener; }
    void SetEventListener(Engine::Ptr<Engine::Node> value) { eventListener = value; }

private:
    Engine::Node& GetPage();
    void UpdateRow(Engine::Node& page);
    void UpdateCol(Engine::Node& row);

    Engine::Weak<Engine::Node> eventListener; // carries an IScrollRectLevel
    std::string pagePrefab, levelPrefab; // templates; pages may do without
    int pageCount = 0, width = 0, height = 0; // width and height in buttons

    std::vector<Engine::Weak<Engine::Node>> pages, pagePool;
};

}
