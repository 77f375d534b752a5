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
    static HeapObject& Create(std::string_view kind, float size, Ptr<Node> parent);

    MeshRenderer& Look() const { return *look; }
    RigidBody& Body() const { return *body; }
    float Radius() const;

    /// It leaves the heap, and what lay on it falls; or it comes back.
    void SetInHeap(bool value);

private:
    Weak<MeshRenderer> look;
    Weak<RigidBody> body;
};

/// The box in which the sweets of a level lie. Its node's rectangle is the opening, and z leads down into it.
class Heap : public Component
{
    DESCRIBE(Heap, Component, depth)

public:
    static constexpr const char* ObjectLayer = "Match3DEntity"; // of all that a finger can take

    float Depth() const { return depth; }
    const std::vector<Ref<HeapObject>>& Objects() const { return objects; }
    HeapObject& Add(std::string_view kind, float size = 1);
    void Clear();

    /// Lays all above the box, shuffled and turned at random: side by side, and each layer above the tallest of the one below.
    void Stack();
    /// Lays them side by side on the floor, each showing its face.
    void Spread();
    /// Ends when all lie still, which takes three seconds at most.
    Task<> Drop();
    static constexpr float LongestDrop = 2.9f;

    /// What lies under a point of the screen, or so near that a finger means it.
    HeapObject* At(const MeshScene& scene, Vector2 screen, float fingerRadius = 20) const;
    /// While it is set, only what is on this layer can be touched.
    void SetTouchLayer(std::string_view value = ObjectLayer) { touchLayer = value; }

    /// What nothing lies on: the first under each point of a grid.
    std::vector<HeapObject*> Uncovered() const;

protected:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void BuildWall(Vector3 middle, Vector3 size);
    Vector3 SizeOf(const HeapObject& object) const; // as it is turned

    float depth = 320;
    std::string_view touchLayer = ObjectLayer;
    Weak<PhysicsSpace> space;
    std::vector<Ref<HeapObject>> objects;
};

}
