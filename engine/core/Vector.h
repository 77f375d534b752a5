#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>

namespace Engine
{

inline constexpr float Pi = 3.14159265358979f;

struct Vector2
{
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}
    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr bool operator==(const Vector2&) const = default;
    float Length() const { return std::hypot(x, y); }
    Vector2 Normalized() const
    {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector2();
    }
};

struct Vector3
{
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {} // the plane of the board is z = 0
    constexpr operator Vector2() const { return {x, y}; }
    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr bool operator==(const Vector3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vector3 Normalized() const
    {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector3();
    }
};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }

struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;
};

struct Quaternion
{
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quaternion&) const = default;
    constexpr Quaternion operator*(Quaternion b) const
    {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x, w * b.z + x * b.y - y * b.x + z * b.w,
                w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    constexpr Vector3 operator*(Vector3 v) const
    {
        const Vector3 axis{x, y, z}, twice = Cross(axis, v) * 2;
        return v + twice * w + Cross(axis, twice);
    }
    static Quaternion AngleAxis(float degrees, Vector3 axis)
    {
        const float half = degrees * Pi / 360, sine = std::sin(half);
        axis = axis.Normalized();
        return {axis.x * sine, axis.y * sine, axis.z * sine, std::cos(half)};
    }
    /// Turns about z first, then x, then y, each in degrees.
    static Quaternion Euler(Vector3 degrees)
    {
        return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
    }
};

/// A point as it moves, turns and stretches: three columns and an origin.
struct Matrix
{
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    static Matrix Of(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        return {rotation * Vector3(scale.x, 0, 0), rotation * Vector3(0, scale.y, 0), rotation * Vector3(0, 0, scale.z), position};
    }
    constexpr Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Vector3 Point(Vector3 v) const { return Direction(v) + origin; }
    constexpr Matrix operator*(const Matrix& b) const { return {Direction(b.x), Direction(b.y), Direction(b.z), Point(b.origin)}; }
    constexpr bool operator==(const Matrix&) const = default;

    /// A matrix that flattens everything has none; it gives back its origin's opposite.
    Matrix Inverse() const
    {
        const float volume = Dot(x, Cross(y, z));
        if (std::abs(volume) < 1e-20f) return {{}, {}, {}, -origin};
        const Vector3 a = Cross(y, z) / volume, b = Cross(z, x) / volume, c = Cross(x, y) / volume;
        const Matrix turned{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
        return {turned.x, turned.y, turned.z, -turned.Direction(origin)};
    }
};

struct Rect
{
    float x = 0, y = 0, width = 0, height = 0; // from the lower left corner

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
    constexpr bool Overlaps(const Rect& b) const { return x < b.Right() && b.x < Right() && y < b.Top() && b.y < Top(); }
    constexpr bool operator==(const Rect&) const = default;
};

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) { return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)}; }

/// "3 4", "3 4 5", "#ff8000", "#ff800080", "1 0.5 0 1"; one number for a vector means all of its parts.
bool FromText(Vector2& value, std::string_view text);
bool FromText(Vector3& value, std::string_view text);
bool FromText(Color& value, std::string_view text);
bool FromText(Rect& value, std::string_view text);

}
