/*
 * Leads the player through a level on the board page, from loading to the booked result.
 * CreateController sets up the boosters, OnLevelLoaded checks and adjusts the level, and
 * StartLevel starts it and tells the records. During play the page handles boosters, moves and
 * pauses. ShowEnd plays the win or offers to continue, OnBooked writes the records, and
 * LetGoOfLevel settles what is left. Waits carry a token, so that a page which is left stops its
 * tasks; after waits that take none, the token is checked by hand.
 */
#include "game/play/PlayPage.h"

#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHolder.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/data/SimpleSound.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/AfterPlayGameState.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using GameSave::GameSaveManager, Q7NModule::Utility::ANRLoggingTimeTracker;
using Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;

REGISTER(PlayPage)

// ---- the page

static Task<bool> WaitUntilTheLevelIsThere()
{
    if (!co_await BoardPage::HasLevel()) co_return false;
    const Weak<PlayPage> page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
    // The wait ends with the page's use, so leaving early does not keep it going.
    if (!CurrentGameData::IsInitialized()) co_await Frame.Until(CurrentGameData::IsInitialized, page->WhileInUse());
    co_await TutorialManager::CacheBoardMaskAsync(CurrentGameData::LevelIndex());
    co_return true;
}

static const ListEntry playRoute(SwitchSceneManager::Pages, PageType::Play, []
{ return PageRoute{.pageName = "PlayPage", .Music = BgmNameHelper::GetPlayBgm, .WaitUntilReady = WaitUntilTheLevelIsThere}; });

auto PlayPage::Samples() const -> std::vector<Sample> { return {PlayPageParam::OfLevel(12)}; }

void PlayPage::OnWillEnter()
{
    LogHelper::SendVerboseLog("PlayPage:OnWillEnter", true);
    BoardPage::OnWillEnter();
    BoosterHelper::OnChangedSelectedPlayBooster.Add(*this, &PlayPage::OnChangedSelectBooster);
    ++CurrentGameData::EnterCount;
}

void PlayPage::OnDidLeave()
{
    LogHelper::SendVerboseLog("PlayPage:OnDidLeave", true);
    // Undoes the subscription made in OnWillEnter, so a page that is gone no longer hears of
    // booster changes.
    BoosterHelper::OnChangedSelectedPlayBooster.Remove(*this);
    BoardPage::OnDidLeave();
}

void PlayPage::Hide()
{
    Assertion::Check(HasNode(), "(PlayPage.Hide) PlayPage already destroyed!");
    BoardPage::Hide();
}

void PlayPage::OnUpdate()
{
    // A tap during bonus time skips it, and the base update is left out for that frame.
    if (Controller() && Controller()->GetCurrentStateIndex() == GameStateIndex::BONUS && Input::IsAnyDown()) return SkipBonusTime();
    BoardPage::OnUpdate();
}

void PlayPage::OnPause(bool isPaused)
{
    // The flag is raised only if a move was made in a level of the map, and it is taken back on
    // resume.
    if (!isPaused) PlayerInfo::LastSessionQuitOnNormalLevelPlaying = false;
    else if (isPlayingLevel && Kind().isOfTheMap) PlayerInfo::LastSessionQuitOnNormalLevelPlaying = true;
    if (!isPaused || !Controller()) return;
    // The pause is logged as a quit with the moves left, since a paused program may never come
    // back.
    LogHelper::OnPauseGame({Param(), GameEndReason::APP_QUIT, false, Controller()->AllowedMove()}, Controller());
    GameSaveManager::OnApplicationPause(*Controller());
}

void PlayPage::OnQuit()
{
    if (Controller()) GameSaveManager::OnApplicationQuit(*Controller());
}

// ---- the start

void PlayPage::SetupUI()
{
    BoardPage::SetupUI();
    // A kind may name another level by which its boosters are judged; otherwise the level's own
    // number counts.
    boosterHolder->InitializeBoosters(Kind().BoosterLevel ? Kind().BoosterLevel(LevelIndex()) : LevelIndex());
    if (tapToSkipButton) tapToSkipButton->SetActive(false);
}

