/*
 * Supplies the reminders for the Christmas tickets and has the pushes registered anew after a
 * purchase of tickets. GetPushInfos yields nothing once the bundle can no longer be bought, which
 * is why the purchase must be recorded before the renewal.
 */
#include "game/economy/shop/bundles/SeasonPushes.h"

#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/notifications/GamePushes.h"
#include "platform/core/tasks/TaskManager.h"
#include "platform/notifications/PushHelper.h"

static const GamePushes::Entry<ChristmasPush> remindsOfChristmas;

ChristmasPush::ChristmasPush() { StoreSystem::onShopItemStatusChanged.Add(*this, &ChristmasPush::CheckAndRemovePushes); }

Generator<Q7NModule::PushCenter::PushInfo> ChristmasPush::GetPushInfos()
{
    const auto tickets = BundleHelper::GetController(BundleType::Christmas2023);
    if (!tickets->CanBuy()) co_return;
    auto moment = tickets->Sale()->reminders.begin();
    // Messages and reminder times are paired in order until either runs out. With two reminders,
    // the first two messages are sent and the third is skipped.
    for (const auto message : {PushMessageKey::ChristmasBundle1, PushMessageKey::ChristmasBundle2, PushMessageKey::ChristmasBundle3})
        if (moment != tickets->Sale()->reminders.end()) co_yield PushInfoFactory::Create(message, *moment++);
}

void ChristmasPush::CheckAndRemovePushes(std::string shopItemId)
{
    if (shopItemId != "continueticketbundle1" && shopItemId != "continueticketbundle2") return;
    // By the next frame the bundle knows that it was bought.
    Vorteq::TaskManager::DoNextFrame([self = Weak<ChristmasPush>(this)]
    {
        // The weak reference covers the case that this object is gone by the next frame.
        if (self && !self->RegisteredPushes().empty()) Q7NModule::PushCenter::PushHelper::RegisterOnLoadPush();
    });
}
