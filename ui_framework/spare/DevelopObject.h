#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"

// For what templates show to makers only.

/// Hides its node from everybody but testers, each time it is shown.
class CheatObject final : public Engine::Component
{
    DESCRIBE(CheatObject, Component)

protected:
    void OnEnabled() override;
};

/// Decides once, at its start, whether its node is for this player and this build: of the groups that it names, one is enough.
class DevelopObject final : public Engine::Component
{
    DESCRIBE(DevelopObject, Component, type)

public:
    enum TYPE { EDITOR = 1, CHEAT = 2, DEVELOP = 4, ALL = 7 }; // an editor's build, testers, builds that do not ship

protected:
    void OnStarted() override;

private:
    int type = ALL;
};
