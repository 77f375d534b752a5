/*
 * Replaces the themed object when the theme changes. SetUp destroys the old one, TemplateName maps
 * the theme to a configured name, TryGetTemplate looks that up, and the result is made below the
 * root with its local transform reset.
 */
#include "game/ui/spare/DynamicThemeInstantiater.h"

#include "game/Prelude.h"

using namespace Custom;

REGISTER(DynamicThemeInstantiater)

void DynamicThemeInstantiater::SetUp(Theme theme)
{
    if (theme == currentTheme) return;
    // Set before the lookup, so a missing template is logged once and not looked up again by SetUp
    // until the theme changes.
    currentTheme = theme;
    if (currentObject) currentObject->Destroy();
    // CurrentObject must give null if the new theme has no template.
    currentObject = nullptr;
    const Ref<Template> themed = TryGetTemplate(theme);
    if (!themed) return;
    currentObject = themed->Make(root);
    currentObject->SetLocalPosition({});
    currentObject->SetLocalRotation({});
    currentObject->SetScale(1);
}

Ref<Template> DynamicThemeInstantiater::TryGetTemplate(Theme theme) const
{
    const std::string_view name = TemplateName(theme);
    // An empty name means no decoration and is no error.
    if (name.empty()) return nullptr;
    Ref<Template> found = Template::Named(name);
    if (!found) Q7NLogger::LogError("(TryGetTemplate) the template {} is missing", name);
    return found;
}

std::string_view DynamicThemeInstantiater::TemplateName(Theme theme) const
{
    switch (theme)
    {
    case Theme::HardLevel: return hardLevelTemplateName;
    case Theme::DailyEvent: return dailyEventTemplateName;
    case Theme::SuperHardLevel: return superHardLevelTemplateName;
    case Theme::ChallengeLevel: return challengeLevelTemplateName;
    case Theme::MiniGame: return miniGameTemplateName;
    case Theme::MarshmallowCup: return marshmallowCupTemplateName;
    default: return {};
    }
}
