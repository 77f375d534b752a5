/*
 * Plays a lesson over the board one step at a time. OnWillEnter locks the board's cascade and
 * finds the lesson, StartTutorial shows the first step, and CoWaitForPlayerInput then waits for
 * each step's trigger and calls ShowNextTutorial, until the steps run out and QuitTutorial marks
 * the lesson cleared and closes. OnTouch, OnSwap and a click to continue report input by lowering
 * isWaitingPlayerInput, which the waiting coroutine polls. Two cancellations divide the work:
 * waiting covers the pointer and the offer to skip and ends with the input, while step also covers
 * what follows the input.
 */
#include "game/flow/tutorial/TutorialPopup.h"

#include "engine/core/Patience.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/data/SimpleSound.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/GameState.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using Q7NModule::Core::ScreenMultiLock;
using Trigger = TutorialInfo::TutorialTrigger;

REGISTER(TutorialPopup)

static TutorialCell CellOf(const Tile& tile) { return {tile.X(), tile.Y()}; }

static bool IsInTutorialOrderInput(const TutorialInfo& info, const Tile& tile)
{
    // Takes the first board mask whether or not it is interactable, unlike
    // TutorialManager::CanClickTile, which wants an interactable one.
    return info.BoardMask() && info.BoardMask()->Holds(CellOf(tile));
}

/// The swap that the hand shows, either way round.
static bool IsTutorialOrderSwap(const TutorialInfo& info, const Tile& a, const Tile& b)
{
    using AnimType = TutorialInfoData::TutoAnimType;
    if (!info.tutorialAnimInfo || !info.tutorialAnimInfo->cell) return false;
    const TutorialCell from = *info.tutorialAnimInfo->cell;
    TutorialCell to = from;
    // HandMoveRight at (3, 4) gives (4, 4), so that pair passes in both orders. Up adds to y
    // because row 0 is the lowest. A click or an arrow shows no swap.
    switch (info.tutorialAnimInfo->animType)
    {
    case AnimType::HandMoveUp: ++to.y; break;
    case AnimType::HandMoveDown: --to.y; break;
    case AnimType::HandMoveLeft: --to.x; break;
    case AnimType::HandMoveRight: ++to.x; break;
    default: return false;
    }
    return (CellOf(a) == from && CellOf(b) == to) || (CellOf(a) == to && CellOf(b) == from);
}

// ---- what the board asks

const TutorialInfo* TutorialPopup::GetCurrentTutorialInfo()
{
    // Before the first step the index is -1, which as size_t is larger than any list; past the
    // last step it equals the size. Both give null, and ShowNextTutorial takes null as the end.
    if (!shown || !shown->tutorial || size_t(shown->currentTutoInfoIndex) >= shown->tutorial->tutorialInfos.size()) return nullptr;
    return &shown->tutorial->tutorialInfos[size_t(shown->currentTutoInfoIndex)];
}

bool TutorialPopup::IsWaitingPlayerSwap()
{
    const TutorialInfo* const info = GetCurrentTutorialInfo();
    return info && IsWaitingPlayerInput() && info->continueTrigger == Trigger::SWAP && info->tutorialAnimInfo &&
           info->tutorialAnimInfo->cell;
}

bool TutorialPopup::CanSwapTile(const Tile& a, const Tile& b)
{
    return IsWaitingPlayerSwap() && IsTutorialOrderSwap(*GetCurrentTutorialInfo(), a, b);
}

bool TutorialPopup::CanSelectTile(const Tile& tile)
{
    const TutorialInfo* const info = GetCurrentTutorialInfo();
    return info && (info->continueTrigger == Trigger::USE_BOOSTER || info->continueTrigger == Trigger::TOUCH_BOARD) &&
           IsInTutorialOrderInput(*info, tile);
}

bool TutorialPopup::CanClickBooster(BoosterType booster) const { return TutorialManager::CanClickBooster(booster); }

void TutorialPopup::EndInputWaitForce()
{
    // Lowers the flag and nothing more: CoWaitForPlayerInput sees it on a later poll and does the
    // rest.
    if (shown) shown->isWaitingPlayerInput = false;
}

void TutorialPopup::OnTouch(const Tile& tile)
{
    const TutorialInfo* const info = GetCurrentTutorialInfo();
    if (!info) return;
    // For TOUCH_BOARD the tile is not compared with the mask here; CanSelectTile does that.
    if (info->continueTrigger == Trigger::TOUCH_BOARD ||
        (info->continueTrigger == Trigger::CLICK_BOOSTER && IsInTutorialOrderInput(*info, tile)))
        EndInputWaitForce();
}

