/*
 * Takes requests apart for the handlers and builds the JSON envelopes of their replies. Field goes
 * through Json and Text, so each call unpacks and parses the body again.
 */
#include "sandbox/backend/Exchange.h"

#include "engine/core/Encoding.h"
#include "foundation/logging/Compressor.h"

namespace Sandbox
{

std::string Request::Header(const std::string& name) const
{
    // The comparison is exact, so callers must give the name in lower case, as the headers are
    // kept.
    const auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
}

std::string Request::Text() const
{
    // Gzip data begins with the bytes 1F 8B; the headers are not asked.
    return body.starts_with("\x1F\x8B") ? Q7NPlatform::GZipCompressor::Compressor::DecompressFromBytes(body) : body;
}

std::string Request::Field(std::string_view name) const
{
    const Engine::Json json = Json();
    const Engine::Json& member = Engine::Member(json, name);
    return member.is_string() ? std::string(member.get_string()) : "";
}

std::map<std::string, std::string> Request::Values(std::string_view encoded)
{
    std::map<std::string, std::string> values;
    while (!encoded.empty())
    {
        const std::string_view entry = encoded.substr(0, encoded.find('&'));
        const std::string_view name = entry.substr(0, entry.find('='));
        // For "flag", which has no '=', min(5, 4) gives 4 and thus an empty value, where substr
        // would throw at 5.
        values[Engine::UnescapeUrl(name)] = Engine::UnescapeUrl(entry.substr(std::min(name.size() + 1, entry.size())));
        encoded.remove_prefix(std::min(entry.size() + 1, encoded.size()));
    }
    return values;
}

Reply Reply::Success(Engine::JsonObject members)
{
    members["result"] = "success";
    return Of(members);
}

Reply Reply::Failure(std::string_view reason, std::string_view result)
{
    return Of(Engine::JsonObject{{"result", result}, {"reason", reason}});
}

}
