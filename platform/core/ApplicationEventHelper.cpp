/*
 * Passes the engine's focus, pause, quit and late-update callbacks on to listeners that are no
 * components. AtStart runs Initialize before the first scene; it puts an ApplicationEventComponent
 * on a kept node, and that component walks the two file-level lists which the Add and Remove
 * methods change. Each walk goes over a copy and calls each listener inside Guard.
 */
#include "platform/core/ApplicationEventHelper.h"

#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/Q7NLogger.h"

#include <boost/container/small_vector.hpp>

namespace Q7NPlatform::Base
{

using namespace Engine;
using Diagnostics::Q7NLogger;

namespace
{

// Not destroyed at exit, so no listener still held here is released while other statics are being
// torn down.
[[clang::no_destroy]] std::vector<Ref<IApplicationEventListener>> listeners;
[[clang::no_destroy]] std::vector<Ref<IOnGUIListener>> guiListeners;

template <class Listener> void AddOnce(std::vector<Ref<Listener>>& list, Listener& listener)
{
    // The lists hold Refs to Objects, so a listener of another kind is refused with an exception
    // instead of being stored.
    if (!ObjectOf(&listener)) throw std::logic_error(FullName(typeid(listener)) + " is no Object");
    if (std::ranges::find(list, &listener, &Ref<Listener>::Get) == list.end()) list.emplace_back(&listener);
}

class ApplicationEventComponent final : public Component
{
    void OnCreated() override
    {
        Q7NLogger::Log("-------- ApplicationEventComponent :: Awake !! :: InstanceId : {0}", fmt::ptr(&GetNode()));
    }
    void OnFocus(bool focused) override { Dispatch("OnApplicationFocus", &IApplicationEventListener::OnApplicationFocus, focused); }
    void OnPause(bool paused) override { Dispatch("OnApplicationPause", &IApplicationEventListener::OnApplicationPause, paused); }
    void OnQuit() override { Dispatch("OnApplicationQuit", &IApplicationEventListener::OnApplicationQuit); }

    void OnLateUpdate() override
    {
        // The copy keeps its listeners alive and the walk valid if OnGUI adds or removes some. Up
        // to 8 fit inside the vector itself, which spares a heap allocation in each frame; more
        // still work.
        const boost::container::small_vector<Ref<IOnGUIListener>, 8> present(guiListeners.begin(), guiListeners.end());
        for (const Ref<IOnGUIListener>& listener : present) Guard([&] { listener->OnGUI(); });
    }

    static std::vector<Ref<IApplicationEventListener>> GetSortedlisteners()
    {
        std::vector<Ref<IApplicationEventListener>> sorted = listeners;
        // Stable, so listeners of equal order hear in the order they were added: A with 0, B with
        // -5 and C with 0 are called B, A, C.
        std::ranges::stable_sort(sorted, {}, [](const auto& listener) { return listener->callbackOrder(); });
        return sorted;
    }

    static void Dispatch(std::string_view event, auto operation, auto... arguments)
    {
        Q7NLogger::Log("-------- ApplicationEventComponent :: {} :: Start", event);
        for (const Ref<IApplicationEventListener>& kept : GetSortedlisteners())
        {
            IApplicationEventListener& listener = *kept;
            Q7NLogger::Log("-------- ApplicationEventComponent :: {} :: in Loop :: event : {}", event, FullName(typeid(listener)));
            Guard([&] { (listener.*operation)(arguments...); });
        }
        Q7NLogger::Log("-------- ApplicationEventComponent :: {} :: End", event);
    }
};

const AtStart listensToTheApplication(StartStage::BeforeFirstScene, ApplicationEventHelper::Initialize);

}

void ApplicationEventHelper::AddListener(IApplicationEventListener& listener) { AddOnce(listeners, listener); }

void ApplicationEventHelper::RemoveListener(IApplicationEventListener& listener)
{
    std::erase_if(listeners, [&](const auto& kept) { return kept.Get() == &listener; });
}

void ApplicationEventHelper::AddGuiListener(IOnGUIListener& listener) { AddOnce(guiListeners, listener); }

void ApplicationEventHelper::RemoveGuiListener(IOnGUIListener& listener)
{
    std::erase_if(guiListeners, [&](const auto& kept) { return kept.Get() == &listener; });
}

// Meant to run once: a second host would make each listener hear each event twice.
void ApplicationEventHelper::Initialize()
{
    Q7NLogger::Log("-------- ApplicationEventHelper :: Initialize :: create ApplicationEventComponent");
    const Ref<Node> host = Node::Create("Q7NPlatformBaseApplicationEventHelper");
    host->Add<ApplicationEventComponent>();
    Scenes::Keep(*host);
}

}
