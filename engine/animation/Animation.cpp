#include "engine/animation/Animation.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"

#include <pugixml.hpp>

namespace Engine
{

// ---- the file

namespace
{

void ReadKeys(AnimatorFile::Track& track, std::string_view text)
{
    while (!text.empty())
    {
        std::string_view item = text.substr(0, text.find(';'));
        text.remove_prefix(std::min(item.size() + 1, text.size()));
        const size_t first = item.find_first_not_of(" \n\t"), colon = item.find(':');
        if (first == item.npos) continue;
        AnimatorFile::Key key{};
        if (colon == item.npos || !FromText(key.time, item.substr(first, colon - first)))
            throw std::runtime_error(fmt::format("{} is no key", item));
        item.remove_prefix(std::min(item.find_first_not_of(" \n\t", colon + 1), item.size()));
        key.text = item.substr(0, item.find_last_not_of(" \n\t") + 1);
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
    Weak<Object> target; // the node or component that holds the value
};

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
            T value = this->get();
            const ValueType& type = TypeOf<T>();
            if (!type.fromText || !type.fromText(&value, key.text))
                throw std::runtime_error(fmt::format("{}.{} cannot be \"{}\"", track.path, track.member, key.text));
            keys.push_back({key.time, value});
        }
    }

    void Show(float time, float fade) override
    {
        size_t next = 0;
        while (next < keys.size() && keys[next].first <= time) ++next;
        T value = keys[next ? next - 1 : 0].second;
        if (next > 0 && next < keys.size())
        {
            const auto& [from, a] = keys[next - 1];
            const auto& [to, b] = keys[next];
            value = Between(a, b, ease.At((time - from) / (to - from)));
        }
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
        for (const AnimatorFile::Key& key : keys)
            if (!type.fromText(value, key.text)) throw std::runtime_error(fmt::format("{} cannot be \"{}\"", field.name, key.text));
        shown = &keys.back();
    }
    void Show(float time, float) override
    {
        const AnimatorFile::Key* now = &keys.front();
        for (const AnimatorFile::Key& key : keys)
            if (key.time <= time) now = &key;
        if (std::exchange(shown, now) != now) type.fromText(value, now->text);
    }
    void Capture() override { shown = nullptr; }

private:
    std::vector<AnimatorFile::Key> keys;
    void* value;
    const ValueType& type;
    const AnimatorFile::Key* shown;
};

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
    if (member == "x")
        return number([at] { return at->AnchoredPosition().x; },
                      [at](const float& value) { at->SetAnchoredPosition({value, at->AnchoredPosition().y, at->AnchoredPosition().z}); });
    if (member == "y")
        return number([at] { return at->AnchoredPosition().y; },
                      [at](const float& value) { at->SetAnchoredPosition({at->AnchoredPosition().x, value, at->AnchoredPosition().z}); });
    throw std::runtime_error(fmt::format("a node has no {}", member));
}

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
    for (const pugi::xml_node element : root.children("state"))
    {
        State& state = file->states.emplace_back();
        state.name = element.attribute("name").value();
        state.next = element.attribute("next").value();
        state.loops = element.attribute("loop").as_bool();
        state.speed = element.attribute("speed").as_float(1);
        for (const pugi::xml_node child : element.children("track"))
        {
            Track& track = state.tracks.emplace_back();
            track.path = child.attribute("path").as_string(".");
            track.member = child.attribute("set").value();
            if (const size_t dot = track.member.find('.'); dot != track.member.npos)
            {
                track.component = track.member.substr(0, dot);
                track.member = track.member.substr(dot + 1);
            }
            if (const pugi::xml_attribute ease = child.attribute("ease"); ease && !FromText(track.ease, ease.value()))
                throw std::runtime_error(fmt::format("there is no ease {}", ease.value()));
            ReadKeys(track, child.text().get());
            state.length = std::max(state.length, track.keys.back().time);
        }
        for (const pugi::xml_node child : element.children("event"))
            state.calls.push_back({child.attribute("at").as_float(), Binding(child.attribute("call").value())});
        std::ranges::stable_sort(state.calls, {}, &Call::time);
        state.length =
            element.attribute("length").as_float(state.calls.empty() ? state.length : std::max(state.length, state.calls.back().time));
    }
    for (const pugi::xml_node element : root.children("go"))
        file->transitions.push_back({element.attribute("on").value(), element.attribute("from").value(), element.attribute("to").value(),
                                     element.attribute("fade").as_float()});
    if (file->states.empty()) throw std::runtime_error("it has no state");
    file->start = root.attribute("start").as_string(file->states.front().name.c_str());

    std::vector<std::string> used{file->start};
    for (const State& state : file->states)
        if (!state.next.empty()) used.push_back(state.next);
    for (const Transition& go : file->transitions) used.push_back(go.to);
    for (const std::string& name : used)
        if (file->FindState(name) < 0) throw std::runtime_error(fmt::format("there is no state {}", name));
    return file;
}

