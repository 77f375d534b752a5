#pragma once

#include "engine/core/DateTime.h"
#include "platform/core/ApplicationEventHelper.h"
#include "platform/core/ConfigurationTable.h"
#include "platform/core/Module.h"

namespace Vorteq
{

/// The platform's own module: the app's configuration, when it was installed and last played, and whether a return from the
/// background is the player's doing or the app's.
class PlatformContext final : public Engine::Object,
                              public Q7NPlatform::Core::IModuleContext,
                              public Q7NPlatform::Base::IApplicationEventListener,
                              public Q7NPlatform::Base::IOnGUIListener
{
public:
    using StoreType = Q7NPlatform::Core::StoreType;

    /// Empty until the platform's start has initialised it.
    static Engine::Ptr<PlatformContext> Instance() { return instance; }

    /// There at any time. Without its file it is empty; while the file is no JSON, this and the next two throw.
    static const Q7NPlatform::Core::ConfigurationTable& ConfigurationTable();
    static std::string AppID(); // the last part of the bundle identifier
    static StoreType storeType() { return ConfigurationTable().storeType; }

    std::string appID() const { return AppID(); }
    std::string appDisplayName() const;

    std::string revision, sharedRevision;
    bool isFirstRun = false;
    std::optional<std::string> recoverPoint; // the outside activity that the app has opened itself
    Engine::DateTime lastPlayed, installed; // universal time

    void Initialize() override;
    void OnApplicationPause(bool pause) override;
    void OnApplicationQuit() override;
    void OnGUI() override {}

private:
    void ReadDates();
    std::string Banner() const;

    static inline Engine::Weak<PlatformContext> instance;
};

}
