/*
 * Maps a fraction of the way from 0 to 1 onto an eased one, and reads eases and curves from text.
 * Ease::At follows a drawn Curve when there is one and else picks a formula by its kind: In holds
 * the beginning shape of each family, and the out and in-out kinds mirror it. Curve::At goes
 * between keys by their tangents. The text readers work out tangents that are not given and touch
 * their target only when the whole text can be read.
 */
#include "engine/animation/Ease.h"

#include "engine/core/Vector.h"

namespace Engine
{

namespace
{

// Four parabolas of one steepness meet at the value 1. The first gets there at t = 1 / 2.75; the
// others dip to 0.75, 0.9375 and 0.984375 in between.
float OutBounce(float t)
{
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d)
    {
        t -= 1.5f / d;
        return n * t * t + 0.75f;
    }
    if (t < 2.5f / d)
    {
        t -= 2.25f / d;
        return n * t * t + 0.9375f;
    }
    t -= 2.625f / d;
    return n * t * t + 0.984375f;
}

/// Each family by how it begins; the ends and middles are its mirror images.
float In(EaseKind out, float t, float strength, float period)
{
    switch (out)
    {
    case EaseKind::OutSine: return 1 - std::cos(t * Pi / 2);
    case EaseKind::OutQuad: return t * t;
    case EaseKind::OutCubic: return t * t * t;
    case EaseKind::OutQuart: return t * t * t * t;
    case EaseKind::OutQuint: return t * t * t * t * t;
    // The formula gives about 0.001 at t = 0, so the start is set to 0 by hand.
    case EaseKind::OutExpo: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case EaseKind::OutCirc: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case EaseKind::OutBack:
    {
        const float s = strength == 0 ? 1.70158f : strength;
        // Dips below zero before it rises, to about -0.1 at the usual strength.
        return t * t * ((s + 1) * t - s);
    }
    case EaseKind::OutElastic:
    {
        if (t <= 0 || t >= 1) return t;
        // An amplitude below 1 would take asin out of its range. The shift places the wave so that
        // the formula comes to 1 at t = 1.
        const float p = period == 0 ? 0.3f : period, a = std::max(strength, 1.f), shift = p / (2 * Pi) * std::asin(1 / a);
        return -a * std::exp2(10 * (t - 1)) * std::sin((t - 1 - shift) * 2 * Pi / p);
    }
    case EaseKind::OutBounce: return 1 - OutBounce(1 - t);
    default: return t;
    }
}

}

float Curve::At(float time) const
{
    if (keys.empty()) return time;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // The time lies strictly between the first and the last key here, so next has a key before it
    // and span is above zero. Of several keys at one time the last becomes a, which makes a jump.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    const Key &a = *(next - 1), &b = *next;
    const float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    if (!std::isfinite(a.outTangent) || !std::isfinite(b.inTangent)) return a.value; // a step
    // Cubic Hermite form. Tangents are value per unit of time, so span brings them to the scale of
    // t.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * a.outTangent * span + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * b.inTangent * span;
}

bool FromText(Curve& curve, std::string_view text)
{
    std::vector<Curve::Key> keys;
    std::vector<bool> isDrawn;
    while (!text.empty())
    {
        std::string_view item = text.substr(0, text.find(','));
        text.remove_prefix(std::min(item.size() + 1, text.size()));
        float numbers[4]{};
        int count = 0;
        while (true)
        {
            item.remove_prefix(std::min(item.find_first_not_of(" \n\t"), item.size()));
            if (item.empty()) break;
            const std::string_view word = item.substr(0, item.find_first_of(" \n\t"));
            if (count == 4 || !FromText(numbers[count++], word)) return false;
            item.remove_prefix(word.size());
        }
        // Equal times are allowed, falling ones are not. An empty item between two commas has no
        // numbers and fails the text.
        if ((count != 2 && count != 4) || (!keys.empty() && numbers[0] < keys.back().time)) return false;
        keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
        isDrawn.push_back(count == 4);
    }
    if (keys.empty()) return false;
    for (size_t i = 0; i < keys.size(); ++i)
    {
        if (isDrawn[i]) continue;
        // An end key is its own neighbour, so it takes the slope of its one span. In "0 0, 0.5
        // 1.2, 1 1" the tangents become 2.4, 0 and -0.4: the middle key turns, the ends do not
        // count as turning.
        const Curve::Key &before = keys[i ? i - 1 : 0], &after = keys[std::min(i + 1, keys.size() - 1)];
        // smooth where it goes on, flat where it turns, so that it never leaves the range of its keys
        const bool turns = (keys[i].value - before.value) * (after.value - keys[i].value) <= 0;
        const bool isEnd = i == 0 || i + 1 == keys.size();
        keys[i].inTangent = keys[i].outTangent =
            (turns && !isEnd) || after.time == before.time ? 0 : (after.value - before.value) / (after.time - before.time);
    }
    curve = Curve(std::move(keys));
    return true;
}

float Ease::At(float t) const
{
    if (!curve.IsEmpty()) return curve.At(t * curve.Length());
    if (kind == EaseKind::Linear) return t;
    const int place = (int(kind) - 1) % 3; // in, out, in and out
    // Relies on the order in, out, in-out of each family behind Linear. InOutSine is 3: place 2,
    // and out becomes 2, which is OutSine.
    const EaseKind out = EaseKind(int(kind) - place + 1);
    if (place == 0) return In(out, t, strength, period);
    if (place == 1) return 1 - In(out, 1 - t, strength, period);
    // Each half is shown at half height, which would halve the overshoot of Back too; the larger
    // strength brings it back to about 0.1.
    const float s = out == EaseKind::OutBack ? (strength == 0 ? 1.70158f : strength) * 1.525f : strength;
    return t < 0.5f ? In(out, 2 * t, s, period) / 2 : 1 - In(out, 2 - 2 * t, s, period) / 2;
}

bool FromText(Ease& ease, std::string_view text)
{
    const std::string_view name = text.substr(0, text.find(' '));
    if (const auto kind = ValueOf<EaseKind>(name))
    {
        Vector2 numbers;
        if (name.size() < text.size() && !FromText(numbers, text.substr(name.size()))) return false;
        // The second number counts only when another space follows the first one; otherwise the
        // period stays 0, for the usual.
        ease = Ease(*kind, numbers.x, text.find(' ', name.size() + 1) == text.npos ? 0 : numbers.y);
        return true;
    }
    Curve curve;
    if (!FromText(curve, text)) return false;
    ease = Ease(std::move(curve));
    return true;
}

}
