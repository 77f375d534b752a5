/*
 * Translates the names and places set on the node into badge values and paths, and passes them to
 * the Badge on the same node when the component starts.
 */
#include "game/badges/CustomBadgeImporter.h"

#include "engine/scene/Node.h"
#include "foundation/utility/TimeTracker.h"
#include "platform/badges/Badge.h"

REGISTER(CustomBadgeImporter)

template <class Value> static Value BadgeValueCalled(std::string_view name, std::initializer_list<Value> values)
{
    // Names are compared exactly. An unknown one throws, so OnStarted ends before the Badge
    // receives any path.
    for (const Value& value : values)
        if (value.ToString() == name) return value;
    throw std::invalid_argument(fmt::format("badges have no \"{}\"", name));
}

void CustomBadgeImporter::OnStarted()
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CustomBadgeImporter.Start");
    const auto badgeType = BadgeValueCalled(type, {BadgeTypeImpl::RedDot, BadgeTypeImpl::RedBang});
    const auto badgeSize = BadgeValueCalled(size, {BadgeSizeImpl::Small});
    tracker->CheckPoint("Get field");

    std::vector<std::string> paths;
    for (const BadgeMediator::BadgeType place : listenTypes) paths.emplace_back(BadgeMediator::GetPath(place));
    tracker->CheckPoint("Get paths");

    Ptr(GetNode().Get<Q7NModule::Badge::Badge>())->SetBadgePath(badgeType, badgeSize, isShownCount, std::move(paths));
}
