#pragma once

#include "engine/device/AndroidBridge.h"

#include <functional>

namespace Vorteq
{

/// The listener of one request to the Android plugin. It calls those callbacks that are set, and lets no failure reach the plugin.
class NativeInterfaceManager final : public Engine::NativeInterfaceListener
{
public:
    std::function<void(const std::string&)> onAlertButtonClicked, onTakePhotoSucceeded, onSelectAlbumSucceeded;
    std::function<void()> onAlertButtonCanceled, onTakePhotoCanceled, onSelectAlbumCanceled;
    std::function<void(bool)> onShareClosed;
    std::function<void(int)> onPermissionGranted;

    void alertButtonClicked(const std::string& positiveButton) override;
    void alertButtonCanceled() override;
    void showShareClosed(bool isCanceled) override;
    void takePhotoSucceeded(const std::string& filePath) override;
    void takePhotoCanceled() override;
    void selectAlbumSucceeded(const std::string& filePath) override;
    void selectAlbumCanceled() override;
    void OnPermissionGranted(int granted) override;
};

}
