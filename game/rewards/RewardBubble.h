#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Lift.h"
#include "engine/drawing/Opacity.h"
#include "game/rewards/RewardDrawer.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/widgets/CenterGridLayoutGroup.h"

NAMED_ENUM(BubbleColor, Blue, Purple, Red, Pink)

struct RewardBubbleLook
{
    using Constraint = Q7NModule::Utility::CenterGridLayoutGroup::Constraint;

    float localScale = 1;
    Constraint constraint = Constraint::Flexible;
    int fixedRowOrColumn = 1;
    float rewardScale = 1;
    BubbleColor bubbleColor = BubbleColor::Blue;
    bool isPointUp = false; // the tail is on top
    float seconds = std::numeric_limits<float>::infinity(); // after which it closes by itself
    bool closesAtPress = true;
    bool isPunched = false; // it fades in and out at its size, with a punch
};

/// The tooltip that shows what a chest or a step holds, until the next press anywhere. A parent has one at a time.
///     RewardBubble::Show(rewards, {0, 60}, GetNode(), {.bubbleColor = BubbleColor::Purple})->SetFrontLayer();
class RewardBubble : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(RewardBubble, Q7NModule::VQPool::Recycler, rewardDrawerHolder, layoutGroup, contentTransform, arrowPoint, bgImage, tailImage,
             canvasGroup, flexibleWidth)

public:
    /// The position is that of the middle of the edge with the tail. A feature may name a template of its own. Null, and logged, when it
    /// fails.
    static Ptr<RewardBubble> Show(const RewardInfos& rewardInfos, Vector3 localPosition, Node& parent, const RewardBubbleLook& look = {},
                                  std::string_view templateName = "RewardBubble");
    static void AbandonImmediate(const Node& parent);
    static int ActiveBubbleCount() { return activeBubbleCount; }
    static bool IsOpenOn(const Node& parent); // or closing

    /// For one that is part of a screen: it appears as its template has it, and hides again.
    Task<> Show(RewardInfos rewardInfos);

    // The bubble reaches less far to that side: its tail is this far from that corner.
    void SetPivotRight(float padding) { SetPivot(true, padding); }
    void SetPivotLeft(float padding) { SetPivot(false, padding); }
    void SetFrontLayer() { lift = Lift(GetNode(), SortingLayer::Front, 30000, false); }
    void Abandon();

protected:
    void OnEnabled() override { ++activeBubbleCount; }
    void OnDisabled() override;

private:
    void Init(const RewardInfos& rewardInfos, const RewardBubbleLook& look);
    void InitInternal();
    void Anchor(float side, float bodyOffset);
    void SetPivot(bool toRight, float padding);
    Task<> ShowUntilPress(std::function<void()> onEndShow);
    Tween& GrowTo(float scale, float alpha);

    [[clang::no_destroy]] static inline std::map<int, Weak<RewardBubble>> instances; // by their parents' ids
    static inline int activeBubbleCount = 0;

    Weak<RewardDrawerHolder> rewardDrawerHolder;
    Weak<Q7NModule::Utility::CenterGridLayoutGroup> layoutGroup;
    Weak<Node> contentTransform, arrowPoint;
    Weak<Image> bgImage, tailImage;
    Weak<Opacity> canvasGroup;
    float flexibleWidth = 580; // at which a grid without a constraint breaks its rows

    int key = 0;
    float targetScale = 1, seconds = RewardBubbleLook().seconds;
    bool isPointUp = false, closesAtPress = true, isPunched = false;
    Lift lift;
};

class RewardBubbleHelper
{
public:
    /// Opens one in front of everything, pointing down, unless any is open. It ends a second later.
    static Task<> ShowAsync(RewardInfos rewardInfos, Vector3 localPosition, Node& parent, RewardBubbleLook look = {});
    static Ptr<RewardBubble> Current() { return current; } // during that second

private:
    [[clang::no_destroy]] static inline Weak<RewardBubble> current;
};
