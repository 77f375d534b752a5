/*
 * Runs the common restyling first and then swaps one outline for another in the texts below, so
 * styles that the theme's entries have just set are swapped as well.
 */
#include "game/ui/themes/SeasonPassThemeChanger.h"

#include "game/ui/themes/GlobalFontMaterialData.h"

namespace CustomThemeChanger::SeasonPassCustomTheme
{

REGISTER(SeasonPassThemeChanger)

void SeasonPassThemeChanger::Apply(SeasonPass::SeasonPassTheme theme)
{
    using Data::GlobalFontMaterialData;
    BaseThemeChanger::Apply(theme);
    std::string_view from = GlobalFontMaterialData::Get(GlobalFontMaterialData::Type::PurpleDeepOutLine);
    std::string_view to = GlobalFontMaterialData::Get(GlobalFontMaterialData::Type::BlueDeep);
    // Summer turns deep purple into deep blue, Classic deep blue into deep purple; other styles
    // don't match and stay.
    if (theme == SeasonPass::SeasonPassTheme::Classic) std::swap(from, to);
    for (Text* text : GetNode().GetAllBelow<Text>(true))
        if (text->Style() == from) text->SetStyle(to);
}

}
