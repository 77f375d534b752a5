/*
 * Turns a recipe into a list of shapes and answers, for points in space, how far the surface is,
 * which way it faces and which material and piece lie there. The constructor splits the text into
 * words for Read, which keeps the current settings, calls itself for nested blocks and passes
 * shapes to Add. Add stores each with the inverse of its placement, so that DistanceTo measures in
 * the shape's own frame. Distance and MaterialAt depend on the recipe's order, as a cut or paint
 * acts on what came before. Strew asks them during reading, so it sees only the shapes above its
 * line.
 */
#include "tools/assets/Sculpture.h"

#include <algorithm>
#include <fmt/format.h>
#include <random>
#include <sstream>

using namespace Engine;

namespace
{

float Mix(float a, float b, float t) { return a + (b - a) * t; }

/// From outside to inside, below 0.
float DistanceToOutline(const std::vector<Vector2>& outline, Vector2 p)
{
    // Holds squared distances until the end, so that only one root is taken.
    float nearest = 1e9f;
    bool isInside = false;
    // Starting j at the last point adds the edge that closes the outline. This needs at least one
    // point; ReadPath delivers two or more.
    for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++)
    {
        const Vector2 a = outline[j], b = outline[i], way = b - a, to = p - a;
        // The lower bound keeps an edge of no length, as from a doubled point, from dividing by
        // zero.
        const float t = std::clamp(Dot(to, way) / std::max(Dot(way, way), 1e-9f), 0.f, 1.f);
        const Vector2 gap = to - way * t;
        nearest = std::min(nearest, Dot(gap, gap));
        // Each edge crossed by a ray towards greater x flips the answer, so an odd count means
        // inside. A level edge never has its ends on both sides of p.y, so way.y is not 0 here. In
        // a square from 0 to 10, the point (3, 5) crosses only the edge at x = 10 and is 3 from
        // the nearest edge, which gives -3.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + way.x * (p.y - a.y) / way.y) isInside = !isInside;
    }
    return isInside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

std::vector<Vector2> ReadPath(const std::string& text)
{
    std::vector<Vector2> outline;
    std::string spaced;
    for (const char c : text)
    {
        // Letters get spaces around them and commas become spaces, so that `M0,0L5,5` falls into
        // words the stream can read.
        if (std::isalpha((unsigned char)c)) spaced += fmt::format(" {} ", c);
        else spaced += c == ',' ? ' ' : c;
    }
    std::istringstream words(spaced);
    // A command holds until the next letter, so further numbers after it repeat it. `L 1 1 2 2`
    // adds two points.
    char command = 'M';
    Vector2 at;
    const auto number = [&]
    {
        float value = 0;
        if (!(words >> value)) throw std::runtime_error("the path ends too early");
        return value;
    };
    const auto point = [&]
    {
        // x is read in a statement of its own, because the order in which arguments are evaluated
        // is not fixed.
        const float x = number();
        return Vector2(x, number());
    };
    while (words >> std::ws && !words.eof())
    {
        if (std::isalpha(words.peek())) words >> command;
        if (command == 'Z') continue;
        if (command == 'H') at.x = number();
        else if (command == 'V') at.y = number();
        else if (command == 'M' || command == 'L') at = point();
        else if (command == 'C' || command == 'Q')
        {
            // The declarations are evaluated from left to right and so take the points in path
            // order. For Q, c only repeats b and is not used.
            const Vector2 a = at, b = point(), c = command == 'C' ? point() : b, d = point();
            constexpr int steps = 10;
            // Starts at 1, because the curve's first point is where the path already stands; t = 1
            // ends exactly on d.
            for (int i = 1; i <= steps; ++i)
            {
                const float t = float(i) / steps, s = 1 - t;
                outline.push_back(command == 'C' ? a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t)
                                                 : a * (s * s) + b * (2 * s * t) + d * (t * t));
            }
            at = d;
            continue;
        }
        else throw std::runtime_error(fmt::format("a path has no {}", command));
        outline.push_back(at);
    }
    if (outline.size() < 2) throw std::runtime_error("the path leads nowhere");
    return outline;
}

