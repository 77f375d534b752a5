/*
 * Plays cloud saving with two phones and one identity: signing in, the question which save to
 * keep, uploads, and what is left when a request, the network or the process breaks off. Each
 * script is one run of the game; the phone's store and the servers outlast it, so the next run
 * starts from what the last one left. A fault is set up with Servers::Spoil before the request it
 * should hit, and Release lets stalled replies go. Outcomes are mostly compared as cleared level
 * and coins, such as "30/500", once for Device() and once for Cloud().
 */
#include "engine/input/Input.h"
#include "game/cloud_save/DeviceKeys.h"
#include "game/cloud_save/SyncDataConverter.h"
#include "game/cloud_save/SyncPopups.h"
#include "game/data/SavedNumbers.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/PopupUtility.h"
#include "platform/band/Band.h"
#include "platform/cloud_save/LustraneExtern.h"
#include "platform/common_db/CommonDBPrefs.h"
#include "platform/store/Wallet.h"
#include "platform/user_record/BrindleHelper.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/phone/NotificationTray.h"
#include "tests/game/cloud_save/CloudSaves.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using namespace Q7NPlatform::Lustrane;
using Q7NModule::Core::IsScreenLocked, Q7NPlatform::Band::Band, Q7NPlatform::CommonDB::CommonDBPrefs, Q7NPlatform::Store::Wallet;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble;
using testing::AnyOf, testing::HasSubstr;

namespace
{

TEST_F(CloudSave, TwoPhonesWithOneIdentity)
{
    PreparePhone("A", 30, 500);
    // This game runs up to Yield() and stays open while phone B plays. GoOn() further down resumes
    // it after B has taken over the identity. The script captures by reference, so what it uses
    // must outlive the process.
    GameProcess a = PlayMeanwhile([&]
    {
        WaitForLobby();
        // Hearts, spin, icon and name are changed before the sign-in so that they travel with it.
        // Phone B must show these same values once it has taken the server's save.
        HeartSystemHelper::UseHeart(2);
        DailySpinHelper::Manager().OnSpin({});
        CommonDBPrefs::SetInt("UserProfileIcon", 4);
        CommonDBPrefs::Save();
        Band::SetMyUserName("Ann");
        SignInByHand();
        Tap("LoginSuccessPopup/Ok");
        WaitUntilGone("SettingPopup");
        Wait(1);
        WaitForLobby();
        Step(5);
        EXPECT_EQ(Cloud(), "30/500");
        EXPECT_FALSE(WasLogged("HIGHEST_CLEARED_LEVEL")) << "the save is in the log";
        Yield();

        std::vector<UploadFailReason> refusals;
        // The listener writes into a local vector, so it is cleared before that vector goes out of
        // scope. The one refusal expected is SessionExpired, because B is now the device that may
        // upload, and B's level 31 stays in the cloud.
        LustraneHelper::OnFailUploadData.Add([&](UploadFailReason reason) { refusals.push_back(reason); });
        Upload();
        LustraneHelper::OnFailUploadData.Clear();
        EXPECT_THAT(refusals, testing::ElementsAre(UploadFailReason::SessionExpired));
        EXPECT_EQ(CloudRecord()->levelIndex, 31);
    });

    PreparePhone("B", 3, 100);
    Play([&]
    {
        SignInByHand();
        // The popup shows the level to be played, one above the highest cleared: 30 cleared reads
        // "Lv.31" and this phone's 3 reads "Lv.4".
        EXPECT_THAT(TextOf("SyncInProgressPopup/Server"), HasSubstr("|Lv.31|500|0|Last saved : 20"));
        EXPECT_THAT(TextOf("SyncInProgressPopup/Client"), HasSubstr("|Lv.4|100|0|Last saved : -")) << "this phone has never synced";
        Tap("SyncInProgressPopup/UseClient");
        WaitFor("SyncConfirmPopup/Client");
        // Refusing the confirmation leads back to the question with nothing decided, so the other
        // side can still be chosen.
        Tap("SyncConfirmPopup/Refuse");
        Choose("UseServer");
        WaitFor("LoginSuccessPopup");
        Wait(1);
        EXPECT_TRUE(IsShown("SettingPopup/SignOut")) << "the lobby was drawn anew too soon";
        Tap("LoginSuccessPopup/Ok");
        WaitUntilGone("SettingPopup");
        Wait(1);
        WaitForLobby();
        Shoot("cloud_taken");

        EXPECT_EQ(TextOf("Start/Play"), "Level 31");
        EXPECT_EQ(Wallet::GetItemCount("coin"), 500);
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 3);
        EXPECT_TRUE(DailySpinHelper::UserData().usedTodayFreeSpin);
        EXPECT_EQ(LevelEpisodeData::LastGainedMilestoneLevel(), 30);
        EXPECT_EQ(CommonDBPrefs::GetInt("UserProfileIcon", -1), 4);
        EXPECT_EQ(Band::MyUserName(), "Ann");

        EnterLevel(31);
        WinLevel();
        WaitUntil([] { return CloudRecord()->levelIndex == 31; });
    });

    UsePhone("A");
    a.GoOn();
    ASSERT_TRUE(a.HasEnded());
    Play([]
    {
        // The stamp is taken while the question is open. Neither an upload behind the popup nor
        // one from a level after closing it may change the stamp, for the player has not yet said
        // which save is to win.
        const std::string stamp = CloudColumn("stamp");
        EXPECT_THAT(TextOf("SyncInProgressPopup/Server"), HasSubstr("Lv.32"));
        Wait(2);
        Upload();
        Tap("SyncInProgressPopup/Close");
        WaitForLobby();
        EnterLevel(31);
        Upload();
        EXPECT_EQ(CloudColumn("stamp"), stamp);
        EXPECT_EQ(Device(), "30/500");
    });
}

