#pragma once

#include "game/levels/LevelKind.h"

namespace Custom
{

/// One play of a level. What a feature keeps for so long is a part of it, made when it is first asked for and gone when the next one
/// begins, so that nothing has to be reset; until then the lobby can see what the last level was like.
///
///     struct Continues { int videos = 0; };
///     CurrentGameData::Part<Continues>().videos++;
class LevelPlay final : public Object
{
public:
    explicit LevelPlay(Ref<PlayPageParam> level = nullptr)
        : param(std::move(level)), kind(LevelKind::Of(param ? param->LevelPlayMode : LevelPlayMode::Normal))
    {}

    const Ref<PlayPageParam> param; // empty before the first level, and for a board without a page
    const LevelKind kind;

    template <class T> T& Part()
    {
        static const size_t place = partCount++;
        if (parts.size() <= place) parts.resize(place + 1);
        if (!parts[place]) parts[place] = std::make_unique<PartOf<T>>();
        return static_cast<PartOf<T>&>(*parts[place]).value;
    }

private:
    struct AnyPart
    {
        virtual ~AnyPart() = default;
    };
    template <class T> struct PartOf final : AnyPart
    {
        T value{};
    };

    static inline size_t partCount = 0;
    std::vector<std::unique_ptr<AnyPart>> parts;
};

}
