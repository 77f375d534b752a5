#include "platform/core/native/NativeInterface.h"

#include "engine/core/Encoding.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/AndroidExt.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Core::ApplicationUtil;
using Q7NPlatform::Diagnostics::Assertion;

namespace
{

Native::NativeInterfaceBase& Impl()
{
    static std::conditional_t<ApplicationUtil::IsAndroid(), Native::AndroidExt, Native::DummyExt> impl;
    return impl;
}

/// Measured once; zeros when that failed.
const AndroidSystem::DisplayMetrics& DisplayMetrics()
{
    static std::optional<AndroidSystem::DisplayMetrics> displayMetrics;
    if (!displayMetrics)
    {
        displayMetrics.emplace();
        displayMetrics = AndroidSystem::Get().getMetrics();
    }
    return *displayMetrics;
}

void BeforeShare(const std::string& title, const std::string& message)
{
    Platform::SetRecoverPoint("showshare");
    Assertion::Check(!title.empty(), "NativeInterface.ShowShare title instance is null or empty");
    Assertion::Check(!message.empty(), "NativeInterface.ShowShare message instance is null or empty");
}

}

bool NativeInterface::IsMusicPlaying()
{
    return Guard([] { return Impl().IsMusicPlaying(); });
}

std::string NativeInterface::GetBundleVersion()
{
    return Guard([] { return Impl().GetBundleVersion(); });
}

int NativeInterface::GetBundleVersionCode()
{
    return Guard([] { return Impl().GetBundleVersionCode(); });
}

int NativeInterface::GetAndroidAPILevel()
{
    return Guard([] { return Impl().GetAndroidAPILevel(); });
}

std::string NativeInterface::GetBundleIdentifier()
{
    return Guard([] { return Impl().GetBundleIdentifier(); });
}

std::string NativeInterface::VendorIdentifier()
{
    return Guard([] { return Impl().VendorIdentifier(); });
}

Vector2 NativeInterface::GetContentSize()
{
    return Guard([] { return Impl().GetContentSize(); });
}

Vector2 NativeInterface::GetDeviceSize()
{
    return Guard([] { return Impl().GetDeviceSize(); });
}

bool NativeInterface::IsCloudAvailable()
{
    return Guard([] { return Impl().IsCloudAvailable(); });
}

bool NativeInterface::HasCamera()
{
    return Guard([] { return Impl().HasCamera(); });
}

float NativeInterface::GetUsedMemoryByMegabytes()
{
    return Guard([] { return Impl().GetUsedMemoryByMegabytes(); });
}

float NativeInterface::GetRSSMemoryByMegabytes()
{
    return Guard([] { return Impl().GetRSSMemoryByMegabytes(); });
}

float NativeInterface::GetTotalMemoryByMegabytes()
{
    return Guard([] { return Impl().GetTotalMemoryByMegabytes(); });
}

float NativeInterface::GetAvailableMemoryByMegabytes()
{
    return Guard([] { return Impl().GetAvailableMemoryByMegabytes(); });
}

std::string NativeInterface::GetWebViewVersion()
{
    return Guard([] { return Impl().GetWebViewVersion(); });
}

std::string NativeInterface::GetCurrentLocaleID()
{
    static std::string currentLocaleID;
    if (currentLocaleID.empty()) currentLocaleID = Guard([] { return Impl().GetCurrentLocaleID(); });
    return currentLocaleID;
}

bool NativeInterface::IsTablet()
{
    return Guard([]
    {
        if (!ApplicationUtil::IsRuntimeAndroid()) return false;
        const AndroidSystem::DisplayMetrics& metrics = DisplayMetrics();
        if (metrics.xdpi <= 0 || metrics.ydpi <= 0) return false;
        return std::hypot(float(metrics.widthPixels) / metrics.xdpi, float(metrics.heightPixels) / metrics.ydpi) >= 6;
    });
}

float NativeInterface::ScreenDPI()
{
    static float screenDPI = 0;
    if (screenDPI == 0) screenDPI = GetScreenDPI();
    return screenDPI;
}

float NativeInterface::GetScreenDPI()
{
    return Guard([] { return ApplicationUtil::IsRuntimeAndroid() ? DisplayMetrics().ydpi : Phone::Get().ScreenDpi(); });
}

void NativeInterface::SetPreferredMinViewSize(float width, float height)
{
    Guard([&] { Impl().SetPreferredMinViewSize(width, height); });
}

bool NativeInterface::CanOpenURL(Text url)
{
    Assertion::Check(!url.empty(), "NativeInterface.CanOpenURL url instance is null or empty");
    return Guard([&] { return Impl().CanOpenURL(url); });
}

void NativeInterface::OpenURL(Text url)
{
    Assertion::Check(!url.empty(), "NativeInterface.OpenURL url instance is null or empty");
    Platform::SetRecoverPoint("openurl");
    Guard([&] { Impl().OpenURL(url); });
}

void NativeInterface::OpenStore(Text appid)
{
    Assertion::Check(!appid.empty(), "NativeInterface.OpenReviewPage appid instance is null or emtpy");
    Guard([&] { Impl().OpenStore(appid); });
}

