#pragma once

#include "engine/core/Describe.h"
#include "engine/device/Service.h"

#include <string>

namespace Engine
{

NAMED_ENUM(RuntimePlatform, Android, IPhonePlayer, OSXPlayer, LinuxPlayer, WindowsPlayer, WSAPlayerX86, WSAPlayerX64, WSAPlayerARM)

enum class NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };

/// What every system tells an app of itself and of the device.
class Phone
{
public:
    static Phone& Get() { return Service<Phone>::Get(); }
    virtual ~Phone() = default;

    virtual std::string AppIdentifier() = 0; // "com.company.game"
    virtual std::string AppVersion() = 0; // YY.MMDD.NN
    virtual std::string ProductName() = 0;

    virtual RuntimePlatform Runtime() = 0;
    virtual std::string OperatingSystem() = 0;
    virtual std::string DeviceModel() = 0;
    virtual std::string DeviceUniqueIdentifier() = 0; // stays when the game is installed anew
    virtual int SystemMemory() = 0; // megabytes
    virtual float ScreenDpi() = 0;

    virtual std::string Country() = 0; // "DE"; may be empty
    virtual std::string Language() = 0; // "de"

    /// Whether there is a network, which says nothing of whether a server answers.
    virtual NetworkReachability InternetReachability() = 0;

    /// Hands the address to another app. The game loses the focus and is paused until the player comes back.
    virtual void OpenURL(const std::string& url) = 0;
};

}
