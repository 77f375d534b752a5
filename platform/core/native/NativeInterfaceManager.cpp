/*
 * Turns the plugin's events into calls of the callbacks stored in this object. Whoever makes a
 * request fills the slots that belong to it beforehand; an event whose slot is empty passes
 * without effect. Success and cancellation arrive through separate methods, except for sharing,
 * where one flag tells them apart.
 */
#include "platform/core/native/NativeInterfaceManager.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Platform.h"

namespace Vorteq
{

using Q7NPlatform::Diagnostics::Assertion;

// Passes on the text of the button, not a yes or no. A caller that owes its own callback a bool
// has to derive it in the function it stores here.
void NativeInterfaceManager::alertButtonClicked(const std::string& positiveButton)
{
    Assertion::Check(!positiveButton.empty(), "NativeInterfaceManager.alertButtongClicked positiveButton instance is null or empty");
    Platform::SafeCallback(onAlertButtonClicked, positiveButton);
}

void NativeInterfaceManager::takePhotoSucceeded(const std::string& filePath)
{
    Assertion::Check(!filePath.empty(), "NativeInterfaceManager.takePhotoSucceeded filepath instance is null or empty");
    Platform::SafeCallback(onTakePhotoSucceeded, filePath);
}

void NativeInterfaceManager::selectAlbumSucceeded(const std::string& filePath)
{
    Assertion::Check(!filePath.empty(), "NativeInterfaceManager.selectAlbumSucceeded filepath instance is null or empty");
    Platform::SafeCallback(onSelectAlbumSucceeded, filePath);
}

void NativeInterfaceManager::alertButtonCanceled() { Platform::SafeCallback(onAlertButtonCanceled); }
void NativeInterfaceManager::showShareClosed(bool isCanceled) { Platform::SafeCallback(onShareClosed, isCanceled); }
void NativeInterfaceManager::takePhotoCanceled() { Platform::SafeCallback(onTakePhotoCanceled); }
void NativeInterfaceManager::selectAlbumCanceled() { Platform::SafeCallback(onSelectAlbumCanceled); }
// The number goes on unchanged. It is a state and not a truth value: a test for non-zero would
// take 1 for granted.
void NativeInterfaceManager::OnPermissionGranted(int granted) { Platform::SafeCallback(onPermissionGranted, granted); }

}
