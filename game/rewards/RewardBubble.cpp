/*
 * Shows rewards in a tooltip that closes at a press or after a time. The static Show takes a
 * bubble from the pool, records it under its parent's id, and starts ShowUntilPress, which grows
 * it, waits, shrinks it and calls Abandon. The map instances holds the current bubble of each
 * parent and tells OnDisabled whether one was hidden before it was abandoned. A bubble that is
 * part of a screen skips pool and map and just switches its node on and off.
 */
#include "game/rewards/RewardBubble.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "engine/drawing/Fades.h"
#include "engine/input/Input.h"
#include "game/data/Extensions.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(RewardBubble)

Ptr<RewardBubble> RewardBubble::Show(const RewardInfos& rewardInfos, Vector3 localPosition, Node& parent, const RewardBubbleLook& look,
                                     std::string_view templateName)
{
    AbandonImmediate(parent);
    const Ptr<RewardBubble> bubble = Pool::GetItem<RewardBubble>(templateName, parent);
    if (!bubble) return nullptr;
    bubble->key = parent.Id();
    instances[bubble->key] = bubble;
    Guard([&] { bubble->Init(rewardInfos, look); });
    // Position and scale follow Init, because InitInternal resets the scale to 1 and Anchor
    // changes pivot and anchors.
    bubble->GetNode().SetLocalPosition(localPosition);
    bubble->GetNode().SetScale(look.isPunched ? look.localScale : 0);
    bubble->targetScale = look.localScale;
    bubble->seconds = look.seconds;
    bubble->closesAtPress = look.closesAtPress;
    bubble->isPunched = look.isPunched;
    // ShowUntilPress reads the fields set above, so it starts last.
    bubble->ShowUntilPress([shown = bubble.Get()] { shown->Abandon(); }).Start();
    return bubble;
}

bool RewardBubble::IsOpenOn(const Node& parent)
{
    const auto found = instances.find(parent.Id());
    return found != instances.end() && found->second;
}

Task<> RewardBubble::Show(RewardInfos rewardInfos)
{
    GetNode().SetActive(true);
    InitInternal();
    rewardDrawerHolder->SetDrawers(rewardInfos);
    co_await ShowUntilPress([this] { GetNode().SetActive(false); });
}

// ---- its look

void RewardBubble::InitInternal()
{
    if (!canvasGroup) canvasGroup = GetNode().Get<Opacity>();
    // A tween left from an earlier showing would go on changing the scale and alpha set here.
    Tweens::Kill(Id());
    canvasGroup->SetAlpha(0);
    GetNode().SetScale(1);
}

void RewardBubble::Init(const RewardInfos& rewardInfos, const RewardBubbleLook& look)
{
    using Sprites = GlobalDrawSpriteData;
    using Flag = RewardDrawer::DrawFlag;
    struct Scheme
    {
        Flag text;
        std::string_view body, tail;
    };
    // Indexed by BubbleColor, so the rows must keep the order of that enum.
    static constexpr Scheme schemes[] = {{Flag::TextBlue, Sprites::BubbleBgBlue, Sprites::BubbleTailBlue},
                                         {Flag::TextPurple, Sprites::BubbleBgPurple, Sprites::BubbleTailPurple},
                                         {Flag::None, Sprites::BubbleBgRed, Sprites::BubbleTailRed},
                                         {Flag::TextPink, Sprites::BubbleBgPink, Sprites::BubbleTailPink}};
    const Scheme* const scheme = size_t(look.bubbleColor) < std::size(schemes) ? &schemes[size_t(look.bubbleColor)] : nullptr;

    InitInternal();
    // Anchor reads this to choose the edge, so it is set first.
    isPointUp = look.isPointUp;
    Anchor(0.5f, 0);
    arrowPoint->SetScale({1, isPointUp ? -1.f : 1.f, 1});
    arrowPoint->SetAnchoredPosition({0, isPointUp ? -6 : -24.9f});
    tailImage->GetNode().SetAnchoredPosition({0, isPointUp ? 7.f : 13}); // over the edge of the bubble, which is thicker below

    rewardDrawerHolder->SetDrawers(rewardInfos, look.rewardScale, scheme ? scheme->text : Flag::None);
    layoutGroup->SetConstraint(look.constraint);
    layoutGroup->SetConstraintCount(look.fixedRowOrColumn);
    // The size is measured at the full flexible width, then the body shrinks to what the rows
    // need, and only then are they arranged.
    contentTransform->SetSize({flexibleWidth, flexibleWidth});
    contentTransform->SetSize(layoutGroup->PreferredSize());
    layoutGroup->Arrange();

    // Thrown after the layout, so a colour outside the table still leaves the rewards arranged.
    if (!scheme) throw std::out_of_range("bubbleColor");
    bgImage->SetSprite(Sprites::Get(scheme->body));
    tailImage->SetSprite(Sprites::Get(scheme->tail));
}

