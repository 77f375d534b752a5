#include "engine/drawing/MeshPainter.h"

#include "engine/drawing/Device.h"
#include "engine/drawing/ShaderProgram.h"

#include <epoxy/gl.h>

namespace Engine
{

namespace
{

constexpr const char* meshVertexSource = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 lit;
layout(location = 3) in vec4 dark;
layout(location = 4) in mat4x3 place;
layout(location = 8) in vec3 facts;     // radius, width of the outline, how much lies on it
layout(location = 9) in vec4 tint;
layout(location = 10) in vec4 outline;
uniform mat4 projection;
uniform bool isOutline;
out vec3 side;
out vec4 light, shade;
out vec3 colour;
void main()
{
    vec3 seen = place * vec4(position, 1);
    side = mat3(place) * normal;
    if (isOutline) seen += normalize(side) * facts.y;
    gl_Position = projection * vec4(seen, 1);
    light = lit;
    shade = dark;
    float low = clamp((seen.z - place[3].z) / facts.x, 0, 1);
    colour = isOutline ? outline.rgb : tint.rgb * mix(vec3(1), vec3(0.5, 0.36, 0.52), min(facts.z * 0.85 + low * 0.3, 1));
}
)";

/// The house's lamp hangs above on the left. Its colours are mixed from the palette's tones: none of them turns grey or black.
constexpr const char* meshFragmentSource = R"(#version 330 core
in vec3 side;
in vec4 light, shade;
in vec3 colour;
uniform bool isOutline;
out vec4 result;
void main()
{
    result = vec4(colour, 1);
    if (isOutline) return;
    const vec3 lamp = vec3(-0.42, 0.62, -0.66), glance = vec3(-0.23, 0.34, -0.91);
    vec3 n = normalize(side);
    float facing = smoothstep(0.12, 0.92, dot(n, lamp) * 0.5 + 0.5);
    vec3 c = mix(shade.rgb, light.rgb, facing);
    c *= mix(vec3(0.55, 0.36, 0.42), vec3(1), shade.a);
    float edge = 1 + min(n.z, 0);
    c = mix(c, light.rgb * 0.5 + 0.5, edge * edge * edge * (0.2 + 0.3 * facing));
    float glare = max(dot(n, glance), 0);
    glare *= glare; glare *= glare; glare *= glare; glare *= glare;
    float spot = glare * glare; spot *= spot;
    c += light.a * (0.16 * glare + 0.75 * spot) * shade.a;
    result = vec4(c * colour, 1);
}
)";

constexpr const char* shadowVertexSource = R"(#version 330 core
layout(location = 4) in mat4x3 place;
layout(location = 8) in vec3 facts;
uniform mat4 projection;
uniform float ground;
out vec2 corner;
out float dark;
void main()
{
    corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2 - 1;
    float height = ground - place[3].z, size = facts.x * 1.15 + height * 0.1;
    dark = 0.55 * clamp(1 - height / (facts.x * 6), 0, 1);
    gl_Position = projection * vec4(place[3].xy + vec2(0.08, -0.12) * height + corner * size, ground, 1);
}
)";

constexpr const char* shadowFragmentSource = R"(#version 330 core
in vec2 corner;
in float dark;
out vec4 result;
void main()
{
    float inside = max(1 - dot(corner, corner), 0);
    float alpha = dark * inside * inside;
    result = vec4(vec3(0.16, 0.08, 0.28) * alpha, alpha);
}
)";

constexpr int fineSamples = 4, framesUntilFine = 4, fineRows = 256;

struct MeshTools
{
    GLuint meshProgram = 0, shadowProgram = 0, thingBuffer = 0, shadowArray = 0;
    GLuint target = 0, depth = 0; // for any texture
    int width = 0, height = 0;
};
std::unique_ptr<MeshTools> tools;

