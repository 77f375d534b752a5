#include "engine/core/Clock.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/events/season_pass/SeasonPassBuyPopup.h"
#include "game/events/season_pass/SeasonPassMainPopup.h"
#include "game/ui/PopupUtility.h"

using namespace Engine;

namespace
{

const ListEntry isInTheShop(StoreData::Offers, 5, []
{
    StoreData::Entries entries;
    if (PassEvent::Instance().IsPassOnSale()) entries.push_back(StoreData::ShopItemInfos(PassEvent::ShopItemId));
    return entries;
});

/// On the pass's card in the shop: its button shows what the pass brings before it sells it, and then the doors that have opened.
class SeasonPassItemBundle final : public Component
{
    DESCRIBE(SeasonPassItemBundle, Component, title, OnClickActivate)

public:
    void OnClickActivate() { ActivateAsync().Start(); }

protected:
    void OnEnabled() override { NameIt().Start(); }

private:
    /// After the card has been filled from the catalogue.
    Task<> NameIt()
    {
        co_await Frame.Next(WhileInUse());
        title->SetKey(PassEvent::Instance().KeyOf("SeasonPass"));
    }

    static Task<> ActivateAsync()
    {
        co_await PopupUtility::ShowAsync<SeasonPassBuyPopup>();
        if (PassEvent::Instance().HasPass() && SwitchSceneManager::IsInLobby()) co_await PopupUtility::ShowAsync<SeasonPassMainPopup>();
    }

    Weak<Text> title;
};
REGISTER(SeasonPassItemBundle)

}
