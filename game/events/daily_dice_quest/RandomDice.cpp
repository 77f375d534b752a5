/*
 * Throws dice so that they land on given faces. ThrowDice checks the faces and lets Record step
 * the physics to rest without waiting for a frame, so none of it is seen. While the bodies still
 * lie in their final poses, TurnFace turns the cubes inside them. Show then puts the nodes through
 * the recorded poses over real frames and reports hits and stops. The bodies are let go only for
 * Record and held again before Show.
 */
#include "game/events/daily_dice_quest/RandomDice.h"

#include "engine/core/Clock.h"
#include "engine/scene/Layers.h"

namespace Custom::RandomDice
{

REGISTER(DiceObject)
REGISTER(DiceManager)

// ---- a die

static Vector3 NormalOf(int face)
{
    // In the body's own axes, with face 1 at index 0: 2 is {0, 1, 0} and 5, opposite it, {0, -1,
    // 0}.
    constexpr std::array<Vector3, DiceObject::FaceCount> normals{{{0, 0, -1}, {0, 1, 0}, {-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 0, 1}}};
    return normals.at(size_t(face - 1));
}

void DiceObject::OnCreated()
{
    const int layer = Layers::Number(DiceLayer);
    GetNode().SetLayer(layer);
    const Ref<Node> shown = Node::Create("Cube", GetNode());
    shown->SetLayer(layer);
    cube = shown;
    const Ref<Mesh> look = Mesh::Named(mesh);
    shown->SetScale(edge / look->Size().x);
    shown->Add<MeshRenderer>().SetMesh(look);
    body = &GetNode().Add<RigidBody>();
    body->SetSolid(Solid::Box({edge, edge, edge}, edge * 0.12f)).SetSurface(0.6f, 0.55f).SetDrag(0.05f, 0.25f).SetHeld(true);
}

int DiceObject::TopFace(Vector3 up) const
{
    int top = 1;
    for (int face = 2; face <= FaceCount; ++face)
        if (Dot(GetNode().Rotation() * NormalOf(face), up) > Dot(GetNode().Rotation() * NormalOf(top), up)) top = face;
    return top;
}

// 0.998 lets the face lean by about 3.6 degrees from up.
bool DiceObject::LiesFlat(Vector3 up) const { return Dot(GetNode().Rotation() * NormalOf(TopFace(up)), up) > 0.998f; }

bool DiceObject::IsStopped() const
{
    constexpr float speed = 6, spin = 0.15f;
    // A die that still creeps or trembles a little counts as stopped, or Record might run on after
    // the throw looks over.
    return body->IsResting() || (body->Velocity().Length() <= speed && body->Spin().Length() <= spin);
}

void DiceObject::ResetFaces() { cube->SetLocalRotation({}); }

void DiceObject::TurnFace(int wanted, int inPlaceOf)
{
    const Vector3 from = NormalOf(wanted), to = NormalOf(inPlaceOf);
    const float cosine = Dot(from, to);
    // The wanted face is there already, and Cross would give no axis.
    if (cosine > 0.5f) return;
    const bool isOpposite = cosine < -0.5f;
    // The cross product of opposite normals is zero, so the components are shifted round to get a
    // perpendicular axis: for 1 in place of 6, {0, 0, -1} gives {0, -1, 0}. The result is right
    // only on a cube that ResetFaces has straightened.
    const Vector3 axis = isOpposite ? Vector3(from.y, from.z, from.x) : Cross(from, to);
    cube->SetLocalRotation(Quaternion::AngleAxis(isOpposite ? 180 : 90, axis) * cube->LocalRotation());
}

// ---- a throw

Task<> DiceManager::ThrowDice(std::vector<int> faces)
{
    const auto isFace = [](int face) { return face >= 1 && face <= DiceObject::FaceCount; };
    if (!Assertion::Check(faces.size() == diceObjects.size(), "DiceCount 와 길이가 같아야 합니다")) co_return;
    if (!Assertion::Check(std::ranges::all_of(faces, isFace), "index error!! oneBasedDestFaceIndexes 리스트엔 1 ~ diceFaceCount 까지의 "
                                                              "숫자만 들어올 수 있습니다."))
        co_return;

    showing.Renew();
    PhysicsSpace& space = *GetNode().Get<PhysicsSpace>();
    const Vector3 up = -space.Gravity().Normalized();
    const auto liesFlat = [&](const Weak<DiceObject>& die) { return die->LiesFlat(up); };
    constexpr int mostTries = 8; // one that leans on the other or on a wall is thrown again
    Recording recording;
    // The first pass always records; after the eighth the last recording is shown even if a die
    // still leans.
    for (int tries = 0; tries == 0 || (tries < mostTries && !std::ranges::all_of(diceObjects, liesFlat)); ++tries)
        recording = Record(space);
    for (size_t i = 0; i < faces.size(); ++i)
    {
        diceObjects[i]->Body().SetHeld(true);
        diceObjects[i]->TurnFace(faces[i], diceObjects[i]->TopFace(up));
    }
    co_await Show(std::move(recording)).OrThrow();
}

auto DiceManager::Record(PhysicsSpace& space) const -> Recording
{
    const unsigned walls = Layers::Mask({DiceObject::WallLayer}), dice = Layers::Mask({DiceObject::DiceLayer});
    for (size_t i = 0; i < diceObjects.size(); ++i)
    {
        DiceObject& die = *diceObjects[i];
        const InitialState start = GetInitialState(int(i));
        die.ResetFaces();
        die.GetNode().SetLocalPosition(start.position);
        die.GetNode().SetRotation(start.rotation);
        die.Body().SetHeld(false);
        die.Body().SetVelocity(start.velocity);
        die.Body().SetSpin(start.spin);
    }

    struct Contacts
    {
        bool floor = false, dice = false;
    };
    std::vector<Contacts> before(diceObjects.size());
    Recording recording;
    for (int frame = 0; frame <= MaxFrame; ++frame)
    {
        bool isOver = true;
        std::vector<RecordedFrame>& now = recording.emplace_back();
        for (size_t i = 0; i < diceObjects.size(); ++i)
        {
            const DiceObject& die = *diceObjects[i];
            const Contacts contacts = frame == 0 ? Contacts() : Contacts{die.Body().Touches(walls), die.Body().Touches(dice)};
            now.push_back({die.GetNode().LocalPosition(), die.GetNode().Rotation(), contacts.floor && !before[i].floor,
                           contacts.dice && !before[i].dice, die.IsStopped()});
            isOver &= now.back().isNotMoving;
            before[i] = contacts;
        }
        // Leaving before the next step keeps the bodies in the pose recorded last, which TopFace
        // reads in ThrowDice.
        if (isOver) break;
        space.Step();
    }
    return recording;
}

Task<> DiceManager::Show(Recording recording)
{
    const Cancellation::Token token = showing.GetToken();
    float left = 0; // until the next picture
    for (size_t frame = 0; frame < recording.size(); ++frame)
    {
        for (size_t i = 0; i < diceObjects.size(); ++i)
        {
            DiceObject& die = *diceObjects[i];
            const RecordedFrame& now = recording[frame][i];
            die.GetNode().SetLocalPosition(now.position);
            die.GetNode().SetRotation(now.rotation);
            if (now.isContactWithFloor) die.OnCollisionWithFloor();
            if (now.isContactWithDice) die.OnCollisionWithOtherDice();
            // Only at the change, so a die that is knocked on and stops again reports it twice.
            if (frame > 0 && now.isNotMoving && !recording[frame - 1][i].isNotMoving) die.OnStopped();
        }
        const float length = RecordingDeltaTime(); // it may change on the way
        // What is left carries over. With pictures of 1/120 s on frames of 1/60 s it falls to
        // -1/120 after one wait, and the next picture needs none. The hundredth keeps a rounding
        // error from costing a whole frame.
        for (left += length; left > length / 100; left -= Frame.Delta) co_await Frame.Next(token);
    }
}

}
