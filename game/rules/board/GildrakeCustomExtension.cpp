/*
 * Answers questions about colours, missions and tiles without keeping any state. The mission
 * queries walk the controller's list and pass over empty entries and missions without an entity,
 * so callers need not filter first.
 */
#include "game/rules/board/GildrakeCustomExtension.h"

#include "game/rules/definition/CustomColorIndex.h"
#include "match3/model/IGameController.h"
#include "match3/play/Mission.h"

namespace Custom
{

bool GildrakeCustomExtension::IsConcreteColor(ColorIndex colorIndex)
{
    // These four are no single colour a piece could have, so code that needs one must test here
    // first.
    return colorIndex != ColorIndex::RANDOM && colorIndex != ColorIndex::NONE && colorIndex != ColorIndex::NO_COLOR &&
           colorIndex != ColorIndex::ALL;
}

Color GildrakeCustomExtension::ToDisplayColor(ColorIndex colorIndex)
{
    if (colorIndex == CustomColorIndex::RED) return {1, 0, 0};
    if (colorIndex == CustomColorIndex::BLUE) return {0, 0, 1};
    if (colorIndex == CustomColorIndex::GREEN) return {0, 1, 0};
    if (colorIndex == CustomColorIndex::YELLOW) return {1, 235 / 255.f, 4 / 255.f};
    if (colorIndex == CustomColorIndex::ORANGE) return {1, 0.5f, 0};
    if (colorIndex == CustomColorIndex::PURPLE) return {1, 0, 1};
    // Reached by the values that are not concrete, and by any colour not listed above.
    return {1, 1, 1};
}

/// Asks the entity, as missions do when they count it. A goal of any colour, asked itself, would accept no piece.
bool GildrakeCustomExtension::HasRemainMission(const Entity& entity, const IGameController& controller)
{
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    {
        const Entity* target = mission.Get() ? mission->MissionEntity() : nullptr;
        // One open mission is enough: with one at 0 and another at 3 remaining, the answer is
        // true. The null stands for no particular tile.
        return target && entity.IsValidMission(nullptr, *target) && mission->GetRemainCount(controller) > 0;
    });
}

bool GildrakeCustomExtension::IsOnRoot(const Entity& entity, const Tile& tile)
{
    const IRect* rect = entity.As<IRect>();
    // An entity that is no IRect has no further tiles, so it counts as on its root.
    return !rect || rect->IsRootTile(tile);
}

// True also when the spread mission is already filled, since the remaining count is not asked.
bool GildrakeCustomExtension::HasSpreadMission(const IGameController& controller) { return FindSpreadMission(controller); }

const Mission* GildrakeCustomExtension::FindSpreadMission(const IGameController& controller)
{
    // The first spread mission in the list wins; later ones are not looked at.
    for (const Ref<Mission>& mission : controller.Missions())
        if (const Entity* goal = mission.Get() ? mission.Get()->MissionEntity() : nullptr; goal && goal->Index() == EntityIndex::SPREAD)
            return mission.Get();
    return nullptr;
}

}
