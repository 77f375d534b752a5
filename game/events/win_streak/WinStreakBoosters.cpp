/*
 * Puts the reward of a win streak onto the board of a map level as soon as enough free places
 * exist. Activate asks CanCreate, which takes the reward once and keeps it in the step.
 * ChooseTiles then draws a tile for each booster, and when it finds too few the reward waits for a
 * later call. With a CustomPlayGameView the boosters ride on a cone, jump to their tiles and are
 * placed when they land; without one they are placed at once. Copies of ComingMoves share one
 * count, so the extra moves are added at most once, whichever part of the animation gets there
 * first.
 */
#include "game/events/win_streak/WinStreakBoosters.h"

#include "engine/core/Random.h"
#include "game/data/SimpleSound.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/rewards/AddMoveEffect.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/tactics/BoosterUtility.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

#include <list>

namespace Custom
{

static const ListEntry placesThem(AfterMoveSteps, AfterMove::WinStreakBoosters, New<CheckWinStreakBoosterStep>);

// ---- where they go

static bool IsThereSpecialPieceAround(const Tile& tile)
{
    // Looks at the neighbours alone. Whether the tile itself can take a booster is a separate
    // question that ChooseTiles asks of CustomBoosterCreator.
    return std::ranges::any_of(tile.AdjacentTiles(), [](const Tile* beside) { return CustomTileExtension::HasSpecialPiece(*beside); });
}

// This does more than answer: the first call that passes the early checks also fixes the reward
// for the life of the step. Activate relies on that, as it reads the reward without testing the
// optional again.
bool CheckWinStreakBoosterStep::CanCreate(IPlayGameController& controller)
{
    if (controller.IsCloned() || !CurrentGameData::Kind().isOfTheMap) return false;
    if (!WinStreakHelper::RetroActive && !WinStreakHelper::IsAvailableLevel()) return false;
    // A later change of the streak no longer alters what this level gets. A recovered level, or
    // one without a parameter, stores an empty reward here, which then blocks each further call.
    if (!reward)
    {
        const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
        reward = level && !level->isRecovery ? WinStreakHelper::GetCurrentReward() : WinStreakRewardData();
    }
    // A tutorial only postpones the boosters, because the reward stays stored and the next call
    // asks again.
    if (reward->boosterEntities.empty() || TutorialManager::IsShowing()) return false;
    return !TutorialManager::CanShowTutorial(CurrentGameData::LevelIndex(), Tutorial::Type::PLAY);
}

/// None beside another special piece, and one possible match stays as it is. Fewer than wanted when the board has too little room: before
/// each one there must be places for all of them.
std::vector<Tile*> CheckWinStreakBoosterStep::ChooseTiles(IPlayGameController& controller) const
{
    constexpr int MaxRetryCount = 20;
    const size_t wanted = reward->boosterEntities.size();
    std::vector<Tile*> chosen, candidates;
    // It reads chosen by reference, so a candidate that was free when the list was made can stop
    // being free once a neighbour has been picked. That is why the loop asks again after each
    // draw.
    const auto isFree = [&](const Tile* tile)
    {
        return !IsThereSpecialPieceAround(*tile) &&
               std::ranges::none_of(chosen, [&](const Tile* other) { return tile == other || Tile::IsAdjacent(*tile, *other); });
    };
    // This counts places by the looser test, which leaves the possible match out of account, and
    // compares them with the full number wanted. With three wanted and two chosen, three more free
    // places must still exist.
    const auto hasRoom = [&]
    {
        const auto isPlace = [&](const Tile* tile) { return CustomBoosterCreator::CanCreateBooster(*tile) && isFree(tile); };
        return size_t(std::ranges::count_if(controller.PlayingTiles(), isPlace)) >= wanted;
    };
    const std::set<const Tile*> match = CustomBoosterCreator::TilesOfAnyMatch(controller);
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(candidates),
                         [&](const Tile* tile) { return CustomBoosterCreator::CanCreateBoosterBeside(match, *tile) && isFree(tile); });
    // A draw that misses stays in the list and may come up again, so the misses need a limit: 21
    // in a row end the loop, while a hit sets the count back to 0. The result can therefore be
    // shorter than wanted, and the caller has to check its size.
    for (int retries = 0; retries <= MaxRetryCount && chosen.size() < wanted && !candidates.empty() && hasRoom();)
    {
        const auto picked = candidates.begin() + Random::Range(0, int(candidates.size()));
        ++retries;
        if (!isFree(*picked)) continue;
        // The tile must be copied out before the erase, which makes the iterator invalid.
        chosen.push_back(*picked);
        candidates.erase(picked);
        retries = 0;
    }
    return chosen;
}

