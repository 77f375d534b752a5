#pragma once

namespace Q7NModule::Utility
{

/// Below zero, zero or above it, by the type's own order. What is not a number comes before every number.
template <class T> constexpr int Compare(const T& a, const T& b)
{
    if constexpr (std::floating_point<T>)
        if (a != a || b != b) return int(b != b) - int(a != a);
    return a < b ? -1 : b < a ? 1 : 0;
}

/// The lower bound is looked at first; it wins over an upper bound that lies below it.
template <class T> constexpr T Clamp(T val, std::type_identity_t<T> min, std::type_identity_t<T> max)
{
    return Compare(val, min) < 0 ? min : Compare(val, max) > 0 ? max : val;
}
template <class T> constexpr T ClampMin(T val, std::type_identity_t<T> min) { return Compare(val, min) < 0 ? min : val; }
template <class T> constexpr T ClampMax(T val, std::type_identity_t<T> max) { return Compare(val, max) > 0 ? max : val; }

/// Both bounds belong to the range.
template <class T> constexpr bool IsIn(const T& val, const std::type_identity_t<T>& min, const std::type_identity_t<T>& max)
{
    return Compare(val, min) >= 0 && Compare(val, max) <= 0;
}

/// Among equals the first of the others wins, and val comes last.
template <class T, std::convertible_to<T>... Others> constexpr T Max(T val, Others... others)
{
    const T all[] = {T(others)..., val};
    const T* best = all;
    for (const T& item : all)
        if (Compare(item, *best) > 0) best = &item;
    return *best;
}
template <class T, std::convertible_to<T>... Others> constexpr T Min(T val, Others... others)
{
    const T all[] = {T(others)..., val};
    const T* best = all;
    for (const T& item : all)
        if (Compare(item, *best) < 0) best = &item;
    return *best;
}

/// Halves go to the even neighbour. What no int can hold ends at the nearest one; what is not a number is 0.
inline int RoundToInt(float f)
{
    if (std::isnan(f)) return 0;
    constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    return int(std::clamp(std::nearbyint(double(f)), lowest, highest));
}

/// Equal but for a millionth of the larger one.
inline bool Approximately(float a, float b)
{
    const float tolerance = std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(b - a) < tolerance;
}

}
