#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/events/endless_treasure/EndlessTreasure.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// One gift on the trail: its contents or a closed box, and the button that takes or buys it.
class EndlessTreasureItemView final : public Engine::Component
{
    DESCRIBE(EndlessTreasureItemView, Component, highlight, contents, box, button, buttonRoot, free, sold, price, check, checkParticle,
             lock, OnClickReceive, OnClickBox)

public:
    void Draw(int index, bool isNext);
    void EnableButton(bool isEnabled) { button->SetInteractable(isEnabled); }
    const EndlessTreasure::Gift& Gift() const { return gift; }

    Engine::Task<> ShowReceived();
    Engine::Tween& Disappear();
    Engine::Tween& Appear();
    void MoveInto(Engine::Node& slot);
    void LightUp(); // it is the next
    Engine::Task<> Unlock();

    void OnClickReceive();
    void OnClickBox();

    std::function<void()> WhenClaimed;

private:
    Engine::Task<> LetLateTapsPass();
    float PlaceScale() const;

    Engine::Weak<Engine::Image> highlight;
    Engine::Weak<RewardDrawerHolder> contents;
    Engine::Weak<Engine::Node> box, buttonRoot, free, sold, check, checkParticle;
    Engine::Weak<Engine::Button> button;
    Engine::Weak<Engine::Text> price;
    Engine::Animator lock{"lock", "unlock", "unlock_idle"};

    EndlessTreasure::Gift gift;
    int index = 0;
    bool isLocked = true;
};

/// The trail leads towards the player. He takes the gift in front of him, and the others come one place nearer.
class EndlessTreasurePopup final : public Popup<>
{
    DESCRIBE(EndlessTreasurePopup, BasePopupHandler, itemRoots, itemViews, tutorialHand, OnClickShowTutorial, OnClickReset, OnClickImport)

public:
    void OnWillEnter() override;
    void OnDidLeave() override { SideBarController::RedrawAll(); } // for the free gifts that come now
    bool UseBlocker() const override { return false; }
    std::vector<Sample> Samples() const override;

    void OnClickShowTutorial() { ShowHand().Start(); }
    void OnClickReset(); // only for testers, as is the next
    void OnClickImport();

private:
    void CloseAtTheEnd();
    void Draw();
    void OnClaimed() { Receive().Start(); }
    Engine::Task<> Receive();
    Engine::Task<> GoOn();
    Engine::Task<> MoveOn();
    Engine::Task<> ShowHand();

    std::vector<Engine::Weak<Engine::Node>> itemRoots; // from the front to the back
    std::vector<Engine::Weak<EndlessTreasureItemView>> itemViews; // the one in each place
    Engine::Weak<Engine::Node> tutorialHand;
    int shown = 0; // so many gifts lie behind the one in front
    bool isMoving = false;
};
