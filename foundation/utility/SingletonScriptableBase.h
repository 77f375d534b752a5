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
        if (!instance.Get()) instance = Engine::Guard(Load);
        return instance;
    }

    virtual std::string GetPathUnderResourcesFolder() const = 0;

protected:
    virtual void OnInitialize() {}

private:
    static Engine::Ref<T> Load()
    {
        const Engine::Ref<T> loaded = Engine::New<T>();
        SingletonScriptableBase& base = *loaded;
        const auto text = Engine::Resources::Load<Engine::TextAsset>(base.GetPathUnderResourcesFolder());
        if (!text) return nullptr;
        Engine::FromJson(*loaded, Engine::ParseJson(text->text));
        base.OnInitialize();
        return loaded;
    }

    static inline Engine::Ref<T> instance;
};

}