TEST_F(CloudSave, APhoneWhoseIdentityHasMovedIsAskedAtItsStartAmongTheLobbysPopups)
{
    PrepareBothPhones();
    // Signing in with B's own save moves the identity to B's account. The script hands back that
    // account's id, by which phone A is later seen to have changed over.
    const std::string b = PlayAndKill([] { return SignIn("UseClient"), Step(), TalvorHelper::UserId(); });
    UsePhone("A");
    OweDailyRewards();
    PassDays(1);
    Play([&]
    {
        // Holds back the answer until the daily reward popup is open, so the question has to find
        // its place among popups that are already there. The reward must still be collectable
        // after the account has changed.
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Stall);
        WaitFor("NewDailyRewardPopup");
        Wait(3);
        Servers::Release();
        WaitUntil([] { return CanTap("SyncInProgressPopup/UseServer"); });
        Shoot("cloud_asked_at_the_start");
        Choose("UseServer");
        WaitUntil([&] { return TalvorHelper::UserId() == b; });
        Tap("NewDailyRewardPopup/Egg1");
        Tap("NewDailyRewardPopup/Close");
        WaitUntil([] { return TextOf("Start/Play") == "Level 4" && CanTap("Start/Play"); });
        EXPECT_EQ(Device() + " " + Cloud(), "3/100 3/100");
    });
}

TEST_F(CloudSave, WhoEntersALevelBeforeHeCanBeAskedStaysSignedInAndIsAskedAfterIt)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A");
    Play([]
    {
        WaitForTheCloudInTheLobby();
        EnterLevel(31);
        // The replies are let go only once the player is in a level, where the question can't be
        // put. He must not be signed out for that; the question waits for the next lobby.
        Servers::Release();
        WaitUntil(TalvorHelper::IsInitFinished);
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
        EXPECT_TRUE(WasLogged("ResolveDuplicateLoginResult IsReadyToResolve is null"));
        GoToLobby();
        Choose("UseServer");
        WaitUntil([] { return Device() == "3/100"; });
    });
}

TEST_F(CloudSave, WhoSignsOutBeforeHeCanBeAskedIsLeftInPeace)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A");
    Play([]
    {
        WaitForTheCloudInTheLobby();
        Await(TalvorHelper::SocialLogout());
        Servers::Release();
        // Waits for either ending, so that a question shown by mistake fails at the line below
        // instead of running into a timeout.
        WaitUntil([] { return TalvorHelper::IsInitFinished() || IsShown("SyncInProgressPopup"); });
        EXPECT_FALSE(IsShown("SyncInProgressPopup"));
    });
}

TEST_F(CloudSave, WhoSignsOutWhileHisChoiceIsOnItsWayKeepsThisPhonesSave)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A");
    Play([]
    {
        WaitFor("SyncInProgressPopup");
        Servers::Spoil("/cloud/UpdateDeviceId", Trouble::Stall);
        Choose("UseServer");
        // The choice must already be on its way when he signs out, so the script waits until the
        // server has the request. The late reply then may not put the server's save on this phone.
        WaitUntil([] { return !Servers::Requests("/cloud/UpdateDeviceId").empty(); });
        Await(TalvorHelper::SocialLogout());
        Servers::Release();
        WaitUntil(TalvorHelper::IsInitFinished);
        EXPECT_EQ(Device(), "30/500");
    });
}

TEST_F(CloudSave, WhatHisOtherPhoneSavesWhileHeIsAskedIsNotOverwrittenUnseen)
{
    PrepareBothPhones();
    Play([]
    {
        WaitForLobby();
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap("SheetChoice0");
        WaitFor("SyncInProgressPopup");
        // The cloud changes from 30/500 to 31/520 while the popup still shows the older copy.
        // Choosing the server has to bring what is there now, not what was on display.
        PutIntoCloud(Record(31, 520));
        Choose("UseServer");
        EXPECT_EQ(Await(signingIn), Outcome::Success);
        EXPECT_EQ(Device(), "31/520");
    });
}

TEST_F(CloudSave, WhoComesBackToALevelPlaysItUnhinderedAndIsAskedInTheLobby)
{
    PreparePhone("A", 30, 500);
    PlayAndKill([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        WaitForLobby();
        EnterLevel(31);
        MakeMove();
        WaitForTurn();
        Step();
        // Comes after the move and its step, as the last act before the kill, so that no upload of
        // this run replaces the foreign record. The next start then finds a conflict while it
        // resumes the level.
        PutIntoCloud(Record(3, 100));
    });
    Play([]
    {
        int lockedFrames = 0;
        // Adds one for each frame in which the screen is locked. The callback refers to a local
        // variable, so it is taken off again before the script goes on.
        AfterEachFrame([&] { lockedFrames += IsScreenLocked(); });
        WaitForTurn();
        WaitUntil(LustraneHelper::HasOpenConflict);
        Wait(1);
        EXPECT_LT(lockedFrames, 600) << "his level stood still until the sync gave up";
        AfterEachFrame({});

        GoToLobby();
        Choose("UseServer");
        WaitUntil([] { return TextOf("Start/Play") == "Level 4"; });
        EXPECT_EQ(Device() + " " + Cloud(), "3/100 3/100");
    });
}

TEST_F(CloudSave, WhoClosesTheQuestionWhileHeSignsInIsSignedOutAgain)
{
    PrepareBothPhones();
    Play([]
    {
        SignInByHand();
        // During a sign-in by hand, closing the question undoes the sign-in. The upload that
        // follows is a guest's and changes nothing in the cloud, and the next run can sign in
        // again as if nothing had been tried.
        Tap("SyncInProgressPopup/Close");
        EXPECT_THAT(TextOf("MessageBoxAnim"), HasSubstr("signed out again"));
        Wait(0.5);
        Shoot("cloud_signed_out_again");
        WaitUntilGone("SaveYourProgressPopup");
        Wait(1);
        EXPECT_TRUE(IsShown("SettingPopup/SignIn"));
        EXPECT_FALSE(IsShown("LoginSuccessPopup") || IsShown("TryAgainPopup"));
        Upload();
        EXPECT_EQ(Device() + " " + Cloud(), "3/100 30/500");
    });
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
    });
}

