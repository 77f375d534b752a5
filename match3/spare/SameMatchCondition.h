#pragma once

#include "match3/matching/MatchCondition.h"

namespace Gildrake
{

/// A group of two or more equal pieces that touch one another matches wherever it is tapped.
class SameMatchCondition : public MatchCondition
{
public:
    explicit SameMatchCondition(bool hasColor) : MatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 0; }

protected:
    /// The size of the tapped group, for shapes that reward a large one.
    static int ConnectedCount(const MatchInteraction& data);

    /// A line piece without colour, in any direction.
    virtual Ref<Entity> MakeLineEntity(IPlayGameController& controller) const;
};

}
