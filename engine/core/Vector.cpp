#include "engine/core/Vector.h"

#include "engine/core/Describe.h"
#include "engine/resources/Styles.h"

namespace Engine
{

/// How many numbers the text holds, at most as many as there is room for; 0 when it holds anything else.
static int ReadNumbers(std::string_view text, std::span<float> numbers)
{
    size_t count = 0;
    while (true)
    {
        text.remove_prefix(std::min(text.find_first_not_of(" ,"), text.size()));
        if (text.empty()) return int(count);
        const std::string_view word = text.substr(0, text.find_first_of(" ,"));
        if (count == numbers.size() || !FromText(numbers[count++], word)) return 0;
        text.remove_prefix(word.size());
    }
}

bool FromText(Vector2& value, std::string_view text)
{
    float n[2];
    const int count = ReadNumbers(text, n);
    if (count > 0) value = count == 1 ? Vector2(n[0], n[0]) : Vector2(n[0], n[1]);
    return count > 0;
}

bool FromText(Vector3& value, std::string_view text)
{
    float n[3];
    const int count = ReadNumbers(text, n);
    if (count > 0) value = count == 1 ? Vector3(n[0], n[0], n[0]) : count == 2 ? Vector3(n[0], n[1]) : Vector3(n[0], n[1], n[2]);
    return count > 0;
}

bool FromText(Color& value, std::string_view text)
{
    if (text.starts_with('#'))
    {
        uint32_t bits = 0;
        const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
        if (error != std::errc() || end != text.data() + text.size() || (text.size() != 7 && text.size() != 9)) return false;
        if (text.size() == 7) bits = bits << 8 | 0xFF;
        value = Color(float(bits >> 24), float(bits >> 16 & 0xFF), float(bits >> 8 & 0xFF), float(bits & 0xFF)) * (1 / 255.f);
        return true;
    }
    if (!text.empty() && std::isalpha((unsigned char)text.front()))
    {
        const std::optional<Color> named = Styles::FindColor(text);
        value = named.value_or(value);
        return named.has_value();
    }
    float n[4];
    const int count = ReadNumbers(text, n);
    if (count >= 3) value = Color(n[0], n[1], n[2], count == 4 ? n[3] : 1);
    return count >= 3;
}

bool FromText(Rect& value, std::string_view text)
{
    float n[4];
    if (ReadNumbers(text, n) != 4) return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

}
