/*
 * Keeps one entry for each interface that is reached through Service<...>::Get. Entries come in
 * while static members are initialised. The function pointers in them let Verify and RemoveAll
 * work through the list without knowing the interface types.
 */
#include "engine/device/Service.h"

#include "engine/core/Log.h"

#include <boost/core/demangle.hpp>

namespace Engine
{

namespace
{

struct ServiceEntry
{
    const std::type_info* interface;
    bool (*isInstalled)();
    void (*remove)();
};

// Built at its first use, because Enter runs during static initialisation, when a plain global
// here might not exist yet.
std::vector<ServiceEntry>& ServiceEntries()
{
    static std::vector<ServiceEntry> entries;
    return entries;
}

std::string NobodyInstalled(const std::type_info& interface) { return "nobody has installed " + boost::core::demangle(interface.name()); }

}

bool Services::Verify()
{
    bool areAllThere = true;
    for (const ServiceEntry& entry : ServiceEntries())
    {
        if (entry.isInstalled()) continue;
        Log::Error(NobodyInstalled(*entry.interface));
        areAllThere = false;
    }
    return areAllThere;
}

void Services::RemoveAll()
{
    for (const ServiceEntry& entry : ServiceEntries()) entry.remove();
}

bool Services::Enter(const std::type_info& interface, bool (*isInstalled)(), void (*remove)())
{
    ServiceEntries().push_back({&interface, isInstalled, remove});
    return true;
}

void Services::ThrowMissing(const std::type_info& interface) { throw std::logic_error(NobodyInstalled(interface)); }

}
