/*
 * Frees memory when the device reports that it runs low. A start-up module creates the handler and
 * subscribes it to Memory::RunsLow; a warning then starts Release, which logs the allocated size
 * before and after its work.
 */
#include "game/app/tuning/LowMemoryHandler.h"

#include "engine/device/Memory.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/Extensions.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

namespace Optimization
{

static const ListEntry listensForLowMemory(Director::Modules, Director::Module::LowMemory, []
{
    // Static, so that the handler outlives this step and is there when a warning comes.
    [[clang::no_destroy]] static const auto handler = New<LowMemoryHandler>();
    handler->Initialize();
});

void LowMemoryHandler::Initialize() { Memory::RunsLow.Add(*this, &LowMemoryHandler::OnLowMemory); }

void LowMemoryHandler::OnLowMemory()
{
    Q7NLogger::Log("Called LowMemoryHandler_OnLowMemory");
    isLowMemory = true;
    // After a release at second 100, a warning at 159 ends here and one at 160 goes on. The flag
    // above is raised in either case.
    if (Frame.RealTime - lastApplyTime < 60) return;
    lastApplyTime = Frame.RealTime;
    Q7NLogger::Log("LowMemoryHandler_OnLowMemory, Allocated: {}, Reserved: {}", Extensions::ToMegaSize(Memory::AllocatedBytes()),
                   Extensions::ToMegaSize(Memory::ReservedBytes()));
    Release().Start();
}

Task<> LowMemoryHandler::Release()
{
    LogHelper::SendCustomLog("LowMemoryHandler_OnLowMemory", {Extensions::ToMegaSize(Memory::AllocatedBytes())});
    // Pools are emptied first, so that what they held no longer keeps resources in use when
    // UnloadUnused runs a frame later.
    Q7NModule::VQPool::Pool::ClearPool();
    co_await Frame.Next();
    Resources::UnloadUnused();
    co_await Frame.Next();
    LogHelper::SendCustomLog("After_LowMemoryHandler_OnLowMemory", {Extensions::ToMegaSize(Memory::AllocatedBytes())});
}

}
