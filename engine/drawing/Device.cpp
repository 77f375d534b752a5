/*
 * Draws what the cameras see with OpenGL, and only when the picture differs from the one shown. A
 * frame goes through DrawFrame: the cameras' lists are gathered and painted into vertices, a
 * fingerprint is taken of them, new art is loaded, and then each view is drawn with its masks
 * first. All of this shares one State, which is null until Start succeeds and after Stop. Texture
 * units are fixed: 0 for the atlas, 1 for glyphs, 2 for single textures, 3 for masks. Helpers
 * change the active unit, so code that binds or uploads has to select its unit first.
 */
#include "engine/drawing/Device.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Glyphs.h"
#include "engine/drawing/MeshPainter.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/ShaderProgram.h"
#include "engine/drawing/Texels.h"

#include <epoxy/gl.h>

namespace Engine
{

namespace
{

// A clip is a pair of planes in the Clips block. Its number comes as a byte scaled to 0 to 1, so
// clip 3 arrives as 3/255, is rounded back to 3 and uses entries 6 and 7. Each dot product runs
// from 0 to 1 across the clip, and a point outside makes one of the four distances negative. The
// varying screen keeps w, so that the fragment shader can divide for each pixel when it looks up a
// mask.
constexpr const char* vertexSource = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec4 color;
layout(location = 3) in uvec4 from;     // page, kind, masks, edge
layout(location = 4) in vec4 look;      // clip, additive, grey, flash
uniform mat4 projection;
layout(std140) uniform Clips { vec4 clips[512]; };
out vec2 uv;
out vec4 tint;
flat out uvec4 source;
flat out vec3 effects;
out vec3 screen;
void main()
{
    vec4 place = vec4(position, 1);
    gl_Position = projection * place;
    screen = gl_Position.xyw;
    uv = corner;
    tint = vec4(color.rgb * color.a, color.a);
    source = from;
    effects = look.yzw;
    int clip = int(look.x * 255 + 0.5) * 2;
    float across = dot(clips[clip], place), up = dot(clips[clip + 1], place);
    gl_ClipDistance[0] = across;
    gl_ClipDistance[1] = 1 - across;
    gl_ClipDistance[2] = up;
    gl_ClipDistance[3] = 1 - up;
}
)";

// Colours are multiplied by their alpha on the whole way, so adding light is only a matter of less alpha.
constexpr const char* fragmentSource = R"(
in vec2 uv;
in vec4 tint;
flat in uvec4 source;
flat in vec3 effects;
in vec3 screen;
uniform sampler2DArray atlas;
uniform sampler2DArray glyphs;
uniform sampler2D own;
uniform sampler2D masks;
uniform float time;
uniform vec4 spritePart;
out vec4 result;
vec2 InSprite(vec2 uv) { return (uv - spritePart.xy) / spritePart.zw; }
vec4 Shade(vec4 color, vec2 uv);
void main()
{
    vec4 color = vec4(1);
    if (source.y == 1u) color = texture(atlas, vec3(uv, source.x));
    else if (source.y == 2u)
    {
        float far = texture(glyphs, vec3(uv, source.x)).r, edge = float(source.w) / 255, soft = max(fwidth(far) * 0.7, 0.01);
        color = vec4(smoothstep(edge - soft, edge + soft, far));
    }
    else if (source.y == 3u) color = texture(own, uv);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), effects.y);
    color.rgb = mix(color.rgb, vec3(color.a), effects.z);
    color = Shade(color * tint, uv);
    if (source.z != 0u)
    {
        vec3 shape = texture(masks, screen.xy / screen.z * 0.5 + 0.5).rgb;
        for (int i = 0; i < 3; ++i)
        {
            if ((source.z >> i & 1u) != 0u) color *= shape[i];
            if ((source.z >> (i + 4) & 1u) != 0u) color *= 1 - shape[i];
        }
    }
    color.a *= 1 - effects.x;
    result = color;
}
)";

// The fragment source declares Shade but has no body for it. Link appends one: this, which changes
// nothing, or the text of a material's file.
constexpr std::string_view plainShade = "vec4 Shade(vec4 color, vec2 uv) { return color; }\n";

// A location of -1 means that the program has no such uniform; users of time and spritePart test
// for it. Copies share one program, as nothing here deletes it.
struct Shader
{
    GLuint program = 0;
    GLint projection = -1, time = -1, spritePart = -1;
};

