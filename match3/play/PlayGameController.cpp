/*
 * Runs one level: it loads the board, keeps a stack of game states, passes input and abilities to
 * the top one, and reports to the view, the solver's listener and subscribers. Loading goes
 * through OnLoadStarted, InitializeAfterCreateEntity and OnLoadCompleted before StartGame pushes
 * the first states; from then on Update drives the top state once a frame until DestroySelf. Many
 * calls into states and entities go through Guard, so that one that throws does not stop the rest.
 * A level can also be cloned, with its own states and board.
 */
#include "match3/play/PlayGameController.h"

#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/core/Underway.h"
#include "match3/abilities/Ability.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchCondition.h"
#include "match3/matching/RandomColorCalculator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/EditorLogger.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/PlayGameState.h"
#include "match3/play/ReadyGameState.h"
#include "match3/solver/NarrownessCalculator.h"

using namespace Engine;

namespace Gildrake
{

// A seed of -1 asks for a random one. The draw is assigned back to the parameter, so the member
// seed records what random really started from; this needs random to be declared before seed.
PlayGameController::PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed)
    : GameController(initializer), view(view),
      random(seed == -1 ? seed = Engine::Random::Range(0, std::numeric_limits<int>::max()) : seed, false, false), seed(seed),
      currentConfiguration(ConfigurationUtility::GetCurrentConfiguration()), dropEndTiles(std::make_shared<const std::vector<int>>())
{
    for (const auto& [index, state] : initializer.States()) states.emplace(index, CopyOf(*state));
}

PlayGameController::PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, Ref<const Configuration> config, int seed)
    : PlayGameController(initializer, view, seed)
{
    currentConfiguration = std::move(config);
}

PlayGameController::PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, Ref<ISolverListener> solverListener,
                                       int seed)
    : PlayGameController(initializer, view, seed)
{
    this->solverListener = std::move(solverListener);
}

// ---- loading

void PlayGameController::OnLoadStarted()
{
    isLoadCompleted = false;
    Guard([&] { CalculateDynamicDifficultyInternal(); });
    InitializeCurrentCameraDetailParameter();
    Tell([](IPlayGameView& view) { view.OnLoadStarted(); });
}

void PlayGameController::InitializeCurrentCameraDetailParameter()
{
    auto* camera = GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    currentCamera = nullptr;
    playingTiles.reset();
    if (camera && !camera->parameter.cameraDetails.empty()) ChangeCamera(camera->parameter.cameraDetails.front());
}

void PlayGameController::InitializeAfterCreateEntity()
{
    usedMove = 0;
    for (const auto& [index, prototype] : Initializer().EntityTemplates())
        if (prototype.Get()) Guard([&] { prototype->InitializeStaticMembers(); });
    for (Tile* tile : Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot())
            Guard([&] { entity->InitializeAfterCreateEntityInGame(*this, *tile); });
    for (Tile* tile : Tiles()) tile->SetChecked(true);
    Guard([&] { Initializer().RandomColorCalculator().Calculate(*this); });
    GameController::InitializeAfterCreateEntity();
}

void PlayGameController::OnLoadCompleted()
{
    // States are prepared before the flag is raised, and tiles are told after it, so they already
    // find the level loaded. The narrowness calculator is made last, when the tiles have done
    // their part.
    for (const auto& [index, state] : states) Guard([&] { state->InitializeAfterLoad(*this); });
    isLoadCompleted = true;
    for (Tile* tile : Tiles()) Guard([&] { tile->OnLoadComplete(*this); });
    Tell([](IPlayGameView& view) { view.OnLoadCompleted(); });
    narrownessCalculator = New<NarrownessCalculator>(*this, Initializer().NarrownessCalculationStrategies());
}

void PlayGameController::OnCreateTile(Tile& tile)
{
    Tell([&](IPlayGameView& view) { view.OnCreateTile(tile); });
}
void PlayGameController::OnCreateMission(Mission& mission)
{
    Tell([&](IPlayGameView& view) { view.OnCreateMission(mission); });
}

// ---- the course of the level

void PlayGameController::StartGame()
{
    if (EditorLogger::EnableLog()) EditorLogger::Log("StartGame");
    currentStates.clear();
    for (const Ref<GlobalSetting>& setting : GlobalSettings()) Guard([&] { setting->OnStartGame(*this); });
    // READY goes to the bottom and the state of AfterPlayParam runs on top of it first; when that
    // one pops, READY is restored.
    PushState(GameStateIndex::READY);
    PushState(AfterPlayParam{.timePaused = true});
}

