/*
 * Turns lines of text into materials, and keeps those asked for by name, so that all who use a
 * name share one object. Settings gather in a list of named colours, and Set also mirrors three of
 * them in plain floats that are read without a search. Mask and shader stay outside that list. A
 * change to a shared material shows wherever it is held, so a change meant for one holder needs a
 * Copy first.
 */
#include "engine/drawing/Material.h"

#include "engine/core/Words.h"

#include <sstream>

namespace Engine
{

Ref<Material> Material::Read(std::string text, const std::string& path)
{
    Ref<Material> material = Create(std::filesystem::path(path).stem().string());
    std::istringstream lines(text);
    int number = 0;
    for (std::string line; std::getline(lines, line);)
    {
        ++number;
        const std::string_view setting = Trim(line);
        if (setting.empty()) continue;
        // Without a space in the line, find gives npos: the whole line is the property and its
        // value is empty.
        const std::string property(setting.substr(0, setting.find(' ')));
        const std::string value(Trim(setting.substr(property.size())));
        // A number is tried before a colour and fills all four channels: "flash 0.5" is kept as
        // 0.5 four times. What is neither is warned of and skipped, and reading goes on.
        bool isRight = true;
        if (property == "mask") isRight = FromText(material->mask, value);
        else if (property == "shader") material->shader = value;
        else if (float one = 0; FromText(one, value)) material->Set(property, one);
        else if (Color color; (isRight = FromText(color, value))) material->Set(property, color);
        if (!isRight) Log::Warning(fmt::format("{}:{}: {} cannot be \"{}\"", path, number, property, value));
    }
    return material;
}

Ref<Material> Material::Named(std::string_view name)
{
    if (name.empty()) return nullptr;
    static std::map<std::string, Ref<Material>, std::less<>> known; // pieces change theirs often, and by name
    if (const auto found = known.find(name); found != known.end()) return found->second;
    Ref<Material> material = Resources::Load<Material>(fmt::format("materials/{}", name));
    if (!material) Log::Warning(fmt::format("there is no material {}", name));
    // A missing material is kept as null, so that neither the search nor the warning is repeated.
    return known[std::string(name)] = material;
}

Ref<Material> Material::Create(std::string name)
{
    Ref<Material> material = New<Material>();
    material->name = std::move(name);
    return material;
}

Ref<Material> Material::Copy() const { return New<Material>(*this); }

Color Material::GetColor(std::string_view property, Color otherwise) const
{
    const auto found = std::ranges::find(properties, property, &Property::name);
    return found == properties.end() ? otherwise : found->value;
}

void Material::SetOffset(std::string_view property, Vector2 offset)
{
    // A pattern not yet set counts as unshifted and repeated once: an offset of 0.5, 0 then stores
    // 0.5, 0, 1, 1.
    const Color now = GetColor(property, {0, 0, 1, 1});
    Set(property, {offset.x, offset.y, now.b, now.a});
}

void Material::SetTiling(std::string_view property, Vector2 tiling)
{
    const Color now = GetColor(property, {0, 0, 1, 1});
    Set(property, {now.r, now.g, tiling.x, tiling.y});
}

void Material::Set(std::string_view property, Color value)
{
    const auto found = std::ranges::find(properties, property, &Property::name);
    if (found == properties.end()) properties.push_back({std::string(property), value});
    else found->value = value;
    // The mirrors take the first channel only, and must follow each change of the list.
    if (property == "additive") additive = value.r;
    if (property == "saturation") saturation = value.r;
    if (property == "flash") flash = value.r;
}

}
