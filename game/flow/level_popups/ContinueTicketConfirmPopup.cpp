/*
 * Fills the question with the tickets in the wallet and the moves at stake, and answers true when
 * the player presses use.
 */
#include "game/flow/level_popups/ContinueTicketConfirmPopup.h"

#include "game/data/Items.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

REGISTER(ContinueTicketConfirmPopup)

void ContinueTicketConfirmPopup::OnWillEnter()
{
    countText->SetText(std::to_string(Q7NPlatform::Store::Wallet::GetItemCount(ItemId::ContinueTicket)));
    descText->SetText(Localized(DescTextKey, Param()));
}

void ContinueTicketConfirmPopup::OnClickUse() { Close(true); }
