/*
 * Runs the life of nodes and components: what is in play, what is called each frame, where things
 * are and how they leave. SetActive, SetParent and Add lead to Enable or Disable, which put
 * components into two call lists or take them out; Update and LateUpdate walk these lists. Destroy
 * just queues an object, and the queue is worked off after the late updates. World places are
 * worked out on demand and forgotten by Moved, while Resized also tells components and stretched
 * children. Callbacks may change the tree, so many loops here walk held copies.
 */
#include "engine/scene/Node.h"

#include "engine/core/Describe.h"
#include "engine/core/Guard.h"
#include "engine/core/Program.h"
#include "engine/scene/Copier.h"
#include "engine/scene/Scene.h"

#include <boost/container/small_vector.hpp>

namespace Engine
{

REGISTER(Component)

namespace
{

/// A list that may change while it is walked, and is short enough to need no memory of its own.
template <class T> auto HeldFew(const std::vector<Ref<T>>& list)
{
    return boost::container::small_vector<Ref<T>, 12>(list.begin(), list.end());
}

// Nodes and components that asked to go. The references keep them alive until RemoveWhatLeft.
std::vector<Ref<SceneObject>> leaving;

}

/// Components that want a call each frame, in the order in which they came. Those that leave while the list is walked leave an empty place.
class CallList
{
public:
    // The member pointer says in which field a component keeps its index, so one can stand in both
    // lists at once; -1 means it is not listed.
    explicit CallList(int Component::* place) : place(place) {}

