/*
 * Finds an operation by the identifier in its class's UnitTestable marks and calls it with
 * arguments given as text. Invoke and InvokeStatic both go through Call inside a Guard, which also
 * takes the exception for an unknown identifier.
 */
#include "foundation/spare/PrivateInvoker.h"

namespace Q7NModule::Utility
{

using namespace Engine;
using Arguments = PrivateInvoker::Arguments;

const Operation* PrivateInvoker::GetMethodByIdentifier(const Description& type, std::string_view identifier, bool isStatic)
{
    for (const Mark& mark : type.marks)
    {
        // A mark without a value goes by its member's name, one with a value by that value alone:
        // SetPopupSize marked as "resize" is found only as "resize".
        if (mark.kind != "UnitTestable" || (mark.value.empty() ? mark.member : mark.value) != identifier) continue;
        const Operation* operation = type.FindOperation(mark.member);
        // On a mismatch the search goes on, so a static and a non-static operation can share an
        // identifier.
        if (operation && operation->isStatic == isStatic) return operation;
    }
    return nullptr;
}

static Json Call(Ptr<Object> target, const Description& type, std::string_view identifier, const Arguments& arguments)
{
    // No target means that a static operation is wanted; through an object, a static one is not
    // found.
    const Operation* operation = PrivateInvoker::GetMethodByIdentifier(type, identifier, !target);
    if (!operation)
        throw std::invalid_argument(
            fmt::format("{} with identifier '{}' not found in {}.", target ? "Method" : "Static method", identifier, type.name));
    const Task<Json> answer = operation->Call(target, arguments);
    return answer.IsDone() ? answer.OrThrow().await_resume() : Json();
}

Json PrivateInvoker::Invoke(Ptr<Object> target, std::string_view identifier, const Arguments& arguments)
{
    return Guard([&]
    {
        const Description* type = Description::Of(*target);
        if (!type) throw std::invalid_argument(fmt::format("the class of the target of '{}' is not described", identifier));
        return Call(target, *type, identifier, arguments);
    });
}

Json PrivateInvoker::InvokeStatic(const Description& type, std::string_view identifier, const Arguments& arguments)
{
    return Guard([&] { return Call(nullptr, type, identifier, arguments); });
}

}
