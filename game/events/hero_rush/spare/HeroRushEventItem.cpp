/*
 * Offers the rush as an event row once the level allows it and the player can join or already
 * takes part; a click runs the base row's handling, then shows the rush's state.
 */
#include "game/events/common/spare/ContestEventItem.h"
#include "game/events/hero_rush/HeroRush.h"
#include "game/Prelude.h"

namespace Custom
{

/// The rush as a row, for a list of events.
class HeroRushEventItem final : public ContestEventItem
{
    DESCRIBE(HeroRushEventItem, ContestEventItem)

public:
    bool IsAvailable() const override
    {
        const HeroRush& rush = *HeroRush::Instance();
        return IsAvailableLevel() && (rush.CanJoin() || rush.Mine());
    }
    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        HeroRush::Instance()->ShowState().Start();
    }
};
REGISTER(HeroRushEventItem)

}
