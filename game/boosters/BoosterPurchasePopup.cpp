/*
 * Fills a popup with the booster given in Param and runs in one of two forms. Normally the buy
 * button trades coins for a pack of PurchaseCount boosters, and Close(true) tells the opener so;
 * with too few coins it opens the shop instead. When isFree is set, the same button calls
 * SetFreeUnlockBoosterKey and closes with false. OnWillEnter sets up the form, and
 * OnClickBuyBooster picks the path by the same flag.
 */
#include "game/boosters/BoosterPurchasePopup.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::Wallet;

REGISTER(BoosterPurchasePopup)

int BoosterPurchasePopup::GetBoosterPrice(BoosterType boosterType)
{
    // Prices are for one piece: a hammer at 500 makes a pack of 1500. A type without a row makes
    // at() throw.
    static const std::map<BoosterType, int> BoosterPrices{
        {BoosterType::NONE, 500},       {BoosterType::HAMMER, 500},   {BoosterType::RAINBOW, 600},
        {BoosterType::BOMB, 300},       {BoosterType::LINE, 300},     {BoosterType::VERTICAL, 700},
        {BoosterType::HORIZONTAL, 700}, {BoosterType::MINIBOMB, 900}, {BoosterType::MAGICGLOVE, 900}};
    return BoosterPrices.at(boosterType) * PurchaseCount;
}

auto BoosterPurchasePopup::Samples() const -> std::vector<Sample>
{
    return {BoosterItemInfo{BoosterType::MINIBOMB}, BoosterItemInfo{BoosterType::LINE}, BoosterItemInfo{BoosterType::VERTICAL, true},
            BoosterItemInfo{BoosterType::MAGICGLOVE, true}};
}

void BoosterPurchasePopup::OnWillEnter()
{
    const auto [boosterType, isFree] = Param();
    if (isFree) SimpleSound::Play("popup_gift");
    // The free form has no quit button and HandleClickOutside refuses it too, which leads the
    // player through the buy button to OnClickClaim.
    for (const auto& forBuyers : {quitButton, normalTextRoot, coinStatusBar}) forBuyers->SetActive(!isFree);
    for (const auto& forNews : {claimTextRoot, celebration}) forNews->SetActive(isFree);
    for (const Weak<Node>& trimming : icing) trimming->SetActive(!isFree);
    for (const Weak<Image>& panel : panels) panel->SetEnabled(!isFree);
    // Undoes the SetBuyable(false) that a finished purchase leaves behind.
    SetBuyable(true);

    titleText->SetText(BoosterHelper::GetLocalizedName(boosterType));
    boosterDescriptionText->SetText(BoosterHelper::GetLocalizedDescription(boosterType));
    itemCountText->SetText(isFree ? "" : fmt::format("X{0}", PurchaseCount));
    coinPriceText->SetText(fmt::format("<sprite=4>{0}", GetBoosterPrice(boosterType)));
    boosterSprite->SetSprite(GlobalDrawSpriteData::Get(boosterType));
    boosterSprite->SetNativeSize();
}

void BoosterPurchasePopup::SetBuyable(bool isBuyable)
{
    buyButton->SetInteractable(isBuyable);
    buyButtonText->SetAlpha(isBuyable ? 1 : 0.5f);
}

void BoosterPurchasePopup::OnClickBuyBooster()
{
    if (Param().isFree) OnClickClaim();
    else TryToBuyBooster();
}

void BoosterPurchasePopup::OnClickClaim()
{
    BoosterHelper::SetFreeUnlockBoosterKey(Param().boosterType);
    Close(false);
}

void BoosterPurchasePopup::TryToBuyBooster()
{
    const int price = GetBoosterPrice(Param().boosterType);
    const RewardInfo pack(RewardInfoType::COUNT, BoosterHelper::GetBoosterItemId(Param().boosterType), PurchaseCount);
    if (Wallet::GetItemCount(ItemId::Coin) < price) return PopupUtility::Show<StorePopup>();
    // CanGive is asked before Wallet::Use, so that no coins are spent on a pack that cannot be
    // given.
    if (!RewardManager::CanGive(pack) || !Wallet::Use(ItemId::Coin, price, "BoosterPurchasePopup")) return;
    Q7NModule::CommonLog::MarrowbyLogger::ExchangeLog("BoosterPurchasePopup", std::string(ItemId::Coin), price, pack.itemId, pack.count);
    RewardManager::GiveReward(pack, false, "BoosterPurchasePopup_Coin");
    if (Custom::CurrentGameData::PlayController()) LogHelper::OnBuyPlayBooster(price);
    // Keeps a further tap from buying a second pack while the popup closes.
    SetBuyable(false);
    SimpleSound::Play("coin_use");
    DataSyncMediator::UpdateData(false);
    Close(true);
}

void BoosterPurchasePopup::OnClickQuit() { Close(false); }
