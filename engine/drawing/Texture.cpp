/*
 * Carries images between PNG bytes, a Picture and a Texture, whose texels stay in main memory.
 * Every way to make a texture passes through the Create that takes a size, which checks it and
 * sets the memory aside. SetPixels and SetPixel then fill it and raise hasChanged for the device.
 * PNG rows run down while these run up, so both conversions turn them over.
 */
#include "engine/drawing/Texture.h"

#include "engine/drawing/Device.h"

#include <png.h>

namespace Engine
{

Picture Picture::FromPng(std::string_view bytes)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) throw std::runtime_error(image.message);
    image.format = PNG_FORMAT_RGBA;
    // The same limit as in Texture::Create, checked before the pixels are allocated. The reading
    // has begun by then, so it has to be freed by hand.
    constexpr unsigned most = 8192;
    if (image.width > most || image.height > most)
    {
        png_image_free(&image);
        throw std::runtime_error("it is too large a picture");
    }
    Picture picture{int(image.width), int(image.height), std::vector<Color32>(size_t(image.width) * image.height)};
    // The negative stride puts the PNG's lowest row first in memory.
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), -int(image.width) * 4, nullptr))
        throw std::runtime_error(image.message);
    return picture;
}

std::string Picture::ToPng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = unsigned(width);
    image.height = unsigned(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(image), '\0'); // asked for its true size, the library would pack it once more
    png_alloc_size_t size = bytes.size();
    // Turns the rows back, so that the PNG begins with the top one. On return size holds what was
    // really written.
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), -width * 4, nullptr))
        throw std::runtime_error(image.message);
    // The buffer was made for the worst case; the rest is cut off.
    bytes.resize(size);
    return bytes;
}

Ref<Texture> Texture::Read(std::string bytes, const std::string& path)
{
    Ref<Texture> texture = Create(Picture::FromPng(bytes));
    // "boards/mask.png" is named "mask".
    texture->name = std::filesystem::path(path).stem().string();
    return texture;
}

Ref<Texture> Texture::Create(int width, int height, TextureFormat format)
{
    // Refused before anything is allocated. The largest colour texture takes 8192 x 8192 x 4
    // bytes, which is 256 MiB.
    if (width <= 0 || height <= 0 || width > 8192 || height > 8192)
        throw std::invalid_argument(fmt::format("a texture cannot have {} x {} pixels", width, height));
    Ref<Texture> texture = New<Texture>();
    texture->width = width;
    texture->height = height;
    texture->format = format;
    // The new bytes are zero, so a fresh texture is clear until pixels are set.
    texture->texels.resize(size_t(width) * size_t(height) * (format == TextureFormat::Color ? 4 : 1));
    return texture;
}

Ref<Texture> Texture::Create(const Picture& picture, bool hasMipMaps)
{
    Ref<Texture> texture = Create(picture.width, picture.height);
    texture->hasMipMaps = hasMipMaps;
    texture->SetPixels(picture.pixels);
    return texture;
}

Texture::~Texture()
{
    // The handle is 0 until the texture was drawn, and then the device has nothing to forget.
    if (handle) Device::Forget(handle);
}

void Texture::SetPixels(std::span<const Color32> pixels)
{
    // Both copies below rely on this count and check nothing themselves.
    if (pixels.size() != size_t(width) * size_t(height))
        throw std::invalid_argument(fmt::format("{} pixels for {} x {}", pixels.size(), width, height));
    // One byte of each pixel is kept; the other channels are lost.
    if (format == TextureFormat::Alpha) std::ranges::transform(pixels, texels.begin(), &Color32::a);
    else std::memcpy(texels.data(), pixels.data(), texels.size());
    hasChanged = true;
}

void Texture::SetPixel(int x, int y, Color32 pixel)
{
    // Throws for a place outside, before anything is changed.
    const size_t at = Index(x, y);
    if (format == TextureFormat::Alpha) texels[at] = pixel.a;
    else std::memcpy(&texels[at * 4], &pixel, 4);
    hasChanged = true;
}

Color32 Texture::Pixel(int x, int y) const
{
    const size_t at = Index(x, y);
    if (format == TextureFormat::Alpha) return {255, 255, 255, texels[at]};
    return {texels[at * 4], texels[at * 4 + 1], texels[at * 4 + 2], texels[at * 4 + 3]};
}

size_t Texture::Index(int x, int y) const
{
    // Both ends are checked, since x = width would otherwise hit the next row unnoticed. In a
    // texture 4 wide, 1, 2 is index 9, and its colour begins at byte 36.
    if (x < 0 || y < 0 || x >= width || y >= height) throw std::out_of_range(fmt::format("{} has no pixel {}, {}", name, x, y));
    return size_t(y) * size_t(width) + size_t(x);
}

}
