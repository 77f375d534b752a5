/*
 * Lets a marshmallow visit the screen and strike at the match-3 board in one of five ways.
 * OnUpdate gives a visit its chance; a finished visit sets a flag, and a later chance turns it
 * into an attack once the board is READY. Each attack goes through Run, which takes down the board
 * of the moment, counts itself in `attacks`, performs the strike and lets Judge settle the board.
 * HoldTouches derives the screen lock from that count. The strikes are coroutines, so after a wait
 * they ask Board::IsOver before they touch the level again.
 */
#include "tools/makers/SmallMarshSpawner.h"

#include "engine/core/Patience.h"
#include "engine/core/Underway.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/Template.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/data/Define.h"
#include "game/ui/EffectHandler.h"
#include "match3/model/TileSearchUtility.h"
#include "match3/play/AfterPlayGameState.h"
#include "tools/makers/BounceBullet.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(SmallMarshSpawner)

static Vector3 OnScreen(float x, float y) { return Vector2(Camera::Main()->ViewportToWorld(Vector3(x, y))); }
// 0 is up, 90 left, 180 down: 135 gives about (-0.71, -0.71), down to the left.
static Vector2 Way(float degrees) { return {-std::sin(degrees * Pi / 180), std::cos(degrees * Pi / 180)}; } // from straight up to the left

/// The marshmallow, as long as it is on the screen. Places are shares of the screen; it comes from outside.
class Marsh
{
public:
    Marsh(float size, Vector3 place, float angle = 0) : node(Template::Named("SmallMarsh")->Make())
    {
        node->SetPosition(place);
        node->SetScale({-size, size, size}); // it looks to the left
        node->SetAngle(angle);
    }
    Marsh(const Marsh&) = delete;
    // Runs too when a wait throws, so a visit or strike that is broken off leaves no marshmallow
    // behind.
    ~Marsh() { node->Destroy(); }

    const Ref<Node>& GetNode() const { return node; }
    Tween& GoTo(Vector3 place, float seconds, EaseKind ease) const { return MoveTo(*node, place, seconds).SetEase(ease); }
    void Make(const char* face) const { node->Get<Animation>()->SetTrigger(face); }
    void MakeFace() const { Make(std::array{"shake", "smile", "wink"}[size_t(Random::Range(0, 3))]); }
    void MakeOneOfTwoFaces() const { Make(Random::Range(0, 2) == 0 ? "shake" : "wink"); }

private:
    const Ref<Node> node;
};

// ---- visits

bool SmallMarshSpawner::CanAppear() { return PlayerPrefsHelper::Now() - LastAppearTime() > TimeSpan::FromHours(26); }

void SmallMarshSpawner::OnUpdate()
{
    // Asked again on each update: an attack that ends by an exception skips the last HoldTouches
    // in Run, and a level may end while one still runs.
    HoldTouches();
    lived += Frame.Delta;
    if (lived < nextChance) return;
    // Moves on from the planned time and not from `lived`: after a frame of 10 seconds, the
    // chances of 1, 4, 7 and 10 follow in successive updates.
    nextChance += VisitInterval;
    TryAppearMarsh();
}

void SmallMarshSpawner::TryAppearMarsh()
{
    if (!::Define::IsEditor() || CurrentGameData::IsProcessingSolver) return;
    if (isRequireMarshAttack)
    {
        // The flag stays up until the board is READY, so the attack is put off from chance to
        // chance and not lost.
        const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
        if (!controller || controller->GetCurrentStateIndex() != GameStateIndex::READY) return;
        isRequireMarshAttack = false;
        return UltraRapidFire();
    }
    // Once 26 hours have passed, a chance of 0.002 every 3 seconds means a visit after about 500
    // chances, or 25 minutes, on average.
    if (!CanAppear() || Random::Value() > AppearProbability) return;
    AppearMarsh().Start();
    // Noted at the start, so a visit that is broken off also uses up the 26 hours.
    LastAppearTime = PlayerPrefsHelper::Now();
}

