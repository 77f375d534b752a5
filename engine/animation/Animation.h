#pragma once

#include "engine/animation/Ease.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Binding.h"
#include "engine/scene/Node.h"

namespace Engine
{

/// States with their keyframes, written in XML below assets/animations:
///
///     <animator start="idle">
///       <state name="idle" length="2" loop="true">
///         <track path="Body" set="scale" ease="InOutSine">0: 1; 1: 1.05; 2: 1</track>
///       </state>
///       <state name="01hit" length="0.4" next="01idle">
///         <track path="Body" set="Image.color">0: #ffffff; 0.1: #ff8080; 0.4: #ffffff</track>
///         <event at="0.2" call="OnHit"/>
///       </state>
///       <go on="Close" from="idle" to="closing" fade="0.1"/>
///       <part start="flap">
///         <state name="flap" length="0.3" loop="true"><track path="Wing" set="angle">0: 0; 0.15: 20; 0.3: 0</track></state>
///       </part>
///     </animator>
///
/// - A track sets pos, x, y, scale, angle, size or active of a node, or a described field of one of its components. Numbers, vectors
///   and colours go smoothly, all else in steps. A path can be several, with commas.
/// - A state `with` one above it has that one's tracks and length too.
/// - Without a `go` for it, a trigger leads to the state of its own name, from everywhere.
/// - A `part` has states and ways of its own and plays beside the main one, which is part 0. A trigger reaches all parts that know it.
class AnimatorFile final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".xml"};
    static Ref<AnimatorFile> Read(std::string xml, const std::string& path);
    static Ref<AnimatorFile> Named(std::string_view name); // wherever below assets/animations, or by its path there

    struct Key
    {
        float time;
        std::string text;
    };
    struct Track
    {
        std::string path, component, member; // no component: the node itself
        Ease ease{EaseKind::Linear};
        std::vector<Key> keys;
    };
    struct Call
    {
        float time;
        Binding binding;
    };
    struct State
    {
        std::string name, next;
        float length = 0, speed = 1;
        bool loops = false;
        std::vector<Track> tracks;
        std::vector<Call> calls; // by time
    };
    struct Transition
    {
        std::string trigger, from, to;
        float fade = 0;
    };

    struct Part
    {
        int FindState(std::string_view name) const; // -1 when there is none
        const Transition* FindTransition(std::string_view trigger, std::string_view from) const;
        bool HasTrigger(std::string_view trigger) const;

        std::string start;
        std::vector<State> states;
        std::vector<Transition> transitions;
    };

    bool HasState(std::string_view name) const; // in any part
    bool HasTrigger(std::string_view trigger) const;

    std::vector<Part> parts;
};

/// Plays an animator file on its node and those below.
class Animation : public Component
{
    DESCRIBE(Animation, Component, file, start, speed, isUnscaled)

public:
    Animation();
    ~Animation() override;

    const Ref<AnimatorFile>& File() const { return file; }
    void SetFile(Ref<AnimatorFile> value);

    /// Goes to a state at once, or in a smooth change; at counts in lengths of the state. Below zero its first picture waits so long.
    void Play(std::string_view state, float at = 0, float fade = 0);
    /// Taken in this frame when the running state has a way for it, else kept until one has, or until it is reset.
    void SetTrigger(std::string_view trigger);
    void ResetTrigger(std::string_view trigger);

    std::string_view State(int part = 0) const;
    float StateLength(int part = 0) const; // in seconds, at the speed at which it runs
    float ClipLength(int part = 0) const; // in seconds, as it is written
    float StateTime(int part = 0) const;
    bool IsPlaying(int part = 0) const; // false when a state without a next one has come to its end
    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }

    /// Ends with the next event of this name. When the state changes before it comes, or never held it, that is logged and the wait is
    /// over.
    Task<> Event(std::string name);
    /// Ends when the running state does: at its end, for a looping one at the end of the loop, or when another takes its place.
    Task<> StateEnded(int part = 0);

    /// Shows the first picture of the start state again.
    void Restart();

protected:
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    friend class Animations;
    class Player;

    void Bind();
    const std::string& StartOf(const AnimatorFile::Part& part) const;
    Player* PlayerOf(int part) const; // null while that part shows no state

    Ref<AnimatorFile> file;
    std::string start; // another start state than the file's
    float speed = 1;
    bool isUnscaled = false;

    std::vector<Ref<Player>> players; // one for each part
};

/// What a component holds of an animation that its template gives it. It names the triggers and states that the code uses, so that
/// a missing one is found when the template is checked and not when the screen hangs:
///     Animator animator{"idle", Stages("{:02}hit", 1, 5)};
class Animator
{
public:
    using Names = std::vector<std::string>;
    Animator() = default;
    template <class... More> Animator(const char* first, More&&... more) { (Declare(first), ..., Declare(more)); }
    explicit Animator(Names names) : declared(std::move(names)) {}

    Animation* operator->() const { return &*animation; }
    Animation& operator*() const { return *animation; }
    explicit operator bool() const { return bool(animation); }

    bool Refer(Object* target);
    const Object* Target() const;
    const Names& Declared() const { return declared; }

private:
    void Declare(const char* name) { declared.emplace_back(name); }
    void Declare(const Names& names) { declared.insert(declared.end(), names.begin(), names.end()); }

    Weak<Animation> animation;
    Names declared;
};

std::string CheckValue(const Animator& animator, const Object& owner);

/// The names of numbered stages: Stages("{:02}hit", 1, 5) is "01hit" to "05hit".
std::vector<std::string> Stages(std::string_view format, int first, int last);

}
