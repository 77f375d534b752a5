#pragma once

#include "engine/core/Describe.h"
#include "engine/store/Store.h"

namespace Utility
{

/// Described records as JSON texts: indented and without what is null. Members that a record lacks are passed over.
struct SerializeHelper
{
    /// Empty, and logged, when it cannot be written.
    template <class T> static std::optional<std::string> Serialize(const T& data)
    {
        try
        {
            return Engine::WriteJson(WithoutNulls(Engine::ToJson(data)), 2);
        }
        catch (const std::exception& error)
        {
            LogSerializeError(error, typeid(T));
            return std::nullopt;
        }
    }

    /// T's default, and logged, when it cannot be read. Ask for a std::optional to tell that from a value.
    template <class T> static T Deserialize(std::string_view jsonStr)
    {
        try
        {
            T value{};
            Engine::FromJson(value, WithoutNulls(Engine::ParseJson(jsonStr)));
            return value;
        }
        catch (const std::exception& error)
        {
            LogDeserializeError(error, jsonStr);
            return T{};
        }
    }

    /// Into the player's store. What cannot be written leaves the stored text as it is.
    template <class T> static void SaveJson(std::string_view key, const T& data)
    {
        if (const auto text = Serialize(data)) Engine::Store::Main().SetString(key, *text);
    }

    template <class T> static T LoadJson(std::string_view key)
    {
        const std::string text = Engine::Store::Main().GetString(key);
        return text.empty() ? T{} : Deserialize<T>(text);
    }

    static Engine::Json WithoutNulls(Engine::Json json);

    /// With "$type" when it is of another class than the declared one; null when it is being written already, further out.
    static Engine::Json WriteObject(Engine::Object& object, const Engine::Description& declared);
    /// Makes only the declared class and registered classes derived from it, whatever the text asks for.
    static Engine::Ref<Engine::Object> ReadObject(const Engine::Json& json, const Engine::Description& declared);

private:
    static void LogSerializeError(const std::exception& error, const std::type_info& type);
    static void LogDeserializeError(const std::exception& error, std::string_view text);
};

/// A field that holds a T, or an object of a class derived from it, and keeps that class in JSON.
template <class T> struct AnyKindOf
{
    Engine::Ref<T> object;

    friend Engine::Json WriteOwnJson(const AnyKindOf& field)
    {
        return field.object ? SerializeHelper::WriteObject(*field.object, T::RegisteredDescription()) : Engine::Json();
    }
    friend void ReadOwnJson(AnyKindOf& field, const Engine::Json& json)
    {
        field.object = Engine::Ref<T>(dynamic_cast<T*>(SerializeHelper::ReadObject(json, T::RegisteredDescription()).Get()));
    }
};

}
