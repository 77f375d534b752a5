/*
 * Puts the pass on sale in the shop. A ListEntry adds its controller to the event bundles, and a
 * component on the pass's card sets the title and starts the sale. Neither keeps a state of its
 * own: whether the pass can be bought is asked of PassEvent at each call.
 */
#include "engine/core/Clock.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/events/season_pass/SeasonPassBuyPopup.h"
#include "game/events/season_pass/SeasonPassMainPopup.h"

namespace
{

class SeasonPassBundleController final : public BundleControllerBase
{
public:
    SeasonPassBundleController()
        : BundleControllerBase({.type = BundleType::SeasonPass,
                                .name = PassEvent::ShopItemId,
                                .popupName = SeasonPassBuyPopup::DescribedName,
                                .order = StoreItemOrder::SeasonPass})
    {}

    bool CanBuy() const override { return PassEvent::Instance().IsPassOnSale(); }
    bool CanShowBanner() const override { return CanBuy(); }
    void Reset() override
    {
        // Both halves are needed: the event holds the pass itself, and the base class resets what
        // it keeps for a bundle.
        PassEvent::Instance().ForgetPass();
        BundleControllerBase::Reset();
    }
};

const ListEntry isABundle(BundleHelper::OfEvents, 10, []() -> Ref<BundleControllerBase> { return New<SeasonPassBundleController>(); });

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
        // Set in this same frame, the key would be overwritten when the card is filled.
        co_await Frame.Next(WhileInUse());
        title->SetKey(PassEvent::Instance().KeyOf("SeasonPass"));
    }

    Weak<Text> title;
};
REGISTER(SeasonPassItemBundle)

}
