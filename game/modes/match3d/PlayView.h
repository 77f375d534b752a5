#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Particles.h"
#include "engine/input/Pointers.h"
#include "engine/text/Text.h"
#include "game/modes/match3d/Heap.h"
#include "game/modes/match3d/Match3DHintHandler.h"
#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// The heap, the tray and the goals of a level, and the finger on them. It lies over the whole screen, on the node of the mesh scene.
class PlayView : public Component, public IPlayView, public IPointerDown, public IPointerUp, public IDrag
{
    DESCRIBE(PlayView, Component, heap, slots, goals, seconds, level, flash, curtain, clock)

public:
    /// Lays out a new level. The first one shows each sweet beside the next.
    void Show(PlayController& controller, int levelNumber, bool isShuffled);
    void Clear();
    Task<> Drop() { return heap->Drop(); }
    Vector3 PlaceOf(Sweet& sweet) const { return Scene().SeenAt(objects.at(&sweet)->GetNode().Position()); } // on the screen

    bool IsArranging() const { return leaving > 0; } // a goal that is met still says good-bye

    // ---- help for the player
    void UpdateHint(float deltaSeconds); // in each frame in which he could touch a sweet
    std::vector<Match3DHintHandler::Uncovered> GetTopEntityViews() const;
    void SetHint(Sweet& sweet, bool isOn);
    /// These alone can be touched, and are seen by the lesson's own scene. With none, all is as ever.
    static constexpr const char* TutorialLayer = "Match3DTutorial";
    void SetTutorial(const std::vector<Ref<Sweet>>& sweets);
    std::vector<Node*> TrayParts() const { return {slots.front()->Parent()}; }
    std::vector<Node*> GoalParts() const { return {goals.front()->Parent(), seconds->GetNode().Parent()}; }

    // ---- what the rules ask
    Task<> FlyToTray(Ref<Tray::Item> item) override;
    Task<> MoveToSlot(Ref<Tray::Item> item) override;
    Task<> Match(std::vector<Ref<Tray::Item>> three) override;
    Task<> ReturnToHeap(std::vector<Ref<Tray::Item>> items) override;
    Task<> BringTime(int secondsThen) override;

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
    void DrawGoal(int number);
    void ShowGoal(int number); // that has changed
    Task<> CompleteGoal(int number);
    Vector3 PlaceOfGoal(int number) const;
    Task<> ArrangeGoals();
    void ShowSeconds(int left);

    Weak<Heap> heap;
    std::vector<Weak<Node>> slots, goals;
    Weak<Text> seconds, level;
    Weak<Particles> flash; // where three have met
    Weak<Image> curtain;
    Weak<Node> clock; // that brings time
    int leaving = 0; // goals
    AnimationSlot warning; // while the last seconds run
    std::vector<Ref<Sweet>> taught;
    Ref<PlayController> controller;
    std::map<Sweet*, Ref<HeapObject>> objects;
    Weak<HeapObject> focused;
};

}
