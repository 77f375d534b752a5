/*
 * Draws a mesh picture into its texture, redrawing only the pixels where something has changed.
 * Update comes first: it compares fingerprints of the things and shadows with those of the time
 * before, and collects the rectangles that differ. Draw then goes through the picture in
 * horizontal strips, renders the changed part of each into a shared multisampled buffer, and
 * copies it into the texture. The device objects are made at the first Draw and shared by all
 * pictures; each mesh gets its own buffers when it is first bound.
 */
#include "engine/drawing/MeshPainter.h"

#include "engine/drawing/Device.h"
#include "engine/drawing/ShaderProgram.h"

#include <epoxy/gl.h>

namespace Engine
{

namespace
{

// Attributes 0 to 3 come for each vertex from Bind, those from 4 on for each thing from
// PointToThings; the locations must agree with both. An outline is the same mesh pushed outwards
// along its normals. The side away from the viewer darkens by itself: with nothing on the thing,
// covered goes from 0 at its middle to 0.3 one radius deeper.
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
out float covered;
void main()
{
    vec3 seen = place * vec4(position, 1);
    side = mat3(place) * normal;
    if (isOutline) seen += normalize(side) * facts.y;
    gl_Position = projection * vec4(seen, 1);
    light = lit;
    shade = dark;
    float low = clamp((seen.z - place[3].z) / facts.x, 0, 1);
    covered = min(facts.z * 0.85 + low * 0.3, 1);
    colour = isOutline ? outline.rgb : tint.rgb;
}
)";

/// The house's lamp hangs above on the left. Folds, and what lies below others, go towards the thing's own deep tone: so yellow becomes
/// golden there, and not brown, and nothing turns grey.
constexpr const char* meshFragmentSource = R"(#version 330 core
in vec3 side;
in vec4 light, shade;
in vec3 colour;
in float covered;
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
    c = mix(shade.rgb, c, shade.a);
    float edge = 1 + min(n.z, 0);
    c = mix(c, light.rgb * 0.5 + 0.5, edge * edge * edge * (0.2 + 0.3 * facing));
    float glare = max(dot(n, glance), 0);
    glare *= glare; glare *= glare; glare *= glare; glare *= glare;
    float spot = glare * glare; spot *= spot;
    c += light.a * (0.16 * glare + 0.75 * spot) * shade.a;
    c = mix(c, shade.rgb * 0.7, covered * 0.75);
    result = vec4(c * colour, 1);
}
)";

/// As long and as wide as the thing lies there. Shadows that meet are one: they don't add up.
constexpr const char* shadowVertexSource = R"(#version 330 core
layout(location = 4) in mat4x3 place;
layout(location = 8) in vec3 facts;
layout(location = 11) in vec3 size;
uniform mat4 projection;
uniform float ground;
out vec2 corner;
out float dark;
void main()
{
    corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2 - 1;
    mat3x2 axes = mat3x2(place[0].xy * size.x, place[1].xy * size.y, place[2].xy * size.z) / 2;
    mat2 spread = axes * transpose(axes);
    float across = sqrt(spread[0][0]), skew = spread[0][1] / across, up = sqrt(max(spread[1][1] - skew * skew, 0));
    float height = ground - place[3].z;
    dark = 0.42 * clamp(1 - height / (facts.x * 6), 0, 1);
    vec2 reach = mat2(across, skew, 0, up) * corner * 1.25 + corner * height * 0.1;
    gl_Position = projection * vec4(place[3].xy + vec2(0.08, -0.12) * height + reach, ground, 1);
}
)";

// Fades to nothing at the rim of the ellipse, so the quad's corners stay empty, and is at its full
// strength where the squared distance from the middle is 0.2 or less. The colour is already
// multiplied by alpha, which the blending by maximum needs, as it ignores blend factors.
constexpr const char* shadowFragmentSource = R"(#version 330 core
in vec2 corner;
in float dark;
out vec4 result;
void main()
{
    float alpha = dark * smoothstep(0, 0.8, 1 - dot(corner, corner));
    result = vec4(vec3(0.5, 0.2, 0.24) * alpha, alpha);
}
)";

