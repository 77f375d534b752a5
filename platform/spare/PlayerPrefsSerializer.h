/*
 * Save writes a value as JSON, wraps it in Base64 and puts that text under a key of the main
 * store. Load takes the same steps backwards, and gives T() for an absent key without trying to
 * decode.
 */
#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Encoding.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"

/// Keeps any value that has a JSON form in the player's store, as Base64. What cannot be read is logged and gives T().
struct PlayerPrefsSerializer
{
    template <class T> static std::string Encode(const T& serializableObject)
    {
        return Engine::Guard([&] { return Engine::Base64::Encode(Engine::WriteJson(Engine::ToJson(serializableObject))); });
    }

    template <class T> static T Decode(std::string_view serialized)
    {
        return Engine::GuardOr(T(), [&]
        {
            // T needs a default constructor. When parsing fails halfway, the partly filled object
            // is dropped and the caller gets T().
            T object{};
            Engine::FromJson(object, Engine::ParseJson(Engine::Base64::Decode(serialized)));
            return object;
        });
    }

    template <class T> static void Save(std::string_view prefKey, const T& serializableObject)
    {
        // Only types that can be dereferenced, such as pointers, get the null check; for a plain
        // struct it is not compiled.
        if constexpr (requires { *serializableObject; })
            Q7NPlatform::Diagnostics::Assertion::Check(bool(serializableObject),
                                                       "PlayerPrefsSerializer.Save SerializableObject instance is null");
        // An empty text is not stored, so the key keeps what it held before.
        if (const std::string text = Encode(serializableObject); !text.empty()) Engine::Store::Main().SetString(prefKey, text);
    }

    template <class T> static T Load(std::string_view prefKey)
    {
        return Engine::Store::Main().HasKey(prefKey) ? Decode<T>(Engine::Store::Main().GetString(prefKey)) : T();
    }
};
