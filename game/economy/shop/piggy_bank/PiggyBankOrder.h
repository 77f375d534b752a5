#pragma once

#include "game/data/PlayerPrefsHelper.h"

/// The last order of a piggy bank, and the last that has come. An order may have to wait for approval. By then the bank can hold less:
/// after the season, in another save, or on another phone, to which the app store may bring it before that has heard of the order.
struct PiggyBankOrder
{
    DESCRIBE_RECORD(PiggyBankOrder, ordered, held, came, brought)

    DateTime ordered, came; // universal: his phones may be in two zones
    int held = 0, brought = 0; // coins

    /// What is still to come.
    int Expected() const { return ordered > came ? held : 0; }
    /// What it should have brought besides.
    int Missing() const { return ordered > came ? 0 : std::max(held - brought, 0); }

    PiggyBankOrder Renewed(int coins) const
    {
        return {PlayerPrefsHelper::Now().ToUniversalTime(), came, std::max(coins, Expected()), brought};
    }
    PiggyBankOrder TakenBack(const PiggyBankOrder& earlier) const { return {earlier.ordered, came, earlier.held, brought}; }
    PiggyBankOrder Arrived(int coins) const
    {
        return {ordered, PlayerPrefsHelper::Now().ToUniversalTime(), held, std::max(coins, Expected())};
    }

    /// What two saves know of it. The one that has not heard of the order may be the one in which it came.
    static PiggyBankOrder Joined(const PiggyBankOrder& one, const PiggyBankOrder& other)
    {
        if (other.ordered > one.ordered) return Joined(other, one);
        if (other.came <= one.ordered) return one;
        return {one.ordered, std::max(one.came, other.came), one.held, std::max(one.came > one.ordered ? one.brought : 0, other.brought)};
    }
};
