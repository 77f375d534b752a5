/*
 * Shows a carousel whose two sides each carry horses, and keeps them in step with the durabilities
 * that the entity holds. Draw and updates set the visible horses from those numbers, while a hit
 * compares them with what is still shown and breaks the difference one at a time. Updates on the
 * board also play the turn, always from the side that the entity has just left. As a goal, it
 * first shows a plain icon, and on success the side that the view on the board has.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CarouselRectEntity.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A horse for each hit that a side can still take. The side that only direct hits break is called the special one here, and a turn is
/// named after the side that leaves.
class CarouselRectEntityView : public BlockerViewOf<CarouselRectEntity>
{
    DESCRIBE(CarouselRectEntityView, BlockerView, missionIcon, pillarRenderer, specialCarouselGroup, normalCarouselGroup,
             missionSpecialCookie, missionNormalCookie, carouselAnimator, centerTransform)

public:
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        if (IsMission()) return;
        SetCookies();
        // The editor jumps straight to the side. On the board only the update for the root tile
        // plays the turn, so the other tiles that the rectangle covers do not start it again.
        if (DrawMode() == Gildrake::DrawMode::EDITOR) ShowSide();
        else if (TypedEntity()->IsRootTile(tile)) PlayTurnAnim();
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType hitType) override
    {
        if (hitType != HitType::INFINITE) carouselAnimator->SetTrigger(IsSpecialSide() ? "SpecialHit" : "NormalHit");
        else ShowSide(); // such a hit turns it when it takes a side's last horse
        // At most one horse breaks per hit, since the normal side is tried only when the special
        // one had none to lose. Comparing shown with left finds the right side even if the entity
        // has already switched to the other.
        if (!BreakHorse(specialCarouselGroup, HitAvailableType::Normal, "CarouselRectEntitySpecialCrush"))
            BreakHorse(normalCarouselGroup, HitAvailableType::Splash, "CarouselRectEntityNormalCrush");
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        if (!ignoreEffect) EffectHandler::CreateEffect("CarouselRectEntityCrush", centerTransform->Position());
        SimpleSound::Play("Wooden barrel break 2");
        return Task<>::Done();
    }

    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override
    {
        // This is the goal's view, so the side is read from the view on the board. Without that
        // one there is nothing to fly, and the task is done at once.
        const auto* onBoard = dynamic_cast<CarouselRectEntityView*>(view.GetTileView(*tile)->GetEntityView(*removedEntity).Get());
        if (!onBoard) return Task<>::Done();
        missionIcon->SetActive(false);
        missionSpecialCookie->SetActive(onBoard->IsSpecialSide());
        missionNormalCookie->SetActive(!onBoard->IsSpecialSide());
        return BlockerView::OnAchieveMission(view, goalPosition, tile, removedEntity);
    }

private:
    using Horses = std::vector<Weak<Node>>;

    // The names cross over: the special side is the one whose hit type is Normal, and the normal
    // side is the one for Splash.
    bool IsSpecialSide() const { return TypedEntity()->parameter.currentHitAvailableType == HitAvailableType::Normal; }
    int Left(HitAvailableType side) const { return TypedEntity()->parameter.GetDurability(side); }

    void DrawIcon() override
    {
        missionIcon->SetActive(true);
        missionSpecialCookie->SetActive(false);
        missionNormalCookie->SetActive(false);
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        SetRectSize(entityRoot, Vector2(1 / float(TypedEntity()->Width()), 1 / float(TypedEntity()->Height())));
        if (!IsPlacement()) pillarRenderer->SetMaterial(DrawMode() == Gildrake::DrawMode::GAME ? "MaskSprite4" : "MaskSprite2");
        SetCookies();
        ShowSide(); // a level may begin, or go on, with either
    }

    void ShowSide() { carouselAnimator->SetTrigger(IsSpecialSide() ? "SpecialIdle" : "NormalIdle"); }

    void SetCookies()
    {
        // The first horses are the visible ones: with 2 left of 4, those at 0 and 1 are active.
        // BreakHorse depends on this, as it takes the number shown for the position of the last.
        for (int i = 0; const Weak<Node>& horse : specialCarouselGroup) horse->SetActive(i++ < Left(HitAvailableType::Normal));
        for (int i = 0; const Weak<Node>& horse : normalCarouselGroup) horse->SetActive(i++ < Left(HitAvailableType::Splash));
    }

    void PlayTurnAnim()
    {
        // The entity has already changed sides by now, so if the special side is current, it is
        // the normal one that leaves.
        carouselAnimator->SetTrigger(IsSpecialSide() ? "NormalTurn" : "SpecialTurn");
        SimpleSound::Play("Horse Clip Clop 02");
        SimpleSound::Play("Toy Achievment sound B");
    }

    /// The last of them, when the side shows more than it has left.
    bool BreakHorse(const Horses& horses, HitAvailableType side, std::string_view effect)
    {
        const auto shown = std::ranges::count_if(horses, [](const Weak<Node>& horse) { return horse->IsActiveSelf(); });
        // With 4 shown and 3 left, the horse at index 3 goes. A negative durability counts as 0,
        // and when none are shown this returns before the index is formed.
        if (shown <= std::max(0, Left(side))) return false;
        Node& horse = *horses[size_t(shown - 1)];
        horse.SetActive(false);
        EffectHandler::CreateEffect(effect, horse.Position());
        SimpleSound::Play("Bone Break");
        return true;
    }

    Weak<Node> missionIcon, missionSpecialCookie, missionNormalCookie, centerTransform;
    Weak<Image> pillarRenderer;
    Horses specialCarouselGroup, normalCarouselGroup;
    Animator carouselAnimator{"NormalIdle", "SpecialIdle", "NormalHit", "SpecialHit", "NormalTurn", "SpecialTurn"};
};

REGISTER(CarouselRectEntityView)

}
