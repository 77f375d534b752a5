#pragma once

#include "engine/animation/Tween.h"

namespace Engine
{

/// A tween of its node that a template sets up, and that is played forward and back:
///     <TweenAnimation property="Position" to="0 300" isRelative="true" duration="0.3" ease="InBack"/>
class TweenAnimation : public Component
{
public:
    NAMED_MEMBER_ENUM(Property, Position, Scale, Angle, Opacity) // the last two go to the x of `to`

    DESCRIBE(TweenAnimation, Component, property, to, isRelative, duration, delay, ease, PlayForward, PlayBackwards)

public:
    void PlayForward();
    void PlayBackwards();

private:
    Tween& Make() const;

    Property property = Property::Position;
    Vector3 to;
    bool isRelative = false;
    float duration = 0.3f, delay = 0;
    Ease ease;
    AnimationSlot slot;
    Weak<Tween> tween;
};

}
