#pragma once

#include "game/ui/themes/BaseThemeChanger.h"

namespace SeasonPass
{

NAMED_ENUM(SeasonPassTheme, Classic, Summer, Halloween, Christmas, Valentine)

}

namespace CustomThemeChanger::SeasonPassCustomTheme
{

/// Also turns the deep purple outlines below it blue outside the classic season, and back.
class SeasonPassThemeChanger : public BaseThemeChanger<SeasonPass::SeasonPassTheme>
{
    DESCRIBE(SeasonPassThemeChanger, BaseThemeChanger<SeasonPass::SeasonPassTheme>)

public:
    void Apply(SeasonPass::SeasonPassTheme theme) override;
};

}