/// A driver holds on to the textures of the last draw call until the next one, also when they have been deleted.
void DrawNothing()
{
    GLuint noVertices = 0;
    glGenVertexArrays(1, &noVertices);
    glBindVertexArray(noVertices); // a call without any does nothing, and the last may have gone with its mesh
    // The vertices are still processed, but no pixel is touched, whatever target is bound.
    glEnable(GL_RASTERIZER_DISCARD);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDisable(GL_RASTERIZER_DISCARD);
    glDeleteVertexArrays(1, &noVertices);
}

/// Textures of one size in one array, so that changing between them costs nothing.
class TextureArray
{
public:
    TextureArray(int size, int levels, GLenum format, GLenum channels) : size(size), levels(levels), format(format), channels(channels) {}

    bool Exists() const { return handle != 0; }
    // Binds to the unit that is active, so choose it before.
    void Bind() const { glBindTexture(GL_TEXTURE_2D_ARRAY, handle); }

    /// A piece of a texture, and where it lies from now on.
    struct Move
    {
        // Places are in texels of the largest level; Copy shifts them down for the smaller ones.
        Atlas::Place from, to;
        int width, height;
    };

    /// Within these textures, one after the other. None moves within one of them.
    void Copy(const std::vector<Move>& moves) const { Copy(handle, moves); }

    /// So many textures; those that remain keep what is in them.
    void Resize(int newCount)
    {
        // Without a handle the array is made even if the count is the same, so the first call
        // creates one in any case.
        if (handle && newCount == count) return;
        const GLuint former = handle;
        std::vector<Move> moves;
        for (int number = 0; number < std::min(count, newCount); ++number) moves.push_back({{number, 0, 0}, {number, 0, 0}, size, size});
        Create(newCount);
        if (!former) return;
        // Copy writes to the array that is bound, which is the new one since Create has just bound
        // it. When the count shrinks, the pages beyond it are not copied and their contents are
        // lost.
        Copy(former, moves);
        glDeleteTextures(1, &former);
        DrawNothing();
        glFinish(); // or the driver would keep it for some frames
    }

private:
    // Reads the source through a framebuffer and writes to the array bound to the active unit. The
    // texels stay on the graphics card, so nothing has to be read from the sprites again.
    void Copy(GLuint source, const std::vector<Move>& moves) const
    {
        if (moves.empty()) return;
        GLint readFrom = 0;
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &readFrom);
        GLuint buffer = 0;
        glGenFramebuffers(1, &buffer);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer);
        for (int level = 0; level < levels; ++level)
            for (int page = -1; const auto& [from, to, width, height] : moves)
            {
                // A page is attached only when it differs from the last one, so moves sorted by
                // page cost fewer changes. The variable starts at -1 on each level, because the
                // attachment names the level too.
                if (std::exchange(page, from.page) != from.page)
                    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, source, level, from.page);
                // A piece at x = 64 lies at x = 16 on level 2. Places and sizes should be
                // multiples of the smallest level's step, or the shifts round them down.
                glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, to.x >> level, to.y >> level, to.page, from.x >> level, from.y >> level,
                                    width >> level, height >> level);
            }
        // Only the binding for reading was changed, so only that one is put back; the target for
        // drawing stays as it was.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(readFrom));
        glDeleteFramebuffers(1, &buffer);
    }

    void Create(int newCount)
    {
        count = newCount;
        glGenTextures(1, &handle);
        glBindTexture(GL_TEXTURE_2D_ARRAY, handle);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, levels - 1); // first, so that a driver makes room for no others
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        // The null pointer reserves memory without filling it: the texels are undefined until Copy
        // or an upload writes them.
        for (int level = 0; level < levels; ++level)
            glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GLint(format), size >> level, size >> level, count, 0, channels, GL_UNSIGNED_BYTE,
                         nullptr);
    }

    GLuint handle = 0;
    int size, levels, count = 0;
    GLenum format, channels;
};

/// A picture beside the window's.
struct Target
{
    GLuint buffer = 0, texture = 0, depth = 0;
    int width = 0, height = 0;

