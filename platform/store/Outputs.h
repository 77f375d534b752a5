#pragma once

#include "engine/device/Phone.h"
#include "engine/sdk/AppStore.h"

namespace Q7NPlatform::Store
{

/// The app store's own failures are found in it by name.
NAMED_ENUM(Reason, None, Mock, NetworkNotReachable, AlreadyOnProcess, InvalidProductId, InvalidId, NullProduct, FailRestoreTransactions,
           Unknown, Uninitialized, AlreadyInitialized, PurchasingUnavailable, NoProductsAvailable, AppNotKnown,
           ExistingPurchasePending = 15, ProductUnavailable, SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction,
           UnsupportedStoreType)

enum class InitStateType { None, Initializing, Initialized };

struct CoreOutput
{
    bool ok = false;
    Reason reason = Reason::None;
};

struct InitializationOutput : CoreOutput
{
    std::string detailReason;
};

struct PurchaseOutput : CoreOutput
{
    std::string transactionId, detailReason;
    std::string purchaseId; // the same on each phone that the store brings it to; empty when no store has sold it
    std::optional<Engine::Purchasing::Product> delivery; // what is to be confirmed
    bool isDeferred = false; // ordered, and from now on it waits for approval
    bool isUnanswered = false; // for so long that nobody waits any more; it may still be bought
    bool waitsForEarlier = false; // refused, since the store has not heard yet that an earlier one was given; nothing was bought
};

/// What became of a purchase that nobody waited for.
enum class Delivery { Refused, Given, HadAlready };

struct RestoreOutput : CoreOutput
{};

struct Constants
{
    static constexpr std::string_view FAIL = "fail", SUCCESS = "success", YES = "yes", NO = "no", TRY = "try";
    static constexpr std::string_view FIRST_RICH_DATETIME_KEY = "com.q7nplatform.store.firstRichDateTime";
    static constexpr std::string_view ResultWord(bool ok) { return ok ? SUCCESS : FAIL; }
    static std::string IS_RICH_KEY() { return Engine::Phone::Get().AppIdentifier() + ".isRich"; }
};

}
