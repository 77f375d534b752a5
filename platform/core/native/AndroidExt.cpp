#include "platform/core/native/AndroidExt.h"

#include "engine/core/Digest.h"
#include "engine/core/Encoding.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/NativeInterfaceManager.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"

namespace Vorteq::Native
{

using namespace Engine;
using Q7NPlatform::Core::ApplicationUtil;
using Q7NPlatform::Diagnostics::Assertion;
using Q7NPlatform::Diagnostics::Q7NLogger;

namespace
{

constexpr std::string_view zeroAdvertisingId = "00000000-0000-0000-0000-000000000000";

/// The caller's callback of one request, which hears its first answer only.
template <class Argument> auto Once(std::function<void(Argument)> callback)
{
    return [slot = std::make_shared<decltype(callback)>(std::move(callback))](Argument answer)
    { Platform::SafeCallback(std::exchange(*slot, {}), answer); };
}

/// An alert that comes while another is open waits for its turn: whoever asked would else never be answered.
void ListenToAlert(std::string positiveButton, NativeInterfaceBase::BoolCallback callback)
{
    const auto listener = std::make_shared<NativeInterfaceManager>();
    const auto alertCallback = Once(std::move(callback));
    listener->onAlertButtonClicked = [=](const std::string& label)
    {
        Log::Info("alertButtonClickedEvent: " + label);
        Assertion::Check(!label.empty(), "AndroidExt.alertButtonClickedEvent positiveButton instance is null or empty");
        alertCallback(label == positiveButton);
    };
    listener->onAlertButtonCanceled = [=]
    {
        Log::Info("alertCanceledEvent");
        alertCallback(false);
    };
    AndroidPlugin::Get().setListener(listener);
}

void CheckShare(const std::string& title, const std::string& message)
{
    Assertion::Check(!title.empty(), "AndroidExt.ShowShare title instance is null or empty");
    Assertion::Check(!message.empty(), "AndroidExt.ShowShare message instance is null or empty");
}

Vector2 SizeOf(AndroidPlugin::Point point) { return {float(point.x), float(point.y)}; }

}

std::string AndroidExt::GetCurrentLocaleID()
{
    if (!ApplicationUtil::IsRuntimeAndroid()) locale = "KR";
    if (locale.empty()) locale = Phone::Get().Country();
    if (locale.empty()) locale = Phone::Get().Language();
    Log::Info("Current Locale : " + locale);
    return locale;
}

std::string AndroidExt::ReadAdvertisingId()
{
    if (ApplicationUtil::IsRuntimeGoogleStore())
    {
        const std::optional<std::string> id = AndroidSystem::Get().getAdvertisingIdInfo();
        if (!id) throw std::runtime_error("AdInfo is null");
        return *id;
    }
    if (ApplicationUtil::IsRuntimeAmazonStore())
    {
        const std::string id = AndroidSystem::Get().SecureSetting("advertising_id");
        if (id.empty()) throw std::runtime_error("AdvertiserIdentifier : advertising_id is null");
        return id;
    }
    return NoIdentifier;
}

std::string AndroidExt::StoreAdvertiserIdentifier()
{
    try
    {
        const std::string id = ReadAdvertisingId();
        if (id == zeroAdvertisingId) throw std::runtime_error("AdvertiserIdentifier : advertising_id is default value");
        return id;
    }
    catch (...)
    {
        Log::Warning("AndroidExt.AdvertiserIdentifier fail : " + Describe(std::current_exception()));
        return NoIdentifier;
    }
}

bool AndroidExt::IsValidAdvertisingId(std::string_view advertisingID)
{
    return !advertisingID.empty() && advertisingID != NoIdentifier && advertisingID != zeroAdvertisingId;
}

std::string AndroidExt::StaticAdvertiserIdentifier()
{
    std::string id = Store::Main().GetString("DeviceUniqueId");
    if (IsValidAdvertisingId(id)) return id;
    id = StoreAdvertiserIdentifier();
    if (id == NoIdentifier) id = NewGuid() + "_GUID";
    Store::Main().SetString("DeviceUniqueId", id);
    return id;
}

std::string AndroidExt::VendorIdentifier()
{
    std::string id = Guard(StaticAdvertiserIdentifier);
    if (id.empty())
    {
        Q7NLogger::LogWarning("AndroidExt::VendorIdentifier - ADID not found using UUID");
        id = Profile::UUID();
    }
    return fmt::format("{:02x}", fmt::join(Md5(id), ""));
}

Vector2 AndroidExt::GetContentSize() { return SizeOf(AndroidSystem::Get().RootViewSize()); }
Vector2 AndroidExt::GetDeviceSize() { return SizeOf(Plugin().GetDeviceSize()); }

bool AndroidExt::CanOpenURL(Text url)
{
    Assertion::Check(!url.empty(), "AndroidExt.CanOpenUrl url instance is null or emtpy");
    return Plugin().CanOpenURL(url);
}

void AndroidExt::OpenURL(Text url)
{
    Assertion::Check(!url.empty(), "AndroidExt.CanOpenUrl url instance is null or emtpy");
    Plugin().OpenURL(url);
}

void AndroidExt::OpenStore(Text appid)
{
    Assertion::Check(!appid.empty(), "AndroidExt.OpenStore appid instance is null or empty");
    if (ApplicationUtil::IsRuntimeGoogleStore()) Plugin().OpenStore(appid);
    else if (ApplicationUtil::IsRuntimeAmazonStore()) Phone::Get().OpenURL("amzn://apps/android?p=" + appid);
}

void AndroidExt::OpenReviewPage(Text appid)
{
    Assertion::Check(!appid.empty(), "AndroidExt.OpenReviewPage appid instance is null or empty");
    OpenStore(appid);
}

void AndroidExt::SystemAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback)
{
    Assertion::Check(!title.empty(), "AndroidExt.SystemAlert title instance is null or empty");
    Assertion::Check(!message.empty(), "AndroidExt.SystemAlert message instance is null or empty");
    Assertion::Check(!positiveButton.empty(), "AndroidExt.SystemAlert positiveButton instance is null or empty");
    ShowAlert(title, message, positiveButton, negativeButton, std::move(callback));
}

