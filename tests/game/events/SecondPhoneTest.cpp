/*
 * Carries the state of two events from one phone to another through the cloud save. The first
 * phone is given a pass, keys, wands and hearts and signs in, which ends in a snapshot of six
 * numbers. The second starts with little progress, signs in and chooses the server's save, after
 * which the same snapshot must come out.
 */
#include "engine/core/Calendar.h"
#include "game/events/daily_event/DailyEvent.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/season_pass/PassEvent.h"
#include "tests/game/cloud_save/CloudSaves.h"

namespace
{

using namespace Engine;

TEST_F(GameTest, ASecondPhoneGoesOnWithTheEvents)
{
    AllowEvents({"SeasonPass", "DailyEvent"});
    Calendar::FollowFrames(DateTime(2024, 11, 5, 12));
    // The singletons are read anew at each call, so one function serves both phones. It has to run
    // inside Play, after the lobby has returned.
    const auto stand = []
    {
        const PassEvent& pass = PassEvent::Instance();
        return std::vector{pass.Keys(),
                           int(pass.HasPass()),
                           pass.Count(PassEvent::Door::Taken),
                           pass.Count(PassEvent::Door::Ready),
                           DailyEvent::Instance().MagicWandCount(),
                           DailyEventLifeController::Instance().GetCurrentHeartCount()};
    };

    PrepareCleared(40);
    Prepare([]
    {
        BasePopupHandler::SetHaveEverSeen("DailyEventMainPopup", true);
        PlayerPrefsHelper::SetBool("SeasonPassDidShownTutorial", true);
        for (int key = 0; key < 7; ++key) PassEvent::Instance().EarnKey();
        PassEvent::Instance().MarkKeysAsSeen();
        PassEvent::Instance().AddPass();
        PassEvent::Instance().Record().HasSeenPass = true;
        PassEvent::Instance().Record().TakenGifts = "1,2";
        DailyEvent::Instance().Pretend(1, 4);
        DailyEventLifeController::Instance().UseHeart(1);
    });
    const std::vector<int> first = Play([&]
    {
        CloudSave::SignInByHand();
        Tap("LoginSuccessPopup/Ok");
        WaitUntilGone("SettingPopup");
        Wait(1);
        WaitForLobby();
        return stand();
    });
    // The fourth number, the doors that are ready, is compared with itself and so left open here.
    // The second phone and its badge have to repeat it.
    EXPECT_EQ(first, (std::vector{7, 1, 2, first[3], 4, 1}));

    UsePhone("second");
    PrepareCleared(3);
    Play([&]
    {
        CloudSave::SignInByHand();
        // With levels of its own cleared, this phone is asked which save to keep.
        CloudSave::Choose("UseServer");
        Tap("LoginSuccessPopup/Ok");
        WaitUntilGone("SettingPopup");
        Wait(1);
        WaitForLobby();
        EXPECT_EQ(stand(), first);
        EXPECT_EQ(TextOf("SeasonPassIcon/Badge"), std::to_string(first[3])) << "the gifts that wait";
    });
}

}