constexpr int samples = 4; // for each pixel
constexpr int stripSize = 1 << 18; // in pixels; the samples of a whole picture would take more memory than all its art
constexpr int highestStrip = 4096; // as high as a picture can be; devices refuse much more

// The strip is the multisampled buffer that is drawn into, with its colours and depths; the target
// is the framebuffer to which a picture's texture is attached for the copy.
struct MeshTools
{
    GLuint meshProgram = 0, shadowProgram = 0, thingBuffer = 0, shadowArray = 0;
    GLuint target = 0; // for any texture
    GLuint strip = 0, colors = 0, depths = 0;
    int stripWidth = 0, stripHeight = 0;
};
// Null until the first Draw and again after Stop; Forget goes by this.
std::unique_ptr<MeshTools> tools;

// Makes the attributes of the bound vertex array read from the thing at index first onwards. The
// start is put into the pointers because OpenGL 3.3 has no instanced draw that takes a first
// instance. The thing buffer must be bound as the array buffer when this is called.
void PointToThings(size_t first)
{
    using Thing = MeshPicture::Thing;
    const auto at = [&](size_t offset) { return reinterpret_cast<const void*>(first * sizeof(Thing) + offset); };
    // A matrix attribute takes one location for each column, here 4 to 7; the last column is the
    // origin.
    for (GLuint column = 0; column < 4; ++column)
        glVertexAttribPointer(4 + column, 3, GL_FLOAT, GL_FALSE, sizeof(Thing), at(offsetof(Thing, place) + column * sizeof(Vector3)));
    // Reads radius, outlineWidth and covered as one vector, so these fields must stay next to each
    // other in this order.
    glVertexAttribPointer(8, 3, GL_FLOAT, GL_FALSE, sizeof(Thing), at(offsetof(Thing, radius)));
    glVertexAttribPointer(9, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Thing), at(offsetof(Thing, tint)));
    glVertexAttribPointer(10, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Thing), at(offsetof(Thing, outline)));
    glVertexAttribPointer(11, 3, GL_FLOAT, GL_FALSE, sizeof(Thing), at(offsetof(Thing, size)));
    for (GLuint i = 4; i <= 11; ++i)
    {
        glEnableVertexAttribArray(i);
        // One step for each instance instead of each vertex.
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
    glGenFramebuffers(1, &tools->strip);
    glGenRenderbuffers(1, &tools->colors);
    glGenRenderbuffers(1, &tools->depths);
}

/// From the scene to the device's cube. In the plane z = 0 the area fills the picture.
std::array<float, 16> ProjectionOf(const MeshPicture& picture)
{
    // The divisor for perspective is w = 1 + z / eye: 1 in the plane z = 0, 1.25 at z = 600 with
    // the eye at 2400, and 0 at the eye itself. The near plane therefore stands before the eye,
    // where w is 0.2.
    const float eye = picture.eyeDistance, nearest = -0.8f * eye, farthest = picture.floor + eye;
    const float nearDepth = 1 + nearest / eye, farDepth = 1 + farthest / eye;
    // Chosen so that depth divided by w gives -1 at the nearest z and 1 at the farthest.
    const float deep = (farDepth + nearDepth) / (farthest - nearest);
    const Vector2 middle = picture.area.Center(), half = picture.area.Size() / 2;
    return {
        1 / half.x, 0, 0, 0, 0, 1 / half.y, 0, 0, 0, 0, deep, 1 / eye, -middle.x / half.x, -middle.y / half.y, -nearDepth - deep * nearest,
        1};
}

