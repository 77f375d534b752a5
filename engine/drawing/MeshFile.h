#pragma once

#include "engine/core/Vector.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

/// What the build makes of an object's recipe: its surface, and the convex pieces as which it falls. Numbers stand as the machine has them.
struct MeshFile
{
    struct Color
    {
        uint8_t r = 255, g = 255, b = 255, a = 255;
    };
    struct Vertex
    {
        Vector3 position, normal;
        Color lit; // where the lamp falls on it; its alpha is the gloss
        Color dark; // where it turns away; its alpha is the light that gets into the fold in which it lies
    };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles; // three numbers each; seen from outside they go round against the clock
    std::vector<uint32_t> fewTriangles; // the same shape, for when much of it moves
    std::vector<std::vector<Vector3>> pieces;

    std::string ToBytes() const
    {
        std::string bytes;
        Write(bytes, vertices);
        Write(bytes, triangles);
        Write(bytes, fewTriangles);
        Write(bytes, std::vector{uint32_t(pieces.size())});
        for (const auto& piece : pieces) Write(bytes, piece);
        return bytes;
    }

    /// Throws std::runtime_error when the bytes are damaged.
    static MeshFile FromBytes(std::string_view bytes)
    {
        MeshFile file;
        Read(bytes, file.vertices);
        Read(bytes, file.triangles);
        Read(bytes, file.fewTriangles);
        std::vector<uint32_t> count;
        Read(bytes, count);
        if (count.size() != 1 || count[0] > 1000) throw std::runtime_error("damaged");
        file.pieces.resize(count[0]);
        for (auto& piece : file.pieces) Read(bytes, piece);
        for (const auto* triangles : {&file.triangles, &file.fewTriangles})
            if (triangles->size() % 3 != 0 ||
                std::ranges::any_of(*triangles, [&](uint32_t corner) { return corner >= file.vertices.size(); }))
                throw std::runtime_error("damaged");
        return file;
    }

private:
    template <class T> static void Write(std::string& bytes, const std::vector<T>& items)
    {
        const auto count = uint32_t(items.size());
        bytes.append(reinterpret_cast<const char*>(&count), sizeof count);
        bytes.append(reinterpret_cast<const char*>(items.data()), items.size() * sizeof(T));
    }
    template <class T> static void Read(std::string_view& bytes, std::vector<T>& items)
    {
        uint32_t count = 0;
        if (bytes.size() < sizeof count) throw std::runtime_error("cut off");
        std::memcpy(&count, bytes.data(), sizeof count);
        bytes.remove_prefix(sizeof count);
        if (count > bytes.size() / sizeof(T)) throw std::runtime_error("cut off");
        items.resize(count);
        if (count > 0) std::memcpy(static_cast<void*>(items.data()), bytes.data(), count * sizeof(T));
        bytes.remove_prefix(count * sizeof(T));
    }
};

}
