/*
 * Reads Styles.xml into three maps, of colours, styles and icons, and answers lookups by name from
 * them. The first lookup triggers the reading, and later ones use the same sheet. Elements are
 * taken from top to bottom, so a name can build only on what was read before it, and a repeated
 * name replaces the earlier entry.
 */
#include "engine/resources/Styles.h"

#include "engine/core/Log.h"
#include "engine/resources/Resources.h"

#include <pugixml.hpp>

namespace Engine
{

namespace
{

struct StyleSheet
{
    void Read(const std::string& path)
    {
        pugi::xml_document document;
        // A missing file reads as empty text, which has no root element and so ends here with a
        // warning too.
        if (const auto result = document.load_string(Resources::ReadText(path).c_str()); !result)
            return Log::Warning(fmt::format("{}: {}", path, result.description()));
        for (const pugi::xml_node element : document.document_element().children())
        {
            const std::string_view kind = element.name();
            const std::string name = element.attribute("name").value();
            bool isRight = true;
            // Fills the same maps before the next element is read, so the lines below can use the
            // palette's names.
            if (kind == "palette") Read(element.attribute("file").value());
            else if (kind == "color") isRight = ReadColors(name, element);
            else if (kind == "style") isRight = ReadStyle(name, element);
            else if (kind == "icon") icons[name] = element.attribute("sprite").value();
            if (!isRight) Log::Warning(fmt::format("{}: the {} {} names something that does not stand above it", path, kind, name));
        }
    }

    bool ReadColors(const std::string& name, pugi::xml_node element)
    {
        for (const pugi::xml_attribute attribute : element.attributes())
        {
            const std::string_view tone = attribute.name();
            if (tone == "name") continue;
            Color color;
            if (!FromText(color, attribute.value())) return false;
            // With base and shade, "purple" gives "purple", "purple.base" and "purple.shade"; with
            // value it gives "purple" alone. A tone that cannot be read ends the element, but
            // those before it stay.
            if (tone == "value" || tone == "base") colors[name] = color;
            if (tone != "value") colors[fmt::format("{}.{}", name, tone)] = color;
        }
        return true;
    }

    bool ReadStyle(const std::string& name, pugi::xml_node element)
    {
        Styles::Style style;
        if (const pugi::xml_attribute use = element.attribute("use"))
        {
            const auto used = styles.find(use.value());
            if (used == styles.end()) return false;
            // A copy, to which the style's own fields are added: Heading becomes size 34, color
            // ink, size 48, and the last size holds. Replacing Body further down does not change
            // it.
            style = used->second;
        }
        for (const pugi::xml_attribute attribute : element.attributes())
            if (const std::string field = attribute.name(); field != "name" && field != "use") style.push_back({field, attribute.value()});
        styles[name] = std::move(style);
        return true;
    }

    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, Styles::Style, std::less<>> styles;
    std::map<std::string, std::string, std::less<>> icons;
};

/// While it is read, it answers with what stands above.
const StyleSheet& TheStyleSheet()
{
    [[clang::no_destroy]] static StyleSheet sheet;
    static bool isRead = false;
    // Marked as read before the reading starts, so a lookup made during it gets the sheet as far
    // as it is filled instead of starting over.
    if (!std::exchange(isRead, true)) sheet.Read("Styles.xml");
    return sheet;
}

}

std::optional<Color> Styles::FindColor(std::string_view name)
{
    const auto& colors = TheStyleSheet().colors;
    const auto found = colors.find(name);
    return found == colors.end() ? std::nullopt : std::optional(found->second);
}

const Styles::Style* Styles::Find(std::string_view name)
{
    const auto& styles = TheStyleSheet().styles;
    const auto found = styles.find(name);
    return found == styles.end() ? nullptr : &found->second;
}

std::vector<std::string> Styles::Names()
{
    std::vector<std::string> names;
    for (const auto& [name, style] : TheStyleSheet().styles) names.push_back(name);
    return names;
}

// The result views either the sheet or the caller's own name, so that name must live as long as
// the result is used.
std::string_view Styles::SpriteOfIcon(std::string_view name)
{
    const auto& icons = TheStyleSheet().icons;
    const auto found = icons.find(name);
    return found == icons.end() ? name : found->second;
}

}
