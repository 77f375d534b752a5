/*
 * Checks a clock that follows a time server instead of the device, and the countdowns that run on
 * it. ServerTime fetches while Play or the steps run the program, and reports its progress through
 * a state handler. The answers come from sandbox servers, whose replies can be spoiled beforehand,
 * or from a UDP socket the test opens itself. Countdowns waits for a valid time before using
 * TimerManager, keeps the timers in a map, and moves the calendar to make them run out.
 */
#include "engine/core/Threads.h"
#include "platform/time/ServerTime.h"
#include "platform/time/TimeExtensions.h"
#include "platform/time/TimerManager.h"
#include "tests/Ground.h"
#include "tests/sandbox/SandboxTest.h"

#include <arpa/inet.h>

using namespace Engine;
using namespace Q7NModule::TimeUtility;
using testing::ElementsAre;

namespace
{

struct TrustedTime : SandboxTest
{
    std::vector<ServerTimeState> states;

    TrustedTime()
    {
        // Added before a test first touches Instance(), so the first Receiving is heard too.
        ServerTime::onServerTimeStateChangedHandler.Add([this](ServerTimeState state) { states.push_back(state); });
    }
    // Cut to minutes, so the moments spent fetching do not matter. The default argument is
    // evaluated anew at each call.
    static std::string Minute(DateTime time = ServerTime::Instance().GetServerTime()) { return time.ToString("yyyy-MM-dd HH:mm"); }
};

TEST_F(TrustedTime, RunsOnInTheBackgroundWhateverTheDevicesClockSays)
{
    Calendar::Set(DateTime(2030, 1, 1, 0, 0, 0, DateTime::Kind::Utc));
    DateTime now;
    // Until an answer arrives the call returns false but still fills in the device's time.
    EXPECT_FALSE(ServerTime::Instance().TryGetServerTime(now));
    EXPECT_EQ(Minute(now), "2030-01-01 00:00");
    Play(0.1);
    EXPECT_THAT(states, ElementsAre(ServerTimeState::Receiving, ServerTimeState::Valid));
    EXPECT_EQ(Minute(), "2024-01-31 12:00");

    const DateTime before = ServerTime::Instance().GetServerTime();
    Calendar::Pass(TimeSpan::FromMinutes(10));
    // Pass lets time elapse, whereas Set changes just the device's clock. The difference must be
    // the 600 seconds passed, although the device now says 2020.
    Calendar::Set(DateTime(2020, 1, 1, 0, 0, 0, DateTime::Kind::Utc));
    EXPECT_NEAR((ServerTime::Instance().GetServerTime() - before).TotalSeconds(), 600, 0.002);
}

TEST_F(TrustedTime, TriesFourTimesAndAgainWhenTheNetworkIsBack)
{
    Servers::Spoil("/time", Reply()); // the probe
    // One body per try, in this order: a trailing line break, separators, a 31 February and the
    // last second of the year 9999. None is accepted, hence four times Receiving and then Invalid.
    for (const char* body : {"20240131235959\n", "2024-01-31 23:59:59", "20240231000000", "99991231235959"})
        Servers::Spoil("/time", Reply::Text(body));
    ServerTime::Instance();
    Play(10);
    const auto receiving = ServerTimeState::Receiving;
    EXPECT_THAT(states, ElementsAre(receiving, receiving, receiving, receiving, ServerTimeState::Invalid));

    // Going offline and back starts a new fetch. The spoiled replies are used up by now, so it
    // succeeds.
    Command::Run({"offline"});
    Play(0.1);
    Command::Run({"online"});
    Play(0.1);
    EXPECT_TRUE(ServerTime::Instance().IsValidServerTime());
}

TEST_F(TrustedTime, JumpsCountOnlyInCheatMode)
{
    // The first reply is unreadable, so the time comes from the retry.
    Servers::Spoil("/getTime", Trouble::Garbage);
    // In milliseconds: now is 2024-01-01 00:00 UTC and diff is one hour. Without cheat mode the
    // client time is plain now. With it, server time adds the hour, giving 01:00, and client time
    // also adds the jump of 86400 seconds, giving 01:00 a day later. GetServerTime(true) leaves
    // the hour out.
    Servers::Spoil("/getTime", Reply{.body = R"({"now": 1704067200000, "diff": 3600000})"});
    ServerTime& clock = ServerTime::Instance();
    clock.SwitchToFirebaseAPI("https://db.invalid/?a&b", "x y");
    ClientTime::SetJumpSec(86400);
    Play(2);
    EXPECT_THAT(Servers::Requests().at(0).query,
                testing::MatchesRegex("dbUrl=https%3A%2F%2Fdb.invalid%2F%3Fa%26b&bundleId=[^.]+&dbName=x%20y"));
    EXPECT_EQ(Minute(clock.GetClientTime()), "2024-01-01 00:00");
    clock.IsCheater = true;
    EXPECT_EQ(Minute(clock.GetServerTime(true)), "2024-01-01 00:00");
    EXPECT_EQ(Minute(), "2024-01-01 01:00");
    EXPECT_EQ(Minute(clock.GetClientTime()), "2024-01-02 01:00");
}

TEST_F(TrustedTime, ComesFromAnNtpServer)
{
    const int server = socket(AF_INET, SOCK_DGRAM, 0);
    // The port stays zero, so the system picks a free one and getsockname reads it back.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* named = reinterpret_cast<sockaddr*>(&address);
    socklen_t length = sizeof address;
    ASSERT_EQ(bind(server, named, length) + getsockname(server, named, &length), 0);

    const auto fetch = New<GoogleNTPTimeGetter>("127.0.0.1", ntohs(address.sin_port))->GetTime();
    Threads::WaitUntilIdle();
    Program::Step();
    // Longer than the expected packet, so an oversized request would not be cut unnoticed.
    std::string packet(100, ' ');
    // Besides the data this writes the sender's address through named, which is where the reply
    // goes.
    packet.resize(size_t(recvfrom(server, packet.data(), packet.size(), 0, named, &length)));
    // NTP keeps the transmit time in bytes 40 to 47: four of seconds since 1900, then four of
    // fraction, where 0x80000000 is half a second. The length 8 is given because the text contains
    // zero bytes and would end at the first.
    packet.replace(40, 8, std::string("\xE9\x3C\x7F\x00\x80\x00\x00\x00", 8));
    sendto(server, packet.data(), packet.size(), 0, named, length);
    Threads::WaitUntilIdle();
    close(server);

    // The reply changed nothing before byte 40, so this still compares the request.
    EXPECT_EQ(packet.substr(0, 40), "\x1B" + std::string(39, '\0'));
    EXPECT_EQ(Await(fetch).time.ToString("yyyy-MM-dd HH:mm:ss.fff"), "2024-01-01 00:00:00.500");
    // A timestamp of zero is refused instead of being read as a date.
    EXPECT_FALSE(GoogleNTPTimeGetter::Read(std::string(48, '\0')).success);
}

struct Countdowns : TrustedTime
{
    struct Memory : ITimerDataSource
    {
        std::map<int, std::pair<DateTime, DateTime>> timers;
        bool GetTimer(int key, DateTime& start, DateTime& end) override
        {
            // For an unknown key both times stay as the caller set them.
            if (timers.contains(key)) std::tie(start, end) = timers[key];
            return timers.contains(key);
        }
        void SaveTimer(int key, DateTime start, DateTime end) override { timers[key] = {start, end}; }
        void ClearTimer(int key) override { timers.erase(key); }
    };

