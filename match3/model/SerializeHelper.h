#pragma once

#include "engine/core/Calls.h"
#include "match3/model/EditorLogger.h"

namespace Gildrake
{

/// Described records as JSON texts, as all files of the framework have them: indented, without what is null. What a text leaves out
/// or gives as null stays as it is in the record.
struct SerializeHelper
{
    /// Empty when it cannot be written; that is noted for level builders.
    template <class T> static std::string Serialize(const T& data)
    {
        return Engine::Guard([&]() -> std::string
        {
            try
            {
                return Write(Engine::ToJson(data));
            }
            catch (const Engine::JsonError& error)
            {
                if (EditorLogger::EnableLogError())
                    EditorLogger::LogError(fmt::format("Json Serialize Error!!: {}, {}", error.what(), Engine::ShortName(typeid(T))));
                return {};
            }
        });
    }

    /// Fills the value. False when there is nothing in the text, or it does not fit: one of another shape is noted for level builders,
    /// and any other fault is logged.
    template <class T> static bool Deserialize(T& value, const std::string& jsonStr)
    {
        return Engine::Guard([&]
        {
            try
            {
                const std::optional<Engine::Json> json = Read(jsonStr);
                if (json) Engine::FromJson(value, *json);
                return json.has_value();
            }
            catch (const Engine::JsonError& error)
            {
                if (!error.isMisshapen) throw;
                if (EditorLogger::EnableLogError())
                    EditorLogger::LogError(fmt::format("Json Deserialize Error!!: {}, {}", error.what(), jsonStr));
                return false;
            }
        });
    }

private:
    static std::string Write(Engine::Json json);
    static std::optional<Engine::Json> Read(const std::string& text);
};

}
