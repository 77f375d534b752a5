#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "game/analytics/LogHelper.h"

/// A record from the player's store; a new one when there is none, or when it cannot be read, which is reported with the place.
template <class Record> Record ReadRecord(const std::string& text, std::string_view where)
{
    Record read;
    if (text.empty()) return read;
    try
    {
        FromJson(read, ParseJson(text));
        return read;
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendAssertLog(where, fmt::format("Error {} on Convert from Json: {}", ShortName(typeid(failure)), text));
        return {};
    }
}
