#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/events/endless_treasure/EndlessTreasure.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// One gift on the trail: its contents or a closed box, and the button that takes or buys it.
class EndlessTreasureItemView final : public Component
{
    DESCRIBE(EndlessTreasureItemView, Component, highlight, contents, box, button, buttonRoot, free, sold, price, check, checkParticle,
             lock, OnClickReceive, OnClickBox)

public:
    void Draw(int index, bool isNext);
    void EnableButton(bool isEnabled) { button->SetInteractable(isEnabled); }
    const EndlessTreasure::Gift& Gift() const { return gift; }

    Task<> ShowReceived();
    Tween& Disappear();
    Tween& Appear();
    void MoveInto(Node& slot);
    void LightUp(); // it is the next
    Task<> Unlock();

    void OnClickReceive();
    void OnClickBox();

    std::function<void()> WhenClaimed;

private:
    Task<> LetLateTapsPass();
    float PlaceScale() const;

    Weak<Image> highlight;
    Weak<RewardDrawerHolder> contents;
    Weak<Node> box, buttonRoot, free, sold, check, checkParticle;
    Weak<Button> button;
    Weak<Text> price;
    Animator lock{"lock", "unlock", "unlock_idle"};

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
    Task<> Receive();
    Task<> GoOn();
    Task<> MoveOn();
    Task<> ShowHand();

    std::vector<Weak<Node>> itemRoots; // from the front to the back
    std::vector<Weak<EndlessTreasureItemView>> itemViews; // the one in each place
    Weak<Node> tutorialHand;
    int shown = 0; // so many gifts lie behind the one in front
    bool isMoving = false;
};