    // Leaves the target bound for drawing and reading, with whatever it held before, so the caller
    // clears it. It is made anew only when the size changes. The depth flag counts only at that
    // moment, so keep to one value for each target.
    void Bind(int newWidth, int newHeight, bool hasDepth)
    {
        if (buffer && width == newWidth && height == newHeight)
        {
            glBindFramebuffer(GL_FRAMEBUFFER, buffer);
            return;
        }
        Delete();
        width = newWidth;
        height = newHeight;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glGenFramebuffers(1, &buffer);
        glBindFramebuffer(GL_FRAMEBUFFER, buffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        if (!hasDepth) return;
        glGenRenderbuffers(1, &depth);
        glBindRenderbuffer(GL_RENDERBUFFER, depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    }
    void Delete()
    {
        // OpenGL ignores the name 0, so this also works before the first Bind and for a target
        // without depth. The zeros afterwards make the next Bind create everything again, even at
        // the same size.
        glDeleteFramebuffers(1, &buffer);
        glDeleteTextures(1, &texture);
        glDeleteRenderbuffers(1, &depth);
        buffer = texture = depth = 0;
    }
};

/// What one camera sees, ready to be drawn.
struct View
{
    struct Masks
    {
        uint16_t realm = 0;
        Painter painter;
    };

    // The painters are filled from this list, so it is collected first. DrawView needs its clips
    // again later.
    DrawList list;
    Painter painter;
    std::vector<Masks> masks; // more than are in use, to keep their memory
    size_t maskCount = 0;
    std::array<float, 16> projection{};
    Rect viewport;
    Color background;
};

struct State
{
    std::map<std::string, Shader, std::less<>> shaders;
    TextureArray atlas{Atlas::PageSize, Atlas::Levels, GL_RGBA8, GL_RGBA}, glyphs{GlyphPages::PageSize, 1, GL_R8, GL_RED};
    GLuint vertexArray = 0, vertexBuffer = 0, indexBuffer = 0, clipBuffer = 0;
    // How many quads the index buffer covers; Draw enlarges it when a painter has more.
    size_t quadsIndexed = 0;
    std::vector<Target> masks; // one for each realm of a view that has some
    Target reduced; // what is drawn into at a lower resolution
    std::vector<GLuint> forgotten;
    std::vector<View> views;
    std::optional<uint64_t> shown; // the fingerprint of what the window has
    Device::Figures figures;
};

// Tested by the public calls that may come while nothing is running.
std::unique_ptr<State> state;

Shader Link(std::string_view shade)
{
    Shader shader;
    // The line directive restarts the count before the material's text, so that compile errors
    // name lines of its own file.
    shader.program = LinkShaderProgram(vertexSource, fmt::format("#version 330 core\n{}#line 1\n{}", fragmentSource, shade));
    shader.projection = glGetUniformLocation(shader.program, "projection");
    shader.time = glGetUniformLocation(shader.program, "time");
    shader.spritePart = glGetUniformLocation(shader.program, "spritePart");
    glUseProgram(shader.program);
    static constexpr const char* samplers[] = {"atlas", "glyphs", "own", "masks"};
    // A sampler's unit is stored in the program, so setting it once is enough. The order of the
    // names gives the unit, and the uploads and binds elsewhere rely on it.
    for (int unit = 0; unit < 4; ++unit) glUniform1i(glGetUniformLocation(shader.program, samplers[unit]), unit);
    glUniformBlockBinding(shader.program, glGetUniformBlockIndex(shader.program, "Clips"), 0);
    return shader;
}

const Shader& ShaderOf(const Material* material)
{
    const std::string_view name = material ? std::string_view(material->Shader()) : "";
    if (const auto found = state->shaders.find(name); found != state->shaders.end()) return found->second;
    const std::string path = fmt::format("materials/{}.glsl", name);
    // The shader starts as the fallback and is replaced only if linking succeeds. The result is
    // stored under the material's name either way, so a missing or broken file is tried and warned
    // about once, not in each frame. References handed out stay valid, because a map does not move
    // its entries when others are added.
    Shader shader = state->shaders.at("");
    const auto source = Resources::ReadBytes(path);
    if (!source) Log::Warning(fmt::format("{} is missing", path));
    else try
        {
            shader = Link(*source);
        }
        catch (const std::runtime_error& error)
        {
            Log::Warning(fmt::format("{}: {}", path, error.what()));
        }
    return state->shaders[std::string(name)] = shader;
}

void Use(const Shader& shader, const Material* material, const std::array<float, 16>& projection)
{
    glUseProgram(shader.program);
    glUniformMatrix4fv(shader.projection, 1, GL_FALSE, projection.data());
    // A float loses its fine steps as it grows, so time wraps each hour: after 3601.5 seconds the
    // shader gets 1.5.
    if (shader.time >= 0) glUniform1f(shader.time, float(std::fmod(Frame.Time, 3600)));
    if (!material) return;
    // Properties without a matching uniform are skipped. The others are sent as four floats
    // beginning at r, so the parts of a colour have to lie side by side in memory.
    for (const Material::Property& property : material->Properties())
        if (const GLint place = glGetUniformLocation(shader.program, property.name.c_str()); place >= 0)
            glUniform4fv(place, 1, &property.value.r);
}

void ForgetTextures()
{
    if (state->forgotten.empty()) return;
    glDeleteTextures(GLsizei(state->forgotten.size()), state->forgotten.data());
    state->forgotten.clear();
}

// Fills the levels of a texture that the caller has bound and given its storage: a single one on
// the active unit, or the atlas.
void Load(const Atlas::Arrival& one)
{
    const std::vector<uint32_t>* texels = &ReadTexels(*one.sprite, one.width, one.height, one.isHalved);
    std::vector<uint32_t> smaller;
    for (int level = 0; level < Atlas::Levels; ++level)
    {
        // Each level is made from the one before, so the width passed is that of the previous
        // level: for level 2 of a sprite 256 wide it is 128.
        if (level > 0) smaller = SpriteFile::Halve(*texels, size_t(one.width >> (level - 1))), texels = &smaller;
        const int width = one.width >> level, height = one.height >> level;
        if (one.own) glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, texels->data());
        else
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, one.place.x >> level, one.place.y >> level, one.place.page, width, height, 1,
                            GL_RGBA, GL_UNSIGNED_BYTE, texels->data());
    }
}

