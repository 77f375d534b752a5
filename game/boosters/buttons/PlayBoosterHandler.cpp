/*
 * Runs the buttons for boosters used during a level. A tap selects a booster through
 * BoosterHelper; UseBooster then pays for it and drops the selection, and PlayBoosterAnimation
 * plays its effect while input is locked. The static isBoosterAnimating is shared, so an animation
 * started by one button blocks taps on all of them.
 */
#include "game/boosters/buttons/PlayBoosterHandler.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/use/BoosterAnimationHandlers.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "match3/play/PlayGameController.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;

REGISTER(PlayBoosterHandler)

void PlayBoosterHandler::OnUpdate()
{
    // Whether a tap is allowed depends on the state of the board, which can change without any
    // wallet or selection event, so it is checked on each update.
    if (CurrentGameData::PlaySceneHandler) UpdateBoosterInteractability();
}

/// Only while the board rests: one that is aimed during a move could be paid for and come when the board takes no hit.
bool PlayBoosterHandler::IsBoosterInteractable() const
{
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    return CurrentGameData::PlaySceneHandler && controller && controller->GetCurrentStateIndex() == GameStateIndex::READY &&
           !controller->IsBoardStateSwap() && BoosterHandler::IsBoosterInteractable();
}

void PlayBoosterHandler::Select() { BoosterHelper::SelectPlayBooster(this); }

void PlayBoosterHandler::OnClickBooster()
{
    if (!BoosterItem() || isBoosterAnimating) return;
    SimpleSound::Play("button_click");
    // The order matters: a locked booster only explains itself, and a selected one is let go
    // before usability is asked. A purchase is offered only for an unlocked, unselected booster
    // that cannot be used.
    if (!IsUnlocked()) ShowUnlockInfo();
    else if (BoosterHelper::GetSelectedPlayBoosterType() == boosterType) BoosterHelper::ClearSelectedPlayBooster();
    else if (IsUsable()) Select();
    else OfferPurchase();
    UpdateBooster();
}

// ---- its looks

void PlayBoosterHandler::UpdateBoosterStatus()
{
    const int count = BoosterItem() ? BoosterItem()->count : 0;
    // Locked goes before free, and free before the count: with 0 owned, a first attempt shows
    // infinityRoot and not the badge for an empty stock.
    if (!IsUnlocked()) ShowOnlyBadge(LockedRoot);
    else if (BoosterHelper::IsFirstAttempted(levelIndex, boosterType)) ShowOnlyBadge(infinityRoot);
    else ShowOnlyBadge(count >= 1 ? availableRoot : unavailableRoot);
    countText->SetText(std::to_string(count));
}

void PlayBoosterHandler::UpdateBoosterSelection()
{
    const auto controller = CurrentGameData::Controller<IHintsAtHammer>();
    SetActiveSelectRoot(boosterType == ::BoosterType::HAMMER && controller && controller->CanShowHammerHint());
    const bool isUnlocked = IsUnlocked();
    lockedImage->SetActive(!isUnlocked);
    LockedRoot->SetActive(!isUnlocked);
    boosterSprite->SetSprite(isUnlocked ? normalBoosterSprite : lockedBoosterSprite);
    lockedText->SetText(fmt::format("Lv{:02}", boosterInfo->GetMinLevelIndex()));
}

void PlayBoosterHandler::SetActiveSelectRoot(bool isActive)
{
    // Passing false does not always hide the frame: a free or selected booster keeps it.
    selectedRoot->SetActive(isActive || infinityRoot->IsActiveSelf() || BoosterHelper::SelectedPlayBooster().Get() == this);
}

// ---- its use

void PlayBoosterHandler::UseBooster()
{
    // The badge doubles as the record of a free use. If infinityRoot is active, no item is taken,
    // so UpdateBoosterStatus has to keep it right for the current level.
    if (!infinityRoot->IsActiveSelf()) BoosterHelper::ConsumeBoosterItem(BoosterHelper::GetBoosterItemId(boosterType));
    BoosterHelper::ClearSelectedPlayBooster();
}

// The tiles are taken by value because the coroutine needs them after it suspends; the view is a
// reference and must outlive the animation.
Task<> PlayBoosterHandler::PlayBoosterAnimation(View::PlayGameView& view, std::vector<Tile*> tiles)
{
    const Ptr<PlayBoosterInfo> info = Ptr<BoosterInfo>(boosterInfo).As<PlayBoosterInfo>();
    if (!info) co_return;
    const auto animationHandler = Q7NModule::VQPool::Pool::GetItem<BoosterAnimationHandler>(info->effectName);
    if (!Assertion::Check(bool(animationHandler), "(PlayBoosterAnimation) animationHandler is null!")) co_return;

    // It is paid for: a move before the hit would leave the board too busy to take it.
    const Q7NModule::Core::ScreenMultiLock lock;
    isBoosterAnimating = true;
    co_await animationHandler->HandleBoosterAnimation(view, tiles);
    isBoosterAnimating = false;
}
