#pragma once

#include "engine/core/Json.h"

#include <string>

namespace Sandbox
{

/// What a ranking says of a player besides his name and scores: "metaData" with his team, and his common user record.
Engine::JsonObject PublicRecordOf(const std::string& user);

}
