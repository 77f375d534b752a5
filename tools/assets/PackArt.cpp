// Draws every SVG below assets/art and packs them into the pages of the atlas:
//     pack_art assets/art build/test/built_assets/atlas
// The root of an SVG says its size in units and, where it needs to: density (pixels per unit, 2), border ("left bottom right top", or
// one number, for sliced sprites) and pivot ("0.5 0.5", from the lower left). What has not changed is not drawn again.
//
// All art is drawn from the same parts, which lie in looks/: <look use="Sweet" color="red"><path d="…"/></look> stands for the content of
// that look, with {color} filled in, {color.deep} taken from the palette, {id} unique to each use, and <slot/> holding what was inside.

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <optional>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include <cairo.h>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <pugixml.hpp>
#include <zlib.h>

namespace fs = std::filesystem;

namespace
{

constexpr int pageSize = 2048, levels = 3; // each page is there in halves and quarters too
constexpr int margin = 4; // pixels around each sprite that repeat its edge, for those smaller levels
constexpr std::string_view version = "pack 2";

struct Failure : std::runtime_error
{
    using runtime_error::runtime_error;
};

std::string ReadFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    if (!file) throw Failure(fmt::format("{} cannot be read", path.string()));
    return text.str();
}

void WriteFile(const fs::path& path, std::string_view bytes)
{
    static std::atomic<int> count; // two pictures that are alike write the same file
    const fs::path draft = fmt::format("{}.new{}", path.string(), ++count);
    std::ofstream file(draft, std::ios::binary);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    file.close();
    if (!file) throw Failure(fmt::format("{} cannot be written", path.string()));
    fs::rename(draft, path);
}

uint64_t Hash(std::string_view text, uint64_t hash = 0xcbf29ce484222325)
{
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 0x100000001b3;
    return hash;
}

std::string Pack(std::string_view bytes)
{
    uLongf size = compressBound(bytes.size());
    std::string packed(size, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(), 1);
    packed.resize(size);
    return packed;
}

/// The shared parts: looks and the palette.
class Looks
{
public:
    explicit Looks(const fs::path& folder)
    {
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.path().extension() == ".xml") files.push_back(entry.path());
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
            for (const pugi::xml_attribute attribute : from.attributes()) given[attribute.name()] = Fill(attribute.value(), values);
            given["id"] = fmt::format("i{}", ++lastId);
            for (const pugi::xml_node child : look->second.children())
                Copy(child, to, given, [&](pugi::xml_node place)
                {
                    for (const pugi::xml_node inner : from.children()) Copy(inner, place, values, slot);
                });
            return;
        }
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
        const size_t colon = place.find(':'), dot = place.substr(0, colon).find('.');
        const std::string_view name = place.substr(0, std::min(dot, colon));
        std::string value(colon == place.npos ? name : place.substr(colon + 1));
        if (const auto given = values.find(name); given != values.end()) value = given->second;
        else if (colon == place.npos && dot == place.npos) throw Failure(fmt::format("{{{}}} has no value", place));
        if (dot == place.npos) return value;
        const std::string part(place.substr(dot + 1, colon == place.npos ? colon : colon - dot - 1));
        const auto color = colors.find(value);
        const pugi::xml_attribute shade = color == colors.end() ? pugi::xml_attribute() : color->second.attribute(part.c_str());
        if (!shade) throw Failure(fmt::format("the palette has no {}.{}", value, part));
        return shade.value();
    }

    std::vector<pugi::xml_document> documents = []
    {
        std::vector<pugi::xml_document> room;
        room.reserve(64);
        return room;
    }();
    std::map<std::string, pugi::xml_node, std::less<>> looks, colors;
    int lastId = 0;
};

struct Art
{
    fs::path file;
    std::string name, folder, text; // text: with all looks filled in
    uint64_t hash = 0;
    double density = 2;
    std::array<double, 4> border{};
    std::array<double, 2> pivot{0.5, 0.5};
    int width = 0, height = 0; // in pixels
    std::vector<uint32_t> pixels; // RGBA, colours multiplied by alpha, rows from the top
    int page = -1, x = 0, y = 0;
};

std::vector<double> Numbers(const char* text)
{
    std::vector<double> numbers;
    std::istringstream stream(text);
    for (double number; stream >> number;) numbers.push_back(number);
    return numbers;
}

