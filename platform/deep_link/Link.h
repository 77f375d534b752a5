#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Q7NPlatform::DeepLink
{

using LinkParameters = std::map<std::string, std::string>;

/// An address taken apart: "sample-deeplink://open?UserLv=12&from=mail". What cannot be read throws std::invalid_argument.
struct Link
{
    static constexpr size_t MostBytes = 65519;

    explicit Link(std::string_view url);
    static bool IsScheme(std::string_view name);

    std::string host; // in small letters
    std::string query; // as it was written

    /// The values of a name that comes again, in whatever letter case, are joined with commas. Each part needs its '='.
    LinkParameters Parameters() const;
};

}