void TutorialPopup::OnSwap(const Tile& a, const Tile& b)
{
    if (CanSwapTile(a, b)) EndInputWaitForce();
}

// ---- opening and leaving

void TutorialPopup::OnCreated()
{
    BasePopupHandler::OnCreated();
    maskBgInitColor = maskBackground->GetColor();
    orgCanvasSortingLayerName = maskCanvas->GetSortingLayer();
    orgCanvasSortingOrder = maskCanvas->SortingOrder();
    orgPopupSortingOrder = Canvas()->SortingOrder();
    characterPlace = characterIcon->GetNode().LocalPosition();
}

void TutorialPopup::OnEnabled()
{
    shown = this;
    running = this;
}

/// Also for one that is put away without leaving.
void TutorialPopup::OnDisabled()
{
    shown = nullptr;
    running = nullptr;
    // Stops the coroutines that work on this popup, which could otherwise go on after it is put
    // away.
    step.Cancel();
    waiting.Cancel();
    descriptionMotion.Stop();
    UnlockCascade();
}

void TutorialPopup::OnWillEnter()
{
    SimpleSound::Play("popup_open");
    // ShowNextTutorial counts up before it reads the step, so -1 makes step 0 the first.
    currentTutoInfoIndex = -1;
    canPlay = isWaitingPlayerInput = isQuitting = false;
    step.Renew();
    if (!Param().controller) return Close();
    hideCharacter = Param().levelIndex == CharacterBoosterHelper::InitialUnlockLevel() + 1;
    if (hideCharacter) CharacterBoosterHelper::OnStartTutorial();
    // Kept so that UnlockCascade releases the same board that was locked, also when the lesson
    // below is missing and the popup closes at once.
    lockedController = Param().controller;
    lockedController->LockCascade();

    tutorial = TutorialManager::GetTutorial(Param().levelIndex, Param().type);
    if (!Assertion::Check(bool(tutorial), fmt::format("(TutorialPopup.OnWillEnter) Cannot Load Tutorial | Level: {0} | Mode: {1}",
                                                      Param().levelIndex, NameOf(CurrentGameData::Kind().mode))))
        return Close();
    ToggleMaskBackground(false, false).Start();
    ResetAllMasks();
    for (Node* part : {&descriptionRoot->GetNode(), skipButton.IfAlive(), characterMask.IfAlive()}) part->SetActive(false);
}

void TutorialPopup::OnWillLeave()
{
    // Cancelled before the rest is taken down, so that a pending wait does not show another step
    // on a popup that is leaving.
    step.Cancel();
    waiting.Cancel();
    canPlay = isWaitingPlayerInput = false;
    ReleaseCharacter();
    StopAnimation();
    descriptionMotion.Stop();
    ResetAllMasks();
    BoosterHelper::ClearSelectedPlayBooster(); // nothing would show any more that it is aimed
    MaskHandler::UpdateBoosterOrderInLayerToDefault(); // a lifted button would lie over the popups that follow
}

void TutorialPopup::OnDidLeave()
{
    SimpleSound::Play("popup");
    UnlockCascade();
}

void TutorialPopup::UnlockCascade()
{
    // OnDidLeave and OnDisabled both come here; emptying the member first means that the one lock
    // is released once. The weak reference is null if the board is already gone.
    if (const Weak<IPlayGameController> locked = std::exchange(lockedController, nullptr)) locked->UnlockCascade();
}

// ---- the steps

Task<> TutorialPopup::StartTutorial()
{
    // OnWillEnter may have closed the popup for want of a board or a lesson.
    if (!lockedController || !tutorial) co_return;
    {
        // The screen is locked for one frame, and the braces release it before the step is shown.
        const ScreenMultiLock lock;
        co_await Frame.Next(step.GetToken());
    }
    ShowNextTutorial();
}

void TutorialPopup::ShowNextTutorial()
{
    // A wait that ends while the closing fades run must not open another step.
    if (isQuitting) return;
    Q7NLogger::Log("Called TutorialPopup:ShowNextTutorialInfo()");
    // The exit callback belongs to the step being left, so it runs before the index moves.
    if (const TutorialInfo* left = GetCurrentTutorialInfo(); left && left->onPhaseExit) Guard(left->onPhaseExit);
    ++currentTutoInfoIndex;
    const TutorialInfo* const info = GetCurrentTutorialInfo();
    if (!info) return QuitTutorial().Start();
    if (info->onPhaseEnter) Guard(info->onPhaseEnter);
    LogHelper::SendConnectionLog(fmt::format("Tutorial_{0}_{1}", Param().levelIndex, currentTutoInfoIndex + 1));
    UpdateTutorialInfos(*info);
}

