/*
 * Wraps the goal and the view around a framework spreader that puts pieces onto neighbouring
 * tiles. DoCheckSpread notes when the goal is covered, Spread reports the change before and after
 * the throw, and GetSpreadAbility joins the ability to the view if there is one to show it. The
 * isInactive flag only records the state for others to read; the decision to spread stays with the
 * base class.
 */
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"

#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

bool CustomSpecialHitAdjacentPieceSpreader::DoCheckSpread(IPlayGameController& controller)
{
    // During play the flag is only ever set, not cleared: a puff once found inactive stays marked.
    // OnRecoverPlay is the one place that can take it back.
    if (!IsActive(controller)) isInactive = true;
    return SpecialHitAdjacentPieceSpreader::DoCheckSpread(controller);
}

Task<> CustomSpecialHitAdjacentPieceSpreader::Spread(IPlayGameController& controller)
{
    // Must come before the base call, after which the entity may have left its tile. That is also
    // why the tile is fetched again below and tested for null.
    controller.OnChangeEntity(*Ptr(GetTile(controller)), *this); // it is seen to burst
    co_await SpecialHitAdjacentPieceSpreader::Spread(controller);
    if (Tile* tile = GetTile(controller)) tile->OnEntityChanged();
}

Ref<AbstractSpreadPieceAbility> CustomSpecialHitAdjacentPieceSpreader::GetSpreadAbility(IPlayGameController& controller, int throwCount,
                                                                                        Ref<Entity> createEntity,
                                                                                        std::vector<Tile*> ignoreTiles)
{
    // createEntity is copied and not moved, unlike the ignored tiles, because the next line still
    // needs it.
    const auto ability = New<CustomSpreadPieceAdjacentAbility>(*this, throwCount, createEntity, std::move(ignoreTiles), Spreading::TimeOut);
    if (const auto show = controller.View().As<IPieceShow>()) ability->SetView(show->PiecesThatSlideOut(createEntity));
    return ability;
}

void CustomSpecialHitAdjacentPieceSpreader::OnRecoverPlay(IPlayGameController& controller)
{
    SpecialHitAdjacentPieceSpreader::OnRecoverPlay(controller);
    isInactive = !IsActive(controller);
}

static FlyawayRating WorthOfSprinkler(const FlyawayCandidate& sprinkler)
{
    const bool isActive = sprinkler.As<CustomSpecialHitAdjacentPieceSpreader>().IsActive(sprinkler.controller);
    // At durability 0 the puff needs no further hit, so a rocket would be wasted on it.
    return isActive && sprinkler.Durability() != 0 ? FlyawayPriorityGroup::MovableBlocker : FlyawayPriorityGroup::NeverTarget;
}

static const ListEntry sprinkler(BlockerKind::All, EntityIndex::SPECIAL_HIT_ADJACENT_PIECE_SPREADER, []
{
    return BlockerKind{.words = {{"sprinkler"}},
                       .prototype = New<CustomSpecialHitAdjacentPieceSpreader>(CustomColorIndex::PURPLE),
                       .worthToRockets = WorthOfSprinkler};
});

}
