/*
 * Drops nulls from JSON on the way out and in, and gives nothing for blank text or a bare null,
 * which Deserialize turns into false.
 */
#include "match3/model/SerializeHelper.h"

#include "engine/core/Words.h"
#include "foundation/serialization/SerializeHelper.h"

using namespace Engine;

namespace Gildrake
{

std::string SerializeHelper::Write(Json json) { return WriteJson(::Utility::SerializeHelper::WithoutNulls(std::move(json)), 2); }

std::optional<Json> SerializeHelper::Read(const std::string& text)
{
    if (IsBlank(text)) return {};
    Json json = ParseJson(text);
    if (json.is_null()) return {};
    return ::Utility::SerializeHelper::WithoutNulls(std::move(json));
}

}
