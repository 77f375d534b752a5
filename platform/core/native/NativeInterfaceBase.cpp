/*
 * Fills in the base answers that need more than a constant. Version, identifier, dpi and web pages
 * are passed on to Phone, while the dialogs write a log line in place of a window.
 */
#include "platform/core/native/NativeInterfaceBase.h"

#include "engine/core/Log.h"
#include "engine/device/Phone.h"
#include "platform/core/Platform.h"

namespace Vorteq::Native
{

using namespace Engine;

std::string NativeInterfaceBase::GetBundleVersion() { return Phone::Get().AppVersion(); }
std::string NativeInterfaceBase::GetBundleIdentifier() { return Phone::Get().AppIdentifier(); }
float NativeInterfaceBase::GetScreenDPI() { return Phone::Get().ScreenDpi(); }
void NativeInterfaceBase::ShowWebPage(Text url) { Phone::Get().OpenURL(url); }

// The callback is dropped without a call, so nothing that must happen may hang on its answer here.
void NativeInterfaceBase::SystemAlert(Text title, Text, Text, Text, BoolCallback)
{
    Log::Info("SystemAlert " + title + " Fail : Not Impl.");
}

void NativeInterfaceBase::ShowAlertWithLinks(Text title, Text, Text, Texts, Texts, BoolCallback)
{
    Log::Info("SystemAlertWithLinks " + title + " Fail : Not Impl.");
}

// Unlike the dialogs, this answers at once, with null for "no picture".
void NativeInterfaceBase::ChoosePhotoAlbum(PictureCallback callback)
{
    Log::Info("ChoosePhotoAlbum is not implemented here");
    Platform::SafeCallback(callback, nullptr);
}

}
