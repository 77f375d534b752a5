/*
 * Builds pages of level buttons as nested nodes: page, row, cell, button. Rebuild hides the pooled
 * pages, takes or makes as many as are wanted, lets the listener fill them and then refreshes the
 * snap beside it. Surplus pages, rows and cells are hidden rather than destroyed, so a later,
 * larger build finds them again. The setters change just the numbers and names that the next
 * Rebuild reads.
 */
#include "ui_framework/spare/ScrollRectLevel.h"

#include "engine/interface/Layout.h"
#include "ui_framework/spare/HorizontalScrollRectSnap.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(ScrollRectLevel)

void ScrollRectLevel::Rebuild(int pages, int colCount, int rowCount)
{
    SetPageCount(pages);
    SetWidth(colCount);
    SetHeight(rowCount);
    Rebuild();
}

void ScrollRectLevel::Rebuild()
{
    // An inactive page counts as free in GetPage, so hiding them here is what returns them to the
    // pool.
    for (const Weak<Node>& page : pagePool)
        if (page) page->SetActive(false);
    pages.clear();
    // Leaving here keeps the old pages hidden. A page count of zero does go on, and the snap is
    // refreshed with no pages.
    if (levelPrefab.empty() || width == 0 || height == 0 || !GetNode().Get<ScrollView>()->HasContent()) return;
    while (int(pages.size()) < pageCount) pages.emplace_back(&GetPage());
    UpdateLevels();
    GetNode().Get<HorizontalScrollRectSnap>()->Refresh();
}

Vector2 ScrollRectLevel::PageSize() const
{
    const Ref<Template> page = pagePrefab.empty() ? nullptr : Template::Named(pagePrefab);
    return page ? page->Prototype().Size() : GetNode().Size();
}

/// A new child whose own children share its room.
static Node& AddLine(const std::string& name, Node& parent, bool isUpright)
{
    const Ref<Node> line = Node::Create(name, parent);
    LineLayout& layout = line->Add<LineLayout>();
    layout.SetUpright(isUpright);
    layout.SetFills(true, true);
    return *line;
}

Node& ScrollRectLevel::GetPage()
{
    // A page destroyed from outside leaves a dead entry in the pool, which is passed over.
    const auto idle = std::ranges::find_if(pagePool, [](const Weak<Node>& page) { return page && !page->IsActiveSelf(); });
    Ref<Node> page(idle == pagePool.end() ? nullptr : idle->IfAlive());
    if (!page)
    {
        Node& content = GetNode().Get<ScrollView>()->Content();
        const std::string name = fmt::format("Page {}", pagePool.size());
        if (const Ref<Template> prefab = pagePrefab.empty() ? nullptr : Template::Named(pagePrefab))
        {
            page = prefab->Make(content);
            page->SetName(name);
            page->SetScale(1);
            LineLayout& layout = page->GetOrAdd<LineLayout>();
            layout.SetUpright(true);
            layout.SetFills(true, true);
        }
        else page = Ref<Node>(&AddLine(name, content, true));
        pagePool.emplace_back(page);
    }
    page->SetSize(PageSize());
    // This also marks the page as taken; otherwise the next GetPage in the same Rebuild would
    // return it again.
    page->SetActive(true);
    UpdateRow(*page);
    return *page;
}

void ScrollRectLevel::UpdateRow(Node& page)
{
    // Runs over the larger of what exists and what is wanted: with 5 rows and a height of 3, rows
    // 3 and 4 are hidden; with 2 rows, one is added.
    for (int i = 0; i < std::max(page.ChildCount(), height); ++i)
    {
        Node& row = i < page.ChildCount() ? page.Child(i) : AddLine("Row", page, false);
        row.SetName(fmt::format("Row {}", i));
        row.SetActive(i < height);
        UpdateCol(row);
    }
}

/// In the middle of its cell at its own size, wherever its template has it.
static void AddLevelButton(Node& cell, const Template& prefab)
{
    const Ref<Node> button = prefab.Make(cell);
    const Vector2 size = prefab.Prototype().Size(), middle{0.5f, 0.5f};
    button->SetName("Level");
    button->SetScale(1);
    button->SetPivot(middle);
    // Both anchors lie on one point, so the size set below does not stretch with the cell.
    button->SetAnchors(middle, middle);
    button->SetSize(size);
    button->SetAnchoredPosition({});
}

void ScrollRectLevel::UpdateCol(Node& row)
{
    for (int i = 0; i < std::max(row.ChildCount(), width); ++i)
    {
        Node& cell = i < row.ChildCount() ? row.Child(i) : *Node::Create("Col", row);
        // A filled cell keeps its button, so a new level prefab does not replace those already
        // made.
        if (cell.ChildCount() == 0) AddLevelButton(cell, *Ptr<Template>(Template::Named(levelPrefab)));
        cell.SetName(fmt::format("Col {}", i));
        cell.SetActive(i < width);
    }
}

void ScrollRectLevel::UpdateLevels()
{
    IScrollRectLevel* const listener = eventListener ? eventListener->Get<IScrollRectLevel>() : nullptr;
    if (!listener) return;
    for (int p = 0; p < int(pages.size()); ++p)
    {
        Node& page = *pages[size_t(p)];
        listener->OnUpdatePage(p, page);
        // With a width of 4, the shown cell in column 2 of row 1 gets 2 + 1 * 4 = 6. Child(0)
        // exists because UpdateCol has put a button into empty cells, in hidden rows too.
        for (int r = 0; r < page.ChildCount(); ++r)
            for (int c = 0; c < page.Child(r).ChildCount(); ++c) listener->OnUpdateLevel(p, c + r * width, page.Child(r).Child(c).Child(0));
    }
}

}
