/*
 * Carries a piece's view through its life: set up for an entity, shown on the board or as a
 * mission icon, moved by tweens, and given up again. OnCreate drops the themed sub view of the
 * last use; a new one is hung with SetSubViewAfterCreate, which reads the entity and draw mode and
 * so belongs after it. The tweens for shaking and shock waves work in local space around the
 * tile's centre, at local zero.
 */
#include "game/views/pieces/CustomEntityView.h"

#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/CustomEntitySubView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/MatchableView.h"
#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

REGISTER(CustomEntityView)

// ---- its life

void CustomEntityView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    DestroySubView(); // of its last use
    EntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    ShowDisplayTypeRoot();
    if (auto* thrown = dynamic_cast<ICustomThrowTarget*>(&entity); thrown && thrown->IsThrowing()) OnCreateByThrow(*thrown);
}

// Hides the variants' roots, then shows the one whose index is the entity's display type. A type
// beyond the list falls back to the first: with three roots, type 1 shows the second and type 5
// the first. Views without roots are left as they are.
void CustomEntityView::ShowDisplayTypeRoot()
{
    const auto* variants = dynamic_cast<const IDisplayTypeRootView*>(this);
    if (!variants || variants->DisplayTypeRoots().empty()) return;
    const std::vector<Weak<Node>>& roots = variants->DisplayTypeRoots();
    for (const Weak<Node>& root : roots) root->SetActive(false);
    const size_t shown = size_t(GetEntity()->DisplayType());
    roots[shown < roots.size() ? shown : 0]->SetActive(true);
}

void CustomEntityView::SetSubViewAfterCreate(std::string_view templateName, Node& parent, Ptr<Tile> tile, Layer visibleMaxLayer)
{
    // Comes before the check of the name, so a failed call leaves no sub view rather than the old
    // one.
    DestroySubView();
    if (templateName.empty())
    {
        Q7NLogger::LogError("(CustomEntityView.SetSubViewAfterCreate) Cannot find subview of {0} ({1})", GetEntity()->ClassName(),
                            GetEntity()->DisplayType());
        return;
    }
    const Ptr<Node> taken = Q7NModule::VQPool::Pool::GetItem(templateName, parent);
    if (!taken) Q7NLogger::LogError("(SetSubViewAfterCreate) subViewObject is null!");
    subView = taken ? taken->Get<IEntitySubView>() : nullptr;
    if (!subView) return;
    taken->SetLayerBelow(GetNode().Layer());
    subView->OnCreate(tile, GetEntity(), DrawMode(), visibleMaxLayer, MoveStrategy());
}

void CustomEntityView::DestroySubView()
{
    // The member is emptied before the sub view is told to go, so a second call finds nothing to
    // destroy.
    if (const Ptr<IEntitySubView> leaving = std::exchange(subView, nullptr)) leaving->DestroySelf();
}

// A standard exception from one of the steps is logged and goes no further, so the caller carries
// on; the steps after the one that failed are skipped.
void CustomEntityView::DestroySelf()
try
{
    StopShockWave();
    DestroySubView();
    for (EffectHandler* effect : GetNode().GetAllBelow<EffectHandler>()) effect->DestroyEffect(); // or they play on in the next piece
    EntityView::DestroySelf();
}
catch (const std::exception& failure)
{
    LogHelper::SendAssertLog(ShortName(typeid(*this)) + ".DestroySelf",
                             fmt::format("Exception On Destroy Entity View! ({}: {} / StackTrace: {})", ShortName(typeid(failure)),
                                         failure.what(), CallStack(failure)));
}

void CustomEntityView::DestroyWithoutPooling()
{
    StopShockWave();
    if (MoveStrategy()) MoveStrategy()->OnDestroy();
    Tweens::KillBelow(GetNode());
    GetNode().Destroy();
}

bool CustomEntityView::IsMission() const
{
    return DrawMode() == Gildrake::DrawMode::MISSION || DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT;
}

void CustomEntityView::OnCreateInMission()
{
    EntityView::OnCreateInMission();
    ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
}

// ---- looks

void CustomEntityView::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName)
{
    const Ref<Material> material = Material::Named(materialName);
    for (const Weak<Sorted>& renderer : Renderers())
        if (Image* sprite = dynamic_cast<Image*>(renderer.IfAlive()))
        {
            sprite->SetSortingLayer(sortingLayer);
            sprite->SetMaterial(material);
        }
}

void CustomEntityView::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName, int sortingOrder)
{
    ResetRenderers(sortingLayer, materialName);
    for (const Weak<Sorted>& renderer : Renderers())
        if (renderer) renderer->SetSortingOrder(sortingOrder);
}

Vector2 CustomEntityView::GetHalfTileSize()
{
    const CustomGameInitializer& game = CustomGameInitializer::Initializer();
    return Vector2(game.TileWidth(), game.TileHeight()) * 0.5f;
}

void CustomEntityView::SetRectSize(Ptr<Node> offset, Vector2 sizeOnOneTile)
{
    if (const IRect* rect = GetEntity()->As<IRect>()) StretchOver(*rect, DrawMode(), offset ? *offset : GetNode(), sizeOnOneTile);
}

// Off the board the entity counts as one tile. On it, the picture moves from the root tile to the
// middle of the rectangle: with tiles of 100 by 80 and a rectangle of 2 by 3, the offset is (50,
// 80), and the scale is twice and three times that for one tile.
void CustomEntityView::StretchOver(const IRect& rect, Gildrake::DrawMode mode, Node& picture, Vector2 sizeOnOneTile)
{
    const bool isOnBoard = mode == Gildrake::DrawMode::GAME || mode == Gildrake::DrawMode::EDITOR;
    const Vector2 tiles = isOnBoard ? Vector2(float(rect.Width()), float(rect.Height())) : Vector2(1, 1);
    picture.SetLocalPosition(GetHalfTileSize() * (tiles - Vector2(1, 1))); // the root tile is the lower left one
    const Vector2 size = sizeOnOneTile * tiles;
    picture.SetScale({size.x, size.y, picture.Scale().z});
}

