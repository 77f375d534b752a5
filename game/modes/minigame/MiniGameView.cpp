/*
 * Adds a clock, a warning, goals and a scenery to the general board view, and moves the board from
 * part to part. PlaysPartByPart() tells the first game from the second and decides most of what
 * differs, such as shaking, rounding of seconds and who switches the warning. Time, counted goals
 * and the result are handed on to the scenery. A move to the next part runs through MoveCamera,
 * which keeps IsMovingOn() true meanwhile, and OnShuffle relies on that to place pieces without
 * animation.
 */
#include "game/modes/minigame/MiniGameView.h"

#include "engine/core/Calls.h"
#include "engine/core/Underway.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/Opacity.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/data/TimerManager.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameMatching.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/views/play/HudCounters.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/view/MissionView.h"
#include "match3/view/ViewFactory.h"

REGISTER(MiniGameScenery)
REGISTER(MiniGameView)

using namespace Gildrake;

static constexpr int SecondsOfWarning = 10;

// The cast is to a reference, so a controller of another type throws std::bad_cast instead of
// giving null.
MiniGameController& MiniGameView::Game() const { return dynamic_cast<MiniGameController&>(*Controller()); }

void MiniGameView::Initialize(IPlayGameController& controller, Custom::IGameListener& gameListener)
{
    GameBoardView::Initialize(controller, gameListener);
    isInitialized = false;
    SetWarning(false);
    MiniGameController& game = Game();
    // The first game needs none of these handlers: its warning is switched in ShowTime, and its
    // clock doesn't throb.
    if (game.Initializer().PlaysPartByPart()) return;
    game.OnElapseSecond.Add(*this, [this](int left) // whole ones
    {
        if (left <= SecondsOfWarning) SetWarning(true); // until the end, whatever a tester adds
    });
    // Resuming at 9.4 seconds throbs again, resuming at 42 doesn't, and a pause always calms the
    // clock.
    game.OnPause.Add(*this, [this](double left, bool isPaused) { Throb(!isPaused && left < SecondsOfWarning); });
    game.OnEndTimer.Add(*this, [this] { Throb(false); });
}

void MiniGameView::OnLoadCompleted()
{
    GameBoardView::OnLoadCompleted();
    // Without a current area, the tiles are left as they are.
    if (const std::optional<BoardArea> part = Game().CreateCurrentCameraBoardArea()) ShowOnly(*part);
    // Goes before ShowTime, whose share then places what Begin has just reset.
    scenery->Begin(Game());
    ShowTime();
}

void MiniGameView::OnInitialPushedState()
{
    ForEachEntityView([this](Custom::CustomEntityView& view)
    { view.OnInitialPushedState(*Controller(), *Custom::CurrentGameData::PlayParam()); });
    // From here on MoveCamera may animate. Until then it jumps.
    isInitialized = true;
}

void MiniGameView::ClearAll()
{
    SetWarning(false);
    GameBoardView::ClearAll();
}

bool MiniGameView::IsMissionComplete() const { return Game().IsMissionCompleted(); }
float MiniGameView::RemainTime() const { return float(Game().SecondsLeft()); }

// ---- time

/// The second game shows whole seconds: its bar moves with them, and in the last one both say that time is up.
void MiniGameView::ShowTime()
{
    const bool isFirstGame = Game().Initializer().PlaysPartByPart();
    const auto shown = [isFirstGame](double seconds) { return isFirstGame ? seconds : std::floor(seconds); };
    // With 9.7 of 60 seconds left, the first game fills 0.16 of the bar, the second 9 / 60 = 0.15.
    // At 0.4 seconds the second already has 0, so its bar is empty and the text says it is over.
    // The total must not round down to 0 here, as it is the divisor.
    const double left = shown(Game().SecondsLeft()), share = left / shown(Game().SecondsInAll());
    timeBar->SetFill(float(share));
    timeBar->SetColor(left <= SecondsOfWarning ? Color(1, 0.23f, 0.23f) : Color(0.45f, 1, 0.39f));
    if (left > 0) timeText->SetText(Utility::TimerManager::TimeToShortString(TimeSpan::FromSeconds(left)));
    else timeText->SetText(Localized("Finished!")); // some languages have a mark before it, too
    scenery->OnTime(share);
    // Unlike the second game's handler, this also switches the warning off, when the time is above
    // ten seconds again. At 0 nothing is switched.
    if (isFirstGame && left > 0) SetWarning(left <= SecondsOfWarning); // a move that still falls keeps it
}

void MiniGameView::SetWarning(bool isOn)
{
    // The node's own active state is the memory of whether the warning is on. Repeated calls end
    // here, so ShowTime can call as often as it likes without restarting the sound or the
    // scenery's banner.
    if (!warning || warning->IsActiveSelf() == isOn) return;
    warning->SetActive(isOn);
    scenery->OnHurry(isOn);
    Throb(isOn && !Game().Initializer().PlaysPartByPart());
    if (isOn) SimpleSound::Play("mini game_countdown");
    else SimpleSound::Stop("mini game_countdown");
}