Ref<AnimatorFile> AnimatorFile::Named(std::string_view name)
{
    std::string path = fmt::format("animations/{}", name);
    if (!Resources::Exists(path + ".xml"))
        for (const std::string& other : Resources::List("animations"))
            if (other.ends_with(fmt::format("/{}.xml", name))) path = other.substr(0, other.size() - 4);
    return Resources::Load<AnimatorFile>(path);
}

int AnimatorFile::FindState(std::string_view name) const
{
    const auto found = std::ranges::find(states, name, &State::name);
    return found == states.end() ? -1 : int(found - states.begin());
}

const AnimatorFile::Transition* AnimatorFile::FindTransition(std::string_view trigger, std::string_view from) const
{
    const auto found = std::ranges::find_if(transitions, [&](const Transition& go)
    { return go.trigger == trigger && (go.from.empty() || go.from == from); });
    return found == transitions.end() ? nullptr : &*found;
}

bool AnimatorFile::HasTrigger(std::string_view trigger) const
{
    return FindState(trigger) >= 0 || std::ranges::find(transitions, trigger, &Transition::trigger) != transitions.end();
}

// ---- playing it

struct Animation::Bound : std::unique_ptr<Channel>
{
    using unique_ptr::unique_ptr;
};

/// All animations in play advance in one place, after the tweens.
class Animations
{
public:
    static void Step()
    {
        for (size_t i = 0; i < All().size(); ++i)
        {
            const Ref<Animation> animation(All()[i]);
            if (animation && animation->IsActive()) animation->Advance(animation->isUnscaled ? Frame.RealDelta : Frame.Delta);
        }
    }
    static std::vector<Animation*>& All()
    {
        [[clang::no_destroy]] static std::vector<Animation*> all; // templates that are still loaded at the exit leave it
        return all;
    }
};

Animation::~Animation() { std::erase(Animations::All(), this); }

void Animation::SetFile(Ref<AnimatorFile> value)
{
    file = std::move(value);
    bound.clear();
    current = -1;
    if (IsActive()) OnEnabled();
}

void Animation::OnEnabled()
{
    if (std::ranges::find(Animations::All(), this) == Animations::All().end()) Animations::All().push_back(this);
    if (!file) return;
    if (bound.empty()) Bind();
    if (current < 0) Play(start.empty() ? file->start : start);
}

void Animation::OnDestroyed()
{
    std::erase(Animations::All(), this);
    EndEvents(false);
}

void Animation::Bind()
{
    for (const AnimatorFile::State& state : file->states)
    {
        std::vector<Bound>& tracks = bound.emplace_back();
        for (const AnimatorFile::Track& track : state.tracks)
        {
            try
            {
                tracks.emplace_back(MakeChannel(track, GetNode()).release());
            }
            catch (const std::exception& error)
            {
                Log::Warning(fmt::format("{}: {}: {}", file->Path(), state.name, error.what()));
            }
        }
    }
}

void Animation::Play(std::string_view state, float at, float fade)
{
    if (!file) throw NullReference("an animation without a file was played");
    const int found = file->FindState(state);
    if (found < 0) throw std::invalid_argument(fmt::format("{} has no state {}", file->Path(), state));
    if (bound.empty()) Bind();
    Enter(found, at * file->states[size_t(found)].length, fade);
}

void Animation::Enter(int state, float at, float fadeTime)
{
    EndEvents(true);
    stateEnded.Set();
    current = state;
    time = at;
    fade = 0;
    fadeLength = fadeTime;
    isOver = false;
    for (Bound& track : bound[size_t(current)])
        if (track->target) track->Capture(); // other states changed the values since
    Show(time);
}

