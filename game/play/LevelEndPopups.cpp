#include "game/play/LevelEndPopups.h"

#include "game/data/CurrentGameData.h"
#include "game/data/PlayerInfo.h"
#include "game/data/UserLevelData.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/LevelRoad.h"
#include "game/ui/PopupUtility.h"

namespace Custom
{

REGISTER(LevelEndPopup)
REGISTER(ClearPopup)
REGISTER(FailPopup)
REGISTER(OutOfMoveRibbonPopup)

void LevelEndPopup::OnWillEnter(const std::any& param)
{
    BasePopupHandler::OnWillEnter(param);
    result = std::any_cast<const GameEndResult&>(param);
    levelText->SetText(Localized("LEVEL_NUMBER", LevelIndex()));
}

void LevelEndPopup::OnClickReplay() { CurrentGameData::PlaySceneHandler->ReplayGame(); }

// ---- cleared

void ClearPopup::OnWillEnter(const std::any& param)
{
    LevelEndPopup::OnWillEnter(param);
    if (Result().playPageParam->LevelPlayMode == LevelPlayMode::Normal) FailCount::Reset(LevelIndex());
    const auto level = CurrentGameData::Controller<CustomPlayGameController>();
    coinText->SetText(std::to_string(level ? level->BonusCoin() : 0));
}

void ClearPopup::OnClickNext()
{
    if (const Ref<PlayPageParam> next = LevelRoad::Level(LevelIndex() + 1)) CurrentGameData::PlaySceneHandler->PlayLevelOf(next);
    else PopupUtility::Show("ComingSoonPopup");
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

void FailPopup::OnWillEnter(const std::any& param)
{
    LevelEndPopup::OnWillEnter(param);
    reasonText->SetText(TextOf(Result().endReason));
    if (Result().playPageParam->fromEdit || Result().playPageParam->LevelPlayMode != LevelPlayMode::Normal) return;
    PlayerInfo::UpdateFirstTryObject(LevelIndex(), false);
    PlayerInfo::SetWinStreakWithoutContinue(0);
    FailCount::Add(LevelIndex());
}

void OutOfMoveRibbonPopup::OnWillEnter(const std::any& param)
{
    BasePopupHandler::OnWillEnter(param);
    reasonText->SetText(TextOf(std::any_cast<GameEndReason>(param)));
}

void OutOfMoveRibbonPopup::OnDidEnter(const std::any& param)
{
    BasePopupHandler::OnDidEnter(param);
    CloseSoon().Start();
}

Task<> OutOfMoveRibbonPopup::CloseSoon()
{
    co_await Frame.Delay(1.2, WhileInUse());
    PopupUtility::CloseByName("OutOfMoveRibbonPopup");
}

}
