// Draws every SVG below assets/art into a sprite file of its own, and lists them in index.txt:
//     pack_art assets/art build/test/built_assets/atlas CACHE [MORE]     with what another program has drawn into the folder MORE
//     pack_art --plain assets/art FILE.svg OUT.svg     writes one picture with its looks filled in, for other programs
// A sprite has its file's name; a folder that begins with a capital is part of it ("MainBG/bg_001").
// The root of an SVG says its size in units and, where it needs to: density (pixels per unit, 2), border ("left bottom right top", or
// one number, for sliced sprites) and pivot ("0.5 0.5", from the lower left). Only what the cache lacks is drawn.
//
// All art is drawn from the same parts, which lie in looks/: <look use="Sweet" color="red"><path d="…"/></look> stands for the content of
// that look, with {color} filled in, {color.deep} taken from the palette, {id} unique to each use, and <slot/> holding what was inside.

#include "engine/drawing/SpriteFile.h"
#include "tools/assets/AssetCache.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include <cairo.h>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <pugixml.hpp>
#include <webp/encode.h>

namespace fs = std::filesystem;

namespace
{

using Engine::SpriteFile;

// Goes into the key of each sprite along with its text. A change to how pictures are drawn or
// compressed leaves that text as it was, so the number must rise with it, or sprites drawn the old
// way stay in use. Another librsvg changes the keys by itself.
constexpr std::string_view version = "sprite 6, librsvg " LIBRSVG_VERSION;

struct Failure : std::runtime_error
{
    using runtime_error::runtime_error;
};

/// The shared parts: looks and the palette.
class Looks
{
public:
    explicit Looks(const fs::path& folder)
    {
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.path().extension() == ".xml") files.push_back(entry.path());
        // A directory is listed in no fixed order. Sorted, the outcome is the same everywhere when
        // two files define the same look or color: the later file wins.
        std::ranges::sort(files);
        for (const fs::path& file : files)
        {
            pugi::xml_document& document = documents.emplace_back();
            if (const auto result = document.load_file(file.c_str()); !result)
                throw Failure(fmt::format("{}: {}", file.string(), result.description()));
            for (const pugi::xml_node color : document.document_element().children("color"))
                colors[color.attribute("name").value()] = color;
            for (const pugi::xml_node look : document.document_element().children("look")) looks[look.attribute("name").value()] = look;
        }
    }

    // Gives the root element alone, without what stands around it. The parser drops comments and
    // the blanks between elements, so changing those in an SVG or a look changes neither the text
    // nor the key made from it.
    std::string Expand(const pugi::xml_document& source)
    {
        lastId = 0;
        pugi::xml_document result;
        Copy(source.document_element(), result, {}, {});
        std::ostringstream text;
        result.save(text, "", pugi::format_raw);
        return text.str();
    }

private:
    using Values = std::map<std::string, std::string, std::less<>>;

    // Copies one node below the given target, with the values of the look around it. The slot is a
    // function that puts what the look was given at the place it is handed; without one, outside a
    // look, a slot element leaves nothing behind.
    void Copy(pugi::xml_node from, pugi::xml_node to, const Values& values, const std::function<void(pugi::xml_node)>& slot)
    {
        const std::string_view name = from.name();
        if (name == "slot")
        {
            if (slot) slot(to);
            return;
        }
        if (name == "look")
        {
            const auto look = looks.find(from.attribute("use").value());
            if (look == looks.end()) throw Failure(fmt::format("there is no look {}", from.attribute("use").value()));
            Values given;
            // Attributes are filled with the outer values before the look sees them, so
            // color="{color}" hands a colour on to a look within a look. The id is set afterwards
            // and replaces one given as an attribute.
            for (const pugi::xml_attribute attribute : from.attributes()) given[attribute.name()] = Fill(attribute.value(), values);
            given["id"] = fmt::format("i{}", ++lastId);
            for (const pugi::xml_node child : look->second.children())
                Copy(child, to, given, [&](pugi::xml_node place)
                {
                    // What was inside is copied with the values and the slot of the place where it
                    // was written, not those of the look that holds it. If A contains B around a
                    // slot, B's slot copies A's slot element, and that in turn calls for what A's
                    // user wrote.
                    for (const pugi::xml_node inner : from.children()) Copy(inner, place, values, slot);
                });
            return;
        }
        // Text is taken over as it is: braces are filled in attributes only, so the rules of a
        // style element keep theirs.
        if (from.type() != pugi::node_element)
        {
            to.append_copy(from);
            return;
        }
        pugi::xml_node copy = to.append_child(from.name());
        for (const pugi::xml_attribute attribute : from.attributes())
            copy.append_attribute(attribute.name()) = Fill(attribute.value(), values).c_str();
        for (const pugi::xml_node child : from.children()) Copy(child, copy, values, slot);
    }