std::vector<std::string> Words(const std::string& line)
{
    // Everything from `#` on is a comment. Without one, find gives npos and substr keeps the whole
    // line.
    std::istringstream stream(line.substr(0, line.find('#')));
    std::vector<std::string> words;
    for (std::string word; stream >> word;) words.push_back(word);
    return words;
}

}

std::vector<std::pair<std::string, std::string>> Sculpture::Variants(const std::string& recipe)
{
    std::vector<std::pair<std::string, std::string>> variants;
    std::istringstream lines(recipe);
    for (std::string line; std::getline(lines, line);)
    {
        std::vector<std::string> words = Words(line);
        // The first `main` or `variants` line decides, and later ones are not looked at.
        if (words.size() == 2 && words[0] == "main") return {{"", words[1]}};
        if (words.empty() || words[0] != "variants") continue;
        // Goes through pairs of mark and colour: `variants Y yellow, R red` gives (Y, yellow) and
        // (R, red). A last mark without a colour is dropped.
        for (size_t i = 1; i + 1 < words.size(); i += 2)
        {
            std::erase(words[i + 1], ',');
            variants.emplace_back(words[i], words[i + 1]);
        }
        return variants;
    }
    return {{"", "red"}};
}

// The palette is kept as a reference but only looked up while the recipe is read, that is, within
// this constructor.
Sculpture::Sculpture(const std::string& recipe, const std::string& main, const Tones& palette) : tones(palette), mainColor(main)
{
    std::vector<Line> lines;
    std::istringstream stream(recipe);
    int number = 0;
    for (std::string line; std::getline(stream, line);)
        if (Line one{++number, Words(line)}; !one.words.empty()) lines.push_back(std::move(one));
    Read(lines, 0, lines.size(), {});
}

// Reads the lines from `from` up to but not including `to`. Only `place` is bound to a block:
// colour, gloss, softness and piece are members, so a change inside a block lasts beyond its
// `end`, and the next copy of a repeated block starts with what the last one left. A `piece`
// inside `repeat 3` therefore begins three pieces.
void Sculpture::Read(const std::vector<Line>& lines, size_t from, size_t to, const Matrix& place)
{
    for (size_t i = from; i < to; ++i)
    {
        const Line& line = lines[i];
        try
        {
            const std::string& word = line.words[0];
            const auto numberAt = [&](size_t index) { return std::stof(line.words.at(index)); };
            if (word == "color") color = line.words.at(1);
            else if (word == "gloss") gloss = numberAt(1);
            else if (word == "soft") soft = numberAt(1);
            else if (word == "piece") ++piece;
            else if (word == "size") size = numberAt(1);
            else if (word == "detail") detail = numberAt(1);
            else if (word == "face") face = {numberAt(1), numberAt(2), numberAt(3)};
            else if (word == "crumbs") Strew(line);
            else if (word == "at" || word == "mirror" || word == "repeat" || word == "around")
            {
                size_t end = i + 1;
                // Inner blocks raise the depth, so that their `end` is not taken for this one's.
                for (int depth = 1; end < to; ++end)
                {
                    const std::string& other = lines[end].words[0];
                    if (other == "at" || other == "mirror" || other == "repeat" || other == "around") ++depth;
                    if (other == "end" && --depth == 0) break;
                }
                if (end == to) throw std::runtime_error("its end is missing");
                std::vector<Matrix> places;
                if (word == "at")
                    places.push_back(Matrix::Of(
                        {numberAt(1), numberAt(2), numberAt(3)},
                        line.words.size() > 4 ? Quaternion::Euler({numberAt(4), numberAt(5), numberAt(6)}) : Quaternion(), {1, 1, 1}));
                else if (word == "mirror") places = {{}, {{-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}}};
                else
                    for (int n = 0, count = int(numberAt(1)); n < count; ++n)
                        places.push_back(Matrix::Of(
                            {},
                            Quaternion::AngleAxis(360.f * float(n) / float(count), word == "repeat" ? Vector3(0, 0, 1) : Vector3(0, 1, 0)),
                            {1, 1, 1}));
                // The block's own placement is the right factor, so it applies within the frame of
                // the blocks around it.
                for (const Matrix& one : places) Read(lines, i + 1, end, place * one);
                // The loop's own step then leads past the `end` line.
                i = end;
            }
            else if (word != "variants" && word != "main") Add(line, place);
        }
        catch (const std::exception& error)
        {
            // An error from a nested block already names its line; a second prefix would name the
            // block's first line as well.
            if (std::string_view(error.what()).starts_with("line ")) throw;
            throw std::runtime_error(fmt::format("line {}: {}", line.number, error.what()));
        }
    }
}

