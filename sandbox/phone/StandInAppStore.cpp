// The app store. Its books lie with the servers', so that a purchase outlives the game: one that is paid is delivered at each start
// until the game confirms it, on the phone that has ordered it: two games on one desk may be two people. What is owned, all phones can
// restore.
#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/device/Phone.h"
#include "engine/sdk/AppStore.h"
#include "foundation/localization/LocalizationHelper.h"
#include "platform/store/MarrowbyInstance.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

using namespace Engine;
using namespace Engine::Purchasing;

namespace
{

constexpr double storeDelay = 0.3; // seconds
constexpr int subscriptionDays = 30;

// An order's state is "deferred", "paid" or "confirmed".
const bool hasOrdersTable =
    (Database::AddTables("CREATE TABLE IF NOT EXISTS app_orders (number INTEGER PRIMARY KEY, token TEXT, product TEXT, "
                         "phone TEXT, isOwned INTEGER, state TEXT, time INTEGER)"),
     true);

// perDollar turns a catalogue price into this currency. decimals is the place to round to: 2 keeps
// cents, -1 rounds to tens and -2 to hundreds.
struct Currency
{
    std::string_view countries, code, sign;
    double perDollar;
    int decimals;
};

const Currency& CurrencyOfThePhone()
{
    static constexpr std::array<Currency, 5> currencies{{{"", "USD", "$", 1, 2},
                                                         {"AT BE DE ES FI FR IE IT NL PT", "EUR", "€", 1, 2},
                                                         {"KR", "KRW", "₩", 1400, -2},
                                                         {"JP", "JPY", "¥", 150, -1},
                                                         {"CH", "CHF", "Fr. ", 0.9, 2}}};
    // Looks for the country's code within each list. The first list is empty and matches just an
    // empty country; a country in none of the lists falls through to the dollar as well.
    const auto found = std::ranges::find_if(currencies, [](const Currency& each)
    { return each.countries.find(Settings::Country()) != std::string_view::npos; });
    return found == currencies.end() ? currencies[0] : *found;
}

// Connect needs weak_from_this, so the store has to be held by a shared_ptr, as appStorePart does.
class StandInAppStore final : public AppStore, public std::enable_shared_from_this<StandInAppStore>
{
public:
    Task<> InitializeServices(std::string) override { co_await Frame.Next(); }

    void Initialize(IStoreListener& given, Configuration configuration) override
    {
        // Kept as a bare pointer and not owned: the listener has to live as long as the store may
        // still call it. Purchases and restoring use it without a check, so Initialize comes
        // first.
        listener = &given;
        storeName = configuration.storeName;
        Connect(std::move(configuration.products)).Start();
    }
    const std::vector<Product>& Products() override { return products; }

    void InitiatePurchase(const Product& product) override { Sell(product).Start(); }
    void ConfirmPendingPurchase(const Product& product) override
    {
        // When the store is offline or deaf the confirmation is lost without a word. The order
        // stays paid, is delivered again at the next start, and until it is confirmed Sell refuses
        // the same product on this phone.
        if (!Settings::IsOffline() && Settings::Get("app-store") != "deaf")
            Database::Run("UPDATE app_orders SET state = 'confirmed' WHERE token = ?", {product.transactionID});
    }
    void RestoreTransactions(std::function<void(bool, const std::string&)> callback) override { Restore(std::move(callback)).Start(); }
    Failure LastPurchaseFailure() override { return lastFailure; }

    PurchaseReceipts ReadReceipt(const std::string& receipt) override
    {
        const std::string token(Member(ParseJson(receipt), "TransactionID").as_string());
        // The token written by Deliver leads back to the order; at(0) throws if there is none. The
        // columns come as text in the order of the query: number, product, time.
        const Row order = Database::Run("SELECT number, product, time FROM app_orders WHERE token = ?", {token}).at(0);
        const DateTime time(std::stoll(order[2]), DateTime::Kind::Utc);
        if (storeName == "GooglePlay") return {GooglePlayReceipt{order[1], "ORDER-" + order[0], Phone::Get().AppIdentifier(), token, time}};
        if (storeName == "AppleAppStore") return {AppleInAppPurchaseReceipt{1, order[1], token, token, time, time}};
        // A receipt for another store name yields no entries.
        return {};
    }

