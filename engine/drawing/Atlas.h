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
    static constexpr int PageSize = SpriteFile::LargestSide, UsualPages = 4, MostPages = 16;

    static bool Fits(int width, int height); // in pixels
    static void Use(const Sprite& sprite); // in the frame that is being drawn

    /// Asked when a sprite gets its place, with its folder below assets/art: whether half its resolution will do, for a quarter of the
    /// room.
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
    };
    static std::vector<Arrival> TakeArrivals(bool formerOnesToo);

    static std::string PathOf(const Sprite& sprite) { return "atlas/" + sprite.file; }
    /// As a SpriteFile has them. Those of a damaged or missing file are clear, and that is said.
    static std::string ReadTexels(const Sprite& sprite);
    static std::string ReadTexels(const Arrival& arrival); // in its size
    static Picture ReadPicture(const Sprite& sprite);

private:
    struct Page;
    static std::vector<Page>& Pages();
    static void Place(const Sprite& sprite);
    static Page& FreePage();
};

}
