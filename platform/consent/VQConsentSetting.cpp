/*
 * Finds the publisher's settings in two reads: App.json gives companyName, and the text asset of
 * that name gives the texts.
 */
#include "platform/consent/VQConsentSetting.h"

#include "engine/resources/Resources.h"
#include "platform/consent/ConsentModule.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

VQConsentSetting VQConsentSetting::LoadSetting()
{
    // Begins with empty texts, so a missing asset leaves them empty and the check below reports
    // it.
    VQConsentSetting setting;
    Guard([&]
    {
        const Json package = ParseJson(Resources::ReadText("App.json"));
        const std::string companyName(Member(package, "companyName").as_string());
        if (const Ref<TextAsset> asset = Resources::Load<TextAsset>(companyName)) FromJson(setting, ParseJson(asset->text));
    });
    Assertion::Check(setting.DidFillEverything(), "VQConsent : Fill everything!");
    return setting;
}

bool VQConsentSetting::DidFillEverything() const
{
    // One empty text out of the seven is enough for false, the Korean pages included.
    return std::ranges::none_of(std::array{&companyDisplayName, &termsOfServiceURL, &privacyPolicyURL, &advertisingPartnersURL,
                                           &emailAddressForCRM, &termsOfServiceKRURL, &privacyPolicyKRURL},
                                [](const std::string* text) { return text->empty(); });
}

}