TEST_F(CloudSave, WhoClosesTheQuestionAtAStartStaysSignedInAndIsAskedAtTheNext)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A"); // whose identity has moved
    // Here closing the question leaves him signed in, unlike in a sign-in by hand. Uploads are
    // held back meanwhile, so both sides keep their saves, and two starts in a row show that the
    // question returns until it is answered.
    for (int start = 0; start < 2; ++start)
        PlayAndKill([]
        {
            Tap("SyncInProgressPopup/Close");
            EXPECT_THAT(TextOf("MessageBoxAnim"), HasSubstr("Until you choose"));
            Wait(0.5);
            Shoot("cloud_not_chosen");
            WaitUntil([] { return !IsScreenLocked(); });
            EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
            Upload();
            EXPECT_EQ(Device() + " " + Cloud(), "30/500 3/100");
        });
    PlayAndKill([]
    {
        Choose("UseServer");
        WaitUntil([] { return Device() == "3/100"; });
    });
}

TEST_F(CloudSave, WhoWinsLevelsOnTwoOpenPhonesIsAskedInTheNextLobbyOfTheSecond)
{
    PreparePhone("A", 30, 500);
    GameProcess a = PlayMeanwhile([]
    {
        EXPECT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        WaitForLobby();
        EnterLevel(31);
        // Phone A stops here inside level 31, while B uploads 32 cleared levels. A then wins with
        // 31, so the question reads "Lv.33" against "Lv.32". It must not cover the clear popup and
        // waits for the lobby.
        Yield();
        WinLevel();
        WaitFor("ClearPopup");
        EXPECT_FALSE(IsShown("SyncInProgressPopup"));
        GoToLobby();
        EXPECT_THAT(TextOf("SyncInProgressPopup/Server"), HasSubstr("|Lv.33|"));
        EXPECT_THAT(TextOf("SyncInProgressPopup/Client"), HasSubstr("|Lv.32|"));
        Choose("UseServer");
        WaitUntil([] { return PlayerInfo::HighestClearedLevelIndex() == 32; });
    });
    PreparePhone("B", 3, 100);
    PlayAndKill([]
    {
        EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
        Wait(1);
        PlayerInfo::SetHighestClear(32);
        Upload();
    });
    UsePhone("A");
    while (!a.HasEnded()) a.GoOn();
}

TEST_F(CloudSave, WhoseLineBreaksIsAskedWhenThereIsOneAgain)
{
    PreparePhone("B", 3, 100);
    PlayAndKill([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        PutIntoCloud(Record(30, 500));
    });
    for (const char* path : {"/cloud/LoadDataIfNotEqual", "/cloud/UpdateDeviceId"})
        PlayAndKill([path]
        {
            SCOPED_TRACE(path);
            // Drops two requests to the path, so that the start gives up without asking. Going
            // offline and online again must then bring the question without a restart, whichever
            // of the two requests was lost.
            Servers::Spoil(path, Trouble::Drop, 2);
            WaitForLobby();
            Wait(5);
            EXPECT_FALSE(IsShown("SyncInProgressPopup"));
            Command::Run({"offline"});
            Wait(2);
            Command::Run({"online"});
            WaitFor("SyncInProgressPopup");
        });
}

TEST_F(CloudSave, WhomTheServiceLeavesWithoutAWordAboutHisIdentityIsLeftInPeace)
{
    PreparePhone("A", 3, 100);
    PlayAndKill([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Step();
    });
    Play([]
    {
        // Nine drops are ready, but just one request may be made, even after a level and a return
        // to the lobby. A lost answer about the identity is no reason to sign him out or to try
        // again behind his back.
        Servers::Spoil("/account/social/GetSocialId", Trouble::Drop, 9);
        WaitForLobby();
        WaitUntil(TalvorHelper::IsInitFinished);
        EnterLevel(4);
        GoToLobby();
        Wait(2);
        EXPECT_EQ(Servers::Requests("/account/social/GetSocialId").size(), 1) << "he has signed in again behind a lock";
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
    });
}

TEST_F(CloudSave, BoostersAreNotThrownAwayUnaskedAndLivesComeBackAnyway)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        const auto putWith = [](std::string_view item)
        {
            std::string record = Record(3, 100);
            // The wallet is a JSON text inside the JSON record, so its quotes carry backslashes.
            // The entry goes in before the bracket that closes the list: [\"coin\",100] becomes
            // [\"coin\",100,\"hammer\",2].
            PutIntoCloud(record.insert(record.find("]\"", record.find("walletData")), fmt::format(R"(,\"{}\",2)", item)));
        };
        putWith("heart");
        // Two records that differ in hearts alone are settled without a question, so the choice
        // named here is not needed. Hammers are not given up like that: the second sync asks and
        // shows the 2 as the third number.
        EXPECT_EQ(SyncAgain("nothing"), SyncResult::Success);
        putWith("hammer");
        const Task<SyncOutcome> sync = LustraneHelper::Sync();
        EXPECT_THAT(TextOf("SyncInProgressPopup/Server"), HasSubstr("|Lv.4|100|2|"));
        Choose("UseServer");
        Await(sync);
        EXPECT_EQ(Wallet::GetItemCount("hammer"), 2);
    });
}

TEST_F(CloudSave, WhoseLineBreaksAfterHisChoiceStaysSignedIn)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A"); // whose identity has moved
    PlayAndKill([]
    {
        WaitFor("SyncInProgressPopup");
        // Set up after the question has appeared, so it hits the load that follows the choice and
        // not the one that led to the question.
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Sandbox::Reply::Failure("Busy"));
        Choose("UseServer");
        WaitUntil(TalvorHelper::IsInitFinished);
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
    });
    Play([]
    {
        WaitFor("SyncInProgressPopup");
        Servers::Spoil("/cloud/UpdateDeviceId", Trouble::Drop);
        Choose("UseServer");
        WaitUntil(TalvorHelper::IsInitFinished);
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
        EXPECT_EQ(Device(), "30/500");
        // The break and return of the network make the game take up the unfinished sync. As the
        // server's save never arrived, the question is put again, and this time the choice is
        // carried out.
        Command::Run({"offline"});
        Wait(2);
        Command::Run({"online"});
        Choose("UseServer");
        WaitUntil([] { return Device() == "3/100"; });
    });
}

