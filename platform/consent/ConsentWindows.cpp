/*
 * Runs the windows in which the player agrees to the terms or sets targeted ads. Initialize clears
 * the ticks and fills in the publisher's name, each change of a tick is meant to come to
 * CheckToggleStatus, and the start button stores the choices before it raises OnDidChoose. The
 * owner of the window listens to that event and closes it.
 */
#include "platform/consent/ConsentWindows.h"

#include "engine/core/Format.h"
#include "engine/scene/Node.h"
#include "platform/core/Platform.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;
using Vorteq::Platform;

REGISTER(BaseConsent)
REGISTER(TermsConsent)
REGISTER(ConsentEU)
REGISTER(ConsentWorld)
REGISTER(ConsentKR)
REGISTER(ConsentTargetingAds)

void AllowButton(Image& image, const std::vector<Ref<Sprite>>& sprites, bool isAllowed)
{
    image.SetSprite(sprites.at(isAllowed ? 1 : 0));
    Ptr(image.GetNode().Get<Button>())->SetInteractable(isAllowed);
}

void BaseConsent::Initialize(const VQConsentSetting& setting)
{
    for (const Weak<Text>& label : companyLabels) label->SetText(Format(label->GetText(), setting.companyDisplayName));
}

void BaseConsent::Show() { GetNode().SetActive(true); }
void BaseConsent::Hide() { GetNode().SetActive(false); }

void TermsConsent::Initialize(const VQConsentSetting& setting)
{
    termsOfServiceToggle->SetOn(false);
    if (targetingAdsToggle) targetingAdsToggle->SetOn(false);
    CheckToggleStatus();
    BaseConsent::Initialize(setting);
}

// IsRequirementMet is virtual, so the Korean window's button waits for both of its ticks.
void TermsConsent::CheckToggleStatus() { AllowButton(*startButtonImage, buttonSprites, IsRequirementMet()); }

void TermsConsent::OnClickStartPlayingButton()
{
    if (!IsRequirementMet()) return;
    Platform::SetTOSAgreed(true);
    if (targetingAdsToggle) Platform::SetTargetingAdsAgreed(targetingAdsToggle->IsOn());
    // Raised after the choices are stored. VQConsentBehaviour's handler destroys the window while
    // the event is still running, so the Ref holds this object until it returns.
    Ref<TermsConsent>(this)->OnDidChoose();
}

void ConsentKR::Initialize(const VQConsentSetting& setting)
{
    privacyPolicyToggle->SetOn(false);
    TermsConsent::Initialize(setting);
}

void ConsentTargetingAds::Show()
{
    // Starts from the stored choice, where the terms windows start with the tick cleared.
    targetingAdsToggle->SetOn(Platform::IsTargetingAdsAgreed(), false);
    BaseConsent::Show();
}

void ConsentTargetingAds::OnClickTargetingAdsToggle() { Platform::SetTargetingAdsAgreed(targetingAdsToggle->IsOn()); }

}
