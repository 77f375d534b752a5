// Makes of every recipe below assets/objects what the game needs of a solid thing: its mesh with the convex pieces as which it falls, and
// its picture, which pack_art takes into the atlas as icon_mission_NAME.
//     make_objects RECIPES PALETTE MESHES ICONS CACHE SOURCES…      the last ones are this program's own: with them all is made anew
//     make_objects --sheet OUT.png PALETTE RECIPE…                  shows things from six sides at 80 points
// Sculpture.h says what a recipe consists of.

#include "tools/assets/AssetCache.h"
#include "tools/assets/Sculpture.h"
#include "tools/assets/Surface.h"

#include <algorithm>
#include <array>
#include <optional>
#include <set>

#include <cairo.h>
#include <pugixml.hpp>

namespace fs = std::filesystem;
using namespace Engine;

namespace
{

// reach and cube are lengths in a recipe's own units, usualSize is one in the finished file. The
// triangle counts hold for a detail of 1; Make adapts them to others.
constexpr float usualSize = 100, reach = 66, cube = 1.8f, triangleCount = 1200, fewTriangles = 600;

// One sculpture in two finenesses. The fine one keeps the whole surface and serves only for the
// icon; the other is simplified, carries the convex pieces and the few triangles, and is what the
// mesh file and the sheet show.
struct Thing
{
    MeshFile fine, mesh;
};

Tones ReadPalette(const fs::path& file)
{
    pugi::xml_document document;
    if (const auto result = document.load_file(file.c_str()); !result)
        throw std::runtime_error(file.string() + ": " + result.description());
    Tones tones;
    for (const pugi::xml_node color : document.document_element().children("color"))
        for (const pugi::xml_attribute tone : color.attributes())
        {
            // The color's name is an attribute as well and comes by here; whatever is not a # with
            // six characters after it is passed over.
            const std::string text = tone.value();
            if (text.size() != 7 || text[0] != '#') continue;
            // "#FF8000" becomes 0xFF8000, whose bytes are 255, 128 and 0, and so the tone 1, 0.5,
            // 0.
            const unsigned value = unsigned(std::stoul(text.substr(1), nullptr, 16));
            tones[fmt::format("{}.{}", color.attribute("name").value(), tone.name())] = {
                float(value >> 16) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255};
        }
    return tones;
}

/// How much light gets to a point: less where the thing itself stands around it.
float LightAt(const Sculpture& thing, Vector3 point, Vector3 normal)
{
    // Walks out along the normal and compares the distance to the thing with the way gone. Over an
    // open flat place both are equal and nothing is hidden. Where the distance at 6 is only 3,
    // that step adds 0.5, and the light is 1.15 - 0.31 = 0.84. The surplus of 0.15 leaves slight
    // hollows, up to a sum of about 0.24, fully lit.
    float hidden = 0;
    for (const float far : {2.5f, 6.f, 11.f}) hidden += std::clamp(1 - thing.Distance(point + normal * far) / far, 0.f, 1.f);
    return std::clamp(1.15f - hidden * 0.62f, 0.f, 1.f);
}

/// Puts a thing into a file: around its centre of mass, in its usual size.
struct Maker
{
    // Only a reference, so the sculpture has to outlive the maker. Make uses one maker for all its
    // meshes, so that they share their centre and scale.
    const Sculpture& thing;
    Vector3 middle;
    float scale;

