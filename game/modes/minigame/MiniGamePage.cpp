/*
 * Hosts a mini game on one page class that serves two page names, and decides on each frame
 * whether its clock runs. BeginWithLesson starts the game when loading is over and shows the
 * tutorial if it is still needed. OnUpdate then passes the time, and when it is up, EndTime lets
 * the board come to rest before it pushes FAIL. OnGameEnd books the result, and ShowEnd plays the
 * ending or takes a maker straight back. The traits of the game found by the level's mode steer
 * where the two differ.
 */
#include "game/modes/minigame/MiniGamePage.h"

#include "engine/core/Underway.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/data/UserLevelData.h"
#include "game/levels/BgmNameHelper.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/modes/minigame/MiniGamePopups.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "match3/play/AfterPlayGameState.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(MiniGamePage, {"Cheat", "ClearGame", "Win this part"}, {"Cheat", "WinGame", "Win the game"}, {"Cheat", "FailGame", "Lose"},
         {"Cheat", "AddTenSeconds", "10 seconds more"}, {"Cheat", "GoToEditor", "Go to the editor"})

using namespace Custom;

static PageRoute RouteTo(const char* name)
{
    return {.pageName = name, .Music = BgmNameHelper::GetPlayBgm, .WaitUntilReady = BoardPage::HasLevel};
}
static const ListEntry firstRoute(SwitchSceneManager::Pages, PageType::MiniGame, [] { return RouteTo("MiniGamePage"); });
static const ListEntry secondRoute(SwitchSceneManager::Pages, PageType::MiniGame2, [] { return RouteTo("MiniGame2Page"); });

auto MiniGamePage::Samples() const -> std::vector<Sample>
{
    // The page name is the node's name, so the template that is shown decides which game the
    // sample belongs to.
    return {PlayPageParam::Of(GetName() == "MiniGame2Page" ? LevelPlayMode::MiniGame2 : LevelPlayMode::MiniGame, 1)};
}

MiniGame& MiniGamePage::Game() const { return MiniGame::Of(Kind().mode); }

void MiniGamePage::OnWillEnter()
{
    BoardPage::OnWillEnter();
    Q7NLogger::Log("Called {}:OnWillEnter | Enter Count: {}", GetName(), ++EnterCount);
}

/// Only into the menu: the way out of it are its buttons.
void MiniGamePage::OnEscape()
{
    if (!Menu().IsSettingOn()) BoardPage::OnEscape();
}

// ---- the start

Ref<PlayGameController> MiniGamePage::CreateController()
{
    const auto created = New<MiniGameController>(*Game().Rules(), Ptr<IPlayGameView>(&BoardView()), Game().Seconds);
    created->OnEndTimer.Add(*this, [this] { EndTime(WhileInLevel()).Start(); });
    Menu().GetNode().SetActive(true);
    return created;
}

/// Those of the map's level with that number; the game with the real clock knows none.
int MiniGamePage::Fails() const { return Game().HasRealClock ? 0 : FailCount::Get(LevelIndex()); }

/// The clock begins when all can be seen.
Task<> MiniGamePage::BeginWithLesson(Cancellation::Token token)
{
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    // Starting sets the goals of the first part, so the view can bring them only afterwards.
    Controller()->StartGame();
    GameView().BringGoals();
    DynamicCascadingHelper::OnGameStart(*Controller());
    if (Game().NeedShowTutorial())
    {
        co_await PopupUtility::ShowByNameAsync<MiniGameTutorialPopup>(Game().PopupFor("Tutorial"), GameView().LessonNodes());
        // The popup is awaited without the token. Without this check, a tutorial whose level was
        // left in the meantime would still be noted as shown.
        token.ThrowIfCancelled();
        Game().OnShownTutorial();
    }
    GameView().OnInitialPushedState();
}

// ---- the clock

void MiniGamePage::OnUpdate()
{
    BoardPage::OnUpdate();
    if (Controller() && Controller()->CanPlay()) PassTime();
}

void MiniGamePage::PassTime()
{
    MiniGameView& view = GameView();
    const bool isReal = Game().HasRealClock;
    // The frame clock also stands while the goals are met, so a part that is won does not run out
    // of time before the board moves on.
    const bool isHeld = isReal ? questions > 0 : !PopupUtility::IsNoPopup() || view.IsMovingOn() || view.IsMissionComplete();
    const bool isPassing = view.IsInitialized() && !IsGameEnd() && !isHeld;
    // Told on every frame and before the return: this is how a held clock forgets its last
    // reading, so that the time spent waiting is not taken off later.
    Controller()->SetPaused(!isPassing);
    if (!isPassing) return;
    if (isReal) Controller()->PassRealTime();
    else Controller()->PassTime(Frame.Delta);
    view.ShowTime();
}

