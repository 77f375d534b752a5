#include "game/views/pieces/SpecialPieceViews.h"

#include "engine/core/Random.h"
#include "engine/drawing/Material.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/GildrakeViewExtension.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

REGISTER(CustomLinePieceView)
REGISTER(CustomBombPieceView)
REGISTER(CustomSquareExplosionPieceView)
REGISTER(CustomFlyAwayPieceView)
REGISTER(CustomRainbowPieceView)
REGISTER(CustomSpinHitPieceView)

static constexpr float HitSeconds = 0.3f; // from a hit until the piece is out of sight

static void StartCharacterBooster(CustomEntityView& view, Ptr<IGameView> board, int msDelay = 0)
{
    GildrakeViewExtension::AnimateCharacterBooster(board, Ref<Entity>(view.GetEntity()), Ref<Node>(view.GetNode()), msDelay).Start();
}

bool CanShowIdleEffect(const CustomEntityView& view, Ptr<Tile> tile)
{
    if (!tile || view.DrawMode() != DrawMode::GAME || !tile->Visible() || tile->HasEntity(EntityIndex::CAPTURE_LOCK)) return false;
    const auto controller = CurrentGameData::PlayController();
    return controller && controller->IsInsideCurrentCamera(*tile);
}

// ---- line

void CustomLinePieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                   Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    Redraw(entity);
}

void CustomLinePieceView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntityView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(entity);
}

void CustomLinePieceView::Redraw(const Entity& entity)
{
    const auto* line = dynamic_cast<const LinePiece*>(&entity);
    if (!line) return;
    switch (line->LineDirection())
    {
    case LineDirection::HORIZONTAL: spriteRenderer->SetSprite("block_line_horizontal"); break;
    case LineDirection::VERTICAL: spriteRenderer->SetSprite("block_line_vertical"); break;
    default: Q7NLogger::LogError("LineDirection Key Error: {0}, {1}", line->GetColor().Value(), NameOf(line->LineDirection()));
    }
}

Task<> CustomLinePieceView::OnDestroyEntity(IGameView& view, bool ignoreEffect)
{
    StartCharacterBooster(*this, view);
    return CustomEntityView::OnDestroyEntity(view, ignoreEffect);
}

// ---- bomb

void CustomBombPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                   Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    hitted = false;
    RedrawFuseEffect(tile);
}

Task<> CustomBombPieceView::Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason)
{
    RedrawFuseEffect(end);
    return CustomEntityView::Move(view, start, end, reason);
}

Task<> CustomBombPieceView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    hitted = true;
    ScaleTo(GetNode(), 0, HitSeconds);
    return Task<>::Done();
}

Task<> CustomBombPieceView::OnDestroyEntity(IGameView& view, bool)
{
    SimpleSound::Play("bomb_crash", false, 0.3f);
    StartCharacterBooster(*this, view);
    if (hitted) co_await Frame.Delay(HitSeconds, WhileInUse());
}

// ---- square explosion

void CustomSquareExplosionPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                              Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    normalRoot->SetActive(!IsMission());
    missionRoot->SetActive(IsMission());
    animator->SetTrigger("04");
}

void CustomSquareExplosionPieceView::OnRecoverPlay(IPlayGameController&)
{
    animator->SetTrigger(fmt::format("{:02}", std::clamp(TypedEntity()->Durability(), 1, 4)));
}

Task<> CustomSquareExplosionPieceView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    const int left = TypedEntity()->Durability();
    if (left == 0)
    {
        EffectHandler::CreateEffect("SquareExplosionBomb", GetNode().Position());
        GetNode().SetActive(false);
        co_await Frame.Delay(0.75, WhileInUse());
        co_return;
    }
    EffectHandler::CreateEffect(fmt::format("CrashSquareExplosion_02_{:02}", left + 1), GetNode().Position());
    SimpleSound::Play(left > 1 ? "cupcake_box" : "cupcake_fire");
    animator->SetTrigger(fmt::format("{:02}_crash", std::clamp(left, 1, 3)));
    co_await animator->StateEnded();
}

