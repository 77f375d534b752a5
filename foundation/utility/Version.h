#pragma once

#include <array>
#include <compare>
#include <string>

namespace Q7NModule::Utility
{

/// Two to four numbers with dots between them. One that is absent ranks below any other: 1.2 is lower than 1.2.0.
class Version
{
public:
    explicit Version(std::string_view text); // throws std::invalid_argument for any other text

    std::string ToString() const;
    auto operator<=>(const Version&) const = default;

private:
    std::array<int, 4> parts{-1, -1, -1, -1};
};

}
