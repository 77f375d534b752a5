#include "game/play/PlayPage.h"

#include "engine/drawing/Texture.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHolder.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/save/GameSaveManager.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/Stake.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/AfterPlayGameState.h"
#include "platform/sound/VQSoundHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::IsScreenLocked, Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;
using Q7NModule::Utility::ANRLoggingTimeTracker;

REGISTER(PlayPage)

// ---- the page

static Task<bool> WaitUntilTheLevelIsThere()
{
    const Weak<PlayPage> page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
    if (!page->IsLevelLoaded()) co_return false;
    if (!CurrentGameData::IsInitialized()) co_await Frame.Until(CurrentGameData::IsInitialized, page->WhileInUse());
    co_await TutorialManager::CacheBoardMaskAsync(CurrentGameData::LevelIndex());
    co_return true;
}

static const ListEntry playRoute(SwitchSceneManager::Pages, PageType::Play, []
{ return PageRoute{.pageName = "PlayPage", .Music = BgmNameHelper::GetPlayBgm, .WaitUntilReady = WaitUntilTheLevelIsThere}; });

void PlayPage::OnWillEnter()
{
    LogHelper::SendVerboseLog("PlayPage:OnWillEnter", true);
    CurrentGameData::Reset();
    CurrentGameData::PlaySceneHandler = static_cast<IPlaySceneHandler*>(this);
    if (TypedScreen::Param()) CurrentGameData::Begin(TypedScreen::Param());
    played = Ref(&CurrentGameData::Level());
    ++CurrentGameData::EnterCount;
}

Task<> PlayPage::OnWillEnterAsync()
{
    co_await Frame.Next(WhileInUse());
    {
        const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.SetupUI");
        Guard([&] { SetupUI(); });
    }
    BoosterHelper::OnChangedSelectedPlayBooster.Add(*this, &PlayPage::OnChangedSelectBooster);
    ApplyParam();
    co_await Frame.Next(WhileInUse());
    co_await StartGameAsync();
    co_await Frame.Next(WhileInUse());
}

void PlayPage::OnWillLeave()
{
    LetGoOfLevel();
    if (!isLevelLoaded) GameSave::Stake::GiveBack(); // a level that does not open costs nothing
    EndGameSave(); // whatever leads away from it, the level is over
    SimpleSound::StopBGM(0.5f);
    CurrentGameData::Reset();
}

/// Whatever still waits for something in it ends, and no booster is aimed any more. A win is paid for, as when its bonus time is skipped.
void PlayPage::LetGoOfLevel()
{
    level.Cancel();
    if (BoosterHelper::SelectedPlayBooster()) BoosterHelper::ClearSelectedPlayBooster();
    if (now.hasWon && Kind().hasBonusTime && controller) Guard([&] { controller->SkipBonusTime(); });
}

void PlayPage::OnDidLeave()
{
    LogHelper::SendVerboseLog("PlayPage:OnDidLeave", true);
    try
    {
        ReleaseLevel();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(PlayPage.OnDidLeave) {0} on Leave PlayPage | {1}", ShortName(typeid(failure)), IsAlive() ? "True" : "False");
    }
    CurrentGameData::IsProcessingSolver = false;
    CurrentGameData::PlaySceneHandler = nullptr;
}

void PlayPage::Hide()
{
    Assertion::Check(HasNode(), "(PlayPage.Hide) PlayPage already destroyed!");
    CustomPageHandler::Hide();
}

void PlayPage::ReleaseLevel()
{
    BoosterHelper::OnChangedSelectedPlayBooster.Remove(*this);
    if (touchHandler.Get()) touchHandler->Dispose();
    touchHandler = nullptr;
    DestroyController(); // first: a turn that waits for an animation would go on when its view is cleared
    if (gameView) Guard([&] { gameView->ClearAll(); });
    CurrentGameData::Reset();
    played = nullptr;
    now = {};
}

auto PlayPage::Samples() const -> std::vector<Sample> { return {PlayPageParam::OfLevel(12)}; }

void PlayPage::DestroyController()
{
    const Ref<CustomPlayGameController> former = std::exchange(controller, nullptr);
    if (!former.Get()) return;
    former.Get()->DestroySelf(); // it may have ended itself, when the bonus time was skipped
    former.Get()->Dispose();
}