Task<> CustomSquareExplosionPieceView::OnDestroyEntity(IGameView& view, bool ignoreEffect)
{
    EffectHandler::CreateEffect("CrashSquareExplosion_02_01", GetNode().Position());
    if (auto* board = dynamic_cast<IBoardShaker*>(&view)) board->ShakeBoard(1);
    VibrationHelper::VibrateRepeat(4, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
    return CustomEntityView::OnDestroyEntity(view, ignoreEffect);
}

std::string CustomSquareExplosionPieceView::GetDisplayText() const
{
    const bool isFixed = GetEntity()->DisplayType() == 0;
    return fmt::format("{}\n{}\n파괴 시 주변 2칸 범위를 히트함\n{}. When it goes, it hits two cells far.", NameOf(GetEntity()->Index()),
                       isFixed ? "이동 불가" : "이동 가능", isFixed ? "Fixed" : "It can be moved");
}

// ---- fly-away

void CustomFlyAwayPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                      Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    hitted = false;
    animator->SetTrigger("idle");
    ShowSprite();
    HideTrail();
    RedrawIdleEffect(tile);
    Redraw(entity);
}

void CustomFlyAwayPieceView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntityView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(entity);
}

static std::string_view SpriteOfCarried(const Entity& entity)
{
    const auto* piece = dynamic_cast<const CustomFlyAwayPiece*>(&entity);
    const auto* flight = piece ? dynamic_cast<const DynamicFlyAwayAbility*>(piece->OnReceiveAbility()) : nullptr;
    const Ability* const landing = flight ? flight->LandAbility() : nullptr;
    if (dynamic_cast<const RemoveLineWithSpreadAbility*>(landing)) return "block_missile_line";
    if (dynamic_cast<const RemoveRhombusBombWithSpreadAbility*>(landing)) return "block_missile_bomb";
    return "block_missile";
}

void CustomFlyAwayPieceView::Redraw(const Entity& entity)
{
    const bool isIcon = DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT;
    GetNode().SetAngle(isIcon ? 90 : 45);
    spriteRenderer->SetSprite(isIcon ? "block_missile" : SpriteOfCarried(entity));
}

Task<> CustomFlyAwayPieceView::Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason)
{
    RedrawIdleEffect(end);
    return CustomEntityView::Move(view, start, end, reason);
}

Task<> CustomFlyAwayPieceView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    hitted = true;
    return Task<>::Done();
}

Task<> CustomFlyAwayPieceView::OnDestroyEntity(IGameView& view, bool)
{
    StartCharacterBooster(*this, view);
    if (!hitted) co_return;
    HideSprite();
    co_await Frame.Delay(HitSeconds, WhileInUse());
}

Task<> CustomFlyAwayPieceView::AnimateOnLaunching(Cancellation::Token cancellationToken)
{
    animator->SetTrigger("departure");
    EffectHandler::CreateEffect("TwoTwoDeparture", GetNode().Position());
    co_await Frame.Delay(GameParameters().flyAwayDepartureDelay, cancellationToken);
}

void CustomFlyAwayPieceView::OnArriveTarget(Node& viewTransform)
{
    EffectHandler::CreateEffect("CrashTwoTwo", viewTransform.Position());
    VibrationHelper::VibrateRepeat(2, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
}

// ---- rainbow

void CustomRainbowPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                      Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    shake.Stop();
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    root->SetLocalPosition({});
    for (const Weak<Node>& part : needToAbleWhenReset) part->SetActive(true);
    for (const Weak<Node>& part : needToDisableWhenReset) part->SetActive(false);

    const bool isPlayed = mode == Gildrake::DrawMode::GAME;
    shine->SetActive(isPlayed);
    animator->SetEnabled(isPlayed);
    if (isPlayed) animator->SetTrigger("idle");

    const bool isGrey = entity.DisplayType() != 0 && mode == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT;
    sprite->SetSprite("block_rainbow");
    sprite->SetEnabled(true);
    sprite->SetColor(isGrey ? Color(0.5f, 0.5f, 0.5f) : Color());
}

Task<> CustomRainbowPieceView::OnHit(PlayGameView&, Tile&, Entity&, HitType hitType)
{
    if (hitType != HitType::ABILITY && hitType != HitType::LINE) return Task<>::Done();
    shake.Stop(); // first: it puts the root back
    shake = Shake(*root, 10, 0.5f, 5, 10)
                .OnEnd([root = root]
    {
        if (root) root->SetLocalPosition({});
    });
    return Task<>::Done();
}

Task<> CustomRainbowPieceView::OnMakeEntity(Tile&, Entity&, MakeEntityReason, Cancellation::Token)
{
    SimpleSound::Play("make_rainbow");
    return AnimateMakeEntity();
}

void CustomRainbowPieceView::AnimateDisappear(Ptr<IGameView> view)
{
    animator->SetTrigger("disappear");
    if (view) StartCharacterBooster(*this, view, 300);
}

void CustomRainbowPieceView::PlayDisappearSound() { SimpleSound::Play("sfx_rainbow_zaffle_explode"); }

