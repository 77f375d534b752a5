#pragma once

#include "foundation/utility/ComparableExtension.h"

#include <string_view>

namespace Q7NModule::Utility
{

/// An enumeration whose values come from several places. A value is known by its number alone, whoever declared it:
///     class TabType : public EnumAlt<TabType> { using EnumAlt::EnumAlt; };
///     struct CustomTabType : TabType { static constexpr TabType Home{0, "Home"}; };
template <class T> class EnumAlt
{
public:
    using Family = T;
    constexpr explicit EnumAlt(int val, std::string_view name = "") : val(val), name(name) {}

    constexpr explicit operator int() const { return val; }
    constexpr std::string_view ToString() const { return name; }
    constexpr int CompareTo(const EnumAlt& other) const { return Compare(val, other.val); }
    constexpr int CompareTo(int other) const { return Compare(val, other); }

    friend constexpr bool operator==(const EnumAlt& a, const EnumAlt& b) { return a.val == b.val; }
    friend constexpr bool operator==(const EnumAlt& a, int b) { return a.val == b; }

protected:
    int val;
    std::string_view name; // of a literal
};

}

template <class T> requires requires { typename T::Family; } && std::derived_from<T, Q7NModule::Utility::EnumAlt<typename T::Family>>
struct std::hash<T>
{
    size_t operator()(const T& value) const { return size_t(int(value)); }
};
