#include "platform/core/json/JsonValidator.h"

#include "engine/core/Words.h"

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
        isEscaped = c == '\\' && !isEscaped; // a text may end in a backslash, as "C:\\" does
        if (isInText) continue;
        if (c == open) ++depth;
        else if (c == close && --depth < 0) return false;
    }
    return depth == 0 && !isInText;
}

bool JsonValidator::Validate(std::string_view json)
{
    if (json.starts_with("\xEF\xBB\xBF")) json.remove_prefix(3);
    json = Engine::Trim(json);
    return IsBalanced(json, '{', '}') || IsBalanced(json, '[', ']');
}

}
