/*
 * Gets the ad network's consent form ready at the start of the program and shows it when asked.
 * Load leaves its outcome in Status, Message and consentForm, and Show waits for that outcome
 * before it uses the form. ShowAgain shares the same preparation but keeps its outcome to itself,
 * so the stored one stays as it was. Both end in ShowForm, which turns the player's choice into a
 * result.
 */
#include "platform/consent/ump/AdMobUmpConsent.h"

#include "engine/core/Program.h"
#include "platform/consent/ConsentModule.h"
#include "platform/consent/ump/CMPDataAccess.h"

namespace Q7NPlatform::Ump
{

using namespace Engine;
using Diagnostics::Q7NLogger;
using GoogleMobileAds::Ump::ConsentInformation, GoogleMobileAds::Ump::ConsentStatus, GoogleMobileAds::Ump::FormError;
using Q7NModule::VQConsent::WaitForThePlayer, Q7NModule::VQConsent::WaitForTheSdk;

// The message of a result when a wait ends with no answer.
static constexpr const char* consentSdkIsSilent = "the consent SDK does not answer";

static const AtStart loadsTheConsentForm(StartStage::CodeLoaded, []
{
    // The implementation is set before loading starts, so a caller can already wait on it while
    // the SDK is busy.
    UmpHelper::SetUmpConsent(New<AdMobUmpConsent>());
    AdMobUmpConsent::Load();
});

void AdMobUmpConsent::Load()
{
    Prepare(false, [](Preparation prepared)
    {
        Status = prepared.result.status;
        Message = prepared.result.message;
        consentForm = prepared.form;
    });
}

// Asks the SDK for the present status first, then decides whether a form is needed. With
// isRepeated, a consent already obtained does not end it: Obtained gives a result at once the
// first time, but loads the form again on a repeat. NotRequired loads none in either case.
void AdMobUmpConsent::Prepare(bool isRepeated, OnPrepared onPrepared)
{
    ConsentInformation::Get().Update({.TagForUnderAgeOfConsent = false}, [=](const std::optional<FormError>& error)
    {
        Q7NLogger::Log(error ? "update error !!" : "Consent information updated.");
        // The result goes out without a form, as it does in each case but ReadyToShow.
        if (error) return onPrepared({{UmpStatusType::UpdateError, error->Message}});
        const ConsentStatus status = ConsentInformation::Get().Status();
        const bool isObtained = status == ConsentStatus::Obtained && !isRepeated;
        if (!isObtained && status != ConsentStatus::NotRequired) return LoadForm(isRepeated, onPrepared);
        const char* message = isObtained ? "ConsentStatus is Obtained" : "ConsentStatus is NotRequired";
        Q7NLogger::Log(message);
        onPrepared({{isObtained ? UmpStatusType::Obtained : UmpStatusType::NotRequired, message}});
    });
}

void AdMobUmpConsent::LoadForm(bool isRepeated, OnPrepared onPrepared)
{
    Q7NLogger::Log("Load the initial consent request form for the user.");
    ConsentInformation::Get().LoadForm([=](Ref<Form> form, const std::optional<FormError>& error)
    {
        if (!error) return onPrepared({{UmpStatusType::ReadyToShow, ""}, std::move(form)});
        Q7NLogger::Log("ConsentForm.Load .. error : " + error->Message);
        // The same failure has two names: LoadError on the first load, ShowError when the player
        // has asked for the form himself.
        onPrepared({{isRepeated ? UmpStatusType::ShowError : UmpStatusType::LoadError, error->Message}});
    });
}

Task<std::optional<UmpResult>> AdMobUmpConsent::Show()
{
    // BeforeLoad means that Load has not been answered yet.
    if (!co_await WaitForTheSdk([] { return Status != UmpStatusType::BeforeLoad; }).OrThrow())
        co_return UmpResult{UmpStatusType::UpdateError, consentSdkIsSilent};
    // Obtained, NotRequired and the errors are passed on as Load stored them, with no form shown.
    if (Status != UmpStatusType::ReadyToShow) co_return UmpResult{Status, Message};
    co_return co_await ShowForm(consentForm).OrThrow();
}

Task<std::optional<UmpResult>> AdMobUmpConsent::ShowAgain()
{
    // Shared with the callback, which may still come after this task has given up waiting.
    const auto prepared = std::make_shared<std::optional<Preparation>>();
    Prepare(true, [prepared](Preparation value) { *prepared = std::move(value); });
    if (!co_await WaitForTheSdk([prepared] { return prepared->has_value(); }).OrThrow())
        co_return UmpResult{UmpStatusType::UpdateError, consentSdkIsSilent};
    if ((*prepared)->result.status != UmpStatusType::ReadyToShow) co_return (*prepared)->result;
    co_return co_await ShowForm((*prepared)->form).OrThrow();
}

Task<UmpResult> AdMobUmpConsent::ShowForm(Ref<Form> form)
{
    const auto result = std::make_shared<std::optional<UmpResult>>();
    form->Show([result](const std::optional<FormError>& error)
    {
        Q7NLogger::Log(error ? "ConsentForm.Show .. error : " + error->Message : "Show success");
        // Closing without an error does not tell what was chosen, so the choice is read from the
        // stored purposes: "10" gives Agreed, "01" gives Rejected.
        if (error) *result = UmpResult{UmpStatusType::ShowError, error->Message};
        else if (Cmp::CMPDataAccess::IsAgreedReadFromPurposeConsent()) *result = UmpResult{UmpStatusType::Agreed, "Agreed"};
        else *result = UmpResult{UmpStatusType::Rejected, "Reject"};
    });
    co_await WaitForThePlayer([result] { return result->has_value(); }).OrThrow();
    // Still empty when the wait ended unanswered, which becomes a ShowError.
    co_return result->value_or(UmpResult{UmpStatusType::ShowError, consentSdkIsSilent});
}

}
