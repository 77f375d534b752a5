#include "game/modes/minigame/MiniGamePage.h"

#include "game/analytics/NamedFailure.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/modes/minigame/MiniGamePopups.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/AfterPlayGameState.h"
#include "platform/sound/VQSoundHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(MiniGamePage, {"Cheat", "ClearGame", "Win this part"}, {"Cheat", "WinGame", "Win the game"}, {"Cheat", "FailGame", "Lose"},
         {"Cheat", "AddTenSeconds", "10 seconds more"}, {"Cheat", "GoToEditor", "Go to the editor"})

using namespace Custom;
using Q7NModule::Core::IsScreenLocked, Q7NModule::Core::ScreenMultiLock;

static Task<bool> WaitUntilTheLevelIsThere()
{
    const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<MiniGamePage>();
    return Task<bool>::Done(page && page->IsLevelLoaded());
}

static PageRoute RouteTo(const char* name)
{
    return {.pageName = name, .Music = BgmNameHelper::GetPlayBgm, .WaitUntilReady = WaitUntilTheLevelIsThere};
}
static const ListEntry firstRoute(SwitchSceneManager::Pages, PageType::MiniGame, [] { return RouteTo("MiniGamePage"); });
static const ListEntry secondRoute(SwitchSceneManager::Pages, PageType::MiniGame2, [] { return RouteTo("MiniGame2Page"); });

auto MiniGamePage::Samples() const -> std::vector<Sample>
{
    return {PlayPageParam::Of(GetNode().Name() == "MiniGame2Page" ? LevelPlayMode::MiniGame2 : LevelPlayMode::MiniGame, 1)};
}

// ---- the page

void MiniGamePage::OnWillEnter()
{
    CurrentGameData::Reset();
    CurrentGameData::PlaySceneHandler = static_cast<IPlaySceneHandler*>(this);
    if (Param()) CurrentGameData::Begin(Param());
    played = Ref(&CurrentGameData::Level());
    if (IsFirstGame()) Q7NLogger::Log("Called MiniGamePage:OnWillEnter | Enter Count: {}", ++EnterCount);
}

Task<> MiniGamePage::OnWillEnterAsync() { return StartGame(); }

void MiniGamePage::OnWillLeave()
{
    level.Cancel();
    SimpleSound::StopBGM(0.5f);
    CurrentGameData::Reset();
}

void MiniGamePage::OnDidLeave()
{
    LetGoOfLevel();
    CurrentGameData::PlaySceneHandler = nullptr;
    played = nullptr;
}

void MiniGamePage::LetGoOfLevel()
{
    level.Cancel();
    if (touchHandler.Get()) touchHandler->Dispose();
    touchHandler = nullptr;
    if (const auto former = std::exchange(controller, nullptr); former.Get()) former->DestroySelf();
    if (gameView) Guard([&] { gameView->ClearAll(); });
    CurrentGameData::Reset();
}

/// Only into the menu: the way out of it are its buttons.
void MiniGamePage::OnEscape()
{
    if (!isGameEnd && !settings->IsSettingOn()) settings->OnClickSettingButton();
}

// ---- the start

Task<> MiniGamePage::StartGame()
{
    level.Renew();
    const Cancellation::Token token = level.GetToken();
    isLevelLoaded = isGameEnd = false;
    settings->GetNode().SetActive(true);
    if (IsFirstGame()) ContinueManager::OnLevelStart(Played()->oneBasedLevelIndex);
    DynamicThemeHelper::SetTheme(Kind().Theme(0));
    background->SetSprite(Kind().Background(0));

    rules = Kind().mode == LevelPlayMode::MiniGame ? Ref<CustomGameInitializer>(New<MiniGameRules>()) : New<CustomGameInitializer>();
    controller = New<MiniGameController>(*rules, Ptr<IPlayGameView>(gameView.Get()), MiniGame::Of(Kind().mode).Seconds);
    touchHandler = New<Custom::TouchHandler>(nullptr, 0);
    controller->OnEndTimer.Add(*this, [this] { EndTime(level.GetToken()).Start(); });
    const Ref<MiniGameController> started = controller;
    CurrentGameData::InitOnPlay(started).Start();
    gameView->Initialize(*started, *this);
    if (IsFirstGame()) started->CalculateDynamicDifficulty(FailCount::Get(Played()->oneBasedLevelIndex), 0);
    if (Played()->levelBytes) co_await LevelDownloadHelper::LoadGameData(started, *Played()->levelBytes, token).OrThrow();
    else JsonSerializer::JsonSerializationManager::Load(*started, Played()->levelString);
    token.ThrowIfCancelled();
    if (started->Tiles().empty()) throw std::runtime_error("the mini game has no board");
    isLevelLoaded = true;
    BeginWithLesson(token).Start();
}

