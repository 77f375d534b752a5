/*
 * Reads animations from XML and plays them on a tree of nodes. A file has one or more parts, each
 * a set of states with tracks, timed calls and transitions; an Animation makes one Player for each
 * part, and the Player binds every track to a Channel that writes the animated value. Once a frame
 * Animations::Step advances the players, which show the values, raise the calls and then follow
 * remembered triggers. Calls and completed waits can run foreign code that plays another state, so
 * players are held by references and the current state is compared again afterwards.
 */
#include "engine/animation/Animation.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"

#include <pugixml.hpp>

namespace Engine
{

// ---- the file

namespace
{

// Reads keys such as "0:1; 0.5:2" into the track. Empty items are skipped, so a closing semicolon
// does no harm, but a track without a key throws: later code takes the first and last key without
// asking.
void ReadKeys(AnimatorFile::Track& track, std::string_view text)
{
    while (!text.empty())
    {
        std::string_view item = text.substr(0, text.find(';'));
        // The last item has no semicolon behind it, so the length is capped: of "0.5:2" five
        // characters go, not six.
        text.remove_prefix(std::min(item.size() + 1, text.size()));
        item = Trim(item);
        if (item.empty()) continue;
        AnimatorFile::Key key{};
        // Only the first colon divides time from value, so the value may have colons of its own.
        const size_t colon = item.find(':');
        if (colon == item.npos || !FromText(key.time, item.substr(0, colon))) throw std::runtime_error(fmt::format("{} is no key", item));
        key.text = Trim(item.substr(colon + 1));
        // Equal times are allowed and make a jump, as the later of the two keys wins at that time.
        if (!track.keys.empty() && key.time < track.keys.back().time) throw std::runtime_error("keys come by their time");
        track.keys.push_back(std::move(key));
    }
    if (track.keys.empty()) throw std::runtime_error(fmt::format("the track of {} is empty", track.path));
}

/// Where a track's values go. Each kind keeps its keys as values, so that showing them reads no text.
class Channel
{
public:
    virtual ~Channel() = default;
    virtual void Show(float time, float fade) = 0; // fade goes from 0 to 1 while one state gives way to the next
    virtual void Capture() = 0;
    // The channels write through plain pointers, so the player must find this alive before each
    // Show or Capture.
    Weak<Object> target; // the node or component that holds the value
};

// Blends where a Lerp exists; other types stay at a until t reaches 1. Bool is kept out because it
// would convert to a number and be blended as one.
template <class T> T Between(const T& a, const T& b, float t)
{
    if constexpr (!std::same_as<T, bool> && requires { Lerp(a, b, t); }) return Lerp(a, b, t);
    else return t < 1 ? a : b;
}

template <class T> class ChannelOf final : public Channel
{
public:
    ChannelOf(const AnimatorFile::Track& track, std::function<T()> get, std::function<void(const T&)> set)
        : ease(track.ease), get(std::move(get)), set(std::move(set))
    {
        for (const AnimatorFile::Key& key : track.keys)
        {
            // Each key is read over the present value, so whatever the text leaves unset keeps
            // what the target has. The member is named with this-> because the parameter of the
            // same name has been moved from.
            T value = this->get();
            const ValueType& type = TypeOf<T>();
            if (!type.fromText || !type.fromText(&value, key.text))
                throw std::runtime_error(fmt::format("{}.{} cannot be \"{}\"", track.path, track.member, key.text));
            keys.push_back({key.time, value});
        }
    }

    void Show(float time, float fade) override
    {
        // Counts the keys up to this time, so next is the first later key. Before the first key
        // its value holds, after the last one that one's.
        size_t next = 0;
        while (next < keys.size() && keys[next].first <= time) ++next;
        T value = keys[next ? next - 1 : 0].second;
        if (next > 0 && next < keys.size())
        {
            const auto& [from, a] = keys[next - 1];
            const auto& [to, b] = keys[next];
            // The division is never by zero, as from <= time < to. With keys 0:10 and 2:20, time
            // 0.5 gives 0.25 and, under a linear ease, 12.5.
            value = Between(a, b, ease.At((time - from) / (to - from)));
        }
        // While a state fades in, its value is mixed with the one captured when it began; without
        // a capture it is shown as it is.
        if (fade < 1 && before) value = Between(*before, value, fade);
        set(value);
    }
    void Capture() override { before = get(); }

private:
    Ease ease;
    std::function<T()> get;
    std::function<void(const T&)> set;
    std::vector<std::pair<float, T>> keys;
    std::optional<T> before;
};

// The lambdas keep the address of the field inside the component, which holds only as long as the
// component lives.
template <class T> std::unique_ptr<Channel> FieldChannel(const AnimatorFile::Track& track, Component& component, const Field& field)
{
    T* const value = static_cast<T*>(field.In(component));
    return std::make_unique<ChannelOf<T>>(track, [value] { return *value; }, [value](const T& to) { *value = to; });
}

/// A field that only jumps from key to key, of whatever type.
class StepChannel final : public Channel
{
public:
    StepChannel(const AnimatorFile::Track& track, Component& component, const Field& field)
        : keys(track.keys), value(field.In(component)), type(field.type())
    {
        if (!type.fromText) throw std::runtime_error(fmt::format("{} cannot be animated", field.name));
        // Each key is tried on the field itself, which is left with the last one; shown starts
        // there to match.
        for (const AnimatorFile::Key& key : keys)
            if (!type.fromText(value, key.text)) throw std::runtime_error(fmt::format("{} cannot be \"{}\"", field.name, key.text));
        shown = &keys.back();
    }
    void Show(float time, float) override
    {
        const AnimatorFile::Key* now = &keys.front();
        for (const AnimatorFile::Key& key : keys)
            if (key.time <= time) now = &key;
        // Text is read only when the key changes, not in every frame.
        if (std::exchange(shown, now) != now) type.fromText(value, now->text);
    }
    // Another state may have written the field since, so the next Show must write even if the key
    // is the same.
    void Capture() override { shown = nullptr; }

private:
    std::vector<AnimatorFile::Key> keys;
    void* value;
    const ValueType& type;
    const AnimatorFile::Key* shown;
};

// Maps a track without a component to a getter and setter of the node; a member it does not know
// throws.
std::unique_ptr<Channel> NodeChannel(const AnimatorFile::Track& track, Node& node)
{
    const auto number = [&](std::function<float()> get, std::function<void(const float&)> set) -> std::unique_ptr<Channel>
    { return std::make_unique<ChannelOf<float>>(track, std::move(get), std::move(set)); };
    const std::string& member = track.member;
    Node* const at = &node;
    if (member == "pos")
        return std::make_unique<ChannelOf<Vector3>>(track, [at] { return at->AnchoredPosition(); },
                                                    [at](const Vector3& value) { at->SetAnchoredPosition(value); });
    if (member == "scale")
        return std::make_unique<ChannelOf<Vector3>>(track, [at] { return at->Scale(); },
                                                    [at](const Vector3& value) { at->SetScale(value); });
    if (member == "size")
        return std::make_unique<ChannelOf<Vector2>>(track, [at] { return at->SizeDelta(); },
                                                    [at](const Vector2& value) { at->SetSizeDelta(value); });
    if (member == "active")
        return std::make_unique<ChannelOf<bool>>(track, [at] { return at->IsActiveSelf(); },
                                                 [at](const bool& value) { at->SetActive(value); });
    if (member == "angle") return number([at] { return at->Angle(); }, [at](const float& value) { at->SetAngle(value); });
    // The other two coordinates are read at the moment of writing, so that tracks of x and y can
    // run side by side without undoing each other.
    if (member == "x")
        return number([at] { return at->AnchoredPosition().x; },
                      [at](const float& value) { at->SetAnchoredPosition({value, at->AnchoredPosition().y, at->AnchoredPosition().z}); });
    if (member == "y")
        return number([at] { return at->AnchoredPosition().y; },
                      [at](const float& value) { at->SetAnchoredPosition({at->AnchoredPosition().x, value, at->AnchoredPosition().z}); });
    throw std::runtime_error(fmt::format("a node has no {}", member));
}

// Finds the node and the value a track names and makes the channel for its type. Floats, colors
// and vectors are blended; a field of another type only steps. Throws when the path, component or
// field is not there, which the player turns into a warning.
std::unique_ptr<Channel> MakeChannel(const AnimatorFile::Track& track, Node& root)
{
    Node* const node = root.Find(track.path);
    if (!node) throw std::runtime_error(fmt::format("{} leads to nothing", track.path));
    const auto bind = [](std::unique_ptr<Channel> channel, Object& target)
    {
        channel->target = &target;
        return channel;
    };
    if (track.component.empty()) return bind(NodeChannel(track, *node), *node);
    for (const Ref<Component>& component : node->Components())
        for (const Description* at = Description::Of(*component); at; at = at->base)
        {
            if (at->name != track.component) continue;
            const Field* field = Description::Of(*component)->FindField(track.member);
            // This component has the right type but not the field; the search goes on with the
            // next component.
            if (!field) break;
            const std::type_info& type = field->type().type;
            if (type == typeid(float)) return bind(FieldChannel<float>(track, *component, *field), *component);
            if (type == typeid(Color)) return bind(FieldChannel<Color>(track, *component, *field), *component);
            if (type == typeid(Vector2)) return bind(FieldChannel<Vector2>(track, *component, *field), *component);
            if (type == typeid(Vector3)) return bind(FieldChannel<Vector3>(track, *component, *field), *component);
            return bind(std::make_unique<StepChannel>(track, *component, *field), *component);
        }
    throw std::runtime_error(fmt::format("{} has no {}.{}", track.path, track.component, track.member));
}

// Reads the states and transitions that are direct children of this element, so the states of a
// nested part are not mixed into the root's. Names of states are checked only at the end, since a
// state may lead to one that stands below it.
AnimatorFile::Part ReadPart(pugi::xml_node root)
{
    AnimatorFile::Part part;
    for (const pugi::xml_node element : root.children("state"))
    {
        AnimatorFile::State& state = part.states.emplace_back();
        state.name = element.attribute("name").value();
        state.next = element.attribute("next").value();
        state.loops = element.attribute("loop").as_bool();
        state.speed = element.attribute("speed").as_float(1);
        if (const pugi::xml_attribute with = element.attribute("with"))
        {
            // Only the states read so far can be found, so a state can borrow only from those
            // above it. Tracks and length are copied, calls are not; its own tracks are added
            // behind the copied ones.
            const int other = part.FindState(with.value());
            if (other < 0) throw std::runtime_error(fmt::format("there is no state {} above {}", with.value(), state.name));
            state.tracks = part.states[size_t(other)].tracks;
            state.length = part.states[size_t(other)].length;
        }
        for (const pugi::xml_node child : element.children("track"))
        {
            AnimatorFile::Track track;
            track.member = child.attribute("set").value();
            // "Image.color" sets color of the component Image; without a dot the member is the
            // node's own.
            if (const size_t dot = track.member.find('.'); dot != track.member.npos)
            {
                track.component = track.member.substr(0, dot);
                track.member = track.member.substr(dot + 1);
            }
            if (const pugi::xml_attribute ease = child.attribute("ease"); ease && !FromText(track.ease, ease.value()))
                throw std::runtime_error(fmt::format("there is no ease {}", ease.value()));
            ReadKeys(track, child.text().get());
            state.length = std::max(state.length, track.keys.back().time);
            // One track can serve several nodes: the path "A, B" adds the same keys twice, once
            // for each.
            std::istringstream paths(child.attribute("path").as_string("."));
            while (std::getline(paths >> std::ws, track.path, ',')) state.tracks.push_back(track);
        }
        for (const pugi::xml_node child : element.children("event"))
            state.calls.push_back({child.attribute("at").as_float(), Binding(child.attribute("call").value())});
        // The length below takes the last call as the latest, so sorting must come first. Calls at
        // the same time keep the order of the file.
        std::ranges::stable_sort(state.calls, {}, &AnimatorFile::Call::time);
        // A given length wins, even over later keys. Otherwise the state lasts until its last key
        // or call: keys up to 0.5 and a call at 0.8 make 0.8.
        state.length =
            element.attribute("length").as_float(state.calls.empty() ? state.length : std::max(state.length, state.calls.back().time));
    }
    for (const pugi::xml_node element : root.children("go"))
        part.transitions.push_back({element.attribute("on").value(), element.attribute("from").value(), element.attribute("to").value(),
                                    element.attribute("fade").as_float()});
    if (part.states.empty()) throw std::runtime_error("it has no state");
    part.start = root.attribute("start").as_string(part.states.front().name.c_str());

    // Gathers the names a player may later be sent to, so that a wrong one fails at reading and
    // not in play.
    std::vector<std::string> used{part.start};
    for (const AnimatorFile::State& state : part.states)
        if (!state.next.empty()) used.push_back(state.next);
    for (const AnimatorFile::Transition& go : part.transitions) used.push_back(go.to);
    for (const std::string& name : used)
        if (part.FindState(name) < 0) throw std::runtime_error(fmt::format("there is no state {}", name));
    return part;
}

}

Ref<AnimatorFile> AnimatorFile::Read(std::string xml, const std::string& path)
{
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    if (!result)
        throw std::runtime_error(
            fmt::format("line {}: {}", std::count(xml.begin(), xml.begin() + result.offset, '\n') + 1, result.description()));

    Ref<AnimatorFile> file = New<AnimatorFile>();
    const pugi::xml_node root = document.document_element();
    // The root is itself the first part and needs a state of its own; nested parts follow in the
    // order of the file, which gives them their index.
    file->parts.push_back(ReadPart(root));
    for (const pugi::xml_node element : root.children("part")) file->parts.push_back(ReadPart(element));
    return file;
}

// Takes a file directly in the folder if there is one, else looks for the name in the folders
// below. If that finds nothing, the first path is still the one that is loaded.
Ref<AnimatorFile> AnimatorFile::Named(std::string_view name)
{
    std::string path = fmt::format("animations/{}", name);
    if (!Resources::Exists(path + ".xml"))
    {
        static std::vector<std::string> all;
        static int version = -1;
        // The list is made again only when the version of the resources has changed; exchange
        // gives back the version it was made for.
        if (std::exchange(version, Resources::Version()) != Resources::Version()) all = Resources::List("animations");
        // The slash in front makes the whole file name match, so that "Box" does not find
        // "GiftBox.xml".
        const std::string ending = fmt::format("/{}.xml", name);
        for (const std::string& other : all)
            if (other.ends_with(ending)) path = other.substr(0, other.size() - 4);
    }
    return Resources::Load<AnimatorFile>(path);
}

int AnimatorFile::Part::FindState(std::string_view name) const
{
    const auto found = std::ranges::find(states, name, &State::name);
    return found == states.end() ? -1 : int(found - states.begin());
}

// The first match in the order of the file wins, and one without a from fits every state. A
// transition for one state must therefore stand above a general one with the same trigger.
const AnimatorFile::Transition* AnimatorFile::Part::FindTransition(std::string_view trigger, std::string_view from) const
{
    const auto found = std::ranges::find_if(transitions, [&](const Transition& go)
    { return go.trigger == trigger && (go.from.empty() || go.from == from); });
    return found == transitions.end() ? nullptr : &*found;
}

// The name of a state counts as a trigger too, one that plays that state.
bool AnimatorFile::Part::HasTrigger(std::string_view trigger) const
{
    return FindState(trigger) >= 0 || std::ranges::find(transitions, trigger, &Transition::trigger) != transitions.end();
}

bool AnimatorFile::HasState(std::string_view name) const
{
    return std::ranges::any_of(parts, [&](const Part& part) { return part.FindState(name) >= 0; });
}

bool AnimatorFile::HasTrigger(std::string_view trigger) const
{
    return std::ranges::any_of(parts, [&](const Part& part) { return part.HasTrigger(trigger); });
}

// ---- playing one part

class Animation::Player final : public Object
{
public:
    // Binds the tracks of all states at once. A track that cannot be bound is logged and left out
    // while the others still play. The list of a state is added even if it stays empty, as bound
    // and states share their index.
    Player(Ref<AnimatorFile> from, const AnimatorFile::Part& part, Node& root) : part(part), file(std::move(from)), node(&root)
    {
        for (const AnimatorFile::State& state : part.states)
        {
            auto& tracks = bound.emplace_back();
            for (const AnimatorFile::Track& track : state.tracks)
            {
                try
                {
                    tracks.push_back(MakeChannel(track, root));
                }
                catch (const std::exception& error)
                {
                    Log::Warning(fmt::format("{}: {}: {}", file->Path(), state.name, error.what()));
                }
            }
        }
    }

