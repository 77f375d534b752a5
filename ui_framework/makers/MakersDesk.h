#pragma once

#include "engine/core/Vector.h"

/// What a page for makers wants as long as it is open: a wide window, the game's usual speed, and hot keys that rest while a popup is open.
class MakersDesk
{
public:
    static constexpr Engine::Vector2 WindowSize{1600, 900};

    MakersDesk();
    ~MakersDesk();
    MakersDesk(const MakersDesk&) = delete;

    void Update() const; // in each frame
    static bool IsOpen() { return open > 0; }

private:
    const Engine::Vector2 formerSize;
    static inline int open = 0;
};
