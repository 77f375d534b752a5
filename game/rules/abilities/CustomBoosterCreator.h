#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "match3/abilities/BoosterCreator.h"

namespace Custom
{

/// Turns pieces of the board into the boosters that wait with a listener. Lines turn towards what the player needs.
struct CustomBoosterCreator
{
    using TileTest = std::function<bool(const Tile&)>;

    /// Ends when all that were placed have been shown, and without a view at once.
    static Task<> CreateIf(TileTest canCreate, IPlayGameController& controller, IBoosterCreatorListener& listener,
                           CreateBoosterReason reason);
    static Task<> Create(IPlayGameController& controller, IBoosterCreatorListener& listener, CreateBoosterReason reason)
    {
        return CreateIf(CanCreateBooster, controller, listener, reason);
    }
    static bool CanCreateBooster(const Tile& tile); // a coloured piece without a lock

    /// One of the matches that the player could make now, and whether a booster can come without taking it from him.
    static std::set<const Tile*> TilesOfAnyMatch(IPlayGameController& controller);
    static bool CanCreateBoosterBeside(const std::set<const Tile*>& match, const Tile& tile);

    static Task<> CreateBooster(Tile& tile, IPlayGameController& controller, Ref<Entity> booster, IBoosterCreatorListener& listener,
                                CreateBoosterReason reason);

    /// Hear of every booster that is placed on the player's board, whoever brings it: he himself, his companion or a streak.
    static inline OrderedList<void(Entity& booster)> OnCreateBooster;
    /// Says it to them. A copy of the board, on which a solver tries moves out, has nobody.
    static void Tell(const IPlayGameController& controller, Entity& booster);
};

}
