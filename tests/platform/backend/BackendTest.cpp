/*
 * Checks the way from a shipped configuration and a server's reply to the values and errors the
 * game sees. The plain tests cover bracket checking, service sections, the timed cache and the
 * reading of values. The fixtures built on SandboxTest spoil a path of the sandbox servers with a
 * chosen reply, make the call and look at the result, the requests received or the log. Some
 * state, such as the login state, the log sink and the remote configuration, is reached through
 * shared objects, so the order of steps within a test matters.
 */
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "platform/account/TalvorHelper.h"
#include "platform/backend/Q7KXBackend.h"
#include "platform/backend/TimerCache.h"
#include "platform/remote_config/Q7KXRemoteConfig.h"
#include "tests/Ground.h"
#include "tests/sandbox/SandboxTest.h"

extern "C" int FuzzReplies(const uint8_t* data, size_t size);

using namespace Engine;
using namespace Q7NPlatform::Q7KXConfig;
using namespace Q7NPlatform::RemoteConfig;
using namespace Q7NPlatform::Talvor::Q7KXCommon;

namespace
{

TEST(JsonValidator, CountsBracketsOutsideTexts)
{
    using Q7NPlatform::Json::JsonValidator;
    // Brackets inside texts do not count, an escaped quote does not end a text, and an escaped
    // backslash does not escape the quote after it. Passing means balance and not well-formed
    // JSON, as "[{]" shows.
    for (const char* text : {" \n{} ", R"({"a":"}"})", R"({"a":"\"}"})", R"({"path":"C:\\"})", "[{]"})
        EXPECT_TRUE(JsonValidator::Validate(text)) << text;
    // Bare values fail for want of any bracket. In the last text the backslashes pair up so that
    // the quote is escaped; the text never ends, and the brace belongs to it.
    for (const char* text : {"", "  ", "5", R"("a")", "{}}", "{{}", R"({"a":"})", "{]", R"({"a":"\\\"})"})
        EXPECT_FALSE(JsonValidator::Validate(text)) << text;

    EXPECT_EQ(JsonExtensions::listFromJson<std::string>(R"(["a","b"])"), (std::vector<std::string>{"a", "b"}));
    const ExpectedFailure expected("a list");
    EXPECT_EQ(JsonExtensions::listFromJson<std::string>("{}"), std::nullopt);
}

// Writes the configuration first and then adds its folder as a downloaded source, through which
// ConfigManager finds the file.
void ShipConfiguration(std::string_view text)
{
    WriteFile(Ground::Folder() / "q7kx.configuration.json", text);
    Resources::Add(New<FolderSource>(Ground::Folder()), Resources::Priority::Downloaded);
}

TEST(BackendConfiguration, GivesEachServiceItsSectionOfTheTargetEnvironment)
{
    // A section may be an object or a text holding JSON, and so may a whole environment; "URL" and
    // "url" are the same member. band is neither, so it is listed as a service but has no
    // configuration.
    ShipConfiguration(R"({"targetenv": "dev", "configs": {
        "dev": {"kasbrin": {"URL": "one", "timeOutSec": 4}, "merrik": "{\"url\": \"text\", \"usePreInit\": true}", "band": 5},
        "production": "{\"kasbrin\": {\"url\": \"two\"}}"}})");
    // The 9 is the waiting time used when the section names none; gifts gives no such number and
    // falls back to 15.
    constexpr ServiceConfig gifts(ConfigKey::Kasbrin), ranking(ConfigKey::Merrik, 9);
    EXPECT_EQ(ConfigManager::TargetServices(), (std::vector<std::string>{"kasbrin", "merrik", "band"}));
    EXPECT_EQ(ConfigManager::GetConfigKeys(Environment::Production), std::vector<std::string>{"kasbrin"});
    EXPECT_TRUE(gifts.Url() == "one" && gifts.TimeOutSec() == 4);
    EXPECT_TRUE(ranking.Url() == "text" && ranking.Values().usePreInit && ranking.TimeOutSec() == 9);
    EXPECT_FALSE(ServiceConfig(ConfigKey::Band).Config());

    // The same two objects now answer from the other section, so nothing read earlier may stick:
    // gifts loses its 4 seconds along with the old address.
    ConfigManager::SetTargetEnvironment(Environment::Production);
    EXPECT_TRUE(gifts.Url() == "two" && gifts.TimeOutSec() == 15);
    EXPECT_FALSE(ranking.Config());
    // "Dev" is not taken for "dev", and an environment without a section has no services at all.
    ConfigManager::SetTargetEnvironment(EnvironmentsString::ToEnv("Dev"));
    EXPECT_FALSE(gifts.Config());
    EXPECT_FALSE(ConfigManager::TargetServices());
}

