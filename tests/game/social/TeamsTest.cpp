/*
 * Plays the team features against the sandbox servers: founding, joining, leaving and being
 * kicked, chat, lives sent between mates, names and lost connections. The helpers of the fixture
 * act on the one TeamDBController, and Start must come first in a session that needs known data
 * and an open chat. Where two phones meet, one runs as a GameProcess that hands control back at
 * Yield and continues at GoOn, so the order of those calls is the order of the story. Server
 * faults are set up with Servers::Spoil just before the request they should hit, and the checks
 * then compare what the phone believes with what the server did.
 */
#include "engine/text/AsWritten.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/lobby/teams/TeamTimers.h"
#include "game/social/teams/ChatMessages.h"
#include "platform/band/Q7NChatServerConnector.h"
#include "platform/band/Q7NTeamServerConnector.h"
#include "platform/band/TeamDBController.h"
#include "platform/leaderboard/VudazadazHelper.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using namespace Q7NPlatform::Band;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::Wallet;
using Q7NPlatform::Vudazadaz::VudazadazHelper;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble;
using testing::ElementsAre, testing::Contains, testing::Not;

namespace
{

// The helpers are static so that the capture-free lambdas given to Play and PlayMeanwhile can call
// them.
struct Teams : GameTest
{
    static TeamDBController& Mine() { return TeamDBController::Instance(); }

    // The order matters: the name and the socket come only after the player's own data is known.
    // The default name is why tests with a single phone look for lines that begin with "Ann: ".
    static void Start(const char* name = "Ann")
    {
        WaitForLobby();
        WaitUntil([] { return Mine().IsMyDataKnown(); });
        Band::SetMyUserName(name);
        EXPECT_TRUE(Await(Mine().ManuallyConnectSocketAsync()));
        Step(3);
    }
    // Founding takes 100 coins from the wallet. With isClosed set, others who try to join get
    // PendingJoinRequest and must be let in by a member.
    static void Found(bool isClosed = false)
    {
        EXPECT_EQ(Await(Mine().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, isClosed)).error, DBErrorCode::None);
    }
    // Gives the id of the first hit, or an empty string if there is none. The search accepts part
    // of a name in any case: "night" and "Owls" both find Night Owls.
    static std::string FindTeam(const std::string& name)
    {
        const auto found = Await(Mine().SearchTeamAsync(name, std::nullopt, 10));
        return found.data.empty() ? "" : found.data[0].UId;
    }
    // For open teams only, since it expects None. A closed team answers PendingJoinRequest, so
    // tests of those call JoinTeamAsync themselves.
    static void Join(const std::string& name)
    {
        EXPECT_EQ(Await(Mine().JoinTeamAsync(FindTeam(name), "BySearch")).error, DBErrorCode::None);
    }
    // Gives the chat in its order as "sender: text". Notices and requests are in it too, such as
    // "Ann: Ann has joined the team!", so counts of lines must include them.
    static std::vector<std::string> Said()
    {
        std::vector<std::string> lines;
        for (const ChatMessage& message : Mine().Chats()) lines.push_back(message.Sender + ": " + message.Message);
        return lines;
    }
    // The phone is chosen before it is prepared, so that the preparation applies to that phone.
    // Tests that pick a team by its MinLevel compare it with the same 30.
    static void PreparePhone(const char* phone)
    {
        UsePhone(phone);
        PrepareCleared(30);
    }
};

