#include "game/play/BoardPage.h"

#include "foundation/utility/TimeTracker.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/play/InGameEvents.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rewards/Stake.h"
#include "match3/formats/json/JsonSerializer.h"
#include "platform/sound/VQSoundHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using GameSave::GameSaveManager, Q7NModule::Utility::ANRLoggingTimeTracker;

REGISTER(BoardPage)

// ---- the page

Task<bool> BoardPage::HasLevel()
{
    const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<BoardPage>();
    return Task<bool>::Done(page && page->IsLevelLoaded());
}

void BoardPage::OnWillEnter()
{
    CurrentGameData::Reset();
    CurrentGameData::PlaySceneHandler = static_cast<IPlaySceneHandler*>(this);
    TakeLevel(TypedScreen::Param());
}

void BoardPage::TakeLevel(Ref<PlayPageParam> param)
{
    if (param) CurrentGameData::Begin(std::move(param));
    played = Ref(&CurrentGameData::Level());
}

void BoardPage::OnWillLeave()
{
    if (!isLevelLoaded) GameSave::Stake::GiveBack(); // a level that does not open costs nothing
    LetGoOfLevel();
    SimpleSound::StopBGM(0.5f);
    CurrentGameData::Reset();
}

void BoardPage::OnDidLeave()
{
    const auto words = [this](const std::exception& failure)
    { return fmt::format("{0} on Leave {1} | {2}", ShortName(typeid(failure)), GetName(), IsAlive() ? "True" : "False"); };
    Guard([&] { ReportFailure(GetName() + ".OnDidLeave", [&] { ReleaseBoard(); }, words); });
    CurrentGameData::IsProcessingSolver = false;
    CurrentGameData::PlaySceneHandler = nullptr;
    LevelLife::End();
    played = nullptr;
    now = {};
}

/// Whatever still waits for something in it ends, and nothing of it is restored.
void BoardPage::LetGoOfLevel()
{
    level.Cancel();
    if (const auto saver = GameSaveManager::Current()) saver->OnEndGame();
}

void BoardPage::ReleaseBoard()
{
    if (touchHandler.Get()) touchHandler->Dispose();
    touchHandler = nullptr;
    // Before its view: a turn that waits for an animation would go on when that is cleared.
    const Ref<PlayGameController> former = std::exchange(controller, nullptr);
    if (former.Get()) former.Get()->DestroySelf();
    InGameEventController::End(); // while it is there to be unsubscribed from
    if (gameView) Guard([&] { gameView->ClearAll(); });
    CurrentGameData::Reset();
}

/// The menu opens and closes as with its own button; once the level has ended it only closes.
void BoardPage::OnEscape()
{
    if (!now.isGameEnd || settingPlayScene->IsSettingOn()) settingPlayScene->OnClickSettingButton();
}

void BoardPage::OnUpdate()
{
    const Ref<PlayGameController> game = controller;
    if (!game.Get() || !game->CanPlay()) return;
    game->GetClock().TimeScale = Frame.TimeScale;
    game->Update();
    if (controller != game || !touchHandler.Get() || settingPlayScene->IsSettingOn() || Q7NModule::Core::IsScreenLocked()) return;
    const GameStateIndex state = game->GetCurrentStateIndex();
    if (state == GameStateIndex::READY || state == GameStateIndex::PLAY)
        touchHandler->Update(*game, *gameView, BoosterHelper::SelectedPlayBoosterAbility());
}

// ---- the start

