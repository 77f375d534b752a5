#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Particles.h"
#include "engine/text/Text.h"
#include "game/events/daily_dice_quest/Dice.h"
#include "game/events/daily_dice_quest/RandomDice.h"

namespace Custom::DailyDiceQuest
{

/// A sugar cube with dots. It clatters, and leaves a puff of sugar where it hits the ground.
class SugarDie final : public RandomDice::DiceObject
{
    DESCRIBE(SugarDie, RandomDice::DiceObject, smoke)

public:
    void OnCollisionWithFloor() override;
    void OnCollisionWithOtherDice() override;

private:
    Weak<Particles> smoke;
};

/// The two dice above the board. They come flying from the player, who looks closer at first.
class DiceStage final : public RandomDice::DiceManager
{
    DESCRIBE(DiceStage, RandomDice::DiceManager, sum)

public:
    void WarmUp(); // draws the dice far above the screen: the first throw then begins without a pause
    Task<> Throw(Dice::Faces faces); // ends when they lie there
    void Hide();

protected:
    void OnCreated() override;

private:
    InitialState GetInitialState(int number) const override;
    float RecordingDeltaTime() const override;
    void BuildWall(Vector3 middle, Vector3 size);
    float FreeHeight() const;

    Weak<Text> sum;
    AnimationSlot approach;
};

}
