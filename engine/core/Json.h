#pragma once

#include <boost/json.hpp>

#include <string>
#include <string_view>

namespace Engine
{

/// JSON as the program holds it. Members keep the order in which they were written.
using Json = boost::json::value;
using JsonObject = boost::json::object;
using JsonArray = boost::json::array;

/// A text that is no JSON, or holds other things than its reader expects; says where.
struct JsonError : std::runtime_error
{
    explicit JsonError(const std::string& text, bool isMisshapen = false) : std::runtime_error(text), isMisshapen(isMisshapen) {}

    bool isMisshapen; // it breaks off, or has a list in place of an object and the like; no single value is at fault
};

/// Throws JsonError with line and column. Comments and trailing commas are allowed, as people write them.
Json ParseJson(std::string_view text);

/// Numbers are written as short as they can be read back; with an indent, a member a line.
std::string WriteJson(const Json& json, int indent = 0);

/// A float as the double that people would write for it: 0.1, not 0.10000000149.
double ShortDouble(float value);

/// The member, or null when there is none or the value is no object.
const Json& Member(const Json& json, std::string_view name);

}
