// What happens around the board: CustomPlayGameView's opening, shakes, missions, combos, bonus time and end.

#include "engine/interface/Layout.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/story/ShowStoryPopup.h"
#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/PopupUtility.h"
#include "game/views/effects/BentFlight.h"
#include "game/views/effects/TextEffectHandler.h"
#include "game/views/pieces/BoardCallbacks.h"
#include "game/views/pieces/CustomViewFactory.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/play/CustomMissionAnimator.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/model/EntityRoles.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;
using Q7NModule::VQPool::Pool;

// ---- the opening

Task<> CustomPlayGameView::ShowBeforeStart()
{
    struct Opening
    {
        bool& isOn;
        explicit Opening(bool& isOn) : isOn(isOn) { isOn = true; }
        ~Opening() { isOn = false; } // the page waits for it
    };
    const Opening opening(isAnimBeforeStart);
    const Ref<IPlayGameController> played(Controller());
    const Cancellation::Token token = played->CancellationToken();
    Q7NLogger::Log("Called Custom.CustomPlayGameView:ShowBeforeStart()");
    GetNode().SetLocalPosition(GameViewOffset + EntryOffset);
    if (SwitchSceneManager::OnLoading) co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    co_await StoryController::ShowStoryPopupIfCan();

    const ScreenLock lock;
    co_await AppearBoard();
    if (played->GetEntityCount(EntityIndex::CAPTURE_LOCK) > 0) co_await ShowCottonCandyTornado();
    if (!WelcomeBackHelper::CanAddMove()) co_return;
    co_await AddMoveAsync(dynamic_cast<PlayGameController&>(*played), WelcomeBackHelper::AdditionalMove());
    WelcomeBackHelper::OnAfterAddMove();
}

Task<> CustomPlayGameView::AppearBoard()
{
    motion.Stop();
    GetNode().SetLocalPosition(GameViewOffset + EntryOffset);
    co_await Frame.Delay(0.1, LevelToken());
    Tween& slide = MoveLocalTo(GetNode(), GameViewOffset, 0.5f).SetEase(EaseKind::OutBack);
    motion = slide;
    co_await Shown(slide);
}

// ---- the camera

Task<> CustomPlayGameView::MoveCamera(BoardArea boardArea, bool withAnimation)
{
    if (missionFlights > 0) co_await WaitForMissionsToFinishMoving();
    co_await PlayGameView::MoveCamera(boardArea, withAnimation);
}

void CustomPlayGameView::SendEndMoveCamera()
{
    PlayGameView::SendEndMoveCamera();
    gameListener->OnEndMoveCamera();
}

// ---- shakes. Each begins where all stands in its place, so that they don't add up

void CustomPlayGameView::ShakeBoard(float power)
{
    motion.Stop();
    ShowShake(Shake(GetNode(), power * 50, 0.25f, int(std::nearbyint(power * 15))).SetEase(EaseKind::OutCirc));
}

void CustomPlayGameView::ShakeBoardAndUI()
{
    motion.Stop();
    constexpr float Seconds = 0.5f;
    constexpr int Vibrato = 25;
    ShowShake(Sequence::Make()
                  .Append(Shake(GetNode(), 60, Seconds, Vibrato).SetEase(EaseKind::OutCirc))
                  .Join(Shake(*topUIRoot, 20, Seconds, Vibrato).SetEase(EaseKind::OutCirc))
                  .Join(Shake(*bottomUIRoot, 20, Seconds, Vibrato).SetEase(EaseKind::OutCirc))
                  .SetTarget(GetNode()));
}

void CustomPlayGameView::ShowShake(Tween& shake)
{
    motion = shake.OnEnd([view = Weak<CustomPlayGameView>(this)]
    {
        if (view) view->ResetUIPosition();
    });
}

void CustomPlayGameView::ResetUIPosition()
{
    GetNode().SetLocalPosition(GameViewOffset);
    if (!isInitialized) return;
    topUIRoot->SetAnchoredPosition(topUIOrgPos);
    bottomUIRoot->SetAnchoredPosition(bottomUIOrgPos);
}

// ---- missions

Ptr<View::MissionView> CustomPlayGameView::CreateMissionView(Mission& mission)
{
    const auto view = CustomViewFactory::CreateMissionViewForUI<CustomMissionView>(Controller(), mission, MissionParent(), "Mission");
    if (view) view->Initialize(*Controller());
    return view;
}

/// The more there are, the smaller they are, and the closer they stand.
void CustomPlayGameView::UpdateMissionsScale()
{
    const auto isThere = [](const Ref<Mission>& mission) { return bool(mission.Get()); };
    const auto count = float(std::ranges::count_if(Controller()->Missions(), isThere));
    const float scale = (count < 4 ? 1.05f : 1.01f) - 0.04f * count;
    for (const Ref<Node>& child : MissionParent().Children()) child->SetScale({scale, scale, 1});
    Ptr(MissionParent().Get<LineLayout>())->SetSpacing(15 - 5 * count);
}

