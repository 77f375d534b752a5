/*
 * Holds the parts of merged specials that differ from the base abilities. For flyers it settles
 * the tile they land on and creates the abilities that fly. For rainbows it supplies the piece
 * that others are converted to and prepares flyer targets before the converted pieces are hit.
 * WithScreenLock wraps a run so that input stays locked and a failure ends in the log.
 */
#include "game/rules/abilities/SpecialMerges.h"

#include "game/rules/board/TargetEntityFlyawayStrategy.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

// ---- flyers

Task<> CustomDynamicFlyAwayAbility::OnLandTarget(IPlayGameController& controller, FlyAwayAttackData& attackData)
{
    // Looked up on landing and not at the start, so the tile is the one that holds for the target
    // now.
    Tile* tile = GetCurrentTargetTileExceptRect(controller, attackData);
    if (!controller.IsCloned()) Q7NLogger::Log("Called {} :: OnLandTarget :: t : {})", ClassName(), tile ? tile->ToString() : "");
    co_await LandAbility()->Run(controller, {tile});
}

Tile* CustomDynamicFlyAwayAbility::GetCurrentTargetTileExceptRect(IPlayGameController& controller,
                                                                  const FlyAwayAttackData& attackData) const
{
    const Entity* target = attackData.TargetEntity();
    // Only a target that exists and has no IRect is asked for its current tile. The others fall
    // back on the tile stored in the attack data.
    if (target && !target->As<IRect>()) return GetCurrentTargetTile(controller, attackData);
    if (!controller.IsCloned())
        Q7NLogger::Log("Called {} :: GetCurrentTargetTileExceptRect :: attackData.targetEntity is {})", ClassName(),
                       target ? "IRect" : "null");
    return attackData.TargetTile();
}

// Each created flyer gets its own clone of the land ability and so shares no state with the merge;
// null stays null.
static Ref<Ability> CopyOf(const Ability* ability) { return ability ? ability->Clone() : nullptr; }

Ref<DynamicFlyAwayAbility> CustomDynamicFlyAwayByMergeAbility::CreateAbility()
{
    return New<CustomDynamicFlyAwayAbility>(CustomDynamicFlyAwayAbility::FlyMode::ByMerge, FlyCount(), nullptr, CopyOf(LandAbility()));
}

Ref<DynamicFlyAwayAbility> CustomDynamicFlyAwayWithEntityAbility::CreateAbility(Ref<Ability> landAbility)
{
    return New<CustomDynamicFlyAwayAbility>(CustomDynamicFlyAwayAbility::FlyMode::WithSpecial, 1, nullptr, std::move(landAbility));
}

// ---- rainbows

Task<> WithScreenLock::Run(IPlayGameController& controller, Ability& ability, std::function<Task<>()> run)
{
    // Locked only when there is a view. The lock lasts until the coroutine ends, also when the run
    // fails. The controller and the ability are references and must outlive the task, while the
    // function is kept in the coroutine itself.
    std::optional<Q7NModule::Core::ScreenLock> lock;
    if (controller.View()) lock.emplace();
    try
    {
        co_await run().OrThrow();
    }
    catch (const std::exception& failure)
    {
        // The failure stops here: the caller sees a task that ended normally and goes on.
        Q7NLogger::Log("{}.Run : {}", ability.ClassName(), failure.what());
    }
}

Ref<Entity> CustomDynamicRainbowBombAbility::CreateEntity(IPlayGameController& controller, ColorIndex color)
{
    const Ref<CustomBombPiece> bomb = controller.CreateEntity<CustomBombPiece>(EntityIndex::BOMB_PIECE);
    // The bomb holds a reference to this ability, which therefore lives at least as long as the
    // bomb's own ability does. The colour passed in is not used.
    if (bomb) bomb->SetAbility(New<ConvertedBombAbility>(Ref<Ability>(this), ColorIndex::NO_COLOR, 2, false, true));
    return bomb;
}

Ref<Entity> CustomDynamicRainbowFlyAwayAbility::CreateEntity(IPlayGameController& controller, ColorIndex color)
{
    return CustomFlyAwayPiece::CreateByRainbow();
}

void CustomDynamicRainbowFlyAwayAbility::HitConvertedPieces(BeamedTiles& affectedTiles, IPlayGameController& controller,
                                                            ColorIndex convertTargetColor)
{
    IGameInitializer& game = controller.Initializer();
    // Must come before the base call, which hits the pieces and so sets the flyers off. The count
    // covers all of them together: with a FlyCount of 1 and eight converted tiles, 8 targets are
    // asked for. A strategy without a cache skips this.
    if (auto* targets = dynamic_cast<IFlyawayTargetCache*>(&game.FlyAwayPieceAttackStrategy()))
        Guard([&] { targets->CacheTiles(controller, game.FlyCount() * int(affectedTiles.size()), {}); });
    DynamicRainbowConvertAbility::HitConvertedPieces(affectedTiles, controller, convertTargetColor);
}

}
