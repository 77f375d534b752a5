/*
 * Decides which of a blocker's two drawings is seen and gives two ready kinds of view to build on.
 * OnCreate switches the roots and then calls Draw or DrawIcon, which the kinds override. The
 * staged kind picks a picture from the entity's durability at each draw and hit, and keeps no
 * count of its own. The themed kind creates a sub-view in Draw and passes later events on to it,
 * checking each time that there is one.
 */
#include "game/views/blockers/BlockerView.h"

#include "game/data/SimpleSound.h"
#include "game/ui/EffectHandler.h"

namespace Custom
{

REGISTER(BlockerView)
REGISTER(StagedBlockerView)
REGISTER(ThemedBlockerView)

void BlockerView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                           Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    const bool isIcon = ShowsIcon();
    entityRoot->SetActive(!isIcon);
    missionRoot->SetActive(isIcon);
    if (isIcon) DrawIcon();
    else Draw(tile, visibleMaxLayer);
}

bool BlockerView::IsPlacement() const
{
    return DrawMode() == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT || DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT;
}

void BlockerView::ShowEffect(std::string_view name) const { EffectHandler::CreateEffect(name, GetNode().Position()); }

// ---- with stages

void StagedBlockerView::Draw(Ptr<Tile>, Layer)
{
    animator->SetTrigger("rest");
    ShowStage();
}

void StagedBlockerView::ShowStage()
{
    // With three stages, a durability of 3 shows stages[2] and 1 shows stages[0], while 0 and 5
    // are clamped to the same two ends. The list must not be empty here, since the clamp's upper
    // bound would fall below its lower one.
    if (!stages.empty()) picture->SetSprite(stages[size_t(std::clamp(Durability(), 1, int(stages.size()))) - 1]);
}

Task<> StagedBlockerView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    SimpleSound::Play(sound);
    ShowEffect(effect);
    // The last hit still has its sound and effect, but there is no further stage to show.
    if (Durability() < 1) return Task<>::Done();
    animator->SetTrigger("hit");
    ShowStage();
    return Task<>::Done();
}

// ---- with themes

ThemedBlockerView::Theme ThemedBlockerView::ByDisplayType(std::initializer_list<Theme> themes) const
{
    const size_t row = size_t(GetEntity()->DisplayType());
    // With two themes, display types 0 and 1 pick a row and 2 gives empty names. A negative type
    // turns into a huge size_t and so ends up empty as well.
    return row < themes.size() ? themes.begin()[row] : Theme{};
}

void ThemedBlockerView::Draw(Ptr<Tile> tile, Layer visibleMaxLayer)
{
    SetSubViewAfterCreate(GetTheme().subView, *entityRoot, tile, visibleMaxLayer);
}

void ThemedBlockerView::DrawIcon()
{
    const std::string_view icon = GetTheme().icon;
    missionRenderer->SetEnabled(!icon.empty());
    if (!icon.empty()) missionRenderer->SetSprite(icon);
}

void ThemedBlockerView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    if (SubView()) SubView()->OnUpdateEntity(tile, entity, visibleMaxLayer);
}

Task<> ThemedBlockerView::OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType)
{
    // The sub-view's own task is handed back, so awaiting the hit means awaiting the theme's
    // animation.
    return SubView() ? SubView()->OnHit(view, tile, entity, hitType) : Task<>::Done();
}

Task<> ThemedBlockerView::OnDestroyEntity(IGameView& view, bool ignoreEffect)
{
    return SubView() ? SubView()->OnDestroyEntity(view, ignoreEffect) : Task<>::Done();
}

void ThemedBlockerView::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName)
{
    BlockerView::ResetRenderers(sortingLayer, materialName);
    // The cast gives null both for a missing sub-view and for one of another base, so one check
    // covers the two.
    if (auto* theme = dynamic_cast<CustomEntitySubViewBase*>(SubView().Get())) theme->ResetRenderers(sortingLayer, materialName);
}

void ThemedBlockerView::OnRecoverPlay(IPlayGameController& controller)
{
    if (auto* recovering = dynamic_cast<IRecover*>(SubView().Get())) recovering->OnRecoverPlay(controller);
}

}
