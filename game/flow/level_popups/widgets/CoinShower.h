#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

/// Coins that leap out of something and gather in a heap, whose count climbs as they land. It only shows: they are booked already.
class CoinShower : public Component
{
    DESCRIBE(CoinShower, Component, mold, heap, countText)

public:
    void Rain(int amount, Vector3 from);

private:
    void Land(int sum);

    Weak<Node> mold, heap; // the coins are copies of the mold, beside it
    Weak<Text> countText;
};