TEST_F(CloudSave, WhoseLineBreaksAfterHeHasKeptThisPhonesSaveStaysSignedIn)
{
    PrepareBothPhones();
    PlayAndKill([] { SignIn("UseClient"), Step(); });
    UsePhone("A"); // whose identity has moved
    Play([]
    {
        WaitFor("SyncInProgressPopup");
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Drop);
        // His choice was this phone's save, and only the request after it was lost. Once the
        // network is back the upload may replace 3/100 with 30/500, and no second answer is
        // needed.
        Choose("UseClient");
        WaitUntil(TalvorHelper::IsInitFinished);
        Wait(2);
        EXPECT_TRUE(TalvorHelper::IsSocialLoggedIn());
        EXPECT_EQ(Device(), "30/500");
        Command::Run({"offline"});
        Wait(2);
        Command::Run({"online"});
        Wait(2);
        Upload();
        EXPECT_EQ(Cloud(), "30/500");
    });
}

TEST_F(CloudSave, WhatCouldNotBeSentGoesWithTheNextLine)
{
    PreparePhone("A", 30, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        Command::Run({"offline"});
        Wait(2);
        PlayerInfo::SetHighestClear(31);
        Upload();
        // Nothing calls Upload again after this: the return of the network alone has to send the
        // level that could not go out before.
        Command::Run({"online"});
        Wait(2);
        EXPECT_EQ(Cloud(), "31/500");
    });
}

TEST_F(CloudSave, AChoiceThatIsBeingConfirmedCannotBeTakenFromThePlayer)
{
    PreparePhone("A", 3, 100);
    PlayAndKill([]
    {
        using namespace DataSync;
        WaitForLobby();
        // Both sides hold the same data, as only the order of the clicks matters here. The
        // handlers are called directly because the confirmation would cover the other button. The
        // first click counts: neither the second one nor Unselect may change what is being
        // confirmed.
        const auto selector = New<ConflictDataSelector>(SyncDataConverter::CurrentData(), SyncDataConverter::CurrentData());
        const Task<bool> asked = ::PopupUtility::ShowAsync<SyncInProgressPopup>(selector);
        WaitUntil([] { return CanTap("SyncInProgressPopup/UseServer"); });
        auto& popup = *Find("SyncInProgressPopup")->Get<SyncInProgressPopup>();
        popup.OnClickUseServerData();
        popup.OnClickUseClientData(); // by a second finger
        selector->Unselect(); // whoever asked has given up
        Tap("SyncConfirmPopup/Confirm");
        WaitUntil([&] { return asked.IsDone(); });
        EXPECT_EQ(selector->ConflictResult(), ResolveDataConflictResult::SelectServer);
    });
}

TEST_F(CloudSave, ASignInThatIsCutAtAnyRequestLeavesBothSidesWhole)
{
    const std::string other = PrepareBothPhones();
    Play([&]
    {
        WaitForLobby();
        const std::string own = TalvorHelper::UserId();
        // Four requests times three troubles make twelve broken sign-ins. After each one the phone
        // has its own save, its own account, no time stamp and no lock, and the cloud still has
        // 30/500.
        for (const char* path : {"/account/social/GetSocialId", "/account/Login", "/cloud/LoadDataIfNotEqual", "/cloud/UpdateDeviceId"})
            for (const Trouble trouble : {Trouble::Drop, Trouble::LoseReply, Trouble::CutOff})
            {
                SCOPED_TRACE(path);
                Servers::Spoil(path, trouble);
                EXPECT_EQ(SignIn("UseServer"), Outcome::Fail);
                Upload();
                EXPECT_EQ(Device() + " " + Cloud(), "3/100 30/500");
                EXPECT_EQ(TalvorHelper::UserId(), own);
                EXPECT_FALSE(Store::Main().HasKey("LUSTRANE_LAST_UPDATED_AT") || IsScreenLocked());
            }

        // The identity moves before the data does; the other account keeps its save.
        const std::tuple<const char*, Trouble, const char*> keepingItsOwn[] = {
            {"/account/social/LinkSocialId", Trouble::Drop, "30/500"},
            {"/account/social/LinkSocialId", Trouble::LoseReply, "none"},
            {"/cloud/ReplaceDataIfNotEqual", Trouble::Drop, "none"},
            {"/cloud/ReplaceDataIfNotEqual", Trouble::LoseReply, "3/100"}};
        // A dropped request does not reach the service, while one that loses its reply has been
        // carried out. So a lost reply to the link leaves the moved identity with "none", and a
        // lost reply to the replacement leaves 3/100 already in the cloud.
        for (const auto& [path, trouble, cloud] : keepingItsOwn)
        {
            // Gives the identity back to the other account, since the round before may have moved
            // it. Without this the later rounds would find nothing to link.
            Database::Run("UPDATE identities SET user = ?", {other});
            Servers::Spoil(path, trouble);
            EXPECT_EQ(SignIn("UseClient"), Outcome::Fail) << path;
            EXPECT_EQ(Device() + " " + Cloud(), std::string("3/100 ") + cloud) << path;
        }
        EXPECT_EQ(SignIn(), Outcome::Success) << "with equal level and coins nobody is asked";
    });
}

TEST_F(CloudSave, AfterASyncThatIsCutUploadsGoOnButReplaceNothingUnseen)
{
    PreparePhone("B", 3, 100);
    PlayAndKill([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        const std::string stamp = CloudColumn("stamp");
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Drop);
        EXPECT_EQ(SyncAgain(), SyncResult::Fail);
        // The copies are still equal, so a failed sync does not stop uploads: a changed stamp
        // shows that this one went through. The cuts below are made with a different record in the
        // cloud, and there the same upload must replace nothing.
        Upload();
        EXPECT_NE(CloudColumn("stamp"), stamp);

        PutIntoCloud(Record(30, 500));
        const std::pair<const char*, Trouble> cuts[] = {{"/cloud/LoadDataIfNotEqual", Trouble::Drop},
                                                        {"/cloud/LoadDataIfNotEqual", Trouble::Stall},
                                                        {"/cloud/UpdateDeviceId", Trouble::Drop},
                                                        {"/cloud/UpdateDeviceId", Trouble::LoseReply}};
        for (const auto& [path, trouble] : cuts)
        {
            Servers::Spoil(path, trouble);
            EXPECT_EQ(SyncAgain("UseClient"), SyncResult::Fail) << path;
            Upload();
            EXPECT_EQ(Device() + " " + Cloud(), "3/100 30/500") << path;
            EXPECT_FALSE(IsScreenLocked());
        }
    });
    Play([]
    {
        // The next start fails at its first load, so this run has not seen the difference itself.
        // It must still not replace the 30/500.
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Drop);
        WaitUntil(LustraneHelper::IsSyncInitialized);
        Upload();
        EXPECT_EQ(Cloud(), "30/500") << "the service takes this phone's uploads by now";
    });
}

