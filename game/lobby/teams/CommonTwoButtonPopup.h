#pragma once

#include "game/ui/Popup.h"

/// What is asked, in the player's language.
struct TwoButtonQuestion
{
    std::string title, message, greenButtonText, redButtonText;
};

enum class TwoButtonAnswer { None, Green, Red }; // None: he has closed it

/// Asks the player whether he means it.
class CommonTwoButtonPopup : public Popup<TwoButtonQuestion, TwoButtonAnswer>
{
    DESCRIBE(CommonTwoButtonPopup, BasePopupHandler, greenText, redText, message, title, OnClickGreen, OnClickRed)

public:
    void OnWillEnter() override;
    void OnClickGreen() { Close(TwoButtonAnswer::Green); }
    void OnClickRed() { Close(TwoButtonAnswer::Red); }
    std::vector<Sample> Samples() const override;

private:
    Weak<Text> greenText, redText, message, title;
};
