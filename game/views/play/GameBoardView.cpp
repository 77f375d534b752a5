/*
 * Shows what happens on the board: swaps, merges, new boosters, abilities, flights to the missions
 * and words over the board. Overrides mostly put sound, effects or a wait around the base class's
 * own handling, and run as tasks that the caller can await. Rainbow and fly-away animators outlive
 * the call that made them, so they sit in two maps where later calls about the same tile or flight
 * find them. A count of pieces on their way to mission icons holds back the camera. Initialize has
 * to come before loading, since the listener it stores is asked for the mask as soon as loading
 * ends.
 */
#include "game/views/play/GameBoardView.h"

#include "engine/core/Underway.h"
#include "game/data/CheatData.h"
#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/CustomAddShadeAbilityView.h"
#include "game/views/blockers/JamJarBallEffect.h"
#include "game/views/effects/AbilityHandler.h"
#include "game/views/effects/CombineAnimations.h"
#include "game/views/effects/FlyAwayAnimator.h"
#include "game/views/effects/GlobalSpreadAbilityHandler.h"
#include "game/views/effects/RainbowAnimator.h"
#include "game/views/effects/TextEffectHandler.h"
#include "game/views/pieces/CustomTileView.h"
#include "game/views/pieces/CustomViewFactory.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/play/CustomMissionAnimator.h"
#include "game/views/play/HudCounters.h"
#include "game/views/spreaders/CustomPermanentNormalPieceSpreaderView.h"
#include "game/views/spreaders/CustomSpreadPieceAdjacentAbilityView.h"
#include "match3/abilities/RainbowConvertAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/model/EntityRoles.h"
#include "match3/play/GameState.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(GameBoardView)

GameBoardView::GameBoardView() = default;
GameBoardView::~GameBoardView() = default;

void GameBoardView::Initialize(IPlayGameController& played, IGameListener& listener)
{
    // The listener is held weakly, so whoever passes it in keeps it alive. OnLoadCompleted,
    // OnShuffle and OnCombo count on it being there.
    PlayGameView::Initialize(played);
    gameListener = &listener;
}

void GameBoardView::OnLoadCompleted()
{
    PlayGameView::OnLoadCompleted();
    const Ref<Sprite> own = gameListener->GetMaskSprite();
    // A mask from the listener wins. Only if it has none is one made here.
    SetMaskSprite(own.Get() ? own : CreateMaskSprite(CustomGameInitializer::MASK_BORDER));
    boardBounds->Redraw(*Controller(), *this);
}

void GameBoardView::ClearAll()
{
    // The exchange empties the map before the first animator goes, so whatever DestroySelf sets
    // off finds no entries and cannot disturb the loop.
    for (const auto& [tile, rainbow] : std::exchange(rainbowAnimators, {})) rainbow->DestroySelf();
    for (const auto& [flight, animator] : std::exchange(flyAwayAnimators, {})) animator->DestroySelf();
    if (boardBounds) boardBounds->Abandon(); // it hangs below the tiles
    PlayGameView::ClearAll();
}

void GameBoardView::OnUpdate()
{
    // Without a controller this runs on each update, but the first run empties the map and later
    // ones find nothing to end.
    if (!Controller()) return EndFlights();
    const bool isShown(CheatData::ShowFlyawayPriority);
    // The old flag grants one more round after the cheat is switched off, so the tile views can
    // update their text for the new state. With true last time and false now, the loop runs once
    // more, and then rests.
    if (isShown || isDebugTextShown)
        for (const Weak<View::TileView>& tileView : TileViews())
            if (auto* own = dynamic_cast<CustomTileView*>(tileView.IfAlive())) own->UpdateDebugText();
    isDebugTextShown = isShown;
}

/// Whoever skips the bonus time ends the level in the middle of a move. What is in the air then would hang there.
void GameBoardView::EndFlights()
{
    for (const auto& [flight, animator] : std::exchange(flyAwayAnimators, {}))
    {
        animator->Crash();
        animator->DestroySelf();
    }
}

// ---- swaps and matches

/// Which way the swipe goes: its picture goes up.
static float GetRotation(const Tile& from, const Tile& to)
{
    // Rows are compared first, so a step that changed both would count as vertical. From row 2 to
    // row 3 gives 0 and back gives 180; from column 2 to column 3 gives 270 and back 90.
    if (from.Y() != to.Y()) return from.Y() < to.Y() ? 0 : 180;
    if (from.X() != to.X()) return from.X() < to.X() ? 270 : 90;
    return 0;
}