// Ann founds a team, asks for lives and yields. Bob then joins, writes and helps her, and after
// GoOn Ann checks what reached her phone.
TEST_F(Teams, TwoPhonesTalkAndHelpEachOther)
{
    PreparePhone("A");
    GameProcess ann = PlayMeanwhile([]
    {
        Start("Ann");
        const int coins = Wallet::GetItemCount("coin");
        Found();
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins - 100);
        EXPECT_EQ(Mine().TeamData().Members.size(), 1u);
        // The list must hold the sandbox's own teams plus the one just founded.
        EXPECT_EQ(Await(VudazadazHelper::GetGlobalTeamItemDataCollection())->Datas.size(), Sandbox::People::Teams().size() + 1);
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Step(3);
        // Ann stops here with her request in the chat; Bob's expected lines and his index into the
        // chat rely on it.
        Yield();

        Wait(1);
        EXPECT_THAT(Said(), Contains("Bob: <size=900>hi"));
        // The search looks at the type alone and its result is used without a check against the
        // end, so it relies on Ann's own request still being in the chat.
        const ChatMessage& request = *std::ranges::find(Mine().Chats(), ChatType::HeartRequest, &ChatMessage::Type);
        // Bob tried to help twice, but his second attempt was refused, so there is one sender and
        // one life in the box.
        EXPECT_EQ(request.HeartSenderIdList.size(), 1u);
        EXPECT_EQ(HeartBox::Lives().size(), 1u);
        EXPECT_EQ(HeartBox::Lives().at(0).sender, "Bob");
    });
    PreparePhone("B");
    Play([]
    {
        Start("Bob");
        Join("night");
        EXPECT_EQ(Await(Mine().SendNormalChatMessageAsync("<size=900>hi")).error, DBErrorCode::None);
        Step(3);
        // ElementsAre wants exactly these lines in this order. The first two were said before Bob
        // joined, so a new member also reads the earlier chat. The size tag stays in the text as
        // he typed it.
        EXPECT_THAT(Said(), ElementsAre("Ann: Ann has joined the team!", "Ann: Ann asking for lives!", "Bob: Bob has joined the team!",
                                        "Bob: <size=900>hi"));
        const int coins = Wallet::GetItemCount("coin");
        // Index 1 is Ann's request, after her join notice. It is a copy, so both calls below are
        // made with the same message, whatever happens to the chat in between.
        const ChatMessage request = Mine().Chats().at(1);
        EXPECT_EQ(Await(Mine().SendHeartAsync(request)).error, DBErrorCode::None);
        // Helping earns the sender 5 coins, and the same request can be answered once per member.
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 5);
        EXPECT_EQ(Await(Mine().SendHeartAsync(request)).error, DBErrorCode::AlreadySendHeart);
    });
    ann.GoOn();
}

TEST_F(Teams, APrivateTeamDecides)
{
    PreparePhone("A");
    GameProcess ann = PlayMeanwhile([]
    {
        Start("Ann");
        Found(true);
        Yield();
        Wait(1);
        ASSERT_THAT(Said(), Contains("Bob: Bob wants to join the team!"));
        // A copy, because accepting removes the request from the chat, and its SenderId is still
        // needed later to kick Bob.
        const ChatMessage request = *std::ranges::find(Mine().Chats(), ChatType::JoinRequest, &ChatMessage::Type);
        // The refusal fails at the server, so the request must stay in the chat and still be open
        // to a decision. The accept below works on that same request.
        Servers::Spoil("/band/teams/members/refuseJoin", Trouble::Fail);
        EXPECT_EQ(Await(Mine().DeclineJoinRequestAsync(request)).error, DBErrorCode::UnknownError);
        Step(3);
        EXPECT_THAT(Said(), Contains("Bob: Bob wants to join the team!")) << "he still waits";
        EXPECT_EQ(Await(Mine().AcceptJoinRequestAsync(request)).error, DBErrorCode::None);
        Step(3);
        EXPECT_THAT(Said(), Not(Contains("Bob: Bob wants to join the team!")));
        EXPECT_THAT(Said(), Contains("Bob: Bob was accepted to the team by Ann!"));
        Yield();
        Wait(1);
        EXPECT_EQ(Await(Mine().KickMemberAsync(request.SenderId, "Bob")).error, DBErrorCode::None);
        Step(3);
    });
    PreparePhone("B");
    GameProcess bob = PlayMeanwhile([]
    {
        Start("Bob");
        const std::string team = FindTeam("Owls");
        EXPECT_EQ(Await(Mine().JoinTeamAsync(team, "ByTeams")).error, DBErrorCode::PendingJoinRequest);
        Step(5);
        // While he waits, Bob has no team, but the phone remembers which one he applied to.
        EXPECT_TRUE(!Mine().HasTeam() && Mine().IsPendingTeamId(team));
        Yield();
        // Nothing is asked for here: the phone has to learn by itself that he was accepted, and
        // further down that he was kicked.
        WaitUntil([] { return Mine().HasTeam(); });
        Yield();
        WaitUntil([] { return !Mine().HasTeam(); });
        // A kicked member is turned away at once with KickedMemberID and does not become a pending
        // applicant again.
        EXPECT_EQ(Await(Mine().JoinTeamAsync(team, "ByTeams")).error, DBErrorCode::KickedMemberID);
    });
    // The four turns: Ann fails to refuse and then accepts, Bob finds himself a member, Ann kicks
    // him, and Bob loses the team and is refused. Swapping two of them would leave one side
    // waiting for something that has not happened.
    ann.GoOn();
    bob.GoOn();
    ann.GoOn();
    bob.GoOn();
}

