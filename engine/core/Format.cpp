#include "engine/core/Format.h"

#include <charconv>

namespace Engine
{

namespace
{

std::string Grouped(std::string digits)
{
    for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(size_t(at), ",");
    return digits;
}

/// Digits before and after the point, rounded half away from zero.
std::pair<std::string, std::string> Digits(double size, int decimals)
{
    std::string text = fmt::format("{:.{}f}", size, decimals);
    const std::string exact = fmt::format("{}", size); // 2.5 is meant as two and a half, also where binary falls just short
    const size_t point = exact.find('.');
    if (exact.find('e') == exact.npos && point != exact.npos && exact.size() > point + 1 + size_t(decimals) &&
        exact[point + 1 + size_t(decimals)] == '5')
        text = fmt::format("{:.{}f}", size + std::pow(10.0, -decimals) * 0.1, decimals);
    const size_t at = text.find('.');
    return {text.substr(0, at), at == text.npos ? "" : text.substr(at + 1)};
}

std::string ByPattern(double number, std::string_view pattern)
{
    // up to three sections: positive, negative, zero
    const size_t first = pattern.find(';');
    if (first != pattern.npos)
    {
        const size_t second = std::min(pattern.find(';', first + 1), pattern.size());
        const std::string_view negative = pattern.substr(first + 1, second - first - 1),
                               zero = pattern.substr(std::min(second + 1, pattern.size()));
        if (number < 0 && !negative.empty()) return ByPattern(-number, negative);
        if (number == 0 && !zero.empty()) return ByPattern(number, zero);
        return ByPattern(number, pattern.substr(0, first));
    }
    int whole = 0, decimals = 0, fewestDecimals = 0;
    bool afterPoint = false, grouped = false;
    size_t begin = pattern.npos, end = 0;
    for (size_t i = 0; i < pattern.size(); ++i)
    {
        const char c = pattern[i];
        if (c == '%') number *= 100;
        if (c != '0' && c != '#' && c != '.' && c != ',') continue;
        if (begin == pattern.npos) begin = i;
        end = i + 1;
        if (c == '.') afterPoint = true;
        else if (c == ',') grouped = true;
        else if (afterPoint)
        {
            ++decimals;
            if (c == '0') fewestDecimals = decimals;
        }
        else if (c == '0' || whole > 0) ++whole;
    }
    if (begin == pattern.npos) return std::string(pattern);
    auto [integer, fraction] = Digits(std::abs(number), decimals);
    while (int(fraction.size()) > fewestDecimals && fraction.ends_with('0')) fraction.pop_back();
    if (integer == "0" && whole == 0) integer.clear();
    if (int(integer.size()) < whole) integer.insert(0, size_t(whole) - integer.size(), '0');
    const bool isZero = integer.find_first_not_of('0') == integer.npos && fraction.find_first_not_of('0') == fraction.npos;
    return (number < 0 && !isZero ? "-" : "") + std::string(pattern.substr(0, begin)) + (grouped ? Grouped(integer) : integer) +
           (fraction.empty() ? "" : "." + fraction) + std::string(pattern.substr(end));
}

std::string FormatNumber(double number, std::optional<int64_t> exact, std::string_view format)
{
    const char kind = format.empty() ? 'G' : char(std::toupper((unsigned char)format.front()));
    int precision = -1;
    const std::string_view rest = format.substr(std::min<size_t>(1, format.size()));
    const bool isStandard = std::isalpha((unsigned char)kind) && (rest.empty() || FromText(precision, rest));
    if (!isStandard) return ByPattern(number, format);
    const std::string sign = number < 0 ? "-" : "";
    switch (kind)
    {
    case 'D':
        if (!exact) break;
        return sign + fmt::format("{:0{}}", uint64_t(*exact < 0 ? -uint64_t(*exact) : uint64_t(*exact)), std::max(precision, 1));
    case 'X':
        if (!exact) break;
        return format.front() == 'X' ? fmt::format("{:0{}X}", uint64_t(*exact), std::max(precision, 1))
                                     : fmt::format("{:0{}x}", uint64_t(*exact), std::max(precision, 1));
    case 'F':
    case 'N':
    case 'P':
    {
        const auto [integer, fraction] = Digits(std::abs(kind == 'P' ? number * 100 : number), precision < 0 ? 2 : precision);
        return sign + (kind == 'F' ? integer : Grouped(integer)) + (fraction.empty() ? "" : "." + fraction) + (kind == 'P' ? " %" : "");
    }
    case 'G':
    case 'R': return exact ? std::to_string(*exact) : precision > 0 ? fmt::format("{:.{}g}", number, precision) : fmt::format("{}", number);
    default: break;
    }
    throw std::invalid_argument(fmt::format("no number format: {}", format));
}

}

std::string FormatValue::ToString(std::string_view format) const
{
    if (const int64_t* number = std::get_if<int64_t>(&value)) return FormatNumber(double(*number), *number, format);
    if (const double* number = std::get_if<double>(&value))
    {
        if (isSingle && format.empty()) return fmt::format("{}", float(*number));
        return FormatNumber(*number, {}, format);
    }
    if (const DateTime* time = std::get_if<DateTime>(&value)) return time->ToString(format);
    if (const TimeSpan* span = std::get_if<TimeSpan>(&value)) return span->ToString(format);
    return std::get<std::string>(value);
}

std::string Format(std::string_view format, std::initializer_list<FormatValue> values)
{
    std::string text;
    const auto damaged = [&] { throw std::invalid_argument(fmt::format("damaged format: {}", format)); };
    for (size_t i = 0; i < format.size(); ++i)
    {
        const char c = format[i];
        if ((c == '{' || c == '}') && i + 1 < format.size() && format[i + 1] == c)
        {
            text += c;
            ++i;
            continue;
        }
        if (c == '}') damaged();
        if (c != '{')
        {
            text += c;
            continue;
        }

        const size_t end = format.find('}', i);
        if (end == format.npos) damaged();
        std::string_view item = format.substr(i + 1, end - i - 1), pattern;
        if (const size_t colon = item.find(':'); colon != item.npos)
        {
            pattern = item.substr(colon + 1);
            item = item.substr(0, colon);
        }
        int width = 0;
        if (const size_t comma = item.find(','); comma != item.npos)
        {
            if (!FromText(width, item.substr(comma + 1)) || std::abs(width) > 1000) damaged();
            item = item.substr(0, comma);
        }
        size_t index = 0;
        if (!FromText(index, item) || index >= values.size()) damaged();
        std::string value = (values.begin() + index)->ToString(pattern);
        text += width > 0 ? fmt::format("{:>{}}", value, width) : fmt::format("{:<{}}", value, -width);
        i = end;
    }
    return text;
}

}