Art Read(const fs::path& file, const fs::path& root, Looks& looks)
{
    Art art{file, file.stem().string(), file.parent_path().lexically_relative(root).string()};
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
    art.width = int(std::lround(svg.attribute("width").as_double() * art.density));
    art.height = int(std::lround(svg.attribute("height").as_double() * art.density));
    if (art.width <= 0 || art.height <= 0) throw Failure("width and height are missing");
    if (std::max(art.width, art.height) > pageSize - 2 * margin)
        throw Failure(fmt::format("{} x {} pixels do not fit on a page: give it a lower density", art.width, art.height));
    art.text = looks.Expand(source);
    art.hash = Hash(art.text, Hash(version));
    return art;
}

void Draw(Art& art)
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
    art.pixels.assign(size_t(art.width) * size_t(art.height), 0);
    cairo_surface_t* surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(art.pixels.data()), CAIRO_FORMAT_ARGB32,
                                                                   art.width, art.height, art.width * 4);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle place{0, 0, double(art.width), double(art.height)};
    const bool isDrawn = rsvg_handle_render_document(handle, context, &place, &error);
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    check(isDrawn);
    for (uint32_t& pixel : art.pixels) pixel = (pixel & 0xFF00FF00) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16;
}

/// From the cache, or drawn and put there.
void Fetch(Art& art, const fs::path& cache)
{
    const fs::path file = cache / fmt::format("{:016x}", art.hash);
    const size_t size = size_t(art.width) * size_t(art.height) * 4;
    if (fs::exists(file))
    {
        const std::string packed = ReadFile(file);
        art.pixels.resize(size / 4);
        uLongf length = size;
        if (uncompress(reinterpret_cast<Bytef*>(art.pixels.data()), &length, reinterpret_cast<const Bytef*>(packed.data()),
                       packed.size()) == Z_OK &&
            length == size)
            return;
    }
    Draw(art);
    WriteFile(file, Pack({reinterpret_cast<const char*>(art.pixels.data()), size}));
}

/// Fills a page from below, always where the top is lowest.
class Skyline
{
public:
    std::optional<std::pair<int, int>> Add(int width, int height)
    {
        int bestX = -1, bestY = pageSize + 1;
        for (size_t i = 0; i < steps.size() && steps[i].x + width <= pageSize; ++i)
        {
            int top = 0;
            for (size_t j = i; j < steps.size() && steps[j].x < steps[i].x + width; ++j) top = std::max(top, steps[j].y);
            if (top + height <= pageSize && top < bestY) bestX = steps[i].x, bestY = top;
        }
        if (bestX < 0) return std::nullopt;
        const int end = bestX + width;
        std::vector<Step> changed;
        int after = 0; // the height where the new step ends
        for (const Step& step : steps)
        {
            if (step.x <= end) after = step.y;
            if (step.x < bestX || step.x >= end) changed.push_back(step);
        }
        if (end < pageSize && std::ranges::find(changed, end, &Step::x) == changed.end()) changed.push_back({end, after});
        changed.push_back({bestX, bestY + height});
        std::ranges::sort(changed, {}, &Step::x);
        steps = std::move(changed);
        return std::pair(bestX, bestY);
    }
    int Height() const { return std::ranges::max(steps, {}, &Step::y).y; }

private:
    struct Step
    {
        int x, y;
    };
    std::vector<Step> steps{{0, 0}};
};

void ForEach(size_t count, const std::function<void(size_t)>& work)
{
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 4u); ++i)
        threads.emplace_back([&]
        {
            for (size_t index; (index = next++) < count;) work(index);
        });
}

/// The next smaller level: each pixel is the mean of four.
std::vector<uint32_t> Halve(const std::vector<uint32_t>& texels, size_t width)
{
    std::vector<uint32_t> half;
    half.reserve(texels.size() / 4);
    for (size_t row = 0; row + width < texels.size(); row += width * 2)
        for (size_t x = 0; x < width; x += 2)
        {
            const uint32_t four[]{texels[row + x], texels[row + x + 1], texels[row + width + x], texels[row + width + x + 1]};
            uint32_t mean = 0;
            for (int shift = 0; shift < 32; shift += 8)
            {
                uint32_t sum = 2;
                for (const uint32_t one : four) sum += one >> shift & 0xFF;
                mean |= sum / 4 << shift;
            }
            half.push_back(mean);
        }
    return half;
}