    /// The triangles of its surface, whose corners enter the file.
    std::vector<uint32_t> Add(MeshFile& file, const Surface& surface, int crumbCorners) const
    {
        std::vector<uint32_t> triangles;
        // The corners are numbered from the file's present end, so this has to come before the
        // first point is added. That way a file can take a second surface, as the mesh does for
        // its few triangles.
        for (const uint32_t corner : surface.triangles) triangles.push_back(uint32_t(file.vertices.size()) + corner);
        for (size_t i = 0; i < surface.points.size(); ++i)
        {
            Vector3 point = surface.points[i];
            // A point that would move by a cube's width or more stays where it is.
            if (const Vector3 better = thing.ToSurface(point); Distance(better, point) < cube) point = better; // to where it belongs
            const Vector3 normal = thing.Normal(point);
            AddPoint(file, point, normal, surface.labels[i], LightAt(thing, point, normal));
        }
        for (const Sculpture::Crumb& crumb : thing.Crumbs()) AddCrumb(file, triangles, crumb, crumbCorners);
        return triangles;
    }

private:
    void AddPoint(MeshFile& file, Vector3 point, Vector3 normal, int label, float light) const
    {
        const Sculpture::Material& material = thing.Materials()[size_t(label)];
        MeshFile::Color dark = material.dark;
        // The alpha of the dark colour carries the light, which Shade reads back as dark[3]. The
        // light must lie between 0 and 1, as LightAt returns it, to fit into the byte.
        dark.a = uint8_t(light * 255);
        // The thing is turned about its centre of mass, as middle is subtracted first. The scale
        // is the same along all axes, so the normal needs only the turn.
        const Quaternion turned = Quaternion::Euler(thing.face);
        file.vertices.push_back({turned * ((point - middle) * scale), turned * normal.Normalized(), material.lit, dark});
    }

