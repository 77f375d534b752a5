/*
 * Hides all parts on entering, then builds one sequence that shows and grows them at staggered
 * times. The sequence is kept in tutorialSequence, so that leaving can stop it.
 */
#include "game/ui/tutorial/SequentialTutorialPopup.h"

#include "engine/scene/Node.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(SequentialTutorialPopup)

void SequentialTutorialPopup::OnWillEnter()
{
    for (const AnimateTargetInfo& part : animateTargetInfos)
    {
        part.target->SetScale(0);
        part.target->SetActive(false);
    }
    ShowTutorial().Start();
}

Task<> SequentialTutorialPopup::ShowTutorial()
{
    // Lives as long as this coroutine, so the screen is unlocked when the sequence has ended.
    const Q7NModule::Core::ScreenMultiLock lock;
    Sequence& sequence = Sequence::Make();
    tutorialSequence = sequence;
    float start = 0;
    for (const AnimateTargetInfo& part : animateTargetInfos)
    {
        sequence.CallAt(start, [target = part.target] { target->SetActive(true); });
        sequence.Insert(
            start, ScaleTo(*part.target, 1, part.duration > 0 ? part.duration : defaultDuration).SetEase(part.ease.value_or(defaultEase)));
        // Only the interval counts, so parts overlap: by default they start at 0, 0.1 and 0.2, and
        // the third is full at 0.5.
        start += part.interval > 0 ? part.interval : defaultInterval;
    }
    co_await sequence.SetTarget(*this).Ended();
}