Task<> SmallMarshSpawner::AppearMarsh()
{
    // The inner block destroys the marshmallow before the attack is asked for. If a flight is
    // broken off, OrThrow leaves first, and no attack follows.
    const Cancellation::Token inUse = WhileInUse();
    {
        const Marsh marsh(4, OnScreen(1.5f, -0.5f));
        co_await marsh.GoTo(OnScreen(0.8f, 0.1f), 0.6f, EaseKind::OutBack).Ended(inUse).OrThrow();
        marsh.MakeFace();
        co_await Frame.Delay(0.8, inUse);
        co_await marsh.GoTo(OnScreen(1.5f, -0.5f), 0.6f, EaseKind::InBack).Ended(inUse).OrThrow();
    }
    isRequireMarshAttack = true;
}

// ---- an attack

void SmallMarshSpawner::UltraRapidFire(Ptr<Node> caller)
{
    if (caller) caller->SetActive(false);
    if (!::Define::IsTesting()) return;
    // Four ways get 15 percent each and the fifth the remaining 40: a draw of 0.37 takes
    // AttackByMarsh3. Only the branch that is chosen makes its task.
    const float draw = Random::Value();
    const Task<> attack = draw < 0.15f   ? AttackByMarsh()
                          : draw < 0.3f  ? AttackByMarsh2()
                          : draw < 0.45f ? AttackByMarsh3()
                          : draw < 0.6f  ? AttackByMarsh4()
                                         : AttackByMarsh5();
    attack.Start();
}

SmallMarshSpawner::Board SmallMarshSpawner::Board::Now()
{
    return {CurrentGameData::PlayController(), CurrentGameData::View<CustomPlayGameView>()};
}

bool SmallMarshSpawner::Board::IsOver() const
{
    // A level that has been replaced counts as over as well, since the current controller is
    // compared with the one taken down. Both pointers are weak and may be empty after a wait.
    return !controller || !view || CurrentGameData::PlayController() != controller.IfAlive() || !CurrentGameData::PlaySceneHandler ||
           CurrentGameData::PlaySceneHandler->IsGameEnd();
}

Task<> SmallMarshSpawner::Run(Attack attack)
{
    const Board board = Board::Now();
    if (board.IsOver()) co_return;
    {
        // Ends with the inner block, so that HoldTouches below no longer counts this attack; if
        // others still run, the lock stays.
        const Underway run(attacks);
        HoldTouches();
        co_await (this->*attack)(board);
        co_await Judge(board);
    }
    HoldTouches();
}

/// Nothing that the level's end shows may lie below the lock.
void SmallMarshSpawner::HoldTouches()
{
    const bool isHeld = attacks > 0 && !WhileInUse().IsCancelled() && !Board::Now().IsOver();
    if (isHeld == lock.has_value()) return;
    if (isHeld) lock.emplace();
    else lock.reset();
}

/// It has struck outside the player's turns: the board falls, and the level may be won.
Task<> SmallMarshSpawner::Judge(Board board) const
{
    constexpr double patience = 30;
    // Also true when the level is over, as nothing would come to rest then; hence IsOver is asked
    // once more before the controller is used.
    const auto rests = [board] { return board.IsOver() || board.controller->GetCurrentStateIndex() == GameStateIndex::READY; };
    co_await AtMost(patience, rests, WhileInUse());
    if (board.IsOver()) co_return;
    board.controller->PushState(AfterPlayParam{.timePaused = true});
    co_await AtMost(patience, rests, WhileInUse());
}

// ---- strikes

static std::vector<TileHold> KeepAllFromDropping(const PlayGameController& controller)
{
    // The caller must keep the holds: the tiles can drop again when they are gone.
    std::vector<TileHold> holds;
    for (Tile* tile : controller.PlayingTiles()) holds.push_back(tile->HoldDrop());
    return holds;
}

static void Burst(Vector3 place) { EffectHandler::CreateEffect(Random::Value() > 0.5f ? "FlyAwayMerge" : "CrashTwoTwo", place); }

