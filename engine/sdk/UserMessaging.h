#pragma once

#include "engine/core/Object.h"
#include "engine/device/Service.h"

#include <functional>
#include <optional>
#include <string>

namespace GoogleMobileAds::Ump
{

struct FormError
{
    std::string Message;
};
using OnDone = std::function<void(std::optional<FormError> error)>;

struct ConsentRequestParameters
{
    bool TagForUnderAgeOfConsent = false;
};

enum class ConsentStatus { Unknown, NotRequired, Required, Obtained };

/// Asks the player, and leaves his answer in the app's shared preferences.
class ConsentForm : public Engine::Object
{
public:
    virtual void Show(OnDone onDone) = 0;
};

/// The ad network's consent platform. It answers on the main thread, or never.
class ConsentInformation
{
public:
    static ConsentInformation& Get() { return Engine::Service<ConsentInformation>::Get(); }
    virtual ~ConsentInformation() = default;

    virtual void Update(const ConsentRequestParameters& parameters, OnDone onDone) = 0;
    virtual ConsentStatus Status() = 0;
    virtual void LoadForm(std::function<void(Engine::Ref<ConsentForm> form, std::optional<FormError> error)> onLoaded) = 0;
};

}
