/*
 * Brings a new character, his window and parts of the curtain to the front layer, and puts them
 * back when clicked. SetTutorial stores the targets and starts a task that does the raising a
 * frame later; OnClick cancels that task and undoes what was done. Undoing relies on two records:
 * lifts for raised nodes, and places for parts whose own sorting was changed.
 */
#include "game/boosters/selector/CharacterUnlockTutorial.h"

using namespace Custom;

REGISTER(CharacterUnlockTutorial)

void CharacterUnlockTutorial::SetTutorial(MarshSelector& marsh, std::string tutorialMessage, CharacterWindowView& window)
{
    target = &marsh;
    view = &window;
    desc->SetText(std::move(tutorialMessage));
    // The token lets OnClick stop an opening that is still waiting for its frame.
    opening.Renew();
    ShowNextFrame(opening.GetToken()).Start();
}

Task<> CharacterUnlockTutorial::ShowNextFrame(Cancellation::Token token)
{
    co_await Frame.Next(token);
    // Either may have gone while the task waited.
    if (!target || !view) co_return;
    GetNode().SetActive(true);
    touchHandler->SetSortingLayer(SortingLayer::Front);
    // Has to precede the raising: otherwise Move would record front-layer values from an earlier
    // showing as the original ones.
    SetObjectsToOrigin();
    SetObjectsOnMask();
    // One order higher than the raised roots and window, which puts him above them.
    target->OnStartTutorial(generatedCanvasTargetOrder + 1);
}

void CharacterUnlockTutorial::SetObjectsOnMask()
{
    constexpr int orderStep = 1000;
    for (const Weak<Node>& root : canvasGenerateRoots) Raise(*root, generatedCanvasTargetOrder);
    Raise(view->GetNode(), generatedCanvasTargetOrder);
    if (sortingGroupGenerateRoot) Raise(*sortingGroupGenerateRoot, generatedSortingGroupTargetOrder);
    else if (sortingGroupOnCurtain) Move(*sortingGroupOnCurtain, originSortingGroupTargetOrder);
    if (!canvasRootOnCurtain) return;
    // Successive canvases are 1000 apart: from a start of 5 they would get 5, 1005 and 2005.
    int order = originCanvasesTargetOrder;
    for (Canvas* canvas : canvasRootOnCurtain->GetAllBelow<Canvas>(true))
    {
        Move(*canvas, order);
        order += orderStep;
    }
}

void CharacterUnlockTutorial::SetObjectsToOrigin()
{
    lifts.clear();
    // The exchange leaves places empty, so a repeated call restores nothing twice. Parts that no
    // longer exist are skipped.
    for (const auto& [part, layer, order] : std::exchange(places, {}))
        if (part) part->SetSorting(layer, order);
}

void CharacterUnlockTutorial::Raise(Node& node, int order) { lifts.emplace_back(node, SortingLayer::Front, order, false); }

void CharacterUnlockTutorial::Move(Sorted& part, int order)
{
    // The old sorting must be read before the next line overwrites it.
    places.push_back({&part, part.GetSortingLayer(), part.SortingOrder()});
    part.SetSorting(SortingLayer::Front, order);
}

void CharacterUnlockTutorial::OnClick()
{
    opening.Cancel();
    SetObjectsToOrigin();
    GetNode().SetActive(false);
    // Taking target out first means that a second click does not call OnEndTutorial again.
    if (const Ptr<MarshSelector> marsh = std::exchange(target, nullptr)) marsh->OnEndTutorial();
}
