#pragma once

#include <memory>
#include <typeinfo>

namespace Engine
{

/// All interfaces to the device and to outside services that some code reaches through Service.
class Services
{
public:
    /// Logs an error for each that nobody has installed, and says whether all are there.
    static bool Verify();
    static void RemoveAll();

private:
    template <class Interface> friend class Service;
    static bool Enter(const std::type_info& interface, bool (*isInstalled)(), void (*remove)());
    [[noreturn]] static void ThrowMissing(const std::type_info& interface);
};

/// The way to whoever answers an interface of engine/device or engine/sdk. Main thread only.
///     Service<Browser>::Get().Open(address);
///     Service<Browser>::Install(std::make_shared<PhoneBrowser>());
template <class Interface> class Service
{
public:
    /// Throws std::logic_error when nobody has installed one.
    static Interface& Get()
    {
        if (!isEntered || !installed) Services::ThrowMissing(typeid(Interface));
        return *installed;
    }
    static bool IsInstalled() { return installed != nullptr; }

    /// Takes the place of the one before.
    static void Install(std::shared_ptr<Interface> service) { installed = std::move(service); }

private:
    static inline std::shared_ptr<Interface> installed;
    static inline const bool isEntered = Services::Enter(typeid(Interface), IsInstalled, [] { Install(nullptr); });
};

}