/// The icon dips when something lands on it.
static void Bump(Node& icon)
{
    Tweens::KillTarget(icon, true);
    const Vector3 resting = icon.Scale();
    Sequence::Make()
        .Append(ScaleTo(icon, resting * 0.9f, 0.15f))
        .Append(ScaleTo(icon, resting, 0.15f).SetEase(EaseKind::OutBack))
        .SetTarget(icon)
        .OnEnd([icon = Weak<Node>(&icon), resting]
    {
        if (icon) icon->SetScale(resting);
    });
}

Task<> CustomPlayGameView::AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    if (Controller()->GetCurrentStateIndex() == GameStateIndex::BONUS) co_return;
    const Ref<View::MissionView> missionView = GetMissionView(mission);
    const Cancellation::Token inUse = missionView->WhileInUse();
    Node& icon = missionView->GetNode();
    const Vector3 start = GetTileView(*tile)->GetNode().Position(), goal = Vector2(icon.Position());
    const int count = mission.GetRemainCount(*Controller());
    missionView->RegisterMissionCounter(*removedEntity, count);
    {
        const Counted flight(missionFlights);
        co_await New<CustomMissionAnimator>()->Animate(*this, mission, tile, removedEntity, start, goal);
    }
    if (inUse.IsCancelled()) co_return;
    Bump(icon);
    missionView->FinishMissionCounter(*removedEntity);
    MissionGetEffectHandler::Create(goal, MissionGetEffectHandler::CacheId::Common);
    if (count != 0) co_return;
    SendAfterCompleteMission(mission);
    SimpleSound::Play("mission_complete");
}

void CustomPlayGameView::SendAfterCompleteMission(Mission& mission)
{
    ForEachEntityView([&](CustomEntityView& view) { view.OnAfterCompleteMission(mission); });
}

Task<> CustomPlayGameView::WaitForMissionsToFinishMoving()
{
    if (missionFlights > 0) co_await Frame.Until([this] { return missionFlights == 0; }, WhileInUse());
}

Ptr<View::EntityView> CustomPlayGameView::CreateEntityViewForCollect(Entity& entity)
{
    return View::ViewFactory::CreateEntityView(Controller(), nullptr, entity, DrawMode::MISSION);
}

Task<> CustomPlayGameView::OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                                           int)
{
    const Ref<View::TileView> endView = GetTileView(endTile);
    const Ptr<View::EntityView> view = CreateEntityViewForCollect(entity);
    if (!view || !endView)
    {
        Q7NLogger::LogError(view ? "(OnCollectEntity) endTileView is null!" : "(OnCollectEntity) entityView is null!");
        if (view) view->DestroySelf();
        co_return;
    }
    const View::PassingView flying(view, Ref(&entity));
    flying->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
    Node& node = flying->Transform();
    node.SetParent(GetCameraOffset(), false);
    node.SetPosition(GetTileView(startTile)->GetNode().Position());

    Vector3 middle; // of what it covers
    if (const IRect* rect = collectEntity.As<IRect>())
        middle = Vector2(float(rect->Width() - 1), float(rect->Height() - 1)) * 0.5f * TileSize();
    const float seconds = GameParameters().missionMoveRandomDuration.Draw();
    co_await Shown(Sequence::Make()
                       .Append(MoveTo(node, endView->GetNode().ToWorld(middle), seconds).SetEase(GameParameters().missionMoveEase))
                       .Insert(seconds * 0.9f, ScaleTo(node, 0.6f, seconds * 0.1f))
                       .SetTarget(node));
    if (const Ptr<View::EntityView> collector = endView->GetEntityView(collectEntity))
        co_await collector->OnCollectEntity(startTile, entity, endTile, displayDurability);
}

// ---- combos and banners

/// What falls into place by itself sings, each match a step higher than the one before: up a scale of five tones, and two octaves at most.
static void SingOfCascade(int combo)
{
    constexpr int semitones[] = {0, 2, 4, 7, 9};
    const int step = std::clamp(combo - 2, 0, 10);
    SimpleSound::Play("cascade", false, 0.05f, 0.8f, std::exp2(float(step / 5 * 12 + semitones[step % 5]) / 12));
}

void CustomPlayGameView::OnCombo(int combo)
{
    if (combo > 1) SingOfCascade(combo);
    if (combo > 2) gameListener->OnCombo(combo);
}

Task<> CustomPlayGameView::OnShowCombo(int combo)
{
    SimpleSound::Play("combo_fantastic");
    return ShowTextAnimation(combo <= 5 ? "txt_Sweet" : combo <= 10 ? "txt_Bravo" : "txt_Fantastic");
}

