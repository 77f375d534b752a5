#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "game/rules/board/FlyawayPriority.h"
#include "match3/model/EntityIndex.h"

namespace Custom
{

/// A kind of blocker, described in one place: in its own .cpp. Levels, the editor's palette and goals, drawn levels and rockets find it
/// here, and need no lines of their own.
///
///     static const ListEntry carousel(BlockerKind::All, CarouselIndex, [] { return BlockerKind{.word = "carousel", …}; });
///
/// Kinds that differ in more than this, and those that came before it, stand in Catalogue.cpp, SketchWords.cpp and
/// TileFlyawayCalculator.cpp.
struct BlockerKind
{
    std::string_view word; // in drawn levels
    std::vector<Ref<Entity>> palette; // the first one is the prototype
    std::string_view goal; // its name in the editor's list; none when it is no goal
    bool countsHits = false; // as a goal. Else it counts those that are gone
    FlyawayPriorityGroup (*WorthToRockets)(Entity& entity) = nullptr; // as it stands now

    static inline Handlers<BlockerKind(), EntityIndex> All;
};

}
