/*
 * Builds a record of a purchase, posts it as JSON and sorts the answer into log lines.
 * FetchRequestData fills the record from the device, the account and its arguments, and
 * SendTransactionToServer passes it through ConvertBodyData to the service. VerifyResponse then
 * tells apart no answer, an error answer and success. The caller learns nothing of the outcome, as
 * the sending gives back no value.
 */
#include "platform/store/purchasing/ReceiptAPI.h"

#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/store/purchasing/Receipts.h"

namespace Q7NPlatform::Store::Network
{

using Core::ApplicationUtil, Diagnostics::Q7NLogger;
using Engine::HttpResponse, Engine::Phone;

std::string ReceiptAPI::Domain() { return Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("ReceiptAPI_Domain", ""); }

std::string ReceiptAPI::Platform()
{
    // There is no answer for an unknown store: whatever is neither Amazon nor Apple at run time is
    // reported as google.
    return ApplicationUtil::IsRuntimeAmazonStore() ? "amazon" : ApplicationUtil::IsRuntimeAppleStore() ? "apple" : "google";
}

std::optional<ReceiptData> ReceiptAPI::FetchRequestData(std::optional<std::string> token, std::string storeSpecificId,
                                                        std::optional<std::string> amazonUserId)
{
    return Engine::Guard([&]
    {
        const std::string userId = Talvor::TalvorHelper::UserId();
        // An empty user id is turned into nothing, so that ConvertBodyData leaves the member out
        // instead of sending "".
        ReceiptData data{.userId = userId.empty() ? std::nullopt : std::optional(userId),
                         .vId = Phone::Get().DeviceUniqueIdentifier(),
                         .title = Phone::Get().ProductName(),
                         .platform = Platform(),
                         .packageName = Phone::Get().AppIdentifier(),
                         .productId = storeSpecificId,
                         .amazonUserId = amazonUserId};
        Q7NLogger::Log("RequestData: {}", Engine::WriteJson(Engine::ToJson(data), 2)); // while it has no token
        data.purchaseToken = token;
        return std::optional(data);
    });
}

std::string ReceiptAPI::ConvertBodyData(const ReceiptData& data)
{
    const Engine::Json all = Engine::ToJson(data);
    Engine::JsonObject body;
    // Absent members arrive here as null and are skipped. An empty string is not null, so a
    // purchaseToken of "" still goes into the body.
    for (const auto& member : all.as_object())
        if (!member.value().is_null()) body.insert(member);
    return Engine::WriteJson(body);
}

// The receipt is taken by value, so the coroutine owns it for as long as it runs. A failure of the
// request ends as a warning and does not reach whoever awaits this.
Engine::Task<> ReceiptAPI::SendTransactionToServer(std::optional<ReceiptData> receipt)
{
    if (!receipt) co_return Q7NLogger::LogWarning("receipt parameter is null");
    try
    {
        VerifyResponse(co_await Engine::Http::Send(Engine::HttpRequest::Post(ReceiptsUrl(), ConvertBodyData(*receipt))).OrThrow());
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("영수증 전송 예외: {0}", failure.what());
    }
}

void ReceiptAPI::VerifyResponse(const HttpResponse& response)
{
    // Status 0 means that no HTTP answer came, so there is no body to read and it has to be sorted
    // out before the error branch. A 503, by contrast, goes to ParseAndLogError.
    if (response.status == 0) ParseAndLogNetworkError(response);
    else if (!response.IsOk()) ParseAndLogError(response);
    else Q7NLogger::Log("✅ 성공 응답: {0}-{1}", response.status, response.body);
}

void ReceiptAPI::ParseAndLogNetworkError(const HttpResponse& response)
{
    Q7NLogger::LogWarning("네트워크 예외: {0}", response.error);
    Q7NLogger::LogWarning("네트워크 연결 실패: {}에러 메시지: {}", response.timedOut ? "Timeout" : "NoAnswer", response.error);
    // Without a configured domain the address has no host, and this extra line tells that case
    // from a network that is down.
    if (Domain().empty()) Q7NLogger::LogWarning("Url이 설정되지 않았거나 올바르지 않습니다.");
}

void ReceiptAPI::ParseAndLogError(const HttpResponse& response)
{
    // With an error code the parser does not throw; unreadable text, such as an HTML error page,
    // gives null. The object check therefore catches both that and JSON of another shape, and the
    // raw body is logged instead.
    boost::system::error_code unreadable;
    const Engine::Json body = boost::json::parse(response.body, unreadable);
    if (!body.is_object())
        return Q7NLogger::LogWarning("HTTP 에러: {0}{1}응답 본문: {2}", response.status, response.Failure(), response.body);
    const auto textOf = [&](std::string_view name) { return ReceiptBase::SafeGetStringFromDict(body, name); };
    Q7NLogger::LogWarning("서버 에러 - HTTP: {}, 서버 statusCode: {}, 에러: {}, 메시지: {}", response.status, textOf("statusCode"),
                          textOf("error"), textOf("message"));
}

}
