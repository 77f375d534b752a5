#pragma once

#include "engine/core/Json.h"
#include "engine/core/Object.h"
#include "foundation/logging/Debugger.h"

#include <map>

namespace Q7NModule::ResourceCacheSystem
{

/// Things by their own names, each name once. The caches of sprites, materials, fonts and styles are made of it.
template <class T> class NameCache
{
public:
    using Items = std::vector<Engine::Ref<T>>;

    /// A name that is not there is logged in this form and at this level.
    NameCache(std::string_view missFormat, Engine::LogLevel missLevel) : missFormat(missFormat), missLevel(missLevel) {}

    /// Throws at the first that is absent or whose name is taken; those before it stay.
    void Add(const Items& more)
    {
        for (const Engine::Ref<T>& item : more) Add(std::string(item->Name()), item);
    }
    void Add(const std::string& name, Engine::Ref<T> item)
    {
        if (!items.emplace(name, std::move(item)).second) throw std::invalid_argument(name + " is in the cache already");
    }

    /// By name, whichever thing has it.
    void Remove(const Items& fewer)
    {
        for (const Engine::Ref<T>& item : fewer) Remove(std::string(item->Name()));
    }
    void Remove(const std::string& name) { items.erase(name); }

    Engine::Ref<T> Find(std::string_view name) const
    {
        const auto found = items.find(name);
        return found == items.end() ? nullptr : found->second;
    }
    Engine::Ref<T> Get(std::string_view name) const
    {
        Engine::Ref<T> item = Find(name);
        if (!item) Engine::Log::Say(missLevel, Engine::Format(missFormat, name));
        return item;
    }

private:
    std::map<std::string, Engine::Ref<T>, std::less<>> items;
    std::string_view missFormat;
    Engine::LogLevel missLevel;
};

/// One step with a cache or a table: its failure is a warning, and false.
template <class Step> bool Attempt(Step&& step)
{
    try
    {
        step();
        return true;
    }
    catch (const std::exception& error)
    {
        Q7NPlatform::Diagnostics::Debugger::Warning(error.what());
        return false;
    }
}

}
