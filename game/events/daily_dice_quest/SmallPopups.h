#pragma once

#include "engine/drawing/Mesh.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/EventLocks.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

namespace Custom::DailyDiceQuest
{

/// Before the player has cleared enough levels.
class DailyDiceQuestLockPopup final : public Popup<>
{
    DESCRIBE(DailyDiceQuestLockPopup, BasePopupHandler, lockButton, OnClickInfo)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    void OnClickInfo();

private:
    Weak<EventLockButton> lockButton;
};

/// Shows what the dice that are left are worth.
class DiceWorthView : public Component
{
    DESCRIBE(DiceWorthView, Component, diceCount, reward)

public:
    void Draw();

private:
    Weak<Text> diceCount;
    Weak<RewardDrawer> reward;
};

/// Asks whether the player gives his dice of a day that is over away. True when he does.
class DailyDiceQuestQuitPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(DailyDiceQuestQuitPopup, BasePopupHandler, worth, OnClickQuit)

public:
    void OnWillEnter() override { worth->Draw(); }
    std::vector<Sample> Samples() const override;
    void OnClickQuit() { Close(true); }

private:
    Weak<DiceWorthView> worth;
};

/// Changes the dice that are left into coins, at a tap anywhere.
class DailyDiceQuestRemainingDicePopup final : public Popup<>
{
    DESCRIBE(DailyDiceQuestRemainingDicePopup, BasePopupHandler, worth, OnClickOutside)

public:
    void OnWillEnter() override { worth->Draw(); }
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override;
    void OnClickOutside() override;
    void OnPointerClick(PointerEvent&) override { OnClickOutside(); }

private:
    Weak<DiceWorthView> worth;
    bool isChanged = false;
};

/// What lies in the chest.
class DailyDiceQuestChestRewardPopup final : public Popup<RewardInfos>
{
    DESCRIBE(DailyDiceQuestChestRewardPopup, BasePopupHandler, rewardDrawers, OnClickClaim)

public:
    void OnWillEnter() override;
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override;
    void OnClickClaim() { Close(); }

private:
    std::vector<Weak<RewardDrawer>> rewardDrawers;
};

/// How the dice come, and where they lead.
class DailyDiceQuestTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(DailyDiceQuestTutorialPopup, SequentialTutorialPopup)
};

struct GainedDice
{
    int count = 0;
    Vector3 destination; // in the world
    std::function<void()> onArrive = [] {}; // there, while the popup is still open
};

/// New dice tumble into the middle and fly to their button.
class DailyDiceQuestGainDicePopup final : public Popup<GainedDice>
{
    DESCRIBE(DailyDiceQuestGainDicePopup, BasePopupHandler, curtain, curtainAlpha, badge, count, space)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { ShowAndClose().Start(); }
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override { return {}; }

private:
    Task<> ShowAndClose();
    Task<> ShowDice();

    Weak<Image> curtain;
    float curtainAlpha = 0.75f;
    Weak<Node> badge, space; // the second has the free middle of the screen
    Weak<Text> count;
};

/// Turns without end, and shows a sugar die.
class SpinningDie : public Component
{
    DESCRIBE(SpinningDie, Component)

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    Vector3 axis;
};

}