void PointToThings(size_t first)
{
    using Thing = MeshPicture::Thing;
    const auto at = [&](size_t offset) { return reinterpret_cast<const void*>(first * sizeof(Thing) + offset); };
    for (GLuint column = 0; column < 4; ++column)
        glVertexAttribPointer(4 + column, 3, GL_FLOAT, GL_FALSE, sizeof(Thing), at(offsetof(Thing, place) + column * sizeof(Vector3)));
    glVertexAttribPointer(8, 3, GL_FLOAT, GL_FALSE, sizeof(Thing), at(offsetof(Thing, radius)));
    glVertexAttribPointer(9, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Thing), at(offsetof(Thing, tint)));
    glVertexAttribPointer(10, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Thing), at(offsetof(Thing, outline)));
    for (GLuint i = 4; i <= 10; ++i)
    {
        glEnableVertexAttribArray(i);
        glVertexAttribDivisor(i, 1);
    }
}

void Start()
{
    tools = std::make_unique<MeshTools>();
    tools->meshProgram = LinkShaderProgram(meshVertexSource, meshFragmentSource);
    tools->shadowProgram = LinkShaderProgram(shadowVertexSource, shadowFragmentSource);
    glGenBuffers(1, &tools->thingBuffer);
    glGenVertexArrays(1, &tools->shadowArray);
    glGenFramebuffers(1, &tools->target);
    glGenRenderbuffers(1, &tools->depth);
}

/// From the scene to the device's cube. In the plane z = 0 the area fills the picture.
std::array<float, 16> ProjectionOf(const MeshPicture& picture)
{
    const float eye = picture.eyeDistance, nearest = -0.8f * eye, farthest = picture.floor + eye;
    const float nearDepth = 1 + nearest / eye, farDepth = 1 + farthest / eye;
    const float deep = (farDepth + nearDepth) / (farthest - nearest);
    const Vector2 middle = picture.area.Center(), half = picture.area.Size() / 2;
    return {
        1 / half.x, 0, 0, 0, 0, 1 / half.y, 0, 0, 0, 0, deep, 1 / eye, -middle.x / half.x, -middle.y / half.y, -nearDepth - deep * nearest,
        1};
}

/// Into the bound buffer, whose lowest row is this one of the picture.
void DrawThings(const MeshPicture& picture, int lowestRow)
{
    using Thing = MeshPicture::Thing;
    glViewport(0, -lowestRow, GLsizei(std::lround(float(picture.width) * picture.part)),
               GLsizei(std::lround(float(picture.height) * picture.part)));
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const std::array<float, 16> projection = ProjectionOf(picture);
    const size_t shadows = picture.shadows.size(), things = picture.things.size();
    glBindBuffer(GL_ARRAY_BUFFER, tools->thingBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr((shadows + things) * sizeof(Thing)), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(shadows * sizeof(Thing)), picture.shadows.data());
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(shadows * sizeof(Thing)), GLsizeiptr(things * sizeof(Thing)), picture.things.data());

    if (shadows > 0)
    {
        glUseProgram(tools->shadowProgram);
        glUniformMatrix4fv(glGetUniformLocation(tools->shadowProgram, "projection"), 1, GL_FALSE, projection.data());
        glUniform1f(glGetUniformLocation(tools->shadowProgram, "ground"), picture.floor);
        glBindVertexArray(tools->shadowArray);
        PointToThings(0);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(shadows));
    }

    glUseProgram(tools->meshProgram);
    glUniformMatrix4fv(glGetUniformLocation(tools->meshProgram, "projection"), 1, GL_FALSE, projection.data());
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    const auto draw = [&](const MeshPicture::Kind& kind, size_t first, size_t count)
    {
        if (count == 0) return;
        glBindBuffer(GL_ARRAY_BUFFER, tools->thingBuffer);
        PointToThings(shadows + first);
        glDrawElementsInstanced(GL_TRIANGLES, GLsizei(kind.mesh->Triangles().size()), GL_UNSIGNED_INT, nullptr, GLsizei(count));
    };
    for (const MeshPicture::Kind& kind : picture.kinds)
    {
        MeshPainter::Bind(*kind.mesh);
        draw(kind, kind.first, kind.plain);
    }
    const GLint isOutline = glGetUniformLocation(tools->meshProgram, "isOutline");
    for (const MeshPicture::Kind& kind : picture.kinds)
    {
        if (kind.outlined == 0) continue;
        MeshPainter::Bind(*kind.mesh);
        glUniform1i(isOutline, 1); // the object, grown, under the object: so no line shows inside it
        glDepthMask(GL_FALSE);
        draw(kind, kind.first + kind.plain, kind.outlined);
        glDepthMask(GL_TRUE);
        glUniform1i(isOutline, 0);
        draw(kind, kind.first + kind.plain, kind.outlined);
    }
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
}

