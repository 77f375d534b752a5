/*
 * Decodes one of the two WebP pictures in a sprite's file into a buffer that is shared by all
 * calls. ReadTexels splits the file, tries the picture asked for, then makes up for a bad one from
 * the other by Halve or Enlarge, and last of all clears the buffer. Decode refuses another size
 * than the caller expects, so the result has width times height texels in each case.
 */
#include "engine/drawing/Texels.h"

#include "engine/drawing/Atlas.h"

#include <webp/decode.h>

namespace Engine
{

/// False when the picture is damaged, or of another size.
static bool Decode(std::string_view picture, int width, int height, std::vector<uint32_t>& texels)
{
    const auto* const bytes = reinterpret_cast<const uint8_t*>(picture.data());
    WebPDecoderConfig config;
    // Reads only the picture's header, so that a wrong size is refused before any memory is set
    // aside.
    if (!WebPInitDecoderConfig(&config) || WebPGetFeatures(bytes, picture.size(), &config.input) != VP8_STATUS_OK) return false;
    if (config.input.width != width || config.input.height != height) return false;
    texels.resize(size_t(width) * size_t(height));
    config.output.colorspace = MODE_rgbA; // multiplied by alpha
    // The decoder writes straight into texels, which leaves no buffer of its own to free. After a
    // failure texels may be half written.
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {reinterpret_cast<uint8_t*>(texels.data()), width * 4, texels.size() * 4};
    return WebPDecode(bytes, picture.size(), &config) == VP8_STATUS_OK;
}

static std::vector<uint32_t> Enlarge(const std::vector<uint32_t>& texels, size_t width)
{
    // A row "a b" becomes two rows "a a b b". The result is a new vector, so the caller can assign
    // it to the source.
    std::vector<uint32_t> twice;
    for (size_t row = 0; row < texels.size(); row += width)
        for (int line = 0; line < 2; ++line)
            for (size_t x = row; x < row + width; ++x) twice.insert(twice.end(), 2, texels[x]);
    return twice;
}

const std::vector<uint32_t>& ReadTexels(const Sprite& sprite, int width, int height, bool isHalved)
{
    static std::vector<uint32_t> texels; // kept: to fetch a background's memory anew can take longer than to decode it
    const std::string path = Atlas::PathOf(sprite);
    const std::optional<std::string> bytes = Resources::ReadBytes(path);
    const std::string_view both = bytes ? std::string_view(*bytes) : "";
    // The length comes from the file itself, and a damaged one may point past the end. Cut to the
    // size, it leaves full empty instead of making substr throw.
    const size_t end = std::min(SpriteFile::EndOfFirst(both), both.size());
    const std::string_view half = both.substr(0, end), full = both.substr(end);

    if (Decode(isHalved ? half : full, width, height, texels)) return texels;
    // For a full 64 x 64 the small picture is decoded at 32 x 32 and doubled; for a halved 32 x 32
    // the large one is decoded at 64 x 64 and averaged.
    Log::Warning(fmt::format("{}: {} is {}", sprite.Name(), path, bytes ? "damaged" : "missing"));
    // The other picture stands in for it.
    if (isHalved ? Decode(full, width * 2, height * 2, texels) : Decode(half, width / 2, height / 2, texels))
        return texels = isHalved ? SpriteFile::Halve(texels, size_t(width) * 2) : Enlarge(texels, size_t(width / 2));
    // Also wipes what a failed Decode has left behind.
    texels.assign(size_t(width) * size_t(height), 0);
    return texels;
}

}
