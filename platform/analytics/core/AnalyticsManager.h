/*
 * Declares the object that holds the senders and the little state that stage and session events
 * need between calls. Events enter through the public methods or the platform's callbacks, and
 * most of them end in LogEvent, which walks the sender list. That list and the flags have no lock,
 * so the methods belong on the main thread, to which AnalyticsHelper posts events from elsewhere.
 */
#pragma once

#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/core/ApplicationEventHelper.h"
#include "platform/core/Platform.h"

namespace Q7NPlatform::AnalyticsBase
{

/// Every event passes here: it is refused without consent, gets a safe name, and goes to the senders of the chosen channels.
/// Others reach it through AnalyticsHelper, which tells what the operations do.
class AnalyticsManager final : public Engine::Object, public Base::IApplicationEventListener
{
public:
    bool AddSender(IAnalyticsSender& sender);
    bool RemoveSender(const IAnalyticsSender& sender);
    int SenderCount() const { return int(Senders.size()); }
    void SetLogInterval(int milliseconds);
    void SetLogCountAtOnce(int count);

    // Name and parameters are taken by value because the method rewrites both before sending.
    bool LogEvent(std::string eventName, ANALYTICS_TYPE analyticsType, EventParameters eventParameters);
    bool LogEvent(std::string eventName, EventValues values);
    void SetUserProperty(std::string key, const std::string& value);
    void SendPurchaseEventRequest(const EventParameters& eventParameters);
    void SendAdEventRequest(const EventParameters& eventParameters);

    bool LogItemUse(std::string_view item, int count, int total, std::string_view where, float unitPrice);
    bool LogItemBuy(std::string_view item, int count, int total, std::string_view where, float unitPrice);
    bool LogItemEarn(std::string_view item, int count, int total, std::string_view where, float unitPrice);
    bool StartStageEvent(const std::string& stage, int level);
    bool EndStageEvent(bool state, int level);

    // ---- what the platform tells
    void InitUserProperty();
    void OnProfileSetPrefix();
    void OnChangeConsentAgreeEvent(Vorteq::CONSENT type, bool isAgreed);
    Engine::Task<> OnCompleteInitializeEvent(Vorteq::Progress progress);
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    bool IsOkToSendLogEvent(const std::string& eventName, ANALYTICS_TYPE analyticsType, const EventParameters& eventParameters);
    static bool TryValidateOrConvertKey(std::string& key);
    bool LogItem(const char* eventName, std::string_view item, int count, int total, std::string_view where, float unitPrice);
    void LogCurrency(const char* eventName, std::string_view item, int count);
    void LogFunnelLevel(const char* eventName, int level);
    void OnEndSession();

    // Picks the senders that also implement the given interface, by dynamic_cast. The pointers own
    // nothing and the list is built anew on each call, so use it at once and do not keep it.
    template <class Interface> std::vector<Interface*> SendersThatAre() const
    {
        std::vector<Interface*> found;
        for (const auto& sender : Senders)
            if (auto* as = dynamic_cast<Interface*>(sender.Get())) found.push_back(as);
        return found;
    }

    // While this is empty, LogEvent drops events and SetUserProperty only stores.
    std::vector<Engine::Ref<IAnalyticsSender>> Senders; // at most one of each type
    // The first follows the last pause message and guards against ending a session twice; the
    // second is true from a StartStageEvent to the next EndStageEvent.
    bool isApplicationPaused = false, loggingStageEvent = false;
    // In seconds of frame time, and used only for the elapsed time in the log text.
    float startTime = 0;
    // Starts at the largest int, a value that no ordinary level equals before a stage has begun.
    int lastPlayedLevel = std::numeric_limits<int>::max();
};

}
