/*
 * Gives layer names numbers from 0 to 31, so that a set of layers fits the bits of one mask;
 * asking for an unknown name, even through Mask, registers it.
 */
#include "engine/scene/Layers.h"

#include "engine/core/Log.h"

namespace Engine
{

static std::vector<std::string>& Names()
{
    static std::vector<std::string> names{"Default"};
    return names;
}

int Layers::Number(std::string_view name)
{
    auto& names = Names();
    const auto found = std::ranges::find(names, name);
    if (found != names.end()) return int(found - names.begin());
    if (names.size() == 32)
    {
        Log::Warning(fmt::format("there is no room for the layer {}", name));
        return 0;
    }
    names.emplace_back(name);
    return int(names.size()) - 1;
}

unsigned Layers::Mask(std::initializer_list<std::string_view> names)
{
    unsigned mask = 0;
    // Default and the next name registered give 1 | 2 = 3.
    for (const std::string_view name : names) mask |= 1u << Number(name);
    return mask;
}

}
