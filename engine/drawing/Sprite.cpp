#include "engine/drawing/Sprite.h"

#include "engine/drawing/Atlas.h"

#include <cstring>
#include <sstream>
#include <zlib.h>

namespace Engine
{

struct Atlas::Shelf
{
    std::map<std::string, Ref<Sprite>, std::less<>> sprites;
    std::set<std::string, std::less<>> missing;
    int pages = 0;
};

Atlas::Shelf& Atlas::Content()
{
    static Shelf shelf = []
    {
        Shelf made;
        std::istringstream index(Resources::ReadBytes("atlas/index.txt").value_or(""));
        if (index.peek() == EOF) Log::Warning("atlas/index.txt: there is no art");
        for (std::string line; std::getline(index, line);)
        {
            std::istringstream words(line);
            std::string name;
            int page = 0;
            float x = 0, y = 0, width = 0, height = 0, density = 1;
            Border border;
            Vector2 pivot;
            words >> name >> page >> x >> y >> width >> height >> density >> border.left >> border.bottom >> border.right >> border.top >>
                pivot.x >> pivot.y;
            if (!words || page < 0 || page >= MostPages || density <= 0)
            {
                Log::Warning(fmt::format("atlas/index.txt: \"{}\" is no sprite", line));
                continue;
            }
            const Ref<Sprite> sprite = New<Sprite>();
            sprite->name = name;
            sprite->surface = {Surface::Atlas, uint8_t(page)};
            constexpr float size = PageSize;
            sprite->part = {x / size, (y + height) / size, width / size, -height / size}; // pages have their rows from the top
            sprite->size = Vector2(width, height) / density;
            sprite->pixelsPerUnit = density;
            sprite->border = border;
            sprite->pivot = pivot;
            made.sprites[name] = sprite;
            made.pages = std::max(made.pages, page + 1);
        }
        return made;
    }();
    return shelf;
}

int Atlas::PageCount() { return Content().pages; }
std::string Atlas::PagePath(int number) { return fmt::format("atlas/{}.page", number); }

Atlas::Page Atlas::Unpack(const std::string& path, const std::optional<std::string>& bytes)
{
    if (!bytes) throw std::runtime_error(fmt::format("{} is missing", path));
    uint32_t head[2]{};
    if (bytes->size() > sizeof head) std::memcpy(head, bytes->data(), sizeof head);
    Page page;
    if (head[0] == PageSize && head[1] > 0 && head[1] <= PageSize && head[1] % 4 == 0)
    {
        page.height = int(head[1]);
        size_t size = 0;
        for (int level = 0; level < Levels; ++level) size += size_t(PageSize >> level) * size_t(page.height >> level) * 4;
        page.texels.resize(size);
        uLongf length = size;
        if (uncompress(reinterpret_cast<Bytef*>(page.texels.data()), &length, reinterpret_cast<const Bytef*>(bytes->data() + sizeof head),
                       bytes->size() - sizeof head) == Z_OK &&
            length == size)
            return page;
    }
    throw std::runtime_error(fmt::format("{} is damaged", path));
}

Ref<Sprite> Sprite::Named(std::string_view name)
{
    Atlas::Shelf& shelf = Atlas::Content();
    if (const auto found = shelf.sprites.find(name); found != shelf.sprites.end()) return found->second;
    if (!name.empty() && shelf.missing.emplace(name).second) Log::Warning(fmt::format("there is no sprite {}", name));
    return nullptr;
}

bool Sprite::Exists(std::string_view name) { return Atlas::Content().sprites.contains(name); }

std::vector<std::string> Sprite::Names()
{
    std::vector<std::string> names;
    for (const auto& entry : Atlas::Content().sprites) names.push_back(entry.first);
    return names;
}

Ref<Sprite> Sprite::Create(Ref<Texture> texture, const Rect& pixels, Vector2 pivot, float pixelsPerUnit, Border border)
{
    const auto width = float(texture->Width()), height = float(texture->Height());
    Ref<Sprite> sprite = New<Sprite>();
    sprite->name = texture->Name();
    sprite->surface = {Surface::Own, 0, texture.Get()};
    sprite->part = {pixels.x / width, pixels.y / height, pixels.width / width, pixels.height / height};
    sprite->size = pixels.Size() / pixelsPerUnit;
    sprite->pivot = pivot;
    sprite->border = border;
    sprite->pixelsPerUnit = pixelsPerUnit;
    sprite->texture = std::move(texture);
    return sprite;
}

Ref<Sprite> Sprite::Create(Ref<Texture> texture)
{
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
    Rect four;
    if (!FromText(four, text)) return false;
    value = {four.x, four.y, four.width, four.height};
    return true;
}

}