Ref<PlayGameController> PlayPage::CreateController()
{
    const Ref<CustomPlayGameController> created =
        New<CustomPlayGameController>(*New<CustomGameInitializer>(), Ptr<IPlayGameView>(&BoardView()));
    BoosterHelper::Initialize(*created);
    // A level that was interrupted gets its waiting boosters back from the save. Running the start
    // boosters as well would apply them a second time, so they belong to a fresh start only.
    if (const GameSave::GameSaveData* saved = GameSave::InterruptedLevel::Saved())
        for (const int index : saved->waitingBoosters) BoosterHelper::AddWaitingBooster(BoosterIndex(index));
    else StartBoostersAsync(WhileInLevel()).Start();
    if (Param()->isSolver) OnStartGame(*created);
    return created;
}

void PlayPage::OnLevelLoaded()
{
    // Without one, such as of a kind that only a later version knows, it would be won at once.
    if (Param()->IsPlayersOwn() && std::ranges::none_of(Controller()->Missions(), &Ref<Mission>::Get))
        throw std::runtime_error(fmt::format("level {} has no goal", LevelIndex()));
    const auto tracker = ANRLoggingTimeTracker::Get("PlayPage.gameView.InitializeAfterLoad");
    CustomView().InitializeAfterLoad();
    // The kind may change the number of moves, for example by computing it from the level's own. A
    // recovered level is left out, or the moves already spent would be overwritten.
    if (Kind().Moves && !Param()->isRecovery) Controller()->SetAllowedMove(Kind().Moves(Controller()->AllowedMove()));
}

void PlayPage::StartLevel()
{
    const Ref<CustomPlayGameController> started(Controller());
    // Subscribed before StartGame, so that a start announced within that call is not missed.
    started->OnStarted.Add(*this, [this] { ShowFirstMove(WhileInLevel()).Start(); });
    started->StartGame();
    DynamicCascadingHelper::OnGameStart(*started);
    if (!Param()->isScreenShot) LevelRecords::Started.Run(*Param(), *started);
    if (const auto saver = GameSaveManager::Current()) saver->OnCompleteRecoverGame();
}

/// To beginners.
Task<> PlayPage::ShowFirstMove(Cancellation::Token token)
{
    if (!Kind().isOfTheMap || LevelIndex() < 2 || LevelIndex() > 5 || !CurrentGameData::CanShowStartAnim()) co_return;
    {
        // The lock covers only the short delay. It is released before the wait for popups, which
        // the player must be able to close.
        const ScreenLock lock;
        co_await Frame.Delay(0.2, token);
    }
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    // The wait for popups takes no token, so the level may have been left meanwhile.
    token.ThrowIfCancelled();
    TouchHandler()->ShowHintImmediate(*Controller(), GameView());
}

Ref<Sprite> PlayPage::GetMaskSprite()
{
    // Only levels 1 to 4 of the map have a mask of their own, and not when they come from the
    // editor. An empty result leaves the choice to the view.
    if (!Kind().isOfTheMap || IsFromEdit() || LevelIndex() > 4) return nullptr;
    const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadDefaultLevelMask");
    const Ref<Texture> mask = LevelDownloadHelper::LoadDefaultLevelMask(LevelDownloadHelper::GetCurrentLevelPostfix(), LevelIndex());
    return mask.Get() ? Sprite::Create(mask) : nullptr;
}

// ---- boosters

/// They come once the opening, or the lesson in its place, is over. A level without one gets none.
Task<> PlayPage::StartBoostersAsync(Cancellation::Token token)
{
    const bool hasLesson = Kind().isOfTheMap && TutorialManager::CanShowTutorial(LevelIndex(), Tutorial::Type::PLAY);
    if (hasLesson) Q7NLogger::Log("Called PlayPage:StartBoostersAfterTutorialAsync()");
    const auto isOpening = [this, hasLesson] { return hasLesson ? TutorialManager::IsShowing() : CustomView().IsAnimBeforeStart(); };
    // Two waits are needed: first until the opening or lesson has begun, then until it is over.
    // Waiting only for the second would pass at once if it had not begun yet.
    co_await Frame.Until(isOpening, token);
    co_await Frame.Until([isOpening] { return !isOpening(); }, token);
    co_await ApplyStartBoosters(token);
}

