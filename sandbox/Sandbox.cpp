/*
 * Keeps the list of parts that enter themselves during static initialization, installs them in
 * order, and removes them in reverse before the services go, so that a part being removed can
 * still use them.
 */
#include "sandbox/Sandbox.h"

#include "engine/device/Service.h"

namespace Sandbox
{

namespace
{

struct PartEntry
{
    void (*install)();
    void (*remove)();
    int order;
};

std::vector<PartEntry>& Parts()
{
    static std::vector<PartEntry> parts;
    return parts;
}

bool isInstalled = false;

}

Part::Part(void (*install)(), void (*remove)(), int order)
{
    // Goes behind those of equal order, so the list stays sorted without a later sort; a part that
    // needs another needs a higher order.
    Parts().insert(std::ranges::upper_bound(Parts(), order, {}, &PartEntry::order), {install, remove, order});
}

void Install()
{
    // Makes a second Install start afresh; without an earlier one it does nothing.
    Remove();
    isInstalled = true;
    for (const PartEntry& part : Parts()) Engine::Guard(part.install);
    Engine::Services::Verify();
}

void Remove()
{
    if (!std::exchange(isInstalled, false)) return;
    for (size_t i = Parts().size(); i-- > 0;)
        if (Parts()[i].remove) Engine::Guard(Parts()[i].remove);
    Engine::Services::RemoveAll();
}

}