// The assigned image wins if it is alive. Otherwise the live renderer with the largest bounds is
// taken, by area: 40 by 40 beats 20 by 60. On a tie the first stays, and with no image the result
// is null.
Ref<Sprite> CustomEntityView::RepresentativeSprite() const
{
    const Image* chosen = representativeSpriteRenderer.IfAlive();
    float largest = -1;
    if (!chosen)
        for (const Weak<Image>& renderer : SpriteRenderers())
            if (renderer)
                if (const Vector2 size = renderer->Bounds().Size(); size.x * size.y > largest)
                {
                    largest = size.x * size.y;
                    chosen = renderer.IfAlive();
                }
    return Ref<Sprite>(chosen ? chosen->GetSprite() : nullptr);
}

// ---- what happens to the entity

void CustomEntityView::OnMatch(PlayGameView& playView, Tile& start, Tile& end, float delaySecond)
{
    if (auto* strategy = dynamic_cast<Zaffle3MoveStrategy*>(MoveStrategy().Get())) strategy->SetMovingStateForce(MovingState::DESTROYED);
    // The view rests at local zero on its start tile, so the difference of the two tile positions
    // is the local target: from (100, 0) to (300, 0) it slides to (200, 0). The delay passed in is
    // the length of the slide.
    MoveLocalTo(GetNode(), playView.GetTilePosition(end) - playView.GetTilePosition(start), delaySecond);
}

Task<> CustomEntityView::OnMakeEntity(Tile&, Entity&, MakeEntityReason, Cancellation::Token)
{
    SimpleSound::Play("make_special");
    return AnimateMakeEntity();
}

Task<> CustomEntityView::AnimateMakeEntity()
{
    EffectHandler::CreateEffect("MergeParticle", GetNode());
    GetNode().SetLocalPosition({});
    GetNode().SetScale(0);
    ScaleTo(GetNode(), DestScaleWhenMakeEntity(), 0.35f).SetEase(EaseKind::OutBack);
    // The growth takes 0.35 seconds, but the wait is 0.1, so whoever awaits this goes on while the
    // piece still grows.
    co_await Frame.Delay(0.1f, WhileInUse());
}

Task<> CustomEntityView::OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity>)
{
    if (!HasAchieveAnimation()) return Task<>::Done();
    const GameParametersManager& times = GameParameters();
    if (tile) GetNode().SetPosition(view.GetTileView(*tile)->GetNode().Position());
    GetNode().SetScale(0);
    // Growth and flight start together, with durations drawn separately; the sequence lasts as
    // long as the longer one.
    return Sequence::Make()
        .Append(ScaleTo(GetNode(), 1, times.missionScaleRandomDuration.Draw()))
        .Join(MoveTo(GetNode(), goalPosition, times.missionMoveRandomDuration.Draw()).SetEase(times.missionMoveEase))
        .SetTarget(GetNode())
        .Ended();
}

/// The centre of its tile. Where a piece is seen may be a moment of its landing, to which it must not come back.
static constexpr Vector3 RestingPlace;

Tween& CustomEntityView::AnimateShake(float maxDuration)
{
    VibrationHelper::VibrateLevel2();
    const GameParametersManager& times = GameParameters();
    const Vector3 aside(times.tileVibratePower, 0);
    const float seconds = 1 / times.tileVibrateSpeed;
    // With -1 loops the sequence does not finish by itself. Its end handler puts the piece back in
    // the centre, wherever the swing was cut off.
    Tween& shake = Sequence::Make()
                       .Append(MoveLocalTo(GetNode(), RestingPlace - aside, seconds))
                       .Append(MoveLocalTo(GetNode(), RestingPlace + aside, seconds))
                       .SetLoops(-1, LoopKind::Yoyo)
                       .SetTarget(GetNode())
                       .OnEnd([node = Weak<Node>(&GetNode())]
    {
        if (node) node->SetLocalPosition(RestingPlace);
    });
    // Held weakly, as the caller may have killed the shake before. The limit runs unscaled, so a
    // slowed game does not stretch it.
    DelayedCall(maxDuration, [running = Weak<Tween>(&shake)]
    {
        if (running) running->Kill();
    }).SetUnscaled();
    return shake;
}

Task<> CustomEntityView::DoShockWaveMove(Vector3 originPosition, float strengthMultiplier)
{
    // A piece already pushed, or one that is not at rest, is left alone: a second tween would
    // fight over the same local position.
    if (shockWaveTween.IsRunning() || MoveStrategy()->MovingState() != MovingState::READY) return Task<>::Done();
    const GameParametersManager& times = GameParameters();
    const Vector3 away = (GetNode().Position() - originPosition).Normalized();
    // The comeback timing splits one duration: 0.4 seconds at 0.25 gives 0.1 out and 0.3 back.
    Tween& push =
        Sequence::Make()
            .Append(MoveLocalTo(GetNode(), RestingPlace + away * (View::PointsPerUnit * times.shockWaveStrength * strengthMultiplier),
                                times.shockWaveDuration * times.shockWaveComebackTiming))
            .Append(MoveLocalTo(GetNode(), RestingPlace, times.shockWaveDuration * (1 - times.shockWaveComebackTiming)))
            .SetTarget(GetNode());
    // Kept in the slot so that the check above sees a running push and StopShockWave can cut it
    // short.
    shockWaveTween = push;
    return push.Ended();
}

}
