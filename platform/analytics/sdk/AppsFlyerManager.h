#pragma once

#include "engine/scene/Node.h"
#include "platform/core/ConfigurationTable.h"
#include "platform/core/Module.h"

/// Starts the attribution SDK when the player's consent allows it, and stops it for the rest of the run when that is taken back.
class AppsFlyerManager final : public Engine::Object, public Q7NPlatform::Core::IModuleContext
{
public:
    AppsFlyerManager();

    /// Empty while the SDK has not been started.
    static Engine::Ptr<AppsFlyerManager> Instance() { return instance; }
    bool IsInitialized() const { return isInitialized; }

    [[clang::no_destroy]] static inline Engine::Event<> OnAfterInitialize; // the SDK has its keys
    [[clang::no_destroy]] static inline Engine::Event<> OnStarted; // it takes events
    static inline std::string CampaignName = "none", PurchaseID, PurchaseItem;

    void Initialize() override { InitializeIfAllowed().Start(); }
    void TrackingONOFF(bool turnOff);
    static std::string GetAppId(const Q7NPlatform::Core::ConfigurationTable& defaultTable);

private:
    Engine::Task<> InitializeIfAllowed();
    void InitializeInternal();
    void CreateAppsFlyerObject();
    static void LogAFRetentionEvent();

    static inline Engine::Weak<AppsFlyerManager> instance;
    Engine::Weak<Engine::Node> appsFlyerObject;
    bool isInitialized = false;
};

/// Starts the SDK with the keys that the manager has given it.
class AppsFlyerObjectScript final : public Engine::Component
{
    DESCRIBE(AppsFlyerObjectScript, Engine::Component, devKey, appID, UWPAppID, getConversionData)

public:
    std::string devKey, appID, UWPAppID;
    bool getConversionData = false;

protected:
    void OnStarted() override;
};

/// The SDK calls these by name.
class CustomAppsFlyerObjectScript final : public Engine::Component
{
    DESCRIBE(CustomAppsFlyerObjectScript, Engine::Component, onConversionDataSuccess, onConversionDataFail, onAppOpenAttribution,
             onAppOpenAttributionFailure)

public:
    void onConversionDataSuccess(std::string conversionData);
    void onConversionDataFail(std::string error);
    void onAppOpenAttribution(std::string attributionData);
    void onAppOpenAttributionFailure(std::string error);
};
