/*
 * Brings messages from the server and from pushes to the player, and gives the items they carry.
 * Start hooks ask the server once the platform is ready and again after each pause, while pushes
 * come in through Firebase. Both ways meet in InvokeMessageCallback, which hands a message to the
 * listeners or, without any, to ShowAlert. UseMessage gives the item and marks the idx in the
 * store. That lasting mark prevents a second gift, and openAlerts prevents a second alert while
 * one is open.
 */
#include "platform/gifts/ControlCenter.h"

#include "engine/core/Calendar.h"
#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/device/Phone.h"
#include "engine/store/Store.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/deep_link/DeepLink.h"
#include "platform/network/VorteqRequest.h"
#include "platform/store/Goods.h"
#include "platform/store/MarrowbyInstance.h"

namespace Vorteq
{

using Engine::Task, Engine::UnescapeUrl;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;
using Q7NPlatform::Store::Goods, Q7NPlatform::Store::MarrowbyInstance;

namespace
{

using Msg = ControlCenter::Msg;

Task<> OnCompleteInitialize(Progress progress)
{
    const double start = Engine::Monotonic::Seconds();
    // No sooner: the device is not known as a tester's before the profile has been read.
    Q7NPlatform::DeepLink::DeepLinkReceiver::CallIfActivated(ControlCenter::OnDeepLink);
    // Started but not awaited, so the progress reaches 1 without waiting for the server's answer.
    ControlCenter::GetControlCenterInfo().Start();
    Q7NLogger::Log("ControlCenter.OnCompleteInitialize: END {0}", Engine::Monotonic::Seconds() - start);
    progress.Report(1);
    co_return;
}

const Engine::AtStart asksTheControlCenter(Engine::StartStage::BeforeFirstScene, []
{
    Platform::OnCompleteInitialize.Add("Vorteq.ControlCenter.OnCompleteInitialize", OnCompleteInitialize);
    Platform::OnEnterFromApplicationPause.Add([] { ControlCenter::GetControlCenterInfo().Start(); });
    Q7NPlatform::FirebaseInitializer::OnMessageReceived.Add([](const Q7NPlatform::FirebaseMessageArgs& message)
    { ControlCenter::OnFIRMessageReceived(message.Data, message.NotificationTitle, message.NotificationBody); });
});

std::optional<int> WholeNumberIn(std::string_view text)
{
    int number = 0;
    return Engine::FromText(number, text) ? std::optional(number) : std::nullopt;
}

// An idx comes from outside and must not name a key of the player's. Older versions did write their marks under it alone.
std::string UsedKeyOf(const Msg& msg) { return "ControlCenter_Used_" + msg.idx; }
// The prefixed key counts by being there at all, the bare idx only with the value 1.
bool IsUsed(const Msg& msg) { return Engine::Store::Main().HasKey(UsedKeyOf(msg)) || Engine::Store::Main().GetInt(msg.idx) == 1; }
/// A push may arrive twice, and the server lists what it had sent as one.
bool IsSpent(const Msg& msg) { return msg.idx != ControlCenter::PushWithoutIdx && IsUsed(msg); }

// A message without a source is taken to mean the inventory.
bool IsFromInventory(const Msg& msg) { return msg.source.empty() || msg.source == "inventory"; }

void WarnOfSource(const Msg& msg) { Q7NLogger::LogWarning("ControlCenter.UseMessage _ UnSupported source : {}", msg.source); }

const Q7NPlatform::Store::InventoryItem* InventoryItemOf(const Msg& msg)
{
    const auto* item = MarrowbyInstance::Instance()->GetInventoryItemByID(msg.item);
    // The id "gamemoney" is tried as it stands first, and "coin" only when the catalogue lacks it.
    if (!item && msg.item == "gamemoney") item = MarrowbyInstance::Instance()->GetInventoryItemByID("coin"); // as the alert calls it
    Assertion::Check(item, "ControlCenter.Showmessage inventory item not found " + msg.item);
    return item;
}

const Q7NPlatform::Store::ShopItem* ShopItemOf(const Msg& msg)
{
    const auto* item = MarrowbyInstance::Instance()->GetShopItemByID(msg.item);
    Assertion::Check(item, "ControlCenter.Showmessage shop item not found " + msg.item);
    return item;
}

/// Nothing when the catalogue lacks it.
std::optional<std::string> NameOfItem(const Msg& msg)
{
    // An item without a name is shown by its id.
    const auto nameOf = [](const auto* item) { return item ? std::optional(item->name.empty() ? item->id : item->name) : std::nullopt; };
    if (msg.item == "gamemoney") return "coin";
    if (IsFromInventory(msg)) return nameOf(InventoryItemOf(msg));
    if (msg.source == "shop") return nameOf(ShopItemOf(msg));
    WarnOfSource(msg);
    // An empty name, unlike none, lets ShowAlert go on.
    return "";
}

/// What one of its items is. An inventory item "x_pkg" stands for the shop item "x", where there is one.
Goods::Packages PackagesOf(const Msg& msg)
{
    if (msg.source == "shop")
    {
        const auto* item = ShopItemOf(msg);
        // An unknown shop item gives an empty list, not a null to be handled by the caller.
        return item ? item->rewards : Goods::Packages();
    }
    if (!IsFromInventory(msg))
    {
        WarnOfSource(msg);
        return {};
    }
    const auto* item = InventoryItemOf(msg);
    if (!item) return {};
    if (constexpr std::string_view ending = "_pkg"; item->id.ends_with(ending))
    {
        const std::string shopItemId = item->id.substr(0, item->id.size() - ending.size());
        Q7NLogger::Log("shopItem: {}", shopItemId);
        // Looked up directly and not through ShopItemOf, since a missing shop item is an ordinary
        // case here: "star_pkg" without a shop item "star" is given as itself.
        if (const auto* shopItem = MarrowbyInstance::Instance()->GetShopItemByID(shopItemId)) return shopItem->rewards;
    }
    // One piece, because GiveItemOf multiplies by the message's amount.
    return {{item->id, 1}};
}

/// False when the message is to come again.
bool GiveItemOf(const Msg& msg)
{
    const std::optional<int> count = WholeNumberIn(msg.amount);
    if (!count)
    {
        Q7NLogger::LogWarning("ControlCenter.UseMessage the amount \"{}\" is no number", msg.amount);
        // True lets UseMessage mark the message, as an amount that cannot be read will not become
        // readable by coming again. An amount of zero or less returns false below and leaves it
        // unmarked.
        return true;
    }
    if (!Assertion::Check(*count > 0, "ControlCenter.UseMessage amount is Zero")) return false;
    // The result decides whether UseMessage writes its mark.
    return Goods::Give(Goods::Times(PackagesOf(msg), *count), "ControlCenter_" + msg.idx);
}

}

// ---- where messages come from

Task<bool> ControlCenter::GetControlCenterInfo()
{
    if (Engine::Phone::Get().InternetReachability() == Engine::NetworkReachability::NotReachable) co_return false;
    // A return from a pause can ask again while an earlier request is under way; only one runs at
    // a time.
    if (isDataDownLoading)
    {
        Q7NLogger::Log("ControlCenter.GetControlCenterInfo::isDataDownLoading");
        co_return false;
    }
    // While this agreement is outstanding no request is sent, and the player gets the default
    // level.
    if (Platform::IsNeedTargetingAdsAgree())
    {
        Profile::SetUserLv(Profile::DEFAULT_USER_LV);
        Q7NLogger::Log("ControlCenter.GetControlCenterInfo::set default profile for eu");
        co_return true;
    }
    // Must be set before the await, for other calls can come in while this one is suspended.
    isDataDownLoading = true;
    co_await Fetch();
    isDataDownLoading = false;
    co_return true;
}

Task<> ControlCenter::Fetch()
{
    const std::string host = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("ControlCenter_Url", "");
    const VorteqRequest::Parameters parameters{{"protocolVer", protocolVersion}, {"vid", Profile::VID()}};
    const std::string reply = (co_await VorteqRequest::GetAsync(host + "/api/v1/profile?data=", parameters)).value_or("");
    const std::optional<Data> data = reply.empty() ? std::nullopt : ParseControlCenterInfo(reply);
    // A failed request, an empty reply and one that cannot be parsed all end here, with the level
    // unchanged and no message passed on.
    if (!data) co_return;
    // The level is set before the messages go out, so whoever handles them already sees the new
    // one.
    Profile::SetUserLv(data->userLv);
    for (const Msg& msg : data->message) InvokeMessageCallback(msg);
}

std::optional<ControlCenter::Data> ControlCenter::ParseControlCenterInfo(const std::string& json)
{
    if (!Q7NPlatform::Json::JsonValidator::Validate(json)) return std::nullopt;
    try
    {
        Data data = Q7NPlatform::Q7KXConfig::JsonConverter::Read<Data>(json);
        // Filtering here means that callers receive only messages that have some content and are
        // not yet used.
        ValidateMessage(data);
        return data;
    }
    catch (const Engine::JsonError& failure)
    {
        Q7NLogger::LogWarning("ControlCenter.ParseControlCenterInfo - JsonDeserializationException - {}", failure.what());
        return std::nullopt;
    }
}

void ControlCenter::ValidateMessage(Data& data)
{
    // A message needs an item or a description. One whose mark is in the store is dropped, even if
    // the server still lists it.
    std::erase_if(data.message, [](const Msg& msg)
    {
        if (!Assertion::Check(!msg.item.empty() || !msg.desc.empty(), "ControlCenter.ValidateMessage item or desc is null")) return true;
        if (IsUsed(msg)) Q7NLogger::Log("ControlCenter.ValidateMessage already use message - {}", msg.idx);
        return IsUsed(msg);
    });
}

void ControlCenter::OnFIRMessageReceived(const Values& pushData, const std::string& notificationTitle, const std::string& notificationBody)
{
    Q7NLogger::Log("ControlCenter::OnFIRMessageReceived - Message Received !!");
    if (pushData.empty())
    {
        // A push without data needs both a title and a body. It has no item, so confirming it
        // gives nothing.
        if (!notificationTitle.empty() && !notificationBody.empty())
            InvokeMessageCallback({PushWithoutIdx, notificationTitle, notificationBody});
        return;
    }
    // Asks only that both names are there; their values may be empty.
    if (!pushData.contains("title") || !pushData.contains("desc")) return;
    const auto valueOf = [&](const char* name, const char* otherwise = "")
    { return pushData.contains(name) ? pushData.at(name) : otherwise; };
    // The values stand in the order of Msg's fields. A name that the push lacks becomes empty,
    // except idx, which becomes PushWithoutIdx and so is exempt from the check for repeats.
    const Msg msg{valueOf("idx", PushWithoutIdx),
                  valueOf("title"),
                  valueOf("desc"),
                  valueOf("source"),
                  valueOf("item"),
                  valueOf("amount"),
                  "",
                  valueOf("url")};
    // Only a gift is held back when it is spent; a plain text may be shown again.
    if (msg.item.empty() || !IsSpent(msg)) InvokeMessageCallback(msg);
}

void ControlCenter::OnDeepLink(const std::string&, const Values& queryParams)
{
    // The name must be spelled "UserLv" exactly, since the link's parameters keep the letter case
    // of their first spelling.
    const std::optional<int> userLv = queryParams.contains("UserLv") ? WholeNumberIn(queryParams.at("UserLv")) : std::nullopt;
    // A link can come from anybody, so the level changes only where the profile allows cheats.
    if (!userLv || !Profile::IsEnableCheat()) return;
    Profile::SetUserLv(*userLv);
    Q7NLogger::Log("ControlCenter.OnDeepLink userLv:{0}", *userLv);
}

// ---- what becomes of one

void ControlCenter::InvokeMessageCallback(const Msg& msg)
{
    // A listener takes over the showing entirely, and the item is then given only if UseMessage is
    // called. Without listeners, Guard keeps a failing alert from stopping the messages after it.
    if (OnMessageArrived.HasListeners()) OnMessageArrived(msg);
    else Engine::Guard([&] { ShowAlert(msg); });
}

void ControlCenter::ShowAlert(const Msg& msg)
{
    if (!Assertion::Check(!msg.item.empty() || !msg.desc.empty(), "ControlCenter.ShowMessage item and desc is null")) return;
    // A push often announces what the server tells too: two alerts would each give what it holds.
    if (msg.idx != PushWithoutIdx && openAlerts.contains(msg.idx)) return;
    Q7NLogger::Log("ControlCenter.ShowMessage - {}", msg.idx);

    std::string text = UnescapeUrl(msg.desc);
    if (!msg.item.empty())
    {
        const std::optional<int> amount = WholeNumberIn(msg.amount);
        if (!amount) return Q7NLogger::LogWarning("ControlCenter.ShowMessage the amount \"{}\" is no number", msg.amount);
        Assertion::Check(*amount > 0, "ControlCenter.ShowMessage amount is Zero");
        const std::optional<std::string> name = NameOfItem(msg);
        // An item that the catalogue lacks gets no alert, so the player is not promised what
        // cannot be given.
        if (!name) return;
        // The description "Thanks" with 50 of "gamemoney" reads "Thanks", then "coin x 50" on a
        // new line. Without a description the line break is left out.
        text += fmt::format("{}{} x {}", text.empty() ? "" : "\n", *name, *amount);
    }
    // Entered only after the early returns, for an idx left here without an alert would block
    // later ones. It comes before ShowAlert so that the callback finds it to erase.
    openAlerts.insert(msg.idx);
    // The message is captured by value because the answer may come when the caller's reference is
    // gone.
    NativeInterface::ShowAlert(UnescapeUrl(msg.title), text, "OK", [msg](bool isConfirmed)
    {
        // Erased whatever the answer. A message that was not confirmed has no mark and can be
        // shown again.
        openAlerts.erase(msg.idx);
        if (isConfirmed) UseMessage(msg);
    });
}

void ControlCenter::UseMessage(const Msg& msg)
{
    const bool hasContent = Assertion::Check(!msg.item.empty() || !msg.desc.empty(), "ControlCenter.UseMessage item or desc is null");
    Q7NLogger::Log("ControlCenter::UseMessage - {}", msg.ToString());
    // Checked again at the moment of use, since the same idx may have been used since this message
    // was shown.
    if (!hasContent || IsSpent(msg)) return;
    // The mark follows the gift. If GiveItemOf throws or returns false no mark is written, and the
    // message can come again. One without an item is simply marked.
    if (msg.item.empty() || Engine::Guard([&] { return GiveItemOf(msg); })) Engine::Store::Main().SetInt(UsedKeyOf(msg), 1);
}

}