/// The pieces that leave `from` pass over the others. What could move but stays, like a cover, keeps its view.
Task<> GameBoardView::OnSwap(Tile& from, Tile& to, SwapReason reason)
{
    Q7NLogger::Log("Called Custom.GameBoardView:OnSwap({0},{1},{2})", from, to, reason.Value());
    // Swaps for any other reason make no sound.
    if (reason == SwapReason::USER_INPUT || reason == SwapReason::MERGE) SimpleSound::Play("block_change");
    else if (reason == SwapReason::ROLLBACK) SimpleSound::Play("block_miss");
    const Ptr<View::TileView> fromView = GetTileView(from), toView = GetTileView(to);
    if (!fromView || !toView) co_return;
    if (const Ptr<EffectHandler> swipe = EffectHandler::CreateEffect("BlockSwipe", fromView->GetNode().Position()))
        swipe->GetNode().SetAngle(GetRotation(from, to));

    // Both lists are taken before either tile changes. Read later, the second would already hold
    // views that came from the first.
    const View::TileView::EntityViewList leaving = fromView->GetLeavingEntityViews(), coming = toView->GetLeavingEntityViews();
    fromView->RemoveEntityViews(leaving);
    fromView->AddEntityViews(coming);
    toView->RemoveEntityViews(coming);
    toView->AddEntityViews(leaving);

    std::vector<Task<>> moves;
    for (const Weak<View::EntityView>& view : leaving)
    {
        // The leaving pieces are lifted to a higher layer for the crossing. The loop after the
        // wait puts them back on the board's layer.
        view->ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
        moves.push_back(ScaleUpDown(view->Transform()));
    }
    // The views have changed owners by now: toView holds what stood on `from`, so it is the one
    // that moves from `from` to `to`.
    moves.push_back(toView->MoveAsync(*this, from, to, MovingReason::SWAP));
    moves.push_back(fromView->MoveAsync(*this, to, from, MovingReason::SWAP));
    co_await All(std::move(moves));
    // A view may have been destroyed during the wait, hence the test that the first loop does
    // without.
    for (const Weak<View::EntityView>& view : leaving)
        if (view) view->ResetRenderers(SortingLayer::Game, "MaskSprite3");
}

Task<> GameBoardView::ScaleUpDown(Node& node) const
{
    // Growing and shrinking share the time a piece needs for one tile's width. With a width of 1
    // and a speed of 5 that is 0.2 seconds, so 0.1 for each half.
    const float half = TileSize().x / GameParameters().swapSpeed * 0.5f;
    // An older tween would fight over the scale, and one cut short may have left it anywhere
    // between 1 and 1.3. Both are settled before the new one starts.
    Tweens::KillTarget(node);
    node.SetScale(1);
    return Sequence::Make()
        .Append(ScaleTo(node, 1.3f, half).SetEase(EaseKind::OutQuad))
        .Append(ScaleTo(node, 1, half).SetEase(EaseKind::InQuad))
        .SetTarget(node)
        .Ended();
}

void GameBoardView::OnMatch(Tile& tile, const std::vector<Tile*>& matchedTiles)
{
    VibrationHelper::VibrateLevel2();
    // Two tiles or fewer end with the vibration; their views hear nothing of it.
    if (matchedTiles.size() <= 2) return;
    for (Tile* matched : matchedTiles) GetTileView(*matched)->OnMatch(*this, *matched, tile);
    GetTileView(tile)->OnMatch(*this, tile, tile);
}

// ---- merges

Task<> GameBoardView::OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition)
{
    // Counts for as long as this coroutine runs, whichever return it takes. The counter is static,
    // so IsMergeAnimating answers for all boards together.
    const Underway running(mergeAnimations);
    SimpleSound::Play("block_change");
    co_await PlayGameView::OnMerge(std::move(origins), dest, mergeCondition);

    const Ability* const ability = mergeCondition.mergeAbility.Get();
    // The ability's type picks the show: a blast for RemoveAroundAbility, a spin for the wide
    // cross. Anything else, a missing ability included, is done after the base class's merge.
    const bool isBlast = dynamic_cast<const RemoveAroundAbility*>(ability);
    if (!isBlast && !dynamic_cast<const RemoveWideCrossWithSpreadAbility*>(ability)) co_return;
    // `origins` has been moved away by now, so the tiles come from the condition, which the caller
    // must keep alive through the waits.
    const std::vector<Tile*>& tiles = mergeCondition.mergeTiles;
    EffectHandler::CreateEffect("CombineItem", GetTileView(*tiles.at(1))->GetNode().Position());
    if (isBlast) co_await ShowBombBombMergeAnimation(tiles);
    else co_await ShowSpinMergeAnimation(tiles);
}

