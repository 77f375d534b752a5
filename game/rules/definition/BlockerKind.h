#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "game/rules/board/TileFlyawayCalculator.h"

#include <variant>

namespace Custom
{

/// A kind of blocker, described in one place: in its own .cpp. Levels, drawn levels, rockets and the editor find it here.
///
///     static const ListEntry carousel(BlockerKind::All, CarouselIndex, [] { return BlockerKind{.words = {{"carousel"}}, …}; });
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
    std::vector<Ref<Entity>> palette; // what the editor offers of it. Catalogue.cpp arranges the kinds that have a place among others
    std::string_view goal; // its name in the editor's list; none when it is no goal, or is arranged there too
    bool countsHits = false; // as a goal. Else it counts those that are gone
    Worth worthToRockets; // a group if that is the same wherever it stands; none if they do not care

    const Ref<Entity>& Prototype() const { return prototype ? prototype : palette.at(0); }
    EntityIndex Index() const { return Prototype()->Index(); }

    static inline Handlers<BlockerKind(), EntityIndex> All;
};

}
