#pragma once

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/Debugger.h"

/// A component of which the program keeps exactly one. It is made when it is first asked for, unless a scene has brought one in,
/// and outlives every change of scenes:
///     class PoolManager : public SingletonComponent<PoolManager>
template <class T> class SingletonComponent : public Engine::Component
{
public:
    static T& Instance()
    {
        if (!instance) Find();
        return *instance;
    }
    static bool HasInstance() { return bool(instance); }

    void Idle() const {} // Instance().Idle() makes sure that it is there
    bool IsValid() const { return &Instance() == this; }

protected:
    virtual void Init() {} // when it has become the one

    void OnCreated() final
    {
        Engine::Scenes::Keep(GetNode());
        if (instance && instance.IfAlive() != this)
        {
            Engine::Log::Error("Destory for SingletonComponent");
            Destroy();
            return;
        }
        instance = static_cast<T*>(this);
        Init();
    }
    void OnQuit() override { instance = nullptr; }

private:
    static void Find()
    {
        instance = Engine::Scenes::Kept().Root().template GetBelow<T>();
        for (const Engine::Ref<Engine::Scene>& scene : Engine::Scenes::All())
            if (!instance) instance = scene->Root().template GetBelow<T>();
        if (instance) return;
        const std::string name = Engine::FullName(typeid(T));
        Engine::Log::Warning(fmt::format("No instance of {0}, a temporary one is created.", name));
        instance = &Engine::Node::Create(fmt::format("Temp Instance of {0}", name))->template Add<T>();
        if (!instance) Engine::Log::Error(fmt::format("Problem during the creation of {0}", name));
    }

    static inline Engine::Weak<T> instance;
};
