/*
 * Passes each request for help to the callback that the service has set, through SafeCallback,
 * whose result the caller gets.
 */
#include "platform/help/Help.h"

#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"

namespace Q7NPlatform
{

bool Help::ShowHelp()
{
    // Both totals are set before OnShowHelp runs, since HelpShiftManager copies the metadata into
    // the configuration at the moment of opening.
    SetCustomMetaData("purchase_count", std::to_string(Vorteq::Platform::TotalPurchaseCount()));
    SetCustomMetaData("purchase_amount", std::to_string(Vorteq::Platform::TotalPurchaseAmount()));
    AnalyticsBase::AnalyticsHelper::LogEvent("helpshift_click");
    return Vorteq::Platform::SafeCallback(OnShowHelp);
}

bool Help::ShowContact() { return Vorteq::Platform::SafeCallback(OnShowContact); }

bool Help::SetCustomMetaData(const std::string& metaKey, const std::string& metaValue)
{
    return Vorteq::Platform::SafeCallback(OnSetCustomMetaData, metaKey, metaValue);
}

}
