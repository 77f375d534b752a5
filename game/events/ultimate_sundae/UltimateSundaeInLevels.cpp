// What giving up a level would cost the sundae, and the event's tile.

#include "engine/text/Text.h"
#include "game/events/ultimate_sundae/UltimateSundae.h"
#include "game/events/ultimate_sundae/UltimateSundaePopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"

namespace
{

/// The scoops of this level.
class UltimateSundaeFailInfo : public FailInfo
{
    DESCRIBE(UltimateSundaeFailInfo, FailInfo, scoops)

public:
    // The same check that the chest's line builds on, so neither speaks of a loss where a win
    // would bring no scoop.
    bool CanShow() const override { return Sundae().CanCollect(); }
    void Redraw() override { scoops->SetText(std::to_string(Sundae().GetDeltaCount())); }

private:
    Weak<Text> scoops;
};

/// They would have filled a step: its chest.
class UltimateSundaeFailInfoAdditional final : public FailInfo
{
    DESCRIBE(UltimateSundaeFailInfoAdditional, FailInfo, chests, gauge)

public:
    bool CanShow() const override
    {
        const int earned = Sundae().Progress().Earned();
        // Compares the steps reached without and with this level. Were the first goal 10, a hard
        // level at 9 scoops would lead to 11 and fill it, while a normal one at 8 would lead to 9
        // and change nothing.
        return Sundae().CanCollect() && Sundae().Ladder().StepAt(earned + Sundae().GetDeltaCount()) > Sundae().Ladder().StepAt(earned);
    }
    void Redraw() override
    {
        const size_t step = size_t(Sundae().Ladder().ShownStepAt(Sundae().Progress().Earned()));
        // The goal goes in twice, so that 10 reads "10/10": the gauge as a win would have left it.
        gauge->SetText(fmt::format("{0}/{0}", Sundae().Ladder().steps.at(step).goal));
        // Relies on the chests being listed in the order of the steps.
        for (size_t i = 0; i < chests.size(); ++i) chests[i]->SetActive(i == step);
    }

private:
    std::vector<Weak<Node>> chests;
    Weak<Text> gauge;
};

/// The same level would have brought the season's pass a key as well.
class SeasonPassAndUltimateSundaeFailInfo final : public UltimateSundaeFailInfo
{
    DESCRIBE(SeasonPassAndUltimateSundaeFailInfo, UltimateSundaeFailInfo, description)

public:
    // Narrower than the base class: wherever this line can show, the plain one can too. The two
    // are entered below with different orders.
    bool CanShow() const override { return UltimateSundaeFailInfo::CanShow() && Pass().CanEarn(); }
    void Redraw() override
    {
        UltimateSundaeFailInfo::Redraw();
        // The dress of the pass's latest season picks the wording. One without a branch here is
        // called the golden pass, so a new dress with its own name needs its own text.
        const std::string dress = Pass().Dress(Pass().Season.LastBegun());
        description->SetText(Localized(dress == "Halloween"   ? "FAIL_INFO_LOSE_HALLOWEEN_PASS_AND_SCOOP"
                                       : dress == "Christmas" ? "FAIL_INFO_LOSE_HOLIDAY_PASS_AND_SCOOP"
                                                              : "FAIL_INFO_LOSE_GOLDEN_PASS_AND_SCOOP"));
    }

private:
    static const SeasonEvent& Pass() { return SeasonEvent::Of("SeasonPass"); }

    Weak<Text> description;
};

// The entries below name these classes in strings. Whoever renames a class must change its string
// as well, for the compiler does not notice.
REGISTER(UltimateSundaeFailInfo)
REGISTER(UltimateSundaeFailInfoAdditional)
REGISTER(SeasonPassAndUltimateSundaeFailInfo)

const ListEntry warnsOfScoops(FailInfo::Lines, FailInfoOrder::UltimateSundae, [] { return "UltimateSundaeFailInfo"; });
const ListEntry warnsOfScoopsAndKey(FailInfo::Lines, FailInfoOrder::SeasonPassAndUltimateSundae,
                                    [] { return "SeasonPassAndUltimateSundaeFailInfo"; });
const ListEntry warnsOfChest(FailInfo::AdditionalLines, FailInfoOrder::UltimateSundae, [] { return "UltimateSundaeFailInfoAdditional"; });
const ListEntry hasTile(TabEvent::Widgets, 35, [] { return "UltimateSundaeTile"; });
const ListEntry hasIcon(SideBarController::Icons, 57, [] { return "UltimateSundaeIcon"; });

}
