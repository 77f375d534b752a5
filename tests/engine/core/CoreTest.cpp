/*
 * Runs coroutines of counted objects frame by frame and checks when they resume, how they fail or
 * are cancelled, and how long their objects live. The coroutines write to events, the failure
 * handler writes to failures, and View's destructor counts in destroyed. The fixture clears all
 * three before a test and cancels the waits left over after it. Events() empties what it returns,
 * so a check sees just what is new.
 */
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/GuardEach.h"

using namespace Engine;

namespace
{

std::string failures, events;
int destroyed = 0;

struct IView
{
    virtual ~IView() = default;
    virtual std::string Name() const = 0;
};

struct View : Object, IView
{
    ~View() override { ++destroyed; }
    std::string Name() const override { return "view"; }

    Task<int> Play(int frames)
    {
        for (int i = 0; i < frames; ++i) co_await Frame.Next();
        co_return frames;
    }

    Task<int> Break()
    {
        co_await Frame.Next();
        throw std::runtime_error("broken");
        co_return 1;
    }

    Task<> Show()
    {
        events += std::to_string(co_await Break()) + " "; // logged, and the neutral value comes back
        events += std::to_string(co_await Play(2)) + " ";
        try
        {
            co_await Break().OrThrow();
        } // this caller wants the failure itself
        catch (const std::exception& failure)
        {
            events += failure.what();
        }
    }

    Task<> Sleep(Cancellation::Token token)
    {
        events += "asleep ";
        co_await Frame.Delay(100, token);
        events += "never ";
    }

    Task<> Turn(Cancellation::Token token)
    {
        // Awaited without OrThrow, a cancelled Sleep does not stop its caller.
        co_await Sleep(token);
        events += "goes on";
    }
};

struct Popup : Object
{
    Completion<int> closed{*this};
    void Destroy() { Retire(); }
    Task<> AwaitClose() { events += std::to_string(co_await closed.Wait()); }
};

// The views' owners go out of scope before the frame comes, so the arguments have to keep them
// alive, even the one passed as a plain reference to an interface.
Task<> Greet(Ptr<View> first, IView& second, std::vector<Ptr<View>> others)
{
    co_await Frame.Next();
    events += first->Name() + second.Name() + others.front()->Name();
}

Task<> Hear(Task<int> task)
{
    try
    {
        co_await task.OrThrow();
    }
    catch (const std::exception&)
    {
        events += "x";
    }
}

Task<> WaitFor(bool fails)
{
    co_await Frame.Until([fails]
    {
        if (fails) throw std::runtime_error("no");
        return true;
    });
    events += "on";
}

Task<> Mark(std::string name, int frames, FramePhase phase = FramePhase::Update)
{
    while (frames--)
    {
        co_await Frame.Next(phase);
        events += name;
    }
}

class Core : public testing::Test
{
protected:
    Core()
    {
        failures = events = "";
        destroyed = 0;
        // The handler is a plain function pointer and can capture nothing, so it writes to a
        // global.
        Reports::Failed = [](const std::exception_ptr&, const std::source_location& where) { failures += where.function_name(); };
    }
    ~Core() override
    {
        Frame.CancelAll();
        Reports::Failed = reported;
    }
    // Set before the constructor's body runs, so it holds the earlier handler, which the
    // destructor puts back.
    void (*const reported)(const std::exception_ptr&, const std::source_location&) = Reports::Failed;

