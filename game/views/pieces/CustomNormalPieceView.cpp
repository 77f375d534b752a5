/*
 * Shows a plain coloured piece from touch to destruction. A table keyed by colour gives its
 * sprites, and Redraw applies them on creation and on each update. Pressing fades in a shine with
 * the same sprite. When the piece is matched, a merge glow may go with it; when it is destroyed,
 * it is hit, or vanishes for a mission or a booster. Views are used again, so OnCreate and
 * OnDisabled clear what the last use left in tweens, scale and match state.
 */
#include "game/views/pieces/CustomNormalPieceView.h"

#include "engine/drawing/Fades.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/Trophies.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/views/pieces/CrashEffectHandler.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/GildrakeViewExtension.h"
#include "match3/play/Mission.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

REGISTER(CustomNormalPieceView)

namespace
{

struct Look
{
    ColorIndex color;
    DrawInfo piece;
    std::string_view tint; // of the glow while it merges
};

// The random colour borrows the red sprite in grey and has no tint, so a merge effect keeps its
// own image. A colour without a row yields null in FindLook, and the callers then leave the
// pictures unchanged.
constexpr Look Looks[] = {
    {ColorIndex::RANDOM, {"block_r", {0.5f, 0.5f, 0.5f}}, {}}, {CustomColorIndex::RED, {"block_r", {}}, "tintRed"},
    {CustomColorIndex::YELLOW, {"block_y", {}}, "tintYellow"}, {CustomColorIndex::GREEN, {"block_g", {}}, "tintGreen"},
    {CustomColorIndex::BLUE, {"block_b", {}}, "tintBlue"},     {CustomColorIndex::PURPLE, {"block_p", {}}, "tintPurple"},
    {CustomColorIndex::ORANGE, {"block_o", {}}, "tintOrange"},
};
constexpr Look Trophy{CustomColorIndex::YELLOW, {"block_trophy", {}}, "tintTrophy"};

constexpr float SelectionSeconds = 0.1f, SelectedAlpha = 0.3f;

const Look* FindLook(const Entity& entity, bool isTrophy)
{
    if (isTrophy) return &Trophy;
    const Look* const found = std::ranges::find(Looks, entity.GetColor(), &Look::color);
    return found == std::end(Looks) ? nullptr : found;
}

}

// ---- its life

void CustomNormalPieceView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                     Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    animator->Restart(); // first: a piece that is thrown bounces
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    matchableView.Reset();
    // Stopped before the colour is set, or a fade still running would overwrite it.
    selection.Stop();
    shineRenderer->SetColor({1, 1, 1, 0});
    shineRenderer->GetNode().SetActive(false);
    SetTouchArea(tile);
    Redraw(entity);
}

void CustomNormalPieceView::OnCreateByThrow(ICustomThrowTarget& throwTarget)
{
    CustomEntityView::OnCreateByThrow(throwTarget);
    animator->SetTrigger("bounce");
}

void CustomNormalPieceView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntityView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(entity);
}

void CustomNormalPieceView::DestroySelf()
{
    ClearMatchEffect();
    CustomEntityView::DestroySelf();
}

// OnDestroyEntity may have set the scale to 0, and a tween cut off half way leaves it in between;
// the next use must start at full size.
void CustomNormalPieceView::OnDisabled()
{
    CustomEntityView::OnDisabled();
    selection.Stop();
    Tweens::KillTarget(GetNode());
    GetNode().SetScale(1);
}

// ---- looks

bool CustomNormalPieceView::IsTrophy(const Entity& entity) const
{
    return YellowIsTrophies() && entity.GetColor() == CustomColorIndex::YELLOW;
}

void CustomNormalPieceView::Redraw(const Entity& entity)
{
    const Look* const look = FindLook(entity, IsTrophy(entity));
    if (!look) return;
    spriteRenderer->SetSprite(look->piece.spriteName);
    spriteRenderer->SetColor(look->piece.spriteColor);
    shineRenderer->SetSprite(look->piece.spriteName);
}

void CustomNormalPieceView::SetTouchArea(Ptr<Tile> parentTile)
{
    touchArea->SetEnabled(parentTile && DrawMode() == Gildrake::DrawMode::GAME && parentTile->CanShow(Gildrake::DrawMode::GAME));
}

void CustomNormalPieceView::OnSelected()
{
    selection.Stop(); // first: its end hides the shine
    shineRenderer->GetNode().SetActive(true);
    selection = FadeTo(*shineRenderer, SelectedAlpha, SelectionSeconds);
}

