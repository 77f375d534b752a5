#pragma once

#include "engine/animation/Ease.h"
#include "engine/core/Cancellation.h"
#include "engine/scene/Node.h"

#include <functional>
#include <variant>

namespace Engine
{

enum class LoopKind { Restart, Yoyo, Incremental };

/// What a cancelled wait does to the tween that it waited for.
enum class WhenCancelled { Stop, Complete, LeaveRunning };

enum class Axis { X, Y, Z };

using TweenId = std::variant<std::monostate, int, std::string>;

/// A value on its way. It begins in the frame in which it was made and dies with its target:
///     ScaleTo(node, 1.2f, 0.3f).SetEase(EaseKind::OutBack).OnEnd([] { … });
///     co_await MoveTo(node, goal, 0.5f).Ended();
/// The reference is good for as long as the tween runs; hold a Ref or a Weak to reach it later.
class Tween : public Object
{
public:
    Tween& SetEase(Ease value)
    {
        ease = std::move(value);
        return *this;
    }
    Tween& SetDelay(float seconds)
    {
        delay = seconds;
        return *this;
    }
    Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart)
    {
        loops = count;
        loopKind = kind;
        return *this;
    } // -1 for ever
    Tween& SetId(TweenId value)
    {
        id = std::move(value);
        return *this;
    }
    Tween& SetTarget(Object& value)
    {
        target = &value;
        hasTarget = true;
        return *this;
    }
    Tween& SetUnscaled()
    {
        isUnscaled = true;
        return *this;
    }
    Tween& SetRelative(bool value = true)
    {
        isRelative = value;
        return *this;
    } // the goal counts from where it starts
    Tween& SetSpeed(float value)
    {
        speed = value;
        return *this;
    }

    /// Turns it round: it begins at once at the value that was given as its goal, and goes to the one that is there now.
    Tween& From();
    /// It does not end at its goal or, backwards, at its start, but rests there until it is played the other way or killed.
    Tween& SetKept()
    {
        isKept = true;
        return *this;
    }

    Tween& OnStart(std::function<void()> call)
    {
        onStart = std::move(call);
        return *this;
    }
    Tween& OnComplete(std::function<void()> call)
    {
        onComplete = std::move(call);
        return *this;
    } // at its goal
    Tween& OnEnd(std::function<void()> call)
    {
        onEnd = std::move(call);
        return *this;
    } // however it ends, once

    bool IsRunning() const { return !hasEnded; }
    void SetPaused(bool value) { isPaused = value; }

    /// From where it has got to. A sequence goes back over finished steps only when it is kept.
    void PlayForward() { Play(false); }
    void PlayBackwards() { Play(true); }

    void Kill(bool complete = false); // ends it where it is, or at its goal

    /// Ends when the tween ends, however that is, or comes to rest. With a token, the caller says what its cancellation does to the tween.
    Task<> Ended();
    Task<> Ended(Cancellation::Token token, WhenCancelled then = WhenCancelled::Stop);

protected:
    explicit Tween(float duration) : duration(duration) {}
    virtual void Begin() {} // reads where it starts
    virtual void Set(float t, int loop) = 0; // t is eased; whole loops count for incremental ones
    virtual float Eased(float t) const { return ease.At(t); }
    virtual void Ending() {}
    bool IsOnWayBack() const { return loopKind == LoopKind::Yoyo && loop % 2 == 1; }
    bool IsBackwards() const { return IsOnWayBack() != isReversed; }
    bool IsLastLoop() const { return !isKept && loops >= 0 && loop + 1 >= loops; }

    float duration;
    bool isRelative = false;

private:
    friend class Tweens;
    friend class Sequence;
    bool Advance(float seconds); // false when it has ended
    void GoTo(float time); // within a sequence, which it cannot outlive
    float Length() const { return delay + duration * float(std::max(loops, 1)); }
    void Play(bool backwards);
    void Start();
    void Arrive(); // at the end that it was going to
    void Show(float time); // since the delay
    void End(bool isComplete);

    Ease ease;
    float delay = 0, speed = 1, elapsed = 0;
    int loops = 1, loop = 0;
    LoopKind loopKind = LoopKind::Restart;
    TweenId id;
    Weak<Object> target;
    bool hasTarget = false, isUnscaled = false, isPaused = false, hasStarted = false, hasEnded = false;
    bool isFrom = false, isKept = false, isReversed = false, isResting = false;
    std::function<void()> onStart, onComplete, onEnd;
    Completion<> ended{*this};
};

/// Several tweens on one time line. What it takes in no longer runs by itself.
///     Sequence::Make().Append(ScaleTo(node, 1.2f, 0.1f)).Append(ScaleTo(node, 1, 0.1f)).Call([] { … });
class Sequence final : public Tween
{
public:
    static Sequence& Make();

    Sequence& Append(Tween& tween) { return Insert(duration, tween); }
    Sequence& Join(Tween& tween) { return Insert(lastStart, tween); } // together with the one before
    Sequence& Insert(float at, Tween& tween);
    Sequence& Wait(float seconds)
    {
        lastStart = duration;
        duration += seconds;
        return *this;
    }
    Sequence& Call(std::function<void()> call) { return CallAt(duration, std::move(call)); }
    Sequence& CallAt(float at, std::function<void()> call);

private:
    template <class T, class... Args> friend Ref<T> New(Args&&... args);
    struct Item
    {
        float at;
        Ref<Tween> tween;
        std::function<void()> call;
        bool isDone = false;
    };

