/*
 * Finds art by name in the build's index and makes sprites of its lines, or makes them straight
 * from a texture. Named asks its cache first, then the SpriteIndex, whose binary search yields a
 * line that FromIndex parses. A sprite with a file has its place in the atlas looked up whenever
 * it is asked for; one made from a texture has no file and keeps the place that Create gave it.
 */
#include "engine/drawing/Sprite.h"

#include "engine/drawing/Atlas.h"

#include <sstream>

namespace Engine
{

namespace
{

/// The build's list of sprites: a line each, sorted by the name with which it begins. It is searched as it is, so that a start takes no
/// longer with more art. "plain = Folder/plain" leads to another line.
class SpriteIndex
{
public:
    // The index is read at the first call and then kept, so the views that Find hands out stay
    // valid.
    static const SpriteIndex& Get()
    {
        static const SpriteIndex index;
        return index;
    }

    /// Empty when there is none.
    std::string_view Find(std::string_view name) const
    {
        // Only the last folder counts: "A/B/x" is looked up as "B/x", then as "x". The plain line
        // is taken only if it is a sprite itself. If it is a lead, the art lies in another folder
        // than the one asked for, and the answer is empty.
        const size_t slash = name.rfind('/');
        if (slash == name.npos)
        {
            const std::string_view line = Line(name);
            return IsLead(line) ? Line(line.substr(line.rfind(' ') + 1)) : line;
        }
        const std::string_view inFolder = Line(name.substr(name.substr(0, slash).rfind('/') + 1)), plain = Line(name.substr(slash + 1));
        return !inFolder.empty() || IsLead(plain) ? inFolder : plain;
    }

    // The folder is the last word of its line, so the space before it and the line's end after it
    // keep "BG" from matching "PlayBG".
    bool HasFolder(std::string_view folder) const { return text.find(fmt::format(" {}\n", folder)) != text.npos; }

    static std::string_view NameIn(std::string_view line) { return line.substr(0, line.find(' ')); }

private:
    SpriteIndex() : text(Resources::ReadBytes("atlas/index.txt").value_or(""))
    {
        if (text.empty()) Log::Warning("atlas/index.txt: there is no art");
    }

    static bool IsLead(std::string_view line) { return line.find(" = ") != line.npos; }

    std::string_view Line(std::string_view name) const
    {
        for (std::string_view rest = text; !rest.empty();)
        {
            // Starts at the line that holds the middle. In "a 1\nb 2\nc 3\n" the first half is "a
            // 1\nb ", so begin is 4 and the line "b 2". Without a line's end in that half, npos +
            // 1 gives 0. Each round drops at least the line it looked at, so the search ends. The
            // lines must be sorted as string_view compares.
            const size_t begin = rest.substr(0, rest.size() / 2).rfind('\n') + 1, end = std::min(rest.find('\n', begin), rest.size());
            const std::string_view line = rest.substr(begin, end - begin);
            if (NameIn(line) == name) return line;
            rest = name < NameIn(line) ? rest.substr(0, begin) : rest.substr(std::min(end + 1, rest.size()));
        }
        return {};
    }

    std::string text;
};

}

Ref<Sprite> Sprite::FromIndex(std::string_view line)
{
    Ref<Sprite> sprite = New<Sprite>();
    Border& border = sprite->border;
    std::istringstream words{std::string(line)};
    words >> sprite->name >> sprite->file >> sprite->width >> sprite->height >> sprite->pixelsPerUnit >> border.left >> border.bottom >>
        border.right >> border.top >> sprite->pivot.x >> sprite->pivot.y;
    // An empty line fails here too. The check of pixelsPerUnit comes before the division below.
    if (!words || sprite->pixelsPerUnit <= 0 || !Atlas::Fits(sprite->width, sprite->height)) return nullptr;
    // Read after the check, because a line may lack it.
    words >> sprite->folder;
    // "MainBG/bg_001" becomes "bg_001"; without a slash npos + 1 is 0 and nothing is erased.
    sprite->name.erase(0, sprite->name.find('/') + 1);
    sprite->size = Vector2(float(sprite->width), float(sprite->height)) / sprite->pixelsPerUnit;
    return sprite;
}

Ref<Sprite> Sprite::Named(std::string_view name)
{
    // Holds what each asked spelling led to, null included, so that a missing sprite is searched
    // for and warned of once.
    static std::map<std::string, Ref<Sprite>, std::less<>> known;
    if (name.empty()) return nullptr;
    if (const auto found = known.find(name); found != known.end()) return found->second;
    const std::string_view line = SpriteIndex::Get().Find(name);
    // The line bears another name than the one asked for, so the sprite is fetched by the line's
    // own. All spellings then share one object.
    if (!line.empty() && SpriteIndex::NameIn(line) != name) return known[std::string(name)] = Named(SpriteIndex::NameIn(line));
    const Ref<Sprite> sprite = FromIndex(line);
    if (line.empty()) Log::Warning(fmt::format("there is no sprite {}", name));
    else if (!sprite) Log::Warning(fmt::format("atlas/index.txt: \"{}\" is no sprite", line));
    return known[std::string(name)] = sprite;
}

bool Sprite::Exists(std::string_view name) { return !SpriteIndex::Get().Find(name).empty(); }
bool Sprite::HasFolder(std::string_view folder) { return SpriteIndex::Get().HasFolder(folder); }

void Sprite::Prepare(float dotsPerUnit) const
{
    // Dots per unit over pixels per unit are dots per pixel: 200 over 100 asks for 2.
    if (!file.empty()) Atlas::Use(*this, dotsPerUnit / pixelsPerUnit);
}

const Surface& Sprite::From() const
{
    if (!file.empty()) Atlas::Use(*this);
    return surface;
}

const Rect& Sprite::Part() const
{
    if (!file.empty()) Atlas::Use(*this);
    return part;
}

Ref<Sprite> Sprite::Create(Ref<Texture> texture, const Rect& pixels, Vector2 pivot, float pixelsPerUnit, Border border)
{
    const auto width = float(texture->Width()), height = float(texture->Height());
    Ref<Sprite> sprite = New<Sprite>();
    sprite->name = texture->Name();
    sprite->surface = {Surface::Own, 0, texture.Get()};
    // As shares of the texture: 32 x 32 pixels at 64, 0 of a 128 x 64 texture become 0.5, 0, 0.25,
    // 0.5.
    sprite->part = {pixels.x / width, pixels.y / height, pixels.width / width, pixels.height / height};
    sprite->size = pixels.Size() / pixelsPerUnit;
    sprite->pivot = pivot;
    sprite->border = border;
    sprite->pixelsPerUnit = pixelsPerUnit;
    // Last, since the lines above still use it. This Ref keeps alive what surface points to
    // without owning it.
    sprite->texture = std::move(texture);
    return sprite;
}

Ref<Sprite> Sprite::Create(Ref<Texture> texture)
{
    // Measured first, as the next line moves the texture away.
    const Rect all{0, 0, float(texture->Width()), float(texture->Height())};
    return Create(std::move(texture), all);
}

bool FromText(Border& value, std::string_view text)
{
    if (float all = 0; FromText(all, text))
    {
        value = {all, all, all, all};
        return true;
    }
    // A Rect serves only to read four numbers: "4 2 5 6" gives left 4, bottom 2, right 5, top 6.
    Rect four;
    if (!FromText(four, text)) return false;
    value = {four.x, four.y, four.width, four.height};
    return true;
}

}
