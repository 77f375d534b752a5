/*
 * Remembers whether and since when the player pays, in static flags backed by stored strings, and
 * adds up purchases for analytics. The flags carry no stored state until InitIsRich has read it,
 * which the static AtStart object arranges. Later changes to the first flag are written through at
 * once, while the 24-hour flag keeps what was worked out at the start.
 */
#include "platform/store/purchasing/Payer.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/store/Outputs.h"
#include "platform/store/Wallet.h"

#include <cmath>

namespace Q7NPlatform::Store
{

using Engine::DateTime;
using Vorteq::Platform;

static const Engine::AtStart readsTheRichFlags(Engine::StartStage::BeforeFirstScene, Payer::InitIsRich);

void Payer::InitIsRich()
{
    isRich = Engine::Store::Main().GetString(Constants::IS_RICH_KEY()) == Constants::YES;
    // Cleared first, because FirstRichDateTime throws on unreadable text and an old value would
    // otherwise stay. With no date stored it gives the least date, so a player flagged as rich
    // then counts as past the 24 hours.
    isRichOver24Hours = false;
    isRichOver24Hours = FirstRichDateTime().AddHours(24) <= DateTime::UtcNow() && isRich;
}

bool Payer::IsRich()
{
    // Ownership is written down once it is found. The profile's answer is not stored, so it can
    // change from one call to the next.
    if (!isRich && Wallet::hasNonConsumable())
    {
        isRich = true;
        Engine::Store::Main().SetString(Constants::IS_RICH_KEY(), Constants::YES);
    }
    return isRich || Vorteq::Profile::IsIapWhale();
}

void Payer::SetIsRich(bool value)
{
    // Has to run before isRich changes: only the step from false to true sets the date, so setting
    // true twice keeps the first one.
    if (value && !isRich) SetFirstRichDateTime(DateTime::UtcNow());
    isRich = value;
    Engine::Store::Main().SetString(Constants::IS_RICH_KEY(), value ? Constants::YES : Constants::NO);
}

DateTime Payer::FirstRichDateTime()
{
    const std::string stored = Engine::Store::Main().GetString(Constants::FIRST_RICH_DATETIME_KEY, "0");
    int64_t ticks = 0;
    if (!Engine::FromText(ticks, Engine::Trim(stored))) throw std::invalid_argument("no date of the first purchase: " + stored);
    return DateTime(std::clamp<int64_t>(ticks, 0, DateTime::MaxTicks), DateTime::Kind::Utc);
}

void Payer::SetFirstRichDateTime(DateTime value)
{
    Engine::Store::Main().SetString(Constants::FIRST_RICH_DATETIME_KEY, std::to_string(value.Ticks()));
}

void Payer::SetPurchasedUserProperty(const ShopItem& shopItem)
{
    // Halves go to the even number in the default rounding mode, so 2.50 adds 2 and 4.99 adds 5. A
    // price that cannot be read adds 0, yet the purchase is still counted.
    const int amount = int(std::nearbyint(ParsePrice(shopItem.price).value_or(0)));
    Platform::SetTotalPurchaseCount(Platform::TotalPurchaseCount() + 1);
    Platform::SetTotalPurchaseAmount(Platform::TotalPurchaseAmount() + amount);
    Platform::SetLTV(Platform::LTV() + float(amount));

    using AnalyticsBase::AnalyticsHelper;
    AnalyticsHelper::SetUserProperty(Platform::TOTAL_PURCHASE_COUNT_KEY, std::to_string(Platform::TotalPurchaseCount()));
    AnalyticsHelper::SetUserProperty(Platform::TOTAL_PURCHASE_AMOUNT_KEY, std::to_string(Platform::TotalPurchaseAmount()));
    AnalyticsHelper::SetUserProperty(Platform::LTV_KEY, fmt::to_string(Platform::LTV()));
}

std::optional<float> Payer::ParsePrice(std::string_view price)
{
    std::string digits(Engine::Trim(price));
    // Commas are dropped as thousands separators: "1,234.50" gives 1234.5. Infinity and NaN are
    // refused below, since the conversion to int in SetPurchasedUserProperty is undefined for
    // them.
    std::erase(digits, ',');
    float value = 0;
    return Engine::FromText(value, digits) && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

}
