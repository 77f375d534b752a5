#pragma once

#include <string_view>

namespace Engine
{

/// The named layers by which cameras and hit tests choose nodes: at most 32, numbered as they are first named.
struct Layers
{
    static int Number(std::string_view name);
    static unsigned Mask(std::initializer_list<std::string_view> names);
};

}
