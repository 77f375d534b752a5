/*
 * Keeps the added modules and initialises them one by one through AsyncUtility::RunActions,
 * reporting progress after each.
 */
#include "platform/core/Module.h"

#include "foundation/logging/Q7NLogger.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Core::IModuleContext;
using Q7NPlatform::Diagnostics::Q7NLogger;

[[clang::no_destroy]] static std::vector<Ref<IModuleContext>> moduleContexts;

// No check for duplicates: a module added twice is initialised twice.
void Module::AddModuleContext(IModuleContext& context) { moduleContexts.emplace_back(&context); }

Task<> Module::InitAsync(Progress progress)
{
    // No modules means no steps below, so one empty step reports the progress as complete.
    if (moduleContexts.empty())
        co_await AsyncUtility::RunActions("Module.InitAsync Empty", 1, [&](int)
        {
            progress.Report(1);
            return Task<>::Done();
        });
    // Fixed here, so a module added by another's Initialize is not initialised in this run.
    const int count = int(moduleContexts.size());
    co_await AsyncUtility::RunActions("Module.InitAsync", count, [&](int i)
    {
        IModuleContext& context = *moduleContexts[size_t(i)];
        Q7NLogger::Log("RunActions: Module.InitAsync: Called {0}: {1}", i, FullName(typeid(context)));
        context.Initialize();
        progress.OfStep(i, count).Report(1);
        return Task<>::Done();
    });
}

}