void PlayPage::OnUpdate()
{
    if (!controller.Get()) return;
    const Ref<CustomPlayGameController> played = controller;
    if (played->GetCurrentStateIndex() == GameStateIndex::BONUS && Input::IsAnyDown()) return SkipBonusTime();
    if (!played->CanPlay()) return;
    played->GetClock().TimeScale = Frame.TimeScale;
    played->Update();
    if (IsScreenLocked() || settingPlayScene->IsSettingOn() || controller != played || !touchHandler.Get()) return;
    const GameStateIndex state = played->GetCurrentStateIndex();
    if (state == GameStateIndex::READY || state == GameStateIndex::PLAY)
        touchHandler->Update(*played, *gameView, BoosterHelper::SelectedPlayBoosterAbility());
}

/// The menu opens and closes as with its own button; once the level has ended it only closes.
void PlayPage::OnEscape()
{
    if (!now.isGameEnd || settingPlayScene->IsSettingOn()) settingPlayScene->OnClickSettingButton();
}

void PlayPage::OnPause(bool isPaused)
{
    if (!isPaused) PlayerInfo::LastSessionQuitOnNormalLevelPlaying = false;
    else if (now.isPlayingLevel && Kind().isOfTheMap) PlayerInfo::LastSessionQuitOnNormalLevelPlaying = true;
    if (!isPaused || !controller) return;
    LogHelper::OnPauseGame({Param(), GameEndReason::APP_QUIT, false, controller->AllowedMove()}, controller);
    GameSave::GameSaveManager::OnApplicationPause(*controller);
}

void PlayPage::OnQuit()
{
    if (controller) GameSave::GameSaveManager::OnApplicationQuit(*controller);
}

// ---- the start

static const char* GetTopUiSpriteByTheme(DynamicThemeHelper::Theme theme)
{
    using Theme = DynamicThemeHelper::Theme;
    switch (theme)
    {
    case Theme::HardLevel: return "ui_bg_top_hard";
    case Theme::SuperHardLevel: return "ui_bg_top_superhard";
    case Theme::ChallengeLevel: return "ui_bg_top_challenge";
    case Theme::MarshmallowCup: return "ui_bg_top_champions";
    default: return "ui_bg_top";
    }
}

void PlayPage::SetupUI()
{
    DynamicThemeHelper::SetTheme(Kind().Theme ? Kind().Theme(LevelIndex()) : DynamicThemeHelper::Theme::Normal);
    if (Kind().Background) backgroundImage->SetSprite(Kind().Background(LevelIndex()));
    if (bgTopUi) bgTopUi->SetSprite(GetTopUiSpriteByTheme(DynamicThemeHelper::CurrentTheme()));
    boosterHolder->InitializeBoosters(Kind().BoosterLevel ? Kind().BoosterLevel(LevelIndex()) : LevelIndex());
}

void PlayPage::ApplyParam()
{
    if (!Param()->isRecovery && GameSave::InterruptedLevel::IsWaiting()) GameSave::GameSaveManager::Discard();
    CurrentGameData::IsProcessingSolver = Param()->isSolver;
    CurrentGameData::IsProcessingScreenShot = Param()->isScreenShot;
    if (Kind().BeforeLoading) Guard([&] { Kind().BeforeLoading(*Param()); });
}

/// What keeps a level from being played, or nothing. Without a goal, such as one of a kind that only a later version knows, it would be won
/// at once.
static const char* MissingIn(const CustomPlayGameController& level)
{
    if (level.Tiles().empty()) return "board";
    const bool hasGoal = std::ranges::any_of(level.Missions(), &Ref<Mission>::Get);
    return hasGoal || !CurrentGameData::PlayParam()->IsPlayersOwn() ? nullptr : "goal";
}

