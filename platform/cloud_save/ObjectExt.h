#pragma once

#include "engine/core/Json.h"
#include "engine/core/OrderedMap.h"

namespace Q7NPlatform::Lustrane
{

/// A record as a form: "deviceId=dev+1&maps[z3_userdata]=%7b%7d". Nulls and empty maps leave no entry; keys are not escaped.
struct ObjectExt
{
    static std::string ToUriString(const Engine::Json& obj);
    static std::vector<std::string> ToUriStrings(const Engine::Json& obj);
    static Engine::OrderedMap<std::string, std::string> ToKeyValue(const Engine::Json& obj); // nothing is escaped
};

}