    SubscriptionInfo GetSubscriptionInfo(const Product& product, const std::optional<std::string>&) override
    {
        const DateTime bought(std::stoll(Database::Find("SELECT time FROM app_orders WHERE token = ?", {product.transactionID}).value()));
        // Counted in the time of the sandbox world, so moving that clock ages a subscription.
        // Bought 12 days ago it has 18 days left; after 31 days the difference is negative, max
        // makes it zero, and the answer below turns to True.
        const TimeSpan left = std::max(bought.AddDays(subscriptionDays) - WorldTime(), TimeSpan());
        return {product.definition.storeSpecificId, left == TimeSpan() ? SubscriptionInfo::Answer::True : SubscriptionInfo::Answer::False,
                left};
    }

    void ReportTransaction(const Product&) override {}
    std::optional<std::string> AmazonUserId() override { return "sandbox-customer"; }
    std::optional<AppleAppReceipt> AppReceipt() override
    {
        return AppleAppReceipt{
            .bundleID = Phone::Get().AppIdentifier(), .appVersion = Phone::Get().AppVersion(), .originalApplicationVersion = "1.0"};
    }
    std::map<std::string, std::string> IntroductoryPrices() override { return {}; }

private:
    static std::string ThisPhone() { return Phone::Get().DeviceUniqueIdentifier(); }
    // "deaf" does not count as closed: such a store sells and delivers, but ignores confirmations.
    static bool IsClosed() { return Settings::IsOffline() || Settings::Get("app-store") == "closed"; }

    /// Its prices were entered from the game's catalogue.
    static Product Listed(const ProductDefinition& definition)
    {
        // A product missing from the catalogue is listed at a price of 0.
        const auto* item = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(definition.id);
        const Currency& currency = CurrencyOfThePhone();
        // Rounds in steps of 10 to the power of -decimals. For "4.99" in won: 4.99 * 1400 = 6986,
        // times a unit of 0.01 is 69.86, rounded 70, divided again 7000. In yen 748.5 becomes 750.
        const double unit = std::pow(10, currency.decimals),
                     price = std::round((item ? std::atof(item->price.c_str()) : 0) * currency.perDollar * unit) / unit;
        // The text can't have a negative number of decimals, hence the max: the won above reads
        // "₩7000".
        return {definition, fmt::format("{}{:.{}f}", currency.sign, price, std::max(currency.decimals, 0)), std::string(currency.code),
                price};
    }

    // Fills the list, reports readiness, then delivers what is still paid. This order matters:
    // Deliver looks products up in the list, and the listener should know that the store is ready
    // before purchases reach it.
    Task<> Connect(std::vector<ProductDefinition> definitions)
    {
        co_await Frame.DelayRealTime(storeDelay);
        if (IsClosed()) co_return listener->OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable, "The store is closed");
        if (definitions.empty())
            co_return listener->OnInitializeFailed(InitializationFailureReason::NoProductsAvailable, "Nothing is listed");
        products.clear();
        for (const ProductDefinition& definition : definitions) products.push_back(Listed(definition));
        listener->OnInitialized();
        DeliverPaid();
        // Holds the store weakly, so the subscription does not keep it alive and does nothing once
        // it is gone. The command approve changes "last-approval", which makes a running game
        // fetch its approved orders without a restart.
        Settings::OnChanged.Add([store = weak_from_this()](const std::string& name)
        {
            if (const auto self = store.lock(); self && name == "last-approval") self->DeliverPaid();
        });
    }

