// The channels, in the order in which they get an event.
#include "engine/core/Program.h"
#include "foundation/logging/SkiverlogLight.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/sdk/AppsFlyerManager.h"
#include "platform/analytics/senders/AnalyticsAppsflyerSender.h"
#include "platform/analytics/senders/AnalyticsFirebaseSender.h"
#include "platform/analytics/senders/AnalyticsStrannicSender.h"

namespace Q7NPlatform
{

static void AddTheSenders()
{
    using AnalyticsAppsflyer::AnalyticsAppsflyerSender, AnalyticsBase::AnalyticsHelper, AnalyticsStrannic::AnalyticsStrannicSender;

    const auto attribution = Engine::New<AnalyticsAppsflyerSender>();
    // Hooked up before AddSender, so the sender is already listening for the SDK's start when its
    // first event comes.
    AppsFlyerManager::OnStarted.Add(*attribution, &AnalyticsAppsflyerSender::SendWhatWaits);
    AnalyticsHelper::AddSender(*attribution);

    // The light logger gets the same address. It is read here at the start, and the sender reads
    // the setting again when it makes its dispatcher.
    Diagnostics::SkiverlogLight::ServerAddress = AnalyticsStrannicSender::SkiverLogUrl();
    AnalyticsHelper::AddSender(*Engine::New<AnalyticsStrannicSender>());

    const auto firebase = Engine::New<AnalyticsFirebase::AnalyticsFirebaseSender>();
    // This sender also has to hear of the application's quit, so it is registered in two places.
    Base::ApplicationEventHelper::AddListener(*firebase);
    AnalyticsHelper::AddSender(*firebase);
}

// Runs before the first scene, so the channels are there for the events of the scenes.
static const Engine::AtStart addsTheSenders(Engine::StartStage::BeforeFirstScene, AddTheSenders, -15);

}
