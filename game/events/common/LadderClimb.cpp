/*
 * Every climb enters itself in one shared list, where Of finds the first that bears the name asked
 * for.
 */
#include "game/events/common/LadderClimb.h"

LadderClimb::LadderClimb(std::string name) : name(std::move(name)), entry(all, 0, [this] { return this; }) {}

LadderClimb& LadderClimb::Of(std::string_view name)
{
    for (LadderClimb* const climb : all.Answers())
        if (climb->name == name) return *climb;
    throw std::out_of_range(fmt::format("nothing climbs a ladder as {}", name));
}