    /// A little roof on the surface, over an outline with so many corners.
    void AddCrumb(MeshFile& file, std::vector<uint32_t>& triangles, const Sculpture::Crumb& crumb, int corners) const
    {
        const Vector3 up = thing.Normal(crumb.middle), along = crumb.way.Normalized(), across = Cross(along, up);
        // The two ends of the ridge get the numbers first and first + 1, and the corners of the
        // outline follow from first + 2; the triangles below count on this order.
        const auto first = uint32_t(file.vertices.size());
        for (const float side : {1.f, -1.f})
            AddPoint(file, thing.ToSurface(crumb.middle + crumb.way * side) + up * crumb.thickness, up, crumb.material, 1);
        std::vector<uint32_t> ridge; // the end that is nearest to each corner
        // Runs once more than there are corners, only to repeat the first ridge end, so that
        // ridge[i + 1] also exists for the last side. With four corners the angles are 45, 135,
        // 225 and 315 degrees, and the ends first, first + 1, first + 1, first and again first.
        for (int i = 0; i <= corners; ++i)
        {
            const float angle = (float(i % corners) + 0.5f) / float(corners) * 2 * Pi, side = std::cos(angle) > 0 ? 1.f : -1.f;
            ridge.push_back(side > 0 ? first : first + 1);
            if (i == corners) break;
            const Vector3 outside = along * std::cos(angle) + across * std::sin(angle);
            const Vector3 foot = thing.ToSurface(crumb.middle + crumb.way * side + outside * crumb.thickness);
            // The foot is sunk a little below the surface, so that no gap shows along the edge.
            // Its normal leans outwards and is not of length 1; AddPoint sees to that.
            AddPoint(file, foot - up * 0.3f, outside + up * 0.5f, crumb.material, 0.85f);
        }
        for (uint32_t i = 0; i < uint32_t(corners); ++i)
        {
            const uint32_t a = first + 2 + i, b = first + 2 + (i + 1) % uint32_t(corners);
            triangles.insert(triangles.end(), {a, b, ridge[i]});
            // Where two neighbouring corners belong to different ends, a second triangle closes
            // the side up to the ridge. That happens twice around the outline, so four corners
            // make six triangles.
            if (ridge[i] != ridge[i + 1]) triangles.insert(triangles.end(), {b, ridge[i + 1], ridge[i]});
        }
    }
};

/// The outermost points of each piece in many directions.
std::vector<std::vector<Vector3>> PiecesOf(const MeshFile& file, const std::vector<int>& pieces)
{
    // The directions lie on a spiral from one pole to the other: y falls in equal steps from about
    // 0.98 to -0.98, and the golden angle between neighbours spreads them evenly over the sphere.
    std::vector<Vector3> directions;
    constexpr int count = 42;
    for (int i = 0; i < count; ++i)
    {
        const float y = 1 - 2 * (float(i) + 0.5f) / count, across = std::sqrt(1 - y * y), angle = float(i) * 2.399963f;
        directions.emplace_back(across * std::cos(angle), y, across * std::sin(angle));
    }
    std::vector<std::vector<Vector3>> hulls;
    // The set sorts the numbers and drops repetitions, so the hulls come in the order of the piece
    // numbers, and a number that no point has yields no hull.
    for (const int piece : std::set(pieces.begin(), pieces.end()))
    {
        // A corner that is farthest in several directions enters only once, so a hull has at most
        // 42 points.
        std::set<size_t> chosen;
        for (const Vector3 direction : directions)
        {
            size_t farthest = 0;
            float far = -1e9f;
            // The vertices are looked up by the index of the piece, so the file has to begin with
            // the very points that the pieces were asked for. Crumbs come after them and are left
            // out.
            for (size_t i = 0; i < pieces.size(); ++i)
                if (const float here = Dot(file.vertices[i].position, direction); pieces[i] == piece && here > far)
                {
                    far = here;
                    farthest = i;
                }
            chosen.insert(farthest);
        }
        std::vector<Vector3>& hull = hulls.emplace_back();
        for (const size_t i : chosen) hull.push_back(file.vertices[i].position);
    }
    return hulls;
}

Thing Make(const Sculpture& sculpture)
{
    // A detail of 2 halves the cubes to 0.9, which follows finer shapes.
    Surface surface = Surface::Around([&](Vector3 p) { return sculpture.Distance(p); }, reach, cube / sculpture.detail);
    if (surface.points.empty()) throw std::runtime_error("there is nothing to see");
    // The material is asked for on the surface itself, since a point of the grid may lie a little
    // off it.
    for (size_t i = 0; i < surface.points.size(); ++i) surface.labels[i] = sculpture.MaterialAt(sculpture.ToSurface(surface.points[i]));

    Vector3 least{1e9f, 1e9f, 1e9f}, most = -least, sum;
    float volume = 0;
    for (const Vector3 p : surface.points)
    {
        least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
    }
    // The surface has to stay two cubes away from the border of the searched space: 66 - 3.6 =
    // 62.4. A lowest x of -63 counts as 63 and is refused.
    if (std::max({-least.x, -least.y, -least.z, most.x, most.y, most.z}) > reach - 2 * cube)
        throw std::runtime_error("it reaches beyond 62");
    for (size_t i = 0; i < surface.triangles.size(); i += 3)
    {
        const Vector3 a = surface.points[surface.triangles[i]], b = surface.points[surface.triangles[i + 1]],
                      c = surface.points[surface.triangles[i + 2]];
        // Six times the signed volume of the tetrahedron between the triangle and the origin,
        // whose own centre is (a + b + c) / 4. Parts that lie outside the thing cancel out by
        // their signs, and the factor six does so in sum / volume.
        const float part = Dot(a, Cross(b, c));
        volume += part;
        sum += (a + b + c) * (part / 4);
    }
    const Vector3 size = most - least;
    // A mix of the longest side and the mean one, so that long things do not look small beside
    // round ones. A cube of 50 counts as 50 and is doubled. A box of 100 by 50 by 50 counts as
    // about 85, so its long side becomes about 117.
    const float seen = 0.6f * std::max({size.x, size.y, size.z}) + 0.4f * std::cbrt(size.x * size.y * size.z);
    const float scale = usualSize / seen * sculpture.size;

    const Maker maker{sculpture, sum / volume, scale};
    Thing thing;
    // Has to come before the first Simplify, which changes the surface itself.
    thing.fine.triangles = maker.Add(thing.fine, surface, 12);
    // The number of triangles on a surface grows with the square of its fineness, so a detail of 2
    // asks for 4800 here and for 2400 further down.
    const float detail = sculpture.detail * sculpture.detail;
    surface.Simplify(size_t(triangleCount * detail));
    thing.mesh.triangles = maker.Add(thing.mesh, surface, 6);
    // Asked for between the two simplifications, while the points are still the ones with which
    // the mesh's vertices begin; PiecesOf relies on that match.
    std::vector<int> pieces;
    for (const Vector3 point : surface.points) pieces.push_back(sculpture.PieceAt(point));
    thing.mesh.pieces = PiecesOf(thing.mesh, pieces);
    // Goes on from the surface that is already simplified. The corners are added behind the
    // earlier ones in the same file, and only fewTriangles refers to them.
    surface.Simplify(size_t(fewTriangles * detail));
    thing.mesh.fewTriangles = maker.Add(thing.mesh, surface, 4);
    return thing;
}

/// A picture with colours multiplied by their alpha, rows from the top.
struct Canvas
{
    int width, height;
    // Sized by the two members above, which therefore have to be declared before it. It starts out
    // fully transparent.
    std::vector<std::array<float, 4>> pixels = std::vector<std::array<float, 4>>(size_t(width) * size_t(height));

