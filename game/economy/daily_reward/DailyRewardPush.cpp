/*
 * Offers at most one reminder, chosen by whether the daily reward is open and has something left;
 * only without that does the wheel get its turn.
 */
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/notifications/GamePushes.h"

namespace
{

/// Tomorrow at noon: of the daily reward, or else of the wheel.
class DailyRewardPush final : public Q7NModule::PushCenter::PushBase
{
    Q7NModule::PushCenter::PushTiming PushTiming() const override { return Q7NModule::PushCenter::PushTiming::OnLoad; }

    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        using enum PushMessageKey;
        if (!DailyRewardMediator::IsInitialized()) co_return;
        // Counted from the calendar day, not the hour: set on Monday at 9:00 or at 23:00, it is
        // due on Tuesday at 12:00.
        const DateTime noon = DateTime::Today().AddDays(1).AddHours(12);
        if (DailyRewardHelper::IsOpen() && !DailyRewardHelper::HasReceiveAllReward())
            co_yield PushInfoFactory::CreateAnyOf({DailyReward1, DailyReward2, DailyReward3}, noon);
        else if (DailySpinHelper::CanShowUI()) co_yield PushInfoFactory::CreateAnyOf({DailySpin1, DailySpin2, DailySpin3}, noon);
    }
};

const GamePushes::Entry<DailyRewardPush> remindsOfTheReward;

}