static bool HasSomethingToWaitFor(const TutorialInfo& info)
{
    // A step that asks for a swap but has just a NotInteractable board mask gives the player
    // nothing to do: no wait is started, and OfferSkipWhenStuck brings the skip button.
    return info.continueTrigger == Trigger::CLICK_CONTINUE || info.Mask(MaskInfo::Kind::TileInteractable) ||
           info.Mask(MaskInfo::Kind::BoosterActive);
}

void TutorialPopup::UpdateTutorialInfos(const TutorialInfo& info)
{
    step.Renew();
    waiting.Renew();
    Guard([&] { UpdateDescription(info); });
    StopAnimation();
    if (info.tutorialAnimInfo) PlayAnimation(*info.tutorialAnimInfo, waiting.GetToken()).Start();
    Guard([&] { UpdateMasks(info.maskInfos); });
    canPlay = info.Mask(MaskInfo::Kind::TileInteractable) != nullptr;
    // Where a tap would end the whole lesson, a button says so, in place of the words that a tap goes on.
    skipButton->SetActive(CanClickContinue(info) && info.continueTrigger != Trigger::CLICK_CONTINUE);
    OfferSkipWhenStuck(waiting.GetToken()).Start();
    if (HasSomethingToWaitFor(info)) CoWaitForPlayerInput(info.continueTrigger, step.GetToken()).Start();
}

Task<> TutorialPopup::CoWaitForPlayerInput(Trigger trigger, Cancellation::Token token)
{
    // These three can set the board in motion, so the next step waits until it has settled; the
    // other triggers go on at once.
    const bool isAction = trigger == Trigger::SWAP || trigger == Trigger::USE_BOOSTER || trigger == Trigger::TOUCH_BOARD;
    if (isAction || trigger == Trigger::CLICK_CONTINUE || trigger == Trigger::SWITCH_READY)
    {
        isWaitingPlayerInput = true;
        co_await Frame.Until([this] { return !isWaitingPlayerInput; }, token);
        ResetAll(isAction);
    }
    else if (trigger == Trigger::CLICK_BOOSTER)
    {
        // This wait ends when a play booster is selected, not through isWaitingPlayerInput.
        co_await Frame.Until([] { return BoosterHelper::GetSelectedPlayBoosterType() != BoosterType::NONE; }, token);
        MaskHandler::UpdateBoosterOrderInLayerToDefault();
        ResetAll(false);
    }
    else Q7NLogger::LogError("Unknown continue trigger!!");

    if (isAction)
    {
        const bool goesOn = co_await CoWaitForBoardReady(token);
        // The popup may have been left meanwhile; then neither quitting nor the next step may
        // follow.
        token.ThrowIfCancelled();
        if (!goesOn) co_return co_await QuitTutorial();
        co_await Frame.Delay(GameParameters().tutorialWaitTime, token);
    }
    ShowNextTutorial();
}

Task<bool> TutorialPopup::CoWaitForBoardReady(Cancellation::Token token)
{
    const auto isReady = [this] { return lockedController && lockedController->GetCurrentStateIndex() == GameStateIndex::READY; };
    const auto isOver = [this] { return !lockedController || CurrentGameData::PlaySceneHandler->IsGameEnd(); };
    co_await Frame.Until([] { return !CustomPlayGameView::IsMergeAnimating() && !ScreenMultiLock::IsLock(); },
                         token); // or a booster is swung, which may take longer than the second below
    // Right after the input the board may still be READY, and the wait below would then pass
    // before the move has begun. So it gets up to a second to leave READY; an input that moves
    // nothing just uses up that second.
    co_await AtMost(1, [&] { return !isReady(); }, token);
    co_await Frame.Until([&] { return isReady() || isOver(); }, token);
    co_return !isOver();
}

void TutorialPopup::ResetAll(bool playAnim)
{
    // Leaves step alone, since the coroutine that calls this runs under it and still has to reach
    // the next step.
    waiting.Cancel();
    canPlay = false;
    skipButton->SetActive(false);
    ToggleMaskBackground(false, playAnim).Start();
    ResetAllMasks();
    StopAnimation();
    FadeOutDescription().Start();
}

