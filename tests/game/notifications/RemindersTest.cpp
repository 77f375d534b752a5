/*
 * Runs the game on a simulated phone and checks which notifications wait in its tray or have been
 * shown, and for what time. A test prepares stored data, plays, lets days pass between runs and
 * reads the tray again. What the game and the phone store outlives a run, so later runs in a test
 * build on earlier ones. The cases cover the calendar of reminders, their wording, the lives, the
 * on/off setting, the popups that offer it, and the texts.
 */
#include "engine/scene/Scene.h"
#include "foundation/localization/LocalizationHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SettingsHandler.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/RateHandler.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/notifications/GetNotifiedHelper.h"
#include "game/notifications/PushInfoFactory.h"
#include "platform/lives/HeartSystemHelper.h"
#include "sandbox/Command.h"
#include "sandbox/phone/NotificationTray.h"
#include "tests/GameTest.h"

namespace
{

using Engine::TimeSpan, Q7NModule::HeartSystem::HeartSystemHelper, Sandbox::NotificationTray;
using testing::ElementsAre, testing::IsEmpty;

/// It is noon on 4 March.
class Reminders : public GameTest
{
protected:
    static std::vector<std::string> Times(const std::vector<Sandbox::Notification>& notifications)
    {
        std::vector<std::string> times;
        for (const auto& one : notifications) times.push_back(one.time.ToString("MM-dd HH:mm"));
        return times;
    }
    static std::vector<std::string> Waiting() { return Times(NotificationTray::Read().waiting); }
    static std::vector<std::string> Shown() { return Times(NotificationTray::Read().shown); }

    static void ComeBackFromALevel()
    {
        WaitForLobby();
        RateHandler::SetDidRate(true);
        SwitchSceneManager::SwitchPage<LevelPage>(
            LevelPageParameters{.previousLevelIndex = Custom::PlayerInfo::HighestClearedLevelIndex()});
        // Returns once the new page has begun its entry but not finished it. Without this wait, a
        // WaitForLobby right after the call could still be answered by the state of the old page.
        WaitUntil([] { return !LevelPage::Instance->IsEnterProcessEnd(); });
    }
};

TEST_F(Reminders, ComeAtTheirDaysAndHoursWhileTheGameIsClosed)
{
    PrepareCleared(20);
    Play([] { WaitForLobby(); });
    const std::vector<std::string> all{"03-05 12:00", "03-05 17:55", "03-06 17:55", "03-07 18:55", "03-08 18:55", "03-09 18:55",
                                       "03-10 18:55", "03-11 18:55", "03-14 18:55", "03-18 18:55", "03-25 18:55", "04-01 18:55"};
    EXPECT_EQ(Waiting(), all);

    // Now it is noon on 7 March. The first three times have passed, while the fourth, 18:55 on
    // this day, is still ahead.
    PassDays(3);
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(Shown(), std::vector(all.begin(), all.begin() + 3));
        EXPECT_THAT(TextOf("PhoneNotifications/Third/From"), testing::EndsWith("Thu 12:00"));
        Shoot("notifications/banners");
        WaitUntilGone("PhoneNotifications");
        EXPECT_EQ(Waiting().size(), all.size()) << "a new wording takes the place of the old one";
        // The plan counts from the latest visit: three days later, its last date moves from 1
        // April to 4 April.
        EXPECT_EQ(Waiting().back(), "04-04 18:55");
    });
}

TEST_F(Reminders, TheirWordingMovesOnOnlyWhenOneHasCome)
{
    PrepareCleared(3);
    Prepare([]
    {
        // Stored indexes start at 0 and wordings at 1, so 2,0,1 means wording 3, then 1, then 2.
        // The two entries below are broken on purpose, with an index out of range, a letter and a
        // negative position. They must not cost a reminder: eleven are expected in each run.
        PlayerPrefsHelper::SetString("ShuffledPushInfo_Comeback3_ShuffledIndexList", "2,0,1");
        PlayerPrefsHelper::SetString("ShuffledPushInfo_Comeback4_ShuffledIndexList", "7,x");
        PlayerPrefsHelper::SetInt("ShuffledPushInfo_Comeback5_IndexOfShuffledIndexes", -4);
    });
    // Pairs of the days to pass and the wording expected. After one day Comeback3 has not come
    // yet, so wording 3 stays. Each further four days let it come, which moves the wording to 1,
    // to 2 and back to 3.
    for (const auto& [days, variant] : {std::pair(0, 3), {1, 3}, {4, 1}, {4, 2}, {4, 3}})
    {
        PassDays(days);
        PlayAndKill([variant]
        {
            WaitForLobby();
            for (const int one : {1, 2, 3}) EXPECT_EQ(PlayerPrefsHelper::HasKey(fmt::format("VQ_ALARM_Comeback3_{}", one)), one == variant);
            EXPECT_EQ(Waiting().size(), 11u);
        });
    }
}

