/*
 * Opens and closes the menu over a level, with each change passing through UpdateSettingsButtons,
 * which keeps flag, canvas layer, booster highlight and blocker in step. The blocker is set up and
 * hidden under the same Id().
 */
#include "game/play/SettingPlaySceneHandler.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/data/SimpleSound.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/UIBlocker.h"

using namespace Custom;

REGISTER(SettingPlaySceneHandler)

void SettingPlaySceneHandler::UpdateSettingsButtons(bool open, bool playAnimation)
{
    isSettingOn = open;
    // A reveal still running would go on overwriting the fill set next.
    reveal.Stop();
    // Starts empty only when the tween below will fill it; otherwise the buttons show in full at
    // once.
    maskImage->SetFill(open && playAnimation ? 0 : 1);
    buttonRoot->SetActive(open);
    canvas->SetSorting(open ? SortingLayer::Front : SortingLayer::Canvas, canvas->SortingOrder());
    // A booster stays aimed below the menu, where its button is as dark as the rest.
    MaskHandler::UpdateBoosterOrderInLayer(open ? BoosterType::NONE : BoosterHelper::GetSelectedPlayBoosterType());
    if (!open) return UIBlocker::Hide(Id());

    // One order below the canvas, so the menu's own buttons stay above the sheet. The weak pointer
    // makes a tap harmless once the menu is gone.
    UIBlocker::Setup(Id(), [menu = Weak<SettingPlaySceneHandler>(this)]
    {
        if (menu) menu->Resume();
    }, canvas->GetSortingLayer(), canvas->SortingOrder() - 1, true);
    if (playAnimation)
        reveal = TweenValue(0, 1, 0.25f, [this](float fill) { maskImage->SetFill(fill); }).SetTarget(*maskImage).SetUnscaled();
}

// A menu disabled while open would otherwise leave its blocker over the screen.
void SettingPlaySceneHandler::OnDisabled() { UIBlocker::Hide(Id()); }

void SettingPlaySceneHandler::OnClickSettingButton()
{
    if (TutorialManager::IsShowing()) return;
    SimpleSound::Play("button_click"); // the back key leads here too
    UpdateSettingsButtons(!isSettingOn, true);
}

void SettingPlaySceneHandler::OnClickQuit() { Quit(); }

void SettingPlaySceneHandler::Quit()
{
    UpdateSettingsButtons(false, true);
    if (CurrentGameData::PlaySceneHandler) CurrentGameData::PlaySceneHandler->OnClickQuitGame();
}
