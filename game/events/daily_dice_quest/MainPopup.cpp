/*
 * Runs the event's main screen, from entering and the first lesson to throws, quests and closing.
 * A throw asks the event for the faces first, and then the stage shows them and the board the
 * walk. When quests bring new dice, a small popup flies them to the button. The longer steps are
 * coroutines that lock the screen while they play, and several check after a wait that the popup
 * is still there before they go on.
 */
#include "game/events/daily_dice_quest/MainPopup.h"

#include "engine/core/Clock.h"
#include "engine/core/Underway.h"
#include "engine/input/Input.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/SimpleSound.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/events/daily_dice_quest/DiceCheats.h"
#include "game/events/daily_dice_quest/SmallPopups.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/ui/ToastMessageAnim.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenLocksLifted, Q7NModule::Core::ScreenMultiLock;
using UITutorial::UITutorialPopup;

namespace Custom::DailyDiceQuest
{

REGISTER(DiceButton)
REGISTER(DailyDiceQuestMainPopup)

// ---- the button

static constexpr const char* diceTrigger = "DailyDiceQuestPopupDiceButton";

// Adds the ending that fits, so "up" becomes up_hasDice while a throw is possible. The state
// "down" has no such pair and is played directly.
void DiceButton::Play(std::string_view state)
{
    animator->Play(fmt::format("{}_{}", state, TheEvent().CanRollDice() ? "hasDice" : "hasNoDice"));
}

void DiceButton::Init()
{
    Play("idle");
    SetCount(TheEvent().Dices.MyDiceCount());
}

void DiceButton::Up() { Play("up"); }

// The caller says how it was before, because the event's count holds the new dice already when
// they land here.
void DiceButton::OnArrive(bool hadNoDiceBefore)
{
    animator->Play(hadNoDiceBefore ? "getDiceBounce_hasNoDice" : "getDiceBounce_hasDice");
    SetCount(TheEvent().Dices.MyDiceCount());
}

// ---- coming and going

void DailyDiceQuestMainPopup::OnWillEnter()
{
    if (TheEvent().IsPlayingNow()) quests->Initialize();
    ShowPopupCheats(*testers, *stage);
    stage->WarmUp();
    finger->SetActive(false);
    zoom->Initialize();
    diceButton->Init();
    checkBoard->SetActive(!TheEvent().IsClearCurrentSeason());
    ShowBadge();
    board->Initialize();
    treats->SetDrawers(TheEvent().Board.Chest().Rewards(), 0.8f);
    prizes->Play(TheEvent().Board.Chest().IsClaimed() ? "gone" : "here");
    // Throw puts the button down, and this brings it up again. Both handlers are removed in
    // OnDidLeave.
    board->Arrived.Add(*this, [this] { diceButton->Up(); });
    TheEvent().OnQuestProgressAdvanced.Add(*this, &DailyDiceQuestMainPopup::ShowBadge);
}

void DailyDiceQuestMainPopup::OnDidEnter()
{
    if (TheEvent().IsClearCurrentSeason())
    {
        SimpleSound::Play("cute_woo_wee");
        board->ShowToastMessageWhenClear();
    }
    Open().Start();
}

void DailyDiceQuestMainPopup::OnDidLeave()
{
    board->Arrived.Remove(*this);
    TheEvent().OnQuestProgressAdvanced.Remove(*this);
}

Task<> DailyDiceQuestMainPopup::Open()
{
    isTutorial = Param();
    // The first visit runs the lesson alone: neither an unshown walk nor claimable quests are
    // looked for here.
    if (isTutorial)
    {
        co_await Teach();
        isTutorial = false;
        co_return;
    }
    if (TheEvent().IsClearCurrentSeason()) co_return;
    if (TheEvent().Board.IsWalkToShow()) co_await ShowWalk().OrThrow(); // the game has ended before he saw it
    if (!TheEvent().IsClearCurrentSeason() && TheEvent().ClaimableQuestCount() > 0) co_await AccomplishQuests();
}

void DailyDiceQuestMainPopup::ShowBadge() { badge->Show(TheEvent().ClaimableQuestCount()); }

Task<> DailyDiceQuestMainPopup::TryClose()
{
    if (!TheEvent().CanExposeEndPopup()) co_return Close();
    if (co_await PopupUtility::ShowAsync<DailyDiceQuestQuitPopup>()) co_await ExchangeAndClose();
}

Task<> DailyDiceQuestMainPopup::ExchangeAndClose()
{
    {
        // ShowWalk comes here with the screen locked, and the player has to be able to tap the
        // popup. The scope ends before Close, so the locks are lifted for the popup alone.
        const ScreenLocksLifted lifted;
        co_await PopupUtility::ShowAsync<DailyDiceQuestRemainingDicePopup>();
    }
    Close(true);
}

// ---- the buttons

void DailyDiceQuestMainPopup::OnClickInfo() { PopupUtility::Show<DailyDiceQuestTutorialPopup>(); }

void DailyDiceQuestMainPopup::OnClickCheckBoard()
{
    if (zoom->CurrentZoomType() == DiceZoom::ZoomType::In) AccomplishQuests().Start();
    else zoom->TryZoomIn().Start();
}

void DailyDiceQuestMainPopup::OnClickDice()
{
    // Sent whichever way the click goes on, since PointAtDice waits for this key both with dice
    // and without.
    UITutorial::SetTrigger(diceTrigger);
    if (TheEvent().CanRollDice()) return Throw().Start();
    if (!isTutorial && !TheEvent().IsClearCurrentSeason())
        ToastMessageAnim::ShowOnPopup(Localized("DICE_COMPLETE_QUESTS"), diceButton->GetNode(), ToastMessageAnim::TextColor::Purple, 1);
    AccomplishQuests().Start();
}

// ---- a throw

Task<> DailyDiceQuestMainPopup::Throw()
{
    // Teach waits until isThrowing is false again; as a local object this clears it on every way
    // out, the early return and exceptions included.
    const Underway running(isThrowing);
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    // The count drops at once, before the zoom, though OnRollDice is called only after it: 3 reads
    // as 2 straight away, and 0 stays 0.
    diceButton->SetCount(std::max(TheEvent().Dices.MyDiceCount() - 1, 0));
    co_await zoom->TryZoomIn();
    WhileInUse().ThrowIfCancelled();
    diceButton->Down();
    const std::optional<Dice::Faces> faces = TheEvent().OnRollDice();
    if (!faces) co_return;
    prizes->Play("leave");
    stage->GetNode().SetPosition(board->GetNode().Position()); // over the tray, wherever the screen's shape has put that
    co_await stage->Throw(*faces).OrThrow();
    WhileInUse().ThrowIfCancelled();
    // Not awaited, so the walk begins while the dice still lie there for half a second.
    HideDiceSoon().Start();
    co_await ShowWalk().OrThrow();
}

Task<> DailyDiceQuestMainPopup::HideDiceSoon()
{
    co_await Frame.Delay(0.5, stage->WhileEnabled());
    stage->Hide();
    if (!TheEvent().Board.Chest().IsClaimed()) prizes->Play("return");
}

/// The move that has been made, and what follows from it.
Task<> DailyDiceQuestMainPopup::ShowWalk()
{
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    co_await board->PlayBoardGame(0).OrThrow();
    if (TheEvent().CanExposeRemainingDicePopup()) co_await ExchangeAndClose();
    else if (TheEvent().IsClearCurrentSeason()) Close();
    DataSyncMediator::UpdateData(true); // or his other phones show it again
}

// ---- quests

Task<> DailyDiceQuestMainPopup::AccomplishQuests()
{
    quests->SetPositionOrderIndexListBySort();
    // Asked only from the near layout, because TryZoomOut also answers false when the meadow is
    // already shown, and the quests would then be skipped.
    if (zoom->CurrentZoomType() == DiceZoom::ZoomType::In && !co_await zoom->TryZoomOut()) co_return;
    const auto isOpen = PopupUtility::IsOpening<DailyDiceQuestMainPopup>;
    if (!isOpen()) co_return; // he has closed it on the way: what is done is celebrated the next time
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    co_await quests->AnimProgressQuestItems();
    if (!isOpen()) co_return;
    const int before = TheEvent().Dices.MyDiceCount();
    co_await quests->AnimIfCompleteQuestItems().OrThrow();
    const int now = TheEvent().Dices.MyDiceCount();
    DataSyncMediator::UpdateData(true);
    if (now == before) co_return;
    // The flight ends later, so the button is held weakly and the old state is kept by value.
    // Going from 0 to 2 dice, the popup gets a count of 2 and hadNone is true.
    const auto arrive = [button = diceButton, hadNone = before == 0]
    {
        if (button) button->OnArrive(hadNone);
    };
    co_await PopupUtility::ShowAsync<DailyDiceQuestGainDicePopup>({now - before, diceButton->GetNode().Position(), arrive});
}

// ---- the first visit

Task<> DailyDiceQuestMainPopup::Teach()
{
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(1.5, WhileEnabled());
    }
    co_await PopupUtility::ShowAsync<DailyDiceQuestTutorialPopup>();
    WhileInUse().ThrowIfCancelled();
    co_await PointAtDice();
    // The first click has started Throw; its walk has to be over before the button is pointed at
    // again.
    co_await Frame.Until([this] { return !isThrowing; }, WhileEnabled());
    co_await PointAtDice(); // there is none left, so he sees the quests
    co_await Frame.Until([this] { return !zoom->IsAnim(); }, WhileEnabled());
    co_await PointAtQuests();
}

