#pragma once

#include "engine/input/Pointers.h"
#include "game/events/daily_dice_quest/BoardView.h"
#include "game/events/daily_dice_quest/DiceQuestList.h"
#include "game/events/daily_dice_quest/DiceStage.h"
#include "game/events/daily_dice_quest/DiceZoom.h"
#include "game/ui/CountBadge.h"
#include "game/ui/Popup.h"

namespace Custom::DailyDiceQuest
{

/// Throws a die, and says how many there are.
class DiceButton : public Component, public IPointerDown, public IPointerUp
{
    DESCRIBE(DiceButton, Component, countText, animator)

public:
    void Init();
    void SetCount(int count) { countText->SetText(std::to_string(count)); }
    void Down() { animator->Play("down"); }
    void Up();
    void OnArrive(bool hadNoDiceBefore); // new dice have flown to it
    void OnPointerDown(PointerEvent&) override { Play("clickBounce"); }
    void OnPointerUp(PointerEvent&) override { Play("clickBounce"); }

private:
    void Play(std::string_view state);

    Weak<Text> countText;
    Animator animator{"idle_hasDice",
                      "idle_hasNoDice",
                      "down",
                      "up_hasDice",
                      "up_hasNoDice",
                      "getDiceBounce_hasDice",
                      "getDiceBounce_hasNoDice",
                      "clickBounce_hasDice",
                      "clickBounce_hasNoDice"};
};

/// The event's one screen: a ring of biscuits on a meadow, with the day's quests below. It is opened with true for the first visit, and
/// answers true when the dice that were left have become coins.
class DailyDiceQuestMainPopup final : public Popup<bool, bool>
{
    DESCRIBE(DailyDiceQuestMainPopup, BasePopupHandler, zoom, quests, board, stage, diceButton, checkBoard, badge, finger, testers, prizes,
             treats, OnClickInfo, OnClickCheckBoard, OnClickDice, OnClickMeadow)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnDidLeave() override;
    bool UseBlocker() const override { return false; }
    void OnClickClose() override { TryClose().Start(); }
    std::vector<Sample> Samples() const override;

    void OnClickInfo();
    void OnClickCheckBoard(); // to the quests and back
    void OnClickDice();
    void OnClickMeadow() { zoom->TryZoomIn().Start(); }

private:
    Task<> Open();
    Task<> TryClose();
    void ShowBadge();

    Task<> Throw();
    Task<> ShowWalk();
    Task<> ExchangeAndClose();
    Task<> AccomplishQuests();
    Task<> HideDiceSoon();

    // ---- the first visit
    Task<> Teach();
    Task<> PointAtDice();
    Task<> PointAtQuests();
    Task<> PushQuestsAround(Cancellation::Token token);

    Weak<DiceZoom> zoom;
    Weak<DiceQuestList> quests;
    Weak<DiceBoardView> board;
    Weak<DiceStage> stage;
    Weak<DiceButton> diceButton;
    Weak<Node> checkBoard, finger, testers;
    Weak<CountBadge> badge;
    Animator prizes{"here", "leave", "gone", "return"}; // on the tray, until dice fall there
    Weak<RewardDrawerHolder> treats;
    bool isTutorial = false, isThrowing = false;
};

}
