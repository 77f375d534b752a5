#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteFile.h"

namespace Engine
{

/// Where the art lies that is being seen. Small sprites share pages, so that a whole screen is drawn in few calls; a background has a
/// texture of its own. A sprite gets its place when it is first drawn. When the usual pages are full, what is seen just then is laid out
/// anew and the rest is let go of; backgrounds give way to others. So memory follows the screens, not the art.
class Atlas
{
public:
    static constexpr int PageSize = 1024, UsualPages = 5, MostPages = 64;
    static constexpr int Levels = SpriteFile::Levels - 1; // of a page; halved art begins one further on in its file
    static constexpr int64_t UsualBackgrounds = 32 << 20; // bytes; more only while they are seen together

    static bool Fits(int width, int height); // in pixels

    /// In the frame that is being drawn, at so many dots of the screen for each of its pixels. What is seen at half its size or less lies
    /// here in half its resolution, for a quarter of the room, until it is seen larger.
    static void Use(const Sprite& sprite, float dotsPerPixel);
    static void Use(const Sprite& sprite); // as it lies here; if it does not, in full

    /// Asked when a sprite gets its place, with its folder below assets/art: whether half its resolution has to do at any size.
    static inline bool (*IsHalved)(const std::string& folder) = nullptr;

    static void BeginFrame();
    static bool IsCrowded(); // what has been asked for in this frame has taken more than the usual pages
    /// Every page is emptied. What is asked for again gets another place, to which the device copies it.
    static void LayOutAnew();
    static void Clear(); // lets go of all art; what is still seen is read again
    static int PageCount();
    static int SpriteCount();
    static int64_t Bytes(); // that the device keeps for all this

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
        std::optional<Place> former; // in the layout before, from which it is to be copied
    };
    static std::vector<Arrival> TakeArrivals();
    static bool TakeNewLayout(); // true when all pages that the device has are of the layout before

    static std::string PathOf(const Sprite& sprite) { return "atlas/" + sprite.file; }
    /// As a SpriteFile has them, up to the end of a level. Those of a damaged or missing file are clear, and that is said.
    static std::vector<uint32_t> ReadTexels(const Sprite& sprite, int level = 0);
    static Picture ReadPicture(const Sprite& sprite);

private:
    static void Put(const Sprite& sprite, float dotsPerPixel);
    static void DropBackgrounds(int64_t bytesToCome = 0);
};

}
