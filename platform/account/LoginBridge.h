#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Talvor
{

NAMED_ENUM(LoginBridgeType, NONE, FACEBOOK, APPLE, GOOGLE) // stored by number, sent by name

/// Lines that may still be arriving when the list is handed over.
using FriendList = std::shared_ptr<std::vector<std::string>>;

/// Several troubles that a provider tells of at once.
struct CombinedFailure : std::runtime_error
{
    std::vector<std::exception_ptr> failures;

    CombinedFailure(const std::string& message, std::vector<std::exception_ptr> failures)
        : std::runtime_error(message), failures(std::move(failures))
    {}
};

/// One provider of social identities. It remembers its last sign-in, and until it is reset signs in again without asking anybody.
class LoginBridge : public Engine::Object
{
public:
    using TYPE = LoginBridgeType;
    using LoginCallback = std::function<void(bool success)>;
    using FriendsCallback = std::function<void(FriendList)>;

    std::string BridgeName() const { return customName.value_or(Engine::NameOf(Type())); }
    void SetCustomBridgeName(std::string name) { customName = std::move(name); }

    virtual TYPE Type() const = 0;
    virtual bool IsReady() const = 0;
    virtual bool IsCurrentPlatformSupported() const = 0;

    /// The provider's id of who has signed in.
    virtual std::optional<std::string> UniqueId() const = 0;

    /// The callback is called once. A second sign-in fails the one that is under way.
    virtual void Login(LoginCallback callback) = 0;
    virtual void Logout() = 0;

    /// Forgets the sign-in without telling the provider.
    virtual void Reset() = 0;

    virtual std::string GetDisplayName() const { return "Unknown"; }
    virtual std::string GetAccessToken() const { return ""; }
    virtual void GetFriends(FriendsCallback callback)
    {
        if (callback) callback(std::make_shared<std::vector<std::string>>());
    }

private:
    std::optional<std::string> customName;
};

}
