#pragma once

#include "engine/animation/Tween.h"
#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// What is still to be collected. A goal that is met says good-bye, and the others close up; it comes back when its sweets do.
class Match3DMissionViewArrangeHandler final : public Component
{
    DESCRIBE(Match3DMissionViewArrangeHandler, Component, goals, missionStartPos, plate)

public:
    void InitArrangement(PlayController& level);
    bool IsArranging() const { return isArranging; } // the row closes up

protected:
    void OnDisabled() override { played.Cancel(); }

private:
    static constexpr float PosInterval = 118; // from one to the next
    void DrawGoal(int number);
    void OnGoalChanged(int number);
    void OnGoalReverted(int number);
    Task<> Play(int number, Tween& motion);
    Task<> AnimCount(int number);
    Task<> AnimComplete(int number);
    Task<> TryQueueCompleteAnimTask();
    Vector3 GetLocalPos(int number) const;
    Vector2 PlateSize() const;
    Task<> AnimArrangeMissions();

    std::vector<Weak<Node>> goals; // each a SweetGoal
    Weak<Node> missionStartPos; // of the first, with the others to its right
    Weak<Node> plate; // below them all, as long as they need it now
    Weak<PlayController> level;
    std::map<int, AnimationSlot> motions; // by goal; its way along the row is none of them
    std::deque<std::pair<int, Task<>>> farewells; // by goal
    bool isArranging = false;
    Cancellation played; // what is shown of a level ends with it
};

}
