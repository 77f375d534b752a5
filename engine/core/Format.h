#pragma once

#include "engine/core/DateTime.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <variant>

namespace Engine
{

/// A value for a composite format.
class FormatValue
{
public:
    template <std::integral T> FormatValue(T value) : value(int64_t(value)) {}
    template <std::floating_point T> FormatValue(T value) : value(double(value)), isSingle(std::same_as<T, float>) {}
    FormatValue(bool value) : value(std::string(value ? "True" : "False")) {}
    FormatValue(const char* value) : value(std::string(value ? value : "")) {}
    FormatValue(std::string_view value) : value(std::string(value)) {}
    FormatValue(std::string value) : value(std::move(value)) {}
    FormatValue(DateTime value) : value(value) {}
    FormatValue(TimeSpan value) : value(value) {}

    /// Numbers take D, F, N, P, X and G with a precision, and patterns of 0 # , . %
    std::string ToString(std::string_view format = "") const;

private:
    std::variant<int64_t, double, std::string, DateTime, TimeSpan> value;
    bool isSingle = false;
};

/// Fills a format that comes as data: "{0}", "{0:D2}", "{1:0.0}", "{0,8}", with "{{" for a brace. Always writes numbers the same way,
/// whatever the country. Throws std::invalid_argument when the format is damaged or asks for a value that is not there.
std::string Format(std::string_view format, std::initializer_list<FormatValue> values);

template <class... T> std::string Format(std::string_view format, const T&... values)
{
    return Format(format, std::initializer_list<FormatValue>{FormatValue(values)...});
}

}
