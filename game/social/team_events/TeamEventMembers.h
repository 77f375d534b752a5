#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "platform/band/Records.h"
#include "platform/team_events/Records.h"

namespace Custom
{

/// A member of the team, with what he has brought and the prize that his place would bring him.
class TeamEventRow final : public RankedRow
{
    DESCRIBE(TeamEventRow, RankedRow, points, prize, ranksAll)

public:
    void SetData(int place, const Q7NPlatform::BandChest::TeamChestMember& member,
                 const Q7NPlatform::BandChest::BandChestProgress& progress, const Q7NPlatform::Band::Team& team);

private:
    Weak<Text> points;
    Weak<RewardDrawer> prize;
    bool ranksAll = false; // also who has brought nothing
};

/// Fills a list with the members by what they have brought; those who have brought nothing stand below its line. A tap on one who is
/// still in the team offers his profile in the bubble. The player's own row stays in sight, or else the list where he has scrolled to.
void ShowTeamEventMembers(RankedList& list, const Q7NPlatform::BandChest::BandChestProgress& progress, const Q7NPlatform::Band::Team& team,
                          Weak<HoverBubble> profileBubble, bool keepsOwnInSight);

}
