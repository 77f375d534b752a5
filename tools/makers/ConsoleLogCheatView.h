/*
 * Holds the state of the log list and the link between the list and its rows. The filter fields
 * decide what a query accepts, the result is the view's own copy, and a start index picks the part
 * on show. A changed filter therefore has no effect on the list until a query follows. A row keeps
 * its own copy of one line and hands it back to the view, which fills the detail pane.
 */
#pragma once

#include "engine/interface/InputField.h"
#include "tools/makers/ConsoleLogger.h"
#include "ui_framework/makers/PanelRows.h"
#include "ui_framework/pools/PoolManager.h"
#include "ui_framework/widgets/TableView.h"

namespace Q7NModule::FennixConsoleLogExtension
{

/// The panel's Log tab: the captured lines by pages or as one long list, without the kinds that are hidden, and only those in which the
/// search word occurs. A touch on one shows all of it.
class ConsoleLogCheatView : public Engine::Component, public VQPool::IPoolEvent
{
public:
    // The values double as dropdown indices, so a new mode belongs at the end unless the indices
    // may shift.
    NAMED_MEMBER_ENUM(DrawMode, Page, ScrollAll)
    enum QueryFlag { IgnoreNothing = 0, IgnoreInfo = 1, IgnoreWarning = 2, IgnoreAllError = 4 | 8 | 16, IgnorePlatformLog = 32 };

    DESCRIBE(ConsoleLogCheatView, Component, drawModeDropdown, tableView, pageInfoText, ignoreInfoToggle, ignoreWarningToggle,
             ignoreErrorToggle, ignorePlatformToggle, searchWindow, detailLoggerRoot, detailLogDesc, detailLogBg, optionRoot, options,
             ReQueryLogs, ShowAllLog, ShowErrorLog, ShowNextInfo, ShowPrevInfo, OnChangeDrawMode, OnChangeSearchWindow, ClearSearchWindow,
             OnChangeSearchMode, OnChangeFilter, CopyDetailLog, ChangeDetailLogColorMode, CloseDetailLog, OpenOption, CloseOption)

public:
    // Has to follow any change to the filter fields or the store; it also goes back to the first
    // line.
    void ReQueryLogs();
    void ShowAllLog();
    void ShowErrorLog();
    void ShowNextInfo() { Turn(1); }
    void ShowPrevInfo() { Turn(-1); }
    void OnChangeDrawMode(int selectedIndex);
    // Only stores the word; the list stays as it is until something calls ReQueryLogs.
    void OnChangeSearchWindow(std::string word);
    void ClearSearchWindow();
    void OnChangeSearchMode(bool includeStackTrace);
    // The mask is one or more QueryFlag bits, and true hides those kinds.
    void OnChangeFilter(int mask, bool isHidden);

    void DrawDetailLog(const LogInfo& logInfo);
    void CopyDetailLog() const;
    void ChangeDetailLogColorMode();
    void CloseDetailLog() { detailLoggerRoot->SetActive(false); }
    void OpenOption();
    void CloseOption() { optionRoot->SetActive(false); }

    // The rows come from the pool, so the table must let go of them before the pool is emptied.
    void OnBeforeClearPool() override { tableView->ClearAllCells(); }

protected:
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    // Lines on a page, not the number of pages.
    static constexpr int PageCount = 100;

    bool Accepts(const LogInfo& info) const;
    void ShowLogs();
    int FirstInView() const;
    void Turn(int direction);
    std::string PageInfo() const;

    Engine::Weak<Engine::DropDown> drawModeDropdown;
    Engine::Weak<UI::Extensions::TableView> tableView;
    Engine::Weak<Engine::Text> pageInfoText, detailLogDesc;
    Engine::Weak<Engine::Toggle> ignoreInfoToggle, ignoreWarningToggle, ignoreErrorToggle, ignorePlatformToggle;
    Engine::Weak<Engine::InputField> searchWindow;
    Engine::Weak<Engine::Node> detailLoggerRoot, optionRoot;
    Engine::Weak<Engine::Image> detailLogBg;
    Engine::Weak<Fennix::PanelRows> options;

    bool isJustShown = true;
    // The five lowest bits match CustomLogType's values less one. A sixth type with value 6 would
    // fall on 32, which IgnorePlatformLog already uses.
    int queryFlag = IgnoreNothing;
    std::string searchWord; // in lower case
    bool searchIncludeStackTrace = false, isDarkMode = true;
    DrawMode drawMode = DrawMode::Page;
    std::vector<LogInfo> queriedLogInfo;
    // Stays a multiple of PageCount, and stays 0 in ScrollAll, since changing the mode queries
    // again.
    int showStartIdx = 0; // among them
};

/// A line of the list.
class ConsoleLogDrawer : public VQPool::Recycler
{
    DESCRIBE(ConsoleLogDrawer, VQPool::Recycler, logText, ShowMyInfo)

public:
    void Initialize(int index, const LogInfo& info, Engine::Ptr<ConsoleLogCheatView> view);
    void ShowMyInfo() const { view->DrawDetailLog(myInfo); }

private:
    Engine::Weak<Engine::Text> logText;
    Engine::Weak<ConsoleLogCheatView> view;
    LogInfo myInfo{};
};

}