Task<StepResult> CheckWinStreakBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (!CanCreate(controller)) co_return StepResult::FINISHED;
    constexpr int MaxTryCount = 10;
    std::vector<Tile*> tiles;
    // An unlucky first pick can block the places for the others, so the whole choice is made
    // afresh up to ten times. An incomplete set is never used.
    for (int tries = 0; tries < MaxTryCount && tiles.size() < reward->boosterEntities.size(); ++tries) tiles = ChooseTiles(controller);
    if (tiles.size() < reward->boosterEntities.size()) co_return StepResult::FINISHED; // after the next move

    // The reward is emptied before the first wait, so a call that comes in during the animation
    // finds nothing to place. The optional keeps a value, an empty one, and so CanCreate does not
    // fetch the reward a second time.
    const WinStreakRewardData placed = std::exchange(*reward, {});
    std::vector<CreateBoosterInfo> boosters;
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        boosters.push_back({Ref(tiles[i]), placed.boosterEntities[i]});
        // A line piece is made with a random direction because its tile is not known until now.
        // The direction is settled before the piece is shown on the cone.
        if (auto* line = placed.boosterEntities[i]->As<CustomLinePiece>())
        {
            BoosterUtility::SetSmartLineDirection(*line, *tiles[i], controller);
            line->OnCreateAfterLoad(controller, *tiles[i]); // chance decides where both ways are as good
        }
    }
    if (auto* const view = dynamic_cast<CustomPlayGameView*>(controller.View().Get()))
    {
        // The lock lives in this block and so lasts until the animation has ended, or has thrown.
        const Q7NModule::Core::ScreenLock lock;
        co_await WinStreakAnimator::Animate(*view, std::move(boosters), placed.moveCount);
    }
    else
        for (const CreateBoosterInfo& booster : boosters) booster.Place(controller);
    co_return StepResult::FINISHED;
}

void CreateBoosterInfo::Place(IPlayGameController& controller) const
{
    tile->SetEntity(entity);
    CustomBoosterCreator::Tell(controller, *entity);
}

// ---- how they get there

/// The cone on which they come.
class WinStreakEffect final : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(WinStreakEffect, Q7NModule::VQPool::Recycler, tierPapers, boosterParent)

public:
    static constexpr float Seconds = 0.7f;

    Task<> Appear(int tier, Cancellation::Token level)
    {
        // Tiers count from 1 and papers from 0: tier 2 turns on tierPapers[1] and turns the others
        // off. The cone comes from a pool, so papers, position and scale are all set anew each
        // time.
        for (size_t i = 0; i < tierPapers.size(); ++i) tierPapers[i]->SetActive(int(i) + 1 == tier);
        GetNode().SetPosition({}); // the middle of the screen
        GetNode().SetScale(0);
        return ScaleTo(GetNode(), 1, Seconds).SetEase(EaseKind::OutBack).Ended(level, WhenCancelled::Stop);
    }
    Task<> Disappear() { return ScaleTo(GetNode(), 0, Seconds).SetEase(EaseKind::InBack).Ended(); }
    Node& BoosterParent() const { return *boosterParent; }

private:
    std::vector<Weak<Node>> tierPapers;
    Weak<Node> boosterParent;
};
REGISTER(WinStreakEffect)

using Scoops = std::list<View::PassingView>;

