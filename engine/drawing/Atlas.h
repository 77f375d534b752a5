#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteFile.h"

namespace Engine
{

/// The pages on which the art lies that is being seen, so that a whole screen is drawn in one call. A sprite gets its place when it is
/// first drawn; a page from which nothing has been drawn for a while is given to others. So memory follows the screens, not the art.
class Atlas
{
public:
    static constexpr int PageSize = SpriteFile::LargestSide, UsualPages = 2, MostPages = 16, PageBytes = PageSize * PageSize * 21 / 4;
    static constexpr int Levels = SpriteFile::Levels - 1; // of a page; halved art begins one further on in its file

    static bool Fits(int width, int height); // in pixels

    /// In the frame that is being drawn, at so many dots of the screen for each of its pixels. What is seen at half its size or less lies
    /// here in half its resolution, for a quarter of the room, until it is seen larger.
    static void Use(const Sprite& sprite, float dotsPerPixel);
    static void Use(const Sprite& sprite); // as it lies here; if it does not, in full

    /// Asked when a sprite gets its place, with its folder below assets/art: whether half its resolution has to do at any size.
    static inline bool (*IsHalved)(const std::string& folder) = nullptr;

    static void BeginFrame();
    static void Clear(); // lets go of all art; what is still seen comes back
    static int PageCount();
    static int SpriteCount();

    /// A sprite that has got a place, for the device to fill.
    struct Arrival
    {
        const Sprite* sprite;
        int page, x, y, width, height; // with its margins
        bool isHalved;
        bool isLeft = false; // it has another place now; the frame that is being drawn may still use this one
    };
    static std::vector<Arrival> TakeArrivals();
    /// Pages come as they are needed, and those that a rush of art has taken go when they have rested.
    static bool HasOtherPages(); // than at the last call of:
    static std::vector<int> TakeFormerNumbers(); // what number each page had then; -1 for a new one

    static std::string PathOf(const Sprite& sprite) { return "atlas/" + sprite.file; }
    /// As a SpriteFile has them, up to the end of a level. Those of a damaged or missing file are clear, and that is said.
    static std::vector<uint32_t> ReadTexels(const Sprite& sprite, int level = 0);
    static Picture ReadPicture(const Sprite& sprite);

private:
    struct Page;
    static std::vector<Page>& Pages();
    static void Place(const Sprite& sprite, float dotsPerPixel);
    static void Leave(const Sprite& sprite);
    static Page& FreePage();
    static void DropRestedPages();
};

}
