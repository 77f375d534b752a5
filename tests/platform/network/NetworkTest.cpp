/*
 * Sends requests through the current and the older helpers to sandbox servers that can be told to
 * stall, drop, fail or answer with garbage, and checks what the caller hears. The reachability
 * checkers build on such requests and turn their outcomes into a verdict for their listeners. Time
 * is simulated by Play and Step, so timeouts and intervals are exact enough to be asserted. The
 * last test covers the ciphers that the profile requests rely on.
 */
#include "engine/core/Encoding.h"
#include "engine/store/Folders.h"
#include "platform/network/Encryptor.h"
#include "platform/network/NetworkChecker.h"
#include "platform/network/VorteqRequest.h"
#include "platform/network/WebRequestHelper.h"
#include "platform/spare/Request.h"
#include "tests/Ground.h"
#include "tests/sandbox/SandboxTest.h"

using namespace Engine;
using namespace Q7NModule::Network;
using testing::ElementsAre;

namespace
{

using WebRequests = SandboxTest;

TEST_F(WebRequests, TellHowTheyEnded)
{
    const auto [missing, body] = Await(WebRequestHelper::Get(Url("/nobody"), 5));
    // The two flags tell apart a server that answered with an error status and one that was not
    // reached. In the first case the body is still handed over.
    EXPECT_TRUE(missing.isHttpError && !missing.isNetworkError);
    EXPECT_EQ(body, "no such service");

    Servers::Spoil("/entry", Trouble::Stall);
    const WebRequestError late = Await(WebRequestHelper::Head(Url("/entry"), 5)).error;
    EXPECT_TRUE(late.isNetworkError && late.text == "timeout");
    // The first request took next to no time, so the clock shows just the five seconds of the
    // timeout.
    EXPECT_NEAR(Frame.RealTime, 5, 0.1);
    EXPECT_EQ(Await(WebRequestHelper::CheckPing("nowhere.invalid", 1)), -1);
}

TEST_F(WebRequests, PostWithTheHeadersGivenOrPlainText)
{
    Await(WebRequestHelper::Post(Url("/entry"), "", 5, std::nullopt));
    Await(WebRequestHelper::PostForGzip(Url("/entry"), "a=1", 5, HttpHeaders{{"apiKey", "k"}}));
    Await(WebRequestHelper::Post(Url("/entry"), RawData{0, 255}, 5));
    const auto sent = Servers::Requests();
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0].Header("content-type"), "text/plain");
    // Headers that are given replace the default, so no content type is added. The body sent is
    // packed and differs from "a=1"; Text() unpacks it.
    EXPECT_TRUE(!sent[1].headers.contains("content-type") && sent[1].body != "a=1" && sent[1].Text() == "a=1");
    // The length is needed because of the zero byte, which would otherwise end the literal: 24
    // characters of the content type and 2 bytes of the body.
    EXPECT_EQ(sent[2].Header("content-type") + sent[2].body, std::string("application/octet-stream\0\xFF", 26));
}

TEST_F(WebRequests, AreStoppedByIdOrAllAtOnce)
{
    std::vector<std::string> heard;
    const auto hear = [&](const WebRequestError& error, const std::string& text) { heard.push_back(error.text + text); };
    EXPECT_EQ(WebRequestHelper::Get(Url("/country"), 5, hear, {}), 2);
    EXPECT_EQ(WebRequestHelper::Get(Url("/country"), 5, hear, {}), 3);
    WebRequestHelper::StopRequest(2);
    // No request has this id, and stopping it must leave the other one alone.
    WebRequestHelper::StopRequest(4);
    Play(0.1);
    // A stopped request still calls back, with the error "canceled", so a caller is not left
    // waiting.
    EXPECT_THAT(heard, ElementsAre("canceled", R"({"country":"US"})"));

    const auto awaited = WebRequestHelper::Get(Url("/country"), 5);
    WebRequestHelper::CancelAllRequest();
    EXPECT_THROW(Await(awaited), WebRequestException);
}

