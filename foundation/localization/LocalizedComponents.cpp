/*
 * Keeps the text, font, material or sprite of a node in step with the player's language. OnCreated
 * finds the Text or Image beside the component and must run before the first reload, which writes
 * to it. While enabled, the component is in the manager's list of listeners and reloads at each
 * change. A lookup that yields nothing leaves what is shown as it is.
 */
#include "foundation/localization/LocalizedComponents.h"

#include "engine/core/Guard.h"
#include "engine/drawing/Image.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "foundation/localization/LocalizationHelper.h"
#include "foundation/utility/StringExtension.h"

namespace Q7NModule::Localization
{

using namespace Engine;

REGISTER(LocalizedComponent)
REGISTER(LocalizationText)
REGISTER(LocalizationImage)
REGISTER(LocalizationSpriteRenderer)

void LocalizedComponent::OnEnabled()
{
    // While disabled it hears of no change, so it catches up here. The guard lets it join the
    // listeners even if this reload fails.
    Guard([&] { ReloadAll(); });
    LocalizationHelper::AddListener(*this);
}

void LocalizedComponent::OnDisabled() { LocalizationHelper::RemoveListener(*this); }

static std::string FontNameOf(const Text& text) { return text.GetFont() ? std::string(text.GetFont()->Name()) : ""; }
static std::string MaterialNameOf(const Text& text)
{
    // The suffix marks a copy of a material; without it "Gold (Instance)" gives the key "Gold",
    // the name of the shared one.
    return text.GetMaterial() ? Utility::Replace(text.GetMaterial()->Name(), " (Instance)", "") : "";
}

void LocalizationText::OnCreated()
{
    text = GetNode().Get<Text>();
    if (LocalizationHelper::GlobalSetting().AutoInitializeComponent()) CheckDefaultValue();
}

// Fills only keys that are empty, so those set in the template stay.
void LocalizationText::CheckDefaultValue()
{
    if (textKey.empty()) textKey = GetNode().Name();
    if (fontKey.empty()) fontKey = FontNameOf(*text);
    if (fontMaterialKey.empty()) fontMaterialKey = MaterialNameOf(*text);
}

// Unlike CheckDefaultValue this overwrites all three keys. It looks for the Text itself and so
// does not depend on OnCreated.
void LocalizationText::Initialize()
{
    const Text* const shown = GetNode().Get<Text>();
    if (!shown) return;
    // Line feeds are kept in the key as "[newline]", which GetString turns back when it has to
    // show the key itself.
    textKey = Utility::Replace(shown->GetText(), "\n", "[newline]");
    fontKey = FontNameOf(*shown);
    fontMaterialKey = MaterialNameOf(*shown);
}

void LocalizationText::ReloadAll()
{
    ChangeText();
    if (LocalizationHelper::GlobalSetting().EnableChangeFontByComponent()) ChangeFont();
    if (LocalizationHelper::GlobalSetting().EnableChangeMaterialByComponent()) ChangeFontMaterial();
}

void LocalizationText::ChangeText()
{
    // Either condition spares only the words; font and material are still reloaded.
    if (textKey == NoKey || skipChangeText) return;
    if (std::string words = LocalizationHelper::GetString(textKey); !words.empty()) text->SetText(std::move(words));
}

void LocalizationText::ChangeFont()
{
    // Compares the objects, not their names, and leaves a font that is already set alone.
    if (const Ref<Font> font = LocalizationHelper::GetFont(fontKey); font && font.Get() != text->GetFont().Get()) text->SetFont(font);
}

void LocalizationText::ChangeFontMaterial()
{
    if (const Ref<Material> material = LocalizationHelper::GetMaterial(fontMaterialKey)) text->SetMaterial(material);
}

void LocalizationImage::OnCreated()
{
    image = GetNode().Get<Image>();
    if (spriteKey.empty()) spriteKey = image->GetSprite()->Name();
}

void LocalizationImage::ReloadSprite()
{
    if (const Ref<Sprite> sprite = LocalizationHelper::GetSprite(spriteKey)) image->SetSprite(sprite);
}

}
