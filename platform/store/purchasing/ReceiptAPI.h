#pragma once

#include "engine/core/Describe.h"
#include "engine/net/Http.h"

namespace Q7NPlatform::Store::Network
{

/// Members that are nothing are not sent.
struct ReceiptData
{
    DESCRIBE_RECORD(ReceiptData, userId, vId, title, platform, purchaseToken, packageName, productId, amazonUserId)

    std::optional<std::string> userId, vId, title, platform, purchaseToken, packageName, productId, amazonUserId;
};

/// Tells the purchase-record service of a purchase. Its answer is only logged, and nothing is sent a second time.
class ReceiptAPI
{
public:
    static constexpr std::string_view Schema = "https", ReceiptsPath = "/purchase-record/v1/receipts";
    static std::string Domain(); // the setting ReceiptAPI_Domain
    static std::string ReceiptsUrl() { return fmt::format("{}://{}{}", Schema, Domain(), ReceiptsPath); }
    static std::string Platform();

    static std::optional<ReceiptData> FetchRequestData(std::optional<std::string> token, std::string storeSpecificId,
                                                       std::optional<std::string> amazonUserId);
    static Engine::Task<> SendTransactionToServer(std::optional<ReceiptData> receipt);

private:
    static std::string ConvertBodyData(const ReceiptData& data);
    static void VerifyResponse(const Engine::HttpResponse& response);
    static void ParseAndLogNetworkError(const Engine::HttpResponse& response);
    static void ParseAndLogError(const Engine::HttpResponse& response);
};

}
