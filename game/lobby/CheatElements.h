#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/CheatData.h"
#include "ui_framework/makers/PanelRows.h"

using Q7NModule::Fennix::PanelRow, Q7NModule::Fennix::PanelValue;

/// What a tester can do to a feature, on the Custom tab of the makers' panel while its group is chosen. A feature enters its own:
///     static const ListEntry diceCheats(CheatElements::All, CheatGroup::DailyDiceQuest, [] { return std::vector{PanelRow::…}; });
struct CheatElements
{
    static inline Handlers<std::vector<PanelRow>(), CheatGroup> All;

    /// A button of the strip that testers have over the lobby; it gets what stands in the strip's field.
    struct StripButton
    {
        std::string name;
        std::function<void(const std::string& typed)> click;
    };
    static inline OrderedList<StripButton()> Strip;

    static PanelValue<bool> Of(const TesterSwitch& tester)
    {
        return {[&tester] { return bool(tester); }, [&tester](bool isOn) { tester.Set(isOn); }};
    }

    /// For a cheat that there is something to see of: the panel would lie over it. False for those who are no testers.
    static bool ClearTheView();
    /// For a cheat that changes what the lobby shows: the panel closes, and the lobby is drawn anew in the next frame.
    static void ShowInLobby();
    static std::function<void()> ThenShow(std::function<void()> change); // for a button
};