TEST_F(Reminders, OfLivesAreThereOnlyWhileTheGameIsAwayAndNotAtNight)
{
    PrepareCleared(3);
    const auto ofToday = []
    {
        std::vector<std::string> times = Waiting();
        std::erase_if(times, [](const std::string& time) { return !time.starts_with("03-04"); });
        return times;
    };
    Play([&]
    {
        WaitForLobby();
        HeartSystemHelper::UseHeart(3);
        Pass(TimeSpan::FromMinutes(1));
        EXPECT_THAT(ofToday(), IsEmpty());
        Engine::Scenes::Pause(true);
    });
    // A life takes 30 minutes to return. Of three used at noon, the first is back at 12:30 and the
    // last at 13:30.
    EXPECT_THAT(ofToday(), ElementsAre("03-04 12:30", "03-04 13:30"));

    Play([&]
    {
        WaitForLobby();
        EXPECT_THAT(ofToday(), IsEmpty());
        Pass(TimeSpan::FromHours(9));
        Wait(2);
        EXPECT_THAT(Shown(), ElementsAre("03-04 12:30", "03-04 13:30"));
        // It is about 21:01 now. The first life returns at 21:31 and is announced; the second, at
        // 22:01, already falls into the night and is not.
        HeartSystemHelper::UseHeart(2);
        Engine::Scenes::Pause(true);
    });
    EXPECT_THAT(ofToday(), ElementsAre("03-04 21:31")) << "they are full at 22:01";
}

TEST_F(Reminders, AreThereAsSoonAsTheyAreSwitchedOn)
{
    PrepareCleared(3);
    Play([]
    {
        WaitForLobby();
        const std::vector<std::string> all = Waiting();
        ASSERT_THAT(all, Not(IsEmpty()));
        // The toggle returns the new state, here off. The Step after it gives the tray one frame
        // to follow.
        EXPECT_FALSE(SettingsHandler::ToggleNotifSetting());
        Step();
        EXPECT_THAT(Waiting(), IsEmpty());
        EXPECT_TRUE(SettingsHandler::ToggleNotifSetting());
        Step();
        EXPECT_EQ(Waiting(), all);
    });
}

TEST_F(Reminders, TheSwitchAlsoEndsThoseOfAnEarlierRun)
{
    PrepareCleared(3);
    // The move leaves a level in progress, so the next run resumes there and the lobby cannot be
    // what cancels the reminders.
    Play([] { WaitForLobby(), EnterLevel(4), WaitForTurn(), MakeMove(), WaitForTurn(); });
    Play([]
    {
        WaitForTurn(); // no lobby in this run
        ASSERT_EQ(Waiting().size(), 11u);
        EXPECT_FALSE(SettingsHandler::ToggleNotifSetting());
    });
    EXPECT_THAT(Waiting(), IsEmpty());

    // Thirty days lead to 3 April, past 1 April, the last date in the plan of the first test.
    PassDays(30);
    Play([]
    {
        WaitForPage();
        EXPECT_FALSE(SettingsHandler::IsNotifOn());
    });
    EXPECT_THAT(Shown(), IsEmpty());
    EXPECT_THAT(Waiting(), IsEmpty());
}

