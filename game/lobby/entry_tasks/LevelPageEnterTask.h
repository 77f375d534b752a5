#pragma once

#include "engine/core/Cancellation.h"
#include "engine/core/Describe.h"
#include "engine/core/OrderedList.h"
#include "game/levels/LevelPageParameters.h"

#include <list>

struct GainWhere;
class LevelEpisodeView;
class TabHome;

/// One step of an entry into the lobby, and the queue that runs them while the player's touches are held off. Features enter their steps
/// as an EntryStep; a step that runs may change the rest of the queue.
class LevelPageEnterTask : public Object
{
public:
    NAMED_MEMBER_ENUM(Result, None, Success, Error, StopTasks, DidNotShow)
    using Body = std::function<Engine::Task<Result>()>;
    struct Queue : Object, std::list<Ref<LevelPageEnterTask>>
    {};

    /// A body that gives no Result has succeeded when it ends.
    template <class Plain> static Body WithResult(Plain body)
    {
        if constexpr (std::convertible_to<Plain, Body>) return body;
        else return [body] { return Succeed(body()); };
    }

    template <class Plain> LevelPageEnterTask(std::string name, Plain task) : Name(std::move(name)), Task(WithResult(std::move(task))) {}

    const std::string Name;
    const Body Task;
    std::string ErrorMessage;

    /// Ends when the body has and no popup is open, or at once when the token is cancelled.
    Engine::Task<Result> Run(Cancellation::Token token);

    // ---- the queue

    [[clang::no_destroy]] static inline Ref<Queue> CurrentTasks = New<Queue>(); // with the one that runs
    [[clang::no_destroy]] static inline Weak<LevelPageEnterTask> CurrentRunningTask;

    // Of the entry for which it was last filled.
    [[clang::no_destroy]] static inline Weak<::LevelEpisodeView> LevelEpisodeView;
    [[clang::no_destroy]] static inline Weak<::TabHome> TabHome;
    static inline std::optional<LevelPageParameters> Param;

    static void SetEnterTasksFromPlayScene(const LevelPageParameters& param, Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home);
    static void SetFirstEnterTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home);
    static void SetJustRedrawTasks(Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home);

    /// Until none is left, one says stop, the token is cancelled or the player is on his way to another page.
    static Engine::Task<> ProcessAllTasks(Cancellation::Token token);
    static void HandleAllPopupAndScreenLock(Ptr<LevelPageEnterTask> task, Result result);

    /// Nothing is added when one of its name is queued. Without the other one it goes last or first.
    static void AddTaskAfter(std::string_view previousTask, Ref<LevelPageEnterTask> task, bool defaultLast);
    static void AddTaskBefore(std::string_view nextTask, Ref<LevelPageEnterTask> task, bool defaultLast);
    static bool RemoveTask(std::string_view name); // not the one that runs

    // ---- what steps of features call

    /// The next level's ready popup is to open when all else has been shown.
    static void AddShowReadyPopup();
    static Engine::Task<> AnimateLevelSceneUI();
    /// Gives so many minutes of unlimited lives for joining an event, and shows them.
    static Engine::Task<> ShowStartReward(std::string title, GainWhere where, int heartRewardMin);

private:
    template <class T> static Engine::Task<Result> Succeed(Engine::Task<T> task)
    {
        co_await task.OrThrow();
        co_return Result::Success;
    }
    static void AddTask(std::string_view anchor, bool isAfter, Ref<LevelPageEnterTask> task, bool defaultLast);
    static void Fill(const OrderedList<Ref<LevelPageEnterTask>()>& steps, std::optional<LevelPageParameters> param,
                     Ptr<::LevelEpisodeView> view, Ptr<::TabHome> home);
};
