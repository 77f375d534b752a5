#pragma once

#include "game/Prelude.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

/// Everything that can stand on a board of this game, and every mission that a level can have, as the level files, the creators and the
/// level editor need them. Each call makes new ones. The kinds of blockers describe themselves (BlockerKind.h): here they only have
/// their places in the editor's lists.
struct Catalogue
{
    template <class T> using Named = IGameInitializer::Named<T>;
    using Details = std::vector<CreatorDetail>;

    static Details Creators(); // what may fall into the board
    static Details Spreaders(); // what piece spreaders spread
    static Details SpecialPieces(); // what panels create
    static Named<Entity> Mysteries(); // what mystery pieces turn into

    /// A prototype of each kind. Creators keep the list, which must outlive them.
    static std::map<EntityIndex, Ref<Entity>> Templates(const Details& creators);

    /// The editor's palette, in the order in which it shows it.
    static std::vector<Ref<Entity>> Palette(const Details& creators);

    static std::map<MissionIndex, Ref<Mission>> MissionTemplates();

    /// The editor's list, which also names the missions in reports. The first entry stands for no mission.
    static Named<Mission> Missions();
};

}