    Canvas Halved() const
    {
        Canvas half{width / 2, height / 2};
        for (int y = 0; y < half.height; ++y)
            for (int x = 0; x < half.width; ++x)
                for (size_t c = 0; c < 4; ++c)
                {
                    // Since the colours are multiplied by their alpha, a plain mean is right at
                    // the edges too: empty pixels add no colour of their own. Pictures are drawn
                    // twice as large and halved here, which smooths their outlines.
                    const auto at = [&](int dx, int dy) { return pixels[size_t((y * 2 + dy) * width + x * 2 + dx)][c]; };
                    half.pixels[size_t(y * half.width + x)][c] = (at(0, 0) + at(1, 0) + at(0, 1) + at(1, 1)) / 4;
                }
        return half;
    }

    std::string ToPng() const
    {
        std::vector<uint32_t> words;
        for (const auto& pixel : pixels)
        {
            const auto byte = [&](size_t c) { return uint32_t(std::clamp(pixel[c], 0.f, 1.f) * 255 + 0.5f); };
            // Cairo's ARGB32 is one 32-bit number for each pixel, with alpha in the highest byte
            // and the colours already multiplied by it, as they are here.
            words.push_back(byte(3) << 24 | byte(0) << 16 | byte(1) << 8 | byte(2));
        }
        // The surface does not copy the pixels, so words has to live until it is destroyed.
        cairo_surface_t* const surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(words.data()),
                                                                             CAIRO_FORMAT_ARGB32, width, height, width * 4);
        std::string bytes;
        // Cairo takes a plain C function, so the lambda captures nothing and gets the string
        // through the pointer.
        cairo_surface_write_to_png_stream(surface, [](void* to, const unsigned char* data, unsigned length)
        {
            static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
            return CAIRO_STATUS_SUCCESS;
        }, &bytes);
        cairo_surface_destroy(surface);
        return bytes;
    }
};

