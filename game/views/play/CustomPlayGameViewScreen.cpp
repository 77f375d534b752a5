// What happens around the board: CustomPlayGameView's opening, shakes, bonus time and end.

#include "engine/core/GuardEach.h"
#include "engine/core/Patience.h"
#include "engine/core/Underway.h"
#include "engine/interface/Layout.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/lobby/story/ShowStoryPopup.h"
#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/PopupUtility.h"
#include "game/views/effects/BentFlight.h"
#include "game/views/pieces/BoardCallbacks.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/play/CustomMissionAnimator.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/matching/MergeCondition.h"
#include "match3/model/EntityRoles.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::Core::IsScreenLocked, Q7NModule::Core::ScreenLock;
using Q7NModule::VQPool::Pool;

// ---- the opening

Task<> CustomPlayGameView::ShowBeforeStart()
{
    // The flag stays up as long as this object lives, so an early return or a cancellation lowers
    // it too.
    const Underway opening(isAnimBeforeStart); // the page waits for it
    // Controller and token are taken once. The view serves one level after the other, so
    // Controller() could name another one by the time a wait is over.
    const Ref<IPlayGameController> played(Controller());
    const Cancellation::Token token = played->CancellationToken();
    Q7NLogger::Log("Called Custom.CustomPlayGameView:ShowBeforeStart()");
    GetNode().SetLocalPosition(GameViewOffset + EntryOffset);
    if (SwitchSceneManager::OnLoading) co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    co_await StoryController::ShowStoryPopupIfCan();

    // Taken only after the story popup, which the player must be able to touch. It then holds
    // through the slide, the tornado and the added moves.
    const ScreenLock lock;
    co_await AppearBoard();
    if (played->GetEntityCount(EntityIndex::CAPTURE_LOCK) > 0) co_await ShowCottonCandyTornado();
    if (!WelcomeBackHelper::CanAddMove()) co_return;
    // Whoever left during the slide or the tornado gets no badge.
    token.ThrowIfCancelled();
    co_await AddMoveAsync(dynamic_cast<PlayGameController&>(*played), WelcomeBackHelper::AdditionalMove());
    token.ThrowIfCancelled(); // who has left keeps them for the next level
    WelcomeBackHelper::OnAfterAddMove();
}

Task<> CustomPlayGameView::AppearBoard()
{
    // Stop comes before the new position: the end of a shake puts the board at rest, which would
    // undo the place it slides in from.
    motion.Stop();
    GetNode().SetLocalPosition(GameViewOffset + EntryOffset);
    co_await Frame.Delay(0.1, LevelToken());
    Tween& slide = MoveLocalTo(GetNode(), GameViewOffset, 0.5f).SetEase(EaseKind::OutBack);
    // In the slot, so that a shake which begins during the slide stops it instead of moving the
    // same node along with it.
    motion = slide;
    co_await Shown(slide);
}

// ---- shakes

void CustomPlayGameView::ShakeBoard(float power)
{
    // The last shake has to end first, since its end puts the board back in place; otherwise the
    // new one would start from a shifted board.
    motion.Stop();
    // Power scales both strength and count: 1 gives 50 and 15, while 0.5 gives 25 and 8, rounded
    // from 7.5.
    ShowShake(Shake(GetNode(), power * 50, 0.25f, int(std::nearbyint(power * 15))).SetEase(EaseKind::OutCirc));
}

void CustomPlayGameView::ShakeBoardAndUI()
{
    motion.Stop();
    const auto hard = [](Node& node, float strength) -> Tween& { return Shake(node, strength, 0.5f, 25).SetEase(EaseKind::OutCirc); };
    // One sequence holds all three shakes, so the one slot stops them together and a single end
    // handler puts all three back.
    ShowShake(Sequence::Make().Append(hard(GetNode(), 60)).Join(hard(*topUIRoot, 20)).Join(hard(*bottomUIRoot, 20)).SetTarget(GetNode()));
}

void CustomPlayGameView::ShowShake(Tween& shake)
{
    // OnEnd and not OnComplete, because a shake that is cut short must also put everything back.
    motion = shake.OnEnd([view = Weak<CustomPlayGameView>(this)]
    {
        if (view) view->ResetUIPosition();
    });
}

void CustomPlayGameView::ResetUIPosition()
{
    GetNode().SetLocalPosition(GameViewOffset);
    // Before RememberPlaces has finished, the stored places are not measured, and setting them
    // would move the UI away.
    if (!isInitialized) return;
    topUIRoot->SetAnchoredPosition(topUIOrgPos);
    bottomUIRoot->SetAnchoredPosition(bottomUIOrgPos);
}

// ---- missions

