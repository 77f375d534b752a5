/*
 * Names a set of channels for logs, using its number as the index, so 1 | 4 = 5 gives "STRANNIC,
 * APPSFLYER".
 */
#include "platform/analytics/core/Constants.h"

namespace Q7NPlatform::AnalyticsBase
{

std::string format_as(ANALYTICS_TYPE type)
{
    static constexpr const char* names[] = {
        "NONE", "STRANNIC", "FIREBASE", "STRANNIC, FIREBASE", "APPSFLYER", "STRANNIC, APPSFLYER", "FIREBASE, APPSFLYER", "ALL"};
    // A negative number becomes huge as size_t, so it too is printed as digits.
    return size_t(type) < std::size(names) ? names[size_t(type)] : std::to_string(int(type));
}

}
