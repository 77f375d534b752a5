#pragma once

#include "engine/drawing/Particles.h"
#include "engine/input/Pointers.h"
#include "game/modes/match3d/CustomMemoryTileView.h"
#include "game/modes/match3d/Match3DFlyAnimator.h"
#include "game/modes/match3d/Match3DHintHandler.h"
#include "game/modes/match3d/Match3DLevelTimerView.h"
#include "game/modes/match3d/Match3DMissionViewArrangeHandler.h"

namespace Custom::Match3D
{

/// The heap and the tray of a level, and the finger on them. It lies over the whole screen, on the node of the mesh scene.
class PlayView : public Component, public IPlayView, public IPointerDown, public IPointerUp, public IPointerClick
{
    DESCRIBE(PlayView, Component, heap, memoryTiles, goals, levelTimerView, level, flash, curtain, clock)

public:
    /// Lays out a new level. The first one shows each sweet beside the next.
    void Show(PlayController& controller, int levelNumber, bool isShuffled);
    void Clear();
    Task<> Drop() { return heap->Drop(); }
    Vector3 PlaceOf(Sweet& sweet) const { return Scene().SeenAt(objects.at(&sweet)->GetNode().Position()); } // on the screen
    bool IsArranging() const { return goals->IsArranging(); } // a goal that is met still says good-bye

    // ---- help for the player
    void UpdateHint(float deltaSeconds); // in each frame in which he could touch a sweet
    std::vector<Match3DHintHandler::Uncovered> GetTopEntityViews() const;
    void SetHint(Sweet& sweet, bool isOn);
    /// These alone can be touched. With none, all is as ever.
    void SetTutorial(const std::vector<Ref<Sweet>>& sweets);
    std::vector<Node*> TrayParts() const { return {memoryTiles.front()->GetNode().Parent()}; }
    std::vector<Node*> GoalParts() const { return {&goals->GetNode(), &levelTimerView->GetNode()}; }

    // ---- what the rules ask
    Task<> FlyToTray(Ref<Tray::Item> item) override;
    Task<> MoveToSlot(Ref<Tray::Item> item) override;
    Task<> Match(Tray::Items three) override;
    void SetMemoryShadow(int slot, bool isOn) override { memoryTiles.at(size_t(slot))->SetShadow(isOn); }
    void SetWarning(bool isOn) override { memoryTiles.back()->SetWarning(isOn); }
    Task<> ThrowBack(Ref<Tray::Item> item) override;
    Task<> BringTime(int seconds) override;
    Task<> TakeAway(std::vector<Ref<Sweet>> sweets) override;
    Task<> ShuffleHeap() override { return heap->Shuffle(); }
    void ShowFrozen(bool isFrozen) override { levelTimerView->SetFrozen(isFrozen); }
    void DropOntoHeap(Sweet& sweet) override;

    // ---- the finger: what lies under it is lit while it is held, and taken as it is lifted
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnInputNotAvailable(); // something lies over the level

protected:
    void OnUpdate() override;
    void OnDisabled() override { Clear(); }

private:
    MeshScene& Scene() const { return *GetNode().Get<MeshScene>(); }
    HeapObject& ObjectOf(const Sweet& sweet) const { return *objects.at(const_cast<Sweet*>(&sweet)); }
    Sweet* SweetOf(const HeapObject* object) const;
    Pose InSlot(const HeapObject& object, int slot) const;
    Match3DFlyAnimator::Goal SlotOf(Ref<Tray::Item> item) const;
    void Flash(Vector3 place);

    HeapObject* Under(Vector2 screen) const;
    void Focus(Ptr<HeapObject> object, bool isNewTouch);

    Weak<Heap> heap;
    std::vector<Weak<CustomMemoryTileView>> memoryTiles; // by slot
    Weak<Match3DMissionViewArrangeHandler> goals;
    Weak<Match3DLevelTimerView> levelTimerView;
    Weak<Text> level;
    Weak<Particles> flash; // where three have met
    Weak<Image> curtain;
    Weak<Node> clock; // that brings time
    std::vector<Ref<Sweet>> taught;
    Ref<PlayController> controller;
    Cancellation played; // what is shown of a level ends with it
    std::map<Sweet*, Ref<HeapObject>> objects;
    Weak<HeapObject> focused, chosen; // under the finger, and as it was lifted
    bool isHeld = false;
};

}
