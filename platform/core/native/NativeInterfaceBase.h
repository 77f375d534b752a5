/*
 * Gives each request to the operating system a default, so that a platform's class overrides just
 * what it can do and the rest still answers. Questions return fixed values or ask Phone, and most
 * operations do nothing. NativeInterface takes its callback and text types from here, so a change
 * to them reaches its callers too.
 */
#pragma once

#include "engine/drawing/Picture.h"

#include <functional>

namespace Vorteq::Native
{

/// What the app asks of the operating system, with the answers of one that can do nothing. Operations may throw:
/// NativeInterface, through which they are reached, catches it.
class NativeInterfaceBase
{
public:
    using Text = const std::string&;
    using Texts = const std::vector<std::string>&;
    using BoolCallback = std::function<void(bool)>;
    using PathCallback = std::function<void(const std::string&)>;
    using PictureCallback = std::function<void(const Engine::Picture*)>;
    using PermissionCallback = std::function<void(int)>;

    // Stands for a missing vendor or advertiser id. It is a text of five letters, so a test for an
    // empty string does not find it.
    static constexpr const char* NoIdentifier = "empty";
    // A float holds 1e9 exactly, so comparing with == is reliable. All four memory questions give
    // it by default: total less used is then 0, which is no measurement.
    static constexpr float UnknownMemory = 1e9f;

    // Virtual, so that a platform's object can be deleted through a pointer to this class.
    virtual ~NativeInterfaceBase() = default;

    virtual bool IsMusicPlaying() { return false; }
    virtual std::string GetCurrentLocaleID() { return "KR"; }
    virtual std::string GetBundleVersion();
    virtual int GetBundleVersionCode() { return 0; }
    virtual int GetAndroidAPILevel() { return 0; }
    virtual std::string GetBundleIdentifier();
    virtual std::string VendorIdentifier() { return NoIdentifier; }
    virtual std::string AdvertiserIdentifier() { return NoIdentifier; }
    virtual Engine::Vector2 GetContentSize() { return {}; }
    virtual Engine::Vector2 GetDeviceSize() { return {}; }
    // Says yes although the default OpenURL does nothing, so true is no promise that a page
    // appears.
    virtual bool CanOpenURL(Text url) { return true; }
    virtual void OpenURL(Text url) {}
    virtual void OpenStore(Text appid) {}
    virtual void OpenReviewPage(Text appid) {}
    virtual bool IsCloudAvailable() { return false; }
    virtual bool SaveUserDataToCloud() { return false; }
    virtual bool LoadUserDataFromCloud() { return false; }
    // The texts are references to the caller's strings. An override that answers later must copy
    // what it still needs by then.
    virtual void SystemAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback);
    virtual void ShowAlertWithLinks(Text title, Text message, Text positiveButton, Texts linkTexts, Texts urls, BoolCallback callback);
    virtual void ShowWebPage(Text url);
    // The callback must be ready for a null picture, which is what the default hands it.
    virtual void ChoosePhotoAlbum(PictureCallback callback);
    virtual bool HasCamera() { return true; }
    virtual void ShowShare(Text title, Text message) {}
    // An override of one ShowShare hides the other two when called through the derived type;
    // through this base all three stay reachable.
    virtual void ShowShare(Text title, Text message, BoolCallback callback) {}
    virtual void ShowShare(Text title, Text message, const Engine::Picture& texture, BoolCallback callback) {}
    virtual void TakePhoto(int width, int height, Text fileName, PathCallback callback) {}
    virtual void GrantPermission(Text permission, PermissionCallback callback) {}
    // 0 is neither of the two values NativeInterface names, 2 for granted and 1 for may be asked
    // for.
    virtual int HasPermission(Text permission) { return 0; }
    virtual void SelectAlbum(int width, int height, Text fileName, PathCallback callback) {}
    virtual void ShowAlert(Text title, Text message, Text positiveButton, Text negativeButton, BoolCallback callback) {}
    virtual float GetUsedMemoryByMegabytes() { return UnknownMemory; }
    virtual float GetRSSMemoryByMegabytes() { return UnknownMemory; }
    virtual float GetTotalMemoryByMegabytes() { return UnknownMemory; }
    virtual float GetAvailableMemoryByMegabytes() { return UnknownMemory; }
    virtual float GetScreenDPI();
    virtual std::string GetWebViewVersion() { return "Unknown"; }
    virtual void SetPreferredMinViewSize(float width, float height) {}

protected:
    NativeInterfaceBase() = default;
};

/// For every build but Android's.
class DummyExt final : public NativeInterfaceBase
{};

}
