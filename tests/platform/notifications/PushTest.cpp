/*
 * Checks which notifications end up waiting on the phone after pushes and alarms have been
 * registered. A push supplies its entries to the helper, which filters them by time and hands the
 * rest on, while alarms keep their own list of keys and indexes in the store. The tests read the
 * result from the notification tray and move the calendar to let time pass.
 */
#include "engine/store/Store.h"
#include "platform/notifications/Alarm.h"
#include "platform/notifications/NotificationHelper.h"
#include "platform/notifications/PushHelper.h"
#include "sandbox/phone/NotificationTray.h"
#include "tests/sandbox/SandboxTest.h"

namespace
{

using namespace Q7NModule::PushCenter;
using Engine::DateTime, Engine::New, Engine::Ref, Engine::Store, testing::ElementsAre, testing::IsEmpty, Vorteq::Alarm;

struct FixedPush final : PushBase
{
    FixedPush(Q7NModule::PushCenter::PushTiming timing, std::vector<PushInfo> infos) : timing(timing), infos(std::move(infos)) {}
    Q7NModule::PushCenter::PushTiming PushTiming() const override { return timing; }
    Engine::Generator<PushInfo> GetPushInfos() override
    {
        // Yields copies, so the list stays as the test has set it and can be registered
        // repeatedly. A test may change infos between two registrations.
        for (PushInfo info : infos) co_yield info;
    }
    Q7NModule::PushCenter::PushTiming timing;
    std::vector<PushInfo> infos;
};

struct PlainInitializer final : IPushInitializer
{
    // With no title here and none in an entry, the notification falls back to the name of the app.
    std::optional<std::string> PushTitle() const override { return std::nullopt; }
    Ref<Q7NModule::Recorder::IRecorder> RecordHandler() const override { return nullptr; }
    DateTime Now() const override { return DateTime::Now(); }
};

/// It is noon on 31 January.
class Pushes : public SandboxTest
{
protected:
    static DateTime Tomorrow(int hour, int minute = 0) { return {2024, 2, 1, hour, minute}; }

    static Ref<FixedPush> Begin(PushTiming timing, std::vector<PushInfo> infos)
    {
        const auto push = New<FixedPush>(timing, std::move(infos));
        // The push is added before the helper is initialized, so adding must work without a
        // manager.
        PushHelper::AddPush(push);
        PushHelper::Initialize(PushManager::Create(New<PlainInitializer>()));
        return push;
    }

    static std::vector<std::string> Waiting()
    {
        // One frame has to pass before the tray is read, for the changes just made to reach it.
        Engine::Program::Step();
        std::vector<std::string> lines;
        for (const auto& one : Sandbox::NotificationTray::Read().waiting)
            lines.push_back(fmt::format("{} {} {}", one.index, one.time.ToString("HH:mm:ss"), one.title));
        return lines;
    }
};

TEST_F(Pushes, NoneComesAtNightOrInThePast)
{
    EXPECT_FALSE(PushHelper::GetEnabled());
    // The allowed hours run from 09:00 up to but not including 22:00, so b and c stay while a and
    // d fall out. The last lies at 11:00 today, an hour ago.
    Begin(PushTiming::OnLoad, {{"a", "A", "m", Tomorrow(8, 59)},
                               {"b", std::nullopt, "m", Tomorrow(9)},
                               {"c", "C", "m", Tomorrow(21, 59)},
                               {"d", "D", "m", Tomorrow(22)},
                               {"e", "E", "m", Tomorrow(11).AddDays(-1)}});
    PushHelper::RegisterOnLoadPush();
    // Registering again replaces what is waiting; otherwise each line would appear twice.
    PushHelper::RegisterOnLoadPush();
    EXPECT_THAT(Waiting(), ElementsAre("0 09:00:00 Marzipan Meadow", "1 21:59:00 C"));

    // Switching off clears what waits and makes the registration do nothing. Switching on again
    // does not bring anything back by itself.
    PushHelper::SetEnabled(false);
    PushHelper::RegisterOnLoadPush();
    PushHelper::SetEnabled(true);
    EXPECT_THAT(Waiting(), IsEmpty());
}

TEST_F(Pushes, OneThatComesOnlyOnceIsScheduledAgainUntilItHasCome)
{
    const auto push = Begin(PushTiming::OnLoad, {{"once", "Once", "m", Tomorrow(10), true}});
    PushHelper::RegisterOnLoadPush();
    PushHelper::UnRegisterPushesForCheat();
    // Taking back a push that has not come yet also deletes its mark, or it could not be scheduled
    // again. The mark holds the time at which it is due.
    EXPECT_FALSE(Store::Main().HasKey("PushCenterSent_once"));
    PushHelper::RegisterPushesForCheat();
    EXPECT_EQ(Store::Main().GetString("PushCenterSent_once"), "2024-02-01 10:00:00");

    // Now the marked time of 10:00 has passed, so the push counts as delivered, and a new date in
    // the future does not revive it.
    Engine::Calendar::Set(Tomorrow(11));
    push->infos[0].date = Tomorrow(15);
    PushHelper::RegisterOnLoadPush();
    EXPECT_THAT(Waiting(), IsEmpty());
}

TEST_F(Pushes, AnAlarmTakesTheSmallestFreeIndexAndReplacesThatOfItsKey)
{
    // Indexes 3, 0 and 1 are taken, out of order, so the smallest free one is 2.
    Store::Main().SetString("Alarm", R"([{"key":"VQ_ALARM_d","index":3},{"key":"VQ_ALARM_a","index":0},{"key":"VQ_ALARM_b","index":1}])");
    EXPECT_TRUE(Alarm::Register("c", "Old", "m", 2.0));
    EXPECT_TRUE(Alarm::Register("c", "C", "m", DateTime(2024, 2, 1, 19, 4, 9)));
    // Reports success, but a time that is not in the future schedules nothing and takes no index.
    // The count is the three stored alarms and c.
    EXPECT_TRUE(Alarm::Register("now", "Now", "m", DateTime::Now()));
    EXPECT_THAT(Waiting(), ElementsAre("2 19:04:09 C"));
    EXPECT_EQ(Alarm::AlarmCount(), 4);
    EXPECT_FALSE(Alarm::Unregister("now"));

    Alarm::AllUnregister();
    EXPECT_THAT(Waiting(), IsEmpty());
    EXPECT_EQ(Store::Main().GetString("Alarm"), "[]");
    EXPECT_FALSE(Store::Main().HasKey("VQ_ALARM_c"));
}

TEST_F(Pushes, ThePhoneShowsThemOnlyWithItsPermission)
{
    using Q7NPlatform::LocalNotification::NotificationHelper;
    EXPECT_TRUE(NotificationHelper::GetNotificationSettingsEnabled().HasError());
    // The same key is used in all three rounds. Two seconds let each alarm fall due, and only the
    // one sent with permission appears among those shown.
    for (const auto& [answer, status] : {std::pair("ask", "NotRequested"), {"deny", "Denied"}, {"allow", "Allowed"}})
    {
        Command::Run({"notifications", answer});
        Alarm::Register("a", answer, "m", DateTime::Now().AddSeconds(1));
        Play(2);
        EXPECT_EQ(NotificationHelper::GetNotificationSettingsEnabled().Message, status);
    }
    EXPECT_THAT(Sandbox::NotificationTray::Read().shown, ElementsAre(testing::Field(&Sandbox::Notification::title, "allow")));
}

}