void MiniGameView::Throb(bool isOn)
{
    // The clip is started only on a change, otherwise each call would begin it anew.
    if (std::exchange(isThrobbing, isOn) != isOn) clock->Play(isOn ? "hurry" : "calm");
}

// ---- goals

/// A part's take the place of the last part's.
void MiniGameView::OnCreateMission(Mission& mission)
{
    // Only the first goal of a part clears the row. If the others did so too, they would hide the
    // goals created just before them.
    if (Game().Initializer().PlaysPartByPart() && &mission == Game().Missions().front().Get())
        for (const Ref<Node>& former : MissionParent().Children()) former->SetActive(false);
    NameFailure("MiniGameMissionHandler.SetMission : ", [&] { GameBoardView::OnCreateMission(mission); });
}

/// The first game counts down to 0. The second counts what goes into its bottles, "x12", and ticks it off.
Ptr<View::MissionView> MiniGameView::CreateMissionView(Mission& mission)
{
    const Ptr<View::MissionView> view = GameBoardView::CreateMissionView(mission);
    const bool isInBottles = !Game().Initializer().PlaysPartByPart();
    if (const auto own = view.As<Custom::CustomMissionView>())
    {
        own->SetTimesSign(isInBottles);
        own->SetTick(isInBottles ? "pop" : nullptr);
    }
    return view;
}

/// First their plate, then what stands on it.
void MiniGameView::BringGoals()
{
    // The flag is not reset between attempts, so the entrance plays once for this view.
    if (std::exchange(areGoalsInSight, true)) return;
    Opacity& plate = *MissionParent().Get<Opacity>();
    plate.SetAlpha(0);
    FadeTo(plate, 1, 0.5f);
    for (const Ref<Mission>& goal : Game().Missions())
    {
        const auto view = goal ? GetMissionView(*goal) : nullptr;
        if (!view || !view->GetEntityView()) continue;
        Node& icon = view->GetEntityView()->Transform();
        // Icons may have a scale other than 1, so their own is kept as the target before they are
        // set to 0.
        const Vector3 size = icon.Scale();
        icon.SetScale(0);
        ScaleTo(icon, size, 0.2f).SetDelay(0.3f);
    }
}

Task<> MiniGameView::AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    const Ref<Mission> goal(&mission);
    const Cancellation::Token token = LevelToken();
    // Taken before the flight. If two last pieces fly together, both would find 0 after it, and
    // the bottle would be closed twice.
    const bool isLast = goal->GetRemainCount(Game()) == 0;
    co_await GameBoardView::AnimateAchievedMission(mission, tile, removedEntity);
    // The flight may outlast the level, and a late piece must not go into the bottles of the next
    // attempt.
    if (!token.IsCancelled()) scenery->OnGoalCounted(*goal, isLast);
}

/// Those that still fly count already.
void MiniGameView::CountArrival(View::MissionView& counter, Mission& mission, const Entity&)
{
    counter.DrawGoal(mission.GetRemainCount(Game()));
}

/// Whatever it was, a plain piece of its colour flies.
Ptr<View::EntityView> MiniGameView::CreateEntityViewForCollect(Entity& entity)
{
    return View::ViewFactory::CreateEntityView(Controller(), nullptr, *New<Custom::CustomNormalPiece>(entity.GetColor()), DrawMode::GAME);
}

Task<> MiniGameView::OnSwap(Tile& from, Tile& to, SwapReason reason)
{
    return NameFailure(Game().Initializer().PlaysPartByPart() ? "MiniGamePlayView.OnSwap : " : "MiniGame2PlayView.OnSwap : ",
                       GameBoardView::OnSwap(from, to, reason));
}

// ---- abilities

void MiniGameView::LogAbilityFailure(const Ability&, const std::vector<Tile*>&, const std::exception& failure) const
{
    // current_exception() is set only while an exception is being handled, so this has to be
    // called from within the catch block.
    if (Game().Initializer().PlaysPartByPart()) Q7NLogger::LogError("Exception :{0}", Describe(std::current_exception()));
    else LogHelper::SendVerboseLog(fmt::format("MiniGame2PlayView.OnPrepareAbility : {}", failure.what()));
}

// Power scales strength and vibrations: 1 gives 50 and 15, 0.5 gives 25 and 7.5, which is rounded
// to 8. Halves go to the even number, so 1.5 gives 75 and 22.
void MiniGameView::ShakeBoard(float power) { Shake(power * 50, 0.25f, int(std::nearbyint(power * 15))); }
void MiniGameView::ShakeBoardAndUI() { Shake(60, 0.5f, 25); }

