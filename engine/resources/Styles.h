#pragma once

#include "engine/core/Vector.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine
{

/// What assets/Styles.xml gives a name, so that a change of look is made in one place:
///
///     <palette file="art/looks/Palette.xml"/>                   the art's colours: "purple", "purple.shade"
///     <color name="ink" value="#6b4a68"/>                       stands wherever a colour does
///     <style name="Body" size="34" color="ink"/>                fields of a Text: <Text style="Body"/>, or <style=Body> inside one
///     <style name="Heading" use="Body" size="48"/>              builds on one above it
///     <icon name="4" sprite="Coin"/>                            another name for <sprite=Coin>
struct Styles
{
    struct Setting
    {
        std::string field, value;
    };
    using Style = std::vector<Setting>; // a later one holds over an earlier one

    static std::optional<Color> FindColor(std::string_view name);
    static const Style* Find(std::string_view name); // null when there is none
    static std::vector<std::string> Names();
    static std::string_view SpriteOfIcon(std::string_view name); // the name itself when no icon has it
};

}