void Sculpture::Add(const Line& line, const Matrix& place)
{
    static const std::map<std::string, std::pair<Kind, size_t>> kinds{
        {"ball", {Kind::Ball, 4}},   {"capsule", {Kind::Capsule, 7}}, {"box", {Kind::Box, 7}},  {"ring", {Kind::Ring, 5}},
        {"lathe", {Kind::Lathe, 0}}, {"plate", {Kind::Plate, 2}},     {"rope", {Kind::Rope, 2}}};
    const Use use = line.words[0] == "cut" ? Use::Cut : line.words[0] == "paint" ? Use::Paint : Use::Join;
    size_t next = use == Use::Join ? 0 : 1;
    const auto found = kinds.find(line.words.at(next));
    if (found == kinds.end()) throw std::runtime_error(fmt::format("there is no {}", line.words[next]));
    ++next;
    const auto [kind, needed] = found->second;
    // Takes the softness, colour and piece that hold at this moment; later settings do not reach
    // back to it.
    Shape shape{kind, use, place.Inverse(), {}, {}, soft, MaterialNamed(color), piece};
    const bool hasPath = kind == Kind::Lathe || kind == Kind::Plate || kind == Kind::Rope;
    // A shape with a path takes exactly the numbers it needs and leaves the rest to the path. The
    // others take all that follow, and DistanceTo tells by their count whether the optional ones
    // are there.
    for (; next < line.words.size() && (!hasPath || shape.numbers.size() < needed); ++next)
        shape.numbers.push_back(std::stof(line.words[next]));
    if (shape.numbers.size() < needed) throw std::runtime_error(fmt::format("{} numbers are missing", needed - shape.numbers.size()));
    std::string path;
    for (; next < line.words.size(); ++next) path += line.words[next] + " ";
    if (hasPath) shape.outline = ReadPath(path);
    if (kind == Kind::Lathe) // closed along the axis, so that there is no hole in the middle
        for (Vector2& point : shape.outline)
            if (point.x < 0.5f) point.x = -20;
    shapes.push_back(std::move(shape));
}

// Gives the index of the material with this colour and the current gloss, adding it if it is new.
// Materials are only ever appended, so indices that shapes and crumbs hold stay valid.
int Sculpture::MaterialNamed(const std::string& name)
{
    const std::string family = name == "main" ? mainColor : name;
    const auto toneOf = [&](const std::string& color, const char* which)
    {
        const auto found = tones.find(color + "." + which);
        if (found == tones.end()) throw std::runtime_error(fmt::format("there is no color {}", color));
        return found->second;
    };
    const size_t plus = family.find('+'); // without one, both are the whole
    // Without a plus, npos + 1 wraps round to 0, so both halves are the whole name and mixing them
    // changes nothing.
    const auto tone = [&](const char* which)
    { return Lerp(toneOf(family.substr(0, plus), which), toneOf(family.substr(plus + 1), which), 0.5f); };
    const auto toBytes = [](Color c, float alpha)
    {
        const auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
        return MeshFile::Color{byte(c.r), byte(c.g), byte(c.b), byte(alpha)};
    };
    // The gloss travels in the alpha of the lit colour, where 0.4 becomes 102. Material compares
    // it too, so one colour with two glosses makes two materials.
    const Material material{toBytes(Lerp(tone("light"), tone("base"), 0.45f), gloss), toBytes(Lerp(tone("deep"), tone("shade"), 0.15f), 1),
                            family};
    const auto known = std::ranges::find(materials, material);
    if (known != materials.end()) return int(known - materials.begin());
    materials.push_back(material);
    return int(materials.size()) - 1;
}

