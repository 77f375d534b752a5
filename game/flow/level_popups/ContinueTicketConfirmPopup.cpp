#include "game/flow/level_popups/ContinueTicketConfirmPopup.h"

#include "game/data/Items.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

REGISTER(ContinueTicketConfirmPopup)

void ContinueTicketConfirmPopup::OnWillEnter()
{
    countText->SetText(std::to_string(Q7NPlatform::Store::Wallet::GetItemCount(ItemId::ContinueTicket)));
    descText->SetText(Localized(DescTextKey, Param()));
}

void ContinueTicketConfirmPopup::OnClickUse()
{
    SimpleSound::Play("button_click");
    Close(true);
}