Task<> SmallMarshSpawner::StrikeInFlight(Board board)
{
    const Cancellation::Token inUse = WhileInUse();
    const Marsh marsh(0.8f, OnScreen(1, -0.1f));
    co_await marsh.GoTo(OnScreen(0.7f, 0.35f), 0.6f, EaseKind::OutBack).Ended(inUse).OrThrow();
    marsh.MakeFace();
    co_await Frame.Delay(1.2, inUse);
    // The strikes get the same 2.2 seconds as the flight across the board. They are awaited last
    // because each trail starts at the marshmallow's node, which goes when this coroutine ends.
    const Task<> strikes = AttackBlocks(board, marsh.GetNode(), 2.2);
    RotateTo(*marsh.GetNode(), 5400, 2).SetEase(EaseKind::InOutQuad);
    co_await marsh.GoTo(OnScreen(0.3f, 0.6f), 2.2f, EaseKind::InOutCubic).Ended(inUse).OrThrow();
    co_await marsh.GoTo(OnScreen(-0.1f, 0.9f), 0.6f, EaseKind::OutQuad).Ended(inUse).OrThrow();
    co_await strikes;
}

Task<> SmallMarshSpawner::AttackBlocks(Board board, Ref<Node> marsh, double timeLimit) const
{
    const Cancellation::Token inUse = WhileInUse();
    // The 0.1 seconds below count too: strikes at 0.1, 0.18 and so on up to 2.18 make 27 at the
    // most within 2.2 seconds.
    const double end = Frame.Time + timeLimit;
    if (board.IsOver()) co_return;
    std::vector<TileHold> holds = KeepAllFromDropping(*board.controller);
    co_await Frame.Delay(0.1, inUse);
    std::vector<Task<>> strikes;
    while (Frame.Time < end && !board.IsOver())
    {
        // Sought anew for each strike, as those before change the board. A hit lands 0.2 seconds
        // after its strike begins, so a tile can be picked again in between.
        std::vector<Tile*> targets;
        std::ranges::copy_if(board.controller->PlayingTiles(), std::back_inserter(targets), [&](const Tile* tile)
        { return board.controller->IsInsideCurrentCamera(*tile) && tile->Piece() && tile->Piece()->CanDestroy(); });
        if (targets.empty()) break;
        strikes.push_back(AttackBlock(board, marsh, Ref<Tile>(Q7NModule::Utility::PickRandom(targets))));
        board.view->ShakeBoard(0.3f);
        co_await Frame.Delay(0.08, inUse);
    }
    holds.clear(); // the last strikes hit pieces that fall
    for (const Task<>& strike : strikes) co_await strike;
}

Task<> SmallMarshSpawner::AttackBlock(Board board, Ref<Node> marsh, Ref<Tile> tile) const
{
    const Vector3 place = board.PlaceOf(*tile);
    if (const Ptr<EffectHandler> trail = EffectHandler::CreateEffect("GlowTrail", marsh->Position())) MoveTo(trail->GetNode(), place, 0.2f);
    co_await Frame.Delay(0.2, WhileInUse());
    if (board.IsOver()) co_return;
    Burst(place);
    // Not awaited: the strike is over once the hit has begun, and Judge waits for the board to
    // rest.
    tile->Hit(*board.controller, HitType::NONE, nullptr).Start();
}

Task<> SmallMarshSpawner::LetStrikesRain(Board board)
{
    const Cancellation::Token inUse = WhileInUse();
    const Marsh marsh(4, OnScreen(0.5f, -0.5f), -30);
    co_await marsh.GoTo(OnScreen(0.5f, 0), 0.5f, EaseKind::Linear).Ended(inUse).OrThrow();
    marsh.MakeOneOfTwoFaces();
    co_await Frame.Delay(1, inUse);
    const Task<> strikes = AttackBlocksInfinite(board, 1.5);
    co_await marsh.GoTo(OnScreen(0.5f, -0.5f), 0.5f, EaseKind::Linear).Ended(inUse).OrThrow();
    co_await strikes;
}