Task<> PlayPage::StartGameAsync()
{
    Q7NLogger::Log("Called PlayPage:StartGameAsync()");
    const auto trace = [](int stage) { Q7NLogger::Log("Called PlayPage:StartGameAsync {}()", stage); };
    level.Renew();
    isLevelLoaded = false;
    const Cancellation::Token token = level.GetToken();
    if (!Param()->isSolver && !Param()->isScreenShot) PlayBgmAsync(token).Start();
    Pay();
    if (LevelIndex() <= 10 && Kind().isOfTheMap && !Param()->isScreenShot)
        LogHelper::SendConnectionLog(fmt::format("Enter_level_{0}", LevelIndex()));
    co_await Frame.Next(token);

    trace(2);
    ContinueManager::OnLevelStart(LevelIndex());
    now = {};
    if (tapToSkipButton) tapToSkipButton->SetActive(false);
    co_await Frame.Next(token);

    trace(3);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.InitializeController");
        InitializeController();
    }
    const Ref<CustomPlayGameController> started = controller;
    if (Param()->isSolver) OnStartGame(*started);
    co_await Frame.Next(token);

    trace(4);
    CustomView().Initialize(*started, *this);
    started->CalculateDynamicDifficulty(FailCount::Get(Kind().RecordOf(LevelIndex())), 0);
    co_await Frame.Next(token);

    trace(5);
    co_await LoadGameData().OrThrow();
    token.ThrowIfCancelled();
    if (const char* missing = MissingIn(*started))
    {
        if (Param()->isRecovery) GameSave::GameSaveManager::Discard();
        throw std::runtime_error(fmt::format("level {} has no {}", LevelIndex(), missing));
    }
    trace(6);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.gameView.InitializeAfterLoad");
        CustomView().InitializeAfterLoad();
    }
    if (Kind().Moves && !Param()->isRecovery) started->SetAllowedMove(Kind().Moves(started->AllowedMove()));
    co_await Frame.Next(token);

    trace(7);
    started->StartGame();
    isLevelLoaded = true;
    DynamicCascadingHelper::OnGameStart(*started);
    if (!Param()->isScreenShot) LevelRecords::Started.Run(*Param(), *started);
    if (const auto saver = GameSave::GameSaveManager::Current()) saver->OnCompleteRecoverGame();
}

/// Only a level that the player plays anew costs a life.
void PlayPage::Pay()
{
    if (GameSave::InterruptedLevel::IsWaiting() || !Param()->IsPlayersOwn()) return;
    if (Kind().Pay) Guard(Kind().Pay);
}

void PlayPage::InitializeController()
{
    Q7NLogger::Log("Called PlayPage:InitializeController()");
    DestroyController();
    if (touchHandler.Get()) touchHandler->Dispose();
    touchHandler = New<Custom::TouchHandler>(Ptr<IUseBoosterListener>(this), Kind().isOfTheMap ? LevelIndex() : 0);
    controller = New<CustomPlayGameController>(*New<CustomGameInitializer>(), Ptr<IPlayGameView>(gameView.Get()));
    BoosterHelper::Initialize(*controller);
    if (const GameSave::GameSaveData* saved = GameSave::InterruptedLevel::Saved())
        for (const int index : saved->waitingBoosters) BoosterHelper::AddWaitingBooster(BoosterIndex(index));
    else StartBoostersAsync(level.GetToken()).Start();
    CurrentGameData::InitOnPlay(controller).Start();
}

Task<> PlayPage::LoadGameData()
{
    Q7NLogger::Log("Called PlayPage:LoadGameData()");
    if (Param()->levelBytes)
    {
        if (CurrentGameData::CanShowStartAnim())
            return LevelDownloadHelper::LoadGameData(controller, *Param()->levelBytes, level.GetToken());
        const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadGameDataImmediate");
        LevelDownloadHelper::LoadGameDataImmediate(*controller, *Param()->levelBytes);
    }
    else if (!Param()->levelString.empty()) JsonSerializer::JsonSerializationManager::Load(*controller, Param()->levelString);
    return Task<>::Done();
}

Task<> PlayPage::PlayBgmAsync(Cancellation::Token token)
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    SimpleSound::StopBGM();
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
}

Ref<Sprite> PlayPage::GetMaskSprite()
{
    if (!Kind().isOfTheMap || Param()->fromEdit || LevelIndex() > 4) return nullptr;
    const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadDefaultLevelMask");
    const Ref<Texture> mask = LevelDownloadHelper::LoadDefaultLevelMask(LevelDownloadHelper::GetCurrentLevelPostfix(), LevelIndex());
    return mask.Get() ? Sprite::Create(mask) : nullptr;
}

bool PlayPage::IsFromEdit() const { return Param() && Param()->fromEdit; }

// ---- boosters

