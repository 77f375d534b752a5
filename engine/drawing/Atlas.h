#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteFile.h"

namespace Engine
{

/// Where the art lies that is being seen. Small sprites share pages, so that a whole screen is drawn in few calls; a background has a
/// texture of its own. A sprite gets its place when it is first drawn. The device makes room for the usual pages once, and one of them
/// stays empty: when it is touched, other pages are emptied, and what is still seen of them moves there. Backgrounds give way to others.
class Atlas
{
public:
    static constexpr int PageSize = 1024, UsualPages = 6, MostPages = 64;
    static constexpr int Levels = 3; // of a page, each half as wide as the one before
    static constexpr int64_t UsualBackgrounds = 32 << 20; // bytes; more only while they are seen together

    static bool Fits(int width, int height); // in pixels

    /// In the frame that is being drawn, at so many dots of the screen for each of its pixels. What is seen at half its size or less lies
    /// here in half its resolution, for a quarter of the room, until it is seen larger.
    static void Use(const Sprite& sprite, float dotsPerPixel);
    static void Use(const Sprite& sprite); // as it lies here; if it does not, in full

    /// Asked when a sprite gets its place, with its folder below assets/art: whether half its resolution has to do at any size.
    static inline bool (*IsHalved)(const std::string& folder) = nullptr;

    static void BeginFrame();
    static bool IsCrowded(); // what has been asked for in this frame has touched the last empty page
    /// For all that `gather` asks for. It is run twice: to tell what is seen, and when that has its places.
    static void MakeRoom(const std::function<void()>& gather);
    static void Clear(); // lets go of all art; what is still seen is read again
    static int PageCount(); // that the device is to have
    static int SpriteCount();
    static int64_t Bytes(); // that all this takes, without empty pages

    struct Place
    {
        int page, x, y;
    };
    /// A sprite that has got a place, for the device to fill.
    struct Arrival
    {
        const Sprite* sprite;
        int width, height; // with its margins
        bool isHalved;
        const Texture* own; // a background's; others have a
        Place place;
        std::optional<Place> former; // from which it is to be copied
    };
    static std::vector<Arrival> TakeArrivals(); // what moves comes first, in an order in which nothing is covered too early

    static std::string PathOf(const Sprite& sprite) { return "atlas/" + sprite.file; }
    static Picture ReadPicture(const Sprite& sprite);

private:
    static void Put(const Sprite& sprite, float dotsPerPixel);
    static void Lay(const Arrival& one);
    static void SetPart(const Arrival& one, Vector2 surfaceSize);
    static void LetGo(const Sprite& sprite);
    static Place OpenPage(int width, int height); // with room of this size
    static void DropLastPage();
    static void Empty(int page);
    static int SeenOf(const std::vector<Arrival>& content); // texels
    static void DropBackgrounds(int64_t bytesToCome = 0);
};

}
