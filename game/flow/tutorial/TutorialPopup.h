#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "game/flow/tutorial/Tutorial.h"
#include "game/Prelude.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/ILesson.h"
#include "match3/model/IPlayGameController.h"

struct TutorialPopupParameter
{
    int levelIndex = 0;
    Tutorial::Type type = Tutorial::Type::PLAY;
    Weak<Gildrake::IPlayGameController> controller;
};

/// Gives a lesson on top of the running board. Each step darkens all but what it is about, says something, points, and waits for the
/// player. There is one at a time; the board and the boosters ask its static operations which touches get through.
class TutorialPopup final : public Popup<TutorialPopupParameter>, public ILesson
{
    DESCRIBE(TutorialPopup, BasePopupHandler, descriptionRoot, textBox, characterIcon, descriptionText, tapToContinueButton, skipButton,
             animator, missionMask, maskBackground, characterMask, maskCanvas, descAnimDuration, maskBgFadeInDuration,
             maskBgFadeOutDuration, OnClickContinueOrSkip, ShowNextTutorial)

    using Tile = Gildrake::Tile;

public:
    static bool IsProcessingTutorial() { return bool(shown); }
    static bool CanPlay() { return shown && shown->canPlay; } // the board takes touches
    static bool IsWaitingPlayerInput() { return shown && shown->isWaitingPlayerInput; }
    static bool IsWaitingPlayerSwap();
    static const TutorialInfo* GetCurrentTutorialInfo();
    static bool CanSelectTile(const Tile& tile);
    static bool CanSwapTile(const Tile& a, const Tile& b);

    // What the player has done; it was accepted.
    static void OnTouch(const Tile& tile);
    static void OnSwap(const Tile& a, const Tile& b);
    static void EndInputWaitForce(); // a move, or a booster

    void OnClickContinueOrSkip();
    void ShowNextTutorial();

    bool IsOpen() const override { return PopupUtility::IsOpening<TutorialPopup>(); }
    bool CanClickBooster(BoosterType booster) const override;
    std::vector<Sample> Samples() const override { return {}; } // it needs a level
    bool UseBlocker() const override { return false; }
    bool UseCommonSound() const override { return false; } // it comes with one of its own
    bool AutoSetSortingOrder() const override { return false; }
    void OnWillEnter() override;
    void OnDidEnter() override { StartTutorial().Start(); }
    void OnWillLeave() override;
    void OnDidLeave() override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // ---- the steps
    Task<> StartTutorial();
    void UpdateTutorialInfos(const TutorialInfo& info);
    Task<> CoWaitForPlayerInput(TutorialInfo::TutorialTrigger trigger, Cancellation::Token token);
    Task<bool> CoWaitForBoardReady(Cancellation::Token token); // false when the level has ended instead
    Task<> QuitTutorial();
    void ResetAll(bool playAnim);
    void UnlockCascade();

    // ---- the ways on
    bool CanClickContinue(const TutorialInfo& info) const;
    bool CanBeFinished(const TutorialInfo& info) const;
    Task<> OfferSkipWhenStuck(Cancellation::Token token);

    // ---- what is seen
    void UpdateDescription(const TutorialInfo& info);
    void PlayIntro();
    Task<> FadeOutDescription();
    void ReleaseCharacter();
    Task<> PlayAnimation(TutorialAnimInfo info, Cancellation::Token token);
    void StopAnimation();
    void ResetAllMasks();
    void UpdateMasks(const std::vector<MaskInfo>& maskInfos);
    void UpdateBoardMask(const MaskInfo& mask);
    void UpdateBoosterMask(const MaskInfo& mask);
    Task<> ToggleMaskBackground(bool active, bool playAnim);

    [[clang::no_destroy]] static inline Weak<TutorialPopup> shown;

    Weak<Opacity> descriptionRoot, characterIcon, tapToContinueButton;
    Weak<Node> textBox, skipButton, missionMask, characterMask;
    Weak<Text> descriptionText;
    Animator animator{"Idle",          "StopAnimation", "HandMoveUp",  "HandMoveDown", "HandMoveLeft",
                      "HandMoveRight", "HandClick",     "ArrowMoveUp", "ArrowMoveDown"};
    Weak<Image> maskBackground;
    Weak<Engine::Canvas> maskCanvas;
    float descAnimDuration = 0.5f, maskBgFadeInDuration = 0.3f, maskBgFadeOutDuration = 0.2f;

    // As the template has them.
    Color maskBgInitColor;
    SortingLayer orgCanvasSortingLayerName{};
    int orgCanvasSortingOrder = 0, orgPopupSortingOrder = 0;
    Vector3 characterPlace;

    Ref<Tutorial> tutorial;
    int currentTutoInfoIndex = -1;
    Cancellation step, waiting; // the second ends first: when the player has done his part
    AnimationSlot descriptionMotion, maskFade;
    std::vector<Weak<Node>> boardMasks;
    Weak<Gildrake::IPlayGameController> lockedController;
    bool canPlay = false, isWaitingPlayerInput = false, hideCharacter = false, isQuitting = false;
};
