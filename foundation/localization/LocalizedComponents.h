#pragma once

#include "engine/scene/Component.h"
#include "foundation/localization/LocalizationManagers.h"

namespace Engine
{
class Image;
class Text;
}

namespace Q7NModule::Localization
{

/// Reloads itself when it is enabled, and from then on at each change of the language.
class LocalizedComponent : public Engine::Component, public ILocalizationListener
{
    DESCRIBE(LocalizedComponent, Component)

public:
    void OnChangeLanguage(DeviceLanguage, DeviceLanguage) override { ReloadAll(); }

protected:
    virtual void ReloadAll() = 0;
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Beside a Text whose font or material depends on the language too. For its words alone, the Text's own key is enough.
class LocalizationText : public LocalizedComponent
{
    DESCRIBE(LocalizationText, LocalizedComponent, skipChangeText, textKey, fontKey, fontMaterialKey)

public:
    static constexpr std::string_view NoKey = "__NONE__";

    const std::string& Key() const { return textKey; }
    /// Takes its keys from what the text shows now.
    void Initialize();

protected:
    void OnCreated() override;
    void ReloadAll() override;
    virtual void ChangeText();
    virtual void ChangeFont();
    virtual void ChangeFontMaterial();

private:
    void CheckDefaultValue();

    bool skipChangeText = false;
    std::string textKey, fontKey, fontMaterialKey;
    Engine::Weak<Engine::Text> text;
};

/// Beside an Image whose sprite the tables name. Without a key, the name of the sprite that it starts with is the key.
class LocalizationImage : public LocalizedComponent
{
    DESCRIBE(LocalizationImage, LocalizedComponent, spriteKey)

public:
    const std::string& Key() const { return spriteKey; }

protected:
    void OnCreated() override;
    void ReloadAll() override { ReloadSprite(); }

private:
    void ReloadSprite();

    std::string spriteKey;
    Engine::Weak<Engine::Image> image;
};

/// The same on the board, where Image draws too.
class LocalizationSpriteRenderer final : public LocalizationImage
{
    DESCRIBE(LocalizationSpriteRenderer, LocalizationImage)
};

}
