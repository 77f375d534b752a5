#pragma once

#include "game/events/common/ContestViews.h"

namespace Custom
{

/// At the edge of the lobby. After a win the hero leaps to his new place.
class HeroRushIcon final : public ContestIcon
{
    DESCRIBE(HeroRushIcon, ContestIcon, figure)

public:
    /// After a first joining the finger points at the icon, which leads on.
    static Task<> ShowTheWay();

protected:
    Task<> AnimateGain() override;

private:
    Weak<Node> figure;
};

}
