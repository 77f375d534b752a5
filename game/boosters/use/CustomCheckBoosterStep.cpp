#include "game/boosters/use/CustomCheckBoosterStep.h"

#include "foundation/utility/EnumerableExtension.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

static const ListEntry placesBoosters(AfterMoveSteps, AfterMove::Boosters, New<CustomCheckBoosterStep>);

/// The tiles of any one match that the player could make now.
static std::set<const Tile*> GetIgnoreTargets(IPlayGameController& controller)
{
    std::vector<Ref<MatchInteraction>> matches;
    for (const Ref<IInteraction>& move :
         controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, controller.CreateCurrentCameraBoardArea()))
    {
        auto* match = dynamic_cast<MatchInteraction*>(move.Get());
        if (match && !dynamic_cast<const NoColorMatchCondition*>(match->matchCondition.Get())) matches.emplace_back(match);
    }
    if (matches.empty()) return {};

    const Ref<MatchInteraction> kept = Q7NModule::Utility::PickRandom(matches);
    std::set<const Tile*> tiles(kept->InputTiles().begin(), kept->InputTiles().end());
    tiles.insert(kept->TargetTiles().begin(), kept->TargetTiles().end());
    return tiles;
}

static bool CanCreateBoosterOn(const std::set<const Tile*>& ignoreTiles, const Tile& tile)
{
    return tile.HasEntity(EntityIndex::NORMAL_PIECE) && !ignoreTiles.contains(&tile) &&
           std::ranges::all_of(tile.Entities(), [](const Entity* entity) { return entity->GetLayer() < Layer::LOCK; });
}

Task<StepResult> CustomCheckBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (controller.IsCloned()) CharacterBoosterHelper::OnAfterBoosterStep();
    if (!CanCreate(controller)) co_return StepResult::FINISHED;

    const auto canCreate = [ignoreTiles = GetIgnoreTargets(controller)](const Tile& tile) { return CanCreateBoosterOn(ignoreTiles, tile); };
    const auto room = std::ranges::count_if(controller.PlayingTiles(), [&](const Tile* tile) { return canCreate(*tile); });
    if (size_t(room) >= BoosterCount())
        co_await CustomBoosterCreator::CreateIf(canCreate, controller, *this, CreateBoosterReason::BOOSTER_STEP);
    co_return StepResult::FINISHED;
}

}
