/*
 * Asks the registered IUmpConsent to show its form and turns a null answer into a ShowError
 * result, told to OnChangeConsent before the caller gets it.
 */
#include "platform/consent/ump/UmpHelper.h"

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Ump
{

using namespace Engine;

void UmpHelper::SetUmpConsent(Ref<IUmpConsent> consent)
{
    if (Diagnostics::Assertion::Check(bool(consent), "UmpHelper.SetUmpConsent consent is null")) umpConsent = std::move(consent);
}

Task<UmpResult> UmpHelper::Ask(Task<std::optional<UmpResult>> (IUmpConsent::*show)(), const char* name)
{
    // Without an implementation only the caller hears of it: OnChangeConsent is not raised.
    if (!umpConsent) co_return UmpResult{UmpStatusType::NoInstance, "IUmpConsent impl does not exist"};
    const std::optional<UmpResult> given = co_await ((*umpConsent).*show)();
    const UmpResult result = given.value_or(UmpResult{UmpStatusType::ShowError, fmt::format("umpConsent.{}() result is null", name)});
    OnChangeConsent(result);
    co_return result;
}

}