    // Replaces each place in braces and goes on behind it, so what was put in is not searched
    // again. With id i3, "url(#{id}a)" becomes "url(#", then "i3", then "a)".
    std::string Fill(std::string_view text, const Values& values) const
    {
        std::string filled;
        while (true)
        {
            const size_t open = text.find('{'), close = text.find('}', open);
            filled += text.substr(0, open);
            if (close == text.npos) return filled;
            filled += Value(text.substr(open + 1, close - open - 1), values);
            text.remove_prefix(close + 1);
        }
    }

    std::string Value(std::string_view place, const Values& values) const
    {
        // A place is a name, then perhaps a dot and a shade, then perhaps a colon and a default.
        // The dot is sought before the colon only: {size:2.5} has the name size and the default
        // 2.5, while {color.deep:red} has the name color, the shade deep and the default red.
        const size_t colon = place.find(':'), dot = place.substr(0, colon).find('.');
        const std::string_view name = place.substr(0, std::min(dot, colon));
        std::string value(colon == place.npos ? name : place.substr(colon + 1));
        // A given value goes before the default. With a shade but no default, the name stands for
        // itself, so {red.deep} takes the shade deep of the palette's red even where nothing
        // called red was given. A bare name without a value is an error.
        if (const auto given = values.find(name); given != values.end()) value = given->second;
        else if (colon == place.npos && dot == place.npos) throw Failure(fmt::format("{{{}}} has no value", place));
        if (dot == place.npos) return value;
        const std::string part(place.substr(dot + 1, colon == place.npos ? colon : colon - dot - 1));
        const auto color = colors.find(value);
        const pugi::xml_attribute shade = color == colors.end() ? pugi::xml_attribute() : color->second.attribute(part.c_str());
        if (!shade) throw Failure(fmt::format("the palette has no {}.{}", value, part));
        return shade.value();
    }

    // The nodes in the maps below only point into these documents, which therefore have to live as
    // long and stay where they are. A deque does not move its elements when it grows.
    std::deque<pugi::xml_document> documents;
    std::map<std::string, pugi::xml_node, std::less<>> looks, colors;
    // One count per thread, so that several threads can expand pictures with the same Looks.
    // Expand sets it back, so a picture has the same ids, and with them the same key, whatever was
    // read before it.
    static inline thread_local int lastId = 0;
};

struct Art
{
    std::string name, key, text; // text: with all looks filled in
    double density = 2;
    std::array<double, 4> border{};
    std::array<double, 2> pivot{0.5, 0.5};
    int width = 0, height = 0; // in pixels
};

// Stops at the first thing that is not a number. A missing attribute gives an empty list, which
// Read takes to mean that the default stays.
std::vector<double> Numbers(const char* text)
{
    std::vector<double> numbers;
    std::istringstream stream(text);
    for (double number; stream >> number;) numbers.push_back(number);
    return numbers;
}

Art Read(const fs::path& file, Looks& looks)
{
    Art art;
    art.name = file.stem().string();
    if (const std::string folder = file.parent_path().filename().string(); std::isupper((unsigned char)folder[0]))
        art.name = folder + "/" + art.name;
    // The index separates its fields by blanks, and the name is the first of them.
    if (art.name.find(' ') != art.name.npos) throw Failure("a name has no blanks");
    pugi::xml_document source;
    if (const auto result = source.load_file(file.c_str()); !result) throw Failure(result.description());
    const pugi::xml_node svg = source.document_element();
    art.density = svg.attribute("density").as_double(2);
    const auto border = Numbers(svg.attribute("border").value()), pivot = Numbers(svg.attribute("pivot").value());
    if (border.size() == 1) art.border.fill(border[0]);
    else if (border.size() == 4) std::ranges::copy(border, art.border.begin());
    else if (!border.empty()) throw Failure("border takes one number or four");
    if (pivot.size() == 2) art.pivot = {pivot[0], pivot[1]};
    else if (!pivot.empty()) throw Failure("pivot takes two numbers");
    // Units become whole pixels, rounded to the nearest: 50.3 units at density 2 are 100.6, so 101
    // pixels.
    art.width = int(std::lround(svg.attribute("width").as_double() * art.density));
    art.height = int(std::lround(svg.attribute("height").as_double() * art.density));
    if (art.width <= 0 || art.height <= 0) throw Failure("width and height are missing");
    if (std::max(art.width, art.height) > SpriteFile::LargestSide - 2 * SpriteFile::Margin)
        throw Failure(fmt::format("{} x {} pixels do not fit on a page: give it a lower density", art.width, art.height));
    art.text = looks.Expand(source);
    // The text still has the root's attributes, so another density or border gives another key
    // too. The name is not in it: pictures with the same text share one sprite file.
    art.key = AssetCache::Key(art.text + std::string(version));
    return art;
}

