/*
 * Stores functions, not values, in AppFacts and ProfileHooks before the splash, so these facts are
 * read when the foundation calls them and not at the start.
 */
#include "engine/core/Program.h"
#include "foundation/logging/AppFacts.h"
#include "foundation/utility/ProfileHooks.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/AndroidExt.h"
#include "platform/core/Profile.h"

// The platform's answers to what the foundation asks of app, device and player.

namespace Vorteq
{

static const Engine::AtStart answersTheFoundation(Engine::StartStage::BeforeSplash, []
{
    using Engine::Phone;
    using Q7NPlatform::Core::ApplicationUtil;
    AppFacts::Identifier = [] { return Phone::Get().AppIdentifier(); };
    AppFacts::Version = Profile::CurrentVersion;
    AppFacts::OperatingSystem = [] { return Phone::Get().OperatingSystem(); };
    AppFacts::DeviceModel = [] { return Phone::Get().DeviceModel(); };
    AppFacts::InstallTime = Profile::InstallTimeStr;
    // iPhone and Mac share one name. Systems other than these and Android give their enumerator's,
    // so WindowsPlayer gives "WindowsPlayer".
    AppFacts::Platform = []
    {
        if (ApplicationUtil::IsRuntimeIOS() || ApplicationUtil::IsRuntimeOSX()) return std::string("IOS");
        return ApplicationUtil::IsRuntimeAndroid() ? "ANDROID" : Engine::NameOf(Phone::Get().Runtime());
    };
    // In other builds AdvertisingId keeps the value it had before.
    if (ApplicationUtil::IsAndroid()) AppFacts::AdvertisingId = Native::AndroidExt::ReadAdvertisingId;
    ProfileHooks::Vid = Profile::VID;
    ProfileHooks::IsEnableCheat = Profile::IsEnableCheat;
}, -200);

}
