#pragma once

#include "game/rewards/CustomHeartController.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::Wallet;

/// What the start-up does, for a test that goes without it, and for Prepare.
inline void OpenWalletAndLives()
{
    if (!Wallet::IsValid()) Engine::New<Q7NPlatform::Store::MarrowbyInstance>()->OpenWallet();
    if (!HeartSystemHelper::IsInitialized()) HeartSystemHelper::Initialize(CustomHeartController::Create());
}

/// From now on the player has exactly so many.
inline void Own(std::string_view itemId, int count)
{
    OpenWalletAndLives();
    Wallet::LoadFromJson(fmt::format(R"(["{}",{}])", itemId, count), false);
}
