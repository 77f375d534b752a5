#include "game/events/season_pass/PassEvent.h"

using namespace Engine;

namespace
{

/// Dresses what belongs to the pass for the season, whenever it appears: the parts that it lists, and all words that this look has a
/// wording of its own for.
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
    }
};
REGISTER(PassDress)

}
