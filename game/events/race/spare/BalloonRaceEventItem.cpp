#include "game/events/common/spare/ContestEventItem.h"
#include "game/events/race/Race.h"
#include "game/Prelude.h"

namespace Custom
{

/// The race as a row, for a list of events. It is there only while he can join.
class BalloonRaceEventItem final : public ContestEventItem
{
    DESCRIBE(BalloonRaceEventItem, ContestEventItem)

public:
    bool CanShow() const override { return Race::Instance()->IsJoinable() && Race::Instance()->IsLevelLeft(); }
    bool IsAvailable() const override { return CanShow() && IsAvailableLevel(); }
};
REGISTER(BalloonRaceEventItem)

}
