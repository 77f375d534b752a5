/*
 * Moves a bar and its counter to the same progress, and grows or shrinks a reward beside them. The
 * counter can read its number back from the text that it shows.
 */
#include "game/ui/gauges/ProgressView.h"

#include "game/data/SimpleSound.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(ProgressTextCounter)
REGISTER(ProgressView)
REGISTER(ProgressViewWithReward)

Text& ProgressTextCounter::NumberText() const
{
    if (!numberText) numberText = GetNode().Get<Text>();
    return *numberText;
}

int ProgressTextCounter::Value() const
{
    const std::string& text = NumberText().GetText();
    // From "1,250 / 3,000" this leaves 1250; without a slash the whole text is taken.
    std::string digits = text.substr(0, text.find('/'));
    std::erase_if(digits, [](char c) { return c == ',' || c == ' '; });
    int number = 0;
    return FromText(number, digits) ? number : 0;
}

Task<> ProgressView::UpdateBarAsync(int count, int goal, float dur)
{
    // A goal of at least 1 keeps the division and the clamp valid; 12 of 10 counts as 10.
    goal = std::max(goal, 1);
    count = std::clamp(count, 0, goal);
    counter->MaxProgress = goal;
    const float ratio = float(count) / float(goal);
    if (dur <= 0)
    {
        progressBar->ChangeImmediately(ratio);
        counter->ChangeImmediately(count);
        co_return;
    }
    for (const std::string& sound : sounds) SimpleSound::Play(sound);
    // Not awaited, so the numbers run beside the bar.
    counter->ChangeAsync(count, dur, ease).Start();
    // Held until the bar has arrived; the immediate way above takes no lock.
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await progressBar->ChangeAsync(ratio, dur, ease);
}

Task<> ProgressViewWithReward::HideRewardAsync(float dur)
{
    const Ptr<Node> reward = RewardDrawerObject();
    // Without a reward the caller gets a finished task and can await it all the same.
    return reward ? ScaleTo(*reward, 0, dur).SetEase(EaseKind::OutSine).Ended() : Task<>::Done();
}

Task<> ProgressViewWithReward::ShowRewardAsync(float dur, bool showFlare)
{
    if (flare && showFlare)
    {
        SimpleSound::Play("Event_TierUp");
        flare->SetActive(true);
    }
    if (const Ptr<Node> reward = RewardDrawerObject()) co_await ScaleTo(*reward, 1, dur).SetEase(EaseKind::OutBack).Ended();
    if (Node* const shown = flare.IfAlive()) DelayedCall(1, [shown] { shown->SetActive(false); }).SetTarget(*shown);
}
