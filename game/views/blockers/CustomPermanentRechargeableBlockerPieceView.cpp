/*
 * Shows an oven with a number on it that follows the entity's durability, and a flight of pooled
 * icons once its goal is achieved. Hits play an animation first and change the number a little
 * later, while drawing and recovery set a resting pose and the number at once. The icons hang
 * under the mission root and are remembered in a list, which is emptied either when all flights
 * are over or when the view is destroyed, whichever comes first. Two cancellation tokens, one for
 * this use of the view and one for the level, tell the waiting code which of these has happened.
 */
#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

/// A big oven, whose timer counts the hits down. Then it bursts open, and a tray of gingerbread flies to the goal.
class CustomPermanentRechargeableBlockerPieceView : public BlockerView, public IRecover
{
    DESCRIBE(CustomPermanentRechargeableBlockerPieceView, BlockerView, missionPlacementImage, animator, durabilityText, frontSpritesOnCrash)

public:
    std::string GetDisplayText() const override
    {
        return "하드레벨 장치: 오븐\nR + 마우스 휠로 내구도 조정\nFor hard levels. R + wheel: how many hits it takes";
    }
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

    void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName) override
    {
        BlockerView::ResetRenderers(sortingLayer, materialName);
        SetRenderer(*durabilityText, sortingLayer, materialName);
    }
    using BlockerView::ResetRenderers;

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // The editor can change the durability either way, so the pose is chosen again. In play
        // the number alone is set, as an idle trigger would cut off a running "hit" or "end".
        if (DrawMode() == Gildrake::DrawMode::EDITOR) ShowStage();
        else Redraw();
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // The durability already has this hit taken off, so 0 means that this was the last one.
        const bool isSpent = Durability() < 1;
        animator->SetTrigger(isSpent ? "end" : "hit");
        if (isSpent)
        {
            SetRendererFront();
            SimpleSound::Play("destroy_oven");
        }
        co_await Frame.Delay(isSpent ? 0.3 : 0.1, WhileInUse());
        // Reads the durability after the delay, so with quick hits the number shown is the latest
        // one and not the one this hit left.
        Redraw();
    }

    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override
    {
        const auto* oven = removedEntity->As<CustomPermanentRechargeableBlockerPiece>();
        if (!oven) co_return;
        // Both tokens are taken before the wait, because afterwards the view may be serving
        // another use and the level may be gone.
        const Cancellation::Token inUse = WhileInUse(), levelToken = view.Controller()->CancellationToken();
        // Half a tile for each tile beyond the first: a 2 by 2 oven gives half a tile each way, a
        // 1 by 1 oven nothing.
        const Vector2 toMiddle = GetHalfTileSize() * Vector2(float(oven->Width() - 1), float(oven->Height() - 1));
        missionRoot->SetLocalPosition(
            {oven->X() < tile->X() ? -toMiddle.x : toMiddle.x, oven->Y() < tile->Y() ? -toMiddle.y : toMiddle.y - 30, 0});

        // Drawn once for the whole tray, so every icon flies equally long and they land in the
        // order in which they set out.
        const float seconds = GameParameters().missionMoveRandomDuration.Draw();
        std::vector<Task<>> flights;
        for (int i = 0; i < Icons; ++i) flights.push_back(Fly(AddMissionIcon(), i, goalPosition, seconds).Ended(levelToken));
        co_await All(std::move(flights));
        if (levelToken.IsCancelled()) Q7NLogger::Log("Hard Level Oven Animation Cancelled: {0}", "the level is over");
        // If the use has ended, DestroySelf has cleared the icons itself, and the list may by now
        // hold those of the next use.
        if (!inUse.IsCancelled()) ClearMissionIcons();
    }

    void DestroySelf() override
    {
        // Ending the use comes first, so that OnAchieveMission, should it resume when the tweens
        // are killed, leaves the list alone. The icons go back before the base destroys the view,
        // since they hang under it.
        GetNode().EndUse();
        ClearMissionIcons();
        BlockerView::DestroySelf();
    }

