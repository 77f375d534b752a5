#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Talvor::Q7KXCommon
{

NAMED_ENUM(ErrorCode, None,
           ServerError, // the service has answered, and said no
           NetworkError, // no answer, an error status, or an empty reply
           InvalidInput, DeserializeFailed, NotReadyToRequest, InternalError, SessionExpired)

struct ErrorCodeExtensions
{
    static bool HasError(ErrorCode errorCode) { return errorCode != ErrorCode::None; }
};

/// What the services' replies begin with.
struct Q7KXResponse
{
    std::string result, reason;
    DESCRIBE_RECORD(Q7KXResponse, result, reason)
};

/// How a call to a service ended. One that nobody has filled in is a failure.
template <class T = void> struct Result;

template <> struct Result<void>
{
    ErrorCode error = ErrorCode::InternalError;
    std::string message;

    bool HasError() const { return ErrorCodeExtensions::HasError(error); }

    /// "NetworkError / timeout"
    std::string ToString() const { return fmt::format("{} / {}", Engine::NameOf(error), message); }
};

/// The same with what it brought, which a ServerError has too: `auto [error, message, data] = …`.
template <class T> struct Result
{
    ErrorCode error = ErrorCode::InternalError;
    std::string message;
    std::optional<T> data;

    Result() = default;
    Result(ErrorCode error, std::string message, std::optional<T> data = {})
        : error(error), message(std::move(message)), data(std::move(data))
    {}
    explicit Result(T data) : error(ErrorCode::None), data(std::move(data)) {}
    explicit Result(const Result<>& result) : Result(result.error, result.message) {}
    operator Result<>() const { return {error, message}; }

    bool HasError() const { return ErrorCodeExtensions::HasError(error); }
    std::string ToString() const { return Result<>{error, message}.ToString(); }
    template <class New> Result<New> ChangeType(New newData) const { return {error, message, std::move(newData)}; }
};

}
