#pragma once

#include "game/lobby/rankings/RankedRow.h"
#include "platform/leaderboard/Rows.h"
#include "platform/ranking/Leaderboard.h"

namespace Custom
{

/// A player, a friend or a team in a ranking: the template "RankingRow", which the list lends out again and again.
class RankingRow : public RankedRow
{
    DESCRIBE(RankingRow, RankedRow, crest, teamBadge, teamName, count)

public:
    void SetData(const Q7NPlatform::Vudazadaz::VudazadazItemData& data);
    void SetData(const Q7NPlatform::Merrik::MerrikItemData& rival); // in an event
    void SetOwnWithoutRank(); // the player, who is in no list,
    void SetOwnTeamWithoutRank(); // and his team

    Vector3 BadgePosition() const { return teamBadge->GetNode().Position(); }

private:
    /// The second line is a player's team or a team's members. Who is in no team has no badge.
    void Show(const Holder& holder, const std::string& second, std::optional<int> badge, int points);

    Weak<Image> crest, teamBadge;
    Weak<Text> teamName, count;
};

}