void PlayGameController::ContinueGame(int moveToAddCount)
{
    ++continueCount;
    if (allowedMove < 1) AddAllowedMove(moveToAddCount); // nothing keeps them from going below 0
    // Moves and bombs are topped up separately: with 3 moves left and a bomb gone off, only
    // AddTimeBombMove is called.
    if (DidTimeBombExploded()) AddTimeBombMove(moveToAddCount);
    ClearAllState();
    PushState(GameStateIndex::READY);
    PushState(AfterPlayParam{.timePaused = true});
}

void PlayGameController::Update()
{
    const Ref<PlayGameController> kept(this); // the page may drop the level from inside its frame
    clock.Step(Program::StepLength);
    Tell([](IPlayGameView& view) { view.BeforeGameUpdate(); });
    if (!currentStates.empty())
    {
        // Held for the call, since the state may pop itself while it updates. States below the top
        // one stand still.
        const Ref<GameState> current = currentStates.back();
        Guard([&] { current->Update(*this); });
    }
    ++frameCount;
    Tell([](IPlayGameView& view) { view.AfterGameUpdate(); });
}

void PlayGameController::OnGameEnd(bool isWin, bool isForced)
{
    Tell([&](IPlayGameView& view) { view.OnGameEnd(isWin, score, isForced); });
    if (solverListener) Guard([&] { solverListener->OnGameEnd(isWin, score, isForced); });
}

void PlayGameController::DestroySelf()
{
    const Ref<PlayGameController> kept(this);
    // Only a level with a view releases the static members of the prototypes; a copy does not take
    // over the view, so ending it leaves them to the level on show.
    if (view)
    {
        for (const auto& [index, prototype] : Initializer().EntityTemplates())
            if (prototype.Get()) Guard([&] { prototype->ReleaseStaticMembers(); });
        view = nullptr;
    }
    // Cancelled before the states are disposed: from here on PushState refuses, so nothing can
    // start a new state during the teardown.
    cancellation.Cancel();
    clock.CancelAll();
    for (Tile* tile : Tiles()) Guard([&] { Initializer().DestroyTile(*tile); });
    for (const auto& [index, state] : states) Guard([&] { state->Dispose(); });
    currentStates.clear();
    Retire();
}

// ---- the stack of states

GameStateIndex PlayGameController::GetCurrentStateIndex() const
{
    return currentStates.empty() ? GameStateIndex::NONE : currentStates.back()->Index();
}

void PlayGameController::PushState(StateEntry next)
{
    const auto found = states.find(next.State());
    if (found == states.end() || cancellation.IsCancelled()) return; // or the level is over
    if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("PushState: {}", NameOf(next.State())));
    const Ref<GameState> state = found->second;
    // On the stack before it is entered, so OnEnterState finds itself the current state and may
    // push or pop from there.
    currentStates.push_back(state);
    Guard([&] { state->OnEnterState(*this, next); });
}

void PlayGameController::PopState(StateResult result)
{
    if (EditorLogger::EnableLog())
        EditorLogger::Log(
            fmt::format("PopState: {}, {}", currentStates.size(), currentStates.empty() ? "" : NameOf(GetCurrentStateIndex())));
    if (currentStates.empty()) return;
    // Taken off before it is told to leave, and the new top is read only afterwards, because
    // OnLeaveState may change the stack. With READY below PLAY, popping PLAY leaves PLAY and then
    // restores READY with PLAY's index and the result.
    const Ref<GameState> left = std::move(currentStates.back());
    currentStates.pop_back();
    Guard([&] { left->OnLeaveState(*this); });
    if (currentStates.empty()) return;
    const Ref<GameState> restored = currentStates.back();
    Guard([&] { restored->OnRestoreState(*this, left->Index(), result); });
}

void PlayGameController::ClearAllState()
{
    // The stack is emptied before anything is disposed, so a state that asks for the current one
    // finds NONE. They go from the top down, with neither OnLeaveState nor OnRestoreState.
    for (const Ref<GameState>& state : std::exchange(currentStates, {}) | std::views::reverse) Guard([&] { state->Dispose(); });
}

void PlayGameController::ShowCurrentStates() const
{
    if (!EditorLogger::EnableLog()) return;
    EditorLogger::Log(fmt::format("ShowCurrentStates: {}", currentStates.size()));
    for (const Ref<GameState>& state : currentStates | std::views::reverse)
        EditorLogger::Log(fmt::format("    State: {}", NameOf(state->Index())));
}