/// A move that is still falling may win the part or the game.
Task<> MiniGamePage::EndTime(Cancellation::Token token)
{
    // Holds the controller by a Ref, as it is used again after frames have gone by.
    const Ref<MiniGameController> game(Controller());
    if (game->IsMoving())
    {
        // Keeps the player from starting another move while the last one falls; otherwise the wait
        // could be drawn out beyond the end of the time.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Until([&game] { return !game->IsMoving(); }, token);
    }
    // Looked at afresh after the wait: the game may have ended, the next part may have brought its
    // full time, or the win may be under way. In each case there is nothing to lose any more.
    if (IsGameEnd() || game->SecondsLeft() > 0 || game->GetCurrentStateIndex() == GameStateIndex::SUCCESS) co_return;
    game->PushState(GameStateIndex::FAIL);
}

// ---- the end

/// A loss stands at once, too: there is no offer to go on.
void MiniGamePage::OnGameEnd(GameEndResult result)
{
    BoardPage::OnGameEnd(result);
    Book(result);
}

void MiniGamePage::OnBooked(const GameEndResult& result)
{
    // A maker's lost trial is passed to Fail only in a game that shows the loss to him; a win or a
    // cancelled game is not.
    if (IsFromEdit() && Game().ShowsLostTrials && !result.IsCleared() && result.endReason != GameEndReason::CANCEL) Game().Fail();
}

Task<bool> MiniGamePage::ShowEnd(GameEndResult result, Cancellation::Token)
{
    // Here the way back is taken at once, and true is returned; below, only the ending is played,
    // and the answer is false.
    if (IsFromEdit() && !Game().ShowsLostTrials)
    {
        LevelRoad::GoOn(*Param(), {});
        co_return true;
    }
    Menu().GetNode().SetActive(false); // nothing would hide the gear beside the clear popup
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await NameFailure("MiniGamePlayView.AnimateClear : ", GameView().ShowEnd(result.IsCleared()));
    co_return false;
}

/// The board plays on behind the question. Once the game has ended the answer counts for nothing.
Task<bool> MiniGamePage::AskToLeave()
{
    if (IsGameEnd()) co_return false; // the menu may be open as it ends
    // Counts as open until this coroutine is done, which is what holds the real clock in PassTime.
    const Underway question(questions);
    // co_await binds more tightly than &&, so the second test is made after the answer: a yes that
    // comes when the time has already ended the game gives false.
    co_return co_await BoardPage::AskToLeave() && !IsGameEnd();
}

// ---- for testers

bool MiniGamePage::IsInTestersHands() const { return ::Define::IsTesting() && Controller() && !IsGameEnd(); }

void MiniGamePage::ClearGame()
{
    if (!IsInTestersHands() || Controller()->GetCurrentStateIndex() != GameStateIndex::READY) return;
    const auto meet = [](const Ref<Mission>& mission)
    {
        auto* const goal = mission ? dynamic_cast<GoalParameter*>(&mission->GetParameter()) : nullptr;
        if (goal) goal->Goal = 0;
        return bool(goal);
    };
    const bool isInParts = Controller()->CurrentCameraDetailParameter() && !Controller()->Missions().empty();
    // One mission without a numeric goal, or a board without parts, is enough to win the whole
    // game instead. Goals set to 0 before that was found no longer matter then.
    if (!isInParts || !std::ranges::all_of(Controller()->Missions(), meet)) return WinGame();
    PopupUtility::CloseAll();
    // No move was made, so the steps after a move are started by hand; GoToNextPartStep among them
    // finds the goals met and moves the board on.
    Controller()->PushState(AfterPlayParam{.timePaused = true});
}

void MiniGamePage::WinGame()
{
    if (IsInTestersHands()) BoardPage::ClearGame();
}

void MiniGamePage::FailGame()
{
    if (IsInTestersHands()) BoardPage::FailGame();
}

void MiniGamePage::AddTenSeconds()
{
    if (IsInTestersHands()) Controller()->AddSeconds(10);
}

void MiniGamePage::GoToEditor()
{
    // Not while popups are changing, since all of them are closed below.
    if (!IsInTestersHands() || Q7NModule::Thimbrel::PopupManager::IsChanging()) return;
    Param()->fromEdit = true;
    PopupUtility::CloseAll();
    GoToLevelPageForce();
}
