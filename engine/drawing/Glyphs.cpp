/*
 * Packs characters into shared square pages and keeps, for each page, the span of rows changed
 * since they were last handed out. Add finds room and widens the span; ForEachChange passes it on
 * and clears it.
 */
#include "engine/drawing/Glyphs.h"

namespace Engine
{

namespace
{

/// Characters of like height stand side by side on a shelf.
struct Shelf
{
    int y, height, x;
};
struct GlyphPage
{
    std::vector<uint8_t> texels = std::vector<uint8_t>(size_t(GlyphPages::PageSize) * GlyphPages::PageSize);
    std::vector<Shelf> shelves;
    int top = 0;
    // An empty span has its start at the end and its end at 0, so that min and max work from the
    // first change on.
    int changedFrom = GlyphPages::PageSize, changedTo = 0; // rows
};

std::vector<GlyphPage> pages;

// Takes the lowest shelf that fits without wasting much: a height of 20 accepts shelves of 20 to
// 27. Otherwise it opens a new shelf below the others.
std::optional<std::pair<int, int>> Find(GlyphPage& page, int width, int height)
{
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves)
        if (shelf.height >= height && shelf.height <= height * 5 / 4 + 2 && shelf.x + width <= GlyphPages::PageSize &&
            (!best || shelf.height < best->height))
            best = &shelf;
    if (!best)
    {
        if (page.top + height > GlyphPages::PageSize) return std::nullopt;
        page.shelves.push_back({page.top, height, 0});
        page.top += height;
        best = &page.shelves.back();
    }
    const std::pair place(best->x, best->y);
    best->x += width;
    return place;
}

}

std::optional<GlyphPages::Place> GlyphPages::Add(int width, int height, const uint8_t* texels, int stride)
{
    // Leaves a free texel to the right of and below each character.
    constexpr int gap = 1;
    if (width <= 0 || height <= 0 || width + gap > PageSize || height + gap > PageSize) return std::nullopt;
    // Starts at the first page each time, since a small character may still fit where a larger one
    // did not.
    for (size_t number = 0; number < MostPages; ++number)
    {
        if (number == pages.size()) pages.emplace_back();
        GlyphPage& page = pages[number];
        const auto found = Find(page, width + gap, height + gap);
        if (!found) continue;
        const auto [x, y] = *found;
        for (int row = 0; row < height; ++row)
            std::copy_n(texels + ptrdiff_t(row) * stride, width, &page.texels[size_t(y + row) * PageSize + size_t(x)]);
        page.changedFrom = std::min(page.changedFrom, y);
        page.changedTo = std::max(page.changedTo, y + height);
        constexpr float size = PageSize;
        // Rows run downwards, so the part begins at the lowest row and has a negative height.
        return Place{{Surface::Glyphs, uint8_t(number)},
                     {float(x) / size, float(y + height) / size, float(width) / size, -float(height) / size}};
    }
    return std::nullopt;
}

int GlyphPages::Count() { return int(pages.size()); }

void GlyphPages::ForEachChange(const std::function<void(int page, int fromRow, int rows, const uint8_t* texels)>& visit)
{
    for (size_t i = 0; i < pages.size(); ++i)
    {
        GlyphPage& page = pages[i];
        if (page.changedTo <= page.changedFrom) continue;
        // The visitor must not add characters: a new page could move this one, and the reset below
        // would lose the change.
        visit(int(i), page.changedFrom, page.changedTo - page.changedFrom, &page.texels[size_t(page.changedFrom) * PageSize]);
        page.changedFrom = PageSize;
        page.changedTo = 0;
    }
}

void GlyphPages::ChangeAll()
{
    for (GlyphPage& page : pages) page.changedFrom = 0, page.changedTo = PageSize;
}

}