void NativeInterface::OpenReviewPage(Text appid)
{
    Platform::SetRecoverPoint("openReviewPage");
    Assertion::Check(!appid.empty(), "NativeInterface.OpenReviewPage appid instance is null or emtpy");
    Guard([&] { Impl().OpenReviewPage(appid); });
}

void NativeInterface::ShowWebPage(Text url)
{
    Platform::SetRecoverPoint("webpage");
    Assertion::Check(!url.empty(), "NativeInterface.OpenReviewPage url instance is null or emtpy");
    Guard([&] { Impl().ShowWebPage(url); });
}

void NativeInterface::ShowShare(Text title, Text message)
{
    BeforeShare(title, message);
    Guard([&] { Impl().ShowShare(title, message); });
}

void NativeInterface::ShowShare(Text title, Text message, Base::BoolCallback callback)
{
    BeforeShare(title, message);
    Guard([&] { Impl().ShowShare(title, message, std::move(callback)); });
}

void NativeInterface::ShowShare(Text title, Text message, const Picture& texture, Base::BoolCallback callback)
{
    BeforeShare(title, message);
    Guard([&] { Impl().ShowShare(title, message, texture, std::move(callback)); });
}

void NativeInterface::TakePhoto(int width, int height, Text fileName, Base::PathCallback callback)
{
    Platform::SetRecoverPoint("takephoto");
    Assertion::Check(!fileName.empty(), "NativeInterface.ShowShare fileName instance is null or empty");
    Guard([&] { Impl().TakePhoto(width, height, fileName, std::move(callback)); });
}

void NativeInterface::SelectAlbum(int width, int height, Text fileName, Base::PathCallback callback)
{
    Platform::SetRecoverPoint("selectalbum");
    Assertion::Check(!fileName.empty(), "NativeInterface.SelectAlbum fileName instance is null or empty");
    Guard([&] { Impl().SelectAlbum(width, height, fileName, std::move(callback)); });
}

void NativeInterface::ChoosePhotoAlbum(Base::PictureCallback callback)
{
    Platform::SetRecoverPoint("photoalbum");
    Guard([&] { Impl().ChoosePhotoAlbum(std::move(callback)); });
}

void NativeInterface::SystemAlert(Text title, Text message, Text positiveButton, Text negativeButton, Base::BoolCallback callback)
{
    Platform::SetRecoverPoint("alert");
    Assertion::Check(!title.empty(), "NativeInterface.SystemAlert title instance is null or empty");
    Assertion::Check(!positiveButton.empty(), "NativeInterface.SystemAlert positiveButton instance is null or empty");
    Guard([&] { Impl().SystemAlert(title, message, positiveButton, negativeButton, std::move(callback)); });
}

void NativeInterface::ShowAlert(Text title, Text message, Text positiveButton, Base::BoolCallback callback)
{
    ShowAlert(title, message, positiveButton, "", std::move(callback));
}

void NativeInterface::ShowAlert(Text title, Text message, Text positiveButton, Text negativeButton, Base::BoolCallback callback)
{
    Platform::SetRecoverPoint("showalert");
    Assertion::Check(!title.empty(), "NativeInterface.ShowAlert title instance is null or empty");
    Assertion::Check(!message.empty(), "NativeInterface.ShowAlert message instance is null or empty");
    Guard([&] { Impl().ShowAlert(title, message, positiveButton, negativeButton, std::move(callback)); });
}

void NativeInterface::ShowAlertWithLinks(Text title, Text message, Text positiveButton, Base::Texts linkTexts, Base::Texts urls,
                                         Base::BoolCallback callback)
{
    if (PlatformContext::Instance()) Platform::SetRecoverPoint("alert"); // the terms of service are shown before there is one
    Assertion::Check(!title.empty(), "NativeInterface.ShowAlertWithLinks title instance is null or empty");
    Assertion::Check(!positiveButton.empty(), "NativeInterface.ShowAlertWithLinks positiveButton instance is null or empty");
    Guard([&] { Impl().ShowAlertWithLinks(title, message, positiveButton, linkTexts, urls, std::move(callback)); });
}

void NativeInterface::GrantPermission(Text permission, Base::PermissionCallback callback)
{
    Assertion::Check(!permission.empty(), "NativeInterface.HasPermission permission instance is null or empty");
    Guard([&] { Impl().GrantPermission(permission, std::move(callback)); });
}

int NativeInterface::HasPermission(Text permission)
{
    Assertion::Check(!permission.empty(), "NativeInterface.HasPermission permission instance is null or empty");
    return Guard([&] { return Impl().HasPermission(permission); });
}

std::string NativeInterface::StaticAdvertiserIdentifier()
{
    return Guard([]
    {
        Store& store = Store::Main();
        if (!store.HasKey("DeviceUniqueId"))
        {
            const std::string id = Impl().AdvertiserIdentifier();
            store.SetString("DeviceUniqueId", id == Base::NoIdentifier ? NewGuid() + "_GUID" : id);
        }
        return store.GetString("DeviceUniqueId");
    });
}

std::string NativeInterface::AdvertiserIdentifier()
{
    return Guard([]
    {
        const std::string id = Impl().AdvertiserIdentifier();
        return id == Base::NoIdentifier ? Profile::UUID() : id;
    });
}

}