TEST_F(Teams, TheChatComesBackByItself)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Join("Honey Spoons");
        // Takes the second entry of the member map, so the team needs at least two members.
        const std::string mate = std::next(Mine().TeamData().Members.begin())->second.UserName;
        Command::Run({"say", mate, "one"});
        Step(2);
        // Counts rather than searches, so that a line shown twice would fail too.
        EXPECT_EQ(std::ranges::count(Said(), mate + ": one"), 1);

        // "two" is said while the phone is cut off, so it can arrive only after the return.
        // "three" is said just before the chat connection is ended from the other side, which the
        // phone must also get over without help.
        Command::Run({"offline"});
        Wait(60);
        EXPECT_FALSE(Mine().IsSocketConnected());
        Command::Run({"say", mate, "two"});
        Command::Run({"online"});
        Wait(10);
        Command::Run({"say", mate, "three"});
        Command::Run({"end-chat"});
        Wait(10);
        EXPECT_TRUE(Mine().IsSocketConnected());
        // Four lines are the join notice, "one", "two" and "three": nothing is lost and nothing is
        // doubled. The failure text prints the whole chat.
        EXPECT_EQ(Said().size(), 4u) << fmt::format("{}", fmt::join(Said(), "\n"));

        Command::Run({"kick"});
        WaitUntil([] { return !Mine().HasTeam(); });
    });
}

TEST_F(Teams, WhoChangesTeamsOnAnotherPhoneReadsWhatTheNewOneSays)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Join("Honey Spoons");
        EXPECT_EQ(Await(Mine().SendNormalChatMessageAsync("bye")).error, DBErrorCode::None);
        Step(3);
        EXPECT_THAT(Said(), Contains("Ann: bye"));

        const Band& player = Mine().GetBand();
        const auto teams = Await(Mine().SearchTeamAsync("", std::nullopt, 50)).data;
        // Looks for a team that lets him in at once: open, with a level he has reached, with room
        // for one more, and not the one he is in.
        const auto next = std::ranges::find_if(teams, [&](const Team& each)
        {
            const bool isOpen = !each.IsClosed && each.MinLevel <= 30 && each.CurrentMemberCount < each.MaxMemberCount;
            return isOpen && each.UId != player.MyTeamId;
        });
        ASSERT_NE(next, teams.end());
        // Both calls go straight to the server connector, past TeamDBController, as another
        // phone's would. The controller still holds the old team until UpdateMyInfoAsync. The old
        // membership is deleted before the new one is made.
        EXPECT_EQ(Await(Q7NTeamServerConnector::DeleteTeamMemberAsync({player, Band::MyUserId(), false})).error, DBErrorCode::None);
        EXPECT_EQ(Await(Q7NTeamServerConnector::CreateTeamMemberAsync({player, next->UId})).error, DBErrorCode::None);
        Await(Mine().UpdateMyInfoAsync());
        Step(3);
        EXPECT_EQ(Mine().TeamData().UId, next->UId);
        EXPECT_THAT(Said(), Not(Contains("Ann: bye")));
    });
}

TEST_F(Teams, WhoLeavesNoLongerAsksForLives)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Join("Honey Spoons");
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Step(3);
        EXPECT_THAT(Said(), Contains("Ann: Ann asking for lives!"));
        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::None);
        // He joins the same team again to read its chat. The notice that he left shows that the
        // earlier chat was loaded, so the missing request below really was removed.
        Join("Honey Spoons");
        Step(3);
        EXPECT_THAT(Said(), Contains("Ann: Ann has left the team!"));
        EXPECT_THAT(Said(), Not(Contains("Ann: Ann asking for lives!")));
    });
}