void Animation::SetTrigger(std::string_view trigger)
{
    if (!file) throw NullReference("an animation without a file got a trigger");
    if (!file->HasTrigger(trigger)) throw std::invalid_argument(fmt::format("{} has no trigger {}", file->Path(), trigger));
    if (const AnimatorFile::Transition* go = file->FindTransition(trigger, State())) Play(go->to, 0, go->fade);
    else if (file->FindState(trigger) >= 0) Play(trigger);
    else if (std::ranges::find(triggers, trigger) == triggers.end()) triggers.emplace_back(trigger);
}

void Animation::ResetTrigger(std::string_view trigger) { std::erase(triggers, trigger); }

std::string_view Animation::State() const
{
    return file && current >= 0 ? std::string_view(file->states[size_t(current)].name) : std::string_view();
}

float Animation::StateLength() const
{
    if (!file || current < 0) return 0;
    const AnimatorFile::State& state = file->states[size_t(current)];
    const float pace = std::abs(state.speed * speed);
    return pace > 0 ? state.length / pace : state.length;
}

bool Animation::IsPlaying() const { return current >= 0 && !isOver; }

void Animation::Restart()
{
    triggers.clear();
    if (file) Play(start.empty() ? file->start : start);
}

void Animation::Show(float at)
{
    const float blend = fadeLength > 0 ? std::min(fade / fadeLength, 1.f) : 1;
    std::vector<Bound>& tracks = bound[size_t(current)];
    for (size_t i = 0; i < tracks.size(); ++i)
        if (tracks[i]->target) tracks[i]->Show(at, blend);
}

void Animation::Advance(float seconds)
{
    if (!file || current < 0 || isOver) return;
    const AnimatorFile::State& state = file->states[size_t(current)];
    const float before = time;
    time += seconds * speed * state.speed;
    fade += seconds;
    const int here = current;
    if (time < state.length)
    {
        Show(time);
        Raise(before, time);
    }
    else
    {
        Show(state.length);
        Raise(before, std::nextafter(state.length, 1e9f));
        if (here != current) return;
        if (state.loops)
        {
            stateEnded.Set();
            if (here != current) return;
            time = state.length > 0 ? std::fmod(time, state.length) : 0;
            Show(time);
            Raise(0, time);
        }
        else if (!state.next.empty()) Play(state.next);
        else
        {
            isOver = true;
            EndEvents(true);
            stateEnded.Set();
        }
    }
    for (size_t i = 0; i < triggers.size(); ++i)
        if (const AnimatorFile::Transition* go = file->FindTransition(triggers[i], State()))
        {
            triggers.erase(triggers.begin() + ptrdiff_t(i));
            Play(go->to, 0, go->fade);
            return;
        }
}

void Animation::Raise(float from, float to)
{
    const int here = current;
    const auto& calls = file->states[size_t(current)].calls;
    for (size_t i = 0; i < calls.size() && here == current; ++i)
    {
        if (calls[i].time < from || calls[i].time >= to) continue;
        const std::string name(SplitCall(calls[i].binding.Call()).first);
        const bool isAwaited = std::ranges::any_of(waits, [&](const Ref<Wait>& wait) { return wait->name == name; });
        if (!isAwaited || calls[i].binding.FindListener(GetNode())) calls[i].binding.Invoke(GetNode()).Start();
        for (const Ref<Wait>& wait : std::vector(waits))
            if (wait->name == name) wait->done.Set();
        std::erase_if(waits, [&](const Ref<Wait>& wait) { return wait->name == name; });
    }
}

Task<> Animation::Event(std::string name)
{
    if (!IsPlaying())
    {
        Log::Warning(fmt::format("{}: nothing plays that could bring {}", GetNode().Path(), name));
        return Task<>::Done();
    }
    Ref<Wait> wait = New<Wait>();
    wait->name = std::move(name);
    waits.push_back(wait);
    return wait->done.Wait();
}

Task<> Animation::StateEnded() { return IsPlaying() ? stateEnded.Wait() : Task<>::Done(); }

void Animation::EndEvents(bool isLogged)
{
    for (const Ref<Wait>& wait : std::exchange(waits, {}))
    {
        if (isLogged) Log::Warning(fmt::format("{}: {} ended without {}", HasNode() ? GetNode().Path() : "", State(), wait->name));
        wait->done.Set();
    }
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

const Object* Animator::Target() const { return animation.Get(); }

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

std::vector<std::string> Stages(std::string_view format, int first, int last)
{
    std::vector<std::string> names;
    for (int i = first; i <= last; ++i) names.push_back(fmt::format(fmt::runtime(format), i));
    return names;
}

}
