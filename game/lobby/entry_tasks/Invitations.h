#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"

/// Keeps an entry into the lobby short. What can as well come another time, an invitation, an offer or a lesson, asks for its turn before
/// it opens by itself:
///     if (CanJoin() && Invitations::TakeTurn()) co_await Offer();
/// There is room for one in each entry, and for none when the lobby is only drawn anew. Back from a level there is none once anything else
/// has opened, for rewards and results wait for nobody; and who was sent away the last time comes before the others.
class Invitations
{
public:
    static bool TakeTurn(); // of the entry step that runs

    /// What opens in this entry or not for a long time, and why. Back from a level, the others make way for the first of these that is due:
    /// it answers with the name of its step.
    enum class Cause { Result, Honour, WayBack, Question };
    static inline OrderedList<const char*(), Cause> Alone;

    /// For an offer that cannot say whether it is due before it opens.
    static bool IsNobodyElseThere() { return !hasOpened && turn.empty(); }

private:
    friend class LevelPageEnterTask;
    static void Begin(bool isFromLevel);
    static Task<> SeeWhatElseOpens(Cancellation::Token entry);

    static inline bool hasOpened = false, isBackFromLevel = false;
    static inline std::string turn; // the step that comes before all others in this entry
};
