#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Template.h"

namespace Q7NModule
{

/// Fills the pages and buttons of a level scroll. A level's index counts from the upper left on its page.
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