// Sets up a race: an answer that still names the team arrives after he has left it.
TEST_F(Teams, AnOldAnswerBringsNoTeamBackThatHeHasLeft)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Join("Honey Spoons");
        Step(3);
        // The read is held back at the server. The steps after the call let the request go out
        // before he leaves, and Release then delivers the old answer last.
        Servers::Spoil("/band/teams/read", Trouble::Stall);
        const Task<bool> old = Mine().UpdateMyInfoAsync();
        Step(10);
        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::None);
        Servers::Release();
        Await(old);
        // Neither the team nor the team id in his own data may come back.
        EXPECT_FALSE(Mine().HasTeam() || !Mine().MyData().TeamId.empty());
    });
}

TEST_F(Teams, WhoHasJoinedOneOnAnotherPhoneIsTurnedToIt)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        const std::string joined = FindTeam("Honey Spoons");
        const auto teams = Await(Mine().SearchTeamAsync("", std::nullopt, 2)).data;
        // Takes whichever of the two teams is not the joined one: index 1 if the first is Honey
        // Spoons, otherwise index 0. at() throws if the search gives too few.
        const std::string other = teams.at(teams.at(0).UId == joined ? 1 : 0).UId;
        // Makes him a member at the server only; the controller is not told and still believes he
        // has no team.
        const auto joinOnAnotherPhone = [&]
        { EXPECT_EQ(Await(Q7NTeamServerConnector::CreateTeamMemberAsync({Mine().GetBand(), joined})).error, DBErrorCode::None); };
        joinOnAnotherPhone();
        // The join of the other team must fail, and the phone must then show the team he is really
        // in.
        EXPECT_TRUE(Await(Mine().JoinTeamAsync(other, "BySearch")).HasError());
        EXPECT_EQ(Mine().TeamData().UId, joined);

        // Leaving clears the first half, so that founding is tried from the same hidden membership
        // as joining was.
        Await(Mine().LeaveTeamAsync());
        joinOnAnotherPhone();
        const int coins = Wallet::GetItemCount("coin");
        EXPECT_EQ(Await(Mine().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, false)).error, DBErrorCode::AlreadyHasJoinedTeam);
        EXPECT_EQ(Mine().TeamData().UId, joined);
        // A refused founding must not cost the 100 coins.
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins);
    });
}

TEST_F(Teams, AScreenHearsOnceOfAllThatWasSaidMeanwhile)
{
    PrepareCleared(30);
    // The first session leaves three lines for the next one: the join notice of the founder, "one"
    // and "two".
    Play([]
    {
        Start();
        Found();
        for (const char* line : {"one", "two"}) EXPECT_EQ(Await(Mine().SendNormalChatMessageAsync(line)).error, DBErrorCode::None);
        Step(3);
    });
    Play([]
    {
        // Set before Start, because it keeps the chat from loading there. The empty chat below
        // proves that it worked.
        Mine().TestOption.hasChatRequestTrouble = true;
        Start();
        EXPECT_TRUE(Said().empty());
        int calls = 0;
        Object screen;
        Mine().OnMyChatValueChanged.Add(screen, [&] { ++calls; });
        // Fetches the log that Start could not, which brings in the three earlier lines.
        Mine().RequestAllChatLog();
        Step(3);
        EXPECT_EQ(Said().size(), 3u);
        EXPECT_EQ(Await(Mine().SendNormalChatMessageAsync("three")).error, DBErrorCode::None);
        // Four lines have come in by now, yet the listener has not been called. The calls are
        // gathered, and after the wait a single one covers them all.
        EXPECT_EQ(calls, 0);
        Wait(1);
        EXPECT_EQ(calls, 1);
    });
}

/// It waits at the server until the phone has it on its disk.
TEST_F(Teams, ALifeCountsOnceThroughAnyKill)
{
    PrepareCleared(30);
    // This session ends by a kill and leaves a request for lives open at the server.
    PlayAndKill([]
    {
        Start();
        Join("Honey Spoons");
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Step(3);
    });
    Prepare([] { Command::Run({"give-lives", "1"}); }); // while he is away
    // The first block is the one cut short, and the second starts the game again and checks the
    // result. Uninterrupted, the box gets two lives: the one given while he was away and the one
    // given during play.
    const int states = KillAtAnyFrame(
        []
    {
        Start();
        Command::Run({"give-lives", "1"});
        Step(10);
        EXPECT_EQ(HeartBox::Lives().size(), 2u);
    }, []
    {
        Start();
        Wait(1);
        // The expected number is read from the server's table, since a kill may come before the
        // second life was given. The phone must hold exactly as many as the server has recorded,
        // with none lost or counted twice.
        EXPECT_EQ(HeartBox::Lives().size(), Sandbox::Database::Run("SELECT id FROM band_lives").size());
    });
    // Guards the test itself: with too few states, the kills would have proved little.
    EXPECT_GT(states, 2);
}

