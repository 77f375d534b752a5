#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/drawing/Sprite.h"
#include "game/Prelude.h"

/// The season that the lobby is dressed for. It goes by the date, and is looked at again each day.
class SeasonThemeHelper
{
public:
    NAMED_MEMBER_ENUM(Theme, Normal, Christmas, Halloween, Thanksgiving, Valentine)

    static Theme CurrentTheme();
    static void CalculateTheme();
    static inline Event<> OnThemeChanged; // after each calculation but the first, also when it is the same
    static inline bool ThemeChange = false; // the lobby has another background, and has not shown the change yet

    static Theme ThemeOn(DateTime date);
    static std::string_view BgNameOf(Theme theme); // empty outside the seasons
    static Ref<Sprite> LoadPrevBgSprite();

private:
    static inline std::optional<Theme> currentTheme;
    [[clang::no_destroy]] static inline std::string beforeBGName;
};
