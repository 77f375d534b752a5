#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"
#include "ui_framework/ScreenHandler.h"

#include <map>

namespace Q7NModule::Thimbrel
{

/// A full-screen view of a scene that is shown and closed by the name of its node, without stack, transition or lock.
class OverlayHandler : public Engine::Component, public IHandler
{
    DESCRIBE(OverlayHandler, Component)
};

class OverlayManager
{
public:
    // These throw std::out_of_range for a name that nobody has registered.
    static void Show(const std::string& name, const std::any& param = {});
    static void Close(const std::string& name);
    static bool IsActive(const std::string& name);

    static void Add(const std::string& name, OverlayHandler& overlay); // throws std::invalid_argument when the name is taken
    static void Remove(const std::string& name) { overlays.erase(name); }

private:
    [[clang::no_destroy]] static inline std::map<std::string, Engine::Weak<OverlayHandler>> overlays;
};

/// On the node that holds a scene's overlays: hides and registers them. The popups of the scene before it are closed.
class OverlayParent : public Engine::Component
{
    DESCRIBE(OverlayParent, Component)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> overlays;
};

}
