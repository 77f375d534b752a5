/*
 * Checks small extras around the lobby: rewards for visiting social pages, two surveys, a tutorial
 * shown in parts, and flying things that pay coins. Where the player leaves the game, the test
 * waits for the sheet in front, reads it and goes back, since rewards are tied to the way out or
 * the return. Rewards are measured as differences in coins or in minutes of unlimited lives, and
 * reports are read after Reported::WaitForAll.
 */
#include "engine/drawing/Image.h"
#include "engine/scene/Template.h"
#include "game/data/Items.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/community/CommunityHelper.h"
#include "game/lobby/easter_egg/EasterEggView.h"
#include "game/lobby/easter_egg/Manager.h"
#include "game/lobby/notices/EntitySurveyPopup.h"
#include "game/lobby/survey/SurveyHelper.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/phone/Sheet.h"
#include "tests/game/analytics/Reported.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;

namespace
{

class SmallFeatures : public GameTest
{
protected:
    using Rows = std::vector<Reported::Texts>;

    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }

    /// Tells where the player has been.
    static std::string ComeBack()
    {
        WaitUntil([] { return Sandbox::Sheet::Front() != nullptr; });
        // Taken before the back key is pressed, because the sheet is gone afterwards.
        const std::string address = Sandbox::Sheet::Front()->caption;
        PressBack();
        WaitUntil([] { return Sandbox::Sheet::Front() == nullptr; });
        return address;
    }

    static void PrepareInTheSurveysWeek(int level)
    {
        // The clock is set before the progress is prepared, so that both the save and the later
        // starts fall in the survey's week.
        Calendar::FollowFrames(DateTime(2024, 8, 14, 12, 0, 0, DateTime::Kind::Utc));
        PrepareCleared(level);
    }
};

TEST_F(SmallFeatures, EachSocialPageRewardsItsFirstVisitOnly)
{
    PrepareCleared(5);
    Play([]
    {
        // Rounded to whole minutes, so the few seconds that pass during the test do not change the
        // number.
        const auto minutes = []
        { return int(std::lround(Q7NModule::HeartSystem::HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes())); };
        WaitForLobby();
        Tap("Settings");
        const auto isMarked = [] { return WaitFor("SettingPopup/Community/Mark").GetBelow<Image>() != nullptr; };
        WaitUntil(isMarked);
        // Both rounds visit the same page. The first earns 15 minutes, the second must leave it at
        // 15, while the page not yet visited goes on showing its reward.
        for (const bool isFirst : {true, false})
        {
            Tap("SettingPopup/Community");
            WaitFor("CommunityPopup/Pictures/Reward");
            EXPECT_EQ(IsShown("CommunityPopup/Friends/Reward"), isFirst);
            Tap("CommunityPopup/Friends/Visit");
            EXPECT_EQ(ComeBack(), "fb://page/1000");
            WaitUntil([] { return CanTap("SettingPopup/Community"); });
            EXPECT_FALSE(Sandbox::Sheet::Front()) << "the app has opened the page, so the browser need not";
            EXPECT_EQ(minutes(), 15);
            EXPECT_FALSE(isMarked());
        }
        // Opened and closed without a visit, which is reported as a row of its own.
        Tap("SettingPopup/Community");
        Tap("CommunityPopup/Close");
        Tap("SettingPopup/Community");
        Tap("CommunityPopup/Pictures/Visit");
        ComeBack();
        // The second page pays its own first visit: 15 + 15 minutes.
        WaitUntil([&] { return minutes() == 30; });
        Reported::WaitForAll();
        // One row for each time the popup was opened. The first column is the page visited, 1 for
        // Friends, 2 for Pictures and 0 for none; the third turns True from the second opening on.
        EXPECT_EQ(
            Reported::Rows("community"),
            (Rows{{"1", "1", "False", "False"}, {"1", "1", "True", "False"}, {"0", "1", "True", "False"}, {"2", "1", "True", "False"}}));
    });
}

TEST_F(SmallFeatures, TheSurveyAsksOnceStaysAsAnIconAndPaysOnTheWayBack)
{
    PrepareInTheSurveysWeek(50);
    // The popup opens by itself in this first run. In the next one it must not, and the icon is
    // the way back to it.
    Play([] { Tap("SurveyPopup/Close"), WaitForLobby(); });
    Play([]
    {
        WaitForLobby();
        const int before = Coins();
        Shoot("lobby/survey_icon");
        Tap("SurveyIcon");
        Tap("SurveyPopup/Join");
        // Joining alone pays nothing yet; the 300 coins come with the return from the survey.
        EXPECT_EQ(Coins(), before);
        ComeBack();
        WaitUntilGone("SurveyIcon");
        EXPECT_EQ(Coins(), before + 300);
    });
}

TEST_F(SmallFeatures, WhoNeverComesBackFromTheSurveyIsPaidAtTheNextStartOnce)
{
    PrepareInTheSurveysWeek(50);
    // Killed two frames after joining, before any return, so the payment is left to the next
    // start.
    const int before = PlayAndKill([] { return Tap("SurveyPopup/Join"), Step(2), Coins(); });
    // Both starts are held to the same sum: the first has to pay, the second must not pay again.
    for (int start = 0; start < 2; ++start) EXPECT_EQ(Play([] { return WaitForLobby(), Coins(); }), before + 300);
}