static void PutOnCone(Scoops& scoops, CustomPlayGameView& view, const std::vector<CreateBoosterInfo>& boosters, Node& cone)
{
    // There are places for one, two or three boosters. Any larger number makes at() throw, which
    // Animate handles by placing the boosters without the show.
    static const std::map<size_t, std::vector<Vector3>> places{
        {1, {{0, 80}}}, {2, {{-25, 70}, {25, 70}}}, {3, {{-30, 70}, {0, 100}, {30, 70}}}};
    for (size_t i = 0; i < boosters.size(); ++i)
    {
        const Ref<Entity>& entity = boosters[i].entity;
        const Ptr<View::EntityView> made = View::ViewFactory::CreateEntityView(view.Controller(), nullptr, *entity);
        if (!made) continue;
        scoops.emplace_back(made, entity);
        const int orderOfTheMiddleOne = boosters.size() == 3 && i == 1 ? 10 : 0;
        made.As<CustomEntityView>()->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0", orderOfTheMiddleOne);
        Node& node = made->GetNode();
        node.SetParent(cone, false);
        node.SetScale(1.2f);
        node.SetLocalPosition(places.at(boosters.size()).at(i));
    }
}

// The way across takes 0.75 seconds. Meanwhile the node rises for 0.3 seconds and falls for 0.45,
// which gives the arc. The height is counted from where the node is now, and older tweens on it
// are stopped first so that they do not pull against these.
static Task<> JumpTo(Node& node, Vector3 place, float height)
{
    constexpr float Seconds = 0.75f;
    Tweens::KillTarget(node);
    return Sequence::Make()
        .Append(ScaleTo(node, 1, 0.5f).SetEase(EaseKind::InOutQuad))
        .Insert(0, MoveTo(node, Axis::X, place.x, Seconds).SetEase(EaseKind::OutQuad))
        .Insert(0, MoveTo(node, Axis::Y, node.Position().y + height, 0.4f * Seconds).SetEase(EaseKind::OutCirc))
        .Insert(0.4f * Seconds, MoveTo(node, Axis::Y, place.y, 0.6f * Seconds).SetEase(EaseKind::InCubic))
        .SetTarget(node)
        .Ended();
}

static Task<> Pop(Node& node)
{
    return Sequence::Make()
        .Wait(0.1f)
        .Append(ScaleTo(node, 1.75f, 0.25f))
        .Join(RotateTo(node, -15, 0.25f))
        .Append(ScaleTo(node, 1, 0.25f))
        .Join(RotateTo(node, 0, 0.25f))
        .SetTarget(node)
        .Ended();
}

/// The real piece grows below the copy that has flown here.
static Task<> PlaceAndShow(CustomPlayGameView& view, const CreateBoosterInfo& booster)
{
    // The old piece of the same layer has to be fetched before Place puts the new one there, since
    // its view is still to be removed afterwards.
    const Ref<Entity> previous(booster.tile->GetEntity(booster.entity->GetLayer()));
    booster.Place(*view.Controller());
    const Ptr<View::TileView> place = view.GetTileView(*booster.tile);
    EffectHandler::CreateEffect("WinStreakAppear", place->GetNode().Position());
    if (previous) place->DestroyEntityView(*previous);
    const Ptr<View::EntityView> shown = place->GetEntityView(*booster.entity);
    return shown ? shown->Enlarge() : Task<>::Done();
}

/// Moves that are the player's, and still on their way.
class ComingMoves
{
public:
    // The count sits behind a shared pointer, so the copies held by the callback, by BringMoves
    // and by Animate all see when it has been used.
    ComingMoves(IPlayGameController& controller, int count) : controller(&controller), count(std::make_shared<int>(count)) {}
    int Count() const { return *count; }
    void Add() const
    {
        // The exchange sets the count to 0 before the controller is told. With 2 moves the first
        // Add passes on 2, and each later one does nothing.
        if (controller && *count > 0) controller->AddAllowedMove(std::exchange(*count, 0));
    }

private:
    Weak<IPlayGameController> controller;
    std::shared_ptr<int> count;
};

/// Their badge comes with the cone, and leaves it before the boosters do.
static Task<> BringMoves(Ref<CustomPlayGameView> view, ComingMoves moves, Cancellation::Token level)
{
    if (moves.Count() == 0) co_return;
    const Vector3 onCone(0, -60);
    const Weak<AddMoveEffect> badge = AddMoveEffect::Create(false);
    const Task<> flight =
        badge ? badge->AnimateBadgeOnCone(onCone, view->MoveLeftPosition(), moves.Count(), [moves] { moves.Add(); }) : Task<>::Done();
    // Whichever comes first ends the wait: the moves were added, the badge finished its flight, or
    // the level was cancelled. The moves can arrive while the badge is still flying.
    co_await Frame.Until([moves, flight, level] { return moves.Count() == 0 || flight.IsDone() || level.IsCancelled(); });
    if (level.IsCancelled() && badge && !flight.IsDone()) Q7NModule::VQPool::Pool::AbandonImmediate(badge->GetNode());
    level.ThrowIfCancelled();
    moves.Add(); // if nothing has brought them
    co_await Frame.Delay(0.2, level);
}