Task<> DailyDiceQuestMainPopup::PointAtDice()
{
    UITutorial::Step step;
    step.showOnMask = &diceButton->GetNode();
    step.enableTouchOnMask = true;
    step.fingerPosition = diceButton->GetNode().Position();
    step.triggerKey = diceTrigger;
    step.allowedToTouchOtherPlace = false;
    co_await PopupUtility::ShowAsync<UITutorialPopup>(std::vector{step});
}

Task<> DailyDiceQuestMainPopup::PointAtQuests()
{
    Cancellation pushing;
    UITutorial::Step show;
    show.showOnMask = &quests->Scroll().GetNode();
    show.enableTouchOnMask = true;
    show.allowedToTouchOtherPlace = false;
    // Ends the endless push when the step is over; PushQuestsAround then hides the finger and
    // gives the scrolling back.
    show.callbackAfter = [&pushing] { pushing.Cancel(); };
    PushQuestsAround(pushing.GetToken()).Start();
    co_await PopupUtility::ShowAsync<UITutorialPopup>(std::vector{show});
    WhileInUse().ThrowIfCancelled();

    UITutorial::Step tell;
    tell.showOnMask = &quests->Scroll().GetNode();
    tell.showCurtain = true;
    tell.enableTouchOnMask = true;
    tell.message = Localized("DICE_CLEAR_QUESTS");
    co_await PopupUtility::ShowAsync<UITutorialPopup>(std::vector{tell});
}

