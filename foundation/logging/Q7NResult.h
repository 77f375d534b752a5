/*
 * Carries the outcome of an operation as a value: a type, a message and, in the general template,
 * data. A result with data turns into the plain one by itself and drops the data; the way back is
 * explicit and leaves Data at its default.
 */
#pragma once

#include <string>
#include <tuple>

namespace Q7NPlatform::Diagnostics
{

enum class Q7NResultType { Success, Fail };

/// How an operation of the platform ended, and why.
template <class T = void> struct Q7NResult;

template <> struct Q7NResult<void>
{
    Q7NResultType ResultType = Q7NResultType::Success;
    std::string Message;

    bool HasError() const { return ResultType != Q7NResultType::Success; }
};
Q7NResult() -> Q7NResult<void>;
Q7NResult(Q7NResultType, std::string) -> Q7NResult<void>;

/// The same with what it brought: `auto [type, message, data] = …`.
template <class T> struct Q7NResult
{
    // The order of these three members is what a structured binding unpacks, so it must stay.
    Q7NResultType ResultType = Q7NResultType::Success;
    std::string Message;
    T Data{};

    Q7NResult() = default;
    Q7NResult(Q7NResultType type, std::string message, T data) : ResultType(type), Message(std::move(message)), Data(std::move(data)) {}
    // Not explicit, so a function can return its data alone and thereby report a success without a
    // message.
    Q7NResult(T data) : Data(std::move(data)) {}
    explicit Q7NResult(const Q7NResult<>& result) : ResultType(result.ResultType), Message(result.Message) {}
    operator Q7NResult<>() const { return {ResultType, Message}; }

    bool HasError() const { return ResultType != Q7NResultType::Success; }
    template <class New> Q7NResult<New> ChangeType(New data) const { return {ResultType, Message, std::move(data)}; }
};

struct ErrorReason
{
    bool isOk = false;
    std::string reason;

    static ErrorReason Ok() { return {true, ""}; }
};

}