/// RGBA, colours multiplied by alpha, rows from the top.
std::vector<uint32_t> Draw(const Art& art)
{
    GError* error = nullptr;
    const auto check = [&](bool isRight)
    {
        if (isRight) return;
        const std::string message = error ? error->message : "it cannot be drawn";
        g_clear_error(&error);
        throw Failure(message);
    };
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(art.text.data()), art.text.size(), &error);
    check(handle);
    std::vector<uint32_t> pixels(size_t(art.width) * size_t(art.height));
    cairo_surface_t* surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32,
                                                                   art.width, art.height, art.width * 4);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle place{0, 0, double(art.width), double(art.height)};
    const bool isDrawn = rsvg_handle_render_document(handle, context, &place, &error);
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    // Checked only now that everything has been released, since the check throws.
    check(isDrawn);
    // Cairo keeps a pixel as a number with alpha on top, then red, green and blue. Red and blue
    // change places, which gives the bytes R, G, B, A on a little-endian machine: 0xFF112233
    // becomes 0xFF332211.
    for (uint32_t& pixel : pixels) pixel = (pixel & 0xFF00FF00) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16;
    return pixels;
}

/// Colours as they are without alpha, chosen such that multiplied by it again they are what they were.
std::vector<uint32_t> WithAlphaTakenOut(std::vector<uint32_t> texels)
{
    for (uint32_t& texel : texels)
    {
        const uint32_t alpha = texel >> 24;
        if (alpha == 255) continue;
        uint32_t plain = alpha << 24;
        // The division rounds up, so that a multiplication which drops the fraction finds the old
        // value. For 100 at alpha 128 it gives 200, and 200 * 128 / 255 is 100.4; rounded down,
        // 199 would lead back to 99. The limit of 255 keeps a colour greater than its alpha from
        // spilling into the next channel.
        if (alpha > 0)
            for (int shift = 0; shift < 24; shift += 8)
                plain |= std::min(((texel >> shift & 0xFF) * 255 + alpha - 1) / alpha, 255u) << shift;
        texel = plain;
    }
    return texels;
}

/// Small pictures, and surfaces that are stretched, stay exact: there the eye finds the least change, and little is saved.
bool IsExact(const Art& art) { return art.width * art.height < 180 * 180 || art.border != std::array<double, 4>{}; }

std::string ToWebP(const std::vector<uint32_t>& texels, int width, int height, bool isExact)
{
    WebPConfig config;
    WebPPicture picture;
    if (!WebPConfigInit(&config) || !WebPPictureInit(&picture)) throw Failure("another libwebp is installed than it was built for");
    config.method = 2; // little larger than with more effort, in half the time
    config.lossless = isExact;
    config.quality = isExact ? 30 : 90; // of an exact picture, the effort
    config.use_sharp_yuv = true; // or red edges fray
    // The import then keeps the colours as they are. Without it they would be turned into YUV
    // right there, before the sharp conversion could act, and the lossless way needs them whole as
    // well.
    picture.use_argb = true;
    picture.width = width;
    picture.height = height;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    picture.writer = WebPMemoryWrite;
    picture.custom_ptr = &writer;
    const std::vector<uint32_t> plain = WithAlphaTakenOut(texels);
    const bool isDone =
        WebPPictureImportRGBA(&picture, reinterpret_cast<const uint8_t*>(plain.data()), width * 4) && WebPEncode(&config, &picture);
    const std::string bytes(reinterpret_cast<const char*>(writer.mem), writer.size);
    WebPMemoryWriterClear(&writer);
    WebPPictureFree(&picture);
    if (!isDone) throw Failure(fmt::format("it cannot be compressed ({})", int(picture.error_code)));
    return bytes;
}

std::string ToSpriteFile(const Art& art)
{
    const std::vector<uint32_t> pixels = Draw(art);
    const int width = SpriteFile::Padded(art.width), height = SpriteFile::Padded(art.height);
    std::vector<uint32_t> texels;
    texels.reserve(size_t(width) * size_t(height));
    // Coordinates are those of the picture, beginning in the margin. Clamping repeats the
    // outermost pixels there: x = -1 takes column 0, x = art.width the last column. Samples at the
    // border thus blend with the same colour instead of with emptiness.
    for (int y = -SpriteFile::Margin; y < height - SpriteFile::Margin; ++y)
        for (int x = -SpriteFile::Margin; x < width - SpriteFile::Margin; ++x)
            texels.push_back(pixels[size_t(std::clamp(y, 0, art.height - 1) * art.width + std::clamp(x, 0, art.width - 1))]);
    // Decided once for both sizes, by the picture without its margin: 179 x 180 is 32220 pixels
    // and exact, 180 x 180 is not, unless it has a border. The half size comes first in the file.
    const bool isExact = IsExact(art);
    return ToWebP(SpriteFile::Halve(texels, size_t(width)), width / 2, height / 2, isExact) + ToWebP(texels, width, height, isExact);
}

