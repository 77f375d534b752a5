/*
 * Drives simulated phones through cloud-save sign-in and sync, then lets a test compare what the
 * device and the cloud hold. A test prepares a phone's local store, signs in or syncs, and has the
 * popups answered while the task is still running. The device side is read from the game's own
 * store and the cloud side by SQL from the sandbox database, and both come out in the same short
 * form, so they compare as plain strings.
 */
#pragma once

#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/levels/PlayerInfo.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Database.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using Custom::PlayerInfo, Q7NPlatform::Talvor::TalvorHelper, Sandbox::Database;

/// Phone A has cleared 30 levels and has 500 coins, phone B 3 and 100. A state is written "30/500".
struct CloudSave : GameTest
{
    using Outcome = DataSyncMediator::CustomLoginResult;
    static constexpr auto facebook = Q7NPlatform::Talvor::LoginBridge::TYPE::FACEBOOK;

    static void PreparePhone(const char* name, int cleared, int coins)
    {
        // The phone is picked first, so that the progress and wallet written next belong to it.
        UsePhone(name);
        PrepareCleared(cleared);
        Prepare([&] { Engine::Store::Main().SetString("wallet_inventory", fmt::format(R"(["coin",{}])", coins)); });
    }

    /// Leaves the test with phone B, which has not signed in. Tells A's account.
    static std::string PrepareBothPhones()
    {
        PreparePhone("A", 30, 500);
        const std::string account = PlayAndKill([]
        {
            EXPECT_EQ(SignIn(), Outcome::Success);
            Step();
            return TalvorHelper::UserId();
        });
        PreparePhone("B", 3, 100);
        return account;
    }

    /// Its answer stays out until Servers::Release.
    static void WaitForTheCloudInTheLobby()
    {
        // The stall is set before the lobby opens, so a request sent on the way in is already
        // held.
        Sandbox::Servers::Spoil("/cloud/LoadDataIfNotEqual", Sandbox::Trouble::Stall);
        WaitForLobby();
        WaitUntil([] { return !Sandbox::Servers::Requests("/cloud/LoadDataIfNotEqual").empty(); });
    }

    static void Choose(std::string_view side)
    {
        Tap(fmt::format("SyncInProgressPopup/{}", side));
        Tap("SyncConfirmPopup/Confirm");
    }

    /// Chooses that side if it comes to a choice.
    template <class T> static T Answering(const Engine::Task<T>& task, const char* side)
    {
        // The sheet can come before the popup, hence two waits: the first stops at whichever shows
        // up, the second runs on once the sheet is answered.
        WaitUntil([&] { return task.IsDone() || IsShown("SyncInProgressPopup") || CanTap("SheetChoice0"); });
        if (CanTap("SheetChoice0")) Tap("SheetChoice0");
        WaitUntil([&] { return task.IsDone() || IsShown("SyncInProgressPopup"); });
        if (!task.IsDone()) Choose(side);
        WaitUntil([&] { return task.IsDone(); });
        return Await(task);
    }

    // Goes through the real buttons and returns after the last tap, without awaiting the outcome
    // or answering a conflict popup.
    static void SignInByHand()
    {
        WaitForLobby();
        for (const char* button : {"Settings", "SettingPopup/SignIn", "SaveYourProgressPopup/Facebook", "SheetChoice0"}) Tap(button);
    }

    // The empty side is for sign-ins that should end without a choice, as it names no button to
    // tap.
    static Outcome SignIn(const char* side = "")
    {
        WaitForLobby();
        return Answering(DataSyncMediator::SocialLoginAsync(facebook), side);
    }

    // Starts at the sync with a login result of Success, skipping the login itself. It doesn't
    // wait for the lobby.
    static Q7NPlatform::Lustrane::SyncResult SyncAgain(const char* side = "")
    {
        return Answering(
            Q7NPlatform::Lustrane::LustraneHelper::SyncWithInitLoginResult(Q7NPlatform::Talvor::LoginResult::Success, facebook), side);
    }

    static void Upload()
    {
        DataSyncMediator::UpdateData(true);
        Step(5);
    }

    static std::string StateOf(int cleared, std::string_view wallet)
    {
        // The wallet is a JSON array with the amount at index 1: 30 and ["coin",500] give
        // "30/500".
        return fmt::format("{}/{}", cleared, Engine::WriteJson(Engine::ParseJson(wallet).at(1)));
    }
    static std::string Device()
    {
        return StateOf(PlayerInfo::HighestClearedLevelIndex(), Engine::Store::Main().GetString("wallet_inventory"));
    }

    /// Of the account that has the identity.
    static std::string CloudColumn(const char* name)
    {
        // The name goes into the SQL as it is, so it must be a column name. No matching row gives
        // an empty string.
        return Database::Find(fmt::format("SELECT {} FROM cloud_saves JOIN identities USING (user)", name)).value_or("");
    }

    // Needs an uploaded save, since empty text is no JSON. The column holds an object whose
    // z3_userdata is itself JSON in a string, hence two parses.
    static Engine::Ref<SyncDataContainer> CloudRecord()
    {
        return SyncDataContainer::FromJsonStr(Engine::ParseJson(CloudColumn("data")).at("z3_userdata").as_string());
    }

    static std::string Cloud()
    {
        return CloudColumn("data").empty() ? "none" : StateOf(CloudRecord()->levelIndex, *CloudRecord()->walletData);
    }

    /// As if another phone had uploaded it.
    static void PutIntoCloud(const std::string& record)
    {
        // There is no WHERE, so each saved row changes, and without an earlier upload nothing
        // does. The added "+" makes the stamp differ from the one a phone last saw.
        Database::Run("UPDATE cloud_saves SET device = 'other', stamp = stamp || '+', data = ?",
                      {Engine::WriteJson(Engine::JsonObject{{"z3_userdata", record}})});
    }

    static std::string Record(int cleared, int coins, const std::string& moreEntries = "")
    {
        // Further entries land right behind the first one in the array, so they must begin with a
        // comma. The wallet is a string within the JSON, hence its escaped quotes.
        return fmt::format(R"({{"levelIndex":{0},"coinCount":{1},"walletData":"[\"coin\",{1}]",)"
                           R"("playerPrefsData":[{{"type":0,"key":"HIGHEST_CLEARED_LEVEL","value":{0}}}{2}]}})",
                           cleared, coins, moreEntries);
    }
};