static Task<> Bring(Ref<CustomPlayGameView> view, Ref<WinStreakEffect> cone, std::vector<CreateBoosterInfo> boosters, ComingMoves moves)
{
    const Cancellation::Token level = view->Controller()->CancellationToken();
    const PageSpeedHandler::Hurry hurry;
    Scoops scoops;
    PutOnCone(scoops, *view, boosters, cone->BoosterParent());
    SimpleSound::Play("winstreak_move");
    const Task<> opens = cone->Appear(WinStreakHelper::CurrentRewardTier(), level), movesCome = BringMoves(view, moves, level);
    co_await opens;
    co_await Frame.Delay(0.5, level);
    co_await movesCome.OrThrow();

    std::vector<Task<>> jumps, arrivals;
    auto booster = boosters.begin();
    for (const View::PassingView& scoop : scoops)
    {
        // The scoops leave the cone before it shrinks to nothing, as children of it would shrink
        // along.
        scoop->GetNode().SetParent(view->GetCameraOffset());
        // The jump is higher for tiles further up, within limits: a tile at y 50 gives 250, one at
        // -150 gives 100 instead of 50, and one at 300 gives 350 instead of 500.
        const float height = std::clamp(view->GetTilePosition(*booster->tile).y + 200, 100.f, 350.f);
        jumps.push_back(JumpTo(scoop->GetNode(), view->GetTileView(*booster->tile)->GetNode().Position(), height));
        ++booster;
    }
    const Task<> closes = cone->Disappear();
    co_await All(std::move(jumps));
    // Nothing has been put on the board so far. A level that was cancelled during the jumps is
    // left here, before its tiles are touched.
    level.ThrowIfCancelled();
    SimpleSound::Play("5moves");
    // PlaceAndShow is not a coroutine, so every booster is on its tile when this loop ends. What
    // is awaited below is only the growing of the pieces and the popping of their copies.
    for (const CreateBoosterInfo& placed : boosters) arrivals.push_back(PlaceAndShow(*view, placed));
    for (const View::PassingView& scoop : scoops) arrivals.push_back(Pop(scoop->GetNode()));
    co_await All(std::move(arrivals));
    co_await closes;
}

Task<> WinStreakAnimator::Animate(CustomPlayGameView& onView, std::vector<CreateBoosterInfo> boosters, int moveCount)
{
    const Ref<CustomPlayGameView> view(&onView);
    const Ref<WinStreakEffect> cone(Q7NModule::VQPool::Pool::GetItem<WinStreakEffect>(&view->GetCameraOffset()));
    const ComingMoves moves(*view->Controller(), moveCount);
    try
    {
        // Boosters are passed as a copy, and moves shares its count, so the handler below still
        // knows what was to be placed and what has not been added yet.
        co_await Bring(view, cone, boosters, moves).OrThrow();
    }
    catch (const Cancelled&)
    {} // the player has left the level, and the cone goes too
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(CustomPlayGameView.OnCreateWinStreakReward) {} on WinStreakAnimator", ShortName(typeid(failure)));
        Guard([] { throw; });
        moves.Add(); // all of it is his all the same
        // The failure may have come halfway. A booster that already stands on its tile is left
        // alone, so none is placed twice.
        for (const CreateBoosterInfo& booster : boosters)
            if (booster.tile->GetEntity(booster.entity->GetLayer()) != booster.entity.Get()) PlaceAndShow(*view, booster).Start();
    }
    // Reached after success, after a cancelled level and after a failure that was handled, so the
    // cone goes back to its pool in each case.
    if (cone) Q7NModule::VQPool::Pool::AbandonImmediate(cone->GetNode());
}

}