/// To whichever side the body goes, the tail stays where it points.
void RewardBubble::Anchor(float side, float bodyOffset)
{
    const Vector2 corner(side, isPointUp ? 1 : 0);
    // New pivots and anchors would shift the node, so its position is kept here and restored at
    // the end.
    const Vector3 point = GetNode().LocalPosition();
    for (Node* node : {arrowPoint.IfAlive(), contentTransform.IfAlive(), &GetNode()})
    {
        node->SetPivot(corner);
        node->SetAnchors(corner, corner);
    }
    contentTransform->SetAnchoredPosition({bodyOffset, 0});
    GetNode().SetLocalPosition(point);
}

void RewardBubble::SetPivot(bool toRight, float padding)
{
    const Border& inner = layoutGroup->Padding();
    // With inner paddings of 10 and a padding of 20, the right side moves the body by 30 and the
    // tail to -20; the left side gives -30 and 20.
    Anchor(toRight ? 1 : 0, toRight ? inner.left + padding : -padding - inner.right);
    arrowPoint->SetAnchoredPosition({toRight ? -padding : padding, arrowPoint->AnchoredPosition().y});
}

// ---- coming and going

Tween& RewardBubble::GrowTo(float scale, float alpha)
{
    // Opening and closing share one id, so closing early replaces a growth that is still running.
    Tweens::Kill(Id());
    const float punch = alpha > 0 ? 0.05f : 0.1f;
    Tween& change = isPunched ? PunchScale(GetNode(), {punch, punch, punch}, 0.2f, 1) : ScaleTo(GetNode(), scale, 0.2f);
    return Sequence::Make().Append(change).Join(FadeTo(*canvasGroup, alpha, 0.2f)).SetId(Id()).SetTarget(*this);
}

Task<> RewardBubble::ShowUntilPress(std::function<void()> onEndShow)
{
    // Hiding the bubble cancels both waits through this token.
    const Cancellation::Token token = WhileEnabled();
    GrowTo(targetScale, 1);
    co_await Frame.Next(token); // the press that opened it does not count
    co_await AtMost(seconds, [this] { return closesAtPress && Input::IsAnyDown(); }, token);
    co_await GrowTo(0, 0).OnComplete(onEndShow).Ended();
}

void RewardBubble::Abandon()
{
    // The parent may have a newer bubble by now, so the entry goes only if it is this one. It goes
    // before the return to the pool, so that OnDisabled finds nothing left to abandon.
    if (const auto found = instances.find(key); found != instances.end() && found->second.IfAlive() == this) instances.erase(found);
    if (Pool::IsOccupied(GetNode())) Pool::AbandonImmediate(GetNode());
}

void RewardBubble::AbandonImmediate(const Node& parent)
{
    // With dead entries gone, whatever is found next can be dereferenced.
    std::erase_if(instances, [](const auto& entry) { return !entry.second; });
    if (const auto found = instances.find(parent.Id()); found != instances.end()) found->second->Abandon();
}

/// It has closed; or what it stood on was hidden, and it must not come back with that.
void RewardBubble::OnDisabled()
{
    Tweens::Kill(Id());
    lift = {};
    --activeBubbleCount;
    const auto found = instances.find(key);
    // No entry means that Abandon has already run, or that the bubble is part of a screen.
    // Otherwise it was hidden from outside and goes back to the pool here, unless its node is
    // being destroyed.
    if (found == instances.end() || found->second.IfAlive() != this) return;
    instances.erase(found);
    if (!Extensions::IsBeingDestroyed(GetNode())) Pool::Abandon(GetNode());
}

Task<> RewardBubbleHelper::ShowAsync(RewardInfos rewardInfos, Vector3 localPosition, Node& parent, RewardBubbleLook look)
{
    // The count includes bubbles that are part of a screen.
    if (RewardBubble::ActiveBubbleCount() >= 1) co_return;
    look.isPointUp = false;
    current = RewardBubble::Show(rewardInfos, localPosition, parent, look);
    current->SetFrontLayer();
    // The second limits only Current(); the bubble closes by the terms of its look.
    co_await Frame.DelayRealTime(1);
    current = nullptr;
}