TEST(TimerCache, ALoaderThatThrowsKeepsNobodyWaiting)
{
    const ExpectedFailure expected("no address");
    int calls = 0;
    // Odd calls throw and even ones return their own number, so the value tells which call
    // delivered it.
    const auto cache = New<TimerCache<std::optional<int>>>(TimeSpan::FromHours(1), [&]
    {
        if (++calls % 2 == 1) throw std::runtime_error("no address");
        return Task<std::optional<int>>::Done(calls);
    });
    // A failure is not kept for the hour: the very next request loads again and gets 2.
    EXPECT_EQ(Await(cache->GetDataAsync()), std::nullopt);
    EXPECT_EQ(Await(cache->GetDataAsync()), 2);
    // The third call throws, so the old 2 is handed out and the reservation stays. The fourth call
    // then brings 4.
    cache->ReserveUpdate();
    EXPECT_EQ(Await(cache->GetDataAsync()), 2);
    EXPECT_EQ(Await(cache->GetDataAsync()), 4) << "the update is still wanted";
    EXPECT_EQ(Await(cache->GetDataAsync()), 4);
}

TEST(TimerCache, AFallbackStandsInForWhatDidNotCome)
{
    std::optional<int> found, spare;
    // Both functions capture by reference, so the test changes what they deliver simply by
    // assigning to found and spare.
    const auto cache = New<TimerCache<std::optional<int>>>(TimeSpan::FromHours(1), [&] { return Task<std::optional<int>>::Done(found); },
                                                           [&] { return spare; });
    EXPECT_FALSE(cache->HasFailed());
    EXPECT_EQ(Await(cache->GetDataAsync()), std::nullopt);
    EXPECT_TRUE(cache->HasFailed());
    spare = 7;
    EXPECT_EQ(Await(cache->GetDataAsync()), 7);
    // A spare value counts as success and satisfies the cache for its hour. That is why the 8
    // below needs a reserved update to be seen.
    EXPECT_FALSE(cache->HasFailed() || cache->IsWillUpdate());
    found = 8;
    cache->ReserveUpdate();
    EXPECT_EQ(Await(cache->GetDataAsync()), 8);
}

struct BackendClient : SandboxTest
{
    // The reply must be in place before the call is made. Each call gets a backend of its own, so
    // no option or key carries over to the next.
    static Result<Q7KXResponse> Call(BackendOptions options, Reply reply)
    {
        Servers::Spoil("/entry", std::move(reply));
        return Await(New<Q7KXBackend>(std::move(options))->CallRestApi<Q7KXResponse>(Url("/entry")));
    }
};

TEST_F(BackendClient, OnlyTheServersOwnWordsExpireTheSession)
{
    using Q7NPlatform::Talvor::LoginState, Q7NPlatform::Talvor::TalvorHelper;
    const Reply unauthorized = Reply::Text("Invalid authentication credentials", 401);
    // The same words expire nothing when they come with a success or in a member other than the
    // message or reason.
    EXPECT_EQ(Call({}, {.body = R"({"result":"success","message":"Invalid authentication credentials"})"}).error, ErrorCode::None);
    EXPECT_EQ(Call({}, {.body = R"({"result":"failure","name":"Invalid authentication credentials"})"}).error, ErrorCode::ServerError);
    EXPECT_EQ(Call({.expiry = BackendOptions::Expiry::WithoutErrorStatus}, unauthorized).error, ErrorCode::NetworkError);
    EXPECT_EQ(Call({.expiry = BackendOptions::Expiry::Never}, unauthorized).error, ErrorCode::NetworkError);
    // This has to stand before the calls below, because they change the login state, which is
    // shared by all clients.
    EXPECT_NE(TalvorHelper::CurrentState(), LoginState::SessionExpired);

    // Three shapes count as the server's own words: the bare text, the "detail" member and the
    // reason of a failure.
    EXPECT_EQ(Call({}, unauthorized).error, ErrorCode::SessionExpired);
    EXPECT_EQ(Call({}, Reply::Text(R"({"detail":"Invalid authentication credentials"})", 401)).error, ErrorCode::SessionExpired);
    EXPECT_EQ(Call({}, Reply::Failure("Invalid authentication credentials")).error, ErrorCode::SessionExpired);
    EXPECT_EQ(TalvorHelper::CurrentState(), LoginState::SessionExpired);
}

