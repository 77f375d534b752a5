#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "game/analytics/LogHelper.h"

/// A stored record of a mini game; a new one when there is none, or when it cannot be read.
template <class Record> Record ReadMiniGameRecord(const std::string& text, std::string_view where)
{
    Record read;
    if (text.empty()) return read;
    try
    {
        Engine::FromJson(read, Engine::ParseJson(text));
        return read;
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendAssertLog(where, fmt::format("Error {} on Convert from Json: {}", Engine::ShortName(typeid(failure)), text));
        return {};
    }
}