    static constexpr TimerType kind{4, "AskForLives"};
    Ref<Memory> memory = New<Memory>();
    TimerManager& timers = TimerManager::Instance();

    Countdowns()
    {
        timers.Initialize(memory);
        // Lets the server time become valid first; timers then start at 12:00.
        Play(0.1);
    }
    std::string Stored() const { return memory->timers.at(4).first.ToString("HH:mm-") + memory->timers.at(4).second.ToString("HH:mm"); }
};

TEST_F(Countdowns, AreExtendedWhileTheyRunAndBegunAfreshAfterwards)
{
    timers.AddTimer(kind, 5);
    Calendar::Pass(TimeSpan::FromMinutes(2));
    // The timer runs until 12:05, so a minute is added to its end and the start stays.
    timers.AddTimerSecond(kind, 60);
    EXPECT_EQ(Stored(), "12:00-12:06");
    Calendar::Pass(TimeSpan::FromMinutes(5));
    // At 12:07 the timer is over, so this begins a new one instead of extending.
    timers.AddTimerSecond(kind, 60);
    EXPECT_EQ(Stored(), "12:07-12:08");
    // A DateTime sets the end itself and is not added to it.
    timers.AddTimer(kind, DateTime(2024, 1, 31, 13, 0));
    EXPECT_EQ(Stored(), "12:07-13:00");
    EXPECT_TRUE(timers.IsRunning(kind));
    Calendar::Pass(TimeSpan::FromHours(1));
    EXPECT_FALSE(timers.IsRunning(kind));
    EXPECT_EQ(timers.GetEndTime(kind), DateTime::MinValue());
}

TEST_F(Countdowns, TellTheirListenersAlsoWhenOneOfThemFails)
{
    int added = 0, running = 0, ended = 0;
    const ExpectedFailure expected("a listener broke");
    // Registered ahead of the counting listener for the same event, so the count proves that the
    // exception does not stop the others.
    timers.AddListener(kind, TimerEventType::TimerRunning, [](auto, auto) { throw std::runtime_error("a listener broke"); });
    timers.AddListener(kind, TimerEventType::TimerAdded, [&](auto, auto) { ++added; });
    timers.AddListener(kind, TimerEventType::TimerRunning, [&](auto, auto) { ++running; });
    timers.AddListener(kind, TimerEventType::TimerEnd, [&](auto, auto) { ++ended; });
    timers.RemoveListener(kind, timers.AddListener(kind, TimerEventType::TimerEnd, [](auto, auto) { ADD_FAILURE(); }));
    for (int round = 1; round <= 2; ++round)
    {
        Play(0.5);
        timers.AddTimerSecond(kind, 2);
        // Setting the end it already has must not report TimerAdded again; added grows by one per
        // round.
        timers.AddTimer(kind, timers.GetEndTime(kind));
        Play(5);
        EXPECT_EQ(added, round);
        EXPECT_NEAR(running, 6 * round, 1);
        EXPECT_EQ(ended, round);
    }
}

TEST_F(Countdowns, OneCanEndAtEachMidnight)
{
    int ended = 0;
    // When the timer ends, this listener starts one that lasts until the next local midnight, so
    // the countdown renews itself daily. The last Pass is not followed by Play, which is why two
    // ends are counted and not three.
    timers.AddListener(kind, TimerEventType::TimerEnd, TomorrowTimerListener{kind});
    timers.AddListener(kind, TimerEventType::TimerEnd, [&](auto, auto) { ++ended; });
    timers.AddTimerSecond(kind, 1);
    for (const char* midnight : {"02-01 00:00:00", "02-02 00:00:00"})
    {
        Play(3);
        EXPECT_EQ(timers.GetEndTime(kind).ToLocalTime().ToString("MM-dd HH:mm:ss"), midnight);
        Calendar::Pass(TimeSpan::FromDays(1));
    }
    EXPECT_EQ(ended, 2);
}

TEST(RemainingTime, IsWrittenInDaysOrAsAClock)
{
    const auto text = [](TimeSpan left, const char* end = "Over") { return TimeSpanExtension::ToRemainTimeText(left, "{0} days", end); };
    // Days are rounded up: 27 hours are one day and three hours, shown as 2. Below 24 hours the
    // clock form is used.
    EXPECT_EQ(text({27, 0, 0}), "2 days");
    EXPECT_EQ(text({23, 59, 59}), "23:59:59");
    EXPECT_EQ(text({0, 5, 7}), "00:05:07");
    EXPECT_EQ(text({}), "Over");
    // With a blank end text, time overdue is still written as a clock, with a sign on each part.
    EXPECT_EQ(text({-1, -5, -3}, " "), "-01:-05:-03");
}

}
