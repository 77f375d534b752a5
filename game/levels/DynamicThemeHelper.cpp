/*
 * Keeps the current theme and weak references to its changers, and passes a new theme on to those
 * still alive.
 */
#include "game/levels/DynamicThemeHelper.h"

std::vector<Weak<IDynamicThemeChanger>> DynamicThemeHelper::themeChangers;

void DynamicThemeHelper::SetTheme(Theme theme)
{
    currentTheme = theme;
    Guard([]
    {
        const auto changers = themeChangers; // a changer may make others, or destroy them
        for (const auto& changer : changers)
            if (changer) changer->SetUp(currentTheme);
    });
}

void DynamicThemeHelper::AddElement(IDynamicThemeChanger& themeChanger)
{
    // Removing first keeps a changer from being listed twice, and clears out dead entries too.
    RemoveElement(themeChanger);
    themeChangers.emplace_back(&themeChanger);
}

void DynamicThemeHelper::RemoveElement(IDynamicThemeChanger& themeChanger)
{
    std::erase_if(themeChangers, [&](const auto& changer) { return !changer || changer.IfAlive() == &themeChanger; });
}