TEST_F(CloudSave, AChoiceHoldsThoughTheLineFailsAndOneThatWasNotConfirmedIsNone)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        PutIntoCloud(Record(30, 500));
        Servers::Spoil("/cloud/ReplaceDataIfNotEqual", Trouble::Drop);
        EXPECT_EQ(SyncAgain("UseClient"), SyncResult::Fail);
        EXPECT_EQ(Cloud(), "30/500");
        // The choice was made and confirmed before the request was lost, so an ordinary upload may
        // now carry it out, without asking again.
        Upload();
        EXPECT_EQ(Cloud(), "3/100");

        PutIntoCloud(Record(30, 500));
        const Task<SyncOutcome> sync = LustraneHelper::Sync();
        Tap("SyncInProgressPopup/UseServer");
        WaitUntil([] { return CanTap("SyncConfirmPopup/Confirm"); });
        // Takes the popups away between the choice and its confirmation. That counts as no choice:
        // the sync ends with the default outcome and the later one asks again.
        PopupUtility::CloseAll();
        EXPECT_EQ(Await(sync), SyncOutcome());

        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        EXPECT_EQ(Device(), "30/500");
        Step(5); // what has come along goes into the cloud
        // Clears the list so that only the last sync is judged. The steps before it let the upload
        // that follows the taken save go out first; otherwise the copies would still differ.
        Servers::ForgetRequests();
        EXPECT_EQ(SyncAgain(), SyncResult::Success);
        EXPECT_TRUE(Servers::Requests("/cloud/UpdateDeviceId").empty()) << "the copies are equal";
    });
}

TEST_F(CloudSave, ARecordHasTheSeasonsNumbersThoughNobodyHasAskedForThem)
{
    PreparePhone("B", 3, 100);
    // The keys end in a season's index. For the season pass both the started season 20 and the one
    // before it, 19, have to be in the record; for the other, season 3.
    const std::vector<const char*> numbers{"ZurIvoreMission_3", "SeasonPassMissionCount_19", "SeasonPassMissionCount_20"};
    Prepare([&]
    {
        Store::Main().SetInt("ZurIvore_LastStartedSeasonIndex", 3);
        Store::Main().SetInt("SeasonPass_LastStartedSeasonIndex", 20);
        for (const char* number : numbers) Store::Main().SetInt(number, 5);
    });
    PlayAndKill([&]
    {
        WaitUntil(Wallet::IsValid);
        const std::string record = DataSync::SyncDataConverter::CurrentData()->ToJsonStr();
        for (const char* number : numbers) EXPECT_THAT(record, HasSubstr(number));
    });
}

TEST_F(CloudSave, AListOfNumbersTravelsOneByOne)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        SavedNumbers apples("APPLES", 0, 9);
        WaitForLobby();
        apples = {7, 5, 3};
        // The list shrinks from three numbers to two. A record holds the count and one entry for
        // each number, so APPLES_2 must drop out of it, while on the phone that key is left at 0.
        apples = {4, 2};
        const std::string record = DataSync::SyncDataConverter::CurrentData()->ToJsonStr();
        for (const char* const entry :
             {R"("key":"APPLES_Count","value":2)", R"("key":"APPLES_0","value":4)", R"("key":"APPLES_1","value":2)"})
            EXPECT_THAT(record, HasSubstr(entry));
        EXPECT_THAT(record, testing::Not(HasSubstr("APPLES_2"))) << "it is none of them any more";
        EXPECT_EQ(PlayerPrefsHelper::GetInt("APPLES_2", -1), 0);

        apples = {};
        DataSyncMediator::LoadFromSyncData(*SyncDataContainer::FromJsonStr(R"({"playerPrefsData":[
            {"type":0,"key":"APPLES_Count","value":2},{"type":0,"key":"APPLES_0","value":6},{"type":0,"key":"APPLES_1","value":700}]})"));
        // Loading works on the live list, and each number is kept within the limits given above, 0
        // to 9: 700 becomes 9.
        EXPECT_EQ(apples(), (std::vector{6, 9}));
    });
}

TEST_F(CloudSave, AGuestsBasketDoesNotPayIntoTheAccountThatHeSignsInTo)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        // Three kinds of value: one in the cloud, one in the cloud limited to 0 to 4, and one that
        // stays on the phone. They behave differently when a record is loaded.
        SavedValue<int> basket{"APPLES", InCloud}, tier{"APPLE_TIER", InCloud, 0, Within<0, 4>}, pending{"APPLES_TO_COME", OnPhone};
        WaitForLobby();
        basket = 19;
        pending = 2;
        EXPECT_THAT(DataSync::SyncDataConverter::CurrentData()->ToJsonStr(), HasSubstr(R"("key":"APPLES","value":19)"));

        DataSyncMediator::LoadFromSyncData(*SyncDataContainer::FromJsonStr(R"({"playerPrefsData":[]})"));
        EXPECT_EQ(basket(), 19) << "that record is of a player who has not begun";
        // This record has an entry, so it belongs to a player who has begun. What it lacks goes
        // back to its default: the basket falls from 19 to 0. The tier is cut from 700 to 4, and
        // the value kept on the phone is not touched.
        DataSyncMediator::LoadFromSyncData(
            *SyncDataContainer::FromJsonStr(R"({"playerPrefsData":[{"type":0,"key":"APPLE_TIER","value":700}]})"));
        EXPECT_EQ(basket(), 0);
        EXPECT_EQ(tier(), 4);
        EXPECT_EQ(pending(), 2);
    });
}