/// True when something was loaded.
bool LoadArt()
{
    ForgetTextures();
    glActiveTexture(GL_TEXTURE0);
    // Pages are added before anything is copied or loaded into them. A new array begins with the
    // default filter, hence the filter is set after this, which also takes up a changed quality
    // level.
    state->atlas.Resize(Atlas::PageCount());
    state->atlas.Bind();
    const GLint filter = Quality::CurrentLevel == Quality::Level::Low ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, filter);
    const std::vector<Atlas::Arrival> arrivals = Atlas::TakeArrivals();
    std::vector<TextureArray::Move> moves;
    // Sprites that only changed their place are copied from where they were. This comes before the
    // loading, or a new sprite could overwrite texels that a moved one still needs.
    for (const Atlas::Arrival& one : arrivals)
        if (one.former) moves.push_back({*one.former, one.place, one.width, one.height});
    state->atlas.Copy(moves);
    for (const Atlas::Arrival& one : arrivals)
    {
        if (one.former) continue;
        if (one.own)
        {
            // Bind makes the texture and leaves unit 2 active, which is why a sprite of the atlas
            // goes back to unit 0 before it is loaded. Storage for all levels has to exist before
            // Load, which only replaces texels.
            Device::Bind(*one.own);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, Atlas::Levels - 1);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
            for (int level = 0; level < Atlas::Levels; ++level)
                glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, one.width >> level, one.height >> level, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                             nullptr);
        }
        else glActiveTexture(GL_TEXTURE0);
        Load(one);
    }
    return !arrivals.empty();
}

void LoadGlyphs()
{
    glActiveTexture(GL_TEXTURE1);
    // A new array holds nothing, so each page counts as changed, also those that were sent to an
    // earlier array.
    if (!state->glyphs.Exists()) GlyphPages::ChangeAll();
    // At least one page is kept, so the sampler has a real texture even before any text is shown.
    state->glyphs.Resize(std::max(GlyphPages::Count(), 1));
    state->glyphs.Bind();
    // A texel is one byte here. With the usual alignment of 4, rows whose width is not a multiple
    // of 4 would be read askew.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    GlyphPages::ForEachChange([](int page, int fromRow, int rows, const uint8_t* texels)
    { glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, fromRow, page, GlyphPages::PageSize, rows, 1, GL_RED, GL_UNSIGNED_BYTE, texels); });
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