    bool HasState() const { return current >= 0; }
    const AnimatorFile::State& State() const { return part.states[size_t(current)]; }
    bool IsPlaying() const { return HasState() && !isOver; }
    float Time() const { return time; }

    /// Nothing happens when the state is another part's.
    void Play(std::string_view name, float at = 0, float fadeTime = 0)
    {
        const int state = part.FindState(name);
        if (state < 0) return;
        // The waiters released below may drop the animation's reference to this player while it is
        // still at work.
        const Ref<Player> held(this);
        // This comes before current changes, so that the warning names the state being left.
        EndEvents(true);
        stateEnded.Set();
        current = state;
        // The start is a fraction of the length: 0.5 in a state of 2 seconds begins at 1. Calls
        // before that point are not raised, and one exactly there comes with the next Advance.
        time = at * State().length;
        fade = 0;
        fadeLength = fadeTime;
        isOver = false;
        for (const auto& track : bound[size_t(current)])
            if (track->target) track->Capture(); // other states changed the values since
        // Values are captured before this first Show, so a fade starts from what the last state
        // left.
        Show(time);
    }

    // A transition from the present state comes first, then a state of that name. If there is
    // neither, the trigger is remembered once, until a state with a way for it is reached or it is
    // reset.
    void SetTrigger(std::string_view trigger)
    {
        if (!part.HasTrigger(trigger)) return;
        if (const AnimatorFile::Transition* go = part.FindTransition(trigger, HasState() ? std::string_view(State().name) : ""))
            Play(go->to, 0, go->fade);
        else if (part.FindState(trigger) >= 0) Play(trigger);
        else if (std::ranges::find(triggers, trigger) == triggers.end()) triggers.emplace_back(trigger);
    }

