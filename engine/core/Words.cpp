#include "engine/core/Words.h"

namespace Engine
{

static char InSmall(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; }

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

int CountCharacters(std::string_view text)
{
    return int(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string InSmallLetters(std::string_view text)
{
    std::string small(text);
    std::ranges::transform(small, small.begin(), InSmall);
    return small;
}

bool IsSameWord(std::string_view word, std::string_view other) { return std::ranges::equal(word, other, {}, InSmall, InSmall); }

}
