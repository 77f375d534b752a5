#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Core
{

NAMED_ENUM(PublisherTransferState, NotInitialized, NotInitializedHaskor, PublisherMatched, PublisherNotMatched)

/// Consent that was given to one publisher does not pass to the next: the player is asked again.
class PublisherTransfer
{
public:
    static constexpr const char* BEFORE_PUBLISHER_KEY = "publishertransfer_before_publisher_key";

    /// Part of the start, before the first scene.
    static void Init();

private:
    static PublisherTransferState GetTransferState(std::string& currentPublisher);
    static void DeleteConsent();
};

}
