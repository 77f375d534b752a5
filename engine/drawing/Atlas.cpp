#include "engine/drawing/Atlas.h"

#include <zlib.h>

namespace Engine
{

namespace
{

long atlasFrame = 0;
size_t knownPages = 0; // to the device

/// Fills a page from one edge, always where it has risen least.
class Skyline
{
public:
    std::optional<std::pair<int, int>> Add(int width, int height)
    {
        constexpr int size = Atlas::PageSize;
        int bestX = -1, bestY = size + 1;
        for (size_t i = 0; i < steps.size() && steps[i].x + width <= size; ++i)
        {
            int top = 0;
            for (size_t j = i; j < steps.size() && steps[j].x < steps[i].x + width; ++j) top = std::max(top, steps[j].y);
            if (top + height <= size && top < bestY) bestX = steps[i].x, bestY = top;
        }
        if (bestX < 0) return std::nullopt;
        const int end = bestX + width;
        std::vector<Step> changed;
        int after = 0; // the height where the new step ends
        for (const Step& step : steps)
        {
            if (step.x <= end) after = step.y;
            if (step.x < bestX || step.x >= end) changed.push_back(step);
        }
        if (end < size && std::ranges::find(changed, end, &Step::x) == changed.end()) changed.push_back({end, after});
        changed.push_back({bestX, bestY + height});
        std::ranges::sort(changed, {}, &Step::x);
        steps = std::move(changed);
        return std::pair(bestX, bestY);
    }

private:
    struct Step
    {
        int x, y;
    };
    std::vector<Step> steps{{0, 0}};
};

}

struct Atlas::Page
{
    Skyline room;
    std::vector<Arrival> content;
    size_t taken = 0; // how much of it the device has
    long lastUse = atlasFrame;
    int formerNumber = -1;
    bool isForLarge = false; // backgrounds come and go; they are not to be held by a button beside them

