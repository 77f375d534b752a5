/*
 * Connects the game's reminders to the platform's push service. The entries of GamePushes::All are
 * added at the start, Start sets the service up before the first page, and each visit to the lobby
 * registers the reminders again, so that their times count from that visit.
 */
#include "game/notifications/GamePushes.h"

#include "engine/core/Program.h"
#include "game/analytics/TesterLog.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/Lobby.h"
#include "platform/notifications/PushHelper.h"

using Optimization::QualitySettingHandler, Q7NModule::PushCenter::PushHelper;

namespace
{

class CustomPushInitializer final : public Q7NModule::PushCenter::IPushInitializer
{
public:
    std::optional<std::string> PushTitle() const override { return std::nullopt; }
    Ref<Q7NModule::Recorder::IRecorder> RecordHandler() const override { return Ref(&Director::CommonRecorder()); }
};

class PushEvent final : public Object, public Q7NModule::PushCenter::IPushEvent
{
public:
    void OnRegister(const Q7NModule::PushCenter::PushInfo& push) override
    {
        TesterLog::Add(fmt::format("{0} / {1} / {2} / {3}", push.key, push.title.value_or(""), push.message, push.date.ToString()),
                       TesterLog::Kind::PushAlarm);
    }
    void OnEnabled(bool enabled) override
    {
        // Only switching on needs work here: the login date is renewed first, then the reminders
        // are registered.
        if (!enabled) return;
        Custom::PlayerInfo::UpdateLastOnlineLoginDate();
        PushHelper::RegisterOnLoadPush(); // he may leave without entering the lobby again
    }
};

const AtStart addsThePushes(StartStage::AfterFirstScene, []
{
    // Entries in the Resting list are not added, so they stay unsent.
    for (const auto& push : GamePushes::All.Answers()) PushHelper::AddPush(push);
});

const ListEntry begins(SwitchSceneManager::BeforeFirstPage, 10, GamePushes::Start);

const ListEntry renewsTheReminders(Lobby::BeforeSideBar, 10, []
{
    // Skipped until Start has run, and on weak devices, where Start switches notifications off.
    if (PushHelper::IsInitialized() && !QualitySettingHandler::IsLowSpecAndroidDevice()) PushHelper::RegisterOnLoadPush();
});

}

void GamePushes::Start()
{
    if (PushHelper::IsInitialized()) return;
    PushHelper::Initialize(Q7NModule::PushCenter::PushManager::Create(New<CustomPushInitializer>(), {New<PushEvent>()}));
    // Must follow Initialize, which sets up the service that is switched off here.
    if (QualitySettingHandler::IsLowSpecAndroidDevice()) PushHelper::SetEnabled(false);
}