void AndroidExt::ShowAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback)
{
    Assertion::Check(!title.empty(), "AndroidExt.ShowAlert title instance is null or empty");
    Assertion::Check(!message.empty(), "AndroidExt.ShowAlert message instance is null or empty");
    Assertion::Check(!positiveButton.empty(), "AndroidExt.ShowAlert positiveButton instance is null or empty");
    if (!ApplicationUtil::IsRuntimeAndroid()) return;
    ListenToAlert(positiveButton, std::move(callback));
    Plugin().showAlert(title, message, positiveButton, negativeButton);
}

void AndroidExt::ShowAlertWithLinks(Text title, Text message, Text positiveButton, Texts linkTexts, Texts urls, BoolCallback callback)
{
    Assertion::Check(!title.empty(), "AndroidExt.ShowAlertWithLinks title instance is null or empty");
    Assertion::Check(!message.empty(), "AndroidExt.ShowAlertWithLinks message instance is null or empty");
    if (!ApplicationUtil::IsRuntimeAndroid()) return;
    ListenToAlert(positiveButton, std::move(callback));
    Plugin().showAlertWithLinks(title, message, linkTexts, urls, positiveButton);
}

void AndroidExt::ShowWebPage(Text url)
{
    Assertion::Check(!url.empty(), "AndroidExt.ShowWebPage url instance is null or empty");
    Log::Error("Showing a web page needs an extra module to be installed.");
}

void AndroidExt::ChoosePhotoAlbum(PictureCallback) { Log::Error("Choosing from the photo album needs an extra module to be installed."); }

bool AndroidExt::HasCamera()
{
    const int count = AndroidSystem::Get().getNumberOfCameras();
    Log::Info(fmt::format("AndroidExt.Camera.getNumberOfCameras : {}", count));
    return count >= 1;
}

void AndroidExt::ShowShare(Text title, Text message)
{
    CheckShare(title, message);
    if (ApplicationUtil::IsRuntimeAndroid()) Plugin().showShare(title, message);
}

void AndroidExt::ShowShare(Text title, Text message, BoolCallback callback)
{
    CheckShare(title, message);
    if (!ApplicationUtil::IsRuntimeAndroid()) return;
    const auto listener = std::make_shared<NativeInterfaceManager>();
    listener->onShareClosed = [showShareCallback = Once(std::move(callback))](bool isCanceled)
    {
        Log::Info("shareClosedEvent");
        showShareCallback(isCanceled);
    };
    Plugin().setListener(listener);
    Plugin().showShare(title, message);
}

void AndroidExt::ShowShare(Text title, Text message, const Picture& texture, BoolCallback callback)
{
    CheckShare(title, message);
    if (!Guard([&] { return HasImageSharePermission("android.permission.WRITE_EXTERNAL_STORAGE"); }))
        return ShowShare(title, message, std::move(callback));
    const std::filesystem::path file = Folders::Data() / "shot.png";
    WriteFile(file, texture.ToPng());
    AndroidSystem::Intent intent{"ACTION_SEND", "image/*", {{"EXTRA_SUBJECT", title}, {"EXTRA_TITLE", title}, {"EXTRA_TEXT", message}}};
    if (std::filesystem::exists(file)) intent.extras["EXTRA_STREAM"] = "file://" + file.string();
    AndroidSystem::Get().startActivity(intent);
}

