#pragma once

#include <string_view>

struct BgmNameHelper
{
    static constexpr std::string_view MainBgmName = "bgm_main", CarolBgmName = "bgm_ChristmasCarol";

    static std::string_view GetMainBgm(); // for the season
    static std::string_view GetPlayBgm(); // for the kind of level that is played
};