/// The pixels on which a ball may be seen.
Rect PlaceOf(const MeshPicture& picture, Vector3 at, float radius)
{
    // Projects a box around the ball at its nearest and its farthest depth and takes the bounds of
    // both, since off the middle either of them can reach further out on a side.
    const Vector2 half = picture.area.Size() / 2, way = Vector2(at) - picture.area.Center();
    float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
    for (const float depth : {at.z - radius, at.z + radius})
    {
        // A fifth of the eye's distance is where ProjectionOf has its near plane, so nothing is
        // scaled by more than 5.
        const float scale = picture.eyeDistance / std::max(picture.eyeDistance + depth, picture.eyeDistance / 5);
        left = std::min(left, (way.x - radius) * scale + half.x);
        bottom = std::min(bottom, (way.y - radius) * scale + half.y);
        right = std::max(right, (way.x + radius) * scale + half.x);
        top = std::max(top, (way.y + radius) * scale + half.y);
    }
    // From the scene's units to the pixels in use, counted from the lower left corner, with one
    // pixel to spare on each side.
    const float across = float(picture.width) * picture.part / picture.area.width,
                up = float(picture.height) * picture.part / picture.area.height;
    return {left * across - 1, bottom * up - 1, (right - left) * across + 2, (top - bottom) * up + 2};
}

Rect PlaceOf(const MeshPicture& picture, const MeshPicture::Thing& thing)
{
    return PlaceOf(picture, thing.place.origin, thing.radius + thing.outlineWidth);
}

/// As shadowVertexSource has it.
Rect ShadowOf(const MeshPicture& picture, const MeshPicture::Thing& thing)
{
    // The factors repeat those of the shader and must change with them, or parts of a moved shadow
    // would be left standing. With radius 50 and height 200 the shadow moves by 16 and -24 and
    // fits into a ball of 50 * 1.25 + 20 = 82.5. Below the floor the height is negative, hence the
    // absolute value.
    const Vector3 at = thing.place.origin;
    const float height = picture.floor - at.z;
    return PlaceOf(picture, {at.x + 0.08f * height, at.y - 0.12f * height, picture.floor}, std::abs(thing.radius * 1.25f + height * 0.1f));
}

/// Those of a picture's things that may be seen on some of its pixels.
struct Seen
{
    std::vector<MeshPicture::Thing> things; // the shadows first
    std::vector<MeshPicture::Kind> kinds;
    size_t shadows = 0;

    void Find(const MeshPicture& picture, const Rect& pixels)
    {
        things.clear();
        kinds.clear();
        for (const MeshPicture::Thing& thing : picture.shadows)
            if (ShadowOf(picture, thing).Overlaps(pixels)) things.push_back(thing);
        shadows = things.size();
        for (const MeshPicture::Kind& kind : picture.kinds)
        {
            // Indices of a found kind count in the new list, not in the picture's. Going through
            // the old run in order keeps the plain things before the outlined ones, as drawing
            // expects.
            MeshPicture::Kind found{kind.mesh, things.size(), 0, 0};
            for (size_t i = kind.first; i < kind.first + kind.plain + kind.outlined; ++i)
            {
                if (!PlaceOf(picture, picture.things[i]).Overlaps(pixels)) continue;
                things.push_back(picture.things[i]);
                ++(i < kind.first + kind.plain ? found.plain : found.outlined);
            }
            if (things.size() > found.first) kinds.push_back(found);
        }
    }
};

