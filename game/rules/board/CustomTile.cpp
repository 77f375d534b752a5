/*
 * Keeps each cell's rating for flyers in step with what stands on it. A change of the stack or the
 * end of loading leads to Rate, which asks TileFlyawayCalculator for a priority and a target and
 * stores both. The constructors decide whether a tile takes part: on a cloned level the reference
 * stays null and the automatic rating is skipped.
 */
#include "game/rules/board/CustomTile.h"

#include "game/levels/CurrentGameData.h"
#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/board/TileFlyawayCalculator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

static IPlayGameController* RatedLevel(IGameController& controller)
{
    auto* level = CachedCast<IPlayGameController>(&controller);
    return level && !level->IsCloned() ? level : nullptr;
}

CustomTile::CustomTile(IGameController& controller, int x, int y) : Tile(controller, x, y), level(RatedLevel(controller)) {}

// The level comes from the new controller, not from the source tile, so a copy made for a clone is
// not rated.
CustomTile::CustomTile(IGameController& controller, const Tile& source) : Tile(controller, source), level(RatedLevel(controller)) {}

void CustomTile::SetCurrentFlyawayPriority(const FlyawayPriority& priority)
{
    currentFlyawayPriority = priority;
    // The number contains chance, so it is drawn once and kept; readers see the same value until
    // the next rating.
    currentFlyawayPriorityValue = priority.GetIntValue();
}

Entity* CustomTile::CurrentFlyawayTarget() const
{
    // Only the address is compared, because the entity may be gone. It is returned only if it
    // still stands on this tile.
    const auto found = std::ranges::find(Entities(), currentFlyawayTarget);
    return found == Entities().end() ? nullptr : *found;
}

void CustomTile::ApplyAdditionalFlyawayPriority(int priority)
{
    FlyawayPriority changed = currentFlyawayPriority;
    // A bonus lifts an unrated tile to NormalPiece, so that it can be chosen at all, and gives it
    // a target. A NeverTarget tile stays one, whatever the bonus.
    if (priority >= 1 && changed.group == FlyawayPriorityGroup::None)
    {
        changed.ApplyGroup(FlyawayPriorityGroup::NormalPiece);
        if (!CurrentFlyawayTarget()) currentFlyawayTarget = Piece();
    }
    SetCurrentFlyawayPriority(changed.AddPriority(priority));
}

void CustomTile::OnEntityChanged()
{
    Tile::OnEntityChanged();
    IPlayGameController* const playing = level.IfAlive();
    // Changes during loading are ignored; OnLoadComplete rates the tile afterwards.
    if (playing && playing->IsLoadCompleted()) Guard([&] { Rate(*playing); });
}

/// The missions are known only now.
void CustomTile::OnLoadComplete(IPlayGameController& controller)
{
    Tile::OnLoadComplete(controller);
    if (level.IfAlive()) Guard([&] { Rate(controller); });
}

void CustomTile::Rate(IPlayGameController& playing)
{
    // Starts as null, so that no earlier target survives when the calculator names none.
    Entity* target = nullptr;
    SetCurrentFlyawayPriority(TileFlyawayCalculator::GetTilePriority(playing, *this, target));
    currentFlyawayTarget = target;
    calculatedByTreasure = false;
    // Runs last, when the tile's own rating is stored and the treasure mark cleared, so that
    // whatever it adds is not overwritten.
    TileFlyawayCalculator::AfterCalculateTilePriorities(playing, *this);
}

bool CustomTile::IsInsideCamera() const
{
    if (const auto* playing = CachedCast<const IPlayGameController>(&Controller())) return playing->IsInsideCurrentCamera(*this);
    const auto* camera = Controller().GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    // Outside of play the first camera of the settings decides; without one, the tile's visibility
    // does.
    return camera && !camera->parameter.cameraDetails.empty() ? camera->parameter.cameraDetails.front().IsInsideCamera(*this) : Visible();
}

bool CustomTile::CanShow(DrawMode mode) const
{
    // A level played part by part skips the camera test.
    return Tile::CanShow(mode) && (Controller().Initializer().PlaysPartByPart() || IsInsideCamera());
}

bool CustomTile::HasResistanceFrom(Ability* ability) const
{
    return Tile::HasResistanceFrom(ability) && ResistanceUtility::CanResist(ability);
}

}
