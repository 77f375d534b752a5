/*
 * Checks at start whether the app's publisher is still the one recorded in the store, and
 * withdraws the player's consent when it is not. GetTransferState compares the two names, and Init
 * acts on the result and records the current name. ConfigurationTable() is static and loads on
 * demand, so this does not depend on the platform context having been created.
 */
#include "platform/core/PublisherTransfer.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Platform.h"
#include "platform/core/PlatformContext.h"

namespace Q7NPlatform::Core
{

using namespace Engine;
using Diagnostics::Q7NLogger;
using Vorteq::Platform;

static const AtStart checksThePublisher(StartStage::BeforeFirstScene, PublisherTransfer::Init);

PublisherTransferState PublisherTransfer::GetTransferState(std::string& currentPublisher)
{
    using enum PublisherTransferState;
    currentPublisher = Vorteq::PlatformContext::ConfigurationTable().pubid;
    if (currentPublisher.empty()) throw std::runtime_error("the app's configuration names no publisher");
    const std::string stored = Engine::Store::Main().GetString(BEFORE_PUBLISHER_KEY);
    // With nothing recorded, one publisher gets a state of its own, because Init clears the
    // consent for it too; for others a blank record leaves the consent alone.
    if (IsBlank(stored)) return IsSameWord(currentPublisher, "haskor") ? NotInitializedHaskor : NotInitialized;
    return stored == currentPublisher ? PublisherMatched : PublisherNotMatched;
}

void PublisherTransfer::Init()
{
    using enum PublisherTransferState;
    std::string publisher;
    const PublisherTransferState state = GuardOr(NotInitialized, [&] { return GetTransferState(publisher); });
    Q7NLogger::Log("PublisherTransfer. state:{0}", NameOf(state));
    // With "a" recorded and "b" configured, "b" is stored and the consent cleared; the next start
    // finds a match and stops here.
    if (state == PublisherMatched) return;
    Engine::Store::Main().SetString(BEFORE_PUBLISHER_KEY, publisher);
    if (state != NotInitialized) DeleteConsent();
}

void PublisherTransfer::DeleteConsent()
{
    Q7NLogger::Log("PublisherTransfer.DeleteConsent");
    // The names of these flags are their store keys, so renaming one would leave its old entry
    // behind.
    for (const auto flag : AllOf<Platform::CONSENT_DEPRECATED>()) Engine::Store::Main().DeleteKey(NameOf(flag));
    // The consents still in use are set to false through Platform, not deleted from the store
    // here.
    Platform::SetConsentAgree(Platform::CONSENT::TOS_Agreed, false);
    Platform::SetConsentAgree(Platform::CONSENT::Targeting_Ads_Agreed, false);
}

}
