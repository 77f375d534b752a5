/*
 * Splits what is given between the game's Receiver and the wallet, and multiplies packages.
 */
#include "platform/store/Goods.h"

#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

bool Goods::Give(const Packages& packages, std::string_view where)
{
    ShopItem forTheWallet{.id = std::string(where)};
    Packages forTheGame;
    // Packages that never run out go to the wallet even when a Receiver is installed.
    for (const ShopItem::Package& package : packages)
        (Receiver && !package.IsInfinite() ? forTheGame : forTheWallet.rewards).push_back(package);
    // The wallet is checked first, so the game books nothing when there is no valid wallet.
    if (!Wallet::IsValid() || (!forTheGame.empty() && !Receiver(forTheGame, where))) return false;
    return forTheWallet.rewards.empty() || Wallet::Gain(forTheWallet, where);
}

Goods::Packages Goods::Times(Packages packages, int count)
{
    if (count < 1) return {};
    // The product is taken in 64 bits and held below the infinite mark: 2,000,000,000 times 2
    // becomes 2,147,483,646 and not an endless supply.
    for (ShopItem::Package& package : packages)
        if (!package.IsInfinite()) package.count = int(std::min<int64_t>(int64_t(package.count) * count, InfiniteCount - 1));
    return packages;
}

}