// Draws into the bound target with the viewport, scissor and blending that DrawView has set. The
// view supplies the projection and tells which mask belongs to which realm.
void Draw(const Painter& painter, const View& view)
{
    if (painter.Vertices().empty()) return;
    LoadGlyphs();

    const auto& vertices = painter.Vertices();
    glBindVertexArray(state->vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, state->vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Painter::Vertex)), vertices.data(), GL_STREAM_DRAW);
    // The indices are the same for every picture, so they are only rewritten when there are too
    // few, and then for twice as many quads: 5000 quads make room for 10000, 100 for 4096.
    if (const size_t quads = vertices.size() / 4; quads > state->quadsIndexed)
    {
        state->quadsIndexed = std::max<size_t>(quads * 2, 4096);
        std::vector<uint32_t> indices;
        // Quad 2 has vertices 8 to 11 and becomes the triangles 8, 9, 10 and 8, 10, 11.
        for (uint32_t i = 0; i < state->quadsIndexed; ++i)
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
        // The index buffer needs no bind, since the vertex array bound above remembers it.
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }

    const Shader* shader = nullptr;
    const Material* used = nullptr;
    for (const Painter::Batch& batch : painter.Batches())
    {
        // Without the test for a null shader, a first batch with no material would look like no
        // change and be drawn with whatever program was in use.
        if (!shader || batch.material != used)
        {
            used = batch.material;
            shader = &ShaderOf(used);
            Use(*shader, used, view.projection);
        }
        if (shader->spritePart >= 0) glUniform4fv(shader->spritePart, 1, &batch.spritePart.x);
        // The index is the link: DrawView has drawn masks[i] of the view into masks[i] of the
        // state.
        for (size_t i = 0; i < view.maskCount; ++i)
            if (view.masks[i].realm == batch.realm)
            {
                glActiveTexture(GL_TEXTURE3);
                glBindTexture(GL_TEXTURE_2D, state->masks[i].texture);
            }
        if (batch.texture) Device::Bind(*batch.texture);
        // A batch counts in quads, the call in indices and its offset in bytes: a first of 10
        // starts at byte 10 * 6 * 4 = 240.
        glDrawElements(GL_TRIANGLES, GLsizei(batch.count * 6), GL_UNSIGNED_INT, reinterpret_cast<const void*>(batch.first * 6 * 4));
        ++state->figures.drawCalls;
    }
    state->figures.quads += int(vertices.size() / 4);
}

double Now() { return Monotonic::MachineSeconds(); }

