#pragma once

#include "platform/account/IDuplicateLoginResolver.h"

namespace Q7NPlatform::Lustrane
{

/// Settles which of two accounts the device keeps by their saves, so that the player has the same choice as in any conflict.
class DuplicateLoginResolver final : public Talvor::IDuplicateLoginResolver
{
    using Choice = Talvor::ResolveDuplicateLoginResult;

public:
    int executeOrder() const override { return 100; }
    bool IsReadyToResolve() const override;
    Engine::Task<Choice> Execute(std::string clientUserId, std::string clientSessionKey, std::string serverUserId,
                                 std::string serverSessionKey) override;
    Engine::Task<bool> ProcessAfterResolve(Choice result) override;
};

}