TEST(SavedValues, HaveAKeyOfTheirOwnThatTheCloudMayWrite)
{
    std::set<std::string> keys;
    for (const SavedKey* saved : SavedKey::All())
    {
        // Two values under one key would overwrite each other. A value meant for the cloud must
        // not use a key reserved for the device either, because such keys are left out of the
        // record.
        EXPECT_TRUE(keys.insert(saved->Key).second) << saved->Key << " is declared twice";
        EXPECT_FALSE(saved->Where == InCloud && DataSync::IsDeviceKey(saved->Key)) << saved->Key << " would stay on this phone";
    }
    EXPECT_FALSE(keys.empty());
}

TEST_F(CloudSave, AKillWhileTheCloudsDataIsTakenLeavesOneWholePlayer)
{
    const std::string other = PrepareBothPhones();
    // Takes the script to be cut short and the check of what a new start finds. The count must
    // exceed 4, so that the kills really met different stages of the sign-in.
    const int states = KillAtAnyFrame([] { EXPECT_EQ(SignIn("UseServer"), Outcome::Success), Step(3); }, [&]
    {
        // The account decides which player this has to be. Level, coins, rewards, time stamp and
        // sign-in must all agree with it; a mixture, such as the other's account with 3/100, is
        // the failure looked for here.
        const bool hasMoved = TalvorHelper::UserId() == other;
        EXPECT_EQ(Device(), hasMoved ? "30/500" : "3/100");
        EXPECT_EQ(LevelEpisodeData::LastGainedRewardLevel(), hasMoved ? 30 : 3);
        EXPECT_EQ(Store::Main().HasKey("LUSTRANE_LAST_UPDATED_AT"), hasMoved);
        EXPECT_EQ(TalvorHelper::IsSocialLoggedIn(), hasMoved);
        EXPECT_EQ(Cloud(), "30/500");
    });
    EXPECT_GT(states, 4);
}

TEST_F(CloudSave, AKillWhileTheDevicesDataIsKeptLeavesOneWholePlayer)
{
    const std::string other = PrepareBothPhones();
    KillAtAnyFrame([] { EXPECT_EQ(SignIn("UseClient"), Outcome::Success), Step(3); }, [&]
    {
        EXPECT_NE(TalvorHelper::UserId(), other);
        EXPECT_EQ(Device(), "3/100");
        const bool isSignedIn = TalvorHelper::IsSocialLoggedIn();
        // A start that finds him signed in may still have the replacement to finish, so the cloud
        // is read only after the sync.
        if (isSignedIn) WaitUntil(LustraneHelper::IsSyncInitialized);
        // Not signed in, the cloud has either the old save or, once the identity has moved ahead
        // of the data, none. The doubled "3/100" gives both branches of the conditional the same
        // matcher type.
        EXPECT_THAT(Cloud(), isSignedIn ? AnyOf("3/100", "3/100") : AnyOf("30/500", "none"));
    });
}

TEST_F(CloudSave, ADamagedRecordChangesNothingAndAHostileOneNoKeyOfThePlatform)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        // Cut off in the middle, null, a level as text, a wallet list with a name but no number,
        // and negative coins. Each must fail as a whole: the phone keeps its save, and the upload
        // after it leaves the stamp in the cloud as it was.
        for (const std::string& damaged : {Record(30, 500).substr(0, 90), std::string("null"), std::string(R"({"levelIndex":"30"})"),
                                           std::string(R"({"levelIndex":30,"walletData":"[\"coin\",500,\"heart\"]"})"), Record(30, -1)})
        {
            PutIntoCloud(damaged);
            const std::string stamp = CloudColumn("stamp");
            EXPECT_EQ(SyncAgain(), SyncResult::Fail) << damaged;
            Upload();
            EXPECT_EQ(Device() + CloudColumn("stamp"), "3/100" + stamp) << damaged;
        }
        EXPECT_TRUE(WasLogged("The cloud's record is damaged"));

        // Read before the hostile record is taken, to show afterwards that the sign-in data stored
        // on the phone was not replaced by the record's "x".
        const std::string credentials = Store::Main().GetString("TALVOR_LOGIN_INFO");
        PutIntoCloud(Record(30, 500, R"(,{"type":0,"key":"Profile.userLv","value":255},{"type":0,"key":"ACCOUNT_DELETED","value":1},
            {"type":2,"key":"TALVOR_LOGIN_INFO","value":"x"},{"type":1,"key":"whole","value":2},{"type":2,"key":"absent","value":null},
            {"type":0,"key":"huge","value":4294967297},{"type":1,"key":"float","value":2.0},
            {"type":2,"key":"dates","value":"2024-03-05T10:20:30.123 09:00 and 2024-03-05T10:20:30 09:00"})"));
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        EXPECT_EQ(Store::Main().GetString("TALVOR_LOGIN_INFO"), credentials);
        EXPECT_NE(Store::Main().GetInt("Profile.userLv"), 255);
        // Left out one by one while the rest of the record is taken: a key of the device, a whole
        // number declared as a float, a null, and 4294967297, which is 2^32 + 1 and does not fit
        // 32 bits.
        for (const char* key : {"ACCOUNT_DELETED", "whole", "absent", "huge"}) EXPECT_FALSE(Store::Main().HasKey(key)) << key;
        EXPECT_TRUE(WasLogged("[DataSync] Invalid Type: Float -> int64 (2)"));
        EXPECT_EQ(Store::Main().GetFloat("float"), 2);
        // A "+" in a form is read as a space, so time zones can come back as " 09:00". Loading
        // restores the sign, with and without fractions of a second.
        EXPECT_EQ(Store::Main().GetString("dates"), "2024-03-05T10:20:30.123+09:00 and 2024-03-05T10:20:30+09:00");
    });
}