void CustomNormalPieceView::OnDeselected()
{
    selection.Stop();
    // The shine is switched off after the fade, not at once. Pointer up and pointer exit may both
    // lead here; the second call then fades from where the first had got to.
    selection = FadeTo(*shineRenderer, 0, SelectionSeconds)
                    .OnEnd([shine = shineRenderer]
    {
        if (shine) shine->GetNode().SetActive(false);
    });
}

// ---- moves and matches

Task<> CustomNormalPieceView::Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason)
{
    // Set at the start of the move, by the tile the piece is going to.
    SetTouchArea(end);
    return CustomEntityView::Move(view, start, end, reason);
}

void CustomNormalPieceView::OnMatch(PlayGameView& playGameView, Tile& start, Tile& end)
{
    if (matchableView.Matched()) return; // several matches may report it
    matchableView.OnMatch(*this, playGameView, start, end);
    // No glow when the match was not taken up, or when the piece can show a gain for the character
    // booster.
    if (!matchableView.Matched() || GildrakeViewExtension::CanShowCharacterBoosterGain(playGameView, *GetEntity())) return;
    matchEffect = EffectHandler::CreateEffect("MergeBlock", GetNode());
    if (matchEffect) SetEffectSprite();
}

void CustomNormalPieceView::SetEffectSprite()
{
    const Entity& entity = *GetEntity();
    const Look* const look = FindLook(entity, IsTrophy(entity));
    Image* const tint = matchEffect->GetNode().GetBelow<Image>();
    if (tint && look && !look->tint.empty()) tint->SetSprite(look->tint);
}

void CustomNormalPieceView::ClearMatchEffect()
{
    if (const Ptr<EffectHandler> effect = std::exchange(matchEffect, nullptr)) effect->DestroyEffect();
}

// ---- its end

bool CustomNormalPieceView::IsUnachievedMission(Ptr<PlayGameView> view) const
{
    if (!view) return false;
    for (const Ref<Mission>& mission : view->Controller()->Missions())
    {
        const Entity* const wanted = mission ? mission->MissionEntity() : nullptr;
        // The first mission that fits the piece decides; later ones are not asked.
        if (wanted && GetEntity()->IsValidMission(nullptr, *wanted)) return mission->GetRemainCount(*view->Controller()) >= 1;
    }
    return false;
}

Task<> CustomNormalPieceView::OnDestroyEntity(IGameView& view, bool ignoreEffect)
{
    const Ptr<PlayGameView> playView = dynamic_cast<PlayGameView*>(&view);
    const Ref<Entity> entity(GetEntity());
    const bool isForMission = IsUnachievedMission(playView);
    const bool isForBooster = GildrakeViewExtension::CanShowCharacterBoosterGain(playView, *entity);

    // The crash is left to pieces that were not matched. Its flag is set when neither a mission
    // nor a booster takes the piece.
    if (!matchableView.Matched() && !ignoreEffect)
    {
        SimpleSound::Play("block_crash", false, 0.05f, 0.5f);
        CreateDestroyEffect(!isForMission && !isForBooster);
    }
    if (isForMission || isForBooster) GetNode().SetScale(0); // its copy takes off from here
    else MatchableView::OnHit(*this).Start();

    // With both, the booster's view is merely brought up to date later; with the booster alone,
    // the gain is animated. Neither is waited for.
    if (isForBooster && isForMission) UpdateCharacterBoosterAsync().Start();
    else if (isForBooster)
        GildrakeViewExtension::AnimateGainCharacterBooster(Ref<IPlayGameController>(playView->Controller()), entity, Ref<Node>(GetNode()))
            .Start();
    // The merge glow stays for this long before it is cleared, and the task does not end earlier
    // in the normal course.
    co_await Frame.Delay(GameParameters().AfterMatchSeconds(), WhileInUse());
    ClearMatchEffect();
}

void CustomNormalPieceView::CreateDestroyEffect(bool showCrashPieceEffect)
{
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("CrashNormalPiece", GetNode().Position());
    if (auto* crash = dynamic_cast<CrashEffectHandler*>(effect.Get()))
        crash->SetParticle(GetEntity()->GetColor().Value(), showCrashPieceEffect);
}

// Static and without WhileInUse, so it does not depend on the piece's view, which may be back in
// the pool by the time the delay is over.
Task<> CustomNormalPieceView::UpdateCharacterBoosterAsync()
{
    co_await Frame.Delay(GameParameters().AfterMatchSeconds());
    co_await Frame.Next();
    CharacterBoosterHelper::UpdateView();
}

// Unlike the base, it does not grow from nothing or jump to the tile: it sets off from where it
// stands, drawing back a little first. The controller's token is passed along to cancel the
// flight.
Task<> CustomNormalPieceView::OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>)
{
    return EntityViewMoveAnimator::MoveOnly(goalPosition, GetNode(), EaseKind::InBack, view.Controller()->CancellationToken());
}

}