/// The effect brings its own bombs, so those on the board go out of sight.
Task<> GameBoardView::ShowBombBombMergeAnimation(std::vector<Tile*> mergeTiles)
{
    // If the effect cannot be had, the pieces stay in sight and there is no delay.
    if (!EffectHandler::CreateEffect("BombBombCombine", GetTileView(*mergeTiles.at(1))->GetNode().Position())) co_return;
    for (const Tile* tile : mergeTiles)
        if (const Ptr<View::EntityView> piece = tile->Piece() ? GetTileView(*tile)->GetEntityView(*tile->Piece()) : nullptr)
            piece->Transform().SetScale(0);
    // Scaling to 0 only hides the views; they still belong to their tiles. The wait lets the
    // effect play out, and a derived board can change its length.
    co_await LevelClock().Delay(BlastMergeSeconds(), LevelToken());
}

// The tiles come by value, so the coroutine keeps its own list while it is suspended.
Task<> GameBoardView::ShowSpinMergeAnimation(std::vector<Tile*> mergeTiles)
{
    const Ptr<SpinCombineAnimationHandler> spin = Pool::GetItem<SpinCombineAnimationHandler>("CombineAnimation");
    if (!spin)
    {
        Q7NLogger::LogError("(ShowSpinMergeAnimation) animationHandler is null!");
        co_return;
    }
    // Gives null for a tile without a piece, or if the view is not a CustomEntityView, and Setup
    // is handed that null.
    const auto viewOf = [this](const Tile& tile)
    { return tile.Piece() ? dynamic_cast<CustomEntityView*>(GetTileView(tile)->GetEntityView(*tile.Piece()).Get()) : nullptr; };
    // at(1) throws if there are fewer than two tiles, before the unchecked indexing in the next
    // step.
    spin->GetNode().SetPosition(GetTileView(*mergeTiles.at(1))->GetNode().Position());
    spin->Setup(viewOf(*mergeTiles[0]), viewOf(*mergeTiles[1]));
    co_await spin->DestroyAsync();
}

// ---- entities that appear and change

/// A large copy drops onto the board, where the booster has taken its place already.
Task<> GameBoardView::OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason)
{
    // Boosters of the bonus time come without the drop, and the view of the previous entity is
    // left alone here.
    if (reason == CreateBoosterReason::BONUS_TIME) co_return;
    const Ref<View::TileView> tileView = GetTileView(tile);
    {
        const Ptr<View::EntityView> copy = View::ViewFactory::CreateEntityView(Controller(), tile, entity, DrawMode::MISSION);
        if (!copy)
        {
            Q7NLogger::LogError("(OnCreateBooster) entityView is null!");
            co_return;
        }
        // The copy belongs to the inner scope, so it is let go before the landing effect appears.
        const View::PassingView arriving(copy, Ref(&entity));
        arriving->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
        Node& node = arriving->Transform();
        node.SetParent(tileView->GetNode(), false);
        node.SetLocalPosition({});
        // Shrinking from five times the size to normal in 0.3 seconds makes it look as if it fell
        // from above.
        node.SetScale(5);
        co_await Shown(ScaleTo(node, 1, 0.3f));
    }
    if (EffectHandler::CreateEffect("ReadyBoosterAppear", tileView->GetNode().Position())) SimpleSound::Play("add_Readybooste_board");
    // The old view goes only after the landing, so it fills the tile during the drop. There may be
    // no previous entity, or its view may be gone already.
    if (previousEntity.Get() && tileView->GetEntityView(*previousEntity)) tileView->DestroyEntityView(*previousEntity);
}

