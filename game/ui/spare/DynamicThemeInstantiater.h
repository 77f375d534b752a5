/*
 * Ties an instantiater to the theme helper: it is registered from creation to destruction and
 * takes the current theme on each enabling. Both the helper's interface and enabling go through
 * SetUp, which does nothing for a theme already set.
 */
#pragma once

#include "engine/scene/Template.h"
#include "game/levels/DynamicThemeHelper.h"

/// Keeps the current theme's template below its root. The normal theme has none, nor has one whose name is left empty.
class DynamicThemeInstantiater : public Component, public IDynamicThemeChanger
{
    DESCRIBE(DynamicThemeInstantiater, Component, root, hardLevelTemplateName, dailyEventTemplateName, superHardLevelTemplateName,
             challengeLevelTemplateName, miniGameTemplateName, marshmallowCupTemplateName)

public:
    using Theme = DynamicThemeHelper::Theme;

    void SetUp(Theme theme) override;
    // Null when the theme has no name or no template is found under it; only the latter is logged.
    Ref<Template> TryGetTemplate(Theme theme) const;
    Theme CurrentTheme() const { return currentTheme; }
    Ptr<Node> CurrentObject() const { return currentObject; }

protected:
    void OnCreated() override { DynamicThemeHelper::AddElement(*this); }
    void OnEnabled() override { SetUp(DynamicThemeHelper::CurrentTheme()); }
    void OnDestroyed() override { DynamicThemeHelper::RemoveElement(*this); }

private:
    // The view points into the name members below, so it must not outlive them or a change to
    // them.
    std::string_view TemplateName(Theme theme) const;

    Weak<Node> root;
    std::string hardLevelTemplateName, dailyEventTemplateName, superHardLevelTemplateName, challengeLevelTemplateName, miniGameTemplateName,
        marshmallowCupTemplateName;
    // Matches the empty state at the start, so a first SetUp with Normal has nothing to do.
    Theme currentTheme = Theme::Normal;
    Weak<Node> currentObject;
};
