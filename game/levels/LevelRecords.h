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

/// Whatever counts levels and their ends enters itself here: events, the season, analytics, the cloud. They hear of every kind of level but
/// the mini games, which keep their own.
struct LevelRecords
{
    static inline OrderedList<void(const PlayPageParam& level, PlayGameController& controller)> Started;
    /// The board has come to its end, and no bonus time has begun. Of trials in the editor too, and again when the player went on with more
    /// moves; of no solver.
    static inline OrderedList<void(const GameEndResult&, PlayGameController&)> PlayedOut;
    static inline OrderedList<void(int addMoveCount)> Continued;

    // ---- its end
    enum class Phase {
        Counts, // while it is known what was used, and before it is progress: an event that opens with this level does not count it
        Progress, // he has come further
        Earns, // by it
        Reports, // to those who measure; what was used in the level is forgotten then
        Asks, // him something, and may take its time
    };
    static inline OrderedList<void(const GameEndResult&), Phase> Cleared; // an ordinary level
    static inline OrderedList<Task<>(GameEndResult), Phase> Failed; // an ordinary level, for good; the fail popup waits for them
    static inline OrderedList<void(const GameEndResult&), Phase> Quit; // the player gave up a level of any kind

    /// However it ended, after Cleared but before Failed or Quit.
    static inline OrderedList<void(const GameEndResult&, Ptr<PlayGameController>), Phase> Ended;
};

}