std::string CustomRainbowPieceView::GetDisplayText() const
{
    return NameOf(GetEntity()->Index()) + (GetEntity()->DisplayType() != 0 ? "\n그런데 이제 터치가 안되는\nIt cannot be touched." : "");
}

// ---- spin hit

void CustomSpinHitPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                      Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    isHitAnimating = false;
    animator->SetTrigger("idleClose");
    SetRectSize(normalRoot, 0.5f);
    Redraw(entity);
}

void CustomSpinHitPieceView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntityView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(entity);
}

void CustomSpinHitPieceView::Redraw(Ptr<Entity> entity)
{
    const bool isIcon = IsMission() || DrawMode() == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT;
    normalRoot->SetActive(!isIcon);
    missionRoot->SetActive(isIcon);
    if (isIcon) return;
    const IDurability* const tin = entity ? entity->As<IDurability>() : nullptr;
    if (!tin)
    {
        Q7NLogger::LogError("(Redraw) spinHitPiece is null!");
        return;
    }
    for (size_t i = 0; i < cookies.size(); ++i) cookies[i]->SetActive(int(i) < tin->Durability());
}

void CustomSpinHitPieceView::OnRecoverPlay(IPlayGameController&)
{
    const auto* tin = dynamic_cast<const CustomSpinHitPiece*>(GetEntity().Get());
    if (tin && tin->Durability() < tin->MAX_DURABILITY()) animator->SetTrigger("idleOpen");
}

static constexpr float BreakCookieSeconds = 0.6f;

Task<> CustomSpinHitPieceView::OnHit(PlayGameView& view, Tile&, Entity& entity, HitType)
{
    Redraw(entity);
    const int left = dynamic_cast<const CustomSpinHitPiece&>(entity).Durability();
    if (left <= 0)
    {
        animator->SetTrigger("hit");
        co_await Frame.Delay(BreakCookieSeconds, WhileInUse());
        animator->SetTrigger("hitLast");
        EffectHandler::CreateEffect("CrashCookieJar", GetNode().Position());
        SimpleSound::Play("jar_break");
        co_return;
    }
    const bool isFirst = left == Ptr(entity.As<SpinHitPiece>())->MAX_DURABILITY() - 1;
    if (isFirst || !isHitAnimating)
    {
        SimpleSound::Play(isFirst ? "jar_match" : "jar_break");
        animator->SetTrigger(isFirst ? "open" : "hit");
        isHitAnimating = true;
    }
    RedrawWithDelay(view.Controller()->CancellationToken()).Start();
}

Task<> CustomSpinHitPieceView::RedrawWithDelay(Cancellation::Token levelToken)
{
    const Cancellation::Token inUse = WhileInUse();
    co_await Frame.Delay(0.5, levelToken);
    if (inUse.IsCancelled()) co_return;
    Redraw(GetEntity());
    isHitAnimating = false;
}

Task<> CustomSpinHitPieceView::OnDestroyEntity(IGameView&, bool) { co_await Frame.Delay(BreakCookieSeconds, WhileInUse()); }

/// The view here is the copy that flies. It takes off from the cookie that the tin on the board has just lost.
Task<> CustomSpinHitPieceView::OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    const GameParametersManager& times = GameParameters();
    const Ptr<View::TileView> tileView = tile ? view.GetTileView(*tile) : nullptr;
    const auto* tin =
        tileView && removedEntity ? dynamic_cast<CustomSpinHitPieceView*>(tileView->GetEntityView(*removedEntity).Get()) : nullptr;
    Vector3 start = GetNode().Position();
    if (tin && !tin->cookies.empty())
    {
        const auto* entity = dynamic_cast<const CustomSpinHitPiece*>(tin->GetEntity().Get());
        const int lost = std::clamp(entity ? entity->Durability() : 0, 0, int(tin->cookies.size()) - 1);
        GetNode().SetPosition(tin->cookies[size_t(lost)]->Position());
        start = tin->normalRoot->Position();
    }
    GetNode().SetScale(1);
    return Sequence::Make()
        .Append(JumpTo(GetNode(), {start.x + Random::Range(-1.f, 1.f) * View::PointsPerUnit, start.y}, 2 * View::PointsPerUnit, 0.6f))
        .Append(MoveTo(GetNode(), goalPosition, times.missionMoveRandomDuration.Draw()).SetEase(times.missionMoveEase))
        .SetTarget(GetNode())
        .Ended();
}

std::string CustomSpinHitPieceView::GetDisplayText() const
{
    return CustomEntityView::GetDisplayText() + "\n틴케이스\n쿠키병이었던 그거 맞음\nThe tin, once a cookie jar";
}

}