Task<> CustomPlayGameView::ShowTextAnimation(std::string_view spriteName)
{
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("TextEffect", *topUIRoot);
    if (!effect) co_return;
    effect->GetNode().SetPosition({});
    if (auto* text = effect->GetNode().Get<TextEffectHandler>())
    {
        text->SetSpriteName(Localized(spriteName));
        text->SetNativeSize();
    }
    co_await LevelClock().Delay(1, LevelToken());
}

Task<> CustomPlayGameView::ShowCottonCandyTornado()
{
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("CaptureMaker", nullptr);
    const Ref<CustomTornadoCallback> tornado(effect ? effect->GetNode().Get<CustomTornadoCallback>() : nullptr);
    if (!tornado.Get()) co_return;
    tornado->Initialize(*this);
    SimpleSound::Play("CottonCandy_tornado");
    co_await Frame.Until([tornado] { return tornado->IsAnimateEnd(); }, LevelToken());
}

Task<> CustomPlayGameView::ShowIceCreamFlood()
{
    EffectHandler::CreateEffect("IcecreamFlood", nullptr);
    SimpleSound::Play("Flood_Swim");
    co_await Frame.Delay(2, LevelToken());
}

// ---- bonus time

void CustomPlayGameView::OnStartBonusTime(int coinCount)
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:OnStartBonusTime({0})", coinCount);
    MissionParent().SetActive(false);
    bonusCoinHolder->SetUp(coinCount, 999);
    EffectHandler::CreateEffect("AppearIcon", bonusCoinHolder->GetNode().Position());
}

/// From a tile to the counter, along a path of its own.
static Task<> FlyCoin(Ref<Node> coin, Ref<BonusTimeCoinHolder> holder, Cancellation::Token levelToken)
{
    const auto between = [](float least, float most) { return Random::Range(least, most); };
    const Vector3 goal = holder->GetNode().Position();
    Tween& flight = FlyBent(*coin, goal, between(1, 1.5f), Ease(EaseKind::InBack, between(0.5f, 2)), Ease(EaseKind::InBack, between(3, 5)));
    bool hasLanded = false;
    flight.OnComplete([&hasLanded] { hasLanded = true; });
    co_await flight.Ended(levelToken, WhenCancelled::Stop);
    if (hasLanded)
    {
        holder->AddCoin(1);
        MissionGetEffectHandler::Create(goal, MissionGetEffectHandler::CacheId::Common);
    }
    if (Pool::IsOccupied(*coin)) Pool::AbandonImmediate(*coin);
}

Task<> CustomPlayGameView::OnDestroyBonusPiece(Tile& tile, int coinCount)
{
    const Counted running(bonusTimeAnimateCount);
    const Cancellation::Token levelToken = LevelToken();
    const Vector3 start = GetTileView(tile)->GetNode().Position();
    std::vector<Task<>> flights;
    for (int i = 0; i < coinCount; ++i)
    {
        const Ref<Node> coin = Pool::GetItem("Coin3D");
        if (!coin.Get())
        {
            Q7NLogger::LogError("(OnDestroyBonusPiece) coin is null!");
            break;
        }
        coin->SetParent(GetCameraOffset());
        coin->SetPosition(start);
        coin->SetScale(1);
        flights.push_back(FlyCoin(coin, Ref<BonusTimeCoinHolder>(bonusCoinHolder.Get()), levelToken));
        co_await Frame.Delay(0.1, levelToken);
    }
    co_await All(std::move(flights));
}

void CustomPlayGameView::OnEndBonusTime(int coinCount) { bonusCoinHolder->SetCoinForce(coinCount); }

// ---- the end, and more moves

Task<> CustomPlayGameView::OnContinueGame(int addMoveCount)
{
    gameListener->OnContinueGame(addMoveCount);
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    co_await Frame.Next(WhileInUse());
    if (CachedMoveForAnimate == 0) EffectHandler::CreateEffect("GainParticleBig", MoveLeftPosition());
    const Ref<Node> airplane = Pool::GetItem("ContinueAirplane", *cheerStartPos);
    if (!airplane.Get())
    {
        Q7NLogger::LogError("(OnContinueGame) airplane is null!");
        co_return;
    }
    airplane->SetLocalPosition({});
    airplane->SetScale(1);
    airplane->SetAngle(0);
    co_await Frame.Until([] { return !ScreenLock::IsLock() && !ScreenMultiLock::IsLock(); }, WhileInUse());

    const Vector3 start = cheerStartPos->Position(), end = cheerEndPos->Position();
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
    const GameEndReason lost = Controller()->DidTimeBombExploded() ? GameEndReason::TIME_BOMB : GameEndReason::MOVE;
    gameListener->OnGameEnd({nullptr, isWin ? GameEndReason::WIN : lost, isForced, showingMove});
}

}
