#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/SortingGroup.h"
#include "game/boosters/selector/CharacterWindowView.h"
#include "game/boosters/selector/MarshSelector.h"

/// A curtain over the popup, before which a new character, his window and the chosen parts stand until the player taps. What belongs to the
/// curtain itself may stand between or before them.
class CharacterUnlockTutorial : public Engine::Component
{
    DESCRIBE(CharacterUnlockTutorial, Engine::Component, desc, touchHandler, canvasGenerateRoots, generatedCanvasTargetOrder,
             sortingGroupGenerateRoot, generatedSortingGroupTargetOrder, sortingGroupOnCurtain, originSortingGroupTargetOrder,
             canvasRootOnCurtain, originCanvasesTargetOrder, OnClick)

public:
    void SetTutorial(MarshSelector& target, std::string tutorialMessage, CharacterWindowView& view); // shows from the next frame on
    void OnClick(); // closes it, also before it has come to be shown

private:
    /// Where something of the curtain's own stood before.
    struct Place
    {
        Engine::Weak<Engine::Sorted> part;
        Engine::SortingLayer layer;
        int order;
    };

    Engine::Task<> ShowNextFrame(Engine::Cancellation::Token token);
    void SetObjectsOnMask();
    void SetObjectsToOrigin();
    void Raise(Engine::Node& node, int order);
    void Move(Engine::Sorted& part, int order);

    Engine::Weak<Engine::Text> desc;
    Engine::Weak<Engine::Canvas> touchHandler;
    std::vector<Engine::Weak<Engine::Node>> canvasGenerateRoots;
    int generatedCanvasTargetOrder = 0; // above the curtain's

    // A part of the popup with an order of its own, or else a group of the curtain's.
    Engine::Weak<Engine::Node> sortingGroupGenerateRoot;
    Engine::Weak<Engine::SortingGroup> sortingGroupOnCurtain;
    int generatedSortingGroupTargetOrder = 0, originSortingGroupTargetOrder = 0;

    Engine::Weak<Engine::Node> canvasRootOnCurtain; // of the curtain's canvases
    int originCanvasesTargetOrder = 0; // of the first one; each other stands 1000 above the one before it

    Engine::Weak<MarshSelector> target;
    Engine::Weak<CharacterWindowView> view;
    std::vector<Engine::Lift> lifts;
    std::vector<Place> places;
    Engine::Cancellation opening;
};
