/*
 * Throws two dice over the board and shows their sum. OnCreated() encloses the stage with a floor
 * and four walls, GetInitialState() gives each die a random start, and DiceManager's ThrowDice()
 * runs the throw towards the wanted faces. Throw() moves the view back meanwhile and places the
 * sum once the dice are done. WarmUp() and Throw() both switch the stage on, and Hide() ends it.
 * Negative z is up, away from the floor at 0.
 */
#include "game/events/daily_dice_quest/DiceStage.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/scene/Layers.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"

namespace Custom::DailyDiceQuest
{

REGISTER(SugarDie)
REGISTER(DiceStage)

// ---- a die

void SugarDie::OnCollisionWithFloor()
{
    SimpleSound::Play("board_game_dice_roll");
    VibrationHelper::VibrateLevel1();
    // The smoke is optional; a die without it still sounds and vibrates.
    if (!smoke) return;
    smoke->GetNode().SetPosition(GetNode().Position());
    smoke->Play();
}

void SugarDie::OnCollisionWithOtherDice() { SimpleSound::Play("board_game_dice_roll"); }

// ---- the stage. Its ground is the plane of the board, and up is towards the player

static constexpr float unit = 64; // of a throw's numbers
// Already in the stage's own measure, so unlike the velocities it is not multiplied by unit.
static constexpr float height = 260;

void DiceStage::OnCreated()
{
    constexpr float thick = 200, tall = 3000;
    const Rect area = GetNode().LocalRect();
    const Vector2 middle = area.Center();
    // The middle lies half the thickness below the board, so the floor's upper face is exactly at
    // z = 0.
    BuildWall({middle.x, middle.y, thick / 2}, {area.width + 2 * thick, area.height + 2 * thick, thick});
    for (const float side : {-1.f, 1.f})
    {
        // The inner face stands on the edge of the area: for a width of 1000 around 0 the middle
        // is at 600, and the wall begins at 500. It rises from 0 to -3000.
        BuildWall({middle.x + side * (area.width + thick) / 2, middle.y, -tall / 2}, {thick, area.height + 2 * thick, tall});
        BuildWall({middle.x, middle.y + side * (area.height + thick) / 2, -tall / 2}, {area.width + 2 * thick, thick, tall});
    }
}

void DiceStage::BuildWall(Vector3 middle, Vector3 size)
{
    const Ref<Node> wall = Node::Create("Wall", GetNode());
    wall->SetLocalPosition(middle);
    wall->SetLayer(Layers::Number(RandomDice::DiceObject::WallLayer));
    wall->Add<RigidBody>().SetHeld(true).SetSurface(0.7f, 0.9f).SetSolid(Solid::Box(size));
}

auto DiceStage::GetInitialState(int number) const -> InitialState
{
    using Engine::Random;
    constexpr float maxVelocityX = 10, maxVelocityZ = 10, fall = 10, maxTorque = 15;
    const auto degrees = [] { return float(Random::Range(0, 360)); };
    const auto spin = [] { return Random::Range(-maxTorque, maxTorque); };
    // The first die starts in the left half and the other in the right, up to 128 from the middle.
    const float x = number == 0 ? Random::Range(-2.f, 0.f) : Random::Range(0.f, 2.f);
    const float low = GetNode().LocalRect().y + 1.5f * unit; // they start where the player is
    // Along y the velocity is never negative, so dice leave the lower edge into the stage; the
    // positive z takes them down to the floor.
    return {.position = {x * unit, low, -height},
            .velocity = Vector3(Random::Range(-maxVelocityX, maxVelocityX), Random::Range(0.f, maxVelocityZ), fall) * unit,
            .spin = {spin(), spin(), spin()},
            .rotation = Quaternion::Euler({degrees(), degrees(), degrees()})};
}

/// Whoever hurries has the dice hurry twice as much: he wants to see what they show.
float DiceStage::RecordingDeltaTime() const { return DiceManager::RecordingDeltaTime() / std::max(Frame.TimeScale, 0.01f); }

void DiceStage::WarmUp()
{
    GetNode().SetActive(true);
    // Far outside the area, so the dice are not seen while the stage is switched on for these 0.3
    // seconds.
    for (const auto& die : diceObjects) die->GetNode().SetLocalPosition({0, 5000, 0});
    approach = DelayedCall(0.3f, [this] { GetNode().SetActive(false); }).SetTarget(*this);
}

Task<> DiceStage::Throw(Dice::Faces faces)
{
    GetNode().SetActive(true);
    // Back to full size before the throw is worked out, as an earlier approach may have left
    // another scale.
    GetNode().SetScale(1);
    const Task<> thrown = ThrowDice({faces[0], faces[1]});
    constexpr float seenAtFirst = 3, seenAtLast = 10; // so much of the stage, only now: the throw has been run through
    const auto show = [this](float seen) { GetNode().SetScale(seenAtLast / seen); };
    // Set at once, so the first picture is already near: the scale goes from 10 / 3 to 1 within a
    // second.
    show(seenAtFirst);
    approach = TweenValue(seenAtFirst, seenAtLast, 1, show).SetTarget(*this);
    if (thrown.IsDone()) co_return co_await thrown.OrThrow(); // there are no such faces
    // The sum of the throw before would otherwise stand there while the dice still roll.
    sum->GetNode().SetActive(false);
    co_await thrown.OrThrow();
    sum->SetText(std::to_string(faces[0] + faces[1]));
    // FreeHeight() reads where the dice lie, so it can be asked only after the throw has ended.
    sum->GetNode().SetLocalPosition({0, FreeHeight(), 0});
    sum->GetNode().SetActive(true);
}

/// Above or below the dice, or between them: where there is most room.
float DiceStage::FreeHeight() const
{
    const float highest = GetNode().LocalRect().Top() - 80;
    const auto roomAt = [this](float y)
    {
        // The room at a height is the distance to the nearest die.
        float room = 1e6f;
        for (const auto& die : diceObjects) room = std::min(room, std::abs(die->GetNode().LocalPosition().y - y));
        return room;
    };
    float best = highest;
    // With 420 as the highest and dice at 100 and -50, the top has room 320, the middle 50 and the
    // bottom 370, so the bottom is taken. On a tie the earlier one stays, the top first.
    for (const float y : {0.f, -highest})
        if (roomAt(y) > roomAt(best)) best = y;
    return best;
}

void DiceStage::Hide()
{
    // Both the zoom and the delayed switch-off of WarmUp() are held here, so neither goes on after
    // hiding.
    approach.Stop();
    GetNode().SetActive(false);
}

}
