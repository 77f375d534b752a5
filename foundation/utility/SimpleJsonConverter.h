#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::SimpleJsonBase
{

/// How JSON is written as text and read from it.
class ISimpleJsonSerializer
{
public:
    virtual ~ISimpleJsonSerializer() = default;
    virtual std::string Serialize(const Engine::Json& json) const = 0;
    virtual Engine::Json Deserialize(std::string_view jsonString) const = 0;
};

class StandardSimpleJsonSerializer final : public ISimpleJsonSerializer
{
public:
    std::string Serialize(const Engine::Json& json) const override { return Engine::WriteJson(json); }
    std::string SerializePretty(const Engine::Json& json) const { return Engine::WriteJson(json, 2); }
    Engine::Json Deserialize(std::string_view jsonString) const override { return Engine::ParseJson(jsonString); }
};

/// JSON for modules, which may be given another way to write it. Throws JsonError.
class SimpleJsonConverter
{
public:
    /// The standard one, unless another was installed.
    static const ISimpleJsonSerializer& Serializer()
    {
        if (!serializer) serializer = std::make_unique<StandardSimpleJsonSerializer>();
        return *serializer;
    }
    static void SetSerializer(std::unique_ptr<ISimpleJsonSerializer> value) { serializer = std::move(value); }

    template <class T> static std::string Serialize(const T& o) { return Serializer().Serialize(Engine::ToJson(o)); }
    template <class T> static T Deserialize(std::string_view jsonString)
    {
        T value{};
        Engine::FromJson(value, Serializer().Deserialize(jsonString));
        return value;
    }

private:
    static inline std::unique_ptr<ISimpleJsonSerializer> serializer;
};

}

namespace Utility
{

struct JsonUtilityArrayHelper
{
    /// Reads "[1, 2, 3]" as a list. What is none is logged and gives an empty one.
    template <class T> static T ParseJsonArray(std::string_view json)
    {
        return Engine::Guard([&] { return Q7NModule::SimpleJsonBase::SimpleJsonConverter::Deserialize<T>(json); });
    }
};

}
