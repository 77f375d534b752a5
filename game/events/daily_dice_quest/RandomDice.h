#pragma once

#include "engine/core/Cancellation.h"
#include "engine/drawing/Mesh.h"
#include "engine/physics/RigidBody.h"
#include "game/Prelude.h"

/// Dice that fall as dice do, and yet show what was decided before: a throw is run through before anybody sees it, the cube of each die is
/// turned inside its body so that the wanted face comes up, and then the throw is shown.
namespace Custom::RandomDice
{

/// A die: the body that falls, and the cube that is seen of it. Its mesh has the one in front, the two on top and the three on its left,
/// and opposite faces add up to seven.
class DiceObject : public Component
{
    DESCRIBE(DiceObject, Component, mesh, edge)

public:
    static constexpr int FaceCount = 6;
    static constexpr const char *DiceLayer = "Dice", *WallLayer = "DiceWall";

    RigidBody& Body() const { return *body; }
    int TopFace(Vector3 up) const; // of its body, 1 to 6, as if the cube were not turned
    bool LiesFlat(Vector3 up) const;
    bool IsStopped() const;

    void ResetFaces();
    void TurnFace(int wanted, int inPlaceOf);

    // While a throw is shown.
    virtual void OnCollisionWithFloor() {}
    virtual void OnCollisionWithOtherDice() {}
    virtual void OnStopped() {}

protected:
    void OnCreated() override;

private:
    std::string mesh;
    float edge = 92;
    Weak<RigidBody> body;
    Weak<Node> cube;
};

/// Throws its dice. They fall in the space of its node, with walls on DiceObject::WallLayer.
class DiceManager : public Component
{
    DESCRIBE(DiceManager, Component, diceObjects)

public:
    /// Ends when the dice have come to rest, each with its face up: 1 to 6.
    Task<> ThrowDice(std::vector<int> faces);

protected:
    struct InitialState
    {
        Vector3 position, velocity, spin;
        Quaternion rotation;
    };
    virtual InitialState GetInitialState(int number) const = 0;
    virtual float RecordingDeltaTime() const { return PhysicsSpace::StepLength; } // from picture to picture

    void OnDisabled() override { showing.Cancel(); }

    std::vector<Weak<DiceObject>> diceObjects;

private:
    static constexpr int MaxFrame = 600;
    struct RecordedFrame
    {
        Vector3 position;
        Quaternion rotation;
        bool isContactWithFloor = false, isContactWithDice = false; // which has just begun
        bool isNotMoving = false;
    };
    using Recording = std::vector<std::vector<RecordedFrame>>; // by time, then by die

    Recording Record(PhysicsSpace& space) const;
    Task<> Show(Recording recording);

    Cancellation showing;
};

}