TEST_F(BackendClient, JudgesTheResultAsItsServiceMeansIt)
{
    // The members are found whatever their case. "not found" is neither success nor failure, which
    // is where the three ways of judging part; even the refused result still carries its data.
    const Reply odd{.body = R"({"Result":"not found","REASON":"why"})"};
    const auto strict = Call({}, odd);
    EXPECT_TRUE(strict.error == ErrorCode::ServerError && strict.message == "why" && strict.data->result == "not found");
    EXPECT_FALSE(Call({.success = BackendOptions::Success::AllButFailure}, odd).HasError());
    EXPECT_TRUE(Call({.success = BackendOptions::Success::AllButFailure}, Reply::Failure("")).HasError());
    EXPECT_FALSE(Call({.success = BackendOptions::Success::Any}, Reply::Failure("")).HasError());
}

TEST_F(BackendClient, KeepsItsKeyButNotAFormsHeaders)
{
    const auto client = New<Q7KXBackend>(BackendOptions{.rootUrl = Url("")});
    // The key given here is remembered, and the second call sends it without being told. The gzip
    // header belongs to this body alone and must not return with the plain JSON call.
    Await(client->CallRestApi<Q7KXResponse>("/entry", RequestBody::GzipForm("a=1"), "key"));
    Await(client->CallRestApi<Q7KXResponse>("/entry"));
    const auto sent = Servers::Requests();
    EXPECT_EQ(sent.at(0).Header("content-encoding") + " " + sent.at(0).Text(), "gzip a=1");
    EXPECT_EQ(sent.at(1).Header("content-encoding") + sent.at(1).Header("content-type") + " " + sent.at(1).Header("apikey"),
              "application/json key");
}

struct SignedRequest
{
    // The member apikey shares the name of the header, and its value is what the log has to mask.
    std::string name, apikey;
    DESCRIBE_RECORD(SignedRequest, name, apikey)
};

TEST_F(BackendClient, TheLogHasWhatIsSentButNotTheKey)
{
    std::string logged;
    // The sink writes into a local text, so the usual one must be put back before that text goes
    // out of scope.
    const auto usual = std::exchange(Log::Sink, [&](LogLevel, std::string_view text) { logged += text; });
    const auto client = New<Q7KXBackend>(BackendOptions{.name = "Teams", .rootUrl = Url(""), .trace = BackendOptions::Trace::Connector});
    // The secret travels twice, in the body and as the key, so the search below covers both ways
    // into the log.
    Await(client->CallRestApi<Q7KXResponse>("/entry", SignedRequest{"Owls", "secret"}, "secret"));
    Log::Sink = usual;
    EXPECT_THAT(logged, testing::HasSubstr(R"(request: {"name":"Owls","apikey":"***"})"));
    EXPECT_THAT(logged, testing::Not(testing::HasSubstr("secret")));
}

TEST_F(BackendClient, TheLogNamesTheCallWhoseAnswerIsOfNoUse)
{
    using Trace = BackendOptions::Trace;
    std::string logged;
    const auto usual = std::exchange(Log::Sink, [&](LogLevel, std::string_view text) { logged += text; });
    for (const Trace trace : {Trace::Service, Trace::Connector})
        Call({.name = "Teams", .trace = trace, .logsReplies = true}, {.body = "[]"});
    // Each reply fails at another stage: 503 is logged with its raw text, "oops" as invalid JSON,
    // and the failure as read successfully, since only its result is bad.
    for (const Reply& reply : {Reply::Text("busy", 503), Reply{.body = "oops"}, Reply::Failure("full")})
        Call({.name = "Teams", .trace = Trace::Connector}, reply);
    Log::Sink = usual;
    const std::string call = "Teams :: CallRestApi :: apiUrl:" + Url("/entry");
    for (const std::string& line :
         {std::string("Teams :: Backend :: resultStr : []"),
          Url("/entry") + "::fail deserialize : ", call + ", deserialize fail : ", call + ", resultString : busy",
          call + ", deserialize fail : json is invalid", call + ", deserialize success : Response[result:failure, reason:full]"})
        EXPECT_THAT(logged, testing::HasSubstr(line));
}

struct RemoteConfiguration : SandboxTest
{
    Q7KXRemoteConfig& config = Q7KXRemoteConfig::GetInstance();
    bool Fetch(double expiration = 1) { return Await(config.FetchAndActivateAsync(TimeSpan::FromSeconds(expiration))); }
};

