#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

class Camera;

/// What a camera sees, in the order in which it is drawn. Made by one walk over the active nodes, in which each component says what
/// it adds or what holds for its node and all below. Works without a window, so that a touch finds what would be on top.
class DrawList
{
public:
    struct Item
    {
        Renderer* renderer; // empty for a group
        float opacity;
        uint16_t group;
        uint8_t clip; // in Clips()
        uint8_t inside, outside; // channels of the masks
        bool isTouchable;
        uint16_t realm = 0; // whose masks cut it: its outermost canvas, 0 for the world
    };
    /// A rectangle in the world, which may be turned. Across it u and v go from 0 to 1: factors of x, y, z and 1.
    struct ClipArea
    {
        std::array<float, 4> u{0, 0, 0, 0.5f}, v{0, 0, 0, 0.5f};

        bool Contains(Vector3 world) const;
    };
    struct Mask
    {
        Matrix place;
        Renderer* renderer; // its shape, or the sprite's
        const Sprite* sprite;
        uint8_t channel, clip;
        uint16_t realm;
    };

    void Collect(const Camera& camera);

    size_t Count() const { return order.size(); }
    const Item& operator[](size_t index) const { return items[order[index]]; }
    const std::vector<ClipArea>& Clips() const { return clips; }
    const std::vector<Mask>& Masks() const { return masks; }
    bool HasSpriteMasks(uint16_t realm) const;

    // ---- for components, in OnDraw

    void Add(Renderer& renderer);
    /// A canvas stands among the outermost groups, a sorting group in the one around it. In a canvas, a sorting group on the layer
    /// Default is part of the canvas; on any other it leaves it.
    void BeginGroup(SortingLayer layer, int order, bool isCanvas);
    void Lift(SortingLayer layer, int order, bool isTouchable);
    void Fade(float alpha, bool isTouchable);
    void ClipTo(const Node& node, const Rect& area);
    void ClipToShape(const Node& node, bool isImageShown, bool isInverted);
    void AddMask(const Node& node, const Sprite& sprite);

    static constexpr size_t MostClips = 255;

private:
    /// What holds for the node at hand and all below.
    struct State
    {
        uint16_t group = 0, sortingGroup = 0; // where renderers go, and where sorting groups do
        uint16_t realm = 0;
        float opacity = 1;
        uint8_t clip = 0, inside = 0, outside = 0, shapes = 0;
        bool isTouchable = true;
    };
    struct ClipPlace
    {
        Matrix place;
        Rect area;
    };

    void Walk(const Node& node);
    void AddItem(const Item& item, uint16_t to, SortingLayer layer, int sortingOrder);
    void OpenGroup(uint16_t around, SortingLayer layer, int sortingOrder);
    void Flatten(uint16_t group);

    unsigned layers = ~0u;
    State state;
    uint8_t insideBelow = 0, outsideBelow = 0; // a shape does not clip itself
    bool isSeen = true; // whether the camera sees the layer of the node at hand
    size_t firstOfNode = 0, firstMaskOfNode = 0;
    uint8_t clipAbove = 0; // the node at hand

    std::vector<Item> items;
    std::vector<uint64_t> keys; // group, layer, order, place in items
    std::vector<uint32_t> starts, order;
    std::vector<ClipArea> clips;
    std::vector<ClipPlace> clipPlaces;
    std::vector<Mask> masks;
    uint16_t groupCount = 1;
};

/// The renderers that are seen at this point of the screen and catch touches, the topmost first. The list is good until the next call.
const std::vector<Renderer*>& TouchablesAt(Vector2 screen, size_t most = std::numeric_limits<size_t>::max());

}
