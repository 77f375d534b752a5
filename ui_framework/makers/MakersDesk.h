#pragma once

#include "engine/core/Vector.h"

/// What a page for makers wants as long as it is open: a wide window, the game's usual speed, and the right mouse button for itself.
class MakersDesk
{
public:
    static constexpr Engine::Vector2 WindowSize{1600, 900};

    MakersDesk();
    ~MakersDesk();
    MakersDesk(const MakersDesk&) = delete;

private:
    const Engine::Vector2 formerSize;
};