TEST_F(Teams, LivesThatFindTheBoxFullComeWhenThereIsRoom)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Join("Honey Spoons");
        // With 8 lives in the box, 5 more make 13. The box stops at 10, so 3 have to wait outside.
        HeartBox::AddHeartForce("Nougat", 8);
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Step(3);
        Command::Run({"give-lives", "5"});
        WaitUntil([] { return HeartBox::Lives().size() == 10; });
        Step(10);
        // Spends all his current hearts, so that there is room for those he takes out of the box.
        HeartSystemHelper::UseHeart(HeartSystemHelper::GetCurrentHeartCount());
        // Each life taken out makes room for a waiting one: the first three leave 10 again, and
        // the fourth finds none waiting and leaves 9.
        for (const size_t left : {10, 10, 10, 9})
        {
            EXPECT_TRUE(BandMediator::TakeOutHeartFromBox(HeartBox::Lives().front()));
            Step(10);
            EXPECT_EQ(HeartBox::Lives().size(), left);
        }
    });
}

TEST_F(Teams, PeopleAreGoodMates)
{
    PrepareCleared(30);
    Command::Run({"people", "lively"});
    Pass(TimeSpan::FromHours(7)); // until nobody in Europe or America sleeps
    Play([]
    {
        Start();
        const auto closed = Await(Mine().SearchTeamAsync("", std::nullopt, 50)).data;
        // A closed team is wanted here, because the point is that one of its people answers the
        // request to join.
        const auto team = std::ranges::find_if(closed, [](const Team& each) { return each.IsClosed && each.MinLevel <= 30; });
        ASSERT_NE(team, closed.end());
        EXPECT_EQ(Await(Mine().JoinTeamAsync(team->UId, "ByTeams")).error, DBErrorCode::PendingJoinRequest);
        Step();
        Pass(TimeSpan::FromMinutes(2));
        WaitUntil([] { return Mine().HasTeam(); }); // a leader has let him in
        // Only Normal messages count, so the notice that he was accepted does not pass for a
        // greeting.
        WaitUntil([] { return std::ranges::count(Mine().Chats(), ChatType::Normal, &ChatMessage::Type) != 0; }); // somebody greets him
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Pass(TimeSpan::FromMinutes(1));
        WaitUntil([] { return !HeartBox::Lives().empty(); });

        // A copy, because the mate is needed across several waits in which the team's data can
        // change.
        const TeamMember mate = Mine().TeamData().Members.begin()->second;
        const auto talk = [&] { return std::ranges::count(Mine().Chats(), mate.UserId, &ChatMessage::SenderId); };
        Command::Run({"ask-lives", mate.UserName});
        Step(3);
        // Counted after the mate has asked for lives, so that the request itself is not mistaken
        // for his thanks.
        const auto before = talk();
        EXPECT_EQ(Await(Mine().SendHeartAsync({.SenderId = mate.UserId})).error, DBErrorCode::None);
        Pass(TimeSpan::FromMinutes(1));
        WaitUntil([&] { return talk() > before; }); // he gives thanks

        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::None);
        Found();
        Wait(10);
        // His own open team has three days to attract people. After the jump the test waits for
        // the socket again and reads the team afresh before counting.
        Pass(TimeSpan::FromDays(3));
        WaitUntil([] { return Mine().IsSocketConnected(); });
        Await(Mine().UpdateMyInfoAsync());
        EXPECT_GT(Mine().TeamData().Members.size(), 3u);
    });
}

