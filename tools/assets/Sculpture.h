#pragma once

#include "engine/core/Vector.h"
#include "engine/drawing/MeshFile.h"

#include <map>
#include <string>
#include <vector>

/// The palette's tones, by "red.light"; the looks of assets/art have the same.
using Tones = std::map<std::string, Engine::Color, std::less<>>;

/// A solid thing that is described by its shapes: how far each point is from its surface, and what colour it has there.
///
/// A recipe is a text, read from top to bottom. Lengths are hundredths of the finished thing's usual size; x leads to the right, y up and
/// z away from who looks at it. Each shape is joined to what is there. `cut` before it takes it away instead, and `paint` only colours what
/// lies in it.
///
///     ball X Y Z  R                  or three half sizes
///     capsule X Y Z  X Y Z  R        or two radii, one for each end
///     box X Y Z  W H D  ROUNDING
///     ring X Y Z  R THICKNESS        seen from the front; a fifth number stretches it along z
///     lathe PATH                     an outline to the right of the y axis, turned round it
///     plate DEPTH ROUNDING PATH      an outline as thick as this, its edges rounded
///     rope R ENDS PATH               along an open path; thinner or thicker towards its ends
///
/// A path is an SVG path with capital letters (M L H V C Q Z) in which y leads up. These hold for the shapes that follow:
///
///     color NAME      of the palette, or two that are mixed, as `orange+cocoa`; `main` is the variant's
///     gloss 0..1      from biscuit to syrup
///     soft N          how far shapes flow into what is there
///     piece           begins another convex piece, as which the thing falls; without it, it falls as one
///
/// These hold up to the line `end`:
///
///     at X Y Z  A B C     moved, and turned by these angles
///     mirror              once more on the other side
///     repeat N            N times round the z axis
///     around N            N times round the y axis
///
/// And for the whole: `variants Y yellow, R red` makes a thing of each colour, `main red` is the colour of the only one, `size 1.1` and
/// `face A B C` (turned so) correct what is taken from the shape, and `detail 2` looks at it twice as closely, for what is seen from near.
/// `crumbs N LENGTH THICKNESS on COLOR: COLOR COLOR …` strews it: they lie on the surface, which stays as smooth as it was.
class Sculpture
{
public:
    struct Material
    {
        Engine::MeshFile::Color lit, dark;
        std::string name;
        bool operator==(const Material& other) const { return name == other.name && lit.a == other.lit.a; }
    };

    struct Crumb
    {
        Engine::Vector3 middle, way; // to its end
        float thickness;
        int material;
    };

    /// With this variant's colour. Throws std::runtime_error, naming the line, when it cannot be read.
    Sculpture(const std::string& recipe, const std::string& mainColor, const Tones& tones);

    /// The variants' marks and colours; a recipe without any has one, without a mark.
    static std::vector<std::pair<std::string, std::string>> Variants(const std::string& recipe);

    float Distance(Engine::Vector3 point) const;
    Engine::Vector3 Normal(Engine::Vector3 point) const;
    Engine::Vector3 ToSurface(Engine::Vector3 point) const;
    int MaterialAt(Engine::Vector3 point) const;
    int PieceAt(Engine::Vector3 point) const;
    const std::vector<Material>& Materials() const { return materials; }
    const std::vector<Crumb>& Crumbs() const { return crumbs; }

    float size = 1;
    Engine::Vector3 face;
    float detail = 1;

private:
    enum class Kind { Ball, Capsule, Box, Ring, Lathe, Plate, Rope };
    enum class Use { Join, Cut, Paint };
    struct Shape
    {
        Kind kind;
        Use use;
        Engine::Matrix toShape;
        std::vector<float> numbers;
        std::vector<Engine::Vector2> outline;
        float soft;
        int material, piece;
    };
    struct Line
    {
        int number;
        std::vector<std::string> words;
    };

    void Read(const std::vector<Line>& lines, size_t from, size_t to, const Engine::Matrix& place);
    void Add(const Line& line, const Engine::Matrix& place);
    void Strew(const Line& line);
    int MaterialNamed(const std::string& name);
    static float DistanceTo(const Shape& shape, Engine::Vector3 point);

    const Tones& tones;
    std::string mainColor, color = "main";
    float gloss = 0.4f, soft = 0;
    int piece = 0;
    std::vector<Shape> shapes;
    std::vector<Material> materials;
    std::vector<Crumb> crumbs;
};
