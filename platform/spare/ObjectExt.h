#pragma once

#include "engine/core/Describe.h"

namespace Vorteq
{

/// An object's described fields by name. No object, no such field or one of another type is logged and answers false or T().
class ObjectExt
{
    using Source = Engine::Ptr<Engine::Object>;

public:
    static bool HasProperty(Source src, std::string_view propName)
    {
        return Engine::Guard([&] { return Find(*src, propName) != nullptr; });
    }
    template <class T> static T GetPropValue(Source src, std::string_view propName)
    {
        return Engine::GuardOr(T(), [&] { return Value<T>(*src, propName); });
    }
    template <class T> static bool SetPropValue(Source src, std::string_view propName, T val)
    {
        return Engine::Guard([&] { return Value<T>(*src, propName) = std::move(val), true; });
    }
    template <class T> static bool SetFieldValue(Source src, std::string_view propName, T val)
    {
        return SetPropValue(src, propName, std::move(val));
    }

private:
    static const Engine::Field* Find(const Engine::Object& object, std::string_view name)
    {
        const Engine::Description* described = Engine::Description::Of(object);
        return described ? described->FindField(name) : nullptr;
    }
    template <class T> static T& Value(Engine::Object& object, std::string_view name)
    {
        const Engine::Field* field = Find(object, name);
        if (!field || field->type().type != typeid(T)) throw std::invalid_argument(fmt::format("there is no field {} of that type", name));
        return *static_cast<T*>(field->In(object));
    }
};

struct AotSafe
{
    /// Walks a list whose type is known only at run time, a described field's for one. False for none; false and logged for what is
    /// no list of T, and when the action fails.
    template <class T> static bool ForEach(void* enumerable, const Engine::ValueType& type, std::function<void(T&)> action)
    {
        return enumerable && Engine::Guard([&]
        {
            if (!type.forEach || type.element().type != typeid(T)) throw std::invalid_argument("this is no list of that type");
            type.forEach(enumerable, [](void* element, void* with) { (*static_cast<decltype(action)*>(with))(*static_cast<T*>(element)); },
                         &action);
            return true;
        });
    }
};

}
