/*
 * Checks when and in which order delayed actions, main-thread actions, task sets and spread-out
 * actions run. Each piece of work appends to the shared string notes, so its text shows the order,
 * and stepping the program frame by frame shows the timing.
 */
#include "platform/core/tasks/TaskManager.h"
#include "platform/core/tasks/TaskRunner.h"
#include "platform/core/tasks/TaskSets.h"
#include "tests/platform/core/PhoneTest.h"

using namespace Engine;
using namespace Vorteq;
using testing::HasSubstr;

class PlatformTasks : public PhoneTest
{
protected:
    // Notes one letter per frame. An opening bracket notes nothing itself but yields a nested
    // routine, so "a(b" comes out as "axyb". The text is taken by value because the routine
    // outlives the call.
    Tasks::Routine Say(std::string letters)
    {
        for (const char letter : letters)
        {
            if (letter == '(') co_yield {.nested = Say("xy")};
            else
            {
                notes += letter;
                co_yield {};
            }
        }
    }
    std::function<void()> Note(std::string text)
    {
        return [this, text] { notes += text; };
    }

    std::string notes;
};

TEST_F(PlatformTasks, ActionsComeAfterTheirFramesAndSeconds)
{
    TaskManager::DoSecondsAfter(Note("s"), 0.1f);
    // Added in falling order to show that the frame count decides: 0 runs within the call, 1 and 2
    // after that many frames.
    for (const int frames : {2, 1, 0}) TaskManager::DoNextFrame(Note(std::to_string(frames)), frames);
    EXPECT_EQ(notes, "0");
    Program::Step();
    EXPECT_EQ(notes, "01");
    // With time standing still, frames are still counted, so "2" comes, but the 0.1 seconds don't
    // run on. They need about 6 frames at 60 per second, which the 7 steps below provide.
    Frame.TimeScale = 0;
    Program::Steps(20);
    EXPECT_EQ(notes, "012");
    Frame.TimeScale = 1;
    Program::Steps(7);
    EXPECT_EQ(notes, "012s");

    TaskManager::DoNextFrame(Note("stopped"));
    // Destroying the runner drops what it was waiting for. The next call must work again with a
    // new one.
    TaskRunner::Instance().Destroy();
    TaskManager::DoNextFrame(Note("n"));
    Program::Steps(2);
    EXPECT_EQ(notes, "012sn");
}

TEST_F(PlatformTasks, OtherThreadsActionsRunInOrderInTheNextFrame)
{
    std::thread([&]
    {
        TaskManager::ExecuteOnMainThread(Note("a"));
        TaskManager::ExecuteOnMainThread([] { throw std::runtime_error("oops"); });
        // An empty action is tolerated, and the exception before it is logged without stopping
        // "b".
        TaskManager::ExecuteOnMainThread({});
        TaskManager::ExecuteOnMainThread(Note("b"));
    }).join();
    // On the main thread the action runs at once, ahead of those already queued by the other
    // thread.
    TaskManager::ExecuteOnMainThread(Note("now "));
    EXPECT_EQ(notes, "now ");
    Program::Step();
    EXPECT_EQ(notes, "now ab");
    EXPECT_THAT(said, HasSubstr("TaskComponent.Update Exception: "));
}

TEST_F(PlatformTasks, SetsRunInSeriesOrInTurns)
{
    const auto parallel = New<Tasks::ParallelTasks>();
    parallel->Add(Say("123"));
    parallel->Add(Say("AB"));
    const auto serial = New<Tasks::SerialTasks>();
    serial->Add(Say("a(b"));
    serial->Add(parallel);
    serial->Add(New<Tasks::FuncTask>(Note("f")));
    serial->onComplete.Add(Note("."));

    TaskRunner::Instance().RunManaged(serial->GetEnumerator());
    Program::Step();
    TaskRunner::Instance().PauseManaged();
    Program::Steps(5);
    EXPECT_EQ(notes, "a");
    // A paused set makes no progress but still counts as running.
    EXPECT_TRUE(serial->IsRunning());
    TaskRunner::Instance().ResumeManaged();
    Program::Steps(40);
    // The serial set finishes "axyb" first, then the parallel one takes turns, 1A2B3, then "f"
    // runs and completion adds the dot.
    EXPECT_EQ(notes, "axyb1A2B3f.");
}

TEST_F(PlatformTasks, LongActionsAreSpreadOverFrames)
{
    const Task<> run = AsyncUtility::RunActions("Slow", 3, [&](int i)
    {
        notes += std::to_string(i);
        Calendar::Pass(TimeSpan::FromMilliseconds(60));
        return Task<>::Done();
    });
    // Each action takes 60 ms of calendar time. After two, 120 ms are over the limit, so the third
    // waits for the next frame.
    EXPECT_EQ(notes, "01");
    EXPECT_THAT(said, HasSubstr("RunActions: Slow: 2: overtime: 00:00:00.1200000"));
    Program::Step();
    EXPECT_TRUE(run.IsDone());
    EXPECT_THAT(said, HasSubstr("RunActions: Slow: END ALL : 00:00:00.1800000"));
}
