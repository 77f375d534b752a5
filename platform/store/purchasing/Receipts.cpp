/*
 * Reads a purchase receipt from two sources: the typed entries of the store library, searched by
 * LoadPurchaseReceipt, and the receipt text, which is JSON. The purchase token comes from the
 * typed entry, so it does not depend on the text being readable. Store and transaction id come
 * from the text, and for Google the signed purchase data too. A parse failure is logged and not
 * passed on, so a receipt object can exist with only part of its members filled.
 */
#include "platform/store/purchasing/Receipts.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::Store
{

using Diagnostics::Q7NLogger;

// Gives a copy of the first entry of the wanted type, so the result outlives the list. Further
// entries of that type are ignored, and nullopt means there was none.
template <class Entry> static std::optional<Entry> LoadPurchaseReceipt(const ReceiptBase::PurchaseReceipts& purchaseReceipts)
{
    for (const auto& entry : purchaseReceipts)
        if (const Entry* found = std::get_if<Entry>(&entry)) return *found;
    return std::nullopt;
}

std::unique_ptr<ReceiptBase> ReceiptBase::Create(const PurchaseReceipts& purchaseReceipts, std::string_view receiptString)
{
    return std::make_unique<GoogleReceipt>(purchaseReceipts, receiptString);
}

std::string ReceiptBase::SafeGetStringFromDict(const Engine::Json& dict, std::string_view key)
{
    const Engine::Json& value = Engine::Member(dict, key);
    // A string comes back bare, without quotes, while other values come back as JSON text: the
    // number 5 gives "5", and null gives an empty string.
    return value.is_null() ? "" : value.is_string() ? std::string(value.get_string()) : Engine::WriteJson(value);
}

GoogleReceipt::GoogleReceipt(const PurchaseReceipts& purchaseReceipts, std::string_view receiptStr)
    : googlePlayReceipt(LoadPurchaseReceipt<Engine::Purchasing::GooglePlayReceipt>(purchaseReceipts))
{
    // Only the length is logged, because the text can contain the purchase token.
    Q7NLogger::Log("GoogleReceipt() ({} characters)", receiptStr.size());
    Q7NLogger::Log("GoogleReceipt orderID: {}", OrderID());
    try
    {
        if (Q7NPlatform::Json::JsonValidator::Validate(receiptStr)) Read(receiptStr);
    }
    catch (const Engine::JsonError& failure)
    {
        Q7NLogger::LogWarning("GoogleReceipt() Fail To Parse Product Receipt.{0}", failure.what());
    }
}

void GoogleReceipt::Read(std::string_view receiptStr)
{
    // Members are filled in the order of reading, so if a later step returns or throws, the
    // earlier ones keep their values: a bad Payload still leaves store and transactionId set.
    const Engine::Json receipt = Engine::ParseJson(receiptStr);
    store = SafeGetStringFromDict(receipt, "Store");
    Q7NLogger::Log("GoogleReceipt Store: {}", store);
    transactionId = SafeGetStringFromDict(receipt, "TransactionID"); // on this store it can be the token itself

    // Payload is a string that itself holds JSON, hence the second validation and parse.
    const std::string payloadText = SafeGetStringFromDict(receipt, "Payload");
    if (payloadText.empty()) return Q7NLogger::LogWarning("GoogleReceipt() Payload is empty");
    if (!Q7NPlatform::Json::JsonValidator::Validate(payloadText)) return;
    const Engine::Json payload = Engine::ParseJson(payloadText);
    signature = SafeGetStringFromDict(payload, "signature");
    // Kept as the exact text and not parsed further, since Google's signature is made over this
    // very string and would not match a rewritten one.
    payloadJson = SafeGetStringFromDict(payload, "json");
    if (payloadJson.empty()) Q7NLogger::LogWarning("GoogleReceipt() json is empty");
}

std::optional<std::string> GoogleReceipt::GetPurchaseToken() const
{
    // nullopt tells that the list held no Google entry, which differs from an entry whose token is
    // empty.
    return googlePlayReceipt ? std::optional(googlePlayReceipt->purchaseToken) : std::nullopt;
}

AppleReceipt::AppleReceipt(const PurchaseReceipts& purchaseReceipts, std::string_view receiptStr)
    : appleInAppPurchaseReceipt(LoadPurchaseReceipt<Engine::Purchasing::AppleInAppPurchaseReceipt>(purchaseReceipts))
{
    Q7NLogger::Log("AppleReceipt() ({} characters)", receiptStr.size());
    try
    {
        // Comes from the store and not from receiptStr, and is set before the text is validated,
        // so it stays available when the text is refused below.
        appleReceipt = Engine::Purchasing::AppStore::Get().AppReceipt();
        Q7NLogger::Log("AppleReceipt() appVersion : {}", appleReceipt ? appleReceipt->originalApplicationVersion : "");
        if (!Q7NPlatform::Json::JsonValidator::Validate(receiptStr)) return;
        const Engine::Json receipt = Engine::ParseJson(receiptStr);
        store = SafeGetStringFromDict(receipt, "Store");
        Q7NLogger::Log("AppleReceipt() store : {}", store);
        transactionId = SafeGetStringFromDict(receipt, "TransactionID");
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("AppleReceipt() Fail To Parse Product Receipt.{0}", failure.what());
    }
}

std::optional<std::string> AppleReceipt::GetPurchaseToken() const
{
    // The transaction id serves as the token here. Without an Apple entry the result is an empty
    // string and not nullopt, so has_value() is true in both cases.
    return appleInAppPurchaseReceipt ? appleInAppPurchaseReceipt->transactionID : "";
}

std::vector<std::string> AppleReceipt::SplitStrByPartLen(std::string_view str, size_t partLen)
{
    // Refused before the work is handed on, since pieces of length 0 would never use up the text.
    if (partLen == 0) throw std::invalid_argument("a piece needs a length");
    return AnalyticsBase::AnalyticsUtils::SplitStrByPartLen(str, partLen);
}

}
