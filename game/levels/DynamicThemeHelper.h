#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"

class IDynamicThemeChanger;

/// The look of the lobby and the play screen, which follows the kind of level. It outlasts pages and is never stored.
class DynamicThemeHelper
{
public:
    NAMED_MEMBER_ENUM(Theme, Normal, HardLevel, DailyEvent, SuperHardLevel, ChallengeLevel, MiniGame, MarshmallowCup)

    static Theme CurrentTheme() { return currentTheme; }
    /// Tells every changer, the inactive ones too. After one that fails, the rest keep their look until they next become active.
    static void SetTheme(Theme theme);

    static void AddElement(IDynamicThemeChanger& themeChanger);
    static void RemoveElement(IDynamicThemeChanger& themeChanger);

private:
    static inline Theme currentTheme = Theme::Normal;
    static std::vector<Weak<IDynamicThemeChanger>> themeChangers;
};

class IDynamicThemeChanger
{
public:
    virtual ~IDynamicThemeChanger() = default;
    virtual void SetUp(DynamicThemeHelper::Theme theme) = 0;
};
