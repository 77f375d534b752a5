/*
 * Brings the boosters of the player's character from a waiting list onto the board.
 * CustomCheckCharacterBoosterStep gathers clones, and when activated it either pushes a hit-random
 * piece's ability as a move or hands the whole list to a CustomCharacterBoosterAbility. Run then
 * works in batches: find and rank tiles, assign a booster to each, report the use to
 * CharacterBoosterHelper, fly the pieces over and finish their tiles. Where the controller has a
 * view, screen locks cover the throw and the flights; without one there is no waiting between
 * batches. A second step resets regenerating blockers.
 */
#include "game/boosters/characters/CharacterBooster.h"

#include "engine/core/Calls.h"
#include "engine/core/TellFailure.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/MessageBoxAnim.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/blockers/HitRandomPiece.h"
#include "match3/matching/AbilityInteraction.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/Mission.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

// These static entries are all that ties both steps to the game's list; nothing in this file calls
// them directly.
static const ListEntry characterThrows(AfterMoveSteps, AfterMove::CharacterBooster, New<CustomCheckCharacterBoosterStep>);
static const ListEntry characterResets(AfterMoveSteps, AfterMove::ResetAfterCharacterBooster, New<CustomResetAfterCharacterBoosterStep>);

using Q7NModule::Core::ScreenLock;

static int SelectedCharacter() { return CharacterBoosterHelper::SelectedBoosterIndex().Value; }

static void Trace(const char* step) { Q7NLogger::Log("CustomCharacterBoosterAbility.{} {}", step, SelectedCharacter()); }
static void TraceWithLock(const char* step)
{
    Q7NLogger::Log("CustomCharacterBoosterAbility.{} {} isLock({})", step, SelectedCharacter(), ScreenLock::IsLock() ? "True" : "False");
}

// ---- the throw

CustomCharacterBoosterAbility::CustomCharacterBoosterAbility(std::vector<Ref<Entity>> createEntities)
    : CustomSpreadPieceAnywayAbility(int(createEntities.size()), createEntities.empty() ? nullptr : createEntities.front(), {}, 30),
      boosters(std::move(createEntities))
{}

// Compares with the boosters still waiting, not with the number first handed over; with none
// waiting, an empty target list is enough.
bool CustomCharacterBoosterAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return targets.size() >= boosters.size();
}

// Starts each batch without awaiting it, so the next can set out while earlier pieces are still
// flying. With five boosters and tiles enough, batches of 3 and 2 bring pieceCount from 5 to 2 to
// 0.
Task<> CustomCharacterBoosterAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Trace("Run");
    // Taken once before the loop, so the time-out covers all batches together and not each one
    // alone.
    const double startTime = controller.GetClock().RealTime;
    std::vector<Task<>> batches;
    while (pieceCount > 0)
    {
        const int before = pieceCount;
        batches.push_back(CreateSpreadEntities(controller, {}));
        if (IsTimeOut(controller, startTime, "CustomCharacterBoosterAbility")) co_return;
        // With a view, a search that found no tile is repeated after the interval, as the board
        // may have changed by then; the time-out above ends a search that stays fruitless.
        if (controller.View()) co_await controller.GetClock().Delay(Interval(), controller.CancellationToken());
        else if (pieceCount == before) co_return; // nothing changes while nobody waits
    }
    if (controller.View()) co_await All(std::move(batches));
}

Task<> CustomCharacterBoosterAbility::CreateSpreadEntities(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Trace("CreateSpreadEntities");
    std::vector<Tile*> tiles;
    {
        // The inner block ends the tracker's life along with the search, so the waits further down
        // are not measured.
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CustomCharacterBoosterAbility.SearchDestination");
        tiles = SearchDestination(controller, pieceCount, targets);
    }
    if (tiles.empty()) co_return;
    // Must stay ahead of the first co_await: Run compares pieceCount as soon as this call comes
    // back, and the next batch is sized by what is left.
    pieceCount -= int(tiles.size());
    for (Tile* tile : tiles) OnBeforeSpread(*tile);

    // Also where nobody sees him: a gauge that stayed full would bring another set with every piece.
    co_await CharacterBoosterHelper::OnUseBooster(controller);
    // A cancel during that wait leaves out the flights and landings of this batch, though its
    // boosters have already been taken from the list.
    if (controller.CancellationToken().IsCancelled()) co_return;
    std::vector<Task<>> flights;
    for (Tile* tile : tiles) flights.push_back(SpreadFromCreatePoint(controller, *tile));
    co_await All(std::move(flights));
}

