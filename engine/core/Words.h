#pragma once

#include <string>
#include <string_view>

namespace Engine
{

// The letters and blanks are those of ASCII; everything else stays as it is.

std::string_view Trim(std::string_view text);
inline bool IsBlank(std::string_view text) { return Trim(text).empty(); }

int CountCharacters(std::string_view text); // of any language

std::string InSmallLetters(std::string_view text);
bool IsSameWord(std::string_view word, std::string_view other); // in any case of letters

}
