/*
 * Collects push definitions in two static lists, by timing, until a PushManager takes them over,
 * and then forwards calls to it. Before that, most calls do nothing.
 */
#include "platform/notifications/PushHelper.h"

namespace Q7NModule::PushCenter
{

void PushHelper::Initialize(Engine::Ref<PushManager> manager)
{
    Manager = std::move(manager);
    // The exchange leaves the waiting list empty, so the manager alone holds these definitions.
    Manager->PushesRegisterOnLoad = std::exchange(PushesRegisterOnLoad, {});
    Manager->PushesRegisterOnPause = std::exchange(PushesRegisterOnPause, {});
}

void PushHelper::AddPush(Engine::Ref<PushBase> push)
{
    if (push->PushTiming() == PushTiming::OnLoad) PushesRegisterOnLoad.push_back(std::move(push));
    else if (push->PushTiming() == PushTiming::OnPause) PushesRegisterOnPause.push_back(std::move(push));
}

void PushHelper::SetEnabled(bool enabled)
{
    if (Manager) Manager->SetEnabled(enabled);
}

void PushHelper::AddEvent(Engine::Object& listener)
{
    if (Manager) Manager->AddEvent(listener);
}

void PushHelper::RemoveEvent(Engine::Object& listener)
{
    if (Manager) Manager->RemoveEvent(listener);
}

void PushHelper::RegisterOnLoadPush()
{
    // Cancelling has to come first, since it takes back everything recorded for this timing and
    // would remove the new ones too.
    Manager->UnRegisterPushesOnLoad();
    Manager->RegisterPushesOnLoad();
}

void PushHelper::RegisterPushesForCheat()
{
    if (Manager) Manager->RegisterAll();
}

void PushHelper::UnRegisterPushesForCheat()
{
    if (Manager) Manager->UnregisterAll();
}

}
