#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Talvor
{

NAMED_ENUM(ResolveDuplicateLoginResult, SelectClient, // the device keeps its account, and the identity moves to it
           SelectServer, // the device takes the account that has the identity
           Error,
           NotAsked, // the player could not be, as in a level, or the line has failed before his choice was heard
           Later // he was signed in from before, has closed the question, and is asked again at the next start
)

/// Decides which account the device keeps when the player signs in with an identity that belongs to another.
class IDuplicateLoginResolver : public virtual Engine::Object
{
public:
    virtual int executeOrder() const = 0; // of several, the one with the smallest is taken
    virtual bool IsReadyToResolve() const = 0;

    /// Both accounts are logged in.
    virtual Engine::Task<ResolveDuplicateLoginResult> Execute(std::string clientUserId, std::string clientSessionKey,
                                                              std::string serverUserId, std::string serverSessionKey) = 0;

    /// Once the decision is carried out, or at once for Error. Its answer is the outcome of the whole.
    virtual Engine::Task<bool> ProcessAfterResolve(ResolveDuplicateLoginResult result) = 0;
};

}

template <> struct Engine::Neutral<Q7NPlatform::Talvor::ResolveDuplicateLoginResult>
{
    static auto Value() { return Q7NPlatform::Talvor::ResolveDuplicateLoginResult::Error; }
};
