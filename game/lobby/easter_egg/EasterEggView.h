#pragma once

#include "engine/core/Random.h"
#include "engine/core/Task.h"
#include "engine/interface/Button.h"
#include "engine/scene/Node.h"

namespace EasterEgg
{

inline bool GetRandomBool() { return Engine::Random::Range(0, 2) == 1; }

/// Over everything else. What it shows goes by itself.
class EasterEggView : public Engine::Component
{
    DESCRIBE(EasterEggView, Component, leftPoints, rightPoints, marshPoints, bigPlane, smallPlane, miniMarsh)

public:
    void ShowRandomPlain();
    void ShowMarshMallow();

private:
    std::vector<Engine::Weak<Engine::Node>> leftPoints, rightPoints, marshPoints;
    // Templates. The big plane looks to the right, the small one to the left.
    std::string bigPlane = "AirplaneBig", smallPlane = "AirplaneSmall", miniMarsh = "MiniMarsh";
};

/// Gives a tester who catches it a few coins.
class EasterEggCoinGetterObject : public Engine::Component
{
    DESCRIBE(EasterEggCoinGetterObject, Component, button)

public:
    void OnClick();

protected:
    void OnCreated() override;

private:
    Engine::Task<> GiveCoins();

    Engine::Weak<Engine::Button> button;
};

}
