#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "platform/consent/VQConsentSetting.h"

namespace Q7NModule::VQConsent
{

/// A window that records the player's choice and then tells so.
class BaseConsent : public Engine::Component
{
    DESCRIBE(BaseConsent, Engine::Component, companyLabels)

public:
    virtual void Initialize(const VQConsentSetting& setting);
    virtual void Show();
    void Hide();

    Engine::Event<> OnDidChoose;

private:
    std::vector<Engine::Weak<Engine::Text>> companyLabels; // their {0} is the publisher's name
};

/// The terms must be ticked before the start button does anything; targeted ads, where a window asks for them, need not.
class TermsConsent : public BaseConsent
{
    DESCRIBE(TermsConsent, BaseConsent, termsOfServiceToggle, targetingAdsToggle, startButtonImage, buttonSprites, CheckToggleStatus,
             OnClickStartPlayingButton)

public:
    void Initialize(const VQConsentSetting& setting) override;
    void CheckToggleStatus();
    void OnClickStartPlayingButton();

protected:
    virtual bool IsRequirementMet() const { return termsOfServiceToggle->IsOn(); }

private:
    Engine::Weak<Engine::Toggle> termsOfServiceToggle, targetingAdsToggle;
    Engine::Weak<Engine::Image> startButtonImage;
    std::vector<Engine::Ref<Engine::Sprite>> buttonSprites; // before the requirement is met, and after
};

class ConsentEU final : public TermsConsent
{
    DESCRIBE(ConsentEU, TermsConsent)
};

class ConsentWorld final : public TermsConsent
{
    DESCRIBE(ConsentWorld, TermsConsent)
};

/// Korea wants the privacy policy ticked by itself.
class ConsentKR final : public TermsConsent
{
    DESCRIBE(ConsentKR, TermsConsent, privacyPolicyToggle)

public:
    void Initialize(const VQConsentSetting& setting) override;

private:
    bool IsRequirementMet() const override { return TermsConsent::IsRequirementMet() && privacyPolicyToggle->IsOn(); }

    Engine::Weak<Engine::Toggle> privacyPolicyToggle;
};

/// The setting for targeted ads where there is no consent form. Each change counts at once.
class ConsentTargetingAds final : public BaseConsent
{
    DESCRIBE(ConsentTargetingAds, BaseConsent, targetingAdsToggle, OnClickTargetingAdsToggle, OnClickSaveButton)

public:
    void Show() override;
    void OnClickTargetingAdsToggle();
    void OnClickSaveButton() { Engine::Ref<ConsentTargetingAds>(this)->OnDidChoose(); }

private:
    Engine::Weak<Engine::Toggle> targetingAdsToggle;
};

/// A button that is the image's too takes the second of two looks, and clicks, only while it is allowed.
void AllowButton(Engine::Image& image, const std::vector<Engine::Ref<Engine::Sprite>>& sprites, bool isAllowed);

}
