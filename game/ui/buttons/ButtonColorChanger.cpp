/*
 * Switches a button between its noted look and a grey one, and can replace what it calls.
 * SetEnabled notes the look through Init before it changes anything, then dresses image and texts,
 * and last deals with the handler or the interactable state.
 */
#include "game/ui/buttons/ButtonColorChanger.h"

#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/themes/GlobalFontMaterialData.h"

REGISTER(ButtonColorChanger)

void ButtonColorChanger::Init()
{
    // A second pass could note the grey look as the enabled one.
    if (isInitialized) return;
    enabledSprite = Ref<Sprite>(buttonImage->GetSprite().Get());
    // Only the first text is noted, and ShowOn gives its lettering to all of them.
    if (const Text* text = texts.empty() ? nullptr : texts.front().IfAlive())
        enabledMaterial = Lettering{text->GetColor(), text->OutlineColor(), text->ShadowColor(), text->Outline(), text->Shadow()};
    isInitialized = true;
}

void ButtonColorChanger::ShowOn(Text& text, bool isOn) const
{
    using Materials = Data::GlobalFontMaterialData;
    // Grey always uses the shared style; green stands in only when no lettering was noted.
    if (!isOn || !enabledMaterial)
    {
        text.SetStyle(Materials::Get(isOn ? Materials::Type::GreenOutLine : Materials::Type::GrayOutLine));
        return;
    }
    text.SetColor(enabledMaterial->color);
    text.SetOutline(enabledMaterial->outline, enabledMaterial->outlineColor);
    text.SetShadow(enabledMaterial->shadow, enabledMaterial->shadowColor);
}

void ButtonColorChanger::SetEnabled(bool isOn, std::function<void()> onClick)
{
    Init();
    if (isOn && enabledSprite) buttonImage->SetSprite(enabledSprite);
    else buttonImage->SetSprite(isOn ? "btn_long_green" : "btn_long_gray");
    for (const Weak<Text>& text : texts)
        if (text) ShowOn(*text, isOn);

    // With a handler the interactable state is left alone, so a grey button can still answer a
    // press.
    if (!onClick) return button->SetInteractable(isOn);
    if (!button->Click().IsEmpty())
    {
        const auto* const popup = PopupUtility::CurrentPopup().Get();
        Q7NLogger::Log("{}_PlayButtonHolder has persistant event already!!", popup ? ShortName(typeid(*popup)) : "");
        button->SetClick({});
    }
    // Cleared first, or each SetEnabled would add one more handler to the same click.
    button->Clicked.Clear();
    button->Clicked.Add(*this, std::move(onClick));
}
