#pragma once

#include "game/ui/Popup.h"

/// A purchase went through.
class BuySuccessPopup : public Popup<>, public IHoldsLobbyRedraw
{
    DESCRIBE(BuySuccessPopup, BasePopupHandler)

public:
    bool HandleClickOutside() const override { return true; }
    static void Owe(); // it has come when its seller was gone: the player hears of it in the lobby, unless somebody tells him before
    static void Told();
    void OnWillEnter() override;
};

/// He has paid, and not all of it could be given. What is missing comes with the next start.
class BuyLatePopup : public Popup<>, public IHoldsLobbyRedraw
{
    DESCRIBE(BuyLatePopup, BasePopupHandler)

public:
    bool HandleClickOutside() const override { return true; }
};

/// A purchase failed; it says so, or that the device is offline.
class BuyFailPopup : public Popup<>, public IHoldsLobbyRedraw
{
    DESCRIBE(BuyFailPopup, BasePopupHandler, networkRoot, buyFailRoot)

public:
    bool HandleClickOutside() const override { return true; }
    void OnWillEnter() override;

private:
    Weak<Node> networkRoot, buyFailRoot;
};