/// A finger pulls the row to and fro, until the token is cancelled.
Task<> DailyDiceQuestMainPopup::PushQuestsAround(Cancellation::Token token)
{
    // Its destructor restores the row however the coroutine ends, by cancellation or with the
    // popup. The references are weak because the nodes may be gone by then.
    struct Shown
    {
        Weak<Node> finger;
        Weak<ScrollView> scroll;
        ~Shown()
        {
            if (finger) finger->SetActive(false);
            if (scroll) scroll->SetEnabled(true);
        }
    } const shown{finger, &quests->Scroll()};
    constexpr float start = 190;
    quests->Scroll().SetEnabled(false);
    finger->SetAnchoredPosition({start, 50, 0});
    finger->SetActive(true);

    Node& content = quests->Scroll().Content();
    const float left = content.AnchoredPosition().x;
    Sequence& push = Sequence::Make();
    push.Append(RotateTo(*finger, -15, 0.15f)).Append(RotateTo(*finger, 0, 0.15f));
    // Each x counts from the resting place, not from the step before: the finger goes to 240, 40,
    // 290 and back to 190. The closing 0 lets the next loop begin without a jump.
    for (const auto& [x, seconds] : {std::pair(50.f, 0.3f), {-150.f, 0.5f}, {100.f, 0.9f}, {0.f, 0.3f}})
        push.Append(MoveAnchoredTo(content, Axis::X, left + x, seconds)).Join(MoveAnchoredTo(*finger, Axis::X, start + x, seconds));
    push.Wait(0.7f);
    co_await push.SetLoops(-1).SetTarget(*this).Ended(token);
}

auto DailyDiceQuestMainPopup::Samples() const -> std::vector<Sample>
{
    // Both samples open as a later visit, with three dice given; they differ only in whether the
    // chest is claimed.
    const auto of = [](bool isWon)
    {
        return Sample(false, [isWon]
        {
            SeasonRecord::OnlyEvents.reset(); // a day is on
            PlayerInfo::SetHighestClear(40, true);
            TheEvent().ForceReset();
            TheEvent().Dices.OnGetDice(3);
            TheEvent().Board.Chest().IsClaimed = isWon;
        });
    };
    return {of(false), of(true)};
}

}
