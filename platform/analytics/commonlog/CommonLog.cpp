/*
 * Passes logs on to a replaceable analytics object, relays application pauses to the registered
 * loggers, and keeps daily counts in the store. A single manager, made on first use, holds
 * references to the loggers and listens to the application. Once it has seen the quit, its list
 * stays as it is.
 */
#include "platform/analytics/commonlog/CommonLog.h"

#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/PlayerPrefs.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Q7NModule::CommonLog
{

namespace
{

using Q7NPlatform::Base::ApplicationEventHelper;
using Q7NPlatform::Diagnostics::Q7NLogger;

class PlatformAnalytics final : public IAnalyticsTemplate
{
    void LogEvent(const std::string& logName, const EventValues& parameters) override
    {
        Q7NPlatform::AnalyticsBase::AnalyticsHelper::LogEvent(logName, parameters);
    }
};

class CommonLoggerManager final : public Engine::Object, public Q7NPlatform::Base::IApplicationEventListener
{
public:
    static CommonLoggerManager& Get()
    {
        // The manager is never destroyed, so code that runs during static destruction can still
        // reach it.
        [[clang::no_destroy]] static const Engine::Ref<CommonLoggerManager> manager = Engine::New<CommonLoggerManager>();
        if (!manager->isQuit) ApplicationEventHelper::AddListener(*manager);
        return *manager;
    }

    void OnApplicationPause(bool isPaused) override
    {
        Q7NLogger::Log("OnApplicationPause : CustomLoggerManager : {0}", isPaused ? "True" : "False");
        // The loop runs over a copy, because a logger may register or unregister while it is told,
        // which would invalidate iterators into the list.
        for (const auto& logger : std::vector(chanceLoggers)) Engine::Guard([&] { logger->OnApplicationPause(isPaused); });
    }

    void OnApplicationQuit() override
    {
        // Without this flag the next call of Get would add the listener again.
        isQuit = true;
        ApplicationEventHelper::RemoveListener(*this);
    }

    std::vector<Engine::Ref<ICommonLogger>> chanceLoggers;
    bool isQuit = false;
};

}

// Can be replaced, for instance by a MockAnalytics, to look at logs without sending them.
std::shared_ptr<IAnalyticsTemplate> LogHelper::analyticsTemplate = std::make_shared<PlatformAnalytics>();

void LogHelper::Log(const std::string& logName, const EventValues& parameters)
{
    Engine::Guard([&] { analyticsTemplate->LogEvent(logName, parameters); });
}

void CommonLogEventSender::Register(ICommonLogger& logger)
{
    if (auto& manager = CommonLoggerManager::Get(); !manager.isQuit) manager.chanceLoggers.emplace_back(&logger);
}

void CommonLogEventSender::Unregister(const ICommonLogger& logger)
{
    auto& manager = CommonLoggerManager::Get();
    const auto found = std::ranges::find(manager.chanceLoggers, &logger, &Engine::Ref<ICommonLogger>::Get);
    // Matches by address and removes one entry; a logger that is not in the list is ignored.
    if (!manager.isQuit && found != manager.chanceLoggers.end()) manager.chanceLoggers.erase(found);
}

void DailyCount::Add() const
{
    const Core::DateTimePlayerPrefs date(dateKey, Engine::DateTime::MinValue());
    // A date never stored reads as the minimum, so the very first Add gives 1. A count of 7 from
    // yesterday also becomes 1, and the next Add today makes it 2.
    const bool isNewDay = date.Get() < Engine::DateTime::Today();
    if (isNewDay) date.Set(Engine::DateTime::Today());
    Engine::Store::Main().SetInt(countKey, isNewDay ? 1 : Get() + 1);
}

int DailyCount::Get() const { return Engine::Store::Main().GetInt(countKey); }

}