// Takes the next booster from the end, so a list of A, B, C is used as C, B, A. It has to be in
// createEntity before the base method runs, because that member holds one piece at a time and is
// overwritten for the next tile.
void CustomCharacterBoosterAbility::OnBeforeSpread(Tile& destTile)
{
    Trace("OnBeforeSpread");
    if (!boosters.empty())
    {
        createEntity = std::move(boosters.back());
        boosters.pop_back();
    }
    CustomSpreadPieceAnywayAbility::OnBeforeSpread(destTile);
}

/// From the character in an arc to the tile. It grows on its way, and has its size again when it lands.
static Task<> Fly(View::PlayGameView& view, Tile& target, Ref<Entity> entity, TileStep onLanded)
{
    View::TileView& tileView = *view.GetTileView(target);
    const Vector3 goal = tileView.GetNode().Position();
    {
        // The flying picture belongs to this inner block, so its handle is gone before the landing
        // is reported.
        const View::PassingView flying(
            View::ViewFactory::CreateEntityView(view.Controller(), nullptr, *entity, DrawMode::MISSION, Layer::END), entity);
        flying->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
        Node& node = flying->Transform();
        node.SetParent(tileView.DisplayParent(), false);
        const Ptr<Node> hand = CharacterBoosterHelper::GetThrowStartTransform();
        // Without a hand to start from, the piece jumps on the spot above its goal.
        node.SetPosition(hand ? hand->Position() : goal);
        const Vector3 size = node.Scale();
        // Growing takes 0.55 and shrinking 0.15, together the 0.7 of the jump, so size and place
        // are reached at the same moment. Change one of these times and the others have to follow.
        Tween& flight = Sequence::Make()
                            .Append(ScaleTo(node, size * 2.5f, 0.55f).SetEase(EaseKind::Linear))
                            .Join(JumpTo(node, goal, 7 * View::PointsPerUnit, 0.7f).SetEase(EaseKind::InOutQuad))
                            .Insert(0.55f, ScaleTo(node, size, 0.15f).SetEase(EaseKind::Linear))
                            .SetTarget(node);
        co_await flight.Ended(view.Controller()->CancellationToken(), WhenCancelled::Stop);
    }
    onLanded(target);
    SimpleSound::Play("add_Readybooste_board");
    EffectHandler::CreateEffect("ReadyBoosterAppear", goal);
}

/// Its booster lies on the tile all the same.
static void TellOfFlight(const std::exception& failure)
{
    Q7NLogger::Log("CustomCharacterBoosterAbility.SpreadFromCreatePoint : {}", failure.what());
    Q7NLogger::LogError(
        "(CustomCharacterBoosterAbility.CreateSpreadEntities) Exception on Character Booster SpreadFromCreatePoint() {} / {} / {}",
        ShortName(typeid(failure)), failure.what(), CallStack(failure));
}

// Holds a lock of its own for this piece until it lands. The callbacks refer to the lock, the
// controller and the tile by reference, which works because this coroutine stays suspended in the
// co_await while they are in use.
Task<> CustomCharacterBoosterAbility::SpreadFromCreatePoint(IPlayGameController& controller, Tile& target)
{
    TraceWithLock("SpreadFromCreatePoint");
    std::optional<ScreenLock> lock;
    if (controller.View()) lock.emplace();
    const auto land = [&](Tile& tile)
    {
        OnTileComplete(controller, tile);
        lock.reset();
        TraceWithLock("OnTileComplete finish");
    };
    co_await AffectTiles(controller, *this, {&target}, nullptr, land, [&target](IPlayGameView& view, TileStep report)
    {
        auto* board = dynamic_cast<View::PlayGameView*>(&view);
        // Any other kind of view gets no flight, just a task that is already done.
        if (!board) return Task<>::Done();
        // The picture is made from the piece that already lies on the target, and the Ref keeps
        // hold of that piece while it flies.
        return TellFailure(Fly(*board, target, Ref<Entity>(target.Piece()), std::move(report)), TellOfFlight);
    });
}