/// Over some frames, for what is on the screen meanwhile moves on.
Task<> BoardPage::Begin()
{
    Q7NLogger::Log("Called {}:Begin({})", GetName(), LevelIndex());
    level.Renew();
    const Cancellation::Token token = level.GetToken();
    isLevelLoaded = false;
    if (!Param()->isRecovery && GameSave::InterruptedLevel::IsWaiting()) GameSaveManager::Discard();
    CurrentGameData::IsProcessingSolver = Param()->isSolver;
    CurrentGameData::IsProcessingScreenShot = Param()->isScreenShot;
    if (Kind().BeforeLoading) Guard([&] { Kind().BeforeLoading(*Param()); });
    {
        const auto tracker = ANRLoggingTimeTracker::Get(GetName() + ".SetupUI");
        Guard([&] { SetupUI(); });
    }
    if (!Param()->isSolver && !Param()->isScreenShot) PlayBgmAsync(token).Start();
    Pay();
    co_await Frame.Next(token);

    ContinueManager::OnLevelStart(LevelIndex());
    now = {};
    {
        const auto tracker = ANRLoggingTimeTracker::Get(GetName() + ".InitializeController");
        touchHandler = New<Custom::TouchHandler>(BoosterListener(), Kind().isOfTheMap ? LevelIndex() : 0);
        controller = CreateController();
    }
    const Ref<PlayGameController> started = controller;
    CurrentGameData::InitOnPlay(started).Start();
    co_await Frame.Next(token);

    gameView->Initialize(*started, *this);
    started->CalculateDynamicDifficulty(Fails(), 0);
    co_await Frame.Next(token);

    co_await LoadGameData().OrThrow();
    token.ThrowIfCancelled();
    if (started->Tiles().empty()) throw std::runtime_error(fmt::format("level {} has no board", LevelIndex()));
    OnLevelLoaded();
    co_await Frame.Next(token);

    StartLevel();
    isLevelLoaded = true;
}

void BoardPage::SetupUI()
{
    DynamicThemeHelper::SetTheme(Kind().Theme ? Kind().Theme(LevelIndex()) : DynamicThemeHelper::Theme::Normal);
    if (Kind().Background) backgroundImage->SetSprite(Kind().Background(LevelIndex()));
}

bool BoardPage::IsPlayersTurn() const
{
    return controller && !SwitchSceneManager::OnLoading && IsOpeningOver() && controller->GetCurrentStateIndex() == GameStateIndex::READY &&
           !controller->IsBoardStateSwap() && !Q7NModule::Core::IsScreenLocked() && PopupUtility::IsNoPopup();
}

int BoardPage::Fails() const { return FailCount::Get(Kind().RecordOf(LevelIndex())); }

/// Only a level that the player plays anew costs a life.
void BoardPage::Pay()
{
    if (GameSave::InterruptedLevel::IsWaiting()) return;
    LevelLife::Begin(!Param()->IsPlayersOwn());
    if (Kind().Pay && Param()->IsPlayersOwn()) Guard(Kind().Pay);
}

Task<> BoardPage::LoadGameData()
{
    if (!Param()->levelBytes)
    {
        if (!Param()->levelString.empty()) JsonSerializer::JsonSerializationManager::Load(*controller, Param()->levelString);
        return Task<>::Done();
    }
    if (CurrentGameData::CanShowStartAnim()) return LevelDownloadHelper::LoadGameData(controller, *Param()->levelBytes, level.GetToken());
    const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadGameDataImmediate");
    LevelDownloadHelper::LoadGameDataImmediate(*controller, *Param()->levelBytes);
    return Task<>::Done();
}

Task<> BoardPage::PlayBgmAsync(Cancellation::Token token)
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    SimpleSound::StopBGM();
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
}

// ---- the end: a win is booked in the frame of its last goal, a loss once the player does not go on, and leaving before gives the level up

void BoardPage::OnGameEnd(GameEndResult result)
{
    if (now.isGameEnd || now.isBooked) return; // he may have given it up while its last pieces fell
    const auto tracker = ANRLoggingTimeTracker::Get(GetName() + ".EndGame");
    now.isGameEnd = true;
    result.playPageParam = played->param;
    OnPlayedOut(result);
    if (result.IsCleared()) Book(result); // whoever leaves or kills the game while the last goals still fly has won
    EndGame(std::move(result), level.GetToken()).Start();
}

