#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "game/rules/board/TileFlyawayCalculator.h"

#include <variant>

namespace Custom
{

/// A kind of blocker, described in one place: in its own .cpp. Levels, drawn levels, creators, rockets and the editor find it here.
///
///     static const ListEntry nougat(BlockerKind::All, Nougat::Number, [] { return BlockerKind{.words = {{"nougat"}}, …}; });
struct BlockerKind
{
    /// What a drawn level calls it. Where it has several looks, each has a word.
    struct Word
    {
        std::string_view text;
        int displayType = 0;
    };
    using Worth = std::variant<std::monostate, FlyawayPriorityGroup, FlyawayRating (*)(const FlyawayCandidate&)>;

    std::vector<Word> words;
    Ref<Entity> prototype; // the first of its palette, if it names none
    Worth worthToRockets; // a group if that is the same wherever it stands; none if they do not care

    // These put it at the end of what makers choose from. The kinds without them have a place among others there, in Catalogue.cpp.
    std::vector<Ref<Entity>> palette; // what the editor offers of it
    std::string_view goal; // its name among the goals
    bool countsHits = false; // as a goal. Else it counts those that are gone
    std::string_view rains; // the sprite by which a creator tells that it makes the prototype

    const Ref<Entity>& Prototype() const { return prototype ? prototype : palette.at(0); }
    EntityIndex Index() const { return Prototype()->Index(); }

    static inline Handlers<BlockerKind(), EntityIndex> All;
};

}
