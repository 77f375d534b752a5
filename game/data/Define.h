#pragma once

#include "foundation/utility/Define.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/Profile.h"

/// What kind of run this is.
class Define
{
    using Build = Q7NModule::Utility::Define;

public:
    static constexpr bool IsEditor() { return Build::IS_EDITOR; }
    static constexpr bool IsStandAlone() { return Build::IS_STANDALONE; }
    static constexpr bool IsAndroid() { return Build::IS_ANDROID; }
    static constexpr bool IsIOS() { return Build::IS_IOS; }
    static constexpr bool IsDeploy() { return Build::IS_DEPLOY; }

    static bool IsTesting() { return Vorteq::Profile::IsEnableCheat(); }
    static bool IsTeqSolver() { return EnvironmentArgumentHelper::RunsUnwatched(); } // by a tool
    static bool IsTestAutomator() { return isTestAutomator; } // a test driver is attached
    static void SetTestAutomator(bool value) { isTestAutomator = value; }
    static bool IsDataSyncSupported() { return Q7NPlatform::FirebaseInitializer::Type() == Q7NPlatform::FirebaseType::Implemented; }

    /// The lobby opens nothing by itself. Only testers can ask for that.
    static bool SkipAutoPopup() { return IsTesting() && (skipLevelPagePopup || IsTestAutomator() || IsTeqSolver()); }
    static void SetSkipAutoPopup(bool value) { skipLevelPagePopup = value; }

private:
    static inline bool skipLevelPagePopup = false, isTestAutomator = false;
};
