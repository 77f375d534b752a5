#include "game/notifications/GamePushes.h"
#include "platform/lives/HeartSystemHelper.h"

namespace
{

/// Tells a player who is away of his next life, and when he has all again.
class HeartAddedPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        using Lives = Q7NModule::HeartSystem::HeartSystemHelper;
        using enum PushMessageKey;
        if (!Lives::IsInitialized() || Lives::IsFullHeart()) co_return;
        if (Lives::GetCurrentHeartCount() < Lives::GetMaxHeartCount() - 1)
            co_yield PushInfoFactory::Create(HeartAdded, Lives::GetNextGainHeartTime());
        co_yield PushInfoFactory::CreateAnyOf({HeartFull1, HeartFull2, HeartFull3}, Lives::GetGainFullHeartTime());
    }
};

const GamePushes::Entry<HeartAddedPush> remindsOfLives;

}
