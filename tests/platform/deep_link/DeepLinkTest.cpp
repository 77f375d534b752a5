/*
 * Follows a deep link from its raw text to its effect in the game: first the splitting into host
 * and parameters, then the receiver that hands a link to a callback, then the level fetch and the
 * user level that depend on it. The receiver keeps what it has read, so the expectations within
 * one of its tests build on each other and cannot be reordered. The game tests open the link
 * before Play, because the start of the game is what reacts to it.
 */
#include "platform/deep_link/DeepLink.h"

#include "engine/store/Folders.h"
#include "game/levels/CurrentGameData.h"
#include "game/lobby/CheatElements.h"
#include "platform/core/Profile.h"
#include "platform/deep_link/DeepLinkLevelHelper.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/phone/StandInActivation.h"
#include "tests/GameTest.h"
#include "tests/sandbox/SandboxTest.h"

extern "C" int FuzzLinks(const uint8_t* data, size_t size);
extern "C" int FuzzLinkedLevels(const uint8_t* data, size_t size);

namespace
{

using namespace Q7NPlatform::DeepLink;
using Sandbox::Reply, Sandbox::Servers, Sandbox::Sheet;

const std::string ownLink = "marzipanmeadow-deeplink://open";

TEST(Links, AreTakenApartOrRefused)
{
    // Repeated names are joined with a comma, and names that differ only in case count as the
    // same, under the first spelling. HTML entities are resolved before the split, so &amp; and
    // &#38; separate parameters, while %26 is decoded after it and stays inside its value.
    const std::pair<const char*, LinkParameters> sound[] = {
        {"", {}},
        {"?UserLv=12&x=a%20b+c", {{"UserLv", "12"}, {"x", "a b c"}}},
        {"?a=1&a=2", {{"a", "1,2"}}},
        {"?Mode=x&mode=y", {{"Mode", "x,y"}}},
        {"/path?a=1&amp;b=c=d&#38;e=&#xD55C;#top", {{"a", "1"}, {"b", "c=d"}, {"e", "한"}}},
        {"?a=%26b%3D", {{"a", "&b="}}}};
    for (const auto& [rest, parameters] : sound)
    {
        const Link link(ownLink + rest);
        EXPECT_EQ(link.host, "open") << rest;
        EXPECT_EQ(link.Parameters(), parameters) << rest;
    }
    // A name without a value, a trailing & and an empty piece between two & each refuse the whole
    // query instead of being skipped.
    for (const char* query : {"?flag", "?UserLv=3&", "?a=1&&b=2"}) EXPECT_THROW(Link(ownLink + query).Parameters(), std::invalid_argument);
    for (const char* url : {"sample-deeplink", "sample-deeplink!://open", "a://op en", "a://open:99999"})
        EXPECT_THROW(Link{url}, std::invalid_argument) << url;
}

// Calls the fuzz entry points with every non-empty prefix of each seed, so a seed of 100 bytes
// gives 100 calls. Nothing is compared: the test passes if no call crashes or throws. The relative
// folders need a working directory that contains tests.
TEST(Links, TheReadersTakeTheFuzzersSeedsWholeAndCutOff)
{
    for (const auto& [folder, fuzz] : {std::pair("tests/fuzz/links", &FuzzLinks), std::pair("tests/fuzz/linked_levels", &FuzzLinkedLevels)})
        for (const auto& file : std::filesystem::directory_iterator(folder))
            for (std::string bytes = Engine::ReadFile(file.path()); !bytes.empty(); bytes.pop_back())
                fuzz(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
}

using LinkReceiver = SandboxTest;

TEST_F(LinkReceiver, HandsOnOnlyASoundLinkOfTheAppsOwn)
{
    std::vector<LinkParameters> heard;
    const auto isActivatedBy = [&](const std::string& url)
    {
        Sandbox::OpenByLink(url);
        return DeepLinkReceiver::CallIfActivated([&](const std::string&, const LinkParameters& parameters)
        { heard.push_back(parameters); });
    };
    EXPECT_FALSE(isActivatedBy(""));
    EXPECT_FALSE(isActivatedBy("other-deeplink://open?a=1"));
    EXPECT_FALSE(DeepLinkReceiver::Host());
    EXPECT_FALSE(isActivatedBy(ownLink + "?flag"));
    // The link with the broken query has set the host, but its parameters were not kept: the next
    // sound link is still accepted as the first.
    EXPECT_EQ(DeepLinkReceiver::Host(), "open");
    EXPECT_TRUE(isActivatedBy("marzipanmeadow-deeplinkx://open?a=1"));
    EXPECT_TRUE(isActivatedBy(ownLink + "?a=2")) << "the first that was read stays";
    EXPECT_EQ(heard, std::vector<LinkParameters>(2, {{"a", "1"}}));
}

TEST_F(LinkReceiver, AnotherAppIsOpenedWithEscapedValues)
{
    const ExpectedFailure expected("is no app's name");
    EXPECT_FALSE(DeepLinkCaller::OpenApp("https://evil.invalid/?", {}));
    EXPECT_TRUE(DeepLinkCaller::OpenApp("other", {{"k", "v w"}, {"a", "&"}}));
    Play(0.1);
    // A space becomes + and & becomes %26, so a value cannot start another parameter. The order is
    // that of the call, k before a, not the alphabet's.
    EXPECT_EQ(Sheet::Front()->caption, "other-deeplink://?k=v+w&a=%26");
}

class LinkedGame : public GameTest
{
protected:
    void SetUp() override { PrepareCleared(3); }
};

TEST_F(LinkedGame, ALinkWithLevelAndVersionFetchesThatLevel)
{
    Sandbox::OpenByLink(ownLink + "?level=12&version=beta");
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Servers::Requests("/levels").at(0).query, "repoid=marzipanmeadow&level=12&version=beta");
        // The file is parsed and written again before the comparison, so its spacing and line
        // breaks do not matter.
        EXPECT_EQ(DeepLinkLevelHelper::LevelData,
                  Engine::WriteJson(Engine::ParseJson(Engine::ReadFile("assets/levels/MASTER/000_NORMAL/000_NORMAL/12.json"))));
    });

    Sandbox::OpenByLink(ownLink + "?level=abc&version=x%26repoid%3Dother");
    Play([]
    {
        WaitUntil(Sheet::Front);
        // A level that is no number is asked for as 0. The version is decoded when the link is
        // read and escaped again for the request, which keeps its & from adding a second repoid.
        EXPECT_EQ(Servers::Requests("/levels").at(0).query, "repoid=marzipanmeadow&level=0&version=x%26repoid%3Dother");
        EXPECT_EQ(Sheet::Front()->title + Sheet::Front()->message, "서버 에러no such level");
    });
}

