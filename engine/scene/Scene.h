#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Node.h"

namespace Engine
{

/// A tree of nodes in play.
class Scene final : public Object
{
public:
    explicit Scene(std::string name);
    ~Scene() override;
    const std::string& Name() const { return name; }
    Node& Root() const { return *root; }

private:
    std::string name;
    Ref<Node> root;
};

/// The running load of a scene. Progress goes from 0 to 0.9; then it waits until it may come into play.
class SceneLoad final : public Object
{
public:
    float Progress() const { return progress; }
    void SetActivationAllowed(bool value) { isAllowed = value; }
    Task<Ref<Scene>> WhenLoaded() { return done.Wait(); }

private:
    friend class Scenes;
    float progress = 0;
    bool isAllowed = true;
    Completion<Ref<Scene>> done{*this};
};

/// All scenes in play. The program starts with an empty one.
class Scenes
{
public:
    static Scene& Active();
    static void SetActive(Scene& scene);
    static Ref<Scene> Find(std::string_view name);

    /// Brings the scene of this template in beside those that are there, or in their place.
    static Ref<SceneLoad> Load(std::string name, bool additive = false);
    static Ref<Scene> Create(std::string name);
    static void Unload(Scene& scene);

    /// The node outlives every change of scenes.
    static void Keep(Node& node);

    static inline Event<Scene&> Loaded, Unloaded;
    static inline Event<bool> Paused; // the game went into the background, or came back

    static const std::vector<Ref<Scene>>& All();
    static Scene& Kept(); // holds the nodes that outlive the changes

    static void Pause(bool isPaused);
    static void Focus(bool hasFocus);
    static void Quit();

    // the parts of a frame
    static void Update();
    static void LateUpdate(); // and what was destroyed leaves
    static void Clear(); // the program ends: everything leaves, the kept nodes too

private:
    static void Remove(Component& component);
    static void RemoveWhatLeft();
    static Task<> Run(Ref<SceneLoad> load, std::string name, bool additive);
    template <class Visit> static void ForEachComponent(Visit&& visit);
};

}