Task<> SmallMarshSpawner::AttackBlocksInfinite(Board board, double timeLimit) const
{
    const Cancellation::Token inUse = WhileInUse();
    const double end = Frame.Time + timeLimit;
    if (board.IsOver()) co_return;
    std::vector<TileHold> holds = KeepAllFromDropping(*board.controller);
    co_await Frame.Delay(0.1, inUse);
    if (board.IsOver()) co_return;
    std::vector<Tile*> order = Q7NModule::Utility::Shuffle(board.controller->PlayingTiles());
    std::erase_if(order, [&](const Tile* tile) { return !board.controller->IsInsideCurrentCamera(*tile); });
    std::vector<Task<>> strikes;
    while (Frame.Time < end && !board.IsOver() && !order.empty())
    {
        // Each tile in view is struck once in shuffled order before chance repeats any: with 3
        // tiles, the first three strikes take them in turn and the fourth is drawn at random.
        Tile* const next = strikes.size() < order.size() ? order[strikes.size()] : Q7NModule::Utility::PickRandom(order);
        strikes.push_back(AttackBlockInfinite(board, Ref<Tile>(next)));
        co_await Frame.Delay(0.12, inUse);
    }
    holds.clear(); // the last strikes hit pieces that fall
    for (const Task<>& strike : strikes) co_await strike;
}

Task<> SmallMarshSpawner::AttackBlockInfinite(Board board, Ref<Tile> tile) const
{
    const Vector3 place = board.PlaceOf(*tile);
    if (const Ptr<EffectHandler> trail = EffectHandler::CreateEffect("GlowTrail", OnScreen(Random::Value(), 1), {3, 3, 3}))
    {
        // Sideways the trail overshoots and comes back, apart from its way down, so it flies in a
        // curve.
        MoveTo(trail->GetNode(), Axis::Y, place.y, 0.7f);
        MoveTo(trail->GetNode(), Axis::X, place.x, 0.7f).SetEase(EaseKind::OutBack);
    }
    co_await Frame.Delay(0.7, WhileInUse());
    if (board.IsOver()) co_return;
    board.view->ShakeBoard(0.3f);
    Burst(place);
    tile->HitInfinite(*board.controller, HitType::INFINITE, nullptr).Start();
    if (tile->Piece() && tile->Piece()->CanDestroy()) tile->DestroyEntity(Layer::PIECE, false, false);
}

// ---- a dive into the board

Task<> SmallMarshSpawner::Dive(Board board)
{
    const Cancellation::Token inUse = WhileInUse();
    std::vector<Tile*> targets, area;
    std::ranges::copy_if(board.controller->PlayingTiles(), std::back_inserter(targets),
                         [](const Tile* tile) { return tile->Visible() && tile->Piece(); });
    if (targets.empty()) co_return;
    const Ref<Tile> target{Q7NModule::Utility::PickRandom(targets)};
    TileSearchUtility::FindSquareTiles(*board.controller, area, 3, target->X(), target->Y(), 1, 1, TileSearchUtility::ExcludeVertices);

    const auto forEachView = [&](auto&& act)
    {
        for (const Tile* tile : area)
            for (const auto& view : board.view->GetTileView(*tile)->EntityViews()) act(*view);
    };

    const Marsh marsh(1.6f, OnScreen(1.5f, 0.8f));
    forEachView([](auto& thrown) { thrown.ResetRenderers(SortingLayer::Game, "MaskSprite0"); });
    RotateTo(*marsh.GetNode(), 45, 0.35f);
    co_await marsh.GoTo(board.PlaceOf(*target), 0.35f, EaseKind::Linear).Ended(inUse).OrThrow();
    if (board.IsOver()) co_return;
    board.view->ShakeBoard(1);
    RotateTo(*marsh.GetNode(), 1080, 0.6f);
    // Not awaited: these 0.6 seconds pass within the 1 second below, before the marshmallow is
    // destroyed.
    marsh.GoTo(OnScreen(-1.5f, 0.5f), 0.6f, EaseKind::InQuad);
    forEachView([](auto& thrown)
    {
        Node& node = thrown.GetNode();
        // Whole turns, so each view ends upright; the jump below brings it back to its own place,
        // the local origin.
        RotateTo(node, 360 * float(Random::Range(4, 8)) * (Random::Value() < 0.5f ? -1.f : 1.f), 1.5f).SetEase(EaseKind::OutCubic);
        JumpLocalTo(node, {}, 350, 1.5f).SetEase(EaseKind::OutBounce);
    });
    co_await Frame.Delay(1, inUse);
    if (board.IsOver()) co_return;
    board.view->ShakeBoard(1);
    // The hits fall 1 second into a toss of 1.5; the last 0.5 seconds let it finish.
    for (Tile* tile : area) tile->Hit(*board.controller, HitType::NONE, nullptr).Start();
    co_await Frame.Delay(0.5, inUse);
}

