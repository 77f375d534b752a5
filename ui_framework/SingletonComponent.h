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

protected:
    virtual void Init() {} // when it has become the one

    void OnCreated() final
    {
        if (instance && instance.Get() != this)
        {
            const std::string name = Engine::ShortName(typeid(T));
            Q7NPlatform::Diagnostics::Debugger::Error(fmt::format("There is another {}: {}", name, GetNode().Path()));
            GetNode().Destroy();
            return;
        }
        instance = static_cast<T*>(this);
        Engine::Scenes::Keep(GetNode());
        Init();
    }

private:
    static void Find()
    {
        for (const Engine::Ref<Engine::Scene>& scene : Engine::Scenes::All())
            if (T* found = scene->Root().template GetBelow<T>(true))
            {
                instance = found;
                return;
            }
        const std::string name = Engine::ShortName(typeid(T));
        Q7NPlatform::Diagnostics::Debugger::Warning(fmt::format("No instance of {}, a temporary one is created.", name));
        Engine::Node::Create("Temp Instance of " + name)->template Add<T>();
    }

    static inline Engine::Weak<T> instance;
};
