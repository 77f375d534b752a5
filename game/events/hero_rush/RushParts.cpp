/*
 * Draws the small pieces that the rush's screens share: a countdown, a chest for a rank, and a row
 * that joins a rival to his chest. Countdown and chest run as tasks that outlast the call which
 * starts them.
 */
#include "game/events/hero_rush/RushParts.h"

#include "engine/core/Clock.h"
#include "game/Prelude.h"

namespace Custom
{

REGISTER(RushTimerHolder)
REGISTER(RushTrophyHolder)
REGISTER(RushRewardHolder)
REGISTER(RushItem)

void RushTimerHolder::SetTimer(DateTime localEnd, std::function<void()> whenFinished)
{
    destTime = localEnd;
    // Renewed before the token is taken: the earlier count holds the old one, and two counts must
    // not write the same text.
    counting.Renew();
    Count(std::move(whenFinished), counting.GetToken()).Start();
}

void RushTimerHolder::TimerOff()
{
    counting.Renew();
    timerText->SetText("--:--:--");
}

Task<> RushTimerHolder::Count(std::function<void()> whenFinished, Cancellation::Token token)
{
    while (!IsEnd())
    {
        const TimeSpan left = destTime - DateTime::Now();
        timerText->SetText(left.Days() > 0 ? fmt::format("{}D {:02}h", left.Days(), left.Hours())
                                           : fmt::format("{:02}:{:02}:{:02}", left.Hours(), left.Minutes(), left.Seconds()));
        co_await Frame.Delay(1, token);
    }
    timerText->SetText(Localized("Finished!"));
    if (whenFinished) whenFinished();
}

Task<> RushRewardHolder::Setup(int rank)
{
    const auto rewards = co_await Q7NPlatform::Merrik::MerrikHelper::GetRewardsInfo(*HeroRush::Instance());
    if (!rewards || !IsAlive()) co_return;
    rewardImage->GetNode().SetActive(rewards->Contains(std::to_string(rank)));
    // Ranks from 3 on share the last chest: rank 7 is cut to 3, which gives index 2, ChestWood.
    if (HasReward()) rewardImage->SetSprite(std::array{"ChestPurple", "ChestBlue", "ChestWood"}.at(size_t(std::min(rank, 3) - 1)));
}

void RushItem::SetData(const Contest::Row& rival)
{
    row->SetData(rival);
    rewardHolder->Setup(rival.Rank).Start();
}

}