/// These pixels, into the lower left corner of the bound buffer.
void DrawThings(const MeshPicture& picture, const Rect& pixels)
{
    // Static only to keep its memory from one strip to the next; Find empties it first.
    static Seen seen;
    seen.Find(picture, pixels);
    // The viewport has the size of the whole picture and is shifted, so that the pixel at
    // pixels.x, pixels.y lands in the corner of the strip. The projection stays the same for each
    // strip.
    glViewport(-GLint(pixels.x), -GLint(pixels.y), GLsizei(std::lround(float(picture.width) * picture.part)),
               GLsizei(std::lround(float(picture.height) * picture.part)));
    // Keeps the clear and the drawing within the wanted pixels. It takes effect only with the
    // scissor test on, which Draw switches back on after each copy.
    glScissor(0, 0, GLsizei(pixels.width), GLsizei(pixels.height));
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const std::array<float, 16> projection = ProjectionOf(picture);
    glBindBuffer(GL_ARRAY_BUFFER, tools->thingBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(seen.things.size() * sizeof(MeshPicture::Thing)), seen.things.data(), GL_STREAM_DRAW);

    // Shadows come first and without a depth test, so that the meshes are painted over them.
    if (seen.shadows > 0)
    {
        glUseProgram(tools->shadowProgram);
        glUniformMatrix4fv(glGetUniformLocation(tools->shadowProgram, "projection"), 1, GL_FALSE, projection.data());
        glUniform1f(glGetUniformLocation(tools->shadowProgram, "ground"), picture.floor);
        glBindVertexArray(tools->shadowArray);
        PointToThings(0);
        // Where shadows overlap the stronger one stays, and a heap doesn't turn black below. The
        // equation must be set back for whatever is blended afterwards.
        glBlendEquation(GL_MAX);
        // No vertex buffer is needed: the shader makes the four corners from gl_VertexID 0 to 3,
        // from -1, -1 to 1, 1.
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(seen.shadows));
        glBlendEquation(GL_FUNC_ADD);
    }

    glUseProgram(tools->meshProgram);
    glUniformMatrix4fv(glGetUniformLocation(tools->meshProgram, "projection"), 1, GL_FALSE, projection.data());
    // Meshes are opaque and replace what is there, alpha included.
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    const auto draw = [&](const MeshPicture::Kind& kind, size_t first, size_t count)
    {
        if (count == 0) return;
        // Bind leaves the mesh's own vertex buffer bound when it has just made it, and
        // PointToThings would then read things out of vertices.
        glBindBuffer(GL_ARRAY_BUFFER, tools->thingBuffer);
        PointToThings(first);
        const MeshFile& file = kind.mesh->File();
        const bool isCoarse = picture.part < 1 && !file.fewTriangles.empty(); // what code has made has only the one shape
        // Both shapes share one index buffer, the coarse one behind the full one. The offset is in
        // bytes, 4 for each index.
        glDrawElementsInstanced(GL_TRIANGLES, GLsizei(isCoarse ? file.fewTriangles.size() : file.triangles.size()), GL_UNSIGNED_INT,
                                reinterpret_cast<const void*>(isCoarse ? file.triangles.size() * 4 : 0), GLsizei(count));
    };
    // Plain things of all kinds go before any outline. Outlines write no depth, so a plain thing
    // drawn later would paint over an outline that lies in front of it.
    for (const MeshPicture::Kind& kind : seen.kinds)
    {
        MeshPainter::Bind(*kind.mesh);
        draw(kind, kind.first, kind.plain);
    }
    const GLint isOutline = glGetUniformLocation(tools->meshProgram, "isOutline");
    for (const MeshPicture::Kind& kind : seen.kinds)
    {
        if (kind.outlined == 0) continue;
        MeshPainter::Bind(*kind.mesh);
        glUniform1i(isOutline, 1); // the object, grown, under the object: so no line shows inside it
        // With depth written, the grown shape would hide the object drawn after it, being nearer
        // to the eye.
        glDepthMask(GL_FALSE);
        draw(kind, kind.first + kind.plain, kind.outlined);
        // Needed by the object itself, and by the next glClear, which leaves depth alone while the
        // mask is off.
        glDepthMask(GL_TRUE);
        glUniform1i(isOutline, 0);
        draw(kind, kind.first + kind.plain, kind.outlined);
    }
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
}

