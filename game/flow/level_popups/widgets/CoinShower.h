#pragma once

#include "engine/text/Text.h"

/// Coins that leap out of something and gather in a heap, whose count climbs as they land. It only shows: they are booked already.
class CoinShower : public Engine::Component
{
    DESCRIBE(CoinShower, Engine::Component, mold, heap, countText)

public:
    void Rain(int amount, Engine::Vector3 from);

private:
    void Land(int sum);

    Engine::Weak<Engine::Node> mold, heap; // the coins are copies of the mold, beside it
    Engine::Weak<Engine::Text> countText;
};
