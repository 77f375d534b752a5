/*
 * Declares what the cup puts before the player: its announcement, its end, its tutorial, and the
 * popups before and after a level. Those without a result are simply awaited until they close. The
 * clear popup takes the result of the level and closes with a bool, which decides whether the next
 * level follows.
 */
#pragma once

#include "engine/animation/Animation.h"
#include "game/flow/level_popups/HangingBadge.h"
#include "game/flow/level_popups/ReadyPopupBase.h"
#include "game/levels/GameEndResult.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

class EventLockButton;

/// Announces the cup, or tells what opens it.
class MarshmallowCupStartPopup final : public Popup<>
{
    DESCRIBE(MarshmallowCupStartPopup, BasePopupHandler, goJoinButton, lockButton, description)

public:
    void OnWillEnter() override;
    void HandleEscapeKey() override;
    bool HandleClickOutside() const override { return true; }

private:
    Weak<Node> goJoinButton;
    Weak<EventLockButton> lockButton;
    Weak<Text> description;
};

class MarshmallowCupFinishPopup final : public Popup<>
{
    DESCRIBE(MarshmallowCupFinishPopup, BasePopupHandler, ClearedObject, TimeoverObject)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    // Exactly one of them is active, depending on whether all rewards were received.
    Weak<Node> ClearedObject, TimeoverObject; // the words for either end
};

class MarshmallowCupTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(MarshmallowCupTutorialPopup, SequentialTutorialPopup)
};

// ---- around its levels

class MarshmallowCupReadyPopup final : public ReadyPopupBase
{
    DESCRIBE(MarshmallowCupReadyPopup, ReadyPopupBase)

public:
    // Tells the shared base which kind of level this popup stands for.
    Custom::LevelPlayMode Kind() const override { return Custom::LevelPlayMode::MarshmallowCup; }
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;
};

/// True when the player goes on to the next level.
class MarshmallowCupClearPopup final : public Popup<Custom::GameEndResult, bool>
{
    // A field or handler that is renamed must be renamed in this list too. The badge is not in it,
    // being held by value and not by a Weak reference.
    DESCRIBE(MarshmallowCupClearPopup, BasePopupHandler, titleHolder, quitButton, nextButton, trophyAnimator, shineObject, OnClickNext,
             OnClickQuit)

public:
    void OnWillEnter() override;
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

    void OnClickNext() { Close(true); }
    void OnClickQuit() { Close(false); }

private:
    // Started by OnWillEnter without being awaited, so it has to check for itself that the popup
    // is still in use.
    Task<> UpdatePopupInfoAfterEnterAnimation();
    Task<> PlayTrophyAnim();
    void UpdateButtonVisibility(bool visible);

    Weak<TitleHolder> titleHolder;
    Weak<Node> quitButton, nextButton, shineObject;
    Weak<Animation> trophyAnimator;
    PopupBadge badge;
};
