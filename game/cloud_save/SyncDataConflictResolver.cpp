/*
 * Settles which save wins when the device's and the cloud's are in conflict. Execute takes the
 * game's record out of each side, compares what the player can see of them, and asks him through
 * SyncInProgressPopup only if that differs. A ConflictDataSelector, shared with the popup, brings
 * his choice back. If the device's side wins, the cloud's record is first passed to TwoSaves::Join
 * and the store is saved, and only then is the answer given.
 */
#include "game/cloud_save/SyncDataConflictResolver.h"

#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/LoginPopups.h"
#include "game/cloud_save/SyncPopups.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/Items.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

namespace DataSync
{

ResolveDataConflictResult ConflictDataSelector::ConflictResult() const
{
    switch (option)
    {
    case SelectOption::None: return ResolveDataConflictResult::None;
    case SelectOption::Server: return ResolveDataConflictResult::SelectServer;
    case SelectOption::Client: return ResolveDataConflictResult::SelectClient;
    }
    return ResolveDataConflictResult::Error;
}

bool SyncDataConflictResolver::IsReadyToResolve() const
{
    using Q7NModule::Thimbrel::PageManager, Q7NModule::Thimbrel::PopupManager;
    // The order matters: until the director is initialized, the managers after it are not asked at
    // all.
    return Director::IsDirectorInitialized && !PageManager::IsChanging() && !PopupManager::IsChanging() && SwitchSceneManager::IsInLobby();
}

bool SyncDataConflictResolver::IsPlayerBusy() const { return SwitchSceneManager::IsAwayFromLobby(); }

static Ref<SyncDataContainer> UserDataIn(const Q7NPlatform::Lustrane::DataObjects& snapshot)
{
    // Null when the snapshot has nothing under the game's key. Execute answers that with Error.
    const auto* found = snapshot.Find(DataSyncMediator::DataSaveKey);
    return found ? Ptr<Q7NPlatform::Lustrane::DataObjectBase>(*found).As<SyncDataContainer>() : nullptr;
}

/// Nothing for a stamp that is no date, as that of a phone which has never synced.
static std::optional<std::string> LocalTimeOf(std::string_view stamp)
{
    const std::optional<DateTime> time = DateTime::Parse(stamp);
    if (!time) return std::nullopt;
    // Only a time of kind Utc is shifted: on a phone nine hours ahead, 09:05:40 becomes 18:05:40.
    // Any other is shown as it stands.
    return (time->GetKind() == DateTime::Kind::Utc ? time->ToLocalTime() : *time).ToString(SyncDataContainer::TimeFormat);
}

/// All that the player sees of them; but for lives, which come back by themselves.
static std::map<std::string, int> ItemsSeenIn(const SyncDataContainer& save)
{
    std::map<std::string, int> items = save.Items();
    std::erase_if(items, [](const auto& item)
    {
        const ItemKind kind = ItemKind::Of(item.first);
        // An item listed with 0 must equal one that is not listed, or {coin 100, hammer 0} and
        // {coin 100} would bring up the question.
        return item.second == 0 || kind.isHeart || kind.sprite.empty();
    });
    return items;
}

int SyncDataConflictResolver::BoostersIn(const SyncDataContainer& save)
{
    // Summed in 64 bits and then capped, so that large counts cannot overflow: 2,000,000,000 of
    // one and 500,000,000 of another give 2,147,483,647. Coins are left out, as the popup has a
    // text of their own for them.
    int64_t count = 0;
    for (const auto& [id, owned] : ItemsSeenIn(save)) count += id == ItemId::Coin ? 0 : owned;
    return int(std::min<int64_t>(count, INT_MAX));
}

static Task<ResolveDataConflictResult> Ask(Ref<ConflictDataSelector> selector)
{
    const Q7NModule::Core::ScreenLocksLifted lifted;
    // Closed without a confirmed choice, the selector goes back to None, and so does the result.
    if (!co_await PopupUtility::ShowAsync<SyncInProgressPopup>(selector)) selector->Unselect();
    co_return selector->ConflictResult();
}

Task<ResolveDataConflictResult> SyncDataConflictResolver::Execute(std::string clientLastUpdatedAt, DataObjects clientData,
                                                                  std::string serverLastUpdatedAt, DataObjects serverData)
{
    using enum ResolveDataConflictResult;
    const Ref<SyncDataContainer> client = UserDataIn(clientData), server = UserDataIn(serverData);
    if (!client || !server) co_return Error;

    // Stands when level and visible items agree, even if other entries of the records differ.
    ResolveDataConflictResult choice = SelectClient; // unasked
    if (client->levelIndex != server->levelIndex || ItemsSeenIn(*client) != ItemsSeenIn(*server))
    {
        // Replaces the records' own stamps with what the popup is to show. Without a readable date
        // the device's becomes "-", while the cloud's keeps the one in its record.
        client->syncTime = LocalTimeOf(clientLastUpdatedAt).value_or("-");
        server->syncTime = LocalTimeOf(serverLastUpdatedAt).value_or(server->syncTime);
        choice = co_await Ask(New<ConflictDataSelector>(server, client));
        const bool isSigningIn = PopupUtility::IsOpening<LoginPopupBase>(); // who does reads there what follows
        if (choice == None && !isSigningIn) MessageBoxAnim::Show("SYNC_NOT_CHOSEN", 5000, 1);
    }
    // When the cloud's side wins, nothing is joined here: SyncDataConverter::SaveToClient does
    // that the other way round.
    if (choice != SelectClient) co_return choice;
    TwoSaves::Join(*server);
    // If saving fails, the answer is None although the device's side was chosen.
    co_return co_await Store::Main().WhenSaved() ? SelectClient : None; // before the cloud's is gone
}

}
