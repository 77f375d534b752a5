/*
 * Gives sprites a place on shared pages, or a texture of their own, and tells the device through
 * TakeArrivals what to fill. Use goes on to Put only when a sprite is wanted sharper than its
 * sharpUpTo, which is -1 while it has no place. Room on a page comes free only with the whole
 * page, so MakeRoom empties the least seen pages and moves what is still needed. The lists here
 * and the surface and sharpUpTo in the sprites have to change together.
 */
#include "engine/drawing/Atlas.h"

#include "engine/drawing/Texels.h"

namespace Engine
{

namespace
{

/// Fills a page from one edge, always where it has risen least.
class Skyline
{
public:
    // Tries the left edge of each step. A rectangle rests on the highest step beneath it, and the
    // lowest resting place wins, the leftmost among equals. On an empty page 100 by 50 goes to (0,
    // 0) and leaves the steps {0, 50} and {100, 0}; then 200 by 30 goes to (100, 0).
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
        // Steps beneath the new one go, but the last of them may reach beyond its end. Its height
        // is kept for that rest, as a step of its own.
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

    /// That nothing has reached yet.
    int RowsLeft() const { return Atlas::PageSize - std::ranges::max(steps, {}, &Step::y).y; }

private:
    struct Step
    {
        int x, y;
    };
    std::vector<Step> steps{{0, 0}};
};

// Four bytes a texel times 1 + 1/4 + 1/16 makes 21/4, so a page of 1024 by 1024 counts as
// 5,505,024 bytes.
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

struct Page
{
    Skyline skyline;
    std::vector<Atlas::Arrival> content;