/// As the game's own light falls on it: see MeshPainter.cpp.
std::array<float, 4> Shade(Vector3 n, std::array<float, 4> lit, std::array<float, 4> dark)
{
    const auto smooth = [](float from, float to, float x)
    {
        const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
        return t * t * (3 - 2 * t);
    };
    n = n.Normalized();
    // The light comes from the upper left in front, where z is negative. Halving and shifting the
    // product lets the light run softly around to the far side. edge is 0 where the surface looks
    // straight at the viewer and 1 where it is seen from the side.
    const float facing = smooth(0.12f, 0.92f, Dot(n, {-0.42f, 0.62f, -0.66f}) * 0.5f + 0.5f), edge = 1 + std::min(n.z, 0.f);
    const float glare = std::pow(std::max(Dot(n, {-0.23f, 0.34f, -0.91f}), 0.f), 16.f), spot = std::pow(glare, 4.f);
    std::array<float, 4> result{0, 0, 0, 1};
    for (size_t c = 0; c < 3; ++c)
    {
        // Where little light gets to, the colour goes back to the dark tone and not to black.
        float color = Lerp(dark[c], Lerp(dark[c], lit[c], facing), dark[3]);
        color = Lerp(color, lit[c] * 0.5f + 0.5f, edge * edge * edge * (0.2f + 0.3f * facing));
        // The alpha of the lit colour says how strongly the thing shines, and hollows dim the
        // shine. The sum may exceed 1; ToPng cuts it off.
        result[c] = color + lit[3] * (0.16f * glare + 0.75f * spot) * dark[3];
    }
    return result;
}

void Draw(const MeshFile& file, Canvas& canvas, Vector2 middle, float scale, Quaternion turned)
{
    struct Corner
    {
        Vector3 seen, normal;
        std::array<float, 4> lit, dark;
    };
    std::vector<Corner> corners;
    const auto parts = [](MeshFile::Color c) { return std::array{float(c.r) / 255, float(c.g) / 255, float(c.b) / 255, float(c.a) / 255}; };
    for (const MeshFile::Vertex& vertex : file.vertices)
    {
        // The y is turned over below, as the canvas counts its rows from the top. The z stays as
        // it is, and a smaller one is nearer.
        const Vector3 place = turned * vertex.position * scale;
        corners.push_back(
            {{middle.x + place.x, middle.y - place.y, place.z}, turned * vertex.normal, parts(vertex.lit), parts(vertex.dark)});
    }
    // The depths belong to this call alone, so of two things drawn by separate calls the later one
    // covers the earlier.
    std::vector<float> depths(canvas.pixels.size(), 1e9f);
    for (size_t i = 0; i < file.triangles.size(); i += 3)
    {
        const Corner &a = corners[file.triangles[i]], &b = corners[file.triangles[i + 1]], &c = corners[file.triangles[i + 2]];
        // Twice the signed area of the triangle p, q, (x, y); the sign tells on which side of the
        // line the point lies.
        const auto turn = [](Vector3 p, Vector3 q, float x, float y) { return (q.x - p.x) * (y - p.y) - (q.y - p.y) * (x - p.x); };
        const float area = turn(a.seen, b.seen, c.seen.x, c.seen.y);
        // Triangles without an area are dropped here too, which keeps the divisions below from
        // dividing by zero.
        if (area >= 0) continue; // its back
        const auto [left, right] = std::minmax({a.seen.x, b.seen.x, c.seen.x});
        const auto [top, bottom] = std::minmax({a.seen.y, b.seen.y, c.seen.y});
        for (int y = std::max(int(top), 0); y <= std::min(int(bottom) + 1, canvas.height - 1); ++y)
            for (int x = std::max(int(left), 0); x <= std::min(int(right) + 1, canvas.width - 1); ++x)
            {
                const float px = float(x) + 0.5f, py = float(y) + 0.5f;
                // The shares of the three corners at the middle of the pixel, a third each at the
                // triangle's centre. One of them is negative as soon as the point lies outside.
                const float u = turn(b.seen, c.seen, px, py) / area, v = turn(c.seen, a.seen, px, py) / area, w = 1 - u - v;
                if (u < 0 || v < 0 || w < 0) continue;
                const size_t at = size_t(y * canvas.width + x);
                const float depth = a.seen.z * u + b.seen.z * v + c.seen.z * w;
                if (depth >= depths[at]) continue;
                depths[at] = depth;
                std::array<float, 4> lit{}, dark{};
                for (size_t k = 0; k < 4; ++k)
                {
                    lit[k] = a.lit[k] * u + b.lit[k] * v + c.lit[k] * w;
                    dark[k] = a.dark[k] * u + b.dark[k] * v + c.dark[k] * w;
                }
                canvas.pixels[at] = Shade(a.normal * u + b.normal * v + c.normal * w, lit, dark);
            }
    }
}