// ---- bullets

static constexpr float LengthOfUnit = 100; // in points, for their speed

void SmallMarshSpawner::ShotBlocks(const Board& board, const Node& marsh, bool isBig)
{
    const Ptr<BounceBullet> bullet = Pool::GetItem<BounceBullet>();
    bullet->GetNode().SetPosition(marsh.Position());
    bullet->GetNode().SetScale(isBig ? 5 : 1);
    // The marshmallow stands at the lower right, so both ranges point up and to the left. The big
    // bullet varies by 10 degrees and has a speed of 5000, a small one by 50 degrees and 2000.
    bullet->Shot(Way(isBig ? Random::Range(25.f, 35.f) : Random::Range(5.f, 55.f)), (isBig ? 50 : 20) * LengthOfUnit, false);
    if (isBig) board.view->ShakeBoardAndUI();
    else board.view->ShakeBoard(1);
}

static bool DoBulletsFly()
{
    return std::ranges::any_of(Pool::GetUsingItems<BounceBullet>(),
                               [](const Node* bullet) { return bullet->Get<BounceBullet>()->IsRun(); });
}

Task<> SmallMarshSpawner::ShootVolley(Board board)
{
    const Cancellation::Token inUse = WhileInUse();
    const Marsh marsh(1.6f, OnScreen(1.1f, -0.1f));
    co_await marsh.GoTo(OnScreen(0.9f, 0.05f), 0.6f, EaseKind::OutBack).Ended(inUse).OrThrow();
    marsh.Make("shake");
    // The waits add up: the small shots come 1.2, 2 and 2.8 seconds after the shake, the big one
    // at 4.
    for (const auto& [wait, isBig] : {std::pair(1.2, false), std::pair(0.8, false), std::pair(0.8, false), std::pair(1.2, true)})
    {
        co_await Frame.Delay(wait, inUse);
        if (board.IsOver()) co_return;
        ShotBlocks(board, *marsh.GetNode(), isBig);
    }
    co_await Frame.Delay(2, inUse);
    marsh.Make("wink");
    co_await Frame.Delay(1.2, inUse);
    co_await marsh.GoTo(OnScreen(1.1f, -0.1f), 0.6f, EaseKind::OutQuad).Ended(inUse).OrThrow();
}

Task<> SmallMarshSpawner::LetBulletsRain(Board)
{
    constexpr double patience = 20;
    const Cancellation::Token inUse = WhileInUse();
    const Marsh marsh(4, OnScreen(0.5f, -0.5f), -30);
    co_await marsh.GoTo(OnScreen(0.5f, 0), 0.5f, EaseKind::Linear).Ended(inUse).OrThrow();
    marsh.MakeOneOfTwoFaces();
    co_await Frame.Delay(1, inUse);
    const Task<> drops = DropBounceBlocks();
    co_await marsh.GoTo(OnScreen(0.5f, -0.5f), 0.5f, EaseKind::Linear).Ended(inUse).OrThrow();
    co_await drops;
    // Judge comes after this attack, so it first lets the bullets finish, but waits 20 seconds at
    // the most.
    co_await AtMost(patience, [] { return !DoBulletsFly(); }, inUse);
}

Task<> SmallMarshSpawner::DropBounceBlocks()
{
    const Cancellation::Token inUse = WhileInUse();
    for (int i = 0; i < 6; ++i)
    {
        const Ptr<BounceBullet> bullet = Pool::GetItem<BounceBullet>();
        bullet->GetNode().SetPosition(OnScreen(Random::Range(0.1f, 0.9f), 0.95f));
        bullet->GetNode().SetScale(1);
        // Down, at most 45 degrees to either side. Six bullets 0.075 seconds apart are out in
        // about half a second.
        bullet->Shot(Way(Random::Range(135.f, 225.f)), 30 * LengthOfUnit, true);
        co_await Frame.Delay(0.075, inUse);
    }
}

}
