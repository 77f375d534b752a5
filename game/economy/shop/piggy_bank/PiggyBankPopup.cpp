/*
 * Shows what the bank holds and sells it. Entering fills in the price and the limits once; Refresh
 * draws what depends on the coins, and runs again whenever RedrawAll is raised. Buying first
 * brings in the pending coins and then orders an item made from the bank's count. The popup closes
 * when the shop reports a change of that item. The tutorial is a popup of its own, opened on the
 * first visit or by its button.
 */
#include "game/economy/shop/piggy_bank/PiggyBankPopup.h"

#include "game/data/Define.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/ui/themes/GlobalFontMaterialData.h"
#include "game/ui/ToastMessageAnim.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(PiggyBankPopup)
REGISTER(PiggyBankTutorialPopup)

auto PiggyBankPopup::Samples() const -> std::vector<Sample>
{
    // Unlocks the bank, without which no sample could be bought, and marks the tutorial as seen so
    // that it does not open on top. The amounts below give a bank that is too empty, one that can
    // be bought, and one that is full at the normal size of 4000.
    const auto holding = [](int coins)
    {
        return Sample({}, [coins]
        {
            Custom::PlayerInfo::SetHighestClear(PiggyBankData::UnlockLevel);
            SetHaveEverSeen(PiggyBankTutorialPopup::DescribedName, true);
            PiggyBankData::CoinCount = coins;
        });
    };
    return {holding(640), holding(2500), holding(4000)};
}

void PiggyBankPopup::OnEnabled() { PiggyBankHelper::RedrawAll.Add(*this, &PiggyBankPopup::Refresh); }
void PiggyBankPopup::OnDisabled() { PiggyBankHelper::RedrawAll.Remove(*this); }

void PiggyBankPopup::OnWillEnter()
{
    // GetShopItem throws if the catalogue has no piggy bank, so the popup depends on that entry.
    StoreSystem::ShowPrice(*buttonText, PiggyBankHelper::GetShopItem());
    canBuyCoinCount->SetText(std::to_string(PiggyBankHelper::CanBuyCoinCount));
    maxCoinCount->SetText(std::to_string(PiggyBankHelper::MaxCoinCount()));
    testerButtons->SetActive(Define::IsTesting());
    if (!HaveEverSeen(PiggyBankTutorialPopup::DescribedName)) ShowTutorialAsync().Start();
    Refresh();
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string& id)
    {
        if (id == PiggyBankHelper::ShopItemId) Close(); // also when it was approved only now
    });
}

void PiggyBankPopup::OnWillLeave() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

// The lock covers only the short wait, so that nothing is pressed before the tutorial comes. It is
// released before that opens, as the tutorial needs input itself.
Task<> PiggyBankPopup::ShowTutorialAsync()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(1, WhileInUse());
    }
    PopupUtility::Show<PiggyBankTutorialPopup>();
}

void PiggyBankPopup::Refresh()
{
    using Outlines = Data::GlobalFontMaterialData;
    using Sprites = GlobalDrawSpriteData;
    const bool canBuy = PiggyBankHelper::CanBuy(), isFull = PiggyBankHelper::IsCoinFull(),
               isExpanded = PiggyBankHelper::IsMaxCoinExpanded();

    desc->SetText(PiggyBankHelper::GetDescriptionText());
    middleRoot->SetLocalPosition({isExpanded ? middlePosXOnExpand : middlePosXOnNormal, middleRoot->LocalPosition().y});
    sizeUpBadge->SetActive(isExpanded);
    shine->SetActive(canBuy);
    // Grey is only a look: the button still answers, and OnClickBuy then explains what is lacking.
    buttonText->SetStyle(Outlines::Get(canBuy ? Outlines::Type::GreenOutLine : Outlines::Type::GrayOutLine));
    buttonImage->SetSprite(Sprites::Get(canBuy ? Sprites::GreenLongButtonId : Sprites::GrayLongButtonId));
    mainImage->SetSprite(isFull ? fullImage : notFullImage);
    mainImage->SetNativeSize();
    coinCount->SetText(isFull ? Localized("PIGGY_FULL") : std::to_string(PiggyBankHelper::GetCoinCount()));
    coinCount->SetStyle(isFull ? "PiggyBankFull" : "PiggyBankCount");
    gauge->UpdateGauge(PiggyBankHelper::GetCoinCount(), PiggyBankHelper::MaxCoinCount(), true);
}

void PiggyBankPopup::OnClickBuy()
{
    if (!PiggyBankHelper::CanBuy()) return AskForMoreCoins();
    // Has to come before GetShopItem, which copies the bank's count: with 2100 in the bank and 150
    // pending, the order holds 2250. Without animation there is nothing to wait for in between.
    PiggyBankHelper::GainCachedCoin(true).Start(); // he buys those too that are still on their way
    StoreSystem::BuyItem(PiggyBankHelper::GetShopItem(), {.where = "iap_PiggyBankPopup"}).Start();
}

void PiggyBankPopup::AskForMoreCoins()
{
    // Repeated presses do not pile up messages while one is still showing.
    if (toastMsg && toastMsg->IsActive()) return;
    toastMsg =
        ToastMessageAnim::ShowOnPopup(Localized("You have to collect more coins!"), buyButton, ToastMessageAnim::TextColor::Purple, 1);
    if (toastMsg) toastMsg->GetNode().SetLocalPosition(toastMsg->GetNode().LocalPosition() + Vector3(0, 50, 0));
}

void PiggyBankPopup::OnClickTutorial() { PopupUtility::Show<PiggyBankTutorialPopup>(); }

// Goes the way of earned coins, animation included, so it adds nothing while the bank is locked.
void PiggyBankPopup::AddForTesters(int count)
{
    if (!Define::IsTesting()) return;
    PiggyBankHelper::CacheCoin(count);
    PiggyBankHelper::GainCachedCoin(false).Start();
}

// Pending coins stay. Clearing the seen mark makes the tutorial open again at the next entry.
void PiggyBankPopup::ResetAll()
{
    if (!Define::IsTesting()) return;
    PiggyBankHelper::Reset();
    SetHaveEverSeen(PiggyBankTutorialPopup::DescribedName, false);
}

void PiggyBankTutorialPopup::OnWillEnter()
{
    SequentialTutorialPopup::OnWillEnter();
    // Whichever way the tutorial was opened, it no longer counts as a reason for the bank's popup
    // to open by itself.
    PiggyBankHelper::OnShowTutorial();
}
