/*
 * Shows the seconds left of a level and beats when few remain. Init ties the view to a level,
 * whose SecondsChanged then drives text, colour and beat. OnUpdate pauses the beat whenever the
 * countdown rests.
 */
#include "game/modes/match3d/Match3DLevelTimerView.h"

#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"

namespace Custom::Match3D
{

REGISTER(Match3DLevelTimerView)

void Match3DLevelTimerView::Init(PlayController& newLevel)
{
    level = &newLevel;
    newLevel.SecondsChanged.Add(*this, &Match3DLevelTimerView::OnElapseSecond);
    StopWarning();
    SetFrozen(false);
    // Draws the first value at once, without waiting for a second to pass.
    OnElapseSecond(int(newLevel.TimeLeft()));
}

void Match3DLevelTimerView::OnElapseSecond(int left)
{
    constexpr int secondsInRed = 30, secondsOfWarning = 10;
    // 75 gives 01:15. The minutes wrap at an hour, so 3600 gives 00:00.
    timerText->SetText(fmt::format("{:02}:{:02}", left / 60 % 60, left % 60));
    if (left <= 0) return glowBg->GetNode().SetActive(false);
    timerText->SetStyle(left <= secondsInRed ? "TimeShort" : "TimeLeft");
    // At 10 the beat starts, at 9 it is found running and left alone, and at 11 it is stopped.
    if (left > secondsOfWarning) StopWarning(); // a clock has brought more
    else if (!warningTween) AnimWarning();
}

void Match3DLevelTimerView::AnimWarning()
{
    constexpr float half = 0.5f;
    // One round takes a second: half to swell, the tick at the peak, half to shrink.
    warningTween = &Sequence::Make()
                        .Call([this] { glowBg->GetNode().SetActive(true); })
                        .Append(ScaleTo(GetNode(), 1.1f, half))
                        .Join(FadeTo(*glowBg, 1, half))
                        .Call([] { SimpleSound::Play("10sec_tick"); })
                        .Append(ScaleTo(GetNode(), 1, half))
                        .Join(FadeTo(*glowBg, 0, half))
                        .SetTarget(*this)
                        .SetLoops(-1);
}

void Match3DLevelTimerView::StopWarning()
{
    if (warningTween) warningTween->Kill();
    // Cleared so that OnElapseSecond can start a new beat later.
    warningTween = nullptr;
    glowBg->GetNode().SetActive(false);
}

void Match3DLevelTimerView::SetFrozen(bool isFrozen) { ice->SetActive(isFrozen); }

void Match3DLevelTimerView::OnUpdate()
{
    if (!warningTween || !level) return;
    warningTween->SetPaused(level->GetState() != PlayController::State::Running || level->IsPaused() || level->IsFrozen());
}

}