TEST_F(LinkedGame, ATesterPlaysTheLevelThatTheLinkHasBrought)
{
    Sandbox::OpenByLink(ownLink + "?level=12&version=beta");
    Play([]
    {
        WaitForLobby();
        // The user level is raised before the strip is asked for its buttons, so that the answer
        // is the one a tester gets.
        Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT);
        const auto strip = CheatElements::Strip.Answers();
        std::ranges::find(strip, "Linked", &CheatElements::StripButton::name)->click("");
        WaitForTurn();
        EXPECT_EQ(Custom::CurrentGameData::LevelIndex(), 12);
        Custom::CurrentGameData::PlaySceneHandler->GoToLevelPageForce();
        WaitForLobby();
    });
}

TEST_F(LinkedGame, OtherLinksFetchNothing)
{
    // The first four lack a usable level or version, where "current" counts as no version to
    // fetch. The last has both, but its trailing & makes the query unreadable, and it alone must
    // leave the log entry.
    for (const char* query : {"?level=12", "?level=12&version=current", "?level=12&version=", "?version=beta", "?level=12&version=beta&"})
    {
        Sandbox::OpenByLink(ownLink + query);
        Play([query]
        {
            WaitForPage();
            EXPECT_TRUE(Servers::Requests("/levels").empty()) << query;
            EXPECT_EQ(WasLogged("has no name"), std::string_view(query).ends_with('&')) << query;
        });
    }
}

TEST_F(LinkedGame, ADamagedLevelChangesNothingAndIsTold)
{
    Sandbox::OpenByLink(ownLink + "?level=1&version=beta");
    Play([]
    {
        WaitForLobby();
        // Spoils the next reply, fetches again and returns the alert's title, or an empty text if
        // none came up. The sheet is closed before returning, or the next case would read the old
        // title.
        const auto alertAfter = [](Reply reply)
        {
            Servers::Spoil("/levels", reply);
            DeepLinkLevelHelper::Initialize().Start();
            Wait(0.5);
            const std::string title = Sheet::Front() ? Sheet::Front()->title : "";
            if (Sheet::Front()) Tap("SheetPositive");
            return title;
        };
        EXPECT_EQ(alertAfter({.body = R"({"tag": "beta", "data": { "moves": 20 }})"}), "");
        // JSON that is cut off is only logged, while the null below parses and fails later, with
        // an alert.
        EXPECT_EQ(alertAfter({.body = R"({"data": {"moves": 2)"}), "");
        EXPECT_TRUE(WasLogged("level 1 was not fetched: it is damaged"));
        EXPECT_EQ(alertAfter({.body = R"({"data": null})"}), "Deserialize Exception. 플랫폼팀에 문의해주세요");
        // This title differs from the one above by a single space, which tells apart the two
        // places that raise it.
        EXPECT_EQ(alertAfter({.status = 500, .body = R"({"detail": []})"}), "Deserialize Exception. 플랫폼 팀에 문의해주세요");
        EXPECT_EQ(alertAfter({.status = 403, .body = R"({"data": {}})"}), "서버 에러");
        // Still the data of the first reply: none of the four bad ones has replaced or emptied it.
        EXPECT_EQ(DeepLinkLevelHelper::LevelData, R"({"moves":20})");
    });
}

TEST_F(LinkedGame, OnlyATestersUserLevelFollowsALink)
{
    using Vorteq::Profile;
    const auto levelAfterTheLink = [] { return Play([] { return WaitForPage(), Profile::UserLv(); }); };
    // Without a network no server can supply a user level, so a change can come only from the
    // link. The link is opened once and serves both starts.
    Prepare([] { Sandbox::Command::Run({"offline"}); });
    Sandbox::OpenByLink(ownLink + "?UserLv=2048");
    EXPECT_EQ(levelAfterTheLink(), Profile::DEFAULT_USER_LV);
    Prepare([] { Profile::SetUserLv(Profile::ENABLE_CHEAT); });
    EXPECT_EQ(levelAfterTheLink(), 2048);
}

}
