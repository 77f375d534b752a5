/*
 * Fetches texts over HTTP GET, with or without encryption. GetAsync packs its parameters with
 * GetParameter, sends them through WaitForRequestGet at the end of the address, and has
 * DecryptResponse open the reply. GetAsyncWithoutEncrypt shares just the transfer. Failure travels
 * as an empty optional, which the two public methods turn into an empty text where the transfer
 * was at fault.
 */
#include "platform/network/VorteqRequest.h"

#include "engine/core/Calendar.h"
#include "engine/core/Encoding.h"
#include "engine/net/Http.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/network/Encryptor.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

Task<std::optional<std::string>> VorteqRequest::GetAsync(std::string url, Parameters parameter)
{
    const std::optional<std::string> body = co_await WaitForRequestGet(std::move(url), GetParameter(parameter));
    co_return body ? DecryptResponse(*body) : "";
}

Task<std::optional<std::string>> VorteqRequest::GetAsyncWithoutEncrypt(std::string url)
{
    co_return (co_await WaitForRequestGet(std::move(url), "")).value_or("");
}

std::string VorteqRequest::GetParameter(const Parameters& dictionary)
{
    // Without parameters nothing is encrypted and the address is sent as given.
    if (dictionary.empty()) return "";
    const double start = Monotonic::Seconds();
    std::string joined;
    // The pairs a, 1 and b, 2 become "a=1&b=2", in the order of the vector.
    for (const auto& [key, value] : dictionary) joined += fmt::format("{}{}={}", joined.empty() ? "" : "&", key, value);
    // Escaping comes after encryption, because Base64 may contain '+', '/' and '=', and a '+' in a
    // form-style query reads as a space.
    const std::string escaped = EscapeUrl(Encryptor::Encrypt(joined).value_or(""), UrlStyle::Form);
    Q7NLogger::Log("VorteqRequest.GetParameter: {}", TimeSpan::FromSeconds(Monotonic::Seconds() - start).ToString());
    return escaped;
}

Task<std::optional<std::string>> VorteqRequest::WaitForRequestGet(std::string url, std::string query)
{
    Q7NLogger::Log("VorteqRequest.Get url : {}", url);
    Assertion::Check(!url.empty(), "VorteqRequest.GetAsync url instance is null or empty");
    Assertion::Check(!(url + query).empty(), "VorteqRequest.WaitForRequestGet url instance is null or empty");
    const HttpResponse response = co_await Http::Send({.url = url + query, .timeout = VQ_REQUEST_TIMEOUT});
    // An empty failure text is the sign of success.
    if (response.Failure().empty()) co_return response.body;
    Q7NLogger::Log("WaitForRequestGet: {}", response.Failure());
    co_return std::nullopt;
}

std::optional<std::string> VorteqRequest::DecryptResponse(const std::string& responseText)
{
    Assertion::Check(!responseText.empty(), "VorteqRequest.DecryptResponse responseText is null or empty");
    const std::optional<std::string> text = Encryptor::Decrypt(responseText);
    if (text) Q7NLogger::Log("VorteqRequest.decrypted : {}", *text);
    return text;
}

}
