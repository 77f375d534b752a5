/*
 * Plays through the life of an account against the sandbox servers: creation, login, signing in
 * with a provider, conflicts between two phones, expiry and deletion. Each Play is a start of the
 * game, and Prepare changes the store or the servers between starts. What one start leaves in the
 * store and the server's database is what the next one finds, so the order of the blocks matters.
 * UsePhone switches the device while the server's accounts remain, which is how two accounts come
 * to claim the same identity.
 */
#include "engine/core/Program.h"
#include "engine/sdk/GoogleSignIn.h"
#include "engine/store/Store.h"
#include "platform/account/Backend.h"
#include "platform/account/TalvorHelper.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Profile.h"
#include "platform/notifications/Alarm.h"
#include "platform/spare/TalvorBaseExtern.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/phone/NotificationTray.h"
#include "sandbox/phone/Sheet.h"
#include "tests/Await.h"
#include "tests/GameTest.h"
#include "tests/platform/account/ScriptedResolver.h"

using namespace Engine;
using namespace Q7NPlatform::Talvor;
using Sandbox::Command, Sandbox::Reply, Sandbox::Servers, Sandbox::Trouble;

namespace
{

using Choice = ResolveDuplicateLoginResult;
using Provider = LoginBridge::TYPE;

struct Account : GameTest
{
    // A failed start is reported with its reason, but the test goes on and gets whatever id there
    // is.
    static std::string Connected()
    {
        EXPECT_TRUE(Await(TalvorHelper::WaitReady())) << TalvorHelper::OnCompleteInitFailReason;
        return TalvorHelper::UserId();
    }

    static LoginResult SignIn(Provider provider, const char* tapped = "SheetChoice0")
    {
        Connected();
        // Started without waiting, because the login cannot finish before the sheet has been
        // tapped; awaiting it here would block the tap.
        const Task<LoginResult> login = TalvorHelper::SocialLogin(provider);
        Tap(tapped);
        return Await(login);
    }

    /// The account of a phone that has signed in as the first person.
    static std::string PlaySignedIn()
    {
        return Play([]
        {
            EXPECT_EQ(SignIn(Provider::GOOGLE), LoginResult::Success);
            return TalvorHelper::UserId();
        });
    }

    // Hands the resolver back so that a test can change it or read which two accounts it was asked
    // about.
    static Ref<ScriptedResolver> Resolve(Choice choice)
    {
        const auto resolver = New<ScriptedResolver>(choice);
        TalvorHelper::SetDuplicateLoginResolver(resolver);
        return resolver;
    }