/// They come once the opening, or the lesson in its place, is over. A level without one gets none.
Task<> PlayPage::StartBoostersAsync(Cancellation::Token token)
{
    const bool hasLesson = Kind().isOfTheMap && TutorialManager::CanShowTutorial(LevelIndex(), Tutorial::Type::PLAY);
    if (hasLesson) Q7NLogger::Log("Called PlayPage:StartBoostersAfterTutorialAsync()");
    const auto isOpening = [this, hasLesson] { return hasLesson ? TutorialManager::IsShowing() : CustomView().IsAnimBeforeStart(); };
    co_await Frame.Until(isOpening, token);
    co_await Frame.Until([isOpening] { return !isOpening(); }, token);
    co_await ApplyStartBoosters(token);
}

Task<> PlayPage::ApplyStartBoosters(Cancellation::Token token)
{
    const Ref<CustomPlayGameController> started = controller;
    if (FreeMovesHelper::CanAddMoves())
    {
        const ScreenMultiLock lock;
        const GameSave::GameSaveManager::Delay delay;
        co_await CustomView().AddMoveAsync(*started, FreeMovesHelper::AddedMoveCount);
        token.ThrowIfCancelled(); // who has left keeps his moves and his boosters
        FreeMovesHelper::OnAfterAddMoves();
    }
    BoosterHelper::TrySelectInfiniteBooster();
    BoosterHelper::ApplyReadyBoosters(true);

    // In the frame that pays for them. A board that still moves is captured as soon as it rests.
    if (const auto saver = GameSave::GameSaveManager::Current(); saver && started->GetCurrentStateIndex() == GameStateIndex::READY)
        saver->Serialize(*started);

    co_await Frame.Until([&started] { return started->GetCurrentStateIndex() == GameStateIndex::READY; }, token);
    started->PushState(GameStateIndex::AFTER_PLAY, AfterPlayParam{true});
}

Task<> PlayPage::UseBooster(PlayGameView& view, Ability& ability, std::vector<Tile*> tiles)
{
    if (!tiles.empty() && tiles[0])
    {
        TutorialPopup::EndInputWaitForce();
        OnUseBooster(*tiles[0], ability);
    }
    const BoosterType type = BoosterHelper::FindBoosterByAbility(&ability);
    Q7NLogger::Log("Called PlayPage:UseBooster({0},{1} tiles)", NameOf(type), tiles.size());
    if (controller) controller->OnUseBooster(type);
    if (const auto button = BoosterHelper::GetBoosterButton(type).As<PlayBoosterHandler>())
    {
        button->UseBooster();
        co_await button->PlayBoosterAnimation(view, tiles);
    }
    BoosterHelper::ClearSelectedPlayBooster();
}

void PlayPage::OnChangedSelectBooster()
{
    const BoosterType selected = BoosterHelper::GetSelectedPlayBoosterType();
    if (selected != BoosterType::NONE) SimpleSound::Play("button_click"); // also of one that was just bought; with a tap it is heard once
    if (!TutorialPopup::IsProcessingTutorial())
    {
        MaskHandler::ToggleBoosterMask(selected, false);
        boosterMask->Setup(selected);
    }
    if (touchHandler) touchHandler->OnBoosterChanged();
}

void PlayPage::OnMove()
{
    now.isPlayingLevel = true;
    if (controller) DynamicCascadingHelper::OnMove(*controller);
}

// ---- the end

void PlayPage::OnGameEnd(GameEndResult result)
{
    const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.EndGame");
    EndGame(std::move(result), level.GetToken()).Start();
}

Task<> PlayPage::EndGame(GameEndResult result, Cancellation::Token token)
{
    Q7NLogger::Log("Called PlayPage:EndGame({})", NameOf(result.endReason));
    if (now.isBooked) co_return; // he has given it up while its last pieces fell
    result.playPageParam = played->param;
    now.isGameEnd = true;
    now.hasWon = result.IsCleared() && !Param()->isSolver && !Param()->fromEdit;
    if (now.hasWon) BookWin(result);
    co_await CustomView().WaitForMissionsToFinishMoving();
    token.ThrowIfCancelled();
    if (Param()->isSolver)
    {
        OnEndGame(result);
        co_return;
    }
    if (VQSoundHelper::EnableSFX()) SimpleSound::StopBGM();
    if (!Param()->isScreenShot && controller) LevelRecords::PlayedOut.Run(result, *controller);
    if (!now.hasWon) SendNarrownessLog(result);
    if (Param()->fromEdit)
    {
        now.isPlayingLevel = false;
        if (result.endReason != GameEndReason::WIN) co_return ShowGameEndPopup(result, token).Start();
        LogHelper::OnEndGame(result, controller); // or the next level would be said to have used its items
        LevelRoad::GoOn(*Param(), {});
        co_return;
    }

    if (now.hasWon)
    {
        co_await CharacterBoosterHelper::OnLevelClear(CheerFor(result) != WinCheer::Short);
        token.ThrowIfCancelled();
        if (Kind().hasBonusTime) co_await WaitBonusTime(token);
        token.ThrowIfCancelled();
        result.bonusCoin = controller.Get()->BonusCoin(); // also of a board that a skipped bonus time has ended
    }
    ShowGameEndPopup(result, token).Start();
}

