#pragma once

#include "engine/core/OrderedList.h"
#include "ui_framework/makers/PanelRows.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::Fennix
{

struct PanelTab
{
    std::string title;
    std::function<std::vector<PanelRow>()> rows; // asked each time the tab is shown
    std::string viewName = "PanelRowsView"; // a template; one of its own needs no rows
};

/// The makers' panel. It opens for testers who hold three fingers on the glass, or the right mouse button, for half a second.
class FennixManager
{
public:
    /// Its tabs. A tool enters its own:
    ///     static const ListEntry timeTab(FennixManager::Tabs, 30, [] { return PanelTab{"Time Utility", TimeRows}; });
    static inline Engine::OrderedList<PanelTab()> Tabs;

    static void OpenFennix(); // only for testers
    static void CloseFennix();
    static bool IsActive();
    static void ShowAgain(); // the shown tab, with the rows that it has now
    /// What of this kind a tab holds, be it shown or not. Null when none does, and before the panel was opened for the first time:
    ///     if (auto* log = FennixManager::TryGetFennixObject<ConsoleLogCheatView>()) log->ShowErrorLog();
    template <class View> static View* TryGetFennixObject()
    {
        const Engine::Node* const all = Panel();
        return all ? all->GetBelow<View>(true) : nullptr;
    }
    static void ActivateGestureDetector(bool activate) { isDetecting = activate; }

    static void Step(); // the part of a frame
    static constexpr float GestureSecond = 0.5f;

private:
    static const Engine::Node* Panel();

    static inline bool isDetecting = true, isAccepted = false;
    static inline float gestureElapsed = 0;
};

/// The panel as it is seen. It stays when it is closed, and opens again as it was left.
class FennixObject : public Engine::Component, public Core::IEscapeListener
{
    DESCRIBE(FennixObject, Component, tabBar, viewParent, OnClickClose)

public:
    void Open();
    void OnClickClose();
    void OnEscape() override { OnClickClose(); }
    void ShowTab();

private:
    void ShowTabBar();
    void MakeViews();

    Engine::Weak<Engine::Node> tabBar, viewParent;
    std::vector<PanelTab> tabs;
    std::map<std::string, Engine::Weak<Engine::Node>> views; // by their tabs' titles
    std::string chosen; // its title
};

}
