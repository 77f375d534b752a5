/*
 * Checks what keeps taps and the back key from the player while something is going on. A button
 * and an escape listener serve as probes: a case takes locks, taps and presses back, and counts
 * what still came through. The locks and the stack of listeners are shared by the whole program,
 * so each case has to release what it took.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/core/Log.h"
#include "engine/interface/Button.h"

using namespace Engine;
using namespace Q7NModule::Core;

namespace
{

class Listener : public Object, public IEscapeListener
{
public:
    void OnEscape() override { ++count; }
    std::string EscapeListenerName() const override { return "Listener"; }
    int count = 0;
};

class LocksTest : public ScreenTest
{
protected:
    LocksTest()
    {
        canvas->Add<Canvas>();
        button.SetSize({200, 100});
        button.Add<Image>();
        button.Add<Button>().Clicked.Add(*world, [this] { ++clicks; });
        // The handler outlives a case, so listeners of an earlier one are cleared here and this
        // one's in the destructor.
        EscapeButtonHandler::Instance().ClearListeners();
    }
    ~LocksTest() override
    {
        EscapeButtonHandler::Instance().ClearListeners();
        EscapeButtonHandler::Instance().SetEnableLog(false);
    }

    // Stands before button, whose initialiser needs it as the parent.
    Ref<Node> canvas = Node::Create("Canvas", world);
    Node& button = *Node::Create("Button", canvas);
    int clicks = 0;
};

TEST_F(LocksTest, AForcedReleaseFreesTheScreenAndLaterEndsLeaveOthersLocked)
{
    // Held in an optional so that it can be ended by hand at the awkward moment below.
    std::optional<ScreenMultiLock> stuck(std::in_place);
    ScreenMultiLock::Lock();
    ScreenMultiLock::UnlockAll();
    Tap(button);
    EXPECT_EQ(clicks, 1);
    {
        const ScreenMultiLock next;
        // This lock was already released by UnlockAll. If its end still lowered the count, it
        // would take away the lock of next and the tap would get through.
        stuck.reset();
        Tap(button);
        EXPECT_EQ(clicks, 1);
    }
    EXPECT_EQ(ScreenMultiLock::LockCount(), 0);
}

TEST_F(LocksTest, NothingIsHeardWhileOneHolds)
{
    const Ref<Listener> listener = New<Listener>();
    EscapeButtonHandler::Instance().PushListener(listener);
    const auto tryAll = [&]
    {
        Tap(button);
        PressBack();
        // Reads and clears both counts, so that a call reports only its own tap and key.
        return std::pair(std::exchange(clicks, 0), std::exchange(listener->count, 0));
    };
    EXPECT_EQ(tryAll(), std::pair(1, 1));
    {
        std::optional<ScreenLock> first(std::in_place);
        const ScreenLock second;
        first.reset();
        EXPECT_EQ(tryAll(), std::pair(0, 0)) << "of two effects on the board the first to end gave the screen back";
    }
    {
        const ScreenMultiLock outer("Wait");
        {
            const ScreenMultiLock inner;
        }
        EXPECT_EQ(tryAll(), std::pair(0, 0));
    }
    {
        // Holds back only the back key; the button still answers.
        const EscapeLock lock;
        EXPECT_EQ(tryAll(), std::pair(1, 0));
    }
    EXPECT_EQ(tryAll(), std::pair(1, 1));
}

TEST_F(LocksTest, TheLatestLookIsShownUntilTheLastIsLetGo)
{
    const auto look = []
    {
        const Node& shown = ScreenMultiLock::Indicator()->GetNode();
        return fmt::format("{} {:.1f} '{}' {}", shown.IsActive(), shown.Find("Curtain")->Get<Image>()->GetColor().a,
                           shown.Find("Message")->Get<Text>()->GetText(), shown.Find("Spinner")->IsActiveSelf());
    };
    ScreenMultiLock::Lock(true);
    EXPECT_EQ(look(), "true 0.8 'Loading...' true");
    ScreenMultiLock::Lock("Saving");
    EXPECT_EQ(look(), "true 0.8 'Saving' true");
    ScreenMultiLock::Lock({false, "", true});
    EXPECT_EQ(look(), "true 0.0 '' true");
    ScreenMultiLock::Lock();
    EXPECT_EQ(look(), "true 0.0 '' false");
    // Four locks were taken, with the look following the latest, and the fourth release hides the
    // indicator. The extra one below must not push the count under 0.
    for (int i = 0; i < 4; ++i) ScreenMultiLock::Unlock();
    EXPECT_EQ(look(), "false 0.0 '' false");
    ScreenMultiLock::Unlock(); // one too many
    EXPECT_EQ(ScreenMultiLock::LockCount(), 0);

    ScreenLock::Lock();
    ScreenLock::Lock();
    // Unlike the lock objects above, these static calls do not count: one Unlock undoes two Locks.
    ScreenLock::Unlock();
    EXPECT_FALSE(ScreenLock::IsLock());
}

TEST_F(LocksTest, TheStackOfListeners)
{
    EscapeButtonHandler& stack = EscapeButtonHandler::Instance();
    std::string log;
    const int hearing = Log::Heard.Add([&](LogLevel, std::string_view text, std::string_view)
    { log += std::string(text.substr(text.find('|') + 1)) + "\n"; });
    stack.SetEnableLog(true);
    const Ref<Listener> a = New<Listener>();
    stack.PushListener(a);
    stack.Insert(1, nullptr);
    stack.Insert(0, a);
    EXPECT_EQ(log, "EscapeButtonHandler >> Push: Listener, Current: (Listener)\n"
                   "EscapeButtonHandler >> Insert 1 : null, Current: (Listener, null)\n"
                   "EscapeButtonHandler >> Insert 0 : Listener, Current: (Listener, Listener, null)\n");
    Log::Heard.Remove(hearing);
    // Positions past the end change nothing, so the three entries remain.
    stack.Insert(5, a);
    stack.Remove(5);
    EXPECT_EQ(stack.Count(), 3);
    // The end of the list is the top. The null there is dropped and the listener below it is
    // called, which leaves two entries; the third pop below meets an empty stack.
    PressBack(); // what is gone leaves, and the next one hears it
    EXPECT_EQ(a->count, 1);
    stack.PopListener();
    stack.PopListener();
    stack.PopListener();
    EXPECT_EQ(stack.Count(), 0);
}

}
