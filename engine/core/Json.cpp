#include "engine/core/Json.h"

#include "engine/core/Words.h"

#include <charconv>

namespace Engine
{

Json ParseJson(std::string_view text)
{
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    boost::json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = true;
    options.max_depth = 200;
    boost::json::stream_parser parser({}, options);
    boost::system::error_code error;
    const size_t read = std::min(parser.write_some(text, error), text.size()); // at an end within a comment it tells any number
    if (!error && !IsBlank(text.substr(read))) error = boost::json::error::extra_data;
    if (!error) parser.finish(error);
    if (!error) return parser.release();

    const std::string_view before = text.substr(0, read);
    throw JsonError(fmt::format("line {}, column {}: {}", std::ranges::count(before, '\n') + 1,
                                before.size() - (before.rfind('\n') + 1) + 1, error.message()),
                    error == boost::json::error::incomplete);
}

static void WriteNumber(std::string& out, double number)
{
    if (!std::isfinite(number))
    {
        out += "null";
        return;
    }
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, number).ptr;
    out.append(text, end);
    if (std::find_if(text, end, [](char c) { return c == '.' || c == 'e'; }) == end) out += ".0";
}

static void Write(std::string& out, const Json& json, int indent, int depth)
{
    const auto newLine = [&](int at)
    {
        if (indent > 0)
        {
            out += '\n';
            out.append(size_t(at * indent), ' ');
        }
    };
    if (const JsonObject* object = json.if_object())
    {
        out += '{';
        for (bool first = true; const auto& member : *object)
        {
            if (!std::exchange(first, false)) out += ',';
            newLine(depth + 1);
            out += boost::json::serialize(Json(member.key()));
            out += indent > 0 ? ": " : ":";
            Write(out, member.value(), indent, depth + 1);
        }
        if (!object->empty()) newLine(depth);
        out += '}';
    }
    else if (const JsonArray* array = json.if_array())
    {
        const bool isFlat = std::ranges::all_of(*array, [](const Json& item) { return item.is_primitive(); });
        out += '[';
        for (bool first = true; const Json& item : *array)
        {
            if (!std::exchange(first, false)) out += isFlat && indent > 0 ? ", " : ",";
            if (!isFlat) newLine(depth + 1);
            Write(out, item, indent, depth + 1);
        }
        if (!isFlat) newLine(depth);
        out += ']';
    }
    else if (json.is_double()) WriteNumber(out, json.get_double());
    else out += boost::json::serialize(json);
}

std::string WriteJson(const Json& json, int indent)
{
    std::string out;
    Write(out, json, indent, 0);
    return out;
}

double ShortDouble(float value)
{
    if (!std::isfinite(value)) return value;
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, value).ptr;
    double result = value;
    std::from_chars(text, end, result);
    return result;
}

const Json& Member(const Json& json, std::string_view name)
{
    static const Json none;
    const JsonObject* object = json.if_object();
    const Json* member = object ? object->if_contains(name) : nullptr;
    return member ? *member : none;
}

}
