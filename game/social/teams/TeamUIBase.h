#pragma once

#include "engine/scene/Node.h"

/// One of the views between which the team's tab changes.
class TeamUIBase : public Engine::Component
{
    DESCRIBE(TeamUIBase, Engine::Component)

public:
    void Activate() { GetNode().SetActive(true); } // it fills itself as it is enabled
    void Deactivate() { GetNode().SetActive(false); }
    virtual void Redraw() {}

protected:
    static constexpr int FewestCharacters = 3; // of a team's name
};
