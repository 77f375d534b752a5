/*
 * Moves values over time. Once a frame Tweens::Step walks the shared list and advances each tween
 * in it; Advance leads to Show, which works out loop and fraction and hands the eased result to
 * Set, where the kinds of tween differ. At its goal a tween goes through Arrive to End, or rests
 * there when it is kept. A Sequence takes tweens out of the list and drives them itself through
 * GoTo. The functions at the end build tweens from a node's getters and setters, or from an offset
 * function such as Swing or Tremble.
 */
#include "engine/animation/Tween.h"

#include "engine/core/Clock.h"
#include "engine/core/Guard.h"
#include "engine/core/Program.h"
#include "engine/core/Random.h"

namespace Engine
{

namespace
{

// Holds a strong reference to each tween that runs by itself. Tweens inside a sequence are not in
// it.
std::vector<Ref<Tween>> running; // empty entries are those that ended while the list is walked
bool isStepping = false;

class CallTween final : public Tween
{
public:
    explicit CallTween(float duration, std::function<void(float)> set = {}) : Tween(duration), set(std::move(set)) {}

private:
    void Set(float t, int loop) override
    {
        // Whole loops are added to the fraction, so in the second incremental loop the function
        // gets values from 1 to 2.
        if (set) set(t + float(loop));
    }
    std::function<void(float)> set;
};

/// One of a node's vectors.
struct NodeValue
{
    Vector3 (Node::*get)() const;
    void (Node::*set)(Vector3);
};
constexpr NodeValue worldPlace{&Node::Position, &Node::SetPosition}, localPlace{&Node::LocalPosition, &Node::SetLocalPosition},
    anchoredPlace{&Node::AnchoredPosition, &Node::SetAnchoredPosition}, localScale{&Node::Scale, &Node::SetScale};

// The functions keep a plain reference to the node. That holds because the node is also the
// target: Advance, GoTo and Kill look whether it is alive before they show anything.
Tween& TweenAll(Node& node, NodeValue value, Vector3 to, float duration)
{
    return TweenTo<Vector3>(node, [&node, value] { return (node.*value.get)(); },
                            [&node, value](const Vector3& now) { (node.*value.set)(now); }, to, duration);
}

Tween& TweenAxis(Node& node, NodeValue value, Axis axis, float to, float duration)
{
    float Vector3::* const part = axis == Axis::X ? &Vector3::x : axis == Axis::Y ? &Vector3::y : &Vector3::z;
    const auto set = [&node, value, part](const float& now)
    {
        // The whole vector is read afresh in each step and one part replaced, so that tweens of
        // the other axes can run at the same time.
        Vector3 all = (node.*value.get)();
        all.*part = now;
        (node.*value.set)(all);
    };
    return TweenTo<float>(node, [&node, value, part] { return (node.*value.get)().*part; }, set, to, duration);
}

class JumpTween final : public Tween
{
public:
    JumpTween(Node& node, NodeValue place, Vector3 to, float height, float duration)
        : Tween(duration), node(node), place(place), to(to), height(height)
    {}

private:
    void Begin() override
    {
        from = (node.*place.get)();
        if (isRelative) to += from;
    }
    void Set(float t, int) override
    {
        // The arc 4 * t * (1 - t) is 0 at both ends and 1 in the middle, so height is reached at t
        // = 0.5. An ease that overshoots would pull the arc below the goal; the limit of 1
        // prevents it.
        const float onArc = std::min(t, 1.f);
        (node.*place.set)(Lerp(from, to, t) + Vector3(0, height * 4 * onArc * (1 - onArc)));
    }

