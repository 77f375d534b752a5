#pragma once

#include "game/cloud_save/SyncDataConflictResolver.h"
#include "game/ui/Popup.h"

namespace DataSync
{

/// Shows one side of a conflict. Each of its texts may be left out.
class SyncDataDrawer final : public Component
{
    DESCRIBE(SyncDataDrawer, Component, syncTimeText, levelText, coinText, boosterText)

public:
    void DrawData(Ptr<SyncDataContainer> syncDataContainer);

private:
    Weak<Text> syncTimeText, levelText, coinText, boosterText;
};

/// Both sides of a conflict. True when the selector holds a choice that the player has confirmed.
class SyncInProgressPopup final : public Popup<Ref<ConflictDataSelector>, bool>, public IHoldsLobbyRedraw
{
    DESCRIBE(SyncInProgressPopup, BasePopupHandler, serverDataDrawer, clientDataDrawer, OnClickUseServerData, OnClickUseClientData)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    bool CanEscape() const override { return !isBeingConfirmed && BasePopupHandler::CanEscape(); }
    void OnClickClose() override;
    void OnClickUseServerData() { Confirm(SelectOption::Server).Start(); }
    void OnClickUseClientData() { Confirm(SelectOption::Client).Start(); }
    std::vector<Sample> Samples() const override;

private:
    Task<> Confirm(SelectOption option);

    Weak<SyncDataDrawer> serverDataDrawer, clientDataDrawer;
    bool isBeingConfirmed = false; // until the answer, no further tap may change the choice or take it back
};

/// The side that will be kept. True when the player is sure.
class SyncConfirmPopup final : public Popup<Ref<ConflictDataSelector>, bool>
{
    DESCRIBE(SyncConfirmPopup, BasePopupHandler, serverDataDrawer, clientDataDrawer, warning, OnClickConfirm)

public:
    void OnWillEnter() override;
    void OnClickConfirm();
    std::vector<Sample> Samples() const override;

private:
    Weak<SyncDataDrawer> serverDataDrawer, clientDataDrawer;
    Weak<Node> warning;
};

}
