#pragma once

#include "game/Prelude.h"
#include "match3/matching/MatchConditions.h"

namespace Custom
{

/// Ice keeps a special piece from going off by a tap.
class CustomNoColorMatchCondition : public NoColorMatchCondition
{
public:
    using NoColorMatchCondition::NoColorMatchCondition;
    bool CanMatch(const MatchInteraction& data) const override;
};

}
