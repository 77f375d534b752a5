#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Patience.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"
#include "match3/model/EntityEnums.h"

namespace Engine
{
class Canvas;
class Image;
}

/// Small things that screens, effects and rules share.
namespace Extensions
{

// Cut off, not rounded.
int ToMilliseconds(float valueInSecond);
int ToMegaSize(int64_t bytes);
inline int ToWholeSeconds(TimeSpan span) { return int(std::clamp<double>(span.TotalSeconds(), INT_MIN, INT_MAX)); }

// ---- nodes

Engine::Canvas* GetParentCanvas(const Node& node); // or its own
Vector3 GetLocalPositionInCanvas(Ptr<Node> node); // zero without a node or a canvas
void HideAllChildren(Node& node);
bool IsBeingDestroyed(const Node& node); // with what it stands on
Node* FindParentRecursive(const Node& node, std::string_view name); // the nearest above it; null when there is none
Node* ActivateChild(Node& node, std::string_view path); // null when there is none

// One edge's distance from its anchor, inwards; the other edges stay.
void SetLeft(Node& node, float left);
void SetRight(Node& node, float right);
void SetTop(Node& node, float top);
void SetBottom(Node& node, float bottom);

// Around the pivot.
inline void SetWidth(Node& node, float width) { node.SetSize({width, node.Size().y}); }
inline void SetHeight(Node& node, float height) { node.SetSize({node.Size().x, height}); }

void SetNativeSize(Image& image, float scale);

template <class T> void DestroyIfExist(Ptr<Node> node)
{
    if (T* const component = node ? node->Get<T>() : nullptr) component->Destroy();
}

// ---- the board

/// Locks that hold a piece are drawn over those to their right and above them.
int GetCaptureEntityAdditionalOrder(const Gildrake::Tile& tile);
bool IsSpecialHitType(Gildrake::HitType type);

// ---- lists

/// -1 when there is none.
template <class List, class Predicate> int FindIndex(const List& list, Predicate predicate)
{
    const auto found = std::ranges::find_if(list, predicate);
    return found == std::ranges::end(list) ? -1 : int(std::distance(std::ranges::begin(list), found));
}
template <class List, class T> int IndexOf(const List& list, const T& targetValue)
{
    return FindIndex(list, [&](const auto& element) { return element == targetValue; });
}

/// All coins at one place among the other rewards, the last one first.
template <class Reward> std::vector<Reward> SetCoinRewardAt(const std::vector<Reward>& rewards, size_t place)
{
    std::vector<Reward> ordered;
    std::ranges::remove_copy_if(rewards, std::back_inserter(ordered), &Reward::IsCoin);
    const auto at = std::ptrdiff_t(std::min(place, ordered.size()));
    for (const Reward& reward : rewards)
        if (std::invoke(&Reward::IsCoin, reward)) ordered.insert(ordered.begin() + at, reward);
    return ordered;
}
/// Five rewards stand in two rows; upperCenter is the middle of the upper one.
template <class Reward> std::vector<Reward> SetCoinRewardOnCenter(const std::vector<Reward>& rewards, bool upperCenter = false)
{
    const size_t others = rewards.size() - size_t(std::ranges::count_if(rewards, &Reward::IsCoin));
    return SetCoinRewardAt(rewards, upperCenter && rewards.size() == 5 ? 1 : others / 2);
}
template <class Reward> std::vector<Reward> SetCoinRewardOnFirst(const std::vector<Reward>& rewards) { return SetCoinRewardAt(rewards, 0); }

// ---- waits

template <class T> bool IsSuccess(const Task<T>& task) { return task.IsDone() && !task.GetOutcome().HasFailed(); }
template <class T> T GetResultOrDefault(const Task<T>& task) { return IsSuccess(task) ? task.OrThrow().await_resume() : T(); }

/// Waits for an operation, but no longer than so much game time, which is a warning. The operation runs on.
Task<> SetMaxTime(Task<> task, int timeMillisecond);

template <class T> Task<T> SetMaxTime(Task<T> task, int timeMillisecond, std::type_identity_t<T> defaultValue)
{
    if (!task.IsDone()) co_await AtMost(timeMillisecond / 1000.0, [&] { return task.IsDone(); });
    if (task.IsDone())
    {
        T result = co_await task;
        co_return IsSuccess(task) ? std::move(result) : T();
    }
    Q7NLogger::LogWarning("Extensions.SetMaxTime<T> : Over {0}ms by {1} Task", timeMillisecond, ShortName(typeid(T)));
    co_return defaultValue;
}

}