    Sequence() : Tween(0) {}
    void Set(float t, int loop) override;
    void SetForward(float time, bool isLastTime);
    void SetBackwards(float time);
    float Eased(float t) const override { return t; }
    void Ending() override;

    std::vector<Item> items;
    float lastStart = 0, shown = 0;
    int shownLoop = 0;
};

/// The one tween that runs for a purpose: the next one ends it, and so does the end of its owner.
///     AnimationSlot bounce;
///     bounce = PunchScale(GetNode(), {0.1f, 0.1f, 0}, 0.3f);
class AnimationSlot
{
public:
    AnimationSlot() = default;
    AnimationSlot(const AnimationSlot&) = delete;
    ~AnimationSlot() { Stop(); }
    AnimationSlot& operator=(Tween& next)
    {
        Stop();
        tween = &next;
        return *this;
    }
    void Stop(bool complete = false)
    {
        if (Tween* const running = std::exchange(tween, nullptr).IfAlive()) running->Kill(complete);
    }
    bool IsRunning() const { return tween && tween->IsRunning(); }

private:
    Weak<Tween> tween;
};

/// All tweens that run.
class Tweens
{
public:
    template <class T> static T& Run(Ref<T> tween)
    {
        Add(tween);
        return *tween;
    }

    static int Kill(const TweenId& id, bool complete = false);
    static int KillTarget(const Object& target, bool complete = false);
    static int KillBelow(const Node& node); // whatever moves this node or one below it
    static int KillAll(bool complete = false);
    static bool IsTweening(const Object& target);
    static int Count();
    static void Step(); // the part of a frame

private:
    friend class Sequence;
    friend class Tween;
    static void Add(Ref<Tween> tween);
    static void Remove(const Tween& tween);
    template <class Wanted> static int KillWhere(Wanted&& isWanted, bool complete);
};

namespace Detail
{

template <class T> class ValueTween final : public Tween
{
public:
    ValueTween(std::function<T()> get, std::function<void(const T&)> set, T to, float duration)
        : Tween(duration), get(std::move(get)), set(std::move(set)), to(to)
    {}

private:
    void Begin() override
    {
        from = get();
        if (isRelative) to = from + to;
    }
    void Set(float t, int loop) override { set(from + (to + from * -1.f) * (t + float(loop))); }

    std::function<T()> get;
    std::function<void(const T&)> set;
    T from{}, to;
};

}

/// Any value that can be added and stretched. The target's end is the tween's end.
template <class T> Tween& TweenTo(Object& target, std::function<T()> get, std::function<void(const T&)> set, T to, float duration)
{
    return Tweens::Run(New<Detail::ValueTween<T>>(std::move(get), std::move(set), to, duration)).SetTarget(target);
}

/// From one number to another, for whatever the caller does with it.
Tween& TweenValue(float from, float to, float duration, std::function<void(float)> set);
Tween& DelayedCall(float seconds, std::function<void()> call);

Tween& MoveTo(Node& node, Vector3 world, float duration);
Tween& MoveLocalTo(Node& node, Vector3 local, float duration);
Tween& MoveAnchoredTo(Node& node, Vector3 anchored, float duration);
/// Along an arc that rises by this height.
Tween& JumpTo(Node& node, Vector3 world, float height, float duration);
Tween& JumpLocalTo(Node& node, Vector3 local, float height, float duration);
Tween& MoveAlong(Node& node, std::vector<Vector3> world, float duration); // a smooth path through these points
Tween& ScaleTo(Node& node, Vector3 scale, float duration);
inline Tween& ScaleTo(Node& node, float scale, float duration) { return ScaleTo(node, Vector3(scale, scale, scale), duration); }
Tween& RotateTo(Node& node, float degrees, float duration); // about z; beyond 360 it turns more than once
Tween& SizeTo(Node& node, Vector2 size, float duration);

// Along one axis; the others are left to other tweens.
Tween& MoveTo(Node& node, Axis axis, float world, float duration);
Tween& MoveLocalTo(Node& node, Axis axis, float local, float duration);
Tween& MoveAnchoredTo(Node& node, Axis axis, float anchored, float duration);
Tween& ScaleTo(Node& node, Axis axis, float scale, float duration);

// A punch swings around the value and comes back to it; elasticity is the share by which it swings past it.
Tween& PunchScale(Node& node, Vector3 by, float duration, int vibrato = 10, float elasticity = 1);
Tween& PunchPosition(Node& node, Vector3 by, float duration, int vibrato = 10, float elasticity = 1);
Tween& PunchRotation(Node& node, Vector3 degrees, float duration, int vibrato = 10, float elasticity = 1);

// A shake goes through vibrato random points a second, less and less far from the value. Each lies opposite the one before, give or
// take randomness degrees.
Tween& Shake(Node& node, float strength, float duration, int vibrato = 10, float randomness = 90);
Tween& Shake(Node& node, Vector3 strength, float duration, int vibrato = 10, float randomness = 90);
Tween& ShakeRotation(Node& node, Vector3 degrees, float duration, int vibrato = 10, float randomness = 90);
Tween& ShakeScale(Node& node, Vector3 strength, float duration, int vibrato = 10, float randomness = 90);

}
