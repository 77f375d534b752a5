#pragma once

#include "engine/device/AndroidBridge.h"
#include "platform/core/native/NativeInterfaceBase.h"

namespace Vorteq::Native
{

/// The operating system of the Android build, reached through the app's plugin.
class AndroidExt final : public NativeInterfaceBase
{
public:
    std::string GetCurrentLocaleID() override;
    int GetBundleVersionCode() override { return Plugin().GetBundleVersionCode(); }
    int GetAndroidAPILevel() override { return Engine::AndroidSystem::Get().SdkInt(); }
    std::string VendorIdentifier() override; // the device's id, hashed
    Engine::Vector2 GetContentSize() override;
    Engine::Vector2 GetDeviceSize() override;
    bool CanOpenURL(Text url) override;
    void OpenURL(Text url) override;
    void OpenStore(Text appid) override;
    void OpenReviewPage(Text appid) override;
    void SystemAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback) override;
    void ShowAlertWithLinks(Text title, Text message, Text positiveButton, Texts linkTexts, Texts urls, BoolCallback callback) override;
    void ShowWebPage(Text url) override;
    void ChoosePhotoAlbum(PictureCallback callback) override;
    bool HasCamera() override;
    void ShowShare(Text title, Text message) override;
    void ShowShare(Text title, Text message, BoolCallback callback) override;
    /// Shares the text alone until the player has allowed the app to write files. With the picture nobody is called back.
    void ShowShare(Text title, Text message, const Engine::Picture& texture, BoolCallback callback) override;
    void TakePhoto(int width, int height, Text fileName, PathCallback callback) override;
    void GrantPermission(Text permission, PermissionCallback callback) override;
    int HasPermission(Text permission) override;
    void SelectAlbum(int width, int height, Text fileName, PathCallback callback) override;
    void ShowAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback) override;
    float GetUsedMemoryByMegabytes() override { return float(Plugin().getPSS()); }
    float GetRSSMemoryByMegabytes() override { return float(Plugin().getRSS()); }
    float GetTotalMemoryByMegabytes() override { return float(Plugin().getTotalMemoryByMegabytes()); }
    float GetAvailableMemoryByMegabytes() override { return float(Plugin().getAvailableMemoryByMegabytes()); }
    std::string GetWebViewVersion() override { return Plugin().GetWebViewVersion(); }

    // These are not reached through NativeInterface, and catch their own failures.

    static std::string StoreAdvertiserIdentifier(); // "empty", with a warning, when the store has none
    static bool HasSystemFeature(Text feature);
    static int GetMediaVolume();
    static void SetMediaVolume(int volume);
    static void MakePlusOneButton(Text url, int annotation, int size, int x, int y);
    static void RemovePlusOneButton();

    /// As the store's services give it. Throws, saying what is missing.
    static std::string ReadAdvertisingId();

private:
    static Engine::AndroidPlugin& Plugin() { return Engine::AndroidPlugin::Get(); }
    static std::string StaticAdvertiserIdentifier();
    static bool IsValidAdvertisingId(std::string_view advertisingID);
    bool HasImageSharePermission(Text permissionKey);

    std::string locale;
};

}
