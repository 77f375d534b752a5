/*
 * Shows how a level ended and keeps the records that depend on it. Both result popups first let
 * the base write the level number, then add their own text. A win clears the level's count of
 * failures, a failure raises it, and the ribbon only names a reason and closes by itself.
 */
#include "game/play/LevelEndPopups.h"

#include "game/data/CurrentGameData.h"
#include "game/data/PlayerInfo.h"
#include "game/data/UserLevelData.h"
#include "game/play/CustomPlayGameController.h"
#include "game/ui/ComingSoonPopup.h"

namespace Custom
{

REGISTER(LevelEndPopup)
REGISTER(ClearPopup)
REGISTER(FailPopup)
REGISTER(OutOfMoveRibbonPopup)

void LevelEndPopup::OnWillEnter() { levelText->SetText(Localized("LEVEL_NUMBER", LevelIndex())); }

void LevelEndPopup::OnClickReplay() { CurrentGameData::PlaySceneHandler->ReplayGame(); }

auto LevelEndPopup::Samples() const -> std::vector<Sample> { return {GameEndResult{PlayPageParam::OfLevel(12), GameEndReason::TIME_BOMB}}; }

// ---- cleared

void ClearPopup::OnWillEnter()
{
    LevelEndPopup::OnWillEnter();
    if (Param().playPageParam->LevelPlayMode == LevelPlayMode::Normal) FailCount::Reset(LevelIndex());
    const auto level = CurrentGameData::Controller<CustomPlayGameController>();
    // Shows 0 when no controller of this class is there.
    coinText->SetText(std::to_string(level ? level->BonusCoin() : 0));
}

void ClearPopup::OnClickNext()
{
    // After level 12 this asks for 13; an empty result means there is no such level.
    if (const Ref<PlayPageParam> next = PlayPageParam::OfLevel(LevelIndex() + 1)) CurrentGameData::PlaySceneHandler->PlayLevelOf(next);
    else PopupUtility::Show<ComingSoonPopup>();
}

// ---- not cleared

static std::string TextOf(GameEndReason reason)
{
    switch (reason)
    {
    case GameEndReason::MOVE: return Localized("FAIL_NO_MOVES");
    case GameEndReason::TIME_BOMB: return Localized("FAIL_TIME_BOMB");
    default: return Localized("FAIL_GAVE_UP");
    }
}

void FailPopup::OnWillEnter()
{
    LevelEndPopup::OnWillEnter();
    reasonText->SetText(TextOf(Param().endReason));
    // A level from the editor or of another mode shows its reason, but leaves first try, win
    // streak and failures untouched.
    if (Param().playPageParam->fromEdit || Param().playPageParam->LevelPlayMode != LevelPlayMode::Normal) return;
    PlayerInfo::UpdateFirstTryObject(LevelIndex(), false);
    PlayerInfo::SetWinStreakWithoutContinue(0);
    FailCount::Add(LevelIndex());
}

void OutOfMoveRibbonPopup::OnWillEnter() { reasonText->SetText(TextOf(Param())); }

void OutOfMoveRibbonPopup::OnDidEnter() { CloseSoon().Start(); }

Task<> OutOfMoveRibbonPopup::CloseSoon()
{
    // The wait is tied to the popup's use.
    co_await Frame.Delay(1.2, WhileInUse());
    Close();
}

}
