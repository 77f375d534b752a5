/*
 * Shows captured log lines as a filtered list, with one pane for a single line in full and another
 * for the store's settings. A query copies the matching lines out of ConsoleLogger into
 * queriedLogInfo, and the table then asks its callbacks for the rows from showStartIdx on. Lines
 * captured later appear only after another query. The settings pane works on ConsoleLogger
 * directly. After being disabled the view starts afresh: its next update closes both panes, drops
 * the filter and the search word, and queries.
 */
#include "tools/makers/ConsoleLogCheatView.h"

#include "engine/core/Words.h"
#include "engine/device/Clipboard.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/pools/Pool.h"

namespace Q7NModule::FennixConsoleLogExtension
{

using namespace Engine;
using Fennix::FennixManager, Fennix::PanelRow, Fennix::PanelTab;
using VQPool::Pool;

REGISTER(ConsoleLogCheatView)
REGISTER(ConsoleLogDrawer)

static const ListEntry logTab(FennixManager::Tabs, 20, [] { return PanelTab{"Log", {}, "ConsoleLogCheatView"}; });

void ConsoleLogCheatView::OnStarted()
{
    // What is left from the window's start, cut to one page or to the store's limit: 250 lines and
    // a start of 200 give 50 rows.
    tableView->OnGetTotalCellItemCount = [this]
    { return std::min(int(queriedLogInfo.size()) - showStartIdx, drawMode == DrawMode::Page ? PageCount : ConsoleLogger::MaxSaveCount()); };
    // The height of 50 is also the divisor in FirstInView, so the two must change together.
    tableView->OnGetCellItemSize = [](int) { return Vector2(660, 50); };
    // Indices count from the window's start: row 2 of a page that starts at 100 is entry 102 of
    // the query.
    tableView->OnGetCellItem = [this](int index) -> Ptr<Node>
    {
        const Ptr<ConsoleLogDrawer> line = Pool::GetItem<ConsoleLogDrawer>(tableView->Content());
        line->Initialize(index, queriedLogInfo[size_t(showStartIdx + index)], this);
        return line->GetNode();
    };
    tableView->OnReleaseCellItem = [](Node& cell) { Pool::AbandonImmediate(cell); };
    std::vector<std::string> modes;
    // OnChangeDrawMode casts the chosen index straight to a DrawMode, so the options have to stand
    // in the order of the enum's values, from 0.
    for (const DrawMode mode : AllOf<DrawMode>()) modes.push_back(NameOf(mode));
    drawModeDropdown->SetOptions(std::move(modes));
    Pool::Subscribe(*this);
}

void ConsoleLogCheatView::OnDisabled()
{
    // Makes the next update reset the view, and until then keeps ShowLogs from filling the table.
    isJustShown = true;
    tableView->ClearAllCells();
}

void ConsoleLogCheatView::OnUpdate()
{
    // The flag is cleared before the reset runs. Were it still set, ShowLogs at the end of
    // ShowAllLog would return without drawing a row.
    if (std::exchange(isJustShown, false))
    {
        CloseDetailLog();
        CloseOption();
        ShowAllLog();
    }
    pageInfoText->SetText(PageInfo());
    // The toggles are read back from queryFlag at every update, so methods that overwrite it need
    // not touch them. A mask of several bits is on only when all are set: flags of 12 against
    // IgnoreAllError, 28, leave that toggle off.
    const auto show = [&](Toggle& toggle, int mask) { toggle.SetOn((queryFlag & mask) == mask, false); };
    show(*ignoreInfoToggle, IgnoreInfo);
    show(*ignoreWarningToggle, IgnoreWarning);
    show(*ignoreErrorToggle, IgnoreAllError);
    show(*ignorePlatformToggle, IgnorePlatformLog);
}

// ---- which lines

void ConsoleLogCheatView::ReQueryLogs()
{
    // Accepts runs while the logger's mutex is held, so it must not call a ConsoleLogger method
    // that locks it again.
    queriedLogInfo = ConsoleLogger::QueryLogInfos([this](const LogInfo& info) { return Accepts(info); });
    // An old start could lie beyond the end of a shorter result.
    showStartIdx = 0;
    ShowLogs();
}

// Only the text is lowered here, so the word has to arrive in lower case.
static bool Contains(const std::string& text, const std::string& word) { return InSmallLetters(text).find(word) != std::string::npos; }

bool ConsoleLogCheatView::Accepts(const LogInfo& info) const
{
    if (!IsBlank(searchWord) && !Contains(info.Title, searchWord) && !(searchIncludeStackTrace && Contains(info.StackTrace, searchWord)))
        return false;
    if ((queryFlag & IgnorePlatformLog) && info.IsFromPlatform()) return false;
    // A type's bit is 1 shifted by its value less one: Log 1 gives 1, Warning 2 gives 2, Exception
    // 5 gives 16. None is -1 and would shift by a negative amount, so it is let through first.
    return info.Type == CustomLogType::None || !(queryFlag & 1 << (int(info.Type) - 1));
}

void ConsoleLogCheatView::ShowAllLog()
{
    // Set before ClearSearchWindow, whose query is the only one that runs here.
    queryFlag = IgnoreNothing;
    ClearSearchWindow();
}

void ConsoleLogCheatView::ShowErrorLog()
{
    // Replaces all the flags, so the platform filter is dropped as well, while the search word
    // goes on applying.
    queryFlag = IgnoreInfo | IgnoreWarning;
    ReQueryLogs();
}

void ConsoleLogCheatView::OnChangeDrawMode(int selectedIndex)
{
    drawMode = DrawMode(selectedIndex);
    ReQueryLogs();
}

void ConsoleLogCheatView::OnChangeSearchWindow(std::string word) { searchWord = InSmallLetters(word); } // for the next query

void ConsoleLogCheatView::ClearSearchWindow()
{
    searchWord.clear();
    searchWindow->SetValue("", false);
    ReQueryLogs();
}

void ConsoleLogCheatView::OnChangeSearchMode(bool includeStackTrace)
{
    searchIncludeStackTrace = includeStackTrace;
    ReQueryLogs();
}

void ConsoleLogCheatView::OnChangeFilter(int mask, bool isHidden)
{
    // The mask may hold several bits, and the others stay as they are: 2 with mask 28 becomes 30
    // when hidden, and 2 again when shown.
    queryFlag = isHidden ? queryFlag | mask : queryFlag & ~mask;
    ReQueryLogs();
}

// ---- the list

void ConsoleLogCheatView::ShowLogs()
{
    if (isJustShown) return; // it has no lines while nobody sees it
    tableView->RefreshAll(true);
    tableView->Stop();
}

/// The list may be pulled beyond its beginning.
int ConsoleLogCheatView::FirstInView() const { return std::max(int(tableView->Content().AnchoredPosition().y / 50), 0); }

void ConsoleLogCheatView::Turn(int direction)
{
    // The long list has no pages, so it moves 100 rows from the one now on top; from row 30, a
    // turn back is clamped to row 0.
    if (drawMode == DrawMode::ScrollAll)
    {
        tableView->FocusItem(std::clamp(FirstInView() + direction * PageCount, 0, int(queriedLogInfo.size())), 0, 0.2f);
        return;
    }
    const int next = showStartIdx + direction * PageCount;
    // At either end nothing moves: 250 lines have the starts 0, 100 and 200, and both -100 and 300
    // are refused.
    if (next < 0 || next >= int(queriedLogInfo.size())) return;
    showStartIdx = next;
    ShowLogs();
}

std::string ConsoleLogCheatView::PageInfo() const
{
    const int total = int(queriedLogInfo.size());
    if (drawMode == DrawMode::ScrollAll)
    {
        // Counted from 1 for the reader: 12 rows from index 14 read 15~26. With no rows the end
        // equals the start instead of falling below it.
        const int first = FirstInView() + 1;
        return fmt::format("{}~{} (Total:{})", first, first + std::max(tableView->ShownCount() - 1, 0), total);
    }
    if (total == 0) return "검색결과 없음 / nothing found";
    // 250 lines with a start of 200 read 201~250 (3/3). Adding 99 before the division rounds the
    // number of pages up.
    return fmt::format("{}~{} ({}/{})", showStartIdx + 1, std::min(showStartIdx + PageCount, total), showStartIdx / PageCount + 1,
                       (total + PageCount - 1) / PageCount);
}

void ConsoleLogDrawer::Initialize(int index, const LogInfo& info, Ptr<ConsoleLogCheatView> owner)
{
    static const std::map<CustomLogType, std::string_view> prefixes{{CustomLogType::Warning, "<color=yellow>(Warning)</color> "},
                                                                    {CustomLogType::Error, "<color=orange>(Error)</color> "},
                                                                    {CustomLogType::Assert, "<color=red>(Assert)</color> "},
                                                                    {CustomLogType::Exception, "<color=red>(Exception)</color> "}};
    view = owner;
    // A copy, because the next query replaces the vector that info points into while this row may
    // still be touched.
    myInfo = info;
    // Log and None have no entry and so get no prefix.
    const auto prefix = prefixes.find(info.Type);
    logText->SetText(fmt::format("({}) {}[{}] {}", index, prefix == prefixes.end() ? "" : prefix->second, info.LogTime.ToString("hh:mm:ss"),
                                 info.Title));
}

// ---- one line

void ConsoleLogCheatView::DrawDetailLog(const LogInfo& info)
{
    detailLoggerRoot->SetActive(true);
    detailLogDesc->SetText(fmt::format("[{}]\nElapsed Time: {:.1f}s ({} Frame) from StartUp\nLog Level: {}\n\n{}\n\nStack Trace... \n{}",
                                       info.LogTime.ToString(), info.ElapsedSecondSinceStartUp, info.FrameCount, NameOf(info.Type),
                                       info.Title, info.StackTrace));
}

void ConsoleLogCheatView::CopyDetailLog() const
{
    // Read from the label, so the clipboard gets just what the pane holds. A closed pane or an
    // empty text leaves the clipboard as it was.
    const std::string text = detailLogDesc->GetText();
    if (detailLoggerRoot->IsActive() && !text.empty()) Clipboard::Get().SetText(text);
}

void ConsoleLogCheatView::ChangeDetailLogColorMode()
{
    isDarkMode = !isDarkMode;
    const Color dark(0.2f, 0.2f, 0.2f), light(1, 1, 1);
    detailLogBg->SetColor(isDarkMode ? dark : light);
    detailLogDesc->SetColor(isDarkMode ? light : dark);
}

// ---- the store

void ConsoleLogCheatView::OpenOption()
{
    using Fennix::PanelValue;
    optionRoot->SetActive(true);
    // Fits the logger's whole-number getters and setters to a slider that works in floats; the
    // fraction is cut off, so 1999.9 sets 1999.
    const auto limit = [](int (*get)(), void (*set)(int))
    { return PanelValue<float>{[=] { return float(get()); }, [=](float count) { set(int(count)); }}; };
    options->Show({
        PanelRow::Switch("Capture",
                         {ConsoleLogger::IsRunning, [](bool isOn) { isOn ? ConsoleLogger::Activate() : ConsoleLogger::Stop(); }}),
        PanelRow::Info(
            []
    {
        // The two counts lock the store one after the other, so a line logged in between can make
        // them differ by it.
        return fmt::format("{0}\n현재 저장된 로그: {1}개 (에러 로그 {2}개)\nLines: {1}, errors: {2}",
                           ConsoleLogger::IsRunning() ? "<color=blue>로그 수집 중... / capturing</color>"
                                                      : "<color=red>로그 수집 중단됨 / stopped</color>",
                           ConsoleLogger::CurrentLogCount(), ConsoleLogger::CurrentErrorLogCount());
    }),
        PanelRow::Slider("Lines at most", {0, 10000, 0, "{:.0f}"}, limit(ConsoleLogger::MaxSaveCount, ConsoleLogger::SetMaxCount)),
        PanelRow::Slider("Errors that stay", {0, 5000, 0, "{:.0f}"},
                         limit(ConsoleLogger::MaxSaveCountForErrorLog, ConsoleLogger::SetMaxErrorCount)),
        PanelRow::Buttons({{"Forget all but errors",
                            [this]
    {
        // The list holds copies, so without the new query the forgotten lines would stay on show.
        ConsoleLogger::ClearExceptError();
        ReQueryLogs();
    }},
                           {"Forget all",
                            [this]
    {
        ConsoleLogger::ClearAll();
        ReQueryLogs();
    }}}),
    });
}

}
