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
    struct Page
    {
        int height = 0;
        std::string texels;
    };
    static Page ReadPage(int number) { return Unpack(PagePath(number), Resources::ReadBytes(PagePath(number))); }
    /// Any thread may do this. Throws std::runtime_error with the page's name.
    static Page Unpack(const std::string& path, const std::optional<std::string>& bytes);
    static std::string PagePath(int number);

private:
    friend class Sprite;
    struct Shelf;
    static Shelf& Content();
};

}