    Node& node;
    NodeValue place;
    Vector3 from, to;
    float height;
};

Tween& Jump(Node& node, NodeValue place, Vector3 to, float height, float duration)
{
    // A tween's ease is OutQuad unless set, which would distort the arc in time, so this one
    // starts out as Linear.
    return Tweens::Run(New<JumpTween>(node, place, to, height, duration)).SetTarget(node).SetEase(EaseKind::Linear);
}

/// Plays on top of a value that it reads at its start.
Tween& TweenAround(Node& node, NodeValue value, float duration, std::function<Vector3(float)> offset)
{
    auto tween = New<CallTween>(duration, [&node, value, offset, start = std::optional<Vector3>()](float t) mutable
    {
        // Read at the first step and not when the tween is made, so a delay or a place in a
        // sequence starts from the value of that moment. Each offset is added to this start, so
        // offsets do not pile up.
        if (!start) start = (node.*value.get)();
        (node.*value.set)(*start + offset(t));
    });
    return Tweens::Run(tween).SetTarget(node).SetEase(EaseKind::Linear);
}

Tween& TurnAround(Node& node, float duration, std::function<Vector3(float)> degrees)
{
    auto tween = New<CallTween>(duration, [&node, degrees, start = std::optional<Quaternion>()](float t) mutable
    {
        if (!start) start = node.LocalRotation();
        // Rotations are combined by multiplying onto the start, where the vectors above are added.
        node.SetLocalRotation(*start * Quaternion::Euler(degrees(t)));
    });
    return Tweens::Run(tween).SetTarget(node).SetEase(EaseKind::Linear);
}

// Makes the random path once, when the tween is made, so that each loop repeats it. Vibrato 10 for
// 0.5 seconds gives four random points between a zero at each end: five spans of 0.1 seconds.
// However short the time, there is at least one random point.
std::function<Vector3(float)> Tremble(Vector3 strength, float duration, int vibrato, float randomness)
{
    std::vector<Vector3> offsets{{}};
    float angle = Random::Range(0.f, 2 * Pi), side = 1;
    for (int i = 1; i < std::max(2, int(float(vibrato) * duration)); ++i, side = -side)
    {
        const float astray = Random::Range(-randomness, randomness) * Pi / 180;
        // Half a turn plus the random part puts each point roughly opposite the one before; z
        // changes its sign by side instead.
        angle += Pi + astray;
        offsets.push_back(Vector3(std::cos(angle), std::sin(angle), side * std::cos(astray / 2)) * strength);
    }
    offsets.emplace_back();
    return [offsets](float t)
    {
        const float place = std::clamp(t, 0.f, 1.f) * float(offsets.size() - 1);
        // At t = 1 place is the last index, which has no point after it, so the last span is used
        // with its fraction at 1.
        const size_t i = std::min(size_t(place), offsets.size() - 2);
        return Lerp(offsets[i], offsets[i + 1], place - float(i)) * (1 - t);
    };
}

// Vibrato counts half waves over the whole duration. With 10 of them, t = 0.05 gives 0.95 of by,
// and t = 0.15 gives -0.85 of it times elasticity. With elasticity 0 it does not swing past the
// value.
std::function<Vector3(float)> Swing(Vector3 by, int vibrato, float elasticity)
{
    return [=](float t)
    {
        if (t >= 1) return Vector3();
        const float wave = std::sin(t * Pi * float(std::max(vibrato, 1)));
        return by * (wave < 0 ? wave * elasticity : wave) * (1 - t);
    };
}

}

// ---- one tween

void Tween::Start()
{
    hasStarted = true;
    // From has already called Begin. A second call would read the value that From put there as the
    // start.
    if (!isFrom) Begin();
    if (onStart) onStart();
}

// Reads the start and shows the goal at once; Show then runs the fraction from 1 down to 0. Since
// Begin looks at isRelative, SetRelative has to come before this. Once the tween has started, or
// on a second call, nothing happens.
Tween& Tween::From()
{
    if (hasStarted || std::exchange(isFrom, true)) return *this;
    Begin();
    Set(1, 0);
    return *this;
}

void Tween::Play(bool backwards)
{
    isReversed = backwards;
    isPaused = isResting = false;
}

void Tween::Arrive()
{
    // Only a tween that went forward counts as complete; one that ran back to its start ends
    // without onComplete.
    if (!isKept) return End(!isReversed);
    const Ref<Tween> held(this);
    isResting = true;
    // Drops what the last frame went too far, so that playing the other way starts exactly at the
    // end. After a way back, playing forward waits through the delay again.
    elapsed = isReversed ? 0 : Length();
    if (!isReversed && onComplete) Guard(onComplete);
    // onComplete may have called PlayBackwards, which clears isResting. Then the tween is on its
    // way again and nobody is told that it rests.
    if (isResting) ended.Set();
}

void Tween::Show(float time)
{
    const float whole = duration * float(std::max(loops, 1));
    const bool isOver = loops >= 0 && time >= whole;
    loop = duration > 0 ? int(time / duration) : 0;
    float t = duration > 0 ? time / duration - float(loop) : 1;
    if (isOver)
    {
        // At the very end the division points to the start of a loop that does not exist. With
        // duration 0.5, two loops and time 1 it gives loop 2 and t = 0; this makes it loop 1 and t
        // = 1.
        loop = std::max(loops, 1) - 1;
        t = 1;
    }
    // Comes after the correction above because it reads loop. Two Yoyo loops therefore finish at
    // the start value.
    if (IsOnWayBack()) t = 1 - t;
    Set(isFrom ? 1 - Eased(t) : Eased(t), loopKind == LoopKind::Incremental ? loop : 0);
}

bool Tween::Advance(float seconds)
{
    if (hasEnded) return false;
    // An empty target alone could mean that none was set; hasTarget tells that apart from one that
    // has died. The end then comes with onEnd but without onComplete.
    if (hasTarget && !target)
    {
        End(false);
        return false;
    }
    if (isPaused || isResting) return true;
    elapsed += seconds * (isReversed ? -speed : speed);
    // Going backwards, the time within the delay is not skipped: the start value still has to be
    // shown and the tween has to arrive.
    if (elapsed < delay && !isReversed) return true;
    bool isOver = false;
    Guard([&]
    {
        isOver = true; // a tween that fails has nowhere to go on to
        if (!hasStarted) Start();
        Show(std::max(elapsed - delay, 0.f));
        isOver = isReversed ? elapsed <= delay : loops >= 0 && elapsed - delay >= duration * float(std::max(loops, 1));
    });
    // Functions called in the step may have killed the tween already.
    if (isOver && !hasEnded) Arrive();
    return !hasEnded;
}

// Sets an absolute time, delay included, and neither arrives nor ends at the goal; that is up to
// the sequence. The tween's own speed, pause and unscaled setting play no part here.
void Tween::GoTo(float time)
{
    if (hasEnded || time < delay) return;
    if (hasTarget && !target)
    {
        End(false);
        return;
    }
    if (!hasStarted) Start();
    Show(time - delay);
}

void Tween::End(bool isComplete)
{
    // Set before any function is called, so a Kill from within onComplete or onEnd returns at
    // once.
    if (std::exchange(hasEnded, true)) return;
    // The list may hold the last reference, and Remove lets go of it.
    const Ref<Tween> held(this);
    Tweens::Remove(*this);
    Ending();
    if (isComplete && onComplete) Guard(onComplete);
    if (onEnd) Guard(onEnd);
    ended.Set();
}

void Tween::Kill(bool complete)
{
    if (hasEnded) return;
    if (complete && !(hasTarget && !target))
        Guard([&]
        {
            if (!hasStarted) Start();
            isReversed = false;
            Show(duration * float(std::max(loops, 1)));
        });
    End(complete);
}

Task<> Tween::Ended() { return hasEnded || isResting ? Task<>::Done() : ended.Wait(); }

Task<> Tween::Ended(Cancellation::Token token, WhenCancelled then)
{
    // First gives the index of what came first: 0 is the tween, however it ended. After a
    // cancellation it throws in all three cases; then only decides what becomes of the tween.
    if (co_await First(Ended(), token.WhenCancelled()) == 0) co_return;
    if (then != WhenCancelled::LeaveRunning) Kill(then == WhenCancelled::Complete);
    throw Cancelled{};
}

// ---- sequences

Sequence& Sequence::Make() { return Tweens::Run(New<Sequence>()); }

Sequence& Sequence::Insert(float at, Tween& tween)
{
    // Keeps the tween alive while it moves from the list to the items.
    const Ref<Tween> held(&tween);
    Tweens::Remove(tween);
    items.push_back({at, held, {}});
    lastStart = at;
    // The length is taken now, so delay, duration and loops must be set before the tween is put
    // in. A delay of 0.1 and two loops of 0.2 take up 0.5 seconds.
    duration = std::max(duration, at + tween.Length());
    return *this;
}

Sequence& Sequence::CallAt(float at, std::function<void()> call)
{
    // lastStart stays as it is, so a Join after a call still goes with the tween before it.
    items.push_back({at, {}, std::move(call)});
    duration = std::max(duration, at);
    return *this;
}

void Sequence::Set(float t, int)
{
    const float time = t * duration;
    // Yoyo loops turn round at the end and do not jump back to the start, so they need no
    // finishing and no reset.
    const bool isNewLoop = std::exchange(shownLoop, loop) != loop && loopKind != LoopKind::Yoyo;
    if (IsBackwards()) return SetBackwards(time);
    // Passes false so that the tweens stay alive for the loop that now begins.
    if (isNewLoop) SetForward(duration, false); // what lay between the last frame and the end
    if (isNewLoop || time < shown)
        for (Item& item : items) item.isDone = false;
    SetForward(time, IsLastLoop());
}

void Sequence::SetForward(float time, bool isLastTime)
{
    shown = time;
    for (size_t i = 0; i < items.size(); ++i)
    {
        if (items[i].isDone || time < items[i].at) continue;
        // A copy, because a function called below may end the sequence, and Ending empties the
        // items.
        const Item item = items[i];
        const float length = item.tween.Get() ? item.tween->Length() : 0, local = time - item.at;
        // A call has length 0 and is done as soon as its time is reached. It is marked before it
        // runs.
        items[i].isDone = local >= length;
        if (item.call) Guard(item.call);
        else
        {
            // Matters for a sequence within this one: while it is kept, IsLastLoop is false there,
            // and it does not end its own tweens, which are needed for the next loop.
            item.tween->isKept = !isLastTime;
            item.tween->isReversed = false;
            Guard([&] { item.tween->GoTo(std::min(local, length)); });
        }
        // When the sequence has ended, items is empty and the index below would be out of range.
        if (!IsRunning()) return;
        if (!items[i].isDone || item.call) continue;
        // In the last loop the tween really ends, with onComplete and onEnd. In earlier ones only
        // onComplete is called, and the tween stays usable.
        if (isLastTime) item.tween->End(true);
        else if (item.tween->onComplete) Guard(item.tween->onComplete);
    }
}

void Sequence::SetBackwards(float time)
{
    for (size_t i = items.size(); i-- > 0 && IsRunning();)
    {
        const Item item = items[i];
        // Whatever lies ahead again is open for the next way forward. Calls run again then, but
        // not on the way back.
        if (time <= item.at + (item.tween.Get() ? item.tween->Length() : 0)) items[i].isDone = false;
        if (!item.tween.Get() || shown <= item.at) continue;
        item.tween->isReversed = true;
        // GoTo ignores times before the delay, so the lower limit makes sure that the start value
        // is shown when a frame jumps past it.
        Guard([&] { item.tween->GoTo(std::clamp(time - item.at, item.tween->delay, item.tween->Length())); });
    }
    shown = time;
}

void Sequence::Ending()
{
    // Takes the items out first, so that functions called by the ending tweens find the sequence
    // empty. Tweens that ended earlier ignore the second End.
    for (const Item& item : std::exchange(items, {}))
        if (item.tween.Get()) item.tween->End(false);
}

// ---- all tweens

void Tweens::Add(Ref<Tween> tween) { running.push_back(std::move(tween)); }

void Tweens::Remove(const Tween& tween)
{
    const auto found = std::ranges::find_if(running, [&](const Ref<Tween>& one) { return one.Get() == &tween; });
    if (found == running.end()) return;
    // Erasing would shift the entries that Step is walking over; it clears the empty ones out
    // afterwards.
    if (isStepping) *found = nullptr;
    else running.erase(found);
}

void Tweens::Step()
{
    isStepping = true;
    // The count is fixed beforehand, so tweens made during the walk wait for the next step. The
    // entry is copied because the list may grow and move, and because Remove may empty it.
    for (size_t i = 0, count = running.size(); i < count; ++i)
        if (const Ref<Tween> tween = running[i]; tween.Get()) tween->Advance(tween->isUnscaled ? Frame.RealDelta : Frame.Delta);
    isStepping = false;
    std::erase_if(running, [](const Ref<Tween>& tween) { return !tween.Get(); });
}

template <class Wanted> int Tweens::KillWhere(Wanted&& isWanted, bool complete)
{
    int count = 0;
    // Walks a copy, since each Kill takes entries out of the list. Functions called by one Kill
    // may end others, hence the second look at IsRunning. Tweens within a sequence are not found
    // here, only the sequence itself.
    for (const Ref<Tween>& tween : std::vector(running))
        if (tween.Get() && tween->IsRunning() && isWanted(*tween))
        {
            tween->Kill(complete);
            ++count;
        }
    return count;
}

int Tweens::Kill(const TweenId& id, bool complete)
{
    return KillWhere([&](const Tween& tween) { return tween.id == id; }, complete);
}

int Tweens::KillBelow(const Node& node)
{
    return KillWhere([&](const Tween& tween)
    {
        // Only targets that are nodes themselves count; tweens with another kind of target go on.
        const auto* target = dynamic_cast<const Node*>(tween.target.IfAlive());
        return target && target->IsBelow(node);
    }, false);
}

int Tweens::KillTarget(const Object& target, bool complete)
{
    return KillWhere([&](const Tween& tween) { return tween.target.IfAlive() == &target; }, complete);
}

int Tweens::KillAll(bool complete)
{
    return KillWhere([](const Tween&) { return true; }, complete);
}

bool Tweens::IsTweening(const Object& target)
{
    return std::ranges::any_of(running, [&](const Ref<Tween>& tween) { return tween.Get() && tween->target.IfAlive() == &target; });
}

int Tweens::Count()
{
    return int(std::ranges::count_if(running, [](const Ref<Tween>& tween) { return tween.Get() != nullptr; }));
}

static const AtStart stepsTweens(StartStage::Earliest, [] { Program::At(FrameStage::Tweens, Tweens::Step); });

// ---- what is tweened

Tween& TweenValue(float from, float to, float duration, std::function<void(float)> set)
{
    return Tweens::Run(New<CallTween>(duration, [=](float t) { set(Lerp(from, to, t)); }));
}

// The call hangs on onComplete, so a plain Kill drops it and a Kill with complete runs it early.
Tween& DelayedCall(float seconds, std::function<void()> call) { return Tweens::Run(New<CallTween>(seconds)).OnComplete(std::move(call)); }

Tween& MoveTo(Node& node, Vector3 world, float duration) { return TweenAll(node, worldPlace, world, duration); }
Tween& MoveLocalTo(Node& node, Vector3 local, float duration) { return TweenAll(node, localPlace, local, duration); }
Tween& MoveAnchoredTo(Node& node, Vector3 anchored, float duration) { return TweenAll(node, anchoredPlace, anchored, duration); }
Tween& ScaleTo(Node& node, Vector3 scale, float duration) { return TweenAll(node, localScale, scale, duration); }

Tween& MoveTo(Node& node, Axis axis, float world, float duration) { return TweenAxis(node, worldPlace, axis, world, duration); }
Tween& MoveLocalTo(Node& node, Axis axis, float local, float duration) { return TweenAxis(node, localPlace, axis, local, duration); }
Tween& MoveAnchoredTo(Node& node, Axis axis, float anchored, float duration)
{
    return TweenAxis(node, anchoredPlace, axis, anchored, duration);
}
Tween& ScaleTo(Node& node, Axis axis, float scale, float duration) { return TweenAxis(node, localScale, axis, scale, duration); }

Tween& JumpTo(Node& node, Vector3 world, float height, float duration) { return Jump(node, worldPlace, world, height, duration); }
Tween& JumpLocalTo(Node& node, Vector3 local, float height, float duration) { return Jump(node, localPlace, local, height, duration); }

Tween& MoveAlong(Node& node, std::vector<Vector3> world, float duration)
{
    // Shared, because the function that changes them is const and may be copied with its
    // std::function.
    auto points = std::make_shared<std::vector<Vector3>>(std::move(world));
    auto hasStart = std::make_shared<bool>(false);
    return Tweens::Run(New<CallTween>(duration, [=, &node](float t)
    {
        // The node's place at the first step becomes the first point. Three given points therefore
        // make three spans, and t = 0.5 lies in the middle of the second.
        if (!std::exchange(*hasStart, true)) points->insert(points->begin(), node.Position());
        const auto at = [&](int i) { return (*points)[size_t(std::clamp(i, 0, int(points->size()) - 1))]; };
        const float place = std::clamp(t, 0.f, 1.f) * float(points->size() - 1);
        const int i = std::min(int(place), std::max(int(points->size()) - 2, 0));
        const float u = place - float(i);
        const Vector3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        // A Catmull-Rom spline from b to c that takes its slopes from the neighbours a and d; at
        // the ends the outermost point stands in for the missing neighbour. Each span takes the
        // same share of t, however long it is.
        node.SetPosition((b * 2 + (c - a) * u + (a * 2 - b * 5 + c * 4 - d) * (u * u) + (b * 3 - a - c * 3 + d) * (u * u * u)) * 0.5f);
    })).SetTarget(node);
}

Tween& RotateTo(Node& node, float degrees, float duration)
{
    return TweenTo<float>(node, [&node] { return node.Angle(); }, [&node](const float& value) { node.SetAngle(value); }, degrees, duration);
}

Tween& SizeTo(Node& node, Vector2 size, float duration)
{
    return TweenTo<Vector2>(node, [&node] { return node.Size(); }, [&node](const Vector2& value) { node.SetSize(value); }, size, duration);
}

Tween& PunchScale(Node& node, Vector3 by, float duration, int vibrato, float elasticity)
{
    return TweenAround(node, localScale, duration, Swing(by, vibrato, elasticity));
}

Tween& PunchPosition(Node& node, Vector3 by, float duration, int vibrato, float elasticity)
{
    return TweenAround(node, localPlace, duration, Swing(by, vibrato, elasticity));
}

Tween& PunchRotation(Node& node, Vector3 degrees, float duration, int vibrato, float elasticity)
{
    return TurnAround(node, duration, Swing(degrees, vibrato, elasticity));
}

Tween& Shake(Node& node, float strength, float duration, int vibrato, float randomness)
{
    // Gives a strength for x and y only, so a node shaken this way keeps its depth.
    return Shake(node, Vector3(strength, strength), duration, vibrato, randomness);
}

Tween& Shake(Node& node, Vector3 strength, float duration, int vibrato, float randomness)
{
    return TweenAround(node, localPlace, duration, Tremble(strength, duration, vibrato, randomness));
}

Tween& ShakeRotation(Node& node, Vector3 degrees, float duration, int vibrato, float randomness)
{
    return TurnAround(node, duration, Tremble(degrees, duration, vibrato, randomness));
}

Tween& ShakeScale(Node& node, Vector3 strength, float duration, int vibrato, float randomness)
{
    return TweenAround(node, localScale, duration, Tremble(strength, duration, vibrato, randomness));
}

}