private:
    static constexpr int Icons = CustomPermanentRechargeableBlockerPiece::MissionGetCount;

    void Draw(Ptr<Tile>, Layer) override
    {
        SetRectSize(entityRoot, 0.5f);
        ShowStage();
    }
    void DrawIcon() override { missionPlacementImage->SetActive(IsPlacement()); }
    void ShowStage()
    {
        // "endIdle" shows a spent oven already open, without playing the burst again.
        animator->SetTrigger(Durability() < 1 ? "endIdle" : "idle");
        Redraw();
    }
    void Redraw() { durabilityText->SetText(std::to_string(Durability())); }

    static void SetRenderer(auto& renderer, SortingLayer sortingLayer, std::string_view materialName)
    {
        renderer.SetSortingLayer(sortingLayer);
        renderer.SetMaterial(materialName);
    }
    /// It bursts open over its neighbours. The view's next use puts all back.
    void SetRendererFront()
    {
        if (DrawMode() != Gildrake::DrawMode::GAME) return;
        Assertion::Check(!frontSpritesOnCrash.empty(),
                         "(CustomPermanentRechargeableBlockerPieceView.SetRendererFront) frontSpritesOnCrash is null");
        for (const Weak<Image>& sprite : frontSpritesOnCrash) SetRenderer(*sprite, SortingLayer::GameEffect, "MaskSprite0");
        SetRenderer(*durabilityText, SortingLayer::GameEffect, "MaskSprite0");
    }

    Node& AddMissionIcon()
    {
        Node& icon = *Q7NModule::VQPool::Pool::GetItem("GingerMission", *missionRoot);
        missionIcons.emplace_back(&icon);
        return icon;
    }
    void ClearMissionIcons()
    {
        // The exchange empties the list before the loop begins, so a call that comes in meanwhile
        // finds nothing to give back twice. Icons that are already gone are skipped.
        for (const Weak<Node>& icon : std::exchange(missionIcons, {}))
            if (icon)
            {
                // A tween left running would go on moving the icon after the pool had handed it to
                // someone else.
                Tweens::KillTarget(*icon);
                Q7NModule::VQPool::Pool::AbandonImmediate(icon);
            }
        // Takes back the offset towards the oven's middle that OnAchieveMission set.
        missionRoot->SetLocalPosition({});
    }

    /// They fan out, every other one further, and set out one after the other.
    static Tween& Fly(Node& icon, int place, Vector3 goalPosition, float seconds)
    {
        constexpr float unit = 100;
        const auto tilt = [] { return Random::Range(-30.f, 30.f); };
        const bool isEven = place % 2 == 0;
        // Spreads the places evenly over about 59 degrees to each side of straight up, as sine
        // gives x and cosine y. With 10 icons, place 0 would lean about 53 degrees to the left,
        // before a small random shift.
        const float angle = (float(place) + 0.5f) / Icons * 0.66f * Pi - 0.33f * Pi + Random::Range(-0.5f, 0.5f) / Icons;
        const Vector3 outwards = Vector3(std::sin(angle), std::cos(angle), 0) * unit, start = outwards * 0.3f;
        // Even places end 60 units out and odd ones 160, and each is lifted by another 50 to 100.
        const Vector3 landing = start + outwards * (isEven ? 0.3f : 1.3f) + Vector3(0, Random::Range(0.5f, 1.f) * unit, 0);
        // Even places count as if they came after the last one, so the odd ones leave first. With
        // 10 icons, place 1 would go at 0.56 seconds and place 0 at 0.65. The cap keeps each
        // departure within 0.85.
        const float departure = 0.55f + std::min(0.01f * float(place + (isEven ? Icons : 0)), 0.3f), firstTilt = tilt();

        icon.SetLocalPosition(start);
        icon.SetScale(1.25f);
        icon.SetAngle(firstTilt);
        // The times are counted from the start of the sequence. Shrinking and straightening fill
        // the flight from 20 to 90 percent, so the icon is upright and at its plain size just
        // before it lands. The second tilt is relative and adds to the first.
        return Sequence::Make()
            .Insert(0, JumpLocalTo(icon, landing, 1.2f * unit, 0.8f))
            .Insert(0, RotateTo(icon, tilt(), 0.5f).SetRelative())
            .Insert(0, ScaleTo(icon, 1.6f, 0.2f).SetEase(EaseKind::OutBack))
            .Insert(departure, MoveTo(icon, goalPosition, seconds).SetEase(Ease(EaseKind::InBack, 2.5f)))
            .Insert(departure + 0.2f * seconds, ScaleTo(icon, 1, 0.7f * seconds).SetEase(EaseKind::InQuad))
            .Insert(departure + 0.2f * seconds, RotateTo(icon, 0, 0.7f * seconds).SetEase(EaseKind::InQuad))
            .SetTarget(icon)
            .OnComplete([icon = Weak<Node>(&icon), goalPosition]
        {
            // The icon stays in the list until the last one has landed, so it is hidden here.
            icon->SetScale(0);
            EffectHandler::CreateEffect("MissionGet", goalPosition);
        });
    }

    Weak<Node> missionPlacementImage;
    Animator animator{"idle", "hit", "end", "endIdle"};
    Weak<Text> durabilityText;
    std::vector<Weak<Image>> frontSpritesOnCrash;
    std::vector<Weak<Node>> missionIcons;
};

REGISTER(CustomPermanentRechargeableBlockerPieceView)

}