TEST_F(RemoteConfiguration, RemoteValuesGoBeforeDefaults)
{
    std::vector<std::string> updated;
    config.OnConfigUpdateListener.Add([&](const ConfigUpdateEventArgs& update) { updated = update.UpdatedKeys; });
    config.SetDefaults({{"promotion", "none"}, {"lives", "5"}});
    Command::Run({"config", "promotion", "spring"});
    // Started but not awaited, so the next fetch meets one still running and returns false, while
    // this one finishes with true.
    const auto first = config.FetchAndActivateAsync({});
    EXPECT_FALSE(Fetch());
    EXPECT_TRUE(Await(first));
    // These come too late: lives stays at 5, and promotion keeps its remote value.
    config.SetDefaults({{"promotion", "later"}, {"lives", "9"}});

    EXPECT_EQ(Servers::Requests().at(0).body, R"({"platform":"android"})");
    EXPECT_THAT(updated, testing::ElementsAre("promotion"));
    EXPECT_EQ(config.GetValue("promotion").ToString(), "ConfigValue[spring-RemoteValue]");
    EXPECT_EQ(config.GetValue("lives").ToString(), "ConfigValue[5-DefaultValue]");
    EXPECT_EQ(config.GetValue("other").ToString(), "ConfigValue[-StaticValue]");
}

TEST_F(RemoteConfiguration, IsNotFetchedWithinTheCachePeriodOrTheThrottle)
{
    EXPECT_EQ(config.Info().ToString(), "ConfigInfo[FetchTime:01/01/0001 00:00:00-LastFetchFailureReason:Invalid-LastFetchStatus:Failure"
                                        "-ThrottledEndTime:01/01/0001 00:00:00]");
    EXPECT_TRUE(Fetch());
    // Two seconds outlast the cache period of one, so it is the throttle that refuses the next
    // fetch.
    Play(2);
    EXPECT_FALSE(Fetch());
    EXPECT_EQ(config.Info().LastFetchFailureReason, FetchFailureReason::Throttled);
    // At 11.9 hours even a cache period of zero does not help; at 12.1 it does. The refused
    // fetches never reach the server, which has seen one request.
    Calendar::Pass(TimeSpan::FromHours(11.9));
    EXPECT_FALSE(Fetch(0));
    EXPECT_EQ(Servers::Requests().size(), 1u);
    Calendar::Pass(TimeSpan::FromHours(0.2));
    EXPECT_TRUE(Fetch(0));
}

TEST_F(RemoteConfiguration, ABadReplyChangesNoValue)
{
    // Two of the lists begin with a good entry for "a". One bad entry after it spoils the whole
    // reply, so not even the good one is taken.
    for (const char* body :
         {"", "oops", "[]", R"({"result":"success"})", R"({"result":"success","data":[{"name":"a","value":"1"},{"value":"2"}]})",
          R"({"result":"success","data":[{"name":"a","value":"1"},{"name":"a"}]})", "Invalid authentication credentials"})
    {
        Servers::Spoil("/remoteconfig", Reply{.body = body});
        // Outlasts the cache period of one second. All seven fetches reach the server, so a failed
        // one does not start the long throttle.
        Play(1.1);
        EXPECT_FALSE(Fetch()) << body;
        EXPECT_EQ(config.Info().LastFetchFailureReason, FetchFailureReason::Error);
    }
    EXPECT_EQ(Servers::Requests().size(), 7u);
    EXPECT_TRUE(config.AllValues().empty());
}

TEST(RemoteValue, IsReadAsNumberOrFlag)
{
    EXPECT_TRUE(ConfigValue{" TRUE "}.BoolValue());
    EXPECT_FALSE(ConfigValue{"1"}.BoolValue());
    EXPECT_EQ(ConfigValue{" +12 "}.LongValue(), 12);
    // Anything but a plain whole number gives 0, including the last text, which is one more than a
    // signed 64-bit number can hold. A number with a fraction may have commas, as seen below.
    for (const char* text : {"12.0", "1,000", "+-1", "9223372036854775808"}) EXPECT_EQ(ConfigValue{text}.LongValue(), 0) << text;
    EXPECT_EQ(ConfigValue{"1e3"}.DoubleValue(), 1000);
    EXPECT_EQ(ConfigValue{"-1,234.5"}.DoubleValue(), -1234.5);
}

TEST(ReplyReaders, TakeTheFuzzersSeedsWholeAndCutOff)
{
    // A seed of n bytes is read n times, each time one byte shorter. Nothing is compared: the
    // readers only have to survive. The path is relative, so the test must run from the folder
    // that holds tests.
    for (const auto& file : std::filesystem::directory_iterator("tests/fuzz/replies"))
        for (std::string bytes = ReadFile(file.path()); !bytes.empty(); bytes.pop_back())
            FuzzReplies(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
}

}