/// An SVG that holds the picture, since that is what the atlas is packed from.
std::string IconOf(const MeshFile& file)
{
    constexpr int size = 96, density = 2;
    float radius = 0;
    for (const MeshFile::Vertex& vertex : file.vertices)
        radius = std::max({radius, std::abs(vertex.position.x), std::abs(vertex.position.y)});
    Canvas canvas{size * density * 2, size * density * 2};
    // The largest x or y gets (48 - 2) * 4 = 184 of the 192 pixels from the middle to the border.
    // After halving, and in the SVG's own units, that leaves a margin of 2 on a picture of 96.
    Draw(file, canvas, {size * density, size * density}, (size / 2.f - 2) * density * 2 / radius, {});
    const std::string png = canvas.Halved().ToPng();
    static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    // Base64: three bytes become four letters. Bytes beyond the end count as zero, and their
    // letters become '='. With 4 bytes the second group has only one, and gives two letters and
    // "==".
    for (size_t i = 0; i < png.size(); i += 3)
    {
        uint32_t three = 0;
        for (size_t j = i; j < i + 3; ++j) three = three << 8 | (j < png.size() ? uint8_t(png[j]) : 0);
        for (size_t j = 0; j < 4; ++j) text += i + j > png.size() ? '=' : letters[three >> (18 - 6 * j) & 63];
    }
    return fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{0}" height="{0}" viewBox="0 0 {0} {0}">)"
        R"(<image width="{0}" height="{0}" xlink:href="data:image/png;base64,{1}"/></svg>)"
        "\n",
        size, text);
}

std::string Lower(std::string text)
{
    // tolower is defined only for the values of an unsigned char, and a char may be negative.
    std::ranges::transform(text, text.begin(), [](char c) { return char(std::tolower((unsigned char)c)); });
    return text;
}

std::vector<std::pair<std::string, std::string>> NamesAndColors(const fs::path& file, const std::string& recipe)
{
    std::vector<std::pair<std::string, std::string>> things;
    // A variant "red" of tree.object is called tree_red, and one without a mark just tree.
    for (const auto& [mark, color] : Sculpture::Variants(recipe))
        things.emplace_back(file.stem().string() + (mark.empty() ? "" : "_" + mark), color);
    return things;
}

int MakeAll(const fs::path& source, const fs::path& palette, const fs::path& meshes, const fs::path& icons, const AssetCache& cache,
            const std::string& version)
{
    for (const fs::path& folder : {meshes, icons}) fs::create_directories(folder);
    const Tones tones = ReadPalette(palette);
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(source))
        if (entry.path().extension() == ".object") files.push_back(entry.path());
    std::ranges::sort(files);

    // One set for each file, all there before the threads start, so that they need no lock: each
    // writes only to the set of its own index.
    std::vector<std::set<fs::path>> made(files.size());
    const bool isFine = ForEachFile(files, [&](size_t i)
    {
        const std::string recipe = AssetCache::Read(files[i]);
        for (const auto& [name, color] : NamesAndColors(files[i], recipe))
        {
            // The whole palette and all sources go into the key, so a change in either remakes
            // everything. The name does not, so things with the same recipe and colour share one
            // entry.
            const std::string key = AssetCache::Key(recipe + color + AssetCache::Read(palette) + version);
            // Made at the first request and kept for the second, so the mesh and the icon cost one
            // Make together, and none when the cache has both.
            std::optional<Thing> thing;
            const auto get = [&]() -> const Thing&
            {
                if (!thing) thing = Make(Sculpture(recipe, color, tones));
                return *thing;
            };
            const fs::path mesh = meshes / (name + ".mesh"), icon = icons / ("icon_mission_" + Lower(name) + ".svg");
            cache.Provide(key + "-mesh", mesh, [&] { return get().mesh.ToBytes(); });
            cache.Provide(key + "-icon", icon, [&] { return IconOf(get().fine); });
            made[i].insert({mesh, icon});
        }
    });
    // Has to come before the clearing: what failed is missing from made, and its earlier files
    // would be deleted.
    if (!isFine) return 1;
    // Deletes what no recipe yields any longer, such as the files of a recipe that was renamed.
    // The paths can be compared directly, as both sides are built from the same folder.
    for (const fs::path& folder : {meshes, icons})
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.path().filename() != "made" &&
                std::ranges::none_of(made, [&](const auto& one) { return one.contains(entry.path()); }))
                fs::remove(entry.path());
    return 0;
}

