#include "engine/core/Clock.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/events/season_pass/SeasonPassMainPopup.h"

using namespace Engine;

namespace
{

const ListEntry isInTheShop(StoreData::Offers, 5, []
{
    StoreData::Entries entries;
    if (PassEvent::Instance().IsPassOnSale()) entries.push_back(StoreData::ShopItemInfos(PassEvent::ShopItemId));
    return entries;
});

const ListEntry isResetWithTheBundles(BundleHelper::AlsoReset, 10, [] { PassEvent::Instance().ForgetPass(); });

/// On the pass's card in the shop: its button shows what the pass brings before it sells it.
class SeasonPassItemBundle final : public Component
{
    DESCRIBE(SeasonPassItemBundle, Component, title, OnClickActivate)

public:
    void OnClickActivate() { SeasonPassMainPopup::Sell().Start(); }

protected:
    void OnEnabled() override { NameIt().Start(); }

private:
    /// After the card has been filled from the catalogue.
    Task<> NameIt()
    {
        co_await Frame.Next(WhileInUse());
        title->SetKey(PassEvent::Instance().KeyOf("SeasonPass"));
    }

    Weak<Text> title;
};
REGISTER(SeasonPassItemBundle)

}