    void Advance(float seconds, float speed)
    {
        if (!IsPlaying()) return;
        const AnimatorFile::State& state = State();
        const float before = time;
        time += seconds * speed * state.speed;
        // The fade runs on the given seconds alone, whatever the speed of the state or the
        // animation.
        fade += seconds;
        if (time < state.length)
        {
            Show(time);
            // From is included and to is not, so a call exactly at the end of this step comes with
            // the next one and none comes twice.
            Raise(before, time);
        }
        else if (!Finish(before)) return;
        // At most one remembered trigger is followed in a step, the oldest that has a way out of
        // the state.
        for (size_t i = 0; i < triggers.size(); ++i)
            if (const AnimatorFile::Transition* go = part.FindTransition(triggers[i], State().name))
            {
                // It is taken off the list before Play, which can run code that changes the list.
                triggers.erase(triggers.begin() + ptrdiff_t(i));
                return Play(go->to, 0, go->fade);
            }
    }

    bool Brings(std::string_view event) const
    {
        return IsPlaying() && std::ranges::any_of(State().calls, [&](const AnimatorFile::Call& call)
        { return SplitCall(call.binding.Call()).first == event; });
    }

    Task<> Event(std::string name)
    {
        const Ref<Wait> wait = New<Wait>();
        wait->name = std::move(name);
        waits.push_back(wait);
        return wait->done.Wait();
    }