Task<> GameBoardView::OnMakeEntity(Tile& parentTile, Entity& entity, MakeEntityReason reason)
{
    const Ptr<View::TileView> tileView = GetTileView(parentTile);
    const Ptr<View::EntityView> view = tileView ? tileView->GetEntityView(entity) : nullptr;
    // If the new entity has no view, the other tiles are not told of it either.
    if (!view) co_return;
    for (const Weak<View::TileView>& other : TileViews())
        if (other) other->OnMakeOtherEntity(parentTile, entity);
    // The other tile views were merely notified; only the new entity's own animation is waited
    // for.
    co_await view->OnMakeEntity(parentTile, entity, reason, {});
}

Task<> GameBoardView::OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete)
{
    return GlobalSpreadAbilityHandler::HandleSpreadPiece(*this, start, std::move(ends), createdEntity, std::move(onTileComplete));
}

Task<> GameBoardView::OnChangeColor(Tile& tile, Entity& changedEntity)
{
    // All custom views on the board hear of the change, not just those on this tile, and they do
    // so before the base class's handling begins.
    ForEachEntityView([&](CustomEntityView& view) { view.OnChangeColor(tile, changedEntity); });
    return PlayGameView::OnChangeColor(tile, changedEntity);
}

Task<> GameBoardView::OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason shuffleReason)
{
    Q7NLogger::Log("Called Custom.GameBoardView:OnShuffle({0})", shuffleHistories.size());
    gameListener->OnShuffle();
    // The word stands for a second before any piece moves, unless its effect cannot be created.
    co_await ShowTextAnimation("txt_Shuffling");
    SimpleSound::Play("sfx_shuffle");
    co_await PlayGameView::OnShuffle(std::move(shuffleHistories), shuffleReason);
}

// ---- abilities

Ptr<AbilityHandler> GameBoardView::HandlerOf(const Ability& ability) const { return AbilityHandler::For(ability); }

void GameBoardView::LogAbilityFailure(const Ability& ability, const std::vector<Tile*>& targetTiles, const std::exception& failure) const
{
    Q7NLogger::LogError("({0}.OnPrepareAbility) {1} on {2} | {3} | {4}", ShortName(typeid(*this)), ShortName(typeid(failure)),
                        ShortName(typeid(ability)), failure.what(), targetTiles.empty() ? "" : targetTiles[0]->ToString());
}

/// A kind without a handler of its own, even if it derives from one that has it, takes no time.
Task<> GameBoardView::OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                                       TileCallback onTileComplete)
{
    Q7NLogger::Log("Called Custom.GameBoardView:OnPrepareAbility({0})", ability);
    if (!onTileComplete) onTileComplete = [](Tile&) {}; // whoever only wants to see it
    const Ptr<AbilityHandler> handler = HandlerOf(ability);
    if (!handler)
    {
        // With nothing to animate, the affected tiles still have to be reported as complete, and
        // this happens at once.
        for (Tile* tile : affectedTiles) Guard([&] { onTileComplete(*tile); });
        co_return;
    }
    try
    {
        // OrThrow brings a failure of the handler into this try block, where it is logged and the
        // task ends normally. The target tiles are passed without a move because the log needs
        // them afterwards.
        co_await handler->HandleAbility(*this, ability, targetTiles, std::move(affectedTiles), std::move(onTileComplete)).OrThrow();
    }
    catch (const std::exception& failure)
    {
        LogAbilityFailure(ability, targetTiles, failure);
    }
}

// The duration times the share of it that passes before the next tile: 0.4 seconds and 0.25 would
// give 0.1 seconds per tile.
float GameBoardView::ShockWaveSecondsPerTile() const
{
    return GameParameters().shockWaveDuration * GameParameters().shockWaveTransmissionTiming;
}

Task<> GameBoardView::AnimateShockWave(Tile& tile, Tile& originTile, float strengthMultiplier)
{
    auto* tileView = dynamic_cast<CustomTileView*>(GetTileView(tile).Get());
    // A tile without a custom view returns a finished task, so whoever awaits the whole wave is
    // not held up.
    return tileView ? tileView->AnimateShockWave(strengthMultiplier, GetTileView(originTile)->GetNode().Position()) : Task<>::Done();
}

Task<> GameBoardView::OnFlyAway(Tile& start, Tile& end, ColorIndex, Ptr<Ability>, int order)
{
    {
        // Lasts to the end of the braces: the start tile is held during the delay and released
        // before the marker appears.
        const TileHold hold = start.HoldDrop();
        // Flights of one volley leave one after another. With a delay of 0.1 seconds, order 0 goes
        // at once and order 3 after 0.3.
        if (order > 0) co_await LevelClock().Delay(GameParameters().flyAwayDelay * float(order), LevelToken());
    }
    if (const auto marker = EffectHandler::CreateEffect("TwoTwoTarget", GetCameraOffset(), GetTileView(end)->GetNode().Position()))
        marker->DestroyEffect(); // a flash
}

