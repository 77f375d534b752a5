#include "engine/drawing/Atlas.h"

#include <unordered_map>
#include <zlib.h>

namespace Engine
{

namespace
{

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

constexpr int64_t BytesOf(int width, int height) { return int64_t(width) * height * 21 / 4; } // in three levels

long atlasFrame = 0;

struct Background
{
    Atlas::Arrival content;
    Ref<Texture> texture;
    long lastUse;
    bool isTaken = false;

    int64_t Bytes() const { return BytesOf(content.width, content.height); }
};

std::vector<Background>& Backgrounds()
{
    static std::vector<Background> backgrounds; // a handful
    return backgrounds;
}

struct Layout
{
    std::vector<Skyline> pages;
    std::vector<Atlas::Arrival> content; // where a sprite has got two places, the later one counts
    size_t taken = 0; // how much of it the device has
    size_t pagesBefore = 0; // this frame
    long since = atlasFrame; // when it was begun
    bool isNew = true; // to the device
};

Layout& Laid()
{
    static Layout layout;
    return layout;
}

/// What the device has of the layout before.
std::unordered_map<const Sprite*, Atlas::Arrival>& Former()
{
    static std::unordered_map<const Sprite*, Atlas::Arrival> former;
    return former;
}

Atlas::Place FindRoom(int width, int height)
{
    std::vector<Skyline>& pages = Laid().pages;
    for (Skyline& page : pages)
        if (const auto corner = page.Add(width, height)) return {int(&page - pages.data()), corner->first, corner->second};
    if (pages.size() == Atlas::MostPages) pages.pop_back(); // better a wrong picture than no memory
    const auto [x, y] = *pages.emplace_back().Add(width, height);
    return {int(pages.size()) - 1, x, y};
}

}

bool Atlas::Fits(int width, int height)
{
    return std::min(width, height) > 0 && std::max(width, height) <= SpriteFile::LargestSide - 2 * SpriteFile::Margin;
}

void Atlas::Use(const Sprite& sprite, float dotsPerPixel)
{
    if (dotsPerPixel > sprite.sharpUpTo) Put(sprite, dotsPerPixel);
    if (sprite.surface.kind != Surface::Own) return;
    for (Background& one : Backgrounds())
        if (one.texture.Get() == sprite.surface.texture) one.lastUse = atlasFrame;
}

void Atlas::Use(const Sprite& sprite) { Use(sprite, sprite.sharpUpTo < 0 ? 1 : 0); }

void Atlas::Put(const Sprite& sprite, float dotsPerPixel)
{
    constexpr float halfIsSharp = 0.6f; // a popup that swings a little beyond its size asks for no other art
    constexpr float any = std::numeric_limits<float>::infinity();
    const bool isAlwaysHalved = IsHalved && Guard([&] { return IsHalved(sprite.folder); });
    const bool isHalved = isAlwaysHalved || dotsPerPixel <= halfIsSharp;
    const int width = SpriteFile::Padded(sprite.width) >> isHalved, height = SpriteFile::Padded(sprite.height) >> isHalved;
    Arrival arrival{&sprite, width, height, isHalved, nullptr, {}, {}};
    Vector2 surfaceSize(PageSize, PageSize);
    if (std::max(width, height) > PageSize || width * height > PageSize * PageSize / 2)
    {
        DropBackgrounds(BytesOf(width, height));
        const Ref<Texture> own = Texture::Create(1, 1); // the device makes it as large as it is to be
        arrival.own = own.Get();
        sprite.surface = {Surface::Own, 0, arrival.own};
        surfaceSize = {float(width), float(height)};
        Backgrounds().push_back({arrival, own, atlasFrame});
    }
    else
    {
        arrival.place = FindRoom(width, height);
        const auto known = Former().find(&sprite);
        if (known != Former().end() && known->second.isHalved == isHalved) arrival.former = known->second.place;
        sprite.surface = {Surface::Atlas, uint8_t(arrival.place.page)};
        Laid().content.push_back(arrival);
    }
    sprite.sharpUpTo = isHalved && !isAlwaysHalved ? halfIsSharp : any;
    const float share = isHalved ? 0.5f : 1, margin = SpriteFile::Margin * share;
    const Vector2 shown = Vector2(float(sprite.width), float(sprite.height)) * share,
                  corner{float(arrival.place.x) + margin, float(arrival.place.y) + margin + shown.y}; // its rows go from the top
    sprite.part = {corner.x / surfaceSize.x, corner.y / surfaceSize.y, shown.x / surfaceSize.x, -shown.y / surfaceSize.y};
}

void Atlas::DropBackgrounds(int64_t bytesToCome)
{
    std::vector<Background>& all = Backgrounds();
    int64_t bytes = bytesToCome;
    for (const Background& one : all) bytes += one.Bytes();
    while (bytes > UsualBackgrounds && !all.empty())
    {
        const auto oldest = std::ranges::min_element(all, {}, &Background::lastUse);
        if (oldest->lastUse >= atlasFrame - 1) return; // it is being seen
        bytes -= oldest->Bytes();
        const Sprite& sprite = *oldest->content.sprite;
        if (sprite.surface.texture == oldest->content.own) sprite.surface = {}, sprite.sharpUpTo = -1;
        all.erase(oldest);
    }
}

void Atlas::BeginFrame()
{
    constexpr long longRest = 600; // frames, after which a rush of art is over
    ++atlasFrame;
    DropBackgrounds();
    if (PageCount() > UsualPages && atlasFrame - Laid().since >= longRest) LayOutAnew();
    Laid().pagesBefore = Laid().pages.size();
}

bool Atlas::IsCrowded()
{
    const Layout& laid = Laid();
    return laid.pages.size() > std::max<size_t>(laid.pagesBefore, UsualPages) &&
           laid.since < atlasFrame - 1; // else it is as close as can be
}

void Atlas::LayOutAnew()
{
    Layout& laid = Laid();
    if (!laid.isNew) Former().clear();
    for (size_t i = 0; i < laid.content.size(); ++i)
    {
        const Sprite& sprite = *laid.content[i].sprite;
        if (sprite.surface.kind == Surface::Atlas) sprite.sharpUpTo = -1;
        if (i < laid.taken) Former().insert_or_assign(&sprite, laid.content[i]);
    }
    laid = {};
}

void Atlas::Clear()
{
    LayOutAnew();
    Former().clear();
    for (const Background& one : std::exchange(Backgrounds(), {})) one.content.sprite->surface = {}, one.content.sprite->sharpUpTo = -1;
}

int Atlas::PageCount() { return int(Laid().pages.size()); }
int Atlas::SpriteCount() { return int(Laid().content.size() + Backgrounds().size()); }

int64_t Atlas::Bytes()
{
    int64_t bytes = BytesOf(PageSize, PageSize) * PageCount();
    for (const Background& one : Backgrounds()) bytes += one.Bytes();
    return bytes;
}

std::vector<Atlas::Arrival> Atlas::TakeArrivals()
{
    Layout& laid = Laid();
    std::vector<Arrival> arrivals(laid.content.begin() + ptrdiff_t(std::exchange(laid.taken, laid.content.size())), laid.content.end());
    for (Background& one : Backgrounds())
        if (!std::exchange(one.isTaken, true)) arrivals.push_back(one.content);
    return arrivals;
}

bool Atlas::TakeNewLayout()
{
    Former().clear();
    return std::exchange(Laid().isNew, false);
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
