#pragma once

#include <string_view>

/// Whether a name or a line of chat holds a word of assets/BadWords.txt. Of languages with blanks, only whole words count.
struct BadWordFilter
{
    static bool IsContainBadWord(std::string_view text);
    /// Neither do single Korean letters make a name.
    static bool IsAllowedAsName(std::string_view text);
};