bool AndroidExt::HasImageSharePermission(Text permissionKey)
{
    Q7NLogger::Log("AndroidExt.HasImageSharePermission : permissionKey - {}", permissionKey);
    Assertion::Check(!permissionKey.empty(), "AndroidExt.HasImageSharePermission permissionKey instance is null or empty");
    const int code = HasPermission(permissionKey);
    if (code != AndroidPlugin::PermissionOpen) return code == AndroidPlugin::PermissionGranted;
    const auto isGranted = std::make_shared<bool>(false);
    GrantPermission(permissionKey, [isGranted](int answer) { *isGranted = answer == AndroidPlugin::PermissionGranted; });
    return *isGranted;
}

void AndroidExt::TakePhoto(int width, int height, Text fileName, PathCallback callback)
{
    Assertion::Check(!fileName.empty(), "AndroidExt.TakePhoto fileName instance is null or empty");
    Assertion::Check(width > 0, "AndroidExt.TakePhoto width instance is less than 0");
    Assertion::Check(height > 0, "AndroidExt.TakePhoto height instance is less than 0");
    if (!ApplicationUtil::IsRuntimeAndroid()) return;
    const auto listener = std::make_shared<NativeInterfaceManager>();
    listener->onTakePhotoSucceeded = [takePhotoCallback = Once(std::move(callback))](Text path)
    {
        Assertion::Check(!path.empty(), "AndroidExt.takePhotoSucceededEvent url instance is null or empty");
        Log::Info("takePhotoSucceededEvent: " + path);
        takePhotoCallback(path);
    };
    listener->onTakePhotoCanceled = [] { Log::Info("takePhotoCanceledEvent: "); };
    Plugin().setListener(listener);
    Plugin().takePhoto(width, height, fileName);
}

void AndroidExt::SelectAlbum(int width, int height, Text fileName, PathCallback callback)
{
    Assertion::Check(!fileName.empty(), "AndroidExt.SelectAlbum fileName instance is null or empty");
    if (!ApplicationUtil::IsRuntimeAndroid()) return;
    const auto listener = std::make_shared<NativeInterfaceManager>();
    listener->onSelectAlbumSucceeded = [selectAlbumCallback = Once(std::move(callback))](Text path)
    {
        Log::Info("selectAlbumSucceededEvent: " + path);
        Assertion::Check(!path.empty(), "AndroidExt.selectAlbumSucceededEvent url instance is null or empty");
        selectAlbumCallback(path);
    };
    listener->onSelectAlbumCanceled = [] { Log::Info("selectAlbumCanceledEvent: "); };
    Plugin().setListener(listener);
    Plugin().selectAlbum(width, height, fileName);
}

void AndroidExt::GrantPermission(Text permission, PermissionCallback callback)
{
    Q7NLogger::Log("AndroidExt.GrantPermission : {}", permission);
    Assertion::Check(!permission.empty(), "AndroidExt.GrantPermission permission instance is null or empty");
    const auto listener = std::make_shared<NativeInterfaceManager>();
    listener->onPermissionGranted = [permissionGrantedCallback = Once(std::move(callback))](int granted)
    {
        Q7NLogger::Log("AndroidExt.PermissionRequestCallback : permissionGranted - {}", granted);
        permissionGrantedCallback(granted);
    };
    Plugin().setListener(listener);
    Plugin().grantPermission(permission);
}

int AndroidExt::HasPermission(Text permission)
{
    Q7NLogger::Log("AndroidExt.HasPermission: {}", permission);
    Assertion::Check(!permission.empty(), "AndroidExt.HasPermission permission instance is null or empty");
    return Plugin().HasPermission(permission);
}

bool AndroidExt::HasSystemFeature(Text feature)
{
    Assertion::Check(!feature.empty(), "AndroidExt.HasSystemFeature feature instance is null or empty");
    return Guard([&]
    {
        const bool has = AndroidSystem::Get().hasSystemFeature(feature);
        Log::Info(Format("AndroidExt.hasSystemFeature for {0} returned {1}", feature, has));
        return has;
    });
}

int AndroidExt::GetMediaVolume()
{
    return Guard([] { return Plugin().GetMediaVolume(); });
}

void AndroidExt::SetMediaVolume(int volume)
{
    Assertion::Check(volume >= 0, "AndroidExt.SetMediaVolume volume instance is less than 0");
    Guard([&] { Plugin().SetMediaVolume(volume); });
}

void AndroidExt::MakePlusOneButton(Text url, int annotation, int size, int x, int y)
{
    Assertion::Check(!url.empty(), "AndroidExt.MakePlusOneButton url instance is null or empty");
    if (ApplicationUtil::IsRuntimeAndroid()) Guard([&] { Plugin().makePlusOneButton(url, annotation, size, x, y); });
}

void AndroidExt::RemovePlusOneButton()
{
    if (ApplicationUtil::IsRuntimeAndroid()) Guard([] { Plugin().removePlusOneButton(); });
}

}