/// Sorted by name. A name in a folder is found without it too, where that leaves no doubt.
std::string IndexOf(const std::vector<Art>& all, const std::vector<fs::path>& files, const fs::path& source)
{
    std::map<std::string, std::string> lines;
    std::multimap<std::string, std::string> inFolders;
    for (size_t i = 0; i < all.size(); ++i)
    {
        const Art& art = all[i];
        const fs::path place = files[i].lexically_relative(source);
        // The first folder below the source: ui for ui/icons/a.svg. A path that leads out of the
        // source belongs to the additional folder, and there the folder right around the file
        // counts.
        const std::string folder = *place.begin() == ".." ? files[i].parent_path().filename().string() : place.begin()->string();
        const std::string line = fmt::format("{} {} {} {} {} {} {}", art.key, art.width, art.height, art.density,
                                             fmt::join(art.border, " "), fmt::join(art.pivot, " "), folder);
        if (!lines.emplace(art.name, line).second)
            throw Failure(fmt::format("{} and {} have the same name",
                                      files[size_t(std::ranges::find(all, art.name, &Art::name) - all.begin())].string(),
                                      files[i].string()));
        if (const size_t slash = art.name.find('/'); slash != art.name.npos) inFolders.emplace(art.name.substr(slash + 1), art.name);
    }
    // Done after all full names are in, because emplace leaves an existing line alone: a sprite
    // that really has the short name keeps it. MainBG/bg_001 is also found as bg_001 unless a
    // second folder has a bg_001.
    for (const auto& [plain, name] : inFolders)
        if (inFolders.count(plain) == 1) lines.emplace(plain, "= " + name);
    std::string index;
    for (const auto& [name, line] : lines) index += fmt::format("{} {}\n", name, line);
    return index;
}

int Run(const fs::path& source, const fs::path& target, const AssetCache& cache, const fs::path& more)
{
    fs::create_directories(target);
    Looks looks(source / "looks");
    std::vector<fs::path> files;
    for (const fs::path& folder : {source, more})
        for (const auto& entry : folder.empty() ? fs::recursive_directory_iterator() : fs::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".svg") files.push_back(entry.path());
    std::ranges::sort(files);

    std::vector<Art> all(files.size());
    // Each call writes only its own element of all, which was given its full size before, so the
    // calls do not get in each other's way.
    const bool isFine = ForEachFile(files, [&](size_t i)
    {
        Art& art = all[i] = Read(files[i], looks);
        // The file is named by its key, so one that exists already holds the right picture and
        // neither the cache nor the drawing is needed.
        if (!fs::exists(target / art.key)) cache.Provide(art.key, target / art.key, [&] { return ToSpriteFile(art); });
        art.text = {};
    });
    // After a failure the old index stays, and so do the sprites it names, since nothing has been
    // removed yet.
    if (!isFine) return 1;
    AssetCache::Write(target / "index.txt", IndexOf(all, files, source));

    std::set<std::string> used{"index.txt"};
    for (const Art& art : all) used.insert(art.key);
    // Whatever the new index does not name goes, folders included, so the target must hold nothing
    // but this program's output. It comes after the index is written, so that no index names a
    // sprite already removed.
    for (const auto& entry : fs::directory_iterator(target))
        if (!used.contains(entry.path().filename().string())) fs::remove_all(entry.path());
    cache.Tidy();
    return 0;
}

}

int main(int argc, char** argv)
{
    // Five arguments can also mean a run with an additional folder; the first word tells the two
    // apart.
    const bool isPlain = argc == 5 && std::string_view(argv[1]) == "--plain";
    if (argc != 4 && argc != 5)
    {
        fmt::print(stderr, "usage: pack_art SOURCE TARGET CACHE [MORE]\n");
        return 2;
    }
    try
    {
        if (!isPlain) return Run(argv[1], argv[2], AssetCache(argv[3]), argc == 5 ? argv[4] : "");
        Looks looks(fs::path(argv[2]) / "looks");
        // Read makes the same checks as for a sprite, so a picture without a size, or one too
        // large for a page, is refused here too.
        AssetCache::Write(argv[4], Read(argv[3], looks).text);
        return 0;
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "error: {}\n", error.what());
        return 1;
    }
}
