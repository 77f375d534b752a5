#pragma once

namespace Gildrake
{

/// How hard the board should play for this attempt at the level. It is also the key of the configuration's
/// tables, where it stands as its number in decimal.
class DynamicDifficulty
{
public:
    static const DynamicDifficulty MIN, CENTER, MAX, EASY, NORMAL, HARD;

    explicit constexpr DynamicDifficulty(int value) : value(value) {}

    /// The nearest difficulty that exists.
    static constexpr DynamicDifficulty From(int value) { return DynamicDifficulty(std::clamp(value, 1, 3)); }

    /// The difficulty of a table's key; nothing for a text that is no number.
    static std::optional<DynamicDifficulty> Parse(std::string_view text);

    constexpr int Value() const { return value; }
    std::string ToString() const { return fmt::format("[DynamicDifficulty: {}]", value); }

    constexpr auto operator<=>(const DynamicDifficulty&) const = default;

private:
    int value;
};

inline constexpr DynamicDifficulty DynamicDifficulty::MIN{1}, DynamicDifficulty::CENTER{2}, DynamicDifficulty::MAX{3},
    DynamicDifficulty::EASY{1}, DynamicDifficulty::NORMAL{2}, DynamicDifficulty::HARD{3};

}

template <> struct std::hash<Gildrake::DynamicDifficulty>
{
    size_t operator()(Gildrake::DynamicDifficulty difficulty) const { return size_t(difficulty.Value()); }
};
