#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/levels/DynamicThemeHelper.h"

/// Gives an image, a text and its node what the current theme asks for. The normal look is the one that it was built with, and serves
/// every theme that has no entry:
///     <DynamicThemeChanger><drawInfos theme="HardLevel" sprite="ButtonPurple" material="OnPurple"/></DynamicThemeChanger>
class DynamicThemeChanger : public Component, public IDynamicThemeChanger
{
    DESCRIBE(DynamicThemeChanger, Component, setSceneObjectActive, hideOnNormal, targetImage, targetText, drawInfos)

public:
    using Theme = DynamicThemeHelper::Theme;
    struct DrawInfo
    {
        DESCRIBE_RECORD(DrawInfo, theme, sprite, material, setNativeSize, enableLocalPosition, localPosition)
        Theme theme = Theme::Normal;
        Ref<Sprite> sprite;
        std::string material; // a text style
        bool setNativeSize = false, enableLocalPosition = false;
        Vector2 localPosition;
    };

    void SetUp(Theme theme) override;
    void SetSceneObjectActive(bool active);

protected:
    void OnCreated() override;
    void OnEnabled() override { SetUp(DynamicThemeHelper::CurrentTheme()); }
    void OnDestroyed() override;

private:
    DrawInfo* Find(Theme theme);
    void Draw(const DrawInfo& info);

    bool setSceneObjectActive = true, hideOnNormal = false;
    Weak<Image> targetImage; // its node's own, when none is named
    Weak<Text> targetText;
    std::vector<DrawInfo> drawInfos;
    Theme currentTheme = Theme::Normal;
};
