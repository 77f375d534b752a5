#pragma once

#include "engine/drawing/Window.h"
#include "engine/store/Folders.h"

#include <filesystem>

namespace Engine
{

/// Many small pictures in one, from left to right and from the top down: the frames of a film, or things to be compared.
class ContactSheet
{
public:
    explicit ContactSheet(int width) : width(width) {}

    void Add(Picture picture)
    {
        if (next + picture.width > width) BeginRow();
        height = std::max(height, top + picture.height);
        const int left = std::exchange(next, next + picture.width + Gap);
        placed.push_back({std::move(picture), left, top});
    }

    /// A part of the frame at hand, in pixels from the lower left corner, made smaller by a whole factor.
    void AddFrame(const Rect& part, int shrink = 1)
    {
        if (!Window::IsOpen() && !Window::Open({.width = 720, .height = 1280, .isOffscreen = true})) throw std::runtime_error("no window");
        Window::Draw();
        const Picture shown = Window::Read();
        Picture frame{int(part.width) / shrink, int(part.height) / shrink, {}};
        for (int y = 0; y < frame.height; ++y)
            for (int x = 0; x < frame.width; ++x)
                frame.pixels.push_back(shown.At(std::clamp(int(part.x) + x * shrink, 0, shown.width - 1),
                                                std::clamp(int(part.y) + y * shrink, 0, shown.height - 1)));
        Add(std::move(frame));
    }

    /// As build/pictures/NAME.png, unless it is empty.
    void Save(const std::string& name) const
    {
        if (placed.empty()) return;
        Picture sheet{width, height, std::vector<Color32>(size_t(width) * size_t(height), Color32{60, 40, 90, 255})};
        for (const auto& [picture, left, above] : placed)
            for (int y = 0; y < picture.height; ++y)
                for (int x = 0; x < std::min(picture.width, width - left); ++x)
                    sheet.pixels[size_t(height - above - picture.height + y) * size_t(width) + size_t(left + x)] = picture.At(x, y);
        const std::filesystem::path file = "build/pictures/" + name + ".png";
        std::filesystem::create_directories(file.parent_path());
        WriteFile(file, sheet.ToPng());
    }

private:
    static constexpr int Gap = 2;
    struct Placed
    {
        Picture picture;
        int left, top;
    };

    void BeginRow()
    {
        next = 0;
        top = height + Gap;
    }

    int width, height = 0, next = 0, top = 0;
    std::vector<Placed> placed;
};

}