Task<> PlayPage::ApplyStartBoosters(Cancellation::Token token)
{
    const Ref<CustomPlayGameController> started(Controller());
    if (FreeMovesHelper::CanAddMoves())
    {
        // Both objects live to the end of the block, so they also cover the booking in
        // OnAfterAddMoves.
        const ScreenMultiLock lock;
        const GameSaveManager::Delay delay;
        co_await CustomView().AddMoveAsync(*started, FreeMovesHelper::AddedMoveCount);
        token.ThrowIfCancelled(); // who has left keeps his moves and his boosters
        FreeMovesHelper::OnAfterAddMoves();
    }
    BoosterHelper::TrySelectInfiniteBooster();
    BoosterHelper::ApplyReadyBoosters(true);

    // In the frame that pays for them. A board that still moves is captured as soon as it rests.
    if (const auto saver = GameSaveManager::Current(); saver && started->GetCurrentStateIndex() == GameStateIndex::READY)
        saver->Serialize(*started);

    // The boosters may have set the board in motion. The next state is pushed only once it is
    // ready again.
    co_await Frame.Until([&started] { return started->GetCurrentStateIndex() == GameStateIndex::READY; }, token);
    started->PushState(AfterPlayParam{.timePaused = true});
}

Task<> PlayPage::UseBooster(PlayGameView& view, Ability& ability, std::vector<Tile*> tiles)
{
    // A booster can come without tiles, or with an empty first one; only the report about a tile
    // is skipped then.
    if (!tiles.empty() && tiles[0])
    {
        TutorialPopup::EndInputWaitForce();
        OnUseBooster(*tiles[0], ability);
    }
    const BoosterType type = BoosterHelper::FindBoosterByAbility(&ability);
    Q7NLogger::Log("Called PlayPage:UseBooster({0},{1} tiles)", NameOf(type), tiles.size());
    if (Controller()) Controller()->OnUseBooster(type);
    if (const auto button = BoosterHelper::GetBoosterButton(type).As<PlayBoosterHandler>())
    {
        button->UseBooster();
        co_await button->PlayBoosterAnimation(view, tiles);
    }
    // Cleared last, so the booster stays selected until its animation has ended.
    BoosterHelper::ClearSelectedPlayBooster();
}

void PlayPage::OnChangedSelectBooster()
{
    const BoosterType selected = BoosterHelper::GetSelectedPlayBoosterType();
    if (selected != BoosterType::NONE) SimpleSound::Play("button_click"); // also of one that was just bought; with a tap it is heard once
    // During a tutorial the booster mask is left alone, while the touch handler still learns of
    // the change.
    if (!TutorialPopup::IsProcessingTutorial())
    {
        MaskHandler::ToggleBoosterMask(selected, false);
        boosterMask->Setup(selected);
    }
    if (TouchHandler()) TouchHandler()->OnBoosterChanged();
}

void PlayPage::OnMove()
{
    // Set by the first move, not by the start, so a level that was merely opened does not count as
    // being played in OnPause.
    isPlayingLevel = true;
    if (Controller()) DynamicCascadingHelper::OnMove(*Controller());
}

// ---- the end

