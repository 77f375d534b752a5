/*
 * Folds the five fields of a PushInfo into one number, so that equal infos hash alike; a missing
 * title counts as 0.
 */
#include "platform/notifications/PushBase.h"

namespace Q7NModule::PushCenter
{

int PushInfo::GetHashCode() const
{
    const std::hash<std::string> hashOf;
    // Unsigned, because the multiplication overflows and has to wrap.
    uint32_t hash = 0;
    for (const size_t part : {hashOf(key), title ? hashOf(*title) : 0, hashOf(message), size_t(date.Ticks())})
        hash = (hash ^ uint32_t(part)) * 397;
    return int(hash ^ uint32_t(onlyOnce));
}

}
