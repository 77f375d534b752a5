/*
 * Turns a swiper's tabs on a timer. Begin starts a task on the shared Turning object, which waits
 * out the delay and then turns one tab per interval; a second task polls the cancel condition each
 * frame. Both watch one cancellation, which the condition or the manager's destructor sets.
 */
#include "game/ui/scrolling/AutoTabSwipeManager.h"

#include "engine/core/Clock.h"

struct AutoTabSwipeManager::Turning final : Object
{
    Weak<Q7NModule::TabSwiper> swiper;
    float interval = 0, delay = 0;
    bool loop = true;
    std::function<bool()> cancelCondition;
    Cancellation cts;

    bool IsAtLast() const { return swiper->CurrentTabInfo()->index == swiper->ActiveTabCount() - 1; }

    Task<> BeginAsync()
    {
        if (swiper->ActiveTabCount() == 1) co_return;
        StartCheckCancel().Start();
        // Cut to whole milliseconds: 2.7509 becomes 2.75. This wait takes no token, so a cancel
        // during it is noticed only at the first interval.
        co_await Frame.Delay(int(delay * 1000) / 1000.0);
        while (swiper && (loop || !IsAtLast()))
        {
            co_await Frame.Delay(int(interval * 1000) / 1000.0, cts.GetToken());
            // The swiper may have gone during the wait, hence the second check. Three tabs run 0,
            // 1, 2, 0.
            if (swiper) co_await swiper->GoToTab(IsAtLast() ? 0 : swiper->CurrentTabInfo()->index + 1);
        }
    }

    Task<> StartCheckCancel()
    {
        // Without a condition only the destructor cancels.
        if (!cancelCondition) co_return;
        while (!cts.IsCancelled() && !cancelCondition()) co_await Frame.Next();
        cts.Cancel();
    }
};

AutoTabSwipeManager::AutoTabSwipeManager(Q7NModule::TabSwiper& swiper, float interval, float delay, bool loop,
                                         std::function<bool()> cancelCondition)
    : turning(New<Turning>())
{
    turning->swiper = &swiper;
    turning->interval = interval;
    turning->delay = delay;
    turning->loop = loop;
    turning->cancelCondition = std::move(cancelCondition);
    turning->cts.GetToken(); // without one, cancelling would leave no trace
}

AutoTabSwipeManager::~AutoTabSwipeManager() { turning->cts.Cancel(); }

void AutoTabSwipeManager::Begin() { turning->BeginAsync().Start(); }
