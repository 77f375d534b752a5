#pragma once

#include "engine/drawing/Particles.h"
#include "engine/input/Pointers.h"
#include "engine/text/Text.h"
#include "game/modes/match3d/Heap.h"
#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// The heap, the tray and the goals of a level, and the finger on them. It lies over the whole screen, on the node of the mesh scene.
class PlayView : public Component, public IPlayView, public IPointerDown, public IPointerUp, public IDrag
{
    DESCRIBE(PlayView, Component, heap, slots, goals, seconds, level, flash)

public:
    /// Lays out a new level. The first one shows each sweet beside the next.
    void Show(PlayController& controller, int levelNumber, bool isShuffled);
    void Clear();
    Task<> Drop() { return heap->Drop(); }
    Vector3 PlaceOf(Sweet& sweet) const { return Scene().SeenAt(objects.at(&sweet)->GetNode().Position()); } // on the screen

    // ---- what the rules ask
    Task<> FlyToTray(Ref<Tray::Item> item) override;
    Task<> MoveToSlot(Ref<Tray::Item> item) override;
    Task<> Match(std::vector<Ref<Tray::Item>> three) override;
    Task<> ReturnToHeap(std::vector<Ref<Tray::Item>> items) override;

    // ---- the finger
    void OnPointerDown(PointerEvent& event) override { Focus(Under(event.position), true); }
    void OnDrag(PointerEvent& event) override { Focus(Under(event.position), false); }
    void OnPointerUp(PointerEvent& event) override;

protected:
    void OnDisabled() override { Clear(); }

private:
    struct Pose
    {
        Vector3 position;
        Quaternion rotation;
        float size;
    };
    static Pose PoseOf(const HeapObject& object);
    static void SetPose(HeapObject& object, const Pose& pose);
    static Pose Between(const Pose& a, const Pose& b, float t);
    Pose InSlot(const HeapObject& object, int slot) const;
    HeapObject& ObjectOf(const Tray::Item& item) const;
    MeshScene& Scene() const { return *GetNode().Get<MeshScene>(); }
    Task<> ThrowBack(Ref<HeapObject> object, float delay);

    HeapObject* Under(Vector2 screen) const;
    void Focus(Ptr<HeapObject> object, bool isNewTouch);
    void ShowGoal(int number);
    void ShowSeconds(int left);

    Weak<Heap> heap;
    std::vector<Weak<Node>> slots, goals;
    Weak<Text> seconds, level;
    Weak<Particles> flash; // where three have met
    Ref<PlayController> controller;
    std::map<Sweet*, Ref<HeapObject>> objects;
    Weak<HeapObject> focused;
};

}