void CustomCharacterBoosterAbility::OnTileComplete(IPlayGameController& controller, Tile& tile)
{
    TraceWithLock("OnTileComplete");
    const Ptr<IPlayGameView> view = controller.View();
    const auto land = [&]
    {
        CustomSpreadPieceAnywayAbility::OnTileComplete(controller, tile);
        const auto* ice = tile.GetEntity<CustomDurableCover>();
        // A movable cover goes when a booster lands under it; covers of other types stay.
        // GetSortedTiles puts such tiles last, so this matters mostly when better ones have run
        // out.
        if (ice && ice->EntityType() == CustomDurableCover::Type::Movable) tile.DestroyEntityForce(ice->GetLayer());
        const auto board = view.As<View::PlayGameView>();
        // The tile is finished by now; what follows is sound and effect, which need a real board
        // view.
        if (!board) return;
        SimpleSound::Play("addReadyBooster");
        if (const Ptr<View::TileView> place = board->GetTileView(tile)) EffectHandler::CreateEffect("MissionGet", place->GetNode());
    };
    Guard([&] { NameFailure("CustomCharacterBoosterAbility.OnTileComplete : ", land); });
}

// ---- his choice of tiles

bool CustomCharacterBoosterAbility::CanThrowTile(Tile& destTile, IPlayGameController& controller)
{
    // Adds to the base rule that the tile must allow matches. IsCandidate asks for the same when
    // the step counts the room.
    return CustomSpreadPieceAnywayAbility::CanThrowTile(destTile, controller) && !destTile.PreventMatch();
}

// Judges by the tile alone: it must hold a NormalPiece, whatever is being thrown.
bool CustomCharacterBoosterAbility::CanThrow(Tile& destTile, const Entity& throwEntity)
{
    return destTile.Piece() && destTile.Piece()->As<NormalPiece>();
}

std::vector<Tile*> CustomCharacterBoosterAbility::GetCandidateTiles(IPlayGameController& controller, const std::vector<Tile*>& ignoreTiles)
{
    // The caller's ignoreTiles are not passed on. Of the base's list the first BatchSize tiles are
    // kept in their order, so seven candidates become three.
    std::vector<Tile*> candidates = CustomSpreadPieceAnywayAbility::GetCandidateTiles(controller, {});
    if (candidates.size() > BatchSize) candidates.resize(BatchSize);
    return candidates;
}

/// The tiles of all moves by which the player could make a special piece now.
static std::set<const Tile*> SpecialMatchTiles(IPlayGameController& controller)
{
    std::set<const Tile*> tiles;
    for (const Ref<IInteraction>& move :
         controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, controller.CreateCurrentCameraBoardArea()))
    {
        const auto* match = dynamic_cast<const MatchInteraction*>(move.Get());
        if (!match) continue;
        const MatchCondition* shape = match->matchCondition.Get();
        // Three in a row and colourless matches yield no special piece here; every other shape
        // counts as one that does.
        if (dynamic_cast<const ThreeStraightMatchCondition*>(shape) || dynamic_cast<const NoColorMatchCondition*>(shape)) continue;
        // Both ends of the move are kept, because a booster dropped on either would spoil the
        // match.
        tiles.insert(move->InputTiles().begin(), move->InputTiles().end());
        tiles.insert(move->TargetTiles().begin(), move->TargetTiles().end());
    }
    return tiles;
}

static bool HasMissionTarget(const Tile& tile, const IPlayGameController& controller)
{
    return std::ranges::any_of(tile.Entities(), [&](const Entity* entity)
    {
        const IDurability* durable = entity->As<IDurability>();
        // Something whose durability is used up no longer counts as a target, even if a mission
        // names its kind.
        if (durable && durable->Durability() <= 0) return false;
        return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
        { return mission && mission->MissionEntity() && entity->IsAchievableMission(&tile, *mission->MissionEntity()); });
    });
}

