#pragma once

#include "game/modes/match3d/Heap.h"

namespace Custom::Match3D
{

/// Where a sweet is in the world, how it is turned, and how large it is.
struct Pose
{
    static Pose Of(const HeapObject& object);
    void GiveTo(HeapObject& object) const;
    Pose Towards(const Pose& goal, float part) const; // the shorter way round

    Vector3 position;
    Quaternion rotation;
    float size = 1;
};

/// Moves sweets into the tray, and in it. They go wherever their goal is by then; when they have none any more, they stay where they are.
class Match3DFlyAnimator
{
public:
    using Goal = std::function<std::optional<Pose>()>;

    /// It grows where it is, then turns and flies, ever faster. To another goal it goes on at the pace of the first.
    static Task<> Fly(Ref<HeapObject> object, Goal goal);
    static Task<> Slide(Ref<HeapObject> object, Goal goal); // from slot to slot
};

}