    // Checks what forbids the sale, asks the user, books the order and then delivers it or reports
    // it as deferred. The product is passed by value because the sale goes on long after
    // InitiatePurchase has returned.
    Task<> Sell(Product product)
    {
        co_await Frame.DelayRealTime(storeDelay);
        const std::string& id = product.definition.storeSpecificId;
        const bool isOwned = product.definition.type != ProductType::Consumable;
        if (IsClosed()) co_return Refuse(product, PurchaseFailureReason::PurchasingUnavailable);
        // An order that is deferred or paid but not confirmed blocks the same product, on this
        // phone only.
        if (Database::Find("SELECT 1 FROM app_orders WHERE product = ? AND phone = ? AND state <> 'confirmed'", {id, ThisPhone()}))
            co_return Refuse(product, PurchaseFailureReason::ExistingPurchasePending);
        // Looks at the orders of every phone, in whatever state: what can be bought once is bought
        // once for all of them. Subscriptions and consumables are not held back here.
        if (product.definition.type == ProductType::NonConsumable && Database::Find("SELECT 1 FROM app_orders WHERE product = ?", {id}))
            co_return Refuse(product, PurchaseFailureReason::DuplicateTransaction);

        // These numbers are compared with the index of the chosen entry, so they must keep the
        // order of the choices on the sheet below.
        enum { Decline, Defer };
        const auto* item = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(product.definition.id);
        const Sheet::Answer answer = co_await Sheet::Show(
            {.style = Sheet::Style::Bottom,
             .caption = Spoken("App store (stand-in)"),
             .title = item ? Localized(item->name) : id,
             .message = Spoken("This is a test purchase. No money moves."),
             .choices = {{Spoken("Decline"), Spoken("as a card that is refused")}, {Spoken("Defer"), Spoken("until \"sandbox approve\"")}},
             .positive = Spoken("Buy for {}", product.localizedPriceString),
             .negative = Spoken("Cancel")});
        if (answer.kind != Sheet::Answer::Positive && answer.kind != Sheet::Answer::Chosen)
            co_return Refuse(product, PurchaseFailureReason::UserCancelled);
        // Asked a second time, since the store can be closed or the network switched off while the
        // sheet is open.
        if (IsClosed()) co_return Refuse(product, PurchaseFailureReason::PurchasingUnavailable);
        if (answer.choice == Decline) co_return Refuse(product, PurchaseFailureReason::PaymentDeclined);

        const std::string token = NewGuid();
        // Booked before anything is delivered: if the game ends during the delay that follows, the
        // paid order is found by DeliverPaid at the next start.
        const bool isBooked = Guard([&]
        {
            Database::Run("INSERT INTO app_orders (token, product, phone, isOwned, state, time) VALUES (?, ?, ?, ?, ?, ?)",
                          {token, id, ThisPhone(), int(isOwned), answer.choice == Defer ? "deferred" : "paid", WorldTime().Ticks()});
            return true;
        });
        if (!isBooked) co_return Refuse(product, PurchaseFailureReason::Unknown); // as when its disk is full
        co_await Frame.DelayRealTime(storeDelay);
        // A deferred order gets no receipt yet. It waits in the table until approve marks it as
        // paid.
        if (answer.choice == Defer) listener->OnDeferred(product);
        else Deliver(id, token);
    }

    Task<> Restore(std::function<void(bool, const std::string&)> callback)
    {
        co_await Frame.DelayRealTime(storeDelay);
        const bool isOpen = !IsClosed();
        if (isOpen)
        {
            // There is no condition on the phone here, so what another phone has bought and owns
            // is delivered too. Consumables are left to DeliverPaid, which hands out just those
            // that this phone has ordered and not confirmed.
            for (const Row& order :
                 Database::Run("SELECT product, token FROM app_orders WHERE isOwned AND state <> 'deferred' ORDER BY number"))
                Deliver(order[0], order[1]);
            DeliverPaid();
        }
        // Called after the deliveries, so the game has seen its purchases by the time it hears of
        // success. The callback may be empty.
        if (callback) callback(isOpen, isOpen ? "" : "The store is closed");
    }

