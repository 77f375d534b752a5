#pragma once

#include "foundation/utility/SubjectManager.h"
#include "platform/core/ApplicationEventHelper.h"
#include "platform/notifications/RecordHandler.h"

namespace Q7NModule::PushCenter
{

/// The game's settings of the push module.
class IPushInitializer : public Engine::Object
{
public:
    virtual std::optional<std::string> PushTitle() const = 0; // without one, the product's name
    virtual int DoNotDisturbStartHour() const { return 22; }
    virtual int DoNotDisturbEndHour() const { return 9; }
    virtual Engine::Ref<Recorder::IRecorder> RecordHandler() const = 0; // without one, the player's store
    virtual Engine::DateTime Now() const; // local, on the trusted clock
};

class IPushEvent : public Vessimer::ISubjectEvent
{
public:
    virtual void OnRegister(const PushInfo& pushInfo) {}
    virtual void OnUnregister(const PushInfo& pushInfo) {}
    virtual void OnEnabled(bool enabled) {}

protected:
    ~IPushEvent() = default;
};

/// Hands the definitions' notifications to the phone and takes them back, also those of an earlier run. What would come in the quiet
/// hours is dropped, not moved. The game reaches it through PushHelper.
class PushManager final : public Engine::Object, public Q7NPlatform::Base::IApplicationEventListener, public Vessimer::Subscribable
{
public:
    using List = std::vector<Engine::Ref<PushBase>>;

    /// It hears of pauses from now on, and keeps the listeners that it is given.
    static Engine::Ref<PushManager> Create(Engine::Ref<IPushInitializer> initializer, std::vector<Engine::Ref<Engine::Object>> events = {});
    explicit PushManager(Engine::Ref<IPushInitializer> initializer);

    List PushesRegisterOnLoad, PushesRegisterOnPause;
    List AllPushes() const; // each once

    bool GetEnabled() const { return records.GetEnabled(); }
    /// Off cancels all; on schedules nothing by itself.
    void SetEnabled(bool enabled);

    // These do nothing while pushes are off.
    void RegisterPushesOnLoad() { RegisterEach(PushesRegisterOnLoad); }
    void RegisterPushesOnPause() { RegisterEach(PushesRegisterOnPause); }
    void RegisterAll() { RegisterEach(AllPushes()); }
    void UnRegisterPushesOnLoad();
    void UnRegisterPushesOnPause();

    void UnregisterAll();
    void Register(PushBase& push);
    void UnRegister(PushBase& push);

    void OnApplicationPause(bool paused) override;

private:
    void RegisterEach(const List& pushes);
    void UnRegisterEach(const List& pushes, PushTiming timing);
    bool MayCome(const PushInfo& info) const;
    void Cancel(const PushInfo& info);

    Engine::Ref<IPushInitializer> Initializer;
    RecordHandler records;
    std::vector<Engine::Ref<Engine::Object>> ownListeners;
};

}