TEST_F(Teams, ATeamOutlivesItsFounder)
{
    PreparePhone("A");
    const std::string mate = Play([]
    {
        Start("Ann");
        Found(true);
        // The answer starts with the applicant's name, followed by " waits", and the part before
        // that is kept. Without that word, find gives npos and the whole answer would become the
        // name.
        const std::string answer = Command::Run({"apply"}), name = answer.substr(0, answer.find(" waits"));
        Command::Run({"mate", name, "joins"});
        WaitUntil([] { return Mine().TeamData().Members.size() == 2; });
        EXPECT_EQ(Await(Mine().RequestHeartAsync()).error, DBErrorCode::None);
        Step(3);
        Command::Run({"mate", name, "helps"});
        WaitUntil([] { return HeartBox::Lives().size() == 1; });
        // The read of the members fails, so the phone cannot check the result, but the successful
        // leave must still count.
        Servers::Spoil("/band/teams/members/read", Trouble::Fail);
        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::None);
        EXPECT_FALSE(Mine().HasTeam()) << "though nobody could confirm it";
        // The name is handed out of this session because the next one, on another phone, directs
        // the same mate.
        return name;
    });
    // Until now the mate did only what the commands told him. From here people act by themselves,
    // which is needed for him to let Bob in.
    Command::Run({"people", "lively"});
    PreparePhone("B");
    Play([&]
    {
        Start("Bob");
        EXPECT_EQ(Await(Mine().JoinTeamAsync(FindTeam("Owls"), "ByTeams")).error, DBErrorCode::PendingJoinRequest);
        Step();
        Pass(TimeSpan::FromMinutes(2));
        WaitUntil([] { return Mine().HasTeam(); }); // the mate has let him in
        const auto isAsked = [] { return std::ranges::count(Mine().Chats(), ChatType::HeartRequest, &ChatMessage::Type) != 0; };
        Command::Run({"mate", mate, "asks"});
        WaitUntil(isAsked);
        Command::Run({"mate", mate, "leaves"});
        // Both must hold: Bob is the only one left, and the leadership has passed to him.
        WaitUntil([] { return Mine().TeamData().Members.size() == 1 && Mine().MyData().Rank == MemberRank::Leader; });
        // The request of a mate who has left goes with him.
        EXPECT_FALSE(isAsked());
    });
}

TEST_F(Teams, AnswersThatAreLostOrWrong)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        const int coins = Wallet::GetItemCount("coin");
        // The server founds the team but its answer never arrives. Found still expects None, and
        // the price must be taken exactly once.
        Servers::Spoil("/band/teams/create", Trouble::LoseReply);
        Found();
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins - 100) << "only the answer was lost";

        // An answer without "result" proves nothing, so it counts as an error, is logged, and the
        // player stays in his team.
        Servers::Spoil("/band/teams/members/delete", Sandbox::Reply{.body = R"({"newLeaderName": "Bob"})"});
        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::UnknownError);
        EXPECT_TRUE(WasLogged("/teams/members/delete, deserialize fail : result missing"));
        EXPECT_TRUE(Mine().HasTeam());

        // Unlike the case above, the server really did remove him, so a lost answer must still end
        // in None and no team.
        Servers::Spoil("/band/teams/members/delete", Trouble::LoseReply);
        EXPECT_EQ(Await(Mine().LeaveTeamAsync()).error, DBErrorCode::None);
        EXPECT_FALSE(Mine().HasTeam());
        // Of the three member entries, one has no userID and one repeats "a", so one member
        // remains. The team has no badge, which gives BadgeIndex 1. Its name reads like a login
        // error and must be taken as plain text.
        Servers::Spoil(
            "/band/teams/read",
            Sandbox::Reply::Success({{"capacity", 30},
                                     {"team", {{"_id", "t"}, {"name", "Invalid authentication credentials"}, {"members", {"a"}}}},
                                     {"members", {{{"userID", "a"}, {"name", "A"}}, {{"name", "nobody"}}, {{"userID", "a"}}}}}));
        const auto info = Await(Mine().GetTeamInfoAsync("t", true));
        EXPECT_EQ(info.data.Members.size(), 1u);
        EXPECT_EQ(info.data.BadgeIndex, 1);
        EXPECT_TRUE(Mine().IsTeamDBValid()) << "a team's name has ended the session";
    });
}

