#pragma once

#include "game/ui/Popup.h"

/// Asks whether a ticket is to be spent on so many moves. Its caller spends it.
class ContinueTicketConfirmPopup : public Popup<int, bool>
{
    DESCRIBE(ContinueTicketConfirmPopup, BasePopupHandler, countText, descText, OnClickUse)

public:
    static constexpr std::string_view DescTextKey = "CONTINUE_POPUP_DESC";

    void OnWillEnter() override;
    void OnClickUse();
    std::vector<Sample> Samples() const override { return {225}; }

private:
    Weak<Text> countText, descText;
};