    // Releases everybody who still waits for a call of this state, so that no task hangs when the
    // state is left.
    void EndEvents(bool isLogged)
    {
        // The list is emptied first, so a released waiter that waits again lands in a fresh list
        // and does not disturb this loop.
        for (const Ref<Wait>& wait : std::exchange(waits, {}))
        {
            if (isLogged) Log::Warning(fmt::format("{}: {} ended without {}", node ? node->Path() : "", State().name, wait->name));
            wait->done.Set();
        }
    }

    using Object::Retire;

    const AnimatorFile::Part& part;
    std::vector<std::string> triggers; // that no state has had a way for yet
    Completion<> stateEnded{*this};

private:
    struct Wait : Object
    {
        Completion<> done{*this};
        std::string name;
    };

    /// The state has come to its end. False when somebody who heard of it has gone to another one.
    bool Finish(float before)
    {
        const int here = current;
        const AnimatorFile::State& state = State();
        // The frame has mostly run past the end, so the last values are shown exactly before
        // anything else happens.
        Show(state.length);
        // Raise leaves out its upper bound; the next greater float lets a call right at the end
        // through.
        Raise(before, std::nextafter(state.length, 1e9f));
        if (here != current) return false;
        if (state.loops)
        {
            stateEnded.Set();
            if (here != current) return false;
            // Time beyond the end carries into the next round: 1.3 in a length of 0.5 goes on at
            // 0.3. A length of zero would give no number, so it stays at 0.
            time = state.length > 0 ? std::fmod(time, state.length) : 0;
            Show(time);
            Raise(0, time);
        }
        else if (!state.next.empty()) Play(state.next);
        else
        {
            // Set before the waiters are released, so they already see that nothing plays. The
            // last values stay on the nodes.
            isOver = true;
            EndEvents(true);
            stateEnded.Set();
        }
        return true;
    }