/// For a picture so wide.
void MakeStrip(int width)
{
    // The height follows from the width, so comparing the width is enough. A picture that turns
    // coarser has another width and gets new storage.
    if (tools->stripWidth == width) return;
    tools->stripWidth = width;
    // A width of 1024 gives strips of 256 rows; a width of 60 would give 4369 and is held to 4096.
    // The width must not be 0.
    tools->stripHeight = std::min(stripSize / width, highestStrip);
    glBindFramebuffer(GL_FRAMEBUFFER, tools->strip);
    const auto make = [](GLuint buffer, GLenum format, GLenum use)
    {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, tools->stripWidth, tools->stripHeight);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, use, GL_RENDERBUFFER, buffer);
    };
    make(tools->colors, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    make(tools->depths, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

/// Whole pixels around the parts of these that lie within bounds; empty when there are none.
Rect Around(const std::vector<Rect>& places, const Rect& bounds)
{
    // Starts inside out, so that with no place in bounds the differences are negative and the
    // result is empty. Otherwise it is one rectangle around all of them, including what lies
    // between: from 10.4 to 20.2 becomes 10 to 21.
    float left = bounds.Right(), bottom = bounds.Top(), right = bounds.x, top = bounds.y;
    for (const Rect& place : places)
    {
        if (!place.Overlaps(bounds)) continue;
        left = std::min(left, std::max(std::floor(place.x), bounds.x));
        bottom = std::min(bottom, std::max(std::floor(place.y), bounds.y));
        right = std::max(right, std::min(std::ceil(place.Right()), bounds.Right()));
        top = std::max(top, std::min(std::ceil(place.Top()), bounds.Top()));
    }
    return {left, bottom, std::max(right - left, 0.f), std::max(top - bottom, 0.f)};
}

// Hashes the raw bytes, so it suits types without padding, whose leftover bytes would make equal
// values differ.
template <class T> uint64_t PrintOf(const T* values, size_t count = 1)
{
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(values), count * sizeof(T)});
}

}

// Leaves the mesh's vertex array bound, and at the first call makes its buffers and fills them.
// The numbers are mutable members, so a const mesh can be uploaded when it is first needed.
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
    // The vertex array remembers this binding, as it is bound itself by now; later calls need only
    // bind the array.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indexBuffer);
    using Vertex = MeshFile::Vertex;
    // The names go by the order of MeshFile's fields, not by what those are called.
    const auto& [vertices, triangles, fewTriangles, pieces] = mesh.File();
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
    // Room for both shapes first, then each is copied into its part.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr((triangles.size() + fewTriangles.size()) * 4), nullptr, GL_STATIC_DRAW);
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, 0, GLsizeiptr(triangles.size() * 4), triangles.data());
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(triangles.size() * 4), GLsizeiptr(fewTriangles.size() * 4), fewTriangles.data());
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, lit)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, dark)));
    for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
}

// Called by a mesh's destructor. Without tools it makes no device calls, so a mesh may outlive
// Stop. The numbers in the mesh are not reset, so the mesh must not be drawn afterwards.
void MeshPainter::Forget(const Mesh& mesh)
{
    if (!tools) return;
    glDeleteVertexArrays(1, &mesh.vertexArray);
    glDeleteBuffers(1, &mesh.vertexBuffer);
    glDeleteBuffers(1, &mesh.indexBuffer);
}

void MeshPainter::Stop() { tools.reset(); }