/// For a new picture. A camera with depth may come close to anything.
void Begin(Painter& painter, const Camera& camera)
{
    constexpr float most = 1e6f;
    // The limits are made so wide that nothing is left out, and the scale so high that detail is
    // not judged too low.
    if (camera.FieldOfView() > 0) return painter.Clear({-most, -most, 2 * most, 2 * most}, most);
    // Starting inside out lets the first corner replace both. All four are needed because a turned
    // camera sees a slanted rectangle, and this is the upright one around it.
    Vector2 low{most, most}, high{-most, -most};
    for (const Vector3 corner : {Vector3(0, 0), Vector3(0, 1), Vector3(1, 0), Vector3(1, 1)})
    {
        const Vector3 place = camera.ViewportToWorld(corner);
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    // The second value is pixels per unit: 1280 pixels at full resolution and a whole viewport
    // over a view 640 high give 2.
    painter.Clear({low.x, low.y, high.x - low.x, high.y - low.y},
                  Screen::Size().y * Quality::ResolutionScale() * camera.Viewport().height / camera.ViewSize().y);
}

void Gather(View& view, const Camera& camera)
{
    view.list.Collect(camera);
    Begin(view.painter, camera);
    view.painter.Paint(view.list);
    view.maskCount = 0;
    for (const DrawList::Mask& mask : view.list.Masks())
    {
        // The span is made anew for each mask, as the vector may have moved when it grew. Several
        // masks of one realm share a painter: realms 1, 1 and 2 leave two in use.
        const std::span known(view.masks.data(), view.maskCount);
        if (std::ranges::find(known, mask.realm, &View::Masks::realm) != known.end()) continue;
        if (view.maskCount == view.masks.size()) view.masks.emplace_back();
        View::Masks& masks = view.masks[view.maskCount++];
        masks.realm = mask.realm;
        Begin(masks.painter, camera);
        masks.painter.PaintMasks(view.list, mask.realm);
    }
    view.projection = camera.Projection();
    view.viewport = camera.Viewport();
    view.background = camera.Background();
}

void GatherAll()
{
    state->views.resize(Camera::All().size());
    // This may run more than once in a frame, so Gather has to start each view afresh and not add
    // to what is there. View i belongs to camera i, which keeps the order by depth.
    const auto gather = []
    {
        for (size_t i = 0; i < state->views.size(); ++i) Gather(state->views[i], *Camera::All()[i]);
    };
    gather();
    if (Atlas::IsCrowded()) Atlas::MakeRoom(gather);
}

/// Tells one frame from another by all that goes into its picture.
class Fingerprint
{
public:
    void Add(const View& view)
    {
        Mix(&view.projection);
        Mix(&view.viewport);
        Mix(&view.background);
        Mix(view.list.Clips().data(), view.list.Clips().size());
        Add(view.painter);
        for (size_t i = 0; i < view.maskCount; ++i) Add(view.masks[i].painter);
    }

    template <class T> void Mix(const T* values, size_t count = 1)
    {
        // Bytes are hashed as they lie, so a type with unset padding would make equal frames
        // differ, and a pointer counts only by its address. The multiplication makes the order
        // matter.
        const std::string_view bytes(reinterpret_cast<const char*>(values), count * sizeof(T));
        value = value * 1099511628211u + std::hash<std::string_view>()(bytes);
    }

    uint64_t value = 0;
    // Set when a texture or mesh picture has new contents, which vertices and addresses would not
    // reveal.
    bool hasOtherTexels = false;

private:
    void Add(const Painter& painter)
    {
        Mix(painter.Vertices().data(), painter.Vertices().size());
        // The operator does not stop early, so each picture is updated even when the flag is
        // already set.
        for (MeshPicture* picture : painter.Pictures()) hasOtherTexels |= MeshPainter::Update(*picture);
        for (const Painter::Batch& batch : painter.Batches())
        {
            const Shader& shader = ShaderOf(batch.material);
            const uintptr_t facts[]{batch.count, uintptr_t(batch.texture), shader.program, uintptr_t(batch.realm)};
            Mix(&facts);
            if (batch.texture && Device::HasChanged(*batch.texture)) hasOtherTexels = true;
            if (!batch.material) continue;
            // Time counts only for shaders that read it; otherwise no two frames would be equal
            // and a still picture would be redrawn each time.
            if (shader.time >= 0) Mix(&Frame.Time);
            for (const Material::Property& property : batch.material->Properties()) Mix(&property.value);
        }
    }
};

/// Into a picture of this size.
void DrawView(const View& view, int width, int height, GLuint target)
{
    for (MeshPicture* picture : view.painter.Pictures()) MeshPainter::Draw(*picture);
    const auto& clips = view.list.Clips();
    glBindBuffer(GL_UNIFORM_BUFFER, state->clipBuffer);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(clips.size() * sizeof clips[0]), clips.data());

    const Rect part = view.viewport;
    // Both edges are rounded, not the width, so that neighbours meet without a gap: halves of 101
    // pixels become 0 to 51 and 51 to 101.
    const auto left = GLint(std::lround(part.x * float(width))), bottom = GLint(std::lround(part.y * float(height)));
    const int seenWidth = int(std::lround(part.Right() * float(width))) - left,
              seenHeight = int(std::lround(part.Top() * float(height))) - bottom;
    if (seenWidth <= 0 || seenHeight <= 0) return;
    // Never shrinks, so targets made for one view are used again by the next.
    state->masks.resize(std::max(state->masks.size(), view.maskCount));
    for (size_t i = 0; i < view.maskCount; ++i)
    {
        // A mask is as large as the part of the screen seen, because the shader maps that part
        // from -1 to 1 onto the whole mask.
        state->masks[i].Bind(seenWidth, seenHeight, false);
        glViewport(0, 0, seenWidth, seenHeight);
        glScissor(0, 0, seenWidth, seenHeight);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        // The largest value wins, so overlapping shapes do not add up or weaken each other. Each
        // colour channel can hold a mask of its own. Ordinary blending is put back after each one.
        glBlendEquation(GL_MAX);
        Draw(view.masks[i].painter, view);
        glBlendEquation(GL_FUNC_ADD);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(left, bottom, seenWidth, seenHeight);
    glScissor(left, bottom, seenWidth, seenHeight);
    const Color back = view.background;
    // Multiplied by alpha like all colours here, as the blending expects.
    glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
    // Depth is cleared in any case, so things of an earlier camera cannot hide those of this one.
    // The scissor keeps both clears within the camera's part.
    glClear(back.a > 0 ? GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT : GL_DEPTH_BUFFER_BIT);
    Draw(view.painter, view);
}

/// Into the window, or into a buffer as large; not if the window has this picture already.
void DrawFrame(GLuint screen)
{
    if (!state) return;
    Atlas::BeginFrame();
    const double start = Now();
    const Vector2 size = Screen::Size();
    Fingerprint print;
    // A new window size asks for a new picture even if the cameras show the same.
    print.Mix(&size);
    GatherAll();
    for (const View& view : state->views) print.Add(view);
    const double gathered = Now();
    // This also sets the counts to zero and isDrawn to false, which is what remains if the frame
    // is skipped; Draw adds to them.
    state->figures = {.collecting = gathered - start};
    // Done before the way out below, so arrivals are taken even when the fingerprint is the same.
    const bool hasNewArt = LoadArt();
    // The new fingerprint is stored whatever the outcome. An empty one equals no value, so after
    // Invalidate the frame is drawn.
    if (std::exchange(state->shown, print.value) == print.value && !hasNewArt && !print.hasOtherTexels) return;

    const float scale = Quality::ResolutionScale();
    const int width = std::max(int(size.x * scale), 1), height = std::max(int(size.y * scale), 1);
    if (scale < 1) state->reduced.Bind(width, height, true);
    const GLuint target = scale < 1 ? state->reduced.buffer : screen;
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    // A scissor left from the last view would limit the clearing, and further down the copying, to
    // its part.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    for (const View& view : state->views) DrawView(view, width, height, target);
    if (target != screen)
    {
        glDisable(GL_SCISSOR_TEST);
        // Only the side for drawing changes; reading stays with the reduced picture, which is then
        // stretched: 360x640 to 720x1280 at a scale of a half.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen);
        glBlitFramebuffer(0, 0, width, height, 0, 0, GLint(size.x), GLint(size.y), GL_COLOR_BUFFER_BIT, GL_LINEAR);
        glBindFramebuffer(GL_FRAMEBUFFER, screen);
    }
    state->figures.isDrawn = true;
    state->figures.drawing = Now() - gathered;
}

// Reads the bound target, with the lowest row first.
Picture Read(int width, int height)
{
    Picture picture{width, height, std::vector<Color32>(size_t(width) * size_t(height))};
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

}

bool Device::Start()
{
    if (epoxy_gl_version() < 33)
    {
        Log::Error(fmt::format("OpenGL 3.3 is needed; there is {}.{}", epoxy_gl_version() / 10, epoxy_gl_version() % 10));
        return false;
    }
    state = std::make_unique<State>();
    try
    {
        // Has to be there before anything is drawn, since ShaderOf falls back on it.
        state->shaders[""] = Link(plainShade);
    }
    catch (const std::runtime_error& error)
    {
        Log::Error(error.what());
        state.reset();
        return false;
    }
    glGenVertexArrays(1, &state->vertexArray);
    glGenBuffers(1, &state->vertexBuffer);
    glGenBuffers(1, &state->indexBuffer);
    glGenBuffers(1, &state->clipBuffer);
    glBindVertexArray(state->vertexArray);
    // Bound after the vertex array, which thereby keeps it for each later draw.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state->indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, state->vertexBuffer);
    using Vertex = Painter::Vertex;
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    // Four neighbouring bytes are read from page on, and below from clip on, so their order in
    // Vertex must match the comments in the vertex shader. These stay whole numbers; the others
    // are scaled to 0 to 1.
    glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), at(offsetof(Vertex, page)));
    glVertexAttribPointer(4, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, clip)));
    for (GLuint i = 0; i < 5; ++i) glEnableVertexAttribArray(i);
    glBindBuffer(GL_UNIFORM_BUFFER, state->clipBuffer);
    // Room for the 512 vectors of the shader's block at 16 bytes each: two for each of the 256
    // clips that a byte can name.
    glBufferData(GL_UNIFORM_BUFFER, 512 * 16, nullptr, GL_DYNAMIC_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, state->clipBuffer);
    glEnable(GL_BLEND);
    // The result is the source plus what is there times one minus alpha: 0.4 over 0.5 gives 0.4
    // with an alpha of 1, but 0.9 with 0, which is how light is added.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    for (GLenum i = 0; i < 4; ++i) glEnable(GL_CLIP_DISTANCE0 + i);
    return true;
}