/// The clock begins when all can be seen.
Task<> MiniGamePage::BeginWithLesson(Cancellation::Token token)
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
    controller->StartGame();
    gameView->BringGoals();
    if (IsFirstGame()) DynamicCascadingHelper::OnGameStart(*controller);
    if (MiniGame& game = MiniGame::Of(Kind().mode); game.NeedShowTutorial())
    {
        const std::string popup = Kind().mode == LevelPlayMode::MiniGame ? "MiniGameTutorialPopup" : "MiniGame2TutorialPopup";
        co_await PopupUtility::ShowByNameAsync<MiniGameTutorialPopup>(popup, gameView->LessonNodes());
        token.ThrowIfCancelled();
        game.OnShownTutorial();
    }
    gameView->OnInitialPushedState();
}

// ---- play

void MiniGamePage::OnUpdate()
{
    const Ref<MiniGameController> game = controller;
    if (!game.Get() || !game->CanPlay()) return;
    game->Update();
    if (controller != game) return;
    PassTime();
    const GameStateIndex state = game->GetCurrentStateIndex();
    const bool takesTouches = state == GameStateIndex::READY || state == GameStateIndex::PLAY;
    if (takesTouches && !IsScreenLocked() && !settings->IsSettingOn()) touchHandler->Update(*game, *gameView, nullptr);
}

/// The first game's stands while a popup is open, while the board moves on, and when a part is done. The second's minute is a real one,
/// and waits only for the question whether to leave.
void MiniGamePage::PassTime()
{
    const bool isHeld =
        IsFirstGame() ? !PopupUtility::IsNoPopup() || gameView->IsMovingOn() || gameView->IsMissionComplete() : questions > 0;
    const bool isPassing = gameView->IsInitialized() && !isGameEnd && !isHeld;
    controller->SetPaused(!isPassing);
    if (!isPassing) return;
    if (IsFirstGame()) controller->PassTime(Frame.Delta);
    else controller->PassRealTime();
    gameView->ShowTime();
}

/// A move that is still falling may win the part or the game.
Task<> MiniGamePage::EndTime(Cancellation::Token token)
{
    const Ref<MiniGameController> game = controller;
    if (game->IsMoving())
    {
        std::optional<ScreenMultiLock> lock;
        if (!IsFirstGame()) lock.emplace();
        co_await Frame.Until([&game] { return !game->IsMoving(); }, token);
    }
    if (isGameEnd || game->SecondsLeft() > 0 || game->GetCurrentStateIndex() == GameStateIndex::SUCCESS) co_return;
    game->PushState(GameStateIndex::FAIL);
}

// ---- the end

void MiniGamePage::OnGameEnd(GameEndResult result)
{
    if (std::exchange(isGameEnd, true)) return;
    result.playPageParam = played->param;
    if (!IsFromEdit() && result.IsCleared()) Guard([&] { Kind().BookWin(result); });
    else if ((!IsFromEdit() || IsFirstGame()) && result.endReason != GameEndReason::WIN) Guard([&] { Kind().BookLoss(result); });
    EndGame(result, level.GetToken()).Start();
}

Task<> MiniGamePage::EndGame(GameEndResult result, Cancellation::Token token)
{
    const bool hasWon = result.endReason == GameEndReason::WIN;
    co_await gameView->WaitForFlights();
    token.ThrowIfCancelled();
    if (VQSoundHelper::EnableSFX()) SimpleSound::StopBGM(); // who hears nothing else keeps it
    if (IsFromEdit() && (hasWon || !IsFirstGame())) co_return LevelRoad::GoOn(*result.playPageParam, {});
    if (result.IsCleared()) co_await ShowEnd(true);
    token.ThrowIfCancelled();
    settings->GetNode().SetActive(false); // nothing would hide the gear beside the clear popup
    if (!hasWon) co_await ShowEnd(false);
    token.ThrowIfCancelled();
    co_await LevelRoad::FollowPopups(hasWon ? Kind().AfterWin : Kind().AfterLoss, result, token);
}

