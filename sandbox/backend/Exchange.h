#pragma once

#include "engine/core/Json.h"

#include <map>
#include <string>

namespace Sandbox
{

struct Request
{
    std::string method;
    std::string path, query; // "/account/Login", and what stood after the '?'
    std::map<std::string, std::string> headers; // names in lower case
    std::string body; // as it came

    std::string Header(const std::string& name) const; // empty when there is none

    /// The body, unpacked when it came as gzip.
    std::string Text() const;
    Engine::Json Json() const { return Engine::ParseJson(Text()); }

    /// A text of the JSON body; empty when there is none.
    std::string Field(std::string_view name) const;

    /// The values of a query or a form: Values(request.query).
    static std::map<std::string, std::string> Values(std::string_view encoded);
};

struct Reply
{
    int status = 200;
    std::string body;
    std::string type = "application/json";
    std::map<std::string, std::string> headers;

    static Reply Of(const Engine::Json& json) { return {.body = Engine::WriteJson(json)}; }
    static Reply Text(std::string text, int status = 200) { return {.status = status, .body = std::move(text), .type = "text/plain"}; }

    /// The envelope of most services: {"result": "success", …} and {"result": "failure", "reason": …}.
    static Reply Success(Engine::JsonObject members = {});
    static Reply Failure(std::string_view reason, std::string_view result = "failure");
};

}