    void Show(float at)
    {
        // Goes from 0 to 1 over the fade: 0.1 of 0.4 seconds gives 0.25. Without a fade it is 1,
        // which also avoids a division by zero.
        const float blend = fadeLength > 0 ? std::min(fade / fadeLength, 1.f) : 1;
        for (const auto& track : bound[size_t(current)])
            if (track->target) track->Show(at, blend);
    }

    void Raise(float from, float to)
    {
        const int here = current;
        const auto& calls = State().calls;
        // Any call may play another state or destroy the node, so both are asked again before the
        // next one.
        for (size_t i = 0; i < calls.size() && here == current && node; ++i)
        {
            if (calls[i].time < from || calls[i].time >= to) continue;
            const std::string name(SplitCall(calls[i].binding.Call()).first);
            const bool isAwaited = std::ranges::any_of(waits, [&](const Ref<Wait>& wait) { return wait->name == name; });
            // A call is passed over only if somebody awaits it and no listener is found; waiting
            // for it is then enough.
            if (!isAwaited || calls[i].binding.FindListener(*node)) calls[i].binding.Invoke(*node);
            for (const Ref<Wait>& wait : std::vector(waits))
                if (wait->name == name) wait->done.Set();
            std::erase_if(waits, [&](const Ref<Wait>& wait) { return wait->name == name; });
        }
    }

