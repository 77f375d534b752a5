#include "game/cloud_save/SyncPopups.h"

#include "game/analytics/LogHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"

namespace DataSync
{

using Q7NModule::Thimbrel::PopupManager;

REGISTER(SyncDataDrawer)
REGISTER(SyncInProgressPopup)
REGISTER(SyncConfirmPopup)

static Ref<ConflictDataSelector> SampleConflict(SelectOption option, bool isAnothers = false)
{
    const auto record = [](const char* syncTime, int levelIndex, int coinCount)
    {
        const auto made = New<SyncDataContainer>();
        made->syncTime = syncTime;
        made->levelIndex = levelIndex;
        made->coinCount = coinCount;
        return made;
    };
    const auto selector = New<ConflictDataSelector>(record("2026-12-24 18:05:40", 30, 1250000), record("-", 3, 100), 118, 0, isAnothers);
    selector->Select(option);
    return selector;
}

void SyncDataDrawer::DrawData(Ptr<SyncDataContainer> record, int boosterCount)
{
    if (!record) return;
    try
    {
        if (syncTimeText) syncTimeText->SetText(Localized("Last Sync") + " : " + record->syncTime);
        const int level = std::min(record->levelIndex, LevelEpisodeData::ThemeInfo().MaxLevel - 1) + 1;
        // The dot wants an abbreviation before it.
        if (levelText) levelText->SetText(fmt::format("{0}.{1}", Localized("SYNC_LEVEL"), level));
        if (coinText) coinText->SetText(fmt::format("{0}", record->coinCount));
        if (boosterText) boosterText->SetText(std::to_string(boosterCount));
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendVerboseLog(fmt::format("SyncDataDrawer.DrawData : {}", failure.what()));
    }
}

// ---- the choice

std::vector<SyncInProgressPopup::Sample> SyncInProgressPopup::Samples() const
{
    return {Sample(SampleConflict(SelectOption::None)), Sample(SampleConflict(SelectOption::None, true))};
}

void SyncInProgressPopup::OnWillEnter()
{
    isBeingConfirmed = false;
    if (!Param()) return;
    serverDataDrawer->DrawData(Param()->ServerData, Param()->ServerBoosters);
    clientDataDrawer->DrawData(Param()->ClientData, Param()->ClientBoosters);
    if (!Param()->IsAnothers) return;
    description->SetKey("SYNC_CHOOSE_ANOTHERS");
    serverDataDrawer->SetName("SYNC_ACCOUNT");
}

void SyncInProgressPopup::OnDidEnter()
{
    if (!Param()) Close();
}

void SyncInProgressPopup::OnClickClose()
{
    if (!isBeingConfirmed) BasePopupHandler::OnClickClose();
}

Task<> SyncInProgressPopup::Confirm(SelectOption option)
{
    if (std::exchange(isBeingConfirmed, true)) co_return;
    const Ref<ConflictDataSelector> selector = Param();
    const Cancellation::Token shown = WhileEnabled();
    // While a conflict is open, no lock keeps taps from a popup that is closing. The choice then ends with it.
    if (PopupManager::IsChanging()) co_await Frame.Until([] { return !PopupManager::IsChanging(); }, shown);

    // It is the player's only once he has confirmed it, whatever closes this popup meanwhile.
    const auto choice = New<ConflictDataSelector>(selector->ServerData, selector->ClientData, selector->ServerBoosters,
                                                  selector->ClientBoosters, selector->IsAnothers);
    choice->Select(option);
    const bool isSure = co_await PopupUtility::ShowAsync<SyncConfirmPopup>(choice);
    if (shown.IsCancelled()) co_return;
    isBeingConfirmed = false;
    if (!isSure) co_return;
    selector->Select(option);
    Close(true);
}

// ---- its confirmation

std::vector<SyncConfirmPopup::Sample> SyncConfirmPopup::Samples() const
{
    const Ref<ConflictDataSelector> conflict = SampleConflict(SelectOption::Client, true);
    const auto newcomer = New<ConflictDataSelector>(nullptr, conflict->ClientData, 0, 0, true);
    newcomer->Select(SelectOption::Client);
    return {Sample(SampleConflict(SelectOption::Server)), Sample(SampleConflict(SelectOption::Client)),
            Sample(SampleConflict(SelectOption::Server, true)), Sample(SampleConflict(SelectOption::Client, true)), Sample(newcomer)};
}

void SyncConfirmPopup::OnWillEnter()
{
    const Ref<ConflictDataSelector>& selector = Param();
    if (!selector || selector->SelectOption() == SelectOption::None)
    {
        LogHelper::SendAssertLog("SyncConfirmPopup.OnWillEnter",
                                 fmt::format("Invalid Selector: {0}", selector ? "DataSync.ConflictDataSelector" : ""));
        return OnClickClose();
    }
    serverDataDrawer->DrawData(selector->ServerData, selector->ServerBoosters);
    clientDataDrawer->DrawData(selector->ClientData, selector->ClientBoosters);
    serverDataDrawer->GetNode().SetActive(selector->SelectOption() == SelectOption::Server);
    clientDataDrawer->GetNode().SetActive(selector->SelectOption() != SelectOption::Server);
    if (!selector->IsAnothers) return;
    serverDataDrawer->SetName("SYNC_ACCOUNT");
    if (selector->SelectOption() == SelectOption::Server) return description->SetKey("SYNC_CONFIRM_ACCOUNT");
    description->SetKey(selector->ServerData ? "SYNC_IS_IT_YOURS" : "SYNC_NEWCOMER");
    if (!selector->ServerData) title->SetKey("SYNC_NEWCOMER_TITLE");
    confirmText->SetKey("SYNC_IT_IS_MINE");
}

void SyncConfirmPopup::OnClickConfirm() { Close(true); }

}
