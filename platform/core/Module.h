#pragma once

#include "platform/core/tasks/AsyncUtility.h"

namespace Q7NPlatform::Core
{

/// A module that the platform's start initialises. The class that implements it is an Object.
class IModuleContext
{
public:
    virtual ~IModuleContext() = default;
    virtual void Initialize() = 0;
};

}

namespace Vorteq
{

/// Modules are initialised in the order in which they were added. Each adds itself in its own .cpp:
///     const AtStart adds(StartStage::BeforeFirstScene, [] { Module::AddModuleContext(*New<AdManager>()); }, Module::Ads);
struct Module
{
    enum Place { Attribution = 10, Context, HelpDesk, Ads, Store };

    static void AddModuleContext(Q7NPlatform::Core::IModuleContext& context);
    static Engine::Task<> InitAsync(Progress progress = {});
};

}
