#include "game/boosters/selector/CharacterUnlockTutorial.h"

using namespace Custom;

REGISTER(CharacterUnlockTutorial)

void CharacterUnlockTutorial::SetTutorial(MarshSelector& marsh, std::string tutorialMessage, CharacterWindowView& window)
{
    target = &marsh;
    view = &window;
    desc->SetText(std::move(tutorialMessage));
    opening.Renew();
    ShowNextFrame(opening.GetToken()).Start();
}

Task<> CharacterUnlockTutorial::ShowNextFrame(Cancellation::Token token)
{
    co_await Frame.Next(token);
    if (!target || !view) co_return;
    GetNode().SetActive(true);
    touchHandler->SetSortingLayer(SortingLayer::Front);
    lifts.clear();
    for (const Weak<Node>& root : canvasGenerateRoots) lifts.emplace_back(*root, SortingLayer::Front, generatedCanvasTargetOrder, false);
    lifts.emplace_back(view->GetNode(), SortingLayer::Front, generatedCanvasTargetOrder, false);
    target->OnStartTutorial(generatedCanvasTargetOrder + 1);
}

void CharacterUnlockTutorial::OnClick()
{
    opening.Cancel();
    lifts.clear();
    GetNode().SetActive(false);
    if (const Ptr<MarshSelector> marsh = std::exchange(target, nullptr)) marsh->OnEndTutorial();
}