/// How good a tile is for a piece whose effect reaches its neighbours.
static int ScoreOfNeighbours(const Tile& tile, const IPlayGameController& controller)
{
    const auto isSpecial = [](const Tile* next) { return CustomTileExtension::HasSpecialPiece(*next); };
    // Once the created count has reached 3, a special piece directly beside the tile beats a
    // mission target, 3 against 2. Diagonal neighbours count for missions only.
    if (CharacterBoosterHelper::CreatedBoosterCount() >= 3 && std::ranges::any_of(tile.AdjacentTiles(), isSpecial)) return 3;
    const auto isWanted = [&](const Tile* next) { return next && HasMissionTarget(*next, controller); };
    // The conditional binds last: either kind of neighbour gives 2, neither gives 0.
    return std::ranges::any_of(tile.AdjacentTiles(), isWanted) || std::ranges::any_of(tile.DiagonalAdjacentTiles(), isWanted) ? 2 : 0;
}

static std::vector<Tile*> GetSortedTiles(const std::vector<Tile*>& candidates, const IPlayGameController& controller,
                                         const std::set<const Tile*>& specialMatchTiles, bool calcAdjacentTile)
{
    Trace("GetSortedTiles");
    std::vector<std::pair<int, Tile*>> ranked;
    for (Tile* tile : candidates)
    {
        // Neighbours add at most 3, so the penalties below always outweigh them and each other. A
        // wanted tile scores 2, the same tile within a special match -98, one under a movable
        // cover -998, and one with both -1098. Bad tiles are moved back, not removed, so they
        // still serve when nothing else is left.
        int order = calcAdjacentTile ? ScoreOfNeighbours(*tile, controller) : 0;
        if (specialMatchTiles.contains(tile)) order -= 100;
        const auto* ice = tile->GetEntity<CustomDurableCover>();
        if (ice && ice->EntityType() == CustomDurableCover::Type::Movable) order -= 1000;
        ranked.emplace_back(order, tile);
    }
    // Stable, so that tiles of equal score keep the random order which SetCandidateOrder gave
    // them.
    std::ranges::stable_sort(ranked, std::greater(), &std::pair<int, Tile*>::first);
    std::vector<Tile*> sorted;
    for (const auto& [order, tile] : ranked) sorted.push_back(tile);
    return sorted;
}

// Blue ranks every tile by its neighbours, Yellow none, and the other characters just the first
// one. The shuffle has to come before the sorting, since it decides between equal scores.
std::vector<Tile*> CustomCharacterBoosterAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    Trace("SetCandidateOrder");
    const BoosterGlobalSettingIndex character = CharacterBoosterHelper::SelectedBoosterIndex();
    const std::set<const Tile*> specialMatchTiles = SpecialMatchTiles(controller);
    candidates = Shuffle(candidates, controller.Random());
    if (character == CustomCharacterBoosterIndex::Blue) return GetSortedTiles(candidates, controller, specialMatchTiles, true);

    std::vector<Tile*> sorted = GetSortedTiles(candidates, controller, specialMatchTiles, false);
    // The empty case must leave here, because front() below needs at least one tile.
    if (character == CustomCharacterBoosterIndex::Yellow || sorted.empty()) return sorted;

    // Only the first piece has to fit its neighbours.
    Tile* best = GetSortedTiles(candidates, controller, specialMatchTiles, true).front();
    const auto place = std::ranges::find(sorted, best);
    // Brings the best tile to the front and keeps the order of the rest: A, B, C, D with C as the
    // best becomes C, A, B, D. Both lists come from the same candidates, so place is never the end
    // and place + 1 is valid.
    std::rotate(sorted.begin(), place, place + 1);
    return sorted;
}

// ---- the steps

void CustomCheckCharacterBoosterStep::AddBooster(const std::vector<Ref<Entity>>& boosterList)
{
    // Clones are stored, so what lands on the board is not the caller's own object. Repeated calls
    // add up until a throw empties the list.
    for (const Ref<Entity>& booster : boosterList) boosters.push_back(booster->Clone());
    Q7NLogger::Log("CustomCheckCharacterBoosterStep.AddBooster count({}) {}", boosters.size(), SelectedCharacter());
}

static bool IsCandidate(const Tile& tile, const IPlayGameController& controller)
{
    return tile.Visible() && controller.IsInsideCurrentCamera(tile) && !tile.PreventMatch() && tile.HasEntity(EntityIndex::NORMAL_PIECE);
}

