/*
 * Drives the pass through three situations for testers: doors unlocked, pass bought, season over.
 * Each test hands its steps to Run and begins with ResetAll, so that gifts, pass and lesson of an
 * earlier run do not count. OpenDoors then moves the keys on.
 */
#include "game/events/common/SeasonTest.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/levels/PlayerInfo.h"
#include "platform/time/ServerTime.h"

using Custom::PlayerInfo;
using Q7NModule::TimeUtility::ClientTime;

namespace
{

struct SeasonPassTestHelper : FeatureTest<SeasonPassTestHelper>
{
    DESCRIBE(SeasonPassTestHelper, void, IsTestSuccess, TestUnlock, TestBuy, TestSeasonOver)

public:
    static void TestUnlock()
    {
        Run("Pending :: 시즌패스 언락 및 진행 테스트 시작", []
        {
            ResetAll();
            PlayerInfo::SetHighestClear(5, true);
            OpenDoors();
        });
    }
    static void TestBuy()
    {
        Run("Pending: 시즌패스 프리미엄 구매 테스트 시작", []
        {
            ResetAll();
            OpenDoors();
            // The pass comes after the doors have opened, so the golden gifts of doors already
            // reached are what this test is about.
            Pass().AddPass();
        });
    }
    static void TestSeasonOver()
    {
        Run("Pending: 시즌패스 종료 테스트 시작", []
        {
            ResetAll();
            OpenDoors();
            const TimeSpan left = Pass().Season.EndOf() - PlayerPrefsHelper::Now();
            // Rounded up and one second more, added to the jump already in force: with 90.4
            // seconds left the clock moves on by 92, just past the end.
            ClientTime::SetJumpSec(ClientTime::JumpSec() + int(std::ceil(left.TotalSeconds())) + 1);
            Pass().TakeAll();
            Pass().Settle();
        });
    }

private:
    static PassEvent& Pass() { return PassEvent::Instance(); }

    static void ResetAll()
    {
        GoToSeason(Pass());
        Pass().MoveTo(0);
        Pass().ForgetGifts();
        Pass().ForgetPass();
        Pass().ForgetLesson();
    }

    static void OpenDoors() // all but the last
    {
        PlayerInfo::SetHighestClear(100);
        Pass().MoveTo(INT_MAX);
    }
};

}

REGISTER(SeasonPassTestHelper, {"Driver", "IsTestSuccess"}, {"Driver", "TestUnlock"}, {"Driver", "TestBuy"}, {"Driver", "TestSeasonOver"})
