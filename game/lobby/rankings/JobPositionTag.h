#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "platform/band/Records.h"

namespace Custom
{

/// Says who leads a team, or helps to: the template "JobPositionTag". Nobody else has one.
class JobPositionTag : public Component
{
    DESCRIBE(JobPositionTag, Component, label, leaderBadge)

public:
    void Initialize(Q7NPlatform::Band::MemberRank rank)
    {
        using enum Q7NPlatform::Band::MemberRank;
        GetNode().SetActive(rank >= CoLeader);
        leaderBadge->SetActive(rank == Leader);
        if (rank >= CoLeader) label->SetKey(rank == Leader ? "TEAM_LEADER" : "TEAM_CO_LEADER");
    }

private:
    Weak<Text> label;
    Weak<Node> leaderBadge;
};

}
