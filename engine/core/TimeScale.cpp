#include "engine/core/TimeScale.h"

#include "engine/core/Clock.h"

namespace Engine
{

TimeScale::TimeScale(float factor) : factor(factor), next(std::exchange(first, this))
{
    if (factor != 1) Apply();
}

TimeScale::~TimeScale()
{
    TimeScale** link = &first;
    while (*link != this) link = &(*link)->next;
    *link = next;
    if (factor != 1) Apply();
}

void TimeScale::SetFactor(float value)
{
    if (std::exchange(factor, value) != value) Apply();
}

void TimeScale::Apply()
{
    Frame.TimeScale = 1;
    for (const TimeScale* scale = first; scale; scale = scale->next) Frame.TimeScale *= scale->factor;
}

}