TEST_F(CloudSave, AnUploadShowsTheEndOfItsFrameAndNoneComesFromAGuestOrTooSoon)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        const auto uploads = [] { return Servers::Requests("/cloud/UpdateData").size(); };
        WaitForLobby();
        Upload();
        EXPECT_TRUE(Servers::Requests("/cloud").empty());
        ASSERT_EQ(SignIn(), Outcome::Success);
        // Lets the uploads that belong to the sign-in pass, so that the count after ForgetRequests
        // starts from nothing.
        Wait(8);
        Servers::ForgetRequests();

        // One part of the save that throws must not keep the others from being saved: the error is
        // logged and the coins still arrive, 100 + 50 = 150.
        const DataSyncTarget fails([](SyncDataContainer&) { throw std::runtime_error("broken"); });
        RewardManager::GiveReward(RewardInfo::Coin(50), false, "test");
        // Written after the reward has asked for the upload but in the same frame. It must be in
        // the cloud all the same, since the data is gathered at the end of the frame.
        KasbrinRewardCache{.title = "written after the call"}.SaveCache();
        Wait(3);
        EXPECT_EQ(Cloud(), "3/150");
        EXPECT_THAT(CloudColumn("data"), HasSubstr("written after the call"));
        EXPECT_TRUE(WasLogged("Exception on Save Data!!"));
        const Ref<SyncDataContainer> record = CloudRecord();
        for (const auto& entry : record->GetPlayerPrefsData()) EXPECT_FALSE(DataSync::IsDeviceKey(entry.key)) << entry.key;

        // Comes about 3 seconds after the reward's upload and sends nothing, even 2.1 seconds
        // later. The next call, more than 5 seconds after that upload, and Upload() itself then
        // bring the count from 1 to 3.
        DataSyncMediator::UpdateData(false);
        Wait(2.1);
        EXPECT_EQ(uploads(), 1u);
        DataSyncMediator::UpdateData(false);
        Wait(1);
        Upload();
        EXPECT_EQ(uploads(), 3u);

        Command::Run({"expire"});
        Upload();
        WaitFor("SessionExpiredNotice");
    });
}

TEST_F(CloudSave, SigningInWithoutANetworkAgainAndOut)
{
    PreparePhone("B", 3, 100);
    Prepare([] { Command::Run({"offline"}); });
    Play([]
    {
        WaitForLobby();
        Tap("Settings");
        Tap("SettingPopup/SignIn");
        Tap("SaveYourProgressPopup/Facebook");
        Tap("TryAgainPopup/Network/Ok");
        EXPECT_FALSE(IsShown("SaveYourProgressPopup"));

        Servers::Spoil("/account/CreateId", Trouble::Fail, 2); // also the login that the game begins by itself
        Command::Run({"online"});
        Wait(2);
        Tap("SettingPopup/SignIn");
        Tap("SaveYourProgressPopup/Facebook");
        WaitFor("TryAgainPopup/Facebook/NoAccount");
        // Names the whole group of requests, so the first one of the sync fails, whichever it is.
        // The sign-in is taken back, and the second retry meets no fault and succeeds.
        Servers::Spoil("/cloud", Trouble::Fail);
        Tap("TryAgainPopup/Facebook/Retry");
        Tap("SheetChoice0");
        WaitFor("TryAgainPopup/Facebook/Fail");
        EXPECT_TRUE(IsShown("SettingPopup/SignIn"));
        Tap("TryAgainPopup/Facebook/Retry");
        Tap("SheetChoice0");
        Tap("LoginSuccessPopup/Ok");
        WaitUntilGone("SettingPopup");
        Wait(1);

        WaitForLobby();
        Tap("Settings");
        Tap("SettingPopup/SignOut");
        Tap("SignOutPopup/SignOut");
        WaitUntilGone("SignOutPopup");
        EXPECT_TRUE(CanTap("SettingPopup/SignIn"));
    });
}

TEST_F(CloudSave, ALobbyThatWaitsForALateLoginShowsThat)
{
    PreparePhone("A", 30, 500);
    PlayAndKill([] { SignIn(), Step(); });
    Prepare([] { Command::Run({"offline"}); });
    Play([]
    {
        WaitForLobby();
        // Holding the reply keeps the late login open long enough to see the lock and its spinner.
        // Without it the lobby could be free again before the check.
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Stall);
        Command::Run({"online"});
        WaitUntil(IsScreenLocked);
        EXPECT_TRUE(IsShown("IndicatorWithMessage/Spinner"));
        Servers::Release();
        WaitUntil([] { return CanTap("Start/Play"); });
    });
}

TEST_F(CloudSave, ADeletedAccountLeavesNothingOnThePhoneOrTheServers)
{
    PreparePhone("A", 30, 500);
    const std::string deleted = PlayAndKill([]
    {
        EXPECT_EQ(SignIn(), Outcome::Success);
        Wait(2);
        WaitForLobby();
        for (const char* button : {"Settings", "SettingPopup/Delete", "Data/Tick", "Subscriptions/Tick", "AccountDeletionConsent/Agree",
                                   "AccountDeletionConfirm_Input"})
            Tap(button);
        Input::Type("CONFIRM");
        const auto tables = {"cloud_saves", "common_records", "user_records"};
        // Each table must hold the player before he agrees. Otherwise the check that the rows are
        // gone would also pass for an account that was never stored.
        for (const char* table : tables) EXPECT_TRUE(Database::Find(fmt::format("SELECT user FROM {}", table))) << table;
        Tap("AccountDeletionConfirm(Clone)/Agree");
        WaitFor("AccountDeletionComplete");
        for (const char* table : tables) EXPECT_FALSE(Database::Find(fmt::format("SELECT user FROM {}", table))) << table;
        EXPECT_FALSE(Sandbox::NotificationTray::Read().waiting.empty());
        return TalvorHelper::UserId();
    });
    Play([&]
    {
        WaitForTurn();
        // The notifications were still waiting when the account was deleted; they are cleared by
        // the next start. That start is a new player's, with another id, 0 levels and 1000 coins.
        EXPECT_TRUE(Sandbox::NotificationTray::Read().waiting.empty());
        EXPECT_EQ(Device(), "0/1000");
        EXPECT_NE(TalvorHelper::UserId(), deleted);
        EXPECT_FALSE(LustraneHelper::IsAllowedDataSync());
    });
}