/// With several samples for each pixel, and a stretch at a time: those of the whole picture would take more memory than all its art.
void DrawFinely(const MeshPicture& picture)
{
    const int width = picture.width, most = std::min(picture.height, fineRows);
    GLuint buffer = 0, parts[2]{};
    glGenFramebuffers(1, &buffer);
    glGenRenderbuffers(2, parts);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, parts[0]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, fineSamples, GL_RGBA8, width, most);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, parts[0]);
    glBindRenderbuffer(GL_RENDERBUFFER, parts[1]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, fineSamples, GL_DEPTH_COMPONENT24, width, most);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, parts[1]);
    for (int from = 0; from < picture.height; from += most)
    {
        const int rows = std::min(picture.height - from, most);
        glBindFramebuffer(GL_FRAMEBUFFER, buffer);
        DrawThings(picture, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, tools->target);
        glBlitFramebuffer(0, 0, width, rows, 0, from, width, from + rows, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glDeleteFramebuffers(1, &buffer);
    glDeleteRenderbuffers(2, parts);
}

}

void MeshPainter::Bind(const Mesh& mesh)
{
    if (mesh.vertexArray)
    {
        glBindVertexArray(mesh.vertexArray);
        return;
    }
    glGenVertexArrays(1, &mesh.vertexArray);
    glGenBuffers(1, &mesh.vertexBuffer);
    glGenBuffers(1, &mesh.indexBuffer);
    glBindVertexArray(mesh.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indexBuffer);
    using Vertex = MeshFile::Vertex;
    const auto& vertices = mesh.Vertices();
    const auto& triangles = mesh.Triangles();
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * 4), triangles.data(), GL_STATIC_DRAW);
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, lit)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, dark)));
    for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
}

void MeshPainter::Forget(const Mesh& mesh)
{
    if (!tools) return;
    glDeleteVertexArrays(1, &mesh.vertexArray);
    glDeleteBuffers(1, &mesh.vertexBuffer);
    glDeleteBuffers(1, &mesh.indexBuffer);
}

void MeshPainter::Stop() { tools.reset(); }

bool MeshPainter::Update(MeshPicture& picture)
{
    const auto bytesOf = [](const auto& items)
    { return std::string_view(reinterpret_cast<const char*>(items.data()), items.size() * sizeof items[0]); };
    const float view[]{picture.area.x,      picture.area.y, picture.area.width, picture.area.height,
                       picture.eyeDistance, picture.floor,  picture.part};
    uint64_t print = 0;
    for (const std::string_view bytes : {bytesOf(picture.things), bytesOf(picture.kinds), bytesOf(std::span(view))})
        print = print * 1099511628211u + std::hash<std::string_view>()(bytes);
    picture.restingFrames = print == picture.drawn ? std::min(picture.restingFrames + 1, framesUntilFine + 1) : 0;
    picture.drawn = print;
    if (picture.restingFrames == 0 || picture.restingFrames == framesUntilFine) picture.isDue = true;
    return picture.isDue;
}

void MeshPainter::Draw(MeshPicture& picture)
{
    if (!std::exchange(picture.isDue, false)) return;
    if (!tools) Start();
    const int width = picture.width, height = picture.height;
    for (GLenum i = 0; i < 4; ++i) glDisable(GL_CLIP_DISTANCE0 + i);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);

    if (!picture.surface) picture.surface = Device::DrawOn(*picture.texture, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, tools->target);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.surface, 0);
    if (picture.restingFrames > 0) DrawFinely(picture);
    else
    {
        if (tools->width != width || tools->height != height)
        {
            glBindRenderbuffer(GL_RENDERBUFFER, tools->depth);
            glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, tools->depth);
            tools->width = width;
            tools->height = height;
        }
        DrawThings(picture, 0);
    }
    for (GLenum i = 0; i < 4; ++i) glEnable(GL_CLIP_DISTANCE0 + i);
    glEnable(GL_SCISSOR_TEST);
}

}
