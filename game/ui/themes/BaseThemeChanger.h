/*
 * Applies a theme by walking four lists of targets, where each target has its own entries and each
 * entry names the theme it is for. BaseThemeChanger hands the theme to every ThemeComponent, which
 * picks the matching entries and lets them change the target. Nothing is remembered or restored
 * between calls: what the new theme has no entry for keeps the look that the last one gave it.
 */
#pragma once

#include "engine/drawing/Image.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

template <class TEnum> struct ImageThemeElement
{
    DESCRIBE_RECORD(ImageThemeElement, theme, sprite, color, setNativeSize)
    TEnum theme{};
    Ref<Sprite> sprite;
    Color color{0, 0, 0, 0}; // all zero leaves the image's own
    bool setNativeSize = false;

    void Apply(Image& target) const
    {
        // The sprite goes first, because the native size is taken from the sprite that the image
        // then has.
        if (sprite) target.SetSprite(sprite);
        // Compares the squared length with almost zero. Opaque black gives 1 and is set, as is
        // transparent white with 3; only transparent black counts as not given.
        if (color.r * color.r + color.g * color.g + color.b * color.b + color.a * color.a >= 1e-10f) target.SetColor(color);
        if (setNativeSize) target.SetNativeSize();
    }
};

template <class TEnum> struct SceneObjectThemeElement
{
    DESCRIBE_RECORD(SceneObjectThemeElement, theme, isOn)
    TEnum theme{};
    bool isOn = false;

    // isOn is off by default, so an entry that names just its theme hides the target.
    void Apply(Node& target) const { target.SetActive(isOn); }
};

template <class TEnum> struct TextThemeElement
{
    DESCRIBE_RECORD(TextThemeElement, theme, message, sharedMaterial)
    TEnum theme{};
    std::string message;
    std::string sharedMaterial; // a text style

    void Apply(Text& target) const
    {
        std::string shown = message;
        // Template text holds a line break as a backslash and an n, two characters that become one
        // real break. The replacement has no backslash, so the search comes to an end.
        for (size_t at; (at = shown.find("\\n")) != shown.npos;) shown.replace(at, 2, "\n");
        // An empty message or style leaves the target's own, so an entry may change just one of
        // them.
        if (!shown.empty()) target.SetText(std::move(shown));
        if (!sharedMaterial.empty()) target.SetStyle(sharedMaterial);
    }
};

template <class TEnum> struct RectTransformThemeElement
{
    DESCRIBE_RECORD(RectTransformThemeElement, theme, anchoredPosition)
    TEnum theme{};
    Vector2 anchoredPosition;

    // There is no value for "leave it", so a matching entry moves its target even if it gives no
    // position.
    void Apply(Node& target) const { target.SetAnchoredPosition(anchoredPosition); }
};

/// One thing on a screen, and what each theme does to it.
template <class TEnum, class TElement, class TTargetType> struct ThemeComponent
{
    DESCRIBE_RECORD(ThemeComponent, targetObject, themeElements)
    Weak<TTargetType> targetObject;
    std::vector<TElement> themeElements;

    void ApplyTheme(TEnum theme) const
    {
        // The target is held weakly and may be gone before the theme changes.
        if (!targetObject) return;
        // Doesn't stop at the first match: several entries for one theme are applied in their
        // order, and the later ones win.
        for (const TElement& element : themeElements)
            if (element.theme == theme) element.Apply(*targetObject);
    }
};

template <class TEnum> using ImageThemeComponent = ThemeComponent<TEnum, ImageThemeElement<TEnum>, Image>;
template <class TEnum> using SceneObjectThemeComponent = ThemeComponent<TEnum, SceneObjectThemeElement<TEnum>, Node>;
template <class TEnum> using TextThemeComponent = ThemeComponent<TEnum, TextThemeElement<TEnum>, Text>;
template <class TEnum> using RectTransformThemeComponent = ThemeComponent<TEnum, RectTransformThemeElement<TEnum>, Node>;

/// Restyles a whole screen for one of a feature's own themes, when it is asked to:
///     <imageComponents targetObject="Panel"><themeElements theme="Summer" sprite="PanelBlue"/></imageComponents>
template <class TEnum> class BaseThemeChanger : public Component
{
    DESCRIBE(BaseThemeChanger, Component, imageComponents, sceneObjectComponents, textComponents, rectTransformComponents)

public:
    virtual void Apply(TEnum theme)
    {
        // One guard spans all four lists, so an exception in one entry skips everything that comes
        // after it.
        Guard([&]
        {
            for (const auto& component : imageComponents) component.ApplyTheme(theme);
            for (const auto& component : sceneObjectComponents) component.ApplyTheme(theme);
            for (const auto& component : textComponents) component.ApplyTheme(theme);
            for (const auto& component : rectTransformComponents) component.ApplyTheme(theme);
        });
    }

private:
    std::vector<ImageThemeComponent<TEnum>> imageComponents;
    std::vector<SceneObjectThemeComponent<TEnum>> sceneObjectComponents;
    std::vector<TextThemeComponent<TEnum>> textComponents;
    std::vector<RectTransformThemeComponent<TEnum>> rectTransformComponents;
};

// Defined in the header, since a template's member has to be visible wherever it is used with a
// new enum.
template <class TEnum> Description& BaseThemeChanger<TEnum>::RegisteredDescription() { return DescriptionOf<BaseThemeChanger>(); }
