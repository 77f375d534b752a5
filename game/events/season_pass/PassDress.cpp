#include "game/events/season_pass/PassEvent.h"
#include "game/ui/effects/BackgroundEffects.h"

namespace
{

/// Dresses what belongs to the pass for the season, whenever it appears: the parts that it lists, and all words that this look has a
/// wording of its own for. In winter it snows where the screen has air.
class PassDress final : public CustomThemeChanger::SeasonPassCustomTheme::SeasonPassThemeChanger
{
    DESCRIBE(PassDress, SeasonPassThemeChanger)

protected:
    void OnEnabled() override
    {
        const PassEvent& pass = PassEvent::Instance();
        Apply(pass.LookNow());
        for (Text* const text : GetNode().GetAllBelow<Text>(true))
            if (!text->Key().empty()) text->SetKey(pass.KeyOf(text->Key()));
        const bool isWinter = pass.LookNow() == PassEvent::Look::Christmas;
        for (ChristmasSnowEffectHandler* const air : GetNode().GetAllBelow<ChristmasSnowEffectHandler>(true))
            if (isWinter) air->SetSnowEffect(SortingLayer::Default, 0); // where it stands in the template
            else air->RemoveEffect();
    }
};
REGISTER(PassDress)

}
