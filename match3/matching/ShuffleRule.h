#pragma once

#include "match3/model/BoardArea.h"
#include "match3/model/ColorIndex.h"
#include "match3/play/AfterMatchStep.h"
#include "match3/play/ChangeReasons.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/PlayEvents.h"

namespace Gildrake
{

class MatchCondition;

class ShuffleReason : public Reason<ShuffleReason>
{
public:
    using Reason::Reason;
    static const ShuffleReason NONE, NO_MATCH, ABILITY;
};
inline constexpr ShuffleReason ShuffleReason::NONE{None}, ShuffleReason::NO_MATCH{1}, ShuffleReason::ABILITY{2};

/// One step of a shuffle: what stood on one tile stands on another now. Each tile that takes part is once the one, once the other.
struct ShuffleHistory
{
    Ref<Tile> from, to;
    std::vector<Ref<Entity>> shuffleEntities;
    bool colorChanged = false; // with new colours
};
using ShuffleHistories = std::vector<ShuffleHistory>;

struct IShuffleEvent : ISubjectEvent
{
    virtual void OnShuffleFailed() = 0;
};

/// Mixes the pieces until the player has a move again.
class IShuffleRule : public Object
{
public:
    /// With isUnstable the new board has a match ready, otherwise it has none. GAME_OVER when there is no such board.
    virtual Task<StepResult> Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable) = 0;
};

/// Tries on a copy of the level, and repeats on the level itself what came out well. A rule says what it accepts.
class BaseShuffleRule : public IShuffleRule
{
public:
    static constexpr int AttemptCount = 100;
    static constexpr int FirstAttemptWithNewColors = 50;

    Task<StepResult> Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable) override;

    /// Moves the pieces of these tiles round in one random circle; nothing when none can be moved.
    static ShuffleHistories ShufflePosition(const std::vector<Tile*>& playingTiles, GildrakeRandom& random,
                                            const std::function<ColorIndex()>& randomColorPickFunc, bool changeColor);

    /// Repeats on the level what was done on its copy.
    static ShuffleHistories CopyEntitiesFromCloned(const ShuffleHistories& clonedHistory, IPlayGameController& controller);

    /// Up to AttemptCount shuffles of copies, until accept takes one; then the level's own board is shuffled the same way.
    /// Nothing when none was good enough.
    using Accept = std::function<bool(IPlayGameController& clone, ShuffleHistories& histories)>;
    static ShuffleHistories Try(IPlayGameController& controller, const Accept& accept);

    /// The player has a move there, and a match is ready or not, as it was asked for.
    static bool IsPlayable(IPlayGameController& controller, const std::optional<BoardArea>& boardArea, bool isUnstable);

protected:
    virtual bool IsGood(IPlayGameController& clone, ShuffleHistories& histories, bool isUnstable) = 0;

    /// Shuffles the level, as IsGood accepts it. Nothing when it cannot be.
    virtual ShuffleHistories FindShuffle(IPlayGameController& controller, bool isUnstable);
};

class ShuffleRuleBasic : public BaseShuffleRule
{
protected:
    bool IsGood(IPlayGameController& clone, ShuffleHistories& histories, bool isUnstable) override;
};

/// A board without a move gets one: some pieces change their colours to a pattern that is one swap away from a match.
class ShuffleRuleMatch3InjectCondition : public BaseShuffleRule
{
public:
    static bool InjectCondition(IPlayGameController& controller, const BoardArea& boardArea, ShuffleHistories& shuffleHistories,
                                const std::vector<Ref<MatchCondition>>& conditions);

    /// Paints the pattern in one colour, and other shuffled pieces so that nothing matches by itself. False when that cannot be.
    static bool ValidateEntitiesColor(IPlayGameController& controller, const BoardArea& boardArea, ShuffleHistories& shuffleHistories,
                                      std::span<const int> injectIndices);

protected:
    bool IsGood(IPlayGameController& clone, ShuffleHistories& histories, bool isUnstable) override;
};

class ZeroShuffleRule final : public IShuffleRule
{
public:
    Task<StepResult> Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable) override
    {
        return Task<StepResult>::Done(StepResult::FINISHED);
    }
};

/// Shuffles by the game's rule, and tells those who listen when it failed.
struct ShuffleImplementation
{
    static Task<StepResult> Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable);
};

}
