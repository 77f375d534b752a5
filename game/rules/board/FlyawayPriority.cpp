#include "game/rules/board/FlyawayPriority.h"

#include "engine/core/Random.h"

namespace Custom
{

using enum FlyawayPriorityGroup;

FlyawayPriority::FlyawayPriority(FlyawayPriorityGroup group) : group(group), priority(Random::Range(0, RandomRange)) {}

static FlyawayPriorityGroup Higher(FlyawayPriorityGroup a, FlyawayPriorityGroup b)
{
    return a == NeverTarget || b == NeverTarget ? NeverTarget : std::max(a, b);
}

FlyawayPriority& FlyawayPriority::Combine(const FlyawayPriority& other)
{
    group = Higher(group, other.group);
    priority += other.priority;
    return *this;
}

FlyawayPriority& FlyawayPriority::ApplyGroup(FlyawayPriorityGroup targetGroup)
{
    group = std::min(Higher(group, targetGroup), MostTarget);
    return *this;
}

int FlyawayPriority::GetIntValue() const
{
    const auto within = [this](int from) { return Random::Range(from, from + 100) + priority; };
    switch (group)
    {
    case NeverTarget: return -5000;
    case None: return Random::Range(0, RandomRange);
    case NormalPiece: return within(100);
    case MovableBlocker: return within(150);
    case ColorBlocker: return within(200);
    case SpecialBlocker: return within(250);
    case MostTarget: return within(1000);
    }
    return group > None ? priority : 0;
}

}
