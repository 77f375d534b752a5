#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// In a popup about a level: the character who stands beside its board, in a state of his animator. See the template of this name.
class LevelFriend : public Component
{
    DESCRIBE(LevelFriend, Component, mood)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string mood = "idle";
    Weak<Node> figure;
};
