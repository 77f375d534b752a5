/*
 * Gives each kind of board change its own type of integer reason. The kinds derive from one
 * template that is instantiated on the kind itself, so a hide reason and a swap reason that both
 * hold 1 are unrelated types and can't be compared or passed for one another. A game adds a reason
 * by constructing one explicitly from a number that its kind doesn't use yet.
 */
#pragma once

namespace Gildrake
{

/// Why something happened on the board, for the view that shows it. Each kind has its own known reasons,
/// and a game may add more.
template <class Kind> class Reason
{
public:
    explicit constexpr Reason(int value) : value(value) {}

    constexpr int Value() const { return value; }
    constexpr bool operator==(const Reason&) const = default;

protected:
    // The smallest int keeps "no reason" apart from the named reasons, which count up from 1. An
    // added reason must not take it.
    static constexpr int None = std::numeric_limits<int>::min();

private:
    int value;
};

struct HideReason : Reason<HideReason>
{
    using Reason::Reason;
    // Only declared here, because the struct is still incomplete inside its own body; the inline
    // constexpr definitions below supply the values.
    static const HideReason NONE, BOSS_MOVE;
};
inline constexpr HideReason HideReason::NONE{None}, HideReason::BOSS_MOVE{1};

struct MakeEntityReason : Reason<MakeEntityReason>
{
    using Reason::Reason;
    static const MakeEntityReason NONE, SPREAD, MATCH, GROW, PROPAGATE, CLIMBER, MAKE_COVER, SPECIAL_PIECE_CREATOR_PANEL, CREATE;
};
inline constexpr MakeEntityReason MakeEntityReason::NONE{None}, MakeEntityReason::SPREAD{1}, MakeEntityReason::MATCH{2},
    MakeEntityReason::GROW{3}, MakeEntityReason::PROPAGATE{4}, MakeEntityReason::CLIMBER{5}, MakeEntityReason::MAKE_COVER{6},
    MakeEntityReason::SPECIAL_PIECE_CREATOR_PANEL{7}, MakeEntityReason::CREATE{8};

struct SwapReason : Reason<SwapReason>
{
    using Reason::Reason;
    static const SwapReason NONE, USER_INPUT, ROLLBACK, CLIMBER, FOLLOWER, MERGE;
};
inline constexpr SwapReason SwapReason::NONE{None}, SwapReason::USER_INPUT{1}, SwapReason::ROLLBACK{2}, SwapReason::CLIMBER{3},
    SwapReason::FOLLOWER{4}, SwapReason::MERGE{5};

struct CreateBoosterReason : Reason<CreateBoosterReason>
{
    using Reason::Reason;
    static const CreateBoosterReason NONE, BOOSTER_STEP, BONUS_TIME;
};
inline constexpr CreateBoosterReason CreateBoosterReason::NONE{None}, CreateBoosterReason::BOOSTER_STEP{1},
    CreateBoosterReason::BONUS_TIME{2};

}