TEST_F(Teams, MatesSeeTheScoresThatWereSent)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Found();
        EXPECT_EQ(Await(Mine().UpdateMyScoreAsync(120, 7)).error, DBErrorCode::None);
        // Sent without a crown, so the level rises to 121 while the crown of 7 from the first call
        // must stay.
        EXPECT_EQ(Await(Mine().UpdateMyScoreAsync(121)).error, DBErrorCode::None);
        const Team team = Await(Mine().GetTeamInfoAsync(Mine().TeamData().UId, true)).data;
        // This points into the local team, which therefore has to be a kept copy and not a passing
        // result.
        const TeamMember* const me = team.Members.Find(Band::MyUserId());
        ASSERT_TRUE(me);
        EXPECT_TRUE(me->Level == 121 && me->Crown == 7);
    });
}

TEST(TeamResults, TwoValuesCanComeAtOnce)
{
    using Found = DBResult<std::string, int>;
    const Found found("t1", 30);
    EXPECT_TRUE(!found.HasError() && found.data1 == "t1" && found.data2 == 30);
    EXPECT_EQ(Found(DBErrorCode::TeamIsFull).ToString(), "DBResult error:TeamIsFull");
    // A result built without values counts as an error, so one that was never filled cannot pass
    // for success.
    EXPECT_TRUE(Found().HasError());
}

TEST_F(Teams, AStartWithoutANetworkNeedsNoOther)
{
    PrepareCleared(30);
    Command::Run({"offline"});
    Play([]
    {
        // Start cannot be used here, as it would wait for data that cannot come while offline. The
        // lobby has to open without it.
        WaitForLobby();
        Wait(20);
        EXPECT_FALSE(Mine().IsMyDataKnown());
        Command::Run({"online"});
        // No new start and no request by hand: once the network is there, the data must arrive by
        // itself.
        WaitUntil([] { return Mine().IsMyDataKnown(); });
        EXPECT_TRUE(Await(Mine().ManuallyConnectSocketAsync()));
    });
}

TEST_F(Teams, ATeamThatDoesNotAnswerIsNotTakenForNone)
{
    PrepareCleared(30);
    Play([]
    {
        Start();
        Found();
    });
    Play([]
    {
        // Spoiled before the lobby opens, so that even the first read fails, and each one after it
        // until Mend.
        Servers::Spoil("/band/teams/read", Trouble::Fail, Servers::Always);
        WaitForLobby();
        // Waits until the read was really asked for; otherwise the data could be unknown just
        // because nobody had tried yet.
        WaitUntil([] { return !Servers::Requests("/band/teams/read").empty(); });
        Wait(1);
        EXPECT_FALSE(Mine().IsMyDataKnown());
        Servers::Mend();
        EXPECT_TRUE(Await(Mine().UpdateMyInfoAsync()));
        EXPECT_TRUE(Mine().HasTeam());
    });
}

TEST_F(Teams, APlayersNameIsHisOwnAndChangesOnce)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        const auto enter = [](const char* name)
        {
            Node& popup = WaitFor("InputNamePopup");
            popup.GetBelow<InputField>()->SetValue(name);
            Tap("InputNamePopup/Ok");
        };
        // The task is kept and awaited only after the popup is filled in; awaiting it here would
        // wait for input that comes afterwards.
        const Task<bool> changed = BandMediator::TryChangeName();
        enter(" Anna Bell ");
        EXPECT_TRUE(Await(changed));
        // Blanks at both ends are cut off, and the one inside stays.
        EXPECT_EQ(Mine().MyData().Name, "Anna Bell");
        EXPECT_FALSE(Await(BandMediator::TryChangeName()));

        using Result = InputNamePopup::ValidateResult;
        // Length is judged after trimming: "ab " has two characters left and is too short, while
        // "A b" has three and passes. Case does not hide a bad word, but "Essex" and "Class 3"
        // pass although shorter words are inside them.
        const std::pair<const char*, Result> names[] = {
            {"A b", Result::OK},          {"ab ", Result::TooShort}, {"Essex", Result::OK},          {"Class 3", Result::OK},
            {"oh shit", Result::BadWord}, {"SHIT", Result::BadWord}, {"이 씨발놈", Result::BadWord}, {"ㄱ Anna", Result::BadWord}};
        for (const auto& [name, result] : names) EXPECT_EQ(InputNamePopup::ValidateName(name), result) << name;
    });
}

