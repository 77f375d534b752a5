#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// A level's missions in a row, each with what it still lacks.
class MissionsHolder : public Component
{
    DESCRIBE(MissionsHolder, Component, missionsParent, viewTemplate, marksFulfilled)

public:
    void UpdateMissions(Ptr<Gildrake::IGameController> controller);
    void Clear(); // before its popup goes: the views belong to a pool

private:
    Weak<Node> missionsParent;
    std::string viewTemplate = "MissionFailPopup";
    bool marksFulfilled = true; // with a tick, in place of a 0
};