    static void Step(int frames)
    {
        while (frames--) Frame.Step(1 / 60.f);
    }
    static std::string Events() { return std::exchange(events, {}); }
};

TEST_F(Core, AnObjectOutlivesItsLastOwnerUntilItsOperationsEnd)
{
    New<View>()->Show().Start();
    // The temporary was the last owner; from here on the running Show keeps the view until it
    // ends, four frames later.
    EXPECT_EQ(destroyed, 0);
    Step(10);
    EXPECT_EQ(Events(), "-999999999 2 broken");
    EXPECT_EQ(destroyed, 1);
    EXPECT_NE(failures.find("Break"), std::string::npos);

    {
        Ref<View> a = New<View>(), b = New<View>(), c = New<View>();
        Greet(a, *b, {c}).Start();
    }
    Step(1);
    EXPECT_EQ(Events(), "viewviewview");
    EXPECT_EQ(destroyed, 4);
}

TEST_F(Core, ACancelledWaitEndsItsOperationAndTheCallerGoesOn)
{
    Cancellation page;
    New<View>()->Turn(page.GetToken()).Start();
    page.Cancel();
    Step(1);
    EXPECT_EQ(Events(), "asleep goes on");
    EXPECT_EQ(failures, "");
}

TEST_F(Core, ACompletionResumesInsideTheCallAndEndsWithItsObject)
{
    auto popup = New<Popup>();
    popup->AwaitClose().Start();
    popup->closed.Set(7);
    EXPECT_EQ(Events(), "7");
    popup->AwaitClose().Start();
    Weak<Popup> shown = popup;
    popup->Destroy();
    EXPECT_EQ(Events(), "-999999999");
    // After Destroy even the owning reference tests as false, though Get() still gives the object
    // it holds.
    EXPECT_TRUE(!shown && !popup && !Weak<Popup>(popup) && popup.Get());
}

TEST_F(Core, WaitsKeepTheirOrderAndFailAlone)
{
    WaitFor(true).Start();
    WaitFor(false).Start();
    Step(1);
    EXPECT_EQ(Events(), "on");
    EXPECT_NE(failures, "");
    Mark("a", 2).Start();
    Mark("b", 2).Start();
    Mark("late ", 1, FramePhase::Late).Start();
    // Step does not reach the late phase, or "late" would stand after the first "ab".
    Step(3);
    Frame.Run(FramePhase::Late);
    EXPECT_EQ(Events(), "abablate ");
}

TEST_F(Core, EverybodyWhoWaitsHearsOfAFailure)
{
    static View still;
    Task<int> task = still.Break();
    // Both hold the same task, and its one failure is thrown to both.
    Hear(task).Start();
    Hear(task).Start();
    Step(1);
    EXPECT_EQ(Events(), "xx");
}

TEST_F(Core, ReachingThroughAnAbsentObjectIsAnOrdinaryFailure)
{
    Ptr<View> none;
    EXPECT_FALSE(Guard([&] { return none->Name() == "view"; }));
    EXPECT_NE(failures, "");
    Weak<IView> watched;
    {
        auto view = New<View>();
        watched = view;
        EXPECT_TRUE(watched);
    }
    EXPECT_FALSE(watched);
}

TEST_F(Core, AFailureCostsTheNextElementsNothing)
{
    GuardEach(std::string("abc"), [](char each)
    {
        events += each;
        // Two of three calls throw, and the loop still comes to c.
        if (each != 'c') throw std::runtime_error("no");
    });
    EXPECT_EQ(Events(), "abc");
    EXPECT_NE(failures, "");
}

Task<> Race(Task<int> slow, Task<int> fast, Cancellation::Token token)
{
    // First gives the index of the task that is done first: 1 for fast.
    events += std::to_string(co_await First(slow, fast));
    try
    {
        // The token ends this wait but not slow itself, which still gives its 9 below.
        co_await OrCancelled(slow, token).OrThrow();
    }
    catch (const Cancelled&)
    {
        events += " cancelled";
    }
    events += " " + std::to_string(co_await OrCancelled(slow, {}));
}

TEST_F(Core, TheFirstOfSeveralEndsTheWaitAndATokenShortensIt)
{
    auto view = New<View>();
    Cancellation patience;
    Race(view->Play(9), view->Play(2), patience.GetToken()).Start();
    Step(4);
    EXPECT_EQ(Events(), "1");
    patience.Cancel();
    EXPECT_EQ(Events(), " cancelled");
    Step(6);
    EXPECT_EQ(Events(), " 9");
}

TEST_F(Core, AtTheEndEverythingThatWaitsIsWoundUp)
{
    New<View>()->Turn({}).Start();
    Frame.CancelAll();
    // Unlike a cancelled token, CancelAll does not let Turn go on after its Sleep.
    EXPECT_EQ(Events(), "asleep ");
    EXPECT_EQ(Frame.WaitCount(), 0);
    EXPECT_EQ(destroyed, 1);
}

}