TEST_F(Teams, AMembersTeamIsHisThoughTheFirstAnswersFailed)
{
    PrepareCleared(30);
    const std::string team = Play([]
    {
        Start("Ann");
        Found();
        return Mine().TeamData().UId;
    });
    // Starts a session in which the band requests fail, and leaves them failing. The caller
    // decides when to mend, so it can act first on a phone that could not load its team.
    const auto startInVain = []
    {
        Command::Run({"fail", "band"});
        WaitForLobby();
        WaitUntil([] { return Mine().IsTeamDBValid(); });
    };
    Play([&]
    {
        startInVain();
        EXPECT_EQ(Await(Mine().ChangeNameAsync("Anna")).error, DBErrorCode::UnknownError);
        Command::Run({"mend"});
        EXPECT_EQ(Await(Mine().ChangeNameAsync("Anna")).error, DBErrorCode::None);
        // She is the team's only member, so the first entry is hers. The name must change there as
        // well as in her own data, although the team was not loaded at the start.
        EXPECT_EQ(Mine().TeamData().Members.begin()->second.UserName, "Anna") << "as the chat calls him";
        Await(Mine().UpdateMyInfoAsync());
        EXPECT_EQ(Mine().MyData().Name, "Anna");
    });
    Play([&]
    {
        startInVain();
        Command::Run({"mend"});
        TeamInfoPopup::OpenPopup(team, "ByLeaderboard").Start();
        // Leave is the button for one's own team, so its appearance shows that the phone has found
        // out about the membership after the failed start.
        WaitFor("TeamInfoPopup/Leave");
    });
}

TEST_F(Teams, NoticesInThePlayersLanguageWithNamesAsTyped)
{
    Command::Run({"language", "es"});
    Play([]
    {
        WaitForPage();
        // Known English notices are recognised, and the names are lifted out and put into the
        // Spanish sentence, even in another order. A name with a tag goes through AsWritten to
        // show as typed. A notice without a name, or ordinary text, comes back unchanged.
        const std::pair<const char*, std::string> cases[] = {
            {"Ann was accepted to the team by Bob!", "¡Bob ha aceptado a Ann en el equipo!"},
            {"<b>Ann has left the team!", fmt::format("¡{} ha dejado el equipo!", AsWritten("<b>Ann"))},
            {"Team leader left the team!", "¡Quien lideraba el equipo se ha ido!"},
            {" has left the team!", " has left the team!"},
            {"Hello", "Hello"}};
        for (const auto& [stored, shown] : cases) EXPECT_EQ(TeamTexts::TranslateSystemMessage(stored), shown);

        // Built from local midnight so that the day changes between the two cases: 00:00 today
        // shows the clock, and one minute earlier already counts as a day ago.
        const DateTime now = DateTime::UtcNow().ToLocalTime(), midnight = now.Date();
        EXPECT_EQ(ChatMessageElement::TimeStamp(midnight), "00:00");
        EXPECT_EQ(ChatMessageElement::TimeStamp(midnight - TimeSpan::FromMinutes(1)), "hace 1 d");

        using enum TimerFormat;
        // The spans are days, hours, minutes and seconds. Default shows days only if there are
        // some, Event drops what is below the hours, and Heart leaves out days and empty hours, so
        // 1 day and 30 minutes gives "30:00". Reward keeps the two largest units, except that
        // exactly 3 days is written out; the blank at the end of "2d 5h " belongs to the expected
        // text.
        const std::tuple<TimeSpan, TimerFormat, std::string> times[] = {
            {{1, 5, 3, 9}, Default, "1D 05:03:09"}, {{0, 0, 3, 9}, Default, "00:03:09"}, {{1, 5, 3, 9}, Event, "1D 05h"},
            {{0, 0, 3, 9}, Bundle, "00:03:09"},     {{1, 0, 30, 0}, Heart, "30:00"},     {{0, 5, 3, 9}, Heart, "05:03:09"},
            {{3, 0, 0, 0}, Reward, "3 días"},       {{2, 5, 30, 0}, Reward, "2d 5h "},   {{0, 5, 7, 0}, Reward, "5h 07min"}};
        for (const auto& [left, format, words] : times) EXPECT_EQ(TeamTimerType::Words(left, format), words);
    });
}

}