void Sculpture::Strew(const Line& line)
{
    const int count = std::stoi(line.words.at(1));
    const float length = std::stof(line.words.at(2)), thickness = std::stof(line.words.at(3));
    std::string ground = line.words.at(5);
    std::erase(ground, ':');
    if (ground == "main") ground = mainColor;
    std::vector<int> colors;
    for (size_t i = 6; i < line.words.size(); ++i) colors.push_back(MaterialNamed(line.words[i]));
    if (colors.empty()) throw std::runtime_error("crumbs need colors");

    // The fixed seed lets the same program strew the same recipe alike each time.
    std::mt19937 random(7);
    std::uniform_real_distribution<float> any(-1, 1);
    const size_t before = crumbs.size();
    // The limit on tries ends the search where the ground has no room left; there are then fewer
    // crumbs than asked for.
    for (int tries = 0; tries < count * 400 && int(crumbs.size() - before) < count; ++tries)
    {
        Vector3 at{any(random) * 60, any(random) * 60, any(random) * 60};
        // One step lands on the surface only where the distance is exact, so several are taken,
        // and points that still did not arrive are thrown away below.
        for (int i = 0; i < 12; ++i) at = ToSurface(at);
        if (std::abs(Distance(at)) > 0.3f || materials[size_t(MaterialAt(at))].name != ground) continue;
        // A length of 4 and a thickness of 1 keep middles 6.9 apart, also from crumbs of earlier
        // lines.
        const float room = (length + thickness * 2) * 1.15f;
        if (std::ranges::any_of(crumbs, [&](const Crumb& other) { return Engine::Distance(other.middle, at) < room; })) continue;
        // The cross product with the normal lies along the surface; its length is half the
        // crumb's.
        const Vector3 way = Cross(Normal(at), Vector3(any(random), any(random), any(random))).Normalized() * (length / 2);
        // Looks beyond both ends, at 3.2 from the middle for a length of 4, so that no crumb hangs
        // over into another colour.
        if (materials[size_t(MaterialAt(ToSurface(at + way * 1.6f)))].name != ground ||
            materials[size_t(MaterialAt(ToSurface(at - way * 1.6f)))].name != ground)
            continue;
        crumbs.push_back({at, way, thickness, colors[(crumbs.size() - before) % colors.size()]});
    }
}

float Sculpture::DistanceTo(const Shape& shape, Vector3 point)
{
    const Vector3 p = shape.toShape.Point(point);
    const std::vector<float>& n = shape.numbers;
    switch (shape.kind)
    {
    case Kind::Ball:
    {
        const Vector3 to = p - Vector3(n[0], n[1], n[2]);
        if (n.size() < 6) return to.Length() - n[3];
        // An estimate for unequal half sizes: the scaled length less 1, divided by how fast it
        // grows. With half sizes 2, 1, 1 the point (4, 0, 0) gives 2 * 1 / 1 = 2. In the centre
        // that would be 0 / 0, hence the case of its own.
        const Vector3 parts{to.x / n[3], to.y / n[4], to.z / n[5]}, twice{parts.x / n[3], parts.y / n[4], parts.z / n[5]};
        const float far = parts.Length();
        return far < 1e-3f ? -std::min({n[3], n[4], n[5]}) : far * (far - 1) / twice.Length();
    }
    case Kind::Capsule:
    {
        const Vector3 a{n[0], n[1], n[2]}, b{n[3], n[4], n[5]}, way = b - a, to = p - a;
        const float t = std::clamp(Dot(to, way) / std::max(Dot(way, way), 1e-9f), 0.f, 1.f);
        return (to - way * t).Length() - (n.size() > 7 ? Mix(n[6], n[7], t) : n[6]);
    }
    case Kind::Box:
    {
        // The box is measured smaller by the rounding, which is taken off the distance again at
        // the end; this rounds the edges and keeps the size.
        const Vector3 gap{std::abs(p.x - n[0]) - n[3] / 2 + n[6], std::abs(p.y - n[1]) - n[4] / 2 + n[6],
                          std::abs(p.z - n[2]) - n[5] / 2 + n[6]};
        const Vector3 outside{std::max(gap.x, 0.f), std::max(gap.y, 0.f), std::max(gap.z, 0.f)};
        return outside.Length() + std::min(std::max({gap.x, gap.y, gap.z}), 0.f) - n[6];
    }
    case Kind::Ring:
    {
        const float across = std::hypot(p.x - n[0], p.y - n[1]) - n[3], deep = (p.z - n[2]) / (n.size() > 5 ? n[5] : 1);
        // A flattened ring would seem too far away along z, so its distance is scaled down; too
        // long a step would carry ToSurface past the surface.
        return (std::hypot(across, deep) - n[4]) * (n.size() > 5 ? std::min(n[5], 1.f) : 1);
    }
    case Kind::Lathe: return DistanceToOutline(shape.outline, {std::hypot(p.x, p.z), p.y});
    case Kind::Plate:
    {
        const float side = DistanceToOutline(shape.outline, {p.x, p.y}) + n[1], deep = std::abs(p.z) - n[0] / 2 + n[1];
        return std::hypot(std::max(side, 0.f), std::max(deep, 0.f)) + std::min(std::max(side, deep), 0.f) - n[1];
    }
    case Kind::Rope:
    {
        float nearest = 1e9f;
        for (size_t i = 1; i < shape.outline.size(); ++i)
        {
            const Vector2 a = shape.outline[i - 1], way = shape.outline[i] - a, to = Vector2(p) - a;
            const float t = std::clamp(Dot(to, way) / std::max(Dot(way, way), 1e-9f), 0.f, 1.f);
            // Counts segments, not length, so a curve's ten steps weigh as much as ten lines. The
            // square makes n[0] the radius in the middle and n[1] that at both ends.
            const float part = (float(i) - 1 + t) / float(shape.outline.size() - 1) * 2 - 1; // -1 to 1, from end to end
            const Vector2 gap = to - way * t;
            nearest = std::min(nearest, std::hypot(gap.x, gap.y, p.z) - Mix(n[0], n[1], part * part));
        }
        return nearest;
    }
    }
    return 0;
}

