/*
 * Merges the reasons for wanting a tile and turns them into one number for sorting. Groups combine
 * by the higher one, numbers by their sum, and GetIntValue maps both to a range.
 */
#include "game/rules/board/FlyawayPriority.h"

namespace Custom
{

static FlyawayPriorityGroup Higher(FlyawayPriorityGroup a, FlyawayPriorityGroup b)
{
    // NeverTarget is -1, so a plain maximum would lose it to any other group.
    return a == FlyawayPriorityGroup::NeverTarget || b == FlyawayPriorityGroup::NeverTarget ? FlyawayPriorityGroup::NeverTarget
                                                                                            : std::max(a, b);
}

FlyawayPriority& FlyawayPriority::Combine(const FlyawayPriority& other)
{
    group = Higher(group, other.group);
    priority += other.priority;
    return *this;
}

FlyawayPriority& FlyawayPriority::ApplyGroup(FlyawayPriorityGroup targetGroup)
{
    group = std::min(Higher(group, targetGroup), FlyawayPriorityGroup::MostTarget);
    return *this;
}

int FlyawayPriority::GetIntValue() const
{
    // The ranges overlap: NormalPiece starts at 100 and MovableBlocker at 150, so a lucky piece
    // can beat a blocker. With priority 30, a ColorBlocker starts at 230.
    const auto within = [this](int from) { return Random::Range(from, from + 100) + priority; };
    switch (group)
    {
    // Neither this group nor None adds the priority, so bonuses alone cannot raise them.
    case FlyawayPriorityGroup::NeverTarget: return -5000;
    case FlyawayPriorityGroup::None: return Random::Range(0, RandomRange);
    case FlyawayPriorityGroup::NormalPiece: return within(100);
    case FlyawayPriorityGroup::MovableBlocker: return within(150);
    case FlyawayPriorityGroup::ColorBlocker: return within(200);
    case FlyawayPriorityGroup::SpecialBlocker: return within(250);
    case FlyawayPriorityGroup::MostTarget: return within(1000);
    }
    return group > FlyawayPriorityGroup::None ? priority : 0;
}

}
