// What a test driver can ask of what surrounds the game: the store, ads, the help desk, and the deletion of an account. Beside their
// answers it reads marks, which are nodes.
#include "engine/core/Program.h"
#include "engine/drawing/Window.h"
#include "engine/interface/InputField.h"
#include "engine/store/Folders.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/Define.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/consent/account/AccountDeletionHelper.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/help/Help.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"
#include "tools/automation/FindNode.h"
#include "ui_framework/pages/PageManager.h"

#include <fmt/ranges.h>

using namespace Engine;
using Q7NModule::VQConsent::AccountDeletionHelper;
using Q7NPlatform::Store::Marrowby, Q7NPlatform::Store::MarrowbyInstance, Q7NPlatform::Store::Wallet;
using Q7NPlatform::Store::PurchaseOutput, Q7NPlatform::Store::ShopItem;
using Vorteq::NativeInterface;

namespace
{

/// What drivers ask of each of these.
struct TestDriver
{
    // Asks for the region and not the language: "ko_KR" and "en_KR" both count, a plain "ko" does
    // not.
    static bool IsKorean() { return NativeInterface::GetCurrentLocaleID().find("KR") != std::string::npos; }
    static void CapturePublisher() { Window::Save(Folders::Data() / "publisher_logo.png"); }
    static void ClickScreenPoint(float, float) {} // drivers touch the screen themselves
    static void ResetDriverConnection() { Q7NLogger::Log("ResetDriverConnection"); }
};

/// The flow of a real deletion, in which no server is asked to delete anything.
struct DeleteAccountTestHelper : TestDriver
{
    DESCRIBE(DeleteAccountTestHelper, void, DeleteAccount, WriteConfirm, CapturePublisher, IsKorean, ClickScreenPoint)

public:
    static void DeleteAccount() { DeleteAccountAsync().Start(); }
    // Answers false as long as the confirmation field is not on screen, so a driver can ask again
    // until the popup has come up. The path must follow the node names of the popup, the "(Clone)"
    // endings included.
    static bool WriteConfirm()
    {
        const Node* const node =
            FindNode("AccountDeletionConsentRoot(Clone)/AccountDeletionConfirm(Clone)/Board/Consent/AccountDeletionConfirm_Input");
        InputField* const field = node ? node->Get<InputField>() : nullptr;
        if (field) field->SetValue("CONFIRM");
        return field != nullptr;
    }

private:
    // Runs the steps in the order of a real deletion, and each early return ends it before the
    // program quits. DeleteAccount only starts it, so the driver has its answer long before the
    // player has gone through the popups.
    static Task<> DeleteAccountAsync()
    {
        if (!Director::IsNetworkOK())
        {
            NativeInterface::ShowAlert("Network Offline", "", "Ok", {});
            co_return;
        }
        // A refusal ends the flow here, before anything is marked as deleted or logged.
        if (!co_await AccountDeletionHelper::Show()) co_return;
        if (const auto ads = AdManager::Instance()) ads->SkipInterstitial(60);
        DataSyncMediator::IsAccountDeleted = true;
        // Success may only be logged and shown once the store is written; a failed save leads to
        // the fail popup instead, and the program keeps running.
        if (!co_await Store::Main().WhenSaved()) co_return co_await AccountDeletionHelper::ShowFailPopup({false, "not saved"});
        Q7NPlatform::AnalyticsBase::AnalyticsHelper::LogAccountDeleteSucceed();
        // Quitting waits for this popup, or the player would never get to read it.
        co_await AccountDeletionHelper::ShowCompleteAndQuitPopup();
        Program::Quit();
    }
};

struct HelpshiftTestHelper : TestDriver
{
    DESCRIBE(HelpshiftTestHelper, void, ShowHelpShift, ResetDriverConnection)

public:
    static void ShowHelpShift()
    {
        Q7NPlatform::Help::ShowHelp();
        Q7NLogger::Log("ShowHelpShift");
        MarkAfterASecond().Start();
    }

private:
    // The mark is an empty node that the driver finds by its name. It depends on the delay alone;
    // nothing here listens to the help desk.
    static Task<> MarkAfterASecond()
    {
        co_await Frame.Delay(1);
        Node::Create("TEST_CLOSE_FLAG");
    }
};

struct PurchaseTestHelper : TestDriver
{
    DESCRIBE(PurchaseTestHelper, void, IsKorean, ChangeToggleName, CapturePublisher, InstantiateSceneObject, ResetDriverConnection,
             SetRequireValueAsWallet, GetInventoryToJson, GetShopItems, IsPurchaseComplete, SetStartFlag, IsOnPlayScene, TestPurchase,
             GetWalletRewardsToJson)

public:
    // The new name is the signal. It also changes the node's path, so a second call for the same
    // tick no longer finds it and throws.
    static void ChangeToggleName() // of the tick at the terms, so that the driver sees it
    {
        Node* const tick = FindNode("VQConsent/ConsentKR/Board/Terms/Tick/Mark");
        if (!tick) throw std::runtime_error("the terms are not shown");
        tick->SetName("done");
    }
    // Builds nothing and answers false each time. The Korean message tells whoever tests in the
    // editor to start the tests through Testautomator/Editor.
    static bool InstantiateSceneObject()
    {
        Q7NLogger::LogError("에디터에서 테스트 중이라면 Testautomator/Editor를 통해 테스트를 실행해주세요");
        return false;
    }
    // Changes nothing; it is there so that drivers which call it get a yes.
    static bool SetRequireValueAsWallet() { return true; }
    static std::string GetInventoryToJson() { return Wallet::ToJson(); }
    // The ids come as one text, such as "a,b", and an empty one if nothing qualifies. Items
    // without rewards are left out, since a test could not see in the inventory that they were
    // bought. Each id can be passed on to GetWalletRewardsToJson and TestPurchase.
    static std::string GetShopItems()
    {
        std::vector<std::string> ids;
        for (const ShopItem& item : MarrowbyInstance::Instance()->shopItems())
            if (!item.rewards.empty() && item.IsSellable()) ids.push_back(item.id);
        return fmt::format("{}", fmt::join(ids, ","));
    }
    static std::string GetWalletRewardsToJson(const std::string& shopId)
    {
        Q7NLogger::Log("GetWalletRewardsToJson : {}", shopId);
        JsonObject rewards;
        // The JSON object has one entry for each item id. Two packages of 100 and 50 of the same
        // item would lose one count, so this throws rather than give the driver a wrong
        // expectation.
        for (const auto& package : Named(shopId).rewards)
            if (!rewards.emplace(package.itemId, package.count).second) throw std::runtime_error(shopId + " has two packages of one item");
        return WriteJson(rewards);
    }

