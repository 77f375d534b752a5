#pragma once

#include "engine/core/OrderedList.h"
#include "game/levels/GameEndResult.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

/// A level that knows how often its board was shuffled.
class ICountsShuffles
{
public:
    virtual int ShuffleCount() const = 0;

protected:
    ~ICountsShuffles() = default;
};

/// Whatever counts levels and their ends enters itself here: events, the season, analytics, the cloud.
struct LevelRecords
{
    static inline OrderedList<void(const PlayPageParam& level, PlayGameController& controller)> Started;
    /// The board has come to its end, and no bonus time has begun. Of trials in the editor too, and again when the player went on with more
    /// moves; of no solver.
    static inline OrderedList<void(const GameEndResult&, PlayGameController&)> PlayedOut;
    static inline OrderedList<void(int addMoveCount)> Continued;
    /// An ordinary level. Before PlaceOfProgress it is not the player's highest yet, so an event that opens with it does not count it.
    static inline OrderedList<void(const GameEndResult&)> Cleared;
    static constexpr int PlaceOfProgress = 55;
    static inline OrderedList<Task<>(GameEndResult)> Failed; // an ordinary level, for good; the fail popup waits for them
    static inline OrderedList<void(const GameEndResult&)> Quit; // the player gave up a level of any kind

    /// However it ended, after Cleared but before Failed or Quit.
    static inline OrderedList<void(const GameEndResult&, Ptr<PlayGameController>)> Ended;
};

}
