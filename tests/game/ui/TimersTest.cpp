/*
 * Checks the clock events, the wording of time spans and the countdown text against a calendar
 * that advances with the frames. The fixture starts that calendar at a fixed local time and sets
 * up the sandbox, the language and the timers before Worker::Begin. Tests then jump with
 * Calendar::Pass and run frames, in which the beats and texts catch up.
 */
#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/scene/Node.h"
#include "game/app/LocalizationMediator.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/TimerManager.h"
#include "game/ui/time/TextTimer.h"
#include "sandbox/Sandbox.h"
#include "tests/foundation/FoundationTest.h"

using namespace Engine;
using RegularEventInvoker::Worker, Utility::TimerManager;

struct TimersTest : FoundationTest
{
    TimersTest()
    {
        Calendar::FollowFrames(DateTime(2030, 3, 3, 10, 30, 0).ToUniversalTime());
        Sandbox::Install();
        LocalizationMediator::Initialize();
        LocalizationMediator::ChangeLanguage(DeviceLanguage::English);
        TimerManager::Initialize();
        Worker::Begin();
    }
    ~TimersTest() override
    {
        // The world goes first, by hand, since as a member it would otherwise outlive the sandbox
        // that is removed next.
        world->DestroyNow();
        Sandbox::Remove();
    }
    Ref<Node> world = Node::Create("World");
};

TEST_F(TimersTest, TellsSecondsHoursAndDays)
{
    struct Daily : Component, RegularEventInvoker::IDayChangedEvent
    {
        void OnDayChanged() override { ++days; }
        int days = 0;
    };
    const Ref<Node> hidden = Node::Create("Hidden", world);
    const Daily& daily = hidden->Add<Daily>();
    // Inactive before the importer is added, yet it must still be told of both day changes.
    hidden->SetActive(false);
    world->Add<RegularEventInvoker::DayChangedEventImporter>();

    std::string beats;
    Worker::OnDayChanged.Add(*world, [&] { beats += "d"; });
    Worker::DoEveryHour.Add(*world, [&] { beats += "h"; });
    Worker::DoEverySecond.Add(*world, [&] { beats += "s"; });
    Program::Steps(30);
    // A jump gives one beat of a kind, however long it is. From 10:30, one hour leads to 11:30 and
    // "sh"; 24 more lead to 11:30 the next day, where the hour is unchanged, so "sd"; 13 more lead
    // to 00:30, where both differ, so "shd".
    for (const double hours : {0., 1., 24., 13.})
    {
        beats += " ";
        Calendar::Pass(TimeSpan::FromHours(hours));
        Program::Steps(60);
    }
    EXPECT_EQ(beats, "s s sh sd shd");
    EXPECT_EQ(daily.days, 2);
}

TEST_F(TimersTest, WordsASpan)
{
    // The short form drops the seconds once there are hours. A negative span is worded without its
    // sign: -90 seconds give 01:30.
    for (const auto& [span, full, brief] : {std::tuple{TimeSpan(1, 0, 0, 0), "1d 0h", "1d 0h"},
                                            {TimeSpan(23, 59, 59), "23:59:59", "23:59"},
                                            {TimeSpan(0, 59, 59), "59:59", "59:59"},
                                            {TimeSpan(0, 0, -90), "01:30", "01:30"}})
    {
        EXPECT_EQ(TimerManager::TimeToString(span), full);
        EXPECT_EQ(TimerManager::TimeToShortString(span), brief);
    }
    LocalizationMediator::ChangeLanguage(DeviceLanguage::Korean);
    EXPECT_EQ(TimerManager::TimeToString(TimeSpan(2, 5, 7, 0)), "2일 5시간");
}

TEST_F(TimersTest, ACountdownThatWasSeenRunningFinishesOnce)
{
    // The first child with a text is inactive, so the timer has to pass it over and write to the
    // one that is shown.
    Node::Create("Hidden", world)->SetActive(false);
    world->Child(0).Add<Text>();
    const Text& text = Node::Create("Shown", world)->Add<Text>();
    CountdownText& timer = world->Add<CountdownText>();
    int finishes = 0;
    timer.OnFinished.Add(*world, [&] { ++finishes; });
    Program::Steps(2);
    // 70 frames take about 1.2 of the 90.5 seconds, which leaves 89.3 and reads 01:29.
    timer.CountDownTo(PlayerPrefsHelper::Now().AddSeconds(90.5));
    Program::Steps(70);
    EXPECT_EQ(text.GetText(), "01:29");

    world->SetActive(false);
    // The end passes while the timer is inactive and is not reported then. On waking the text is
    // right at once, and the event comes once and is not repeated over the next 70 frames.
    Calendar::Pass(TimeSpan(0, 5, 0));
    Program::Steps(70);
    EXPECT_EQ(finishes, 0);
    world->SetActive(true);
    EXPECT_EQ(text.GetText(), "Finished");
    Program::Steps(70);
    EXPECT_EQ(finishes, 1);
}