TEST_F(WebRequests, ABundleWithAHashIsDownloadedOnceAndADamagedOneIsNotKept)
{
    PackSource::Write(Ground::Folder() / "pack", {{"a.txt", "sweet"}});
    // The two spoiled replies are used up in this order. The garbage must not be stored under the
    // hash, or the second round would not ask again; the third then reads the stored bundle, which
    // leaves two requests for three downloads.
    Servers::Spoil("/pack", Trouble::Garbage);
    Servers::Spoil("/pack", Reply{.body = ReadFile(Ground::Folder() / "pack")});
    std::vector<std::string> heard;
    for (int i = 0; i < 3; ++i)
    {
        WebRequestHelper::DownloadAssetBundle(Url("/pack"), "v1", 5, [&](const WebRequestError&, const AssetBundle& bundle)
        { heard.push_back(bundle ? bundle->Read("a.txt").value() : "none"); }, {});
        Play(0.1);
    }
    EXPECT_THAT(heard, ElementsAre("none", "sweet", "sweet"));
    EXPECT_EQ(Servers::Requests().size(), 2u);
}

using Reachability = SandboxTest;

TEST_F(Reachability, AVerdictComesWithTheFirstSuccessTheFifthFailureOrTheLossOfTheNetwork)
{
    std::vector<bool> heard;
    Servers::Spoil("/entry", Trouble::Drop, 5);
    Servers::Spoil("/entry", Trouble::Fail);
    const int key = NetworkChecker::AddCheckerWithHttpHead(Url("/entry"), 5, 1, 300, [&](bool reachable) { heard.push_back(reachable); });
    EXPECT_EQ(key, 1);
    // Failed tries are repeated about a second apart: four have failed by 3.8 seconds, and the
    // fifth falls before 4.8. Until then the listener hears nothing.
    Play(3.8);
    EXPECT_THAT(heard, ElementsAre());
    Play(1);
    EXPECT_THAT(heard, ElementsAre(false));
    Play(100);
    EXPECT_THAT(heard, ElementsAre(false, true)); // an error status is an answer
    // Five dropped tries and the one with the error status. After a success the next is due much
    // later, beyond the 100 seconds played here.
    EXPECT_EQ(Servers::Requests().size(), 6u);

    // Losing the network is told within one frame, without five failures first, and its return
    // leads to a new try.
    Command::Run({"offline"});
    Program::Step();
    Command::Run({"online"});
    Program::Steps(2);
    EXPECT_THAT(heard, ElementsAre(false, true, false, true));

    NetworkChecker::RemoveChecker(key);
    Command::Run({"offline"});
    Play(1);
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(Reachability, TheAppsVerdictIsToldToLatecomersAndAgainByANewRoutine)
{
    std::vector<bool> early, late;
    GlobalNetworkChecker::OnNetworkStateChanged.Add([&](bool reachable) { early.push_back(reachable); });
    GlobalNetworkChecker::SetCheckerWithHttpHead(Url("/entry"), 5, 2, 600);
    // Setting the checker calls nobody back yet, and until the first verdict the network counts as
    // not reachable.
    EXPECT_TRUE(early.empty() && !GlobalNetworkChecker::IsReachable());
    Play(0.1);
    GlobalNetworkChecker::OnNetworkStateChanged.Add([&](bool reachable) { late.push_back(reachable); });
    EXPECT_THAT(late, ElementsAre(true));
    GlobalNetworkChecker::SetCheckerWithEngineDefault(5, 2, 600);
    Play(0.1);
    // The new routine tells its first verdict even though it equals the old one.
    EXPECT_THAT(early, ElementsAre(true, true));
}

using OlderRequests = SandboxTest;

TEST_F(OlderRequests, StagedHeadersGoWithTheNextOnly)
{
    using Vorteq::Request;
    std::vector<std::string> bodies;
    const auto keep = [&](const std::string& body) { bodies.push_back(body); };
    EXPECT_TRUE(Request::SetHeader("X-Run", "1"));
    // A name that is already staged is refused and keeps its first value, which is the "1" that
    // the request carries.
    EXPECT_FALSE(Request::SetHeader("X-Run", "2"));
    Request::GET(Url("/nobody"), keep);
    Servers::Spoil("/entry", Trouble::Drop);
    Request::PUT(Url("/entry"), "PATCH", "bytes", keep);
    Play(0.1);
    // The body of an error status reaches the callback, but a dropped connection does not call it
    // at all.
    EXPECT_THAT(bodies, ElementsAre("no such service"));
    EXPECT_EQ(Servers::Requests().at(0).Header("x-run"), "1");
    // Joining the two values checks both at once: no staged header was left over, and the request
    // used the method named in the call.
    EXPECT_EQ(Servers::Requests().at(1).Header("x-run") + Servers::Requests().at(1).method, "PATCH");

    EXPECT_EQ(Await(Request::PostAsync(Url("/entry"), Request::Form{{"a", "b c"}})), R"({"result":"success"})");
    // Unlike the callback form above, the awaited one gives no text for an error status.
    EXPECT_EQ(Await(Request::PostAsync(Url("/nobody"), "{}")), std::nullopt);
}

TEST_F(OlderRequests, TheProfileServiceIsAskedInCipher)
{
    using Vorteq::VorteqRequest;
    const auto ask = []
    { return Await(VorteqRequest::GetAsync(Url("/profile/api/v1/profile?data="), {{"vid", "A"}, {"protocolVer", "2"}})); };
    Command::Run({"user-level", "1026"});
    EXPECT_EQ(ask(), R"({"protocolVer":"2","userLv":1026,"message":[]})");
    EXPECT_EQ(Servers::Requests().at(0).query, "data=NOY7zmpxgKMZHvjtc4p0m0tz0LynmrVfy5BZWSrklNM%3d");

    // Used up one by one by the next three calls. A failure and a timeout give an empty text,
    // while a reply that cannot be deciphered gives none at all.
    Servers::Spoil("/profile", Trouble::Fail);
    Servers::Spoil("/profile", Trouble::Stall);
    Servers::Spoil("/profile", Trouble::Garbage);
    EXPECT_EQ(ask(), "");
    EXPECT_EQ(ask(), "");
    const ExpectedFailure expected("no Base64");
    EXPECT_EQ(ask(), std::nullopt);
}

TEST(Ciphers, GiveEveryTextBackAsItWas)
{
    using Q7NPlatform::Core::Security::Cipher, Vorteq::Encryptor;
    const std::string key(32, 'k'), iv(16, 'i');
    // An empty text, one of exactly 16 bytes, and two whose UTF-8 bytes outnumber their
    // characters: the cases in which padding is easily miscounted.
    for (const std::string text : {"", "sixteen letters!", "é", "사탕 🍬"})
    {
        EXPECT_EQ(Encryptor::Decrypt(Encryptor::Encrypt(text).value()), text);
        EXPECT_EQ(Cipher::Decrypt(Cipher::Encrypt(text, key, iv).value(), key, iv), text);
    }
    // Even an empty text is padded to a full block: 16 bytes, which are 24 characters in Base64.
    EXPECT_EQ(Encryptor::Encrypt("")->size(), 24u);
    EXPECT_EQ(Encryptor::Encrypt("é"), "VA3yv4sgpRqJtXPZAe1E5LC+MDC/HlsPIbqz0PQpBxA="); // with 15 characters of padding, and 15 zeros
    // Each character is combined by XOR with the key, which starts over when it ends: a (61) with
    // 20 gives 41, b (62) with 21 gives 43, and é (E9) with 20 again gives C9, all in hexadecimal.
    EXPECT_EQ(Encryptor::EncodeWithKey("abé", " !"), Base64::Encode("AC\xC9"));
    EXPECT_EQ(Encryptor::EncodeWithKey("ab", ""), std::nullopt);

    const ExpectedFailure expected("padding");
    EXPECT_EQ(Encryptor::Decrypt(""), std::nullopt);
}

}
