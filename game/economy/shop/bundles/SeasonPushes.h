#pragma once

#include "game/Prelude.h"
#include "platform/notifications/PushBase.h"

/// Three reminders of the Christmas tickets, for as long as they can be bought.
class ChristmasPush final : public Q7NModule::PushCenter::PushBase
{
public:
    ChristmasPush();

    Q7NModule::PushCenter::PushTiming PushTiming() const override { return Q7NModule::PushCenter::PushTiming::OnLoad; }
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override;

private:
    void CheckAndRemovePushes(std::string shopItemId);
};

/// Halloween has no reminders at present, and this is in no list.
class HalloweenBundlePush final : public Q7NModule::PushCenter::PushBase
{
public:
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override { co_return; }
};
