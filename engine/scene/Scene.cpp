/*
 * Keeps the loaded scenes, the active one and a separate kept scene for nodes that outlive scene
 * changes. Load starts a coroutine that fetches a template, waits for permission, makes the new
 * scene active, unloads the former ones and fills the new one. Pause, Focus and Quit are passed on
 * to the working components of these scenes.
 */
#include "engine/scene/Scene.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/scene/Template.h"

namespace Engine
{

namespace
{

struct InPlay
{
    Ref<Scene> kept = New<Scene>("Kept"); // for nodes that outlive the changes
    std::vector<Ref<Scene>> scenes{New<Scene>("Empty")};
    Weak<Scene> active = scenes.front();
};

InPlay& Now()
{
    static InPlay inPlay;
    return inPlay;
}

}

Scene::Scene(std::string sceneName) : name(std::move(sceneName)), root(New<Node>(name))
{
    // Has to be set first: a node without a parent comes into play just by this flag.
    root->isSceneRoot = true;
    root->UpdateInPlay();
}

Scene::~Scene()
{
    if (root) root->DestroyNow();
}

Scene& Scenes::Active()
{
    InPlay& now = Now();
    // The active scene is held weakly; once it is gone, the newest one takes its place. Unload
    // refills an emptied list, so back() has something to give.
    if (!now.active) now.active = now.scenes.back();
    return *now.active;
}

void Scenes::SetActive(Scene& scene) { Now().active = &scene; }

const std::vector<Ref<Scene>>& Scenes::All() { return Now().scenes; }
Scene& Scenes::Kept() { return *Now().kept; }

Ref<Scene> Scenes::Find(std::string_view name)
{
    for (const Ref<Scene>& scene : All())
        if (scene->Name() == name) return scene;
    return nullptr;
}

Ref<Scene> Scenes::Create(std::string name)
{
    Ref<Scene> scene = New<Scene>(std::move(name));
    Now().scenes.push_back(scene);
    return scene;
}

void Scenes::Unload(Scene& scene)
{
    const Ref<Scene> held(&scene);
    // Off the list before its nodes end, so callbacks that look through the scenes no longer find
    // it.
    std::erase_if(Now().scenes, [&](const Ref<Scene>& one) { return one.Get() == &scene; });
    if (Now().scenes.empty()) Create("Empty");
    scene.Root().DestroyNow();
    Unloaded(scene);
}

Ref<SceneLoad> Scenes::Load(std::string name, bool additive)
{
    Ref<SceneLoad> load = New<SceneLoad>();
    Run(load, std::move(name), additive).Start();
    return load;
}

Task<> Scenes::Run(Ref<SceneLoad> load, std::string name, bool additive)
{
    const Task<Ref<Scene>> done = load->done.Wait(); // so that a result is there for whoever asks later
    // Runs however the coroutine ends, also by an exception or when it is dropped, so that nobody
    // waits for a scene that will not come.
    const std::unique_ptr<SceneLoad, void (*)(SceneLoad*)> endsTheWaits(load.Get(), [](SceneLoad* ended) { ended->done.GiveUp(); });
    co_await Frame.Next();
    const Ref<Template> content = Template::Named(name);
    load->progress = 0.9f;
    // Waits at least one frame at progress 0.9, even if the change is already allowed.
    do co_await Frame.Next();
    while (!load->isAllowed);
    if (!content) Log::Warning(fmt::format("there is no scene {}", name));

    // A copy taken before Create, so the new scene is not among those to unload.
    const std::vector<Ref<Scene>> former = additive ? std::vector<Ref<Scene>>() : All();
    const Ref<Scene> scene = Create(name);
    // Active before the old scenes go, so nodes created by their last callbacks without a parent
    // land in the new scene.
    SetActive(*scene);
    for (const Ref<Scene>& old : former) Unload(*old);
    if (content) content->Make(scene->Root());
    load->progress = 1;
    Loaded(*scene);
    load->done.Set(scene);
}

void Scenes::Clear()
{
    // Walks a copy, as Unload changes the list. Unloading the last scene leaves a fresh "Empty"
    // one.
    for (const Ref<Scene>& scene : std::vector(All())) Unload(*scene);
    for (const Ref<Node>& node : std::vector(Now().kept->Root().Children())) node->DestroyNow();
    // Callbacks above may have queued more, and no later frame need come to remove it.
    RemoveWhatLeft();
}

void Scenes::Keep(Node& node) { node.SetParent(Now().kept->Root()); }

template <class Visit> void Scenes::ForEachComponent(Visit&& visit)
{
    std::vector<Ref<Scene>> scenes = All();
    scenes.push_back(Now().kept);
    for (const Ref<Scene>& scene : scenes)
        for (Component* component : scene->Root().GetAllBelow<Component>())
            if (const Ref<Component> held(component); held->isWorking) Guard([&] { visit(*held); });
}

void Scenes::Pause(bool isPaused)
{
    ForEachComponent([&](Component& component) { component.OnPause(isPaused); });
    Paused(isPaused);
    Program::EndTransaction();
}
void Scenes::Focus(bool hasFocus)
{
    ForEachComponent([&](Component& component) { component.OnFocus(hasFocus); });
}
void Scenes::Quit()
{
    ForEachComponent([](Component& component) { component.OnQuit(); });
    Program::EndTransaction();
}

}