void Device::Stop()
{
    state.reset(); // what it made goes with the window's context
    MeshPainter::Stop();
    Atlas::Clear();
}

bool Device::IsRunning() { return state != nullptr; }
// Reads the state without a test, so call it only while the device is running.
const Device::Figures& Device::LastFrame() { return state->figures; }
void Device::Forget(unsigned texture)
{
    // The name is only noted; LoadArt deletes it at its next call. After Stop it is dropped, as
    // the texture went with the context.
    if (state) state->forgotten.push_back(texture);
}

bool Device::HasChanged(const Texture& texture) { return texture.hasChanged; }

// Makes the texture at its first use and sends its texels only when they have changed. It leaves
// unit 2 active.
void Device::Bind(const Texture& texture)
{
    glActiveTexture(GL_TEXTURE2);
    const bool isNew = !texture.handle;
    if (isNew) glGenTextures(1, &texture.handle);
    glBindTexture(GL_TEXTURE_2D, texture.handle);
    if (!std::exchange(texture.hasChanged, false)) return;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (texture.format == TextureFormat::Alpha)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, texture.width, texture.height, 0, GL_RED, GL_UNSIGNED_BYTE, texture.texels.data());
    else
    {
        // Kept between calls to save allocating it again. The texture's own texels stay
        // unmultiplied, so a later upload does not multiply twice.
        static std::vector<uint8_t> multiplied;
        multiplied = texture.texels;
        // Adding 127 rounds to the nearest: 200 with an alpha of 128 becomes 25727 / 255 = 100.
        for (size_t i = 0; i < multiplied.size(); i += 4)
            for (size_t c = i; c < i + 3; ++c) multiplied[c] = uint8_t((multiplied[c] * multiplied[i + 3] + 127) / 255);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, multiplied.data());
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    if (texture.hasMipMaps) glGenerateMipmap(GL_TEXTURE_2D);
    // The settings below stay with the texture, so they are made only once.
    if (!isNew) return;
    if (texture.format == TextureFormat::Alpha)
    {
        // The single channel is read as all four, which gives white already multiplied by its
        // alpha.
        static constexpr GLint spread[] = {GL_RED, GL_RED, GL_RED, GL_RED};
        glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, spread);
    }
    if (!texture.hasMipMaps) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.hasMipMaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

