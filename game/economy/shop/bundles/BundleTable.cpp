/*
 * Builds the list of controllers that BundleHelper searches, sorts and notifies. Each row pairs a
 * bundle's type with its store entry, popup, place in the shop and dates, and the arguments after
 * the row set the rules of its class. The list is made at the first request and stays unchanged
 * afterwards, with the controllers of events in front. Its order matters, since a search by type
 * returns the first match and the shop keeps it among bundles of equal order.
 */
#include "game/data/Items.h"
#include "game/economy/shop/bundles/BoosterBundles.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/CalendarBundles.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/bundles/TroubleBundles.h"

// The rows hold plain pointers to these, so they need static lifetime. Several rows share one: a
// change to valentine moves the main bundle, its tickets and the Cupid gift together.
static const Dated halloween("HalloweenOffer"), christmas("ChristmasOffer"), santa("SantasGift"), valentine("ValentineOffer"),
    limited("LimitedOffer"), anniversary("AnniversaryOffer");

// Rescue and Heart pass Order::None and nullptr merely to reach the name of the second tier.
// Ticket rows end with the type of their main bundle, which must be in the list too, because
// SeasonTicketBundleBase looks it up without a check.
static BundleHelper::Controllers MakeBundleControllers()
{
    using enum BundleType;
    using Order = StoreItemOrder;
    using Row = BundleRow;
    using Custom::Difficulty;

    // ChristmasPush compares purchases with the same two names, and
    // AnniversaryBundleController::Row spells them out again, so a renaming has to cover those
    // places as well.
    constexpr std::string_view tickets1 = "continueticketbundle1", tickets2 = "continueticketbundle2";

    // clang-format off
    return {
        New<BeginnerBundleController>(Row{Beginner, "beginnerbundle", "BeginnerBundlePopup", Order::BeginnerBundle}),
        New<HardLevelBundleController>(Row{HardLevel, "hardlevelbundle", "HardLevelBundlePopup"},
                                       Difficulty::HARD, "BUY_HARD_BUNDLE", "SHOW_HARD_BUNDLE"),
        New<RescueBundleController>(Row{Rescue, "rescuebundle1", "RescueBundlePopup", Order::None, nullptr, "rescuebundle2"}),
        New<HalloweenBundleController>(Row{Halloween, "dummy_halloween", "HalloweenBundlePopup", Order::SeasonBundle, &halloween}),
        New<WeekendBundleController>(Row{Weekend, "weekendbundle", "WeekendBundlePopup"}),
        New<HardLevelBundleController>(Row{SuperHardLevel, "superhardlevelbundle", "SuperHardLevelBundlePopup"},
                                       Difficulty::SUPER_HARD, "BUY_SUPERHARD_BUNDLE", "SHOW_SUPERHARD_BUNDLE"),
        New<HeartBundleController>(Row{Heart, "heartbundle1", "", Order::None, nullptr, "heartbundle2"}),
        New<SpecialBundleController>(Row{Hammer, "hammerbundle", "HammerBundlePopup", Order::TodaySpecial}, ItemId::Hammer, Bomb),
        New<SpecialBundleController>(Row{Bomb, "bombbundle", "BombBundlePopup", Order::TodaySpecial}, ItemId::Bomb, Hammer),
        New<LuckyBundleController>(Row{Lucky, "luckybundle", "LuckyBundlePopup", Order::LuckyBundle}),
        New<LimitedBundleController>(Row{Limited, "limitedbundle", "LimitedBundlePopup", Order::LimitedBundle, &limited}, ItemId::MagicGlove),
        New<SeasonBundleBase>(Row{Christmas, "dummy_christmas", "ChristmasBundlePopup", Order::SeasonBundle, &christmas}, 23),
        New<SeasonTicketBundleBase>(Row{Christmas2023, tickets1, "ChristmasTicketBundlePopup", Order::SeasonTicketBundle, &christmas, tickets2},
                                    Christmas),
        New<HolidayGiftController>(Row{SantaGift, "santa'sgift", "SantaGiftBundlePopup", Order::SantaGift, &santa},
                                   "SANTA_BUNDLE_AFTER_EIGHT", "SANTA_BUNDLE_LAST"),
        New<SeasonBundleBase>(Row{ValentineBundle, "dummy_valentine", "ValentineBundlePopup", Order::SeasonBundle, &valentine}, 50),
        New<SeasonTicketBundleBase>(Row{ValentineTicketBundle, tickets1, "ValentineTicketBundlePopup", Order::SeasonTicketBundle, &valentine, tickets2},
                                    ValentineBundle),
        New<HolidayGiftController>(Row{CupidSecret, "cupidsecret", "CupidSecretBundlePopup", Order::CupidSecret, &valentine},
                                   "CUPID_BUNDLE_AFTER_EIGHT", "CUPID_BUNDLE_LAST"),
    };
    // clang-format on
}

const BundleHelper::Controllers& BundleHelper::BundleControllers()
{
    // Initialized once, so OfEvents must be filled before the first call; an entry added later is
    // not picked up. Without destruction at exit, references to the list stay valid while other
    // static objects are torn down.
    [[clang::no_destroy]] static const Controllers controllers = []
    {
        Controllers all = OfEvents.Answers();
        std::ranges::copy(MakeBundleControllers(), std::back_inserter(all));
        return all;
    }();
    return controllers;
}

// Static because the constructor needs the row for its base class, before the object's own part
// exists.
BundleRow AnniversaryBundleController::Row()
{
    return {.type = BundleType::Anniversary,
            .name = "continueticketbundle1",
            .popupName = "AnniversaryBundlePopup",
            .order = StoreItemOrder::SeasonBundle,
            .dates = &anniversary,
            .secondTierName = "continueticketbundle2"};
}