// Returns FINISHED on every path; what differs is whether the boosters stay in the list for a
// later activation.
Task<StepResult> CustomCheckCharacterBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    // Whatever comes of it, he may hand over the next ones, unless he is stuck with these.
    struct Finish
    {
        bool isOver = true;
        ~Finish()
        {
            // Runs on every way out of the coroutine, early returns and exceptions included. Guard
            // stands here because an exception leaving a destructor would end the program.
            if (isOver) Guard([] { CharacterBoosterHelper::OnAfterBoosterStep(); });
        }
    } finish;
    if (controller.IsCloned() || !CharacterBoosterHelper::IsActivated() || boosters.empty()) co_return StepResult::FINISHED;

    if (std::ranges::any_of(boosters, [](const Ref<Entity>& booster) { return booster->Index() == EntityIndex::HIT_RANDOM_PIECE; }))
    {
        // This path does without the ability, whose CreateSpreadEntities would otherwise report
        // the use.
        co_await CharacterBoosterHelper::OnUseBooster(controller);
        finish.isOver = FireMaster(controller);
        co_return StepResult::FINISHED;
    }

    const auto isCandidate = [&](const Tile* tile) { return IsCandidate(*tile, controller); };
    const auto candidates = std::ranges::count_if(controller.PlayingTiles(), isCandidate);
    // All or nothing: with two free tiles for three boosters none is thrown, and all three wait
    // for a later turn.
    if (size_t(candidates) < boosters.size())
    {
        Q7NLogger::Log("CustomCheckCharacterBoosterStep.Activate no enough candidates candidates({}) boosters({})", candidates,
                       boosters.size());
        co_return StepResult::FINISHED;
    }
    co_await Throw(controller);
    co_return StepResult::FINISHED;
}

bool CustomCheckCharacterBoosterStep::FireMaster(IPlayGameController& controller)
{
    // A reference of its own, because clearing the list below would otherwise release the piece
    // whose Ability is still needed for the new state.
    const Ref<Entity> first = boosters.front();
    const auto* carrier = first->As<HitRandomPiece>();
    if (!Assertion::Check(carrier, fmt::format("{} / {}", NameOf(first->Index()), first->PrefabName()))) return false;
    boosters.clear();
    controller.PushState(PlayParam{{AbilityInteraction::Get(carrier->Ability, {})}});
    CharacterBoosterHelper::UpdateView();
    Q7NLogger::Log("CustomCheckCharacterBoosterStep.Activate master");
    return true;
}

Task<> CustomCheckCharacterBoosterStep::Throw(IPlayGameController& controller)
{
    // Covers the whole throw, including the pauses between batches; the flights add their own
    // locks.
    std::optional<ScreenLock> lock;
    if (controller.View()) lock.emplace();
    // Empties the list before anything is awaited, so these boosters cannot be thrown twice, and
    // those added during the throw are kept for the next one.
    const Ref<CustomCharacterBoosterAbility> ability = New<CustomCharacterBoosterAbility>(std::exchange(boosters, {}));
    Q7NLogger::Log("CustomCheckCharacterBoosterStep.Activate CustomCharacterBoosterAbility({})", SelectedCharacter());
    const auto tell = [](const std::exception& failure)
    { Q7NLogger::Log("CustomCharacterBoosterAbility.Run: Exception : {}", failure.what()); };
    co_await OrCancelled(TellFailure(ability->Run(controller, {}), tell), controller.CancellationToken());
    if (!controller.CancellationToken().IsCancelled())
        Q7NLogger::Log("CustomCheckCharacterBoosterStep.Activate CustomCharacterBoosterAbility({}) finish", SelectedCharacter());
    else
    {
        Q7NLogger::Log("CustomCheckCharacterBoosterStep.Activate Canceled");
        if (Define::IsTesting()) MessageBoxAnim::Show("Character Booster Canceled", 1000, 1);
    }
    CharacterBoosterHelper::UpdateView();
}

Task<StepResult> CustomResetAfterCharacterBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    // The count spares a walk over all tiles when the board holds nothing that changes every turn.
    if (controller.GetBoard().Count<IChangeEveryTurnEntity>() > 0)
        for (Tile* tile : controller.PlayingTiles())
            if (auto* blocker = tile->GetEntity<CustomRegenerateBlockerPiece>()) blocker->ResetDamaged();
    co_return StepResult::FINISHED;
}

}
