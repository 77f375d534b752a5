#pragma once

#include "engine/sdk/UserMessaging.h"
#include "platform/consent/ump/UmpHelper.h"

namespace Q7NPlatform::Ump
{

/// Speaks to the network's consent SDK. Its silence ends a step as that step's error does.
class AdMobUmpConsent final : public IUmpConsent
{
public:
    /// At the very start, so that the form is there when the splash asks for it.
    static void Load();
    static inline UmpStatusType Status = UmpStatusType::BeforeLoad;
    static inline std::string Message;

    Engine::Task<std::optional<UmpResult>> Show() override;
    Engine::Task<std::optional<UmpResult>> ShowAgain() override;

private:
    using Form = GoogleMobileAds::Ump::ConsentForm;
    struct Preparation
    {
        UmpResult result; // ReadyToShow comes with the form
        Engine::Ref<Form> form = {};
    };
    using OnPrepared = std::function<void(Preparation)>;

    static void Prepare(bool isRepeated, OnPrepared onPrepared);
    static void LoadForm(bool isRepeated, OnPrepared onPrepared);
    static Engine::Task<UmpResult> ShowForm(Engine::Ref<Form> form);

    [[clang::no_destroy]] static inline Engine::Ref<Form> consentForm;
};

}
