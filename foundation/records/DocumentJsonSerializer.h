#pragma once

#include "foundation/records/IRecorder.h"

namespace Q7NModule::Recorder
{

/// A whole document as one JSON object, a member for each key.
struct DocumentJsonSerializer
{
    static std::string Serialize(IDocument& document);

    /// Empty for the text null. Throws JsonError for what is no JSON object.
    template <class T> requires std::derived_from<T, IDocument> static Engine::Ref<T> Deserialize(std::string_view json)
    {
        const Engine::Json members = Parse(json);
        if (members.is_null()) return {};
        auto document = Engine::New<T>();
        for (const auto& [key, value] : members.get_object()) SetJson(*document, key, value);
        return document;
    }

private:
    static Engine::Json Parse(std::string_view json);
    static void SetJson(IDocument& document, std::string_view key, const Engine::Json& value);
};

}
