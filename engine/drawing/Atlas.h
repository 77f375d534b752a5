#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine
{

/// The art that the build has packed: an index of sprites and pages of texels.
class Atlas
{
public:
    static constexpr int PageSize = 2048, Levels = 3, MostPages = 64;

    static int PageCount();
    /// All levels of a page, largest first, each `height` rows or their half, their quarter; colours are multiplied by alpha.
    struct Page { int height = 0; std::string texels; };
    static Page ReadPage(int number);                    // throws std::runtime_error with its name
    static std::string PagePath(int number);

private:
    friend class Sprite;
    struct Shelf;
    static Shelf& Content();
};

}
