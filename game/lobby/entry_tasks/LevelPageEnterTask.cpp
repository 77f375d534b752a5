/*
 * Fills the queue of steps for one kind of lobby entry and runs them one by one. A Set method must
 * come first, since it creates CurrentTasks; ProcessAllTasks then takes the front step, runs it,
 * clears away what it left open and removes it. Steps can change the queue meanwhile through
 * AddTask and RemoveTask, and Invitations reads CurrentRunningTask to know who is asking. An error
 * ends one step only; a cancelled entry or a change of scene drops all that are left.
 */
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"

#include "engine/core/Calls.h"
#include "engine/core/Clock.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/data/Purchases.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/SeasonThemeHelper.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"

/// What the icons open. Behind the last level it does not say again that more are coming.
static Task<> OpenNextToPlay()
{
    if (!Custom::PlayerInfo::IsClearedMaxLevel())
    {
        // Takes the step out if it still waits in the queue, so that it does not follow what is
        // opened here.
        LevelPageEnterTask::RemoveTask("MarshmallowCup");
        co_await Frame.Delay(0.2, Lobby::WhileEntered());
    }
    if (!NextToPlay::Open()) NextToPlay::OpenAfterLastLevel();
}

static Ref<LevelPageEnterTask> ReadyPopupTask() { return New<LevelPageEnterTask>("ShowReadyPopup", OpenNextToPlay); }

Task<LevelPageEnterTask::Result> LevelPageEnterTask::Run(Cancellation::Token token)
{
    if (!Task) co_return Result::Error;
    constexpr double toSeeWhatWasBought = 1;
    // Read before the step starts, so that a purchase made in it, or in a popup it left open,
    // shows as a changed time. Only then does the step last a second longer and wait for popups
    // once more.
    const DateTime lastPurchase = Purchases::LastTime();
    try
    {
        // Both waits end with the entry: the clean-up after a later end would close what the next one shows.
        const Result result = co_await OrCancelled(Task(), token).OrThrow();
        co_await OrCancelled(PopupUtility::WaitForPopupsToCloseAsync(), token).OrThrow();
        if (Purchases::LastTime() == lastPurchase) co_return result;
        co_await Frame.Delay(toSeeWhatWasBought, token);
        co_await OrCancelled(PopupUtility::WaitForPopupsToCloseAsync(), token).OrThrow(); // something may have opened by itself
        co_return result;
    }
    catch (const Cancelled&)
    {
        // Leaving the lobby is no failure: StopTasks makes ProcessAllTasks drop the remaining
        // steps without logging an error.
        co_return Result::StopTasks;
    }
    catch (const std::exception& failure)
    {
        const std::string calls = CallStack(failure).substr(0, 40); // enough to find the place
        ErrorMessage = fmt::format("{} | {} | {}", calls, ShortName(typeid(failure)), failure.what());
        co_return Result::Error;
    }
}

Task<> LevelPageEnterTask::ProcessAllTasks(Cancellation::Token token)
{
    // Guards against steps that keep refilling the queue: 51 may run, and if one still waits after
    // that, the queue is cleared.
    constexpr int mostRuns = 51;
    // Fill puts a new queue into CurrentTasks; with its own Ref this pass goes on working on the
    // one it began with.
    const Ref<Queue> tasks = CurrentTasks;
    const int switchCount = SwitchSceneManager::SwitchSceneCount;
    const Cancellation pass;
    // Runs beside the steps. Back from a level, it notes the first popup that is not a gain of
    // items, and from then on TakeTurn sends invitations away.
    Invitations::SeeWhatElseOpens(pass.GetToken()).Start();
    for (int runs = 0; !tasks->empty(); ++runs)
    {
        // A Ref of its own keeps the task, and the name that type refers to, alive after the
        // removal from the queue.
        const Ref<LevelPageEnterTask> task = tasks->front();
        const std::string& type = task->Name;
        if (runs >= mostRuns)
        {
            Q7NLogger::LogError("(LevelPageEnterTask.{0}.Kill) Infinite Loop on {0}!", type);
            CurrentTasks->clear();
            co_return;
        }

        Q7NLogger::Log("LevelPageEnterTask.ProcessAllTasks :: Start {}", type);
        // Set only while the step runs: TakeTurn reads its name, and RemoveTask refuses to take it
        // out.
        CurrentRunningTask = task;
        Result result = co_await task->Run(token);
        CurrentRunningTask = nullptr;

        // What comes only once must not be spent behind a loading screen; and the locks are the switch's now.
        const bool isLeaving = SwitchSceneManager::SwitchSceneCount != switchCount;
        if (!isLeaving) Guard([&] { HandleAllPopupAndScreenLock(task, result); });
        if (result == Result::Error) Q7NLogger::LogError("(LevelPageEnterTask.{0}.Run) Error on {0} | {1}", type, task->ErrorMessage);
        Q7NLogger::Log("LevelPageEnterTask.ProcessAllTasks :: End {} | Result: {}", type, NameOf(result));
        // Result::Error is not among these: the failed step is removed like any other and the next
        // one has its turn.
        if (result == Result::StopTasks || token.IsCancelled() || isLeaving)
        {
            Q7NLogger::Log("LevelPageEnterTask.ProcessAllTasks :: {} Process Canceled... | Last Task: {} - {}", tasks->size(), type,
                           NameOf(result));
            tasks->clear();
            co_return;
        }
        const auto tellWhy = [&type](const std::exception& failure)
        { return fmt::format("{0} on Remove {1} Task : {2}", ShortName(typeid(failure)), type, CurrentTasks->size()); };
        // The step is looked up instead of popped from the front, because while running it may
        // have put another one before itself. A count of 0 means that it was already gone.
        Guard([&]
        {
            if (ReportFailure(fmt::format("LevelPageEnterTask.{}.Remove", type), [&] { return tasks->remove(task); }, tellWhy) == 0)
                Q7NLogger::LogError("(LevelPageEnterTask.{0}.End) Cannot Find {0} in CurrentTasks! | {1}", type, CurrentTasks->size());
        });
    }
}