Task<> GameBoardView::OnDynamicFlyAway(FlyAwayAttackData& attackData, int)
{
    // Copied now, so that the erase after the flight needs nothing from the attack data.
    const int id = attackData.Id();
    const Ref<FlyAwayAnimator> animator = New<FlyAwayAnimator>();
    // emplace leaves an existing entry untouched, so a number used twice throws and the first
    // flight can still be told of new targets.
    if (!flyAwayAnimators.emplace(id, animator).second) throw std::invalid_argument(fmt::format("flight {} is in the air already", id));
    co_await animator->Animate(*this, attackData);
    // If the map was emptied during the flight, this finds nothing and does no harm.
    flyAwayAnimators.erase(id);
}

void GameBoardView::OnDynamicFlyAwayChangeTarget(FlyAwayAttackData& attackData)
{
    const auto found = flyAwayAnimators.find(attackData.Id());
    // The extra Ref keeps the animator alive through the call even if its entry is erased
    // meanwhile. A flight that is no longer in the map is ignored.
    if (found != flyAwayAnimators.end()) Ref(found->second)->OnChangeTarget(*this, attackData);
}

/// The effects of what it is about to make are made ready meanwhile.
static Task<> WarmUpEffects(DynamicRainbowAbility& rainbow)
{
    constexpr int Count = 20;
    const char* effect = dynamic_cast<DynamicRainbowLineAbility*>(&rainbow)      ? "LinePieceEffect"
                         : dynamic_cast<DynamicRainbowBombAbility*>(&rainbow)    ? "CrashBombNormal"
                         : dynamic_cast<DynamicRainbowFlyAwayAbility*>(&rainbow) ? "CustomFlyAwayCross"
                                                                                 : nullptr;
    // The ability is read only before the first suspension. The caller starts this task without
    // awaiting it, so nothing after this point may touch the reference.
    if (!effect || Pool::GetPreparedItemCount(effect) >= Count) co_return;
    co_await Frame.Next();
    co_await Pool::WarmUpItemAsync(effect, Count, 60, 1);
}

Task<> GameBoardView::OnAppearDynamicRainbow(DynamicRainbowAbility& rainbowAbility)
{
    const Ref<RainbowAnimator> animator = New<RainbowAnimator>();
    // The index of the tile where the rainbow was activated is the key by which the beams and the
    // disappearance find this animator. A newer rainbow on the same tile replaces the entry.
    rainbowAnimators.insert_or_assign(Ptr<Tile>(rainbowAbility.TileOnActivated())->Index(), animator);
    WarmUpEffects(rainbowAbility).Start();
    return animator->OnAppearDynamicRainbow(*this, rainbowAbility);
}

Task<> GameBoardView::OnRainbowBeam(RainbowBeamData beamData)
{
    const auto found = rainbowAnimators.find(beamData.StartTile->Index());
    return found == rainbowAnimators.end() ? Task<>::Done() : found->second->OnRainbowBeam(*this, beamData);
}

Task<> GameBoardView::OnDisappearDynamicRainbow(DynamicRainbowAbility& rainbowAbility)
{
    const auto found = rainbowAnimators.find(Ptr<Tile>(rainbowAbility.TileOnActivated())->Index());
    if (found == rainbowAnimators.end()) co_return;
    // A reference of its own, since the map may be cleared or the entry replaced while the
    // animation runs.
    const Ref<RainbowAnimator> animator = found->second;
    co_await animator->AnimateDisappearAndDestroySelf(*this);
    // Erased by identity and not by tile: another rainbow may have taken this index during the
    // wait and must keep its entry. The iterator from before the wait may no longer be valid.
    std::erase_if(rainbowAnimators, [&](const auto& entry) { return entry.second == animator; });
}

// ---- what single kinds do

Ref<IAbilityView> GameBoardView::JamThatFlows(const std::vector<Tile*>& tiles) { return New<CustomAddShadeAbilityView>(tiles); }

