#pragma once

#include "engine/animation/Animation.h"
#include "game/events/common/EventViews.h"
#include "game/ui/GaugeWithText.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

class EventLockButton;

/// The book at the edge of the lobby. Each won level flies in as a page.
class VizudAzereIcon final : public EventIcon
{
    DESCRIBE(VizudAzereIcon, EventIcon, gauge, fullBar, fullBarText, closedBook, openBook, page, start)

public:
    Order GetOrder() const override { return {CanShowLockIcon() ? Order::Last : Order::Top}; }
    Task<> RedrawAsync() override;
    Task<> Anim();

private:
    void ShowBook(bool isOpen);
    Task<> AnimCollect();
    Task<> AnimScaleUpDown();

    Weak<GaugeWithText> gauge;
    Weak<Node> closedBook, openBook, fullBar; // the last two for a master
    Weak<Text> fullBarText;
    Weak<Node> page; // that flies in
    Vector3 start; // from here
    bool isAnim = false;
};

/// The book on its desk: how full it is, and the wizard once it is full. True when the player wants to play.
class VizudAzerePopup final : public Popup<Nothing, bool>
{
    DESCRIBE(VizudAzerePopup, BasePopupHandler, gauge, description, collecting, master, pages, okButton, lockButton, OnClickInfo,
             OnClickPlay)

public:
    void OnWillEnter() override;
    void OnDidLeave() override;
    bool HandleClickOutside() const override { return true; }
    bool UseCommonSound() const override { return false; } // a master's opens with another
    void OnClickInfo();
    void OnClickPlay();
    std::vector<Sample> Samples() const override;

private:
    Weak<GaugeWithText> gauge;
    Weak<Text> description;
    std::vector<Weak<Node>> collecting, master; // what is there only before, and only as a master
    std::vector<Weak<Node>> pages; // one spell for each
    Weak<Node> okButton;
    Weak<EventLockButton> lockButton;
};

class VizudAzereTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(VizudAzereTutorialPopup, SequentialTutorialPopup, description1)

public:
    void OnWillEnter() override;

private:
    Weak<Text> description1;
};
