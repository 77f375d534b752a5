#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Diagnostics
{

/// The account's login as it is kept in the persistent store, under "TALVOR_LOGIN_INFO".
struct LoginInfo
{
    std::string userId, password;

    static std::optional<LoginInfo> FromJson(std::string_view json); // nothing, logged, when it cannot be read
    std::string ToJson() const { return Engine::WriteJson(Engine::ToJson(*this)); }

    DESCRIBE_RECORD(LoginInfo, userId, password)
};

/// Sends critical logs to the log server. The first of its kind goes out at once; those of the next five seconds are counted,
/// and the next one after that carries their number.
struct SkiverlogLight
{
    static void SendCriticalLog(const std::vector<std::string>& values);

    /// An https address that ends in "/". Nothing is sent while there is none.
    static inline std::string ServerAddress;
};

}
