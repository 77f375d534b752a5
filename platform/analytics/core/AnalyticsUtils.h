#pragma once

#include "platform/analytics/core/EventParameters.h"

namespace Q7NPlatform::AnalyticsBase
{

/// Texts as the channels take them. The services count characters in 16-bit units, and so does everything here; no cut goes through one.
struct AnalyticsUtils
{
    static bool IsAlphanumericOrUnderscore(std::string_view str);
    static std::string Convert2AlphanumericOrUnderscore(std::string_view str);

    static size_t Length(std::string_view text);
    /// Throws std::invalid_argument when a cut is needed and the suffix alone is too long.
    static std::string TruncateText(std::string_view text, size_t maxLen, std::string_view suffix = "");
    /// None for the empty text.
    static std::vector<std::string> Slices(std::string_view text, size_t length);
    /// The same, but the last is never full, so it may be empty.
    static std::vector<std::string> SplitStrByPartLen(std::string_view str, size_t partLen);

    // Nothing is escaped or unescaped here.
    static StringMap ConvertUriQuery2Dict(std::string_view queryStr); // empty when any part is malformed
    static std::string ConvertDict2UriQuery(const StringMap& dict);
    // These throw std::invalid_argument for what is no absolute address.
    static std::string AddDict2Uri(std::string_view uri, const StringMap& dict);
    static std::string AddEventQueries2Uri(std::string_view uri, std::string_view eventName, const EventValues& values);
};

}
