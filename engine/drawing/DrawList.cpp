/*
 * Walks the active nodes for one camera and makes a flat list of renderers in drawing order, which
 * also serves to find what lies under a touch. On the way down, components change the state that
 * their node hands to those below; siblings do not see it. Each item gets a 64-bit key, and
 * sorting the keys, then following the groups from group 0, gives the order. Until that sort
 * keys[i] belongs to items[i], so both must grow and shrink together.
 */
#include "engine/drawing/DrawList.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Scene.h"

namespace Engine
{

namespace
{

constexpr int groupBits = 14, layerBits = 4, orderBits = 22, placeBits = 24;
static_assert(groupBits + layerBits + orderBits + placeBits == 64);

// The highest bits count first: group, layer, order, then place, which keeps items with equal
// order in the sequence of the walk. The order is moved up by 2097152 so that negative ones sort
// first as unsigned bits: -1 becomes 2097151 and 0 becomes 2097152. Orders beyond the 22 bits are
// clamped, as they would otherwise spill into the layer.
uint64_t KeyOf(uint16_t group, SortingLayer layer, int order, size_t place)
{
    constexpr int middle = 1 << (orderBits - 1);
    const auto lifted = uint64_t(std::clamp(order, -middle, middle - 1) + middle);
    return uint64_t(group) << (64 - groupBits) | uint64_t(layer) << (orderBits + placeBits) | lifted << placeBits | place;
}

}

// An entry with the default factors gives 0.5 both ways for every point, so it contains
// everything.
bool DrawList::ClipArea::Contains(Vector3 p) const
{
    const float across = u[0] * p.x + u[1] * p.y + u[2] * p.z + u[3], up = v[0] * p.x + v[1] * p.y + v[2] * p.z + v[3];
    return across >= 0 && across <= 1 && up >= 0 && up <= 1;
}

void DrawList::Collect(const Camera& camera)
{
    items.clear();
    keys.clear();
    order.clear();
    masks.clear();
    // Entry 0 stands for no clip, so the first real clip gets index 1. clipPlaces is indexed alike
    // and has to keep the same length.
    clips.assign(1, {});
    clipPlaces.assign(1, {});
    groupCount = 1;
    layers = camera.Layers().bits;
    state = {};
    for (const Ref<Scene>& scene : Scenes::All()) Walk(scene.Get()->Root());
    Walk(Scenes::Kept().Root());

    std::ranges::sort(keys);
    // A group without keys starts at the end, where Flatten stops at once. Going backwards, the
    // lowest index of each group is written last and stays.
    starts.assign(groupCount, uint32_t(keys.size()));
    for (size_t i = keys.size(); i-- > 0;) starts[keys[i] >> (64 - groupBits)] = uint32_t(i);
    Flatten(0);
}

// The members about the node at hand are overwritten by each child, so the children are walked
// only after all components have had their turn.
void DrawList::Walk(const Node& node)
{
    if (!node.IsActive()) return;
    const State outer = state;
    isSeen = layers >> node.Layer() & 1;
    firstOfNode = items.size();
    firstMaskOfNode = masks.size();
    clipAbove = state.clip;
    insideBelow = outsideBelow = 0;
    for (const Ref<Component>& component : node.Components())
    {
        Component& one = *component.Get();
        if (one.isWorking) one.OnDraw(*this);
        else if (one.HidesWhileDisabled())
        {
            // Takes back what the components before this one have added, and leaves without
            // walking the children.
            items.resize(firstOfNode);
            keys.resize(firstOfNode);
            state = outer;
            return;
        }
    }
    // Only now do the node's own shapes begin to count, for the children alone.
    state.inside |= insideBelow;
    state.outside |= outsideBelow;
    for (const Ref<Node>& child : node.Children()) Walk(*child.Get());
    state = outer;
}

// Puts the contents of a group where its own item stands among its neighbours, so nothing from
// outside can come between them. Group items themselves never get into the order.
void DrawList::Flatten(uint16_t group)
{
    for (size_t i = starts[group]; i < keys.size() && keys[i] >> (64 - groupBits) == group; ++i)
    {
        const auto place = uint32_t(keys[i] & ((1u << placeBits) - 1));
        if (items[place].renderer) order.push_back(place);
        else Flatten(items[place].group);
    }
}

void DrawList::AddItem(const Item& item, uint16_t to, SortingLayer layer, int sortingOrder)
{
    // The key holds the index the item is about to get, so it has to be made before the item is
    // pushed.
    keys.push_back(KeyOf(to, layer, sortingOrder, items.size()));
    items.push_back(item);
}

// The item copies the state as it is now. Components that come later on the same node correct it
// through firstOfNode.
void DrawList::Add(Renderer& renderer)
{
    if (!isSeen) return;
    AddItem({&renderer, state.opacity, state.group, state.clip, state.inside, state.outside, state.isTouchable, state.realm}, state.group,
            renderer.GetSortingLayer(), renderer.SortingOrder());
}

// Adds an item that stands for the new group in the one around it, even if the camera does not see
// this node's layer, since nodes below may lie on another. When all 16384 numbers are taken, the
// node stays in its present group.
void DrawList::OpenGroup(uint16_t around, SortingLayer layer, int sortingOrder)
{
    if (groupCount == 1 << groupBits) return;
    const uint16_t group = groupCount++;
    // what its node has shown already belongs to it too
    for (size_t i = firstOfNode; i < items.size(); ++i)
        if (items[i].renderer)
        {
            items[i].group = group;
            // The group is part of the key, so a changed group needs a new key with the same
            // place.
            keys[i] = KeyOf(group, items[i].renderer->GetSortingLayer(), items[i].renderer->SortingOrder(), i);
        }
    AddItem({nullptr, 1, group, 0, 0, 0, false}, around, layer, sortingOrder);
    state.group = group;
}

void DrawList::BeginGroup(SortingLayer layer, int sortingOrder, bool isCanvas)
{
    // Within a canvas sortingGroup is 0, so a sorting group on another layer than Default goes
    // among the outermost ones.
    OpenGroup(isCanvas ? 0 : layer == SortingLayer::Default ? state.group : state.sortingGroup, layer, sortingOrder);
    state.sortingGroup = isCanvas ? 0 : state.group;
    // A canvas inside another keeps the realm of the outer one.
    if (!isCanvas || state.realm != 0) return;
    state.realm = state.group;
    for (size_t i = firstOfNode; i < items.size(); ++i) items[i].realm = state.realm;
    for (size_t i = firstMaskOfNode; i < masks.size(); ++i) masks[i].realm = state.realm;
}

// Takes the node and all below out of the groups around it and into one directly in group 0.
// Opacity from above still holds.
void DrawList::Lift(SortingLayer layer, int sortingOrder, bool isTouchable)
{
    OpenGroup(0, layer, sortingOrder);
    state.sortingGroup = state.group;
    Fade(1, isTouchable);
    // An equal index means that the clip was inherited, and it is dropped. One that this node has
    // set before is kept.
    if (state.clip == clipAbove) state.clip = 0;
    state.inside = state.outside = 0;
    for (size_t i = firstOfNode; i < items.size(); ++i)
    {
        items[i].clip = state.clip;
        items[i].inside = items[i].outside = 0;
    }
}

// Opacities multiply on the way down: 0.5 within 0.5 gives 0.25. Once touches are off, nothing
// below can turn them on again.
void DrawList::Fade(float alpha, bool isTouchable)
{
    state.opacity *= alpha;
    state.isTouchable = state.isTouchable && isTouchable;
    for (size_t i = firstOfNode; i < items.size(); ++i)
    {
        items[i].opacity *= alpha;
        items[i].isTouchable = items[i].isTouchable && isTouchable;
    }
}

void DrawList::ClipTo(const Node& node, const Rect& area)
{
    // Indices are kept in 8 bits, so 255 is the last. After that the node keeps the clip around
    // it.
    if (clips.size() > MostClips) return;
    Rect visible = area;
    const Matrix& place = node.World();
    const Matrix local = place.Inverse();
    if (state.clip != 0)
    {
        const ClipPlace& around = clipPlaces[state.clip];
        const Rect& r = around.area;
        // The corners of the outer clip are brought into this node's space, and the box around
        // them is cut with the area. If the area goes from 0 to 100 and the box from 40 to 160, 40
        // to 100 stays visible. If one is turned against the other, the box is larger than the
        // outer clip itself.
        Vector2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
        for (const Vector2 corner : {Vector2(r.x, r.y), Vector2(r.Right(), r.y), Vector2(r.x, r.Top()), Vector2(r.Right(), r.Top())})
        {
            const Vector2 here = local.Point(around.place.Point(corner));
            least = {std::min(least.x, here.x), std::min(least.y, here.y)};
            most = {std::max(most.x, here.x), std::max(most.y, here.y)};
        }
        const Vector2 from{std::max(least.x, area.x), std::max(least.y, area.y)},
            to{std::min(most.x, area.Right()), std::min(most.y, area.Top())};
        visible = {from.x, from.y, std::max(to.x - from.x, 0.f), std::max(to.y - from.y, 0.f)};
    }
    // An area with nothing left still needs a size to divide by.
    const float width = std::max(visible.width, 1e-4f), height = std::max(visible.height, 1e-4f);
    state.clip = uint8_t(clips.size());
    // Joins the way into the node's space with the scaling to 0 to 1. With 40 to 100 visible, a
    // local x of 40 gives 0 and 100 gives 1.
    clips.push_back({{local.x.x / width, local.y.x / width, local.z.x / width, (local.origin.x - visible.x) / width},
                     {local.x.y / height, local.y.y / height, local.z.y / height, (local.origin.y - visible.y) / height}});
    clipPlaces.push_back({place, visible});
    for (size_t i = firstOfNode; i < items.size(); ++i) items[i].clip = state.clip;
}

void DrawList::ClipToShape(const Node& node, bool isImageShown, bool isInverted)
{
    Renderer* const shape = node.Get<Renderer>();
    if (!shape || !isSeen) return;
    // Channel 0 belongs to sprite masks. The first shape on the way down gets 1, and all deeper
    // ones share 2.
    const auto channel = uint8_t(std::min(++state.shapes, uint8_t(2)));
    (isInverted ? outsideBelow : insideBelow) |= uint8_t(1 << channel);
    masks.push_back({node.World(), shape, nullptr, channel, state.clip, state.realm});
    if (isImageShown) return;
    items.resize(firstOfNode);
    keys.resize(firstOfNode);
    // Keeps a renderer that comes later among the node's components from being added. Walk sets
    // this anew for each child.
    isSeen = false;
}

void DrawList::AddMask(const Node& node, const Sprite& sprite)
{
    if (!isSeen) return;
    masks.push_back({node.World(), nullptr, &sprite, 0, state.clip, state.realm});
}

bool DrawList::HasSpriteMasks(uint16_t realm) const
{
    return std::ranges::any_of(masks, [realm](const Mask& mask) { return mask.sprite && mask.realm == realm; });
}

// Goes through cameras and items backwards, as what is drawn last lies on top. A renderer that two
// cameras show at this point is found twice.
const std::vector<Renderer*>& TouchablesAt(Vector2 screen, size_t most)
{
    static DrawList list;
    static std::vector<Renderer*> found;
    found.clear();
    const Vector2 size = Screen::Size();
    const auto& cameras = Camera::All();
    for (size_t c = cameras.size(); c-- > 0;)
    {
        const Camera& camera = *cameras[c];
        const Vector3 inView = camera.ScreenToViewport(screen);
        if (size.x <= 0 || inView.x < 0 || inView.y < 0 || inView.x > 1 || inView.y > 1) continue;
        list.Collect(camera);
        for (size_t i = list.Count(); i-- > 0;)
        {
            const DrawList::Item& item = list[i];
            if (!item.isTouchable || !item.renderer->IsTouchable()) continue;
            const Node& node = item.renderer->GetNode();
            const Vector2 local = ScreenToLocal(node, screen, const_cast<Camera*>(&camera));
            if (!item.renderer->Bounds().Contains(local)) continue;
            if (item.clip != 0 && !list.Clips()[item.clip].Contains(node.ToWorld(local))) continue;
            found.push_back(item.renderer);
            if (found.size() == most) return found;
        }
    }
    return found;
}

}