// Fills picture.changed and tells whether Draw has anything to do. Rectangles are added to those
// not drawn yet, and only Draw removes them.
bool MeshPainter::Update(MeshPicture& picture)
{
    std::swap(picture.marks, picture.marksBefore);
    picture.marks.clear();
    // A thing's print covers all its fields and its mesh, so another tint or more weight on it
    // counts as a change just as a move does.
    for (const MeshPicture::Kind& kind : picture.kinds)
        for (size_t i = kind.first; i < kind.first + kind.plain + kind.outlined; ++i)
            picture.marks.push_back({PrintOf(&picture.things[i]) ^ PrintOf(&kind.mesh), PlaceOf(picture, picture.things[i])});
    for (const MeshPicture::Thing& thing : picture.shadows)
    {
        const Rect place = ShadowOf(picture, thing);
        picture.marks.push_back({PrintOf(&place), place});
    }
    // Sorted by print, both lists can be compared in one pass, whatever order the things came in.
    std::ranges::sort(picture.marks, {}, &MeshPicture::Mark::print);

    const float facts[]{picture.area.x,      picture.area.y, picture.area.width, picture.area.height,
                        picture.eyeDistance, picture.floor,  picture.part};
    // Another area, eye, floor or coarseness shifts everything, so the whole picture is drawn anew
    // instead of comparing marks.
    if (const uint64_t view = PrintOf(facts, std::size(facts)); std::exchange(picture.view, view) != view)
        picture.changed = {{0, 0, float(picture.width), float(picture.height)}};
    else // whatever was there and is not, or the other way round
    {
        // Walks both lists like a merge. With prints 3, 5, 8 before and 3, 6, 8 now, 5 adds the
        // place that was left and 6 the new one, so a thing that moved is wiped away there and
        // drawn here. Equal prints pair off one by one.
        auto now = picture.marks.begin(), before = picture.marksBefore.begin();
        while (now != picture.marks.end() || before != picture.marksBefore.end())
        {
            const bool isNew = before == picture.marksBefore.end() || (now != picture.marks.end() && now->print < before->print);
            if (!isNew && now != picture.marks.end() && now->print == before->print) ++now, ++before;
            else picture.changed.push_back((isNew ? now++ : before++)->place);
        }
    }
    return !picture.changed.empty();
}

// Expects Update to have run and the picture's texture, width and height to be set. It changes the
// bound framebuffer, viewport and scissor, so whoever draws next sets their own.
void MeshPainter::Draw(MeshPicture& picture)
{
    // The texture still holds the last picture, which is right as it is.
    if (picture.changed.empty()) return;
    if (!tools) Start();
    // These shaders write no clip distances, and with the planes on the result would be undefined.
    // They are on again at the end, as the caller has them.
    for (GLenum i = 0; i < 4; ++i) glDisable(GL_CLIP_DISTANCE0 + i);
    glClearColor(0, 0, 0, 0);
    // The texture is made once in full size. A coarser picture fills only its lower left corner.
    if (!picture.surface) picture.surface = Device::DrawOn(*picture.texture, picture.width, picture.height);
    const float width = std::ceil(float(picture.width) * picture.part), height = std::ceil(float(picture.height) * picture.part);
    MakeStrip(int(width));
    // With 600 rows and strips of 256 the passes start at 0, 256 and 512, and the last has 88
    // rows. Strips without a change cost no drawing.
    for (float from = 0; from < height; from += float(tools->stripHeight))
    {
        const Rect pixels = Around(picture.changed, {0, from, width, std::min(height - from, float(tools->stripHeight))});
        if (pixels.width <= 0) continue;
        glBindFramebuffer(GL_FRAMEBUFFER, tools->strip);
        DrawThings(picture, pixels);
        // Only the draw side changes; the strip stays bound for reading, and the copy takes from
        // it.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, tools->target);
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.surface, 0);
        // A blit obeys the scissor too, which still lies around the strip's corner and would cut
        // off the copy.
        glDisable(GL_SCISSOR_TEST);
        // Copying from a multisampled buffer merges the samples of each pixel, which requires both
        // rectangles to have the same size.
        glBlitFramebuffer(0, 0, GLint(pixels.width), GLint(pixels.height), GLint(pixels.x), GLint(pixels.y), GLint(pixels.Right()),
                          GLint(pixels.Top()), GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glEnable(GL_SCISSOR_TEST);
    }
    // Otherwise the same places would be drawn again the next time.
    picture.changed.clear();
    for (GLenum i = 0; i < 4; ++i) glEnable(GL_CLIP_DISTANCE0 + i);
}

}