    // ---- a purchase. The flag says that it has ended; whether it succeeded, the inventory tells
    static bool IsPurchaseComplete() { return purchaseFlag; }
    // Has to be called before each TestPurchase, which does not clear the flag itself; otherwise
    // IsPurchaseComplete would still answer true from the purchase before.
    static std::string SetStartFlag()
    {
        purchaseFlag = false;
        return "purchaseFlag False";
    }
    // True only says that the purchase was started. The driver then polls IsPurchaseComplete and
    // compares GetInventoryToJson with the rewards it expects.
    static bool TestPurchase(const std::string& shopId)
    {
        Purchase(shopId).Start();
        return true;
    }
    // True as soon as there is a current page, whichever it is.
    static bool IsOnPlayScene() { return bool(Q7NModule::Thimbrel::PageManager::CurrentPage()); }

private:
    // Turns an unknown id into an error that names it, so callers may use the reference without a
    // check.
    static const ShopItem& Named(const std::string& shopId)
    {
        const ShopItem* const item = MarrowbyInstance::Instance()->GetShopItemByID(shopId);
        if (!item) throw std::invalid_argument("the catalogue has no item " + shopId);
        return *item;
    }
    // Takes the id by value, because the coroutine goes on after TestPurchase has returned and its
    // argument is gone. The flag is set after a refused purchase too, since Buy returns normally
    // then.
    static Task<> Purchase(std::string shopId)
    {
        co_await Buy(std::move(shopId));
        purchaseFlag = true;
    }
    static Task<> Buy(std::string shopId)
    {
        // A copy, so that the item stays valid over the wait for the store, whatever happens to
        // the catalogue meanwhile.
        const ShopItem item = Named(shopId);
        if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
        const PurchaseOutput output = co_await Marrowby::Purchase(item.productId);
        Q7NLogger::Log("CommonFunc.Purchase::{0}: {1}, reason: {2}", output.ok ? "ok" : "fail", item.id, NameOf(output.reason));
        // The confirmation depends on both: a purchase that failed, or whose rewards the wallet
        // did not take, is not confirmed.
        if (output.ok && Wallet::Gain(item, "iap")) Marrowby::ConfirmGranted(output); // in one frame, or it would be delivered again
    }

