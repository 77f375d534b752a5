#pragma once

#include <string_view>

namespace Q7NPlatform::Json
{

struct JsonValidator
{
    /// Whether a text is worth handing to the reader: one object or one array whose own kind of brackets is balanced.
    static bool Validate(std::string_view json);
};

}
