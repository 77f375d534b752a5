#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::Utility
{

/// Calls operations that are not part of a class's interface, for tests and tools. Their class marks them, with an identifier or
/// without, where it is registered:
///     REGISTER(WhatsNewPopup, {"UnitTestable", "InitList"}, {"UnitTestable", "SetPopupSize", "resize"})
struct PrivateInvoker
{
    using Arguments = std::vector<std::string>; // as text

    /// What the operation answers, as JSON. Null for one that has none at once and, after it was logged, for a call that failed.
    static Engine::Json Invoke(Engine::Ptr<Engine::Object> target, std::string_view identifier, const Arguments& arguments = {});
    static Engine::Json InvokeStatic(const Engine::Description& type, std::string_view identifier, const Arguments& arguments = {});
    template <class T> static Engine::Json InvokeStatic(std::string_view identifier, const Arguments& arguments = {})
    {
        return InvokeStatic(Engine::DescriptionOf<T>(), identifier, arguments);
    }

    /// Null when none is marked so.
    static const Engine::Operation* GetMethodByIdentifier(const Engine::Description& type, std::string_view identifier, bool isStatic);
};

}