    bool IsEmpty() const { return skyline.RowsLeft() == Atlas::PageSize; }
};

std::vector<Page>& Pages()
{
    static std::vector<Page> pages(Atlas::UsualPages);
    return pages;
}

/// What has got a place that the device does not know yet.
std::vector<Atlas::Arrival>& Due()
{
    static std::vector<Atlas::Arrival> due;
    return due;
}

long lastRush = 0; // the frame in which there were too few pages

// Takes the room as well as finding it, on the first page that has some. A single place cannot be
// given back, so call it only for what is then laid there.
std::optional<Atlas::Place> FindRoom(int width, int height, int besidePage = -1)
{
    std::vector<Page>& pages = Pages();
    for (int number = 0; number < int(pages.size()); ++number)
        if (number != besidePage)
            if (const auto corner = pages[size_t(number)].skyline.Add(width, height))
                return Atlas::Place{number, corner->first, corner->second};
    return std::nullopt;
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

// 1 lies above halfIsSharp and so asks for full resolution; 0 never exceeds the sharpUpTo of a
// sprite that has its place.
void Atlas::Use(const Sprite& sprite) { Use(sprite, sprite.sharpUpTo < 0 ? 1 : 0); }

void Atlas::Put(const Sprite& sprite, float dotsPerPixel)
{
    constexpr float halfIsSharp = 0.6f; // a popup that swings a little beyond its size asks for no other art
    constexpr float any = std::numeric_limits<float>::infinity();
    const bool isAlwaysHalved = IsHalved && Guard([&] { return IsHalved(sprite.folder); });
    // Drawn at 0.5, a sprite is laid halved and is sharp up to 0.6. Drawn at 0.8 later, it comes
    // back here and gets a new place in full.
    const bool isHalved = isAlwaysHalved || dotsPerPixel <= halfIsSharp;
    const int width = SpriteFile::Padded(sprite.width) >> isHalved, height = SpriteFile::Padded(sprite.height) >> isHalved;
    if (sprite.surface.kind == Surface::Atlas)
    {
        std::vector<Arrival>& content = Pages()[sprite.surface.page].content;
        const auto known = std::ranges::find(content, &sprite, &Arrival::sprite);
        if (isHalved || !known->isHalved) // MakeRoom has only forgotten whether it is seen
        {
            sprite.sharpUpTo = known->isHalved && !isAlwaysHalved ? halfIsSharp : any;
            return;
        }
        content.erase(known); // the place itself is free again with its page
    }
    Arrival arrival{&sprite, width, height, isHalved, nullptr, {}, {}};
    // What would take more than half a page goes alone: 800 by 700 is 560,000 texels, above
    // 524,288, while 1024 by 512 still shares.
    if (std::max(width, height) > PageSize || width * height > PageSize * PageSize / 2)
    {
        DropBackgrounds(BytesOf(width, height));
        const Ref<Texture> own = Texture::Create(1, 1); // the device makes it as large as it is to be
        arrival.own = own.Get();
        sprite.surface = {Surface::Own, 0, arrival.own};
        Backgrounds().push_back({arrival, own, atlasFrame});
        SetPart(arrival, {float(width), float(height)});
    }
    else
    {
        const auto place = FindRoom(width, height);
        arrival.place = place ? *place : OpenPage(width, height);
        Lay(arrival);
    }
    sprite.sharpUpTo = isHalved && !isAlwaysHalved ? halfIsSharp : any;
}

Atlas::Place Atlas::OpenPage(int width, int height)
{
    if (Pages().size() == MostPages) DropLastPage(); // better a wrong picture than no memory
    lastRush = atlasFrame;
    const auto [x, y] = *Pages().emplace_back().skyline.Add(width, height);
    return {int(Pages().size()) - 1, x, y};
}

// A page's number is its index in the list, and sprites and arrivals keep it, so pages can only be
// taken from the end.
void Atlas::DropLastPage()
{
    for (const Arrival& one : Pages().back().content) LetGo(*one.sprite);
    Pages().pop_back();
}

void Atlas::Lay(const Arrival& one)
{
    one.sprite->surface = {Surface::Atlas, uint8_t(one.place.page)};
    SetPart(one, {PageSize, PageSize});
    Pages()[size_t(one.place.page)].content.push_back(one);
    Due().push_back(one);
}

void Atlas::SetPart(const Arrival& one, Vector2 surfaceSize)
{
    const Sprite& sprite = *one.sprite;
    const float share = one.isHalved ? 0.5f : 1, margin = SpriteFile::Margin * share;
    const Vector2 shown = Vector2(float(sprite.width), float(sprite.height)) * share,
                  corner{float(one.place.x) + margin, float(one.place.y) + margin + shown.y}; // its rows go from the top
    sprite.part = {corner.x / surfaceSize.x, corner.y / surfaceSize.y, shown.x / surfaceSize.x, -shown.y / surfaceSize.y};
}

void Atlas::LetGo(const Sprite& sprite)
{
    sprite.surface = {};
    sprite.sharpUpTo = -1;
}

void Atlas::DropBackgrounds(int64_t bytesToCome)
{
    std::vector<Background>& all = Backgrounds();
    int64_t bytes = bytesToCome;
    for (const Background& one : all) bytes += one.Bytes();
    while (bytes > UsualBackgrounds && !all.empty())
    {
        const auto oldest = std::ranges::min_element(all, {}, &Background::lastUse);
        // The last frame counts too, because BeginFrame comes here before the new frame has drawn
        // anything. When the least recently used one must stay, so must the others, and the total
        // may then exceed UsualBackgrounds.
        if (oldest->lastUse >= atlasFrame - 1) return; // it is being seen
        bytes -= oldest->Bytes();
        const Sprite& sprite = *oldest->content.sprite;
        // A background that was put again in full has a newer texture by now, and dropping the
        // halved one must not take that away.
        if (sprite.surface.texture == oldest->content.own) LetGo(sprite);
        all.erase(oldest);
    }
}

void Atlas::BeginFrame()
{
    constexpr long longRest = 600; // frames, after which a rush of art is over
    ++atlasFrame;
    while (Pages().size() > UsualPages && atlasFrame - lastRush >= longRest) DropLastPage();
    DropBackgrounds();
}

bool Atlas::IsCrowded() { return !Due().empty() && std::ranges::none_of(Pages(), &Page::IsEmpty); }

// Marks everything on the pages as unseen and has gather mark again what is seen: for a sprite
// that can stay where it is, Put only restores sharpUpTo. New arrivals lose their places at once
// and are laid again by the second gather, when pages have been emptied.
void Atlas::MakeRoom(const std::function<void()>& gather)
{
    std::vector<Page>& pages = Pages();
    for (const Page& page : pages)
        for (const Arrival& one : page.content) one.sprite->sharpUpTo = -1;
    gather(); // after which it is less than 0 only for what is not seen

    // Starts at 1 for the page that is to stay empty. Eight new sprites of 256 by 256 add 0.625,
    // so emptying goes on until two pages are free.
    float needed = 1;
    for (const Arrival& one : std::exchange(Due(), {}))
    {
        needed += 1.25f * float(one.width * one.height) / (PageSize * PageSize); // they do not lie without gaps
        LetGo(*one.sprite);
    }
    std::vector<std::pair<int, int>> bySeen;
    for (Page& page : pages)
    {
        std::erase_if(page.content, [](const Arrival& one) { return one.sprite->surface.kind != Surface::Atlas; });
        if (page.content.empty()) page.skyline = {};
        else bySeen.emplace_back(SeenOf(page.content), int(&page - pages.data()));
    }
    while (int(pages.size()) > UsualPages && pages.back().IsEmpty()) pages.pop_back(); // opened for what may find room in the others now
    // Only empty pages were taken off the end, and bySeen lists none of those, so its numbers
    // still hold. The page with the least to move comes first.
    std::ranges::sort(bySeen);
    for (const auto& [seen, number] : bySeen)
    {
        constexpr int most = PageSize * PageSize * 3 / 4; // there would be no more room than before
        if (seen > most || float(std::ranges::count_if(pages, &Page::IsEmpty)) > needed) break;
        Empty(number);
    }
    gather();
}

void Atlas::Empty(int number)
{
    for (Arrival& one : std::exchange(Pages()[size_t(number)].content, {}))
    {
        const auto place = one.sprite->sharpUpTo >= 0 ? FindRoom(one.width, one.height, number) : std::nullopt;
        if (!place)
        {
            LetGo(*one.sprite);
            continue;
        }
        // Moves are queued in the order they are made, so that the device copies a sprite away
        // before something later is laid over its former place.
        one.former = std::exchange(one.place, *place);
        Lay(one);
    }
    // Only now, when nothing seen is left here; until then FindRoom had to pass over this page.
    Pages()[size_t(number)].skyline = {};
}

int Atlas::SeenOf(const std::vector<Arrival>& content)
{
    int texels = 0;
    for (const Arrival& one : content)
        if (one.sprite->sharpUpTo >= 0) texels += one.width * one.height;
    return texels;
}

void Atlas::Clear()
{
    for (const Page& page : std::exchange(Pages(), std::vector<Page>(UsualPages)))
        for (const Arrival& one : page.content) LetGo(*one.sprite);
    for (const Background& one : std::exchange(Backgrounds(), {})) LetGo(*one.content.sprite);
    Due().clear();
}

int Atlas::PageCount() { return int(Pages().size()); }

int Atlas::SpriteCount()
{
    size_t count = Backgrounds().size();
    for (const Page& page : Pages()) count += page.content.size();
    return int(count);
}

int64_t Atlas::Bytes()
{
    int64_t bytes = BytesOf(PageSize, PageSize) * std::ranges::count(Pages(), false, &Page::IsEmpty);
    for (const Background& one : Backgrounds()) bytes += one.Bytes();
    return bytes;
}

std::vector<Atlas::Arrival> Atlas::TakeArrivals()
{
    // Shared places come first and in their order. A background is handed out once, at the first
    // call after it was put.
    std::vector<Arrival> arrivals = std::exchange(Due(), {});
    for (Background& one : Backgrounds())
        if (!std::exchange(one.isTaken, true)) arrivals.push_back(one.content);
    return arrivals;
}

Picture Atlas::ReadPicture(const Sprite& sprite)
{
    const int width = SpriteFile::Padded(sprite.width), height = SpriteFile::Padded(sprite.height);
    const std::vector<uint32_t>& texels = ReadTexels(sprite, width, height, false);
    Picture picture{sprite.width, sprite.height, {}};
    // Goes from the last row to the first and skips the margins: three rows are read as 2, 1, 0.
    for (int y = sprite.height; y-- > 0;)
        for (int x = 0; x < sprite.width; ++x)
        {
            const size_t at = size_t(y + SpriteFile::Margin) * size_t(width) + size_t(x + SpriteFile::Margin);
            picture.pixels.push_back(WithAlphaTakenOut(std::bit_cast<Color32>(texels[at])));
        }
    return picture;
}

}
