#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::Json
{

static bool IsBalanced(std::string_view json, char open, char close)
{
    if (!json.starts_with(open) || !json.ends_with(close)) return false;
    long depth = 0;
    bool isInText = false, isEscaped = false;
    for (const char c : json)
    {
        if (c == '"' && !isEscaped) isInText = !isInText;
        isEscaped = c == '\\' && !isEscaped;
        if (isInText) continue;
        if (c == open) ++depth;
        else if (c == close && --depth < 0) return false;
    }
    return depth == 0 && !isInText;
}

bool JsonValidator::Validate(std::string_view json)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    if (json.starts_with("\xEF\xBB\xBF")) json.remove_prefix(3);
    const size_t first = json.find_first_not_of(blanks);
    if (first == json.npos) return false;
    json = json.substr(first, json.find_last_not_of(blanks) + 1 - first);
    return IsBalanced(json, '{', '}') || IsBalanced(json, '[', ']');
}

}