    Ref<AnimatorFile> file;
    Weak<Node> node;
    // Same order and size as part.states.
    std::vector<std::vector<std::unique_ptr<Channel>>> bound; // for each state its tracks, led to their nodes
    int current = -1;
    float time = 0, fade = 0, fadeLength = 0;
    bool isOver = false;
    std::vector<Ref<Wait>> waits;
};

// ---- playing a file

/// All animations in play advance in one place, after the tweens.
class Animations
{
public:
    // Goes by index and asks for the sizes each time, because a call may add or remove animations
    // and players. The references keep both alive through their step. Animations that are switched
    // off stay in the list and are passed over.
    static void Step()
    {
        for (size_t i = 0; i < All().size(); ++i)
        {
            const Ref<Animation> animation(All()[i]);
            for (size_t part = 0; animation && animation->IsActive() && part < animation->players.size(); ++part)
            {
                const Ref<Animation::Player> player = animation->players[part];
                player->Advance(animation->isUnscaled ? Frame.RealDelta : Frame.Delta, animation->speed);
            }
        }
    }
    static std::vector<Animation*>& All()
    {
        [[clang::no_destroy]] static std::vector<Animation*> all; // templates that are still loaded at the exit leave it
        return all;
    }
};

Animation::Animation() = default;
// The list holds plain pointers, so no entry may outlast its animation.
Animation::~Animation() { std::erase(Animations::All(), this); }

void Animation::SetFile(Ref<AnimatorFile> value)
{
    file = std::move(value);
    // The old players are taken out before their waiters are released, so a waiter that plays
    // something already gets players of the new file.
    for (const Ref<Player>& player : std::exchange(players, {}))
    {
        player->EndEvents(true);
        player->stateEnded.Set();
    }
    if (IsActive()) OnEnabled();
}

// The animation's own start holds only for the parts that have such a state; the others use the
// one from the file.
const std::string& Animation::StartOf(const AnimatorFile::Part& part) const { return part.FindState(start) >= 0 ? start : part.start; }

void Animation::OnEnabled()
{
    if (std::ranges::find(Animations::All(), this) == Animations::All().end()) Animations::All().push_back(this);
    if (!file) return;
    if (!start.empty() && !file->HasState(start)) Log::Warning(fmt::format("{} has no state {}", file->Path(), start));
    Bind();
    // Only players without a state are started, so an animation switched on again goes on where it
    // stood.
    for (const Ref<Player>& player : std::vector(players))
        if (!player->HasState()) player->Play(StartOf(player->part));
}

void Animation::OnDestroyed()
{
    std::erase(Animations::All(), this);
    for (const Ref<Player>& player : std::exchange(players, {}))
    {
        player->EndEvents(false);
        player->Retire();
    }
}

void Animation::Bind()
{
    // The players stay until the file changes or the animation is destroyed; binding again would
    // lose their states.
    if (!players.empty()) return;
    for (const AnimatorFile::Part& part : file->parts) players.push_back(New<Player>(file, part, GetNode()));
}

// Null for an index out of range and for a player that has no state yet, so the queries below
// answer with nothing or 0.
Animation::Player* Animation::PlayerOf(int part) const
{
    Player* const player = part >= 0 && part < int(players.size()) ? players[size_t(part)].Get() : nullptr;
    return player && player->HasState() ? player : nullptr;
}

// The name goes to every part, and those without such a state play on. At least one must have it,
// or this throws.
void Animation::Play(std::string_view state, float at, float fade)
{
    if (!file) throw NullReference("an animation without a file was played");
    if (!file->HasState(state)) throw std::invalid_argument(fmt::format("{} has no state {}", file->Path(), state));
    Bind();
    const Ref<Animation> held(this);
    for (size_t i = 0; i < players.size(); ++i) players[i]->Play(state, at, fade);
}

void Animation::SetTrigger(std::string_view trigger)
{
    if (!file) throw NullReference("an animation without a file got a trigger");
    if (!file->HasTrigger(trigger)) throw std::invalid_argument(fmt::format("{} has no trigger {}", file->Path(), trigger));
    Bind();
    const Ref<Animation> held(this);
    for (size_t i = 0; i < players.size(); ++i) players[i]->SetTrigger(trigger);
}

// Forgets only triggers that are still remembered; a transition already taken is not undone.
void Animation::ResetTrigger(std::string_view trigger)
{
    for (const Ref<Player>& player : players) std::erase(player->triggers, trigger);
}

std::string_view Animation::State(int part) const { return PlayerOf(part) ? std::string_view(PlayerOf(part)->State().name) : ""; }
float Animation::ClipLength(int part) const { return PlayerOf(part) ? PlayerOf(part)->State().length : 0; }
float Animation::StateTime(int part) const { return PlayerOf(part) ? PlayerOf(part)->Time() : 0; }
bool Animation::IsPlaying(int part) const { return PlayerOf(part) && PlayerOf(part)->IsPlaying(); }

float Animation::StateLength(int part) const
{
    // A clip of 1.5 seconds with a state speed of 3 and an animation speed of 0.5 has pace 1.5 and
    // takes 1 second. At pace 0 the plain length is given instead of dividing by zero.
    const float pace = PlayerOf(part) ? std::abs(PlayerOf(part)->State().speed * speed) : 0;
    return pace > 0 ? ClipLength(part) / pace : ClipLength(part);
}

// Begins all parts anew, also those in the middle of a state. Unlike Play, it does nothing without
// a file.
void Animation::Restart()
{
    if (!file) return;
    Bind();
    for (const Ref<Player>& player : std::vector(players))
    {
        player->triggers.clear();
        player->Play(StartOf(player->part));
    }
}

Task<> Animation::Event(std::string name)
{
    // The first part whose present state has such a call takes the wait.
    for (const Ref<Player>& player : players)
        if (player->Brings(name)) return player->Event(std::move(name));
    // No present state has the call, so the first part keeps the wait until its state is left or
    // over, and then gives it up with a warning.
    if (IsPlaying()) return players.front()->Event(std::move(name));
    Log::Warning(fmt::format("{}: nothing plays that could bring {}", GetNode().Path(), name));
    return Task<>::Done();
}

/// An animation that is switched off stands still, so the wait is given up then.
Task<> Animation::StateEnded(int part)
{
    // In a looping state this waits for the end of the round. Playing another state or changing
    // the file ends the wait too.
    return IsPlaying(part) && IsActive() ? OrCancelled(PlayerOf(part)->stateEnded.Wait(), WhileEnabled()) : Task<>::Done();
}

REGISTER(Animation)

static const AtStart stepsAnimations(StartStage::Earliest, [] { Program::At(FrameStage::Tweens, Animations::Step); }, 1);

// ---- the reference

bool Animator::Refer(Object* target)
{
    auto* found = dynamic_cast<Animation*>(target);
    if (!found && target) return false;
    animation = found;
    return true;
}

const Object* Animator::Target() const { return animation.IfAlive(); }

// Gives an empty text when all is well. An animator without an animation is a mistake only if it
// declares triggers; otherwise every declared name must be a trigger or state in some part.
std::string CheckValue(const Animator& animator, const Object&)
{
    const auto* animation = dynamic_cast<const Animation*>(animator.Target());
    if (!animation) return animator.Declared().empty() ? "" : "no animation is given";
    if (!animation->File()) return "the animation has no file";
    std::string missing;
    for (const std::string& name : animator.Declared())
        if (!animation->File()->HasTrigger(name)) missing += (missing.empty() ? "" : ", ") + name;
    return missing.empty() ? "" : fmt::format("{} lacks {}", animation->File()->Path(), missing);
}

// Both ends are included: "Stage{}" from 1 to 3 gives Stage1, Stage2 and Stage3. A last below
// first gives an empty list.
std::vector<std::string> Stages(std::string_view format, int first, int last)
{
    std::vector<std::string> names;
    for (int i = first; i <= last; ++i) names.push_back(fmt::format(fmt::runtime(format), i));
    return names;
}

}