Task<> BoardPage::EndGame(GameEndResult result, Cancellation::Token token)
{
    const bool hasWon = result.endReason == GameEndReason::WIN;
    co_await gameView->WaitForFlights();
    token.ThrowIfCancelled();
    if (VQSoundHelper::EnableSFX()) SimpleSound::StopBGM(); // who hears nothing else keeps it
    if (hasWon && IsFromEdit()) co_return LevelRoad::GoOn(*Param(), {});
    const bool isAllShown = co_await ShowEnd(result, token);
    token.ThrowIfCancelled();
    if (isAllShown) co_return;
    result.bonusCoin = BonusCoin();
    Book(result);
    if (!hasWon && Kind().isOfTheMap && Param()->IsPlayersOwn())
        co_await LevelRecords::Failed.RunAsync(token, result); // they may ask the player
    token.ThrowIfCancelled();
    Menu().UpdateSettingsButtons(false, false); // the player may have opened it meanwhile, and switched the music on
    if (VQSoundHelper::EnableSFX()) SimpleSound::StopBGM(1);
    co_await LevelRoad::FollowPopups(hasWon ? Kind().AfterWin : Kind().AfterLoss, std::move(result), token);
}

void BoardPage::Book(GameEndResult result)
{
    if (std::exchange(now.isBooked, true)) return;
    now.isGameEnd = true;
    result.playPageParam = played->param;
    if (const auto saver = GameSaveManager::Current()) saver->OnEndGame();
    if (Param()->IsPlayersOwn())
    {
        const bool hasWon = result.IsCleared(), isGivenUp = result.endReason == GameEndReason::CANCEL;
        if (hasWon && Kind().GiveBack) Guard(Kind().GiveBack);
        const auto& book = hasWon ? Kind().BookWin : isGivenUp ? Kind().BookQuit : Kind().BookLoss;
        if (book) Guard([&] { book(result); });
    }
    OnBooked(result);
}

void BoardPage::OnContinueGame(int addMoveCount)
{
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
    now.isGameEnd = false;
    LevelRecords::Continued.Run(addMoveCount);
}

// ---- again, another one, or away

void BoardPage::ReplayGame() { LevelRoad::Start(Param()->Anew()); }

void BoardPage::PlayLevelOf(Ref<PlayPageParam> param)
{
    const auto tracker = ANRLoggingTimeTracker::Get(GetName() + ".PlayLevelOf");
    LetGoOfLevel();
    ReleaseBoard();
    SimpleSound::StopBGM();
    PopupUtility::CloseAll();
    TakeLevel(std::move(param));
    BeginOrLeave().Start();
}

/// There is no loading screen here that would lead back from a level that does not open.
Task<> BoardPage::BeginOrLeave()
{
    const Task<> start = Begin();
    const Cancellation::Token token = level.GetToken();
    co_await start;
    if (!isLevelLoaded && !token.IsCancelled()) LevelRoad::GoOn(*Param(), {});
}

Task<bool> BoardPage::AskToLeave()
{
    if (!Kind().AskToLeave) return Task<bool>::Done(true);
    return Kind().AskToLeave();
}

Task<> BoardPage::LeaveIfSure(Cancellation::Token token)
{
    const bool leaves = co_await AskToLeave();
    token.ThrowIfCancelled();
    if (leaves) GoToLevelPageForce();
}

/// Whoever leaves before the end has lost. It may have come behind the question.
void BoardPage::GoToLevelPageForce()
{
    Q7NLogger::Log("Called {}:GoToLevelPageForce()", GetName());
    SimpleSound::StopBGM();
    Book({nullptr, GameEndReason::CANCEL, true, controller ? controller->AllowedMove() : 0});
    LevelRoad::GoOn(*Param(), {});
}

// ---- for developers

void BoardPage::ClearGame()
{
    if (!controller || controller->GetCurrentStateIndex() != GameStateIndex::READY) return;
    PopupUtility::CloseAll();
    controller->PushState(GameStateIndex::SUCCESS);
}

void BoardPage::FailGame()
{
    if (!controller || controller->GetCurrentStateIndex() == GameStateIndex::FAIL) return;
    PopupUtility::CloseAll();
    controller->SetAllowedMove(0);
    controller->PushState(GameStateIndex::FAIL);
}

}