Task<> MiniGamePage::ShowEnd(bool hasWon)
{
    const ScreenMultiLock lock;
    co_await NameFailure("MiniGamePlayView.AnimateClear : ", gameView->ShowEnd(hasWon));
}

// ---- again, or away

void MiniGamePage::OnClickQuitGame()
{
    if (!isGameEnd) AskToLeave(level.GetToken()).Start(); // the menu may be open as it ends
}

/// The board plays on behind the question. Once the game has ended the answer counts for nothing.
Task<> MiniGamePage::AskToLeave(Cancellation::Token token)
{
    bool leaves = false;
    {
        const Counted question(questions);
        leaves = co_await Kind().AskToLeave();
    }
    token.ThrowIfCancelled();
    if (leaves && !isGameEnd) GoToLevelPageForce();
}

void MiniGamePage::GoToLevelPageForce()
{
    SimpleSound::StopBGM();
    const auto book = [&] { Kind().BookQuit({played->param, GameEndReason::CANCEL, true}); };
    if (!std::exchange(isGameEnd, true) && !IsFromEdit()) Guard([&] { NameFailure("MiniGamePage.TryQuitGame : ", book); });
    LevelRoad::GoOn(*Played(), {});
}

void MiniGamePage::ReplayGame() { LevelRoad::Start(Played()->Anew()); }

void MiniGamePage::PlayLevelOf(Ref<PlayPageParam> param)
{
    if (IsFirstGame()) SimpleSound::StopBGM(); // its music begins anew, too
    LetGoOfLevel();
    PopupUtility::CloseAll();
    CurrentGameData::Begin(std::move(param));
    played = Ref(&CurrentGameData::Level());
    StartGame().Start();
}

// ---- for testers

bool MiniGamePage::IsInTestersHands() const { return ::Define::IsTesting() && controller && !isGameEnd; }

void MiniGamePage::ClearGame()
{
    if (!IsInTestersHands() || controller->GetCurrentStateIndex() != GameStateIndex::READY) return;
    PopupUtility::CloseAll();
    NameFailure("MinGamePage.ClearGame : ", [&]
    {
        const auto meet = [](const Ref<Mission>& mission)
        {
            auto* const goal = mission ? dynamic_cast<GoalParameter*>(&mission->GetParameter()) : nullptr;
            if (goal) goal->Goal = 0;
            return bool(goal);
        };
        const bool isInParts = controller->CurrentCameraDetailParameter() && !controller->Missions().empty();
        if (isInParts && std::ranges::all_of(controller->Missions(), meet))
            controller->PushState(GameStateIndex::AFTER_PLAY, AfterPlayParam{true});
        else controller->PushState(GameStateIndex::SUCCESS);
    });
}

void MiniGamePage::WinGame()
{
    if (!IsInTestersHands() || controller->GetCurrentStateIndex() != GameStateIndex::READY) return;
    PopupUtility::CloseAll();
    controller->PushState(GameStateIndex::SUCCESS);
}

void MiniGamePage::FailGame()
{
    if (!IsInTestersHands() || controller->GetCurrentStateIndex() == GameStateIndex::FAIL) return;
    PopupUtility::CloseAll();
    controller->PushState(GameStateIndex::FAIL);
}

void MiniGamePage::AddTenSeconds()
{
    if (IsInTestersHands()) controller->AddSeconds(10);
}

/// As from a game that was begun there: nothing is booked.
void MiniGamePage::GoToEditor()
{
    if (!IsInTestersHands() || (IsFirstGame() && Q7NModule::Thimbrel::PopupManager::IsChanging())) return;
    played->param->fromEdit = true;
    if (!IsFirstGame()) return controller->PushState(GameStateIndex::FAIL); // its end leads there
    SimpleSound::StopBGM();
    isGameEnd = true;
    PopupUtility::CloseAll();
    LevelRoad::GoOn(*played->param, {});
}