Task<bool> PlayPage::ShowEnd(GameEndResult result, Cancellation::Token token)
{
    // A solver has nobody to watch: its result is handed on at once, without popups, delays or
    // bonus time.
    if (Param()->isSolver)
    {
        OnEndGame(result);
        co_return true;
    }
    Menu().UpdateSettingsButtons(false, false);
    BoosterHelper::SelectPlayBooster(nullptr, result.IsCleared());
    if (result.IsCleared())
    {
        co_await CharacterBoosterHelper::OnLevelClear(CheerFor(result) != WinCheer::Short);
        token.ThrowIfCancelled();
        if (Kind().hasBonusTime) co_await WaitBonusTime(token);
        co_return false;
    }
    // A forced end goes without the ribbon and without an offer to continue.
    if (result.isForced)
    {
        if (result.endReason == GameEndReason::MOVE) co_await CustomView().TellNoMoreMatches(); // he has some left, and would wonder
        co_return false;
    }
    co_await Frame.Delay(1, token);
    co_await PopupUtility::ShowAsync<OutOfMoveRibbonPopup>(result.endReason);
    token.ThrowIfCancelled();
    // Only an unforced loss gets here, and the answer of TryContinue becomes the result of
    // ShowEnd.
    co_return co_await ContinueManager::TryContinue(result);
}

void PlayPage::OnPlayedOut(const GameEndResult& result)
{
    if (!Param()->isSolver && !Param()->isScreenShot) LevelRecords::PlayedOut.Run(result, *Controller());
}

void PlayPage::OnBooked(const GameEndResult& result)
{
    isPlayingLevel = false;
    if (!result.IsCleared()) SimpleSound::StopBGM();
    // What was used in a trial would be said of the next level.
    if (!Param()->IsPlayersOwn()) return LogHelper::OnEndGame(result, Controller());
    // Remembers that a win still has coins to come, in case the level is let go of; LetGoOfLevel
    // takes this up.
    owesBonusCoins = result.IsCleared() && Kind().hasBonusTime;
    if (result.IsCleared() && Kind().isOfTheMap) LevelRecords::Cleared.Run(result);
    LevelRecords::Ended.Run(result, Controller());
    if (result.endReason == GameEndReason::CANCEL) LevelRecords::Quit.Run(result);
}

/// Those who have just begun see all of it, unless they tap.
Task<> PlayPage::WaitBonusTime(Cancellation::Token token)
{
    // On the map, skipping is offered from level 5, and the text that explains it shows from 5 to
    // 68. Other kinds can be skipped at any level.
    const bool canSkip = !Kind().isOfTheMap || LevelIndex() >= 5;
    if (tapToSkipButton) tapToSkipButton->SetActive(canSkip);
    if (tapToSkipText) tapToSkipText->SetActive(canSkip && LevelIndex() < 69);
    const Ref<CustomPlayGameController> cleared(Controller());
    {
        std::optional<ScreenLock> lock;
        // The lock is optional because it is taken only where skipping is not offered; it then
        // lasts through both waits below.
        if (!canSkip) lock.emplace();
        Guard([&] { cleared->StartBonusTime(); });
        co_await Frame.Until([&cleared] { return cleared.Get()->GetCurrentStateIndex() != GameStateIndex::BONUS; }, token);
        const Task<> shown = cleared.Get()->WaitBonusTimeView();
        // The state ends before its show does. This second wait lasts until the view has finished
        // or the player skips.
        co_await Frame.Until([&] { return skipBonusTime || shown.IsDone(); }, token);
    }
    if (tapToSkipButton) tapToSkipButton->SetActive(false);
}

void PlayPage::SkipBonusTime()
{
    // Two things have to end: the controller's bonus state, and the wait for the view, which
    // watches skipBonusTime.
    if (const Ref<CustomPlayGameController> cleared(Controller()); cleared) cleared->StopBonusTime();
    skipBonusTime = true;
}

/// No booster is aimed any more, and a win is paid for as when its bonus time is skipped.
void PlayPage::LetGoOfLevel()
{
    BoardPage::LetGoOfLevel();
    if (BoosterHelper::SelectedPlayBooster()) BoosterHelper::ClearSelectedPlayBooster();
    // The exchange clears the debt before it is settled, so a second call does not settle it
    // again.
    if (std::exchange(owesBonusCoins, false) && Controller()) Guard([&] { Controller()->SkipBonusTime(); });
    // Without this reset the next level would count as played before its first move, and its bonus
    // show would be cut short.
    isPlayingLevel = skipBonusTime = false;
}

}
