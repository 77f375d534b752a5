/*
 * Fetches the level that a deep link names and keeps it as JSON text. A start hook adds the fetch
 * to the platform's InitBAAS event. The request is built from the link's parameters, ReadReply
 * turns the answer into a level, an alert or neither, and GetLevelDataFromServer acts on that
 * outcome. A link without a level or with the current version sends no request.
 */
#include "platform/deep_link/DeepLinkLevelHelper.h"

#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/net/Http.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/core/Platform.h"
#include "platform/deep_link/DeepLink.h"

namespace Q7NPlatform::DeepLink
{

using Diagnostics::Q7NLogger, Q7KXConfig::JsonConverter;

namespace
{

// The body of a reply with a failing status; its detail becomes the text of the alert.
struct ErrorResponse
{
    DESCRIBE_RECORD(ErrorResponse, detail)
    std::string detail;
};

struct SuccessResponse
{
    DESCRIBE_RECORD(SuccessResponse, project_path, tag, data)
    std::string project_path, tag;
    // Kept as plain JSON, since it is only checked to be an object and written out again.
    Engine::Json data;
};

const Engine::AtStart fetchesTheLinkedLevel(Engine::StartStage::BeforeFirstScene,
                                            [] { Vorteq::Platform::InitBAAS.Add([] { DeepLinkLevelHelper::Initialize().Start(); }); });

}

Engine::Task<> DeepLinkLevelHelper::Initialize() { co_await GetLevelDataFromServer(); }

std::optional<std::string> DeepLinkLevelHelper::Parameter(const char* name)
{
    // A version without a level counts for nothing, so such a link is taken as the current
    // version. Past this check the parameters are known to be there.
    if (!HasLevelParam()) return std::nullopt;
    const LinkParameters& parameters = *DeepLinkReceiver::UrlParamDict();
    return parameters.contains(name) ? std::optional(parameters.at(name)) : std::nullopt;
}

bool DeepLinkLevelHelper::HasLevelParam()
{
    const std::optional<LinkParameters>& parameters = DeepLinkReceiver::UrlParamDict();
    return parameters && parameters->contains(LEVEL_KEY_STRING);
}

int DeepLinkLevelHelper::Level()
{
    int level = 0;
    // A level that is missing or is no number, as in "level=abc", gives 0.
    return Engine::FromText(level, Parameter(LEVEL_KEY_STRING).value_or("")) ? level : 0;
}

bool DeepLinkLevelHelper::IsCurrentVersion()
{
    const std::string version = Version();
    // Both "level=12" and "level=12&version=" mean the current version; "level=12&version=beta" is
    // fetched.
    return version.empty() || version == CURRENT_VERSION_STRING;
}

Engine::Task<std::string> DeepLinkLevelHelper::GetLevelDataFromServer()
{
    if (IsCurrentVersion()) co_return "";

    // The first parameter is appended directly, so the configured address must already end with
    // what opens a query.
    const std::string server = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("DeepLink_LevelServerUrl", "");
    // Escaped, for anybody can write a link.
    const std::string url = fmt::format("{}repoid={}&{}={}&{}={}", server, Engine::EscapeUrl(DeepLinkConstant::RepoId()), LEVEL_KEY_STRING,
                                        Level(), VERSION_KEY_STRING, Engine::EscapeUrl(Version()));
    const Engine::HttpResponse reply = co_await Engine::Http::Send(Engine::HttpRequest::Get(url)).OrThrow();
    const Outcome outcome = ReadReply(reply);

    if (!outcome.alertTitle.empty()) Vorteq::Platform::SystemAlert(outcome.alertTitle, outcome.alertMessage, "OK");
    if (!outcome.levelData.empty()) LevelData = outcome.levelData;
    else
        Q7NLogger::LogWarning("DeepLinkLevelHelper: level {} was not fetched: {}", Level(),
                              reply.IsOk() ? "it is damaged" : reply.Failure());
    co_return outcome.levelData;
}

DeepLinkLevelHelper::Outcome DeepLinkLevelHelper::ReadReply(const Engine::HttpResponse& reply)
{
    constexpr const char* serverError = "서버 에러";
    // Tested before the body is looked at, so this alert appears whatever the body holds.
    if (reply.status == 403) return {.alertTitle = serverError, .alertMessage = "VPN 설정을 확인해주세요."};
    // A body that is no JSON raises no alert; the caller only logs that the level was not fetched.
    if (!Json::JsonValidator::Validate(reply.body)) return {};
    try
    {
        if (!reply.IsOk()) return {.alertTitle = serverError, .alertMessage = JsonConverter::Read<ErrorResponse>(reply.body).detail};
        const Engine::Json data = JsonConverter::Read<SuccessResponse>(reply.body).data;
        // An array, a text or null is refused here and ends in the catch below, so LevelData is
        // never replaced by it.
        if (!data.is_object()) throw Engine::JsonError("the reply's data is no object");
        return {.levelData = Engine::WriteJson(data)};
    }
    catch (const Engine::JsonError& failure)
    {
        Q7NLogger::Log(failure.what());
        // The two titles differ by one space only: "플랫폼팀" stands for a reply with a good status,
        // "플랫폼 팀" for one with a failing status.
        return {.alertTitle =
                    reply.IsOk() ? "Deserialize Exception. 플랫폼팀에 문의해주세요" : "Deserialize Exception. 플랫폼 팀에 문의해주세요"};
    }
}

}
