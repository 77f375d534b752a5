#include "game/rewards/HeartStatusBarHandler.h"

#include "game/rewards/CustomHeartController.h"
#include "game/rewards/GainAnimateHelper.h"

using namespace Engine;

REGISTER(HeartStatusBarHandler)

static TimeSpan ShownInfinityTime()
{
    return HeartSystemHelper::GetInfinityTimeSpan() -
           TimeSpan::FromMinutes(GainAnimateHelper::GetTotalCachedItemCount(ItemId::HeartInfinite));
}

/// Between two lives it shows 00:00.
static TimeSpan AtLeastAMoment(TimeSpan remaining) { return std::max(remaining, TimeSpan(1)); }

static const ListEntry countsToTheNextLife(CountdownText::Ends, "NextLife", [](const std::string&)
{ return HeartSystemHelper::IsFullHeart() ? TimeSpan() : AtLeastAMoment(HeartSystemHelper::GetRemainGainHeartTimeSpan()); });

static const ListEntry countsInTheBar(CountdownText::Ends, "Lives", [](const std::string&)
{
    const TimeSpan unlimited = ShownInfinityTime();
    return AtLeastAMoment(unlimited > TimeSpan() ? unlimited : HeartSystemHelper::GetRemainGainHeartTimeSpan());
});

int HeartStatusBarHandler::HeartCount()
{
    // More may be on their way than there was room for.
    return std::max(HeartSystemHelper::GetCurrentHeartCount() - GainAnimateHelper::GetTotalCachedItemCount(ItemId::Heart), 0);
}

bool HeartStatusBarHandler::IsInfinite() { return ShownInfinityTime() > TimeSpan(); }

void HeartStatusBarHandler::OnEnabled()
{
    activeHandlers.Add(*this);
    HeartSystemHelper::Controller->AddListener(*this, [this] { Refresh(); });
    Refresh();
}

void HeartStatusBarHandler::OnDisabled()
{
    activeHandlers.Remove(*this);
    if (HeartSystemHelper::IsInitialized()) HeartSystemHelper::Controller->RemoveListener(*this);
}

void HeartStatusBarHandler::Refresh()
{
    const int count = HeartCount();
    const bool isInfinite = IsInfinite(), isFull = count == HeartSystemHelper::GetMaxHeartCount();
    infinityRoot->SetActive(isInfinite);
    normalRoot->SetActive(!isInfinite);
    heartTimer->GetNode().SetActive(isInfinite || !isFull);
    if (isInfinite || !isFull) heartTimer->Refresh();
    maxText->SetActive(!isInfinite && isFull);
    if (plusIcon) plusIcon->SetActive(!isInfinite && !isFull);
    countText->SetText(std::to_string(count));
    countText->GetNode().SetLocalPosition({count == 1 || count == 4 ? -3.f : 0.f, 0, 0}); // these digits lean to the right
    Refreshed.Run();
}

void HeartStatusBarHandler::TryOpenHeartPurchasePopup()
{
    if (!HeartSystemHelper::IsFullHeart() && !HeartSystemHelper::IsInfinityTime()) Wanted.Run();
}

void HeartStatusBarHandler::OnArrived()
{
    Refresh();
    PlayLanding(GetNode(), "GainParticle", GetDestPos());
}