void TutorialPopup::OnClickContinueOrSkip()
{
    if (isQuitting) return;
    const auto goOn = [this]
    {
        StopAnimation();
        // CLICK_CONTINUE goes on to the next step through the waiting coroutine; under another
        // trigger the same click gives up the whole lesson.
        if (const TutorialInfo* info = GetCurrentTutorialInfo(); info && info->continueTrigger == Trigger::CLICK_CONTINUE)
            return EndInputWaitForce();
        LogHelper::SendConnectionLog(fmt::format("Tutorial_{0}_skip", Param().levelIndex));
        QuitTutorial().Start();
    };
    ReportFailure("TutorialPopup.OnClickContinueOrSkip", goOn,
                  [this](const std::exception& failure) { return Format("{0} | instance: {1}", ShortName(typeid(failure)), IsAlive()); });
}

Task<> TutorialPopup::QuitTutorial()
{
    // Set first: it makes ShowNextTutorial and further clicks do nothing while the fades run.
    isQuitting = true;
    step.Cancel();
    waiting.Cancel();
    canPlay = isWaitingPlayerInput = false;
    skipButton->SetActive(false);
    StopAnimation();
    ResetAllMasks();
    // Done before the fades are awaited, so it does not depend on their finishing. A skipped
    // lesson counts as cleared too.
    if (tutorial) TutorialManager::SetTutorialCleared(*tutorial);
    co_await All(std::vector{FadeOutDescription(), ToggleMaskBackground(false, true)});
    Close();
}

// ---- the ways on

bool TutorialPopup::CanClickContinue(const TutorialInfo& info) const
{
    const Trigger trigger = info.continueTrigger;
    if (tutorial->type == Tutorial::Type::READY || trigger == Trigger::CLICK_CONTINUE) return true;
    if (trigger == Trigger::SWAP || trigger == Trigger::USE_BOOSTER || trigger == Trigger::SWITCH_READY) return false;
    // Left here are CLICK_BOOSTER, CLICK_SKIP and TOUCH_BOARD. The first mask that is not a side
    // decides: a booster gives false, another kind true. With no such mask the answer is false.
    for (const MaskInfo& mask : info.maskInfos)
        if (mask.kind != MaskInfo::Kind::TileSide) return !mask.IsBooster();
    return false;
}

/// The board may have been shuffled, the level won meanwhile, or changed since its lesson was written.
bool TutorialPopup::CanBeFinished(const TutorialInfo& info) const
{
    if (!lockedController || !HasSomethingToWaitFor(info)) return false;
    IPlayGameController& board = *lockedController;
    // Looks at the step on show, so info must be that same step.
    const auto isOpen = [](const Tile* tile) { return TutorialManager::CanClickTile(CellOf(*tile)); };
    switch (info.continueTrigger)
    {
    case Trigger::CLICK_CONTINUE: return !info.description.empty();
    case Trigger::CLICK_BOOSTER:
        return std::ranges::any_of(BoosterData::PlayBoosterTypes, [this](BoosterType type)
        { return TutorialManager::CanClickBooster(type) && BoosterHelper::IsBoosterUsable(type, Param().levelIndex); });
    case Trigger::TOUCH_BOARD: return std::ranges::any_of(board.PlayingTiles(), isOpen);
    case Trigger::USE_BOOSTER:
        // Needs a booster still selected as well as an open tile that accepts it; once the
        // selection is lost, the step counts as stuck.
        return BoosterHelper::SelectedPlayBoosterAbility() && std::ranges::any_of(board.PlayingTiles(), [&](Tile* tile)
        { return isOpen(tile) && CustomTileExtension::CanUseBooster(tile); });
    default:
        // Goes through the moves that the board offers and accepts one with two open input tiles.
        // While a pointed swap is awaited it must be that very swap.
        for (const Ref<IInteraction>& move : board.Initializer().InteractionStrategy().CreateInteractionInfos(board, {}))
        {
            const std::vector<Tile*> tiles = move->InputTiles();
            if (tiles.size() == 2 && std::ranges::all_of(tiles, isOpen) && (!IsWaitingPlayerSwap() || CanSwapTile(*tiles[0], *tiles[1])))
                return true;
        }
        return false;
    }
}

Task<> TutorialPopup::OfferSkipWhenStuck(Cancellation::Token token)
{
    while (true)
    {
        co_await Frame.Delay(1, token);
        // While the board is in motion its tiles are still changing, so the check is put off. A
        // board that is gone is not waited for: CanBeFinished then returns false and the button
        // appears.
        if (lockedController && lockedController->GetCurrentStateIndex() != GameStateIndex::READY) continue;
        if (!Guard([this] { return CanBeFinished(*GetCurrentTutorialInfo()); })) break;
    }
    skipButton->SetActive(true);
}
