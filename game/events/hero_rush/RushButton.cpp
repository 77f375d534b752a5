#include "game/events/hero_rush/RushButton.h"

#include "engine/core/Clock.h"
#include "game/Prelude.h"

namespace Custom
{

REGISTER(RushTimerHolder)
REGISTER(RushButton)

void RushTimerHolder::SetTimer(DateTime localEnd, std::function<void()> whenFinished)
{
    destTime = localEnd;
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
    timerText->SetText(Localized("RUSH_FINISHED"));
    if (whenFinished) whenFinished();
}

void RushButton::OnCreated()
{
    HeroRush::Instance()->Changed.Add(*this, &RushButton::Draw);
    Draw();
    HeroRush::Instance()->Refresh().Start();
}

void RushButton::Draw()
{
    const HeroRush& rush = *HeroRush::Instance();
    const auto mine = rush.Mine();
    const bool isOver = mine && (!mine->isAlive || rush.GetState() == Contest::State::Finished);
    state = isOver ? State::Claim : mine ? State::InProgress : rush.IsJoinable() ? State::Joinable : State::None;
    GetNode().SetActive(state != State::None);
    timerHolder->GetNode().SetActive(state == State::InProgress);
    greenLabel->SetActive(state != State::InProgress);
    greenLabelText->SetText(Localized(state == State::Claim ? "RUSH_CLAIM" : "RUSH_OPEN"));
    if (state == State::Joinable) trophyText->SetText("?");
    if (state != State::InProgress) return;

    trophyText->SetText(mine->rank < 1 ? "?" : std::to_string(mine->rank));
    const DateTime end = mine->localEndTime.ToLocalTime();
    const auto lookAgain = [] { HeroRush::Instance()->Refresh().Start(); };
    timerHolder->SetTimer(end, end > DateTime::Now() ? lookAgain : std::function<void()>());
}

void RushButton::OnClickButton()
{
    const auto& show = state == State::Joinable ? ShowRushJoinPopup : ShowRushPopup;
    if (show) show();
}

}