TEST_F(SmallFeatures, TheSurveyIsForItsWeekAndFromLevelFiftyOn)
{
    PrepareInTheSurveysWeek(49);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("SurveyIcon"));
        // Level 50 was all that was missing, as the clock already stands in the right week.
        Custom::PlayerInfo::UpdateFirstTryObject(50, true);
        Pass(DateTime(2024, 8, 18, 23, 59, 0) - DateTime::Now());
        EXPECT_TRUE(SurveyHelper::CanShowSurvey());
        // From 23:59 on the 18th to 00:01 on the 19th, just past the end. The remaining time must
        // then be zero, not negative.
        Pass(TimeSpan::FromMinutes(2));
        EXPECT_FALSE(SurveyHelper::CanShowSurvey());
        EXPECT_EQ(SurveyHelper::GetRemainTime(), TimeSpan());
    });
}

TEST_F(SmallFeatures, TheAnswerToTheOneQuestionIsReported)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        for (const char* button : {"EntitySurveyPopup/Answer2", "EntitySurveyPopup/Close"})
        {
            PopupUtility::Show<EntitySurveyPopup>();
            Tap(button);
            // The popup has to be gone before the next one is shown, so that the second tap
            // reaches the new one.
            WaitUntil(PopupUtility::IsNoPopup);
        }
        Reported::WaitForAll();
        // The answer is reported by its number, and closing without one as 0.
        EXPECT_EQ(Reported::Rows("survey"), (Rows{{"2"}, {"0"}}));
    });
}

TEST_F(SmallFeatures, ATutorialsPartsComeOneAfterAnotherWhileTheScreenIsLocked)
{
    PrepareCleared(5);
    Play([]
    {
        using Q7NModule::Core::ScreenMultiLock;
        WaitForLobby();
        const Ref<Node> page = Template::Read(R"(<node name="Page">
            <SequentialTutorialPopup>
              <animateTargetInfos target="A" duration="-1"/><animateTargetInfos target="B" interval="0.5"/><animateTargetInfos target="C"/>
            </SequentialTutorialPopup>
            <node name="A"/><node name="B"/><node name="C"/></node>)",
                                              "Page.xml")
                                   ->Make();
        SequentialTutorialPopup& tutorial = *page->Get<SequentialTutorialPopup>();
        // Waits, then names the parts that are active, with a note if the screen is locked. The
        // waits add up: the checks below look at 0.05, 0.15, 0.55, 0.65 and 0.95 seconds.
        const auto shownAfter = [&](double seconds)
        {
            Wait(seconds);
            std::string names;
            for (const Ref<Node>& part : page->Children()) names += part->IsActiveSelf() ? part->Name() : "";
            return names + (ScreenMultiLock::IsLock() ? " locked" : "");
        };

        tutorial.OnWillEnter();
        EXPECT_EQ(shownAfter(0.05), "A locked");
        EXPECT_EQ(shownAfter(0.1), "AB locked");
        // B's interval of 0.5 holds C back: B has appeared by 0.15, and C is still missing at 0.55
        // but there at 0.65. The lock stays until the last part is done.
        EXPECT_EQ(shownAfter(0.4), "AB locked");
        EXPECT_EQ(page->Find("A")->Scale().x, 1);
        EXPECT_EQ(shownAfter(0.1), "ABC locked");
        EXPECT_EQ(shownAfter(0.3), "ABC");

        // Entering again starts over with A. Leaving after 0.2 seconds must stop the sequence, so
        // C never comes, and must also lift the lock.
        tutorial.OnWillEnter();
        Wait(0.2);
        tutorial.OnDidLeave();
        EXPECT_EQ(shownAfter(1), "AB");
    });
}

TEST_F(SmallFeatures, PlanesComeOnceInPlaceOfMarshmallowsAndPayOnlyTesters)
{
    PrepareCleared(5);
    Play([]
    {
        using EasterEgg::EasterEggCoinGetterObject;
        WaitForLobby();
        const auto manager = New<EasterEgg::Manager>();
        const auto fliers = [] { return WaitFor("EasterEggView").GetAllBelow<EasterEggCoinGetterObject>(); };
        const int before = Coins();
        // The same data comes twice but must give two planes, not four. As planes are asked for,
        // the three marshmallows stay away.
        for (int time = 0; time < 2; ++time) manager->OnGetRemoteData({.planeCount = 2, .marshCount = 3});
        // Stops here if the number is wrong, since the first flier is used below.
        ASSERT_EQ(fliers().size(), 2u);
        EXPECT_FALSE(IsShown("MiniMarsh"));
        fliers()[0]->OnClick();
        EXPECT_EQ(Coins(), before);

        BecomeTester();
        Wait(3);
        manager->ShowMarshMellow();
        Wait(0.4);
        Shoot("lobby/easter_egg");
        WaitFor("MiniMarsh/Coin").Get<Button>()->Press();
        // The coin is worth between 2 and 4, so the check takes a range.
        EXPECT_TRUE(Coins() >= before + 2 && Coins() <= before + 4) << Coins() - before;
        // By now the planes and the marshmallows have had time to fly off, and none may be left
        // behind.
        Wait(18);
        EXPECT_TRUE(fliers().empty());
    });
}

}
