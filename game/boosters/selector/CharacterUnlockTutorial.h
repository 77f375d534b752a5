#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/SortingGroup.h"
#include "game/boosters/selector/CharacterWindowView.h"
#include "game/boosters/selector/MarshSelector.h"

/// A curtain over the popup, before which a new character, his window and the chosen parts stand until the player taps. What belongs to the
/// curtain itself may stand between or before them.
class CharacterUnlockTutorial : public Component
{
    DESCRIBE(CharacterUnlockTutorial, Component, desc, touchHandler, canvasGenerateRoots, generatedCanvasTargetOrder,
             sortingGroupGenerateRoot, generatedSortingGroupTargetOrder, sortingGroupOnCurtain, originSortingGroupTargetOrder,
             canvasRootOnCurtain, originCanvasesTargetOrder, OnClick)

public:
    void SetTutorial(MarshSelector& target, std::string tutorialMessage, CharacterWindowView& view); // shows from the next frame on
    void OnClick(); // closes it, also before it has come to be shown

private:
    /// Where something of the curtain's own stood before.
    struct Place
    {
        Weak<Sorted> part;
        SortingLayer layer;
        int order;
    };

    Task<> ShowNextFrame(Cancellation::Token token);
    void SetObjectsOnMask();
    void SetObjectsToOrigin();
    void Raise(Node& node, int order);
    void Move(Sorted& part, int order);

    Weak<Text> desc;
    Weak<Engine::Canvas> touchHandler;
    std::vector<Weak<Node>> canvasGenerateRoots;
    int generatedCanvasTargetOrder = 0; // above the curtain's

    // A part of the popup with an order of its own, or else a group of the curtain's.
    Weak<Node> sortingGroupGenerateRoot;
    Weak<SortingGroup> sortingGroupOnCurtain;
    int generatedSortingGroupTargetOrder = 0, originSortingGroupTargetOrder = 0;

    Weak<Node> canvasRootOnCurtain; // of the curtain's canvases
    int originCanvasesTargetOrder = 0; // of the first one; each other stands 1000 above the one before it

    Weak<MarshSelector> target;
    Weak<CharacterWindowView> view;
    std::vector<Lift> lifts;
    std::vector<Place> places;
    Cancellation opening;
};