/// In the frame that decides it, all together: whoever leaves or kills the game while the last goals still fly has won.
void PlayPage::BookWin(const GameEndResult& result)
{
    SendNarrownessLog(result);
    now.isPlayingLevel = false;
    now.isBooked = true;
    EndGameSave();
    if (Kind().GiveBack) Guard(Kind().GiveBack);
    if (Kind().isOfTheMap) Guard([&] { UpdateDataWhenClear(result); });
    if (Kind().BookWin) Guard([&] { Kind().BookWin(result); });
    if (!Param()->isScreenShot) LevelRecords::Ended.Run(result, controller);
}

void PlayPage::SendNarrownessLog(const GameEndResult& result) const
{
    if (!Param()->isScreenShot && Kind().isOfTheMap) LogHelper::SendNarrownessLog(result, controller);
}

static const ListEntry raisesTheHighestClear(LevelRecords::Cleared, LevelRecords::Phase::Progress, [](const GameEndResult& result)
{ PlayerInfo::UpdateFirstTryObject(result.playPageParam->oneBasedLevelIndex, true); });

void PlayPage::UpdateDataWhenClear(const GameEndResult& result)
{
    LevelRecords::Cleared.Run(result);
    DataSyncMediator::UpdateData(true);
}

/// Those who have just begun see all of it, unless they tap.
Task<> PlayPage::WaitBonusTime(Cancellation::Token token)
{
    const bool canSkip = !Kind().isOfTheMap || LevelIndex() >= 5;
    if (tapToSkipButton) tapToSkipButton->SetActive(canSkip);
    if (tapToSkipText) tapToSkipText->SetActive(canSkip && LevelIndex() < 69);
    const Ref<CustomPlayGameController> cleared = controller;
    {
        std::optional<ScreenLock> lock;
        if (!canSkip) lock.emplace();
        Guard([&] { cleared->StartBonusTime(); });
        co_await Frame.Until([&cleared] { return cleared.Get()->GetCurrentStateIndex() != GameStateIndex::BONUS; }, token);
        const Task<> shown = cleared.Get()->WaitBonusTimeView();
        co_await Frame.Until([&] { return now.skipBonusTime || shown.IsDone(); }, token);
    }
    if (tapToSkipButton) tapToSkipButton->SetActive(false);
}

void PlayPage::SkipBonusTime()
{
    if (const Ref<CustomPlayGameController> cleared = controller; cleared) cleared->StopBonusTime();
    now.skipBonusTime = true;
}

void PlayPage::EndGameSave()
{
    if (const auto saver = GameSave::GameSaveManager::Current()) saver->OnEndGame();
}

Task<> PlayPage::ShowGameEndPopup(GameEndResult result, Cancellation::Token token)
{
    if (settingPlayScene->IsSettingOn()) settingPlayScene->UpdateSettingsButtons(false, false);
    const bool isWin = result.endReason == GameEndReason::WIN;
    BoosterHelper::SelectPlayBooster(nullptr, isWin);
    if (VQSoundHelper::EnableSFX()) SimpleSound::StopBGM(1);
    if (isWin)
    {
        EndGameSave();
        co_return co_await LevelRoad::FollowPopups(Kind().AfterWin, std::move(result), token);
    }
    if (!result.isForced)
    {
        co_await Frame.Delay(1, token);
        co_await PopupUtility::ShowAsync<OutOfMoveRibbonPopup>(result.endReason);
        token.ThrowIfCancelled();
        if (co_await ContinueManager::TryContinue(result)) co_return;
        token.ThrowIfCancelled();
        LevelRecords::Ended.Run(result, controller);
    }
    else if (result.endReason == GameEndReason::MOVE) co_await CustomView().TellNoMoreMatches(); // he has some left, and would wonder
    token.ThrowIfCancelled();
    EndGameSave();
    now.isPlayingLevel = false;
    now.isBooked = true;
    SimpleSound::StopBGM();
    if (!Param()->fromEdit) co_await BookLoss(result, token);
    token.ThrowIfCancelled();
    co_await LevelRoad::FollowPopups(Kind().AfterLoss, std::move(result), token);
}

