/*
 * Shows a wrapping that spans its tiles, with a count and, as its label, a small view of the
 * entity that it wants. That inner view comes from a pool: SetMissionView() lets go of the former
 * one, gets another and prepares it as an icon, and DestroySelf() lets go of it before the
 * wrapping itself goes. Updates from the game change just the number.
 */
#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/views/blockers/StackedView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

/// A parcel whose label shows what it wants, and how many.
class CustomCollectEntityLockView : public StackedViewOf<CustomCollectEntityLock>
{
    DESCRIBE(CustomCollectEntityLockView, StackedView, mainImage, missionViewRoot, countBg, remainCount, animator)

public:
    bool HasAchieveAnimation() const override { return false; }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        StackedView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        Redraw();
    }

    Task<> OnCollectEntity(Tile&, Entity&, Tile&, int) override
    {
        SimpleSound::Play("dessert_case_hit");
        animator->SetTrigger("collect");
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        if (ignoreEffect) co_return;
        sortingGroup->SetSorting(SortingLayer::GameEffect, -10);
        // The delayed calls capture nothing, so they do not need this view to be there when they
        // run.
        DelayedCall(0.3f, [] { SimpleSound::Play("dessert_case_sticker_remove"); });
        DelayedCall(0.7f, [] { SimpleSound::Play("dessert_case_throw"); });
        animator->SetTrigger("out");
        // The wait follows the length of the clip, so a longer clip needs no change here.
        co_await ::Utility::AnimatorExtension::WaitForCurrentClip(*animator);
    }

    void DestroySelf() override
    {
        AbandonMissionView();
        StackedView::DestroySelf();
    }

    std::string GetDisplayText() const override
    {
        const Entity* target = TypedEntity()->TargetEntity();
        return fmt::format("포장지\n모아야 하는 장치: {0}\n왼쪽 아래 클릭-> 오른쪽 위로 드래그해서 배치\nX + 마우스 휠로 개수 변경가능\n"
                           "It opens for so many of these. Drag from the lower left to the upper right. X + wheel: how many",
                           target ? NameOf(target->Index()) : "");
    }

private:
    bool ShowsIcon() const override { return false; }

    void Draw(Ptr<Tile>, Layer) override
    {
        animator->Restart();
        entityRoot->SetLocalPosition(Middle());
        // Half a tile more than the middle, doubled, is the whole area. For a half tile h and a
        // middle of (2h, h), that is (3h, 2h) doubled, (6h, 4h), or three tiles by two.
        mainImage->GetNode().SetSize((Vector2(Middle()) + GetHalfTileSize()) * 2);
        remainCount->GetNode().SetActive(!IsMission());
        countBg->SetActive(!IsPlacement());
        SetMissionView();
        Redraw();
    }

    void SetMissionView()
    {
        // Draw() may come again, so the earlier view goes first. This also leaves missionView null
        // when there is no target or the pool gives nothing.
        AbandonMissionView();
        Entity* target = TypedEntity()->TargetEntity();
        if (target) missionView = Q7NModule::VQPool::Pool::GetItem<View::EntityView>(target->PrefabName(), missionViewRoot);
        if (!missionView) return;
        missionView->OnCreate(nullptr, *target, Gildrake::DrawMode::MISSION_FOR_PLACEMENT, Layer::END,
                              CustomGameInitializer::Initializer().CreateEntityMoveStrategy());
        // The label takes its sorting and layer from where it is shown now, whatever the pooled
        // view had before.
        missionView->ResetRenderers(SortingLayer::Front, "MaskSprite0");
        missionView->GetNode().SetLayerBelow(GetNode().Layer());
    }

    void AbandonMissionView()
    {
        // The member is cleared before the call, so that a second call does nothing.
        if (const Ptr<View::EntityView> shown = std::exchange(missionView, nullptr)) shown->DestroySelf();
    }

    void Redraw() { remainCount->SetText(std::to_string(TypedEntity()->ShowingDurability())); }

    Weak<Image> mainImage; // the stickers hold on to its corners
    Weak<Node> missionViewRoot, countBg;
    Weak<Text> remainCount;
    Animator animator{"collect", "out"};
    Weak<View::EntityView> missionView;
};

REGISTER(CustomCollectEntityLockView)

}
