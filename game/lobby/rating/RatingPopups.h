#pragma once

#include "game/ui/Popup.h"

/// Asks whether the player likes the game. No answer when he only closes it.
class HavingFunPopup : public Popup<Nothing, std::optional<bool>>
{
    DESCRIBE(HavingFunPopup, BasePopupHandler, OnClickYes, OnClickNo)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    void OnClickYes() { Answer(true); }
    void OnClickNo() { Answer(false); }

private:
    void Answer(bool isClickYes);
};

/// For him who does.
class RateUsPopup : public Popup<>
{
    DESCRIBE(RateUsPopup, BasePopupHandler, OnClickYes, OnClickNo)

public:
    bool HandleClickOutside() const override { return true; }
    void OnClickYes();
    void OnClickNo() { OnClickClose(); }
};

/// For him who does not.
class SendUsFeedbackPopup : public Popup<>
{
    DESCRIBE(SendUsFeedbackPopup, BasePopupHandler, OnClickYes, OnClickNo)

public:
    bool HandleClickOutside() const override { return true; }
    void OnClickYes();
    void OnClickNo() { OnClickClose(); }
};
