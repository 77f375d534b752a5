/*
 * Keeps the rush's button in step with the player's standing. A change in the rush leads to Draw,
 * which works out one state, and that state decides visibility, label, trophy and timer, as well
 * as which popup a click opens.
 */
#include "game/events/hero_rush/RushButton.h"

#include "game/Prelude.h"

namespace Custom
{

REGISTER(RushButton)

void RushButton::OnCreated()
{
    HeroRush::Instance()->Changed.Add(*this, &RushButton::Draw);
    Refresh();
}

/// It hides until it is known how the rush stands.
void RushButton::Refresh()
{
    state = State::None;
    GetNode().SetActive(false);
    HeroRush::Instance()->Refresh().Start();
}

void RushButton::Draw()
{
    const HeroRush& rush = *HeroRush::Instance();
    const auto mine = rush.Mine();
    // A player who is out claims at once, even while the rush still runs for the others.
    const bool isOver = mine && (!mine->isAlive || rush.GetState() == Contest::State::Finished);
    state = isOver ? State::Claim : mine ? State::InProgress : rush.IsJoinable() ? State::Joinable : State::None;
    GetNode().SetActive(state != State::None);
    timerHolder->GetNode().SetActive(state == State::InProgress);
    greenLabel->SetActive(state != State::InProgress);
    greenLabelText->SetText(Localized(state == State::Claim ? "RUSH_CLAIM" : "RUSH_OPEN"));
    if (state == State::Joinable) trophyHolder->Setup(0);
    if (state != State::InProgress) return;

    trophyHolder->Setup(mine->rank);
    const DateTime end = mine->localEndTime.ToLocalTime();
    // SetTimer calls back at once for a past end, so a refresh passed then could start another
    // with each redraw.
    timerHolder->SetTimer(end, end > DateTime::Now() ? [this] { Refresh(); } : std::function<void()>());
}

void RushButton::OnClickButton()
{
    const auto& show = state == State::Joinable ? ShowRushJoinPopup : ShowRushPopup;
    if (show) show();
}

}