    void Refuse(const Product& product, PurchaseFailureReason reason)
    {
        // Stored before the listener is called, so that it can ask LastPurchaseFailure for the
        // details from within OnPurchaseFailed.
        lastFailure = {std::to_string(int(reason)), "The stand-in store says " + NameOf(reason)};
        listener->OnPurchaseFailed(product, reason);
    }

    void DeliverPaid()
    {
        for (const Row& order :
             Database::Run("SELECT product, token FROM app_orders WHERE phone = ? AND state = 'paid' ORDER BY number", {ThisPhone()}))
            Deliver(order[0], order[1]);
    }

    // Builds the receipt for one booked order and hands it to the game. Sell, Restore and
    // DeliverPaid all end here, so the same token can arrive more than once until it is confirmed.
    void Deliver(const std::string& id, const std::string& token)
    {
        const auto listed = std::ranges::find(products, id, [](const Product& product) { return product.definition.storeSpecificId; });
        // The game does not list this product at present. The order is left as it is and can be
        // delivered once the product is listed again.
        if (listed == products.end()) return;
        Product product = *listed;
        product.transactionID = token;
        // The JSON is nested as text: Payload is a string holding an object whose "json" is again
        // a string. A reader has to parse at each level. The signature is merely the token behind
        // a word, in Base64.
        const JsonObject payload{{"json", WriteJson(JsonObject{{"productId", id}, {"purchaseToken", token}})},
                                 {"signature", Base64::Encode("signed " + token)}};
        product.receipt = WriteJson(JsonObject{{"Store", storeName}, {"TransactionID", token}, {"Payload", WriteJson(payload)}});
        // What is owned keeps its receipt and transaction in the list, so Products shows it as
        // bought. A consumable leaves the listed entry unchanged.
        if (product.definition.type != ProductType::Consumable) *listed = product;
        // With another result the order stays paid until the game itself calls
        // ConfirmPendingPurchase with this product, whose transactionID finds the order.
        if (listener->ProcessPurchase(product) == PurchaseProcessingResult::Complete) ConfirmPendingPurchase(product);
    }

    IStoreListener* listener = nullptr;
    std::string storeName;
    std::vector<Product> products;
    Failure lastFailure;
};

const Part appStorePart([] { Service<AppStore>::Install(std::make_shared<StandInAppStore>()); });

const Command appStoreCommand("app-store", "open|closed|deaf", "lets the app store sell, refuse everything, or hear no confirmation",
                              [](const Words& words)
{
    if (words[0] != "open" && words[0] != "closed" && words[0] != "deaf")
        throw std::invalid_argument("usage: sandbox app-store open|closed|deaf");
    // Open is the normal state and is stored as an empty text; IsClosed and ConfirmPendingPurchase
    // look for the other two words.
    Settings::Set("app-store", words[0] == "open" ? "" : words[0]);
    return "the app store is " + words[0];
});

const Command approveCommand("approve", "", "approves the purchases that were deferred", [](const Words&)
{
    // RETURNING gives one row for each order changed, so the number of rows is the number
    // approved. Orders of every phone are approved together; each store then delivers its own.
    const size_t count = Database::Run("UPDATE app_orders SET state = 'paid' WHERE state = 'deferred' RETURNING number").size();
    // A fresh value each time, so that a second approval is a change of the setting too and
    // reaches the stores that are running.
    Settings::Set("last-approval", NewGuid());
    return fmt::format("{} approved", count);
});

const Command ordersCommand("orders", "", "lists what was bought in the app store", [](const Words&)
{
    std::string lines;
    // Lists the orders of all phones in the order of booking, one to a line, such as "gems paid".
    for (const Row& order : Database::Run("SELECT product, state FROM app_orders ORDER BY number"))
        lines += fmt::format("{}{} {}", lines.empty() ? "" : "\n", order[0], order[1]);
    return lines.empty() ? "nothing was bought" : lines;
});

}

}