int DrawSheet(const fs::path& target, const fs::path& palette, const std::vector<fs::path>& files)
{
    const Tones tones = ReadPalette(palette);
    constexpr int cell = 100, sides = 6, columns = 3;
    static constexpr Vector3 angles[sides] = {{0, 0, 0}, {0, 60, 0}, {0, 180, 0}, {70, 0, 0}, {-70, 30, 0}, {30, -50, 40}};
    std::vector<std::pair<fs::path, std::string>> all;
    for (const fs::path& file : files)
        for (const auto& [name, color] : NamesAndColors(file, AssetCache::Read(file))) all.emplace_back(file, color);
    // Rounded up: seven things need (7 + 2) / 3 = 3 rows.
    const int rows = (int(all.size()) + columns - 1) / columns;
    Canvas sheet{cell * 2 * sides * columns, cell * 2 * rows};
    sheet.pixels.assign(sheet.pixels.size(), {0.80f, 0.70f, 0.88f, 1});
    // A file with three variants stands here three times, so that an index means the same thing in
    // names and in all.
    std::vector<fs::path> names;
    for (const auto& one : all) names.push_back(one.first);
    const bool isFine = ForEachFile(names, [&](size_t i)
    {
        const Thing thing = Make(Sculpture(AssetCache::Read(all[i].first), all[i].second, tones));
        fmt::print("{}: {} triangles, {} pieces\n", all[i].first.stem().string(), thing.mesh.triangles.size() / 3,
                   thing.mesh.pieces.size());
        for (int side = 0; side < sides; ++side)
        {
            // Thing 4 stands in the second column and the second row, so its side 2 has its middle
            // at (8.5 * 200, 1.5 * 200) = (1700, 300), before halving.
            const Vector2 middle{(float(int(i) % columns * sides + side) + 0.5f) * cell * 2, (float(int(i) / columns) + 0.5f) * cell * 2};
            Draw(thing.mesh, sheet, middle, 0.8f * 2, Quaternion::Euler(angles[side]));
        }
    });
    // Written even when something failed, so that the other things can be seen; the status tells
    // of the failure.
    AssetCache::Write(target, sheet.Halved().ToPng());
    return isFine ? 0 : 1;
}

}

int main(int argc, char** argv)
{
    // At least one recipe has to follow the palette. Otherwise the words are counted as those of
    // the other form, which needs five, up to the cache.
    const bool isSheet = argc > 4 && std::string_view(argv[1]) == "--sheet";
    if (!isSheet && argc < 6)
    {
        fmt::print(
            stderr,
            "usage: make_objects RECIPES PALETTE MESHES ICONS CACHE SOURCES…\n       make_objects --sheet OUT.png PALETTE RECIPE…\n");
        return 2;
    }
    try
    {
        if (isSheet) return DrawSheet(argv[2], argv[3], {argv + 4, argv + argc});
        std::string version;
        for (int i = 6; i < argc; ++i) version += AssetCache::Read(argv[i]);
        return MakeAll(argv[1], argv[2], argv[3], argv[4], AssetCache(argv[5]), version);
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "error: {}\n", error.what());
        return 1;
    }
}
