/*
 * Builds windows from templates and keeps the enabled roots in one shared list, newest last. A
 * root holds an escape lock and a screen lock from OnEnabled to OnDisabled. Only the last root in
 * the list acts on the back key.
 */
#include "platform/consent/ModalRoot.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

REGISTER(ModalRoot)

Ref<Node> ModalRoot::Make(std::string_view path, std::string_view asker, Ptr<Node> parent)
{
    const Ref<Template> resource = Template::Named(path);
    Assertion::Check(bool(resource), fmt::format("{} resource is null", asker));
    return resource->Make(parent ? *parent : Scenes::Kept().Root());
}

void ModalRoot::Remove()
{
    if (HasNode()) GetNode().DestroyNow();
}

void ModalRoot::OnEnabled()
{
    open.push_back(this);
    escapeLock.emplace();
    screenLock.emplace();
    PopupUtility::UpdateUIWithOrientation(*this, Orientation());
}

void ModalRoot::OnDisabled()
{
    std::erase(open, this);
    escapeLock.reset();
    screenLock.reset();
}

void ModalRoot::OnUpdate()
{
    // The frame number is shared by all roots. If the newest closes on this key, the one below
    // becomes the last in the list within the same frame, and would otherwise take the same press.
    if (open.back() != this || !Input::WentUp(Key::Escape) || std::exchange(lastBackKeyFrame, Frame.Count) == Frame.Count) return;
    Ref<ModalRoot>(this)->OnBackKey();
}

}