Ref<IAbilityView> GameBoardView::PiecesThatSlideOut(Ref<Entity> created)
{
    return New<CustomSpreadPieceAdjacentAbilityView>(std::move(created));
}

void GameBoardView::ClosePuffs() { CustomSpreadPieceAdjacentAbilityView::CheckClose(*this); }
void GameBoardView::CloseHats() { CustomPermanentNormalPieceSpreaderView::CloseAll(*this, false); }

Task<std::vector<Ref<Node>>> GameBoardView::ThrowJam(Tile& from, std::vector<Tile*> to, ColorIndex color)
{
    // The colour is part of the effect's name. The balls it returns are what SplashJam later
    // bursts.
    return GlobalSpreadAbilityHandler::HandleSpreadObjects(*this, from, std::move(to),
                                                           "JamjarBall" + CustomColorIndex::ColorIndexToString(color), {});
}

Task<> GameBoardView::SplashJam(std::vector<Ref<Node>> balls, ColorIndex color)
{
    std::vector<Task<>> splashes;
    // Balls that are null or lack the effect are skipped; the others burst together, and the task
    // ends with the last one.
    for (const Ref<Node>& ball : balls)
        if (auto* effect = ball ? ball->Get<JamJarBallEffect>() : nullptr) splashes.push_back(effect->DisposeAsync(color));
    co_await All(std::move(splashes));
}

// ---- the camera

Task<> GameBoardView::MoveCamera(BoardArea boardArea, bool withAnimation)
{
    // Mission flights head for a point read before they start, so the camera stays put until they
    // have landed or WaitForFlights gives up.
    if (missionFlights > 0) co_await WaitForFlights();
    co_await PlayGameView::MoveCamera(boardArea, withAnimation);
}

void GameBoardView::SendEndMoveCamera()
{
    PlayGameView::SendEndMoveCamera();
    if (gameListener) gameListener->OnEndMoveCamera(); // the page may have been left meanwhile
}

// ---- missions

Ptr<View::MissionView> GameBoardView::CreateMissionView(Mission& mission)
{
    const auto view = CustomViewFactory::CreateMissionViewForUI<CustomMissionView>(Controller(), mission, MissionParent(), "Mission");
    if (view) view->Initialize(*Controller());
    return view;
}

/// The icon dips when something lands on it.
static void Bump(Node& icon)
{
    // The old dip has to end before the scale is read. Read halfway, a value such as 0.9 would
    // become the new resting size, and the icon would shrink with each landing.
    Tweens::KillTarget(icon, true);
    const Vector3 resting = icon.Scale();
    Sequence::Make()
        .Append(ScaleTo(icon, resting * 0.9f, 0.15f))
        .Append(ScaleTo(icon, resting, 0.15f).SetEase(EaseKind::OutBack))
        .SetTarget(icon)
        .OnEnd([icon = Weak<Node>(&icon), resting]
    {
        // The icon may be gone when the tween ends, so it is held weakly.
        if (icon) icon->SetScale(resting);
    });
}

Task<> GameBoardView::AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    // In the bonus state nothing flies and nothing is counted here.
    if (Controller()->GetCurrentStateIndex() == GameStateIndex::BONUS) co_return;
    const Ref<View::MissionView> missionView = GetMissionView(mission);
    const Cancellation::Token inUse = missionView->WhileInUse();
    Node& icon = missionView->GetNode();
    const Vector3 start = GetTileView(*tile)->GetNode().Position(), goal = Vector2(icon.Position());
    // Read before the flight, because other removals may change it meanwhile. Of flights that read
    // 2, 1 and 0, only the one with 0 reports the mission complete.
    const int count = mission.GetRemainCount(*Controller());
    // Pairs with FinishMissionCounter in CountArrival, which follows once the piece has landed.
    // Tile and entity must not be null here.
    missionView->RegisterMissionCounter(*removedEntity, count);
    {
        // Covers the flight alone, so the camera need not wait for the bump of the icon.
        const Underway flight(missionFlights);
        co_await New<CustomMissionAnimator>()->Animate(*this, mission, tile, removedEntity, start, goal);
    }
    // The mission view may have gone out of use during the flight; then its icon and counter are
    // left alone.
    if (inUse.IsCancelled()) co_return;
    Bump(icon);
    CountArrival(*missionView, mission, *removedEntity);
    MissionGetEffectHandler::Create(goal, MissionGetEffectHandler::CacheId::Common);
    if (count == 0) SendAfterCompleteMission(mission);
}