    void Empty()
    {
        for (const Arrival& one : content)
            if (!one.isLeft) one.sprite->sharpUpTo = -1;
        content.clear();
        room = {};
        taken = 0;
        isForLarge = false;
    }
};

std::vector<Atlas::Page>& Atlas::Pages()
{
    static std::vector<Page> pages;
    return pages;
}

bool Atlas::Fits(int width, int height)
{
    return std::min(width, height) > 0 && std::max(width, height) <= PageSize - 2 * SpriteFile::Margin;
}

void Atlas::Use(const Sprite& sprite, float dotsPerPixel)
{
    if (dotsPerPixel > sprite.sharpUpTo) Place(sprite, dotsPerPixel);
    Pages()[sprite.surface.page].lastUse = atlasFrame;
}

void Atlas::Use(const Sprite& sprite) { Use(sprite, sprite.sharpUpTo < 0 ? 1 : 0); }

void Atlas::Leave(const Sprite& sprite)
{
    if (sprite.sharpUpTo < 0) return;
    for (Arrival& one : Pages()[sprite.surface.page].content)
        if (one.sprite == &sprite) one.isLeft = true;
}

void Atlas::Place(const Sprite& sprite, float dotsPerPixel)
{
    constexpr float halfIsSharp = 0.6f; // a popup that swings a little beyond its size asks for no other art
    constexpr float any = std::numeric_limits<float>::infinity();
    const bool isAlwaysHalved = IsHalved && Guard([&] { return IsHalved(sprite.folder); });
    const bool isHalved = isAlwaysHalved || dotsPerPixel <= halfIsSharp;
    Leave(sprite);
    const int width = SpriteFile::Padded(sprite.width) >> isHalved, height = SpriteFile::Padded(sprite.height) >> isHalved;
    const bool isLarge = width * height > PageSize * PageSize / 8;
    const auto put = [&](Page& page)
    {
        const auto place = page.room.Add(width, height);
        if (!place) return false;
        const auto [x, y] = *place;
        const auto number = int(&page - Pages().data());
        page.content.push_back({&sprite, number, x, y, width, height, isHalved});
        page.isForLarge = isLarge;
        constexpr float size = PageSize;
        sprite.sharpUpTo = isHalved && !isAlwaysHalved ? halfIsSharp : any;
        sprite.surface = {Surface::Atlas, uint8_t(number)};
        const float share = isHalved ? 0.5f : 1, margin = SpriteFile::Margin * share;
        const Vector2 shown = Vector2(float(sprite.width), float(sprite.height)) * share;
        sprite.part = {(float(x) + margin) / size, (float(y) + margin + shown.y) / size, shown.x / size,
                       -shown.y / size}; // its rows go from the top
        return true;
    };
    for (Page& page : Pages())
        if (page.isForLarge == isLarge && put(page)) return;
    put(FreePage());
}

Atlas::Page& Atlas::FreePage()
{
    std::vector<Page>& pages = Pages();
    if (pages.size() < UsualPages) return pages.emplace_back();
    Page& oldest = *std::ranges::min_element(pages, {}, &Page::lastUse);
    constexpr long restedEnough = 2; // frames
    if (atlasFrame - oldest.lastUse < restedEnough && pages.size() < 2 * MostPages) return pages.emplace_back();
    oldest.Empty();
    return oldest;
}

void Atlas::BeginFrame()
{
    ++atlasFrame;
    if (PageCount() > UsualPages) DropRestedPages();
    if (PageCount() > MostPages) Clear(); // each of them is held by a few sprites
}

void Atlas::Clear()
{
    for (Page& page : Pages()) page.Empty();
    Pages().clear();
}

void Atlas::DropRestedPages()
{
    constexpr long longRest = 600; // frames
    std::vector<Page>& pages = Pages();
    const auto dropped = std::ranges::remove_if(pages, [](Page& page)
    {
        if (atlasFrame - page.lastUse < longRest) return false;
        page.Empty();
        return true;
    });
    if (dropped.empty()) return;
    pages.erase(dropped.begin(), dropped.end());
    for (Page& page : pages)
        for (Arrival& one : page.content)
        {
            one.page = int(&page - pages.data());
            if (!one.isLeft) one.sprite->surface.page = uint8_t(one.page);
        }
}

int Atlas::PageCount() { return int(Pages().size()); }

int Atlas::SpriteCount()
{
    int count = 0;
    for (const Page& page : Pages()) count += int(page.content.size());
    return count;
}

std::vector<Atlas::Arrival> Atlas::TakeArrivals()
{
    std::vector<Arrival> arrivals;
    for (Page& page : Pages())
    {
        arrivals.insert(arrivals.end(), page.content.begin() + ptrdiff_t(page.taken), page.content.end());
        page.taken = page.content.size();
    }
    return arrivals;
}

bool Atlas::HasOtherPages()
{
    const std::vector<Page>& pages = Pages();
    return knownPages != pages.size() || (!pages.empty() && pages.back().formerNumber != int(pages.size()) - 1);
}

std::vector<int> Atlas::TakeFormerNumbers()
{
    knownPages = Pages().size();
    std::vector<int> formerNumbers;
    for (Page& page : Pages()) formerNumbers.push_back(std::exchange(page.formerNumber, int(formerNumbers.size())));
    return formerNumbers;
}

std::vector<uint32_t> Atlas::ReadTexels(const Sprite& sprite, int level)
{
    const std::string path = PathOf(sprite);
    const std::optional<std::string> bytes = Resources::ReadBytes(path);
    std::vector<uint32_t> texels(SpriteFile::Texels(SpriteFile::Padded(sprite.width), SpriteFile::Padded(sprite.height), level));
    uLongf length = texels.size() * 4;
    const int result =
        !bytes ? Z_DATA_ERROR
               : uncompress(reinterpret_cast<Bytef*>(texels.data()), &length, reinterpret_cast<const Bytef*>(bytes->data()), bytes->size());
    const bool isWhole = result == (level > 0 ? Z_BUF_ERROR : Z_OK); // more would follow
    if (isWhole && length == texels.size() * 4) return texels;
    Log::Warning(fmt::format("{}: {} is {}", sprite.Name(), path, bytes ? "damaged" : "missing"));
    return std::vector<uint32_t>(texels.size());
}

Picture Atlas::ReadPicture(const Sprite& sprite)
{
    const std::vector<uint32_t> texels = ReadTexels(sprite);
    const int width = SpriteFile::Padded(sprite.width);
    const uint32_t* const largest = &texels[SpriteFile::Texels(width, SpriteFile::Padded(sprite.height), 1)];
    Picture picture{sprite.width, sprite.height, {}};
    for (int y = sprite.height; y-- > 0;)
        for (int x = 0; x < sprite.width; ++x)
        {
            Color32 pixel;
            std::memcpy(&pixel, largest + ptrdiff_t(y + SpriteFile::Margin) * width + x + SpriteFile::Margin, sizeof pixel);
            picture.pixels.push_back(WithAlphaTakenOut(pixel));
        }
    return picture;
}

}