/// The more there are, the smaller they are, and the closer they stand.
void CustomPlayGameView::UpdateMissionsScale()
{
    const auto isThere = [](const Ref<Mission>& mission) { return bool(mission.Get()); };
    // Empty entries among the missions are not counted.
    const auto count = float(std::ranges::count_if(Controller()->Missions(), isThere));
    // Three missions give 1.05 - 0.12 = 0.93 and four give 1.01 - 0.16 = 0.85. The spacing below
    // goes from 10 for one mission to 0 for three and -5 for four.
    const float scale = (count < 4 ? 1.05f : 1.01f) - 0.04f * count;
    for (const Ref<Node>& child : MissionParent().Children()) child->SetScale({scale, scale, 1});
    Ptr(MissionParent().Get<LineLayout>())->SetSpacing(15 - 5 * count);
}

void CustomPlayGameView::SendAfterCompleteMission(Mission& mission)
{
    ForEachEntityView([&](CustomEntityView& view) { view.OnAfterCompleteMission(mission); });
    SimpleSound::Play("mission_complete");
}

// ---- combos and banners

Task<> CustomPlayGameView::ShowCottonCandyTornado()
{
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("CaptureMaker", nullptr);
    const Ref<CustomTornadoCallback> tornado(effect ? effect->GetNode().Get<CustomTornadoCallback>() : nullptr);
    // Covers both a missing effect and an effect without the callback; the opening then goes on
    // without the tornado.
    if (!tornado.Get()) co_return;
    tornado->Initialize(*this);
    SimpleSound::Play("CottonCandy_tornado");
    // Four seconds is the limit, should the effect never report its end.
    co_await AtMost(4, [tornado] { return tornado->IsAnimateEnd(); }, LevelToken()); // the screen is locked meanwhile
}

Task<> CustomPlayGameView::ShowIceCreamFlood()
{
    EffectHandler::CreateEffect("IcecreamFlood", nullptr);
    SimpleSound::Play("Flood_Swim");
    // A fixed time: the effect itself is not asked whether it is over.
    co_await Frame.Delay(2, LevelToken());
}

// ---- bonus time

void CustomPlayGameView::OnStartBonusTime(int coinCount)
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:OnStartBonusTime({0})", coinCount);
    // The row stays hidden until ShowMissionRow brings it back for the next level.
    MissionParent().SetActive(false);
    bonusCoinHolder->SetUp(coinCount, 999);
    EffectHandler::CreateEffect("AppearIcon", bonusCoinHolder->GetNode().Position());
}

/// From a tile to the counter, along a path of its own.
static Task<> FlyCoin(Ref<Node> coin, Vector3 goal, Ref<BonusTimeCoinHolder> holder, Cancellation::Token levelToken)
{
    const auto between = [](float least, float most) { return Random::Range(least, most); };
    Tween& flight = FlyBent(*coin, goal, between(1, 1.5f), Ease(EaseKind::InBack, between(0.5f, 2)), Ease(EaseKind::InBack, between(3, 5)));
    // The flag lives in this coroutine, which waits until the tween has ended. A cancelled flight
    // is stopped without completing, so only a coin that lands is counted and sparkles.
    bool hasLanded = false;
    flight.OnComplete([&hasLanded] { hasLanded = true; });
    co_await flight.Ended(levelToken, WhenCancelled::Stop);
    if (hasLanded)
    {
        holder->AddCoin(1);
        MissionGetEffectHandler::Create(goal, MissionGetEffectHandler::CacheId::Common);
    }
    // Landed or stopped, the coin goes back, unless the pool has it already.
    if (Pool::IsOccupied(*coin)) Pool::AbandonImmediate(*coin);
}

Task<> CustomPlayGameView::OnDestroyBonusPiece(Tile& tile, int coinCount)
{
    // Counts this call as running until it returns, however it ends. Several pieces may be
    // destroyed at once, so it is a number and not a flag.
    const Underway running(bonusTimeAnimateCount);
    const Cancellation::Token levelToken = LevelToken();
    // Both places are read before the first wait, so all coins of this tile share one start and
    // one goal.
    const Vector3 start = GetTileView(tile)->GetNode().Position(), goal = bonusCoinHolder->GetNode().Position();
    std::vector<Task<>> flights;
    for (int i = 0; i < coinCount; ++i)
    {
        const Ref<Node> coin = Pool::GetItem("Coin3D");
        if (!coin.Get())
        {
            Q7NLogger::LogError("(OnDestroyBonusPiece) coin is null!");
            // Coins that were already made still fly and are waited for below.
            break;
        }
        coin->SetParent(GetCameraOffset());
        coin->SetPosition(start);
        coin->SetScale(1);
        flights.push_back(FlyCoin(coin, goal, Ref<BonusTimeCoinHolder>(bonusCoinHolder.IfAlive()), levelToken));
        co_await Frame.Delay(0.1, levelToken);
    }
    // Without this wait the count of running animations would drop while coins are still in the
    // air.
    co_await All(std::move(flights));
}

