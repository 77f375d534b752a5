#pragma once

#include "platform/analytics/action_events/ActionEventManager.h"

namespace Q7NPlatform::AnalyticsFirebase
{

/// Fetches the action events' settings at each start. When that fails, those of the last time will do.
class FirebaseActionEventConfigHelper final : public AnalyticsBase::ActionEventConfigHelper
{
public:
    static constexpr const char* CONFIG_DATASET_KEY = "ActionEventConfigDataSet";

    void Init() override;

private:
    Engine::Task<> InitWithFirebaseRemoteConfig();
    static Engine::Task<> FetchDataAsync();
    Engine::Task<> FetchComplete();
    static std::optional<std::vector<AnalyticsBase::ActionEventConfig>> SafeDeserialize(const std::string& jsonStr);
};

}
