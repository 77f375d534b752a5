#pragma once

#include "platform/core/native/NativeInterfaceBase.h"

namespace Vorteq
{

/// Every request to the device's operating system. Nothing here throws: a failure is logged and answers false, the empty text,
/// (0, 0), -999999999 or -1e9. Whatever sends the player out of the app sets a recover point first.
class NativeInterface
{
    using Base = Native::NativeInterfaceBase;
    using Text = Base::Text;

public:
    // ---- facts

    static bool IsMusicPlaying(); // another app's
    static std::string GetCurrentLocaleID(); // the country, else the language; it stays for the run
    static std::string GetBundleVersion();
    static int GetBundleVersionCode();
    static int GetAndroidAPILevel();
    static std::string GetBundleIdentifier();
    static std::string VendorIdentifier();
    static Engine::Vector2 GetContentSize();
    static Engine::Vector2 GetDeviceSize();
    static bool IsCloudAvailable();
    static bool HasCamera();
    static float GetUsedMemoryByMegabytes();
    static float GetRSSMemoryByMegabytes();
    static float GetTotalMemoryByMegabytes();
    static float GetAvailableMemoryByMegabytes();
    static bool IsTablet(); // six inches or more
    static float ScreenDPI(); // measured once
    static float GetScreenDPI();
    static std::string GetWebViewVersion();
    static void SetPreferredMinViewSize(float width, float height);

    // ---- other apps

    static bool CanOpenURL(Text url);
    static void OpenURL(Text url);
    static void OpenStore(Text appid);
    static void OpenReviewPage(Text appid);
    static void ShowWebPage(Text url);

    /// The callback hears whether the player cancelled.
    static void ShowShare(Text title, Text message);
    static void ShowShare(Text title, Text message, Base::BoolCallback callback);
    static void ShowShare(Text title, Text message, const Engine::Picture& texture, Base::BoolCallback callback);

    /// The callback hears the picture's path, and nothing when the player cancels.
    static void TakePhoto(int width, int height, Text fileName, Base::PathCallback callback);
    static void SelectAlbum(int width, int height, Text fileName, Base::PathCallback callback);
    static void ChoosePhotoAlbum(Base::PictureCallback callback);

    // ---- dialogs, one after the other. The callback hears whether the positive button was pressed

    static void SystemAlert(Text title, Text message, Text positiveButton, Text negativeButton, Base::BoolCallback callback);
    static void ShowAlert(Text title, Text message, Text positiveButton, Base::BoolCallback callback);
    static void ShowAlert(Text title, Text message, Text positiveButton, Text negativeButton, Base::BoolCallback callback);
    /// Each of the link texts is a part of the message, and leads to the address of its index.
    static void ShowAlertWithLinks(Text title, Text message, Text positiveButton, Base::Texts linkTexts, Base::Texts urls,
                                   Base::BoolCallback callback);

    /// 2 is granted, 1 may be asked for.
    static void GrantPermission(Text permission, Base::PermissionCallback callback);
    static int HasPermission(Text permission);

private:
    static std::string StaticAdvertiserIdentifier();
    static std::string AdvertiserIdentifier();
};

}
