/*
 * Helpers that convert numbers, search and switch nodes, place single edges, rank tiles for
 * drawing and limit a wait. They share no state and can be called in any order; only the four edge
 * setters have a common core, SetEdge.
 */
#include "game/data/Extensions.h"

#include "engine/core/Patience.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "match3/model/Tile.h"

namespace Extensions
{

// Converting NaN or a value beyond the range of int is undefined in C++, so NaN becomes 0 and 3e9
// becomes INT_MAX.
static int Truncate(double value) { return std::isnan(value) ? 0 : int(std::clamp<double>(value, INT_MIN, INT_MAX)); }

int ToMilliseconds(float valueInSecond) { return Truncate(valueInSecond * 1000.f); }
// The factor lies slightly above 1 / 1048576, so whole sizes survive the cut: 10485760 bytes give
// 10.0003 and thus 10, not 9.
int ToMegaSize(int64_t bytes) { return Truncate(double(bytes) * 9.537e-7); }

Canvas* GetParentCanvas(const Node& node) { return node.GetAbove<Canvas>(); }

Vector3 GetLocalPositionInCanvas(Ptr<Node> node)
{
    const Canvas* const canvas = node ? GetParentCanvas(*node) : nullptr;
    return canvas ? canvas->GetNode().ToLocal(node->ToWorld(node->Pivot())) : Vector3();
}

bool IsBeingDestroyed(const Node& node)
{
    for (const Node* at = &node; at; at = at->Parent())
        if (at->IsBeingDestroyed()) return true;
    return false;
}

Node* FindParentRecursive(const Node& node, std::string_view name)
{
    Node* at = node.Parent();
    while (at && at->Name() != name) at = at->Parent();
    return at;
}

void HideAllChildren(Node& node)
{
    // Walks a copy, so the loop stays valid even if a child's deactivation changes the list.
    for (const Ref<Node>& child : std::vector(node.Children())) child->SetActive(false);
}

Node* ActivateChild(Node& node, std::string_view path)
{
    Node* const child = path.empty() ? nullptr : node.Find(path);
    if (child) child->SetActive(true);
    return child;
}

/// Moves one edge to an offset from its anchor.
static void SetEdge(Node& node, float Vector2::* axis, bool isUpper, float offset)
{
    // Size 100 at position 0 with pivot 0.5 spans -50 to 50. SetRight(20) moves the upper edge to
    // -20, which leaves size 30 at position -35, and the lower edge is still at -50.
    Vector2 size = node.SizeDelta(), position = node.AnchoredPosition();
    const float pivot = node.Pivot().*axis;
    float lower = position.*axis - size.*axis * pivot, upper = lower + size.*axis;
    (isUpper ? upper : lower) = offset;
    size.*axis = upper - lower;
    position.*axis = lower + size.*axis * pivot;
    node.SetSizeDelta(size);
    node.SetAnchoredPosition({position.x, position.y, node.AnchoredPosition().z});
}

void SetLeft(Node& node, float left) { SetEdge(node, &Vector2::x, false, left); }
void SetRight(Node& node, float right) { SetEdge(node, &Vector2::x, true, -right); }
void SetTop(Node& node, float top) { SetEdge(node, &Vector2::y, true, -top); }
void SetBottom(Node& node, float bottom) { SetEdge(node, &Vector2::y, false, bottom); }

void SetNativeSize(Image& image, float scale)
{
    if (!image.GetSprite()) return;
    Node& node = image.GetNode();
    // With both anchors at one point, the size delta is the whole size and no longer depends on
    // the parent's.
    node.SetAnchors(node.AnchorMin(), node.AnchorMin());
    node.SetSizeDelta(image.GetSprite()->Size() * scale);
}

// Tile (0, 0) gets 40 and tile (2, 3) gets 40 - 14 = 26. From a sum of 40 on, tiles share order 0.
int GetCaptureEntityAdditionalOrder(const Gildrake::Tile& tile) { return 40 - std::clamp(tile.X() + 4 * tile.Y(), 0, 40); }

bool IsSpecialHitType(Gildrake::HitType type)
{
    using enum Gildrake::HitType;
    return type == NONE || type == ABILITY || type == LINE || type == FLY_AWAY || type == INFINITE;
}

Task<> SetMaxTime(Task<> task, int timeMillisecond)
{
    if (!task.IsDone()) co_await AtMost(timeMillisecond / 1000.0, [&] { return task.IsDone(); });
    if (task.IsDone()) co_await task;
    else Q7NLogger::LogWarning("Extensions.SetMaxTime : Over {0}ms by Task", timeMillisecond);
}

}
