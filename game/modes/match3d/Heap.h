#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/physics/RigidBody.h"
#include "game/Prelude.h"

namespace Custom::Match3D
{

/// A sweet of the heap: what is seen of it, and what of it is touched.
class HeapObject : public Component
{
    DESCRIBE(HeapObject, Component)

public:
    static HeapObject& Create(std::string_view kind, Ptr<Node> parent);

    MeshRenderer& Look() const { return *look; }
    RigidBody& Body() const { return *body; }
    float Radius() const;
    float DefaultScale() const; // in the heap

    /// Whether it lies in the heap, or falls onto it. What lay on one that leaves falls.
    bool IsInHeap() const { return isInHeap; }
    void SetInHeap(bool value);

    /// A magnet holds it, on a layer of its own: it moves only with its node, through all the others, and no finger takes it.
    void OnMagnet(std::string_view layer);

private:
    friend class Heap;
    Weak<MeshRenderer> look;
    Weak<RigidBody> body;
    bool isInHeap = true;
};

/// The box in which the sweets of a level lie. Its node's rectangle is the opening, and z leads down into it.
class Heap : public Component
{
    DESCRIBE(Heap, Component)

public:
    float Depth() const; // of its floor
    const std::vector<Ref<HeapObject>>& Objects() const { return objects; }
    HeapObject& Add(std::string_view kind);
    void Clear();

    /// Lays all above the box, shuffled and turned at random: side by side, and each layer above the tallest of the one below.
    void Stack();
    /// Lays them side by side on the floor, in their order, turned at random.
    void Spread();
    /// Ends when all lie still, which takes three seconds at most.
    Task<> Drop();
    static constexpr float LongestDrop = 2.9f;

    /// One more falls onto the others, somewhere.
    void DropMore(HeapObject& object);
    /// One that was taken flies back, through all that is in its way, and lands on top.
    Task<> TakeBack(Ref<HeapObject> object);
    /// Throws all of them up, so that they come to lie in another way.
    Task<> Shuffle();

    /// What lies under a point of the screen, or so near that a finger means it.
    HeapObject* At(const MeshScene& scene, Vector2 screen) const;
    void SetTaught(bool value) { isTaught = value; } // only what is on the lesson's layer can be touched

    /// What nothing lies on: the first under each point of a grid.
    std::vector<HeapObject*> Uncovered() const;

protected:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void BuildWall(std::string_view layer, Vector3 middle, Vector3 size);
    Vector3 SizeOf(const HeapObject& object) const; // as it is turned
    void SetGravity(float scale);
    bool IsStill() const;
    Task<> Settle();

    bool isTaught = false;
    Weak<PhysicsSpace> space;
    std::vector<Ref<HeapObject>> objects;
};

}
