/*
 * Shows the goals of a level as a row on a plate, and keeps both in step with the counts. A
 * changed count is redrawn and makes its goal pop; at 0 a farewell follows, and when the queue of
 * farewells is empty the row closes up. A reverted count can bring a hidden goal back into the
 * row. InitArrangement comes first: it sets the level and renews the cancellation under which the
 * tasks run.
 */
#include "game/modes/match3d/Match3DMissionViewArrangeHandler.h"

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/ui/EffectHandler.h"

namespace Custom::Match3D
{

REGISTER(Match3DMissionViewArrangeHandler)

void Match3DMissionViewArrangeHandler::InitArrangement(PlayController& newLevel)
{
    level = &newLevel;
    played.Renew();
    farewells.clear();
    // Has to start lowered, since AnimComplete holds every farewell back while it is raised.
    isArranging = false;
    for (int i = 0; i < int(goals.size()); ++i)
    {
        Node& goal = *goals[size_t(i)];
        const bool isWanted = i < int(newLevel.Goals().size());
        // A pop or farewell left from the level before would go on scaling the goal, so it ends
        // before the scale is reset.
        Tweens::KillTarget(goal);
        goal.SetActive(isWanted);
        goal.SetScale(1);
        if (!isWanted) continue;
        goal.Find("Icon")->Get<Image>()->SetSprite(newLevel.Goals()[size_t(i)].Icon());
        DrawGoal(i);
    }
    for (int i = 0; i < int(goals.size()); ++i) goals[size_t(i)]->SetLocalPosition(GetLocalPos(i));
    Tweens::KillTarget(*plate);
    // PlateSize counts the active goals, so this comes after the loop that shows and hides them.
    plate->SetSize(PlateSize());
    newLevel.GoalChanged.Add(*this, &Match3DMissionViewArrangeHandler::OnGoalChanged);
    newLevel.GoalReverted.Add(*this, &Match3DMissionViewArrangeHandler::OnGoalReverted);
}

void Match3DMissionViewArrangeHandler::DrawGoal(int number)
{
    const int left = level->Goals()[size_t(number)].count;
    Node& goal = *goals[size_t(number)];
    goal.Find("Count")->SetActive(left > 0);
    goal.Find("Count")->Get<Text>()->SetText(std::to_string(left));
    goal.Find("Tick")->SetActive(left == 0);
}

static Tween& Pop(Node& goal) { return Sequence::Make().Append(ScaleTo(goal, 1.1f, 0.1f)).Append(ScaleTo(goal, 1, 0.1f)).SetTarget(goal); }

/// Instead of what it does now.
Task<> Match3DMissionViewArrangeHandler::Play(int number, Tween& motion)
{
    // One slot for each goal: a pop that comes during a farewell takes its place, so the goal is
    // not hidden at the end.
    motions[number] = motion;
    return motion.Ended();
}

void Match3DMissionViewArrangeHandler::OnGoalChanged(int number)
{
    DrawGoal(number);
    AnimCount(number).Start();
}

/// Sweets have gone back to the heap. A goal that was met is shown again: the player has to see what he misses.
void Match3DMissionViewArrangeHandler::OnGoalReverted(int number)
{
    DrawGoal(number);
    // Above 1 the new number is enough. At 1 the goal may be hidden or on its way out, and the pop
    // brings it back to full size.
    if (level->Goals()[size_t(number)].count > 1) return;
    Node& goal = *goals[size_t(number)];
    if (!goal.IsActiveSelf())
    {
        goal.SetActive(true);
        goal.SetScale(0);
        // The goal is active by now, so it is counted when the others make room for it.
        AnimArrangeMissions().Start();
    }
    Play(number, Pop(goal)).Start();
}

Task<> Match3DMissionViewArrangeHandler::AnimCount(int number)
{
    // Taken before the first wait: InitArrangement renews played, and a token fetched later would
    // belong to the next level.
    const Cancellation::Token token = played.GetToken();
    const bool isMet = level->Goals()[size_t(number)].count == 0;
    co_await Play(number, Pop(*goals[size_t(number)]));
    token.ThrowIfCancelled();
    if (isMet) co_await AnimComplete(number);
}

Task<> Match3DMissionViewArrangeHandler::AnimComplete(int number)
{
    // No farewell starts while the row is moving. The count is read again afterwards, as it may
    // have risen during the wait.
    co_await Frame.Until([this] { return !isArranging; }, played.GetToken());
    if (level->Goals()[size_t(number)].count > 0) co_return; // it has come back
    LogHelper::SendVerboseLog("ZozirIrid.Match3DMissionView.OnComplete");
    // The callback at the end holds this reference, while the list of goals has only weak ones.
    const Ref<Node> goal(goals[size_t(number)].IfAlive());
    goal->SetAsFirst(); // it swells below the others,
    // Moved to the front last, the plate comes first and the goal second. The other way round, the
    // plate would cover the goal.
    plate->SetAsFirst(); // and above their plate
    Tween& farewell = Sequence::Make()
                          .Append(ScaleTo(*goal, 1.2f, 0.1f))
                          .Call([] { SimpleSound::Play("5moves2"); })
                          .Wait(0.3f)
                          .Append(ScaleTo(*goal, 1.25f, 0.1f))
                          .Append(ScaleTo(*goal, 0, 0.1f))
                          .SetTarget(*goal)
                          .OnComplete([goal] { goal->SetActive(false); });
    // The motion starts here at once, even with others in the queue; only the effect waits its
    // turn.
    farewells.emplace_back(number, Play(number, farewell));
    // Just the first entry starts the loop. An entry stays in the queue until its farewell has
    // ended, so a later one finds the loop still running and is taken up by it.
    if (farewells.size() == 1) TryQueueCompleteAnimTask().Start();
}

/// Of several that leave at a time, one shines after the other, and the row closes up behind the last.
Task<> Match3DMissionViewArrangeHandler::TryQueueCompleteAnimTask()
{
    const Cancellation::Token token = played.GetToken();
    while (!farewells.empty())
    {
        // A copy, because InitArrangement may clear the queue during the wait below.
        const auto [number, farewell] = farewells.front();
        EffectHandler::CreateEffect("Match3DMissionViewEffect", goals[size_t(number)]->Position());
        co_await farewell;
        // Before the pop, so that a loop from an earlier level takes nothing from the new queue.
        token.ThrowIfCancelled();
        farewells.pop_front();
    }
    co_await AnimArrangeMissions();
}

Vector3 Match3DMissionViewArrangeHandler::GetLocalPos(int number) const
{
    // Hidden goals take no room: with the second of three hidden, the third has one before it and
    // stands 118 from the start.
    const auto before = std::count_if(goals.begin(), goals.begin() + number, [](const Weak<Node>& goal) { return goal->IsActiveSelf(); });
    return {missionStartPos->LocalPosition().x + float(before) * PosInterval, 0, 0};
}

/// None where no goal is left.
Vector2 Match3DMissionViewArrangeHandler::PlateSize() const
{
    constexpr float edges = 48;
    // The place after the last goal gives the length of the row. Three active goals make 354, and
    // 402 with the edges.
    const float goalsEnd = GetLocalPos(int(goals.size())).x - missionStartPos->LocalPosition().x;
    return {goalsEnd > 0 ? goalsEnd + edges : 0, plate->Size().y};
}

Task<> Match3DMissionViewArrangeHandler::AnimArrangeMissions()
{
    constexpr float duration = 0.15f;
    isArranging = true;
    for (int i = 0; i < int(goals.size()); ++i)
        if (goals[size_t(i)]->IsActiveSelf()) MoveLocalTo(*goals[size_t(i)], GetLocalPos(i), duration).SetEase(EaseKind::InQuad);
    SizeTo(*plate, PlateSize(), duration).SetEase(EaseKind::InQuad);
    // As long as the moves above, so the flag falls when they are due to end.
    co_await Frame.Delay(duration, played.GetToken());
    isArranging = false;
}

}