bool PlayGameController::IsBoardStateSwap() const
{
    const auto* ready = currentStates.empty() ? nullptr : dynamic_cast<const ReadyGameState*>(currentStates.back().Get());
    return ready && ready->OnSwapOfMerge();
}

// ---- input

static Ref<GameState> TopOf(const std::vector<Ref<GameState>>& states)
{
    if (states.empty()) throw std::logic_error("The level has no state to take input");
    return states.back();
}

bool PlayGameController::HandleUserInput(const std::vector<Tile*>& tiles)
{
    // Moves still being decided are held back as if already spent: with 1 move left and 1
    // undecided, 1 - 1 is below 1 and input is refused.
    if (allowedMove - undecidedMoves < 1 || IsMissionCompleted()) return false;
    if (!std::ranges::all_of(tiles, [&](const Tile* tile) { return IsInsideCurrentCamera(*tile); })) return false;
    return Guard([&]
    {
        TopOf(currentStates)->HandleUserInput(*this, tiles);
        return true;
    });
}

Task<std::optional<Interactions>> PlayGameController::Interact(std::vector<Tile*> tiles)
{
    // Lives as long as the coroutine, so the move counts as undecided until the strategy has
    // finished, also when it throws.
    const Underway move(undecidedMoves);
    co_return co_await Initializer().InteractionStrategy().Interact(*this, std::move(tiles));
}

Ref<IInteraction> PlayGameController::GetBestInteraction()
{
    return Guard([&]
    {
        Ref<IInteraction> best;
        // Strictly greater, so the first of equals wins: of 3, 7 and 7 the second is taken.
        // Without any move the result is empty.
        for (const auto& move : Initializer().InteractionStrategy().CreateInteractionInfos(*this, CreateCurrentCameraBoardArea()))
            if (!best.Get() || move->Priority() > best->Priority()) best = move;
        return best;
    });
}

const std::vector<Ref<MatchCondition>>& PlayGameController::MatchConditions() const { return Initializer().MatchConditions(); }

bool PlayGameController::CanUseAbility(Ability& ability, const std::vector<Tile*>& tiles)
{
    return std::ranges::all_of(tiles, [&](const Tile* tile) { return IsInsideCurrentCamera(*tile); }) &&
           Guard([&] { return ability.CanUseAbility(*this, tiles); });
}

void PlayGameController::UseAbility(Ability& ability, const std::vector<Tile*>& tiles)
{
    Guard([&] { TopOf(currentStates)->UseAbility(*this, ability, tiles); });
}

// Subscribers come last, when both counters are up to date and the view has been told. Without
// increaseUsedMove a move is taken away but not counted as used.
void PlayGameController::DecreaseAllowedMove(bool increaseUsedMove)
{
    --allowedMove;
    OnChangeAllowedMove(allowedMove);
    if (increaseUsedMove) ++usedMove;
    subjectManager.Send(&IAllowedMoveEvent::OnDecreaseAllowedMove, allowedMove);
}

void PlayGameController::OnChangeAllowedMove(int newAllowedMove)
{
    Tell([&](IPlayGameView& view) { view.OnChangeAllowedMove(newAllowedMove); });
}

bool PlayGameController::IsMissionCompleted()
{
    // Absent missions count as done, and a level without missions is complete at once, which also
    // closes HandleUserInput.
    return std::ranges::all_of(Missions(), [&](const Ref<Mission>& mission) { return !mission.Get() || mission->IsFulfilled(*this); });
}

int PlayGameController::GetTotalRemainMissionCount() const
{
    int count = 0;
    for (const Ref<Mission>& mission : Missions())
        if (mission.Get()) count += mission->GetRemainCount(*this);
    return count;
}

int PlayGameController::GetTotalInitialMissionCount() const
{
    int count = 0;
    for (const Ref<Mission>& mission : Missions())
        if (mission.Get()) count += mission->GetInitialGoalCount();
    return count;
}

void PlayGameController::EnableInputOnDrop()
{
    // Works on the stored PLAY state whether or not it is on the stack. A missing entry or another
    // class throws, and Guard takes that.
    Guard([&] { dynamic_cast<PlayGameState&>(*states.at(GameStateIndex::PLAY)).EnableHandleInput(); });
}
void PlayGameController::DisableInputOnDrop()
{
    Guard([&] { dynamic_cast<PlayGameState&>(*states.at(GameStateIndex::PLAY)).DisableHandleInput(); });
}

// ---- the camera's window

