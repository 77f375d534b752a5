#pragma once

#include "engine/core/Random.h"
#include "engine/core/Task.h"
#include "engine/interface/Button.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

namespace EasterEgg
{

inline bool GetRandomBool() { return Random::Range(0, 2) == 1; }

/// Over everything else. What it shows goes by itself.
class EasterEggView : public Component
{
    DESCRIBE(EasterEggView, Component, leftPoints, rightPoints, marshPoints, bigPlane, smallPlane, miniMarsh)

public:
    void ShowRandomPlain();
    void ShowMarshMallow();

private:
    std::vector<Weak<Node>> leftPoints, rightPoints, marshPoints;
    // Templates. The big plane looks to the right, the small one to the left.
    std::string bigPlane = "AirplaneBig", smallPlane = "AirplaneSmall", miniMarsh = "MiniMarsh";
};

/// Gives a tester who catches it a few coins.
class EasterEggCoinGetterObject : public Component
{
    DESCRIBE(EasterEggCoinGetterObject, Component, button)

public:
    void OnClick();

protected:
    void OnCreated() override;

private:
    Task<> GiveCoins();

    Weak<Button> button;
};

}