void GameBoardView::CountArrival(View::MissionView& counter, Mission&, const Entity& removedEntity)
{
    counter.FinishMissionCounter(removedEntity);
}

Task<> GameBoardView::WaitForFlights()
{
    if (missionFlights == 0) return Task<>::Done();
    // The board comes as a parameter and not as a capture: parameters live in the coroutine's
    // frame, while captures would go with the lambda when this method returns. The Ref also keeps
    // the board alive during the wait.
    const auto haveLanded = [](Ref<GameBoardView> view) -> Task<>
    { co_await Frame.Until([&view] { return view->missionFlights == 0; }, view->WhileInUse()); };
    return Extensions::SetMaxTime(haveLanded(Ref<GameBoardView>(this)), 3000);
}

Ptr<View::EntityView> GameBoardView::CreateEntityViewForCollect(Entity& entity)
{
    return View::ViewFactory::CreateEntityView(Controller(), nullptr, entity, DrawMode::MISSION);
}

Task<> GameBoardView::OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability, int)
{
    const Ref<View::TileView> endView = GetTileView(endTile);
    const Ptr<View::EntityView> view = CreateEntityViewForCollect(entity);
    if (!view || !endView)
    {
        Q7NLogger::LogError(view ? "(OnCollectEntity) endTileView is null!" : "(OnCollectEntity) entityView is null!");
        // No PassingView has taken charge of the copy yet, so it has to be destroyed by hand.
        if (view) view->DestroySelf();
        co_return;
    }
    const View::PassingView flying(view, Ref(&entity));
    flying->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
    Node& node = flying->Transform();
    node.SetParent(GetCameraOffset(), false); // it is none of the tile's views, or would fall on with what stands there
    node.SetPosition(GetTileView(startTile)->GetNode().Position());

    Vector3 middle; // of what it covers
    // The offset leads from the end tile to the centre of a larger collector. A width of 3 and a
    // height of 1 give (2, 0) * 0.5, one tile to the side and none up. Without an IRect the end
    // tile itself is the goal.
    if (const IRect* rect = collectEntity.As<IRect>())
        middle = Vector2(float(rect->Width() - 1), float(rect->Height() - 1)) * 0.5f *
                 Vector2(CustomGameInitializer::Initializer().TileWidth(), CustomGameInitializer::Initializer().TileHeight());
    // Each piece draws its own duration, so several that leave together need not land together.
    // The shrinking takes the last tenth: at 0.5 seconds it starts at 0.45.
    const float seconds = GameParameters().missionMoveRandomDuration.Draw();
    co_await Shown(Sequence::Make()
                       .Append(MoveTo(node, endView->GetNode().ToWorld(middle), seconds).SetEase(GameParameters().missionMoveEase))
                       .Insert(seconds * 0.9f, ScaleTo(node, 0.6f, seconds * 0.1f))
                       .SetTarget(node));
    // Looked up only after the flight, since the collector's view may have gone in the meantime.
    if (const Ptr<View::EntityView> collector = endView->GetEntityView(collectEntity))
        co_await collector->OnCollectEntity(startTile, entity, endTile, displayDurability);
}

// ---- combos

void GameBoardView::OnCombo(int combo)
{
    // The listener hears of combos from 3 upwards.
    if (combo > 2) gameListener->OnCombo(combo);
}

Task<> GameBoardView::OnShowCombo(int combo)
{
    SimpleSound::Play("combo_fantastic");
    // Up to 5 is Sweet, 6 to 10 is Bravo, and from 11 on it is Fantastic. The sound is the same
    // for all three.
    return ShowTextAnimation(combo <= 5 ? "txt_Sweet" : combo <= 10 ? "txt_Bravo" : "txt_Fantastic");
}

Task<> GameBoardView::ShowTextAnimation(std::string_view spriteName)
{
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("TextEffect", *textRoot);
    if (!effect) co_return;
    effect->GetNode().SetPosition({});
    if (auto* text = effect->GetNode().Get<TextEffectHandler>())
    {
        // The sprite is set before the size, which is taken from it.
        text->SetSpriteName(Localized(spriteName));
        text->SetNativeSize();
    }
    // Callers that await this are held for one second of the level's clock, whatever the effect
    // itself does.
    co_await LevelClock().Delay(1, LevelToken());
}

}