unsigned Device::DrawOn(const Texture& texture, int width, int height)
{
    // Makes the handle and its settings first; the next call then replaces the storage with an
    // empty one of this size, so earlier contents are lost.
    Bind(texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    return texture.handle;
}

void Device::Invalidate()
{
    if (state) state->shown.reset();
}

void Device::DrawChanges() { DrawFrame(0); }

void Device::Finish()
{
    if (state) glFinish();
}

Picture Device::ReadFrame()
{
    if (!state) return {};
    const int width = std::max(int(Screen::Size().x), 1), height = std::max(int(Screen::Size().y), 1);
    Target target;
    target.Bind(width, height, true);
    // Otherwise DrawFrame would find the fingerprint of the window's picture and leave the new
    // target empty.
    Invalidate();
    DrawFrame(target.buffer);
    Invalidate(); // the window is not shown this one
    glBindFramebuffer(GL_FRAMEBUFFER, target.buffer);
    Picture picture = Read(width, height);
    target.Delete();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    for (Color32& pixel : picture.pixels) pixel.a = 255;
    return picture;
}

Picture Device::Shoot(Camera& camera, int width, int height)
{
    if (!state) return {};
    const Rect viewport = camera.Viewport();
    // The camera and the screen are changed for the time of the shot, because Gather and the
    // projection read them, and are put back below.
    camera.SetViewport({0, 0, 1, 1});
    const Vector2 screen = Screen::Size();
    const Rect safeArea = Screen::SafeArea();
    Screen::SetSize({float(width), float(height)});
    Target target;
    target.Bind(width, height, true);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    Guard([&]
    {
        // A view of its own leaves those of the running frame as they are.
        View view;
        Gather(view, camera);
        // In a frame the fingerprint does this; here none is taken, so it is done by hand before
        // drawing.
        for (MeshPicture* picture : view.painter.Pictures()) MeshPainter::Update(*picture);
        LoadArt();
        DrawView(view, width, height, target.buffer);
    });
    Invalidate(); // it may have taken up changes that the window has not seen
    Picture picture = Read(width, height);
    target.Delete();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    Screen::SetSize(screen);
    // Has to follow SetSize, which clears the safe area.
    Screen::SetSafeArea(safeArea);
    camera.SetViewport(viewport);
    for (Color32& pixel : picture.pixels) pixel = WithAlphaTakenOut(pixel);
    return picture;
}

Picture Camera::Shoot(int width, int height) { return Device::Shoot(*this, width, height); }

// Hooks the drawing into each frame at program start. Until Device::Start has succeeded, DrawFrame
// finds no state and returns.
static const AtStart install(StartStage::Earliest, [] { Program::At(FrameStage::Drawing, Device::DrawChanges); });

}
