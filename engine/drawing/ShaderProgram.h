#pragma once

#include <string_view>

namespace Engine
{

/// A program of the device from its two sources. Throws std::runtime_error with what the driver says against them.
unsigned LinkShaderProgram(std::string_view vertexSource, std::string_view fragmentSource);

}