// Sets the sum outright, so the counter is right however many coins have landed by then.
void CustomPlayGameView::OnEndBonusTime(int coinCount) { bonusCoinHolder->SetCoinForce(coinCount); }

// ---- the end, and more moves

Task<> CustomPlayGameView::OnContinueGame(int addMoveCount)
{
    Listener().OnContinueGame(addMoveCount);
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    co_await Frame.Next(WhileInUse());
    // Skipped while another animation still brings moves to the counter.
    if (CachedMoveForAnimate == 0) EffectHandler::CreateEffect("GainParticleBig", MoveLeftPosition());
    co_await Frame.Until(std::not_fn(IsScreenLocked), WhileInUse());
    const Ref<Node> airplane = Pool::GetItem("ContinueAirplane", *cheerStartPos); // not before: who leaves would leave it behind
    if (!airplane.Get())
    {
        Q7NLogger::LogError("(OnContinueGame) airplane is null!");
        co_return;
    }
    // The node comes from the pool and may still have the place, size and angle of its last use.
    airplane->SetLocalPosition({});
    airplane->SetScale(1);
    airplane->SetAngle(0);
    const Vector3 start = cheerStartPos->Position(), end = cheerEndPos->Position();
    // Not awaited: the method returns as the airplane sets off. It waits 0.2 seconds, slows
    // towards the middle for 1.3 and speeds away in 0.5, two seconds in all, and then goes back to
    // the pool.
    Sequence::Make()
        .Wait(0.2f)
        .Append(MoveTo(*airplane, (start + end) / 2, 1.3f).SetEase(EaseKind::OutCirc))
        .Append(MoveTo(*airplane, end, 0.5f).SetEase(EaseKind::InCirc))
        .SetTarget(*airplane)
        .OnComplete([flown = Weak<Node>(airplane)]
    {
        if (flown) Pool::AbandonImmediate(*flown);
    });
}

void CustomPlayGameView::OnGameEnd(bool isWin, int score, bool isForced)
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:OnGameEnd({0},{1},{2})", isWin, score, isForced);
    // Matters only for a loss: an exploded bomb is named as the reason before the lack of moves.
    const GameEndReason lost = Controller()->DidTimeBombExploded() ? GameEndReason::TIME_BOMB : GameEndReason::MOVE;
    // The listener gets the number of moves on the screen, which leaves out those that are still
    // on their way.
    Listener().OnGameEnd({nullptr, isWin ? GameEndReason::WIN : lost, isForced, showingMove});
}

// ---- what the bonus time and the companion add

void CustomPlayGameView::ShowCharacterSpecialAnimationIfCan()
{
    // The flag is cleared as it is read, so a second call before the next merge does nothing.
    if (std::exchange(needCharacterBoosterMergeAnimation, false)) CharacterBoosterHelper::OnMergeSpecial();
}

/// A goal can grow without a word, as when a pie has thrown its slices. What still flies to one brings its number along.
void CustomPlayGameView::DrawGoals()
{
    GuardEach(Controller()->Missions(), [this](const Ref<Mission>& mission)
    {
        const auto view = mission.Get() ? GetMissionView(*mission) : nullptr;
        if (view && view->GetMissionCounterCount() == 0) view->DrawGoal(mission->GetRemainCount(*Controller()));
    });
}

Task<> CustomPlayGameView::OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity)
{
    if (Controller()->GetCurrentStateIndex() == GameStateIndex::BONUS)
    {
        // The light comes before the base conversion, which would otherwise show the new piece too
        // early. Outside the bonus time the conversion starts at once.
        co_await LightParticleToTile(*GetTileView(tile));
        VibrationHelper::VibrateLevel2();
    }
    co_await GameBoardView::OnConvert(tile, entity, previousEntity);
}

/// The piece begins to change just before the light arrives.
Task<> CustomPlayGameView::LightParticleToTile(View::TileView& tileView)
{
    SimpleSound::Play("bonus_move_change");
    const Ptr<EffectHandler> trail = EffectHandler::CreateEffect("GlowTrail", MoveLeftPosition());
    // Without a trail there is nothing to wait for, and the piece changes straight away.
    if (!trail) co_return;
    MoveTo(trail->GetNode(), tileView.GetNode().Position(), 0.5f);
    // 0.4 of the flight's 0.5 seconds, which leaves a tenth for the overlap; change the two
    // numbers together.
    co_await LevelClock().Delay(0.4, LevelToken());
}

Task<> CustomPlayGameView::OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition)
{
    // This method is no coroutine, so the flag is up as soon as it is called, before anyone awaits
    // the base class's task that it hands on.
    needCharacterBoosterMergeAnimation = true;
    return GameBoardView::OnMerge(std::move(origins), dest, mergeCondition);
}

}