    // Asks for any identity at all, so the answer is clear only while the database holds at most
    // one. An empty text means that nobody is linked.
    static std::string Holder() { return Sandbox::Database::Find("SELECT user FROM identities").value_or(""); }
    static std::string Stored(const char* key = "TALVOR_LOGIN_INFO") { return Store::Main().GetString(key); }
    static void Order(Sandbox::Words words)
    {
        Prepare([&] { Command::Run(words); });
    }
};

TEST_F(Account, TheFirstStartMakesOneAndTheSecondLogsInWithIt)
{
    const std::string user = PlayAndKill([]
    {
        const std::string made = Connected();
        Step();
        // There is no session yet when an account is made, so the key is sent but empty.
        EXPECT_EQ(Servers::Requests("/account/CreateId").at(0).headers.at("apikey"), "");
        // The password is taken from the server's own database, since the stored text is sealed
        // and must not contain it.
        EXPECT_THAT(Stored(), testing::Not(testing::HasSubstr(Sandbox::Database::Find("SELECT password FROM accounts").value())));
        return made;
    });
    ASSERT_NE(user, "");
    Play([&]
    {
        EXPECT_EQ(Connected(), user);
        EXPECT_TRUE(Servers::Requests("/account/CreateId").empty());
        // The second start proves that it read the stored credentials: it sends the same user and
        // asks for no new account.
        EXPECT_THAT(Servers::Requests("/account/Login").at(0).body, testing::StartsWith(R"({"userId":")" + user + R"(","password":")"));
    });
}

TEST_F(Account, WithoutNetworkOrAnswerTheGameStartsAsQuicklyAndPlays)
{
    const auto firstMove = []
    {
        MakeMove();
        return int(Frame.Count);
    };
    // Speed is measured in frames up to the first move; the undisturbed start sets the limit for
    // the two disturbed ones.
    const int frames = Play(firstMove);
    for (const char* trouble : {"offline", "stall"})
    {
        // A phone for each trouble, so that no account from the earlier starts lies in the store.
        UsePhone(trouble);
        Order({trouble});
        Play([&]
        {
            EXPECT_LE(firstMove(), frames) << trouble;
            EXPECT_FALSE(Await(TalvorHelper::WaitReady()));
            EXPECT_EQ(TalvorHelper::OnCompleteInitFailReason, "Network is not connected");
            EXPECT_EQ(TalvorHelper::IsReadyFalseReason(), "CurrentState ( Disconnected ) is not connected");
            EXPECT_EQ(Stored(), "");

            // With the trouble over, a manual initialization connects within the same start; no
            // restart is needed.
            Command::Run({"reset"});
            Await(TalvorHelper::ManualInitAsync());
            EXPECT_TRUE(TalvorHelper::IsReady());
        });
    }
}

TEST_F(Account, ABadReplyIsAFailureWithItsReasonAndStoresNothing)
{
    // Makes the game's own attempt at the start fail, so that no account exists and the attempts
    // below are the ones under test. Each of them must store nothing, or the next would log in
    // instead of calling CreateId.
    Order({"fail", "account"});
    Play([]
    {
        Await(TalvorHelper::WaitReady());
        Command::Run({"mend"});
        const auto expectFailure = [](const std::string& reason)
        {
            Await(TalvorHelper::ManualInitAsync());
            EXPECT_FALSE(Await(TalvorHelper::WaitReady()));
            // Compares only the beginning, so a reason may be given as the bare error code where
            // the rest of the message does not matter.
            EXPECT_THAT(TalvorHelper::OnCompleteInitFailReason, testing::StartsWith("CreateId fail. Backend.CreateId error:" + reason));
            EXPECT_EQ(Stored(), "");
        };
        const std::pair<Trouble, const char*> troubles[] = {{Trouble::Stall, "NetworkError message:timeout"},
                                                            {Trouble::CutOff, "NetworkError"},
                                                            {Trouble::Huge, "NetworkError message:The answer is too large"},
                                                            {Trouble::Fail, "NetworkError message:HTTP 503"},
                                                            {Trouble::Garbage, "DeserializeFailed message:json is invalid"}};
        for (const auto& [trouble, reason] : troubles)
        {
            Servers::Spoil("/account/CreateId", trouble);
            expectFailure(reason);
        }
        // An empty body counts as a network error, a single blank as invalid JSON. A user id must
        // be a text and must be present, and "Success" with a capital is not the expected word, so
        // it is treated as a refusal by the server.
        const std::pair<const char*, const char*> replies[] = {{"", "NetworkError message:result is empty"},
                                                               {" ", "DeserializeFailed message:json is invalid"},
                                                               {"[]", "DeserializeFailed"},
                                                               {R"({"result":"success","userId":7})", "DeserializeFailed"},
                                                               {R"({"result":"success"})", "DeserializeFailed"},
                                                               {R"({"result":"Success","reason":"why"})", "ServerError message:why"}};
        for (const auto& [body, reason] : replies)
        {
            Servers::Spoil("/account/CreateId", Reply{.body = body});
            expectFailure(reason);
        }
    });
}

TEST_F(Account, CredentialsInTheClearAreSealedAndUnreadableOnesSetAside)
{
    const std::string user = Play(Connected);
    const std::string password = Prepare([] { return Sandbox::Database::Find("SELECT password FROM accounts").value(); });
    // Puts the credentials back as plain JSON. The next start has to accept them, keep the account
    // and write them again in sealed form.
    Prepare([&] { Store::Main().SetString("TALVOR_LOGIN_INFO", fmt::format(R"({{"userId":"{}","password":"{}"}})", user, password)); });
    const std::string sealed = Play([&]
    {
        EXPECT_EQ(Connected(), user);
        return Stored();
    });
    EXPECT_EQ(sealed.find(password), sealed.npos);

    // The sealed text is moved to a phone that cannot open it.
    UsePhone("restored from a backup, without the key");
    Prepare([&] { Store::Main().SetString("TALVOR_LOGIN_INFO", sealed); });
    const ExpectedFailure expected("lost the key");
    Play([&]
    {
        EXPECT_NE(Connected(), user);
        // The unreadable text is kept under a key of its own, so the new account does not
        // overwrite the only copy.
        EXPECT_EQ(Stored("TALVOR_LOGIN_INFO_UNREADABLE"), sealed);
    });
}

TEST_F(Account, SignsInAndOutWithoutLoggingWhoItIs)
{
    // Local logging has to be on, or the search for secrets at the end would pass simply because
    // nothing was logged.
    Prepare([] { Store::Main().SetInt("Profile.userLv", Vorteq::Profile::LOG_LOCAL | Vorteq::Profile::DEFAULT_USER_LV); });
    Play([]
    {
        EXPECT_EQ(Await(TalvorHelper::SocialLogin(Provider::APPLE)), LoginResult::NotSupportedSocial);
        // Dismissing the sheet is a failed login, after which another attempt must be possible at
        // once.
        EXPECT_EQ(SignIn(Provider::GOOGLE, "SheetNegative"), LoginResult::NativeLoginFail);
        EXPECT_TRUE(TalvorHelper::IsReadyToSocialLogin());

        EXPECT_EQ(SignIn(Provider::GOOGLE), LoginResult::Success);
        // The provider is stored as a plain number that later starts read back, so its value is
        // pinned here.
        EXPECT_EQ(Store::Main().GetInt("LH_LOGGEDIN_TYPE"), 3);
        EXPECT_EQ(Stored("GO_LB_INFO"),
                  R"({"email":"hazel@example.invalid","id":"g1001","idToken":null,"serverAuthCode":null,"displayName":null})");
        // The previous id is empty, as this account had no identity before.
        EXPECT_EQ(Servers::Requests("/account/social/Link").at(0).body, R"({"socialType":"GOOGLE","socialId":"g1001","previousId":""})");

        Await(TalvorHelper::SocialLogout());
        EXPECT_FALSE(TalvorHelper::IsSocialLoggedIn());
        EXPECT_EQ(Stored("GO_LB_INFO"), "");
        // Signing out clears the phone only; on the server the identity still belongs to this
        // account.
        EXPECT_EQ(Holder(), TalvorHelper::UserId());

        EXPECT_EQ(SignIn(Provider::GOOGLE), LoginResult::Success);
        // Signing in again with the same identity sends no second link request, so the count stays
        // at 1. Only the disconnect below removes the link on the server.
        EXPECT_EQ(Servers::Requests("/account/social/Link").size(), 1u);
        EXPECT_TRUE(Await(TalvorHelper::DisconnectSocialLogin()));
        EXPECT_EQ(Holder(), "");

        // Shows that the login was logged at all, which gives the absence of the secrets its
        // meaning.
        EXPECT_TRUE(WasLogged("GoogleSignIn::UserInfo::email"));
        const auto login = Extern::TalvorBaseExtern::GetCurrentLoginInfo();
        for (const std::string& secret : {std::string("g1001"), std::string("hazel@"), login.password, login.session})
            EXPECT_FALSE(WasLogged(secret)) << secret;
    });
}

TEST_F(Account, FacebookSignsInWithAndWithoutTracking)
{
    Play([]
    {
        // Both passes run in one start and must give the same result; the logout at the end lets
        // the second begin signed out.
        for (const char* tracking : {"allow", "deny"})
        {
            Command::Run({"tracking", tracking});
            Connected();
            const Task<LoginResult> login = TalvorHelper::SocialLogin(Provider::FACEBOOK);
            Wait(0.5);
            Shoot("sign_in_chooser");
            Tap("SheetChoice1");
            EXPECT_EQ(Await(login), LoginResult::Success);
            // The second choice of the sheet is f1002, who is therefore missing from the list of
            // friends below.
            EXPECT_THAT(Stored("FB_LB_INFO"), testing::HasSubstr(R"("userId":"f1002","picture":"https:)"));
            // The profile is stored, the access token is not.
            EXPECT_THAT(Stored("FB_LB_INFO"), testing::Not(testing::HasSubstr("token-")));

            const FriendList friends = Await(TalvorHelper::GetFriends());
            Wait(1);
            EXPECT_THAT(*friends, testing::ElementsAre("id : f1001", "name : Hazel Brittle", "id : f1003", "name : Juniper Nougat"));
            Await(TalvorHelper::SocialLogout());
        }
    });
}

TEST_F(Account, FacebookGivesUpThreeSecondsAfterThePlayerIsBack)
{
    Play([]
    {
        Connected();
        const Task<LoginResult> login = TalvorHelper::SocialLogin(Provider::FACEBOOK);
        // These five seconds do not count towards the limit. After a further 2.8 the login is
        // still open, after 3.2 it has given up.
        Pass(TimeSpan::FromSeconds(5));
        Wait(2.8);
        EXPECT_FALSE(login.IsDone());
        Wait(0.4);
        ASSERT_TRUE(login.IsDone());
        EXPECT_EQ(Await(login), LoginResult::NativeLoginFail);
        // The sheet can still be answered after that, but a late answer must not store a login.
        Tap("SheetChoice0");
        Wait(1);
        EXPECT_EQ(Stored("FB_LB_INFO"), "");
    });
}

TEST_F(Account, AProviderThatStaysSilentLeavesNobodyWaiting)
{
    struct SilentGoogle final : GoogleSignIn
    {
        Task<Answer> SignIn() override
        {
            // The condition never holds, so this sign-in never answers; the login can end only by
            // a limit of its own.
            co_await Frame.Until([] { return false; });
            co_return Answer();
        }
        void SignOut() override {}
    };
    Play([]
    {
        Connected();
        // Installed once the start is through, so that only the login below meets the silent
        // provider.
        Service<GoogleSignIn>::Install(std::make_shared<SilentGoogle>());
        EXPECT_EQ(Await(TalvorHelper::SocialLogin(Provider::GOOGLE)), LoginResult::NativeLoginFail);
    });
}

TEST_F(Account, ADuplicateLoginTakesTheOtherAccountWhenTheResolverSaysSo)
{
    const std::string first = PlaySignedIn();
    UsePhone("second");
    Play([&]
    {
        const std::string own = Connected();
        const auto resolver = Resolve(Choice::SelectServer);
        // Written out instead of using SignIn, because the state in the middle of the login is
        // looked at too.
        const Task<LoginResult> login = TalvorHelper::SocialLogin(Provider::GOOGLE);
        Tap("SheetChoice0");
        WaitUntil([] { return TalvorHelper::CurrentState() == LoginState::DuplicateLogin; });
        // Asked while the conflict is still being settled: it must wait for the outcome and not
        // return the id that is about to be replaced.
        EXPECT_EQ(Connected(), first);
        EXPECT_EQ(Await(login), LoginResult::SuccessWithResolveDuplicateLogin);
        // The client is the account this phone had, the server the one that holds the identity.
        EXPECT_EQ(resolver->client, own);
        EXPECT_EQ(resolver->server, first);
        EXPECT_EQ(Q7NPlatform::AnalyticsBase::AnalyticsHelper::GetUserProperty("TalvorId"), first) << "he is logged as who he is now";
    });
    // The switch has to be stored as well, or this start would return to the phone's own account.
    EXPECT_EQ(Play(Connected), first);
}

TEST_F(Account, AnIdentityThatWasTakenAwayIsSettledAtTheNextStart)
{
    const std::string first = PlaySignedIn();
    UsePhone("second");
    const std::string second = Play([]
    {
        // Choosing the client keeps this phone's account and moves the identity over to it, away
        // from the first phone.
        Resolve(Choice::SelectClient);
        EXPECT_EQ(SignIn(Provider::GOOGLE), LoginResult::SuccessWithResolveDuplicateLogin);
        EXPECT_EQ(Holder(), TalvorHelper::UserId());
        return Holder();
    });
    // Were the two accounts the same, the checks below would prove nothing.
    ASSERT_NE(second, first);

    UsePhone("phone");
    Play([&]
    {
        // The resolver is set before the connection is awaited, because the conflict is found
        // during the start itself. The first phone then takes the identity back.
        Resolve(Choice::SelectClient);
        EXPECT_EQ(Connected(), first);
        EXPECT_EQ(Holder(), first);
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
    });
    UsePhone("second");
    Play([&]
    {
        // Now the second phone has lost the identity, but its resolver is not ready. The start
        // waits about 15 seconds, goes on with its own account and leaves the player signed in.
        Resolve(Choice::SelectClient)->isReady = false;
        EXPECT_EQ(Connected(), second);
        EXPECT_NEAR(Frame.Time, 15, 1);
        EXPECT_EQ(TalvorHelper::OnCompleteResolveDuplicateLoginFailReason, "ResolveDuplicateLogin is not ready");
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn()) << "signed out unasked";
    });
    Play([&]
    {
        // The conflict was left open, so the next start with a ready resolver settles it.
        Resolve(Choice::SelectClient);
        EXPECT_EQ(Connected(), second);
        EXPECT_EQ(Holder(), second);
    });
}

TEST_F(Account, AResolverThatBreaksIsNoSuccessAndLeavesNobodyWaiting)
{
    PlaySignedIn();
    UsePhone("second");
    const ExpectedFailure expected("the resolver broke");
    Play([]
    {
        const std::string own = Connected();
        Resolve(Choice::Error);
        // A broken resolver gives a failure and not a hanging login; the phone keeps its account
        // and is signed out of the provider.
        EXPECT_EQ(SignIn(Provider::GOOGLE), LoginResult::Q7NLoginFail);
        EXPECT_EQ(TalvorHelper::OnCompleteSocialLoginFailReason, "ResolveDuplicateLogin fail");
        EXPECT_EQ(Connected(), own);
        EXPECT_FALSE(TalvorHelper::IsSocialLoggedIn());
    });
}

TEST_F(Account, OnlyARefusalSignsThePlayerOutAtTheStart)
{
    PlaySignedIn();
    // Takes a trouble or a ready-made reply alike. It is set before the connection, so that the
    // check made during the start runs into it.
    const auto staysSignedIn = [](auto mishap)
    {
        return Play([&]
        {
            Servers::Spoil("/account/social/GetSocialId", mishap);
            Connected();
            return TalvorHelper::IsSocialLoggedIn();
        });
    };
    EXPECT_TRUE(staysSignedIn(Trouble::Stall));
    EXPECT_TRUE(staysSignedIn(Reply{.body = "{}"}));
    // Comes last, because it ends the sign-in and later starts would have nothing left to keep.
    EXPECT_FALSE(staysSignedIn(Reply::Failure("", "not found")));
}

TEST_F(Account, AnExpiredSessionIsAnnouncedOnceAndLastsUntilTheNextStart)
{
    const std::string user = Play([]
    {
        const std::string own = Connected();
        std::vector<LoginState> heard;
        // Notes the state at the moment of the call, which shows both how often the event is
        // raised and that the game still counts as connected then.
        TalvorHelper::OnSessionExpired.Add([&] { heard.push_back(TalvorHelper::CurrentState()); });
        Command::Run({"expire"});
        // Both calls fail with the same error, yet only one announcement is expected.
        for (int i = 0; i < 2; ++i)
            EXPECT_EQ(Await(Backend::GetSocialId(TalvorHelper::SessionKey(), {"GOOGLE", "x"})).error, ErrorCode::SessionExpired);
        EXPECT_THAT(heard, testing::ElementsAre(LoginState::Connected));
        // A manual initialization does not bring the session back within this start, and deleting
        // is refused too. The stored credentials survive, so the next start logs in as the same
        // user.
        Await(TalvorHelper::ManualInitAsync());
        EXPECT_FALSE(Await(TalvorHelper::WaitReady()));
        EXPECT_EQ(Await(TalvorHelper::DeleteUser()).reason, "Not Logined");
        return own;
    });
    EXPECT_EQ(Play(Connected), user);
}

TEST_F(Account, ADeletedOneEndsTheGameWhichThenStartsAfresh)
{
    const std::string user = PlaySignedIn();
    Play([]
    {
        Connected();
        // Traces of the old account, a stored value and a waiting reminder, which must both be
        // gone at the end.
        Store::Main().SetInt("Treasure", 7);
        Vorteq::Alarm::Register("old", "Reminder of the old account", "m", 100.0);
        // The refusal hits the first request only: the reason is passed on, and a second try
        // succeeds.
        Servers::Spoil("/account/DeleteId", Reply::Failure("busy"));
        EXPECT_EQ(Await(TalvorHelper::DeleteUser()).reason, "DeleteId fail. ServerError / busy");
        EXPECT_TRUE(Await(TalvorHelper::DeleteUser()).isOk);
    });
    Play([]
    {
        WaitFor("SheetPositive");
        EXPECT_EQ(Sandbox::Sheet::Front()->title, "Account Deleted");
        // The game waits for the player to confirm the sheet before it quits, and does not finish
        // its initialization meanwhile.
        EXPECT_FALSE(Program::IsQuitting());
        Tap("SheetPositive");
        WaitUntil(Program::IsQuitting);
        EXPECT_FALSE(TalvorHelper::IsInitFinished());
    });
    Play([&]
    {
        EXPECT_NE(Connected(), user);
        EXPECT_FALSE(Store::Main().HasKey("Treasure"));
        EXPECT_FALSE(TalvorHelper::IsSocialLoggedIn());
        for (const auto& one : Sandbox::NotificationTray::Read().waiting) EXPECT_NE(one.title, "Reminder of the old account");
    });
}

/// Has two reasons not to sign anybody in.
struct BrokenBridge : LoginBridge
{
    TYPE Type() const override { return TYPE::APPLE; }
    bool IsReady() const override { return true; }
    bool IsCurrentPlatformSupported() const override { return true; }
    std::optional<std::string> UniqueId() const override { return "x"; }
    // Throws instead of calling back, with two causes in one failure.
    void Login(LoginCallback) override
    {
        throw CombinedFailure(
            "no login: ", {std::make_exception_ptr(std::runtime_error("no key")), std::make_exception_ptr(std::out_of_range("no time"))});
    }
    void Logout() override {}
    void Reset() override {}
};

TEST_F(Account, ThatIsNotDeletedTellsAllThatFailed)
{
    Play([]
    {
        Connected();
        TalvorHelper::AddLoginBridge(New<BrokenBridge>());
        // Makes the player count as signed in with the bridge added above, so that deleting has to
        // go through its Login.
        Store::Main().SetInt("LH_LOGGEDIN_TYPE", int(Provider::APPLE));
        // The failure comes back as a reason and is not thrown. After the prefix each cause has a
        // line of its own, with its type and its message.
        EXPECT_EQ(Await(TalvorHelper::DeleteUser()).reason, "no login: runtime_error. no key\nout_of_range. no time\n");
    });
}

TEST_F(Account, AnotherComponentMovesTheDeviceToALinkedAccount)
{
    using Extern::TalvorBaseExtern;
    const std::string first = Play([]
    {
        Connected();
        EXPECT_TRUE(Await(TalvorBaseExtern::LinkSocialInfoToServerAsync("APPLE", "a1", {})));
        return TalvorHelper::UserId();
    });
    UsePhone("second");
    Play([&]
    {
        Connected();
        // The identity already belongs to the first account, so linking it from here is refused
        // and moves nothing.
        EXPECT_FALSE(Await(TalvorBaseExtern::LinkSocialInfoToServerAsync("APPLE", "a1", {})));
        EXPECT_FALSE(Await(TalvorBaseExtern::GetLinkedSocialInfoAsync("APPLE", "nobody", {})));
        Cancellation cancellation;
        const auto unwanted = TalvorBaseExtern::GetLinkedSocialInfoAsync("APPLE", "a1", cancellation.GetToken());
        // Cancelled before it is awaited; the wait must then throw and not return an account
        // nobody wants any more.
        cancellation.Cancel();
        EXPECT_THROW(Await(unwanted), Cancelled);

        const auto linked = Await(TalvorBaseExtern::GetLinkedSocialInfoAsync("APPLE", "a1", {})).value();
        // The text form hides the password and the session, while the fields themselves hold the
        // values used below.
        EXPECT_EQ(linked.ToString(), "userId:" + first + "|password:***|session:***");
        // Without a session the replacement is refused as a whole, and the current user stays.
        EXPECT_FALSE(TalvorBaseExtern::ReplaceCurrentUserInfoWithRequestedInfo({linked.userId, linked.password, ""}));
        EXPECT_NE(TalvorHelper::UserId(), first);
        EXPECT_TRUE(TalvorBaseExtern::ReplaceCurrentUserInfoWithRequestedInfo(linked));
    });
    // The account taken over was stored too, so the next start logs in with it.
    EXPECT_EQ(Play(Connected), first);
}

}
