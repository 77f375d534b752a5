/*
 * Shows the player's lives as if those still flying in had not arrived. Count and unlimited time
 * are the real values less the pending gains, so a bar catches up when gains are released and
 * Refresh runs. Refresh follows the heart controller, a landing, or RefreshAll.
 */
#include "game/rewards/HeartStatusBarHandler.h"

#include "game/data/TimerManager.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/time/TextTimer.h"

REGISTER(CustomHeartTimer)
REGISTER(HeartStatusBarHandler)

static TimeSpan ShownInfinityTime()
{
    // With 90 minutes left and 60 still pending it gives 30. Zero or less counts as not unlimited.
    return HeartSystemHelper::GetInfinityTimeSpan() -
           TimeSpan::FromMinutes(GainAnimateHelper::GetTotalCachedItemCount(ItemId::HeartInfinite));
}

/// Between two lives it shows 00:00.
static const ListEntry countsToTheNextLife(CountdownText::Ends, "NextLife", [](const std::string&)
{ return HeartSystemHelper::IsFullHeart() ? TimeSpan() : std::max(HeartSystemHelper::GetRemainGainHeartTimeSpan(), TimeSpan(1)); });

TimeSpan CustomHeartTimer::GetRemainTime()
{
    const TimeSpan unlimited = ShownInfinityTime();
    return unlimited > TimeSpan() ? unlimited : HeartSystemHelper::GetRemainGainHeartTimeSpan();
}

std::string CustomHeartTimer::GetTimerText(TimeSpan remainTime) { return Utility::TimerManager::ToStringByCommonFormat(remainTime, false); }

// Five lives with two pending show 3.
int HeartStatusBarHandler::HeartCount()
{
    // More may be on their way than there was room for.
    return std::max(HeartSystemHelper::GetCurrentHeartCount() - GainAnimateHelper::GetTotalCachedItemCount(ItemId::Heart), 0);
}

bool HeartStatusBarHandler::IsInfinite() { return ShownInfinityTime() > TimeSpan(); }

void HeartStatusBarHandler::OnEnabled()
{
    // A disabled bar hears no changes, so it catches up before it listens again.
    Refresh();
    HeartSystemHelper::Controller->AddListener(*this, [this] { Refresh(); });
    activeHandlers.Add(*this);
}

void HeartStatusBarHandler::OnDisabled()
{
    activeHandlers.Remove(*this);
    // The controller is touched only while the heart system is initialized.
    if (HeartSystemHelper::IsInitialized()) HeartSystemHelper::Controller->RemoveListener(*this);
}

void HeartStatusBarHandler::Refresh()
{
    const int count = HeartCount();
    // Full is judged by the shown count: with a maximum of 5 and one life pending, the bar shows 4
    // and its timer until that life lands.
    const bool isInfinite = IsInfinite(), isFull = count == HeartSystemHelper::GetMaxHeartCount();
    infinityRoot->SetActive(isInfinite);
    normalRoot->SetActive(!isInfinite);
    heartTimer->GetNode().SetActive(isInfinite || !isFull);
    if (isInfinite || !isFull) heartTimer->Start();
    maxText->SetActive(!isInfinite && isFull);
    if (plusIcon) plusIcon->SetActive(!isInfinite && !isFull);
    countText->SetText(std::to_string(count));
    countText->GetNode().SetLocalPosition({count == 1 || count == 4 ? -3.f : 0.f, 0, 0}); // these digits lean to the right
    Refreshed.Run();
}

void HeartStatusBarHandler::TryOpenHeartPurchasePopup()
{
    // Unlike the display, this asks for the real state, so pending lives count as owned.
    if (HeartSystemHelper::IsFullHeart() || HeartSystemHelper::IsInfinityTime()) TappedUnneeded.Run(GetNode());
    else Wanted.Run();
}

void HeartStatusBarHandler::OnArrived()
{
    Refresh();
    PlayLanding(GetNode(), "GainParticle", GetDestPos());
}
