#include "game/lobby/teams/TeamTimers.h"

#include "game/data/PlayerPrefsHelper.h"

namespace
{

/// As it is stored, and goes along with the cloud save.
struct SerializedTimer
{
    std::string startTimeString, destTimeString;
    DESCRIBE_RECORD(SerializedTimer, startTimeString, destTimeString)
};

}

bool TimerDatasource::GetTimer(int key, Engine::DateTime& start, Engine::DateTime& end)
{
    const auto timer = PlayerPrefsHelper::Get<SerializedTimer>(GetTimerKey(key));
    const auto stored = Engine::DateTime::ParseExact(timer.destTimeString, PlayerPrefsHelper::SavedDateFormat);
    start = Engine::DateTime();
    end = stored.value_or(start);
    return stored.has_value();
}

void TimerDatasource::SaveTimer(int key, Engine::DateTime start, Engine::DateTime end)
{
    const auto text = [](Engine::DateTime moment) { return moment.ToString(PlayerPrefsHelper::SavedDateFormat); };
    PlayerPrefsHelper::Set(GetTimerKey(key), SerializedTimer{text(start), text(end)});
}

void TimerDatasource::ClearTimer(int key) { PlayerPrefsHelper::DeleteKey(GetTimerKey(key)); }