TEST_F(CloudSave, TheBridgeReadsAndWritesPastTheSync)
{
    using Extern::LustraneExtern;
    PreparePhone("B", 3, 100);
    Play([]
    {
        WaitForLobby();
        JsonDatas data;
        data["z3_userdata"] = Record(30, 500);
        // An unknown key and the signs that a form would alter must come back unchanged, as the
        // bridge passes on whatever it is given.
        data["unknown@3"] = "a & b+c";
        EXPECT_FALSE(Await(LustraneExtern::DownloadServerGameDataAsync(TalvorHelper::SessionKey())));
        EXPECT_TRUE(Await(LustraneExtern::ReplaceDataIfNotEqualAsync(data)));
        const JsonDatas loaded = Await(LustraneExtern::DownloadServerGameDataAsync(TalvorHelper::SessionKey())).value();
        EXPECT_EQ(ToJson(loaded), ToJson(data));

        // Makes another device the owner of the save, so the update is refused until this phone
        // has sent its own id. None of these calls may leave the sync's time stamp behind.
        Database::Run("UPDATE cloud_saves SET device = 'other'");
        EXPECT_FALSE(Await(LustraneExtern::UpdateDataAsync(data)));
        EXPECT_TRUE(Await(LustraneExtern::SendMyDeviceIdToServerAsync()));
        EXPECT_TRUE(Await(LustraneExtern::UpdateDataAsync(data)));
        EXPECT_FALSE(Store::Main().HasKey("LUSTRANE_LAST_UPDATED_AT"));

        // Up to here the download was only data in hand. This call puts it into the running game,
        // and the lobby must follow from level 4 to "Level 31".
        EXPECT_TRUE(LustraneExtern::ReplaceCurrentGameDataWithRequestedData(loaded));
        WaitUntil([] { return TextOf("Start/Play") == "Level 31"; });
    });
}

// ---- the records that follow it

TEST_F(CloudSave, WhatWasChangedInTheCommonRecordOfflineOutlivesARestartAndTheDownload)
{
    const auto onServer = [] { return Database::Find("SELECT record FROM common_records").value_or(""); };
    PreparePhone("B", 3, 100);
    Play([&]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        // Two fields, so that a merge can be told from a plain overwrite: later Icon changes on
        // the phone and Frame on the server.
        CommonDBPrefs::SetInt("Icon", 1);
        CommonDBPrefs::SetInt("Frame", 1);
        CommonDBPrefs::Save();
        Wait(1);
        EXPECT_THAT(onServer(), HasSubstr(R"("Icon":1)"));

        Command::Run({"offline"});
        Wait(2);
        CommonDBPrefs::SetInt("Icon", 5);
        CommonDBPrefs::Save();
        Wait(2);
        Command::Run({"online"});
        Wait(3);
        EXPECT_THAT(onServer(), HasSubstr(R"("Icon":5)")) << "not sent with the network back";
        Command::Run({"offline"});
    });
    PlayAndKill([]
    {
        WaitUntil(CommonDBPrefs::IsReady);
        CommonDBPrefs::SetInt("Icon", 2);
        CommonDBPrefs::Save();
        Step();
        // Changes the server's copy while the phone has an unsent Icon of 2. After the restart
        // both changes must be there, Icon 2 from the phone and Frame 7 from the download.
        Database::Run(R"(UPDATE common_records SET record = replace(record, '"Frame":1', '"Frame":7'))");
        Command::Run({"online"});
    });
    Play([&]
    {
        WaitUntil(CommonDBPrefs::IsReady);
        EXPECT_EQ(CommonDBPrefs::GetInt("Icon", -1), 2);
        EXPECT_EQ(CommonDBPrefs::GetInt("Frame", -1), 7);
        WaitForLobby();
        EXPECT_THAT(onServer(), HasSubstr(R"("Icon":2)"));

        // Who takes the cloud's side gives up his own changes.
        Servers::Spoil("/common/Update", Trouble::Drop);
        // The update is dropped, so 3 exists on this phone alone. Taking the server's side in the
        // sync then discards it, and the download brings back 2.
        CommonDBPrefs::SetInt("Icon", 3);
        CommonDBPrefs::Save();
        Wait(1);
        PutIntoCloud(Record(30, 500));
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        Wait(1);
        EXPECT_EQ(CommonDBPrefs::GetInt("Icon", -1), 2);
    });
}

TEST_F(CloudSave, PurchasesCountForThePersonOverAllHisAccounts)
{
    using Q7NPlatform::Brindle::BrindleHelper;
    PreparePhone("A", 30, 500);
    PlayAndKill([]
    {
        EXPECT_EQ(SignIn(), Outcome::Success);
        Await(BrindleHelper::UpdatePurchase("coin1000", "1.99"));
        Wait(2);
    });
    PreparePhone("B", 3, 100);
    Play([]
    {
        WaitForLobby();
        // A guest counts by his own account only, with "empty" sent as the identity. Once signed
        // in, A's purchase belongs to him too, and the totals become 1 + 1 = 2 and 1.99 + 7.99 =
        // 9.98.
        EXPECT_EQ(Await(BrindleHelper::GetData()).value().purchaseCount, 0);
        EXPECT_EQ(Servers::Requests("/users/user/Read").at(0).Field("socialId"), "empty");
        EXPECT_EQ(SignIn("UseClient"), Outcome::Success);
        Wait(2);
        EXPECT_TRUE(WasLogged("has purchaseCount : isPU ? : True"));

        Await(BrindleHelper::UpdatePurchase("coin5000", "7.99"));
        const auto merged = Await(BrindleHelper::GetData()).value();
        EXPECT_EQ(merged.purchaseCount, 2);
        EXPECT_FLOAT_EQ(merged.purchaseSum, 9.98f);
        EXPECT_EQ(merged.lastPurchaseItem + merged.userId, "coin5000" + TalvorHelper::UserId());
        // The list has no record of the player's own account, only another's, so there is nothing
        // to merge into and the result is empty.
        EXPECT_FALSE(BrindleHelper::MergeRawData({{.userId = "another"}}));
    });
}

}
