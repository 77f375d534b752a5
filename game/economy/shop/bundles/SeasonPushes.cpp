#include "game/economy/shop/bundles/SeasonPushes.h"

#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/notifications/GamePushes.h"
#include "platform/core/tasks/TaskManager.h"
#include "platform/notifications/PushHelper.h"

static const Engine::ListEntry remindsOfChristmas(GamePushes::All, GamePushes::Christmas, GamePushes::Make<ChristmasPush>);

ChristmasPush::ChristmasPush() { StoreSystem::onShopItemStatusChanged.Add(*this, &ChristmasPush::CheckAndRemovePushes); }

Engine::Generator<Q7NModule::PushCenter::PushInfo> ChristmasPush::GetPushInfos()
{
    if (!BundleHelper::CanBuy(BundleType::Christmas2023)) co_return;
    co_yield PushInfoFactory::Create(PushMessageKey::ChristmasBundle1, Engine::DateTime(2023, 12, 24, 18));
    co_yield PushInfoFactory::Create(PushMessageKey::ChristmasBundle2, Engine::DateTime(2023, 12, 25, 18));
    co_yield PushInfoFactory::Create(PushMessageKey::ChristmasBundle3, Engine::DateTime(2023, 12, 31, 18));
}

void ChristmasPush::CheckAndRemovePushes(std::string shopItemId)
{
    if (shopItemId != "continueticketbundle1" && shopItemId != "continueticketbundle2") return;
    // By the next frame the bundle knows that it was bought.
    Vorteq::TaskManager::DoNextFrame([self = Engine::Weak<ChristmasPush>(this)]
    {
        if (self && !self->RegisteredPushes().empty()) Q7NModule::PushCenter::PushHelper::RegisterOnLoadPush();
    });
}
