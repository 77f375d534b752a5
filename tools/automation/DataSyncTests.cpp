// What a test driver can ask of the cloud save and the logins on which it stands.
#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/sdk/FacebookSdk.h"
#include "foundation/config/Configuration.h"
#include "game/lobby/LevelPage.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "ui_framework/pages/PageManager.h"

using namespace Engine;
using Q7NPlatform::Lustrane::LustraneHelper, Q7NPlatform::Lustrane::IDataConflictResolver, Q7NPlatform::Lustrane::ResolveDataConflictResult;
using Q7NPlatform::Talvor::LoginBridgeType, Q7NPlatform::Talvor::LoginResult, Q7NPlatform::Talvor::TalvorHelper;

namespace
{

/// The server's data is taken, whatever differs.
class DummyDataConflictResolver final : public IDataConflictResolver
{
public:
    bool IsReadyToResolve() const override { return bool(Q7NModule::Thimbrel::PageManager::CurrentPage().As<LevelPage>()); }
    Task<ResolveDataConflictResult> Execute(std::string, Q7NPlatform::Lustrane::DataObjects, std::string,
                                            Q7NPlatform::Lustrane::DataObjects) override
    {
        Q7NLogger::Log("-----------[Talvor] select server data immediately");
        return Task<ResolveDataConflictResult>::Done(ResolveDataConflictResult::SelectServer);
    }
};

/// Of the logins, and of the connections, only the first counts until the program ends. The driver asks the two queries how it went.
struct DatasyncTestHelper
{
    DESCRIBE(DatasyncTestHelper, void, Idle, IsSyncInitialized, IsSocialLoggedIn, CheckLustraneInit, SetDummyDataConflictResolver,
             ConnectLustraneOnFacebook, ConnectLustraneOnApple, StartToConnectLustraneOnEditor, SocialLoginFacebook, SocialLoginApple,
             DisconnectLustraneFromFacebook, DisconnectLustraneFromApple, ResetTestDriverConnection, SendToken)

public:
    static void Idle() { Q7NLogger::Log("DatasyncTestHelper Constructor"); }
    static bool IsSyncInitialized() { return LustraneHelper::IsSyncInitialized(); }
    static bool IsSocialLoggedIn() { return TalvorHelper::IsSocialLoggedIn(); }
    static bool CheckLustraneInit()
    {
        Q7NLogger::Log("CheckLustraneInit is not supported in this build : return false");
        return false;
    }
    static bool SetDummyDataConflictResolver()
    {
        LustraneHelper::SetDataConflictResolver(New<DummyDataConflictResolver>());
        return true;
    }

    static bool ConnectLustraneOnFacebook() { return Begin(Connect(LoginBridgeType::FACEBOOK)); }
    static bool ConnectLustraneOnApple() { return Begin(Connect(LoginBridgeType::APPLE)); }
    static bool StartToConnectLustraneOnEditor() { return ConnectLustraneOnFacebook(); }
    static bool SocialLoginFacebook() { return Begin(LogIn(LoginBridgeType::FACEBOOK)); }
    static bool SocialLoginApple() { return Begin(LogIn(LoginBridgeType::APPLE)); }

    // Drivers call these at the end of a test; the account and the cloud save stay as they are.
    static bool DisconnectLustraneFromFacebook() { return true; }
    static bool DisconnectLustraneFromApple() { return true; }
    static void ResetTestDriverConnection() { Q7NLogger::Log("ResetTestDriverConnection"); }

    /// Ends the login that is open with the test account. Its token is a setting, and secret.
    static void SendToken()
    {
        const auto token = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("TestAutomator_AccessToken", "");
        if (token.empty()) throw std::runtime_error("the setting TestAutomator_AccessToken is empty");
        if (!FacebookSdk::Get().CompleteLogin(token)) throw std::runtime_error("no login is open");
    }

private:
    static bool Begin(const Task<>& task)
    {
        task.Start();
        return true;
    }
    static Task<> Connect(LoginBridgeType type)
    {
        static bool hasConnectCalled = false;
        if (std::exchange(hasConnectCalled, true)) Q7NLogger::Log("----------- hasConnectCalled");
        else co_await LustraneHelper::SyncWithSocialLoginResult(LoginResult::Success, type);
    }
    static Task<> LogIn(LoginBridgeType type)
    {
        static bool hasSocialLoginCalled = false;
        if (std::exchange(hasSocialLoginCalled, true)) Q7NLogger::Log("-------------- hasSocialLoginCalled");
        else co_await TalvorHelper::SocialLogin(type);
    }
};

/// Drivers wait for this line.
const AtStart tellsDrivers(StartStage::BeforeSplash, DatasyncTestHelper::Idle);

}

REGISTER(DatasyncTestHelper, {"Driver", "Idle"}, {"Driver", "IsSyncInitialized"}, {"Driver", "IsSocialLoggedIn"},
         {"Driver", "CheckLustraneInit"}, {"Driver", "SetDummyDataConflictResolver"}, {"Driver", "ConnectLustraneOnFacebook"},
         {"Driver", "ConnectLustraneOnApple"}, {"Driver", "StartToConnectLustraneOnEditor"}, {"Driver", "SocialLoginFacebook"},
         {"Driver", "SocialLoginApple"}, {"Driver", "DisconnectLustraneFromFacebook"}, {"Driver", "DisconnectLustraneFromApple"},
         {"Driver", "ResetTestDriverConnection"}, {"Driver", "SendToken"})