TEST_F(Reminders, APlayerWithoutLivesIsAskedOnce)
{
    PrepareCleared(3);
    Play([]
    {
        WaitForLobby();
        Tap("Settings");
        Tap("SettingPopup/Notifications/Button");
        Tap("SettingPopup/Close");
        EXPECT_THAT(Waiting(), IsEmpty());
        ComeBackFromALevel();
        WaitForLobby();

        HeartSystemHelper::UseHeart(5);
        ComeBackFromALevel();
        Tap("GetNotifiedHeartPopup/Sure");
        WaitForLobby();
        EXPECT_EQ(Waiting().size(), 11u);

        // The player still has no lives and the setting is off again, but the popup was already
        // answered once, so the way to the lobby is free.
        SettingsHandler::ToggleNotifSetting();
        ComeBackFromALevel();
        WaitForLobby();
        EXPECT_FALSE(SettingsHandler::IsNotifOn());
    });
}

TEST_F(Reminders, TheRecommendationWaitsForAnEpisodeFromLevelSixtyAndAnotherDay)
{
    PrepareCleared(59);
    Play([]
    {
        const auto isShown = []
        {
            // When the popup may not be shown, the task is done at once. Otherwise it runs until
            // the popup is closed, so Later has to be tapped before waiting for its end.
            const Engine::Task<> exposing = GetNotifiedHelper::ExposeRecommendPopupIfCan();
            if (exposing.IsDone()) return false;
            Tap("GetNotifiedRecommendPopup/Later");
            WaitUntil([&] { return exposing.IsDone(); });
            return true;
        };
        WaitForLobby();
        SettingsHandler::ToggleNotifSetting();
        LevelEpisodeView::HasOpenedChest = true;
        EXPECT_FALSE(isShown());

        GetNotifiedHelper::ResetAll();
        Custom::PlayerInfo::SetHighestClear(60);
        EXPECT_FALSE(isShown());

        LevelEpisodeView::HasOpenedChest = true;
        PlayerPrefsHelper::SetDidToday("GetNotifiedHelper_DateHeartPopupShown");
        EXPECT_FALSE(isShown());

        // Tomorrow's date lets the popup through as well, so what blocks it is the same day, not a
        // date that is too recent.
        PlayerPrefsHelper::SetDateTime("GetNotifiedHelper_DateHeartPopupShown", PlayerPrefsHelper::Today().AddDays(1));
        EXPECT_TRUE(isShown());
        EXPECT_FALSE(isShown());
        EXPECT_FALSE(SettingsHandler::IsNotifOn());
    });
}

TEST_F(Reminders, AWeakDeviceHasNone)
{
    PrepareCleared(3);
    Prepare([] { Sandbox::Command::Run({"memory", "3072"}); });
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(SettingsHandler::IsNotifOn());
        EXPECT_FALSE(SettingsHandler::ToggleNotifSetting());
        HeartSystemHelper::UseHeart(5);
        ComeBackFromALevel();
        WaitForLobby(); // and nobody offers any
    });
    EXPECT_THAT(Waiting(), IsEmpty());
}

TEST_F(Reminders, EveryMessageHasItsTextsInEachWording)
{
    Play([]
    {
        using enum PushMessageKey;
        const std::map<PushMessageKey, int> wordings{{Comeback3, 3},    {Comeback4, 3},    {Comeback5, 3},     {Comeback6, 3},
                                                     {InstallPush1, 7}, {InstallPush2, 7}, {DailyDiceQuest, 7}};
        WaitForPage();
        const Engine::DateTime time(2026, 3, 5);
        for (const PushMessageKey message : Engine::AllOf<PushMessageKey>())
            for (int i = 1; i <= (wordings.contains(message) ? wordings.at(message) : 1); ++i)
            {
                const std::string key = Engine::NameOf(message) + (wordings.contains(message) ? fmt::format("_{}", i) : "");
                EXPECT_TRUE(PushInfoFactory::Create(key, time).title) << key;
            }

        // The pairs replace parts of the text. An inserted {0} comes out as written and is not
        // taken for a placeholder.
        const auto changed = PushInfoFactory::Create(HeartAdded, time, {{"One", "A"}, {"A life", "{0}"}});
        EXPECT_EQ(changed.title, "A new life!");
        EXPECT_THAT(changed.message, testing::StartsWith("{0} has come back."));
        EXPECT_EQ(PushInfoFactory::Create("Nothing", time).date, Engine::DateTime::MinValue());
        EXPECT_TRUE(WasLogged("(PushInfoFactory.CreateInternal) Nothing is not localized!"));
    });
}

}
