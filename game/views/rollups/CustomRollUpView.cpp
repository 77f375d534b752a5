/*
 * Chooses the look of a roll-up tile, a sub view and a mission icon, from the entity's display
 * type. The drawing itself is left to the sub view that is named in the theme.
 */
#include "game/rules/overlays/CustomRollUp.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// One tile of a strip of jelly or of churros.
class CustomRollUpView : public TypedEntityView<CustomRollUp, ThemedBlockerView>
{
    DESCRIBE(CustomRollUpView, ThemedBlockerView)

public:
    bool HasAchieveAnimation() const override { return false; }
    // A placement counts as a mission here too, which also decides which name the error in
    // GetTheme reports.
    bool IsMission() const override { return ThemedBlockerView::IsMission() || IsPlacement(); }
    bool IsRequireAdjacentUpdateOnHit() const override { return true; }
    std::string GetDisplayText() const override
    {
        return TypedEntity()->IsSpecialHit() ? "RollUp\n하드레벨 / for hard levels" : "RollUp\n";
    }

private:
    Theme GetTheme() const override
    {
        constexpr Theme jelly{"SubViewRainbowGum", "roll_up_mission"};
        const Theme theme =
            ByDisplayType({jelly, {"SubViewChurros", "special_roll_up_curved_m"}, {"SubViewRainbowGum", "roll_up_mission_hard"}});
        // An empty sub view name means that no theme was found. The error is logged and jelly
        // stands in, so the caller still gets a theme with both names.
        if (!theme.subView.empty()) return theme;
        Q7NLogger::LogError("(CustomRollUpView.OnCreate) Cannot find value of {0}, return {1} instead.", GetEntity()->DisplayType(),
                            IsMission() ? jelly.icon : jelly.subView);
        return jelly;
    }
};

REGISTER(CustomRollUpView)

}