    static inline bool purchaseFlag = false;
};

struct RewardTestHelper : TestDriver
{
    DESCRIBE(RewardTestHelper, void, CheckAdManager, IsPossibleToShowVideo, ShowVideoAd, ResetDriverConnection)

public:
    static bool CheckAdManager() { return bool(AdManager::Instance()); }
    // Needs an ad manager, so a driver asks CheckAdManager first.
    static bool IsPossibleToShowVideo() { return AdManager::Instance()->IsPossibleToShowVideo(); }
    // The answer says whether a video was asked for, not how it ended: the result is dropped, and
    // no reward follows from it here.
    static bool ShowVideoAd()
    {
        const bool isPossible = IsPossibleToShowVideo();
        if (isPossible) AdManager::Instance()->ShowVideo("test", [](AdManager::Video::Result) {});
        return isPossible;
    }
};

/// The driver says so while it is attached: then the lobby opens nothing by itself.
struct TestAutomatorFunctions
{
    DESCRIBE(TestAutomatorFunctions, void, IsRunning, SetIsRunning)

public:
    static bool IsRunning() { return ::Define::IsTestAutomator(); }
    static void SetIsRunning(bool value) { ::Define::SetTestAutomator(value); }
};

}

// The helpers inherited from TestDriver are offered only by the classes that name them, both in
// DESCRIBE and here, so a new operation belongs in both lists.
REGISTER(DeleteAccountTestHelper, {"Driver", "DeleteAccount"}, {"Driver", "WriteConfirm"}, {"Driver", "CapturePublisher"},
         {"Driver", "IsKorean"}, {"Driver", "ClickScreenPoint"})
REGISTER(HelpshiftTestHelper, {"Driver", "ShowHelpShift"}, {"Driver", "ResetDriverConnection"})
REGISTER(PurchaseTestHelper, {"Driver", "IsKorean"}, {"Driver", "ChangeToggleName"}, {"Driver", "CapturePublisher"},
         {"Driver", "InstantiateSceneObject"}, {"Driver", "ResetDriverConnection"}, {"Driver", "SetRequireValueAsWallet"},
         {"Driver", "GetInventoryToJson"}, {"Driver", "GetShopItems"}, {"Driver", "IsPurchaseComplete"}, {"Driver", "SetStartFlag"},
         {"Driver", "IsOnPlayScene"}, {"Driver", "TestPurchase"}, {"Driver", "GetWalletRewardsToJson"})
REGISTER(RewardTestHelper, {"Driver", "CheckAdManager"}, {"Driver", "IsPossibleToShowVideo"}, {"Driver", "ShowVideoAd"},
         {"Driver", "ResetDriverConnection"})
REGISTER(TestAutomatorFunctions, {"Driver", "IsRunning"}, {"Driver", "SetIsRunning"})