void MiniGameView::Shake(float strength, float seconds, int vibrato)
{
    if (!Game().Initializer().PlaysPartByPart()) return;
    // A new shake that began from a displaced position would take it for the resting place, and
    // the board would drift.
    shake.Stop(true); // where it stands in its place
    shake = Engine::Shake(GetNode(), strength, seconds, vibrato).SetEase(EaseKind::OutCirc);
}

// ---- from part to part

void MiniGameView::OnUpdateCamera(Ptr<CameraGlobalSetting> cameraSetting)
{
    const CameraDetailParameter* const part = Game().CurrentCameraDetailParameter();
    if (part) NameFailure("MiniGamePlayView.OnUpdateCamera : ", [&] { ChangeCamera(*part, false); });
    else GameBoardView::OnUpdateCamera(cameraSetting);
}

/// The other parts lie beside it, and are seen only while the board passes.
void MiniGameView::ShowOnly(const BoardArea& part, float seconds)
{
    // Tiles are drawn at the ratio of the board's tile height to the initializer's: 90 on 100
    // gives a scale of 0.9. Tiles outside the part get 0, which MoveCamera later reads as hidden.
    const float scale = TileSize().y / Custom::CustomGameInitializer::Initializer().TileHeight();
    for (const Tile* tile : Game().Tiles())
    {
        const auto view = GetTileView(*tile);
        const float shown = part.IsInside(*tile) ? scale : 0;
        if (!view || view->GetNode().Scale().x == shown) continue;
        if (seconds > 0) ScaleTo(view->GetNode(), shown, seconds);
        else view->GetNode().SetScale(shown);
    }
}

/// The next part is mixed at once, before it comes into sight.
Task<> MiniGameView::OnShuffle(std::vector<ShuffleHistory> histories, ShuffleReason reason)
{
    if (!IsMovingOn()) co_return co_await GameBoardView::OnShuffle(std::move(histories), reason);
    for (const ShuffleHistory& history : histories)
    {
        const auto& moved = GetTileView(*history.from)->DetachEntityViews(history.shuffleEntities);
        GetTileView(*history.to)->AddEntityViews(moved);
        for (const Weak<View::EntityView>& view : moved)
        {
            if (history.colorChanged) view->OnUpdateEntity(*history.to, *view->GetEntity(), Layer::END);
            // A moved view keeps its old offset otherwise. Zero puts it at the origin of its new
            // tile.
            view->Transform().SetLocalPosition({});
        }
    }
}

Task<> MiniGameView::MoveCamera(BoardArea boardArea, bool withAnimation)
{
    if (!withAnimation || !isInitialized)
    {
        co_await GameBoardView::MoveCamera(boardArea, false);
        co_return ShowOnly(boardArea);
    }
    // Keeps moves above 0 until this coroutine is left, also when one of the steps throws.
    const Underway moving(moves);
    const Cancellation::Token token = LevelToken();
    SetWarning(false);
    co_await WaitForFlights();
    // The level can end during any of the waits, so the token is asked again after them, before
    // the board is touched.
    token.ThrowIfCancelled();
    co_await scenery->LeavePart().OrThrow();
    token.ThrowIfCancelled();
    // Collected before ShowOnly gives every tile its size, since afterwards the hidden ones could
    // not be told from the others.
    std::vector<Ref<Node>> hidden;
    for (const Weak<View::TileView>& view : TileViews())
        if (view && view->GetNode().Scale().x == 0) hidden.emplace_back(&view->GetNode());
    ShowOnly({0, Game().Width() - 1, 0, Game().Height() - 1});
    // Runs while IsMovingOn() holds, so OnShuffle puts the pieces straight into place.
    co_await New<MiniGameShuffleOnInitialize>()->Shuffle(Game(), ShuffleReason::NONE, false);
    constexpr float quickly = 0.2f; // a wide window has them in sight
    // From() turns the tween round: the tiles have their full size already, and grow to it from 0.
    for (const Ref<Node>& tile : hidden) ScaleTo(*tile, 0, quickly).From();
    co_await GameBoardView::MoveCamera(boardArea, true);
    token.ThrowIfCancelled();
    ShowOnly(boardArea, quickly);
    // The new goals replace the old ones only when the board has arrived.
    for (const Ref<Mission>& goal : Game().Missions()) OnCreateMission(*goal);
}

// ---- the end

void MiniGameView::OnGameEnd(bool isWin, int, bool isForced)
{
    scenery->OnGameEnd(isWin);
    SetWarning(false);
    using enum Custom::GameEndReason;
    // Every loss is reported as MOVE, also when it was the time that ran out. The score is not
    // passed on.
    Listener().OnGameEnd({.endReason = isWin ? WIN : MOVE, .isForced = isForced});
}