// Leaves a clear screen for the next step: open popups are closed and the multi-lock is released,
// while a plain ScreenLock is only logged.
void LevelPageEnterTask::HandleAllPopupAndScreenLock(Ptr<LevelPageEnterTask> task, Result result)
{
    using Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;
    const std::string type = task ? task->Name : "None";
    // A step that was cut short may well leave something open, so that is only logged; after any
    // other result it counts as an error.
    const auto report = [result](const std::string& message)
    {
        if (result == Result::StopTasks) Q7NLogger::Log("LevelPageEnterTask.HandleAllPopupAndScreenLock_{}", message);
        else Q7NLogger::LogError("(LevelPageEnterTask.HandleAllPopupAndScreenLock) {}", message);
    };
    if (PopupUtility::CurrentPopupCount() > 0)
    {
        report(fmt::format("OpenedPopup at {}, PopupName {}", type,
                           PopupUtility::CurrentPopup() ? PopupUtility::CurrentPopup()->GetName() : ""));
        PopupUtility::CloseAll();
    }
    // What holds this one goes on beside the steps: a comparison with the cloud save, a purchase.
    if (ScreenLock::IsLock()) Q7NLogger::Log("LevelPageEnterTask.HandleAllPopupAndScreenLock_Activated ScreenLock at {}", type);
    if (ScreenMultiLock::IsLock())
    {
        report(fmt::format("Activated ScreenMultiLock at {}", type));
        ScreenMultiLock::UnlockAll();
    }
}

// ---- the queue

void LevelPageEnterTask::Fill(const OrderedList<Ref<LevelPageEnterTask>()>& steps, std::optional<LevelPageParameters> param,
                              Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    Param = param;
    LevelEpisodeView = view;
    TabHome = home;
    // A new queue instead of a cleared one, as an earlier pass may still hold the old. It exists
    // even when automatic popups are skipped, so that the lookups by name have something to
    // search.
    CurrentTasks = New<Queue>();
    if (Define::SkipAutoPopup()) return;
    for (Ref<LevelPageEnterTask>& task : steps.Answers()) CurrentTasks->push_back(std::move(task));
}

void LevelPageEnterTask::SetEnterTasksFromPlayScene(const LevelPageParameters& param, Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    Fill(EntryStep::FromLevel, param, view, home);
    Invitations::Begin(true);
    if (CurrentTasks->empty()) return;
    if (SeasonThemeHelper::ThemeChange) Guard([&] { view->SetPrevTheme(); });
    // Goes before the cup step, or last if that is not queued. When OpenNextToPlay runs it removes
    // the cup step, unless the last level is cleared, so the two do not follow each other.
    if (param.goToNextLevel && Custom::PlayerInfo::HighestClearedLevelIndex() == 4) AddTaskBefore("MarshmallowCup", ReadyPopupTask(), true);
}

void LevelPageEnterTask::SetFirstEnterTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    Fill(EntryStep::First, std::nullopt, view, home);
    Invitations::Begin(false);
}

void LevelPageEnterTask::SetJustRedrawTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home)
{
    Fill(EntryStep::InPlace, std::nullopt, view, home);
    Invitations::Begin(false);
    // Must come after Begin, which sets it to false; with true, TakeTurn refuses every step of
    // this redraw.
    Invitations::hasOpened = true; // nobody has come in
}

void LevelPageEnterTask::AddShowReadyPopup() { AddTaskAfter("MarshmallowCup", ReadyPopupTask(), true); }

static auto FindQueued(std::string_view name)
{
    return std::ranges::find(*LevelPageEnterTask::CurrentTasks, name,
                             [](const Ref<LevelPageEnterTask>& task) { return std::string_view(task->Name); });
}

void LevelPageEnterTask::AddTaskAfter(std::string_view previousTask, Ref<LevelPageEnterTask> task, bool defaultLast)
{
    AddTask(previousTask, true, std::move(task), defaultLast);
}

void LevelPageEnterTask::AddTaskBefore(std::string_view nextTask, Ref<LevelPageEnterTask> task, bool defaultLast)
{
    AddTask(nextTask, false, std::move(task), defaultLast);
}

// With A, B, C queued and B as anchor, X goes to A, B, X, C or A, X, B, C. Without the anchor it
// goes last, or first if defaultLast is false.
void LevelPageEnterTask::AddTask(std::string_view anchor, bool isAfter, Ref<LevelPageEnterTask> task, bool defaultLast)
{
    Queue& tasks = *CurrentTasks;
    // A name is queued once at most by this way. The running step still stands in the queue, so it
    // cannot add a task with its own name.
    if (!Assertion::Check(bool(task), "(AddTaskAfter) task is null!") || FindQueued(task->Name) != tasks.end()) return;
    const auto found = FindQueued(anchor);
    if (found != tasks.end()) tasks.insert(isAfter ? std::next(found) : found, std::move(task));
    else tasks.insert(defaultLast ? tasks.end() : tasks.begin(), std::move(task));
}

bool LevelPageEnterTask::RemoveTask(std::string_view name)
{
    const auto found = FindQueued(name);
    // The running step stays, since ProcessAllTasks removes it itself and would log an error if it
    // were gone. False therefore means either not queued or running now.
    if (found == CurrentTasks->end() || found->Get() == CurrentRunningTask.IfAlive()) return false;
    CurrentTasks->erase(found);
    return true;
}
