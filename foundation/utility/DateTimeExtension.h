#pragma once

#include "engine/core/DateTime.h"

namespace Q7NModule::Utility
{

/// The one form in which dates are stored: "2024-03-05 07:08:09".
struct DateTimeExtension
{
    static constexpr std::string_view Form = "yyyy-MM-dd HH:mm:ss";
};

std::string ToExactString(Engine::DateTime date);

/// Throws std::invalid_argument when the text is no date in exactly that form.
Engine::DateTime ToExactDateTime(std::string_view str);

/// The smallest date when it is none.
Engine::DateTime ToExactDateTimeOrDefault(std::string_view str);

/// "2 days" beyond one day, else "01:30:00".
std::string ToPrettyString(Engine::TimeSpan timeSpan);

}
