#pragma once

#include "engine/sdk/AppStore.h"

namespace Q7NPlatform::Store
{

/// What is read out of the app store's receipt; of a malformed one, as much as could be. Receipt, signature and token prove a
/// purchase to whoever holds them, so none of them is logged.
struct ReceiptBase
{
    using PurchaseReceipts = Engine::Purchasing::PurchaseReceipts;

    virtual ~ReceiptBase() = default;
    static std::unique_ptr<ReceiptBase> Create(const PurchaseReceipts& purchaseReceipts, std::string_view receiptString);

    /// The member as a text; empty when there is none.
    static std::string SafeGetStringFromDict(const Engine::Json& dict, std::string_view key);

    virtual std::optional<std::string> GetPurchaseToken() const { return ""; }
    virtual std::string OrderID() const { return ""; }

    std::string store, transactionId;
};

struct GoogleReceipt final : ReceiptBase
{
    GoogleReceipt(const PurchaseReceipts& purchaseReceipts, std::string_view receiptStr);

    std::optional<std::string> GetPurchaseToken() const override;
    std::string OrderID() const override { return googlePlayReceipt ? googlePlayReceipt->orderID : ""; }

    std::optional<Engine::Purchasing::GooglePlayReceipt> googlePlayReceipt;
    std::string signature, payloadJson;

private:
    void Read(std::string_view receiptStr);
};

struct AppleReceipt final : ReceiptBase
{
    AppleReceipt(const PurchaseReceipts& purchaseReceipts, std::string_view receiptStr);

    std::optional<std::string> GetPurchaseToken() const override;
    bool IsSandbox() const { return appleReceipt && appleReceipt->originalApplicationVersion == "1.0"; }

    /// The last piece is shorter than the others, and may be empty.
    static std::vector<std::string> SplitStrByPartLen(std::string_view str, size_t partLen);

    std::optional<Engine::Purchasing::AppleInAppPurchaseReceipt> appleInAppPurchaseReceipt;
    std::optional<Engine::Purchasing::AppleAppReceipt> appleReceipt;
};

struct DummyReceipt final : ReceiptBase
{};

}
