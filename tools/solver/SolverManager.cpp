/*
 * Turns a text such as "1-50,75" into level numbers and has the current handler play them in turn,
 * each up to playCount times. The text is read and the levels are drawn before the first play, so
 * a mistake in them reaches the caller as an exception. Play holds the one loop and passes each
 * finished record to a report; for a run with a sheet that report feeds both the rows and a tally
 * for the closing message. Handler, cancellation and progress are static, so whoever asks sees the
 * same run.
 */
#include "tools/solver/SolverManager.h"

#include "engine/core/Patience.h"
#include "engine/core/Words.h"
#include "foundation/config/Configuration.h"
#include "foundation/utility/CollectionExtension.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/MessageBoxPopup.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/UnsavedWork.h"
#include "platform/core/native/NativeInterface.h"
#include "tools/makers/SheetWriter.h"

namespace Custom
{

/// "3", "3-7", "-7" or "3-"; anything else has none. What stands behind a second dash does not count.
static void AddLevels(std::vector<int>& levels, std::string_view item, int last)
{
    const size_t dash = item.find('-');
    // An empty side keeps these values: with last 40, "-7" means 1 to 7, "38-" means 38 to 40, and
    // a bare "-" all 40.
    int from = 1, to = last;
    // A lone number is not compared with last, and one that cannot be read is dropped silently,
    // whereas a range with an unreadable side throws.
    if (dash == item.npos)
    {
        if (FromText(from, Trim(item))) levels.push_back(from);
        return;
    }
    const std::string_view rest = item.substr(dash + 1);
    const std::string_view begin = Trim(item.substr(0, dash)), end = Trim(rest.substr(0, rest.find('-')));
    if (!FromText(from, begin) && !begin.empty()) throw std::invalid_argument(fmt::format("the levels {} begin with no number", item));
    if (!FromText(to, end) && !end.empty()) throw std::invalid_argument(fmt::format("the levels {} end with no number", item));
    constexpr int most = 100'000; // a mistyped end would fill the memory
    // An end just one below the beginning passes and adds nothing, so "1-" with last 0 gives an
    // empty list instead of an error.
    if (to < from - 1) throw std::out_of_range(fmt::format("the levels {} end before they begin", item));
    // Both ends count: 1-100000 differs by 99999 and passes, 1-100001 does not. The limit holds
    // for one item, not for the whole list.
    if (int64_t(to) - from >= most) throw std::out_of_range(fmt::format("the levels {} are too many", item));
    for (int level = from; level <= to; ++level) levels.push_back(level);
}

std::vector<int> SolverManager::LevelList(const std::string& text, int last)
{
    std::vector<int> levels;
    for (const auto item : std::views::split(text, ',')) AddLevels(levels, std::string_view(item.begin(), item.end()), last);
    return levels;
}

void SolverManager::CheckLevels(const std::string& levels)
{
    if (LevelList(levels, GetLastLevelIndex()).empty())
        throw std::invalid_argument(fmt::format("\"{}\" names no levels. Which ones? As in 1-50,75", levels));
}

std::vector<int> SolverManager::Drawn(const SolverSetting& setting)
{
    std::vector<int> levels = LevelList(setting.levels, handler->GetLastLevelIndex());
    if (!setting.randomMode) return levels;
    levels = Q7NModule::Utility::Shuffle(levels);
    // The count is raised to 0 before the cast, since a negative one would become a huge size_t.
    // From 50 levels a count of 10 leaves 10, and a count of 80 leaves all 50.
    levels.resize(std::min(levels.size(), size_t(std::max(setting.randomModeCount, 0))));
    return levels;
}

// Needs a handler. As this is no coroutine itself, a bad level text throws here, at the call, and
// not later inside the task.
Task<> SolverManager::StartSolver(SolverSetting setting, Report report)
{
    std::vector<int> levels = Drawn(setting);
    return Play(std::move(setting), std::move(levels), std::move(report));
}

Task<> SolverManager::Play(SolverSetting setting, std::vector<int> levels, Report report)
{
    run.Renew();
    const Cancellation::Token token = run.GetToken();
    // Held for the whole run, so that choosing another solver meanwhile neither swaps nor destroys
    // the one that is playing.
    const Ref<SolverHandler> player = handler;
    // Without this flag IsActive would be true before the first run, when nothing has been
    // cancelled yet.
    hasRun = true;
    for (const int level : levels)
        for (int play = 1; play <= std::max(setting.playCount, 1) && !token.IsCancelled(); ++play)
        {
            progress = {int(levels.size()), level, play - 1};
            SolverRecord record = co_await player->Play(level, setting.allowedMoveMultiplier, token);
            // Comes before the record is counted or reported, so a play cut short leaves no trace.
            // The outer loop still steps through the other levels, but their inner loops end at
            // once.
            if (token.IsCancelled()) break;
            record.TryNumber = progress.plays = play;
            Q7NLogger::Log("<color=lime>OnLevelFinished: {0}</color>", record.EndResult == SolverEnd::WIN ? "True" : "False");
            report(record);
            co_await Frame.Next();
            if (setting.advanceAfterWinning && record.EndResult == SolverEnd::WIN) break;
        }
    // The end of a run is marked by cancelling it, which makes IsActive false. If the token is
    // cancelled already, run may have been renewed for a later run, which Cancel would stop.
    if (!token.IsCancelled()) run.Cancel();
}

/// The last board of a run waits for nobody: whoever stops a solver, or lets it end, is back in the lobby.
static Task<> LeaveLevel()
{
    constexpr double patience = 30; // for one that is just opening
    co_await AtMostRealTime(patience, [] { return !SwitchSceneManager::OnLoading; });
    const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
    // Asked after the wait, because another run may have begun by then, or the level on the screen
    // may be one that no solver opened.
    if (!SolverManager::IsActive() && CurrentGameData::PlaySceneHandler && level && level->isSolver) LevelRoad::GoOn(*level, {});
}

std::string SolverManager::SheetId() { return Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("SolverResult_SheetId", ""); }

Task<> SolverManager::PlayIntoSheet(SolverSetting setting, std::vector<int> levels)
{
    const auto sheet = New<SheetWriter>(SheetId(), setting.sheetName, SolverRecord::Header());
    // Shared, because the report is copied into Play while the message at the end reads the same
    // counts.
    const auto tally = std::make_shared<SolverTally>();
    const auto add = [=](const SolverRecord& record)
    {
        sheet->Add(record.GetValue());
        tally->Add(record);
    };
    const Task<> played = Play(std::move(setting), std::move(levels), add);
    sheet->Open();
    co_await played;
    co_await LeaveLevel();
    if (tally->ended == 0 && tally->cancelled.empty()) co_return; // it was stopped at once
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; });
    PopupUtility::Queue<MessageBoxPopup>({"SOLVER", tally->Plays() + "\n" + tally->Cancelled(), "ok", ""});
}

void SolverManager::StartSolver(SolverSetting setting)
{
    if (!handler) return Vorteq::NativeInterface::ShowAlert("Error", "Require ISolverHandler", "OK", {});
    CheckLevels(setting.levels);
    // Drawn once and handed on, so the levels checked below are the very ones played; a second
    // draw could give others.
    const std::vector<int> levels = Drawn(setting);
    // One existing level is enough. An empty draw, as with a random count of 0, also ends here,
    // since none_of is true for an empty list.
    if (std::ranges::none_of(levels, [](int level) { return handler->HasLevel(level); }))
        throw std::invalid_argument(fmt::format("None of these levels is there: {}", setting.levels));
    if (IsBlank(setting.sheetName)) Q7NLogger::Log("시트 이름을 적지 않으면 로그를 보내지 않습니다.");
    // Captures copies, as the start may be put off until after this function has returned.
    const auto play = [setting, levels] { return PlayIntoSheet(setting, levels); };
    if (SolverConfigHelper::WithView.get()) UnsavedWork::Leave(play).Start(); // its levels open on a page of their own
    else play().Start();
}

}
