#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

class Camera;
class Scene;

/// What a camera sees, in the order in which it is drawn. Made by one walk over the active nodes, in which each component says what
/// it adds or what holds for the nodes below. Works without a window, so that a touch finds what would be on top.
class DrawList
{
public:
    struct Item
    {
        Renderer* renderer;
        float opacity;
        uint8_t clip;                                    // in Clips()
        uint8_t inside, outside;                         // shape clips, a bit each
        bool isTouchable;
    };
    /// A rectangle in a plane of the world: u and v go from 0 to 1 across it.
    struct ClipArea
    {
        float u[4], v[4];                                // factors of x, y, z and 1

        bool Contains(Vector3 world) const;
    };
    struct Mask
    {
        Matrix place;
        const Sprite* sprite;                            // or the renderer whose shape it is
        Renderer* renderer;
        uint8_t channel;
    };

    void Collect(const Camera& camera);

    size_t Count() const { return order.size(); }
    const Item& operator[](size_t index) const { return items[order[index]]; }
    const std::vector<ClipArea>& Clips() const { return clips; }
    const std::vector<Mask>& Masks() const { return masks; }

    // for components, in OnDraw
    void Add(Renderer& renderer);
    void BeginGroup(SortingLayer layer, int order, bool isCanvas);
    void Fade(float alpha, bool isTouchable);
    void ClipTo(const Node& node, const Rect& area);
    void ClipToShape(Node& node, bool isImageShown, bool isInverted);
    void AddMask(const Node& node, const Sprite& sprite);

private:
    struct State
    {
        uint16_t group = 0;                              // where renderers go
        uint16_t above = 0;                              // where sorting groups go
        float opacity = 1;
        uint8_t clip = 0, inside = 0, outside = 0, depth = 0;
        bool isTouchable = true;
    };

    void Walk(const Node& node);
    void Flatten(uint16_t group);

    unsigned layers = ~0u;
    bool isSeen = true;                                  // whether the camera sees the node at hand
    State state, below;                                  // at the node at hand, and for its children
    size_t firstOfNode = 0;
    std::vector<Item> items;
    std::vector<uint64_t> keys;
    std::vector<uint32_t> starts;
    std::vector<uint32_t> order;
    std::vector<ClipArea> clips;
    std::vector<Mask> masks;
};

/// The renderers that are seen at this point of the screen and catch touches, the topmost first. The list is good until the next call.
const std::vector<Renderer*>& TouchablesAt(Vector2 screen);

}
