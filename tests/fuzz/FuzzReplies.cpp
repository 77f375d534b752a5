// cmake --preset fuzz && cmake --build --preset fuzz && build/fuzz/fuzz_replies -max_total_time=600 -malloc_limit_mb=64 tests/fuzz/replies

#include "engine/core/Encoding.h"
#include "platform/account/Backend.h"
#include "platform/network/Encryptor.h"
#include "platform/remote_config/InternalServer.h"
#include "platform/time/TimeGetters.h"

using namespace Q7NModule::TimeUtility;
using namespace Q7NPlatform::RemoteConfig;
using namespace Q7NPlatform::Talvor;

namespace
{

/// A record comes with a success or a refusal, and with nothing else.
template <class T> std::optional<T> ReadReply(const std::string& text)
{
    static const auto client = Engine::New<Q7KXCommon::Q7KXBackend>(Q7KXCommon::BackendOptions{});
    const Result<T> read = client->Read<T>(Result<std::string>(text));
    if (read.data.has_value() != (read.error == ErrorCode::None || read.error == ErrorCode::ServerError)) __builtin_trap();
    return read.data;
}

void ReadAsEveryReply(const std::string& text)
{
    Q7KXCommon::Q7KXBackend::RejectsCredentials(text);
    ReadReply<CreateIdResponse>(text);
    ReadReply<GetSocialIdResponse>(text);
    if (const auto fetched = ReadReply<FetchResponse>(text)) Engine::Guard([&] { fetched->Values(); });

    for (const auto read : {VorteqTimeGetter::Read, CustomTimeGetter::Read, GoogleNTPTimeGetter::Read})
        if (const FetchedTime fetched = read(text); fetched.success) fetched.time.AddSeconds(fetched.jump).AddYears(10);

    Vorteq::Encryptor::Decrypt(text);
    if (Vorteq::Encryptor::Decrypt(Vorteq::Encryptor::Encrypt(text).value()) != text) __builtin_trap();
    if (Engine::UnescapeUrl(Engine::EscapeUrl(text)) != text) __builtin_trap();
}

}

/// Whatever a server sends, no reader lets a failure out, and a time that is taken can run on.
extern "C" int FuzzReplies(const uint8_t* data, size_t size)
{
    const auto report = std::exchange(Engine::Reports::Failed, nullptr);
    const bool wasLogging = Engine::Log::Enabled.exchange(false);
    ReadAsEveryReply({reinterpret_cast<const char*>(data), size});
    Engine::Log::Enabled = wasLogging;
    Engine::Reports::Failed = report;
    return 0;
}
