#pragma once

#include "engine/scene/Node.h"
#include "platform/consent/ConsentModule.h"
#include "platform/consent/ScreenOrientation.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Q7NModule::VQConsent
{

/// The ground of the module's windows, outside the game's popups (template ModalRoot). While it is there the screen is locked; it stands
/// above that lock, outlives a change of scenes, and takes the back key while it is the newest.
class ModalRoot : public Engine::Component
{
    DESCRIBE(ModalRoot, Engine::Component)

public:
    /// Goes at once, with its windows and its lock.
    void Remove();

    std::shared_ptr<IScreenOrientationProvider> screenOrientationProvider = std::make_shared<ScreenOrientationProvider>();

protected:
    /// A missing template is reported under the asker's name, and throws.
    template <class T> static Engine::Ref<T> MakeRoot(std::string_view path, std::string_view asker)
    {
        return Engine::Ref<T>(&*Engine::Ptr<T>(Make(path, asker, nullptr)->template Get<T>()));
    }
    template <class T> T& MakeWindow(std::string_view path, std::string_view asker)
    {
        return *Engine::Ptr<T>(Make(path, asker, &GetNode())->template Get<T>());
    }
    ScreenOrientation Orientation() const { return screenOrientationProvider->GetOrientation(); }

    virtual void OnBackKey() {}
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    static Engine::Ref<Engine::Node> Make(std::string_view path, std::string_view asker, Engine::Ptr<Engine::Node> parent);

    static inline std::vector<const ModalRoot*> open;
    static inline long lastBackKeyFrame = -1;
    std::optional<Core::EscapeLock> escapeLock;
    std::optional<Core::ScreenLock> screenLock;
};

}
