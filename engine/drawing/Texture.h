#pragma once

#include "engine/drawing/Picture.h"
#include "engine/resources/Resources.h"

namespace Engine
{

enum class TextureFormat { Color, Alpha };

/// An image that code makes or a PNG below assets/: a board mask, a snapshot, somebody's photograph. Rows go up from the lowest.
class Texture final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".png", ""};
    static Ref<Texture> Read(std::string bytes, const std::string& path);

    static Ref<Texture> Create(int width, int height, TextureFormat format = TextureFormat::Color);
    /// With mip maps it also looks well where it is drawn small.
    static Ref<Texture> Create(const Picture& picture, bool hasMipMaps = false);
    ~Texture() override;

    int Width() const { return width; }
    int Height() const { return height; }
    TextureFormat Format() const { return format; }
    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }

    /// Seen from the next frame on. An Alpha texture keeps only that channel, and is white.
    void SetPixels(std::span<const Color32> pixels); // row by row, all of them
    void SetPixel(int x, int y, Color32 pixel);
    Color32 Pixel(int x, int y) const;

private:
    friend class Device;
    size_t Index(int x, int y) const;

    std::string name;
    int width = 0, height = 0;
    TextureFormat format = TextureFormat::Color;
    bool hasMipMaps = false;
    std::vector<uint8_t> texels; // one or four bytes each
    mutable bool hasChanged = true;
    mutable unsigned handle = 0; // of the device, once it was drawn
};

}
