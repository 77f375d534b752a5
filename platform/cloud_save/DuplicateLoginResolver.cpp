/*
 * Hands the login's question about two accounts to LustraneHelper, and afterwards has the server
 * data that it kept written to the device if the player chose it.
 */
#include "platform/cloud_save/DuplicateLoginResolver.h"

#include "platform/cloud_save/LustraneHelper.h"

namespace Q7NPlatform::Lustrane
{

bool DuplicateLoginResolver::IsReadyToResolve() const { return LustraneHelper::IsReadyToResolveDuplicateLogin(); }

auto DuplicateLoginResolver::Execute(std::string clientUserId, std::string clientSessionKey, std::string serverUserId,
                                     std::string serverSessionKey) -> Engine::Task<Choice>
{
    co_return co_await LustraneHelper::ResolveDuplicateLogin(clientUserId, clientSessionKey, serverUserId, serverSessionKey);
}

Engine::Task<bool> DuplicateLoginResolver::ProcessAfterResolve(Choice result)
{
    if (result == Choice::SelectClient) co_return true; // the sync after the login sends the device's data
    // The write is tried for SelectServer alone; for other answers the result is false and nothing
    // is written.
    co_return (result == Choice::SelectServer && LustraneHelper::SaveTempServerDataToClient());
}

}
