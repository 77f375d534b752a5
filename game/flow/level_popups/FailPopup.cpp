#include "game/flow/level_popups/FailPopup.h"

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/LeaveForTheLobby.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "match3/model/IGameController.h"

using namespace Custom;

REGISTER(FailPopup)

static Task<> ReportFailure(GameEndResult result, Cancellation::Token whileInLevel)
{
    Guard(CharacterBoosterHelper::OnFailLevel);
    co_await LevelRecords::Failed.RunAsync(whileInLevel, result);
    PlayerInfo::WinStreakWithoutContinue = 0;
    PlayerInfo::UpdateFirstTryObject(result.playPageParam->oneBasedLevelIndex, false);
}

Task<> FailPopup::ShowFailPopup(GameEndResult gameEndResult, Cancellation::Token whileInLevel)
{
    SimpleSound::StopBGM();
    const Ref<PlayPageParam> level = gameEndResult.playPageParam;
    if (!Assertion::Check(bool(level), "FailPopup :: ShowFailPopup :: gameEndResult is null")) co_return;
    Guard(CharacterBoosterHelper::Reset);
    if (level->LevelPlayMode == LevelPlayMode::Normal) co_await ReportFailure(gameEndResult, whileInLevel);
    whileInLevel.ThrowIfCancelled();

    const bool triesAgain = co_await PopupUtility::ShowAsync<FailPopup>(level);
    whileInLevel.ThrowIfCancelled();
    if (triesAgain)
    {
        const PlayButtonResult choice = co_await PopupUtility::ShowAsync<ReadyPopup>(level->oneBasedLevelIndex);
        whileInLevel.ThrowIfCancelled();
        if (choice.goToLevel)
        {
            if (CurrentGameData::PlaySceneHandler) CurrentGameData::PlaySceneHandler->ReplayGame();
            co_return;
        }
    }
    co_await LeaveForTheLobby(LevelPageParameters{.previousLevelIndex = level->oneBasedLevelIndex, .lastPlayMode = level->LevelPlayMode},
                              whileInLevel);
}

void FailPopup::OnWillEnter()
{
    SimpleSound::Play("fail");
    Try("FailPopup.OnWillEnter", [] { FailCount::Add(CurrentGameData::LevelIndex()); });
    Try("FailPopup.UpdatePopup", [this] { UpdatePopup(CurrentGameData::LevelIndex()); });
}

void FailPopup::Try(std::string_view place, const std::function<void()>& step) const
{
    try
    {
        step();
    }
    catch (const std::exception& failure)
    {
        const bool isEvent = Param() && Param()->LevelPlayMode != LevelPlayMode::Normal;
        Assertion::Check(false, Format("({0}) {1} | Event_{2} | {3}", place, ShortName(typeid(failure)), isEvent, failure.what()));
    }
}

void FailPopup::UpdatePopup(int currentLevelIndex)
{
    titleHolder->UpdateLevelTitle(currentLevelIndex);
    missionsHolder->UpdateMissions(CurrentGameData::Controller());
}

void FailPopup::OnClickQuit() { Close(false); }

void FailPopup::OnDidLeave() { missionsHolder->Clear(); }
