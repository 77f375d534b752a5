#pragma once

#include "game/lobby/rankings/RankedRow.h"

/// A member in the list of his team: the template "Band_TeamMemberListItem".
class TeamMemberListItem : public Custom::RankedRow
{
    DESCRIBE(TeamMemberListItem, Custom::RankedRow, level, helpCount)

public:
    void SetData(int index, const Q7NPlatform::Band::TeamMember& member);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Weak<Text> level, helpCount;
    bool isMine = false;
};