void WritePage(const std::vector<const Art*>& content, int height, const fs::path& file)
{
    height = (height + 3) / 4 * 4;
    std::vector<uint32_t> texels(size_t(pageSize) * size_t(height));
    for (const Art* art : content)
        for (int y = -margin; y < art->height + margin; ++y)
            for (int x = -margin; x < art->width + margin; ++x)
            {
                const size_t from =
                    size_t(std::clamp(y, 0, art->height - 1)) * size_t(art->width) + size_t(std::clamp(x, 0, art->width - 1));
                texels[size_t(art->y + y) * pageSize + size_t(art->x + x)] = art->pixels[from];
            }
    std::string all;
    for (int level = 0; level < levels; ++level)
    {
        if (level > 0) texels = Halve(texels, size_t(pageSize >> (level - 1)));
        all.append(reinterpret_cast<const char*>(texels.data()), texels.size() * 4);
    }
    const uint32_t size[2]{pageSize, uint32_t(height)};
    WriteFile(file, std::string(reinterpret_cast<const char*>(size), sizeof size) + Pack(all));
}

int Run(const fs::path& source, const fs::path& target)
{
    const fs::path cache = target / "cache";
    fs::create_directories(cache);
    Looks looks(source / "looks");
    std::atomic<int> failures = 0;
    const auto attempt = [&](const fs::path& file, const std::function<void()>& work)
    {
        try
        {
            work();
        }
        catch (const std::exception& error)
        {
            ++failures;
            fmt::print(stderr, "{}: error: {}\n", file.string(), error.what());
        }
    };

    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(source))
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    std::ranges::sort(files);
    std::vector<Art> all;
    std::map<std::string, fs::path> known;
    for (const fs::path& file : files)
        attempt(file, [&]
        {
            const auto [place, isNew] = known.emplace(file.stem().string(), file);
            if (!isNew) throw Failure(fmt::format("{} has the same name", place->second.string()));
            all.push_back(Read(file, source, looks));
        });
    ForEach(all.size(), [&](size_t i) { attempt(all[i].file, [&] { Fetch(all[i], cache); }); });
    if (failures > 0) return 1;

    // what lies in one folder is seen together: it shares pages
    std::ranges::sort(all, [](const Art& a, const Art& b)
    { return std::tuple(a.folder, -a.height, a.name) < std::tuple(b.folder, -b.height, b.name); });
    std::vector<Skyline> pages;
    for (Art& art : all)
        for (size_t page = 0; art.page < 0; ++page)
        {
            if (page == pages.size()) pages.emplace_back();
            const auto place = pages[page].Add(art.width + 2 * margin, art.height + 2 * margin);
            if (place) art.page = int(page), art.x = place->first + margin, art.y = place->second + margin;
        }

    std::string index;
    std::vector<std::vector<const Art*>> contents(pages.size());
    std::vector<uint64_t> hashes(pages.size(), Hash(version));
    for (const Art& art : all)
    {
        index += fmt::format("{} {} {} {} {} {} {} {} {}\n", art.name, art.page, art.x, art.y, art.width, art.height, art.density,
                             fmt::join(art.border, " "), fmt::join(art.pivot, " "));
        contents[size_t(art.page)].push_back(&art);
        hashes[size_t(art.page)] = Hash(fmt::format("{} {} {}", art.x, art.y, art.hash), hashes[size_t(art.page)]);
    }
    ForEach(pages.size(), [&](size_t i)
    {
        const fs::path file = target / fmt::format("{}.page", i), mark = cache / fmt::format("page{}", i);
        const std::string hash = fmt::format("{:016x}", hashes[i]);
        if (fs::exists(file) && fs::exists(mark) && ReadFile(mark) == hash) return;
        attempt(file, [&]
        {
            WritePage(contents[i], pages[i].Height(), file);
            WriteFile(mark, hash);
        });
    });
    for (size_t i = pages.size(); fs::remove(target / fmt::format("{}.page", i)); ++i) fs::remove(cache / fmt::format("page{}", i));
    WriteFile(target / "index.txt", index);

    std::map<std::string, bool> used;
    for (const Art& art : all) used[fmt::format("{:016x}", art.hash)] = true;
    for (const auto& entry : fs::directory_iterator(cache))
        if (const std::string name = entry.path().filename().string(); !name.starts_with("page") && !used.contains(name))
            fs::remove(entry.path());
    return failures > 0;
}

}

int main(int argc, char** argv)
{
    if (argc != 3)
    {
        fmt::print(stderr, "usage: pack_art SOURCE TARGET\n");
        return 2;
    }
    try
    {
        return Run(argv[1], argv[2]);
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "error: {}\n", error.what());
        return 1;
    }
}
