#pragma once

#include "engine/core/Describe.h"
#include "platform/cloud_save/DataConverterBase.h"

namespace Q7NPlatform::Lustrane
{

NAMED_ENUM(ResolveDataConflictResult, None, // there was no conflict, or nobody has chosen
           SelectClient, SelectServer, Error)

/// Chooses between the device's data and the cloud's. It changes neither.
class IDataConflictResolver : public virtual Engine::Object
{
public:
    virtual bool IsReadyToResolve() const = 0;
    /// He is in a level, for who knows how long: nobody waits for him there.
    virtual bool IsPlayerBusy() const { return false; }
    virtual Engine::Task<ResolveDataConflictResult> Execute(std::string clientLastUpdatedAt, DataObjects clientData,
                                                            std::string serverLastUpdatedAt, DataObjects serverData) = 0;
};

}
