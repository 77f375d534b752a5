/*
 * Shows the player the two saves of a conflict, lets him pick one and has him confirm it.
 * SyncInProgressPopup draws both records, and its Confirm opens SyncConfirmPopup on a selector of
 * its own. Only after a yes does the choice enter the shared selector, which the resolver reads
 * once the first popup has closed. SyncDataDrawer fills in the texts for both popups.
 */
#include "game/cloud_save/SyncPopups.h"

#include "game/analytics/LogHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "platform/cloud_save/LustraneHelper.h"

namespace DataSync
{

using Q7NModule::Thimbrel::PopupManager, Q7NPlatform::Lustrane::LustraneHelper;

REGISTER(SyncDataDrawer)
REGISTER(SyncInProgressPopup)
REGISTER(SyncConfirmPopup)

static Ref<ConflictDataSelector> SampleConflict(SelectOption option)
{
    const auto record = [](const char* syncTime, int levelIndex, int coinCount, const char* wallet)
    {
        const auto made = New<SyncDataContainer>();
        made->syncTime = syncTime;
        made->levelIndex = levelIndex;
        made->coinCount = coinCount;
        made->walletData = wallet;
        return made;
    };
    const auto selector =
        New<ConflictDataSelector>(record("2026-12-24 18:05:40", 30, 1250000, R"(["hammer",118])"), record("-", 3, 100, ""));
    selector->Select(option);
    return selector;
}

void SyncDataDrawer::DrawData(Ptr<SyncDataContainer> record)
{
    if (!record) return;
    try
    {
        // Each text is checked by itself, so a drawer may do without some of them.
        if (syncTimeText) syncTimeText->SetText(Localized("Last Sync") + " : " + record->syncTime);
        // The index counts from 0 and is capped at the last level. With a MaxLevel of 100, index
        // 30 gives level 31, and index 100 gives 100.
        const int level = std::min(record->levelIndex, LevelEpisodeData::ThemeInfo().MaxLevel - 1) + 1;
        // The dot wants an abbreviation before it.
        if (levelText) levelText->SetText(fmt::format("{0}.{1}", Localized("SYNC_LEVEL"), level));
        if (coinText) coinText->SetText(fmt::format("{0}", record->coinCount));
        if (boosterText) boosterText->SetText(std::to_string(SyncDataConflictResolver::BoostersIn(*record)));
    }
    catch (const std::exception& failure)
    {
        // A failure is only logged: the popup stays usable, and the texts not yet reached keep
        // what they had.
        LogHelper::SendVerboseLog(fmt::format("SyncDataDrawer.DrawData : {}", failure.what()));
    }
}

// ---- the choice

std::vector<SyncInProgressPopup::Sample> SyncInProgressPopup::Samples() const { return {Sample(SampleConflict(SelectOption::None))}; }

void SyncInProgressPopup::OnWillEnter()
{
    // Needed on each entry, as a Confirm that ends because the popup has gone leaves the flag set.
    isBeingConfirmed = false;
    if (!Param()) return;
    serverDataDrawer->DrawData(Param()->ServerData);
    clientDataDrawer->DrawData(Param()->ClientData);
}

void SyncInProgressPopup::OnDidEnter()
{
    if (!Param()) Close();
}

void SyncInProgressPopup::OnClickClose()
{
    // Ignored from the tap on a save until the confirmation is answered.
    if (!isBeingConfirmed) BasePopupHandler::OnClickClose();
}

Task<> SyncInProgressPopup::Confirm(SelectOption option)
{
    // One flag for both saves: while one is being confirmed, a tap on the other does nothing
    // either.
    if (std::exchange(isBeingConfirmed, true)) co_return;
    const Ref<ConflictDataSelector> selector = Param();
    const Cancellation::Token shown = WhileEnabled();
    // While a conflict is open, no lock keeps taps from a popup that is closing. The choice then ends with it.
    if (PopupManager::IsChanging()) co_await Frame.Until([] { return !PopupManager::IsChanging(); }, shown);

    // It is the player's only once he has confirmed it, whatever closes this popup meanwhile.
    const auto choice = New<ConflictDataSelector>(selector->ServerData, selector->ClientData);
    choice->Select(option);
    const bool isSure = co_await PopupUtility::ShowAsync<SyncConfirmPopup>(choice);
    // If this popup has gone meanwhile, even a yes no longer counts, and the shared selector stays
    // untouched.
    if (shown.IsCancelled()) co_return;
    // After a no, he can pick again or close the popup.
    isBeingConfirmed = false;
    if (!isSure) co_return;
    // Before the Close, since whoever waits for this popup reads the selector when it has ended.
    selector->Select(option);
    Close(true);
}

// ---- its confirmation

std::vector<SyncConfirmPopup::Sample> SyncConfirmPopup::Samples() const
{
    return {Sample(SampleConflict(SelectOption::Server)), Sample(SampleConflict(SelectOption::Client))};
}

void SyncConfirmPopup::OnWillEnter()
{
    const Ref<ConflictDataSelector>& selector = Param();
    // The early return also keeps the lines below from following a null selector.
    if (!selector || selector->SelectOption() == SelectOption::None)
    {
        LogHelper::SendAssertLog("SyncConfirmPopup.OnWillEnter",
                                 fmt::format("Invalid Selector: {0}", selector ? "DataSync.ConflictDataSelector" : ""));
        return OnClickClose();
    }
    serverDataDrawer->DrawData(selector->ServerData);
    clientDataDrawer->DrawData(selector->ClientData);
    // Both records are drawn, but only the chosen one is seen.
    serverDataDrawer->GetNode().SetActive(selector->SelectOption() == SelectOption::Server);
    clientDataDrawer->GetNode().SetActive(selector->SelectOption() != SelectOption::Server);
    // Another player's game on this phone goes to the cloud, unless he has still to choose between that and another.
    const bool isSafe = !LustraneHelper::IsDevicesDataHis() && !LustraneHelper::HasUnchosenCopy();
    // Choosing the device's save always brings the warning. Choosing the cloud's does so too,
    // unless the data on the device is not his and no unchosen copy is waiting.
    warning->SetActive(selector->SelectOption() != SelectOption::Server || !isSafe);
}

// This true is the isSure that SyncInProgressPopup::Confirm waits for.
void SyncConfirmPopup::OnClickConfirm() { Close(true); }

}