Task<> PlayPage::BookLoss(GameEndResult result, Cancellation::Token token)
{
    if (Kind().BookLoss) Guard([&] { Kind().BookLoss(result); });
    if (!Kind().isOfTheMap) co_return;
    Guard(CharacterBoosterHelper::OnFailLevel);
    PlayerInfo::WinStreakWithoutContinue = 0;
    PlayerInfo::UpdateFirstTryObject(result.playPageParam->oneBasedLevelIndex, false);
    co_await LevelRecords::Failed.RunAsync(token, result); // which may wait for the player
}

void PlayPage::OnContinueGame(int addMoveCount)
{
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
    now.isGameEnd = false;
    LevelRecords::Continued.Run(addMoveCount);
}

// ---- again, or another one

void PlayPage::ReplayGame() { LevelRoad::Start(Param()->Anew()); }

void PlayPage::PlayLevelOf(Ref<PlayPageParam> param)
{
    const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.PlayLevelOf");
    LetGoOfLevel();
    SimpleSound::StopBGM();
    EndGameSave();
    DestroyController();
    gameView->ClearAll();
    PopupUtility::CloseAll();
    CurrentGameData::Reset();
    CurrentGameData::Begin(std::move(param));
    played = Ref(&CurrentGameData::Level());
    ApplyParam();
    Guard([&] { SetupUI(); });
    StartOrLeave().Start();
}

/// There is no loading screen here that would lead back from a level that does not open.
Task<> PlayPage::StartOrLeave()
{
    const Task<> start = StartGameAsync();
    const Cancellation::Token token = level.GetToken();
    co_await start;
    if (!isLevelLoaded && !token.IsCancelled()) LevelRoad::GoOn(*Param(), {});
}

/// Whoever leaves before the end has lost.
void PlayPage::GiveUp()
{
    now.isBooked = true;
    const GameEndResult result{played->param, GameEndReason::CANCEL, true, controller ? controller->AllowedMove() : 0};
    LogHelper::SendNarrownessLog(result, controller);
    if (Param()->fromEdit) return LogHelper::OnEndGame(result, controller); // a trial costs nothing
    LevelRecords::Ended.Run(result, controller);
    DynamicCascadingHelper::OnGameEnd(false);
    LevelRecords::Quit.Run(result);
    if (Kind().BookQuit) Guard([&] { Kind().BookQuit(result); });
    if (!Kind().isOfTheMap) return;
    PlayerInfo::WinStreakWithoutContinue = 0;
    CharacterBoosterHelper::OnFailLevel();
}

void PlayPage::OnClickQuitGame() { AskToLeave(level.GetToken()).Start(); }

Task<> PlayPage::AskToLeave(Cancellation::Token token)
{
    const bool leaves = !Kind().AskToLeave || co_await Kind().AskToLeave();
    token.ThrowIfCancelled();
    if (leaves) GoToLevelPageForce();
}

void PlayPage::GoToLevelPageForce()
{
    Q7NLogger::Log("Called PlayPage:GoToLevelPageForce()");
    SimpleSound::StopBGM();
    // The question whether to leave may have been open when the level ended.
    if (!now.isBooked) GiveUp();
    now.isPlayingLevel = false;
    EndGameSave();
    LevelRoad::GoOn(*Param(), {});
}

// ---- for developers

void PlayPage::ClearGame()
{
    if (!controller || controller->GetCurrentStateIndex() != GameStateIndex::READY) return;
    PopupUtility::CloseAll();
    controller->PushState(GameStateIndex::SUCCESS, false);
}

void PlayPage::FailGame()
{
    if (!controller || controller->GetCurrentStateIndex() == GameStateIndex::FAIL) return;
    PopupUtility::CloseAll();
    controller->SetAllowedMove(0);
    controller->PushState(GameStateIndex::FAIL);
}

}