const std::vector<Tile*>& PlayGameController::PlayingTiles() const
{
    if (!currentCamera) return Tiles();
    // Filled at the first question and kept until the camera or the board changes, as the test
    // would otherwise run over all tiles each time.
    if (!playingTiles)
    {
        playingTiles.emplace();
        std::ranges::copy_if(Tiles(), std::back_inserter(*playingTiles), [&](const Tile* tile) { return IsInsideCurrentCamera(*tile); });
    }
    return *playingTiles;
}

bool PlayGameController::IsInsideCurrentCamera(const Tile& tile) const { return !currentCamera || currentCamera->IsInsideCamera(tile); }

std::optional<BoardArea> PlayGameController::CreateCurrentCameraBoardArea() const
{
    return currentCamera ? std::optional(currentCamera->CreateBoardArea()) : std::nullopt;
}

Task<> PlayGameController::OnChangeCamera(BoardArea boardArea, bool withAnimation)
{
    for (Tile* tile : Tiles())
        if (boardArea.IsInside(*tile)) tile->SetChecked(true);
    // The view may be gone by now, and then the change happens without waiting. The tile list is
    // dropped after the wait, so one filled during the animation is not kept either.
    if (IPlayGameView* shown = view.IfAlive()) co_await shown->ChangeCameraAsync(boardArea, withAnimation);
    playingTiles.reset();
}

// ---- copies and interrupted levels

PlayGameController::PlayGameController(const PlayGameController& other)
    : IGameController(other), GameController(other), IPlayGameController(other), random(other.random.DeepClone()), seed(other.seed),
      currentConfiguration(other.currentConfiguration), solverListener(other.solverListener),
      narrownessCalculator(other.narrownessCalculator), usedMove(other.usedMove), score(other.score), continueCount(other.continueCount),
      lockCascade(other.lockCascade), failCount(other.failCount), winStreakCount(other.winStreakCount), frameCount(other.frameCount),
      isCloned(true), isLoadCompleted(other.isLoadCompleted), needCalculateDynamicDifficulty(other.needCalculateDynamicDifficulty),
      currentDynamicDifficulty(other.currentDynamicDifficulty), dropEndTiles(other.dropEndTiles)
{
    clock.Time = other.clock.Time;
    clock.Count = other.clock.Count;
    for (const auto& [index, state] : other.states) states.emplace_hint(states.end(), index, CopyOf(*state));
    // The stack refers to the copy's own states, found by index; pointing at the other's would let
    // the copy alter the level it came from.
    for (const Ref<GameState>& state : other.currentStates) currentStates.push_back(states.at(state->Index()));

    auto* camera = GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    const auto* otherCamera = other.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    // currentCamera points into the settings of its own level, so the same stage is looked up by
    // position: if the other stands at cameraDetails[1], the copy takes its own [1].
    for (size_t stage = 0; camera && stage < camera->parameter.cameraDetails.size(); ++stage)
        if (&otherCamera->parameter.cameraDetails[stage] == other.currentCamera) currentCamera = &camera->parameter.cameraDetails[stage];
}

Ref<IPlayGameController> PlayGameController::Clone() const
{
    const Ref<PlayGameController> copy = Copy();
    const PlayGameController& copied = *copy;
    // A subclass without its own Copy would come back as its base and lose its data, so this stops
    // it.
    if (typeid(copied) != typeid(*this)) throw std::logic_error(fmt::format("{} has no Copy of its own", typeid(*this).name()));
    copy->board.CopyFrom(board, *copy);
    return copy;
}

void PlayGameController::CloneTilesFrom(const IPlayGameController& from)
{
    board.CopyFrom(from.GetBoard(), *this);
    playingTiles.reset();
}

void PlayGameController::CopyColorFrom(const IPlayGameController& from)
{
    // Tiles are paired by position and entities by layer, so both boards need the same layout;
    // only colours are carried over.
    for (size_t i = 0; i < Tiles().size(); ++i)
        for (const Entity* entity : from.Tiles().at(i)->Entities())
            if (const IColor* colored = entity->As<IColor>())
            {
                const Ptr<Entity> own = Tiles()[i]->GetEntity(entity->GetLayer());
                Ptr(own->As<IColor>())->SetColor(colored->Color());
            }
}

void PlayGameController::SavePlay()
{
    // Only tiles with something to save are visited, and a snapshot is walked because OnSavePlay
    // may change the tile's entities.
    for (Tile* tile : board.With<ISave>())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot())
            if (ISave* saved = entity->As<ISave>()) saved->OnSavePlay(*this);
}

void PlayGameController::RecoverPlay()
{
    for (Tile* tile : board.With<IRecover>())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot())
            if (IRecover* saved = entity->As<IRecover>()) saved->OnRecoverPlay(*this);
}

}
