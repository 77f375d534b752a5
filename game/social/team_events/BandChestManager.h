/*
 * Holds one event state and one progress for the whole program, in static fields that the banner
 * and the popups read. Both are default-constructed until they are first set, and a setter
 * replaces the whole value.
 */
#pragma once

#include "foundation/logging/Q7NLogger.h"
#include "platform/team_events/Records.h"

namespace Custom
{

/// The event of the team's chest that its screens show. Whoever starts one sets its state before he opens them.
class BandChestManager
{
public:
    using BandChestState = Q7NPlatform::BandChest::BandChestState;
    using BandChestProgress = Q7NPlatform::BandChest::BandChestProgress;

    // The reference is to the shared field itself, so it shows a later SetState too. Copy what
    // must stay the same across a wait, as the popups do with EventId.
    static const BandChestState& State() { return state; }
    static const BandChestProgress& Progress() { return progress; }

    static void SetState(BandChestState newState)
    {
        Q7NPlatform::Diagnostics::Assertion::Check(newState.HasData(),
                                                   "BandChestManager :: SetState :: newState.EventId is null or empty or whitespace.");
        state = std::move(newState);
    }
    static void SetProgress(BandChestProgress newProgress)
    {
        Q7NPlatform::Diagnostics::Assertion::Check(newProgress.HasData(),
                                                   "BandChestManager :: SetProgress :: newProgress.TeamId is null or empty or whitespace.");
        progress = std::move(newProgress);
    }

private:
    [[clang::no_destroy]] static inline BandChestState state;
    [[clang::no_destroy]] static inline BandChestProgress progress;
};

}
