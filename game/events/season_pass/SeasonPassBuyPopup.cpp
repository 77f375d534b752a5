#include "game/events/season_pass/SeasonPassBuyPopup.h"

#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "platform/store/MarrowbyInstance.h"

REGISTER(SeasonPassTutorialPopup)
REGISTER(SeasonPassBuyPopup)
REGISTER(SeasonPassBuySuccessPopup)

static const auto* TheItem() { return Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(PassEvent::ShopItemId); }

/// While he is still offered to go on. Who has given the level up gets none, though it has no moves left either.
bool SeasonPassBuyPopup::BringsMoves() { return PopupUtility::IsOpening<ContinuePopup>(); }

void SeasonPassBuyPopup::OnWillEnter()
{
    ShowGoods();
    if (const auto* item = TheItem()) StoreSystem::ShowPrice(*price, *item);
    moreMovesBadge->SetActive(BringsMoves());
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string& id)
    {
        if (id == PassEvent::ShopItemId) Close(); // also when it was approved only now
    });
}

void SeasonPassBuyPopup::OnWillLeave() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

/// What lies behind the golden doors, and what he has at once.
void SeasonPassBuyPopup::ShowGoods()
{
    RewardInfos all = offered = PassEvent::Instance().GoldenGifts();
    if (const auto* item = TheItem()) PassEvent::AddTogether(all, RewardInfo::FromPackages(item->rewards));
    goods->SetDrawers(all, 1);
}

/// Since the popup has opened, a pass may have come as a gift, or the season's end.
void SeasonPassBuyPopup::OnClickBuy()
{
    const PassEvent& pass = PassEvent::Instance();
    if (pass.HasPass() || pass.IsTooLateForPass()) return Close();
    if (pass.GoldenGifts() != offered) return ShowGoods(); // he sees first that it brings less now
    StoreSystem::BuyItem(std::string(PassEvent::ShopItemId),
                         {.where = "iap_SeasonPassBuyPopup", .showGainAnimation = false, .showSuccessPopup = false})
        .Start();
}

void SeasonPassBuySuccessPopup::OnWillEnter()
{
    BuySuccessPopup::Told();
    SimpleSound::Play("pass_unlocked");
    rewardMovesGo->SetActive(Param());
}
