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
    Order GetOrder() const override { return {CanShowLockIcon() ? Order::Last : Order::VizudAzere}; }
    Engine::Task<> RedrawAsync() override;
    Engine::Task<> Anim();

private:
    void ShowBook(bool isOpen);
    Engine::Task<> AnimCollect();
    Engine::Task<> AnimScaleUpDown();

    Engine::Weak<GaugeWithText> gauge;
    Engine::Weak<Engine::Node> closedBook, openBook, fullBar; // the last two for a master
    Engine::Weak<Engine::Text> fullBarText;
    Engine::Weak<Engine::Node> page; // that flies in
    Engine::Vector3 start; // from here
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
    Engine::Weak<GaugeWithText> gauge;
    Engine::Weak<Engine::Text> description;
    std::vector<Engine::Weak<Engine::Node>> collecting, master; // what is there only before, and only as a master
    std::vector<Engine::Weak<Engine::Node>> pages; // one spell for each
    Engine::Weak<Engine::Node> okButton;
    Engine::Weak<EventLockButton> lockButton;
};

class VizudAzereTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(VizudAzereTutorialPopup, SequentialTutorialPopup, description1)

public:
    void OnWillEnter() override;

private:
    Engine::Weak<Engine::Text> description1;
};
