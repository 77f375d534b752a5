#pragma once

#include "engine/core/DateTime.h"
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/data/PlayerPrefsHelper.h"

/// The button through which an event is entered, with its timer or the reason why it is shut.
class EventItem : public Component
{
    DESCRIBE(EventItem, Component, openButton, message, lockedMessage, timerGo, openButtonImage, openButtonText)

public:
    static constexpr int DrawOrderPriority1st = 1000000, DrawOrderPriority2nd = 100000, DrawOrderPriority3rd = 10000;

    virtual bool CanShow() const { return true; }
    virtual bool IsAvailable() const = 0;
    virtual bool IsAvailableLevel() const;
    virtual int UnlockLevel() const = 0; // so many levels must be cleared
    virtual bool NeedShowNoti() const { return false; }
    virtual void Redraw();
    virtual void OnClickOpen();

    DateTime LastClickTime() const;
    void SetLastClickTime(DateTime value);
    bool DidClickToday() const { return LastClickTime().Date() == PlayerPrefsHelper::Today(); }

    int DrawOrder(); // the higher, the earlier; it is kept for a tenth of a second

protected:
    void OnCreated() override;
    void OnEnabled() override; // it is drawn anew each day; who replaces both has other news
    void OnDisabled() override;
    virtual int CalculateDrawOrder();
    void SetButtonEnable();
    Task<> ClearCachedDrawOrder();

    Weak<Button> openButton;
    Weak<Text> message, lockedMessage, openButtonText;
    Weak<Node> timerGo;
    Weak<Image> openButtonImage;

private:
    std::string ClickTimeKey() const { return ShortName(typeid(*this)) + "_LAST_CLICK_TIME"; }

    std::optional<int> cachedDrawOrder;
};
