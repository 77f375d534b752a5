#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::VQConsent
{

/// The publisher's name and pages: the file in assets/ that is called as App.json's companyName.
struct VQConsentSetting
{
    DESCRIBE_RECORD(VQConsentSetting, companyDisplayName, termsOfServiceURL, privacyPolicyURL, advertisingPartnersURL, emailAddressForCRM,
                    termsOfServiceKRURL, privacyPolicyKRURL)
    std::string companyDisplayName, termsOfServiceURL, privacyPolicyURL, advertisingPartnersURL, emailAddressForCRM;
    std::string termsOfServiceKRURL, privacyPolicyKRURL;

    /// Empty when there is no such file. What is missing is reported.
    static VQConsentSetting LoadSetting();
    bool DidFillEverything() const;
};

}
