#include "engine/drawing/Atlas.h"

#include <zlib.h>

namespace Engine
{

namespace
{

long atlasFrame = 0;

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
    long lastUse = 0;
    bool isForLarge = false; // backgrounds come and go; they are not to be held by a button beside them

    void Empty()
    {
        for (const Arrival& one : content) one.sprite->isPlaced = false;
        *this = {};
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

void Atlas::Use(const Sprite& sprite)
{
    if (!sprite.isPlaced) Place(sprite);
    Pages()[sprite.surface.page].lastUse = atlasFrame;
}

void Atlas::Place(const Sprite& sprite)
{
    const bool isHalved = IsHalved && Guard([&] { return IsHalved(sprite.folder); });
    const auto roomFor = [isHalved](int pixels)
    { return isHalved ? (SpriteFile::Padded(pixels) / 2 + 3) / 4 * 4 : SpriteFile::Padded(pixels); };
    const int width = roomFor(sprite.width), height = roomFor(sprite.height);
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
        sprite.isPlaced = true;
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
    if (PageCount() > MostPages) Clear(); // each of them is held by a few sprites
}

void Atlas::Clear()
{
    for (Page& page : Pages()) page.Empty();
    Pages().clear();
}

int Atlas::PageCount() { return int(Pages().size()); }

int Atlas::SpriteCount()
{
    int count = 0;
    for (const Page& page : Pages()) count += int(page.content.size());
    return count;
}

std::vector<Atlas::Arrival> Atlas::TakeArrivals(bool formerOnesToo)
{
    std::vector<Arrival> arrivals;
    for (Page& page : Pages())
    {
        arrivals.insert(arrivals.end(), page.content.begin() + ptrdiff_t(formerOnesToo ? 0 : page.taken), page.content.end());
        page.taken = page.content.size();
    }
    return arrivals;
}

std::string Atlas::ReadTexels(const Sprite& sprite)
{
    const std::string path = PathOf(sprite);
    const std::optional<std::string> bytes = Resources::ReadBytes(path);
    std::string texels(SpriteFile::Bytes(sprite.width, sprite.height), '\0');
    uLongf length = texels.size();
    if (bytes &&
        uncompress(reinterpret_cast<Bytef*>(texels.data()), &length, reinterpret_cast<const Bytef*>(bytes->data()), bytes->size()) ==
            Z_OK &&
        length == texels.size())
        return texels;
    Log::Warning(fmt::format("{}: {} is {}", sprite.Name(), path, bytes ? "damaged" : "missing"));
    return std::string(texels.size(), '\0');
}

/// Each level of a halved sprite is the next one of its file; the last takes every other texel.
std::string Atlas::ReadTexels(const Arrival& arrival)
{
    const Sprite& sprite = *arrival.sprite;
    const std::string whole = ReadTexels(sprite);
    if (!arrival.isHalved) return whole;
    int width = SpriteFile::Padded(sprite.width), height = SpriteFile::Padded(sprite.height);
    size_t start = 0;
    std::string halved;
    for (int level = 0; level < SpriteFile::Levels; ++level)
    {
        const int stride = level + 1 < SpriteFile::Levels ? 1 : 2;
        if (stride == 1)
        {
            start += size_t(width * height) * 4;
            width /= 2, height /= 2;
        }
        for (int y = 0; y < arrival.height >> level; ++y)
            for (int x = 0; x < arrival.width >> level; ++x)
                halved.append(whole, start + size_t(std::min(y * stride, height - 1) * width + std::min(x * stride, width - 1)) * 4, 4);
    }
    return halved;
}

Picture Atlas::ReadPicture(const Sprite& sprite)
{
    const std::string texels = ReadTexels(sprite);
    Picture picture{sprite.width, sprite.height, {}};
    for (int y = sprite.height; y-- > 0;)
        for (int x = 0; x < sprite.width; ++x)
        {
            const char* const at =
                &texels[size_t((y + SpriteFile::Margin) * SpriteFile::Padded(sprite.width) + x + SpriteFile::Margin) * 4];
            picture.pixels.push_back(WithAlphaTakenOut({uint8_t(at[0]), uint8_t(at[1]), uint8_t(at[2]), uint8_t(at[3])}));
        }
    return picture;
}

}