float Sculpture::Distance(Vector3 point) const
{
    float distance = 1e6f;
    for (const Shape& shape : shapes)
    {
        if (shape.use == Use::Paint) continue;
        const float other = shape.use == Use::Cut ? -DistanceTo(shape, point) : DistanceTo(shape, point);
        const float sign = shape.use == Use::Cut ? -1 : 1; // a cut is the joining of what is outside
        const float a = distance * sign, b = other * sign;
        // Where the two distances differ by less than `soft`, the result is lowered to fill the
        // crease. With soft 4 and both at 1 it is 1 - 4 / 4 = 0; from a difference of 4 on it is
        // the plain minimum.
        const float blend = shape.soft > 0 ? std::max(shape.soft - std::abs(a - b), 0.f) / shape.soft : 0;
        distance = sign * (std::min(a, b) - blend * blend * shape.soft / 4);
    }
    return distance;
}

Vector3 Sculpture::Normal(Vector3 p) const
{
    constexpr float e = 0.6f;
    // Four samples at the corners of a tetrahedron give all three slopes, where pairs along the
    // axes would need six.
    const float a = Distance(p + Vector3(e, -e, -e)), b = Distance(p + Vector3(-e, -e, e)), c = Distance(p + Vector3(-e, e, -e)),
                d = Distance(p + Vector3(e, e, e));
    return Vector3(a - b - c + d, -a - b + c + d, -a + b - c + d).Normalized();
}

Vector3 Sculpture::ToSurface(Vector3 point) const { return point - Normal(point) * Distance(point); }

// Among joined shapes the nearest wins, the earlier one on a tie. Cuts and paint override it in
// recipe order, and a shape joined later takes over only where it is nearer than all joined
// before.
int Sculpture::MaterialAt(Vector3 point) const
{
    int material = 0;
    float nearest = 1e6f;
    for (const Shape& shape : shapes)
    {
        const float distance = DistanceTo(shape, point);
        if (shape.use == Use::Join && distance < nearest)
        {
            nearest = distance;
            material = shape.material;
        }
        if (shape.use == Use::Cut && -distance > -1.f) material = shape.material; // the cut's own colour shows on its walls
        if (shape.use == Use::Paint && distance < 0) material = shape.material;
    }
    return material;
}

int Sculpture::PieceAt(Vector3 point) const
{
    int found = 0;
    float nearest = 1e6f;
    for (const Shape& shape : shapes)
        if (const float distance = shape.use == Use::Join ? DistanceTo(shape, point) : 1e6f; distance < nearest)
        {
            nearest = distance;
            found = shape.piece;
        }
    return found;
}