    void Add(Component& component)
    {
        component.*place = int(list.size());
        list.push_back(&component);
    }
    void Remove(Component& component)
    {
        if (component.*place < 0) return;
        list[size_t(component.*place)] = nullptr;
        component.*place = -1;
        while (!list.empty() && !list.back()) list.pop_back();
    }
    template <class Call> void Run(Call&& call)
    {
        // The size is read anew at each step, so a component enabled during the walk still gets
        // its call in this frame.
        for (size_t i = 0; i < list.size(); ++i)
            if (Component* component = list[i])
            {
                const Ref<Component> held(component);
                // The call answers whether the component wants more. The base OnUpdate clears
                // isUpdated, so a component without its own is called once and then dropped.
                if (!call(*component)) Remove(*component);
            }
        std::erase(list, nullptr);
        // Closing the gaps shifts the components, and Remove relies on the stored index. With the
        // second of three gone, the third moves from 2 to 1.
        for (size_t i = 0; i < list.size(); ++i) list[i]->*place = int(i);
    }
    static CallList updates, lateUpdates;

private:
    int Component::* place;
    std::vector<Component*> list;
};

CallList CallList::updates{&Component::updatePlace}, CallList::lateUpdates{&Component::lateUpdatePlace};

// ---- components

Node& Component::GetNode() const
{
    if (!node) throw NullReference("a component without a node was used");
    return *node;
}

void Component::SetEnabled(bool value)
{
    isEnabled = value;
    // Out of play the switch is just remembered; Enable reads it when the node comes into play.
    if (!node || !node->isActive) return;
    if (value) Enable();
    else Disable();
}

void Component::Enable()
{
    if (isWorking || !isEnabled || !node) return;
    // Set before the callbacks, so that an Enable from within OnCreated returns at once.
    isWorking = true;
    const Ref<Component> held(this);
    if (!isCreated)
    {
        isCreated = true;
        Guard([&] { OnCreated(); });
        // OnCreated may have switched the component off, and then it must not be listed.
        if (!isWorking) return;
    }
    // The updates list also delivers OnStarted, so a component that has not started goes in
    // whether or not it has an update of its own.
    if (isUpdated || !isStarted) CallList::updates.Add(*this);
    if (isLateUpdated) CallList::lateUpdates.Add(*this);
    Guard([&] { OnEnabled(); });
}

void Component::Disable()
{
    if (!isWorking) return;
    isWorking = false;
    CallList::updates.Remove(*this);
    CallList::lateUpdates.Remove(*this);
    // Ends the waits of this enabled spell before OnDisabled runs.
    enabled.Renew();
    Guard([&] { OnDisabled(); });
}

void Component::EndUse()
{
    inUse.Renew();
    EndWaits();
}

void Component::End()
{
    const Ref<Component> held(this);
    Disable();
    if (isCreated) Guard([&] { OnDestroyed(); });
    for (Cancellation* const life : {&enabled, &inUse})
    {
        life->GetToken(); // an operation that comes back from another wait may ask only now, and has to end too
        life->Cancel();
    }
    // Cleared after the callbacks, so OnDisabled and OnDestroyed can still use GetNode.
    node = nullptr;
    Retire();
}

void Component::Destroy() { leaving.push_back(Ref<SceneObject>(this)); }

// ---- the tree

Node::Node(std::string name) : name(std::move(name)) {}

Node::~Node()
{
    // what was built and never came into play
    for (const Ref<Component>& component : components) component.Get()->node = nullptr;
    // A child held elsewhere can outlive this node, and its parent is a bare pointer.
    for (const Ref<Node>& child : children) child.Get()->parent = nullptr;
}

Ref<Node> Node::Create(std::string name, Ptr<Node> parent)
{
    Ref<Node> node = New<Node>(std::move(name));
    node->SetParent(parent ? parent : Ptr<Node>(Scenes::Active().Root()), false);
    return node;
}

void Node::SetParent(Ptr<Node> newParent, bool keepWorld)
{
    Node* const to = newParent.Get();
    if (to == parent) return;
    if (to && to->IsBelow(*this)) throw std::invalid_argument(fmt::format("{} cannot go below itself", name));
    // The old parent's list may hold the last reference, and the erase below would drop it.
    const Ref<Node> held(this);
    // World values have to be taken while the old parent is still in place.
    const Matrix before = keepWorld ? World() : Matrix();
    const Vector3 scaleBefore = keepWorld ? WorldScale() : Vector3();
    const Quaternion rotationBefore = keepWorld ? Rotation() : Quaternion();
    Node* const from = parent;
    if (from) std::erase_if(from->children, [this](const Ref<Node>& child) { return child.Get() == this; });
    parent = to;
    if (to) to->children.push_back(held);
    if (keepWorld)
    {
        const Vector3 above = to ? to->WorldScale() : Vector3(1, 1, 1);
        const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
        // World scale 2 under a parent of world scale 4 gives an own scale of 0.5. A parent scale
        // of 0 gives 0 instead of a division by zero.
        scale = {divide(scaleBefore.x, above.x), divide(scaleBefore.y, above.y), divide(scaleBefore.z, above.z)};
        rotation = to ? to->Rotation().Inverse() * rotationBefore : rotationBefore;
        SetLocalPosition(to ? to->ToLocal(before.origin) : before.origin);
    }
    Moved();
    // The size of a stretched node hangs on its parent, so a new parent means a new size.
    if (anchorMin != anchorMax) Resized();
    // Comes after the place is settled, so components enabled here see the node where it will be.
    // Without a parent the node goes out of play, unless it is a scene root.
    UpdateInPlay();
    for (Node* node : {from, to})
        if (node)
            for (const Ref<Component>& component : HeldFew(node->components)) Guard([&] { component.Get()->OnChildrenChanged(); });
}

int Node::SiblingIndex() const
{
    if (!parent) return 0;
    const auto found = std::ranges::find_if(parent->children, [this](const Ref<Node>& child) { return child.Get() == this; });
    return int(found - parent->children.begin());
}

void Node::SetSiblingIndex(int index)
{
    if (!parent) return;
    const Ref<Node> held(this);
    auto& siblings = parent->children;
    siblings.erase(siblings.begin() + SiblingIndex());
    // The index counts among the siblings without this node. Of four, three remain after the
    // erase, so the 1 << 30 of SetAsLast is cut to 3, the end.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), held);
    for (const Ref<Component>& component : HeldFew(parent->components)) Guard([&] { component.Get()->OnChildrenChanged(); });
}

bool Node::IsBelow(const Node& other) const
{
    for (const Node* at = this; at; at = at->parent)
        if (at == &other) return true;
    return false;
}

Node* Node::Find(std::string_view path) const
{
    const Node* at = this;
    while (at && !path.empty())
    {
        const std::string_view step = path.substr(0, path.find('/'));
        // Takes the slash along if there is one: "Panel/Desc" loses 6 characters and leaves
        // "Desc", which then loses its 4 and ends the loop. An empty path gives the node itself.
        path.remove_prefix(std::min(step.size() + 1, path.size()));
        if (step == ".") continue;
        if (step == "..")
        {
            at = at->parent;
            continue;
        }
        const auto found = std::ranges::find_if(at->children, [&](const Ref<Node>& child) { return child.Get()->name == step; });
        at = found == at->children.end() ? nullptr : found->Get();
    }
    return const_cast<Node*>(at);
}

Node* Node::FindBelow(std::string_view wanted) const
{
    for (const Ref<Node>& child : children)
    {
        if (child.Get()->name == wanted) return child.Get();
        // Goes deep before wide: a match below the first child wins over the second child itself.
        if (Node* found = child.Get()->FindBelow(wanted)) return found;
    }
    return nullptr;
}

// The scene root's name is left out, so Find on the root can take the result.
std::string Node::Path() const { return parent && !parent->isSceneRoot ? parent->Path() + "/" + name : name; }

// ---- in play or not

void Node::SetActive(bool value)
{
    isActiveSelf = value;
    UpdateInPlay();
}

void Node::SetInPlay(bool value)
{
    if (isActive == value) return;
    isActive = value;
    const Ref<Node> held(this);
    // the lists may change below these calls
    for (const Ref<Component>& component : HeldFew(components))
    {
        // A callback turned the node the other way, and that inner call has already dealt with the
        // components and children.
        if (isActive != value) return;
        if (value) component.Get()->Enable();
        else component.Get()->Disable();
    }
    // A child moved elsewhere by a callback is left alone. UpdateInPlay keeps a child out of play
    // if it is itself switched off.
    for (const Ref<Node>& child : HeldFew(children))
        if (isActive == value && child.Get()->parent == this) child.Get()->UpdateInPlay();
}

void Node::Destroy()
{
    if (std::exchange(isBeingDestroyed, true)) return;
    leaving.push_back(Ref<SceneObject>(this));
}

void Node::DestroyNow()
{
    const Ref<Node> held(this);
    isBeingDestroyed = true;
    // Out of play while still in the tree, so OnDisabled can reach the parents; then it is
    // detached, and then the parts end.
    SetInPlay(false);
    SetParent(nullptr, false);
    End();
}

void Node::End()
{
    const Ref<Node> held(this);
    // Looks at the list afresh each time, so children added by a callback end too. Children end
    // from last to first, before this node's own components.
    while (!children.empty())
    {
        const Ref<Node> child = children.back();
        children.pop_back();
        child.Get()->End();
        child.Get()->parent = nullptr;
    }
    for (const Ref<Component>& component : std::exchange(components, {})) component.Get()->End();
    Retire();
}

void Node::EndUse()
{
    const Ref<Node> held(this);
    for (const Ref<Component>& component : HeldFew(components)) component.Get()->EndUse();
    for (const Ref<Node>& child : HeldFew(children)) child.Get()->EndUse();
    EndWaits();
}

Ref<Node> Node::Copy(Ptr<Node> newParent) const { return Copier::Copy(*this, newParent ? newParent : Ptr<Node>(Scenes::Active().Root())); }

void Node::SetLayerBelow(int value)
{
    layer = value;
    for (const Ref<Node>& child : children) child.Get()->SetLayerBelow(value);
}

Component& Node::Add(Ref<Component> component)
{
    if (component->node) throw std::invalid_argument("the component has a node already");
    component->node = this;
    components.push_back(component);
    // On a node out of play OnCreated waits until the node comes into play. The node is set before
    // this, since the callbacks may ask for it.
    if (isActive) component->Enable();
    return *component;
}

// ---- place

void Node::Moved()
{
    if (!worldIsKnown) return; // then nothing below knows its place either
    worldIsKnown = false;
    for (const Ref<Node>& child : children) child.Get()->Moved();
}

void Node::Resized()
{
    Moved();
    // Walked by index because OnResized may add components, which could move the vector's memory.
    for (size_t i = 0; i < components.size(); ++i) Guard([&] { components[i].Get()->OnResized(); });
    for (size_t i = 0; i < children.size(); ++i)
    {
        Node& child = *children[i].Get();
        // Children with joined anchors keep their size; Moved has already made them forget their
        // place.
        if (child.anchorMin != child.anchorMax) child.Resized();
    }
}

// Kept until Moved. The parent is asked first, so a known place means that those above are known
// too; Moved relies on this when it stops early.
const Matrix& Node::World() const
{
    if (worldIsKnown) return world;
    const Matrix local = Matrix::Of(LocalPosition(), rotation, scale);
    world = parent ? parent->World() * local : local;
    worldIsKnown = true;
    return world;
}

Vector3 Node::AnchorPoint() const
{
    if (!parent) return {};
    const Rect area = parent->LocalRect();
    // With a parent 200 wide and pivot 0.5, area.x is -100: both anchors at 1 give 100, the right
    // edge. Anchors from 0 to 1 and an own pivot of 0.25 give -100 + 200 * 0.25 = -50.
    return {area.x + area.width * Lerp(anchorMin.x, anchorMax.x, pivot.x), area.y + area.height * Lerp(anchorMin.y, anchorMax.y, pivot.y)};
}

void Node::SetAnchoredPosition(Vector3 value)
{
    if (anchoredPosition == value) return;
    anchoredPosition = value;
    Moved();
}

void Node::SetPosition(Vector3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }

void Node::SetLocalRotation(Quaternion value)
{
    rotation = value;
    Moved();
}

Quaternion Node::Rotation() const { return parent ? parent->Rotation() * rotation : rotation; }
void Node::SetRotation(Quaternion value) { SetLocalRotation(parent ? parent->Rotation().Inverse() * value : value); }

float Node::Angle() const
{
    const Vector3 right = rotation * Vector3(1, 0, 0);
    return std::atan2(right.y, right.x) * 180 / Pi;
}

void Node::SetScale(Vector3 value)
{
    if (scale == value) return;
    scale = value;
    Moved();
}

Vector3 Node::WorldScale() const { return parent ? parent->WorldScale() * scale : scale; }

// ---- rectangle

Vector2 Node::Size() const
{
    if (!parent || anchorMin == anchorMax) return sizeDelta;
    // A parent 200 wide, anchors from 0 to 1 and a delta of -20 give 180. SetSize goes the other
    // way: 180 - 200 = -20.
    return parent->Size() * (anchorMax - anchorMin) + sizeDelta;
}

void Node::SetSize(Vector2 value)
{
    SetSizeDelta(parent && anchorMin != anchorMax ? value - parent->Size() * (anchorMax - anchorMin) : value);
}

void Node::SetSizeDelta(Vector2 value)
{
    if (sizeDelta == value) return;
    sizeDelta = value;
    Resized();
}

void Node::SetPivot(Vector2 value)
{
    pivot = value;
    Moved();
}

void Node::SetAnchors(Vector2 min, Vector2 max)
{
    anchorMin = min;
    anchorMax = max;
    Resized();
}

void Node::Stretch(float left, float bottom, float right, float top)
{
    // Margins of 10 left and 30 right with pivot 0.5 give position -10 and delta -40. In a parent
    // 200 wide and centred that spans -90 to 70. The second term makes up for a pivot off the
    // middle. The fields are set directly, so that SetAnchors reports one change for all.
    anchoredPosition = {(left - right) / 2 + (pivot.x - 0.5f) * -(left + right), (bottom - top) / 2 + (pivot.y - 0.5f) * -(bottom + top)};
    sizeDelta = {-left - right, -bottom - top};
    SetAnchors({0, 0}, {1, 1});
}

Rect Node::LocalRect() const
{
    const Vector2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

// ---- the frame

void Scenes::RemoveWhatLeft()
{
    for (size_t i = 0; i < leaving.size(); ++i)
    {
        // A reference of its own, and an index instead of an iterator: callbacks may call Destroy
        // and make the queue grow. What they add goes in this same pass.
        const Ref<SceneObject> gone = leaving[i];
        if (!gone) continue;
        if (auto* node = dynamic_cast<Node*>(gone.Get())) node->DestroyNow();
        else if (auto* component = dynamic_cast<Component*>(gone.Get())) Remove(*component);
    }
    leaving.clear();
}

void Scenes::Remove(Component& component)
{
    const Ref<Component> held(&component);
    if (component.node) std::erase_if(component.node->components, [&](const Ref<Component>& one) { return one.Get() == &component; });
    component.End();
}

void Scenes::Update()
{
    CallList::updates.Run([](Component& component)
    {
        // Marked before the call, so a failing OnStarted is not tried again in the next frame.
        if (!std::exchange(component.isStarted, true)) Guard([&] { component.OnStarted(); });
        // OnStarted may have disabled the component.
        if (component.isWorking) Guard([&] { component.OnUpdate(); });
        return component.isUpdated;
    });
}

void Scenes::LateUpdate()
{
    CallList::lateUpdates.Run([](Component& component)
    {
        Guard([&] { component.OnLateUpdate(); });
        return component.isLateUpdated;
    });
    // Last in the stage, so whatever was destroyed during the frame still got its late update.
    RemoveWhatLeft();
}

static const AtStart install(StartStage::Earliest, []
{
    Program::At(FrameStage::Updates, Scenes::Update);
    Program::At(FrameStage::LateUpdates, Scenes::LateUpdate);
    Program::At(FrameStage::Finish, Scenes::Clear);
});

}
