#pragma once

#include "engine/core/OrderedList.h"
#include "ui_framework/makers/PanelRows.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::Fennix
{

/// One button of the panel's Cheat tab: an operation without arguments that its class marks.
///     REGISTER(LevelPage, {"Cheat", "Add10000Coins", "Add 10000 Coins"})
struct CheatInfo
{
    Engine::Weak<Engine::Object> caller;
    const Engine::Operation* method;
    std::string_view buttonName;

    void Invoke() const;
};

/// Knows whose buttons the panel shows. Pages and popups that are in play enter by themselves.
class CheatManager
{
public:
    /// Buttons of features that a page or popup does not know:
    ///     static const ListEntry resets(CheatManager::Beside, 10, CheatManager::On<LevelPage>({"Reset the apples", [] { … }}));
    static inline Engine::OrderedList<std::optional<PanelButton>(const Engine::Object& screen)> Beside;
    template <class Screen> static auto On(PanelButton button)
    {
        return [button = std::move(button)](const Engine::Object& screen)
        { return dynamic_cast<const Screen*>(&screen) ? std::optional(button) : std::nullopt; };
    }

    static void AddCheatButtons(Engine::Object& caller);
    static void RemoveCheatButtons(const Engine::Object& caller);
    static std::vector<CheatInfo> GetCheatInfos();
    static std::vector<PanelButton> Buttons(); // these, and those beside: first the page's, then each popup's

private:
    [[clang::no_destroy]] static inline std::vector<Engine::Weak<Engine::Object>> callers;
};

}
