#pragma once

#include "engine/store/TemporaryFolder.h"

namespace Sandbox
{

/// Plays instead of the player while it lives: somebody who has cleared some levels and has agreed to the terms, with a phone and servers
/// of his own. They are set like those of this desk. Nothing of the real player's is touched, and his game may run meanwhile.
class Visitor
{
public:
    /// Before the game starts; and it is to end first.
    Visitor();
    ~Visitor();

    static constexpr int ClearedLevels = 120; // most events and offers are open by then

private:
    const Engine::TemporaryFolder folder{"marzipan-visitor"};
};

}
