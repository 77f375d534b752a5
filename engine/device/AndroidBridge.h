#pragma once

#include "engine/device/Service.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{

/// Hears how one request to the app's plugin ended.
class NativeInterfaceListener
{
public:
    static constexpr const char* JavaInterface = "com.vorteq.darururir.NativeInterfaceListener";

    virtual ~NativeInterfaceListener() = default;
    virtual void alertButtonClicked(const std::string& positiveButton) = 0; // the label of whichever button it was
    virtual void alertButtonCanceled() = 0;
    virtual void showShareClosed(bool isCanceled) = 0;
    virtual void takePhotoSucceeded(const std::string& filePath) = 0;
    virtual void takePhotoCanceled() = 0;
    virtual void selectAlbumSucceeded(const std::string& filePath) = 0;
    virtual void selectAlbumCanceled() = 0;
    virtual void OnPermissionGranted(int granted) = 0;
};

class MemoryListener
{
public:
    static constexpr const char* JavaInterface = "com.vorteq.darururir.MemoryListener";

    virtual ~MemoryListener() = default;
    virtual void onTrimMemory(int level, const std::string& pss) = 0;
};

/// The app's own Java code, by the names that it has there. Any call may throw.
class AndroidPlugin
{
public:
    static constexpr const char *JavaClass = "com.vorteq.darururir.darururir", *WebViewCheckerClass = "com.vorteq.darururir.WebViewChecker";
    static constexpr int PermissionOpen = 1, PermissionGranted = 2;

    static AndroidPlugin& Get() { return Service<AndroidPlugin>::Get(); }
    virtual ~AndroidPlugin() = default;

    /// The next request takes the listener with it and answers it later, whatever is asked in between. Alerts wait for their turn.
    virtual void setListener(std::shared_ptr<NativeInterfaceListener> listener) = 0;
    virtual void showAlert(const std::string& title, const std::string& message, const std::string& positiveButton,
                           const std::string& negativeButton) = 0;
    virtual void showAlertWithLinks(const std::string& title, const std::string& message, const std::vector<std::string>& linkTexts,
                                    const std::vector<std::string>& urls, const std::string& positiveButton) = 0;
    virtual void showShare(const std::string& title, const std::string& message) = 0;
    virtual void takePhoto(int width, int height, const std::string& fileName) = 0;
    virtual void selectAlbum(int width, int height, const std::string& fileName) = 0;
    virtual void grantPermission(const std::string& permission) = 0;
    virtual int HasPermission(const std::string& permission) = 0;

    virtual bool init() = 0; // false when its check of itself fails
    virtual bool CanOpenURL(const std::string& url) = 0;
    virtual void OpenURL(const std::string& url) = 0;
    virtual void OpenStore(const std::string& appid) = 0;

    struct Point
    {
        int x = 0, y = 0;
    };
    virtual Point GetDeviceSize() = 0;
    virtual int GetBundleVersionCode() = 0;
    virtual std::string GetWebViewVersion() = 0;

    // in megabytes
    virtual int64_t getPSS() = 0;
    virtual int64_t getRSS() = 0;
    virtual int64_t getTotalMemoryByMegabytes() = 0;
    virtual int64_t getAvailableMemoryByMegabytes() = 0;
    virtual void SetListener(std::shared_ptr<MemoryListener> listener) = 0;

    virtual int GetMediaVolume() = 0;
    virtual void SetMediaVolume(int volume) = 0;
    virtual void makePlusOneButton(const std::string& url, int annotation, int size, int x, int y) = 0;
    virtual void removePlusOneButton() = 0;
};

/// What the app asks of Android itself. Any call may throw.
class AndroidSystem
{
public:
    static AndroidSystem& Get() { return Service<AndroidSystem>::Get(); }
    virtual ~AndroidSystem() = default;

    struct DisplayMetrics
    {
        int widthPixels = 0, heightPixels = 0;
        float xdpi = 0, ydpi = 0;
    };
    virtual DisplayMetrics getMetrics() = 0;
    virtual AndroidPlugin::Point RootViewSize() = 0;
    virtual int SdkInt() = 0;
    virtual int getNumberOfCameras() = 0;
    virtual bool hasSystemFeature(const std::string& feature) = 0;

    /// Of the store's services; nothing when they have none to give.
    virtual std::optional<std::string> getAdvertisingIdInfo() = 0;
    virtual std::string SecureSetting(const std::string& name) = 0;

    /// The action and the extras go by the names of their constants: "ACTION_SEND", "EXTRA_TEXT".
    struct Intent
    {
        std::string action, type;
        std::map<std::string, std::string> extras;
    };
    virtual void startActivity(const Intent& intent) = 0;
    virtual void moveTaskToBack(bool nonRoot) = 0;
};

}
