#pragma once

#include "engine/resources/Resources.h"

namespace Q7NModule::Utility
{

/// Settings that exist once, read from the JSON asset of their path when they are first asked for. Fields that the asset leaves out
/// keep their defaults. Readers may change them for as long as the program runs.
///     class GameParametersManager : public SingletonScriptableBase<GameParametersManager>
///     {
///         DESCRIBE(GameParametersManager, void, moveDuration, …)
template <class T> class SingletonScriptableBase : public Engine::Object
{
public:
    /// Empty while there is no such asset, or none that can be read.
    static Engine::Ptr<T> Instance()
    {
        if (!instance.Get() && !Engine::Guard(Load)) instance = nullptr;
        return instance;
    }

    virtual std::string GetPathUnderResourcesFolder() const = 0;

protected:
    virtual void OnInitialize() {}

private:
    static bool Load()
    {
        const Engine::Ref<T> loaded = Engine::New<T>();
        SingletonScriptableBase& base = *loaded;
        const auto text = Engine::Resources::Load<Engine::TextAsset>(base.GetPathUnderResourcesFolder());
        if (!text) return false;
        Engine::FromJson(*loaded, Engine::ParseJson(text->text));
        instance = loaded; // before it is asked for there
        base.OnInitialize();
        return true;
    }

    static inline Engine::Ref<T> instance;
};

}
